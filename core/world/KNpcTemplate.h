#pragma once

#include "core/npc/NpcEnums.h"

#include <string>
#include <string_view>

class KLuaScript;

/// A row of the character table at one level. Template t stands in the table's row t + 2. Frames are logic frames, speeds map
/// pixels a frame.
struct KNpcTemplate {
    static constexpr int kMaxTemplates = 3000, kMaxLevels = 300;

    std::string name;
    NPCKIND kind = NPCKIND::Fighter;
    NpcCamp camp = NpcCamp::Novice;
    int series = 0;
    int headImage = 0;
    int clientOnly = 0;
    int corpseIndex = 0;
    int deathFrames = 12, walkFrames = 15, standFrames = 15, standFrames1 = 15, runFrames = 15, hurtFrames = 10;
    int walkSpeed = 5, runSpeed = 10;
    int attackSpeed = 20, castSpeed = 20;  ///< the frames that they take
    int life = 100;                        ///< from the level script
    int armorType = 0, helmType = 0, weaponType = 0, horseType = -1, rideHorse = 0;
    std::string actionScript, levelScript;
    int templateId = 0;
    int stature = 0;
    int level = 0;  ///< 0: the row as it stands

    static constexpr int RowOf(int templateId) { return templateId + 2; }

    bool InitNpcBaseData(int id);  ///< false for a negative id
    bool InitNpcLevelData(int id, KLuaScript* script, int newLevel);

    // What a level script answers; 0 when it fails.
    static int GetNpcKeyDataFromScript(KLuaScript* script, const char* key, int level, double p1, double p2, double p3,
                                       int series);

    // Nothing calls these yet.
    /// What a level script answers to a text; 0 when it fails.
    static int GetNpcLevelDataFromScript(KLuaScript* script, const char* key, int level, const std::string& text,
                                         int series);
    static int SkillString2Id(std::string_view skillName);  ///< 0: no such skill
};
