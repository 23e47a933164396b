// The attributes that change a figure of the character or of the player.

#include "base/common/KRandom.h"
#include "core/Wrapping.h"
#include "core/npc/AttribRules.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace {

using enum MagicAttribId;
using Figure = int NpcCurValues::*;
using BaseFigure = int NpcBaseValues::*;
using Apply = void (*)(KNpc&, KMagicAttrib&);

void Raise(int& figure, int amount) { figure = WrapAdd(figure, amount); }
// The division cuts toward 0 for both signs: 15 percent of 150 is 22 and -15 percent is -22, so
// taking an attribute off removes what it gave.
int Percent(int base, int percent) { return WrapMul(base, percent) / 100; }

// The figure is a template argument, so each table entry is a plain function pointer. A negative
// value 1 takes the attribute off again.
template <Figure kFigure>
void Add(KNpc& npc, KMagicAttrib& attrib) {
    Raise(npc.*kFigure, attrib.value1);
}

// The share is of the base figure, not of the current one, so percentages add up instead of
// compounding: with a base of 200, 10 percent twice gives 20 and 20. The order of putting on and
// taking off does not matter while the base stays the same.
template <Figure kFigure, BaseFigure kBase>
void AddPercent(KNpc& npc, KMagicAttrib& attrib) {
    Raise(npc.*kFigure, Percent(npc.*kBase, attrib.value1));
}

// For figures with a lower limit: with a floor of -100, a figure of -80 changed by -50 ends at
// -100, not at -130.
template <Figure kFigure, int kFloor>
void AddDownTo(KNpc& npc, KMagicAttrib& attrib) {
    npc.*kFigure = std::max(WrapAdd(npc.*kFigure, attrib.value1), kFloor);
}

// --- Figures with two stacks: a rule changes one stack, and then the larger counts ---

int PoolMax(int normal, int yan) { return std::max(normal, yan) < 1 ? 100 : std::max(normal, yan); }

// Wraps a rule that changes one life stack. The change has to come first, because the maximum is
// then worked out from both stacks. Current life is left as it is.
template <Apply kChange>
void LifeMax(KNpc& npc, KMagicAttrib& attrib) {
    kChange(npc, attrib);
    // The stacks do not add up: 300 and 450 give 450. When neither reaches 1, the maximum becomes
    // 100.
    npc.m_nCurLifeMax = PoolMax(npc.m_nLifeMaxNormal, npc.m_nLifeMaxYan);
}

// The same for mana; kChange must write one of the two mana stacks, or it has no effect on the
// maximum.
template <Apply kChange>
void ManaMax(KNpc& npc, KMagicAttrib& attrib) {
    kChange(npc, attrib);
    npc.m_nCurManaMax = PoolMax(npc.m_nManaMaxNormal, npc.m_nManaMaxYan);
}

// Both speeds are worked out anew whichever stack was raised, so one template serves all four
// attributes.
template <int NpcSpeeds::*kStack>
void ActionSpeed(KNpc& npc, KMagicAttrib& attrib) {
    Raise(npc.*kStack, attrib.value1);
    npc.m_nCurAttackSpeed = std::max(npc.m_nAttackSpeedNormal, npc.m_nAttackSpeedYan);
    npc.m_nCurCastSpeed = std::max(npc.m_nCastSpeedNormal, npc.m_nCastSpeedYan);
}

// --- Resistances ---

/// The attributes of the five elements in their order, then the one for all.
using ElementIds = std::array<MagicAttribId, kElementCount + 1>;
// The position is the element's index in the character's resistance arrays, so all three lists
// must keep the same order, with the id for all elements at the end, where Concerns looks for it.
constexpr ElementIds kResistIds{fireres_p, coldres_p, poisonres_p, lightingres_p, physicsres_p, allres_p};
constexpr ElementIds kYanResistIds{fireres_yan_p,     coldres_yan_p,    poisonres_yan_p,
                                   lightingres_yan_p, physicsres_yan_p, allres_yan_p};
constexpr ElementIds kResistMaxIds{fireresmax_p,     coldresmax_p,    poisonresmax_p,
                                   lightingresmax_p, physicsresmax_p, allresmax_p};

// The element must be below kElementCount; the entry after those is the id for all.
bool Concerns(const KMagicAttrib& attrib, const ElementIds& ids, int element) {
    return attrib.attribId == ids[element] || attrib.attribId == ids.back();
}

