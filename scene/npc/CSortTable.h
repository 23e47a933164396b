#pragma once

#include "scene/npc/NpcTables.h"

#include <string_view>
#include <vector>

class KIniFile;

/// In which order the parts of a composed figure are drawn. Its file has the section "DEFAULT" and may have one for each action:
///
///     Dir1=-1,12,8,5,0     for one of 16 directions; the first number means nothing
///     Line1=17,12,5,0,8    for one frame, here 17, of an action
class CSortTable {
public:
    static constexpr int kSortDirections = 16;

    /// `parts`: how many a line may name. False, and there is no order, with fewer than 16 lines in all.
    bool GetcTable(std::string_view file, const CActionName& actions, int parts);
    bool GetkTable(const KIniFile& ini, const CActionName& actions, int parts);

    /// The frame's own line, else the action's for the direction, else the default one. Null: there is no order.
    const PartOrder* GetSort(int action, int direction, int frame) const;

private:
    struct Line {
        int key;
        PartOrder parts;
    };
    struct Section {
        std::vector<Line> directions;  ///< all 16, or none
        std::vector<Line> frames;
    };
    static Line SortStrToNum(std::string_view text, int parts);

    std::vector<Line> m_default;
    std::vector<Section> m_actions;
};
