/*
 * Drives the client's item list directly: Make builds a pool item and Own also puts it into the
 * list at a place. The tests follow an item through adding, moving and removing, and compare
 * places, notices, counts, purses and what is sent. Trades and gives each take a backup at their
 * start, and the Recover calls bring the list back to it. Several places depend on outside state,
 * so tests start a trade or add a settings file first.
 */
#include "base/file/Path.h"
#include "base/script/ScriptSet.h"
#include "core/item/ZqPartnerBag.h"
#include "tests/core/bag/BagTest.h"

using ItemList = BagTest;

TEST_F(ItemList, EachPlaceTellsItsWindowWhatComesAndGoes) {
    // pos_trade1 takes and releases items only while a trade is on.
    StartTrade();
    struct {
        ItemPos pos;
        const char *added, *removed;
    } const cases[] = {
        {{pos_hand, 3, 3}, "6 +1 c1 0,0", "6 -0 c1 0,0"},
        {On(EquipPart::Weapon), "6 +1 c9 0,1", "6 -1 c9 0,1"},
        {InBag(2, 1), "6 +1 c5 2,1", "6 -1 c5 2,1"},
        {{pos_partnerroom, 2, 1}, "6 +1 c6 2,1", "6 -1 c6 2,1"},
        {{pos_exbox3room, 2, 1}, "6 +1 c14 2,1", "6 -1 c14 2,1"},
        {{pos_trade1, 9, 1}, "16 +1 c8 9,1", "16 -1 c0 9,1"},
        {{pos_immediacy, 8, 0}, "6 +1 c3 8,0", "6 -1 c3 8,0"},
        {{pos_giveroom, 2, 1}, "6 +1 c19 2,1", "6 -1 c0 0,0"},
        {{pos_cailiaoroom, 2, 1}, "6 +1 c21 2,1 flag", "6 -1 c21 2,1 flag"},
        {{pos_tonequip, 60, 0}, "6 +1 c20 60,0", "6 -1 c20 60,0"},
    };
    for (const auto& [pos, added, removed] : cases) {
        // The dart covers one cell and can be a weapon, so it fits each of the places.
        const int dart = Make(kDart);
        EXPECT_EQ(list.Add(dart, pos), 1);
        EXPECT_EQ(list.ItemAt(pos), dart);
        EXPECT_EQ(InconsistenciesOfItemList(), "");
        EXPECT_TRUE(list.Remove(dart));
        EXPECT_EQ(Notices(), (Lines{added, removed}));
    }
}

TEST_F(ItemList, ARefusedItemChangesNothing) {
    for (const ItemPos& pos : {ItemPos{pos_hand}, On(EquipPart::Weapon), InBag(0, 2), ItemPos{pos_tonequip, 5}})
        Own(kSword, pos);
    const int sword = Make(kSword);
    // The places are taken, out of range, of the wrong kind for a sword, or closed because no
    // trade is on. These refusals are silent, while those for lack of room further down show a
    // message.
    const ItemPos refused[] = {
        {pos_hand},      On(EquipPart::Weapon), On(EquipPart::Head), {pos_equip, 17},
        {pos_equip, -1}, {pos_tonequip, 5},     {pos_tonequip, 100}, {pos_tonequip, -1},
        {pos_traderoom}, {pos_trade1},          {ITEM_POSITION{9}},  {pos_none},
        {pos_immediacy}, {pos_exbox1room, 6},
    };
    for (const ItemPos& pos : refused) EXPECT_EQ(list.Add(sword, pos), 0) << testing::PrintToString(pos);
    EXPECT_TRUE(rig.changes.empty());
    // A sword is 1 by 3: from (0,0) it reaches the one lying at (0,2), and from row 8 it would
    // need row 10, one past the last.
    EXPECT_EQ(list.Add(sword, InBag(0, 0)), 0);
    EXPECT_TRUE(Showed("MSG_TRADE_SELF_ROOM_FULL"));
    EXPECT_EQ(list.Add(sword, {pos_partnerroom, 0, 8}), 0);
    EXPECT_TRUE(Showed("MSG_EQUIP_ROOM_FULL"));
    EXPECT_EQ(list.Add(list.Hand(), InBag(3, 3)), 0) << "owned already";
    // An item without an id is refused even where there is room.
    Item[sword].m_ID = 0;
    EXPECT_EQ(list.Add(sword, InBag(3, 3)), 0);
    // The list never took the sword over, so the test has to free it.
    ItemSet.Remove(sword);
}