// Serves the ids of both stacks. An id for one element changes one turn of the loop, an id for all
// changes every turn.
void Resist(KNpc& npc, KMagicAttrib& attrib) {
    for (int element = 0; element < kElementCount; element++) {
        auto& stacks = npc.m_ResistStack[element];
        if (Concerns(attrib, kResistIds, element)) {
            // Additions to the normal stack are also summed up on their own; those to the yan
            // stack are not.
            Raise(npc.m_nResistAdded[element], attrib.value1);
            Raise(stacks.normal, attrib.value1);
        }
        if (Concerns(attrib, kYanResistIds, element)) Raise(stacks.yan, attrib.value1);
        // The larger stack counts, so raising the smaller one may change nothing: with 40 and 60,
        // 10 more on the first still gives 60.
        npc.m_nCurResist[element] = stacks.Larger();
    }
}

void ResistMax(KNpc& npc, KMagicAttrib& attrib) {
    for (int element = 0; element < kElementCount; element++) {
        if (!Concerns(attrib, kResistMaxIds, element)) continue;
        int& maximum = npc.m_nCurResistMax[element];
        // The base maximum is the upper limit: with a base of 75, a maximum of 70 raised by 10
        // stops at 75. There is no limit downward.
        maximum = std::min(WrapAdd(maximum, attrib.value1), npc.m_nBaseResistMax[element]);
    }
}

// --- Moving and recovering ---

void FastWalkRun(KNpc& npc, KMagicAttrib& attrib) {
    // The larger stack counts here too, so it is taken before and after the change. With 20 normal
    // and 30 yan, 15 more raises the larger from 30 to 35, and the speeds gain only those 5
    // percent.
    const int before = std::max(npc.m_nFastWalkRunNormal, npc.m_nFastWalkRunYan);
    Raise(npc.m_nFastWalkRunNormal, attrib.value1);
    const int after = std::max(npc.m_nFastWalkRunNormal, npc.m_nFastWalkRunYan);
    // Each share is cut to a whole number before the subtraction, so a chain of changes adds up to
    // the share of the final percentage and leaves no rounding behind. The speed is raised by the
    // difference, which keeps what other attributes did to it.
    Raise(npc.m_nCurWalkSpeed, Percent(npc.m_nBaseWalkSpeed, after) - Percent(npc.m_nBaseWalkSpeed, before));
    Raise(npc.m_nCurRunSpeed, Percent(npc.m_nBaseRunSpeed, after) - Percent(npc.m_nBaseRunSpeed, before));
}

// They may fall below 0, or the end of it would give back more than it took.
void SlowDown(KNpc& npc, KMagicAttrib& attrib) {
    npc.m_nCurWalkSpeed = WrapSub(npc.m_nCurWalkSpeed, Percent(npc.m_nBaseWalkSpeed, attrib.value1));
    npc.m_nCurRunSpeed = WrapSub(npc.m_nCurRunSpeed, Percent(npc.m_nBaseRunSpeed, attrib.value1));
}

void HitRecoverPercent(KNpc& npc, KMagicAttrib& attrib) {
    // Rounds to the nearest instead of cutting: 30 percent of 6 is (180 + 50) / 100 = 2, where
    // Percent gives 1. The sign is put back afterwards, so that -30 percent gives -2 and undoes
    // it. In 64 bits neither the product nor the absolute value can overflow.
    const int64_t rounded = (std::abs(int64_t{attrib.value1}) * npc.m_nBaseHitRecover + 50) / 100;
    Raise(npc.m_nCurHitRecover, Wrap(attrib.value1 < 0 ? -rounded : rounded));
}

// --- Damage ---

void RaiseRange(KMagicAttrib& range, int amount) {
    Raise(range.value1, amount);
    Raise(range.value3, amount);
}

// The time is value 2 of both the cold and the poison record; the interval goes into the poison
// record alone.
constexpr int kEffectFrames = 60, kPoisonInterval = 10;

/// An end that falls below 0 is drawn anew.
template <KMagicAttrib NpcBonuses::*kRange>
void DamageRange(KNpc& npc, KMagicAttrib& attrib) {
    KMagicAttrib& range = npc.*kRange;
    RaiseRange(range, attrib.value1);
    // The first end has to be settled before the second, which is drawn upward from it. An end of
    // exactly 0 stays.
    if (range.value1 < 0) range.value1 = 10 + g_Random(11);
    if (range.value3 < 0) range.value3 = WrapAdd(range.value1, 10 + g_Random(11));
}

