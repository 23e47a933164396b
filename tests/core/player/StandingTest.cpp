/*
 * Tests the requests that a player sends and the figures of standing kept for it: PK state and
 * duels, faction, repute, fortune, rebirth and VIP value. Tests with a world call methods or feed
 * server messages through the rig, then compare the bytes on the wire, the system messages and the
 * fields. The last two tests need no world and work on plain objects. Steps within a test build on
 * one another, so their order matters.
 */
#include "base/text/Literals.h"
#include "core/player/KPlayerSet.h"
#include "core/shell/KFaction.h"
#include "tests/core/player/PlayerTest.h"

using Requests = PlayerTest;

TEST_F(Requests, LeaveAsTheServersBytes) {
    // Of these three only 254 reaches the wire; 0 and 255 are dropped without a message.
    for (const int points : {0, 255, 254}) player.ApplyAddBaseAttribute(PlayerAttribute::Vitality, points);
    // Vitality goes out as 2, while 4 is no attribute that can be raised, so the expected list has
    // no entry for this call.
    player.ApplyAddBaseAttribute(PlayerAttribute{4}, 1);
    player.TradeApplyClose();
    player.ApplySetPK(1);
    player.ApplyFactionData();
    player.m_PK.ApplySetNormalPKState(PKState::Murder);
    EXPECT_EQ(rig.wire, (Messages{BytesOf(Message(Request::AddBaseAttribute).Put<uint8_t>(1, 2).Put(2, 254)),
                                  {106},
                                  {84, 1},
                                  {85},
                                  {118, 2}}));
}

TEST_F(Requests, FriendsAreNamedInTheGamesEncoding) {
    // The frame that the three friend requests share. `kind` tells them apart: 0 asks, 1 answers
    // and 3 removes. The name starts at byte 6 and ends before 38, which leaves 32 bytes: 31
    // characters and a closing zero. That is why the name of 40 letters is expected with 31.
    const auto request = [](size_t size, int kind, const std::string& name) {
        return Message({252}, size).Put<uint8_t>(3, 7).Put<uint8_t>(4, kind).Put<uint8_t>(5, 255).Text(6, name);
    };
    player.ChatAddFriendNew(std::string(40, 'a'));
    // The answer takes one byte more than the other two, at 38, and a refusal is written there as
    // 1, not 0.
    player.ChatRepFriendNew("Bob", false);
    player.ChatEraseFriendNew(Tcvn3("Hằng"));
    const Bytes removal = BytesOf(request(38, 3, Tcvn3("Hằng")));
    EXPECT_EQ(rig.wire, (Messages{BytesOf(request(38, 0, std::string(31, 'a'))),
                                  BytesOf(request(39, 1, "Bob").Put<uint8_t>(38, 1)), removal}));
}

TEST_F(Requests, OnlyLocalChatBecomesABubble) {
    player.SendChat(0, "hello");
    player.SendChat(1, "team");
    EXPECT_EQ(own.m_szChatText.bytes(), "hello");
}

TEST_F(Requests, WhatNoServerOffersSendsAndShowsNothing) {
    const int bob = MeetPlayer(kBob, "Bob");
    rig.Forget();
    // Holds no bytes at all, so the handlers below must cope without reading a field.
    const PacketReader message(std::span<const uint8_t>{});
    player.ChatAddFriend(bob);
    player.ChatRefuseFriend(bob);
    player.ChatAddBlackList("Bob");
    player.ChatFriendOnLine(kBob);
    player.SetChatCurChannel(1);
    player.ProcessInputMsg();
    player.s2cSyncXu(message);
    player.s2cSyncRefItem(message);
    player.m_Tong.AcceptInvite(kBob, 1, true);
    // All three must answer false, since || would stop at the first true and skip the rest. The
    // two calls below report success although they do nothing visible.
    EXPECT_FALSE(player.NetCommandPlayerTalk(message) || player.m_Tong.ApplyGetMoney(1) ||
                 player.m_Tong.ApplyInviteTong(kBob));
    EXPECT_TRUE(player.DoScript("Talk(1)") && player.m_Faction.OpenCurSkillLevel(1));
    EXPECT_TRUE(rig.sent.empty() && rig.changes.empty());
}

