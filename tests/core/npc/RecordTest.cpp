/*
 * Checks how a character's record is filled from the tables, emptied for reuse, found by its id
 * and changed by a gold type. Most tests hand small tables to an NpcRig and compare the fields of
 * the resulting record with values worked out from them. Two tests feed in extreme numbers and ask
 * only that the characters stay placed and the world keeps running. The direction tables, on which
 * movement and painting rest, are recomputed here from the circle.
 */
#include "base/text/Literals.h"
#include "core/npc/Directions.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"
#include "tests/core/npc/NpcRig.h"

#include <cmath>
#include <numbers>

TEST(Directions, TablesAreTheTruncatedCircle) {
    for (int dir = 0; dir < kDirections; dir++) {
        const double angle = 2 * std::numbers::pi * dir / kDirections;
        // g_nSin holds the vertical part and g_nCos the horizontal one, with y growing downwards:
        // direction 0 is (0, 1024), straight down, and 16 is (-1024, 0), to the left. The cast
        // cuts towards zero, so 24 gives -724 for both.
        EXPECT_EQ(g_nSin[dir], static_cast<int>(1024 * std::cos(angle))) << dir;
        EXPECT_EQ(g_nCos[dir], static_cast<int>(-1024 * std::sin(angle))) << dir;
        EXPECT_EQ(g_GetNewDirIndex(g_nCos[dir], g_nSin[dir]), dir);
    }
    // A vector without length has no direction. The next one does not fit into 32 bits, so the
    // index must be computed with wider numbers.
    EXPECT_EQ(g_GetNewDirIndex(0, 0), -1);
    EXPECT_EQ(g_GetNewDirIndex(4'000'000'000, -4'000'000'000), 40);
}

TEST(KNpcLoad, AMonsterComesFromItsRowAndLevel) {
    NpcRig rig([](GameFolder& files) { files.AddLoose("settings/maplist.ini", "[List]\n1=town\n1_IsCreat=1\n"); });
    const KNpc& goblin = Npc[NpcSet.AddServerNpcA(TemplateWord(0, 7), {5400, 10700})];
    EXPECT_EQ(goblin.m_szName, "goblin");
    EXPECT_EQ(goblin.m_cCurrentCamp, NpcCamp::Monster);
    // LifeParam1 is 100 in the goblin's row, and level 7 multiplies it.
    EXPECT_EQ(goblin.m_nCurLife, 700);
    EXPECT_EQ(goblin.m_nCurLifeMax, 700);
    EXPECT_EQ(goblin.m_nAIParam[6], 3);
    EXPECT_EQ(goblin.m_nBaseActiveRadius, 12);
    EXPECT_FALSE(goblin.m_cMapScriptFlag);
    EXPECT_TRUE(goblin.m_cMapCreateFlag);
    EXPECT_EQ(rig.pictures.Of(goblin).kind, "goblin");

    const KNpc& elder = Npc[NpcSet.AddServerNpcA(TemplateWord(1, 0), {5400, 10700})];
    // Level 0 in the template word is raised to 1.
    EXPECT_EQ(elder.m_nLevel, 1);
    EXPECT_EQ(elder.m_nAIParam[6], 12) << "a flyer's mode is its height";
    EXPECT_EQ(elder.m_szResKind, "enemy003");

    // The elder's row names no look. Without a list it gets enemy003, and once a list is loaded
    // the next character of that row takes its name from there.
    g_NpcKindFile.LoadText(Gbk("人物名称\nvillager\n"));
    EXPECT_EQ(rig.Monster({5400, 10700}, 1).m_szResKind, "villager");
}

TEST(KNpcLoad, PlayersComeFromTheirSex) {
    NpcRig rig;
    const KNpc &he = rig.OtherPlayer(kMalePlayerRow), &she = rig.OtherPlayer(kFemalePlayerRow);
    EXPECT_EQ(std::tuple(he.m_szResKind, he.m_cSex, he.m_nStandFrames), std::tuple("MainMan", 0, 25));
    EXPECT_EQ(std::tuple(she.m_szResKind, she.m_cSex, she.m_nStandFrames), std::tuple("MainLady", 1, 45));
    // A monster cannot become the player's character, and the own one cannot be given to another
    // player.
    EXPECT_FALSE(rig.Monster().SetPlayerIdx(ClientPlayerIndex));
    EXPECT_FALSE(rig.own.SetPlayerIdx(2));
}

TEST(KNpcLoad, ARowWithoutATemplateIsStillRemembered) {
    NpcRig rig;
    KNpc& stranger = rig.Monster();
    stranger.Load(30000, 7);
    EXPECT_EQ(std::tuple(stranger.m_nTemplateRow, stranger.m_nLevel, stranger.m_szResKind),
              std::tuple(30000, 7, "enemy003"));
}

// Fills text, sleep, a state and a skill before the removal, so that whatever survives would show
// in the next character.
TEST(KNpc, AFreedRecordKeepsNothing) {
    NpcRig rig;
    KNpc& first = rig.Monster();
    first.m_InfoStrings[NpcInfo::StallText] = "wares";
    first.SetSleepState(true);
    first.SetStateSkillEffect(kAura, 1, {}, 100, 0);
    rig.Cast(first, kBolt, 5500, 10700);
    rig.Step();
    NpcSet.Remove(first.m_nPoolIndex);

    const KNpc& second = rig.OtherPlayer();
    // The rest proves something only if the pool hands out the same record again.
    ASSERT_EQ(&second, &first);
    EXPECT_TRUE(second.m_bReady);
    EXPECT_FALSE(second.GetstrInfo(NpcInfo::StallText));
    EXPECT_EQ(second.GetMenuState(), MenuState::Normal);
    EXPECT_EQ(second.GetSkillLeftTime(kAura), -1);
    EXPECT_EQ(second.m_SkillList.FindSame(kBolt), 0);
    ExpectCellsInOrder();
}

