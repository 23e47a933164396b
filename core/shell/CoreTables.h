#pragma once

#include "base/common/KTimer.h"
#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"

#include <array>
#include <memory>
#include <string>

class KLuaScript;

// What the start-up reads for everybody. A table whose file is missing is empty.

extern KTimer timerStart;  ///< the time of the logic frames; each game scene starts it anew

extern KIniFile g_GameSetTing;
extern int nExpSkillIdx, nLuckySkillIdx, nKangkillIdx, nYaoPinSkillIdx;  ///< skills that stand for the icons of boosts
extern int nGameVersion;

extern KTabFile g_ObjChangeName;  ///< other names of ground objects
extern KTabFile g_ForbitMap;      ///< restrictions: each column is a list of its own
extern KTabFile g_Meridian;
extern KTabFile g_PlayerTitle;
extern KIniFile g_NpcMapDropRate;  ///< the map list
extern KTabFile g_OrdinSkillsSetting;
extern KTabFile g_MisslesSetting;
extern KTabFile g_NpcSetting;
extern KTabFile g_ClientWeaponSkillTabFile;
extern KTabFile g_NpcKindFile;
extern std::unique_ptr<KLuaScript> g_pNpcLevelScript;  ///< null when it did not load
extern KTabFile g_StringResourseTabFile;
extern KTabFile g_RankTabSetting;
extern KTabFile g_CompAtlas, g_CompEquip;  ///< crafting
extern KTabFile g_GetMsg;                  ///< hints for beginners
extern KIniFile g_MapTraffic;
extern KIniFile g_GoldItemSuit;

// The skill of the plain attack, by the weapon's particular type; 0: none.
inline constexpr int kWeaponTypes = 100;
extern std::array<int, kWeaponTypes> g_nMeleeWeaponSkill, g_nRangeWeaponSkill;
extern int g_nHandSkill;  ///< without a weapon

// Texts by their number; empty when there is none.
std::string g_GetStringRes(int id);
std::string RankText(int rankId);
