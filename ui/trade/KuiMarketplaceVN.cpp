#include "ui/trade/KuiMarketplaceVN.h"

#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "core/market/ZqStallMarketplace.h"
#include "engine/app/App.h"
#include "engine/widget/Panel.h"
#include "ui/common/Captions.h"
#include "ui/common/KuigetStringInUI.h"
#include "ui/trade/MarketplaceItemTooltip.h"
#include "ui/trade/MarketplaceLook.h"

#include <algorithm>

using namespace engine;
using namespace MarketplaceLook;
using ZqStallMarketplace::Market;

namespace {

constexpr Size kSize{960, 640};
constexpr float kMargins = 24, kDragMargin = 4;
constexpr Color kDim{0, 0, 0, 150}, kGold{255, 218, 100};

// clang-format off
constexpr Rect kTitle      {{345, 575}, {270, 30}};
constexpr Rect kHeader     {{0, 552},   {896, 88}};
constexpr Rect kList       {{36, 92},   {888, 400}};
constexpr Rect kPage       {{320, 60},  {320, 24}};
constexpr Rect kStatus     {{44, 43},   {872, 16}};
constexpr Rect kCategories {{284, 181}, {226, 324}};

constexpr ButtonPlace kClose    {"market-close",    {922, 588}, {30, 28}};
constexpr ButtonPlace kSeller   {"market-seller",   {152, 523}, {246, 28}};
constexpr ButtonPlace kCategory {"market-category", {397, 523}, {226, 28}};
constexpr ButtonPlace kApply    {"market-apply",    {557, 523}, {70, 28}};
constexpr ButtonPlace kClear    {"market-clear",    {661, 523}, {116, 28}};
constexpr ButtonPlace kReload   {"market-reload",   {832, 523}, {200, 28}};
constexpr ButtonPlace kPrevious {"market-previous", {250, 70},  {34, 24}};
constexpr ButtonPlace kNext     {"market-next",     {710, 70},  {34, 24}};
// clang-format on

constexpr int kStatusSize = 12;
constexpr char kChooser[] = "market-categories";
constexpr int kSellerInputTag = 700, kSellerInputZ = 10, kTooltipZ = 20;

}  // namespace

KuiMarketplaceVN* KuiMarketplaceVN::create(OnClose onClose) { return make<KuiMarketplaceVN>(std::move(onClose)); }

bool KuiMarketplaceVN::init(OnClose onClose) {
    if (!InitModal(Sprite::create("ui/marketplace/frame.png"), kSize, kMargins, kDim, std::move(onClose))) return false;
    m_filter.wire = Market().filter;
    AddControls();
    ShowFilter();
    setUpdating(true);
    ZqStallMarketplace::SetMarketVisible(true);
    ZqStallMarketplace::OpenMarket();
    return true;
}

void KuiMarketplaceVN::AddControls() {
    addLabel(frame(), Tcvn3("Chợ Trời"), kTitle, kGold, 18, Align::Center);
    Panel* const header = Panel::create(kHeader.size);
    header->setPosition(kHeader.origin);
    header->setTouch(true);
    header->onTouch([this](Widget&, TouchPhase phase, const Touch& touch) { headerTouch(phase, touch); });
    frame().add(header, 3, "market-header");
    AddPictureButton(frame(), kClose, Pictures("close"), [this] { buttonCallBackFunc(); });

    m_seller = &AddTextButton(frame(), kSeller, "", [this] { openSellerInput(); });
    m_category = &AddTextButton(frame(), kCategory, "", [this] { openCategories(); });
    AddTextButton(frame(), kApply, Tcvn3("Lọc"), [this] { applyFilter(); });
    AddTextButton(frame(), kClear, Tcvn3("Xóa lọc"), [this] { clearFilter(); });
    AddTextButton(frame(), kReload, Tcvn3("Tải lại"), [this] { applyFilter(); });

    m_cards = MarketplaceCards::create(kList.size);
    m_cards->setPosition(kList.origin);
    m_cards->onIcon = [this](ListingKey key, Rect icon) { showTooltip(key, icon); };
    m_cards->onBuy = [this](ListingKey key) { buyItem(key); };
    frame().add(m_cards, 1, "market-list");

    m_previous = &AddPictureButton(frame(), kPrevious, Pictures("previous"), [this] { page(-1); });
    m_next = &AddPictureButton(frame(), kNext, Pictures("next"), [this] { page(1); });
    m_page = addLabel(frame(), "", kPage, {228, 218, 193}, 13, Align::Center);
    m_page->setName("market-page");
    m_status = addLabel(frame(), "", kStatus, kGold, kStatusSize, Align::Left);
    m_status->setName("market-status");
}