TEST_F(ItemList, AFreedSlotIsTakenFirstAndForgetsItsLock) {
    const int first = Own(kRing, InBag(0, 0)), second = Own(kRing, InBag(0, 1)), third = Own(kRing, InBag(0, 2));
    list.setLock(second, 14);
    EXPECT_EQ(list.getLock(second), 14);
    EXPECT_TRUE(list.RemoveAt(InBag(0, 1)));
    // Slot 2 of the three is free and is used before a fourth. The lock belonged to the slot's
    // former item and must not pass to the new one.
    const int fourth = Own(kRing, InBag(0, 3));
    EXPECT_EQ(list.FindSame(fourth), 2);
    EXPECT_EQ(list.getLock(fourth), 0);

    // The walk goes from the newest item to the oldest, not by slot number, and gives one entry
    // with item 0 before the null pointer.
    EXPECT_EQ(list.GetFirstItem()->item, fourth);
    for (const int item : {third, first, 0}) EXPECT_EQ(list.GetNextItem()->item, item);
    EXPECT_EQ(list.GetNextItem(), nullptr);
}

TEST_F(ItemList, WholeRoomsAndTheWholeListAreEmptied) {
    StartTrade();
    Own(kArmor, {pos_repositoryroom, 0, 0});
    Own(kSword, {pos_repositoryroom, 2, 1});
    Own(kSword, On(EquipPart::Weapon));
    const int offered = Own(kRing, {pos_trade1, 0, 0});
    list.RemoveAllInOneRoom(room_repository);
    // A number without a room of its own must leave the other rooms alone.
    list.RemoveAllInOneRoom(ItemRoom{16});
    EXPECT_EQ(list.GetItemCount(), 2);

    // The trade is ended at the player only, so the list still holds the partner's piece. Remove
    // refuses it now, yet RemoveAll has to free it, or the pool would not reach 0.
    player.m_MenuState.Release();
    player.m_Trade.Release();
    EXPECT_FALSE(list.Remove(offered)) << "outside a trade";
    list.RemoveAll();
    EXPECT_EQ(ItemSet.GetCount(), 0);
}

TEST_F(ItemList, CountsByKindAndPlace) {
    const int potions = Own(kLifePotion, InBag(1, 0), 30);
    Own(kLifePotion, InBag(0, 1), 4);
    Own(kLifePotion, {pos_immediacy, 2, 0}, 100);
    Own(kLifePotion, {pos_repositoryroom, 0, 0}, 77);
    Own(kManaPotion, InBag(0, 0), 9);
    // GetItemNum counts stacks, the others count units. The bag holds 30 + 4 = 34; with the 100 on
    // the quick bar it is 134. The 77 in storage are in neither sum.
    EXPECT_EQ(list.GetItemNum(ItemGenre::Medicine, 0, 0, 1, pos_equiproom), 2);
    EXPECT_EQ(list.GetItemNum(ItemGenre::Medicine, 0, 0, 2, pos_equiproom), 0);
    EXPECT_EQ(list.GetSameEquipmentItemNum(potions), 34);
    EXPECT_EQ(list.GetSameDetailItemNum(2), 134);
    EXPECT_EQ(list.GetSameDetailItemNum(9), 0);
    EXPECT_EQ(list.GetCountWithNameID(g_FileName2Id("life potion")), 134);
    // The search goes along the rows, so (1,0) comes before (0,1).
    EXPECT_EQ(list.FindSameDetailTypeInEquipment(ItemGenre::Medicine, 0, 0)->index, potions);
    EXPECT_EQ(list.GetSameEquipmentItemNum(Own(kArmor, InBag(3, 3))), 1) << "not one for each cell";
}

