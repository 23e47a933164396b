/*
 * Feeds server messages to a client that is already in a world and checks what they do to the own
 * character, the player's data, the items and the windows. A test builds the bytes at fixed
 * offsets, hands them over with Hear or rig.Receive, then reads the game state, the changes raised
 * for the interface and the answers on the wire. Hear drops the changes recorded before it, so an
 * expectation after it concerns that message alone, while the game state carries over. Many tables
 * rely on this: a row starts from what the rows above it left.
 */
#include "core/item/KItemSet.h"
#include "core/player/KSellItem.h"
#include "core/player/KTeam.h"
#include "core/player/KViewItem.h"
#include "core/ports/SoundPort.h"
#include "core/protocol/ServerFeedback.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Clock.h"
#include "net/PacketReader.h"
#include "tests/core/protocol/InWorld.h"

using namespace std::chrono_literals;
using namespace CoreDataChangedId;
using OwnPlayer = InWorld;

namespace {

// Counts a new focus position as a load of the map, and lets a test set beforehand whether the
// picture is already running.
struct PaintedPlace : PlacePort {
    bool paints = false;
    int loads = 0;
    bool IsPainting() const override { return paints; }
    void StartPainting() override { paints = true; }
    void SetFocusPosition(int, int, bool) override { loads++; }
};

void SetWallClock(std::chrono::milliseconds time) { engine::clock().setWall(engine::Clock::Wall(time)); }

}  // namespace

// --- Entering a map ---

TEST_F(OwnPlayer, TheMapIsLoadedAgainUnlessItIsBeingShown) {
    auto& place = rig.Plug<PaintedPlace>(g_pPlace);
    const struct {
        bool paints;
        int map, x;
        bool loads;
    } rows[] = {{true, 1, 5700, false}, {false, 1, 5376, true}, {true, 1, 9000, true}, {true, 2, 9000, true}};
    // He dies once, before the rows. Row 0 loads nothing and must leave him dead, the load of row
    // 1 revives him, so a loading row placed before row 0 would break it.
    rig.Receive(ServerSays::Death(kOwn));
    // Being painted on the same map is not enough to skip the load: row 2 is painted and stays on
    // map 1, but x jumps from 5376 to 9000.
    for (const auto& row : rows) {
        place.paints = row.paints;
        place.loads = 0;
        // The x is sent as the frame too, so each row also shows that frame and weather are taken
        // over whether or not the map is loaded.
        rig.Receive(ServerSays::World(row.map, row.x, 10752, row.x).Put<uint8_t>(13, 3));
        EXPECT_EQ(place.loads > 0, row.loads) << &row - rows;
        EXPECT_EQ(own.IsDead(), !row.loads) << &row - rows;
        EXPECT_EQ((Numbers{SubWorld.m_nMapId, static_cast<int>(SubWorld.m_dwFrame), SubWorld.m_nWeather}),
                  (Numbers{row.map, row.x, 3}));
    }
}

TEST_F(OwnPlayer, TheEndOfEnteringIsAnsweredAndStartsPictureAndMusic) {
    struct Music : SoundPort {
        Numbers maps;
        void StartMusic(int map, uint32_t, bool) override { maps.push_back(map); }
    };
    const auto& music = rig.Plug<Music>(g_pSound);
    const auto& place = rig.Plug<PaintedPlace>(g_pPlace);
    player.m_PK.m_bExercise = true;
    SetWallClock(59999ms);

    Hear(Record(Id::SyncEnd));
    ASSERT_EQ(rig.wire.size(), 2u);
    EXPECT_EQ(PacketReader(rig.wire[0]).skip(1).u32(), 20000u);
    EXPECT_EQ(MessageWords(rig.wire[1]), Words("A7 01 00*7"));
    Only<WorldEntered>();
    EXPECT_TRUE(place.paints);
    EXPECT_FALSE(player.m_PK.m_bExercise);

    // The music does not depend on the connection: the second message notes map 1 once more.
    rig.connected = false;
    Hear(Record(Id::SyncEnd));
    EXPECT_EQ(music.maps, (Numbers{1, 1}));
}

