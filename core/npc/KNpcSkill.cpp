/*
 * Selects a character's active and aura skill and carries a cast from the request to the blow.
 * SetActiveSkill stores id, slot and reach, which the later steps read. DoSkill checks whether the
 * cast is allowed, takes its cost and starts the cool-down, and DoOrdinSkill then turns the
 * character and begins the action. For skills that are not melee, OnSkill casts at the stored
 * destination when the action reaches its striking frame; melee skills go through CastMeleeSkill
 * instead.
 */
#include "base/common/Formatter.h"
#include "base/common/KRandom.h"
#include "base/text/Literals.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/WeaponKey.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/npc/skill/KThiefSkill.h"
#include "core/player/AttackSkills.h"
#include "core/player/CastCheck.h"
#include "core/player/KPlayer.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/send/ClientMessage.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KGameglobalSet.h"
#include "core/world/KSubWorld.h"

namespace {

constexpr int kNoWeapon = -1, kMeleeWeapon = 0, kRangedWeapon = 1;  // weapon types

/// By NPCATTRIB.
constexpr int NpcCurValues::*kPools[] = {&KNpc::m_nCurMana, &KNpc::m_nCurStamina, &KNpc::m_nCurLife};

constexpr const char* kLevelTooLow = "<c=red>Kỹ năng hiện tại yêu cầu cấp %d. Cấp hiện tại %d.<c>";

// Higher speed means fewer frames: if scale and base speed were both 100, 20 frames at speed 100
// would become 20 * 100 / 200 = 10. An override of 0 or more replaces the speed, a negative one
// means none, and a divisor of zero leaves the frames as they are.
int FramesAtSpeed(int frames, int speed, int speedOverride) {
    const auto [scale, baseSpeed] = _gameGlobalSet.npcAttackSpeed;
    const int64_t divisor = int64_t{baseSpeed} + (speedOverride >= 0 ? speedOverride : speed);
    return divisor == 0 ? frames : Wrap(WrapMul(frames, scale) / divisor);
}

bool CoolsDown(const KNpc& npc, const KSkillListItem& learned) {
    // Read as signed, a time of 0 or one with the top bit set counts as no cool-down.
    const auto ahead = [](uint32_t frame) { return static_cast<int32_t>(frame) > 0 && frame > SubWorld.m_dwFrame; };
    // On horseback both times must have passed, on foot just the ordinary one.
    return ahead(learned.NextCastTime) || (npc.m_bRideHorse && ahead(learned.HorseNextCastTime));
}

void StartCoolDown(const KNpc& npc, KSkillListItem& learned, const ISkill& skill) {
    // Just one of the two times is written, so a cast made while riding does not delay the same
    // skill on foot.
    uint32_t& readyAt = npc.m_bRideHorse ? learned.HorseNextCastTime : learned.NextCastTime;
    readyAt = SubWorld.m_dwFrame + (npc.m_bRideHorse ? skill.GetHorsePerCast() : skill.GetDelayPerCast());
    if (npc.IsPlayer()) g_pGameWorld->setSkillNextUseTime(readyAt, npc.m_nActiveSkillId);
}

bool StartSkill(KNpc& npc, ISkill& skill, int x, int y) {
    if (const auto* theft = dynamic_cast<KThiefSkill*>(&skill)) return theft->DoSkill(npc, x, y);
    // The static_cast relies on each skill that is no KThiefSkill being a KSkill; another kind of
    // ISkill would need its own branch here.
    return npc.DoOrdinSkill(static_cast<KSkill&>(skill), x, y);
}

}  // namespace

// --- Choosing a skill ---

int OwnWeaponKey() {
    constexpr int kKnuckles = 6, kFirstRangedKey = 100;
    const KItemList& items = ClientPlayer().m_ItemList;
    const int type = items.GetWeaponType(), kind = items.GetWeaponParticular();
    if (type == kNoWeapon || (type == kMeleeWeapon && kind == kKnuckles)) return kBareHand;
    // Ranged weapons are moved up by 100 to keep them apart from melee ones: kind 2 gives 2 for
    // melee and 102 for ranged.
    return type == kRangedWeapon ? WrapAdd(kFirstRangedKey, kind) : kind;
}

