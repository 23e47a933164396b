/*
 * Feeds server messages about titles, looks and task texts to the extension features, and a list
 * of ranks from a local web server. Most of it takes effect in Update, which gets the view and the
 * time that has passed, so the tests send a message, call Update and then ask for the result. The
 * features keep their state between calls, and a change of view or Reset drops some of it.
 */
#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/feature/TopList.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/app/Clock.h"
#include "engine/test/Stage.h"
#include "sample/server/HttpServer.h"
#include "tests/core/Allocations.h"
#include "tests/core/CoreRig.h"
#include "tests/net/MessageBytes.h"

#include <gtest/gtest.h>

using namespace ZqExtensionFeatures;
using namespace std::chrono_literals;
using ServerSays::Message;
using ServerSays::OtherPlayer;

// The views are told apart by address; the value 0 means nothing here.
static const int kView = 0, kOtherView = 0;

static Message Title(uint32_t id, uint8_t title) { return Message({165, 6}).Put(1, title).Put(2, id); }
static Message TaskText(std::string_view text) { return Message({182, 65}).Text(1, text); }
// The mask comes with a flag of its own, while a mantle of -1 says that it is hidden.
static Message Look(uint32_t id, bool maskShown, int mask, int mantle) {
    return Message(ServerSays::Answer::Looks)
        .Put(1, id)
        .Put<uint8_t>(6, maskShown)
        .Put(7, mask)
        .Put<int16_t>(19, mantle);
}

TEST(NpcLooks, TitlesNameTheFaction) {
    CoreRig rig;
    rig.EnterWorld();
    const int other = rig.Meet(OtherPlayer(10002, "Bo"));
    // The faction index stays 1 through all rows, so the different names can come from the titles
    // alone.
    Npc[other].m_nFactionIndex = 1;
    const std::pair<int, const char*> rows[] = {{13, "Nga My"},    {60, "Thiên Nhẫn"},  {61, "Vô Phái"},
                                                {62, "Thiếu Lâm"}, {73, "Võ Đang"},     {89, "Hoa Sơn"},
                                                {98, "Tiêu Dao"},  {106, "Thiên Vương"}};
    for (const auto& [title, name] : rows) {
        rig.Receive(Title(10002, title));
        Update(&kView, 16ms);
        // Names are kept in the TCVN3 encoding, so the expected text is converted before it is
        // compared.
        EXPECT_EQ(FactionName(other), Tcvn3(name)) << title;
    }
    EXPECT_EQ(FactionName(rig.Meet()), "");
}

TEST(NpcLooks, WaitTenSecondsForTheirPlayer) {
    CoreRig rig;
    rig.Receive(Look(10002, true, 2, 3));  // before there is anything to show it in
    rig.Receive(Look(10003, true, 2, 3));
    rig.Receive(Look(20001, true, 2, 3));
    rig.EnterWorld();
    const int monster = rig.Meet(), early = rig.Meet(OtherPlayer(10002, "Bo"));
    // Both looks are now ten seconds old. The player who is already there still gets his at the
    // next Update, while the other look is dropped before its player comes.
    rig.Wait(10s);
    Update(&kView, 16ms);
    const int late = rig.Meet(OtherPlayer(10003, "Cy"));
    Update(&kView, 16ms);

    EXPECT_EQ(Npc[early].m_nMaskTemplate, 2);
    EXPECT_EQ(Npc[early].m_nCloakType, 3);
    EXPECT_EQ(Npc[late].m_nCloakType + Npc[monster].m_nCloakType, 0);
}

TEST(NpcLooks, TheOwnMantleIsHiddenOnRequest) {
    CoreRig rig;
    rig.EnterWorld();
    // With no mantle worn there is nothing to hide, and the request is refused.
    EXPECT_FALSE(RequestVisualHidden(Visual::Mantle, true));

    const int mantle = ItemSet.AddCilentItem({.detail = int(EquipmentKind::Pifeng)});
    Item[mantle].m_ID = 50;
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(mantle, {pos_equip, int(EquipPart::Pifeng), 0}));
    rig.Receive(Look(10001, false, 5, 0));
    Update(&kView, 16ms);
    EXPECT_FALSE(VisualHidden(Visual::Mantle) || HasVisualEquipment(Visual::Mask));

    // A request is sent to the server and then waits for its answer. Asking again at once is
    // refused, but after two seconds without an answer it may be repeated.
    EXPECT_TRUE(RequestVisualHidden(Visual::Mantle, true));
    EXPECT_EQ(MessageWords(rig.wire.back()), "7C 08 00 14 00*5");
    EXPECT_FALSE(RequestVisualHidden(Visual::Mantle, true));
    rig.Wait(2s);
    EXPECT_TRUE(RequestVisualHidden(Visual::Mantle, true));

    // The -1 is the server's answer: it hides the mantle and ends the waiting. Mask 5 comes with
    // its flag off, so no mask template is set.
    rig.Receive(Look(10001, false, 5, -1));
    Update(&kView, 16ms);
    EXPECT_TRUE(VisualHidden(Visual::Mantle));
    EXPECT_FALSE(VisualPending(Visual::Mantle));
    EXPECT_EQ(OwnNpc()->m_nMaskTemplate, 0);
}

