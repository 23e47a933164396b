// Nothing calls these yet.

#include "ui/trade/unopened/KuiSellItem.h"

#include "base/common/KStrBase.h"
#include "base/text/Literals.h"
#include "base/text/ZqTextEncoding.h"
#include "core/item/KItem.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/SystemMessage.h"
#include "engine/app/App.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/KuigetStringInUI.h"
#include "ui/dialog/unopened/KuiLockscree.h"
#include "ui/item/BagPage.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/SavedStallName.h"
#include "ui/item/StallControls.h"
#include "ui/trade/KuiStallPrice.h"
#include "ui/trade/unopened/OwnStallPictures.h"

#include <algorithm>

using namespace engine;
using namespace std::chrono_literals;
using ZqStallMarketplace::UsesPriceTypes;
using enum StallPriceCurrency;

static constexpr WindowStyle kStyle{.backing = true, .claims = Claims::Everything, .dragBy = DragBy::Frame};
static constexpr GridGeometry kGrid{BagPage::kColumns, BagPage::kRows, 24, 72, 28};
static constexpr float kFromScreenEdge = 250, kAboveMiddle = 30, kMenuHeight = 45;
static constexpr Rect kCurrencyButton{{10, 60}, {60, 30}};
static constexpr float kCurrencyStep = 30;
static constexpr int kLockScreenTag = 100, kPriceTag = 1003, kNameTag = 1004;
static constexpr int kTooltipZ = 2, kNameZ = 2, kLockScreenZ = 5, kPriceZ = 10;
static constexpr int kTooltipOpener = 9;

// Without a core shell the bag counts as empty, so the window can still be built.
static std::vector<KUiObjAtRegion> BagItems() {
    return g_pCoreShell ? g_pCoreShell->GetGameData(GameDataKind::InventoryItems{}) : std::vector<KUiObjAtRegion>{};
}

// With price types there are just two names, and whatever is not Coins reads as money.
static std::string CurrencyName(StallPriceCurrency currency) {
    if (UsesPriceTypes()) return currency == Coins ? "Xu vật phẩm" : "Tiền";
    return currency == Points ? "KNB" : KeyText(currency == Coins ? "Sell_By_Gold" : "Sell_By_Money");
}

namespace ZqLegacyBitmapText {
static MenuItem* CreateMenuLabel(std::string_view text, ButtonAction action, float fontSize, Color color) {
    LegacyBitmapLabel* const label = CreateLabel(text, fontSize);
    label->setColor(color);
    return MenuItem::create(label, nullptr, nullptr, [action = std::move(action)](MenuItem&) { action(); });
}
}  // namespace ZqLegacyBitmapText

KuiSellItem* KuiSellItem::create(OnClose onClose) { return make<KuiSellItem>(std::move(onClose)); }

// Only a failure of the base window makes this fail. The currency menu needs the currency button,
// which in turn is made only if all the menu buttons were, so a missing sprite yields a window
// with fewer controls. The grid is filled before updating starts, since update reads it without a
// test.
bool KuiSellItem::init(OnClose onClose) {
    if (UsesPriceTypes()) ZqStallMarketplace::PrepareStall();
    if (!GameWindow::init(SprPicture(OwnStallPictures::kFrame), kStyle, std::move(onClose))) return false;
    const Rect visible = screen().visible;
    PlaceFrame({visible.left() + kFromScreenEdge, visible.center().y + kAboveMiddle});
    addDialogData();
    if (AddButtons() && AddCurrencyButton()) AddCurrencyMenu();
    setUpdating(true);
    return true;
}

