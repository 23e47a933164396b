// The attack button and the skill buttons.

#include "base/data/KIniFile.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/ai/Pursuit.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/AttackSkills.h"
#include "core/player/CastCheck.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

static void Unlock(KNpc& own) { own.m_nAttackTarget = ClientPlayer().m_nSelectedNpc = 0; }

static bool CanTakeOrders(const KNpc& own) { return own.m_bReady && !own.HasState(NormalState::RandomMove); }

static bool ActivateSkill(KNpc& own, int skill) { return own.SetActiveSkill(own.m_SkillList.FindSame(skill)); }

/// For what is the same at every level: whom it is aimed at.
static const ISkill* ActiveSkill(const KNpc& own) { return g_SkillManager.GetSkill(own.m_nActiveSkillId, 1); }

static AttackButton ButtonOf(AttackSide side) {
    return side == AttackSide::Left ? AttackButton::Left : AttackButton::Right;
}

static void PutOnButton(AttackSide side, int skill) {
    if (side == AttackSide::Left)
        ClientPlayer().SetLeftSkill(skill);
    else
        ClientPlayer().SetRightSkill(skill);
}

/// Casts without a target: on the caster if the skill is for that, else at the point.
static bool CastFreely(KNpc& own, const ISkill& skill, MapPoint point) {
    Unlock(own);
    if (skill.IsTargetSelf()) point = {kAimAtNpc, own.m_nPoolIndex};
    return ZqSkillCast::Issue(skill.GetSkillId(), point.x, point.y, true) == ZqSkillCast::Result::Issued;
}

// --- A skill at a character or a point -------------------------------------------------------------------------------

bool KCoreShell::LockSomeoneUseSkill(int npcIndex, int skill) {
    EndWalks();
    KNpc* const own = OwnNpc();
    if (getTradeState() || !IsNpcIndex(npcIndex) || !own || npcIndex == OwnNpcIndex() || !own->m_bReady) return false;
    skill = EffectiveSkill(OwnNpcIndex(), skill);
    if (!ZqValidateSkillCastForClient(skill, 0, "lock-target", true)) return false;
    ActivateSkill(*own, skill);

    const KNpc& target = Npc[npcIndex];
    const bool isPrey = own->m_cFightMode && target.m_cKind == NPCKIND::Fighter;
    if (target.IsDead() || !(isPrey || NpcSet.GetRelation(OwnNpcIndex(), npcIndex) == NpcRelation::Enemy)) return false;
    return ZqSkillCast::SelectTarget(skill, npcIndex) != ZqSkillCast::Result::Unavailable;
}

bool KCoreShell::UseSkill(int x, int y, int skill, AttackSide side) {
    ZqCancelPersonInteraction();
    ZqCancelManualPickup();
    KNpc* const own = OwnNpc();
    if (!own || !SubWorld.IsLoaded()) return false;
    if ((g_pAssistant->IsWalking() && skill != kPeacefulSkill) || getTradeState() || !CanTakeOrders(*own)) {
        Unlock(*own);
        return false;
    }

    const bool fromButton = side != AttackSide::Direct;
    if (fromButton) skill = EffectiveSkill(OwnNpcIndex(), skill);
    if (!ZqValidateSkillCastForClient(skill, 0, "use-skill", true) || !ActivateSkill(*own, skill)) return false;
    const ISkill* const active = ActiveSkill(*own);
    if (!active || active->IsAura()) return false;

    if (fromButton && active->IsTargetEnemy()) {
        PutOnButton(side, skill);
        MainAttack(side);
        return true;
    }
    g_pPlace->ViewPortCoordToSpaceCoord(x, y);
    return CastFreely(*own, *active, {x, y});
}

// --- The attack button -----------------------------------------------------------------------------------------------

/// The player marks such skills in a window, which may have happened since the last attack.
static bool PicksItsOwnTarget(const ISkill& skill) {
    KIniFile settings;
    settings.Load("SkillSettings.ini");
    return settings.GetInteger("AutoTargetSkill", "skill" + std::to_string(skill.GetSkillId())) != 0;
}

