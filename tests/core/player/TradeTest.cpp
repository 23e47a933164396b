/*
 * Plays trades between Ann and Bob from request to end, together with the menu states and stalls
 * shown above characters. The fixture gives Ann a ring and lets her meet Bob; its helpers send
 * what the server would say, and the tests then look at item places, purses, requests and
 * announced changes. A trade runs from SetState(kTrading) until Decide, and the server may end the
 * state before or after the decision, so both orders are tried.
 */
#include "core/item/KItemSet.h"
#include "core/player/Errand.h"
#include "core/player/KTeam.h"
#include "core/player/PersonInteraction.h"
#include "tests/core/player/PlayerTest.h"

class Trades : public PlayerTest {
protected:
    // The order counts: the enumerators are sent as the state byte, from 0 to 2.
    enum State { kNone, kOffered, kTrading };

    void SetState(State state) { rig.Receive(Message(Answer::TradeChangeState).Put<uint8_t>(1, state).Put(2, kBob)); }
    void Decide(bool success) { rig.Receive(Message(Answer::TradeDecision).Put(1, success)); }
    void SyncMoney(int carried, int stored, int offered) {
        rig.Receive(Message(Answer::SyncMoney).Put(1, carried).Put(5, stored).Put(9, offered));
    }
    void Menu(uint32_t id, int code, std::string_view text = {}) {
        // The text begins at byte 8, so the message is as long as these 8 bytes and the text
        // together.
        rig.Receive(Message(Answer::NpcMenuState, 8 + text.size()).Put(3, id).Put<uint8_t>(7, code).Text(8, text));
    }
    /// Ann's ring lies in her offer, and one of Bob's in his.
    void OfferRings() {
        // The trade has to start before anything is offered, because a start empties both offers.
        // A failing ASSERT_TRUE leaves only this helper; the test itself goes on.
        SetState(kTrading);
        ASSERT_TRUE(items.AutoMoveItem(kRingsPlace, {pos_traderoom}));
        Give({}, {pos_trade1});
    }
    // Carried, stored and offered money, in this order.
    std::tuple<int, int, int> Purses() const {
        return {items.GetEquipmentMoney(), items.Room(room_repository).Money(), items.Room(room_trade).Money()};
    }

    static constexpr ItemPos kRingsPlace{pos_equiproom, 2, 3};
    KItemList& items = player.m_ItemList;
    // Runs after the base class has entered the world, and needs `items` and the place above it
    // only as values already set.
    const int ring = Give({}, kRingsPlace);
    const int bob = MeetPlayer(kBob, "Bob");
};

TEST_F(Trades, ARequestIsShownAndAnswered) {
    // Cid has not been met, so his request raises no question. Bob's 42 comes back as the
    // question's value and must go into the reply.
    for (const uint32_t asker : {kCid, kBob}) rig.Receive(Message(Answer::TradeApplyStart).Put(1, 42).Put(5, asker));
    const auto asked = rig.Changes<Change::Question>();
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].text.bytes(), "Bob " + Line("MSG_TRADE_GET_APPLY"));
    EXPECT_EQ(std::tuple(asked[0].kind, asked[0].asker, asked[0].value), std::tuple(QuestionKind::Trade, "Bob", 42u));

    player.m_Trade.ReplyInvite(42, true);
    EXPECT_EQ(std::tuple(rig.wire.at(0)[0], rig.wire[0][1], Get<int>(rig.wire[0], 2)),
              std::tuple(Request::TradeInviteReply.id, 1, 42));
}

TEST_F(Trades, TheStartClosesThePartyAndStandsTheCharacterUp) {
    // Both are set by hand so that the start of the trade has something to close.
    g_Team.m_bOpen = true;
    player.m_MenuState.SetState(MenuState::TeamOpen);
    own.ProcNetCommand(NPCCMD::Sit);
    SetState(kTrading);
    EXPECT_TRUE(player.CheckTrading());
    EXPECT_FALSE(g_Team.m_bOpen);
    EXPECT_EQ(rig.Changes<Change::TradeOpen>().at(0).partner, (KUiPlayerItem{"Bob", kBob, bob}));
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::Stand);
}

