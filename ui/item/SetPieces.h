#pragma once

#include "ui/item/ItemTexts.h"

class KTabFile;

/// The table of platinum equipment for such a piece, else that of gold equipment. Read once.
const KTabFile& SetTableOf(const KItem&);

/// The name that its table gives a gold piece; empty for any other item.
std::string GoldName(const KItem&);

/// The pieces of a gold or platinum item's set, the first one lowest, coloured by whether the player wears, carries or lacks
/// them. `container` is where the item lies.
TooltipLines SetPieceLines(const KItem&, ItemContainerKind container);