/// False: from one whose sprite is missing on they are left out.
bool KuiSellItem::AddButtons() {
    using namespace OwnStallPictures;
    // clang-format off
    const struct {
        std::string_view name, sprite;
        Vec2 place;
        void (KuiSellItem::*action)();
    } rows[] = {
        {"close",   kClose,   {0, 0},    &KuiSellItem::buttonCallBackFunc},
        {"arrange", kArrange, {0, 28},   &KuiSellItem::zhengCallBackFunc},
        {"hosting", kHosting, {65, 28},  &KuiSellItem::tuoguanCallBackFunc},
        {"advert",  kName,    {-63, 68}, &KuiSellItem::gaoCallBackFunc},
        {"price",   kPrice,   {-3, 68},  &KuiSellItem::biaoCallBackFunc},
        {"stall",   kStall,   {63, 68},  &KuiSellItem::tanCallBackFunc},
    };
    // clang-format on
    for (const auto& row : rows) {
        // The member pointer is copied into the handler, because the table of rows is gone once
        // this function returns.
        MenuItem* const button = WindowButton(row.sprite, [this, action = row.action] { (this->*action)(); });
        if (!button) return false;
        // Places count from the middle of the frame, 45 above its lower edge: {-63, 68} lies 63
        // left of the middle at a height of 113.
        AddButton(button, Vec2{frameSize().width / 2, kMenuHeight} + row.place)->setName(row.name);
    }
    return true;
}

// --- The grid --------------------------------------------------------------------------------------------------------

void KuiSellItem::addDialogData() {
    // Shortened after the conversion: TCVN3 uses one byte per letter, so the cut cannot split a
    // character as it could in UTF-8.
    m_stallName = Tcvn3(TrimCopy(KeyText("Label_ShopName"))).substr(0, kLongestStallName);
    m_grid.emplace(frame(), kGrid, ItemContainerKind::Bag);
    for (const KUiObjAtRegion& item : BagItems()) AddObject(item, ItemLook::kUnwearable);
}

// The grid may give no view for an item, which is then skipped. A locked item is covered in the
// lock colour; for others the caller picks the colour of what cannot be worn, which differs
// between the first filling and later additions.
void KuiSellItem::AddObject(const KUiObjAtRegion& item, Color unwearable) {
    ItemView* const view = m_grid->Add(item);
    if (!view) return;
    if (OwnItems().getLock(item.obj.id))
        view->ShowCovered(ItemLook::kLocked);
    else
        view->ShowFree(unwearable);
}

void KuiSellItem::UpdateItem(const KUiObjAtRegion& item, bool added) {
    if (added) return AddObject(item, ItemLook::kUnwearableLater);
    // Drops the choice along with its item, so that no button acts on something that has left the
    // bag.
    if (m_chosen && m_chosen->obj.id == item.obj.id) m_chosen.reset();
    m_grid->Remove(item.obj.id);
}

void KuiSellItem::UpdateData() {
    // The choice goes first, as the views are all rebuilt and a chosen item may no longer be in
    // the bag.
    m_chosen.reset();
    m_grid->Clear();
    for (const KUiObjAtRegion& item : BagItems())
        if (ItemView* const view = m_grid->Add(item)) view->ShowFree(ItemLook::kUnwearableLater);
}

void KuiSellItem::update(Seconds) {
    // Views are keyed by the item's index, so counts are read straight from the item table and a
    // changed stack needs no call of UpdateItem.
    for (auto& [index, view] : m_grid->Views()) view.ShowCount(Item[index]);
}

bool KuiSellItem::touchBegan(const Touch& touch) {
    // The result replaces the former choice, so a tap that selects nothing also clears it. The
    // touch goes on to the base window either way.
    m_chosen = m_grid->Select(touch.point);
    if (m_chosen)
        OpenDialog(kItemTooltipTag, KuiItemdesc::create(*m_chosen, {}, ItemTooltipMode::Bag, kTooltipOpener),
                   kTooltipZ);
    return GameWindow::touchBegan(touch);
}

// --- The chosen item -------------------------------------------------------------------------------------------------

bool KuiSellItem::HasChoice() {
    CloseDialog(kItemTooltipTag);
    return m_chosen || RefuseInBox("Item_Miss_Error");
}

/// To the first free place.
void KuiSellItem::zhengCallBackFunc() {
    // The choice is tested first, so a press without one is refused before the two-second cooldown
    // is consulted. The button is found by the name that AddButtons gave it.
    if (HasChoice() && checkCooldown(*menu().child("arrange"), 2s))
        g_pCoreShell->OperationRequest(OperationKind::AutoMoveItem{*m_chosen, room_equiproom});
}

