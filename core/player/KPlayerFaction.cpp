#include "core/player/KPlayerFaction.h"

#include "base/text/Literals.h"
#include "core/Wrapping.h"
#include "core/npc/NpcEnums.h"
#include "core/shell/KFaction.h"
#include "core/shell/Series.h"

#include <algorithm>

bool KPlayerFaction::AddFaction(int series, int faction) {
    if (!IsSeries(series) || faction < 0 || faction >= KFaction::kCount) return false;
    m_nCurFaction = faction;
    m_nJoinCount = WrapAdd(m_nJoinCount, 1);
    if (m_nJoinCount == 1) m_nFirstFaction = faction;
    return true;
}

bool KPlayerFaction::AddFaction(int series, std::string_view name) {
    return AddFaction(series, g_Faction.GetID(series, name));
}

std::string KPlayerFaction::GetCurFactionName() const {
    static const std::string kWanderer = Gbk("初入江湖");
    if (m_nCurFaction != kNone) return std::string(g_Faction.GetName(m_nCurFaction));
    return m_nJoinCount ? kWanderer : std::string();
}

int KPlayerFaction::GetGurFactionCamp() const {
    if (m_nCurFaction != kNone) return std::max(g_Faction.GetCamp(m_nCurFaction), 0);
    return static_cast<int>(m_nJoinCount ? NpcCamp::Free : NpcCamp::Novice);
}
