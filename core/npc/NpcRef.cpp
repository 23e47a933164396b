/*
 * Pairs a pool index with the server id found there, and checks both again at each reading.
 */
#include "core/npc/NpcRef.h"

#include "core/npc/KNpc.h"

NpcRef::NpcRef(int index) {
    if (const KNpc* const npc = FindNpc(index)) {
        m_index = index;
        m_serverId = npc->m_dwServerId;
    }
}

int NpcRef::Index() const {
    const KNpc* const npc = FindNpc(m_index);
    return npc && npc->m_dwServerId == m_serverId ? m_index : 0;
}
