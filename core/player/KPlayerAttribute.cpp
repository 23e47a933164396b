// From the player's attributes and equipment to the figures of the character.

#include "core/Wrapping.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/shell/CoreTables.h"

// Rating multiplies dexterity, while defence and damage divide whole numbers and drop the
// remainder: 7 points of dexterity are worth 28 rating but only 1 defence, and 4 points add no
// damage.
static constexpr int kAttackRatingPerDexterity = 4;
static constexpr int kDexterityPerDefence = 4;
static constexpr int kPointsPerDamage = 5;  // of strength or dexterity

// --- The whole recalculation ---------------------------------------------------------------------------------------------

void KPlayer::UpdataCurData() {
    KNpc* const own = Character();
    if (!own) return;

    // Everything is put back to its starting state before states and equipment are applied, and
    // RefreshAfterLevelUp relies on this whole sequence having run before it fills life, stamina
    // and mana.
    own->m_SkillList.JudgePassives();
    // The additions in each slot are emptied before ReCalcState calls ReEnChance, so that
    // enhancements are not counted on top of those of the previous run.
    for (KSkillListItem& skill : own->m_SkillList.Slots()) skill.AddPoint = skill.EnChance = skill.LastEnChance = 0;
    own->ResetCurValues();
    // The ChangeCur methods add to whatever stands in the current attributes. Without this copy, a
    // bonus that came in again through them would pile up with each recalculation.
    m_CurAttributes = m_BaseAttributes;
    m_nExpBonus = 0;

    ReCalcState();
    ReCalcEquip();
    own->TakeLargerStacks();
}

void KPlayer::ReCalcState() {
    KNpc* const own = Character();
    if (!own) return;
    own->ReCalcStateEffect();
    own->m_SkillList.ReEnChance();
    own->NpcNewInitJinMaiVal();
    own->ReSkillEnhance(m_nLeftSkill, 1);
}

void KPlayer::ReCalcEquip() {
    KNpc* const own = Character();
    if (!own) return;

    m_ItemList.GetIfActive();  // a complete suit decides the enhancement of every piece
    for (int number = 0; number < kEquipParts; number++) {
        const auto part = static_cast<EquipPart>(number);
        const int index = m_ItemList.GetEquipment(part);
        // A part without a valid item index, or with a piece that is marked unusable, adds
        // nothing. The index has to be tested first because the second test already reads from
        // Item.
        if (!IsItemIndex(index) || !Item[index].m_Usable) continue;

        const KItem& item = Item[index];
        const int activeHidden = m_ItemList.GetEquipEnhance(part);
        // A horse gives its base and magic attributes only while it is ridden. Otherwise it goes
        // through the one call below and skips both of the others.
        if (part == EquipPart::Horse && !own->m_bRideHorse) {
            item.ApplyRideHorseYanAttribToNPC(*own, activeHidden, item.GetQualityState());
        } else {
            item.ApplyBaseAttribToNPC(*own);
            item.ApplyMagicAttribToNPC(*own, activeHidden, item.GetQualityState(), false);
        }
    }
}

void KPlayer::SetNpcPhysicsDamage() {
    constexpr int kNoWeapon = -1, kRanged = static_cast<int>(EquipmentKind::RangeWeapon);
    KNpc* const own = Character();
    if (!own) return;

    const int weapon = m_ItemList.GetWeaponType();
    // Dexterity counts with a ranged weapon and strength with bare hands. Any other weapon type
    // gets no points, so its damage stays as the item list reports it.
    const int points = weapon == kRanged     ? m_CurAttributes.dexterity
                       : weapon == kNoWeapon ? m_CurAttributes.strength
                                             : 0;
    const auto [min, max] = m_ItemList.GetWeaponDamage();
    // Both ends rise by the same amount. With 23 points and a weapon of 10 to 15, 23 / 5 = 4 makes
    // it 14 to 19. The range starts from the weapon each time, so repeated calls do not add up.
    own->SetPhysicsDamage(WrapAdd(min, points / kPointsPerDamage), WrapAdd(max, points / kPointsPerDamage));
}

void KPlayer::RefreshAfterLevelUp() {
    // A character must exist, since the pointer is used without a test; LevelUp has checked for
    // one before it calls this.
    KNpc& own = *Character();
    // Base resistances are looked up by level, so they are renewed before the recalculation and
    // not after it.
    SetBaseResistData();
    UpdataCurData();
    SetNpcPhysicsDamage();
    // The maxima are final only after UpdataCurData, so filling up earlier would use the figures
    // of the old level.
    own.m_nCurLife = own.m_nCurLifeMax;
    own.m_nCurStamina = own.m_nCurStaminaMax;
    own.m_nCurMana = own.m_nCurManaMax;
}

