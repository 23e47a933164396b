// Nothing calls these yet.

#pragma once

#include "engine/widget/ListView.h"
#include "ui/assistant/unopened/EarlierState.h"

class KTabFileCtrl;

namespace earlier {

/// The numbers are the tags of the buttons that choose them.
enum class ListKind { AttributeRules = 12, Black, Red, Sell, Use, TeamAvoid, Nothing = 19 };

/// Shows one of the lists of names. Rows that are added count only when the list is saved.
class ListEditor : public engine::ListView {
public:
    static ListEditor* create(LegacyLists& lists, engine::Size size);  ///< the lists must outlive it
    bool init(LegacyLists& lists, engine::Size size);

    void ShowListAutoFilter(ListKind);
    void AddName(std::string_view text);  ///< for the red list "name,series"
    void AddRule(std::string_view attributeName, std::string_view minimum);
    void SaveListAutoFilter();  ///< into the table and its file; then shows what was taken

private:
    LegacyLists::Names* NamesShown() const;
    void TakeRow(const engine::Node& row, KTabFileCtrl& file) const;

    LegacyLists* m_lists = nullptr;
    ListKind m_kind = ListKind::Nothing;
};

/// Lists the points of the recorded route as the player reads them.
class RouteEditor : public engine::ListView {
public:
    static RouteEditor* create(engine::Size size);

    void ShowNodes(const KIniFile* settings = nullptr);  ///< with these, the route is first read from them
    void AddPointHere();
};

}  // namespace earlier
