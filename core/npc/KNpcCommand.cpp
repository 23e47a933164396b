/*
 * Leads a character from one action to the next. SendSerCommand stores a single pending command,
 * ProcCommand carries it out and empties the store, and ProcStatus moves the current action on by
 * a frame. ProcNetCommand acts at once, except that it stores a run. The flag m_bReady ties these
 * together: BeginAction clears it and FinishAction sets it, and in between only a revival or a
 * hurt gets through ProcCommand.
 */
#include "base/common/KRandom.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/KPlayer.h"
#include "core/ports/NpcPicturePort.h"

#include <algorithm>

namespace {

constexpr int kLifeAndDeathEffect = 1;  // of the instant effects

void Store(KNpc& npc, NPCCMD command, int a = 0, int b = 0, int c = 0) {
    npc.m_nCmdKind = command;
    npc.m_nCmdParam1 = a;
    npc.m_nCmdParam2 = b;
    npc.m_nCmdParam3 = c;
}

bool LeavesStall(NPCCMD command) {
    using enum NPCCMD;
    return command == Stand || command == Walk || command == Run || command == Idle;
}

/// The states that do not end by themselves.
bool IsAtLeisure(NpcActionState state) {
    using enum NpcActionState;
    return state == Stand || state == Walk || state == Run || state == Sit || state == Idle;
}

/// A flight that is broken off would leave it hanging in the air. The height of a bird is another matter.
void Land(KNpc& npc) {
    using enum NpcActionState;
    if (npc.m_nActionState == Jump || npc.m_nActionState == JumpAttack || npc.m_nActionState == Hurt) npc.m_nHeight = 0;
}

}  // namespace

// --- Commands ---

void KNpc::SendSerCommand(NPCCMD command, int a, int b, int c) {
    ZqSkillCast::CommandChanged(m_nPoolIndex, command, a, b, c);
    // Walking and running leave the waiting order in place; another command to the own character
    // cancels it.
    if (IsPlayer() && command != NPCCMD::Walk && command != NPCCMD::Run) ClientPlayer().m_WaitingOrder.reset();
    // With an open stall these commands also erase whatever was pending before.
    if (m_cStallOpen && LeavesStall(command)) return Store(*this, NPCCMD::None);
    Store(*this, command, a, b, c);
}

void KNpc::ProcCommand(bool ready) {
    // A ready character that is off the map keeps its command for a later step.
    if (m_nCmdKind == NPCCMD::None || (ready && !IsPlaced())) return;
    const bool breaksIn = m_nCmdKind == NPCCMD::Revive || (m_nCmdKind == NPCCMD::Hurt && IsPlaced());
    if (ready || breaksIn) CarryOutCommand();
    ZqSkillCast::CommandProcessed(m_nPoolIndex);
    // Reached even when nothing was carried out: a command that comes during an attack is dropped,
    // not put off.
    Store(*this, NPCCMD::None);
}

void KNpc::CarryOutCommand() {
    const int a = m_nCmdParam1, b = m_nCmdParam2, c = m_nCmdParam3;
    switch (m_nCmdKind) {
        case NPCCMD::Stand: return DoStand();
        case NPCCMD::Walk: return Goto(a, b);
        case NPCCMD::Run: return RunTo(a, b);
        case NPCCMD::Jump: return JumpTo(a, b);
        case NPCCMD::Sit: return DoSit();
        case NPCCMD::Hurt: return DoHurt(a, b, c);
        case NPCCMD::Death: return DoDeath();
        case NPCCMD::SetPos: return DoSpecial4(a, b);
        case NPCCMD::StopAI: m_bReady = false; return;
        // ProcStatus does nothing for this state, and m_bReady stays as it was, so a ready
        // character still takes the next command.
        case NPCCMD::Idle: m_nActionState = NpcActionState::Idle; return;
        case NPCCMD::Revive: StandUpAgain(); return SetInstantSpr(kLifeAndDeathEffect);
        case NPCCMD::Skill: {
            const int slot = m_SkillList.FindSame(a);
            // Slot 0 means that the skill is not in its list.
            if (!slot) return DoStand();
            if (SetActiveSkill(slot)) DoSkill(b, c);
            return;
        }
        default: return;
    }
}

