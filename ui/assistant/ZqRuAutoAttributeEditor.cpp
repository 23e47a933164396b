/*
 * Edits the list of loot rules, each made of an attribute, a comparison and a whole number. The
 * rules live in the core's settings and are fetched from there on each use; the editor itself
 * keeps only the draft, which is the chosen attribute, the comparison, the typed texts and the
 * index of the selected rule. Picking a suggestion or a rule fills the draft, and adding, editing
 * or deleting changes the list, saves the settings and redraws the rows. The settings can be
 * replaced from outside, so an index is checked against the list before a rule is read or changed
 * through it.
 */
#include "ui/assistant/ZqRuAutoAttributeEditor.h"

#include "assistant/MatchName.h"
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/core/ZqAutoLootAttributes.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/ListRows.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"

#include <algorithm>
#include <charconv>

using namespace engine;
using Rule = RUAutoBlueLootRule;

static constexpr float kHeight = 515, kFontSize = 24, kInputsY = 425, kButtonsY = 66;

// The order here is also the order of m_ComparisonButtons. The steps of 53 in x leave 5 between
// buttons that are 48 wide.
static constexpr struct {
    int comparison;
    std::string_view name, sign;
    float x;
} kComparisons[] = {{Rule::kGreater, "rule-greater", ">", 440},
                    {Rule::kEqual, "rule-equal", "=", 493},
                    {Rule::kLess, "rule-less", "<", 546}};

// A saved rule can name an attribute that the catalogue does not have. It still gets a text, so
// its row shows up and can be selected and deleted.
static std::string attributeName(int id) {
    const auto* const attribute = ZqAutoLootAttributes::Catalog().Find(id);
    return attribute ? attribute->name : "Thuộc tính không còn khả dụng";
}

// --- Its parts -------------------------------------------------------------------------------------------------------

ZqRuAutoAttributeEditor* ZqRuAutoAttributeEditor::create(KAutoPlayCore& core, float width) {
    return make<ZqRuAutoAttributeEditor>(core, width);
}

// The core comes first because the parts read its settings while they are made. The last three
// calls fill the lists and tint or disable the buttons, so all of those must exist by then.
bool ZqRuAutoAttributeEditor::init(KAutoPlayCore& core, float width) {
    m_Core = &core;
    setContentSize({width, kHeight});
    AddSwitch();
    AddInputs();
    AddLists(width);
    addButton("rule-add", "Thêm", {80, kButtonsY}, 160, [this] { saveRule(false); });
    m_EditButton = addButton("rule-edit", "Sửa", {254, kButtonsY}, 160, [this] { saveRule(true); });
    m_DeleteButton = addButton("rule-delete", "Xóa", {428, kButtonsY}, 160, [this] { deleteRule(); });
    setComparison(Rule::kEqual);
    refreshSuggestions("");
    refreshRules();
    return true;
}

void ZqRuAutoAttributeEditor::AddSwitch() {
    CheckBox* const box = AddAt(
        *this, CheckBox::create({.background = StyleAPicture("checkbox_off"), .cross = StyleAPicture("checkbox_on")}),
        {23, 486});
    box->setName("rules-enabled");
    box->setSelected(m_Core->Settings().RU.Loot.BlueLootEnabled);
    box->onChange([this](CheckBox&, bool on) {
        // The switch takes effect and is saved at once, apart from the draft and its buttons.
        m_Core->Settings().RU.Loot.BlueLootEnabled = on;
        m_Core->SaveSettings();
    });
    addLabel("Lọc đồ xanh theo thuộc tính", {55, 486});
}

void ZqRuAutoAttributeEditor::AddInputs() {
    m_SearchBox = AddAt(*this, AutoUiCreateEdit(EditBox::Mode::SingleLine, "Tìm thuộc tính", 96, {405, 46}),
                        {202.5f, kInputsY}, 1);
    m_SearchBox->setName("rule-search");
    m_SearchBox->onChange([this](EditBox&, const std::string& text) {
        // Only a real change of the text drops the chosen attribute, since the box then no longer
        // names it. An event that repeats the text already searched for keeps the choice.
        if (text == m_SearchText) return;
        m_SelectedAttributeId = 0;
        refreshSuggestions(text);
    });
    // The callbacks hold a reference to the table's entry, which is sound because the table is
    // static and outlives the buttons.
    for (size_t index = 0; const auto& its : kComparisons)
        m_ComparisonButtons[index++] =
            addButton(its.name, its.sign, {its.x, kInputsY}, 48, [this, &its] { setComparison(its.comparison); });
    m_ValueBox = AddAt(*this, AutoUiCreateEdit(EditBox::Mode::Numeric, "Giá trị", 11, {125, 46}), {649, kInputsY});
    m_ValueBox->setName("rule-value");
    for (EditBox* const box : {m_SearchBox, m_ValueBox}) box->setFont(AutoUiFontName(), kFontSize, TextColor::kYellow);
}

