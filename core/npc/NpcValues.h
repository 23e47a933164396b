#pragma once

#include "core/item/KMagicAttrib.h"
#include "core/npc/NpcEnums.h"

#include <array>
#include <cstdint>

// A character's fighting figures. The base values come from its template and from the server; the current ones are the base
// values with all magic attributes applied. Speeds are pixels a frame, radii pixels.
//
// Some figures have two stacks: attributes with "_yan_" in their name add to the yan stack, all others to the normal one,
// and the larger of the two counts.

using ElementValues = std::array<int, kElementCount>;

struct NpcBaseValues {
    int m_nBaseLifeMax = 100, m_nBaseLifeReplenish = 0;
    int m_nBaseManaMax = 100, m_nBaseManaReplenish = 0;
    int m_nBaseStaminaMax = 100, m_nBaseStaminaReplenish = 0;
    int m_nBaseGaugeMax = 100, m_nBaseGaugeReplenish = 1;  ///< the fourth pool

    int m_nBaseAttackRating = 100, m_nBaseDefence = 0;
    ElementValues m_nBaseResist{}, m_nBaseResistMax{};

    int m_nBaseWalkSpeed = 6, m_nBaseRunSpeed = 10, m_nBaseJumpSpeed = 12;
    int m_nBaseAttackSpeed = 0, m_nBaseCastSpeed = 0;  ///< percent faster
    int m_nBaseHitRecover = 12;
    int m_nBaseTreasure = 0;

    int m_nBaseVisionRadius = 120;  ///< also the radius of picking up
    int m_nBaseActiveRadius = 0;
    int m_nDialogRadius = 124;  ///< it is spoken to from twice as far
};

/// The sums and switches that most attributes do no more than keep, by the attribute's id. Attributes that share a sum
/// keep it under one of their ids: see KNpcAttribModify.cpp.
class NpcTotals {
public:
    int& operator[](MagicAttribId id) { return m_values.at(static_cast<size_t>(id)); }
    int operator[](MagicAttribId id) const { return m_values.at(static_cast<size_t>(id)); }
    bool operator==(const NpcTotals&) const = default;

private:
    std::array<int, static_cast<size_t>(MagicAttribId::normal_end)> m_values{};
};

/// What attributes add to a character and what has no base value.
struct NpcBonuses {
    // Value 1 is the minimum and value 3 the maximum. Cold has its slow time in value 2; poison is damage, 60 and 10.
    KMagicAttrib m_PhysicsEnhance;
    KMagicAttrib m_PhysicsMagic, m_FireMagic, m_ColdMagic, m_LightingMagic, m_PoisonMagic;

    ElementValues m_nResistAdded{};
    int m_nFastWalkRunNormal = 0, m_nFastWalkRunYan = 0;  ///< percent

    /// Percent of physical damage by weapon: the seven melee kinds, then the two below.
    std::array<int, 9> m_nWeaponDamagePercent{};
    static constexpr int kRangedWeaponSlot = 7, kOtherWeaponSlot = 8;

    NpcTotals m_Totals;

    bool operator==(const NpcBonuses&) const = default;
};

/// The server tells these too, outside of any recalculation.
struct NpcSpeeds {
    int m_nCurWalkSpeed = 5, m_nCurRunSpeed = 10, m_nCurJumpSpeed = 12;  ///< it moves at KNpc::WalkPace and RunPace
    int m_nCurAttackSpeed = 0, m_nAttackSpeedNormal = 0, m_nAttackSpeedYan = 0;
    int m_nCurCastSpeed = 0, m_nCastSpeedNormal = 0, m_nCastSpeedYan = 0;
    int16_t m_shAttackSpeedOverride = -1, m_shCastSpeedOverride = -1;  ///< the server's word on the two; -1: none

    bool operator==(const NpcSpeeds&) const = default;
};

struct NpcCurValues : NpcBonuses, NpcSpeeds {
    int m_nCurLife = 100, m_nCurLifeMax = 100, m_nLifeMaxNormal = 100, m_nLifeMaxYan = 100;
    int m_nCurLifeReplenish = 0, m_nLifeReplenishPercent = 0;
    int m_nCurMana = 100, m_nCurManaMax = 100, m_nManaMaxNormal = 100, m_nManaMaxYan = 100;
    int m_nCurManaReplenish = 0, m_nManaReplenishPercent = 0;
    int m_nCurStamina = 100, m_nCurStaminaMax = 100, m_nCurStaminaReplenish = 0;
    int m_nCurGauge = 0, m_nCurGaugeMax = 100, m_nCurGaugeReplenish = 1;  ///< refilled every 10 frames

    KMagicAttrib m_PhysicsDamage;  ///< value 1 to value 3
    int m_nCurAttackRating = 100, m_nCurDefence = 0;

    struct Stacks {
        int normal = 0, yan = 0;
        int Larger() const { return normal > yan ? normal : yan; }
        bool operator==(const Stacks&) const = default;
    };
    std::array<Stacks, kElementCount> m_ResistStack{};
    ElementValues m_nCurResist{}, m_nCurResistMax{};
    std::array<int, 15> m_nResistWords{};  ///< the rest of the server's resistance record; only stored

    int m_nCurVisionRadius = 120, m_nCurActiveRadius = 0;
    int m_nCurHitRecover = 12;
    int m_nTreasure = 0;

    bool operator==(const NpcCurValues&) const = default;
};