// Unlike the ranges above, cold is not drawn anew but ends. Each change also sets its time again.
void ColdDamage(KNpc& npc, KMagicAttrib& attrib) {
    KMagicAttrib& cold = npc.m_ColdMagic;
    RaiseRange(cold, attrib.value1);
    cold.value2 = kEffectFrames;
    // One end at 0 or below is enough to clear the whole record, with the time just set: 20 and 30
    // lowered by 20 leave nothing.
    if (cold.value1 <= 0 || cold.value3 <= 0) cold = {};
}

// Poison has a single damage figure instead of a range. The record is built anew each time: 30 and
// 20 more make 50, and taking 50 off leaves an empty record.
void PoisonDamage(KNpc& npc, KMagicAttrib& attrib) {
    const int damage = WrapAdd(npc.m_PoisonMagic.value1, attrib.value1);
    npc.m_PoisonMagic = damage > 0 ? KMagicAttrib{Empty, damage, kEffectFrames, kPoisonInterval} : KMagicAttrib{};
}

void WeaponDamagePercent(KNpc& npc, KMagicAttrib& attrib) {
    // For each weapon choice that value 3 can name, a bit for each slot of m_nWeaponDamagePercent.
    static constexpr unsigned kSlots[] = {
        1 << 0,        1 << 1, 1 << 2, 1 << 3, 1 << 4, 1 << 5,  // one melee kind
        0b1'1'1111111,                                          // everything
        0b0'1'0000000,                                          // ranged
        0b0'0'1111111,                                          // melee
        0b1'0'1000000,                                          // bare hands and knuckles
        0b0'0'1000000,                                          // knuckles
    };
    // The sign is dropped because value 3 may come negated when the attribute is taken off. The 64
    // bits are for the smallest int, whose absolute value does not fit an int.
    const int64_t choice = std::abs(int64_t{attrib.value3});
    // A choice past the end of the table names no weapon and changes nothing.
    if (choice >= std::ssize(kSlots)) return;
    // Choice 9, for example, has bits 6 and 8 set, so slots 6 and 8 are raised.
    for (size_t slot = 0; slot < npc.m_nWeaponDamagePercent.size(); slot++)
        if (kSlots[choice] >> slot & 1) Raise(npc.m_nWeaponDamagePercent[slot], attrib.value1);
}

// --- The player's figures, and the camp ---

template <void (KPlayer::*kChange)(int)>
void PlayerFigure(KNpc& npc, KMagicAttrib& attrib) {
    // The index is used only when it is above 0. The player's own method makes the change, rather
    // than a write to the figure from here.
    if (npc.IsPlayerKind() && npc.m_nPlayerIndex > 0) (Player[npc.m_nPlayerIndex].*kChange)(attrib.value1);
}

void ExpBonus(KNpc& npc, KMagicAttrib& attrib) {
    constexpr int kLargestBelieved = 5000;
    if (!npc.IsPlayer()) return;
    // 5000 still counts in full, while 5001 becomes 100. The attribute itself is rewritten, so the
    // caller's record holds 100 afterwards too.
    if (attrib.value1 > kLargestBelieved) attrib.value1 = 100;
    int& bonus = ClientPlayer().m_nExpBonus;
    // The sum is held at 0 or above, so a reduction cannot turn the bonus into a loss.
    bonus = std::max(WrapAdd(bonus, attrib.value1), 0);
}

void Luck(KNpc& npc, KMagicAttrib& attrib) {
    // Any character but the client's own player keeps luck among its totals; the player's goes to
    // the player's attributes below.
    if (!npc.IsPlayer()) return Raise(npc.m_Totals[lucky_v], attrib.value1);
    if (npc.m_nPlayerIndex > 0) Raise(ClientPlayer().m_CurAttributes.luck, attrib.value1);
}

void ChangeCamp(KNpc& npc, KMagicAttrib& attrib) {
    if (npc.IsPlayerKind()) return;
    // Values from 1 to the last camp switch to that camp. Anything else, such as the negated value
    // when the attribute is taken off, brings back the character's own camp.
    const bool isCamp = attrib.value1 >= 1 && attrib.value1 <= static_cast<int>(NpcCamp::Last);
    npc.SetCurrentCamp(isCamp ? static_cast<NpcCamp>(attrib.value1) : npc.m_cCamp);
}

}  // namespace

