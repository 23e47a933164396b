#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

class KITabFile;

enum class eMissleStatus : int {
    Wait = 0,
    Fly = 1,
    Vanish = 2,
    Collide = 3,  ///< has a sprite and a sound, but no missile is ever in it
};
inline constexpr int kMissleStates = 4;

/// The rule of flight. With any other number a missile stays where it is.
enum class MissleMoveKind : int {
    Stand = 0,
    Line = 1,
    Circle = 3,  ///< around its launcher
    Spiral = 4,
    Follow = 5,
    Thrown = 7,
    SingleLine = 8,  ///< never homes
    Boomerang = 100,
};

/// What is seen and heard of a missile in one of its states.
struct MissleStateRecord {
    std::string sprite, sound;
    uint32_t spriteId = 0;  ///< g_FileName2Id of the sprite's name
    int frames = 0, directions = 0;
    int interval = 0;  ///< logic frames for each frame of the sprite

    /// `info`: frames, directions and interval, as in "64,16,2".
    static MissleStateRecord From(std::string_view sprite, std::string_view info, std::string_view sound);

    int EffectFrames() const;  ///< logic frames that one direction of the sprite takes to play
};

/// The figures of a missile, named by the titles of the missile table. Each missile has a copy of its template's, which its
/// skill and its flight change.
struct MissleRules {
    MissleMoveKind MoveKind = MissleMoveKind::Stand;
    int FollowKind = 0;  ///< not 0: it homes on its target
    int LifeTime = 0;    ///< the value of its life counter at which it ends
    int Speed = 0;       ///< pixels a frame
    int FineHeight = 0;  ///< 1/1024 pixel, as are the next two
    int Zspeed = 0, Zacc = 0;
    int Param1 = 0;       ///< of circle and spiral: 0 turns the angle down, else up
    int Param2 = 0;       ///< the same: 0 keeps it with its launcher
    int CollidRange = 0;  ///< cells around it in which it hits; 1: only the nearest character
    int DmgRange = 0;     ///< cells across, in which a hit marks characters
    int HitCount = 0;     ///< most characters that one hit marks; below 1: all
    bool ColVanish = false;
    bool AutoExplode = false;  ///< it marks characters when it lands or its life ends
    uint16_t LightRadius = 50;

    // Only the server heeds these.
    int Param3 = 0, MissRate = 0, DmgInterval = 0;
    bool CanColFriend = false, CanSlow = false, IsRangeDmg = false;
};

/// One row of the missile table. Loaded at start-up and never changed: missiles refer to it.
struct MissleTemplate {
    int id = 0;  ///< 0: no row has filled it
    std::string MissleName;
    int ResponseSkill = 0;
    MissleRules rules;

    std::array<std::array<MissleStateRecord, kMissleStates>, 2> states;  ///< sets A and B, each by eMissleStatus
    bool MultiShow = false;  ///< half of its missiles, by chance, have the sets swapped
    bool LoopPlay = false;   ///< the flight's animation repeats; else it is stretched over the flight
    bool SubLoop = false;    ///< only the frames from SubStart to before SubStop repeat
    int SubStart = 0, SubStop = 0;
    bool ColFollowTarget = false;  ///< not heeded: the effect of a hit always follows its character
    int RedLum = 255, GreenLum = 255, BlueLum = 255;

    bool GetInfoFromTabFile(const KITabFile&, int row);
};

inline constexpr int kMaxMissleTemplate = 1000;
constexpr bool IsMissleTemplateId(int id) { return id > 0 && id < kMaxMissleTemplate; }
extern std::array<MissleTemplate, kMaxMissleTemplate> g_MisslesLib;  ///< by id

/// Fills g_MisslesLib from the missile table. Of two rows with one id the later holds.
void LoadMissleTemplates(const KITabFile&);
