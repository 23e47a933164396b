#pragma once

#include "scene/npc/KNpcResNode.h"
#include "scene/npc/NpcTables.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

/// The kinds of figures, each read when it is first asked for, and the tables that they share.
class KNpcResList {
public:
    using Kind = std::shared_ptr<const KNpcResNode>;

    bool Init();  ///< forgets all kinds. False: one of the shared tables is missing

    Kind AddNpcRes(std::string_view name);  ///< null when it cannot be read; the next call tries again
    Kind FindNpcRes(std::string_view name) const;

    const CStateMagicTable& States() const { return m_states; }
    const KPlayerMenuStateGraph& MenuSigns() const { return m_menuSigns; }

private:
    CActionName m_playerActions, m_npcActions;
    CStateMagicTable m_states;
    KPlayerMenuStateGraph m_menuSigns;
    std::map<std::string, Kind, std::less<>> m_kinds;

    // Nothing calls these yet.
public:
    void ClearOneNpcRes(std::string_view name);  ///< figures that show it keep it
    void ClearAllNpcRes() { m_kinds.clear(); }
};

extern KNpcResList g_NpcResList;
