/*
 * Reads the tables in the folder of the figures into memory and answers lookups from there, so no
 * file is touched after the Init calls. In each table the entries begin at row 2, and what lies
 * beyond a fixed limit is not read. The searches and range-checked lookups answer an unknown name
 * or number with -1, a blank graphic or an empty sprite name.
 */
#include "scene/npc/NpcTables.h"

#include "base/data/KTabFile.h"
#include "base/text/Literals.h"

#include <algorithm>

std::string NpcTablePath(std::string_view file) { return "\\settings\\npcres\\" + std::string(file); }

bool CActionName::Init(std::string_view file) {
    m_names.clear();
    KTabFile table;
    table.Load(NpcTablePath(file));
    // Row 2 becomes action 0 and row 3 action 1. A blank row in between still takes a number, so
    // that those after it keep theirs.
    for (int row = 2; row <= table.GetHeight() && GetActionCount() < kMostActions; row++)
        m_names.push_back(table.GetString(row, 1));
    return !m_names.empty();
}

int CActionName::GetActionNo(std::string_view name) const {
    const auto found = std::ranges::find(m_names, name);
    // An empty name is never found, though a blank row may have stored one. Of equal names the
    // first counts.
    return name.empty() || found == m_names.end() ? -1 : static_cast<int>(found - m_names.begin());
}

bool CStateMagicTable::Init() {
    constexpr int kMostGraphics = 500;
    // The columns count on from 2, so kInterval is 9. kLoop is not read but must stay, or all
    // after it would shift by one.
    enum Column { kFile = 2, kPlace, kLoop, kFirstBehind, kEndBehind, kFrames, kDirections, kInterval };

    m_graphics.clear();
    KTabFile table;
    if (!table.Load(NpcTablePath(Gbk("状态图形对照表.txt")))) return false;
    // Rows 2 to 501 at most, which become the ids 1 to 500.
    for (int row = 2; row <= std::min(table.GetHeight(), kMostGraphics + 1); row++) {
        const auto number = [&](Column column, int fallback) { return table.GetInteger(row, int{column}, fallback); };
        const auto text = [&](Column column) { return table.GetString(row, int{column}); };
        const std::string place = text(kPlace);
        m_graphics.push_back({
            .sprite = {SpriteName(text(kFile)), number(kFrames, 1), number(kDirections, 1), number(kInterval, 1)},
            .place = place == "Head"   ? StatePlace::Head
                     : place == "Foot" ? StatePlace::Foot
                                       : StatePlace::Body,
            .firstBehind = number(kFirstBehind, 0),
            .endBehind = number(kEndBehind, 0),
        });
    }
    return true;
}

const StateGraphic& CStateMagicTable::GetInfo(int id) const {
    static const StateGraphic kNone;
    // Id 1 is the first element, read from row 2.
    return id >= 1 && id <= std::ssize(m_graphics) ? m_graphics[static_cast<size_t>(id - 1)] : kNone;
}

bool KPlayerMenuStateGraph::Init() {
    KTabFile table;
    const bool loaded = table.Load(NpcTablePath(Gbk("界面状态与图形对照表.txt")));
    // State 0 keeps an empty name and so has no sign; state 1 is read from row 2 and state 4 from
    // row 5.
    for (size_t state = 1; state < m_signs.size(); state++) m_signs[state] = SpriteName(table.GetString(state + 1, 2));
    return loaded;
}

SpriteName KPlayerMenuStateGraph::GetStateSpr(int menuState) const {
    return menuState >= 0 && menuState < std::ssize(m_signs) ? m_signs[static_cast<size_t>(menuState)] : SpriteName();
}