void KNpc::ProcNetCommand(NPCCMD command, int a, int b, int c) {
    switch (command) {
        case NPCCMD::Stand: return StandUpAgain();
        // Stored directly, so neither the stall nor the waiting order is looked at.
        case NPCCMD::Run: return Store(*this, command, a, b, c);
        case NPCCMD::Hurt: return DoHurt(a, b, c);
        case NPCCMD::Death: DoDeath(); return SetInstantSpr(kLifeAndDeathEffect);
        case NPCCMD::Revive: StandUpAgain(); return SetInstantSpr(kLifeAndDeathEffect);
        case NPCCMD::Sit:
            // Emptied first, or an older command would end the sitting in the next step.
            Store(*this, NPCCMD::None);
            if (IsPlaced() && !IsDead()) DoSit();
            return;
        default: return;
    }
}

// --- Doing states ---

void KNpc::ProcStatus() {
    // The floor of 1 keeps this at 0 rather than -1 when the action has no frames.
    const int lastFrame = std::max(m_nStateFrames, 1) - 1;
    switch (m_nActionState) {
        case NpcActionState::Stand:
            if (AdvanceFrame()) ChooseStandAction();
            return;
        case NpcActionState::Walk: AdvanceFrame(); return ServeMove(WalkPace());
        case NpcActionState::Run: return OnRun();
        case NpcActionState::Jump:
            ServeJump(m_nCurJumpSpeed);
            if (AdvanceFrame()) FinishAction();
            return;
        case NpcActionState::Magic:
        case NpcActionState::Attack: return OnSkill();
        case NpcActionState::BlurAttack: return OnSpecial1();
        case NpcActionState::ThiefSkill: return OnSpecial2();
        case NpcActionState::RunAttack: return OnRunAttack();
        case NpcActionState::ManyAttack: return OnManyAttack();
        case NpcActionState::JumpAttack: return OnJumpAttack();
        case NpcActionState::Hurt: return OnHurt();
        case NpcActionState::Death: return OnDeath();
        // Sitting plays once and holds its end: with 12 frames it stops at 11.
        case NpcActionState::Sit: m_nStateFrame = std::min(m_nStateFrame + 1, lastFrame); return;
        case NpcActionState::Revive: m_nStateFrame = lastFrame; return;
        default: return;
    }
}

// With 10 frames the counter runs from 0 to 9, and the tenth call returns true with the counter
// back at 0.
bool KNpc::AdvanceFrame() {
    if (++m_nStateFrame < m_nStateFrames) return false;
    m_nStateFrame = 0;
    return true;
}

KNpc::Beat KNpc::AdvanceBlow() {
    constexpr int64_t kStrikePercent = 60;
    const bool ends = AdvanceFrame();
    // Tested after the advance: an action of 15 frames strikes at frame 9 (15 * 60 / 100). From 2
    // frames on the result is at least 1, so the return to 0 never strikes a second time; with a
    // single frame, strike and end fall together. The 64-bit percentage keeps the product from
    // overflowing.
    return {.strikes = m_nStateFrames <= 1 || m_nStateFrame == m_nStateFrames * kStrikePercent / 100, .ends = ends};
}

void KNpc::BeginAction(NpcActionState state, int frames) {
    m_nActionState = state;
    m_nStateFrames = frames;
    m_nStateFrame = 0;
    m_bReady = false;
}

void KNpc::FinishAction() {
    DoStand();
    m_nComboStep = 0;
    m_bReady = true;
}

void KNpc::StandUpAgain() {
    FinishAction();
    // Lets Activate step the timed states again.
    m_bStateActive = true;
}

void KNpc::DoStand() {
    g_pNpcPicture->SetBlur(m_nPoolIndex, false);
    // Set before the early return, so a changed length reaches a character that already stands,
    // without restarting its cycle.
    m_nStateFrames = m_nStandFrames;
    if (m_nActionState == NpcActionState::Stand) return;

    Land(*this);
    m_nActionState = NpcActionState::Stand;
    m_nStateFrame = 0;
    const MapPoint here = GetMpsPos();
    // The destination becomes its own position, so nothing is left of an earlier way.
    m_nDestX = here.x;
    m_nDestY = here.y;
    ChooseStandAction();
    g_pNpcPicture->StopSound(m_nPoolIndex);
}

void KNpc::ChooseStandAction() {
    if (m_cFightMode)
        m_nAction = NpcAction::FightStand;
    else
        m_nAction = g_Random(6) == 1 ? NpcAction::StandIdle : NpcAction::Stand;
}

void KNpc::DoSit() {
    if (m_nActionState == NpcActionState::Sit) return;
    if (!IsAtLeisure(m_nActionState)) {  // the action is broken off, and its end will never come
        g_pNpcPicture->SetBlur(m_nPoolIndex, false);
        m_bReady = true;
    }
    Land(*this);
    m_nActionState = NpcActionState::Sit;
    m_nAction = NpcAction::Sit;
    m_nStateFrames = m_nSitFrames;
    m_nStateFrame = 0;
}
