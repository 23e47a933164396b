/*
 * Writes the captions, figures, money and refusals of windows and reads typed numbers. A
 * `CaptionLabel` remembers the format and figures it last wrote and sets its text again only when
 * one of them differs. `CaptionTable` makes such labels from rows and finds them by name; it keeps
 * plain pointers, so it must not be used once the parent has let the labels go.
 */
#include "ui/common/Captions.h"

#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/shell/SystemMessage.h"
#include "widgets/MoneyDescType.h"

#include <algorithm>
#include <cassert>
#include <charconv>
#include <limits>

using namespace engine;

// Forgetting the figures makes the next figures appear even if they equal those shown before this
// text.
void CaptionLabel::Show(std::string_view text) {
    m_figures.reset();
    setText(text);
}

// "money" is no format but a mark that keeps an amount and its currency apart from two equal
// figures written in another way.
void CaptionLabel::ShowMoney(int amount, int currency) {
    if (Changes("money", {amount, currency})) setText(MoneyText(amount, currency));
}

// Unused places are 0, so the format must be compared too: 5 as "%d" and 5 with 0 as "%d/%d" hold
// the same figures. An answer of true has already stored the new ones, so the caller must write
// the text.
bool CaptionLabel::Changes(std::string_view format, const Figures& figures) {
    if (m_figures == figures && m_format == format) return false;
    m_figures = figures;
    m_format = format;
    return true;
}

CaptionLabel* AddCaption(Node& parent, const Caption& row) {
    auto* const label =
        make<CaptionLabel>(row.text, row.size, row.box, row.align, row.vertical, row.encoding, row.outline);
    label->setAnchor(row.anchor);
    label->setPosition(row.place);
    label->setScale(row.scale);
    label->setColor(row.color);
    parent.add(label, row.z, row.name);
    return label;
}

void CaptionTable::AddTo(Node& parent, std::span<const Caption> rows, Vec2 shift) {
    // A copy, because the shift must not alter the caller's rows.
    for (Caption row : rows) {
        row.place += shift;
        m_labels.push_back(AddCaption(parent, row));
    }
}

CaptionLabel& CaptionTable::operator[](std::string_view name) const {
    const auto found = std::ranges::find(m_labels, name, &Node::name);
    assert(found != m_labels.end());
    return **found;
}

std::string KeyText(std::string_view key) { return translate(strCoreInfo[key]); }

// 9999 takes the first form, 20000 the second with 2, and 25000 the third with 2 and 5000.
// Negative amounts take the first form whole.
std::string MoneyText(int amount, int currency) {
    constexpr int kGroup = 10000;
    const std::string unit = MoneyDescType(currency);
    if (amount < kGroup) return FormatText(KeyText("Label_Money_1"), amount, unit);
    if (amount % kGroup == 0) return FormatText(KeyText("Label_Money_2"), amount / kGroup, unit);
    return FormatText(KeyText("Label_Money_3"), amount / kGroup, amount % kGroup, unit);
}

bool RefuseInBox(std::string_view key, bool replace) {
    ccMessageBox_new(KeyText(key), {}, replace);
    return false;
}

bool RefuseInLine(std::string_view key) {
    ShowSystemMessage(strCoreInfo[key]);
    return false;
}

static std::string_view LeadingDigits(std::string_view text) {
    return text.substr(0, text.find_first_not_of("0123456789"));
}

// "12a" gives 12. Digits too many for an int give the largest int.
int TypedNumber(std::string_view text) {
    const std::string_view digits = LeadingDigits(text);
    return digits.empty() ? 0 : ExactNumber(digits).value_or(std::numeric_limits<int>::max());
}

std::optional<int> ExactNumber(std::string_view text) {
    int number = 0;
    // `from_chars` alone would accept a minus sign and ignore letters after the number, so the
    // digits are tested first. An empty text passes that test and fails in `from_chars`.
    if (LeadingDigits(text) != text ||
        std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc{})
        return {};
    return number;
}
