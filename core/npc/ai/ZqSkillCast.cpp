#include "core/npc/ai/ZqSkillCast.h"

#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/CastCheck.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

using Result = ZqSkillCast::Result;

/// Whose intents these are. Another character, another server id or another map starts afresh.
struct Binding {
    int owner = 0;
    uint32_t ownerId = 0;
    int mapId = KSubWorld::kNoMap;
    bool operator==(const Binding&) const = default;
};

/// A skill command as it stands in the character's slot.
struct Command {
    int skill = 0;  ///< 0: none
    int x = 0, y = 0;
    bool operator==(const Command&) const = default;
};

struct Intents {
    Binding binding;
    uint32_t frame = 0;  ///< the world's, when last seen: if it runs backwards, the world is another
    int tracked = 0;     ///< the character that the player chose
    uint32_t trackedId = 0;
    Command pending;  ///< issued, and not yet started
    uint32_t pendingTargetId = 0;
} l_intents;
const FreshAtStart l_fresh(l_intents);

bool IsAlive(const KNpc& npc) { return npc.m_dwServerId && npc.IsPlaced() && !npc.IsDead() && npc.m_nCurLife > 0; }

bool IsCastTarget(int index) {
    if (!IsNpcIndex(index) || !IsAlive(Npc[index])) return false;
    return index == l_intents.binding.owner || (!Npc[index].IsHidden() && !Npc[index].m_cStallOpen);
}

// Null when its slot has gone to another.
KNpc* BoundOwner() {
    const Binding& binding = l_intents.binding;
    return binding.owner && Npc[binding.owner].m_dwServerId == binding.ownerId ? &Npc[binding.owner] : nullptr;
}

void DropTracked() {
    if (KNpc* owner = BoundOwner(); owner && l_intents.tracked) {
        for (NpcRef* choice : {&owner->m_nAttackTarget, &ClientPlayer().m_nSelectedNpc})
            if (*choice == l_intents.tracked) *choice = 0;
    }
    l_intents.tracked = 0;
    l_intents.trackedId = 0;
}

// The own character, to which the intents are then bound; null while it cannot cast at all.
KNpc* RefreshOwner() {
    KNpc* own = OwnNpc();
    if (own && (!IsAlive(*own) || own->IsFrozen())) own = nullptr;
    const Binding binding = own ? Binding{own->m_nPoolIndex, own->m_dwServerId, SubWorld.m_nMapId} : Binding{};
    if (binding != l_intents.binding || SubWorld.m_dwFrame < l_intents.frame) {
        DropTracked();
        if (KNpc* before = BoundOwner(); before && l_intents.pending.skill) before->SendSerCommand(NPCCMD::None);
        l_intents = {.binding = binding};
    }
    l_intents.frame = own ? SubWorld.m_dwFrame : 0;
    return own;
}

const ISkill* LearnedSkill(const KNpc& npc, int skill) {
    return g_SkillManager.GetSkill(skill, npc.m_SkillList.GetCurrentLevel(skill));
}

bool IsBusy(const KNpc& npc) {
    return l_intents.pending.skill || !npc.m_bReady || npc.m_nActionState == NpcActionState::Blocked ||
           npc.m_nActionState == NpcActionState::Hurt;
}

// The skill may turn the command's aim to the caster.
bool MayCast(KNpc& own, Command& command, bool notify) {
    if (command.y < 0 || command.x < kAimAtNpc) return false;
    const int target = command.x == kAimAtNpc ? command.y : 0;
    if (command.x == kAimAtNpc && !(IsCastTarget(target) && ZqSkillCast::ValidateTrackedTarget(target))) return false;

    const ISkill* skill = LearnedSkill(own, command.skill);
    return skill && !skill->IsAura() && ZqValidateSkillWeaponForClient(command.skill, "cast-intent", true) &&
           ZqValidateSkillCastForClient(command.skill, target, "cast-intent", notify) &&
           skill->CanCastSkill(own.m_nPoolIndex, command.x, command.y) &&
           ZqSkillCast::ValidatePacketRequirements(command.skill);
}

bool Fits(const ISkill& skill, const KNpc& own, const KNpc& target) {
    const int relation = NpcSet.GetRelation(own.m_nPoolIndex, target.m_nPoolIndex);
    const bool hostile = (relation & NpcRelation::Enemy) || (target.m_cKind == NPCKIND::Fighter && own.m_cFightMode);
    return (skill.IsTargetEnemy() && hostile) || (skill.IsTargetAlly() && (relation & NpcRelation::Ally)) ||
           (skill.IsTargetSelf() && &target == &own) || (skill.IsTargetOther() && (relation & NpcRelation::Dialog));
}

}  // namespace

