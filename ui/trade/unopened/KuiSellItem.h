// Nothing calls these yet.

#pragma once

#include "core/send/StallPrices.h"
#include "game/ports/TradePort.h"
#include "ui/common/GameWindow.h"
#include "ui/item/ItemGrid.h"

#include <optional>
#include <string>

namespace engine {
class Button;
}

/// The older window for the own stall: the bag's grid, in which a tap chooses an item, and buttons that price it, name the stall
/// and open it. Closing the window leaves the stall as it is.
class KuiSellItem : public GameWindow, public OwnStallWindow, public MovableWindow {
public:
    static KuiSellItem* create(OnClose onClose);
    bool init(OnClose onClose);

    void UpdateItem(const KUiObjAtRegion&, bool added) override;
    void UpdateData();  ///< all of the bag anew, without its locks
    void setCanMove(bool canMove) override { SetDraggable(canMove); }

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData();
    void AddObject(const KUiObjAtRegion&, engine::Color unwearable);
    bool AddButtons();
    bool AddCurrencyButton();
    void AddCurrencyMenu();

    bool HasChoice();
    void zhengCallBackFunc();
    void tuoguanCallBackFunc();
    void gaoCallBackFunc();
    void closegaoPadCallback(const std::optional<std::string>& name);
    void biaoCallBackFunc();
    bool confirmStallPrice(uint32_t itemId, bool priceTypes, int price, StallPriceCurrency);
    void tanCallBackFunc();
    void CloseStall() const;

    void menuTanCallback(StallPriceCurrency);
    void ShowCurrency(std::string_view caption);

    std::optional<ItemGrid> m_grid;
    std::optional<KUiItemdObject> m_chosen;
    std::string m_stallName;  ///< TCVN3
    // The currency that they show is a caption only: a price takes its own from the price dialog.
    engine::Button* m_currencyButton = nullptr;
    engine::Menu* m_currencyMenu = nullptr;
};
