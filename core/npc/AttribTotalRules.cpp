// The attributes that are only summed up or switched, each under its id in the character's totals.

#include "base/common/KRandom.h"
#include "core/Wrapping.h"
#include "core/npc/AttribRules.h"
#include "core/npc/KNpc.h"

#include <algorithm>
#include <climits>

namespace {

using enum MagicAttribId;

// Returns the stored total itself and not a copy, so the rules below can correct the sum in place.
int& Summed(KNpc& npc, const KMagicAttrib& attrib) {
    int& total = npc.m_Totals[attrib.attribId];
    return total = WrapAdd(total, attrib.value1);
}

// The limits belong to the table entry and are applied after each addition: with Sum<0, 100>, 80
// and 30 more give 100. Without arguments, the limits are those of int and change nothing.
template <int kLeast = INT_MIN, int kMost = INT_MAX>
void Sum(KNpc& npc, KMagicAttrib& attrib) {
    int& total = Summed(npc, attrib);
    total = std::clamp(total, kLeast, kMost);
}

void AddedDamage(KNpc& npc, KMagicAttrib& attrib) {
    // A sum below 0 is drawn anew from 10 upward instead of being set to 0: 5 lowered by 8 takes
    // this path, 5 lowered by 5 stays 0.
    if (int& total = Summed(npc, attrib); total < 0) total = 10 + g_Random(11);
}

void SeriesDamage(KNpc& npc, KMagicAttrib& attrib) {
    // 99 is the largest sum that stands. 95 and 10 more make 105, which is replaced by 80 plus a
    // random part.
    if (int& total = Summed(npc, attrib); total > 99) total = 80 + g_Random(11);
}

void ColdEnhance(KNpc& npc, KMagicAttrib& attrib) {
    // -99 stands, but -60 and another -40 reach -100 and become -90.
    if (int& total = Summed(npc, attrib); total <= -100) total = -90;
}

// Each value is divided before it is added, so remainders are lost one by one: 150 twice adds 2,
// not 3.
void Hundreds(KNpc& npc, KMagicAttrib& attrib) { Summed(npc, {attrib.attribId, attrib.value1 / 100}); }

// Switches are set, not counted: taking one source off clears them.
void OnWhenPositive(KNpc& npc, KMagicAttrib& attrib) { npc.m_Totals[attrib.attribId] = attrib.value1 > 0; }
// Here a value of 2 clears the switch, whereas the rule above would set it.
void OnWhenOne(KNpc& npc, KMagicAttrib& attrib) { npc.m_Totals[attrib.attribId] = attrib.value1 == 1; }

}  // namespace

// An id's place in this table decides its limits, so moving one to another group changes how its
// total behaves. The table is static, and the span stays valid after the call.
std::span<const AttribRule> TotalRules() {
    // clang-format off
    static const AttribRule rules[] = {
        {{fireenhance_p, attackratingenhance_v, seriesdamage_p, knockback_p, deadlystrike_p, do_hurt_p,
          steallife_p, stealmana_p, stealstamina_p, damagetomana_p, sorbdamage_p, sorbdamage_v,
          meleedamagereturn_v, rangedamagereturn_v, poisondamagereturn_v, poisondamagereturn_p,
          returnskill_p, ignoreskill_p, returnres_p, ignoreattacrating_v,
          freezetimereduce_p, burntimereduce_p, anti_poisontimereduce_p, anti_stuntimereduce_p,
          anti_poisonres_p, anti_fireres_p, anti_lightingres_p, anti_physicsres_p, anti_coldres_p, anti_allres_p,
          five_elements_enhance_v, five_elements_resist_v, add_alldamage_p, add_alldamage_v, add_boss_damage,
          not_add_pkvalue_p, auto_Revive_rate, addcreatnpc_v, alljihuo_v}, Sum<>},

        {{anti_hitrecover, lightingenhance_p, meleedamagereturn_p, rangedamagereturn_p, dynamicmagicshield_v,
          block_rate, enhancehit_rate, anti_block_rate, anti_enhancehit_rate}, Sum<0>},
        {{poisonenhance_p, attackratingenhance_p, addphysicsmagic_p, poisontimereduce_p, stuntrank_p}, Sum<-100>},
        {{stuntimereduce_p}, Sum<-200>},
        {{ignoredefense_p}, Sum<0, 100>},
        {{coldenhance_p}, ColdEnhance},
        {{staticmagicshield_p}, Hundreds},

        {{addphysicsdamage_v, addfiredamage_v, addcolddamage_v, addlightingdamage_v, addpoisondamage_v,
          addphysicsmagic_v, addfiremagic_v, addcoldmagic_v, addlightingmagic_v, addpoisonmagic_v}, AddedDamage},
        {{me2metaldamage_p, me2wooddamage_p, me2waterdamage_p, me2firedamage_p, me2earthdamage_p,
          metal2medamage_p, wood2medamage_p, water2medamage_p, fire2medamage_p, earth2medamage_p}, SeriesDamage},

        {{slowmissle_b, statusimmunity_b, ignoredamage}, OnWhenPositive},
        {{forbit_attack, forbit_takemedicine, frozen_action, invincibility}, OnWhenOne},
    };
    // clang-format on
    return rules;
}