// Index 0 stands for "not found". The own player is reached through ClientPlayer(), so code must
// not rely on these searches to get it.
TEST_F(Requests, NoSearchOfThePlayerSetFindsEvenTheOwnPlayer) {
    for (const int found : {PlayerSet.FindSame(player.m_dwPlayerId), PlayerSet.FindNameID("Ann"),
                            PlayerSet.CheckLiXian("Ann"), PlayerSet.FindPlayerID(player.m_nNpcIndex),
                            PlayerSet.FindClient(1), PlayerSet.GetFirstPlayer(), PlayerSet.GetNextPlayer()})
        EXPECT_EQ(found, 0);
    // The exceptions: these two answer 1 and not 0, even for a name that was never set up.
    EXPECT_EQ(std::pair(PlayerSet.FindFree(), PlayerSet.FindByTongName("any")), std::pair(1, 1));
}

// --- PK ---

struct PK : PlayerTest {
    KPlayerPK& pk = player.m_PK;
};

TEST_F(PK, StateAndValueAreToldWhenTheyChange) {
    // Five messages give three lines: the first 0 is the state at the start and the second 1
    // repeats the one before, so neither is a change.
    for (const uint8_t state : {0, 1, 1, 2, 0}) rig.Receive(Message(Answer::PkNormalFlag).Put(1, state));
    // The value is held within 0 to 10: 15 is told as 10 and -3 as 0. The leading 0 changes
    // nothing and stays silent.
    for (const int value : {0, 15, -3}) rig.Receive(Message(Answer::PkValue).Put(1, value));
    EXPECT_EQ(rig.SystemMessages(),
              (Lines{Line("MSG_PK_NORMAL_FLAG_1"), Line("MSG_PK_NORMAL_FLAG_2"), Line("MSG_PK_NORMAL_FLAG_0"),
                     Line("MSG_PK_VALUE") + ": 10", Line("MSG_PK_VALUE") + ": 0"}));
    pk.SetNormalPKState(PKState::Fight, false);
    pk.SetPKValue(3);
    // Init sets the value back to 0 but keeps the state, which is still Fight afterwards.
    pk.Init();
    EXPECT_EQ(std::tuple(pk.GetNormalPKState(), pk.GetPKValue()), std::tuple(PKState::Fight, 0));
}

TEST_F(PK, ADuelCountsDownUntilTheServerOpensIt) {
    pk.SetEnmityPKState(EnmityState::CountingDown, kBob, "Bob");
    // The countdown starts at 200 and loses one per frame: 198 frames and the direct call below
    // leave 1.
    Play(198);
    pk.EnmityPKCountDown();
    EXPECT_EQ(pk.m_nEnmityCountDown, 1);
    // More frames than are left. The count stops at 0 and the state stays CountingDown, because
    // opening the duel is up to the server.
    Play(5);
    EXPECT_EQ(std::tuple(pk.m_EnmityState, pk.m_nEnmityCountDown), std::tuple(EnmityState::CountingDown, 0));

    // A state outside the enumeration is taken as Open. Target and name are not passed, and those
    // of the countdown remain.
    pk.SetEnmityPKState(EnmityState{9});
    EXPECT_EQ(std::tuple(pk.m_EnmityState, pk.m_dwEnmityTarget, pk.m_EnmityName),
              std::tuple(EnmityState::Open, kBob, "Bob"));
    // Switching the exercise state ends the open duel: its target becomes 0 and the closing line
    // is told.
    for (const bool on : {false, true}) pk.SetExercisePKState(on, kCid, "Cid");
    EXPECT_EQ(std::tuple(pk.m_dwEnmityTarget, pk.m_dwExerciseTarget, pk.m_ExerciseName), std::tuple(0u, kCid, "Cid"));
    EXPECT_EQ(rig.SystemMessages(), (Lines{Line("MSG_PK_ENMITY_SUCCESS_1", "Bob"), Line("MSG_PK_ENMITY_SUCCESS_2"),
                                           Line("MSG_PK_ENMITY_OPEN"), Line("MSG_PK_ENMITY_CLOSE")}));
}

TEST_F(PK, ADuelIsAskedOfAPlayerInSightOutsideTowns) {
    rig.Meet();
    MeetPlayer(kBob, "Bob");
    // A goblin is in sight but no player, and Cid was never met, so only Bob leads to a request.
    for (const char* name : {"goblin", "Cid", "Bob"}) pk.ApplyEnmityPK(name);
    // From here on Bob is refused twice, first because the character is out of fight mode, then
    // because a duel is already open.
    own.SetFightMode(false);
    pk.ApplyEnmityPK(kBob);
    pk.m_EnmityState = EnmityState::Open;
    pk.ApplyEnmityPK(kBob);
    EXPECT_EQ(rig.wire, Messages{BytesOf(Message(Request::EnmityPk).Put(1, kBob))});
    EXPECT_EQ(rig.SystemMessages(), (Lines{Line("MSG_PK_ERROR_1"), Line("MSG_PK_ERROR_4")}));
}

