/*
 * Shows a trade between two players and passes the player's wishes on to the core. init builds
 * three item areas, the labels, the money input and the buttons; afterwards the Update methods
 * move items and switch the buttons as the core reports changes, and update polls what it does not
 * report. The lock and confirm buttons go through Press, which hands the typed money to m_offer
 * and then shows the core's state again. That state, not the tap, decides what appears pressed,
 * ticked or enabled.
 */
#include "ui/trade/KuiPlayerTradeVN.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "engine/widget/EditBox.h"
#include "ui/common/Buttons.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/trade/PartnerPanel.h"
#include "ui/trade/TradeWindowLayout.h"

using namespace engine;
using GameDataKind::TradeFlag;

static constexpr char kFrame[] = "\\ui\\spr\\box_trade.spr", kTick[] = "ui/checkbox/002.png";
static constexpr char kOk[] = "\\ui\\trade\\btn_agree_big.spr", kConfirm[] = "\\ui\\trade\\btn_confirm_big.spr",
                      kCancel[] = "\\ui\\trade\\btn_cancel_big.spr";
static constexpr WindowStyle kStyle{.offset = {0, 20}, .claims = Claims::Everything};
static constexpr Color kBacking{0, 0, 0, 235};
static constexpr int kMoney = 0;  // the currency
static constexpr int kLongestMoneyText = 30;

KuiPlayerTradeVN* KuiPlayerTradeVN::create(const KUiPlayerItem& partner, OnClose onClose) {
    return make<KuiPlayerTradeVN>(partner, std::move(onClose));
}

bool KuiPlayerTradeVN::init(const KUiPlayerItem& partner, OnClose onClose) {
    // The core is tested once here; the methods that build the window and the cancel button then
    // use it without a further test.
    if (!g_pCoreShell || !GameWindow::init(SprPicture(kFrame), kStyle, std::move(onClose))) return false;
    const TradeWindowLayout& layout = TradeWindowLayout::Current();
    AddBacking(kBacking, 4);
    frame().add(make<PartnerPanel>(partner, layout, frameSize()), 2);
    AddAreas(layout);
    AddLabels(layout);
    AddMoneyInput(layout);
    AddButtons(layout);
    setUpdating(true);
    return true;
}

/// Only a window that opens over an empty bag has lists for what its grids cannot hold.
void KuiPlayerTradeVN::AddAreas(const TradeWindowLayout& layout) {
    const auto items = g_pCoreShell->GetGameData(GameDataKind::InventoryItems{});
    const auto add = [&](std::optional<TradeArea>& area, const GridGeometry& grid, ItemContainerKind kind, Rect list) {
        area.emplace(frame(), grid, layout.cellInset, kind, items.empty() ? std::optional(list) : std::nullopt);
    };
    Rect bagList = layout.bagList;
    // In the layout this height is what the list leaves free of the frame: 60 in a frame 400 high
    // gives a list of 340.
    bagList.size.height = frameSize().height - bagList.size.height;
    add(m_bag, layout.bag, ItemContainerKind::Bag, bagList);
    add(m_ownOffer, layout.ownOffer, ItemContainerKind::OwnOffer, layout.ownOfferList);
    add(m_partnerOffer, layout.partnerOffer, ItemContainerKind::PartnerOffer, layout.partnerOfferList);
    for (const KUiObjAtRegion& item : items) m_bag->Show(item, true);
}

void KuiPlayerTradeVN::AddLabels(const TradeWindowLayout& layout) {
    const auto add = [&](std::string_view name, const TradeWindowLayout::Text& place) {
        return AddCaption(frame(),
                          {name, {place.x, frameSize().height - place.fromTop}, place.fontSize, TextColor::kYellow});
    };
    m_status = add("trade-status", layout.status);
    m_partnerMoney = add("partner-money", layout.partnerMoney);
    // Stands until the partner's first change of money reaches UpdateTarGiveItem.
    m_partnerMoney->Show(KeyText("Label_Money_5"));
    m_bagMoney = AddCaption(
        frame(), {"bag-money", layout.bagMoney, layout.bagMoneyFontSize, TextColor::kYellow, {}, Caption::kLowerLeft});
    m_bagMoney->ShowMoney(m_offer.BagMoney(), kMoney);
}

