#include "core/player/KPlayer.h"

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/send/Senders.h"

std::array<KPlayer, kMaxPlayer> Player;
static const FreshAtStart l_fresh(Player);

void KPlayer::Release() {
    static_cast<PlayerIdentity&>(*this) = {};
    static_cast<PlayerControls&>(*this) = {};
    static_cast<PlayerProgress&>(*this) = {};
    static_cast<PlayerLedger&>(*this) = {};
    m_AutoPlay = {};
    m_MenuState.Release();
    m_Trade.Release();
    m_ReBorn.Clear();
}

void KPlayer::Active() {
    m_Team.Active();
    m_nFramesSinceMove = WrapAdd(m_nFramesSinceMove, 1);
    if (m_nPlayerIndex == ClientPlayerIndex) {
        ZqTickManualPickup();
        ZqTickPersonInteraction();
    }
    m_PK.Active();
}

KNpc* KPlayer::Character() const { return HasCharacter() ? &Npc[m_nNpcIndex] : nullptr; }

void KPlayer::MoveTo(MapPoint point) {
    KNpc* const own = Character();
    if (!own) return;
    own->SendSerCommand(m_bRun ? NPCCMD::Run : NPCCMD::Walk, point.x, point.y);
    if (CheckTrading()) return;
    (m_bRun ? SendClientCmdRun : SendClientCmdWalk)(point.x, point.y);
    m_nFramesSinceMove = 0;
}

// There is no request to stop: the server is asked for a run to where the character is.
void KPlayer::StopInPlace(bool force) {
    KNpc* const own = Character();
    if (!own || own->IsDead() || own->IsFrozen() || own->m_nCurLife < 1 || own->m_cStallOpen) return;
    const bool moves = own->m_nActionState == NpcActionState::Walk || own->m_nActionState == NpcActionState::Run ||
                       own->m_nCmdKind == NPCCMD::Walk || own->m_nCmdKind == NPCCMD::Run;
    if (!moves && !force) return;
    const MapPoint here = own->GetMpsPos();
    SendClientCmdRun(here.x, here.y);
    if (moves) own->SendSerCommand(NPCCMD::Stand);
}