TEST_F(ItemList, OfferAndPartnerBagAreSearchedOnlyWhereTheyCanBeUsed) {
    // 999 is a bare mark with no item behind it, which is why the room is cleared again below. It
    // leaves the columns from 7 on.
    list.PlaceItem(0, 0, 999, 7, 4, room_trade);
    EXPECT_EQ(list.SearchItemPosition(1, 2, room_trade), (ItemPos{pos_traderoom, 7, 0}));
    // The grid itself has two free columns at 7, as the next line shows, but SearchItemPosition
    // keeps to the part that can be used, which ends with column 7.
    EXPECT_FALSE(list.SearchItemPosition(2, 1, room_trade));
    EXPECT_EQ(list.CheckCanPlaceInEquipment(2, 1, room_trade), (GridCell{7, 0}));
    list.ClearRoom(room_trade);

    rig.folder.AddLoose("settings/partner/partner_bag.ini", "[Level]\nLevel1=2,2\n");
    // At level 0 the partner's bag has no usable cell. Level 1 opens 2 by 2, where one ring leaves
    // room for another at (1,0) but not for a 2 by 2 item.
    EXPECT_FALSE(list.SearchItemPosition(1, 1, room_partner));
    player.m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, 1);
    Own(kRing, {pos_partnerroom, 0, 0});
    EXPECT_EQ(list.SearchItemPosition(1, 1, room_partner), (ItemPos{pos_partnerroom, 1, 0}));
    EXPECT_FALSE(list.SearchItemPosition(2, 2, room_partner));

    for (const int room : {-1, 5, 9, 14, 16}) EXPECT_FALSE(list.SearchItemPosition(1, 1, ItemRoom{room})) << room;
}

TEST_F(ItemList, ACellIsEmptiedBeforeItIsDrawnAgain) {
    const int lying = Own(kRing, InBag(1, 2)), held = Own(kRing, {pos_hand});
    list.NotifyItemChanged(lying, true);
    list.NotifyItemChanged(held, true);
    list.MenuSetMouseItem();
    // The bag cell gets its removal before the new drawing; the hand is drawn again without one.
    EXPECT_EQ(Notices(), (Lines{"6 -1 c5 1,2", "6 +1 c5 1,2", "6 +2 c1 0,0", "1 -2 c1 0,0"}));
}

// --- Money ----------------------------------------------------------------------------------------------------------

TEST_F(ItemList, MoneyMovesAtOnceAndOnlyTheStorageBoxIsTheServersBusiness) {
    server.SetMoney(100, 50);
    // More than the purse holds, a negative sum and rooms that take no money change nothing. The
    // 10 for the trade move without a request.
    list.ExchangeMoney(room_equiproom, room_repository, 101);
    list.ExchangeMoney(room_equiproom, room_repository, -1);
    list.ExchangeMoney(room_equiproom, room_trade1, 1);
    list.ExchangeMoney(room_equiproom, room_none, 1);
    list.ExchangeMoney(room_equiproom, room_trade, 10);
    EXPECT_TRUE(rig.wire.empty());
    EXPECT_EQ(list.GetEquipmentMoney(), 90);

    list.ExchangeMoney(room_equiproom, room_repository, 30);
    list.ExchangeMoney(room_repository, room_equiproom, 5);
    EXPECT_EQ(list.GetEquipmentMoney(), 65);
    server.Settle();
    // 50 + 30 - 5 = 75.
    EXPECT_EQ(server.bag.money.stored, 75);
    EXPECT_EQ(server.Differences(), "");

    // -1 leaves a purse as it is, so 65 are in the bag, 500 in storage and 10 in the trade.
    // CostMoney does not reach into storage and refuses 76. DecMoney does: 575 - 5 - 170 = 400,
    // with the bag at 0.
    list.SetClient(-1, 500, -1);
    EXPECT_FALSE(list.CostMoney(76));
    EXPECT_TRUE(list.CostMoney(5));
    list.DecMoney(170);
    EXPECT_EQ(list.GetEquipmentMoney(), 0);
    EXPECT_EQ(list.GetMoneyAmount(), 400);
}

