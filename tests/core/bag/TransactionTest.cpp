// Drags, splits, merges and the hand watch, against a server that answers in any order, late, wrongly or not at all.

#include "core/changes/CoreDataChanged.h"
#include "tests/core/bag/BagTest.h"

using Manners = ItemServer::Manners;

constexpr char kNoAnswer[] = "Di chuyen vat pham khong nhan duoc xac nhan tu may chu.";
constexpr char kCannotMerge[] = "Hai chong vat pham khong the gop voi nhau.";
constexpr Manners kIgnores{.ignores = true}, kRefuses{.refusesMoves = true};

/// The bag holds 150 potions at A, 120 at B and a ring at C.
struct Transaction : BagTest {
    // Members are initialised in this order, so the three gifts arrive in the same order with the
    // same ids in each test.
    const ItemPos A = InBag(0, 0), B = InBag(1, 0), C = InBag(2, 0), kFree = InBag(4, 4);
    const uint32_t source = server.Give(kPotions, 150, {ItemPlace::Bag, 0, 0});
    const uint32_t target = server.Give(kPotions, 120, {ItemPlace::Bag, 1, 0});
    const uint32_t ring = server.Give(kOneRing, 1, {ItemPlace::Bag, 2, 0});

    bool Split(int count) { return SendClientCmdSplitToInventory(list.SearchID(source), count, kFree); }
    /// The request that was just sent is answered as before; from the next on the manners hold.
    void Then(const Manners& manners) { server.manners = manners; }
    void RunUntilMovesAreSent(size_t moves) {
        // Steps of 50 ms, at most 10 s, stop right after the wanted request has gone out and
        // before a slower answer arrives. A failed ASSERT_EQ leaves only this helper; the test
        // itself goes on.
        for (int frame = 0; frame < 200 && rig.Wire(91).size() < moves; frame++) server.Run(50ms);
        ASSERT_EQ(rig.Wire(91).size(), moves);
    }
    /// An item in the hand, on which the watch is armed.
    uint32_t Watched() {
        const uint32_t id = server.Give(kOneLetter, 1, {ItemPlace::Hand});
        NotifyClientHandItemAdded(id);
        return id;
    }

    /// The player is told `texts`; the lock is free, and a move works.
    void ExpectEnd(const Lines& texts) {
        // The order matters: first the open transaction may run out under the test's manners, then
        // the texts are compared, and only then are the manners reset for the trial move.
        server.Settle();
        EXPECT_EQ(rig.SystemMessages(), texts);
        EXPECT_EQ(server.Differences(), "");
        server.manners = {};
        // A new storage column for each call, as the items of earlier calls stay there.
        const ItemPos cell{pos_repositoryroom, m_ends++, 0};
        if (!list.Hand()) server.Give(kOneLetter, 1, {ItemPlace::Hand});
        // With both ends equal, the held item goes onto the cell. A lock that was left behind
        // would stop this and leave the cell empty.
        SendClientCmdMoveItem(cell, cell);
        server.Run(200ms);
        EXPECT_NE(list.ItemAt(cell), 0) << "the next move";
        EXPECT_EQ(server.Differences(), "");
        rig.Forget();
    }
    /// The same, and it comes no sooner and no later.
    void ExpectEndAfter(ItemServer::Duration time, const char* text) {
        // Silent until 400 ms before the time, told by 400 ms after it. The time counts from this
        // call, not from the request.
        server.Run(time - 400ms);
        EXPECT_EQ(rig.SystemMessages(), Lines{});
        server.Run(800ms);
        EXPECT_EQ(rig.SystemMessages(), Lines{text});
        // The server answers again from here on. The text is still recorded, so ExpectEnd is given
        // it too.
        Then({});
        ExpectEnd({text});
    }

private:
    int m_ends = 0;
};

// --- Moves and drags ------------------------------------------------------------------------------------------------

