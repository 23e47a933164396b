// Trades and wagers, with the village's trader and with a second player.

#include "core/item/KItem.h"
#include "core/wager/ZqOtt.h"
#include "core/world/KNpcSet.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Trade.h"
#include "sample/server/game/Wager.h"
#include "tests/flow/DealRoad.h"
#include "tests/sample/Guest.h"
#include "ui/common/Captions.h"

using namespace practice;
using namespace sample;
using ZqOtt::OttPhase;

namespace {

// Plays trades and OTT wagers through the client's own windows and checks afterwards what the
// client holds. `SetUp` gives the player an exact purse, sets the character down beside the trader
// and waits for the wager state, so the tests start from known sums. The player's side acts by
// button presses. The other side acts either through `Order`, which works on the server's realm
// directly, or through a `Visitor`, which sends messages as a second client. Time has to pass
// between one side's step and the other's, or the client judges by a state that it has not yet
// heard of.
class TradeRoad : public DealRoad {
protected:
    // The stake is what the trader puts up in both a trade and a wager, and the sums expected
    // below are built from these two numbers.
    static constexpr int kPurse = 500'000, kTradersStake = 1200;

    void SetUp() override {
        DealRoad::SetUp();
        // `GiveMoney` takes a difference, so what is already carried is subtracted: with 200 in
        // the bag it gives 499,800.
        server.Do(character, [](Realm&, practice::Player& own) { GiveMoney(own, kPurse - own.bag.money.carried); });
        PutAt(MapId::Village, server.PlaceOf(MapId::Village, "trader") + Point{60, 60});
        trader = IdOf(server, character, "trader");
        // A wager needs the synced state. A fatal failure here makes GoogleTest skip the test's
        // body.
        ASSERT_TRUE(Until([] { return ZqOtt::Current().synced; }));
    }

    // Money and items are read from the client's model, so a check passes when the server's change
    // has also arrived here.
    static int Money() { return ClientPlayer().m_ItemList.GetEquipmentMoney(); }
    static bool Owns(uint32_t item) { return ClientPlayer().m_ItemList.SearchID(item); }
    // Counts what lies in the bag. The tests compare with a count taken at their start, so helms
    // already there do no harm.
    static int Helms() { return ClientPlayer().m_ItemList.GetItemNum(ItemGenre::Equipment, 7, 1, 1, pos_equiproom); }
    // The other player is looked up on the server and dereferenced at once, so `who` must be in
    // the realm. The pause afterwards lets the client hear of the change.
    void Order(uint32_t who, const std::function<void(Realm&, practice::Player& other, practice::Player& own)>& work) {
        server.Do(character, [&](Realm& realm, practice::Player& own) { work(realm, *realm.FindPlayer(who), own); });
        Pass(0.3s);
    }

    uint32_t trader = 0;
};

/// A second client, which says only what the test tells it.
class Visitor : public Guest {
public:
    Visitor(PracticeServer& server, Lockstep& lockstep, Point at) : Guest(server, lockstep, "Bob") {
        server.Put("Bob", MapId::Village, at);
        server.Do("Bob", [&](Realm&, practice::Player& bob) {
            id = bob.id;
            // The two-player test spends this to the last coin: 300 in the trade and 600 in the
            // wager.
            GiveMoney(bob, 900);
        });
        Arrive();
        Wager(ZqOtt::Poll);
    }
    void Decide(TradeDecision decision) { Send(Message(GameRequest::TradeDecision).Put(1, decision)); }
    /// In the game and at the table that the client under test sees.
    void Wager(uint32_t action, uint32_t arg = 0) {
        // Both clients live in one process, so Bob borrows session and revision from the state of
        // the client under test. That state must be up to date before he acts.
        const ZqOtt::State& state = ZqOtt::Current().state;
        Message request(GameRequest::Foundry);
        request.Put<uint8_t>(1, 7).Text(2, "OTT1").Put(44, action).Put(56, state.session).Put(64, ++m_seq).Put(68, id);
        // `arg` goes to three offsets, so that one call serves an invited player's id, a sum of
        // money and a chosen hand.
        Send(request.Put(72, arg).Put(88, arg).Put(92, arg).Put(96, state.revision));
    }

    uint32_t id = 0;

private:
    int m_seq = 0;
};

}  // namespace

