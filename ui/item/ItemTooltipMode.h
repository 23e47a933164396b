#pragma once

#include "core/item/ItemPos.h"

enum class ItemTooltipMode {
    Container = 0,  ///< of a fixed slot: equipment, storage, foundry
    Bag = 1,        ///< also tells what the item costs at a stall
    Beside = 2,     ///< of the worn piece, beside the tooltip of another
    Link = 3,       ///< of a link in the chat, or a preview
};

/// Where the shop windows say that their goods lie. The core knows no such container.
inline constexpr ItemContainerKind kShopGoodsContainer{10};
