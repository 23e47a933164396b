/*
 * Loads the table of leadership levels and answers from it which level an amount of experience
 * reaches and how many a level may lead.
 */
#include "core/player/KTeamLeadExp.h"

#include "base/data/KTabFile.h"

static bool IsLevel(int level) { return level >= 1 && level <= KTeamLeadExp::kMaxLevel; }

bool KTeamLeadExp::Init() {
    KTabFile table;
    if (!table.Load("\\settings\\npc\\player\\level_lead_exp.txt")) return false;
    // Level 1 stands in table row 2 and level 100 in row 101; a missing party size counts as 1.
    for (int level = 1; level <= kMaxLevel; level++)
        m_rows[level - 1] = {static_cast<uint32_t>(table.GetInteger(level + 1, 2)), table.GetInteger(level + 1, 3, 1)};
    return true;
}

int KTeamLeadExp::GetLevel(uint32_t exp, int hint) const {
    const auto staysAt = [&](int level) { return exp < m_rows[level - 1].exp; };
    if (exp == 0) return 1;
    // Also keeps hint + 1 below within the table. Zero experience has already given level 1,
    // whatever the hint.
    if (hint >= kMaxLevel) return kMaxLevel;
    if (hint > 0 && staysAt(hint)) return hint;
    if (hint > 0 && staysAt(hint + 1)) return hint + 1;
    for (int level = 1; level < kMaxLevel; level++)
        if (staysAt(level)) return level;
    return kMaxLevel;
}

int KTeamLeadExp::GetLevelExp(int level) const { return IsLevel(level) ? static_cast<int>(m_rows[level - 1].exp) : 0; }

int KTeamLeadExp::GetMemNumFromLevel(int level) const { return IsLevel(level) ? m_rows[level - 1].members : 1; }
