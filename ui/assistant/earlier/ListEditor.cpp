/*
 * Shows one of the lists or the recorded route as rows of text, and turns the rows of a list back
 * into data. ShowListAutoFilter picks the list and must come first, because the kind it stores
 * decides how SaveListAutoFilter reads the rows. AddName and AddRule touch only the rows, so what
 * they add is lost unless SaveListAutoFilter runs before the next redraw. Saving rebuilds both the
 * list in the shared LegacyLists and its file from the rows. RouteEditor keeps no data of its own:
 * its rows mirror the points in g_ScenePlaceVN.
 */
#include "ui/assistant/earlier/ListEditor.h"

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

/// Its `note` is its text, its tag the attribute's row.
static void AppendRow(ListView& list, std::string_view text, float width = 320, int tag = 0) {
    Button* const row =
        CaptionedWidget(text, {"ui/textbg_1.png", "ui/state/life_pk.png", {width, 20}, 14, TextColor::kYellow, true});
    row->setTouch(false);
    row->setName("TextButton");
    row->setNote(std::string(text));
    row->setTag(tag);
    list.append(row);
}

// The array must follow the order of ListKind from AttributeRules on, as the kind's distance from
// it is the index. Nothing has no file; SaveListAutoFilter returns before it could ask for one.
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
    switch (m_kind) {
        case Black: return &m_lists->m_BlackList;
        case Sell: return &m_lists->m_SellList;
        case Use: return &m_lists->m_UseList;
        case TeamAvoid: return &m_lists->m_TeamAvoidList;
        default: return nullptr;
    }
}

void ListEditor::ShowListAutoFilter(ListKind kind) {
    m_kind = kind;
    clear();
    if (const auto* const names = NamesShown())
        for (const std::string& name : *names) AppendRow(*this, name);
    if (kind == Red)
        for (const auto& [name, value] : m_lists->m_RedList) AppendRow(*this, FormatText("%s,%d", name, value));
    if (kind != AttributeRules) return;
    for (const auto& [row, minimum] : m_lists->m_AttributeRules) {
        // A rule may refer to a row beyond the loaded names. It is shown without a name, but its
        // tag keeps the row, so saving does not lose it: row 40 of 30 names with a minimum of 5
        // reads " > 5".
        const bool isNamed = row < std::ssize(m_lists->m_AttributeNames);
        AppendRow(*this, FormatText("%s > %d", isNamed ? m_lists->m_AttributeNames[row].name : "", minimum), 320, row);
    }
    jumpToBottom();
}

void ListEditor::AddName(std::string_view text) {
    if (!text.empty()) AppendRow(*this, text);
}

void ListEditor::AddRule(std::string_view attributeName, std::string_view minimum) {
    const auto& names = m_lists->m_AttributeNames;
    const auto named = std::ranges::find(names, attributeName, &LegacyLists::AttributeName::name);
    if (named != names.end() && g_Atoi(minimum) > 0)
        AppendRow(*this, FormatText("%s > %s", attributeName, minimum), 320, named - names.begin());
}

void ListEditor::SaveListAutoFilter() {
    if (m_kind == Nothing) return;
    LegacyLists::Names* const names = NamesShown();
    names ? names->clear() : m_kind == Red ? m_lists->m_RedList.clear() : m_lists->m_AttributeRules.clear();

    KTabFileCtrl file;
    for (int i = 0; i < std::min<int>(count(), LegacyLists::kMostEntries); i++) {
        const std::string_view text = row(i)->note();
        // In a plain name list the mark is npos, so commas belong to the name. "Foo,3" in the red
        // list has its mark at 3, which gives the name "Foo" and the number 3.
        const size_t mark = names ? text.npos : text.find(m_kind == Red ? ',' : '>');
        const std::string name(text.substr(0, std::min(mark, LegacyLists::kLongestName)));
        const int number = g_Atoi(text.substr(mark + 1)),
                  line = file.GetHeight() + 1;  // without the mark, of the whole text
        // A rule is known by its tag, so only its number counts here; other entries need a name.
        // Skipped rows leave no gap in the file, since the line follows from the height reached so
        // far.
        if (m_kind == AttributeRules ? number == 0 : name.empty()) continue;

        if (names) names->push_back(name);
        // Narrowed to 0 to 255, as in the file below: 300 becomes 44 in both.
        if (m_kind == Red) m_lists->m_RedList.push_back({name, uint8_t(number)});
        if (m_kind == AttributeRules) m_lists->m_AttributeRules.push_back({row(i)->tag(), number});
        file.WriteString(line, 1, m_kind == AttributeRules ? std::to_string(row(i)->tag()) : name);
        if (!names) file.WriteString(line, 2, std::to_string(m_kind == Red ? uint8_t(number) : number));
    }
    file.Save(FileOf(m_kind));
    ShowListAutoFilter(m_kind);
}

RouteEditor* RouteEditor::create(Size size) { return make<RouteEditor>(size); }

void RouteEditor::ShowNodes(const KIniFile* settings) {
    constexpr size_t kLongestRoute = 1024;
    if (settings) g_ScenePlaceVN.LoadNode(settings->GetString("BBBB", "PathEditBox").substr(0, kLongestRoute));
    clear();
    for (const MapPoint point : g_ScenePlaceVN.PathPoints()) {
        // A 0 in either coordinate ends the route; later points are not shown.
        if (point.x == 0 || point.y == 0) break;
        AppendRow(*this, FormatText("(%d,%d)", point.x / kDisplayUnit.x, point.y / kDisplayUnit.y), 120);
    }
}

void RouteEditor::AddPointHere() {
    g_ScenePlaceVN.PharseNode(g_ScenePlace.GetFocusPosition());
    ShowNodes();
}

}  // namespace earlier
