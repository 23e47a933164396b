#include "core/npc/ai/KNpcAI.h"

#include "base/common/KRandom.h"
#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ShowCreatures.h"
#include "core/player/Errand.h"
#include "core/ports/GameWorldPort.h"

KNpcAI NpcAI;

namespace {

const FreshAtStart l_fresh(NpcAI);

int DrawStray(uint32_t limit) {
    const int pixels = static_cast<int>(g_Random(limit));
    return pixels % 2 ? -pixels : pixels;
}

// A confused character runs about the point where it became so; one time in ten back to that point.
void CommonActionWithPlayer(const KNpc& own) {
    if (!own.IsPlayerKind()) return;
    const MapPoint stray = g_Random(100) > 9 ? MapPoint{DrawStray(400), DrawStray(200)} : MapPoint{};
    AskToMove({WrapAdd(own.m_nSpawnX, stray.x), WrapAdd(own.m_nSpawnY, stray.y)}, true);
}

}  // namespace

void KNpcAI::Activate(int npc) {
    if (!IsNpcIndex(npc)) return;
    m_nIndex = npc;
    if (!Npc[npc].IsPlayer()) return StepShowCreature(Npc[npc]);
    g_pGameWorld->setIsPaint(true);
    ProcessPlayer();
}

void KNpcAI::ProcessPlayer() {
    KNpc& npc = Npc[m_nIndex];
    if (npc.IsPlayer() && npc.HasState(NormalState::RandomMove)) {
        ForgetTargets(npc);
        return CommonActionWithPlayer(npc);
    }
    if (npc.m_nAttackTarget > 0) FollowPeople(npc.m_nAttackTarget);
    if (npc.m_nObjectTarget > 0) FollowObject(npc.m_nObjectTarget);
}

void KNpcAI::Setscpos(int npc) {
    if (!IsNpcIndex(npc)) return;
    const MapPoint here = Npc[npc].GetMpsPos();
    Npc[npc].m_nSpawnX = here.x;
    Npc[npc].m_nSpawnY = here.y;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KNpcAI::Activate_New(int npc) {
    if (!IsNpcIndex(npc)) return;
    m_nIndex = npc;
    ProcessPlayer();
}
