#include "ui/trade/KuiDynamicShopVN.h"

#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "core/item/ShopOffer.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "core/player/KPlayer.h"
#include "core/records/ItemListRecords.h"
#include "core/send/Senders.h"
#include "core/send/ShopBuy.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/ShopTooltip.h"
#include "ui/trade/FittedText.h"
#include "ui/trade/PictureButtons.h"
#include "ui/trade/TreasureCards.h"
#include "ui/trade/TreasurePieces.h"
#include "ui/trade/ZqZarvShopTypes.h"

#include <algorithm>
#include <cstring>

using namespace engine;
using namespace std::chrono_literals;

static constexpr Size kPanel{960, 640}, kTab{130, 30};
static constexpr Rect kTitleStrip{{20, 560}, {860, 62}}, kTabStrip{{26, 515}, {908, 38}};
static constexpr float kScreenMargin = 16, kTabGap = 8;
static constexpr Color kTabText{232, 220, 189}, kChosenTabText{255, 255, 0}, kBalance{255, 222, 110};

static constexpr int kPurchaseTag = 1005, kPurchaseZ = 6, kTooltipZ = 20;
static constexpr auto kPatience = 8s;  ///< for the server's record, and for the goods of a tab

KuiDynamicShopVN* KuiDynamicShopVN::create(const BuySellInfo& record, OnClose onClose) {
    return make<KuiDynamicShopVN>(record, std::move(onClose));
}

bool KuiDynamicShopVN::init(const BuySellInfo& record, OnClose onClose) {
    Sprite* const panel = Sprite::create("ui/zarv/frame.png");
    if (panel) panel->setContentSize(kPanel);
    if (!GameWindow::init(panel, {.claims = Claims::Everything}, std::move(onClose))) return false;

    const int serversShop = record.SelectedShop();
    m_record = record;
    ZqZarvShopTypes::Apply(m_record);
    m_record.tabCount = std::clamp<int>(m_record.tabCount, 0, BuySellInfo::kTabs);
    if (Tab() < 0 || Tab() >= m_record.tabCount) m_record.selectedTab = 0;
    m_serverHasTab = m_record.shops[Tab()] == serversShop;
    m_tabOfGoods = Tab();

    // The record comes in a window of its own. A server that sends none sells by the client's table.
    m_awaitsRecord = serversShop < 0;
    once("record", kPatience, [this] { m_awaitsRecord = false; });

    if (m_awaitsRecord || !m_serverHasTab) ResetClientShopBuyState();  // its further pieces would be this shop's goods
    ClientPlayer().m_BuyInfo = m_record;

    addDialoaData();
    AddTabs();
    if (m_tabs.empty())
        SetPage(0);
    else
        refreshCategory(Tab(), false);
    every("balances", 0.5s, [this](Seconds) { ShowBalances(); });
    setUpdating(true);
    return true;
}

// --- The frame -------------------------------------------------------------------------------------------------------

void KuiDynamicShopVN::addDialoaData() {
    const int moneyFont = DynamicShopIniValue("Fonts", "Money", 14);
    AddFittedLabel(frame(), "Zarv Hall", {{330, 585}, {300, 30}}, 18, {255, 225, 140}, Align::Center);
    m_money = AddFittedLabel(frame(), "", {{38, 42}, {280, 22}}, moneyFont, kBalance, Align::Left);
    m_coins = AddFittedLabel(frame(), "", {{642, 42}, {280, 22}}, moneyFont, kBalance, Align::Right);
    m_pageLabel = AddFittedLabel(frame(), "", {{393, 42}, {174, 24}}, 14, {225, 225, 215}, Align::Center);
    m_previous = &AddPictureButton(frame(), kMarketButtons + "previous", {365, 54}, {32, 28}, [this] { TurnPage(-1); });
    m_next = &AddPictureButton(frame(), kMarketButtons + "next", {595, 54}, {32, 28}, [this] { TurnPage(+1); });
    AddPictureButton(frame(), kMarketButtons + "close", {913, 588}, {32, 32}, [this] { buttonCallBackFunc(); });

    m_cards = make<TreasureCards>([this](int id, const Node& picture) { showItemDescription(id, picture); },
                                  [this](int id) { buyCallBackFunc(id); });
    m_cards->setAnchor({0, 0});
    m_cards->setPosition(36, 102);
    frame().add(m_cards, 1, "cards");
}