// The table is built on the first call and lives until the program ends, so the returned span
// stays valid. A new attribute needs its id here beside a function of the AttribRule form.
std::span<const AttribRule> FigureRules() {
    static const AttribRule rules[] = {
        {{life_v}, Add<&KNpc::m_nCurLife>},
        {{lifemax_v}, LifeMax<Add<&KNpc::m_nLifeMaxNormal>>},
        {{lifemax_p}, LifeMax<AddPercent<&KNpc::m_nLifeMaxNormal, &KNpc::m_nBaseLifeMax>>},
        {{lifemax_yan_v}, LifeMax<Add<&KNpc::m_nLifeMaxYan>>},
        {{lifemax_yan_p}, LifeMax<AddPercent<&KNpc::m_nLifeMaxYan, &KNpc::m_nBaseLifeMax>>},
        {{lifereplenish_v}, Add<&KNpc::m_nCurLifeReplenish>},
        {{lifereplenish_p}, AddDownTo<&KNpc::m_nLifeReplenishPercent, -100>},

        {{mana_v}, Add<&KNpc::m_nCurMana>},
        {{manamax_v}, ManaMax<Add<&KNpc::m_nManaMaxNormal>>},
        {{manamax_p}, ManaMax<AddPercent<&KNpc::m_nManaMaxNormal, &KNpc::m_nBaseManaMax>>},
        {{manamax_yan_v}, ManaMax<Add<&KNpc::m_nManaMaxYan>>},
        {{manamax_yan_p}, ManaMax<AddPercent<&KNpc::m_nManaMaxYan, &KNpc::m_nBaseManaMax>>},
        {{manareplenish_v}, Add<&KNpc::m_nCurManaReplenish>},
        {{manareplenish_p}, AddDownTo<&KNpc::m_nManaReplenishPercent, -100>},

        {{stamina_v}, Add<&KNpc::m_nCurStamina>},
        {{staminamax_v}, Add<&KNpc::m_nCurStaminaMax>},
        {{staminamax_p}, AddPercent<&KNpc::m_nCurStaminaMax, &KNpc::m_nBaseStaminaMax>},
        {{staminareplenish_v}, Add<&KNpc::m_nCurStaminaReplenish>},

        {{kResistIds.begin(), kResistIds.end()}, Resist},
        {{kYanResistIds.begin(), kYanResistIds.end()}, Resist},
        {{kResistMaxIds.begin(), kResistMaxIds.end()}, ResistMax},

        {{attackspeed_v}, ActionSpeed<&KNpc::m_nAttackSpeedNormal>},
        {{attackspeed_yan_v}, ActionSpeed<&KNpc::m_nAttackSpeedYan>},
        {{castspeed_v}, ActionSpeed<&KNpc::m_nCastSpeedNormal>},
        {{castspeed_yan_v}, ActionSpeed<&KNpc::m_nCastSpeedYan>},
        {{fastwalkrun_p}, FastWalkRun},
        {{nomovespeed}, SlowDown},
        {{visionradius_p}, Add<&KNpc::m_nCurVisionRadius>},  // pixels, whatever its name says
        {{fasthitrecover_v}, Add<&KNpc::m_nCurHitRecover>},
        {{fasthitrecover_p}, HitRecoverPercent},

        {{attackrating_v}, Add<&KNpc::m_nCurAttackRating>},
        {{attackrating_p}, AddPercent<&KNpc::m_nCurAttackRating, &KNpc::m_nBaseAttackRating>},
        {{armordefense_v}, AddDownTo<&KNpc::m_nCurDefence, 0>},
        {{physicsdamage_v}, [](KNpc& npc, KMagicAttrib& attrib) { RaiseRange(npc.m_PhysicsMagic, attrib.value1); }},
        {{firedamage_v}, DamageRange<&KNpc::m_FireMagic>},
        {{lightingdamage_v}, DamageRange<&KNpc::m_LightingMagic>},
        {{physicsenhance_p}, DamageRange<&KNpc::m_PhysicsEnhance>},
        {{colddamage_v}, ColdDamage},
        {{poisondamage_v}, PoisonDamage},
        {{addphysicsdamage_p}, WeaponDamagePercent},

        {{strength_v}, PlayerFigure<&KPlayer::ChangeCurStrength>},
        {{dexterity_v}, PlayerFigure<&KPlayer::ChangeCurDexterity>},
        {{vitality_v}, PlayerFigure<&KPlayer::ChangeCurVitality>},
        {{energy_v}, PlayerFigure<&KPlayer::ChangeCurEngergy>},
        {{expenhance_p}, ExpBonus},
        {{lucky_v}, Luck},
        {{changecamp_b}, ChangeCamp},
    };
    return rules;
}