TEST_F(Transaction, AMoveHoldsTheLockUntilItIsBothAcknowledgedAndReported) {
    for (const bool acknowledgesFirst : {false, true}) {
        Then({.acknowledgesFirst = acknowledgesFirst, .gap = 1s});
        // The first pass lifts the ring and the second puts it back, as both ends name C.
        SendClientCmdMoveItem(C, C);
        server.Run(500ms);
        // After 500 ms one of the two answers has come and the other is still 1 s behind it, so
        // neither this drag nor the merge may start.
        SendClientCmdMoveItemDrag(A, kFree);
        EXPECT_FALSE(SendClientCmdMoveItemClickChain(A, B));
        EXPECT_TRUE(list.IsLockOperation());
        server.Run(700ms);
        EXPECT_EQ(server.Differences(), "");
    }
    // One request from each pass and none for the attempts in between.
    EXPECT_EQ(rig.sent.size(), 2u);
}

TEST_F(Transaction, WhatADragLeavesInTheHandWaitsForTheNextDrag) {
    // The ring takes the potions' cell and the potions end up in the hand.
    SendClientCmdMoveItemDragWithReturn(C, A, C);
    server.Settle();
    EXPECT_EQ(list.ItemAt(A), list.SearchID(ring));
    EXPECT_EQ(list.Hand(), list.SearchID(source));

    // The hand is still full, so B does not move; the held stack goes to the first free cell,
    // (0,1), instead.
    SendClientCmdMoveItemDrag(B, kFree);
    server.Settle();
    EXPECT_EQ(list.ItemAt(B), list.SearchID(target));
    EXPECT_EQ(PlaceOf(list.SearchID(source)), InBag(0, 1));
    ExpectEnd({});
}

TEST_F(Transaction, ARepeatedReportOfThePickUpIsSkipped) {
    SendClientCmdMoveItemDrag(C, kFree);
    Then({.delay = 1s});
    server.Run(200ms);
    // By now the ring is in the hand and its placement awaits an answer. Read as a new report,
    // these equal ends would put the ring back on C.
    rig.ReceiveRecords(CoreRig::Bytes{115, 3, 2, 0, 3, 2, 0});
    ExpectEnd({});
}

TEST_F(Transaction, MovesTimeOut) {
    Then(kIgnores);
    SendClientCmdMoveItem(C, C);
    ExpectEndAfter(8s, kNoAnswer);

    Then(kIgnores);
    EXPECT_TRUE(SendClientCmdEquipItemSwap(C, On(EquipPart::Ring1)));
    ExpectEndAfter(8s, kNoAnswer);

    // Refusing still acknowledges, but no move is reported. With that answer the end comes after
    // about 10.1 s instead of 8.
    Then({.delay = 1s, .refusesMoves = true});  // the acknowledgement renews the patience
    SendClientCmdMoveItemDrag(C, kFree);
    ExpectEndAfter(10100ms, kNoAnswer);

    SendClientCmdMoveItemDrag(C, kFree);
    // The pick-up is answered and the placement is not, which has to time out as well.
    Then(kIgnores);
    ExpectEndAfter(8s, kNoAnswer);
}

TEST_F(Transaction, AChangeOfEquipmentEndsWithItsAcknowledgement) {
    // An acknowledgement without a report ends a change of equipment, unlike a move within the
    // bag, which needs both.
    Then(kRefuses);
    SendClientCmdMoveItemDrag(C, On(EquipPart::Ring1));
    EXPECT_TRUE(list.IsLockOperation());
    server.Run(100ms);
    EXPECT_EQ(server.Differences(), "");
    // Each is refused for a reason of its own: a ring is no helmet, potions are no ring, and
    // during a trade even the right piece is not put on.
    EXPECT_FALSE(SendClientCmdEquipItemSwap(C, On(EquipPart::Head)));
    EXPECT_FALSE(SendClientCmdEquipItemSwap(A, On(EquipPart::Ring1)));
    StartTrade();
    EXPECT_FALSE(SendClientCmdEquipItemSwap(C, On(EquipPart::Ring1)));
}

