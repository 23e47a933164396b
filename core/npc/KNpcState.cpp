/*
 * Keeps the timed effects that skills lay on a character and takes them back when they end. Each
 * state stores the negated attributes it gave, so ending it means applying those.
 * SetStateSkillEffect adds or changes a state, TimeOutStateSkills counts the states down, and the
 * Clear methods end them early. After the current values have been reset, ReCalcStateEffect gives
 * the effects of the running states again.
 */
#include "core/npc/KNpc.h"
#include "core/npc/KNpcAttribModify.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/CoreTables.h"

#include <algorithm>
#include <utility>

namespace {

constexpr size_t kMaxImmediateAttribs = 50;

// Surplus attributes are dropped silently, which keeps Exchange inside the undo array.
std::span<const KMagicAttrib> AtMost(size_t count, std::span<const KMagicAttrib> attribs) {
    return attribs.first(std::min(count, attribs.size()));
}

auto* FindState(auto& states, int skillId) {
    const auto found = std::ranges::find(states, skillId, &KStateNode::skillId);
    return found == states.end() ? nullptr : &*found;
}

/// Each attribute takes the place of the one that the state had there; those behind the last stay.
void Exchange(KNpc& npc, KStateNode& state, std::span<const KMagicAttrib> attribs) {
    for (size_t i = 0; KMagicAttrib attrib : AtMost(KStateNode::kMaxAttribs, attribs)) {
        // The old effect goes before the new one comes. Replacing +10 by +15 applies -10, then
        // +15, and stores -15 for the end.
        npc.ModifyAttrib(state.undo[i]);
        g_NpcAttribModify.ModifyAttrib(npc, attrib);
        state.undo[i++] = attrib.Negated();
    }
}

/// Ends the states that `ends` picks, the oldest first, and calls `after` behind each.
void EndStates(KNpc& npc, auto ends, auto after) {
    auto& states = npc.m_StateSkills;
    for (auto state = states.begin(); state != states.end();) {
        if (!ends(*state)) {
            ++state;
            continue;
        }
        for (const KMagicAttrib& undo : state->undo) npc.ModifyAttrib(undo);
        // Runs when the effect is already gone but the state is still listed, so it must not
        // change m_StateSkills.
        after();
        state = states.erase(state);
    }
}

/// The boosts that outlast a death.
bool IsReserved(int skillId) {
    return skillId == nExpSkillIdx || skillId == nLuckySkillIdx || skillId == nKangkillIdx ||
           skillId == nYaoPinSkillIdx;
}

}  // namespace

void KNpc::SetStateSkillEffect(int skillId, int level, std::span<const KMagicAttrib> attribs, int time, int mode) {
    if (!IsSkillId(skillId) || level < 1) return;
    // Without attributes the old state is ended with its effects, and a bare one with the new
    // level and time is added below.
    if (attribs.empty()) ClearOneSkillState(skillId);

    KStateNode* state = FindState(m_StateSkills, skillId);
    if (!state) {
        // The cap serves the lookup alone; the state keeps the level it was given.
        const ISkill* skill = g_SkillManager.GetSkill(skillId, std::min(level, kMaxSkillLevel));
        KStateNode added{skillId, level, time, skill ? skill->Data().StateSpecialId : 0};
        Exchange(*this, added, attribs);
        return m_StateSkills.push_back(added);
    }

    // Example by level, with a running state of level 5: level 3 is ignored, level 5 just sets the
    // time anew, and level 7 exchanges the attributes and becomes the state's level.
    const bool byLevel = mode == kStateModeHigherLevel;
    if (byLevel && state->level > level) return;
    if ((byLevel || mode == 0) && state->level == level) {
        state->time = time;
        return;
    }
    Exchange(*this, *state, attribs);  // it keeps its time
    if (byLevel) state->level = level;
}

void KNpc::SetImmediatelySkillEffect(std::span<const KMagicAttrib> attribs) {
    // No undo is kept, so nothing here takes these changes back.
    for (const KMagicAttrib& attrib : AtMost(kMaxImmediateAttribs, attribs)) ModifyAttrib(attrib);
}

int KNpc::GetSkillLeftTime(int skillId) const {
    const KStateNode* state = FindState(m_StateSkills, skillId);
    // A state may itself hold a negative time, so a negative result does not prove that there is
    // none.
    return state ? state->time : -1;
}

void KNpc::ReCalcStateEffect() {
    // The reset has not taken back what the states gave to the pools, so they must not give it again.
    const int life = m_nCurLife, mana = m_nCurMana, stamina = m_nCurStamina;
    // The undo values negated once more are what the state gave.
    for (const KStateNode& state : m_StateSkills)
        for (const KMagicAttrib& undo : state.undo) ModifyAttrib(undo.Negated());
    m_nCurLife = life;
    m_nCurMana = mana;
    m_nCurStamina = stamina;
}

void KNpc::TimeOutStateSkills() {
    // Ending comes before counting: a state with time 1 drops to 0 in this call and ends in the
    // next. Negative times are not counted down, so such states do not run out.
    EndStates(
        *this, [](const KStateNode& state) { return state.time == 0; }, [this] { DropEqualSpeedOverrides(); });
    for (KStateNode& state : m_StateSkills)
        if (state.time > 0) state.time--;
}

void KNpc::ClearOneSkillState(int skillId) {
    EndStates(
        *this, [=](const KStateNode& state) { return state.skillId == skillId; },
        [this] { DropEqualSpeedOverrides(); });
}

void KNpc::ClearStateSkillEffect() {
    // States with a negative time survive as well as the reserved boosts; one at 0 is left to
    // TimeOutStateSkills.
    EndStates(
        *this, [](const KStateNode& state) { return state.time > 0 && !IsReserved(state.skillId); }, [] {});
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KNpc::SetSkillLeftTime(int skillId, int time) {
    // Gives back the former time, or 0 if there is no such state.
    KStateNode* state = FindState(m_StateSkills, skillId);
    return state ? std::exchange(state->time, time) : 0;
}
