// The moves that a server may report, applied to the list.

#include "tests/core/bag/BagTest.h"

using ItemExchange = BagTest;

TEST_F(ItemExchange, AtOneCellTheHandSwapsWithWhatLiesThere) {
    // The sword covers (1, 2) to (1, 4). The armor is wider and would also need (2, 4), where the
    // ring lies, so the swap fails until the ring is removed.
    const int sword = Own(kSword, InBag(1, 2)), armor = Own(kArmor, {pos_hand}), ring = Own(kRing, InBag(2, 4));
    list.ExchangeItem(InBag(1, 2), InBag(1, 2));
    list.ExchangeItem(InBag(1, 3), InBag(1, 3));
    EXPECT_EQ(list.Hand(), armor) << "it does not fit, and the second cell is not the sword's first";
    EXPECT_EQ(Notices(), Lines{});

    list.Remove(ring);
    // The character sits down first, to show that a successful exchange makes it stand up again.
    own.ProcNetCommand(NPCCMD::Sit);
    rig.Step(2);
    ASSERT_EQ(own.m_nActionState, NpcActionState::Sit);
    rig.Forget();
    list.ExchangeItem(InBag(1, 2), InBag(1, 2));
    EXPECT_EQ(list.Hand(), sword);
    // The order counts: the sword leaves its cell, the armor leaves the hand, the sword comes to
    // the hand and the armor to the cell. Ids follow the order of creation, so 1 is the sword and
    // 2 the armor.
    EXPECT_EQ(Notices(), (Lines{"6 -1 c5 1,2", "1 -2 c5 1,2", "1 +1 c5 1,2", "6 +2 c5 1,2"}));
    rig.Step(2);
    EXPECT_EQ(own.m_nActionState, NpcActionState::Stand);
}

TEST_F(ItemExchange, WithAnEmptyHandAnItemSlidesEvenOverItsOwnCells) {
    const int sword = Own(kSword, InBag(0, 0));
    // Three cells from row 8 on do not fit into the bag, so the sword stays and no notice is
    // given.
    list.ExchangeItem(InBag(0, 0), InBag(0, 8));
    // The old cells (0, 0) to (0, 2) and the new ones (0, 1) to (0, 3) overlap. The sword must not
    // be stopped by itself.
    list.ExchangeItem({pos_equiproom, 0, 0, 1, 0}, InBag(0, 1));
    EXPECT_EQ(PlaceOf(sword), InBag(0, 1));
    EXPECT_EQ(Notices(), (Lines{"6 -1 c5 0,0 flag", "6 +1 c5 0,1"}));
}

TEST_F(ItemExchange, EachPlaceHasItsRuleForTrades) {
    struct {
        ITEM_POSITION place;
        bool normally, inTrade;
    } const cases[] = {
        {pos_equiproom, true, true},       {pos_partnerroom, true, true}, {pos_giveroom, true, true},
        {pos_repositoryroom, true, false}, {pos_exbox2room, true, false}, {pos_immediacy, true, false},
        {pos_cailiaoroom, true, false},    {pos_tonequip, true, false},   {pos_traderoom, false, true},
        {pos_trade1, false, false},        {pos_hand, false, false},
    };
    for (const bool trading : {false, true}) {
        // The trade starts with the second round and is never ended, so it still runs after the
        // loops.
        if (trading) StartTrade();
        for (const auto& [place, normally, inTrade] : cases) {
            const int potion = Own(kLifePotion, {pos_hand});
            // Both cells are empty, so the call can only lay down what the hand holds. An empty
            // hand afterwards means that the place took it.
            list.ExchangeItem({place, 1, 0}, {place, 2, 0});
            EXPECT_EQ(list.Hand() == 0, trading ? inTrade : normally) << place << " " << trading;
            // Removed whether it was laid down or not, since the next case needs a free hand.
            list.Remove(potion);
        }
    }
    const int stored = Own(kRing, {pos_repositoryroom});
    // In a trade the storage refused a move between two cells just now, yet with the same cell
    // twice the ring is still picked up.
    list.ExchangeItem({pos_repositoryroom}, {pos_repositoryroom});
    EXPECT_EQ(list.Hand(), stored) << "an exchange at one cell is never refused";
}