TEST_F(Transaction, NothingWaitsWithoutAConnectionOrAfterItsEnd) {
    rig.connected = false;
    SendClientCmdMoveItemDrag(C, kFree);
    EXPECT_FALSE(SendClientCmdMoveItemClickChain(A, B));
    EXPECT_FALSE(Split(10));
    EXPECT_FALSE(player.AutoAwayItem(ring));
    EXPECT_EQ(server.Differences(), "");

    rig.connected = true;
    Then(kIgnores);
    const std::function<void()> starts[] = {[&] { SendClientCmdMoveItemDrag(C, kFree); }, [&] { Split(10); },
                                            [&] { SendClientCmdMoveItemClickChain(A, B); },
                                            [&] { player.AutoAwayItem(ring); }};
    for (const auto& start : starts) {
        start();
        EXPECT_TRUE(HasPendingClientItemMoveTransaction());
        // The reset must leave nothing half done on the client, whichever of the four was waiting.
        ResetClientItemMoveState();
        EXPECT_EQ(server.Differences(), "");
    }
    // This lock was taken by no move, so the reset has no right to free it.
    list.LockOperation();
    ResetClientItemMoveState();
    EXPECT_TRUE(list.IsLockOperation()) << "it is a purchase's";
}

// --- Splits ---------------------------------------------------------------------------------------------------------

TEST_F(Transaction, ASplitOffStackGoesToItsCellOrTheFirstFreeOne) {
    // Refused before anything is sent: the whole stack, none of it, a cell outside the bag and a
    // cell that is taken.
    EXPECT_FALSE(Split(150));
    EXPECT_FALSE(Split(0));
    EXPECT_FALSE(SendClientCmdSplitToInventory(list.SearchID(source), 10, {pos_repositoryroom}));
    EXPECT_FALSE(SendClientCmdSplitToInventory(list.SearchID(source), 10, B));
    ASSERT_TRUE(Split(10));
    // 0x89, 0x13 is the id of the source stack, 5001, low byte first; the 10 after it is the
    // count.
    EXPECT_EQ(rig.wire, (std::vector<CoreRig::Bytes>{{133, 0x89, 0x13, 0, 0, 10, 0, 0, 0, 0}}));
    // The chosen cell is taken while the split is under way, so the new stack goes to the first
    // free cell, (0,1).
    server.Give(kOneLetter, 1, {ItemPlace::Bag, 4, 4});
    ExpectEnd({});
    EXPECT_EQ(CountAt(InBag(0, 1)), 10);
    EXPECT_EQ(CountAt(A), 140);
}

TEST_F(Transaction, ASplitWithoutRoomIsMergedBack) {
    constexpr char kNoRoom[] = "Hanh trang khong du o trong de tach vat pham!";
    const auto splitIntoAFullBag = [&](const Manners& manners) {
        // FillBag of the case before has covered (4,4). The blocker is taken away at once, because
        // a split onto a taken cell is refused.
        if (const auto* blocker = server.bag.At({ItemPlace::Bag, 4, 4})) rig.Receive(server.bag.Take(blocker->id)[0]);
        ASSERT_TRUE(SendClientCmdSplitToInventory(list.ItemAt(A), 10, kFree));
        // Filled only after the split has been sent, so the new stack finds no room when it
        // arrives. The manners set next apply to the merge back.
        FillBag();
        Then(manners);
    };
    splitIntoAFullBag({});
    ExpectEnd({kNoRoom});
    EXPECT_EQ(CountAt(A), 150);

    splitIntoAFullBag({.holdsBackAcknowledgement = true});
    ExpectEnd({kNoRoom});
    EXPECT_EQ(CountAt(A), 150);

    splitIntoAFullBag(kRefuses);
    // The ten stay apart here, so a second text follows the one about the missing room.
    ExpectEnd({kNoRoom, "Khong the gop lai vat pham da tach. Hay mo lai hanh trang de kiem tra."});

    // A server that exchanges like stacks instead of adding them up makes the merge back
    // impossible.
    splitIntoAFullBag({.exchangesStacks = true});
    ExpectEnd({kNoRoom, "Khong the gop lai vat pham tach sau khi hanh trang thay doi."});
}

