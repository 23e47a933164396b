/*
 * Checks what the server's item descriptions do to the client's item list and item pool.
 * practice::Bag writes a description; Hear sends it through the rig and returns the pool item that
 * then holds the id, while Translated stops at the client record so that its bytes can be changed
 * before ReceiveRecords. The tests compare the item, its place, the notices and the pool count.
 * The last one feeds in 20000 rounds of random, often damaged records and checks consistency after
 * each round.
 */
#include "core/ports/AssistantPort.h"
#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/core/bag/BagTest.h"

#include <random>

using practice::Bag;
using Bytes = CoreRig::Bytes;

struct ItemMessages : BagTest {
    /// The item is described whether it fits or not.
    KItem& Hear(const practice::OwnedItem& item) {
        rig.Receive(Bag::Describe(item));
        return Item[list.SearchID(item.id)];
    }
    static Bytes Translated(std::span<const uint8_t> message) {
        Bytes record;
        TranslateServerPacket(message, record);
        return record;
    }
    /// No server message becomes this form.
    void Refresh(const practice::OwnedItem& item) {
        // Byte 0, the record's id, stays. Clearing the byte after it turns the description into a
        // refresh of an item already held, and ReceiveRecords takes the record behind the
        // translation.
        Bytes record = Translated(Bag::Describe(item));
        record[1] = 0;
        rig.ReceiveRecords(record);
    }
};

TEST_F(ItemMessages, AnItemIsBuiltFromItsSeedAndLuck) {
    ItemRecipe recipe = kBlade;
    recipe.series = 3, recipe.level = 4, recipe.luck = 9, recipe.seed = 0xC0FFEE, recipe.magicLevels = {{1, 1, 1, 1}};
    const int built = ItemSet.AddCilentItem(recipe);
    // A copy, not a reference: the pool slot is given back on the next line, before the message
    // builds its own item from the same seed.
    const KItem expected = Item[built];
    ItemSet.Remove(built);

    const KItem& item =
        Hear({7,
              {.particular = 1, .series = 3, .level = 4, .luck = 9, .magicLevels = {1, 1, 1, 1}, .seed = 0xC0FFEE},
              17,
              {ItemPlace::Storage, 2, 5}});
    EXPECT_EQ(PlaceOf(item.m_PoolIndex), (ItemPos{pos_repositoryroom, 2, 5}));
    EXPECT_TRUE(item.IsBlue());
    EXPECT_EQ(item.m_BaseAttribs, expected.m_BaseAttribs);
    EXPECT_EQ(item.m_MagicAttribs, expected.m_MagicAttribs);
    EXPECT_EQ(item.m_Luck, 9);
    EXPECT_EQ(item.m_RandSeed, 0xC0FFEEu);
}

TEST_F(ItemMessages, OneNumberIsCountOrDurability) {
    // A stack of 30 shows 30 as count and as durability. 5000 is over the 200 that kPotions may
    // hold and falls to 1, not to 200. A sword keeps a count of 1 and takes the number as
    // durability, with 0 raised to 1. Ring and letter have no durability, hence -1.
    struct {
        Goods goods;
        int sent, count, durability, most;
    } const cases[] = {
        {Stack(kLifePotion, 50), 30, 30, 30, 50},
        {kPotions, 5000, 1, 1, 200},
        {kOneSword, 30, 1, 30, 50},
        {kOneSword, 0, 1, 1, 50},
        {kOneRing, 1, 1, -1, -1},
        {kOneLetter, 7, 1, -1, -1},
    };
    for (const auto& [goods, sent, count, durability, most] : cases) {
        const KItem& item = Hear({7, goods, sent});
        EXPECT_EQ((std::array{item.m_StackCount, item.m_Durability, item.GetMaxDurability()}),
                  (std::array{count, durability, most}))
            << item.m_Name;
    }
}

