#pragma once

#include "sample/server/game/Point.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace practice {

enum class BeingKind : uint8_t { Monster = 0, Player = 1, Person = 3, ShowCreature = 4 };

/// How fast somebody is. Speeds are map pixels a step.
struct Gait {
    int walkSpeed = 0, runSpeed = 0;
    Steps attack = 0, cast = 0, hurt = 0;
};

/// Anybody but a player: a row of the game's "npcs.txt", and of a monster also its row of our "monsters.txt".
struct Figure {
    std::string key;  ///< as the tables of places call it
    std::string name;
    int templateId = 0;
    BeingKind kind{};
    uint8_t camp = 0, series = 0;
    Gait gait;
    int level = 1, life = 1;
    int goldenType = 0;
    int skill = 0;
    int experience = 0;  ///< for who kills it
    int notices = 0;     ///< attacks a player who comes so near; 0: only who attacks it
};

struct Range {
    int least = 0, most = 0;
};

/// What a skill does beside hurting, in the words of "damage.txt".
enum class Effect { None, Freeze, Poison, Stun, Shield, Steal };

/// A skill: its row of the game's tables, and what it does by our "damage.txt".
struct Skill {
    enum class Pool { Mana = 0, Stamina = 1, Life = 2 };
    enum class Form { Plain, Jump, JumpAttack, ManyAttack, Passive, Aura };

    int id = 0;
    int mostLevel = 1;
    Form form = Form::Plain;
    bool isPhysical = false;  ///< takes the time of an attack, not of a cast
    int reach = 0;
    Pool pool = Pool::Mana;
    int cost = 0;
    int blows = 1;  ///< of a many attack, each taking `blowTime`
    Steps blowTime = 0;
    uint8_t graphic = 0;  ///< seen on who is under its state

    Range damage;
    int perLevel = 0;       ///< more damage for each level of the caster, or of the skill if that is higher
    int weaponPercent = 0;  ///< of the weapon's damage, added
    int radius = 0;         ///< hurts all enemies so near to its aim; 0: only its target
    bool isAroundCaster = false;
    int heavyChance = 0;  ///< in 100; a heavy blow breaks a cast...
    int knockBack = 0;    ///< ...and throws so far
    Effect effect = Effect::None;
    int effectChance = 0;
    Steps effectTime = 0;
    int effectValue = 0;      ///< poison: damage a second; shield: percent kept off; steal: most money
    int effectAttribute = 0;  ///< that a shield raises by its value in the client's character sheet
};

/// Players of one series.
struct Growth {
    int strength = 0, dexterity = 0, vitality = 0, energy = 0, stamina = 0;  // at the first level
    int lifePerLevel = 0, manaPerLevel = 0, staminaPerLevel = 0;
};

/// What the server knows of characters, skills and levels.
struct GameTables {
    explicit GameTables(const std::string& world);  ///< throws when a table is missing

    const Figure& FigureOf(std::string_view key) const;  ///< throws when there is none

    std::vector<Figure> figures;
    std::map<int, Skill> skills;
    Gait playerGait;
    std::array<Growth, 5> growth;
    std::vector<int> experience;  ///< that each level takes, from the first; there is no level beyond
};

}  // namespace practice
