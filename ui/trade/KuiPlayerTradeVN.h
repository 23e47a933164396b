#pragma once

#include "game/ports/TradePort.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"
#include "ui/item/ItemTooltipMode.h"
#include "ui/trade/TradeArea.h"
#include "ui/trade/TradeOffer.h"

namespace engine {
class EditBox;
}
struct TradeWindowLayout;

/// A trade with another player: the bag, both offers with their money, and the buttons that lock, confirm and cancel. Items are
/// moved by their tooltips. A button only asks: what is shown changes when the server has answered.
class KuiPlayerTradeVN : public GameWindow, public TradeWindow {
public:
    static KuiPlayerTradeVN* create(const KUiPlayerItem& partner, OnClose);
    bool init(const KUiPlayerItem& partner, OnClose);

    void UpdateItem(const KUiObjAtRegion&, bool added) override;
    void UpdateGiveItem(const KUiObjAtRegion&, bool added) override;
    void UpdateTarGiveItem(const KUiObjAtRegion&, bool added) override;
    void UpdateTradeOperData() override;
    void ClosePad() override { buttonCallBackFunc(); }

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    void AddAreas(const TradeWindowLayout&);
    void AddLabels(const TradeWindowLayout&);
    void AddMoneyInput(const TradeWindowLayout&);
    void AddButtons(const TradeWindowLayout&);

    void Press(void (TradeOffer::*request)(std::string_view typed));
    void ShowAmount();
    void OpenTooltip(const KUiItemdObject&, ItemTooltipMode, engine::Vec2 touched);

    std::optional<TradeArea> m_bag, m_ownOffer, m_partnerOffer;
    TradeOffer m_offer;
    int m_shownAmount = 0;
    int m_describedItem = 0;  ///< by the last tooltip
    CaptionLabel *m_bagMoney = nullptr, *m_partnerMoney = nullptr, *m_status = nullptr;
    engine::EditBox* m_moneyInput = nullptr;
    engine::MenuItem *m_okButton = nullptr, *m_confirmButton = nullptr;  ///< null without their sprites
    engine::Node *m_okTick = nullptr, *m_confirmTick = nullptr;
};
