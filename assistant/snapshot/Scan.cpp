/*
 * Small lookups that the scans share; a missing character or map becomes null or 0, so callers
 * need to test only one value.
 */
#include "assistant/snapshot/Scan.h"

#include "core/npc/KNpc.h"
#include "core/world/KSubWorld.h"

KNpc* OwnCharacter() {
    KNpc* const own = OwnNpc();
    return own && own->m_dwServerId ? own : nullptr;
}

int CurrentMapId() { return std::max(SubWorld.m_nMapId, 0); }

bool IsCandidate(const KNpc& npc) {
    return npc.m_dwServerId && npc.IsPlaced() && !npc.IsDead() && !npc.m_cStallOpen && &npc != OwnNpc();
}

uint32_t StableIdOf(int npc) { return IsNpcIndex(npc) ? Npc[npc].m_dwServerId : 0; }

// A current maximum below 1 counts as unset, and the base value stands in.
int LifeMaxOf(const KNpc& npc) { return npc.m_nCurLifeMax >= 1 ? npc.m_nCurLifeMax : npc.m_nBaseLifeMax; }
int ManaMaxOf(const KNpc& npc) { return npc.m_nCurManaMax >= 1 ? npc.m_nCurManaMax : npc.m_nBaseManaMax; }
