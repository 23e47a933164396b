#include "core/protocol/Characters.h"

#include "core/player/Errand.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KSubWorld.h"

bool OpenStall(KNpc& keeper) {
    keeper.m_cStallOpen = true;
    if (keeper.m_nActionState == NpcActionState::Sit || keeper.IsDead()) return false;
    if (keeper.IsPlayer()) EndErrand();
    keeper.ProcNetCommand(NPCCMD::Sit);
    return true;
}

void CloseStall(KNpc& keeper) {
    keeper.m_cStallOpen = false;
    keeper.m_InfoStrings.erase(NpcInfo::StallText);
}

void ShowRiding(const KNpc& npc) {
    g_pNpcPicture->SetRideHorse(npc.m_nPoolIndex, npc.m_bRideHorse);
    if (npc.m_nHorseType >= 0) g_pNpcPicture->SetHorse(npc.m_nPoolIndex, npc.m_nHorseType);
}

void ReviveDeadPlayerCharacter(int index) {
    KNpc* const npc = FindNpc(index);
    if (!npc || (npc->m_cKind != NPCKIND::Player && npc->m_cKind != NPCKIND::Companion)) return;
    if (!npc->IsDead() && npc->m_nAction != NpcAction::Death) return;
    g_pNpcPicture->ClearSpecialSpr(index);
    npc->ProcNetCommand(NPCCMD::Stand);
    ShowRiding(*npc);
    npc->MarkSynced();
}

Place LoadPlace(MapPoint point) {
    if (point.x < 0 || point.y < 0 || !SubWorld.IsLoaded()) return {};
    // The window follows a character from region to region by itself, but not one that comes from nowhere.
    if (!Place::At(point).IsPlaced() || !OwnNpc()->IsPlaced())
        SubWorld.LoadMapC(SubWorld.m_nMapId, RegionIdAt(point), true);
    return Place::At(point);
}
