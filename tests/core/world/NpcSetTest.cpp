/*
 * Drives the character table NpcSet with gtest: taking and freeing slots, finding characters by
 * id, name, region or touch, measuring distances, listing players nearby, and letting go of those
 * the server no longer mentions. The tests on the Characters fixture start with an own character
 * already in the world, so the first slot a test gets is 2 and index 0 stands for nobody. They add
 * characters directly through NpcSet or let the rig meet them, then step the clock and read Npc
 * and NpcSet back. The remaining tests hand small text files to the rig before it starts and check
 * what the template, restriction and title tables make of them.
 */
#include "base/file/Path.h"
#include "core/npc/NpcPlace.h"
#include "core/player/KTeam.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"
#include "core/world/KNpcTemplate.h"
#include "core/world/Titles.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

using ServerSays::OtherPlayer;

namespace {

// Row 0 is a real template row, so a row of 0 must not be read as "none".
constexpr int kGoblin = TemplateWord(0, 1);

// Members are initialised in the order they are declared, so rig has to stand before own, whose
// initialiser calls it.
struct Characters : testing::Test {
    CoreRig rig;
    const int own = rig.EnterWorld();
};

// Keeps the order of the list and ends each name with a space, so the expected texts below check
// the order too and need the trailing space.
std::string Names(const std::vector<KUiPlayerItem>& players) {
    std::string names;
    for (const KUiPlayerItem& player : players) names += player.name + " ";
    return names;
}

}  // namespace

TEST_F(Characters, TheLastFreedSlotIsTakenFirstUntilNoneIsLeft) {
    for (const int expected : {2, 3, 4}) EXPECT_EQ(NpcSet.AddServerNpcA(kGoblin, kHome), expected);
    // The second Remove of slot 3 must change nothing. Were the slot put on the free list twice,
    // it would be handed out twice and the count after filling the table would be wrong.
    NpcSet.Remove(3);
    NpcSet.Remove(3);
    EXPECT_EQ(NpcSet.AddServerNpcA(kGoblin, kHome), 3);
    // The call in the condition does the work; it returns 0 once no slot is left. The final count
    // is kMaxNpc - 1 because slot 0 is not given out.
    while (NpcSet.AddServerNpcA(kGoblin, kHome)) {
    }
    EXPECT_EQ(NpcSet.GetCount(), kMaxNpc - 1);
    // The result is the number removed: of kMaxNpc - 1 characters all but the own one go, which
    // leaves a single entry in the list of its region.
    EXPECT_EQ(NpcSet.DelNpcInNpcSet(0), kMaxNpc - 2);
    EXPECT_EQ(SubWorld.m_Region[Npc[own].m_Place.region].Npcs().size(), 1u);
}

TEST_F(Characters, OnlyRowsThatExistAndPointsInTheWindow) {
    // The rows -3 and 4 lie one step beyond -2 and 3, which are accepted below; the other two are
    // the ends of a signed 16 bit number.
    for (const int row : {-3, 4, 32767, -32768}) EXPECT_EQ(NpcSet.AddServerNpcA(TemplateWord(row, 1), kHome), 0) << row;
    EXPECT_EQ(NpcSet.AddServerNpcA(kGoblin, {100, 100}), 0);
    // A negative row has to survive being packed into one word with the level, here 7, and come
    // out as -2 again.
    for (const int row : {-2, 3}) EXPECT_EQ(Npc[NpcSet.AddServerNpcA(TemplateWord(row, 7), kHome)].m_nTemplateRow, row);
}

TEST_F(Characters, OfTwoWithOneIdTheNewerIsFound) {
    const int older = NpcSet.AddServerNpcA(kGoblin, kHome), newer = NpcSet.AddServerNpcA(kGoblin, kHome);
    // Both characters have just been added without an id, yet 0 finds neither, since it means no
    // id.
    EXPECT_EQ(NpcSet.SearchID(0), 0);
    // The newer one gets its id first. That it is still found shows that the order of adding
    // decides, not the order in which the ids were set.
    NpcSet.SetServerId(newer, 7);
    NpcSet.SetServerId(older, 7);
    EXPECT_EQ(NpcSet.SearchID(7), newer);

    // The identity record hangs on the id, not on the slot: removing the newer character drops the
    // record of 7 although the older one still bears that id.
    ZqLinuxNpcIdentity::State().setCamp(7, 1);
    NpcSet.Remove(newer);
    EXPECT_EQ(NpcSet.SearchID(7), older);
    EXPECT_FALSE(ZqLinuxNpcIdentity::State().find(7));
    NpcSet.SetID(older);
    EXPECT_EQ(NpcSet.SearchID(7), 0);
    EXPECT_TRUE(NpcSet.IsNpcExist(older, 1));
}