TEST_F(Trades, TheStartStopsWhoRunsWithoutAMessage) {
    const int elder = rig.Meet({.id = 30001, .x = home.x + 800, .y = home.y, .row = 1, .kind = 3});
    const int goblin = rig.Meet({.x = home.x + 800, .y = home.y});
    // Three ways to be on the move: a plain order, an attack and an errand to a person. The goals
    // lie 500 or 800 away, too far to be reached in the three frames before the trade starts.
    const std::function<void()> runs[] = {
        [&] { GoTo(Beside(500), true); },
        [&] { own.m_nAttackTarget = goblin; },
        [&] { ZqBeginPersonInteraction(elder, ZqPersonAction::TalkToNpc); },
    };
    for (const auto& run : runs) {
        SCOPED_TRACE(&run - runs);
        run();
        Play(3);
        rig.Forget();
        SetState(kTrading);
        const MapPoint here = own.GetMpsPos();
        Play(10);
        // Ten frames on the same spot show that the trade ended the goal itself, not just the
        // current step.
        EXPECT_EQ(own.GetMpsPos(), here);
        EXPECT_EQ(rig.Wire(Request::Run.id).size(), 0u);
        // Ends the trade, so that the next way of running starts without one.
        Decide(false);
    }
}

TEST_F(Trades, RequestsDependOnWhetherATradeRuns) {
    // Makes the same calls with and without a trade, so the two results differ by the trade alone.
    // Outside a trade only the opening request goes out, and during one it is the only kind held
    // back.
    const auto ask = [&] {
        rig.Forget();
        player.TradeApplyOpen(std::string(300, 'x'));
        // Ann carries 1000, so -1 and 1001 are refused and 1000 is sent, as the bytes E8 03 (232 +
        // 3 * 256).
        for (const int amount : {-1, 1001, 1000}) player.TradeMoveMoney(amount);
        for (const bool lock : {true, false}) player.TradeApplyLock(lock);
        for (const auto answer : {TradeAnswer::Confirm, TradeAnswer::Withdraw, TradeAnswer::Cancel})
            player.TradeDecision(answer);
        return rig.wire;
    };
    EXPECT_EQ(ask(), Messages{BytesOf(Message(Request::TradeOpen, 258).Text(3, std::string(255, 'x')))});
    SetState(kTrading);
    EXPECT_EQ(ask(), (Messages{{108, 0xE8, 3, 0, 0}, {109, 2}, {109, 3}, {109, 1}, {109, 4}, {109, 0}}));
    player.m_Trade.Lock(true);
    EXPECT_FALSE(player.TradeMoveMoney(1));
}

TEST_F(Trades, LocksAreAnnouncedWhenTheyChangeAndMoneyTakesConfirmationsBack) {
    SetState(kTrading);
    // Each byte is a flag, the lowest for the own lock and the next for the partner's. 0x00000100
    // therefore tells two changes at once, the own lock opening and Bob's closing, while the
    // repeated first value tells none. The last value sets the two confirmations as well.
    for (const uint32_t flags : {0x00000001, 0x00000001, 0x00000100, 0x01010101})
        rig.Receive(Message(Answer::TradeLocks).Put(1, flags));
    EXPECT_EQ(rig.SystemMessages(), (Lines{Line("MSG_TRADE_SELF_LOCK"), Line("MSG_TRADE_SELF_UNLOCK"),
                                           Line("MSG_TRADE_DEST_LOCK", "Bob"), Line("MSG_TRADE_SELF_LOCK")}));
    EXPECT_TRUE(player.m_Trade.m_bOwnConfirmed && player.m_Trade.m_bPartnerConfirmed);

    // The offered money is taken off the carried: 100 - 30 = 70.
    SyncMoney(100, 500, 30);
    EXPECT_EQ(Purses(), std::tuple(70, 500, 30));
    // An offer of 300 is more than the 100 carried, so the missing 200 come off the stored money:
    // 500 - 200 = 300.
    SyncMoney(100, 500, 300);
    EXPECT_EQ(Purses(), std::tuple(0, 300, 300));
    EXPECT_FALSE(player.m_Trade.m_bOwnConfirmed || player.m_Trade.m_bPartnerConfirmed);

    rig.Receive(Message(Answer::TradeMoney).Put(1, 55));
    EXPECT_EQ(rig.Changes<Change::TradeTargetItem>().at(0).object.obj, (KUiObjRef{UiObjKind::Money, 55}));
    EXPECT_EQ(items.Room(room_trade1).Money(), 55);
}

