/*
 * Changes a character's base and current values and resets the current ones to the base. Life,
 * mana, speeds and resistances are kept in two stacks, of which the larger becomes the current
 * value. TakeBaseValues does the part that both resets share: RestoreNpcBaseInfo also ends states
 * and refills the pools, while ResetCurValues leaves both alone. TakeLargerStacks derives the
 * current values from the stacks again.
 */
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/KNpcAttribModify.h"
#include "core/player/KPlayer.h"
#include "core/shell/Series.h"

#include <algorithm>

// Both stacks and the current maximum restart from the new base, dropping bonuses added before:
// base 100 with a current 130, raised by 20, gives 120 throughout.
void KNpc::AddBaseLifeMax(int amount) {
    m_nCurLifeMax = m_nLifeMaxNormal = m_nLifeMaxYan = m_nBaseLifeMax = WrapAdd(m_nBaseLifeMax, amount);
}

// Raises both stacks alike: 100 and 120 plus 10 become 110 and 130, and the current maximum is
// 130. The base stays.
void KNpc::AddCurLifeMax(int amount) {
    m_nLifeMaxNormal = WrapAdd(m_nLifeMaxNormal, amount);
    m_nLifeMaxYan = WrapAdd(m_nLifeMaxYan, amount);
    m_nCurLifeMax = std::max(m_nLifeMaxNormal, m_nLifeMaxYan);
}

void KNpc::AddBaseManaMax(int amount) {
    m_nCurManaMax = m_nManaMaxNormal = m_nManaMaxYan = m_nBaseManaMax = WrapAdd(m_nBaseManaMax, amount);
}

// Works as AddCurLifeMax does, so a bonus given to one stack counts only as far as it exceeds the
// other.
void KNpc::AddCurManaMax(int amount) {
    m_nManaMaxNormal = WrapAdd(m_nManaMaxNormal, amount);
    m_nManaMaxYan = WrapAdd(m_nManaMaxYan, amount);
    m_nCurManaMax = std::max(m_nManaMaxNormal, m_nManaMaxYan);
}

// Stamina has a single value here and no stacks; the base change again overwrites earlier bonuses.
void KNpc::AddBaseStaminaMax(int amount) { m_nCurStaminaMax = m_nBaseStaminaMax = WrapAdd(m_nBaseStaminaMax, amount); }

void KNpc::AddCurStaminaMax(int amount) { m_nCurStaminaMax = WrapAdd(m_nCurStaminaMax, amount); }

// An unknown series becomes 0.
void KNpc::SetSeries(int series) { m_cSeries = IsSeries(series) ? series : 0; }

// The minimum goes to value1 and the maximum to value3; value2 keeps what it held.
void KNpc::SetPhysicsDamage(int minimum, int maximum) {
    m_PhysicsDamage.value1 = minimum;
    m_PhysicsDamage.value3 = maximum;
}

void KNpc::SetBaseAttackRating(int rating) {
    m_nBaseAttackRating = rating;
    m_nCurAttackRating = WrapAdd(m_nCurAttackRating, rating);
}

// Assigns both, so whatever had been added to the current defence is lost.
void KNpc::SetBaseDefence(int defence) { m_nCurDefence = m_nBaseDefence = defence; }

void KNpc::ModifyAttrib(KMagicAttrib attrib) { g_NpcAttribModify.ModifyAttrib(*this, attrib); }

// --- The resets ---

void KNpc::TakeBaseValues(std::initializer_list<MagicAttribId> keptTotals) {
    NpcBonuses bonuses;
    for (const MagicAttribId id : keptTotals) bonuses.m_Totals[id] = m_Totals[id];
    // The cast narrows the assignment to the NpcBonuses part of the character. Everything in it
    // returns to its initial state except the totals copied above.
    static_cast<NpcBonuses&>(*this) = bonuses;

    m_nCurLifeMax = m_nBaseLifeMax;
    m_nCurLifeReplenish = m_nBaseLifeReplenish;
    m_nCurManaMax = m_nBaseManaMax;
    m_nCurManaReplenish = m_nBaseManaReplenish;
    m_nCurStaminaMax = m_nBaseStaminaMax;
    m_nCurStaminaReplenish = m_nBaseStaminaReplenish;

    m_nCurAttackRating = m_nBaseAttackRating;
    m_nCurDefence = m_nBaseDefence;
    SetResistances(m_nBaseResist);
    m_nCurResistMax = m_nBaseResistMax;

    m_nCurWalkSpeed = m_nBaseWalkSpeed;
    m_nCurRunSpeed = m_nBaseRunSpeed;
    // The stacks are reset along with the current speed, or TakeLargerStacks would bring the old
    // bonuses back.
    m_nCurAttackSpeed = m_nAttackSpeedNormal = m_nAttackSpeedYan = m_nBaseAttackSpeed;
    m_nCurCastSpeed = m_nCastSpeedNormal = m_nCastSpeedYan = m_nBaseCastSpeed;
    m_nCurVisionRadius = m_nBaseVisionRadius;
    m_nCurHitRecover = m_nBaseHitRecover;
}

