/*
 * Checks the two windows that show another player's things: the worn equipment and the stall. The
 * helpers build server messages byte by byte from an item recipe, the rig delivers them, and the
 * tests look at the items that g_cViewItem and g_cSellItem then hold in the shared Item pool. The
 * views refer to pool items by index and must give them back when a view is replaced or closed, so
 * several tests compare ItemSet's count with what the views hold. Requests to the server are
 * compared byte for byte.
 */
#include "base/common/KRandom.h"
#include "base/text/Translate.h"
#include "core/player/KSellItem.h"
#include "core/player/KViewItem.h"
#include "core/ports/MarketPort.h"
#include "tests/base/Damage.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using namespace TestItems;
using practice::Message;
using Kind = GenerationKind;

namespace {

// The two low bytes differ, so the order of bytes shows in a request: the id goes out as 4, 3, 0,
// 0.
constexpr uint32_t kSeller = 0x0304;

/// An item as the server describes it in all three messages.
Message& PutItem(Message& message, size_t at, uint32_t id, Kind kind, const ItemRecipe& r) {
    // One byte carries two values: the kind in the upper four bits and the genre in the lower
    // four. All offsets count from the start of the item, which lets the three messages place it
    // where they need it.
    message.Put(at, id).Put<uint8_t>(at + 4, static_cast<int>(kind) << 4 | static_cast<int>(r.genre));
    message.Put<uint16_t>(at + 5, r.detail).Put<uint16_t>(at + 7, r.particular);
    message.Put<uint8_t>(at + 9, r.series).Put<uint8_t>(at + 10, r.level).Put<uint8_t>(at + 11, r.luck);
    // A recipe without magic levels is sent as zeros. The block fills the bytes from 12 up to 36,
    // where the version starts.
    return message.Put(at + 12, r.magicLevels.value_or(MagicLevels{}))
        .Put<uint16_t>(at + 36, r.version)
        .Put(at + 38, r.seed);
}

Message OwnItem(uint32_t id, Kind kind, const ItemRecipe& recipe) {
    Message message({95, 80});
    return PutItem(message, 1, id, kind, recipe).Put<uint16_t>(67, 1).Put<uint8_t>(69, 3);
}

// Worn parts lie in blocks of 64 bytes from byte 10 on, so part 3 starts at 10 + 64 * 3 = 202. The
// blocks of the other parts are left unfilled.
Message Equipment(uint32_t player, int part, uint32_t id, Kind kind, const ItemRecipe& recipe) {
    Message message({149, 1146});
    return PutItem(message.Put(1, player), 10 + 64 * part, id, kind, recipe);
}

struct Offer {
    uint32_t id = 1;
    int price = 500;
    Kind kind = Kind::Ordinary;
    ItemRecipe recipe = kSword;
    std::array<int, 4> xyWidthHeight{};
};

// A header of 12 bytes, with the number of offers at byte 8, is followed by 92 bytes per offer.
// Two offers make 12 + 2 * 92 = 196 bytes. The place and size come 64 bytes into an offer and the
// price 80 bytes in.
Message Stall(const std::vector<Offer>& offers) {
    Message message({157}, 12 + 92 * offers.size());
    message.Put<uint8_t>(3, 2).Put(4, kSeller).Put<int>(8, offers.size());
    for (size_t at = 12; const Offer& offer : offers) {
        PutItem(message, at, offer.id, offer.kind, offer.recipe)
            .Put(at + 64, offer.xyWidthHeight)
            .Put(at + 80, offer.price);
        at += 92;
    }
    return message;
}

/// A stall item in the client's numbering.
Message StallRecord(uint32_t id) { return Message({156, 126}).Put(1, id).Put<uint8_t>(16, 1).Put<uint16_t>(112, 1); }

struct Views : testing::Test {
    Views() { rig.EnterWorld(); }
    // Rows hold an index into the pool, not the item itself, so the reference is good only while
    // the row exists. A missing row throws.
    const KItem& Offered(int row) const { return Item[g_cSellItem.GetRows().at(row).item]; }

    ItemRig rig;
};

}  // namespace