TEST_F(ItemList, CoinsAreThePursesOrTheCoinItemsWhicheverAreMore) {
    for (const ItemPos& pos : {InBag(0, 0), ItemPos{pos_repositoryroom}}) {
        KItem& coins = Item[Own(kToken, pos, 10)];
        // Detail type 417 with level 1 makes the token count as a coin.
        coins.m_DetailType = 417;
        coins.m_Level = 1;
    }
    list.SetServer(3);
    // The 10 coins in the bag beat a purse of 3; those in storage do not count. With a purse of 12
    // the purse decides, and 13 is refused because the two are not added up.
    EXPECT_EQ(list.GetEquipmentXu(), 10);
    list.SetServer(12);
    EXPECT_FALSE(list.CostXu(13));
    EXPECT_TRUE(list.CostXu(1));
    EXPECT_EQ(list.GetEquipmentXu(), 11);
}

// --- Backups --------------------------------------------------------------------------------------------------------

TEST_F(ItemList, AFailedTradeReturnsWhatIsStillOwnedAndKeepsWhatWasGained) {
    const int offered = Own(kSword, InBag(0, 0)), moved = Own(kRing, InBag(1, 0)), gone = Own(kRing, InBag(2, 0));
    StartTrade();
    list.AutoMoveItem(InBag(0, 0), {pos_traderoom, 0, 0});
    list.ExchangeItem(InBag(1, 0), InBag(1, 0));
    list.Remove(gone);
    // Gained during the trade: one ring lies on a cell that the returning sword needs, the other
    // on a cell of its own.
    const int inTheWay = Own(kRing, InBag(0, 1)), aside = Own(kRing, InBag(5, 5));
    Own(kArmor, {pos_trade1, 0, 0});

    list.RecoverTrade();
    EXPECT_EQ(PlaceOf(offered), InBag(0, 0));
    EXPECT_EQ(PlaceOf(moved), InBag(1, 0));
    // The sword takes (0,0) to (0,2) again, so the ring moves to the next free cell of the column.
    // The removed ring does not come back and the partner's armor goes, which leaves 4.
    EXPECT_EQ(PlaceOf(inTheWay), InBag(0, 3));
    EXPECT_EQ(PlaceOf(aside), InBag(5, 5));
    EXPECT_EQ(list.GetItemCount(), 4);
}

TEST_F(ItemList, ATradeThatWasNeverDecidedLeavesNothingInTheNext) {
    const int offered = Own(kSword, InBag(2, 2));
    StartTrade();
    list.AutoMoveItem(InBag(2, 2), {pos_traderoom, 0, 0});
    Own(kArmor, {pos_trade1, 0, 0});
    // A new start while the old backup is undecided first undoes the old trade: the sword returns
    // and the partner's armor goes.
    list.StartTrade();
    EXPECT_EQ(PlaceOf(offered), InBag(2, 2));
    EXPECT_EQ(list.GetItemCount(), 1);
}

TEST_F(ItemList, WhatIsInTheWayInAFullBagGoesIntoTheHand) {
    FillBag();
    StartTrade();
    list.AutoMoveItem(InBag(0, 0), {pos_traderoom, 0, 0});
    // The gained ring takes the last free cell, so the offered item can return only if the ring
    // moves into the hand: 60 items in the bag and 1 held.
    const int gained = Own(kRing, InBag(0, 0));
    list.RecoverTrade();
    EXPECT_EQ(list.Hand(), gained);
    EXPECT_EQ(list.GetItemCount(), 61);
}