TEST_F(Transaction, ASplitWaitsOutATrade) {
    ASSERT_TRUE(Split(10));
    StartTrade();
    // The stack stays in the hand for the whole trade, longer than any of the usual waits, and
    // goes to its cell once the trade has ended.
    server.Run(20s);
    EXPECT_NE(list.Hand(), 0);
    EXPECT_EQ(server.Differences(), "");
    server.EndTrade(true);
    server.Settle();
    EXPECT_EQ(CountAt(kFree), 10);
}

TEST_F(Transaction, ASplitThatIsNotAnsweredIsWatchedFor) {
    Then({.delay = 6s});
    ASSERT_TRUE(Split(10));
    Then({});
    server.Run(8100ms);
    // The late split no longer blocks other moves, yet its ten still reach the cell they were
    // meant for.
    EXPECT_FALSE(list.IsLockOperation());
    ExpectEnd({});
    EXPECT_EQ(CountAt(kFree), 10);

    Then(kIgnores);
    ASSERT_TRUE(SendClientCmdSplitToInventory(list.SearchID(source), 10, InBag(5, 5)));
    // The player is told only after about 38 s, much later than the 8 s of a move.
    ExpectEndAfter(38s, "Vat pham tach den cham. Hay mo lai hanh trang de dong bo.");
}

TEST_F(Transaction, APlacementNeedsOnlyOneOfItsAnswers) {
    const Manners cases[] = {{.holdsBackReport = true},
                             {.acknowledgesFirst = true, .gap = 400ms},  // the late report is skipped
                             {.holdsBackAcknowledgement = true}};
    int y = 5;
    for (const Manners& manners : cases) {
        // Set before the split, so that split and placement both meet these manners. Each case
        // uses a lower cell of column 5.
        Then(manners);
        ASSERT_TRUE(SendClientCmdSplitToInventory(list.SearchID(source), 10, InBag(5, y)));
        ExpectEnd({});
        EXPECT_EQ(CountAt(InBag(5, y++)), 10);

        // ExpectEnd has reset the manners, so they are set again for the hand watch's own
        // placement.
        Then(manners);
        const uint32_t letter = Watched();
        ExpectEnd({});
        EXPECT_EQ(PlaceOf(list.SearchID(letter)).place, pos_equiproom);
    }
}

TEST_F(Transaction, ASplitWhosePlacementIsNotAnswered) {
    ASSERT_TRUE(Split(10));
    // The split itself is answered as before; it is the placement that gets no answer.
    Then(kIgnores);
    server.Run(1s);
    Then({});
    ExpectEnd({});
    EXPECT_EQ(CountAt(A), 150) << "merged back";

    ASSERT_TRUE(Split(10));
    Then(kIgnores);
    server.Run(100ms);
    // With the source gone there is no stack to merge back onto, so the second split ends with a
    // text instead of quietly.
    server.Say(server.bag.Take(source));
    ExpectEndAfter(8s, "Tach vat pham khong nhan duoc xac nhan tu may chu.");
}

TEST_F(Transaction, ASplitOffStackThatIsMovedAwayBeforeTheAcknowledgementIsMissed) {
    Then({.gap = 1s});
    ASSERT_TRUE(Split(10));
    server.Run(500ms);
    // The report has come and the acknowledgement is 1 s behind. In between the stack moves from
    // (4,4) to (5,5), on the server and by a report on the client, so that both still agree while
    // the awaited cell is empty.
    server.bag.Put(Item[list.ItemAt(kFree)].m_ID, {ItemPlace::Bag, 5, 5});
    rig.ReceiveRecords(CoreRig::Bytes{115, 3, 4, 4, 3, 5, 5});
    ExpectEnd({"Khong the dat vat pham da tach vao hanh trang."});
}

// --- Merges ---------------------------------------------------------------------------------------------------------

