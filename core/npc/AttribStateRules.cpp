// The attributes that change a normal state or the skill list.

#include "core/Wrapping.h"
#include "core/npc/AttribRules.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/KPlayer.h"
#include "core/shell/Series.h"

#include <algorithm>

namespace {

using enum MagicAttribId;

// --- Normal states ---

/// What is left of the last potion and the new one are spread over the longer of their times.
template <NormalState kState>
void Potion(KNpc& npc, KMagicAttrib& attrib) {
    // A time of at least 1 is also what keeps the division below from dividing by 0.
    if (attrib.value2 <= 0) return;
    NormalStateRecord& potion = npc.State(kState);
    // The total must be taken before the time is overwritten. With 10 over 20 left and a new
    // potion of 30 over 40, it is 200 + 1200 = 1400, the time becomes 40 and the strength 35. The
    // division drops any remainder.
    const int whole = WrapAdd(WrapMul(potion.value1, potion.time), WrapMul(attrib.value1, attrib.value2));
    potion.time = std::max(potion.time, attrib.value2);
    potion.value1 = whole / potion.time;
}

template <NormalState kState>
void Shield(KNpc& npc, KMagicAttrib& attrib) {
    // A new shield replaces the old one instead of adding to it, and a value of 0 or less just
    // removes it.
    npc.State(kState) = {};
    if (attrib.value1 > 0) npc.State(kState) = {.value1 = attrib.value1, .time = attrib.value2};
}

void WeakenPoison(KNpc& npc, KMagicAttrib& attrib) {
    int& damage = npc.State(NormalState::Poisoned).value1;
    // Only the strength is lowered, to 0 at the least; the time of the poison runs on.
    damage = std::max(WrapSub(damage, attrib.value1), 0);
}

void ChangePoisonTime(KNpc& npc, KMagicAttrib& attrib) {
    int& time = npc.State(NormalState::Poisoned).time;
    // Value 2 is merely a condition here; the change is in value 1. A poison that is not running
    // is not started, and -30 on a time of 20 gives 0.
    if (attrib.value2 > 0 && time > 0) time = std::max(WrapAdd(time, attrib.value1), 0);
}

// Lengthens or shortens those of the four states that the character has now. The others are
// skipped, or a positive value would start them.
void ChangeBadStateTimes(KNpc& npc, KMagicAttrib& attrib) {
    for (const auto state : {NormalState::Frozen, NormalState::Burning, NormalState::Confused, NormalState::Stunned})
        if (npc.HasState(state)) npc.State(state).time = WrapAdd(npc.State(state).time, attrib.value1);
}

// A value 2 of 0 or less still sets a time of 1, so this rule itself never clears the state.
void Hide(KNpc& npc, KMagicAttrib& attrib) { npc.State(NormalState::Hidden).time = std::max(attrib.value2, 1); }

// A running state is kept: a second attribute neither strengthens nor prolongs it.
void ManaPoison(KNpc& npc, KMagicAttrib& attrib) {
    if (npc.HasState(NormalState::ManaPoison) || attrib.value1 <= 0 || attrib.value2 <= 0) return;
    npc.State(NormalState::ManaPoison) = {
        .value1 = attrib.value1, .value2 = WrapMul(attrib.value2, 2), .time = attrib.value2};
}

void ExpState(KNpc& npc, KMagicAttrib& attrib) {
    // Filled by position: the last field gets twice value 2, so 50 becomes 100.
    npc.State(NormalState::ExpBonus) = {attrib.value1, attrib.value2, attrib.value3, WrapMul(attrib.value2, 2)};
}

void ScriptedState(KNpc& npc, KMagicAttrib& attrib) {
    // Value 3 goes into both of the last two fields.
    npc.State(NormalState::Scripted) = {attrib.value1, attrib.value2, attrib.value3, attrib.value3};
}

void RandomMove(KNpc& npc, KMagicAttrib& attrib) {
    // Values 2 and 3 change places: the attribute's value 2 is the time, and its value 3 becomes
    // the state's value 2.
    npc.State(NormalState::RandomMove) = {.value1 = attrib.value1, .value2 = attrib.value3, .time = attrib.value2};
    NpcAI.Setscpos(npc.m_nPoolIndex);
}

// The old state goes in any case; a new one needs both values above 0, so a negated attribute just
// clears it.
void ReturnSkill(KNpc& npc, KMagicAttrib& attrib) {
    NormalStateRecord& state = npc.State(NormalState::ReturnSkill) = {};
    if (attrib.value1 > 0 && attrib.value2 > 0) state = {attrib.value1, attrib.value2};
}

void DeathSkill(KNpc& npc, KMagicAttrib& attrib) {
    NormalStateRecord& state = npc.State(NormalState::DeathSkill) = {};
    // The same crossing as in RandomMove: value 2 is the time, value 3 the state's second value.
    if (attrib.value1 > 0) state = {.value1 = attrib.value1, .value2 = attrib.value3, .time = attrib.value2};
}

// --- Skills ---

/// Calls `change` for the learned skill with this id, or with 0 for all but the plain attacks. The id comes negated when the
/// attribute is taken off.
void ForSkills(KNpc& npc, int signedId, auto change) {
    // Taken off, skill 120 comes as -120 and has to find the same entry. 0 has no sign and means
    // all skills either way.
    const int id = signedId < 0 ? WrapNeg(signedId) : signedId;
    for (KSkillListItem& learned : npc.m_SkillList.Slots()) {
        const bool meant = id == 0 ? learned.SkillId != 0 && !IsBasicSkill(learned.SkillId) : learned.SkillId == id;
        // A skill still at level 0 gets nothing, even when it is named by its id.
        if (meant && learned.CurrentLevel > 0) change(learned);
    }
}

void AddLevels(KSkillListItem& learned, int levels) {
    // The added levels stop at 0: 2 lowered by 3 gives 0, not -1.
    learned.AddPoint = std::max(WrapAdd(learned.AddPoint, levels), 0);
}

// Value 3 names the skill and value 1 the levels. Characters other than the client's player are
// left alone.
void SkillLevels(KNpc& npc, KMagicAttrib& attrib) {
    if (npc.IsPlayer())
        ForSkills(npc, attrib.value3, [&](KSkillListItem& learned) { AddLevels(learned, attrib.value1); });
}

template <int kSeries>
void SeriesSkillLevels(KNpc& npc, KMagicAttrib& attrib) {
    if (!npc.IsPlayer() || npc.m_cSeries != kSeries) return;
    ForSkills(npc, 0, [&](KSkillListItem& learned) {
        // Skills that this check finds under the given list name gain no levels.
        if (!KSkillList::CheckNoSkill("NoCanXiSui", learned.SkillId)) AddLevels(learned, attrib.value1);
    });
}

// Here value 1 names the skill and value 3 is the amount, the reverse of SkillLevels. It works for
// any character, not just the player.
void EnhanceSkills(KNpc& npc, KMagicAttrib& attrib) {
    ForSkills(npc, attrib.value1, [&](KSkillListItem& learned) { learned.Enhance(attrib.value3); });
}

void LeftSkillEnhance(KNpc& npc, KMagicAttrib& attrib) {
    if (!npc.IsPlayer() || attrib.value1 == 0) return;
    // The sum is kept under the attribute's own id, so the two ids that share this rule do not
    // mix.
    npc.m_Totals[attrib.attribId] = WrapAdd(npc.m_Totals[attrib.attribId], attrib.value1);
    // The enhancement reaches the skill that is in the left slot at this moment; without one, only
    // the total changes.
    if (KSkillListItem* left = npc.m_SkillList.Slot(ClientPlayer().m_nLeftSkillSlot)) left->Enhance(attrib.value1);
}

void AppendSkill(KNpc& npc, KMagicAttrib& attrib) {
    npc.m_bAppendSkill = attrib.value1 > 0;
    if (!npc.m_bAppendSkill) {
        // Taking off comes with the negated id: -45 empties the entries of skill 45.
        for (auto& entry : npc.m_AppendedSkills)
            if (entry.skillId == WrapNeg(attrib.value1)) entry = {};
        return;
    }
    for (auto& entry : npc.m_AppendedSkills) {
        // Takes the first free entry. The next line then matches it and ends the search, just as
        // it does for a skill that is already listed, which keeps its old values. When all entries
        // hold other skills, the new one is dropped.
        if (entry.skillId == 0) entry = {attrib.value1, npc.m_SkillList.FindSame(attrib.value1), attrib.value2};
        if (entry.skillId == attrib.value1) return;
    }
}

}  // namespace