TEST_F(Characters, TheNextServersIdsMeanOthers) {
    // On the first server id 5 is the Elder; after the change the own character has 5 and a goblin
    // has the id that was the own one.
    rig.Meet({.id = 5, .row = 1, .kind = 3, .name = "Elder"});
    SubWorld.Close();
    NpcSet.LeaveServer();
    EXPECT_TRUE(OwnNpc() && NpcSet.GetCount() == 1) << "windows show the own character";

    // The own character enters before the goblin is met. If either id still led to its former
    // holder, the goblin would come out as a player or the own character as the Elder.
    const int self = rig.EnterWorld({.id = 5}), goblin = rig.Meet({.id = ServerSays::Own{}.id});
    EXPECT_EQ(Npc[goblin].m_cKind, NPCKIND::Fighter);
    EXPECT_FALSE(Npc[goblin].IsPlayer());
    EXPECT_EQ(Npc[self].m_cKind, NPCKIND::Player);
    EXPECT_EQ(NpcSet.GetCount(), 2);
}

TEST_F(Characters, SearchesByName) {
    // Two characters share a name, and the elder is the newer. A search by name alone gives the
    // elder, so the player is reached by asking for its kind or through SearchNameID.
    const int player = rig.Meet(OtherPlayer(1, "Bo")), elder = rig.Meet({.id = 2, .row = 1, .kind = 3, .name = "Bo"});
    EXPECT_EQ(NpcSet.SearchName("Bo"), elder);
    EXPECT_EQ(NpcSet.SearchName("Bo", NPCKIND::Player), player);
    EXPECT_EQ(NpcSet.SearchNameID(g_FileName2Id("Bo")), player);
    EXPECT_EQ(NpcSet.SearchNpcSettingID("Bo"), 1);
    EXPECT_EQ(NpcSet.SearchNameInMap("Bo", 1, false), 2);
    EXPECT_EQ(NpcSet.SearchNameInMap("Bo", 2, true), 0);

    const int cart = NpcSet.Addyabiao(kGoblin, kHome, player);
    EXPECT_EQ(NpcSet.SearchGSName("Bo"), cart);
    EXPECT_EQ(NpcSet.SearchGSNameInMap("Bo", 1), 0);  // it is no monster
    // The banner takes over the elder's id 2, and as the newer of the two it is the one SearchID
    // then returns.
    const int banner = NpcSet.AddTongBan(kGoblin, kHome, elder);
    EXPECT_TRUE(Npc[banner].m_cKind == NPCKIND::Companion && NpcSet.SearchID(2) == banner);
    EXPECT_EQ(NpcSet.SearchByTongName("Bo"), 0);
}

TEST_F(Characters, AtFirstOnlyChatIsShown) {
    // Reads the four flags at once, in the order chat, name, life, mana, so that a setter which
    // also changed a neighbour would show.
    const auto shown = [] {
        return std::array{NpcSet.CheckShowChat(), NpcSet.CheckShowName(), NpcSet.CheckShowLife(),
                          NpcSet.CheckShowMana()};
    };
    // The parentheses around the array keep the commas inside its braces from splitting the
    // macro's arguments.
    EXPECT_EQ(shown(), (std::array{true, false, false, false}));
    NpcSet.SetShowChatFlag(false);
    NpcSet.SetShowManaFlag(true);
    EXPECT_EQ(shown(), (std::array{false, false, false, true}));
}

TEST_F(Characters, ThoseOfTheClientOutlastTheirRegion) {
    const MapPoint nest{4700, 10700};
    // Region 9, 10 and the number 5 together form the key under which SearchClientID finds this
    // character again.
    const int bird = NpcSet.AddClientNpc(TemplateWord(2, 1), 9, 10, nest, 5);
    // Two values are put right on the way in: camp 9 becomes Monster, and the script path loses
    // its leading dot and its capital before it is turned into an id.
    const int guard = NpcSet.AddMapNpc(
        {.point = nest, .name = "Guard", .kind = NPCKIND::Dialog, .camp = NpcCamp{9}, .script = ".\\A.lua"});
    EXPECT_EQ(NpcSet.SearchClientID({RegionId(9, 10), 5}), bird);
    EXPECT_EQ(Npc[guard].m_cCamp, NpcCamp::Monster);
    EXPECT_EQ(Npc[guard].m_dwScriptId, g_FileName2Id("\\a.lua"));

    // Moving the own character 1000 points to the right of the nest drops the nest's region from
    // the window. The bird keeps its slot and stands at the nest again after the return, whereas
    // the guard stays without a place.
    PlaceNpc(own, Place::At({5700, 10700}));
    EXPECT_FALSE(Npc[bird].IsPlaced());
    PlaceNpc(own, Place::At(kHome));
    EXPECT_EQ(Npc[bird].GetMpsPos(), nest);
    EXPECT_FALSE(Npc[guard].IsPlaced());
}

