#include "core/shell/CoreTables.h"

#include "base/script/KLuaScript.h"
#include "core/FreshAtStart.h"

KTimer timerStart;
KIniFile g_GameSetTing, g_NpcMapDropRate, g_MapTraffic, g_GoldItemSuit;
int nExpSkillIdx, nLuckySkillIdx, nKangkillIdx, nYaoPinSkillIdx, nGameVersion = 1;
KTabFile g_ObjChangeName, g_ForbitMap, g_Meridian, g_PlayerTitle, g_OrdinSkillsSetting, g_MisslesSetting, g_NpcSetting;
KTabFile g_ClientWeaponSkillTabFile, g_NpcKindFile, g_StringResourseTabFile, g_RankTabSetting;
KTabFile g_CompAtlas, g_CompEquip, g_GetMsg;
std::unique_ptr<KLuaScript> g_pNpcLevelScript;
std::array<int, kWeaponTypes> g_nMeleeWeaponSkill, g_nRangeWeaponSkill;
int g_nHandSkill;

// The others are replaced when they are loaded.
static const FreshAtStart l_fresh(g_pNpcLevelScript, g_nMeleeWeaponSkill, g_nRangeWeaponSkill, g_nHandSkill);

static std::string NumberedText(const KTabFile& table, int id, std::string_view column) {
    const std::string key = std::to_string(id);
    for (int row = 2; row <= table.GetHeight(); row++)  // FindRow would take "12" for "1"
        if (table.GetValue(row, 1) == key) return table.GetString(row, column);
    return {};
}

std::string g_GetStringRes(int id) { return NumberedText(g_StringResourseTabFile, id, "STRING"); }
std::string RankText(int rankId) { return NumberedText(g_RankTabSetting, rankId, "RANKSTR"); }
