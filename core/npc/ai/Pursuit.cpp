#include "core/npc/ai/Pursuit.h"

#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/AttackSkills.h"
#include "core/player/Errand.h"
#include "core/send/Senders.h"
#include "core/world/NpcRelation.h"

MapPoint OriginOf(const KNpc& npc) { return {npc.m_nSpawnX, npc.m_nSpawnY}; }

bool LeashPulls(KNpc& npc, MapPoint peg, int radius, int slack) {
    const int distance = Distance(npc.GetMpsPos(), peg);
    const bool pulls = distance > radius || distance > npc.m_nCurActiveRadius;
    if (distance > radius) npc.m_nCurActiveRadius = slack;
    if (!pulls) npc.m_nCurActiveRadius = radius;
    return pulls;
}

void ForgetTargets(KNpc& npc) { npc.m_nAttackTarget = npc.m_nObjectTarget = 0; }

void RestartAttackTimer() {
    auto& farming = ClientPlayer().m_AutoPlay.farming;
    farming.attackTimer = farming.attackChecks = 0;
}

bool GetReadyToFight(KNpc& npc) {
    const ISkill* skill = g_SkillManager.GetSkill(npc.m_nActiveSkillId, 1);
    if (skill && skill->GetHorseLimited() == (npc.m_bRideHorse ? HorseLimit::OnFoot : HorseLimit::Mounted))
        SendClientCmdRide();
    if (npc.m_cFightMode) return true;

    ForgetTargets(npc);
    RestartAttackTimer();
    SitDown(npc);
    return false;
}

void SitDown(KNpc& npc) {
    if (npc.m_bRideHorse) SendClientCmdRide();
    SitOrStand(true);
}

bool ActivateButtonSkill(KNpc& npc, AttackButton button) {
    KPlayer& player = ClientPlayer();
    const int chosen = player.ButtonSkill(button), skill = EffectiveSkill(npc.m_nPoolIndex, chosen);
    if (!npc.SetActiveSkill(npc.m_SkillList.FindSame(skill))) return false;
    if (skill != chosen) button == AttackButton::Left ? player.SetLeftSkill(skill) : player.SetRightSkill(skill);
    return true;
}

int FindEnemy(int searcher, int firstDistance) {
    const int near = KNpcAI::GetNearestCharacter(NpcRelation::Enemy, searcher, NpcSearch::Relation, firstDistance);
    return near ? near : KNpcAI::GetNearestCharacter(NpcRelation::Enemy, searcher, NpcSearch::Relation, 0);
}