TEST_F(Characters, UnderATouch) {
    // The view has to be centred first, because the touches are view points worked out from map
    // points.
    SubWorld.LookAt(kHome);
    const int left = rig.Meet({.id = 1, .x = 5500}), right = rig.Meet({.id = 2, .x = 5520});
    // It stands exactly at the first touch, x 5505, yet left is expected there, so this kind is
    // passed over even when it is nearest.
    rig.Meet({.id = 3, .x = 5505, .row = 2, .kind = 4});  // a bird
    // The rows probe the edges. A touch 120 points above the feet hits and one 122 above misses,
    // as does one 2 below. At x 5468 the distance is 5500 - 5468 = 32, equal to the maximum, and
    // that is already too far; a maximum of 0 therefore finds nobody. The mask must fit the
    // relation to the own character, so goblins are not found as allies.
    const struct {
        MapPoint touched;
        int mask, maxDistance, expected;
    } rows[] = {
        {{5505, 10700}, NpcRelation::Any, 32, left},
        {{5510, 10700}, NpcRelation::Any, 32, right},  // a tie: the newer
        {{5500, 10580}, NpcRelation::Enemy, 32, left},
        {{5500, 10578}, NpcRelation::Any, 32, 0},
        {{5500, 10702}, NpcRelation::Any, 32, 0},
        {{5468, 10700}, NpcRelation::Any, 32, 0},
        {{5500, 10700}, NpcRelation::Ally, 32, 0},
        {{5500, 10700}, NpcRelation::Any, 0, 0},
        {kHome, NpcRelation::Any, 32, 0},
    };
    for (const auto& r : rows) {
        const ViewPoint touch = TouchAt(r.touched);
        // The pointer difference is the number of the row, shown when an expectation fails.
        EXPECT_EQ(NpcSet.SearchNpcAt(touch.x, touch.y, r.mask, r.maxDistance), r.expected) << &r - rows;
    }
}

TEST_F(Characters, Distances) {
    // The offsets give whole roots: 30 and 40 make 50, and 600 and 800 make 1000, whose square is
    // 1000000.
    const int near = rig.Meet({.id = 1, .x = kHome.x + 30, .y = kHome.y - 40});
    const int far = rig.Meet({.id = 2, .x = kHome.x - 600, .y = kHome.y + 800});
    EXPECT_EQ(NpcSet.GetDistance(own, near), 50);
    EXPECT_EQ(NpcSet.GetDistanceSquare(far, own), 1000000);
    // Map distances count cells, not points: 800 / 32 = 25, while 600 / 32 = 18.75 comes out as
    // 19.
    EXPECT_EQ(NpcSet.GetMapDisX(own, far), 19);
    EXPECT_EQ(NpcSet.GetMapDisY(own, far), 25);
    // There are two answers for "no distance": INT32_MAX for a character without a place, which
    // fails a test for nearness, and -1 for an index past the table, which would pass one unless
    // it is checked.
    UnplaceNpc(far);
    EXPECT_EQ(NpcSet.GetMapDisX(own, far), INT32_MAX);
    EXPECT_EQ(NpcSet.GetDistance(own, kMaxNpc), -1);
}

TEST_F(Characters, PlayersAround) {
    // This one is no player and must be missing from the lists, as must Gone, who has a slot but
    // no place. The others are listed newest first.
    rig.Meet();
    rig.Meet(OtherPlayer(1, "Captain"));
    Npc[rig.Meet(OtherPlayer(2, "Novice"))].SetMenuState(MenuState::TeamOpen);
    KNpc& knight = Npc[rig.Meet(OtherPlayer(3, "Knight"))];
    knight.SetCamp(NpcCamp::Side1);
    knight.SetMenuState(MenuState::TeamOpen);
    UnplaceNpc(rig.Meet(OtherPlayer(4, "Gone")));
    g_Team.CreateTeam(1, "Captain", 10, 1);

    EXPECT_EQ(Names(NpcSet.GetAroundPlayer()), "Knight Novice Captain ");
    EXPECT_EQ(Names(NpcSet.GetAroundPlayerForTeamInvite()), "Novice ");
    // Nothing but the own camp changes between the two calls, so it decides whether the Knight may
    // be invited. The Captain, who has a team, is missing both times.
    Npc[own].SetCamp(NpcCamp::Side2);
    EXPECT_EQ(Names(NpcSet.GetAroundPlayerForTeamInvite()), "Knight Novice ");
    // The captains arrive as a change notice to the windows, not as a return value.
    NpcSet.GetAroundOpenCaptain(true);
    EXPECT_EQ(Names(rig.Changes<CoreDataChangedId::OpenCaptains>().at(0).captains), "Knight ");
}