int KNpc::GetCurActiveWeaponSkill() const {
    // Other players' skills come from the table row after their weapon type's number; characters
    // that are not players get 0.
    if (!IsPlayer())
        return IsPlayerKind() ? g_ClientWeaponSkillTabFile.GetInteger(WrapAdd(m_nWeaponType, 1), "SkillId") : 0;

    const KItemList& items = ClientPlayer().m_ItemList;
    const int type = items.GetWeaponType(), kind = items.GetWeaponParticular();
    if (type == kNoWeapon) return g_nHandSkill;
    // Guards the two array lookups below.
    if (kind < 0 || kind >= kWeaponTypes) return 0;
    if (type == kMeleeWeapon) return g_nMeleeWeaponSkill[kind];
    return type == kRangedWeapon ? g_nRangeWeaponSkill[kind] : 0;
}

bool KNpc::SetActiveSkill(int slot) {
    const KSkillListItem* learned = m_SkillList.Slot(slot);
    if (!learned || learned->CurrentLevel == 0) return false;
    const ISkill* skill = g_SkillManager.GetSkill(learned->SkillId, learned->SkillLevel);
    if (!skill) return false;

    const int required = skill->Data().ReqLevel;
    // The level is demanded of the client's own player alone, and not for basic skills or while
    // its level is not above 0. A refusal leaves the previous choice in force.
    if (IsPlayer() && !IsBasicSkill(learned->SkillId) && m_nLevel > 0 && m_nLevel < required) {
        TellRefusal(learned->SkillId, CastRefusal::Skill, FormatText(Tcvn3(kLevelTooLow), required, m_nLevel));
        return false;
    }
    m_nActiveSkillId = learned->SkillId;
    m_nActiveSkillSlot = slot;
    m_nAttackRadius = skill->GetAttackRadius();
    return true;
}

// Takes the level from the stored slot, so it fits the moment of choosing and starting;
// ActiveTableSkill goes by id for the frames that follow.
ISkill* KNpc::GetActiveSkillByIndex() const {
    return g_SkillManager.GetSkill(m_nActiveSkillId, m_SkillList.GetCurrentLevelByIdx(m_nActiveSkillSlot));
}

KSkill* KNpc::ActiveTableSkill() const {
    // By its id: a new skill list may have come since the action began.
    return g_SkillManager.GetTableSkill(m_nActiveSkillId, m_SkillList.GetCurrentLevel(m_nActiveSkillId));
}

void KNpc::SetAuraSkill(int skillId) {
    // Cleared first, so an id that fails the test below is reported as 0. An id above the largest
    // known one clears the aura here without a message.
    m_nAuraSkill = m_nAuraSkillSlot = 0;
    if (skillId > g_SkillManager.m_nMaxSkillId) return;

    const int level = m_SkillList.GetCurrentLevel(skillId);
    const ISkill* skill = g_SkillManager.GetSkill(skillId, level);
    if (level > kMaxSkillLevel || (skill && skill->IsAura())) {
        m_nAuraSkill = skillId;
        m_nAuraSkillSlot = m_SkillList.FindSame(skillId);
    }
    ClientMessage(ClientMessageId::SetAuraSkill).i32(m_nAuraSkill).Send();
}

// --- Using it ---

void KNpc::DoSkill(int x, int y) {
    if (!ZqSkillCast::ValidateExecution(m_nPoolIndex, m_nActiveSkillId, x, y) || !IsPlaced()) return;
    if (m_nActionState == NpcActionState::Hurt || m_nActionState == NpcActionState::Blocked) return;

    // Hiding ends with the attempt, even if a later check refuses the cast.
    State(NormalState::Hidden).time = 0;
    if (IsPlayer() && !m_cFightMode && m_nActiveSkillId != kPeacefulSkill) return;
    ISkill* skill = GetActiveSkillByIndex();
    if (!skill || HasState(NormalState::RandomMove)) return;

    const int target = x == kAimAtNpc && IsNpcIndex(y) ? y : 0;
    if (IsPlayer() && !ZqValidateSkillCastForClient(m_nActiveSkillId, target, "npc-doskill", true)) {
        if (target) m_nAttackTarget = target;  // it may yet come within reach
        return;
    }

    KSkillListItem& learned = *m_SkillList.Slot(m_nActiveSkillSlot);
    if (CoolsDown(*this, learned)) return;
    // Cost stands last because it takes the points; a refusal by an earlier check must not be paid
    // for.
    if (!m_SkillList.CanCastByIndex(m_nActiveSkillSlot, SubWorld.m_dwFrame) ||
        !skill->CanCastSkill(m_nPoolIndex, x, y) ||
        (IsPlayer() && !ZqSkillCast::ValidatePacketRequirements(m_nActiveSkillId)) ||
        !Cost(skill->GetSkillCostType(), skill->GetSkillCost(this))) {
        ForgetTargets(*this);
        return DoStand();
    }

    // Runs before the skill starts, so a cast that then fails to start has still been paid for and
    // cools down.
    StartCoolDown(*this, learned, *skill);
    if (StartSkill(*this, *skill, x, y)) ZqSkillCast::NotifyStarted(m_nPoolIndex);
}

