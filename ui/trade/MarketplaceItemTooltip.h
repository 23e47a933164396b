#pragma once

#include "core/market/PreviewItem.h"
#include "ui/item/KuiItemdescVN.h"

/// The tooltip of a listing: opaque, without buttons, and closed only by a touch beside it. It holds its item while it is
/// shown.
class MarketplaceItemTooltip : public KuiItemdescVN {
public:
    /// `icon` lies on the screen. Null without an item.
    static MarketplaceItemTooltip* create(PreviewItem, engine::Rect icon);
    bool init(PreviewItem, engine::Rect icon);

    bool touchBegan(const engine::Touch&) override;
    void onExit() override;

private:
    PreviewItem m_item;
};
