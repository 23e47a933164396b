/*
 * Hands out one shared instance of each kind of figure: the first request reads it from its
 * tables, and later ones find it by name. Init has to run before, because reading a kind needs the
 * two action tables it loads.
 */
#include "scene/npc/KNpcResList.h"

#include "base/text/Literals.h"

KNpcResList g_NpcResList;

bool KNpcResList::Init() {
    *this = {};
    // The chain ends at the first table that fails, and those after it stay empty.
    return m_playerActions.Init(Gbk("动作编号表.txt")) && m_npcActions.Init(Gbk("npc动作表.txt")) && m_states.Init() &&
           m_menuSigns.Init();
}

KNpcResList::Kind KNpcResList::AddNpcRes(std::string_view name) {
    if (Kind known = FindNpcRes(name)) return known;
    auto kind = std::make_shared<KNpcResNode>();
    if (!kind->Init(name, m_playerActions, m_npcActions)) return nullptr;
    m_kinds.emplace(name, kind);
    return kind;
}

KNpcResList::Kind KNpcResList::FindNpcRes(std::string_view name) const {
    const auto found = m_kinds.find(name);
    return found == m_kinds.end() ? nullptr : found->second;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KNpcResList::ClearOneNpcRes(std::string_view name) { m_kinds.erase(std::string(name)); }