TEST_P(TradeRoad, ItemsAndMoneyChangeHandsAsShownOrNotAtAll) {
    const uint32_t ring = server.GiveGoldItem(character, GoldIndex::Ring);
    const uint32_t potions = server.GiveItem(character, ItemId::LifePotion, 2, 5);
    const int helms = Helms();
    TradeWith(trader);
    PutIn(ring);
    // Money that is locked but cancelled must stay: the purse is still whole below.
    Lock("777");
    Press("btn_cancel_big");
    ExpectSettled();
    EXPECT_TRUE(Owns(ring));
    EXPECT_EQ(Money(), kPurse);

    TradeWith(trader);
    PutIn(ring);
    PutIn(potions);
    PressItem(potions);
    SavePicture("trade-tooltip");
    // The potions are taken out of the offer again, which is why the player still owns them after
    // the deal.
    Press("Tháo ra", 0.6s);
    Lock("412345");
    Press("btn_agree_big", 1s);  // unlocks
    Press("btn_agree_big", 1s);
    EXPECT_EQ(stage.textOf("own-money"), MoneyText(412'345, 0));
    EXPECT_EQ(stage.textOf("partner-money"), MoneyText(kTradersStake, 0));

    // The wait is short on purpose: the trader must change its offer after this confirmation and
    // before the deal is done.
    Press("btn_confirm_big", 0.1s);
    SavePicture("trade");
    // The trader replaces its 1,200 by 5 and locks anew, which must undo the player's lock and
    // confirmation.
    Order(trader, [](Realm& realm, practice::Player& other, practice::Player&) {
        Decide(realm, other, TradeDecision::Unlock);
        PutUpMoney(realm, other, 5);
        Decide(realm, other, TradeDecision::Lock);
    });
    Pass(1s);
    ASSERT_EQ(stage.textOf("partner-money"), MoneyText(5, 0)) << "a changed offer needs a new confirmation";
    EXPECT_FALSE(stage.find("lock-tick")->isVisible()) << "and a new lock";
    Press("btn_agree_big", 1s);  // still asks to unlock
    Press("btn_agree_big", 1s);
    Press("btn_confirm_big", 1s);
    ExpectSettled();
    // 500,000 - 412,345 + 5 = 87,660. The trader's first offer of 1,200 must not count.
    EXPECT_EQ(Money(), kPurse - 412'345 + 5);
    EXPECT_FALSE(Owns(ring));
    EXPECT_TRUE(Owns(potions));
    EXPECT_EQ(Helms(), helms + 1);

    // A full bag takes nothing, and a cut connection gives nothing away.
    const int money = Money();
    // With no room for the trader's item the whole deal falls through, so the 10 put up here stay
    // too.
    FillBag();
    TradeWith(trader);
    Lock("10");
    Press("btn_confirm_big", 1s);
    ExpectSettled();
    TradeWith(trader);
    PutIn(potions);
    Lock("10");
    // The line is cut with potions and money already locked. After the new link the trade must be
    // over and the money unchanged.
    server.Cut(character);
    ASSERT_TRUE(Relinks());
    ExpectSettled();
    EXPECT_EQ(Money(), money);
    // Another trade can be opened and cancelled, so the cut one has left neither side busy.
    TradeWith(trader);
    Press("btn_cancel_big");
    ExpectSettled();
}

TEST_P(TradeRoad, AWagerIsWonDrawnLeftAndLost) {
    const uint32_t potions = server.GiveItem(character, ItemId::LifePotion, 2, 5);
    const int helms = Helms();
    // The sums run on from game to game: the win makes 501,200, the draw and the departure leave
    // it, and the loss makes 251,200. The loss must come last, as the potions staked in each game
    // go with it. An empty hand stands for leaving the table.
    const struct {
        std::string hand, result;
        int money;
    } games[] = {{"bua", "Chiến thắng", kPurse + kTradersStake},
                 {"keo", "Hòa", kPurse + kTradersStake},
                 {"", "", kPurse + kTradersStake},
                 {"bao", "Thất bại", kPurse + kTradersStake - 250'000}};
    for (const auto& game : games) {
        WagerWith(trader);
        const auto picture = [&](const std::string& name) {
            // Pictures are taken in the first game alone. The test by address works because the
            // loop holds a reference to the row, not a copy.
            if (&game == games) SavePicture(name);
        };
        Stake(potions, "250000");
        picture("wager-keypad");
        Press("ott-confirm");
        EXPECT_EQ(stage.textOf("ott-own-money"), "Tiền mình cược: 250.000 lượng");
        EXPECT_EQ(stage.textOf("ott-opponent-money"), "Đối thủ: 1.200 lượng");
        if (game.hand.empty()) {
            // The button is named after the key of the trader's first stake, so that stake must
            // have arrived by now.
            Press("stake_" + std::to_string(ZqOtt::Current().partnerItems.begin()->first));
            SavePicture("wager-tooltip");
            Tap(engine::Vec2{5, 5});
            // This button does not leave yet; a second one has to be pressed for that.
            Press("ott-cancel");
            SavePicture("wager-leave");
            Press("ott-leave");
        } else {
            Press(game.hand + ":0");
            picture("wager");
            Press("ott-lock", 1s);
            EXPECT_EQ(stage.textOf("ott-status"), game.result);
            picture("wager-result");
            Press("ott-done");
        }
        ExpectSettled();
        EXPECT_EQ(Money(), game.money) << game.hand;
        EXPECT_EQ(Owns(potions), game.hand != "bao");
        // The helm comes with the first win. Neither the draw, the departure nor the loss may
        // change the count again.
        EXPECT_EQ(Helms(), helms + 1);
    }

    // Nobody answers this invitation, and after 31 seconds the client must show it as expired.
    Order(trader, [](Realm& realm, practice::Player& other, practice::Player& own) {
        Wager(realm, other, WagerAction::Invite, own.id);
    });
    Pass(31s);
    EXPECT_EQ(ZqOtt::Current().status, ZqOtt::OttStatus::Expired);
    WagerWith(trader);
    server.Cut(character);
    ASSERT_TRUE(Relinks());
    ExpectSettled();
    WagerWith(trader);
    // Going to another map in the middle of a wager ends it, as the cut line did before.
    PutAt(MapId::Field, "arrival");
    ASSERT_TRUE(Until([] { return ZqOtt::Current().synced; }));
    ExpectSettled();
}

TEST_P(TradeRoad, TwoPlayersAnswerEachOther) {
    const uint32_t potions = server.GiveItem(character, ItemId::LifePotion, 2, 5), own = Own().m_dwServerId;
    // Held in an optional, so that Bob's client can vanish in mid-trade with `reset` and come back
    // with `emplace`.
    std::optional<Visitor> bob(std::in_place, server, lockstep, FreePointNearby(110));
    Press("exchange");
    // Refusal comes first, which shows that it does not stand in the way of the next request.
    for (const std::string answer : {"refuse", "agree"}) {
        Pass(0.5s);
        bob->Send(Message(GameRequest::TradeApplyStart).Put(1, own).Put(5, Guest::kCheckWord));
        Pass(0.5s);
        AnswerRequest(answer);
        EXPECT_EQ(ClientPlayer().CheckTrading(), answer == "agree");
    }
    PutIn(potions);
    bob->Send(Message(GameRequest::TradeMoveMoney).Put(1, 300));
    bob->Decide(TradeDecision::Lock);
    Lock("");
    Press("btn_confirm_big");
    bob->Decide(TradeDecision::Confirm);
    ExpectSettled();
    EXPECT_EQ(Money(), kPurse + 300);
    EXPECT_FALSE(Owns(potions));

    for (const std::string answer : {"refuse", "agree"}) {
        bob->Wager(ZqOtt::Invite, own);
        Pass(0.5s);
        AnswerRequest(answer);
        EXPECT_EQ(ZqOtt::Current().state.phase, answer == "agree" ? OttPhase::Playing : OttPhase::Cancelled);
    }
    Press("bao:0");
    Press("ott-lock");
    bob->Wager(ZqOtt::SetMoney, 600);
    Pass(0.3s);
    // The player's hand stays chosen when the lock is lifted, so below it is enough to lock again.
    EXPECT_EQ(stage.textOf("ott-own-lock"), "Chưa khóa") << "a changed stake lifts the lock";
    bob->Wager(ZqOtt::Choose, 2);
    bob->Wager(ZqOtt::Lock);
    Press("ott-lock");
    Press("ott-done");
    ExpectSettled();
    // 300 from the trade and 600 from the wager. Bob's 900 are gone, as the server confirms next.
    EXPECT_EQ(Money(), kPurse + 900);
    server.Do("Bob", [](Realm&, practice::Player& other) { EXPECT_EQ(other.bag.money.carried, 0); });

    // Now the player invites and Bob answers, the reverse of the loop above.
    for (const bool accepts : {false, true}) {
        ChooseAction(bob->id, "OTT");
        ASSERT_EQ(ZqOtt::Current().state.phase, OttPhase::Inviting);
        bob->Wager(accepts ? ZqOtt::Accept : ZqOtt::Decline);
        Pass(0.5s);
        EXPECT_EQ(ZqOtt::Current().state.phase, accepts ? OttPhase::Playing : OttPhase::Cancelled);
    }
    bob->Wager(ZqOtt::Leave);
    ExpectSettled();

    bob->Send(Message(GameRequest::TradeOpen, 3));
    Pass(0.5s);
    for (const bool accepts : {false, true}) {
        ChooseAction(bob->id, "Giao dịch");
        Pass(2s);
        bob->Send(Message(GameRequest::TradeInviteReply).Put(1, accepts).Put(2, own).Put(6, Guest::kCheckWord));
        Pass(0.5s);
        ASSERT_EQ(ClientPlayer().CheckTrading(), accepts);
    }
    Lock("50");
    // Bob's client goes while 50 are locked against him, and the player's money must come out
    // untouched.
    bob.reset();
    Pass(0.5s);
    ExpectSettled();
    EXPECT_EQ(Money(), kPurse + 900);

    bob.emplace(server, lockstep, FreePointNearby(110));
    Press("exchange");
    Pass(0.5s);
    bob->Send(Message(GameRequest::TradeApplyStart).Put(1, own).Put(5, Guest::kCheckWord));
    Pass(0.5s);
    // Bob leaves between his request and the answer, so agreeing has to end in a message and not
    // in a trade.
    bob.reset();
    AnswerRequest("agree");
    EXPECT_TRUE(stage.shows("Người này không trực tuyến."));
}

TEST_P(TradeRoad, NothingUnseenChangesHandsWhenTheServerIsSlowOrDeaf) {
    const uint32_t potions = server.GiveItem(character, ItemId::LifePotion, 2, 5);
    const int helms = Helms();
    Press("exchange");
    Order(trader, [](Realm& realm, practice::Player& other, practice::Player& own) { AskToTrade(realm, other, own); });
    AnswerRequest("agree");
    // The trader withdraws its item but leaves its money, so the deal below brings 1,200 and no
    // helm.
    Order(trader, [](Realm& realm, practice::Player& other, practice::Player&) {
        TakeBack(realm, other, other.bag.At({ItemPlace::Offer})->id);
    });
    Lock("300");
    Press("btn_agree_big", 1s);  // unlocks
    // The server swallows the change of money and is late with the lock. The window must go on
    // showing 300, the last sum the server took, and not the 100 just typed.
    server.Tell(GameRequest::TradeMoveMoney, Conduct::StaySilent);
    server.Tell(GameRequest::TradeDecision, Conduct::Delay);
    Lock("100");
    Pass(2s);
    EXPECT_EQ(stage.textOf("own-money"), MoneyText(300, 0));
    // Two presses in a row must confirm one deal: 500,000 - 300 + 1,200 = 500,900.
    Press("btn_confirm_big", 0s);
    Press("btn_confirm_big", 3s);
    ExpectSettled();
    EXPECT_EQ(Money(), kPurse - 300 + kTradersStake);
    EXPECT_EQ(Helms(), helms);

    PutAt(MapId::Field, "arrival");  // where one can die
    Order(trader, [at = FreePointNearby(110)](Realm& realm, practice::Player& other, practice::Player& own) {
        realm.Move(other, *own.map, at);
    });
    // The trader has just been moved to this map, so the client has to see it there before it can
    // invite.
    ASSERT_TRUE(Until([&] { return ZqOtt::CanInvite(NpcSet.SearchID(trader)); }));
    WagerWith(trader);
    PutIn(potions);
    // The server shrinks the staked pile from 5 to 4, so it is no longer what the player put up.
    server.Do(character, [&](Realm&, practice::Player& own) { own.Send(own.bag.SetAmount(potions, 4)); });
    Pass(0.3s);
    EXPECT_TRUE(ZqOtt::Current().ownItems.empty()) << "a stake that has changed leaves the table";
    server.Tell(GameRequest::Foundry, Conduct::Refuse);
    Press("bua:0");
    EXPECT_EQ(stage.textOf("ott-status"), "OTT chưa được bật.");
    server.Tell(GameRequest::Foundry, Conduct::StaySilent);
    Press("bua:0");
    // The choice has been swallowed by now. The server serves again before the wait, and the hand
    // is then chosen once more.
    server.Tell(GameRequest::Foundry, Conduct::Serve);
    ASSERT_TRUE(Until([&] { return stage.textOf("ott-status") == "Đang chờ xác nhận từ máy chủ..."; }, 6s));
    Pass(0.5s);
    Press("bua:0");
    Press("ott-lock", 0.1s);
    // The player dies just after locking, which must cancel the wager and leave the trader's helm
    // where it was.
    server.Hurt(character, 100'000);
    Pass(1s);
    EXPECT_EQ(ZqOtt::Current().state.phase, OttPhase::Cancelled);
    Press("return", 2s);
    ExpectSettled();
    EXPECT_EQ(Helms(), helms);
}

INSTANTIATE_TEST_SUITE_P(, TradeRoad, testing::Values(0, 1), PlayRoad::SexName);