TEST_F(ItemList, AGiveReturnsOnlyWhatLiesInItsBoxAndLeavesTheTradesBackupAlone) {
    const int given = Own(kRing, InBag(0, 0)), moved = Own(kRing, InBag(1, 0)), late = Own(kRing, InBag(2, 0));
    // Two backups exist at once: the trade's knows the ring at (1,0), the give's knows it at
    // (1,1).
    list.BackupTrade();
    list.ExchangeItem(InBag(1, 0), InBag(1, 1));
    list.StartGive();
    list.AutoMoveItem(InBag(0, 0), {pos_giveroom, 0, 0});
    list.AutoMoveItem(InBag(2, 0), {pos_giveroom, 1, 0});
    list.ExchangeItem(InBag(1, 1), InBag(2, 0));

    list.RecoverGive();
    EXPECT_EQ(PlaceOf(given), InBag(0, 0));
    // This ring was not in the give box, so it keeps the cell it was moved to. That cell was the
    // late ring's, which therefore goes to the first free one, (0,1). The trade's backup still
    // leads back to (1,0).
    EXPECT_EQ(PlaceOf(moved), InBag(2, 0));
    EXPECT_EQ(PlaceOf(late), InBag(0, 1));
    list.RecoverTrade();
    EXPECT_EQ(PlaceOf(moved), InBag(1, 0));
}

// --- Crafting -------------------------------------------------------------------------------------------------------

TEST_F(ItemList, ItemsOnlyPassThroughTheHandAndTheSideRooms) {
    std::vector<int> lasting;
    for (int place = -1; place <= 17; place++)
        if (KItemList::IsRealMovePlace(ITEM_POSITION{place})) lasting.push_back(place);
    EXPECT_EQ(lasting, (std::vector{2, 3, 4, 5, 6, 7, 8, 13}));
}

TEST_F(ItemList, WhatOnlyAServerCanDoChangesAndSendsNothing) {
    const int sword = Own(kSword, InBag(0, 0)), letter = Own(kLetter, InBag(1, 0));
    for (const auto craft : {&KItemList::BlueTiLian, &KItemList::TiLian, &KItemList::WenGang, &KItemList::BlueBianShi,
                             &KItemList::PurpleWenGang, &KItemList::BlueWenGang, &KItemList::QiangHua,
                             &KItemList::LingHe, &KItemList::CilentAddItem})
        EXPECT_FALSE(craft(sword));
    EXPECT_FALSE(list.RongLian(sword, letter));
    // ApplyLockItem answers true here, but the lock stays 0 and no request goes out.
    EXPECT_TRUE(list.IsTaskItemExist() && player.ApplyLockItem(sword, 1));
    list.ApplySetMaskLock(1);
    EXPECT_EQ(std::pair(list.GetItemCount(), list.getLock(sword)), std::pair(2, 0));
    EXPECT_TRUE(rig.sent.empty() && rig.changes.empty());
}

TEST(ItemCrafts, MaterialsAreListedFromTheTwelfthRowAndFusionRunsItsScript) {
    // Tables and script have to be in the folder before the rig starts, hence a rig of its own
    // instead of the fixture.
    CoreRig rig([](GameFolder& folder) {
        AddItemTables(folder);
        TabText table(2, {"Distill", "RongHe"});
        // The header is row 1, so the loop number is the row's number in the table. Rows 2 to 11
        // are filled to show that they are passed over: type 12 is a material and type 11 is not.
        for (int row = 2; row <= 12; row++) table.Row({"4|" + std::to_string(row) + "|1", "7|0|0"});
        folder.AddLoose("settings/item/other_compound.txt", table.Text());
        folder.AddLoose("script/system/sysitemronhe.lua",
                        "function ItemRonHe(a, b) if a == 'sword' and b == 'steel' then return 1 end return 0 end");
    });
    rig.EnterWorld();
    using enum KItemList::Craft;
    EXPECT_TRUE(KItemList::CheckItemType(ItemGenre::Quest, 12, 1, Distill));
    EXPECT_FALSE(KItemList::CheckItemType(ItemGenre::Quest, 11, 1, Distill));
    EXPECT_FALSE(KItemList::CheckItemType(ItemGenre::Quest, 12, 1, RongHe));

    ReLoadScript("\\script\\system\\sysitemronhe.lua");
    const int sword = ItemSet.AddCilentItem(kSword), steel = ItemSet.AddCilentItem(kSteel);
    EXPECT_TRUE(ClientPlayer().m_ItemList.BlueRonHe(sword, steel, {}));
    // The script gets the names in the order of the arguments and accepts sword and steel in that
    // order only.
    EXPECT_FALSE(ClientPlayer().m_ItemList.BlueRonHe(steel, sword, {}));
}