ZqSkillCast::Status ZqSkillCast::Availability(int skill) {
    const KNpc* own = RefreshOwner();
    Status status{.skill = skill, .frame = l_intents.frame};
    if (!own || !IsSkillId(skill) || ClientPlayer().CheckTrading() || own->HasState(NormalState::RandomMove))
        return status;
    const KSkillListItem* learned = own->m_SkillList.Find(skill);
    if (!learned || learned->CurrentLevel < 1 || (!own->m_cFightMode && skill != kPeacefulSkill)) return status;

    status.readyFrame = std::max(learned->NextCastTime, own->m_bRideHorse ? learned->HorseNextCastTime : 0);
    status.code = status.readyFrame > status.frame ? Result::CoolingDown : IsBusy(*own) ? Result::Busy : Result::Ready;
    return status;
}

Result ZqSkillCast::Issue(int skill, int x, int y, bool notify) {
    if (const Result code = Availability(skill).code; code != Result::Ready) return code;
    KNpc& own = *OwnNpc();
    Command command{skill, x, y};
    if (!MayCast(own, command, notify) || !own.SetActiveSkill(own.m_SkillList.FindSame(skill)))
        return Result::Unavailable;

    const bool atNpc = command.x == kAimAtNpc;
    l_intents.pending = command;
    l_intents.pendingTargetId = atNpc ? Npc[command.y].m_dwServerId : 0;
    own.SendSerCommand(NPCCMD::Skill, skill, command.x, command.y);
    SendClientCmdSkill(skill, command.x, atNpc ? static_cast<int>(Npc[command.y].m_dwServerId) : command.y);
    return Result::Issued;
}

Result ZqSkillCast::SelectTarget(int skillId, int target) {
    KNpc* own = RefreshOwner();
    const ISkill* skill = own && IsCastTarget(target) ? LearnedSkill(*own, skillId) : nullptr;
    if (!skill || !ZqValidateSkillCastForClient(skillId, 0, "select-skill-target", false) ||
        !Fits(*skill, *own, Npc[target]))
        return Result::Unavailable;

    l_intents.tracked = own->m_nAttackTarget = ClientPlayer().m_nSelectedNpc = target;
    l_intents.trackedId = Npc[target].m_dwServerId;
    const int reach = std::max(own->m_nAttackRadius, kReachMargin) - kReachMargin;
    return NpcSet.GetDistance(own->m_nPoolIndex, target) < reach ? Availability(skillId).code : Result::OutOfReach;
}

bool ZqSkillCast::ValidateTrackedTarget(int target) {
    if (!RefreshOwner()) return false;
    if (!l_intents.tracked || target != l_intents.tracked) return true;
    if (IsCastTarget(target) && Npc[target].m_dwServerId == l_intents.trackedId) return true;
    DropTracked();
    return false;
}

int ZqSkillCast::RetainedEnemy(int target) {
    const Binding before = l_intents.binding;
    const KNpc* own = RefreshOwner();
    if (!own || (before.owner && before != l_intents.binding)) return 0;
    if (!ValidateTrackedTarget(target) || !IsCastTarget(target)) return 0;

    const KNpc& enemy = Npc[target];
    if (enemy.m_nActionState == NpcActionState::Jump) return 0;
    if (!(NpcSet.GetRelation(own->m_nPoolIndex, target) & NpcRelation::Enemy)) return 0;
    // Who is out to fight players looks for one before going on with a monster.
    return enemy.IsPlayerKind() || ClientPlayer().m_PK.GetNormalPKState() != PKState::Murder ? target : 0;
}

void ZqSkillCast::Reset() { l_intents = {}; }

void ZqSkillCast::CommandChanged(int npc, NPCCMD kind, int a, int b, int c) {
    if (npc == l_intents.binding.owner && (kind != NPCCMD::Skill || Command{a, b, c} != l_intents.pending))
        l_intents.pending = {};
}

bool ZqSkillCast::ValidateExecution(int npc, int skill, int x, int y) {
    const bool isPending = npc == l_intents.binding.owner && skill && Command{skill, x, y} == l_intents.pending;
    if (!isPending || npc != OwnNpcIndex()) return true;
    if (!RefreshOwner() || l_intents.pending.skill != skill) return false;
    if (x != kAimAtNpc || (IsCastTarget(y) && Npc[y].m_dwServerId == l_intents.pendingTargetId)) return true;
    l_intents.pending = {};
    DropTracked();
    return false;
}

void ZqSkillCast::NotifyStarted(int npc) {
    if (npc == OwnNpcIndex() && RefreshOwner()) l_intents.pending = {};
}

void ZqSkillCast::CommandProcessed(int npc) {
    if (npc == l_intents.binding.owner) l_intents.pending = {};
}