void KuiSellItem::biaoCallBackFunc() {
    const bool priceTypes = UsesPriceTypes();
    if (priceTypes) ZqStallMarketplace::PrepareStall();
    if (!HasChoice() || m_chosen->itemId == 0) return;
    // The id and the price mode are copied when the dialog opens. A price confirmed later still
    // goes to that item and in that mode, even if another item has been chosen meanwhile.
    const auto confirm = [this, id = m_chosen->itemId, priceTypes](int price, StallPriceCurrency currency) {
        return confirmStallPrice(id, priceTypes, price, currency);
    };
    if (!OpenDialog(kPriceTag, KuiStallPrice::create(priceTypes, Item[m_chosen->obj.id], confirm), kPriceZ))
        ccMessageBox_new("Khong tai duoc giao dien dinh gia.");
}

// The price dialog's confirmation. While the lock screen is open, or when StallControls turns the
// price down, it returns false and the caption stays as it was; the lock screen is tested first,
// so no price is passed on behind it.
bool KuiSellItem::confirmStallPrice(uint32_t itemId, bool priceTypes, int price, StallPriceCurrency currency) {
    if (IsDialogOpen(kLockScreenTag) || !StallControls::ConfirmStallPrice(*m_grid, itemId, priceTypes, price, currency))
        return false;
    ShowCurrency(!priceTypes ? CurrencyName(currency) : currency == Coins ? "Đồng" : "Lượng");
    return true;
}

// --- The stall -------------------------------------------------------------------------------------------------------

void KuiSellItem::gaoCallBackFunc() {
    if (!OwnNpc()) return;
    if (StallControls::IsSelling()) return KItemList::ClientShowMsg("Hay dung bay ban truoc khi sua loi rao.");
    if (IsDialogOpen(kNameTag)) return;
    CloseDialog(kItemTooltipTag);
    CloseDialog(kPriceTag);

    const InputRequest name{.title = KeyText("InputMoney"),
                            .minimum = 1,
                            .maximum = 36,
                            .kind = InputRequest::kText,
                            .initial = ZqTextEncoding::Tcvn3ToUtf8(m_stallName),
                            .mode = InputMode::Local};
    auto* const input = KuigetStringInUI::create(name, [this](const auto& typed) { closegaoPadCallback(typed); });
    if (!OpenDialog(kNameTag, input, kNameZ)) return ccMessageBox_new("Khong mo duoc khung nhap loi rao.");
    // Set after OpenDialog has succeeded, so the input is not touched when it could not be opened.
    input->convertToTcvn3 = input->allowInnerBlanks = true;
}

// No value leaves the old name in place. With price types the new one is handed to the marketplace
// at once; without them it travels with the request that opens the stall.
void KuiSellItem::closegaoPadCallback(const std::optional<std::string>& name) {
    if (!name) return;
    m_stallName = name->substr(0, kLongestStallName);
    if (UsesPriceTypes()) ZqStallMarketplace::SetStallName(m_stallName);
}

// Opens or closes the stall, depending on whether it is selling. Opening needs at least one priced
// item.
void KuiSellItem::tanCallBackFunc() {
    CloseDialog(kItemTooltipTag);
    if (!g_pCoreShell) return;
    if (StallControls::IsSelling()) return CloseStall();
    if (g_pCoreShell->GetGameData(GameDataKind::PricedItemCount{}) < 1) {
        RefuseInBox("Item_Pricing_Error");
        return;
    }
    // The lock screen follows only a request that was accepted, and only without price types. Its
    // callback closes the stall again, and while it is open confirmStallPrice refuses prices.
    if (g_pCoreShell->OperationRequest(OperationKind::StallStart{true, m_stallName}) && !UsesPriceTypes())
        OpenDialog(kLockScreenTag, KuiLockscree::create([this] { CloseStall(); }), kLockScreenZ);
}

