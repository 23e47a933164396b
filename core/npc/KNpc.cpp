/*
 * Keeps the pool of character records and handles a record as a whole: clearing it, taking it off
 * the map, noting a sync and finding others nearby. A record counts as used while m_nPoolIndex is
 * above zero, and the same index names it to the map and the picture. Clearing it therefore has to
 * be the last step of a removal.
 */
#include "core/npc/KNpc.h"

#include "core/FreshAtStart.h"
#include "core/npc/NpcPlace.h"
#include "core/player/KPlayer.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KSubWorld.h"

std::array<KNpc, kMaxNpc> Npc;
static const FreshAtStart l_fresh(Npc);

int OwnNpcIndex() { return ClientPlayer().HasCharacter() ? ClientPlayer().m_nNpcIndex : 0; }

KNpc* OwnNpc() { return ClientPlayer().HasCharacter() ? &Npc[OwnNpcIndex()] : nullptr; }

void KNpc::Init() { *this = {}; }

void KNpc::Remove() {
    // Init wipes m_nPoolIndex, so map and picture must let go first.
    if (InUse()) {
        g_pNpcPicture->InvalidateMobileNpcRenderState(m_nPoolIndex);
        UnplaceNpc(m_nPoolIndex);
        RemoveRes();
    }
    Init();
}

void KNpc::RemoveRes() { g_pNpcPicture->Remove(m_nPoolIndex); }

bool KNpc::IsPlayer() const { return InUse() && m_nPoolIndex == ClientPlayer().m_nNpcIndex; }

bool KNpc::SetPlayerIdx(int player) {
    if (player != ClientPlayerIndex || !IsPlayerKind()) return false;
    m_nPlayerIndex = player;
    return true;
}

void KNpc::MarkSynced() { m_nLastSyncFrame = SubWorld.m_dwFrame; }

std::optional<std::string_view> KNpc::GetstrInfo(NpcInfo key) const {
    const auto found = m_InfoStrings.find(key);
    if (found == m_InfoStrings.end()) return {};
    return found->second;
}

int KNpc::SearchAroundID(uint32_t serverId) const {
    if (!IsPlaced()) return 0;
    const KRegion& own = SubWorld.m_Region[m_Place.region];
    int found = own.SearchNpc(serverId);
    // The first region with a hit ends the search, so its own region wins over the neighbours.
    for (int direction = 0; !found && direction < kNeighbours; direction++) {
        const int slot = own.NeighbourSlot(static_cast<Neighbour>(direction));
        if (slot != kNoRegion) found = SubWorld.m_Region[slot].SearchNpc(serverId);
    }
    return found;
}