TEST_F(ItemMessages, AKnownIdReplacesItsItemButNotThePartnersOffer) {
    Hear({7, kOneSword, 10, {ItemPlace::Worn, 3}});
    Hear({7, kOneSword, 20, {ItemPlace::Bag, 0, 0}});
    EXPECT_EQ(Hear({7, kOneSword, 30, {ItemPlace::Bag, 0, 1}}).m_Durability, 30);
    EXPECT_EQ(Hear({7, kOneSword, 40, {ItemPlace::QuickBar}}).m_Durability, 30) << "refused: the old one stays";
    EXPECT_EQ(list.GetItemCount(), 1);
    EXPECT_EQ(list.GetWeaponType(), -1);

    // During a trade one id may be in the list twice: ring 8 as the partner's offer and ring 8 in
    // the bag, which with the sword makes 3. The end of the trade clears the offer, so SearchID(8)
    // finds the one in the bag and 2 items remain.
    StartTrade();
    Hear({8, kOneRing, 1, {ItemPlace::PartnerOffer}});
    Hear({8, kOneRing, 1, {ItemPlace::Bag, 3, 3}});
    EXPECT_EQ(list.GetItemCount(), 3);
    server.EndTrade(true, true);
    server.Run(100ms);
    EXPECT_EQ(PlaceOf(list.SearchID(8)), InBag(3, 3));
    EXPECT_EQ(list.GetItemCount(), 2);
}

TEST_F(ItemMessages, WornPiecesGoByTheirKind) {
    Goods goldSword = Stack(kGoldSword, 0);
    goldSword.generation = 1;
    // The sword goes to the weapon slot although 12 was sent. For rings the number still chooses
    // between the two slots: 9 gives Ring2, 4 gives Ring1.
    EXPECT_EQ(PlaceOf(Hear({1, goldSword, 9, {ItemPlace::Worn, 12}}).m_PoolIndex), On(EquipPart::Weapon));
    EXPECT_EQ(PlaceOf(Hear({2, kOneRing, 1, {ItemPlace::Worn, 9}}).m_PoolIndex), On(EquipPart::Ring2));
    EXPECT_EQ(PlaceOf(Hear({3, kOneRing, 1, {ItemPlace::Worn, 4}}).m_PoolIndex), On(EquipPart::Ring1));
    EXPECT_EQ(rig.Changes<CoreDataChangedId::PlayerDataRefresh>().size(), 3u);
}

TEST_F(ItemMessages, AnItemThatTheTablesLackTakesThePlaceAndCellsOfItsMessage) {
    // Without a table row the size comes from the message: 2 by 3 takes 6 of the bag's 60 cells
    // and leaves 54.
    const KItem& unknown = Hear({1, {.genre = 1, .detail = 900, .width = 2, .height = 3}});
    EXPECT_EQ(unknown.m_Name, "");
    EXPECT_EQ(list.GetFreePositionCount(1, 1, room_equiproom), 54);
    EXPECT_EQ(PlaceOf(Hear({2, {.detail = 7, .particular = 900}, 1, {ItemPlace::Worn}}).m_PoolIndex),
              On(EquipPart::Head));
    // A size larger than the bag is not taken over; the width falls back to 1.
    EXPECT_EQ(Hear({3, {.detail = 3, .width = 11, .height = 11}, 1, {ItemPlace::Bag, 5, 0}}).m_Width, 1);
}

TEST_F(ItemMessages, AnItemWhoseCellIsTakenGoesIntoTheHandAndThenNowhere) {
    struct Assistant : AssistantPort {
        std::vector<uint32_t> added;
        void ZqAutoObservePickupItemAdded(uint32_t id, int, int, int) override { added.push_back(id); }
    };
    const auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    Hear({1, kOneRing});
    rig.Forget();
    Hear({2, kOneRing});
    EXPECT_EQ(Notices(), (Lines{"6 +2 c1 0,0", "1 +2 c1 0,0"}));
    list.LockOperation();
    // Ring 1 has the cell and ring 2 the hand, so ring 3 must leave nothing behind in the pool.
    // The lock ends all the same, and the assistant has heard only of the ring that reached its
    // cell.
    Hear({3, kOneRing});
    EXPECT_EQ(ItemSet.GetCount(), 2);
    EXPECT_FALSE(list.IsLockOperation());
    EXPECT_EQ(assistant.added, std::vector{1u});

    rig.Step(10);
    EXPECT_EQ(rig.sent, (std::vector<Bytes>{{92, 3, 0, 1, 3, 0, 1}})) << "the watch places it";
}