bool KNpc::Cost(NPCATTRIB kind, int amount, bool testOnly) {
    // Others than the client's own player pay nothing. The cast to size_t turns a negative kind
    // into a huge number, so one comparison covers both ends of kPools.
    if (!IsPlayer() || static_cast<size_t>(kind) >= std::size(kPools)) return true;

    int& value = this->*kPools[static_cast<size_t>(kind)];
    // The pool must hold more than the price: with 10 points a cost of 10 is refused, with 11 it
    // leaves 1. A skill therefore cannot empty a pool, life included.
    if (amount > 0 && value <= amount) return false;
    if (!testOnly) value = WrapSub(value, amount);
    return true;
}

int KNpc::AttackFrameCount() const {
    return FramesAtSpeed(m_nAttackFrames, m_nCurAttackSpeed, m_shAttackSpeedOverride);
}

int KNpc::CastFrameCount() const { return FramesAtSpeed(m_nCastFrames, m_nCurCastSpeed, m_shCastSpeedOverride); }

bool KNpc::DoOrdinSkill(KSkill& skill, int x, int y) {
    if (y < 0) return false;
    g_pNpcPicture->StopSound(m_nPoolIndex);
    // The one negative x allowed is kAimAtNpc, and then y must name a character that has a server
    // id.
    if (x < 0 && (x != kAimAtNpc || !IsNpcIndex(y) || Npc[y].m_dwServerId == 0)) return false;

    // Kept twice: melee forms may replace m_nDestX and m_nDestY with a position, while the skill
    // target still holds what was aimed at.
    m_nSkillTargetX = m_nDestX = x;
    m_nSkillTargetY = m_nDestY = y;
    FaceSkillTarget();

    const SkillData& data = skill.Data();
    if (!data.PreCastSpr.empty()) g_pNpcPicture->SetSpecialSpr(m_nPoolIndex, data.PreCastSpr);
    if (IsPlayer()) skill.PlayPreCastSound(m_cSex != 0);
    g_pNpcPicture->SetBlur(m_nPoolIndex, data.NeedShadow);
    const auto animation = static_cast<NpcAction>(data.CharAnimId);
    // None keeps the present animation, and numbers beyond it, which have no name, play Magic.
    if (animation != NpcAction::None) m_nAction = animation > NpcAction::None ? NpcAction::Magic : animation;
    skill.SetEnChance(m_SkillList.GetEnChanceByIdx(m_nActiveSkillSlot));

    if (data.SkillStyle == SkillStyle::Melee) {
        // A form that returns false ends the action here, yet the skill counts as started.
        if (CastMeleeSkill(skill)) return true;
        ForgetTargets(*this);
        FinishAction();
        return true;
    }
    if (data.IsPhysical) {
        // One physical blow in three uses the second animation.
        m_nAction = g_Random(3) == 0 ? NpcAction::Attack2 : NpcAction::Attack1;
        BeginAction(NpcActionState::Attack, AttackFrameCount());
    } else {
        BeginAction(NpcActionState::Magic, CastFrameCount());
    }
    // Has to follow BeginAction, which was given a frame count; zero lets the skill take no time.
    if (animation == NpcAction::None) m_nStateFrames = 0;
    return true;
}

void KNpc::FaceSkillTarget() {
    if (m_nSkillTargetX == kAimAtNpc)
        TurnTo(m_nSkillTargetY);
    else
        setNpcDir(m_nSkillTargetX, m_nSkillTargetY);
}

void KNpc::OnSkill() {
    const Beat beat = AdvanceBlow();
    if (beat.strikes) {
        g_pNpcPicture->SetBlur(m_nPoolIndex, false);
        KSkill* skill = ActiveTableSkill();
        // A target can vanish between start and strike. The blow is then left out, but the action
        // still runs to its end.
        const bool targetGone = m_nDestX == kAimAtNpc && !(IsNpcIndex(m_nDestY) && Npc[m_nDestY].IsPlaced());
        if (skill && !targetGone) {
            // Set again because this object is looked up anew and need not be the one prepared at
            // the start.
            skill->SetEnChance(m_SkillList.GetEnChanceByIdx(m_nActiveSkillSlot));
            skill->Cast(m_nPoolIndex, m_nDestX, m_nDestY);
        }
    }
    if (beat.ends) FinishAction();
}
