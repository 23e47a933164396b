#pragma once

#include "ui/item/ItemTexts.h"

// Which lines each form of the tooltip has. An object names an item of the pool.

/// Those of `KuiItemdescVN`. They may hold colour tags, and an empty one keeps its room.
TooltipLines EditionLines(const KUiItemdObject&, ItemTooltipMode);

/// Those of `KuiItemdesc`. The line `kStallPriceLine` holds only the amount.
TooltipLines PlainLines(const KUiItemdObject&, ItemTooltipMode);
inline constexpr std::string_view kStallPriceLine = "stall price";

/// Those of a shop's goods, which are no item of the pool.
TooltipLines GoodsLines(const KItem& goods, int activeHidden = 0);