void KuiMarketplaceVN::onExit() {
    ZqStallMarketplace::SetMarketVisible(false);
    GameWindow::onExit();
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiMarketplaceVN::update(Seconds) {
    ZqStallMarketplace::SetMarketVisible(true);  // a new connection has forgotten it
    ZqStallMarketplace::Tick();
    if (m_seenGeneration != ZqStallMarketplace::Generation()) rebuild();

    const bool isReady = IsReady();
    m_cards->SetBuyEnabled(isReady);
    m_previous->setEnabled(isReady && Market().page.page > 0);
    m_next->setEnabled(isReady && Market().page.page + 1 < Market().page.pageCount);
}

bool KuiMarketplaceVN::IsReady() const {
    return Market().MayAsk(ZqStallMarketplace::Now()) && Market().HasFilter(m_filter.wire);
}

void KuiMarketplaceVN::rebuild() {
    m_seenGeneration = ZqStallMarketplace::Generation();
    closeTooltip();
    m_cards->rebuild();
    const uint32_t pages = Market().page.pageCount, total = Market().page.total;
    m_page->setText(Tcvn3(FormatText("Trang %u/%u | %u vật phẩm", pages ? Market().page.page + 1 : 0, pages, total)));
    m_status->setText(fitText(ZqStallMarketplace::MarketStatus(), kStatusSize, kStatus.size));
}

void KuiMarketplaceVN::ShowFilter() {
    setButtonText(*m_seller, m_filter.SellerCaption());
    setButtonText(*m_category, m_filter.CategoryCaption());
}

// --- Cards and pages -------------------------------------------------------------------------------------------------

void KuiMarketplaceVN::showTooltip(ListingKey key, Rect icon) {
    if (Market().IsBusy()) return;
    closeTooltip();
    m_cards->Arm({});
    const KMarketplaceWire::Row* const row = Market().FindRow(key.listingId, key.itemId);
    if (!row) return;
    auto* const tooltip =
        MarketplaceItemTooltip::create(ZqStallMarketplace::BuildMarketplacePreviewItem(row->data), icon);
    if (!OpenDialog(kItemTooltipTag, tooltip, kTooltipZ)) m_status->setText("Khong the hien thong tin vat pham.");
}

void KuiMarketplaceVN::closeTooltip() { CloseDialog(kItemTooltipTag); }

void KuiMarketplaceVN::buyItem(ListingKey key) {
    if (!IsReady() || !Market().FindRow(key.listingId, key.itemId)) return;
    closeTooltip();
    if (!m_cards->IsArmed(key)) return m_cards->Arm(key);
    m_cards->Arm({});
    ZqStallMarketplace::BuyMarket(key.listingId, key.itemId);
}

void KuiMarketplaceVN::page(int direction) {
    const uint32_t current = Market().page.page;
    if (Market().IsBusy() || (direction < 0 && current == 0)) return;
    closeTooltip();
    ZqStallMarketplace::QueryMarket(m_filter.wire, direction < 0 ? current - 1 : current + 1, false);
}

// --- Filtering -------------------------------------------------------------------------------------------------------

void KuiMarketplaceVN::applyFilter() {
    closeTooltip();
    CloseCategories();
    ShowFilter();
    if (!Market().open)
        ZqStallMarketplace::OpenMarket(m_filter.wire);
    else if (!ZqStallMarketplace::QueryMarket(m_filter.wire, 0, true))
        m_status->setText("Doi phan hoi GS va cach moi thao tac it nhat 1 giay.");
}

void KuiMarketplaceVN::clearFilter() {
    if (Market().IsBusy()) return;
    m_filter = {};
    applyFilter();
}

void KuiMarketplaceVN::openSellerInput() {
    if (IsDialogOpen(kSellerInputTag) || Market().IsBusy()) return;
    closeTooltip();
    const InputRequest name{.title = "Ten nguoi ban (nhap * de bo loc)",
                            .minimum = 1,
                            .maximum = 80,
                            .kind = InputRequest::kText,
                            .mode = InputMode::Local};
    auto* const input = KuigetStringInUI::create(name, [this](const std::optional<std::string>& typed) {
        if (typed) sellerInputDone(*typed);
    });
    if (OpenDialog(kSellerInputTag, input, kSellerInputZ)) input->allowInnerBlanks = true;
}

void KuiMarketplaceVN::sellerInputDone(std::string_view typed) {
    if (m_filter.SetSeller(typed))
        applyFilter();
    else
        m_status->setText("Ten nguoi ban toi da 31 byte.");
}

void KuiMarketplaceVN::openCategories() {
    if (Market().IsBusy()) return;
    closeTooltip();
    if (frame().child(kChooser)) return CloseCategories();

    Panel* const chooser = Panel::create(kCategories.size);
    chooser->setPosition(kCategories.origin);
    frame().add(chooser, 5, kChooser);
    const Size size{kCategories.size.width, kCategories.size.height / MarketplaceCategoryNames.size()};
    for (int row = 0; row < std::ssize(MarketplaceCategoryNames); row++) {
        const std::string name = "category-" + std::to_string(row);
        const Vec2 middle{size.width / 2, kCategories.size.height - (row + 0.5f) * size.height};
        Button& button =
            AddTextButton(*chooser, {name, middle, size}, Tcvn3(MarketplaceCategoryNames[row]), [this, row] {
                m_filter.SetCategory(row);
                applyFilter();
            });
        if (row != m_filter.Category()) continue;
        button.setPictures({.normal = Pictures("tab").pressed});
        setButtonText(button, m_filter.CategoryCaption(), TextColor::kYellow);
    }
}

void KuiMarketplaceVN::CloseCategories() { frame().removeChild(kChooser); }

// --- Moving ----------------------------------------------------------------------------------------------------------

void KuiMarketplaceVN::headerTouch(TouchPhase phase, const Touch& touch) {
    if (phase == TouchPhase::Began) {
        closeTooltip();
        CloseCategories();
        m_panelStart = frame().position();
    } else if (phase != TouchPhase::Cancelled) {
        movePanel(m_panelStart + toLocal(touch.point) - toLocal(touch.start));
    }
}

void KuiMarketplaceVN::movePanel(Vec2 target) {
    const auto keptWithin = [](float wish, float middle, float room, float own) {
        const float play = std::max((room - own) / 2 - kDragMargin, 0.f);
        return std::clamp(wish, middle - play, middle + play);
    };
    const Vec2 middle = toLocal(screen().visible.center());
    const Size room = screen().visible.size, own = frame().bounds().size;
    PlaceFrame({keptWithin(target.x, middle.x, room.width, own.width),
                keptWithin(target.y, middle.y, room.height, own.height)});
}
