// Nothing calls these yet.

#include "ui/assistant/unopened/ListEditor.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "base/common/KStrBase.h"
#include "base/data/KTabFileCtrl.h"
#include "scene/place/KScenePlaceC.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/role/MapTargets.h"

#include <algorithm>

using namespace engine;

namespace earlier {

using enum ListKind;

static constexpr float kListRowWidth = 320, kRouteRowWidth = 120;

/// Its `note` is its text, its tag the attribute's row.
static void AppendRow(ListView& list, std::string_view text, float width = kListRowWidth, int tag = 0) {
    // The note and the tag are what TakeRow reads back on saving; the caption is only for the eye.
    // Rows take no touch themselves.
    Button* const row =
        CaptionedWidget(text, {"ui/textbg_1.png", "ui/state/life_pk.png", {width, 20}, 14, TextColor::kYellow, true});
    row->setTouch(false);
    row->setName("TextButton");
    row->setNote(std::string(text));
    row->setTag(tag);
    list.append(row);
}

// The index is the kind's distance from AttributeRules, so a new kind needs its file at the same
// place here. It must not be called for Nothing.
static std::string_view FileOf(ListKind kind) {
    using namespace LegacyFile;
    constexpr std::string_view kFiles[] = {kAttributeRules, kBlackList, kRedList, kSellList, kUseList, kTeamAvoidList};
    return kFiles[int(kind) - int(AttributeRules)];
}

ListEditor* ListEditor::create(LegacyLists& lists, Size size) { return make<ListEditor>(lists, size); }

bool ListEditor::init(LegacyLists& lists, Size size) {
    m_lists = &lists;
    return ListView::init(size);
}

/// Null for the two lists whose entries have a number too.
LegacyLists::Names* ListEditor::NamesShown() const {
    // TakeRow relies on this split: it handles AttributeRules and Red itself and uses the pointer
    // only for the other kinds.
    switch (m_kind) {
        case Black: return &m_lists->m_BlackList;
        case Sell: return &m_lists->m_SellList;
        case Use: return &m_lists->m_UseList;
        case TeamAvoid: return &m_lists->m_TeamAvoidList;
        default: return nullptr;
    }
}

// Replaces all rows by the stored list, so rows added since the last save vanish. The kind set
// here also decides which list and file the next save writes.
void ListEditor::ShowListAutoFilter(ListKind kind) {
    m_kind = kind;
    clear();
    if (const auto* const names = NamesShown())
        for (const std::string& name : *names) AppendRow(*this, name);
    if (kind == Red)
        for (const auto& [name, value] : m_lists->m_RedList) AppendRow(*this, FormatText("%s,%d", name, value));
    if (kind != AttributeRules) return;
    for (const auto& [row, minimum] : m_lists->m_AttributeRules) {
        // A row beyond the loaded names still gets a line, with an empty name; the tag carries it
        // through the next save.
        const bool isNamed = row < std::ssize(m_lists->m_AttributeNames);
        AppendRow(*this, FormatText("%s > %d", isNamed ? m_lists->m_AttributeNames[row].name : "", minimum),
                  kListRowWidth, row);
    }
    jumpToBottom();
}

// Neither length nor duplicates are checked here. The same name twice gives two rows, and both are
// saved.
void ListEditor::AddName(std::string_view text) {
    if (!text.empty()) AppendRow(*this, text);
}

// Only a name that matches the table exactly, with a minimum above 0, makes a row; anything else
// is ignored without a message. The tag is the name's index: the third name gives tag 2.
void ListEditor::AddRule(std::string_view attributeName, std::string_view minimum) {
    const auto& names = m_lists->m_AttributeNames;
    const auto named = std::ranges::find(names, attributeName, &LegacyLists::AttributeName::name);
    if (named != names.end() && g_Atoi(minimum) > 0)
        AppendRow(*this, FormatText("%s > %s", attributeName, minimum), kListRowWidth, named - names.begin());
}

/// What follows the mark; without one, what the text begins with.
static int NumberAfter(char mark, std::string_view text) { return g_Atoi(text.substr(text.find(mark) + 1)); }

static std::string NameOf(std::string_view text) {
    return std::string(CutSettingText(text, LegacyLists::kLongestName));
}

/// Into the list that is shown, and into its file. One without a name or a minimum is left out.
void ListEditor::TakeRow(const Node& row, KTabFileCtrl& file) const {
    const std::string_view text = row.note();
    // The line is taken once, before the first cell is written, so both columns land in the same
    // one. A row that is left out writes nothing, and the next row gets its line.
    const auto write = [&file, line = file.GetHeight() + 1](int column, const std::string& cell) {
        file.WriteString(line, column, cell);
    };
    if (m_kind == AttributeRules) {
        const int minimum = NumberAfter('>', text);
        // The attribute's name is not looked at, since the tag identifies it: " > 5" with tag 40
        // is saved as 40 and 5.
        if (minimum == 0) return;
        m_lists->m_AttributeRules.push_back({row.tag(), minimum});
        write(1, std::to_string(row.tag()));
        return write(2, std::to_string(minimum));
    }
    // Without a comma, find gives npos and the whole text is the name. In the other lists a comma
    // is part of the name.
    const std::string name = NameOf(m_kind == Red ? text.substr(0, text.find(',')) : text);
    if (name.empty()) return;
    write(1, name);
    // Not null here: the two kinds without a name list are handled apart, and SaveListAutoFilter
    // returns early for Nothing.
    if (m_kind != Red) return NamesShown()->push_back(name);
    // Only 0 to 255 fit, so 300 is kept as 44. List and file both get the narrowed value.
    const uint8_t series = static_cast<uint8_t>(NumberAfter(',', text));
    m_lists->m_RedList.push_back({name, series});
    write(2, std::to_string(series));
}

// Rebuilds the list and its file from the rows. Clearing first loses nothing, because the rows
// hold their own texts; without it each save would append the entries again.
void ListEditor::SaveListAutoFilter() {
    if (m_kind == Nothing) return;
    if (m_kind == AttributeRules) m_lists->m_AttributeRules.clear();
    if (m_kind == Red) m_lists->m_RedList.clear();
    if (LegacyLists::Names* const names = NamesShown()) names->clear();

    KTabFileCtrl file;
    // Rows past kMostEntries reach neither the list nor the file. Rows that are left out for lack
    // of a name or number count towards that limit too.
    for (int i = 0; i < std::min<int>(count(), LegacyLists::kMostEntries); i++) TakeRow(*row(i), file);
    file.Save(FileOf(m_kind));
    // Drawn again from what was kept, so shortened names show as saved and rows left out
    // disappear.
    ShowListAutoFilter(m_kind);
}

RouteEditor* RouteEditor::create(Size size) { return make<RouteEditor>(size); }

// With settings, the saved route is loaded into g_ScenePlaceVN first; with null the points already
// there are drawn again.
void RouteEditor::ShowNodes(const KIniFile* settings) {
    constexpr size_t kLongestRoute = 1024;
    if (settings) g_ScenePlaceVN.LoadNode(settings->GetString("BBBB", "PathEditBox").substr(0, kLongestRoute));
    clear();
    // The division is for display only; the points keep their full coordinates, which
    // State::SaveConfig writes.
    for (const MapPoint point : RecordedRoute())
        AppendRow(*this, FormatText("(%d,%d)", point.x / kDisplayUnit.x, point.y / kDisplayUnit.y), kRouteRowWidth);
}

// The position goes to g_ScenePlaceVN and not into a row, so the rows must be drawn again. Null
// settings matter here: loading the saved route would replace what was just recorded.
void RouteEditor::AddPointHere() {
    g_ScenePlaceVN.PharseNode(g_ScenePlace.GetFocusPosition());
    ShowNodes();
}

}  // namespace earlier
