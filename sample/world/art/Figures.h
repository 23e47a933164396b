#pragma once

#include "sample/world/art/Clip.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// Who there is to be seen and how they move: the list from which both the sprites and their tables are made.

inline const std::string kFigurePack = "figures.pak";

/// Something that a figure can be seen doing. It has a sprite for each part.
struct Move {
    std::string name;
    std::string art;       ///< the art's action
    std::string sound;     ///< the end of a name in the art's sounds: "hit" for "goblin_hit"
    size_t longest = 100;  ///< frames
};
inline const Move kStand{"stand", "stance"}, kRun{"run", "run"}, kHurt{"hurt", "hit", "hit"}, kDie{"die", "die", "die"},
    kSwing{"swing", "swing", "phys"}, kShoot{"shoot", "shoot"}, kCast{"cast", "cast"}, kSit{"sit", "die", "", 3};

/// What the client asks a figure to do, in the order of its numbers.
struct Doing {
    std::string_view name;
    const Move* move;

    const Move& With(bool bow) const { return bow && move == &kSwing ? kShoot : *move; }
};
inline constexpr Doing kDoings[] = {
    {"FightStand", &kStand}, {"Stand", &kStand}, {"StandIdle", &kStand}, {"FightWalk", &kRun}, {"Walk", &kRun},
    {"FightRun", &kRun},     {"Run", &kRun},     {"Hurt", &kHurt},       {"Death", &kDie},     {"Attack1", &kSwing},
    {"Attack2", &kSwing},    {"Magic", &kCast},  {"Sit", &kSit},         {"Jump", &kSwing},
};

struct MoveSize {
    int directions, frames;  ///< frames in each direction
};
MoveSize SizeOf(const std::string& art, const Move& move);
Clip ClipOf(const std::vector<std::string>& layers, const Move& move, double scale = kFigureScale);

// --- People and monsters: one sprite a move ---

struct Creature {
    std::string kind;   ///< the column NpcResType of "npcs.txt"
    std::string art;    ///< the animation
    std::string voice;  ///< the beginning of its sounds' names
    int shadow;         ///< radius
    double scale = kFigureScale;
    bool bow = false;

    bool IsPerson() const { return art.starts_with("npcs/"); }
    const Move& MoveFor(const Doing& doing) const { return IsPerson() ? kStand : doing.With(bow); }
    std::string Folder() const { return "spr\\npcres\\" + kind; }
};

/// The client finds a kind by the beginning of its name: "goblin" must stand before "goblin_elite".
inline const Creature kCreatures[] = {
    {"elder", "npcs/guild_man1", "", 24},
    {"healer", "npcs/peasant_woman1", "", 24},
    {"grocer", "npcs/peasant_woman2", "", 24},
    {"ferryman", "npcs/peasant_man1", "", 24},
    {"guide", "npcs/wandering_trader1", "", 26},
    {"clerk", "npcs/wandering_trader2", "", 26},
    {"keeper", "npcs/guild_man2", "", 24},
    {"smith", "npcs/peasant_man2", "", 24},
    {"goblin", "enemies/goblin", "goblin", 24},
    {"goblin_elite", "enemies/goblin_elite", "goblin", 28},
    {"antlion", "enemies/antlion", "antlion", 40},
    {.kind = "wyvern", .art = "enemies/wyvern", .shadow = 24, .scale = 0.7},
    {.kind = "skeleton_archer", .art = "enemies/skeleton_archer", .voice = "skeleton", .shadow = 26, .bow = true},
    {"zombie", "enemies/zombie", "zombie", 24},
    {"minotaur", "enemies/minotaur", "minotaur", 40},
};

// --- Players: a sprite for each part, look and action ---

struct Hero {
    std::string kind;
    std::string sex;   ///< as the art names it
    std::string hair;  ///< the art of the bare head

    std::string Art(const std::string& layer) const { return "avatar/" + sex + "/" + layer; }
    std::string Folder() const { return "spr\\npcres\\" + sex; }
};
inline const Hero kHeroes[] = {{"MainMan", "male", "head_short"}, {"MainLady", "female", "head_long"}};

struct HeroPart {
    std::string name;
    int number;         ///< among the client's 24
    std::string layer;  ///< as the art's order of drawing names it
    /// By look (sample::LookId) the art's animations, the lowest first. None: that look leaves the part empty.
    std::vector<std::vector<std::string>> looks;
};
std::vector<HeroPart> PartsOf(const Hero& hero);  ///< but for the mount
inline constexpr int kMountPart = 12, kMountFrames = 6;

struct HeroAction {
    const Move* move;
    bool riding = false;

    std::string Name() const { return (riding ? "ride_" : "") + move->name; }
    std::string File(const HeroPart& part, size_t look) const;
    std::string ShadowFile() const { return "shadow_" + Name() + ".spr"; }
};
inline constexpr HeroAction kHeroActions[] = {
    {&kStand}, {&kRun},         {&kHurt},       {&kDie},         {&kSwing},       {&kShoot},      {&kCast},
    {&kSit},   {&kStand, true}, {&kHurt, true}, {&kSwing, true}, {&kShoot, true}, {&kCast, true},
};
inline const std::string kMountFile = "cloud.spr";