TEST(NpcLooks, AHiddenMaskStaysHiddenInDeath) {
    CoreRig rig;
    KNpc& own = Npc[rig.EnterWorld()];
    const int mask = ItemSet.AddCilentItem({.detail = int(EquipmentKind::Mask)});
    Item[mask].m_ID = 50;
    // The worn mask names the same template 2 as the look. In the second round the look hides it,
    // and dying must not bring it back from the item.
    Item[mask].m_BaseAttribs[0].value1 = 2;
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(mask, {pos_equip, int(EquipPart::Mask), 0}));
    for (const bool shown : {true, false}) {
        rig.Receive(Look(10001, shown, 2, 0));
        Update(&kView, 16ms);
        own.SetFightMode(true);
        own.ProcNetCommand(NPCCMD::Death);
        EXPECT_EQ(own.m_nMaskTemplate, shown ? 2 : 0);
        // Brings the character back to life, so that the next round can let it die again.
        own.ProcNetCommand(NPCCMD::Revive);
    }
}

TEST(ExtensionFeatures, CombosLastTwoSecondsAndFiveNoticesWait) {
    CoreRig rig;
    rig.EnterWorld();
    // The rows build on each other: 1234 is held at 999, a byte in front of the tag is skipped,
    // and the two malformed texts leave the 7 of the row before.
    const std::pair<const char*, int> rows[] = {{"[LT]1234", 999}, {"\x10[LT]7", 7}, {"[LT]12a", 7}, {"[LT]", 7}};
    for (const auto& [text, count] : rows) {
        rig.Receive(TaskText(text));
        EXPECT_EQ(ComboCount(), count) << text;
    }
    // Six notices for five places push out "1". The empty text takes no place, or else "2" would
    // be gone as well.
    for (const char* text : {"1", "2", "3", "4", "5", "6", ""}) rig.Receive(TaskText(text));

    Update(&kView, 1900ms);
    EXPECT_EQ(ComboCount(), 7);
    EXPECT_EQ(TakeNotice(), "2");
    // Completes the two seconds, 1900 + 100 ms, and ends the combo; an Update with no news must
    // not allocate.
    EXPECT_EQ(AllocationsIn([] { Update(&kView, 100ms); }), 0u);
    EXPECT_EQ(ComboCount(), 0);
    // "3" to "6" are still waiting here; another view drops them.
    Update(&kOtherView, 0s);
    EXPECT_FALSE(TakeNotice());
}

TEST(TopList, IsParsedWholeOrNotAtAll) {
    using Numbers = std::map<std::string, int>;
    // The rank is the place among the lines that are not empty, and names are compared in lower
    // case. "57x" is no level, yet Bo keeps rank 2; the second Alice changes nothing but uses up
    // place 3, so Cy is 4. In the second row the name is the first field, 7, although the header
    // puts "name" second. A missing list, markup or a name of 33 characters refuses the whole
    // text.
    const struct {
        std::string text;
        std::optional<TopList> list;
    } rows[] = {
        {"name LEVEL\r\n Alice 57\r\n\r\nBo 57x\nALICE 3\nCy",
         TopList{Numbers{{"alice", 1}, {"bo", 2}, {"cy", 4}}, Numbers{{"alice", 57}}}},
        {"cap name\n7 8\n", TopList{Numbers{{"7", 1}}, {}}},
        {"name", {}},
        {"name\n<html>\n", {}},
        {"name\n" + std::string(33, 'a'), {}},
    };
    for (const auto& row : rows) EXPECT_TRUE(ZqExtensionFeatureData::ParseTopList(row.text) == row.list) << row.text;

    std::string many = "name\n";
    // 10,000 lines are the most that is taken. The names are all the same, so it is lines that are
    // counted, and the last one counts without a line end too.
    for (int i = 0; i < 10000; i++) many += "a\n";
    EXPECT_TRUE(ZqExtensionFeatureData::ParseTopList(many));
    EXPECT_FALSE(ZqExtensionFeatureData::ParseTopList(many + "b"));
}

TEST(TopList, IsDownloadedEveryThirtySeconds) {
    engine::test::Stage stage(engine::test::RealTime);
    CoreRig rig;
    engine::clock().run();
    std::atomic<int> asked = 0;
    HttpServer site;
    // The first two answers are equal; from the third on the order is turned round and Bo has
    // level 58.
    site.Handle("/data/toplist.txt", [&](const auto&) {
        return HttpServer::Answer{.body = ++asked < 3 ? "name level\nBO 57\nann 9\n" : "name level\nann 9\nbo 58\n"};
    });
    g_ClientSettings.topListPort = site.Port();
    g_selectedServerIp = "127.0.0.1";
    const int own = rig.EnterWorld(), other = rig.Meet(OtherPlayer(10002, "Bo"));

    Update(&kView, 0s);
    ASSERT_TRUE(stage.until([] { return RankDataRevision() == 1; }, 60s));
    EXPECT_EQ(PlayerRank(other), 1);
    EXPECT_EQ(PlayerRank(own), 2);
    EXPECT_EQ(PlayerLevelForRank(0, "bo"), 57);
    // A level other than 0 in the first argument is returned as it is, here ahead of the 57 from
    // the list.
    EXPECT_EQ(PlayerLevelForRank(12, "bo"), 12);
    EXPECT_EQ(PlayerLevelForRank(0, "cy"), std::nullopt);

    // The second list is the same as the first, and no news.
    ASSERT_TRUE(stage.until([] { return Update(&kView, 30s), PlayerLevelForRank(0, "bo") == 58; }, 60s));
    // Each pass of the loop above reports thirty seconds as gone, so the next download is due
    // without really waiting for it.
    EXPECT_EQ(RankDataRevision(), 2u);
    EXPECT_EQ(PlayerRank(own), 1);

    Reset(&kView);
    EXPECT_EQ(PlayerRank(other), 0);
    // These globals outlive the test; left as they are, later tests would look for a site that is
    // gone.
    g_selectedServerIp.clear();
    g_ClientSettings = {};
}