static bool LockedTargetFits(const KNpc& own, const ISkill& skill) {
    const int accepted =
        (skill.IsTargetEnemy() ? NpcRelation::Enemy : 0) | (skill.IsTargetAlly() ? NpcRelation::Ally : 0) |
        (skill.IsTargetSelf() ? NpcRelation::Self : 0) | (skill.IsTargetOther() ? NpcRelation::Dialog : 0);
    return (NpcSet.GetRelation(own.m_nPoolIndex, own.m_nAttackTarget) & accepted) || skill.IsTargetObj();
}

static MapPoint PointInFront(const KNpc& own, int radius) {
    constexpr int kNearest = 64, kUsual = 160, kFurthest = 640;  // map pixels
    const int reach = radius < 1 ? kUsual : std::clamp(radius, kNearest, kFurthest);
    const int direction = std::max(own.m_nDir, 0);
    const MapPoint here = own.GetMpsPos();
    return {here.x + reach * DirX(direction) / 1024, here.y + reach * DirY(direction) / 1024};
}

bool KCoreShell::MainAttack(AttackSide side) {
    ZqCancelPersonInteraction();
    ZqCancelManualPickup();
    KNpc* const own = OwnNpc();
    if (!own || !ActivateButtonSkill(*own, ButtonOf(side))) return false;

    const bool fought = own->m_cFightMode;
    const bool mayAct =
        !g_pAssistant->IsWalking() && !getTradeState() && !own->IsDead() && own->IsPlaced() && CanTakeOrders(*own);
    if (const ISkill* const skill = ActiveSkill(*own); mayAct && skill && !skill->IsAura()) {
        const bool needsNoTarget = skill->IsTargetSelf() || !skill->IsTargetOnly();
        if (!skill->IsTargetSelf() && PicksItsOwnTarget(*skill))
            own->SetFightMode(true);
        else if (own->m_cFightMode && needsNoTarget && !LockedTargetFits(*own, *skill) &&
                 CastFreely(*own, *skill, PointInFront(*own, skill->GetAttackRadius())))
            return true;
    }
    const bool attacks = NpcAI.mainSkillattack(OwnNpcIndex(), side != AttackSide::Left);
    if (!attacks) own->SetFightMode(fought);  // or a tap in the village would close all shops
    return attacks;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KCoreShell::GetSkillLiveTime(int skill) const { return OwnNpc() ? OwnNpc()->GetSkillLeftTime(skill) : -1; }

static bool HasRunOut(const KNpc& own, const AutoPlayState::BuffSlot& buff) {
    const ISkill* const skill =
        buff.enabled ? g_SkillManager.GetSkill(buff.skill, own.m_SkillList.GetCurrentLevel(buff.skill)) : nullptr;
    return skill && !skill->IsAura() && skill->IsTargetSelf() && own.GetSkillLeftTime(buff.skill) <= 0;
}

bool KCoreShell::AutoUseSkill() {
    constexpr int kCallsBetweenChecks = 3 * kFramesPerSecond, kMostCalls = 200000;
    KNpc* const own = OwnNpc();
    if (!own || getTradeState() || !own->m_bAutoPlay || !own->m_cFightMode || !own->m_bReady) return false;

    AutoPlayState& state = ClientPlayer().m_AutoPlay;
    const int calls = state.buffCalls;
    state.buffCalls = calls >= kMostCalls ? 0 : calls + 1;
    if (!state.buffForced && (calls <= kCallsBetweenChecks || calls % kCallsBetweenChecks != 0)) return true;

    state.buffForced = false;
    if (!state.buffPending &&
        std::ranges::any_of(state.buffs, [&](const auto& buff) { return HasRunOut(*own, buff); })) {
        Unlock(*own);
        state.buffCalls = 0;
    }
    return true;
}
