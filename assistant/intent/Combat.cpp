// Attacking, casting on oneself, and engaging an enemy.

#include "assistant/intent/IntentRules.h"
#include "assistant/snapshot/EnemyScan.h"
#include "assistant/snapshot/SkillScan.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/send/Senders.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"

namespace IntentRules {

using enum KAutoActionResult;
using enum AutoSnapshotSkill::Flag;

static const AutoSnapshotSkill* FindSkillEntry(const KAutoSnapshot& snapshot, int id) {
    for (const AutoSnapshotSkill& entry : snapshot.skills)
        if (entry.configured_id == id || entry.resolved_id == id) return &entry;
    return nullptr;
}

/// The snapshot's skills may be a second old, so the character is asked again. Null: it cannot use that one.
static const ISkill* ResolveSkill(const KNpc& own, const AutoSnapshotSkill* entry) {
    if (!entry || !(entry->flags & kLearned) || !(entry->flags & kUsable)) return nullptr;
    const KSkillListItem* const slot = own.m_SkillList.Find(entry->resolved_id);
    if (!slot || (slot->CurrentLevel < 1 && slot->SkillLevel < 1)) return nullptr;
    const ISkill* const skill = g_SkillManager.GetSkill(entry->resolved_id, CastLevelOf(*slot));
    return skill && IsUsableBy(own, *skill) ? skill : nullptr;
}

static bool IsEnemy(const KNpc& own, const KNpc& other) {
    return NpcSet.GetRelation(own.m_nPoolIndex, other.m_nPoolIndex) & NpcRelation::Enemy;
}

// --- Attacking -------------------------------------------------------------------------------------------------------

static bool MayAttack(const KNpc& own, const KNpc& target, const RUAutoCombatSettings& combat) {
    if (target.IsPlayerKind()) return IsEnemy(own, target);
    return own.m_cFightMode && (target.m_cKind == NPCKIND::Fighter || IsEnemy(own, target)) &&
           !IsSkippedForSeries(own, target, combat);
}

static bool IsAttackSkill(const AutoSnapshotSkill& entry, const ISkill& skill) {
    using enum SkillStyle;
    const SkillStyle style = skill.GetSkillStyle();
    if (skill.IsTargetSelf() || skill.IsAura() || ((entry.flags & kPlain) && !(entry.flags & kWeapon))) return false;
    return style == Missles || style == Melee || style == Initiative || style == Thief;
}

Verdict AttackTarget(const Dispatch& job) {
    constexpr uint32_t kOneTickMs = 56;
    KNpc& own = job.own;
    const KNpc* const target = job.CandidateTarget();
    if (!target) return Refuse(TargetNotFound);
    const uint32_t id = target->m_dwServerId;
    const int index = target->m_nPoolIndex;
    if (!MayAttack(own, *target, job.settings.RU.Combat)) return Refuse(TargetNotAllowed, id);

    const AutoSnapshotSkill* const entry = FindSkillEntry(job.snapshot, job.intent.skill_id);
    const ISkill* const skill = ResolveSkill(own, entry);
    if (!skill || !IsAttackSkill(*entry, *skill)) return Refuse(SkillUnavailable, id);
    if (IsBlocked(own) || ZqSkillCast::Availability(entry->resolved_id).code == ZqSkillCast::Result::CoolingDown ||
        !own.Cost(skill->GetSkillCostType(), skill->GetSkillCost(&own), true))
        return Refuse(RetryLater, id);
    if (skill->GetAttackRadius() < std::max(NpcSet.GetDistance(own.m_nPoolIndex, index), 1))
        return Refuse(OutOfRange, id);

    const bool isActive = own.m_nActiveSkillId == entry->resolved_id || own.m_nActiveSkillId == entry->configured_id;
    if (!isActive && !g_pCoreShell->LockSomeoneUseSkill(index, entry->configured_id)) return Refuse(CommandRefused, id);

    const int cast = own.m_nActiveSkillId > 0 ? own.m_nActiveSkillId : entry->resolved_id;
    job.pending.CloseUntil(job.channel, job.snapshot.now_ms + kOneTickMs);
    // On horseback, or with another weapon: no snapshot tells a script of that.
    if (!SendClientCmdSkill(cast, kAimAtNpc, static_cast<int>(id)))
        return {CommandRefused, id, AutoActionPhase::Failed, /*isForgiven=*/true};
    ClientPlayer().m_nSelectedNpc = own.m_nAttackTarget = index;
    job.ReleaseMovementOnDispatch();
    own.SendSerCommand(NPCCMD::Skill, cast, kAimAtNpc, index);
    return Done(Succeeded, id);
}

// --- Casting on oneself ----------------------------------------------------------------------------------------------

static bool IsReadyToCast(int skill) {
    return ZqSkillCast::Availability(skill).code == ZqSkillCast::Result::Ready &&
           ZqSkillCast::ValidatePacketRequirements(skill);
}

Verdict CastSelfSkill(const Dispatch& job) {
    constexpr ActionTiming kTiming{1500, 150};
    const AutoSnapshotSkill* const entry = FindSkillEntry(job.snapshot, job.intent.skill_id);
    const ISkill* const skill = ResolveSkill(job.own, entry);
    if (!skill || !(entry->flags & (kSelf | kAura)) || IsBlocked(job.own)) return Refuse(SkillUnavailable);

    if (skill->IsAura()) {
        if (job.own.m_nAuraSkill == entry->resolved_id) return Done(AlreadySatisfied, job.own.m_dwServerId);
        ClientPlayer().SetRightSkill(entry->resolved_id);
    } else {
        if (!skill->IsTargetSelf() || !IsReadyToCast(entry->resolved_id)) return Refuse(CommandRefused);
        job.ReleaseMovementOnDispatch();  // on a searched way the client casts nothing
        if (!g_pCoreShell->UseSkill(0, 0, entry->resolved_id, AttackSide::Direct)) return Refuse(CommandRefused);
    }
    return Started(job.BeginOnSelf(kTiming));
}

static bool IsCasting(const AutoSnapshotSelf& self) {
    const auto doing = static_cast<NpcActionState>(self.doing);
    return doing == NpcActionState::Magic || doing == NpcActionState::Attack;
}

Ending WatchSelfSkill(const Watch& watch) {
    const AutoSnapshotSkill* const entry = FindSkillEntry(watch.snapshot, watch.action.intent.skill_id);
    if (entry && (entry->flags & kAura)) return EndsIf(watch.snapshot.self.active_aura_id == entry->resolved_id);
    return EndsIf(IsCasting(watch.snapshot.self) && !IsCasting(watch.action.start.self));
}

// --- Engaging: nothing is sent, the character goes for its target by itself -------------------------------------------

Verdict ApproachTarget(const Dispatch& job) {
    constexpr ActionTiming kTiming{5000, 250};
    constexpr int kUsualRange = 512, kLeastRange = 96, kMostRange = 2048;
    const KNpc* const target = job.LivingTarget();
    if (!target) return Refuse(TargetNotFound);
    if (!IsEnemy(job.own, *target)) return Refuse(TargetNotAllowed, target->m_dwServerId);
    const int range = job.intent.amount < 1 ? kUsualRange : std::clamp(job.intent.amount, kLeastRange, kMostRange);
    if (DistanceSquare(job.own.GetMpsPos(), target->GetMpsPos()) > Squared(range))
        return Refuse(OutOfRange, target->m_dwServerId);

    KPlayer& player = ClientPlayer();
    player.m_nSelectedNpc = player.m_nLastSelectedNpc = job.own.m_nAttackTarget = target->m_nPoolIndex;
    return Started(job.Begin(kTiming, target->m_dwServerId, target->m_nPoolIndex));
}

Ending WatchApproach(const Watch& watch) {
    const KNpc& target = Npc[watch.action.index];
    return EndsIf(target.m_dwServerId == watch.action.stableId && !target.IsDead() && OwnNpc() &&
                  OwnNpc()->m_nAttackTarget == watch.action.index);
}

}  // namespace IntentRules