TEST_F(Characters, WhatTheServerIsSilentAboutGoes) {
    const int other = rig.Meet(OtherPlayer(1, "Bo"));
    // The list of requests is full at 199, so the last of the 200 ids is not kept.
    for (uint32_t id = 1; id <= 200; id++) NpcSet.InsertNpcRequest(id);
    EXPECT_FALSE(NpcSet.IsNpcRequestExist(200));

    // A request lives through 100 frames of silence and goes on the 101st.
    rig.Step(100);
    EXPECT_TRUE(NpcSet.IsNpcRequestExist(199));
    rig.Step();
    EXPECT_FALSE(NpcSet.IsNpcRequestExist(199));

    // The 101 steps above and the 899 here make 1000 frames of silence; the other 500 make up for
    // the clock set back. A character outlasts 1000 and goes on the next frame, but the own one
    // stays.
    SubWorld.m_dwFrame -= 500;  // a clock that is set back a little frees nobody
    rig.Step(500 + 899);
    EXPECT_TRUE(NpcSet.InUse(other));
    rig.Step();
    EXPECT_TRUE(!NpcSet.InUse(other) && NpcSet.InUse(own));
}

TEST_F(Characters, ThoseOfTheLastMapGoAlsoWhenItsClockWasAhead) {
    // The goblin is last heard of at frame 90000 and the next map starts its clock at 1000. A jump
    // back this large must not count as the small one forgiven above, or the goblin would stay for
    // a very long time.
    SubWorld.m_dwFrame = 90000;
    const int goblin = rig.Meet();
    NpcSet.InsertNpcRequest(7);
    rig.Receive(ServerSays::World(2, kHome.x, kHome.y, 1000));
    // Entering the new map takes away the place at once; the slot is freed on the following step.
    EXPECT_TRUE(NpcSet.InUse(goblin) && !Npc[goblin].IsPlaced());
    rig.Step();
    EXPECT_FALSE(NpcSet.InUse(goblin) || NpcSet.IsNpcRequestExist(7));
}

TEST(NpcTables, TemplatesTakeTheirLifeFromALevelScript) {
    const CoreRig rig([](GameFolder& folder) {
        // The rows are numbered from 0, wolf to imp, and an empty cell leaves a value at its
        // default.
        folder.AddLoose("settings/npcs.txt",
                        "Name\tSeries\tRunSpeed\tLevelScript\tLifeParam1\tLifeParam2\n"
                        "wolf\t\t14\t\t10.5\nbear\t3\t\t\\script\\bear.lua\t\t7\nghost\t\t\t\\script\\none.lua\t20\n"
                        "slug\t\t\t\t0\nimp\t\t\t\\script\\imp.lua\t5\n");
        // For a key other than Life the function returns false, so the script supplies nothing but
        // the life.
        folder.AddLoose("script/bear.lua",
                        "function GetNpcKeyData(s, l, key, a, b) return key == 'Life' and s * 100 + l + b end");
        folder.AddLoose("script/imp.lua", "function GetNpcKeyData() error('no') end");
        folder.AddLoose("settings/npc/player/basevalue.ini", "[Common]\nRunSpeed=12\n[Female]\nWalkFrame=9\n");
    });
    // At level 3 the wolf has 10.5 * 3 = 31.5, cut to 31, and the bear's script gives 3 * 100 + 3
    // + 7 = 310. The ghost's script does not exist, so its parameter counts: 20 * 3 = 60. A life
    // of 0, a script that fails and an id without a row all end at 100.
    for (const auto& [id, life] : {std::pair{0, 31}, {1, 310}, {2, 60}, {3, 100}, {4, 100}, {2999, 100}})
        EXPECT_EQ(NpcSet.GetTemplate(id, 3)->life, life) << id;

    const KNpcTemplate* wolf = NpcSet.GetTemplate(0, 3);
    // A second request for the same id and level must return the same object, not a new one.
    EXPECT_EQ(NpcSet.GetTemplate(0, 3), wolf);
    EXPECT_TRUE(wolf->name == "wolf" && wolf->level == 3 && wolf->runSpeed == 14 && wolf->horseType == -1);
    EXPECT_EQ(NpcSet.GetTemplate(0, 0)->life, 100);
    // The id 2999 is accepted above, so 3000 is the first one too high. Ids and levels out of
    // range give null, unlike a missing row, which gives a template with defaults.
    for (const auto& [id, level] : {std::pair{3000, 1}, {1, 300}, {-1, 1}, {1, -1}})
        EXPECT_FALSE(NpcSet.GetTemplate(id, level));

    EXPECT_EQ(NpcSet.GetPlayerBaseValues().runSpeed, 12);
    // The file sets just the second of the two walk values; the first keeps its default of 12.
    EXPECT_EQ(NpcSet.GetPlayerBaseValues().walkFrames, (std::array{12, 9}));
}

