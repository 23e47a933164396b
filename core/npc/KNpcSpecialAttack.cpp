// Melee skills whose form is an action of the character. Each of their strikes casts the skill's child at the skill's target.

#include "base/common/KRandom.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/npc/skill/KThiefSkill.h"
#include "core/ports/NpcPicturePort.h"

namespace {

// Phases of the run and the jump attack.
constexpr int kApproach = 0, kStrike = 1;

}  // namespace

bool KNpc::CastMeleeSkill(const KSkill& skill) {
    m_nComboStep = m_nRunAttackMissiles = 0;  // the last attack may have been broken off
    switch (skill.Data().MisslesForm) {
        case MissleForm::BlurAttack: return DoBlurAttack();
        case MissleForm::RunAttack: return AimAtPosition(0) && DoRunAttack();
        case MissleForm::ManyAttack: return DoManyAttack();
        // One pixel aside, so that a target that stands where the attacker does is still jumped at.
        case MissleForm::JumpAttack: return AimAtPosition(1) && NewJump(m_nDestX, m_nDestY) && DoJumpAttack();
        case MissleForm::Jump:
            if (!AimAtPosition(0) || !NewJump(m_nDestX, m_nDestY)) return false;
            BeginJump(NpcActionState::Jump);
            return true;
        case MissleForm::Dash:
            if (AimAtPosition(0) && NewJump(m_nDestX, m_nDestY)) DoSecMove(skill.Data().Param1);
            return false;
        default: return false;
    }
}

bool KNpc::AimAtPosition(int aside) {
    if (m_nDestX >= 0) return true;
    const KNpc* target = FindNpc(m_nDestY);
    if (!target || !target->IsPlaced()) return false;
    m_nDestX = target->GetMpsPos().x + aside;
    m_nDestY = target->GetMpsPos().y;
    return true;
}

void KNpc::BeginStrike(NpcActionState state, int frames) {
    m_nAction = g_Random(2) == 0 ? NpcAction::Attack2 : NpcAction::Attack1;
    BeginAction(state, frames);
}

void KNpc::StrikeWithChild(KSkill& skill) const {
    const int enhancement = m_SkillList.GetEnChanceByIdx(m_nActiveSkillSlot);
    skill.SetEnChance(enhancement);

    KSkill* child = g_SkillManager.GetTableSkill(skill.Data().ChildSkillId, skill.Data().Level);
    if (!child) return;
    if (m_nActionState != NpcActionState::BlurAttack && child->GetSkillStyle() != SkillStyle::Missles) return;
    child->SetEnChance(enhancement);
    child->Cast(m_nPoolIndex, m_nSkillTargetX, m_nSkillTargetY);
}

/// The second phase of a run or jump attack. What is left of the animation after the strike is cut.
void KNpc::EndWithStrike() {
    g_pNpcPicture->SetBlur(m_nPoolIndex, false);
    if (!AdvanceBlow().strikes) return;
    if (KSkill* skill = ActiveTableSkill()) StrikeWithChild(*skill);
    FinishAction();
}

// --- One strike with a ghost trail ---

bool KNpc::DoBlurAttack() {
    const KSkill* skill = ActiveTableSkill();
    if (m_nActionState == NpcActionState::BlurAttack || !skill || skill->GetSkillStyle() != SkillStyle::Melee)
        return false;
    m_nAction = static_cast<NpcAction>(skill->Data().CharAnimId);
    g_pNpcPicture->SetBlur(m_nPoolIndex, true);
    BeginAction(NpcActionState::BlurAttack, AttackFrameCount());
    return true;
}

void KNpc::OnSpecial1() {
    const Beat beat = AdvanceBlow();
    if (beat.strikes) {
        KSkill* skill = ActiveTableSkill();
        if (!skill) return FinishAction();
        StrikeWithChild(*skill);
    }
    if (beat.ends) FinishAction();
}

// --- A run, then a strike ---

bool KNpc::DoRunAttack() {
    if (m_nComboStep == kApproach) {
        g_pNpcPicture->SetBlur(m_nPoolIndex, true);
        m_nAction = m_cFightMode ? NpcAction::FightRun : NpcAction::Run;
        BeginAction(NpcActionState::RunAttack, m_nBaseRunSpeed);
    } else {
        BeginStrike(NpcActionState::RunAttack, 0);
        FaceSkillTarget();
    }
    return true;
}

void KNpc::OnRunAttack() {
    if (m_nComboStep != kApproach) return EndWithStrike();

    OnRun();
    const KSkill* skill = ActiveTableSkill();
    if (!skill) return FinishAction();

    // It runs until it arrives, or for as long as the skill's first missile would wait.
    if (m_nActionState == NpcActionState::RunAttack && m_nRunAttackMissiles <= skill->GetMissleGenerateTime(0)) {
        m_nRunAttackMissiles++;
        return;
    }
    m_nRunAttackMissiles = 0;
    m_nComboStep = kStrike;
    DoRunAttack();
}

// --- The planned jump, then a strike ---

bool KNpc::DoJumpAttack() {
    if (m_nComboStep == kApproach) {
        BeginJump(NpcActionState::JumpAttack);
        g_pNpcPicture->SetBlur(m_nPoolIndex, true);
    } else {
        BeginStrike(NpcActionState::JumpAttack, AttackFrameCount());
        FaceSkillTarget();
    }
    return true;
}

void KNpc::OnJumpAttack() {
    if (m_nComboStep != kApproach) return EndWithStrike();

    ServeJump(m_nCurJumpSpeed);
    if (!AdvanceFrame()) return;
    DoStand();
    m_nComboStep = kStrike;
    DoJumpAttack();
}

// --- A strike for each child ---

bool KNpc::DoManyAttack() {
    const KSkill* skill = ActiveTableSkill();
    if (!skill) return false;
    if (m_nComboStep >= skill->Data().ChildSkillNum) {
        FinishAction();
        return true;
    }

    g_pNpcPicture->SetBlur(m_nPoolIndex, true);
    const int frames = skill->GetMissleGenerateTime(m_nComboStep);
    if (m_nPlayerIndex > 0) skill->PlayPreCastSound(m_cSex != 0);
    BeginStrike(NpcActionState::ManyAttack, frames);
    return true;
}

void KNpc::OnManyAttack() {
    if (!AdvanceFrame()) return;
    g_pNpcPicture->SetBlur(m_nPoolIndex, false);
    KSkill* skill = ActiveTableSkill();
    if (!skill) return FinishAction();

    StrikeWithChild(*skill);
    m_nComboStep++;
    DoManyAttack();
}

// --- Stealing ---

void KNpc::OnSpecial2() {
    const Beat beat = AdvanceBlow();
    if (beat.strikes)
        if (const auto* theft = dynamic_cast<KThiefSkill*>(GetActiveSkillByIndex())) theft->OnSkill(*this);
    if (beat.ends) FinishAction();
}
