#pragma once

// A skill is named by its id and its level.

inline constexpr int kMaxSkillId = 1999;
inline constexpr int kMaxSkillLevel = 63;

constexpr bool IsSkillId(int id) { return id >= 1 && id <= kMaxSkillId; }
constexpr bool IsSkillLevel(int level) { return level >= 1 && level <= kMaxSkillLevel; }

/// The plain attacks, with and without a weapon: always of level 1, never listed, never enhanced.
constexpr bool IsBasicSkill(int id) { return id == 1 || id == 2 || id == 53; }

/// The one skill that may be used outside the fight stance.
inline constexpr int kPeacefulSkill = 210;

enum class SkillStyle : int {
    Missles = 0,
    Melee = 1,       ///< the character's own action does the work: see MissleForm
    Initiative = 2,  ///< only the server's answer has an effect
    Passive = 3,
    Thief = 13,
};

// A skill's weapon limit is a weapon key: a melee weapon's particular type, 100 + that of a range weapon, or one of these.
inline constexpr int kAnyWeapon = -2;
inline constexpr int kBareHand = -1;

enum class HorseLimit : int { Any = 0, OnFoot = 1, Mounted = 2 };