TEST(NpcTables, TextsOfATemplateThroughScriptAndSkillTable) {
    const CoreRig rig([](GameFolder& folder) {
        folder.AddLoose("script/npclevelscript/npclevelscript.lua",
                        "function GetNpcLevelData(s, l, key, text) return l * text end");
        folder.AddLoose("settings/skills.txt", "SkillName\tSkillId\nbiter\t4\nbite\t5\n");
    });
    // Lua turns the text "7" into a number when it multiplies, hence 3 * 7 = 21.
    EXPECT_EQ(KNpcTemplate::GetNpcLevelDataFromScript(g_pNpcLevelScript.get(), "Exp", 3, "7", 0), 21);
    // The whole name has to match: "biter" stands earlier in the table and begins with the same
    // letters.
    EXPECT_EQ(KNpcTemplate::SkillString2Id("bite"), 5);
    EXPECT_EQ(KNpcTemplate::SkillString2Id(""), 0);
}

TEST(NpcTables, Restrictions) {
    const CoreRig rig(
        [](GameFolder& folder) { folder.AddLoose("settings/forbititmap.txt", "Maps\tStacks\n7\t1|2|3\n\t6|1|9\n"); });
    EXPECT_TRUE(KNpcSet::CheckThisNpc(7, "Maps"));
    EXPECT_FALSE(KNpcSet::CheckThisNpc(0, "Maps"));  // an empty cell
    // The numbers must be found together in one row. 6, 1 and 3 all occur in the column but in no
    // single row, while 1 and 2 are enough to match 1|2|3.
    EXPECT_TRUE(KNpcSet::CheckForBit(std::array{6, 1, 9}, "Stacks"));
    EXPECT_FALSE(KNpcSet::CheckForBit(std::array{6, 1, 3}, "Stacks"));
    EXPECT_TRUE(KNpcSet::CheckForBit(std::array{1, 2}, "Stacks"));
}

TEST(Identity, CampsAndTitles) {
    using namespace ZqLinuxNpcIdentity;
    const CoreRig rig([](GameFolder& folder) {
        folder.AddLoose("settings/playertitle.txt",
                        "TitleId\tTitleName\tSpeicalGraphic\n5\tOld\t1\n5\tHero\t12\n0\tNone\t3\n");
    });
    // Byte 0 is the kind of message, bytes 1 to 4 hold the id 77 with the lowest byte first, and
    // the camp 3 starts at byte 5. The second message has the id 0.
    const uint8_t camp[] = {209, 77, 0, 0, 0, 3, 0, 0, 0}, ofNobody[9] = {209};
    const auto id = std::span(camp).subspan(1, 4);
    // Each refused call differs from the good one below in one respect: id 0, a byte too few,
    // another first or second number, a negative title, or an id that is not four bytes long. None
    // may leave a record behind.
    EXPECT_FALSE(ReceiveCamp(ofNobody) || ReceiveCamp(std::span(camp).first(8)));
    EXPECT_FALSE(ReceiveTitle(1, 14, 5, id) || ReceiveTitle(0, 13, 5, id) || ReceiveTitle(0, 14, -1, id) ||
                 ReceiveTitle(0, 14, 5, camp));
    EXPECT_FALSE(State().find(77));
    EXPECT_TRUE(ReceiveCamp(camp) && ReceiveTitle(0, 14, 5, id));
    EXPECT_TRUE(State().find(77)->camp == 3 && State().find(77)->title == 5);

    // Title 5 has two rows and the later one wins. Title 0 gives no graphic even though its row
    // names 3.
    EXPECT_EQ(FindTitle(5)->name, "Hero");
    EXPECT_EQ(TitleGraphic(5), 12);
    EXPECT_EQ(TitleGraphic(0) + TitleGraphic(6), 0);
    g_PlayerTitle.LoadText("TitleId\tSpeicalGraphic\n6\t2\n");
    EXPECT_EQ(TitleGraphic(6), 2);
}
