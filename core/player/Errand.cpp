#include "core/player/Errand.h"

#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/send/Senders.h"

#include <algorithm>

bool IsFreeToGo(const KNpc& own) {
    return !own.IsDead() && !own.HasState(NormalState::RandomMove) && !own.m_cStallOpen &&
           !ClientPlayer().CheckTrading();
}

static bool FollowsPath() { return g_pAssistant->IsWalking() || ClientPlayer().m_bFindPath; }

bool IsOnErrand(const KNpc& own) {
    return own.m_nAttackTarget || own.m_nObjectTarget || ZqPersonInteractionPending() || ZqManualPickupActive() ||
           FollowsPath();
}

void EndWalks() {
    ZqCancelPersonInteraction();
    ZqCancelManualPickup();
    if (FollowsPath()) g_pAssistant->ResetWalk(true);
}

void EndErrand() {
    EndWalks();
    ZqSkillCast::Reset();
    if (KNpc* const own = OwnNpc()) ForgetTargets(*own);
    ClientPlayer().ClearSelection();
}

// --- Orders --------------------------------------------------------------------------------------------------------------

/// False: too soon after the last request to move.
static bool Tell(const PlayerControls::Order& order) {
    KPlayer& player = ClientPlayer();
    if (order.command == NPCCMD::Sit || order.command == NPCCMD::Stand) {
        player.m_nRestFrames = 0;  // its last request to move is older than that
        SendClientCmdSit(order.command == NPCCMD::Sit);
        return true;
    }
    if (!player.MayMove()) return false;
    (order.command == NPCCMD::Run ? SendClientCmdRun : SendClientCmdWalk)(order.goal.x, order.goal.y);
    player.m_nFramesSinceMove = 0;
    return true;
}

static bool IsBusy(const KNpc& own) { return !own.m_bReady || ClientPlayer().m_nBusyFrames > 0; }

static void Give(PlayerControls::Order order) {
    KNpc* const own = OwnNpc();
    if (!own || own->IsDead()) return;
    if (!order.isCommanded && !IsBusy(*own)) {
        own->SendSerCommand(order.command, order.goal.x, order.goal.y);
        order.isCommanded = true;
    }
    const bool isTold = Tell(order);
    ClientPlayer().m_WaitingOrder = isTold && order.isCommanded ? std::nullopt : std::optional(order);
}

void GoTo(MapPoint goal, bool run) { Give({run ? NPCCMD::Run : NPCCMD::Walk, goal}); }
void AskToMove(MapPoint goal, bool run) { Give({run ? NPCCMD::Run : NPCCMD::Walk, goal, true}); }
void SitOrStand(bool sit) { Give({sit ? NPCCMD::Sit : NPCCMD::Stand}); }

void StepOrders() {
    constexpr int kServerLag = 2;  // the end of a blow, too, comes a little later there
    KPlayer& player = ClientPlayer();
    const KNpc* const own = OwnNpc();
    if (!own) return;
    const bool rests = own->m_nActionState == NpcActionState::Stand || own->m_nActionState == NpcActionState::Sit;
    player.m_nRestFrames = rests ? WrapAdd(player.m_nRestFrames, 1) : 0;
    player.m_nBusyFrames = own->m_bReady ? std::max(player.m_nBusyFrames - 1, 0) : kServerLag;
    if (!IsBusy(*own) && player.m_WaitingOrder) Give(*player.m_WaitingOrder);
}

void CallOffOrder() {
    const auto& order = ClientPlayer().m_WaitingOrder;
    if (order && !order->isCommanded) TellStop();
}

bool HasSettled() { return ClientPlayer().m_nRestFrames >= kFramesPerSecond; }

bool HeedsMoves() {
    const KNpc& own = *OwnNpc();
    if (own.m_nCmdKind == NPCCMD::Skill) return false;
    const bool sits = own.m_nActionState == NpcActionState::Sit || own.m_nCmdKind == NPCCMD::Sit;
    const bool hasAskedSince = ClientPlayer().m_nFramesSinceMove < ClientPlayer().m_nRestFrames;
    return !sits || hasAskedSince || HasSettled();
}

void TellStop() {
    ClientPlayer().m_WaitingOrder.reset();
    const MapPoint here = OwnNpc()->GetMpsPos();
    SendClientCmdRun(here.x, here.y);
}

void StopInPlace(bool force) {
    KNpc* const own = OwnNpc();
    if (!own || own->IsDead() || own->IsFrozen() || own->m_nCurLife < 1 || own->m_cStallOpen) return;
    const bool moves = own->m_nActionState == NpcActionState::Walk || own->m_nActionState == NpcActionState::Run ||
                       own->m_nCmdKind == NPCCMD::Walk || own->m_nCmdKind == NPCCMD::Run;
    if (moves || force) TellStop();
    CallOffOrder();
    if (moves) own->SendSerCommand(NPCCMD::Stand);
    ClientPlayer().m_WaitingOrder.reset();  // who pursues a target stands until the server answers
}
