// Using, throwing away and moving, as the player asks for them.

#include "base/text/DamagedTexts.h"
#include "core/item/ClientItemMove.h"
#include "core/shell/KGameglobalSet.h"
#include "tests/core/bag/BagTest.h"

using Bytes = CoreRig::Bytes;

struct ItemAction : BagTest {
    ItemAction()
        : BagTest([](GameFolder& folder) {
              AddItemTables(folder);
              // The row serves two tests: 4|1|0 is the list behind the token that is usable in
              // stacks, and 12 is the number that `CheckThisItem` looks for under NoTrade.
              folder.AddLoose("settings/forbititmap.txt", "IsUseStack\tNoTrade\n4|1|0\t12\n");
          }) {}
};

// A stack of potions is counted down at once, from 5 to 4, before the server has answered. A
// single piece stays at 1, and so does the stack of fireworks at 5: there only the request goes
// out.
TEST_F(ItemAction, WhatIsUsedIsCountedDownAndAskedOfTheServer) {
    struct {
        ItemRecipe what;
        ItemPos pos;
        int count;
        bool isUsed;
        int left;
    } const cases[] = {
        {kLifePotion, InBag(2, 7), 5, true, 4},
        {kLifePotion, {pos_immediacy, 2, 0}, 1, true, 1},
        {kLifePotion, {pos_repositoryroom}, 5, false, 5},
        {kLifePotion, {pos_exbox2room}, 5, false, 5},
        {kToken, InBag(2, 7), 5, true, 4},  // listed as usable in stacks
        {kIronOre, InBag(2, 7), 5, false, 5},
        {kIronOre, InBag(2, 7), 1, true, 1},
        {kFirework, InBag(2, 7), 5, true, 5},  // its script decides
        {kTownPortal, InBag(2, 7), 1, true, 1},
        {kSteel, InBag(2, 7), 1, false, 1},
    };
    for (const auto& [what, pos, count, isUsed, left] : cases) {
        const int item = Own(what, pos, count);
        SCOPED_TRACE(Item[item].m_Name);
        EXPECT_EQ(player.ApplyUseItem(item, pos), isUsed);
        EXPECT_EQ(Item[item].m_StackCount, left);
        // Only these two bytes differ between the requests: 7 and 3 for cell (2, 7) of the bag, 0
        // and 7 for the quick-use bar.
        const uint8_t y = pos.y, place = pos.place == pos_equiproom ? 3 : 7;
        const Bytes request{89, 2, 1, 0, 0, 0, y, place, 0, 0, 0, 0, 0, 0, 0, 0};
        // The flag serves as the length: one request if the item is used, an empty list if not. A
        // refusal must therefore send nothing.
        EXPECT_EQ(rig.wire, std::vector<Bytes>(isUsed, request));
        // Most cases use the same cell, so it has to be free again.
        list.Remove(item);
    }
    // Four cases are refused, but only one of them opens a box.
    EXPECT_EQ(scene.boxes.size(), 1u) << "for the stack of ore";
}

TEST_F(ItemAction, AStackIsNotUsedWhileTheServerIsPickingItUp) {
    const int moved = Own(kLifePotion, InBag(0, 0), 5), other = Own(kLifePotion, InBag(1, 0), 5);
    // No answer is delivered, so the move stays open. It blocks the moved stack, whose count stays
    // at 5, but not the other one.
    SendClientCmdMoveItemDrag(InBag(0, 0), InBag(3, 3));
    EXPECT_FALSE(player.ApplyUseItem(moved, InBag(0, 0)));
    EXPECT_EQ(Item[moved].m_StackCount, 5);
    EXPECT_TRUE(player.ApplyUseItem(other, InBag(1, 0)));
}