TEST_F(OwnPlayer, PingsAreAnsweredAndMeasured) {
    // The clock stands 0x20 ms past the point where 32 bits run over. The answer therefore ends
    // with 0x20 as its time, after the four bytes of the server, which are sent back unchanged.
    SetWallClock(0x1'0000'0020ms);
    for (const Id id : {Id::Ping, Id::PingSecondary}) {
        Hear(Record(id).Put(1, 0x04030201));
        EXPECT_EQ(Words(rig.wire), Words("70 01..04 20 00*3"));
    }
    // As 32 bits -0x10 is 0xFFFFFFF0, and 0x20 minus that wraps to 0x30, a round trip of 48 ms.
    // The latency is half of it, 0x18.
    Hear(Record(Id::ServerReplyClientPing).Put(1, -0x10));  // sent before the clock's 32 bits ran over
    EXPECT_EQ(ZqAutoServerFeedback::Read(0).roundTrip, 0x30);
    EXPECT_EQ(g_SubWorldSet.m_dwLatency, 0x18u);
}

// --- Figures ---

TEST_F(OwnPlayer, ThePoolsAreReadInTheLayoutThatMakesMoreSense) {
    const auto pools = [&] { return Numbers{own.m_nCurLife, own.m_nCurStamina, own.m_nCurMana}; };
    // The usual layout has life, stamina and mana as 32-bit values at 1, 5 and 9. The mana of -1
    // is overwritten with 70 at first and heard as it is later, where it has to end as 0.
    const Message usual = Record(Id::SyncCurNormalData).Put(1, 90).Put(5, 80).Put(9, -1);
    Hear(Message(usual).Put(9, 70));
    EXPECT_EQ(pools(), (Numbers{90, 80, 70}));
    EXPECT_EQ(rig.ChangeNumbers(), Numbers{2});
    // The same figures again raise no change.
    Hear(Message(usual).Put(9, 70));
    EXPECT_EQ(rig.ChangeNumbers(), Numbers{});
    Hear(usual);
    EXPECT_EQ(pools(), (Numbers{90, 80, 0}));

    // The other layout has stamina in 16 bits at 1, then mana at 3 and life at 7. Read the usual
    // way, these bytes would give a life of 0x0016000B, which is 1441803, and a stamina of
    // 0x00210000, so the client has to prefer the second reading.
    Hear(Record(Id::SyncCurNormalData).Put<int16_t>(1, 11).Put(3, 22).Put(7, 33));
    EXPECT_EQ(pools(), (Numbers{33, 11, 22}));
}

TEST_F(OwnPlayer, ANewPlaceInAPartyMakesTheClientAskForTheParty) {
    // The party must exist beforehand, or the last check, that its captain's place is free again,
    // would prove nothing.
    g_Team.CreateTeam(9, "Bo", 10, 1);
    const struct {
        uint8_t flag;
        bool captain, member, asks;
    } rows[] = {{0, false, false, false}, {1, false, true, true},  {1, false, true, false},
                {3, true, false, true},   {2, true, false, false}, {0, false, false, true}};
    // The client asks only when his place differs from the row before: flag 1 twice asks once, and
    // 2 after 3 leaves him captain without a question. The bool is compared with a size, so true
    // demands exactly one message.
    for (const auto& row : rows) {
        Hear(Record(Id::SyncCurNormalData).Put(1, 90).Put(5, 80).Put(9, 70).Put(15, row.flag));
        EXPECT_EQ(player.m_Team.IsCaptain(), row.captain) << &row - rows;
        EXPECT_EQ(player.m_Team.IsMember(), row.member) << &row - rows;
        EXPECT_EQ(rig.sent.size(), row.asks) << &row - rows;
    }
    EXPECT_FALSE(g_Team.m_Captain.IsTaken()) << "the party ended";
}

TEST_F(OwnPlayer, TheListOfSkillsReplacesTheOldOne) {
    rig.Receive(ServerSays::Skills({{3, 5}}));
    // Rows of 7 bytes start at 3, 10 and 17: id, level, experience. The 23 bytes end one short of
    // the third row, so skill 3 is not read from it, and its old level 5 must not survive either.
    Hear(Record(Id::SyncAllSkill, 3 + 2 * 7 + 6)
             .Put<int16_t>(10, 4)
             .Put<uint8_t>(12, 2)
             .Put(13, 60)
             .Put<int16_t>(17, 3)
             .Put<uint8_t>(19, 1));
    EXPECT_EQ(own.m_SkillList.FindSame(3), 0);
    EXPECT_EQ(own.m_SkillList.GetLevel(4), 2);
    EXPECT_EQ(own.m_SkillList.GetCurSkillExp(4), 60);
    EXPECT_FALSE(rig.Changes<PlayerDataRefresh>().empty());
}

