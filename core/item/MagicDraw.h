#pragma once

#include "core/item/ItemRows.h"

/// A value of the range, from the game's random sequence. A range of two negative bounds runs by magnitude, from -3 to -8.
/// A reversed range draws nothing: it gives its minimum when it is reversed by one, else 0.
int DrawInRange(ValueRange);

/// The attribute with its three values drawn, and its id as the table has it; empty for no record.
KMagicAttrib FillAttribFromRecord(const KMACP* record);

/// The tables number the dark attributes from 228, where the client has others.
MagicAttribId AttribOfTableId(int id);
