#include "assistant/native/Fight.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/Pickup.h"
#include "assistant/native/Route.h"
#include "assistant/snapshot/EnemyScan.h"
#include "assistant/snapshot/SkillScan.h"
#include "core/npc/KNpc.h"
#include "core/npc/WeaponKey.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/send/Senders.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

namespace native {

// --- The skill -------------------------------------------------------------------------------------------------------

/// At the level at which the character casts it; for a basic attack that of the weapon in its hands. Null: not learned.
static const ISkill* FindOwnSkill(const KNpc& own, int id) {
    if (IsBasicSkill(id) && IsSkillId(own.GetCurActiveWeaponSkill())) id = own.GetCurActiveWeaponSkill();
    const KSkillListItem* const slot = id >= 1 ? own.m_SkillList.Find(id) : nullptr;
    const bool hasLevel = slot && (slot->SkillLevel > 0 || slot->CurrentLevel > 0 || slot->AddPoint > 0);
    return hasLevel ? g_SkillManager.GetSkill(id, CastLevelOf(*slot)) : nullptr;
}

static bool FitsWeaponAndHorse(const KNpc& own, const ISkill& skill) {
    const int weapon = skill.GetEquiptLimited();
    const bool needsHorse = skill.GetHorseLimited() == HorseLimit::Mounted;
    return (weapon == kAnyWeapon || weapon == OwnWeaponKey()) && (!needsHorse || own.m_bRideHorse || HasHorse());
}

static bool IsUsableAttack(const KNpc& own, int id) {
    const ISkill* const skill = FindOwnSkill(own, id);
    if (!skill || !skill->IsTargetEnemy() || skill->IsTargetSelf() || skill->IsAura()) return false;
    if (!FitsWeaponAndHorse(own, *skill)) return false;
    switch (skill->GetSkillStyle()) {
        case SkillStyle::Thief: return true;
        case SkillStyle::Missles:
        case SkillStyle::Melee:
        case SkillStyle::Initiative: return (skill->Data().Attrib > 1 || IsBasicSkill(id)) && IsUsableBy(own, *skill);
        default: return false;
    }
}

static bool IsBossNpc(const KNpc& npc) {
    constexpr int kHighestPettyLevel = 15;
    return !npc.IsPlayerKind() && npc.m_Gold.GetGoldType() >= 1 && npc.m_nLevel > kHighestPettyLevel;
}

int SelectAttackSkill(const PCAutoFightSettings& wish, const KNpc& target) {
    const KNpc* const own = OwnCharacter();
    for (const int id : {target.IsPlayerKind() || wish.DefenseMode >= 1 ? wish.ManaSmallSkill0 : 0,
                         IsBossNpc(target) || wish.BossMode >= 1 ? wish.ManaSmallSkill1 : 0, wish.RightHandSkill0,
                         wish.RightHandSkill1})
        if (own && IsUsableAttack(*own, id)) return id;
    return 0;
}

std::string_view WhyItCannotAttack(const PCAutoFightSettings& wish) {
    KNpc* const own = OwnCharacter();
    const KNpc* const target = own ? FindNpc(own->m_nAttackTarget) : nullptr;
    const int id = SelectAttackSkill(wish, target ? *target : Npc[0]);
    if (!id)
        return wish.RightHandSkill0 || wish.RightHandSkill1 ? "Không có chiêu đánh phù hợp" : "Chưa chọn chiêu đánh";
    const ISkill& skill = *FindOwnSkill(*own, id);
    const bool lacksMana = skill.GetSkillCostType() == NPCATTRIB::Mana &&
                           !own->Cost(NPCATTRIB::Mana, skill.GetSkillCost(own), /*testOnly=*/true);
    return lacksMana ? "Không đủ nội lực" : "";
}

/// Of the skill that it would use, from where it stands.
static bool IsInReach(const KNpc& own, const KNpc& npc, const AutoSettings& settings) {
    constexpr int kUsual = 512, kLeast = 64;
    const int id = SelectAttackSkill(settings.Fight, npc);
    if (!id) return false;
    const RUAutoCombatSettings& combat = settings.RU.Combat;
    const int farthest = combat.ApproachEnabled ? PositiveOr(combat.ApproachRadius, kUsual) : kUsual;
    const int radius = std::min(PositiveOr(FindOwnSkill(own, id)->GetAttackRadius(), farthest), farthest);
    return IsWithin(own.GetMpsPos(), npc.GetMpsPos(), std::max(radius, kLeast));
}

// --- The target ------------------------------------------------------------------------------------------------------

static bool MayAttack(const KNpc& own, const KNpc& npc, const RUAutoCombatSettings& wish) {
    if (!IsCandidate(npc) || npc.IsHidden() || IsSkippedForSeries(own, npc, wish)) return false;
    if ((wish.AvoidPlayers && npc.IsPlayerKind()) || (wish.AvoidBoss && IsBossNpc(npc))) return false;
    return npc.m_cKind == NPCKIND::Fighter ||
           NpcSet.GetRelation(own.m_nPoolIndex, npc.m_nPoolIndex) & NpcRelation::Enemy;
}

/// The lower the better.
static std::pair<int64_t, int64_t> RankOf(const KNpc& npc, const KNpc& own, int priority) {
    const int64_t distance = DistanceSquare(npc.GetMpsPos(), own.GetMpsPos());
    if (priority == RUAutoCombatSettings::kLowestLife) return {std::max(npc.m_nCurLife, 1), distance};
    return {0, priority == RUAutoCombatSettings::kFarthest ? -distance : distance};
}

int FindBestEnemyTarget(Session& session, const AutoSettings& settings) {
    const KNpc* const own = OwnCharacter();
    if (!own) return 0;
    const RUAutoCombatSettings& combat = settings.RU.Combat;
    const bool staysAround = settings.Fight.FightVicinity;
    if (staysAround && !session.IsOnOriginMap()) session.CaptureOrigin();

    const int fightRadius = settings.Fight.EffectiveRadius();
    const int searchRadius = EnemyScanRadius(settings);
    const auto mayRunTo = [&](const KNpc& npc) {
        return combat.ApproachEnabled && !session.enemies.HasLaidAside(npc.m_dwServerId) &&
               !session.IsLedBackFrom(npc.GetMpsPos());
    };
    const auto isCandidate = [&](const KNpc& npc) {
        return MayAttack(*own, npc, combat) && !session.victims.HasLaidAside(npc.m_dwServerId) &&
               IsWithin(npc.GetMpsPos(), own->GetMpsPos(), searchRadius) &&
               (mayRunTo(npc) || IsInReach(*own, npc, settings)) &&
               (!staysAround || !session.IsOnOriginMap() ||
                IsWithin(npc.GetMpsPos(), session.origin->point, fightRadius));
    };

    const int selected = ClientPlayer().m_nSelectedNpc;
    const bool isAstray = staysAround && session.origin && !session.IsOnOriginMap();
    if (IsNpcIndex(selected) && !isAstray && isCandidate(Npc[selected])) return selected;

    int best = 0;
    for (int index = 1; index < kMaxNpc; index++)
        if (isCandidate(Npc[index]) &&
            (!best || RankOf(Npc[index], *own, combat.TargetPriority) < RankOf(Npc[best], *own, combat.TargetPriority)))
            best = index;
    return best;
}

// --- The step --------------------------------------------------------------------------------------------------------

static bool RouteLetsFight(const Session& session, const KNpc& own, const RUAutoTrainSettings& train) {
    if (!train.Enable) return true;
    if (!train.AttackOnRoute) return false;
    if (train.AttackWhileMoving || train.Route.empty()) return true;
    const RUAutoRoutePoint& point = CurrentRoutePoint(session, train);
    return IsOnCurrentMap(point) && IsWithin(own.GetMpsPos(), {point.X, point.Y}, kNear);
}

static bool ChangesPkState(int wish) {
    const auto wanted = std::clamp(PKState{wish}, PKState::Practice, PKState::Murder);
    if (g_pCoreShell->GetGameData(GameDataKind::NormalPkState{}) == wanted) return false;
    g_pCoreShell->OperationRequest(OperationKind::SetPkMode{wanted});
    return true;
}

static bool Attack(Session& session, KNpc& own, int target, const ISkill& skill) {
    constexpr int kShortestMs = 150, kLongestMs = 2000;
    Pause& pause = session.pauses.fight;
    if (!own.m_bReady || own.HasState(NormalState::RandomMove)) return pause.Acted(0.1s);
    if (!g_pCoreShell->LockSomeoneUseSkill(target, skill.GetSkillId())) {
        SetAttackTarget(0);
        return pause.Idled(0.25s);
    }
    SetAttackTarget(target);
    const int cast = PositiveOr(own.m_nActiveSkillId, skill.GetSkillId());
    if (!SendClientCmdSkill(cast, kAimAtNpc, Npc[target].m_dwServerId)) return pause.Idled(0.25s);
    own.SendSerCommand(NPCCMD::Skill, cast, kAimAtNpc, target);
    if (skill.GetSkillStyle() != SkillStyle::Thief)
        session.victims.Strike(Npc[target].m_dwServerId, Npc[target].m_nCurLife);
    return pause.Acted(Milliseconds(std::clamp(skill.GetDelayPerCast(), kShortestMs, kLongestMs)));
}

/// The skill decides, then the player.
static bool MustChangeSeat(const KNpc& own, const ISkill& skill, bool dismounts) {
    if (skill.GetHorseLimited() == HorseLimit::Mounted) return !own.m_bRideHorse && HasHorse();
    return own.m_bRideHorse && (dismounts || skill.GetHorseLimited() == HorseLimit::OnFoot);
}

static bool Fight(Session& session, const AutoSettings& settings, KNpc& own) {
    const RUAutoCombatSettings& combat = settings.RU.Combat;
    Pause& pause = session.pauses.fight;
    const int begun = own.m_nAttackTarget;
    const bool mayBegin = RouteLetsFight(session, own, settings.RU.Train);
    if (!begun && !mayBegin) return false;

    const int target = FindBestEnemyTarget(session, settings);
    if (!target || !(mayBegin || target == begun)) {
        SetAttackTarget(0);
        return pause.Idled(0.25s);
    }
    if (combat.ChangePkMode && !session.pauses.revive.Holds() && ChangesPkState(combat.PkMode))
        return session.pauses.revive.Acted(1s);

    const int id = SelectAttackSkill(settings.Fight, Npc[target]);
    if (!id) return pause.Idled(0.25s);
    const ISkill& skill = *FindOwnSkill(own, id);
    session.pauses.depart.For(3s);
    if (MustChangeSeat(own, skill, combat.DismountBeforeFight)) {
        SetAttackTarget(target);
        g_pCoreShell->OperationRequest(OperationKind::MotionState{OperationKind::Motion::ToggleRide});
        return pause.Acted(0.8s);
    }
    if (IsInReach(own, Npc[target], settings)) return Attack(session, own, target, skill);

    SetAttackTarget(target);
    // Loot comes first, or it would run to and fro between the two.
    if (FindNearestPickupObject(session, settings.Pick, settings.RU.Loot)) return pause.Idled(0.25s);
    session.enemies.RunTo(Npc[target].m_dwServerId, Npc[target].GetMpsPos());
    return pause.Acted(0.5s);
}

bool ProcessFight(Session& session, const AutoSettings& settings) {
    KNpc* const own = AliveSelf();
    if (session.pauses.fight.Holds() || !own || settings.Fight.FightMode <= 0) return false;
    const bool draws = !own->m_cFightMode;
    if (draws) own->SetFightMode(true);  // at peace it has no enemies
    const bool acts = Fight(session, settings, *own);
    if (draws && !own->m_nAttackTarget) own->SetFightMode(false);  // or all shops would be closed to it
    return acts;
}

}  // namespace native