TEST_F(ItemMessages, ARefreshRebuildsAPurplePieceAndGrowsItOnlyIntoFreeCells) {
    practice::OwnedItem ring{7, kOneRing};
    ring.goods.generation = 2;
    ring.goods.magicLevels = {kStrengthRow};
    // The reference is kept across both refreshes, so these must rebuild the item in the same pool
    // slot.
    const KItem& item = Hear(ring);
    Hear({8, kOneRing, 1, {ItemPlace::Bag, 0, 2}});
    ring.goods.magicLevels = {kStrengthRow, kDexterityRow};
    ring.goods.height = 2;
    Refresh(ring);
    EXPECT_EQ(item.IsPurple(), 2);
    EXPECT_EQ(item.m_MagicAttribs[1].value1, 7);
    // A height of 2 fitted above the ring in (0,2). A height of 3 would need that cell, so the old
    // size stays.
    ring.goods.height = 3;
    Refresh(ring);
    EXPECT_EQ(item.m_Height, 2);
}

TEST_F(ItemMessages, NewMagicOnAWornPieceCountsAtOnce) {
    Hear({7, kOneRing, 1, {ItemPlace::Worn, 7}});
    const int life = own.m_nCurLifeMax;
    Bytes record;
    // Offset 1 names item 7 and offset 69 holds the new attribute. The ring is on already, so the
    // record itself has to raise the life maximum.
    RecordWriter(record, ServerMessageId::SyncMagic, 229).put(1, 7).put(69, KMagicAttrib{MagicAttribId::lifemax_v, 40});
    rig.ReceiveRecords(record);
    EXPECT_EQ(own.m_nCurLifeMax, life + 40);
}

TEST_F(ItemMessages, DamagedOnesLeaveListAndPoolConsistent) {
    // A fixed seed makes a failing round come back on the next run.
    std::mt19937 random(3);
    const auto below = [&](uint32_t limit) { return static_cast<uint8_t>(random() % limit); };
    const auto anyMove = [&](uint8_t id) {
        const auto anyPlace = [&] { return below(2) ? below(4) : below(18); };
        const auto anyX = [&] { return static_cast<uint8_t>(below(8) ? below(9) : 52 + below(4)); };
        // A move is id, then place, x and y of both ends. Half of the moves are made to stay
        // within one place, and a third get two equal ends, the form in which an item goes into or
        // out of the hand.
        Bytes record{id, anyPlace(), anyX(), below(2), anyPlace(), anyX(), below(2)};
        if (below(2)) record[4] = record[1];
        if (below(3) == 0) std::copy_n(&record[1], 3, &record[4]);
        return record;
    };
    const Goods goods[] = {kPotions, kOneRing, kOneSword, Stack(kHorse, 0), Stack(kMask, 0)};
    for (int round = 0; round < 20000; round++) {
        Bytes record;
        switch (below(8)) {
            case 0:
            case 1:
                record = Translated(Bag::Describe({1u + below(40), goods[below(5)], below(255)}));
                // Bytes 33 to 35 of a description are its place and cell, here replaced by a
                // random triple.
                std::copy_n(&anyMove(0)[1], 3, &record[33]);
                break;
            case 2: RecordWriter(record, ServerMessageId::SyncMagic, 229).put(1, below(40)); break;
            case 3: record = {113, below(120), 0, 0, 0}; break;
            case 4: record = anyMove(142); break;
            default: record = anyMove(115);
        }
        // A third of the records are damaged, in one byte and one more for each 20 bytes of
        // length. The index starts at 1, so the record's id survives and the damage reaches the
        // handler meant.
        for (int changes = below(3) ? 0 : 1 + record.size() / 20; changes > 0; changes--)
            record[1 + below(record.size() - 1)] = below(2) ? 255 : below(255);
        if (below(50) == 0) record.resize(1 + below(record.size() - 1));
        rig.ReceiveRecords(record);

        if (below(100) == 0) rig.ReceiveRecords(Bytes{118, below(3), 1, 0, 0, 0, 0, 0, 0, 0});
        if (below(200) == 0) rig.ReceiveRecords(Bytes{121, below(2)});
        if (below(20) == 0) rig.Step();
        rig.Forget();
        // The printed record is the round's main one; a 118, a 121 or a step may have followed it.
        ASSERT_EQ(InconsistenciesOfItemList(), "") << round << testing::PrintToString(record);
    }
    // Shows that the run did not pass just because everything was refused.
    EXPECT_GT(list.GetItemCount(), 10);
}
