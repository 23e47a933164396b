/*
 * Builds a dialog that asks for a quantity and keeps the total, the message and the confirm button
 * in step with it. Quantity() is the one check behind both the display and the purchase:
 * refreshAmount runs it when the text changes, and confirmPurchase runs it again before
 * m_onConfirm is called. The answer of m_onConfirm decides whether the dialog closes. Meanwhile
 * update() calls layoutPanel, which follows changes of the screen area.
 */
#include "ui/trade/KuiZarvPurchaseVN.h"

#include "base/text/Literals.h"
#include "core/item/ShopOffer.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Panel.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"
#include "ui/trade/FittedText.h"
#include "ui/trade/PictureButtons.h"
#include "ui/trade/TreasurePieces.h"

#include <algorithm>

using namespace engine;
using TextColor::kYellow;

static constexpr Size kPanel{512, 440};
static constexpr float kScreenMargin = 16, kIconSide = 88;
static constexpr ButtonPlace kConfirm{"confirm", {142, 50}, {168, 48}}, kCancel{"cancel", {370, 50}, {168, 48}};
// Enough for the range of 1 - 150 that the dialog shows.
static constexpr int kDigits = 3;
static constexpr Color kPale{225, 225, 215}, kLight{230, 230, 220};

std::string KuiZarvPurchaseVN::ItemInfo::PriceText() const {
    // A negative price is raised to 0 before the cast, which would otherwise turn -1 into
    // 18446744073709551615.
    return ZqMarketplaceCurrency::Amount(static_cast<uint64_t>(std::max<int64_t>(unitPrice, 0)), currency);
}

KuiZarvPurchaseVN* KuiZarvPurchaseVN::create(const ItemInfo& info, OnConfirm onConfirm, std::function<void()> onClose) {
    return make<KuiZarvPurchaseVN>(info, std::move(onConfirm), std::move(onClose));
}

bool KuiZarvPurchaseVN::init(const ItemInfo& info, OnConfirm onConfirm, std::function<void()> onClose) {
    // Loaded first, so that a missing picture ends init before a callback is stored or a node
    // added.
    Sprite* const background = Sprite::create("ui/zarv/purchase.png");
    if (!background || !Layer::init()) return false;
    m_info = info;
    m_onConfirm = std::move(onConfirm);
    m_onClose = std::move(onClose);

    Panel *const dimmer = Panel::create({}), *const panel = Panel::create(kPanel);
    dimmer->setBackground({0, 0, 0, 165});
    dimmer->setAnchor({0, 0});
    panel->setAnchor({0.5f, 0.5f});
    for (Panel* const each : {dimmer, panel}) each->setTouch(true);
    add(m_dimmer = dimmer);
    add(m_panel = panel, 1, "purchase");

    background->setContentSize(kPanel);
    background->setPosition(kPanel.width / 2, kPanel.height / 2);
    panel->add(background);
    if (Sprite* const icon = Sprite::create(info.icon.get())) {
        FitInSquare(*icon, kIconSide);
        icon->setPosition(74, 321);
        panel->add(icon, 2);
    }
    AddTexts();
    AddControls();
    // Needs both calls above: AddTexts finds m_total and m_message, and AddControls sets
    // m_quantity and m_confirm.
    refreshAmount();
    setUpdating(true);
    return true;
}

// --- What it shows ---------------------------------------------------------------------------------------------------

void KuiZarvPurchaseVN::AddTexts() {
    const std::string batch = Tcvn3(FormatText("Mỗi lượt: %d vật phẩm", std::max(m_info.batchSize, 1)));
    // clang-format off
    const struct {
        std::string_view name;
        float x, fromTop, width, height;
        int fontSize;
        Color color;
        std::string text;
        Align align = Align::Left;
    } rows[] = {
        {"name",     28,  20,  456, 40, 18, {255, 235, 175}, m_info.name, Align::Center},
        {"",         144, 78,  336, 22, 16, kPale,           Tcvn3("Giá bán")},
        {"price",    144, 105, 336, 30, 18, kYellow,         m_info.PriceText()},
        {"batch",    144, 140, 336, 23, 14, kPale,           batch},
        {"currency", 30,  178, 450, 30, 16, kLight,          Tcvn3("Loại tiền: ") + m_info.currency},
        {"",         30,  219, 110, 30, 16, kLight,          Tcvn3("Tổng tiền:")},
        {"total",    144, 219, 336, 30, 16, kYellow,         ""},
        {"",         30,  278, 112, 30, 16, kLight,          Tcvn3("Số lượng")},
        {"",         378, 278, 100, 30, 14, {192, 192, 182}, "1 - 150", Align::Right},
        {"message",  28,  320, 456, 30, 14, {255, 150, 110}, "", Align::Center},
    };
    // clang-format on
    for (const auto& row : rows) {
        // `fromTop` is measured down from the panel's upper edge, while the box wants its lower
        // left corner: the name row gets y = 440 - 20 - 40 = 380.
        const Rect box{{row.x, kPanel.height - row.fromTop - row.height}, {row.width, row.height}};
        AddBoxedLabel(*m_panel, row.text, box, row.fontSize, row.color, row.align)->setName(row.name);
    }
    // Found by the names in the table above, so those two names must match.
    m_total = m_panel->child<LegacyBitmapLabel>("total");
    m_message = m_panel->child<LegacyBitmapLabel>("message");
}