// A message carries only the recipe and the seed, and the client builds the attributes itself. The
// three ways to receive an item must therefore run the same build, or a buyer would see other
// attributes than the owner.
TEST_F(Views, AnItemIsTheSameOwnedWornByAnotherAndOnSale) {
    const ItemRecipe blade = With(kBlade, [](auto& r) { r.level = 6, r.magicLevels = {1, 3, 2}; });
    const std::pair<Kind, ItemRecipe> cases[] = {
        {Kind::Ordinary, blade}, {Kind::Purple, blade}, {Kind::Gold, kGoldSword}, {Kind::Platinum, kPlatinumSword}};
    for (uint32_t id = 1; auto [kind, recipe] : cases) {
        // The product is unsigned and wraps, so each round gets a seed of its own; for id 2 it is
        // 0x3C6EF372.
        recipe.seed = 0x9E3779B9 * id, recipe.luck = 7, recipe.series = 3;
        rig.Receive(OwnItem(100, kind, recipe));
        // Moves the shared random generator between the messages. If a build depended on the state
        // left behind instead of on the item's seed, the copies would differ from here on.
        g_Random(9);
        rig.Receive(Equipment(kSeller, 3, 200, kind, recipe));
        rig.Receive(Stall({{.id = 300, .kind = kind, .recipe = recipe}}));

        const KItem& own = Item[ItemSet.SearchID(100)];
        // Without this, the comparisons below would also hold for items that have no magic
        // attributes at all.
        ASSERT_TRUE(own.m_MagicAttribs[0].IsSet()) << id;
        // as_const gives both pointers the same type, which the braced list needs in order to
        // deduce its own.
        for (const KItem* other : {&std::as_const(Item[g_cViewItem.GetItems()[3]]), &Offered(0)}) {
            EXPECT_EQ(other->m_Name, own.m_Name);
            EXPECT_EQ(other->m_BaseAttribs, own.m_BaseAttribs) << id;
            EXPECT_EQ(other->m_MagicAttribs, own.m_MagicAttribs) << id;
            EXPECT_EQ(other->m_DarkAttribs, own.m_DarkAttribs) << id;
            EXPECT_EQ(other->getItemKind(), own.getItemKind()) << id;
        }
        id++;
    }
}

TEST_F(Views, EquipmentIsAskedForAndReplacesTheLastView) {
    ServerSays::Npc bob = ServerSays::OtherPlayer(kSeller, "Bob");
    bob.level = 33;
    const int index = rig.Meet(bob);
    rig.Forget();
    // Index 0 and kMaxNpc are no valid targets and must send nothing, so the single request
    // recorded below belongs to the real player. Forget() has cleared what the meeting itself
    // sent.
    for (const int npc : {0, kMaxNpc, index}) g_cViewItem.ApplyViewEquip(npc);
    EXPECT_EQ(rig.sent, (std::vector<CoreRig::Bytes>{{115, 4, 3, 0, 0}}));
    EXPECT_EQ(rig.wire, (std::vector<CoreRig::Bytes>{{120, 4, 3, 0, 0}}));

    rig.Receive(Equipment(kSeller, 1, 55, Kind::Ordinary, kArmor));
    const KItem& armor = Item[g_cViewItem.GetItems()[1]];
    EXPECT_EQ(armor.m_ID, 55u);
    // The message names no maker and no level. The maker is filled in as "system", and the level
    // 33 comes from the npc standing nearby.
    EXPECT_EQ(armor.m_Maker, "system");
    EXPECT_EQ(g_cViewItem.GetLevel(), 33);
    EXPECT_EQ(g_cViewItem.GetViewedId(), kSeller);

    // This player is not nearby, so there is no npc to take a name or level from: the name stays
    // empty and the level becomes 1. The empty count shows that the armor of the last view has
    // left the pool.
    rig.Receive(Equipment(999, 0, 0, Kind::Ordinary, {}));
    EXPECT_EQ(ItemSet.GetCount(), 0);
    EXPECT_EQ(g_cViewItem.GetLevel(), 1);
    const auto views = rig.Changes<CoreDataChangedId::ViewPlayerState>();
    ASSERT_EQ(views.size(), 2u);
    EXPECT_TRUE(SameName(views[0].player.name, "Bob"));
    EXPECT_EQ(views[0].player.npcIndex, index);
    EXPECT_EQ(views[1].player, (KUiPlayerItem{"", 999}));
}

// A leading 1, 2 or 3 stands for types 0, 2 and 4 and is cut off: 2000150 becomes 150 of type 2,
// and 15 becomes 5 of type 0. The rest stay whole as type 0: 3000 would leave a price of 0, 4150
// leads with a 4, 2 has no digits left, and the others have ten digits or are negative. The raw
// price keeps the word as it was sent.
TEST_F(Views, ALeadingDigitOfThePriceNamesTheCurrency) {
    const struct {
        int word, price, type;
    } cases[] = {{2'000'150, 150, 2}, {15, 5, 0}, {399'999'999, 99'999'999, 4},      {3000, 3000, 0},
                 {4150, 4150, 0},     {2, 2, 0},  {1'000'000'005, 1'000'000'005, 0}, {-25, -25, 0}};
    for (const auto& c : cases) {
        rig.Receive(Stall({{.price = c.word}}));
        EXPECT_EQ(Offered(0).m_StallPrice, c.price);
        EXPECT_EQ(g_cSellItem.GetPriceTypeByClientIdx(Offered(0).m_PoolIndex), c.type) << c.word;
        EXPECT_EQ(g_cSellItem.GetRawPriceByClientIdx(Offered(0).m_PoolIndex), c.word);
    }
}

