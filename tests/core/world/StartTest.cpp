/*
 * Checks how the core starts, starts again and is released, and what it reads from its tables on
 * the way. The cases build a CoreRig, with a function that fills the game folder where certain
 * files matter, and then look at the global tables and sets. g_InitCore is called by hand where
 * the start itself is under test. The last cases check the series tables and the layout of the
 * ladder snapshot without a rig.
 */
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "core/player/KPlayer.h"
#include "core/ports/NpcPicturePort.h"
#include "core/ports/SoundPort.h"
#include "core/shell/CoreInit.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/KFaction.h"
#include "core/shell/KGameglobalSet.h"
#include "core/shell/KLadder.h"
#include "core/shell/Series.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Alert.h"
#include "net/GamePump.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

TEST(CoreStart, GoesOnWithoutAnyFileAndSaysWhatIsMissing) {
    struct NoPlace : PlacePort {
        bool Initialize() override { return false; }
    };
    struct NoFigures : NpcPicturePort {
        bool InitResList() override { return false; }
    };
    CoreRig rig;
    rig.Plug<NoPlace>(g_pPlace);
    rig.Plug<NoFigures>(g_pNpcPicture);
    const auto& scene = rig.Plug<RecordingGameWorld>(g_pGameWorld);
    const GameFolder empty;
    // Drops the alerts recorded so far, so that the titles below belong to this start alone.
    engine::alerts().clear();
    g_InitCore();

    std::string titles;
    for (const auto& alert : engine::alerts().recorded()) titles += alert.title + " ";
    // The order of the titles is the order in which the parts report. A failed part must not stop
    // the later ones, and afterwards the world can still be entered and stepped.
    EXPECT_EQ(titles,
              "Warning ForbitMap JinMai skills npcs NpcKind InitNpcSetting NpcResList PlayerSet Initialize "
              "PhysicsSkillIdFile ");
    EXPECT_EQ(scene.boxes, (std::vector<std::string>{"m_BPTLib() error!", "load filed.", "load filed..",
                                                     "[TASK]CAN NOT LOAD.", "[RANK]CAN NOT LOAD."}));
    EXPECT_EQ(strCoreInfo["MSG_TEAM_SEND_INVITE"], "");
    rig.EnterWorld();
    rig.Step(3);
}

TEST(CoreStart, AgainStartsAllAfresh) {
    CoreRig rig(AddObjectTable);
    rig.EnterWorld();
    rig.Meet();
    ObjSet.ClientAdd({.dataId = kSword, .point = kHome});
    rig.Step(5);

    g_InitCore();
    EXPECT_FALSE(SubWorld.IsLoaded());
    // Counts and indices are added up, so one sum checks that NPCs, objects, the own character and
    // the first object slot are all cleared.
    EXPECT_EQ(NpcSet.GetCount() + ObjSet.GetCount() + OwnNpcIndex() + Object_[1].m_nIndex, 0);
    EXPECT_EQ(g_pCoreShell->GetSubGameTime(), 0u);

    // The first byte is the message id and the second the map. That the map id becomes 2 shows
    // that g_InitCore has connected the pump.
    const uint8_t world[14] = {73, 2};  // the network pump reaches the core
    g_TakeGameMessage(world);
    EXPECT_EQ(SubWorld.m_nMapId, 2);
}