void KuiPlayerTradeVN::AddMoneyInput(const TradeWindowLayout& layout) {
    const auto& [middle, size, font, fontSize, maxLength] = layout.moneyInput;
    m_moneyInput = EditBox::create(size);
    m_moneyInput->setFont(font, fontSize, TextColor::kYellow);
    m_moneyInput->setPlaceholderFont(font, fontSize, {166, 166, 166});
    m_moneyInput->setPlaceholder(KeyText("Label_Money_4"));
    m_moneyInput->setMaxLength(maxLength);
    m_moneyInput->setMode(EditBox::Mode::Numeric);
    m_moneyInput->setPosition(middle);
    frame().add(m_moneyInput, 1, "own-money");
}

/// The frame's picture shows the buttons; their own sprites only give them their size.
void KuiPlayerTradeVN::AddButtons(const TradeWindowLayout& layout) {
    // The x of a place counts from the middle of the frame: -50 in a frame 300 wide is at 100.
    const auto add = [this](std::string_view sprite, Vec2 place, bool latches, ButtonAction action) {
        MenuItem* const button =
            AddButton(WindowButton(sprite, std::move(action)), place + Vec2{frameSize().width / 2, 0});
        if (!button) return button;
        button->setTintsBranch(true);
        button->setOpacity(0);
        button->setLatching(latches);
        return button;
    };
    m_okButton = add(kOk, layout.ok, true, [this] { Press(&TradeOffer::ToggleLock); });
    m_confirmButton = add(kConfirm, layout.confirm, true, [this] { Press(&TradeOffer::Confirm); });
    // Stays so until UpdateTradeOperData finds both sides locked.
    if (m_confirmButton) m_confirmButton->setEnabled(false);
    add(kCancel, layout.close, false, [this] {
        g_pCoreShell->OperationRequest(OperationKind::TradeCancel{});
        buttonCallBackFunc();
    });

    const auto addTick = [this](std::string_view name, Vec2 place) {
        Sprite* const tick = Sprite::create();
        tick->setTexture(textures().load(kTick));
        tick->setPosition(place);
        tick->setVisible(false);
        frame().add(tick, 3, name);
        return tick;
    };
    m_okTick = addTick("lock-tick", layout.okTick);
    m_confirmTick = addTick("confirm-tick", layout.confirmTick);
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiPlayerTradeVN::UpdateItem(const KUiObjAtRegion& item, bool added) { m_bag->Show(item, added); }

void KuiPlayerTradeVN::UpdateGiveItem(const KUiObjAtRegion& item, bool added) {
    // An item that enters the offer leaves the bag's grid. On the way back only the offer changes
    // here; putting it into the bag again is the work of UpdateItem.
    if (added) m_bag->Show(item, false);
    m_ownOffer->Show(item, added);
}

void KuiPlayerTradeVN::UpdateTarGiveItem(const KUiObjAtRegion& change, bool added) {
    // For money, obj.id holds the amount and not the index of an item, so it must not reach the
    // comparison or the grid below.
    if (change.obj.kind == UiObjKind::Money) return m_partnerMoney->ShowMoney(change.obj.id, kMoney);
    // Else it would vouch for a look-alike that the partner has slipped in beneath it.
    if (change.obj.id == m_describedItem) CloseDialog(kItemTooltipTag);
    m_partnerOffer->Show(change, added);
}

static bool Is(TradeFlag flag) { return g_pCoreShell->GetGameData(GameDataKind::TradeState{flag}); }

void KuiPlayerTradeVN::UpdateTradeOperData() {
    const bool locked = Is(TradeFlag::OwnLock), agreed = Is(TradeFlag::OwnDecision),
               partnerLocked = Is(TradeFlag::PartnerLock);
    m_status->Show(KeyText(agreed ? "Trade_Wait_Trading" : partnerLocked ? "Trade_Other_OK" : "Trade_Other_Not_OK"));
    m_okTick->setVisible(locked);
    m_confirmTick->setVisible(agreed);
    if (m_okButton) m_okButton->setPressed(locked);
    if (m_confirmButton) {
        m_confirmButton->setPressed(agreed);
        // Both locks are needed to confirm, so with only one of them the button is off. Once the
        // player has agreed it stays enabled.
        m_confirmButton->setEnabled(agreed || (locked && partnerLocked));
    }

    // isEnabled() still tells the former state here. Unlocked and enabled means nothing has
    // changed for the input; unlocked and disabled means the lock was just lifted, so the input
    // opens again with the amount in plain digits.
    if (!locked && m_moneyInput->isEnabled()) return;  // what is being typed stays
    // Must precede ShowAmount, which chooses between plain digits and MoneyText by whether the
    // input is enabled.
    m_moneyInput->setEnabled(!locked);
    ShowAmount();
}

void KuiPlayerTradeVN::ShowAmount() {
    // Raised before the text is set, so that the shown amount is not held to the length the layout
    // allows.
    m_moneyInput->setMaxLength(kLongestMoneyText);
    m_shownAmount = m_offer.Amount();
    m_moneyInput->setText(m_moneyInput->isEnabled() ? std::to_string(m_shownAmount) : MoneyText(m_shownAmount, kMoney));
}

/// The core tells this window neither of money nor of counts.
void KuiPlayerTradeVN::update(Seconds) {
    // Only a locked input follows the core's amount; in an open one this would overwrite what the
    // player is typing.
    if (!m_moneyInput->isEnabled() && m_shownAmount != m_offer.Amount()) ShowAmount();
    m_bagMoney->ShowMoney(m_offer.BagMoney(), kMoney);
    for (TradeArea* const area : {&*m_bag, &*m_ownOffer, &*m_partnerOffer}) area->ShowCounts();
}

// --- What the player does --------------------------------------------------------------------------------------------

void KuiPlayerTradeVN::Press(void (TradeOffer::*request)(std::string_view)) {
    (m_offer.*request)(m_moneyInput->text());
    // Replaces the typed text by the amount that m_offer now reports, so the input shows what the
    // offer really holds.
    ShowAmount();
    // The buttons latch, so a tap may change their look before the server has answered; this sets
    // them back to the state the core knows.
    UpdateTradeOperData();
}

bool KuiPlayerTradeVN::touchBegan(const Touch& touch) {
    const auto inBag = m_bag->Select(touch.point), own = m_ownOffer->Select(touch.point),
               partners = m_partnerOffer->Select(touch.point);
    if (inBag)
        OpenTooltip(*inBag, ItemTooltipMode::Container, touch.point);
    else if (own || partners)
        OpenTooltip(own ? *own : *partners, ItemTooltipMode::Bag, touch.point);
    return true;
}

void KuiPlayerTradeVN::OpenTooltip(const KUiItemdObject& item, ItemTooltipMode mode, Vec2 touched) {
    constexpr float kBesideFinger = 25, kBelowTop = 50;
    KuiItemdescVN* const tooltip = OpenItemTooltip(*this, item, {.mode = mode});
    if (!tooltip) return;
    // Remembered only once a tooltip is open, for UpdateTarGiveItem to close it when the partner
    // changes that item.
    m_describedItem = item.obj.id;
    const Size size = tooltip->getLayerSize();
    const Rect visible = screen().visible;
    // Left of the finger if there is room: a touch at x 100 with a width of 150 would start at
    // -50, so with the screen's edge at 0 it moves to 125. A tooltip 200 high touched at y 300
    // would pass a top edge of 450, and so starts at 200.
    Vec2 place{touched.x - size.width, touched.y};
    if (place.x < visible.left()) place.x = touched.x + kBesideFinger;
    if (place.y + size.height > visible.top()) place.y = visible.top() - size.height - kBelowTop;
    tooltip->setLayerPos(TooltipPlacement::KeptOnScreen(place, size, visible));
}