TEST_F(Views, AStallOpensChangesAndCloses) {
    g_cSellItem.Check(0, kSeller);
    g_cSellItem.ApplyViewItem(kSeller);
    EXPECT_EQ(rig.sent, (std::vector<CoreRig::Bytes>{{120, 4, 3, 0, 0}}));

    rig.Receive(
        Stall({{.id = 1, .xyWidthHeight = {4, 5, 2, 2}}, {.id = 2, .xyWidthHeight = {0, 0, 11, 4}}, {.id = 3}}));
    EXPECT_EQ(g_cSellItem.GetCount(), 3);
    EXPECT_EQ(g_cSellItem.GetRows()[0].y, 5);
    // Each side of the size is judged by itself. From the first offer's 2 by 2 only the width is
    // taken, and from the second's 11 by 4 only the height; the refused sides come out as 3 and 1.
    EXPECT_EQ((std::array{Offered(0).m_Width, Offered(0).m_Height, Offered(1).m_Width, Offered(1).m_Height}),
              (std::array{2, 3, 1, 4}));
    EXPECT_EQ(rig.Changes<CoreDataChangedId::PlayerShopView>().at(0).seller.id, kSeller);

    // The later rows move up, so row numbers from before a deletion no longer fit.
    g_cSellItem.DeleteItemByClientIdx(Offered(0).m_PoolIndex);
    EXPECT_EQ(Offered(0).m_ID, 2u);
    // With true, the rows go but the two remaining items stay in the pool.
    g_cSellItem.DeleteAll(true);
    EXPECT_EQ(ItemSet.GetCount(), 2);

    // Of the 62 records only 60 find a row: ids 1 to 60 do, while id 0 is no item and id 61 comes
    // when the stall is full.
    for (uint32_t id = 0; id <= 61; id++) rig.ReceiveRecords(StallRecord(id));
    EXPECT_EQ(Offered(59).m_ID, 60u);
    EXPECT_EQ(g_cSellItem.GetCount(), 60);
    g_cSellItem.CancelTrade();
    // Closing also has to account for the two items left in the pool above, since the sum covers
    // the whole pool and not just the rows.
    EXPECT_EQ(ItemSet.GetCount() + g_cSellItem.GetCount(), 0);
    EXPECT_EQ(rig.ChangeNumbers(), (std::vector{60, 1004, 62}));
}

TEST_F(Views, WithPriceTypesOnlyQuotedItemsAreShown) {
    struct Market : MarketPort {
        KStallPriceWire::ViewRow quote{};
        uint32_t asked = 0;

        bool UsesPriceTypes() const override { return true; }
        // Stores the seller and reports success in one step; only an id of 0 would read as a
        // refusal.
        bool RequestNearby(uint32_t seller) override { return (asked = seller); }
        void CloseNearby() override { asked = 0; }
        const KStallPriceWire::ViewRow* NearbyQuote(uint32_t id) const override { return id == 2 ? &quote : nullptr; }
    };
    auto& market = rig.Plug<Market>(g_pMarket);
    market.quote.price = 1234, market.quote.priceType = 2, market.quote.durability = 17;
    g_cSellItem.UpdateItem(kSeller);
    EXPECT_EQ(market.asked, kSeller);
    // With price types in use the request goes through the market port, and the old packet must
    // not be sent as well.
    EXPECT_TRUE(rig.sent.empty());

    // Only id 2 has a quote. The record with id 1 is dropped, because it would appear without a
    // price; for the other, price, currency and durability are taken from the quote.
    for (const uint32_t id : {1, 2}) rig.ReceiveRecords(StallRecord(id));
    ASSERT_EQ(g_cSellItem.GetCount(), 1);
    EXPECT_EQ((std::array<int, 3>{Offered(0).m_StallPrice, Offered(0).m_StallCurrency, Offered(0).m_Durability}),
              (std::array{1234, 2, 17}));
    g_cSellItem.CancelTrade();
    EXPECT_EQ(market.asked, 0u);
}

TEST_F(Views, DamagedMessagesLoseNoPoolRecord) {
    Message equipment({149, 1485});
    for (size_t part = 0; part < kEquipParts; part++)
        equipment.Put(6 + 87 * part, 1)
            .Put<uint8_t>(10 + 87 * part, part % 5)
            .Put(23 + 87 * part, 1)
            .Put<uint8_t>(87 + 87 * part, 4);
    // Only the length may decide whether a message is accepted; damaged contents must be read
    // without a failure. After each copy the pool must hold exactly the worn parts plus the stall
    // rows, since anything beyond that is an item nobody will free. The rows are deleted so that
    // the next copy starts with an empty stall.
    const auto damage = [](std::span<const uint8_t> good, size_t needed, auto read) {
        WithDamagedCopies({reinterpret_cast<const char*>(good.data()), good.size()}, [&](const std::string& bytes) {
            const PacketReader message({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            EXPECT_EQ(read(message), bytes.size() >= needed);
            const auto worn = kEquipParts - std::ranges::count(g_cViewItem.GetItems(), 0);
            EXPECT_EQ(ItemSet.GetCount(), worn + g_cSellItem.GetCount());
            g_cSellItem.DeleteAll();
        });
    };
    damage(equipment, 1485, [](PacketReader message) { return g_cViewItem.GetData(message); });
    damage(StallRecord(1), 122, [](PacketReader message) { return g_cSellItem.GetData(message); });
}
