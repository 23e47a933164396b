#include "core/player/Errand.h"

#include "core/npc/KNpc.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/send/Senders.h"

#include <utility>

bool IsFreeToGo(const KNpc& own) {
    return !own.IsDead() && !own.HasState(NormalState::RandomMove) && !own.m_cStallOpen &&
           !ClientPlayer().CheckTrading();
}

void EndWalks() {
    ZqCancelPersonInteraction();
    ZqCancelManualPickup();
    if (g_pAssistant->IsWalking() || ClientPlayer().m_bFindPath) g_pAssistant->ResetWalk(true);
}

void EndErrand() {
    EndWalks();
    ZqSkillCast::Reset();
    if (KNpc* const own = OwnNpc()) ForgetTargets(*own);
    ClientPlayer().ClearSelection();
}

// --- Where to ------------------------------------------------------------------------------------------------------------

void GoTo(MapPoint goal, bool run) {
    KNpc* const own = OwnNpc();
    if (!own) return;
    own->SendSerCommand(run ? NPCCMD::Run : NPCCMD::Walk, goal.x, goal.y);
    AskToMove(goal, run);
}

void AskToMove(MapPoint goal, bool run) {
    ClientPlayer().m_WaitingGoal = {goal, run};
    TellWaitingGoal();
}

void TellWaitingGoal() {
    KPlayer& player = ClientPlayer();
    if (!player.m_WaitingGoal || !player.MayMove()) return;
    const auto [goal, run] = *std::exchange(player.m_WaitingGoal, std::nullopt);
    (run ? SendClientCmdRun : SendClientCmdWalk)(goal.x, goal.y);
    player.m_nFramesSinceMove = 0;
}

void TellStop() {
    ClientPlayer().m_WaitingGoal.reset();
    const MapPoint here = OwnNpc()->GetMpsPos();
    SendClientCmdRun(here.x, here.y);
}

void StopInPlace(bool force) {
    KNpc* const own = OwnNpc();
    if (!own || own->IsDead() || own->IsFrozen() || own->m_nCurLife < 1 || own->m_cStallOpen) return;
    const bool moves = own->m_nActionState == NpcActionState::Walk || own->m_nActionState == NpcActionState::Run ||
                       own->m_nCmdKind == NPCCMD::Walk || own->m_nCmdKind == NPCCMD::Run;
    if (moves || force) TellStop();
    if (moves) own->SendSerCommand(NPCCMD::Stand);
    ClientPlayer().m_WaitingGoal.reset();  // who pursues a target stands until the server answers
}