TEST(CoreStart, LeavingTheGameEmptiesTheWorldAndKeepsTheTables) {
    struct Music : SoundPort {
        int map = 0;
        bool fighting = false;
        void PlayMusic(int mapId, uint32_t, bool fights) override { map = mapId, fighting = fights; }
        void StopMusic() override { map = 0; }
    };
    CoreRig rig(AddObjectTable);
    const auto& music = rig.Plug<Music>(g_pSound);
    rig.EnterWorld({.map = 2});
    rig.Meet();
    ObjSet.ClientAdd({.dataId = kSword, .point = kHome});
    rig.Step();
    EXPECT_TRUE(music.map == 2 && music.fighting);
    EXPECT_EQ(g_SubWorldSet.SearchWorld(2), 0);
    EXPECT_EQ(g_SubWorldSet.SearchWorld(1), -1);

    g_ReleaseCore();
    EXPECT_EQ(music.map, 0);
    EXPECT_EQ(NpcSet.GetCount() + ObjSet.GetCount() + OwnNpcIndex(), 0);
    // A released world is not found under -1 either, so an empty slot cannot pass for a map.
    EXPECT_EQ(g_SubWorldSet.SearchWorld(-1), -1);

    const uint32_t frame = SubWorld.m_dwFrame;
    rig.Step(2);  // without a map only the loops are counted
    EXPECT_EQ(SubWorld.m_dwFrame, frame);
    // One step before the release and two after it make 3, while the frame of the world stands
    // still.
    EXPECT_EQ(g_pCoreShell->GetSubGameTime(), 3u);

    rig.EnterWorld();
    // The life of 300 at level 3 is worked out after the release with no new start in between, so
    // the NPC tables must have survived.
    EXPECT_EQ(Npc[rig.Meet({.level = 3})].m_nBaseLifeMax, 300);
}

TEST(CoreStart, GameSettings) {
    // 10 and 20 are taken as they stand, while 600 and 500 come out as 50 and 500000.
    for (const auto& [rate, expected] : {std::pair{"10,20", std::array{10, 20}}, {"600,500", {50, 500000}}}) {
        const CoreRig rig([&](GameFolder& folder) {
            folder.AddLoose("update10/gamesetting.ini",
                            std::string("[SYSTEM]\nNpcAttackSpeed=80,90\nItemDropRate=") + rate +
                                "\n[SKILLSET]\nSeriesTrimParam5=7\n[SkillsIcon]\nLuckySkillIdx=451\n"
                                "[Gameconfig]\nattackRadius=300\n");
        });
        EXPECT_EQ(_gameGlobalSet.itemDropRate, expected);
        EXPECT_EQ(_gameGlobalSet.npcAttackSpeed, (std::array{80, 90}));
        // The file sets the fifth value alone; the other four keep 1.
        EXPECT_EQ(_gameGlobalSet.seriesTrimParam, (std::array{1, 1, 1, 1, 7}));
        EXPECT_EQ(_gameGlobalSet.attackRadius, 300);
        EXPECT_EQ(nLuckySkillIdx, 451);
    }
    // A start without the file goes back to 400 and 0, so nothing is left of the 300 and 451 read
    // before.
    const CoreRig withoutFile;
    EXPECT_EQ(_gameGlobalSet.attackRadius, 400);
    EXPECT_EQ(nLuckySkillIdx, 0);
}

TEST(CoreStart, WeaponSkillsTakeOnlyWhatFits) {
    const CoreRig rig([](GameFolder& folder) {
        PackWriter pack;
        // The row without kind and type gives the hand skill 53. Kind 0 fills the melee table and
        // kind 1 the range table. The other rows break one limit each: type 100 and -1, skill
        // 2000, kind 2. Type 99 and skill 1999 still fit.
        pack.Add(Gbk("\\settings\\武器物理攻击对照表.txt"),
                 "Kind\tType\tSkill\n\t\t53\n0\t3\t1\n1\t99\t1999\n1\t100\t7\n0\t4\t2000\n2\t5\t9\n0\t-1\t9\n");
        folder.OpenPacks({pack.Finish()});
    });
    std::array<int, kWeaponTypes> melee{}, range{};
    melee[3] = 1;
    range[99] = 1999;
    EXPECT_EQ(g_nHandSkill, 53);
    EXPECT_EQ(g_nMeleeWeaponSkill, melee);
    EXPECT_EQ(g_nRangeWeaponSkill, range);
}