// --- Faction and figures of standing ---

using Standing = PlayerTest;

TEST_F(Standing, AFactionIsJoinedAndLeft) {
    // The file must be in the folder before Init reads it. It describes faction 0 alone, so the
    // other numbers have no name to show.
    rig.folder.AddLoose(Gbk("settings/faction/门派设定.ini"), Gbk("[0]\nSeries=金\nName=Temple\nCamp=邪派\n"));
    ASSERT_TRUE(g_Faction.Init());
    KPlayerFaction& faction = player.m_Faction;
    const auto shown = [&] { return std::pair(player.GetFactionName(), faction.GetGurFactionCamp()); };
    using Shown = std::pair<std::string, int>;

    // Refused are a series of 5, a faction number of 11 and a name that the table lacks. None of
    // them may leave a trace in what is shown.
    EXPECT_FALSE(faction.AddFaction(5, 0) || faction.AddFaction(0, 11) || faction.AddFaction(0, "Nobody"));
    EXPECT_EQ(shown(), Shown("", 0));
    EXPECT_TRUE(faction.AddFaction(0, "Temple"));
    EXPECT_EQ(shown(), Shown("Temple", 2));
    faction.LeaveFaction();
    // Having left differs from never having joined: there is a title of its own and camp 4 in
    // place of an empty name and 0.
    EXPECT_EQ(shown(), Shown(Gbk("初入江湖"), 4));
    // The second joining raises the count to 2 but leaves the first faction at 0.
    faction.AddFaction(1, 3);
    EXPECT_EQ(std::tuple(faction.GetCurFactionNo(), faction.m_nFirstFaction, faction.m_nJoinCount),
              std::tuple(3, 0, 2));
    faction.m_nCurFaction = 100;  // a message may say so
    // A number beyond the table must not be used as an index; it shows like no faction.
    EXPECT_EQ(shown(), Shown("", 0));
    faction.Release();
    EXPECT_EQ(std::pair(faction.m_nFirstFaction, shown()), std::pair(-1, Shown("", 0)));
}

TEST(PlayerStanding, ReputeAndFortuneStayInTheirRanges) {
    KPlayerRepute repute;
    repute.SetReputeValue(-5);
    EXPECT_EQ(repute.GetReputeValue(), 0);
    // The sum of 3,000,000,000 does not fit into an int, so the limit has to be applied without
    // letting the addition wrap.
    for (int twice = 0; twice < 2; twice++) repute.AddReputeValue(1'500'000'000);
    EXPECT_EQ(repute.GetReputeValue(), 2'000'000'000);
    KPlayerFuYuan fortune;
    fortune.AddFuYuanValue(2'000'000'000);
    EXPECT_EQ(fortune.GetFuYuanValue(), 1'000'000'000);
}

TEST(PlayerStanding, AGradeIsReadFromItsMessage) {
    Message message({1, 41});
    // Five ints from byte 21 on fill the message exactly: the last begins at 37 and ends at 41.
    message.Put(1, 2).Put(21, 10).Put(25, 20).Put(29, 30).Put(33, 40).Put(37, 50);
    KPlayerReBorn rebirth;
    KPlayerVip vip;
    rebirth.SetReBornValue(PacketReader(message));
    // The figures are not kept in the order of the message: the one from byte 33 comes second.
    EXPECT_EQ(rebirth.m_nFigures, (std::array{10, 40, 20, 30}));
    // The value is 2 already, so a plain addition would overflow; it stops at the maximum.
    rebirth.AddReBornValue(INT32_MAX);
    EXPECT_EQ(rebirth.m_nValue, INT32_MAX);

    vip.SetRoleVipValue(PacketReader(message));
    // Put changes `message` itself, so 51 stays in it for the later calls too. It is above the
    // accepted range, and the shown value remains 50.
    vip.SetRoleVipValue(PacketReader(message.Put(37, 51)));
    EXPECT_EQ(vip.m_nShownValue, 50);
    // 2 - 3 would be -1, but the value ends at 0, as does the -1 that the next message carries.
    vip.AddRoleVipValue(-3);
    rebirth.SetReBornValue(PacketReader(message.Put(1, -1)));
    EXPECT_EQ(vip.m_nValue + rebirth.m_nValue + rebirth.m_nShownValue, 0);
}