void KuiZarvPurchaseVN::AddControls() {
    m_quantity = EditBox::create({218, 30});
    m_quantity->setAnchor({0.5f, 0.5f});
    m_quantity->setPosition(253, 147);
    m_quantity->setFont("fonts/VNCOUR_TCVN3.ttf", 18, kYellow);
    m_quantity->setMaxLength(kDigits);
    m_quantity->setMode(EditBox::Mode::Numeric);
    // Set before the handlers are attached, because refreshAmount uses m_confirm, which is created
    // further down.
    m_quantity->setText("1");
    m_quantity->onChange([this](EditBox&, const std::string&) { refreshAmount(); });
    m_quantity->onReturn([this](EditBox&) { refreshAmount(); });
    m_panel->add(m_quantity, 3, "quantity");

    m_confirm = &AddAnswerButton(*m_panel, DialogAnswer::Confirm, kConfirm, 16, [this] { confirmPurchase(); });
    AddAnswerButton(*m_panel, DialogAnswer::Cancel, kCancel, 16, [this] { dismiss(); });
}

void KuiZarvPurchaseVN::onEnter() {
    // Forgets the last area, so that layoutPanel does its work even if the area is the same as
    // before.
    m_area = {};
    layoutPanel();
}

void KuiZarvPurchaseVN::layoutPanel() {
    const Rect area = SafeAreaIn(*this);
    if (area == m_area) return;
    m_area = area;
    // The tighter side decides, and the panel is not enlarged beyond its own size. An area of 480
    // by 320 gives min(304 / 440, 464 / 512, 1), about 0.69.
    m_panel->setScale(std::min(
        {(area.size.height - kScreenMargin) / kPanel.height, (area.size.width - kScreenMargin) / kPanel.width, 1.f}));
    m_panel->setPosition(area.center());
    // The dimmer covers the whole visible screen, not just the safe area in which the panel is
    // centred.
    m_dimmer->setPosition(toLocal(screen().visible.origin));
    m_dimmer->setContentSize(screen().visible.size);
}

std::optional<int> KuiZarvPurchaseVN::Quantity() const {
    const std::string& text = m_quantity->text();
    const std::optional<int> count = text.size() <= kDigits ? ExactNumber(text) : std::nullopt;
    // An empty optional compares as less than any number, so `count >= 1` also rejects text that
    // is no number. A unit price below 1 rules out every quantity.
    return count >= 1 && count <= ShopOffer::kMostPieces && m_info.unitPrice >= 1 ? count : std::nullopt;
}

void KuiZarvPurchaseVN::refreshAmount() {
    const std::optional<int> count = Quantity();
    m_confirm->setEnabled(count && !m_closing);
    // The price is named first, since no other quantity would help against a bad one.
    m_message->setText(count                  ? ""
                       : m_info.unitPrice < 1 ? Tcvn3("Giá vật phẩm chưa hợp lệ.")
                                              : Tcvn3("Nhập số lượng từ 1 đến 150."));
    // The unit price is for one batch, so 3 at 20000 come to 60000 whatever batchSize is. A count
    // implies a price of at least 1, which makes the cast to unsigned harmless.
    m_total->setText(
        count ? ZqMarketplaceCurrency::Amount(static_cast<uint64_t>(m_info.unitPrice) * *count, m_info.currency) : "-");
}

// --- What its buttons do ---------------------------------------------------------------------------------------------

void KuiZarvPurchaseVN::confirmPurchase() {
    // m_busy stops a second request if m_onConfirm leads back here before it has returned.
    if (m_closing || m_busy) return;
    const std::optional<int> count = Quantity();
    if (!count) return refreshAmount();

    std::string message;
    m_busy = true;
    const bool sent = m_onConfirm && m_onConfirm(*count, message);
    m_busy = false;
    if (sent) return dismiss();
    // The callback's message is shown as it is, so it must already be TCVN3; the fallback is
    // converted here.
    m_message->setText(message.empty() ? Tcvn3("Chưa gửi được yêu cầu mua.") : message);
}

void KuiZarvPurchaseVN::dismiss() {
    // The flag is set before m_onClose runs, so a callback that calls dismiss() again returns at
    // once.
    if (std::exchange(m_closing, true)) return;
    // Keeps the dialog alive until the end of this method, even if m_onClose takes it out of the
    // tree.
    const Ref<Node> alive(this);
    if (m_onClose) m_onClose();
    remove();
}
