/*
 * Gives the current faction's name, a wanderer's title after leaving, or an empty string while the
 * join count is zero.
 */
#include "core/player/KPlayerFaction.h"

#include "base/text/Literals.h"
#include "core/shell/KFaction.h"

std::string KPlayerFaction::GetCurFactionName() const {
    static const std::string kWanderer = Gbk("初入江湖");
    if (m_nCurFaction != kNone) return std::string(g_Faction.GetName(m_nCurFaction));
    return m_nJoinCount ? kWanderer : std::string();
}