TEST(KNpc, SearchesItsOwnRegionThenTheNeighboursFromTheSouth) {
    NpcRig rig;
    const auto namesake = [&](MapPoint at) {
        const int index = rig.Monster(at).m_nPoolIndex;
        NpcSet.SetServerId(index, 777);
        return index;
    };
    EXPECT_EQ(rig.own.SearchAroundID(777), 0);
    // The namesakes all stay, so each new one must be found ahead of those before it. They are
    // therefore set down in reverse order of the search, the own region last.
    for (const MapPoint at : {MapPoint{5000, 10752}, {5376, 11300}, {5400, 10752}}) {  // west, south, here
        const int index = namesake(at);
        EXPECT_EQ(rig.own.SearchAroundID(777), index);
    }
}

static void AddGoldTypes(GameFolder& files, const std::string& rows) {
    files.AddLoose("settings/npc/npcgoldtemplate.txt", "Life\tWalkSpeed\tColdResist\tColdResistMax\n" + rows);
}

// One goblin goes through all steps, so each type must first undo the one before. Type 1 gives 100
// * 5 life and 5 + 2 walking speed; type 2 then gives 200 and 6, where piling up would give 1000
// and 8. The resistances of type 1 fall back to 0 because row 2 leaves them empty.
TEST(KNpcGold, OneTypeTakesThePlaceOfAnother) {
    NpcRig rig([](GameFolder& files) { AddGoldTypes(files, "5\t2\t30\t80\n2\t1\n0\n"); });
    KNpc& goblin = rig.Monster();
    const struct {
        int type, reported, life, walk, coldResist, coldMax;
    } steps[] = {
        {1, 1, 500, 7, 30, 80},  //
        {2, 2, 200, 6, 0, 0},    //
        {3, 3, 0, 5, 0, 0},      // a factor of 0...
        {2, 2, 200, 6, 0, 0},    // ...is undone by a fixed value
        {0, 0, 200, 6, 0, 0},    // no type undoes nothing
        {12, 12, 0, 6, 0, 0},    // beyond the table
    };
    for (const auto& step : steps) {
        goblin.m_Gold.SetGoldCurrentType(step.type);
        EXPECT_EQ(std::tuple(goblin.m_Gold.GetGoldType(), goblin.m_nCurLife, goblin.m_nCurWalkSpeed,
                             goblin.m_nCurResist[kElementCold], goblin.m_nCurResistMax[kElementCold]),
                  std::tuple(step.reported, step.life, step.walk, step.coldResist, step.coldMax));
    }
}

TEST(KNpcGold, BearsALongTableOfHugeNumbers) {
    std::string rows;
    for (int row = 0; row < 40; row++) rows += "2147483647\t-2147483648\n";
    NpcRig rig([&](GameFolder& files) { AddGoldTypes(files, rows); });
    // Of the 40 rows only 29 are kept.
    EXPECT_EQ(g_NpcGoldTemplate.GetCount(), 29);

    KNpc& goblin = rig.Monster();
    // Runs over both ends of the table, from -1 to 39, and walks after each type so that the huge
    // speeds are really used.
    for (int type = -1; type < 40; type++) {
        goblin.m_Gold.SetGoldCurrentType(type);
        goblin.SendSerCommand(NPCCMD::Walk, 5500, 10700);
        rig.Step();
    }
    EXPECT_TRUE(goblin.IsPlaced());
}

TEST(KNpcLoad, BearsARowOfAbsurdNumbers) {
    // Each number gets a rig of its own, because the tables are read while the rig is built.
    for (const std::string number : {"0", "-1", "2147483647", "-2147483648"}) {
        NpcRig rig([&](GameFolder& files) {
            std::string titles = "Name", row = "odd";
            for (const char* title : {"WalkSpeed", "RunSpeed", "AttackSpeed", "CastSpeed", "StandFrame", "WalkFrame",
                                      "RunFrame", "DeathFrame", "CorpseIdx", "Stature", "Series", "LifeParam1"}) {
                titles += std::string("\t") + title;
                row += "\t" + number;
            }
            // Takes the place of the rig's own table, so row 0 is now the odd one.
            files.AddLoose("settings/npcs.txt", titles + "\n" + row + "\n");
        });
        KNpc& odd = rig.Monster();
        const auto watch = [&] {
            rig.Step(3);
            odd.Paint();
            odd.PaintBlood();
            // Breaks off whatever is going on, so the next order does not have to wait for it.
            odd.ProcNetCommand(NPCCMD::Stand);
        };
        for (const NPCCMD command : {NPCCMD::Walk, NPCCMD::Run, NPCCMD::Jump, NPCCMD::Sit}) {
            odd.SendSerCommand(command, 5500, 10700);
            watch();
        }
        for (int skill = 1; skill <= kLastSkill; skill++) {
            rig.Cast(odd, skill, 5400, 10800);
            watch();
        }
        EXPECT_TRUE(odd.IsPlaced()) << number;
        // Comes last, since a dead character could not carry out the orders above.
        odd.ProcNetCommand(NPCCMD::Death);
        rig.Step(3);
        ExpectCellsInOrder();
    }
}