TEST_F(OwnPlayer, ASkillLevelComesWithThePointsThatAreLeft) {
    const struct {
        int level, points, expectedLevel, expectedPoints;
    } rows[] = {{1, 60000, 1, 60000}, {2, 65535, 2, 0}, {3, 0x10007, 3, 7}, {64, 9, 3, 7}, {4, -1, 4, 0}};
    // Points are the low 16 bits without a sign: 60000 stays, 0x10007 gives 7. The value 65535
    // counts as none, which also covers -1. Level 64 makes the whole message void, so row 3 still
    // shows level 3 and 7 points from row 2.
    for (const auto& row : rows) {
        Hear(Record(Id::GetSkillLevel).Put(1, 3).Put(5, row.level).Put(9, 2).Put(21, row.points));
        EXPECT_EQ(own.m_SkillList.GetLevel(3), row.expectedLevel) << &row - rows;
        EXPECT_EQ(player.m_nSkillPoints, row.expectedPoints) << &row - rows;
    }
    EXPECT_EQ(Only<SkillChanged>().skill, (KUiSkillData{{UiObjKind::SkillEntry, 3}, 4}));
    EXPECT_EQ(own.m_SkillList.Find(3)->AddPoint, 2);
}

TEST_F(OwnPlayer, GrowthAndStandingReachThePlayer) {
    Hear(Record(Id::PlayerExp).Put(1, 120));
    // Only the experience of 150 is sent; level 2 and the next step at 300 are worked out by the
    // client.
    Hear(Record(Id::GetLeadExp).Put(5, 150));
    Hear(Record(Id::SetExtPoint).Put(1, 33));
    Hear(Record(Id::Playermissiondata).Put(1, 44));
    EXPECT_EQ((Numbers{player.m_nExp, player.m_nLeadLevel, player.m_nNextLeadExp, own.m_nMissionValue}),
              (Numbers{120, 2, 300, 44}));
    EXPECT_EQ(player.GetExtPoint(), 33u);
    Hear(Record(Id::LevelUp).Put(1, 1).Put<uint8_t>(5, 11));
    EXPECT_EQ(own.m_nLevel, 11);
    Hear(Record(Id::GetCurAttribute).Put(2, 25).Put(6, 25));
    EXPECT_EQ(player.m_BaseAttributes.strength, 25);
    EXPECT_EQ(rig.ChangeNumbers().back(), 2);

    const KPlayerFaction& faction = player.m_Faction;
    // The bytes are camp 2, current faction 5 and first faction 0xFF, which is read with a sign
    // and so becomes -1, no faction.
    Hear(Record(Id::SetFactionData).Text(1, "\x02\x05\xFF").Put(4, 3));
    EXPECT_EQ((Numbers{faction.m_nCurFaction, faction.m_nFirstFaction, faction.m_nJoinCount}), (Numbers{5, -1, 3}));
    EXPECT_EQ(own.m_cCamp, NpcCamp::Side2);
    Hear(Record(Id::LeaveFaction));
    EXPECT_EQ(std::pair(faction.m_nCurFaction, own.m_cCamp), std::pair(-1, NpcCamp::Free));
    Only<PlayerDataRefresh>();
}

TEST_F(OwnPlayer, FightsBetweenPlayers) {
    const KPlayerPK& pk = player.m_PK;
    Hear(Record(Id::PKSyncNormalFlag).Put<uint8_t>(1, 2));
    Hear(Record(Id::PKValueSync).Put(1, 6));
    // The name has no length of its own but runs to the end of the message: 8 + 2 bytes for "Cy"
    // here, 16 + 3 for "Bob" below.
    Hear(Record(Id::PKSyncExerciseState, 10).Put<uint8_t>(3, 1).Put(4, 7).Text(8, "Cy"));
    Hear(Record(Id::PKSyncEnmityState, 19).Put<uint8_t>(3, 1).Put(4, kBob).Text(16, "Bob"));
    // Seven bytes end inside the id at 4, so this message is dropped and the enmity with Bob
    // stands.
    Hear(Record(Id::PKSyncEnmityState, 7));
    EXPECT_EQ(std::pair(pk.GetNormalPKState(), pk.GetPKValue()), std::pair(PKState::Murder, 6));
    EXPECT_EQ(std::tuple(pk.m_EnmityState, pk.m_dwEnmityTarget, pk.m_EnmityName),
              std::tuple(EnmityState::CountingDown, kBob, "Bob"));
    EXPECT_EQ(std::tuple(pk.m_bExercise, pk.m_dwExerciseTarget, pk.m_ExerciseName), std::tuple(true, 7u, "Cy"));
}

