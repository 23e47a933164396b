#pragma once

#include <cstdint>

// The vocabulary of characters. Messages and tables carry these numbers and may hold others, which have no name.

enum class NPCKIND : uint8_t {
    Fighter = 0,  ///< a monster
    Player = 1,
    Companion = 2,  ///< or an escort cart; it has an owner
    Dialog = 3,
    Bird = 4,  ///< this and the next are show creatures: the client moves them itself, and they have no relations
    Critter = 5,
    Last = Critter,
};

enum class NpcCamp : uint8_t {
    Novice = 0,  ///< ally of all but monsters
    Side1 = 1,   ///< 1 to 3: the sides that factions and guilds belong to
    Side2 = 2,
    Side3 = 3,
    Free = 4,  ///< on no side
    Monster = 5,
    Neutral = 6,  ///< neither ally nor enemy of anyone
    Last = 8,
};

/// A command to a character, with up to three values.
enum class NPCCMD : int {
    None = 0,
    Stand = 1,
    Walk = 2,   ///< x, y
    Run = 3,    ///< x, y
    Jump = 4,   ///< x, y
    Skill = 5,  ///< skill id; x and y, or kAimAtNpc and the target's index
    Sit = 8,
    Hurt = 9,  ///< frames; x and y where the knock-back ends
    Death = 10,
    StopAI = 11,
    Idle = 12,
    SetPos = 17,  ///< x, y
    Revive = 21,
};

/// In place of a skill's x: its y is then the index of a character.
inline constexpr int kAimAtNpc = -1;

/// What a character is doing.
enum class NpcActionState : int {
    Stand = 1,
    Walk = 2,
    Run = 3,
    Jump = 4,
    Blocked = 5,  ///< bars skills; no command leads to it
    Magic = 6,
    Attack = 7,
    Sit = 8,
    Hurt = 9,
    Death = 10,
    Idle = 12,
    BlurAttack = 14,
    ThiefSkill = 15,
    RunAttack = 18,
    ManyAttack = 19,
    JumpAttack = 20,
    Revive = 21,  ///< lies dead until the server revives it
    Drag = 25,
};

/// The animation that a character's picture plays.
enum class NpcAction : int {
    FightStand = 0,
    Stand = 1,
    StandIdle = 2,
    FightWalk = 3,
    Walk = 4,
    FightRun = 5,
    Run = 6,
    Hurt = 7,
    Death = 8,
    Attack1 = 9,
    Attack2 = 10,
    Magic = 11,
    Sit = 12,
    Jump = 13,
    None = 14,  ///< as a skill's animation: the character keeps its own, and the skill takes no time
};

/// The pool that a skill costs.
enum class NPCATTRIB : int { Mana = 0, Stamina = 1, Life = 2 };

/// The gravest running normal state, by which the body is tinted.
enum class NpcStateGraphic : int { None = 0, Frozen = 1, Stunned = 2, Poisoned = 3, Burning = 4, Confused = 5 };

/// Keys of a character's info strings.
enum class NpcInfo : int { ActionScript = 1, OwnerName = 6, StallText = 8, CurrentScript = 10 };

/// Index into the arrays of resistances. This is not the order of the series.
enum Element : int { kElementFire, kElementCold, kElementPoison, kElementLighting, kElementPhysics, kElementCount };

// Template rows of player characters, which stand in no table.
inline constexpr int kMalePlayerRow = -1;
inline constexpr int kFemalePlayerRow = -2;