TEST_F(ItemExchange, StacksMergeAsFarAsTheyHold) {
    Own(kLifePotion, InBag(0, 0), 190);
    Own(kLifePotion, {pos_hand}, 5);
    // The target cell (1, 0) does not matter here: the held potions join the stack at the first
    // cell, 190 + 5 = 195, and the hand is empty.
    list.ExchangeItem(InBag(0, 0), InBag(1, 0));
    EXPECT_EQ(CountAt(InBag(0, 0)), 195);
    EXPECT_EQ(list.GetItemCount(), 1);

    const int held = Own(kLifePotion, {pos_hand}, 30);
    // Only 5 of the 30 fit under the limit of 200, and 25 stay in the hand.
    list.ExchangeItem(InBag(0, 0), InBag(1, 0));
    EXPECT_EQ(CountAt(InBag(0, 0)), 200);
    EXPECT_EQ(CountAt({pos_hand}), 25);

    // This swap does not merge: the stack of 25 goes to the cell and the full one to the hand.
    EXPECT_TRUE(list.ApplyAuthoritativeHandCellSwap(InBag(0, 0)));
    EXPECT_EQ(PlaceOf(held), InBag(0, 0));
    // An empty cell has nothing to swap, so the call fails though the hand is full.
    EXPECT_FALSE(list.ApplyAuthoritativeHandCellSwap(InBag(3, 3)));
}

TEST_F(ItemExchange, TheQuickUseBarTakesOneStackOfAKindAndNoEquipment) {
    Own(kLifePotion, {pos_immediacy, 0, 0});
    const int potion = Own(kLifePotion, {pos_hand});
    // Slot 2 is free, but the same potion already lies in slot 0, and one stack of a kind is the
    // limit for the whole bar.
    list.ExchangeItem({pos_immediacy, 1, 0}, {pos_immediacy, 2, 0});
    EXPECT_TRUE(Showed("MSG_ITEM_SAME_DETAIL_IN_IMMEDIATE"));
    list.Remove(potion);
    const int ring = Own(kRing, {pos_hand});
    list.ExchangeItem({pos_immediacy, 1, 0}, {pos_immediacy, 2, 0});
    EXPECT_EQ(list.Hand(), ring);

    Own(kRing, InBag(0, 0));
    // Moving straight from the bag is refused like laying down from the hand, but with a box.
    EXPECT_FALSE(list.AutoMoveItem(InBag(0, 0), {pos_immediacy, 3, 0}));
    EXPECT_EQ(scene.boxes.size(), 1u);
}

TEST_F(ItemExchange, APieceThatCannotBeWornLeavesTheOldOneOn) {
    const int sword = Own(kSword, On(EquipPart::Weapon)), blade = Own(kBlade, {pos_hand});
    // The blade asks for more strength than the player has. The two notices show that the sword is
    // taken off for the attempt and then put back.
    list.ExchangeItem(On(EquipPart::Weapon), On(EquipPart::Weapon));
    EXPECT_EQ(list.GetEquipment(EquipPart::Weapon), sword);
    EXPECT_EQ(Notices(), (Lines{"6 -1 c9 0,1", "6 +1 c9 0,1"}));

    // Strength is the only thing that changes, and the same call now swaps the two.
    player.m_BaseAttributes.strength = 50;
    list.ExchangeItem(On(EquipPart::Weapon), On(EquipPart::Weapon));
    EXPECT_EQ(list.GetEquipment(EquipPart::Weapon), blade);
    EXPECT_EQ(list.Hand(), sword);
}

TEST_F(ItemExchange, NothingIsLaidOverAnItemThatWasNotTakenOut) {
    Own(kRing, On(EquipPart::Ring2));
    Own(kRing, {pos_tonequip, 7});
    Own(kRing, InBag(0, 0));
    const int held = Own(kRing, {pos_hand});
    // The first position is empty, so nothing is taken out, and the ring at the second must not be
    // covered by the held one. The next call checks the same in another room.
    list.ExchangeItem(On(EquipPart::Ring1), On(EquipPart::Ring2));
    list.ExchangeItem({pos_tonequip, 6}, {pos_tonequip, 7});
    // An index far outside the room must change nothing.
    list.ExchangeItem({pos_tonequip, 200}, {pos_tonequip, 200});
    EXPECT_FALSE(list.AutoMoveItem(InBag(0, 0), {pos_tonequip, 7}));
    EXPECT_EQ(list.Hand(), held);
    EXPECT_EQ(Notices(), Lines{});
}