// --- Windows and items ---

TEST_F(OwnPlayer, TheStorageBoxOpensUnlessOnlyItsFlagsAreMeant) {
    const struct {
        uint32_t flags;
        int pages;
        bool hasCode, unlocked, opens;
    } rows[] = {{0x8000'0001, 1, false, false, false}, {0x304, 3, true, false, true}, {0x102, 2, true, true, true}};
    // The lowest three bits are the mask, and 1, 2 and 4 give 1, 2 and 3 pages. With 0x100 a code
    // is set, and 0x200 beside it means still locked. The top bit brings the flags alone, without
    // a window.
    for (const auto& row : rows) {
        // He runs with a target and a selection in each row, so that the stop which comes with the
        // window can be seen, and its absence as well.
        own.m_nActionState = NpcActionState::Run;
        own.m_nCmdKind = NPCCMD::None;
        own.m_nAttackTarget = player.m_nSelectedNpc = goblin.m_nPoolIndex;
        rig.Wait(100ms);
        Hear(Record(Id::OpenStoreBox).Put(5, row.flags));
        EXPECT_EQ(
            std::tuple(own.m_nStoreBoxCount, own.m_nStoreBoxMask, player.m_bStorageCodeSet, player.m_bStorageUnlocked),
            std::tuple(row.pages, static_cast<int>(row.flags & 7), row.hasCode, row.unlocked));
        EXPECT_EQ(rig.Changes<StoreBoxOpen>().size(), row.opens);
        EXPECT_EQ(own.m_nCmdKind == NPCCMD::Stand, row.opens);
        EXPECT_EQ(rig.sent.size(), row.opens) << "the server hears of the stop";
        // Both indices have to be cleared when the box opens; otherwise both still hold the goblin
        // and the sum is not 0.
        EXPECT_EQ(own.m_nAttackTarget + player.m_nSelectedNpc == 0, row.opens);
    }
}

TEST_F(OwnPlayer, TheGiveWindowOpensEmptyAndNotDuringATrade) {
    const Message give = Record(Id::SyncGive).Text(1, std::string(70, 't')).Text(81, "Bring me iron");
    const int ring = Own(7, TestItems::kRing);
    // The ring shows whether the window was emptied: it stays when the trade blocks the message
    // and is gone once the same message is accepted.
    ASSERT_TRUE(player.m_ItemList.PlaceItem(0, 0, ring, 1, 1, room_give));
    player.m_MenuState.m_State = MenuState::Trading;
    Hear(give);
    EXPECT_TRUE(rig.changes.empty());
    EXPECT_EQ(player.m_ItemList.Room(room_give).FindItem(0, 0), ring);

    player.m_MenuState.Release();
    Hear(give);
    // The title is cut to 63 of the 70 characters sent.
    EXPECT_EQ(Only<GiveOpen>().give.title, std::string(63, 't'));
    EXPECT_EQ(Only<GiveOpen>().give.prompt, "Bring me iron");
    EXPECT_EQ(player.m_ItemList.Room(room_give).FindItem(0, 0), 0);
}

TEST_F(OwnPlayer, ItemsWearAndAreMoved) {
    const int sword = Own(7, TestItems::kSword, 0, 10);
    // The changes add up from 10: 4 is no reason to warn, 3 is, and the drop to -1 brings no
    // further warning.
    for (const auto& [change, warns] : {std::pair{-6, false}, {-1, true}, {-4, false}}) {
        Hear(Record(Id::ItemChangeDurability).Put(1, 7).Put(5, change));
        EXPECT_EQ(rig.SystemMessages(), warns ? Lines{Said("MSG_ITEM_NEARLY_DAMAGED")} : Lines{}) << change;
    }
    EXPECT_EQ(Item[sword].m_Durability, -1);

    // Bytes 4 to 6 are the target: room 5, column 2, row 1. The next message names the source in
    // the same three bytes and then the target, room 3 at 4, 2.
    Hear(Record(Id::ItemAutoMove).Put<uint8_t>(1, pos_equiproom).Text(4, "\x05\x02\x01"));
    EXPECT_EQ(player.m_ItemList.ItemAt({pos_repositoryroom, 2, 1}), sword);
    Hear(Record(Id::MoveItem).Text(1, "\x05\x02\x01\x03\x04\x02"));  // which the client has not asked for
    EXPECT_EQ(player.m_ItemList.ItemAt({pos_equiproom, 4, 2}), sword);
}

TEST_F(OwnPlayer, AShopOfTheTableOpensWithItsCurrency) {
    rig.Forget();
    // Shop 99 is not in the table and must neither open a window nor replace shop 1. The currency
    // kind 3 comes from the table, the selector 10 from the message.
    for (const int shop : {1, 99}) rig.Receive(Message({132, 13}).Put(1, shop).Put(9, 10));
    Only<NpcShopOpen>();
    EXPECT_EQ(player.m_BuyInfo.shops[0], 1);
    EXPECT_EQ(player.m_BuyInfo.currencyKinds[0], 3);
    EXPECT_EQ(player.m_BuyInfo.currencySelectors[0], 10);
}

TEST_F(OwnPlayer, AnotherPlayerIsLookedAtOrAsksForATrade) {
    Hear(Record(Id::ViewEquip).Put(1, kBob));
    EXPECT_EQ(g_cViewItem.GetName(), "Bob");
    Hear(Record(Id::TradeApplyStart).Put(1, kBob).Put(5, kBob));
    EXPECT_EQ(Only<Question>().kind, QuestionKind::Trade);

    Hear(Record(Id::SendTradeAction).Put(1, kBob));
    Hear(Record(Id::SendTradeItem).Put(1, 7).Put<uint8_t>(6, 1).Put<uint8_t>(16, 1));
    EXPECT_EQ(std::pair(g_cSellItem.GetSellId(), g_cSellItem.GetCount()), std::pair(kBob, 1));
    Hear(Record(Id::SendTradeAction).Put(1, kBob).Put(5, 1));
    EXPECT_FALSE(rig.changes.empty());
    Hear(Record(Id::SendTradeCount).Put(1, kBob).Put(5, 1));
    EXPECT_EQ(Words(rig.sent), Words("78 12 27 00 00"));
    // The message that opened Bob's shop closes it when its id is 0.
    Hear(Record(Id::SendTradeAction));
    Only<PlayerShopClose>();
    Hear(Record(Id::SendTradeFail));
    EXPECT_EQ(rig.SystemMessages(), Lines{"Giao dich that bai"});
}

// --- Rankings ---

TEST_F(OwnPlayer, TheIndexOfRankingsHoldsTheIdsThatCame) {
    // The message has two whole ids from 7 on and 3 bytes left over, so a count of 3 still gives
    // two. Ids keep 16 bits: 70000 - 65536 = 4464. A count of 256 gives none at all.
    for (const auto& [count, expected] : {std::pair{0, Numbers{}}, {1, {5}}, {3, {5, 4464}}, {256, {}}}) {
        Hear(Record(Id::LadderList, 7 + 2 * 4 + 3).Put(3, count).Put(7, 5).Put(11, 70000));
        Numbers ids;
        for (const auto& change : rig.Changes<RankIndex>())
            for (const KRankIndex& entry : change.entries) ids.push_back(entry.id);
        EXPECT_EQ(ids, expected) << count;
    }
}

TEST_F(OwnPlayer, APageOfARankingIsRaisedAndTheBattleLadderKept) {
    // Ten rows of 25 bytes start at 5, so the last one is at 5 + 9 * 25 = 230. Its name fills all
    // 20 bytes without an ending zero, and the value after it must not run into the name.
    Hear(Record(Id::LadderResult).Put(1, 70000).Text(230, std::string(20, 'n')).Put(250, 77).Put<int8_t>(254, -1));
    const RankData page = Only<RankData>();
    EXPECT_EQ(page.ladder, 4464);
    ASSERT_EQ(page.rows.size(), 10u);
    const KRankMessage& last = page.rows[9];
    EXPECT_EQ(last.name.view(), std::string(20, 'n'));
    EXPECT_EQ((Numbers{last.nameLength, last.value, last.trend}), (Numbers{20, 77, -1}));

    // The rows lie 100 bytes apart from 209 on, each with its name one byte in. This ladder is
    // only stored; no window is told.
    Hear(Record(Id::Syncrankdata).Text(65, "Ford").Text(209 + 900 + 1, "Bob"));
    EXPECT_TRUE(rig.changes.empty());
    EXPECT_EQ(player.m_BattleLadder.self.battleName.view(), "Ford");
    EXPECT_EQ(player.m_BattleLadder.rows[9].name.view(), "Bob");
}
