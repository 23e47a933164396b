#pragma once

#include "game/ports/TradePort.h"
#include "ui/common/GameWindow.h"
#include "ui/item/ItemGrid.h"

class LegacyBitmapLabel;

/// The stall of another player: his name, and his goods in the cells in which he keeps them. A tap on one opens its tooltip,
/// which offers the purchase; the strip at the bottom closes the window.
class KuiPlayerShopVN : public GameWindow, public StallViewWindow {
public:
    static KuiPlayerShopVN* create(const KUiPlayerItem& seller, OnClose);
    bool init(const KUiPlayerItem& seller, OnClose);

    void UpdateItem() override;
    void RefreshTypedSeller(const KUiPlayerItem& seller) override;

    bool touchBegan(const engine::Touch&) override;
    void onExit() override;

private:
    bool InCloseStrip(engine::Vec2 point) const;

    uint32_t m_sellerId = 0;
    LegacyBitmapLabel* m_name = nullptr;
    std::optional<ItemGrid> m_goods;
};
