#pragma once

#include "ui/item/ItemTexts.h"

struct ShopOffer;

// Which lines each form of the tooltip has. An object names an item of the pool.

/// Those of `KuiItemdescVN`. They may hold colour tags, and an empty one keeps its room.
TooltipLines EditionLines(const KUiItemdObject&, ItemTooltipMode);

/// Those of `KuiItemdesc`. The line `kStallPriceLine` holds only the amount.
TooltipLines PlainLines(const KUiItemdObject&, ItemTooltipMode);
inline constexpr std::string_view kStallPriceLine = "stall price";

/// Those of a shop's goods, which are no item of the pool. The offer must have them.
TooltipLines GoodsLines(const ShopOffer&);
