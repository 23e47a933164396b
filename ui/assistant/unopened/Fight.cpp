// Nothing calls these yet.

#include "ui/assistant/unopened/Fight.h"

#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/send/Senders.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Series.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "ui/assistant/unopened/Movement.h"
#include "ui/assistant/unopened/Recovery.h"

#include <algorithm>
#include <utility>

namespace earlier {

// The ticks are calls of IsLagTarget, so they stand still while VLAttack returns before it, as in
// town.
static constexpr int kAbandonTicks = 180, kGreatBoss = 16;

static int Apart(const KNpc& a, const KNpc& b) { return Distance(a.GetMpsPos(), b.GetMpsPos()); }
static int RelationTo(const KNpc& other) { return NpcSet.GetRelation(OwnNpcIndex(), other.m_nPoolIndex); }
static bool IsPresent(const KNpc* npc) { return npc && npc->IsPlaced(); }
static PKState OwnPkState() { return g_pCoreShell->GetGameData(GameDataKind::NormalPkState{}); }
static void SetPkState(PKState state) { g_pCoreShell->OperationRequest(OperationKind::SetPkMode{state}); }

// A radius of 74 becomes 1000, one of 75 stays. ProcessAttack relies on the least of 75 when it
// works out where to stand.
static void WidenShortRange(KNpc& own) {
    constexpr int kLeast = 75, kInstead = 1000;
    if (own.m_nAttackRadius < kLeast) own.m_nAttackRadius = kInstead;
}

// One step of the fight. Defence comes first and does not depend on the IsOpenZhanDou switch. Then
// the present target is struck, and only when IsLagTarget gives it up is another one sought. A
// monster found here is therefore struck on a later call.
void Fight::VLAttack() {
    constexpr int kBesideLeader = 75, kAfterPickUp = 48;
    int& status = g_WalkState.m_nStatus;
    if (!OwnNpc() || g_WalkState.m_bDoingBuff || g_WalkState.m_bDoingBuffNM) return;
    KNpc& own = *OwnNpc();
    WidenShortRange(own);
    AutoDefence(own);
    if (InTown() || !m_state.IsOn("IsOpenZhanDou") || status == kJoining || status == kToObject) return;
    if (status == kToNextNode && !m_state.IsOn("IsKillWhileMove")) return;
    ProcessAttack(own);
    if (!IsLagTarget(own)) return;
    // Too far from the spawn point no new target is sought, but a fight already going on was
    // continued above.
    if (m_state.IsOn("IsXiTong") &&
        Distance(own.GetMpsPos(), {own.m_nSpawnX, own.m_nSpawnY}) > m_state.Number("WalkRange"))
        return;

    const KNpc* const leader = m_state.FollowsSomebody() ? FindNpc(m_state.followed) : nullptr;
    // With a leader in sight the circle lies around the leader: a GongJiFanWei of 400 searches
    // within 475. If the leader cannot be found, the character itself is the centre and FindNpcDis
    // the radius.
    const int radius = leader ? m_state.Number("GongJiFanWei") + kBesideLeader : m_state.Number("FindNpcDis");
    const int found = SearchNearestNpc((leader ? *leader : own).GetMpsPos(),
                                       status == kPickedUp ? std::min(radius, kAfterPickUp) : radius);
    if (!found && m_state.IsOn("IsMoveRand")) return SitIfIdle();
    status = found ? kFighting : kIdle;
    if (!found) return;

    SetActiveSkill(own);
    // The ride command is the same for mounting and dismounting, so it may be sent only when the
    // state is wrong. "HorseAuto2" means on foot: a rider who chose it dismounts. With any option
    // but these two, a character on foot mounts.
    if (m_state.Chose("HorseAuto", "HorseAuto1"))
        SuitHorseToSkill(own);
    else if (own.m_bRideHorse == m_state.Chose("HorseAuto", "HorseAuto2"))
        SendClientCmdRide();
    own.m_nAttackTarget = found;
}

// --- Striking --------------------------------------------------------------------------------------------------------

static bool CanAutoCastActiveSkill(KNpc& own, const KNpc& target) {
    // The range is checked only for skills that need a target; others may be cast from any
    // distance once the skill list and the packet check allow it.
    const int id = own.m_nActiveSkillId, level = own.m_SkillList.GetCurrentLevel(id);
    const ISkill* const skill = IsSkillId(id) && level > 0 ? g_SkillManager.GetSkill(id, level) : nullptr;
    return skill && own.m_SkillList.CanCast(id, SubWorld.m_dwFrame) && ZqSkillCast::ValidatePacketRequirements(id) &&
           (!skill->IsTargetOnly() || Apart(own, target) <= skill->GetAttackRadius());
}

// Prefers the skill of the left button. If that cannot be made active, the slots are tried from 1
// up until one accepts.
void Fight::SetActiveSkill(KNpc& own) const {
    if (!own.SetActiveSkill(own.m_SkillList.FindSame(ClientPlayer().ButtonSkill(AttackButton::Left))))
        for (int slot = 1; slot <= kMaxSkillSlot && !own.SetActiveSkill(slot);) slot++;
    // Despite its key, AttackTime is used as the attack radius. 300 is taken as it is; 60 is below
    // the least and ends as 1000.
    if (const int range = m_state.Number("AttackTime"); range > 0) own.m_nAttackRadius = range;
    WidenShortRange(own);
}

// `other` is the limit that the present state violates: OnFoot for a rider, Mounted for a walker.
// Only a skill with that very limit makes the character change; one without a limit leaves it as
// it is.
void Fight::SuitHorseToSkill(const KNpc& own) const {
    const ISkill* const skill = own.GetActiveSkillByIndex();
    const HorseLimit other = own.m_bRideHorse ? HorseLimit::OnFoot : HorseLimit::Mounted;
    if (skill && skill->GetHorseLimited() == other && m_state.Chose("HorseAuto", "HorseAuto1")) SendClientCmdRide();
}

// Drops a target that is gone, dead or no longer an enemy, walks up to one out of reach, and
// otherwise casts. Walking and casting never happen in the same call.
void Fight::ProcessAttack(KNpc& own) const {
    constexpr int kMeleeWeapon = 0, kMeleeMargin = 50;
    const KNpc* const target = FindNpc(own.m_nAttackTarget);
    if (!IsPresent(target) || target->IsDead() || RelationTo(*target) != NpcRelation::Enemy) {
        own.m_nAttackTarget = 0;
        return;
    }

    const int margin = ClientPlayer().m_ItemList.GetWeaponType() == kMeleeWeapon ? kMeleeMargin : 0;
    // At least 1, because it is a divisor below.
    const int distance = std::max(Apart(own, *target), 1);
    if (own.m_nAttackRadius < distance + margin) {
        // The place to stand lies on the line from the target to the character, `kept` away from
        // the target. With radius 200 and margin 50 it is 160 - 50 - 10 = 100: a target at x 1000
        // and a character at x 1400 give x 1100. The least radius of 75 gives 0, the target's own
        // place. The 64 bits keep the product from overflowing.
        const int64_t kept = int64_t{own.m_nAttackRadius} * 80 / 100 - margin - 10;
        const MapPoint from = target->GetMpsPos(), to = own.GetMpsPos();
        return KScenePlaceCVN::MoveTo(
            {int(from.x + (to.x - from.x) * kept / distance), int(from.y + (to.y - from.y) * kept / distance)});
    }
    if (!CanAutoCastActiveSkill(own, *target)) return;
    SuitHorseToSkill(own);
    // The server knows the target by its server id, the local character by its index in the pool.
    // The local cast follows only if the command was sent.
    if (SendClientCmdSkill(own.m_nActiveSkillId, kAimAtNpc, target->m_dwServerId))
        own.SendSerCommand(NPCCMD::Skill, own.m_nActiveSkillId, kAimAtNpc, target->m_nPoolIndex);
}

// --- Against players -------------------------------------------------------------------------------------------------

static bool Threatens(const KNpc& own, const KNpc& other) {
    constexpr int kKiller = 2;
    if (!other.InUse() || !other.IsPlayerKind() || &other == &own || other.IsDead()) return false;
    if (other.m_cCurrentCamp == NpcCamp::Novice || Apart(own, other) > g_WalkState.m_nDefenceRange) return false;
    // Any relation but None settles it. A player without one is a threat only in PK state 2, and
    // then only from another camp or if the own camp is above Side3.
    if (RelationTo(other) != NpcRelation::None) return RelationTo(other) != NpcRelation::Ally;
    return other.m_nPKState == kKiller &&
           (other.m_cCurrentCamp != own.m_cCurrentCamp || own.m_cCurrentCamp > NpcCamp::Side3);
}

// A series beyond the table conquers nothing; the check keeps the index within bounds.
static bool GetConquerVal(size_t series, int other) {
    return series < g_nConquerSeries.size() && g_nConquerSeries[series] == other;
}

/// "SelfPK2" fights back, "SelfPK3" flees as long as it can. Of the first three enemies it prefers one whose series it weakens.
void Fight::AutoDefence(KNpc& own) {
    const bool flees = m_state.Chose("SelfPK", "SelfPK3");
    // m_defends stands first so that it counts every call, whatever the settings. It starts at 2
    // of 3, so calls 1, 4, 7 and so on act.
    if (!m_defends() || !(flees || m_state.Chose("SelfPK", "SelfPK2")) || InTown() ||
        own.m_cCurrentCamp == NpcCamp::Novice)
        return;

    const KNpc *chosen = nullptr, *last = nullptr;
    for (int index = 1, examined = 0; index < kMaxNpc && examined < 3; index++) {
        if (!Threatens(own, Npc[index])) continue;
        // While the cool-down runs, fleeing is not possible and the loop goes on to choose an
        // enemy, as for "SelfPK2".
        if (flees && m_state.portalCooldown == 0) {
            UseTDP(m_state);
            return;
        }
        last = &Npc[index];
        examined++;
        // Later enemies win ties. If only the second of three is weakened by the own series, it
        // stays chosen; if none is, the third is taken.
        if (!chosen || GetConquerVal(own.m_cSeries, last->m_cSeries) >= GetConquerVal(own.m_cSeries, chosen->m_cSeries))
            chosen = last;
    }
    if (!chosen) {
        // The exchange makes this happen once, after the last enemy is gone. A PK state set while
        // no enemy was noted is left alone.
        if (std::exchange(g_WalkState.m_nEnemyIdx, 0) && OwnPkState() != PKState::Practice)
            SetPkState(PKState::Practice);
        return;
    }
    // This only marks the enemy; ProcessAttack strikes it. The status kFighting replaces kJoining,
    // kToObject or kToNextNode, at which VLAttack could return before the strike.
    own.m_nAttackTarget = g_WalkState.m_nEnemyIdx = chosen->m_nPoolIndex;
    g_WalkState.m_nStatus = kFighting;
    SetActiveSkill(own);
    if (!CanAutoCastActiveSkill(own, *chosen)) return;
    SuitHorseToSkill(own);
    if (own.m_nPKState == 0 && RelationTo(*last) == NpcRelation::None) SetPkState(PKState::Fight);
}

// --- Choosing a monster ----------------------------------------------------------------------------------------------

bool Fight::IsLagTarget(KNpc& own) {
    // Runs before the target is looked at, so that entries expire even while there is none.
    for (Abandoned& entry : m_abandoned)
        if (Elapses(entry.ticksLeft)) entry = {};
    const KNpc* const target = FindNpc(own.m_nAttackTarget);
    if (!target) return true;
    // A player stays the target until the ninth such call, or at once gives way when somebody is
    // followed. It then falls through to the end without being noted in m_abandoned.
    if (target->IsPlayerKind() && !m_state.FollowsSomebody() && !m_dropsPlayer()) return false;

    const bool isMonster = target->m_cKind == NPCKIND::Fighter && target->IsPlaced();
    const bool isShunned = isMonster && m_state.IsOn("IsOpenNoBlue") && target->m_Gold.GetGoldType() > 0;
    if (isMonster && !isShunned && target->m_nCurLife >= 0 && !WaitsInVain(own, *target)) return false;
    // A monster that could not be hurt takes one free entry. A shunned one takes all that are
    // free, after which SearchNearestNpc looks farther away. With no free entry the target is
    // dropped without a note.
    for (Abandoned& entry : m_abandoned) {
        if (entry.id || !isMonster || target->m_nCurLife < 0) continue;
        entry = {target->m_dwServerId, target->m_nCurLife, kAbandonTicks};
        if (!isShunned) break;
    }
    own.m_nAttackTarget = 0;
    return true;
}

// Counts calls in which the same monster's life did not fall by more than 1. A new monster starts
// again from 0.
bool Fight::WaitsInVain(const KNpc& own, const KNpc& monster) {
    const int lifeBefore = std::exchange(m_watchedLife, monster.m_nCurLife);
    if (std::exchange(m_watchedId, monster.m_dwServerId) != monster.m_dwServerId) {
        m_wait = 0;
    } else if (lifeBefore - monster.m_nCurLife > 1) {
        m_wait = 0;
        g_WalkState.m_nStatus = kFighting;
        return false;
    }
    const int base = own.m_nCurAttackSpeed ? 500 / own.m_nCurAttackSpeed : 50;
    // During an attack the count jumps from 2 or more straight to `base`. With speed 100, `base`
    // is 5; at level 100 the limit is 5 + 40 = 45, so 40 more calls follow the jump. The addition
    // shrinks to 30 at level 150 and stays there.
    m_wait = own.m_nActionState == NpcActionState::Attack && m_wait >= 2 && m_wait < base ? base : m_wait + 1;
    return m_wait >= base + (own.m_nLevel >= 150 ? 30 : 60 - own.m_nLevel / 5);
}

bool Fight::IsCandidate(const KNpc& npc) const {
    constexpr int kLagMap = 124, kLagRadius = 64;
    constexpr MapPoint MapLagNpc{51808, 104064};  // where monsters cannot be reached
    // Both must match: once its life has changed, the monster may be chosen again.
    const auto names = [&](const Abandoned& entry) {
        return entry.id == npc.m_dwServerId && entry.life == npc.m_nCurLife;
    };
    return npc.InUse() && npc.IsPlaced() && npc.m_cKind == NPCKIND::Fighter && !npc.IsDead() &&
           std::ranges::none_of(m_abandoned, names) && IsNpcInRange(m_state, npc.GetMpsPos()) &&
           !(SubWorld.m_nMapId == kLagMap && Distance(npc.GetMpsPos(), MapLagNpc) <= kLagRadius);
}

/// After three that could not be hurt it tries farther away.
int Fight::SearchNearestNpc(MapPoint centre, int radius) {
    constexpr int kBossReach = 800, kCloseBy = 128;
    const bool isStuck = std::ranges::all_of(m_abandoned, &Abandoned::id);
    const auto isFeared = [&](const KNpc& npc) {
        return m_state.IsOn("IsOpenNoBlue") && npc.m_Gold.GetGoldType() == kGreatBoss;
    };
    // The last choice is passed over for one search only. If it is the sole monster, this search
    // finds nothing and the next may take it again.
    const uint32_t skipped = std::exchange(m_lastChosenId, 0);
    const KNpc* winner = nullptr;
    int best = 0;
    for (const KNpc& npc : Npc) {
        const int distance = Distance(centre, npc.GetMpsPos());
        if (!IsCandidate(npc) || npc.m_dwServerId == skipped || distance > radius) continue;
        // A feared boss this close ends the search with nothing, even if another monster was
        // already found.
        if (isFeared(npc) && distance <= kBossReach) return 0;
        // Normally the nearest wins. When stuck, the farther one wins until one lies beyond
        // kCloseBy: of 50, 100, 300 and 900, met in that order, 300 is taken and the loop ends.
        if (winner && (isStuck ? distance <= best : distance >= best)) continue;
        winner = &npc;
        best = distance;
        if (isStuck && distance > kCloseBy) break;
    }
    // A feared boss beyond kBossReach can still win the comparison; nothing is attacked then
    // either.
    if (!winner || isFeared(*winner)) return 0;
    m_lastChosenId = winner->m_dwServerId;
    KScenePlaceCVN::MoveTo(winner->GetMpsPos());
    return winner->m_nPoolIndex;
}

}  // namespace earlier