// --- Bonuses -------------------------------------------------------------------------------------------------------------

void KPlayer::ChangeCurStrength(int change) {
    m_CurAttributes.strength = WrapAdd(m_CurAttributes.strength, change);
    // Called whatever the weapon is, because SetNpcPhysicsDamage itself decides whether strength
    // counts.
    SetNpcPhysicsDamage();
}

void KPlayer::ChangeCurDexterity(int change) {
    // The attribute changes even when there is no character; only the figures derived from it are
    // then left out.
    m_CurAttributes.dexterity = WrapAdd(m_CurAttributes.dexterity, change);
    KNpc* const own = Character();
    if (!own) return;
    own->m_nCurAttackRating = WrapAdd(own->m_nCurAttackRating, WrapMul(change, kAttackRatingPerDexterity));
    // A change of 10 brings 40 rating and 10 / 4 = 2 defence. The division cuts towards zero, so a
    // change of 3 or -3 leaves defence as it was.
    own->m_nCurDefence = WrapAdd(own->m_nCurDefence, change / kDexterityPerDefence);
    SetNpcPhysicsDamage();
}

void KPlayer::ChangeCurVitality(int change) {
    m_CurAttributes.vitality = WrapAdd(m_CurAttributes.vitality, change);
    KNpc* const own = Character();
    if (!own) return;
    // The rate depends on the character's series, and a negative change hands on a negative
    // amount.
    own->AddCurLifeMax(WrapMul(change, PlayerSet.m_LevelAdd.GetLifePerVitality(own->m_cSeries)));
    own->AddCurStaminaMax(WrapMul(change, PlayerSet.m_LevelAdd.GetStaminaPerVitality(own->m_cSeries)));
}

void KPlayer::ChangeCurEngergy(int change) {
    m_CurAttributes.energy = WrapAdd(m_CurAttributes.energy, change);
    KNpc* const own = Character();
    if (!own) return;
    own->AddCurManaMax(WrapMul(change, PlayerSet.m_LevelAdd.GetManaPerEnergy(own->m_cSeries)));
    SetNpcPhysicsDamage();
}

// --- Base figures --------------------------------------------------------------------------------------------------------

void KPlayer::SetFirstDamage() {
    KNpc* const own = Character();
    if (!own) return;
    // The added 1 keeps the damage from being zero when strength is below 5; a strength of 23
    // gives 23 / 5 + 1 = 5.
    const int damage = m_BaseAttributes.strength / kPointsPerDamage + 1;
    own->m_PhysicsDamage = {.value1 = damage, .value3 = damage};
}

void KPlayer::SetBaseAttackRating() {
    constexpr int kHandicap = 28;
    // A dexterity of 20 gives 20 * 4 - 28 = 52. At 7 the rating is zero, and below that it is
    // negative.
    if (KNpc* const own = Character())
        own->SetBaseAttackRating(WrapSub(WrapMul(m_BaseAttributes.dexterity, kAttackRatingPerDexterity), kHandicap));
}

void KPlayer::SetBaseDefence() {
    if (KNpc* const own = Character()) own->SetBaseDefence(m_BaseAttributes.dexterity / kDexterityPerDefence);
}

void KPlayer::SetBaseResistData() {
    // The keys must stay in element order, since one index picks both the key and the resistance
    // from the level table.
    static constexpr const char* kMaximumKeys[kElementCount] = {"BASE_FIRE_RESIST_MAX", "BASE_COLD_RESIST_MAX",
                                                                "BASE_POISON_RESIST_MAX", "BASE_LIGHT_RESIST_MAX",
                                                                "BASE_PHYSICS_RESIST_MAX"};
    KNpc* const own = Character();
    if (!own) return;
    for (int element = 0; element < kElementCount; element++) {
        own->m_nBaseResist[element] = PlayerSet.m_LevelAdd.GetResist(own->m_cSeries, own->m_nLevel, element);
        own->m_nBaseResistMax[element] = g_GameSetTing.GetInteger("SYSTEM", kMaximumKeys[element], 150);
    }
}

void KPlayer::SetBaseSpeedAndRadius() {
    KNpc* const own = Character();
    if (!own) return;
    own->m_nBaseWalkSpeed = 5;
    own->m_nBaseRunSpeed = 10;
    own->m_nBaseAttackSpeed = own->m_nBaseCastSpeed = 0;
    own->m_nBaseVisionRadius = 120;
    own->m_nBaseHitRecover = 6;
}