void ZqRuAutoAttributeEditor::AddLists(float width) {
    constexpr float kGap = 18;
    // A width of 700 gives two lists of 341, the second starting at 359. A width below the gap
    // gives 0 instead of a negative size.
    const Size size{std::max(width - kGap, 0.f) / 2, 252};
    addLabel("Thuộc tính", {0, 373});
    m_SuggestionList = AutoMakeListView(*this, {0, 96}, size);
    m_SuggestionList->setName("rule-suggestions");
    addLabel("Điều kiện đã thêm", {size.width + kGap, 373});
    m_RuleList = AutoMakeListView(*this, {size.width + kGap, 96}, size);
    m_RuleList->setName("rule-list");
}

Node* ZqRuAutoAttributeEditor::addLabel(std::string_view text, Vec2 place, Color color) {
    return AddAt(*this, AutoUiCreateText(text, color, kFontSize), place, 0, kByLeftEdge);
}

Button* ZqRuAutoAttributeEditor::addButton(std::string_view name, std::string_view caption, Vec2 place, float width,
                                           std::function<void()> action) {
    Button* const button =
        AddAt(*this, StyleAButton("gold", {width, 44}, [action = std::move(action)](Node&) { action(); }), place);
    button->setName(name);
    SetButtonCaption(*button, caption, kFontSize)->setTag(AutoTag::ButtonCaption);
    return button;
}

// --- What they show --------------------------------------------------------------------------------------------------

void ZqRuAutoAttributeEditor::refreshSuggestions(std::string text) {
    // Remembered before the list is filled, so that a change event with the same text is ignored
    // by the search box's handler.
    m_SearchText = std::move(text);
    // The query and the names go through the same normalization, otherwise they could not be
    // compared. An empty query lists the whole catalogue.
    const std::string query = NormalizeMatchName(m_SearchText);
    m_SuggestionList->clear();
    for (const auto& [id, name] : ZqAutoLootAttributes::Catalog().All())
        if (query.empty() || ContainsFolded(NormalizeMatchName(name), query))
            AutoListAddRow(*m_SuggestionList, name, id == m_SelectedAttributeId, [this, id] { ChooseAttribute(id); });
    if (m_SuggestionList->count() == 0) AutoListPlaceholderRow(*m_SuggestionList, "Không tìm thấy thuộc tính");
    m_SuggestionList->jumpToTop();
}

/// A long name gives way to the condition, and to the dots that say so.
static std::string RuleText(const Rule& rule, int characters) {
    constexpr int kDots = 3;
    const char* const sign = rule.Comparison == Rule::kGreater ? " > " : rule.Comparison == Rule::kLess ? " < " : " = ";
    const std::string condition = sign + std::to_string(rule.Value), name = attributeName(rule.AttributeId);
    // With 20 characters and the condition " > 15", which takes 5, the name has room for 15. A
    // longer one is cut to 12, which leaves 3 for the dots. However narrow the row, at least 1 is
    // asked for.
    const int room = characters - static_cast<int>(condition.size());
    return (AutoUiCutText(name, room) == name ? name : AutoUiCutText(name, std::max(1, room - kDots))) + condition;
}

// Rows carry the index of their rule, so this has to run after each change to the list: a deletion
// moves the later rules up by one.
void ZqRuAutoAttributeEditor::refreshRules() {
    m_RuleList->clear();
    for (int index = 0; index < std::ssize(Rules()); index++)
        AutoListAddRow(*m_RuleList, RuleText(Rules()[index], AutoListCharacters(*m_RuleList)), index == m_SelectedRule,
                       [this, index] { SelectRule(index); });
    if (Rules().empty()) AutoListPlaceholderRow(*m_RuleList, "Chưa có điều kiện");
    ScrollToRow(*m_RuleList, m_SelectedRule);
    // Without a selected rule, index -1, there is nothing to edit or delete.
    for (Button* const button : {m_EditButton, m_DeleteButton}) button->setEnabled(m_SelectedRule >= 0);
}