TEST_F(Trades, AFailureGivesEverythingBack) {
    // All four pairings of two conditions. With synced money the purse has to return to 900, the
    // full carried sum, and not stay at 900 - 250 = 650.
    const struct {
        bool moneySynced, stateEndsFirst;
        int carried;
    } rows[] = {{false, false, 1000}, {false, true, 1000}, {true, false, 900}, {true, true, 900}};
    for (const auto& row : rows) {
        SCOPED_TRACE(&row - rows);
        OfferRings();
        if (row.moneySynced) SyncMoney(900, 500, 250);
        if (row.stateEndsFirst) SetState(kNone);
        rig.Forget();
        Decide(false);

        EXPECT_EQ(Purses(), std::tuple(row.carried, 500, 0));
        EXPECT_EQ(items.ItemAt(kRingsPlace), ring);
        // One item is left of two: Ann's ring is back and the copy of Bob's is gone from the set
        // as well.
        EXPECT_EQ(std::tuple(items.GetItemCount(), ItemSet.GetCount()), std::tuple(1, 1));
        EXPECT_EQ(rig.SystemMessages(), Lines{Line("MSG_TRADE_FAIL", "Bob")});
        EXPECT_EQ(rig.ChangeNumbers().back(), Change::TradeEnd::kNumber);
        EXPECT_FALSE(player.HasOpenTrade());
    }
    rig.Forget();
    // The trade is over, so a repeated decision must change nothing.
    Decide(false);
    EXPECT_TRUE(rig.changes.empty());
}

TEST_F(Trades, ASuccessLeavesTheOwnOfferToTheServerAndDropsTheCopyOfThePartners) {
    OfferRings();
    SetState(kNone);
    Decide(true);
    EXPECT_EQ(rig.SystemMessages().back(), Line("MSG_TRADE_SUCCESS", "Bob"));
    // The ring stays in the offer on purpose: taking it away is left to the server's own item
    // messages.
    EXPECT_EQ(items.ItemAt({pos_traderoom}), ring);
    EXPECT_EQ(ItemSet.GetCount(), 1);
}

TEST_F(Trades, ASecondStartEmptiesBothOffers) {
    for (const bool stateEndsFirst : {false, true}) {
        OfferRings();
        // The new start must clear the offers whether or not the old trade's state was ended
        // before.
        if (stateEndsFirst) SetState(kNone);
        SetState(kTrading);
        EXPECT_EQ(items.ItemAt(kRingsPlace), ring);
        EXPECT_EQ(ItemSet.GetCount(), 1);
    }
    // Bob's character is gone, yet the trade still opens with his name and id; only the index is
    // 0.
    rig.Receive(ServerSays::Gone(kBob));
    SetState(kTrading);
    EXPECT_EQ(rig.Changes<Change::TradeOpen>().back().partner, (KUiPlayerItem{"Bob", kBob, 0}));
}

TEST_F(Trades, TheOwnOfferIsAnnouncedAndWithdrawn) {
    SetState(kOffered);
    EXPECT_EQ(player.m_MenuState.m_State, MenuState::TradeOpen);
    EXPECT_EQ(rig.ChangeNumbers(), std::vector{Change::TradeOperation::kNumber});
    // Code 2 opens and 0 closes. Code 1 and the 0 after it tell nothing, because no open state was
    // announced before. Bob's code below changes his character without a line for Ann.
    for (const int code : {1, 0, 2, 0}) Menu(kAnn, code);
    Menu(kBob, 2);
    EXPECT_EQ(rig.SystemMessages(), (Lines{Line("MSG_TRADE_STATE_OPEN"), Line("MSG_TRADE_STATE_CLOSE")}));
    EXPECT_EQ(Npc[bob].GetMenuState(), MenuState::TradeOpen);
}

TEST_F(Trades, AStallSitsItsKeeperDownUnderItsSign) {
    KNpc& keeper = Npc[bob];
    Menu(kBob, 2);
    // The sign arrives with code 5 and replaces the open trade state that code 2 had set.
    Menu(kBob, 5, "cheap swords");
    EXPECT_EQ(keeper.GetMenuState(), MenuState::Normal);
    EXPECT_EQ(keeper.m_nActionState, NpcActionState::Sit);

    // Code 7 opens the stall under the text sent earlier; code 6 closes it and drops the text, so
    // a later stall needs a new one.
    Menu(kBob, 7);
    EXPECT_TRUE(keeper.m_cStallOpen);
    EXPECT_EQ(keeper.GetstrInfo(NpcInfo::StallText), "cheap swords");
    Menu(kBob, 6);
    EXPECT_FALSE(keeper.m_cStallOpen || keeper.GetstrInfo(NpcInfo::StallText));
}