TEST(CoreStart, TheFactionFileEndsAtTheFirstOddFaction) {
    const struct {
        const char *series, *camp;  // of faction 1
        const char* name;
        int readCamp;
        bool goesOn;
    } rows[] = {
        {"火", "杀手", "Sun", 4, true},
        {"火", "蓝营", "Sun", 7, false},
        {"火", "?", "Sun", 1, false},
        {"?", "邪派", "", 1, false},
    };
    // Faction 2 follows the varied one, so finding Hill tells whether reading went on. An unknown
    // series leaves faction 1 without a name; an odd camp keeps the name but ends the reading
    // after it.
    for (const auto& r : rows) {
        const CoreRig rig([&](GameFolder& folder) {
            PackWriter pack;
            pack.Add(Gbk("\\settings\\faction\\门派设定.ini"),
                     Gbk(std::string("[0]\nSeries=金\nName=Bell\nCamp=中立\n[1]\nName=Sun\nSeries=") + r.series +
                         "\nCamp=" + r.camp + "\n[2]\nSeries=土\nName=Hill\nCamp=邪派\n"));
            folder.OpenPacks({pack.Finish()});
        });
        EXPECT_EQ(g_Faction.GetCamp(g_Faction.GetID(0, "Bell")), 3);
        EXPECT_EQ(g_Faction.GetName(1), r.name) << r.camp;
        EXPECT_EQ(g_Faction.GetCamp(1), r.readCamp) << r.camp;
        EXPECT_EQ(g_Faction.GetID(4, "Hill"), r.goesOn ? 2 : -1) << r.camp;
    }
    // These use what the last row left in g_Faction, and check numbers outside the range and an
    // empty name.
    EXPECT_EQ(g_Faction.GetID(5, "Bell"), -1);
    EXPECT_EQ(g_Faction.GetID(0, ""), -1);
    EXPECT_EQ(g_Faction.GetID(3, 1), 7);
    EXPECT_EQ(g_Faction.GetCamp(11), -1);
}

TEST(CoreStart, NumberedTextsGoByTheWholeNumber) {
    const CoreRig rig([](GameFolder& folder) {
        // 12 stands before 1, and 30 is there without a 3, so a search that compared just the
        // beginning would give "twelve" for 1 and "thirty" for 3.
        folder.AddLoose("settings/stringresource.txt", "ID\tSTRING\n12\ttwelve\n1\tone\n30\tthirty\n");
    });
    EXPECT_EQ(g_GetStringRes(1), "one");
    EXPECT_EQ(g_GetStringRes(3), "");
}

TEST(Series, TheSecondTablesUndoTheFirst) {
    for (int series = 0; series < kSeriesCount; series++) {
        EXPECT_EQ(g_nAccrueSeries[g_nAccruedSeries[series]], series);
        EXPECT_EQ(g_nConquerSeries[g_nConqueredSeries[series]], series);
    }
}

TEST(KLadder, ListsAndFiguresByNumber) {
    std::vector<uint8_t> snapshot(KLadder::kSize);
    // Lists are 250 bytes apart, but not in the order of their numbers: 2 comes first, then 1,
    // then 3. The first byte of each is marked with its number.
    const std::pair<unsigned, size_t> lists[] = {{1, 250},   {2, 0},     {3, 500},  {13, 6500},
                                                 {23, 9000}, {27, 3000}, {37, 5500}};
    for (const auto& [number, offset] : lists) snapshot[offset] = number;
    // The figures take 4 bytes each in tables 56 bytes apart, and the first entry belongs to -1.
    // Faction 0 is thus at byte 4 and faction 9 at (9 + 1) * 4 = 40; -2 lies before the table and
    // gives 0.
    snapshot[10000] = 5, snapshot[10056 + 4] = 6, snapshot[10112 + 40] = 7;

    KLadder ladder;
    EXPECT_FALSE(ladder.Init(std::span(snapshot).first(100)));
    ASSERT_TRUE(ladder.Init(snapshot));
    for (const auto& [number, offset] : lists) EXPECT_EQ(ladder.GetTopTen(number)[0], number);
    for (const unsigned none : {0, 12, 24, 38}) EXPECT_TRUE(ladder.GetTopTen(none).empty());
    EXPECT_TRUE(ladder.TopTenFacRich(10).empty());
    EXPECT_EQ(ladder.GetFacMemberCount(-1), 5);
    EXPECT_EQ(ladder.GetFacMoneyPercent(0), 6);
    EXPECT_EQ(ladder.GetFacMasterHandPercent(9), 7);
    EXPECT_EQ(ladder.GetFacMemberCount(-2), 0);
}