// The same operation as opening, with false. It also serves as the lock screen's callback, so it
// tests the core shell itself.
void KuiSellItem::CloseStall() const {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::StallStart{false, m_stallName});
}

void KuiSellItem::tuoguanCallBackFunc() {
    CloseDialog(kItemTooltipTag);
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::GoOffline{});
}

// --- The currency button and its menu --------------------------------------------------------------------------------

bool KuiSellItem::AddCurrencyButton() {
    // Tested before the widget is made: on failure m_currencyButton stays null, which ShowCurrency
    // allows for, and init builds no menu.
    if (!SprPicture(OwnStallPictures::kCurrency)) return false;
    m_currencyButton =
        CaptionedWidget("", {.normal = OwnStallPictures::kCurrency, .size = kCurrencyButton.size, .nineSlice = true});
    m_currencyButton->setPosition(kCurrencyButton.center());
    m_currencyButton->onTouch([this](Widget& button, TouchPhase phase, const Touch&) {
        // Moves are neither press nor release and must not reset the colour. The menu toggles on
        // the press itself, and the other phases just turn the caption white again.
        if (phase == TouchPhase::Moved) return;
        const bool isPressed = phase == TouchPhase::Began;
        if (!UsesPriceTypes()) button.child("caption")->setColor(isPressed ? TextColor::kYellow : TextColor::kWhite);
        // The menu is dereferenced without a test: init creates it directly after this button,
        // before a touch can arrive.
        if (isPressed) m_currencyMenu->setVisible(!m_currencyMenu->isVisible());
    });
    frame().add(m_currencyButton, 4, "currency");
    ShowCurrency(CurrencyName(Money));
    return true;
}

void KuiSellItem::AddCurrencyMenu() {
    constexpr float kFontSize = 16;
    m_currencyMenu = Menu::create();
    const auto addEntry = [this](StallPriceCurrency currency, std::string_view text) {
        MenuItem* const entry = ZqLegacyBitmapText::CreateMenuLabel(
            text, [this, currency] { menuTanCallback(currency); }, kFontSize, TextColor::kGreen);
        m_currencyMenu->add(entry, 0, FormatText("currency-%d", static_cast<int>(currency)));
        // The entry is already added and so counts itself: the entries stand at 30, 60 and, with
        // Points, 90 above the menu's origin.
        entry->setPosition(0, kCurrencyStep * m_currencyMenu->children().size());
    };
    addEntry(Money, KeyText("Sell_By_Money"));
    addEntry(Coins, CurrencyName(Coins));
    if (!UsesPriceTypes()) addEntry(Points, CurrencyName(Points));

    // It lies at the same place with price types, although these two entries are not in it then.
    const auto widthOf = [](std::string_view text) {
        return ZqLegacyBitmapText::CreateLabel(text, kFontSize)->contentSize().width;
    };
    const float widest = std::max(widthOf(KeyText("Sell_By_Gold")), widthOf("KNB"));
    // Centres the wider text on the button: a width of 40 gives x = (60 - 40) / 2 = 10. The height
    // is the button's middle, 60 + 15 = 75.
    m_currencyMenu->setPosition((kCurrencyButton.size.width - widest) / 2, kCurrencyButton.center().y);
    m_currencyMenu->setVisible(false);
    frame().add(m_currencyMenu, 5);
}

// Changes the caption and announces the currency, but touches no price. The menu is hidden here
// because otherwise only another press on the button would do it.
void KuiSellItem::menuTanCallback(StallPriceCurrency currency) {
    ShowCurrency(CurrencyName(currency));
    const std::string news =
        currency == Points ? "Ban bang KNB." : KeyText(currency == Coins ? "SellGoldMess" : "SellMoneyMess");
    ccMessageBox_new(KeyText("G_TITLE_SYSTEM") + " " + news, {}, true);
    m_currencyMenu->setVisible(false);
}

void KuiSellItem::ShowCurrency(std::string_view caption) {
    // The button can be missing while prices are still confirmed, hence the test.
    if (m_currencyButton) SetButtonCaption(*m_currencyButton, caption, UsesPriceTypes() ? 14 : 16);
}
