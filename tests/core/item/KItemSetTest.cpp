/*
 * Checks the shared pool of item records: which index is handed out, how ids are found again, and
 * that a reused record starts clean. Indexes start at 1, and 0 reports failure. The wear rates,
 * read through the same ItemSet, are checked last.
 */
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using namespace TestItems;

TEST(KItemSet, TheRecordFreedLastIsHandedOutFirst) {
    ItemRig rig;
    for (const int index : {1, 2, 3}) EXPECT_EQ(ItemSet.AddCilentItem(kSword), index);
    // Only the first 3 and the first 1 free a record. The second 1, the 0, the unused 7 and
    // kMaxItem must change nothing, or an index would be handed out twice. The next additions
    // therefore get 1, then 3, then the fresh 4.
    for (const int index : {3, 1, 1, 0, 7, kMaxItem}) ItemSet.Remove(index);
    EXPECT_EQ(ItemSet.GetCount(), 1);
    for (const int index : {1, 3, 4}) EXPECT_EQ(Item[ItemSet.Add(Item[2])].m_PoolIndex, index);
    EXPECT_EQ(ItemSet.AddCilentItem({.version = -1}), 0);

    while (ItemSet.FindFreeItemSet()) ItemSet.AddOther(kRing);
    EXPECT_EQ(ItemSet.GetCount(), 1023);
    EXPECT_EQ(ItemSet.AddCilentItem(kSword) + ItemSet.AddGold(kGoldHelm) + ItemSet.Add(Item[2]), 0);
    ItemSet.ReSetItem();
    EXPECT_EQ(ItemSet.GetCount(), 0);
}

TEST(KItemSet, FindsTheNewestItemOfAnId) {
    ItemRig rig;
    ItemSet.SetID(ItemSet.AddCilentItem(kSword));
    ItemSet.SetID(ItemSet.AddCilentItem(kSword));
    Built(kRing).m_ID = 100;
    // SetID numbered the first two 100 and 101. The ring shares 100 and is newer, so it hides item
    // 1 until it is removed.
    EXPECT_EQ((std::array{ItemSet.SearchID(100), ItemSet.SearchID(101), ItemSet.SearchID(102)}), (std::array{3, 2, 0}));
    ItemSet.Remove(3);
    EXPECT_EQ(ItemSet.SearchID(100), 1);
}

TEST(KItemSet, NothingOfARecordsLastItemShowsThrough) {
    ItemRig rig;
    KItem& first = Built(With(kSword, [](auto& r) { r.magicLevels = {1}, r.expiry.year = 2030; }));
    EXPECT_EQ(first.m_ExpireYear, 2030);
    first.m_ID = 77;
    ItemSet.Remove(first.m_PoolIndex);

    const KItem& unknown = Built(Piece(EquipmentKind::Ring, 50));
    EXPECT_EQ(&unknown, &first);
    EXPECT_EQ(unknown.m_Name, "");
    EXPECT_FALSE(unknown.IsBlue());
    EXPECT_EQ((std::array{unknown.m_Durability, unknown.m_ExpireYear, ItemSet.SearchID(77)}), (std::array{-1, 0, 0}));
}

TEST(KItemSet, WearRates) {
    // The file sets a single rate, so the others checked here show the built-in values.
    ItemRig rig({{"settings/item/abraderate.ini", "[Move]\nRing2=9\n"}});
    using enum AbradeCause;
    EXPECT_EQ(ItemSet.GetAbradeRange(Attack, EquipPart::Weapon), 256);
    EXPECT_EQ(ItemSet.GetAbradeRange(Defend, EquipPart::Head), 64);
    EXPECT_EQ(ItemSet.GetAbradeRange(Move, EquipPart::Ring2), 9);
    EXPECT_EQ(ItemSet.GetAbradeRange(AbradeCause{4}, EquipPart::Head), 0);
    for (const int part : {-1, 16, 17}) EXPECT_EQ(ItemSet.GetAbradeRange(Equip, EquipPart{part}), 0);
}