TEST_F(ItemExchange, AnItemThatTheGiveBoxOnlyShowsCannotBePickedThere) {
    const int ring = Own(kRing, InBag(0, 0));
    // The ring keeps its place in the bag; the give box only shows it as well. An exchange there
    // must not bring it to the hand.
    list.PlaceItem(0, 0, ring, 1, 1, room_give);
    list.ExchangeItem({pos_giveroom}, {pos_giveroom});
    EXPECT_EQ(list.Hand(), 0);
    // Success proves that the ring was still shown in the box after the exchange.
    EXPECT_TRUE(list.PickUpItem(0, 0, ring, 1, 1, room_give));
}

TEST_F(ItemExchange, RoadsFromRoomToRoom) {
    struct {
        ItemRecipe what;
        ITEM_POSITION from, to;
        bool moves;
    } const cases[] = {
        {kSword, pos_equiproom, pos_repositoryroom, true}, {kLifePotion, pos_equiproom, pos_immediacy, true},
        {kLetter, pos_equiproom, pos_immediacy, false},    {kLifePotion, pos_equiproom, pos_cailiaoroom, true},
        {kRing, pos_equiproom, pos_cailiaoroom, false},    {kLifePotion, pos_cailiaoroom, pos_equiproom, true},
        {kRing, pos_cailiaoroom, pos_exbox1room, false},   {kRing, pos_equiproom, pos_tonequip, true},
        {kRing, pos_tonequip, pos_equiproom, true},        {kRing, pos_tonequip, pos_giveroom, false},
        {kRing, pos_equiproom, pos_trade1, false},         {kRing, pos_equiproom, pos_hand, false},
    };
    for (const auto& [what, from, to, moves] : cases) {
        const int item = Own(what, {from, 1, 0});
        // The cells differ, x 1 and x 2, so the place afterwards tells whether the item moved.
        EXPECT_EQ(list.CompleteMoveItemAfterServerAck({from, 1, 0}, {to, 2, 0}), moves) << from << " to " << to;
        EXPECT_EQ(PlaceOf(item), (moves ? ItemPos{to, 2, 0} : ItemPos{from, 1, 0}));
        // A move gives two notices, one for leaving and one for arriving. A refusal gives none.
        EXPECT_EQ(Notices().size(), moves ? 2u : 0u);
        EXPECT_EQ(InconsistenciesOfItemList(), "");
        list.Remove(item);
    }
    // The bag is empty by now and no item has the id 4711, so the move is refused as invalid.
    EXPECT_FALSE(list.AutoMoveItem(InBag(0, 0), {pos_repositoryroom}, 4711));
    // The refusal leaves more than one record. The first is dropped, as `Showed` accepts only a
    // single system message.
    rig.changes.erase(rig.changes.begin());
    EXPECT_TRUE(Showed("MSG_ITEM_INVALID"));
}

TEST_F(ItemExchange, OneReportPutsAPieceOnAndOneTakesItOff) {
    const int sword = Own(kSword, InBag(0, 0));
    EXPECT_TRUE(list.CompleteMoveItemAfterServerAck(InBag(0, 0), On(EquipPart::Weapon)));
    // The type is 0 with this sword and -1 with no weapon at all.
    EXPECT_EQ(list.GetWeaponType(), 0);
    rig.Forget();
    EXPECT_TRUE(list.CompleteMoveItemAfterServerAck(On(EquipPart::Weapon), InBag(4, 4)));
    EXPECT_EQ(list.GetWeaponType(), -1);
    EXPECT_EQ(PlaceOf(sword), InBag(4, 4));
    EXPECT_EQ(Notices(), (Lines{"6 -1 c9 0,1", "6 +1 c5 4,4"}));

    const int dart = Own(kDart, On(EquipPart::Weapon));
    // The sword covers (4, 4) to (4, 6), so (4, 5), where the dart is to go, is one of its own
    // cells. The sword has to leave the bag before the dart is laid down.
    EXPECT_TRUE(list.AutoEquip(InBag(4, 4), InBag(4, 5), Item[sword].m_ID, EquipPart::Weapon, false));
    EXPECT_EQ(PlaceOf(sword), On(EquipPart::Weapon));
    EXPECT_EQ(PlaceOf(dart), InBag(4, 5));
}