TEST_F(Transaction, AMergeFillsTheTargetAndReturnsTheRest) {
    for (const bool acknowledgesFirst : {false, true}) {
        // The first pass has changed both counts. From 150 and 120 the target fills up to its
        // limit of 200, and 150 + 120 - 200 = 70 go back to A.
        server.Say(server.bag.SetAmount(source, 150));
        server.Say(server.bag.SetAmount(target, 120));
        server.Run(100ms);
        Then({.acknowledgesFirst = acknowledgesFirst, .gap = 200ms});
        ASSERT_TRUE(SendClientCmdMoveItemClickChain(A, B));
        ExpectEnd({});
        EXPECT_EQ(CountAt(A), 70);
        EXPECT_EQ(CountAt(B), 200);
    }
    EXPECT_FALSE(SendClientCmdMoveItemClickChain(A, B)) << "it is full";
    EXPECT_FALSE(SendClientCmdMoveItemClickChain(A, C));

    server.Give(kPotions, 5, {ItemPlace::Bag, 4, 4});
    Then({.holdsBackAcknowledgement = true});
    ASSERT_TRUE(SendClientCmdMoveItemClickChain(kFree, A));
    ExpectEnd({});
    // 70 + 5 = 75, under the limit, so nothing returns.
    EXPECT_EQ(CountAt(A), 75);
}

TEST_F(Transaction, AMergeThatFailsLeavesBothStacksWhereTheyWere) {
    const auto expectUndone = [&](const char* text) {
        ExpectEnd({text});
        EXPECT_EQ(list.ItemAt(A), list.SearchID(source));
        EXPECT_EQ(list.ItemAt(B), list.SearchID(target));
    };
    Then({.exchangesStacks = true});
    SendClientCmdMoveItemClickChain(A, B);
    expectUndone(kCannotMerge);

    for (const Manners& manners : {kIgnores, kRefuses}) {
        SendClientCmdMoveItemClickChain(A, B);
        // The first request, which lifts the source, is answered. The second, onto the target, is
        // ignored or refused for 1 s, after which the server answers the undoing.
        Then(manners);
        server.Run(1s);
        Then({});
        expectUndone(kCannotMerge);
    }

    Then(kIgnores);
    SendClientCmdMoveItemClickChain(A, B);
    ExpectEndAfter(8s, "Gop vat pham khong nhan duoc xac nhan tu may chu.");
}

/// What happens to the bag while the n-th request of a merge is on its way.
struct Mishap {
    // ALetterArrives blocks A, the cell to which the source or its rest must return. The other two
    // take away a stack that the merge still needs.
    enum Kind { ALetterArrives, TheSourceGoes, TheTargetGoes };

    size_t request;
    bool exchangesStacks;
    Kind kind;
    const char* text;

    // Lets GoogleTest print a readable parameter when a case fails.
    friend void PrintTo(const Mishap& mishap, std::ostream* out) {
        *out << "request " << mishap.request << ", kind " << mishap.kind;
    }
};

struct DisturbedMerge : Transaction, testing::WithParamInterface<Mishap> {};

TEST_P(DisturbedMerge, EndsWithItsText) {
    const Mishap& mishap = GetParam();
    Then({.delay = 200ms, .exchangesStacks = mishap.exchangesStacks});
    ASSERT_TRUE(SendClientCmdMoveItemClickChain(A, B));
    // The delay of 200 ms leaves time for the mishap between a request and its answer.
    RunUntilMovesAreSent(mishap.request);
    if (mishap.kind == Mishap::ALetterArrives)
        server.Say(server.bag.Give(kOneLetter));  // on the cell that the source has left
    else
        server.Say(server.bag.Take(mishap.kind == Mishap::TheSourceGoes ? source : target));
    ExpectEnd({mishap.text});
}

// The requests are: 1 lifts the source, 2 puts it on the target, 3 returns the rest to A. With
// exchanged stacks 3 clicks the target cell again to swap them back, and 4 returns the source to
// A. Each row strikes while that request is still unanswered.
constexpr Mishap kMishaps[] = {
    {1, false, Mishap::TheTargetGoes, "Khong the gop vat pham do trang thai da thay doi."},
    {2, false, Mishap::ALetterArrives, "Vi tri cu cua vat pham da bi thay doi."},
    {2, false, Mishap::TheTargetGoes, "Khong the phuc hoi vat pham sau khi gop that bai."},
    {3, false, Mishap::ALetterArrives, "Khong the dat phan vat pham con lai ve vi tri cu."},
    {3, true, Mishap::TheSourceGoes, "Khong the phuc hoi hai chong vat pham sau khi gop that bai."},
    {4, true, Mishap::ALetterArrives, "Khong the phuc hoi vat pham sau khi gop that bai."},
};
INSTANTIATE_TEST_SUITE_P(Steps, DisturbedMerge, testing::ValuesIn(kMishaps));