// Fills both stacks with the same value, so that Larger starts from it.
void KNpc::SetResistances(const ElementValues& values) {
    m_nCurResist = values;
    for (int element = 0; element < kElementCount; element++)
        m_ResistStack[element] = {values[element], values[element]};
}

void KNpc::RestoreNpcBaseInfo() {
    ClearStateSkillEffect();  // first, or what they gave would be taken off the base values
    ClearNormalState();

    RestoreCurrentCamp();
    // The slots go together with the ids; a slot left behind would point at a skill that is no
    // longer chosen.
    m_nActiveSkillId = m_nActiveSkillSlot = m_nAuraSkill = m_nAuraSkillSlot = 0;
    m_bAppendSkill = false;
    m_nAttackTarget = m_nObjectTarget = 0;

    using enum MagicAttribId;
    // These totals survive the restore, whereas ResetCurValues keeps none.
    TakeBaseValues({anti_hitrecover, do_hurt_p, meleedamagereturn_p, meleedamagereturn_v, rangedamagereturn_p,
                    rangedamagereturn_v, slowmissle_b, dynamicmagicshield_v, burntimereduce_p, ignoredefense_p,
                    addphysicsdamage_v, lucky_v});
    // The pools are filled to the base maximum, before the percentage below raises the maximum of
    // players.
    m_nCurLife = m_nBaseLifeMax;
    m_nCurMana = m_nBaseManaMax;
    m_nCurStamina = m_nBaseStaminaMax;
    m_nCurGauge = 0;
    m_nCurGaugeMax = m_nBaseGaugeMax;
    m_nCurGaugeReplenish = m_nBaseGaugeReplenish;
    m_nCurActiveRadius = m_nBaseActiveRadius;
    m_nTreasure = m_nBaseTreasure;
    if (!IsPlayerKind()) return;

    const KPlayer& player = ClientPlayer();
    for (int& maximum : m_nCurResistMax) maximum = WrapAdd(maximum, player.m_nResistMaxBonus);
    // A bonus of 20 gives 120 percent, so a base life of 500 becomes 500 * 120 / 100 = 600. The
    // product is formed in 64 bits, since it can outgrow an int before the division.
    const int percent = WrapAdd(100, player.m_nMaxPercentBonus);
    m_nCurLifeMax = Wrap(int64_t{m_nBaseLifeMax} * percent / 100);
    m_nCurManaMax = Wrap(int64_t{m_nBaseManaMax} * percent / 100);
}

// Current life, mana and stamina are not touched, and running states stay listed though their
// bonuses are gone. ReCalcStateEffect counts on both when it gives the bonuses again.
void KNpc::ResetCurValues() {
    TakeBaseValues({});
    // TakeBaseValues sets just the current maxima of life and mana, so their stacks are reset
    // here.
    m_nLifeMaxNormal = m_nLifeMaxYan = m_nBaseLifeMax;
    m_nManaMaxNormal = m_nManaMaxYan = m_nBaseManaMax;
    m_nLifeReplenishPercent = m_nManaReplenishPercent = 0;
    m_nCurGaugeMax = m_nBaseGaugeMax;
    m_nCurGaugeReplenish = m_nBaseGaugeReplenish;
    m_nCurJumpSpeed = m_nBaseJumpSpeed;
    m_nCurActiveRadius = m_nBaseActiveRadius;
    m_nTreasure = m_nBaseTreasure;
    m_bAppendSkill = false;
    m_AppendedSkills = {};
}

void KNpc::TakeLargerStacks() {
    m_nCurLifeMax = std::max(m_nLifeMaxNormal, m_nLifeMaxYan);
    m_nCurManaMax = std::max(m_nManaMaxNormal, m_nManaMaxYan);
    m_nCurAttackSpeed = std::max(m_nAttackSpeedNormal, m_nAttackSpeedYan);
    m_nCurCastSpeed = std::max(m_nCastSpeedNormal, m_nCastSpeedYan);
    for (int element = 0; element < kElementCount; element++) m_nCurResist[element] = m_ResistStack[element].Larger();
    // Has to come last, as it compares the overrides with the speeds just set.
    DropEqualSpeedOverrides();
}

// -1 means no override. One equal to the current speed changes nothing now, but if kept it would
// hide later changes of that speed from AttackFrameCount and CastFrameCount.
void KNpc::DropEqualSpeedOverrides() {
    if (m_shAttackSpeedOverride == m_nCurAttackSpeed) m_shAttackSpeedOverride = -1;
    if (m_shCastSpeedOverride == m_nCurCastSpeed) m_shCastSpeedOverride = -1;
}