// One function may serve several ids, as with the ten addskilldamage ids, because each finds its
// skill through the attribute's values and not through the id.
std::span<const AttribRule> StateAndSkillRules() {
    static const AttribRule rules[] = {
        {{lifepotion_v}, Potion<NormalState::LifePotion>},
        {{manapotion_v}, Potion<NormalState::ManaPotion>},
        {{physicsarmor_v}, Shield<NormalState::PhysicsArmor>},
        {{coldarmor_v}, Shield<NormalState::ColdArmor>},
        {{firearmor_v}, Shield<NormalState::FireArmor>},
        {{poisonarmor_v}, Shield<NormalState::PoisonArmor>},
        {{lightingarmor_v}, Shield<NormalState::LightingArmor>},
        {{manashield_p}, Shield<NormalState::ManaShield>},
        {{poisondamagereduce_v}, WeakenPoison},
        {{dupotion_v}, ChangePoisonTime},
        {{badstatustimereduce_v}, ChangeBadStateTimes},
        {{hide}, Hide},
        {{poison2decmana_p}, ManaPoison},
        {{addexp_v}, ExpState},
        {{doscript_v, creatstatus_v}, ScriptedState},
        {{randmove}, RandomMove},
        {{returnskill2enemy}, ReturnSkill},
        {{autodeathskill}, DeathSkill},

        {{allskill_v}, SkillLevels},
        {{metalskill_v}, SeriesSkillLevels<kSeriesMetal>},
        {{woodskill_v}, SeriesSkillLevels<kSeriesWood>},
        {{waterskill_v}, SeriesSkillLevels<kSeriesWater>},
        {{fireskill_v}, SeriesSkillLevels<kSeriesFire>},
        {{earthskill_v}, SeriesSkillLevels<kSeriesEarth>},
        {{addskilldamage1, addskilldamage2, addskilldamage3, addskilldamage4, addskilldamage5, addskilldamage6,
          addskilldamage7, addskilldamage8, addskilldamage9, addskilldamage10},
         EnhanceSkills},
        {{skill_enhance, manatoskill_enhance}, LeftSkillEnhance},
        {{skill_appendskill}, AppendSkill},
    };
    return rules;
}
