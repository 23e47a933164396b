/*
 * Runs the logic frame, in which the music is chosen by the world frame number before the map
 * advances it, and empties the world in Close, starting with the map.
 */
#include "core/world/KSubWorldSet.h"

#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/ports/SoundPort.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

KSubWorldSet g_SubWorldSet;
static const FreshAtStart l_fresh(g_SubWorldSet);

void KSubWorldSet::MainLoop() {
    m_loops++;
    const KNpc* own = OwnNpc();
    if (_openbackGroundMusic)
        g_pSound->PlayMusic(SubWorld.m_nMapId, SubWorld.m_dwFrame, own && own->m_cFightMode);
    else
        g_pSound->StopMusic();
    SubWorld.Activate();
    NpcSet.CheckBalance();
}

void KSubWorldSet::Close() {
    SubWorld.Close();
    NpcSet.RemoveAll();
    KPlayer& player = ClientPlayer();
    player.m_ItemList.RemoveAll();
    // Membership and the team itself are stored apart, and the relation rules read both, so both
    // are released.
    player.m_Team.Release();
    g_Team.Release();
    player.Release();
    g_pSound->StopMusic();
}

int KSubWorldSet::SearchWorld(int mapId) const { return SubWorld.IsLoaded() && mapId == SubWorld.m_nMapId ? 0 : -1; }
