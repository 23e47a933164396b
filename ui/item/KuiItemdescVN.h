#pragma once

#include "game/ports/Window.h"
#include "ui/item/KUiItemdObject.h"

enum class ItemTooltipMode {
    Container = 0,  ///< of a fixed slot: equipment, storage, foundry
    Bag = 1,        ///< also of the trade, give and shop windows
    Beside = 2,     ///< of the worn piece, beside the tooltip of another
    Link = 3,       ///< of a link in the chat, or a preview
};

/// How a window wants its tooltip.
struct ItemTooltipOptions {
    static constexpr int kNoOpener = -1, kFromBag = 1, kFromFoundryBag = 12;

    ItemTooltipMode mode = ItemTooltipMode::Container;
    int openerValue = kNoOpener;  ///< one of the above; from another player's stall, what its purchase needs
    int z = 2;
    OnClose onClose{};  ///< when it closes by itself
};

inline constexpr int kItemTooltipTag = 1001, kCompareTooltipTag = 1002;

/// Makes the item's tooltip the window's child under `kItemTooltipTag`, in place of an older one. Null: it could not be made.
engine::Node* OpenItemTooltip(engine::Node& window, const KUiItemdObject&, ItemTooltipOptions = {});