// Sets the draft only; a selected rule keeps its comparison until saveRule(true). The tints are
// matched to the buttons by the order of the table.
void ZqRuAutoAttributeEditor::setComparison(int comparison) {
    constexpr Color kDim{142, 133, 118};
    m_Comparison = comparison;
    for (size_t index = 0; const auto& its : kComparisons)
        m_ComparisonButtons[index++]->setTints(its.comparison == comparison ? Color{} : kDim, {}, {});
}

void ZqRuAutoAttributeEditor::error(std::string_view text) {
    // The old message goes first, so there is at most one. An empty text therefore just clears it.
    removeChild("rule-message");
    if (!text.empty()) addLabel(text, {0, 25}, {255, 180, 115})->setName("rule-message");
}

// --- What the player does --------------------------------------------------------------------------------------------

std::vector<Rule>& ZqRuAutoAttributeEditor::Rules() const { return m_Core->Settings().RU.Loot.BlueLootRules; }

void ZqRuAutoAttributeEditor::ChooseAttribute(int id) {
    // The id is set before the suggestions are refreshed, as they mark the row that has it. The
    // text is then read back from the box, so the remembered search is exactly what the box holds.
    m_SelectedAttributeId = id;
    m_SearchBox->setText(attributeName(id));
    refreshSuggestions(m_SearchBox->text());
    error("");
}

void ZqRuAutoAttributeEditor::SelectRule(int index) {
    if (index >= std::ssize(Rules())) return;  // the settings were loaded anew under the window
    // The rule is copied, so the calls below do not depend on the list's element staying in place.
    // The index is stored here for refreshRules, which marks the row at the end.
    const Rule rule = Rules()[m_SelectedRule = index];
    ChooseAttribute(rule.AttributeId);
    setComparison(rule.Comparison);
    m_ValueBox->setText(std::to_string(rule.Value));
    refreshRules();
}

// The whole text must be one number that fits an int: "12" and "-5" pass, while "", "12a", "+5"
// and "3000000000" give no value.
static std::optional<int> WholeNumber(std::string_view text) {
    int number = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Adds the draft as a new rule or writes it over the selected one. The checks all come before the
// first change, so a refused draft leaves the list and the saved settings as they were.
void ZqRuAutoAttributeEditor::saveRule(bool edit) {
    // As an unsigned number -1 becomes huge, so this one comparison catches both no selection and
    // an index beyond a list that has become shorter.
    if (edit && static_cast<size_t>(m_SelectedRule) >= Rules().size()) return;
    if (!edit && Rules().size() >= AutoLimits::kBlueLootRules) return error("Danh sách điều kiện đã đầy");
    if (!ZqAutoLootAttributes::Catalog().Find(m_SelectedAttributeId)) return error("Chọn thuộc tính trong danh sách");
    const auto value = WholeNumber(m_ValueBox->text());
    if (!value) return error("Giá trị phải là số nguyên");

    if (!edit) {
        // A new rule is appended blank and selected, then filled by the same assignment as an
        // edited one. With two rules the index becomes 2 and the size 3; the index must be taken
        // before the list grows. The rule stays selected, so the edit button can change it next.
        m_SelectedRule = static_cast<int>(Rules().size());
        Rules().emplace_back();
    }
    Rules()[m_SelectedRule] = {m_SelectedAttributeId, m_Comparison, *value};
    m_Core->SaveSettings();
    error("");
    refreshRules();
}

void ZqRuAutoAttributeEditor::deleteRule() {
    // Covers no selection as well, since -1 turns into a huge unsigned number.
    if (static_cast<size_t>(m_SelectedRule) >= Rules().size()) return;
    Rules().erase(Rules().begin() + m_SelectedRule);
    m_Core->SaveSettings();

    // The draft is emptied along with the selection, as the index would otherwise point at the
    // rule that moved up. The rows are redrawn last, when the index is already -1, which also
    // disables the edit and delete buttons.
    m_SelectedAttributeId = 0;
    m_SelectedRule = -1;
    m_SearchBox->setText("");
    m_ValueBox->setText("");
    refreshSuggestions("");
    setComparison(Rule::kEqual);
    error("");
    refreshRules();
}
