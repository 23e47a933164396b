#pragma once

#include "core/item/KLibOfBPT.h"

// What the generator's roads share.

enum class AttribTable { Ordinary, Gold };

/// The record of a row that is counted from 1; null for row 0 and outside the table.
const KBASICPROP_MAGICATTRIB* FindAttribRow(const KLibOfBPT&, AttribTable, int row);

/// Draws the first `count` slots from the rows named; a slot without a row stays empty.
MagicAttribs DrawFromRows(const KLibOfBPT&, AttribTable, const MagicLevels& rows, int count = kMagicSlots);

/// Starts the item's sequence again and discards seven draws, one for each base attribute.
void SkipBaseDraws(const KItem&);
