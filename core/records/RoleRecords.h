#pragma once

#include <array>
#include <cstdint>
#include <string>

// What the windows show of a character. Texts are in the game's encoding unless said otherwise.

struct KUiRoleBaseData {
    std::string name;  ///< at most 31 bytes; empty when the character is not in view
    std::string title;
    std::string rankText;
    int faction = -1;         ///< only of the own character
    int tongUnion = -1;       ///< the client knows of no unions of guilds
    int rankingPosition = 0;  ///< below 1: not ranked
    int pkValue = 0;
    int fortune = 0;
    int rebirthCount = 0;
    int rebirthFigure = 0;    ///< the eighth word of its player's rebirth record
    uint32_t tongNameId = 0;  ///< only of the own character
};

struct KUiRoleStatusData {
    int maxLife = 0, life = 0;
    int maxMana = 0, mana = 0;
    int maxStamina = 0, stamina = 0;
    int maxGauge = 0;
    int experience = 0, nextLevelExperience = 0;  ///< within the present level
    bool runs = false;                            ///< else it walks, when it moves
    bool sits = false;
    uint32_t extraGameTime = 0;
};

struct KUiRoleAttributeData {
    static constexpr int kNoSkill = INT32_MAX;

    /// What the skill on one attack button does.
    struct Attack {
        int minDamage = 0, maxDamage = 0;
        int attackRating = 0;  ///< or kNoSkill
    };
    /// Such as "60%", or "75%+4%" beyond the maximum.
    struct Resistances {
        std::string physics, cold, lighting, fire, poison;
    };

    int money = 0;  ///< in the bag
    int coins = 0;
    int level = 0;
    std::string seriesName;  ///< from the dictionary of the interface
    int attributePoints = 0;
    int strength = 0, dexterity = 0, vitality = 0, energy = 0;
    Attack left, right;
    int runSpeed = 0, attackSpeed = 0, castSpeed = 0;
    Resistances resistances;
    int pkValue = 0;
    int repute = 0, fortune = 0;
    int rebirthCount = 0;
    int rankingPosition = 0;  ///< below 1: not ranked
    int enhancedHitRate = 0, blockRate = 0;
    int rankByte = 0;
    int honour = 0;
};

struct KUiLeadership {
    int level = 0;
    int experience = 0, nextLevelExperience = 0;
};

inline constexpr int kMeridians = 8, kMeridianPoints = 16;

/// The two figures at the head of the meridian page. No message tells them, so they are 0.
using KUiMeridianLevels = std::array<int, 2>;

struct KUiMeridianData {
    int level = 0;
    std::array<bool, kMeridianPoints> lit{};
    bool beyondLastPoint = false;
    KUiMeridianLevels levels{};
};

/// Nothing calls this yet: a point of a meridian, as its page explains it.
struct KUiMeridianPointText {
    std::string name;  ///< at most 31 bytes
    std::string text;  ///< effect, costs and chance, in lines
    int cost = 0, secondCost = 0;
    int chance = 0;  ///< percent
};

/// The four values that the activity guide keeps with the player, in the order of its record.
enum class ActivityValue { First, Second, Third, Fourth };

struct KUiActivityTimeInfo {
    std::string text;            ///< a label, hours and minutes
    int hours = 0, minutes = 0;  ///< in the world, since the start of the core
    int level = 0;
    std::array<int, 4> values{};  ///< by ActivityValue
};