TEST_F(ItemAction, SomeThingsCannotBeUsedHere) {
    const int potion = Own(kLifePotion, InBag(0, 0), 5), portal = Own(kTownPortal, InBag(1, 0));
    // With 2 here the potion is refused with a message; with 1, further down, it can be used.
    Item[potion].m_SoulLockId = 2;
    EXPECT_FALSE(player.ApplyUseItem(potion, InBag(0, 0)));
    EXPECT_TRUE(Showed("MSG_ITEM_MEDICINE_CANNOT_USE"));
    // The same portal is usable in the test above, where the character is still in fight mode.
    own.SetFightMode(false);
    EXPECT_FALSE(player.ApplyUseItem(portal, InBag(1, 0)));
    EXPECT_EQ(scene.boxes.size(), 1u);

    Item[potion].m_SoulLockId = 1;
    EXPECT_TRUE(player.ApplyUseItem(potion, InBag(0, 0)));
    StartTrade();
    // The potion was usable a moment ago, so the trade is the reason. The count of 4 comes from
    // that earlier use.
    EXPECT_FALSE(player.ApplyUseItem(potion, InBag(0, 0)));
    EXPECT_EQ(Item[potion].m_StackCount, 4);
    EXPECT_TRUE(KPlayer::CheckThisItem(12, "NoTrade"));
}

TEST_F(ItemAction, RingsFillBothFingersAndTheThirdReplacesTheFirst) {
    std::vector<int> rings;
    for (int y = 0; y < 3; y++) {
        rings.push_back(list.SearchID(server.Give(kOneRing, 1, {ItemPlace::Bag, 4, y})));
        // The item is right but the cell is wrong, and the request is refused before the proper
        // one is made.
        EXPECT_FALSE(player.ApplyUseItem(rings.back(), InBag(5, 5))) << "not where it lies";
        EXPECT_TRUE(player.ApplyUseItem(rings.back(), InBag(4, y)));
        // The answer has to arrive before the next ring is used, as the choice of finger depends
        // on what is worn by then.
        server.Settle();
    }
    EXPECT_EQ(rig.Wire(91).back(), (Bytes{91, 2, 7, 3, 4, 0, 2}));
    // The first ring lands in the cell that the third one left.
    EXPECT_EQ(PlaceOf(rings[0]), InBag(4, 2));
    EXPECT_EQ(PlaceOf(rings[1]), On(EquipPart::Ring2));
    EXPECT_EQ(PlaceOf(rings[2]), On(EquipPart::Ring1));

    // With (0, 0) taken, the ring that comes off goes to (1, 0), the next cell of the row, and not
    // to (0, 1).
    server.Give(kOneLetter, 1, {ItemPlace::Bag, 0, 0});
    EXPECT_TRUE(list.AutoChangeItem(rings[1]));
    server.Settle();
    EXPECT_EQ(PlaceOf(rings[1]), InBag(1, 0)) << "row by row";
    player.AutoChangeItem(rings[1], InBag(1, 0), On(EquipPart::Ring2));
    server.Settle();
    // Without a free cell the ring cannot come off, and a box says so.
    FillBag();
    EXPECT_FALSE(list.AutoChangeItem(rings[1]));
    EXPECT_EQ(scene.boxes.size(), 1u);
    EXPECT_EQ(server.Differences(), "");
}

TEST_F(ItemAction, AnItemIsMovedToAFreeCellOfAnotherRoom) {
    // This sword fills the cells (0, 0) to (0, 2) of the storage, so the second one is expected
    // right below it, at (0, 3).
    server.Give(kOneSword, 9, {ItemPlace::Storage, 0, 0});
    const int sword = list.SearchID(server.Give(kOneSword, 9, {ItemPlace::Bag, 2, 1}));
    ItemPos to;
    EXPECT_TRUE(player.MoveItemBetweenContainers(sword, InBag(2, 1), room_repository, &to));
    server.Settle();
    EXPECT_EQ(to, (ItemPos{pos_repositoryroom, 0, 3}));
    // A move takes two requests: one lifts the sword at its bag cell, the other lays it down in
    // the storage.
    EXPECT_EQ(rig.Wire(91), (std::vector<Bytes>{{91, 1, 2, 3, 2, 1, 3}, {91, 3, 0, 4, 0, 3, 4}}));
    EXPECT_EQ(PlaceOf(sword), to);

    EXPECT_FALSE(player.ApplyAutoMoveItem(sword, to, room_immediacy));
    EXPECT_TRUE(Showed("MSG_TRADE_SELF_ROOM_FULL"));
    EXPECT_FALSE(player.ApplyAutoMoveItem(sword, to, room_tradeback));
}

