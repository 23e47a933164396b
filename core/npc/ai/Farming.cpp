// Nothing calls these yet.

// Farming: the own character fights and picks things up on a leash, which is tied to its origin point or to its route.

#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/FarmLoot.h"
#include "core/npc/ai/FarmRoutes.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/Errand.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kMostTargetCount = 9999, kMostAttackTime = 99999999;

void DropEnemy(KNpc& own) {
    own.m_nAttackTarget = 0;
    RestartAttackTimer();
}

void GiveUp(KNpc& enemy, const KNpc& by) {
    enemy.m_dwGivenUpBy = by.m_dwServerId;
    RestartAttackTimer();
}

// Once beyond the radius the character is walked back until it is within a tenth of it. True while that goes on.
bool KeepActiveCharacter(KNpc& own, MapPoint peg, int radius) {
    if (!LeashPulls(own, peg, radius, radius / 10)) return false;
    if (IsNpcIndex(own.m_nAttackTarget)) {
        GiveUp(Npc[own.m_nAttackTarget], own);
        TellFarmer("Assistant:怪物超出活动范围,取消攻击!");
    }
    if (IsObjectIndex(own.m_nObjectTarget)) {
        GiveUp(Object_[own.m_nObjectTarget], own);
        TellFarmer("Assistant:物品超出活动范围,执行取消拾取!");
        NpcAI.ResetState();
    }
    ForgetTargets(own);
    AskToMove(peg, ClientPlayer().m_bRun);
    return true;
}

bool KeepActiveJiaoBen(KNpc& own, MapPoint routePoint, int radius) {
    if (!HasArrived(own, routePoint)) return KeepActiveCharacter(own, routePoint, radius);
    own.m_nCurActiveRadius = radius;
    return false;
}

// False: it is on its way back, or the route forbids it to farm here.
bool IsWithinLeash(KNpc& own, int radius) {
    const auto& route = ClientPlayer().m_AutoPlay.route;
    if (!route.followed) return !KeepActiveCharacter(own, OriginOf(own), radius);

    if (!IsRouteOfThisMap()) {
        ForgetTargets(own);
        RestartAttackTimer();
        TellFarmer("Assistant:当前路线不是该地图,请重新录制路线!");
        return false;
    }
    if (!route.cursor) {
        MoveJiaoBen(own);
        return false;
    }
    return !KeepActiveJiaoBen(own, {route.x, route.y}, radius);
}

// True: it has dropped one, and that is all for this step.
bool DropUselessTarget(KNpc& own) {
    if (own.HasState(NormalState::RandomMove)) {
        own.m_nAttackTarget = 0;
        return true;
    }
    const KNpc* enemy = FindNpc(own.m_nAttackTarget);
    if (enemy && (enemy->IsGivenUpBy(own) || enemy->m_nActionState == NpcActionState::Jump)) {
        DropEnemy(own);
        return true;
    }
    if (!IsObjectIndex(own.m_nObjectTarget) || !IsGivenUp(Object_[own.m_nObjectTarget], own)) return false;
    own.m_nObjectTarget = 0;
    return true;
}

void WaitForEnemies(KNpc& own) {
    if (ClientPlayer().m_AutoPlay.route.followed) return MoveJiaoBen(own);
    KNpcAI::GotoWhere(OriginOf(own));
    const ISkill* skill = g_SkillManager.GetSkill(own.m_nActiveSkillId, 1);
    if (skill && skill->GetHorseLimited() == HorseLimit::OnFoot && HasArrived(own, OriginOf(own))) SitDown(own);
}

// The time is looked at whenever it runs out; from the third look on, every other one gives up an enemy that is still unhurt.
void WatchAttackTime(KNpc& own, KNpc& enemy, int seconds) {
    auto& farming = ClientPlayer().m_AutoPlay.farming;
    if (farming.attackTimer > kMostAttackTime) farming.attackTimer = 0;
    if (farming.attackTimer < int64_t{seconds} * kFramesPerSecond) return;
    farming.attackTimer = 0;
    const int looks = std::exchange(farming.attackChecks, WrapAdd(farming.attackChecks, 1));
    if (looks < 2 || looks % 2 || enemy.m_nCurLife < enemy.m_nCurLifeMax) return;
    GiveUp(enemy, own);
    TellFarmer("Assistant:攻击超时,执行取消攻击!");
}

// The pursuit of the next step does the attacking; this only decides whether the enemy is worth it.
void WatchEnemy(KNpc& own, KNpc& enemy, int radius, int timeLimit) {
    auto& farming = ClientPlayer().m_AutoPlay.farming;
    int& steps = farming.targetCounter;
    if (++steps > kMostTargetCount) steps = 0;
    if (enemy.IsDead()) return DropEnemy(own);

    const int distance = NpcSet.GetDistance(enemy.m_nPoolIndex, own.m_nPoolIndex);
    const int64_t patience = int64_t{farming.spinSeconds} * kFramesPerSecond;
    if (distance >= radius) {
        GiveUp(enemy, own);
        own.m_nAttackTarget = steps = 0;
    } else if (patience > 0 && steps > 0 && steps % patience == 0 && enemy.m_nCurLife == enemy.m_nCurLifeMax) {
        GiveUp(enemy, own);
        steps = 0;
        TellFarmer("Assistant:原地打转,执行取消攻击!");
    } else if (distance <= int64_t{own.m_nAttackRadius} - kReachMargin) {
        steps = 0;
        WatchAttackTime(own, enemy, timeLimit);
    }
}

}  // namespace

void KNpcAI::FollowCharacter(int index, int radius, int timeLimit) {
    if (!IsNpcIndex(index)) return;
    m_nIndex = index;
    KNpc& own = Npc[index];
    const auto& farming = ClientPlayer().m_AutoPlay.farming;
    if (own.IsDead() || farming.stopped || !own.IsPlaced()) return ForgetTargets(own);

    FollowPeople(own.m_nAttackTarget);
    if (!GetReadyToFight(own) || !IsWithinLeash(own, radius) || DropUselessTarget(own) || GoForLoot(own, radius))
        return;

    const int enemy = FindEnemy(index, farming.searchRadius);
    const bool armed = ActivateButtonSkill(own, AttackButton::Left);
    own.m_nAttackTarget = armed ? enemy : 0;
    if (!armed) return;
    if (!enemy) return WaitForEnemies(own);
    WatchEnemy(own, Npc[enemy], radius, timeLimit);
}

bool KNpcAI::GoForLoot(KNpc& own, int radius) {
    const auto& switches = ClientPlayer().m_AutoPlay.farming.pickupSwitches;
    if (m_pendingPickup == PickupKind::None && std::ranges::count(switches, true)) {
        if (const Loot loot = GetNearestObject(own); loot.object) {
            own.m_nObjectTarget = loot.object;
            m_pendingPickup = loot.kind;
        }
    }
    if (!IsObjectIndex(own.m_nObjectTarget)) ResetState();
    if (m_pendingPickup == PickupKind::None) return false;

    own.m_nAttackTarget = 0;
    if (!AutoMovePickUp(own, {own.m_nObjectTarget, m_pendingPickup}, radius)) ResetState();
    return true;
}

void KNpcAI::GotoWhere(MapPoint point) {
    if (ClientPlayer().MayMove()) GoTo(point, ClientPlayer().m_bRun);
}