// --- The hand watch and discards ------------------------------------------------------------------------------------

TEST_F(Transaction, TheWatchWaitsForTheEndOfTheFirstSync) {
    ResetClientItemMoveState();
    server.Give(kOneLetter, 1, {ItemPlace::Hand});
    SendClientCmdMoveItemDrag(A, kFree);
    server.Settle();
    // Nothing is sent before this call. The watch then waits a little longer still: it is silent
    // for 400 ms, and the hand is empty by 700 ms.
    NotifyClientInventorySyncComplete();
    server.Run(400ms);
    EXPECT_TRUE(rig.sent.empty());
    server.Run(300ms);
    EXPECT_EQ(list.Hand(), 0);
}

TEST_F(Transaction, APlacementIsTriedThreeTimes) {
    Then(kIgnores);
    Watched();
    // Within 25 s the third request has gone out and is waiting; the player is told about 0.6 s
    // later.
    server.Run(25s);
    EXPECT_EQ(rig.Wire(91).size(), 3u);
    ExpectEndAfter(600ms, "Khong nhan duoc xac nhan dat vat pham tren tay.");

    // Each time an item arrives on the cell before the refusal does.
    Then({.delay = 200ms, .refusesMoves = true});
    Watched();
    for (size_t attempt = 1; attempt <= 3; attempt++) {
        RunUntilMovesAreSent(attempt);
        server.Say(server.bag.Give(kOneRing));
    }
    ExpectEnd({"Khong the dat vat pham tren tay vao hanh trang."});
}

TEST_F(Transaction, APlacementThatAFailedTradeUndoesIsAskedForAgain) {
    Then(kIgnores);
    Watched();
    // Long enough for the watch to send its placement, which goes unanswered.
    server.Run(600ms);
    Then({});
    server.StartTrade();
    // The ignored request is answered by hand during the trade, so the letter reaches the bag
    // there. The failed trade undoes that and returns it to the hand, where the watch must ask a
    // second time.
    server.Say(server.bag.Answer(rig.wire.at(0)));
    server.EndTrade(false);
    server.Settle();
    EXPECT_EQ(rig.Wire(91).size(), 2u);
    EXPECT_EQ(server.Differences(), "");
}

TEST_F(Transaction, APlacementThatALikeStackAnswersIsNotTakenForDone) {
    Then({.delay = 200ms});
    const uint32_t held = server.Give(kPotions, 30, {ItemPlace::Hand});
    NotifyClientHandItemAdded(held);
    RunUntilMovesAreSent(1);
    const uint32_t inTheWay = server.Give(kPotions, 190, {ItemPlace::Bag, 0, 1});
    server.Run(500ms);
    // The stack of 190 took the cell first, so the server filled it to 200 and left 30 - 10 = 20
    // in the hand. The answer names the awaited cell, but the placement is not done while
    // something is still held.
    ASSERT_EQ(CountAt({pos_hand}), 20);
    server.Say(server.bag.Take(inTheWay));
    ExpectEnd({});
    EXPECT_EQ(CountAt(InBag(0, 1)), 20);
}

TEST_F(Transaction, WithAFullBagTheWatchDropsWhatMayBeDropped) {
    FillBag();
    const uint32_t letter = Watched();
    // Without a connection the drop cannot be sent; it must be made up for afterwards, not
    // forgotten.
    rig.connected = false;
    server.Run(2s);
    rig.connected = true;
    ExpectEnd({"Vat pham tren tay dang cho xu ly."});
    EXPECT_EQ(server.bag.Find(letter), nullptr);
}

