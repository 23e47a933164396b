#pragma once

#include <array>

/// How a character grows: the experience that each level asks for, and by series what a level or a point gives. A series
/// outside 0..4 gets 0 of everything.
class KLevelAdd {
public:
    static constexpr int kMaxLevel = 500;

    bool Init();  ///< false: one of the two tables is missing

    int GetLevelExp(int level) const;  ///< needed to leave that level

    int GetLifePerVitality(int series) const;
    int GetStaminaPerVitality(int series) const;
    int GetManaPerEnergy(int series) const;

    /// `element` counts as the resistances of a character do: fire, cold, poison, lightning, physical.
    int GetResist(int series, int level, int element) const;

private:
    struct Growth {
        int life = 0, mana = 0, leadExpShare = 0;
        std::array<int, 2> stamina{}, staminaBase{};
        std::array<int, 5> resistPercent{};  ///< of the level
    };
    const Growth& Of(int series) const;

    std::array<int, kMaxLevel> m_levelExp{};
    std::array<Growth, 5> m_growth{};

    // Nothing calls these yet.
public:
    int GetLifePerLevel(int series) const { return Of(series).life; }
    int GetManaPerLevel(int series) const { return Of(series).mana; }
    int GetStaminaPerLevel(int series, bool second = false) const { return Of(series).stamina[second]; }
    int GetStaminaBase(int series, bool second) const { return Of(series).staminaBase[second]; }
    int GetStaminaCurLevelBase(int series, bool second, int level) const;
    int GetLeadExpShare(int series) const { return Of(series).leadExpShare; }

    int GetFireResist(int series, int level) const { return GetResist(series, level, 0); }
    int GetColdResist(int series, int level) const { return GetResist(series, level, 1); }
    int GetPoisonResist(int series, int level) const { return GetResist(series, level, 2); }
    int GetLightResist(int series, int level) const { return GetResist(series, level, 3); }
    int GetPhysicsResist(int series, int level) const { return GetResist(series, level, 4); }
};