TEST_F(ItemAction, ABagItemIsLiftedAndThrownAwayAMomentAfterTheAcknowledgement) {
    const uint32_t ring = server.Give(kOneRing, 1, {ItemPlace::Bag, 2, 1}), other = server.Give(kOneRing, 1, {});
    EXPECT_TRUE(player.AutoAwayItem(ring));
    // The first ring is still on its way to the hand, so a second cannot be thrown away.
    EXPECT_FALSE(player.AutoAwayItem(other));
    // The answer is handed over directly, and the waiting time counts from here.
    for (const auto& answer : server.bag.Answer(rig.wire[0])) rig.Receive(answer);
    // The limit is 50 ms: after 49 the poll sends nothing, and one more brings the request to
    // throw.
    rig.Wait(49ms);
    PollClientItemMoveState();
    EXPECT_EQ(rig.wire.size(), 1u);
    rig.Wait(1ms);
    PollClientItemMoveState();
    EXPECT_EQ(rig.wire, (std::vector<Bytes>{{91, 1, 2, 3, 2, 1, 3}, {94}}));
    // The throw itself has not been answered yet, so the list stays locked.
    EXPECT_TRUE(list.IsLockOperation());
}

TEST_F(ItemAction, NothingIsThrownAwayWhileAMoveMayChangeTheHand) {
    const uint32_t ring = server.Give(kOneRing, 1, {ItemPlace::Bag, 2, 1});
    server.Give(kOneRing, 1, {});
    StartTrade();
    SendClientCmdMoveItemDrag(InBag(0, 0), {pos_traderoom});
    server.Settle();
    // This move back from the trade room is left unanswered.
    SendClientCmdMoveItemDrag({pos_traderoom}, InBag(0, 0));
    // The list is not locked, so the refusal below comes from the open move alone.
    EXPECT_FALSE(list.IsLockOperation());
    EXPECT_FALSE(player.AutoAwayItem(ring));
}

TEST_F(ItemAction, TheHeldItemIsThrownAwayUnlessItIsBoundOrATradeRuns) {
    // The hand is still empty.
    EXPECT_FALSE(player.ThrowAwayItem());
    KItem& held = Item[list.SearchID(server.Give(kOneRing, 1, {ItemPlace::Hand}))];
    held.m_Bound = 1;
    _gameGlobalSet.throwAwayItem = 0;
    EXPECT_FALSE(player.ThrowAwayItem());
    EXPECT_EQ(rig.SystemMessages(), Lines{SystemText(DamagedTexts::kNoThrowingBound)});
    // With 1 a bound item may be thrown away, so the next refusal can only be due to the trade.
    _gameGlobalSet.throwAwayItem = 1;
    StartTrade();
    EXPECT_FALSE(player.ThrowAwayItem());
    EXPECT_EQ(rig.SystemMessages(), Lines{SystemText(DamagedTexts::kNoThrowingInTrade)});

    server.EndTrade(false);
    server.Run(100ms);
    EXPECT_TRUE(player.ThrowAwayItem());
    server.Settle();
    EXPECT_EQ(list.GetItemCount(), 0);
    EXPECT_EQ(server.Differences(), "");
}

TEST_F(ItemAction, ASecondOfAKindForTheBarIsWarnedOf) {
    Own(kLifePotion, {pos_hand});
    // The bar is empty here, so there is nothing to warn of. The second call differs only in the
    // potion that lies on the bar by then.
    player.MoveSkill({pos_immediacy}, {});
    EXPECT_EQ(rig.SystemMessages().size(), 0u);
    Own(kLifePotion, {pos_immediacy});
    player.MoveSkill({pos_immediacy}, {});
    EXPECT_EQ(rig.SystemMessages().size(), 1u);
}