void KuiDynamicShopVN::AddTabs() {
    const float step = kTab.width + kTabGap;
    ScrollView* const strip = ScrollView::create(kTabStrip.size, ScrollView::Direction::Horizontal);
    strip->setAnchor({0, 0});
    strip->setPosition(kTabStrip.origin);
    strip->setInnerSize({m_record.tabCount * step - kTabGap, kTabStrip.size.height});
    strip->setBounce(false);
    strip->hideBar();
    frame().add(strip, 2, "tabs");

    for (int tab = 0; tab < m_record.tabCount; tab++) {
        const auto& field = m_record.names[tab];
        const std::string_view name(field.data(), strnlen(field.data(), field.size()));
        const Vec2 middle{tab * step + kTab.width / 2, kTabStrip.size.height / 2};
        Button& button =
            AddPictureButton(*strip, kMarketButtons + "tab", middle, kTab, [this, tab] { refreshCategory(tab, true); });
        button.setNineSlice(true, kTabStretches);
        button.setTag(tab + 1);
        AddButtonText(button, name.empty() ? FormatText("Shop %d", tab + 1) : ZqZarvShopTypes::NameForTab(name),
                      kTabText);
        m_tabs.push_back(&button);
    }
}

void KuiDynamicShopVN::onEnter() {
    GameWindow::onEnter();
    m_area = {};
    layoutPanel();
}

void KuiDynamicShopVN::layoutPanel() {
    const Rect area = SafeAreaIn(*this);
    if (area == m_area) return;
    m_area = area;
    const float largest = std::clamp(DynamicShopIniValue("Main", "PanelScalePercent", 90), 10, 100) / 100.f;
    const float fitting =
        std::min((area.size.width - kScreenMargin) / kPanel.width, (area.size.height - kScreenMargin) / kPanel.height);
    frame().setScale(std::clamp(fitting, 0.1f, largest));
    PlaceFrame(area.center());
}

void KuiDynamicShopVN::ShowBalances() {
    using namespace ZqMarketplaceCurrency;
    if (!g_pCoreShell) return;
    m_money->setText(Amount(std::max(g_pCoreShell->GetGameData(GameDataKind::Money{}), 0), kMoney));
    m_coins->setText(Amount(std::max(g_pCoreShell->GetGameData(GameDataKind::StorageMoney{}), 0), kCoins));
}

bool KuiDynamicShopVN::touchBegan(const Touch& touch) {
    CloseDialog(kItemTooltipTag);
    m_finger = kTitleStrip.contains(frame().toLocal(touch.point)) ? std::optional(touch.id) : std::nullopt;
    return true;
}

/// A panel that is larger than the screen keeps to its left and lower edges.
void KuiDynamicShopVN::touchMoved(const Touch& touch) {
    if (m_finger != touch.id) return;
    const Vec2 wanted = frame().position() + toLocal(touch.point) - toLocal(touch.previous);
    const Vec2 half = Vec2{kPanel.width, kPanel.height} * (frame().scaleX() / 2);
    frame().setPosition(std::max(m_area.left() + half.x, std::min(wanted.x, m_area.right() - half.x)),
                        std::max(m_area.bottom() + half.y, std::min(wanted.y, m_area.top() - half.y)));
}

void KuiDynamicShopVN::touchEnded(const Touch& touch) {
    if (m_finger == touch.id) m_finger.reset();
}

// --- Categories ------------------------------------------------------------------------------------------------------

void KuiDynamicShopVN::refreshCategory(int tab, bool request) {
    if (m_purchase) return;
    CloseDialog(kItemTooltipTag);
    if (tab != Tab()) ResetClientShopBuyState();
    m_record.selectedTab = tab;
    updateTabs();
    if (!g_pCoreShell) return;

    ClientPlayer().m_BuyInfo.selectedTab = tab;
    ClientPlayer().m_BuyInfo.currencyKind = m_record.currencyKinds[tab];
    // A server that is still opening the shop would sell from this tab, while its record has another one shown.
    if (request && !m_awaitsRecord) TellTab();
    m_hasServersGoods = false;
    if (HasItemData()) AskForGoods();
    UpdateData();
    SetPage(0);
}

void KuiDynamicShopVN::TellTab() {
    g_pCoreShell->OperationRequest(OperationKind::OpenMarketPage{Tab(), m_record.shops[Tab()]});
    m_serverHasTab = true;
}

void KuiDynamicShopVN::updateTabs() {
    for (int tab = 0; Button* const button : m_tabs) {
        const bool chosen = tab++ == Tab();
        ButtonPictures pictures = PicturesOf(kMarketButtons + "tab");
        if (chosen) pictures.normal = pictures.pressed;
        button->setPictures(pictures);
        button->child(kButtonTextTag)->setColor(chosen ? kChosenTabText : kTabText);
    }
}

void KuiDynamicShopVN::AskForGoods() {
    if (!m_serverHasTab) TellTab();  // it answers with the goods of its open shop
    SendClientRequestDynamicShopPage(1);
    m_askedTabs.push_back(Tab());
    once("patience", kPatience, [this] {
        m_askedTabs.clear();
        if (!m_goods.empty()) return;
        m_hasServersGoods = m_tabOfGoods == Tab();
        UpdateData();
        SetPage(0);
    });
}

