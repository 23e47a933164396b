// One frame of the own character's pursuit of a person or a ground object.

#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/Errand.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"

#include <optional>
#include <utility>

namespace {

constexpr int kBesidePlayer = 48, kWorthRunning = 100;  // map pixels

std::optional<ZqPersonAction> InteractionWith(const KNpc& target, NpcRelation::Bits relation) {
    if (target.IsPlayerKind()) return target.m_cStallOpen ? std::optional(ZqPersonAction::ViewStall) : std::nullopt;
    if (target.m_cKind == NPCKIND::Dialog || relation == NpcRelation::Dialog || relation == NpcRelation::None)
        return ZqPersonAction::TalkToNpc;
    return {};
}

void Accompany(const KNpc& follower, const KNpc& leader, int distance) {
    AskToMove((distance < kBesidePlayer ? follower : leader).GetMpsPos(),
              distance >= kWorthRunning && ClientPlayer().m_bRun);
}

// The target stays locked after a cast, so the attack goes on until something ends it.
void Attack(KNpc& attacker, const KNpc& enemy, int distance) {
    if (enemy.IsPlayerKind() && !enemy.m_cFightMode) return;
    if (attacker.HasState(NormalState::RandomMove) || enemy.m_nActionState == NpcActionState::Jump) {
        attacker.m_nAttackTarget = 0;
    } else if (distance > int64_t{attacker.m_nAttackRadius} - kReachMargin) {
        AskToMove(enemy.GetMpsPos(), ClientPlayer().m_bRun);
    } else if (attacker.IsPlayer()) {
        ZqSkillCast::Issue(attacker.m_nActiveSkillId, kAimAtNpc, enemy.m_nPoolIndex, false);
    } else {
        attacker.SendSerCommand(NPCCMD::Skill, attacker.m_nActiveSkillId, kAimAtNpc, enemy.m_nPoolIndex);
        SendClientCmdSkill(attacker.m_nActiveSkillId, kAimAtNpc, static_cast<int>(enemy.m_dwServerId));
    }
}

}  // namespace

void KNpcAI::FollowPeople(int targetIndex) {
    if (!IsNpcIndex(m_nIndex) || !IsNpcIndex(targetIndex)) return;
    KNpc& follower = Npc[m_nIndex];
    const KNpc& target = Npc[targetIndex];
    if (follower.IsPlayer() && !ZqSkillCast::ValidateTrackedTarget(targetIndex)) return;
    // One who is not placed would be looked for in the map's corner.
    if (!target.IsPlaced() || target.IsDead() || follower.IsDead()) {
        follower.m_nAttackTarget = 0;
        return;
    }
    const bool assistantFights = g_pAssistant->IsRunning() && g_pAssistant->FightMode() > 0;
    if (assistantFights && OwnNpc() && OwnNpc()->m_cFightMode) return;

    const int distance = NpcSet.GetDistance(targetIndex, m_nIndex);
    const NpcRelation::Bits relation = NpcSet.GetRelation(m_nIndex, targetIndex);
    if (const auto action = InteractionWith(target, relation); action && follower.IsPlayer()) {
        follower.m_nAttackTarget = 0;
        ZqBeginPersonInteraction(targetIndex, *action);
    } else if (relation == NpcRelation::Enemy) {
        if (std::exchange(ClientPlayer().m_TappedInBlow, 0) == targetIndex)
            ActivateButtonSkill(follower, AttackButton::Left);
        Attack(follower, target, distance);
    } else if (target.IsPlayerKind()) {
        Accompany(follower, target, distance);
    }
}

void KNpcAI::FollowObject(int object) {
    if (!IsNpcIndex(m_nIndex) || !IsObjectIndex(object)) return;
    KNpc& follower = Npc[m_nIndex];
    if (follower.IsDead())
        follower.m_nObjectTarget = 0;
    else if (DistanceSquare(follower.GetMpsPos(), Object_[object].GetMpsPos()) <= kPickupReachSquared)
        ClientPlayer().CheckObject(object);
}
