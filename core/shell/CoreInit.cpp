#include "core/shell/CoreInit.h"

#include "base/common/KRandom.h"
#include "base/script/ScriptSet.h"
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/NpcNames.h"
#include "base/text/Translate.h"
#include "core/FreshAtStart.h"
#include "core/bridge/CoreBridge.h"
#include "core/item/KItemChangeRes.h"
#include "core/item/KItemGenerator.h"
#include "core/item/KItemSet.h"
#include "core/item/KMagicDesc.h"
#include "core/npc/KNpcGold.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/npc/missile/MissleTemplate.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/ports/NpcPicturePort.h"
#include "core/ports/PlacePort.h"
#include "core/ports/SoundPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/script/GameScriptFuns.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KFaction.h"
#include "core/shell/KGameglobalSet.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Alert.h"
#include "net/BridgePort.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "net/ServerList.h"

#include <cstdlib>
#include <ctime>
#include <utility>

namespace {

const FreshAtStart l_fresh(strCoreInfo, strNpcInfo);

void AlertUnless(bool loaded, const char* text, const char* title) {
    if (!loaded) engine::alert(text, title);
}

/// Shows only over the game scene, so not at the first start.
void BoxUnless(bool loaded, const char* text, const char* title) {
    if (!loaded) ccMessageBox_new(text, title);
}

CGameClient* l_client = nullptr;  // no smart pointer: see g_EndCore

/// The core does not hear of the logout: when it starts again its state is fresh already.
void StopNetwork() {
    static BridgePort nobody;
    g_pBridge = &nobody;
    g_pClient = nullptr;
    delete std::exchange(l_client, nullptr);
}

void StartNetwork() {
    StopNetwork();
    g_pClient = l_client = new CGameClient;
    ConnectCoreBridge();
    g_TakeGameMessage = KProtocolProcess::ProcessNetMsg;
    ServerListConfig::Load("Settings/ServerList.ini");
}

void LoadGameSettings() {
    g_GameSetTing.Load("\\update10\\gamesetting.ini");
    _gameGlobalSet.Init();
    nExpSkillIdx = g_GameSetTing.GetInteger("SkillsIcon", "ExpSkillIdx");
    nLuckySkillIdx = g_GameSetTing.GetInteger("SkillsIcon", "LuckySkillIdx");
    nKangkillIdx = g_GameSetTing.GetInteger("SkillsIcon", "KangkillIdx");
    nYaoPinSkillIdx = g_GameSetTing.GetInteger("SkillsIcon", "YaoPinSkillIdx");
    nGameVersion = g_GameSetTing.GetInteger("Gameconfig", "GameVersion", 1);
}

void LoadTexts() {
    AlertUnless(g_ObjChangeName.Load("\\settings\\vn\\ObjData.txt"), "load vn-ObjData.txt Error", "Warning");
    if (_clientlanguage != 1) strNpcInfo.Load();
    strCoreInfo.Load();
}

void InitItems() {
    ItemSet.Init();
    ItemGen.Init(kItemTableVersion);
    g_MagicDesc.Init();
    g_ItemChangeRes.Init();
}

void LoadRules() {
    AlertUnless(g_ForbitMap.Load("\\Settings\\ForbititMap.txt"), "load ForbitMap Error", "ForbitMap");
    AlertUnless(g_Meridian.Load("\\Settings\\meridian\\meridian_level.txt"), "load JinMai Error", "JinMai");
    g_PlayerTitle.Load("\\Settings\\playertitle.txt");
    g_NpcMapDropRate.Load("\\Settings\\mapList.ini");
}

void InitSets() {
    g_NpcGoldTemplate.Init();
    NpcSet.Init();
    ObjSet.Init();
    MissleSet.Init();
}

void InitScripts() {
    g_ScriptFunctions = GameScriptFuns;
    g_IniScriptEngine("\\Ui", false, true);
}

void InitSkills() {
    AlertUnless(g_OrdinSkillsSetting.Load("\\settings\\Skills.txt"), "load skills error.", "skills");
    g_MisslesSetting.Load("\\settings\\Missles.txt");
    AlertUnless(g_NpcSetting.Load("\\settings\\Npcs.txt"), "load npcs error.", "npcs");
    BoxUnless(g_SkillManager.Init(), "load filed.", "SkillManager");
    BoxUnless(g_ClientWeaponSkillTabFile.Load("\\settings\\ClientWeaponSkill.txt"), "load filed..", "ClientWeapon");
    LoadMissleTemplates(g_MisslesSetting);
}

void InitNpcSetting() {
    AlertUnless(g_NpcKindFile.Load("\\settings\\npcres\\NpcResKind.txt"), "[NpcKind]CAN NOT LOAD.", "NpcKind");
    auto script = std::make_unique<KLuaScript>();
    if (script->Init() && script->Load("\\script\\npclevelscript\\npclevelscript.lua"))
        g_pNpcLevelScript = std::move(script);
    AlertUnless(g_pNpcLevelScript != nullptr, "[NpcLevel]CAN NOT LOAD.", "InitNpcSetting");
    AlertUnless(g_pNpcPicture->InitResList(), "[NpcResList]CAN NOT LOAD.", "NpcResList");
}

void InitPlayer() {
    BoxUnless(g_StringResourseTabFile.Load("\\settings\\StringResource.txt"), "[TASK]CAN NOT LOAD.", "TASK");
    BoxUnless(g_RankTabSetting.Load("\\settings\\RankSetting.txt"), "[RANK]CAN NOT LOAD.", "RANK");
    AlertUnless(PlayerSet.Init(), "Init PlayerSet Error", "PlayerSet");
}

void LoadWindowTables() {
    g_CompAtlas.Load("\\Settings\\item\\atlas_compound.txt");
    g_GetMsg.Load("\\Settings\\EducationMessage.txt");
    g_CompEquip.Load("\\Settings\\item\\other_compound.txt");
    g_MapTraffic.Load("\\settings\\MapTraffic.ini");
    g_GoldItemSuit.Load("\\settings\\itemGoldItemSuit.ini");
}

/// Rows of: the kind of weapon, its detail type, and the skill of its plain attack.
void LoadWeaponSkills() {
    enum { kBareHands = -1, kMelee = 0, kRange = 1 };
    KTabFile table;
    AlertUnless(table.Load(Gbk("\\settings\\武器物理攻击对照表.txt")), "PhysicsSkillIdFile load Error",
                "PhysicsSkillIdFile");
    for (int row = 2; row <= table.GetHeight(); row++) {
        const int kind = table.GetInteger(row, 1, kBareHands), type = table.GetInteger(row, 2, -1);
        const int skill = table.GetInteger(row, 3);
        if (!IsSkillId(skill)) continue;
        if (kind == kBareHands) g_nHandSkill = skill;
        if (type < 0 || type >= kWeaponTypes) continue;
        if (kind == kMelee) g_nMeleeWeaponSkill[type] = skill;
        if (kind == kRange) g_nRangeWeaponSkill[type] = skill;
    }
}

}  // namespace

void g_InitCore() {
    StartStateAfresh(EndOf::Run);
    std::srand(static_cast<unsigned>(std::time(nullptr)));  // for the scripts' NewRandom
    timerStart.Start();
    StartNetwork();

    LoadGameSettings();
    LoadTexts();
    g_RandomSeed(42);
    g_pSound->InitMusic();
    InitItems();
    LoadRules();
    InitSets();
    InitScripts();
    InitSkills();
    InitNpcSetting();
    InitPlayer();
    LoadWindowTables();
    AlertUnless(g_pPlace->Initialize(), "Scene Load Error", "Initialize");
    g_Faction.Init();
    LoadWeaponSkills();
}

void g_ReleaseCore() {
    g_SubWorldSet.Close();
    g_pPlace->ClosePlace();
}

void g_EndCore() {
    g_ReleaseCore();
    StopNetwork();
}