void KuiDynamicShopVN::GoodsArrived() {
    m_hasServersGoods = std::ranges::all_of(m_askedTabs, [this](int tab) { return tab == Tab(); });
    m_tabOfGoods = m_askedTabs.empty() ? Tab() : m_askedTabs.front();
    if (!m_askedTabs.empty()) m_askedTabs.pop_front();
    if (!HasItemData()) return;
    UpdateData();
    SetPage(m_page);
}

void KuiDynamicShopVN::UpdateData() {
    const std::vector<KUiShopRow> rows = g_pCoreShell->GetDataDynamicShop(m_record.shops[Tab()]).rows;
    m_goods.clear();
    if (HasItemData() && !m_hasServersGoods) return;
    for (const KUiShopRow& row : rows) m_goods.push_back(row.obj.id);
}

// --- Pages -----------------------------------------------------------------------------------------------------------

int KuiDynamicShopVN::PageCount() const {
    return static_cast<int>((m_goods.size() + TreasureCards::kOnPage - 1) / TreasureCards::kOnPage);
}

void KuiDynamicShopVN::SetPage(int page) {
    m_cardsAreOld = m_purchase.has_value();
    if (m_cardsAreOld) return;
    CloseDialog(kItemTooltipTag);
    const int pages = PageCount();
    m_page = std::clamp(page, 0, std::max(pages - 1, 0));

    const auto fromHere = std::span(m_goods).subspan(m_page * TreasureCards::kOnPage);
    const bool waits = m_tabs.empty() || (HasItemData() && !m_askedTabs.empty());
    m_cards->Show(fromHere.first(std::min(fromHere.size(), TreasureCards::kOnPage)),
                  Tcvn3(waits ? "Đang tải bảo vật..." : "Danh mục chưa có vật phẩm."));
    m_pageLabel->setText(FormatText("Trang %d / %d", std::min(m_page + 1, pages), pages));
    m_previous->setEnabled(m_page > 0);
    m_next->setEnabled(m_page + 1 < pages);
}

void KuiDynamicShopVN::TurnPage(int by) {
    if (!m_purchase) SetPage(m_page + by);
}

void KuiDynamicShopVN::showItemDescription(int goodsId, const Node& picture) {
    if (!m_purchase)
        ShopTooltip::Open(*this, goodsId, getRect(picture), static_cast<int>(picture.contentSize().width), kTooltipZ);
}

// --- Buying ----------------------------------------------------------------------------------------------------------

void KuiDynamicShopVN::buyCallBackFunc(int goodsId) {
    const ShopOffer offer = ShopOffer::Find(goodsId);
    if (m_purchase || !offer.goods) return;
    CloseDialog(kItemTooltipTag);
    Node* const dialog = KuiZarvPurchaseVN::create(
        ShownTerms(offer), [this](int count, std::string& message) { return confirmPurchase(count, message); },
        [this] { PurchaseClosed(); });
    if (OpenDialog(kPurchaseTag, dialog, kPurchaseZ)) m_purchase = {goodsId, GoodsKey(offer)};
}

/// UTF-8; empty when all is as the dialog showed it.
std::string_view KuiDynamicShopVN::Objection(int count) const {
    const BuySellInfo& open = ClientPlayer().m_BuyInfo;
    if (!m_purchase || !g_pCoreShell || open.selectedTab != Tab() || open.shops[Tab()] != m_record.shops[Tab()] ||
        count < 1 || count > ShopOffer::kMostPieces)
        return "Danh mục đã thay đổi. Hãy chọn lại vật phẩm.";
    if (m_awaitsRecord) return "Đang tải bảo vật...";
    if (!std::ranges::count(m_goods, m_purchase->goodsId)) return "Vật phẩm đã thay đổi. Hãy chọn lại.";
    if (GoodsKey(ShopOffer::Find(m_purchase->goodsId)) != m_purchase->key)
        return "Thông tin hoặc giá đã đổi. Hãy chọn lại vật phẩm.";
    return {};
}

bool KuiDynamicShopVN::confirmPurchase(int count, std::string& message) {
    if (const std::string_view objection = Objection(count); !objection.empty()) {
        message = Tcvn3(objection);
        return false;
    }
    if (!m_serverHasTab) TellTab();
    const uint32_t before = GetClientShopBuySequence();
    g_pCoreShell->OperationRequest(OperationKind::ShopBuy{m_purchase->goodsId, count});
    if (GetClientShopBuySequence() != before) return true;
    message = Tcvn3("Chưa gửi được yêu cầu mua. Vui lòng thử lại.");
    return false;
}

void KuiDynamicShopVN::PurchaseClosed() {
    m_purchase.reset();
    if (m_cardsAreOld) SetPage(m_page);
}