TEST_F(Transaction, WithAFullBagTheWatchAsksOnceAboutWhatIsBound) {
    using CoreDataChangedId::GiveOpen;
    FillBag();
    const uint32_t letter = Watched();
    Item[list.Hand()].m_Bound = 1;
    server.Run(5s);
    // A bound item is not dropped without asking, and 5 s bring one question, not several.
    ASSERT_EQ(rig.Changes<GiveOpen>().size(), 1u);
    EXPECT_EQ(rig.Changes<GiveOpen>()[0].give.confirmFunction, "__zq_local_hand_discard");
    // The dialog carries the pool index, while its closing is told with the item's id.
    EXPECT_EQ(rig.Changes<GiveOpen>()[0].give.parameter, list.Hand());

    // The answer is no, so the letter stays in the hand and the question is not repeated.
    NotifyClientHandItemDiscardDialogClosed(letter, false);
    server.Run(5s);
    EXPECT_EQ(rig.Changes<GiveOpen>().size(), 1u);
    server.Say(server.bag.Take(ring));
    server.Run(3s);
    EXPECT_EQ(list.ItemAt(C), list.SearchID(letter)) << "it went on looking for room";

    const uint32_t second = Watched();
    Item[list.Hand()].m_WireWord1 = 0xFFFE;
    server.Run(1s);
    // Here the player agrees: the throw is requested before the dialog reports its closing, and
    // the end comes without a text.
    EXPECT_TRUE(player.ThrowAwayItem());
    NotifyClientHandItemDiscardDialogClosed(second, true);
    ExpectEnd({});
    EXPECT_EQ(server.bag.Find(second), nullptr);
}

TEST_F(Transaction, ADialogThatDoesNotOpenIsNotTriedAgain) {
    struct Scene : IClientCallback {
        // Read while the global still points at the rig's own callback, so that changes can be
        // passed on to it.
        IClientCallback* rig = l_pDataChangedNotifyFunc;
        void CoreDataChanged(const CoreChange& change) override {
            // The failure is told from inside the notice, before the opening call has returned.
            if (std::holds_alternative<CoreDataChangedId::GiveOpen>(change))
                NotifyClientHandItemDiscardDialogOpenFailed();
            rig->CoreDataChanged(change);
        }
    };
    rig.Plug<Scene>(l_pDataChangedNotifyFunc);
    FillBag();
    Watched();
    Item[list.Hand()].m_ExpireYear = 2090;
    server.Run(10s);
    // One text after 10 s of waiting shows that the opening was not tried again.
    ExpectEnd({"Khong the mo bang huy vat pham. Hay mo Lenh bai tan thu."});
}

TEST_F(Transaction, DiscardsTimeOut) {
    Then(kIgnores);
    // A ring in the bag has to come into the hand first, and that step times out with its own
    // text.
    ASSERT_TRUE(player.AutoAwayItem(ring));
    ExpectEndAfter(8s, "Khong the dua vat pham len tay de huy.");

    Then({.delay = 1s, .refusesMoves = true});  // the acknowledgement renews the patience
    ASSERT_TRUE(player.AutoAwayItem(ring));
    ExpectEndAfter(10100ms, "Khong the dua vat pham len tay de huy.");

    const uint32_t held = server.Give(kOneLetter, 1, {ItemPlace::Hand});
    Then(kIgnores);
    // Already in the hand, so the discard request itself is the one that goes unanswered.
    ASSERT_TRUE(player.AutoAwayItem(held));
    ExpectEndAfter(8s, "Khong nhan duoc xac nhan huy vat pham.");
    EXPECT_EQ(PlaceOf(list.SearchID(held)), InBag(0, 1)) << "the watch has put it away";

    // Accepted again because the timeout has cleared the mark. The letter lies in the bag now, and
    // without a connection the request cannot be sent, which has a text of its own.
    ASSERT_TRUE(player.AutoAwayItem(held)) << "it is no longer marked";
    rig.connected = false;
    server.Run(1s);
    rig.connected = true;
    ExpectEnd({"Khong the gui yeu cau huy vat pham."});
}
