/*
 * Builds the price dialog and turns the typed text into a number for m_onConfirm. The chosen
 * currency is the shared state: the marks on the buttons, the unit, the status line and the
 * refusal in confirmPrice follow m_currency. A refused currency, a bad number or a failed callback
 * leaves the dialog open with a status text, and a price that was taken closes it.
 */
#include "ui/trade/KuiStallPrice.h"

#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "engine/widget/EditBox.h"
#include "net/bridge/KStallPriceWire.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"
#include "ui/trade/FittedText.h"
#include "ui/trade/PictureButtons.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr char kFrame[] = "\\ui\\stallprice\\frame.spr", kMark[] = "\\spr\\ui3\\checkbox.spr";
constexpr Size kSize{384, 324};
constexpr float kMargins = 20;
constexpr Color kDim{0, 0, 0, 135};

// Boxes from their lower left corners; what can be touched by its middle.
constexpr Rect kTitle{{64, 248}, {256, 37}}, kPriceCaption{{36, 222}, {162, 20}}, kUnit{{280, 182}, {64, 30}},
    kStatus{{36, 85}, {312, 28}};
constexpr Vec2 kPriceAt{158, 197};
constexpr Size kPriceSize{220, 30}, kCurrencySize{96, 38};
constexpr ButtonPlace kConfirm{"price-confirm", {112, 60}, {136, 46}}, kCancel{"price-cancel", {272, 60}, {136, 46}};

// The position in this table is also the index into m_currencyMarks, which has room for three
// buttons. A further currency needs that array to grow as well.
constexpr struct {
    StallPriceCurrency code;
    std::string_view name, caption, unit;
    Vec2 middle;
} kCurrencies[] = {
    {StallPriceCurrency::Money, "price-money", "Lượng", "Lượng", {88, 134}},
    {StallPriceCurrency::Coins, "price-coins", "Đồng", "xu", {192, 134}},
    {StallPriceCurrency::Points, "price-ingots", "KNB", "KNB", {296, 134}},
};
constexpr Vec2 kMarkAt{12, 19};
constexpr float kMarkSide = 22;
constexpr Rect kCurrencyCaption{{29, 0}, {65, 38}};

constexpr std::string_view kNoIngots = "GS chưa hỗ trợ KNB.";

}  // namespace

KuiStallPrice* KuiStallPrice::create(bool priceTypes, const KItem& item, OnConfirm onConfirm, OnClose onClose) {
    return make<KuiStallPrice>(priceTypes, item, std::move(onConfirm), std::move(onClose));
}

bool KuiStallPrice::init(bool priceTypes, const KItem& item, OnConfirm onConfirm, OnClose onClose) {
    if (!InitModal(SprPicture(kFrame), kSize, kMargins, kDim, std::move(onClose))) return false;
    // Set before the controls are built, because AddPriceBox takes the text length from it and
    // selectCurrency the refusal.
    m_priceTypes = priceTypes;
    m_onConfirm = std::move(onConfirm);

    AddBoxedLabel(frame(), Tcvn3("Định giá vật phẩm"), kTitle, 16, {239, 213, 145}, Align::Center);
    AddBoxedLabel(frame(), Tcvn3("Giá bán"), kPriceCaption, 14, {213, 212, 197}, Align::Left);
    m_unitLabel = AddBoxedLabel(frame(), "", kUnit, 14, TextColor::kYellow, Align::Center);
    m_unitLabel->setName("price-unit");
    m_statusLabel = AddBoxedLabel(frame(), "", kStatus, 12, {255, 218, 100}, Align::Center);
    m_statusLabel->setName("price-status");
    AddPriceBox(item.m_StallPrice);
    if (!AddCurrencyButtons()) return false;
    // Comes after the labels and the buttons, since it writes to the unit and status labels and
    // switches the marks.
    selectCurrency(StallPriceCurrency{item.m_StallCurrency});
    AddAnswerButton(frame(), DialogAnswer::Confirm, kConfirm, 14, [this] { confirmPrice(); });
    AddAnswerButton(frame(), DialogAnswer::Cancel, kCancel, 14, [this] { dismiss(); });
    return true;
}

void KuiStallPrice::AddPriceBox(int initialPrice) {
    m_priceBox = EditBox::create(kPriceSize);
    m_priceBox->setFont("fonts/VNCOUR_TCVN3.ttf", 16, TextColor::kYellow);
    m_priceBox->setMode(EditBox::Mode::Numeric);
    // This limits typing alone: eight digits still allow 99999999, and confirmPrice compares with
    // the real limit.
    m_priceBox->setMaxLength(m_priceTypes ? 10 : 8);
    // An item without a price starts with an empty box instead of a 0.
    if (initialPrice > 0) m_priceBox->setText(std::to_string(initialPrice));
    m_priceBox->setPosition(kPriceAt);
    frame().add(m_priceBox, 3, "price-input");
}

bool KuiStallPrice::AddCurrencyButtons() {
    for (size_t i = 0; const auto& currency : kCurrencies) {
        Button& button = AddPictureButton(frame(), {currency.name, currency.middle, kCurrencySize}, {},
                                          [this, code = currency.code] { selectCurrency(code); });
        // The range expression is evaluated once per button, so `i` moves on by one currency while
        // `look` takes frames 0 and 1 of the picture, which become the plain and the selected
        // mark.
        for (int look = 0; Node * &mark : m_currencyMarks[i++]) {
            mark = SprPicture(kMark, look++);
            if (!mark) return false;
            FitInSquare(*mark, kMarkSide);
            mark->setPosition(kMarkAt);
            button.add(mark, 1);
        }
        AddBoxedLabel(button, Tcvn3(currency.caption), kCurrencyCaption, 14, TextColor::kYellow, Align::Left);
    }
    return true;
}

// --- What its buttons do ---------------------------------------------------------------------------------------------

void KuiStallPrice::showStatus(std::string_view utf8) { m_statusLabel->setText(Tcvn3(utf8)); }

void KuiStallPrice::selectCurrency(StallPriceCurrency code) {
    const auto chosen = std::ranges::find_if(kCurrencies, [code](const auto& each) { return each.code == code; });
    // An unknown code changes nothing, neither the currency nor the marks.
    if (chosen == std::end(kCurrencies)) return;
    m_currency = code;
    for (size_t i = 0; const auto& [plain, selected] : m_currencyMarks) {
        selected->setVisible(kCurrencies[i++].code == code);
        plain->setVisible(!selected->isVisible());
    }
    m_unitLabel->setText(Tcvn3(chosen->unit));
    // Reads m_currency, so the assignment above must come first. A refused currency can still be
    // selected; it is explained here and stopped in confirmPrice. The empty text clears an earlier
    // message.
    showStatus(IsCurrencyRefused() ? kNoIngots : "");
}

void KuiStallPrice::confirmPrice() {
    if (IsClosed()) return;
    if (IsCurrencyRefused()) return showStatus(kNoIngots);
    const int highest = m_priceTypes ? KStallPriceWire::kHighestPrice : ZqStallPriceMarker::kHighestPrice;
    const std::optional<int> price = ExactNumber(m_priceBox->text());
    // The test for a missing number has to come first, as there is no value to compare then. A
    // price of 0 is accepted.
    if (!price || *price > highest) return showStatus(FormatText("Giá hợp lệ: 0 - %d.", highest));
    // A missing callback counts as a failure. The typed price stays in the box for another try.
    if (!m_onConfirm || !m_onConfirm(*price, m_currency)) return showStatus("Chưa lưu được giá. Vui lòng thử lại.");
    dismiss();
}
