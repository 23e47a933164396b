/*
 * Checks the shops, from table cells through goods numbers to the items shown and the player's
 * open shop. A shop cell gives a goods number by GetItemIndex, and GetItemidx turns that into an
 * item which BuySell holds itself, outside the pool of ItemSet. Tables are read once and kept
 * until Reload, so a test puts its files in place first. The dynamic shop is a separate list,
 * filled by code and not from a table.
 */
#include "base/file/Path.h"
#include "core/item/KBuySell.h"
#include "core/player/KPlayer.h"
#include "tests/base/Damage.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using namespace TestItems;

// The named header marks the current form of the goods table. The older form is told by its 34
// columns without these names.
static TabText CurrentGoods() { return TabText(30, {"ItemGenre", "DetailType", "ParticularType", "Series", "Level"}); }

TEST(KBuySell, ShopCellsNameGoods) {
    ItemRig rig({{"settings/buysell.txt", TabText(5).Row({3, "", 0, 1, 99}).Text()}});
    // Cells count from 1, so 3 names goods 2 and 99 names goods 98. Both 0 and 1 name goods 0. An
    // empty cell and a column outside the row give -1.
    const int expected[] = {-1, 2, -1, 0, 0, 98, -1};
    for (int column = -1; column <= 5; column++) EXPECT_EQ(BuySell.GetItemIndex(0, column), expected[column + 1]);
    EXPECT_EQ(BuySell.GetItemIndex(1, 0), -1);
    EXPECT_EQ(BuySell.GetItemidx(2)->m_Name, "town portal");
    // The cell's number is not checked against the goods table until here.
    EXPECT_EQ(BuySell.GetItemidx(98), nullptr);
    EXPECT_EQ(BuySell.m_ShopPageGrid.Height(), 4);
    EXPECT_EQ(ItemSet.GetCount(), 0);
}

TEST(KBuySell, ARowSellsForItsFirstPrice) {
    const struct {
        // The first filled price column decides both price and kind, but -3 and a billion are
        // passed over. A currency number in the tenth cell takes precedence over the plain prices.
        // If it lacks an amount or is 9, the table's price of 100 stays.
        std::vector<TabText::Cell> fromColumn6;
        int price, kind;
        int selector, priceForSelector;
    } cases[] = {
        {{"", "", 500, 600}, 500, 1, 4, 600},
        {{0, 5}, 100, 0, 2, 5},  // a price of 0 leaves the table's
        {{1'000'000'000, -3, "", "", 8}, 8, 7, 9, 8},
        {{5, "", "", "", "", "", "", "", "", 10, 70}, 70, 3, 1, 0},
        {{5, "", "", "", "", "", "", "", "", 10}, 100, 0, 10, 0},
        {{5, "", "", "", "", "", "", "", "", 15, 70}, 70, 7, 15, 70},
        {{5, "", "", "", "", "", "", "", "", 9, 70}, 100, 0, 9, 70},
        {{5, 5, 5, 5, 5, 5, 5, 5}, 5, 0, 6, 0},
    };
    TabText goods = CurrentGoods();
    for (const auto& c : cases) goods.Row({0, 0, 0, 0, 1}).At(6, c.fromColumn6).At(21, {1});
    ItemRig rig({{"settings/goods.txt", goods.Text()}});
    ASSERT_EQ(BuySell.GetGoodsCount(), std::ssize(cases));
    std::filesystem::remove(g_GetDiskPath("\\settings\\goods.txt"));  // it is read once

    for (int row = 0; const auto& c : cases) {
        const KItem& item = *BuySell.GetItemidx(row);
        // The price by selector is looked up separately from the item's own: the row with currency
        // 9 keeps a price of 100, yet selector 9 finds the 70.
        EXPECT_EQ((std::array<int, 4>{item.m_Price, item.m_StallCurrency, item.m_Bound,
                                      BuySell.GetLinuxGoodsPriceByCurrency(row, c.selector)}),
                  (std::array{c.price, c.kind, 0, c.priceForSelector}))
            << row;
        row++;
    }
    EXPECT_EQ(BuySell.GetLinuxGoodsPriceByCurrency(std::ssize(cases), 1), 0);
}

TEST(KBuySell, TheOlderFormBuildsEveryGenre) {
    const std::pair<ItemRecipe, const char*> cases[] = {
        {kSword, "sword"}, {kCape, "cape"},         {kManaPotion, "mana potion"},
        {kToken, "token"}, {kFirework, "firework"}, {kJadeOre, "jade ore"}};
    TabText goods(34);
    for (const auto& [recipe, name] : cases)
        goods.Row({static_cast<int>(recipe.genre), recipe.detail, recipe.particular, 0, 2, 77, 88, 4})
            .At(21, {1, kLifeRow});
    // The six rows above set column 21 to 1 and come out without magic, although a life row stands
    // beside it. This one leaves column 21 empty and gets its strength attribute.
    goods.Row({0, 0, 0, 0, 1}).At(10, {1}).At(22, {kStrengthRow, kDexterityRow}).At(34, {0});
    goods.Row({8, 0, 0});
    ItemRig rig({{"settings/goods.txt", goods.Text()}});

    for (int row = 0; const auto& [recipe, name] : cases) {
        const KItem& item = *BuySell.GetItemidx(row++);
        EXPECT_EQ(item.m_Name, name);
        EXPECT_EQ((std::array<int, 6>{item.m_Level, item.m_Price, item.m_BasePrice, item.m_StallCurrency, item.m_Bound,
                                      item.m_Reserved9}),
                  (std::array{2, 77, 77, 4, 1, 1}))
            << name;
        EXPECT_FALSE(item.IsBlue());
    }
    EXPECT_EQ(BuySell.GetItemidx(6)->m_MagicAttribs, (MagicAttribs{{{MagicAttribId::strength_v, 5}}}));
    EXPECT_EQ(BuySell.GetItemidx(6)->m_Reserved9, 0);
    // Goods of an unknown genre still give an item, not null, so row numbers keep their meaning.
    EXPECT_EQ(BuySell.GetItemidx(7)->m_Name, "");
}

TEST(KBuySell, ReloadingFallsBackOnTheOtherFilesOrLeavesNoShop) {
    ItemRig rig({{"update10/goodsa.txt", CurrentGoods().Row({5}).Text()}});
    std::filesystem::remove(g_GetDiskPath("\\settings\\goods.txt"));
    BuySell.SetDynamicShopItem(0, {});
    BuySell.Reload();
    // The single goods row comes from update10/goodsa.txt, read because goods.txt is gone. Reload
    // has also emptied the dynamic shop.
    EXPECT_EQ((std::array{BuySell.GetShopCount(), BuySell.GetGoodsCount(), BuySell.GetDynamicCount()}),
              (std::array{2, 1, 0}));

    rig.folder.AddLoose("settings/buysell.txt", "Goods\n");
    BuySell.Reload();
    // A shop table with only a header leaves no goods either.
    EXPECT_EQ(BuySell.GetShopCount() + BuySell.GetGoodsCount(), 0);
}

TEST(KBuySell, DamagedTablesOfferOnlyGoodsThatExist) {
    ItemRig rig;
    const auto browse = [] {
        BuySell.Reload();
        for (int shop = 0; shop < BuySell.GetShopCount(); shop++)
            for (int column = 0; column < BuySell.GetShopColumns(); column++) {
                const int goods = BuySell.GetItemIndex(shop, column);
                const KItem* const item = BuySell.GetItemidx(goods);
                // Whatever the tables hold, an item exists exactly for the numbers within the
                // goods count. A failed ASSERT leaves only this lambda, so the remaining copies
                // are still browsed.
                ASSERT_EQ(item != nullptr, goods >= 0 && goods < BuySell.GetGoodsCount());
                if (item) item->GetDesc({true, 1});
                BuySell.GetLinuxGoodsPriceByCurrency(goods, column);
            }
        ASSERT_EQ(ItemSet.GetCount(), 0);
    };
    const std::pair<const char*, std::string> tables[] = {
        {"settings/goods.txt",
         CurrentGoods().Row({0, 0, 0, 0, 1, INT32_MAX}).Row({1, INT32_MIN, 0, -1, INT32_MAX}).Text()},
        {"settings/goods.txt", TabText(34).Row({0, 2, 0, 4, 10, 77, 88, 4}).At(21, {1, INT32_MAX, INT32_MIN}).Text()},
        {"settings/buysell.txt", TabText(3).Row({1, INT32_MIN, INT32_MAX}).Text()}};
    for (const auto& table : tables) {
        WithDamagedCopies(table.second, [&](const std::string& damaged) {
            rig.folder.AddLoose(table.first, damaged);
            browse();
        });
        // Puts the sound table back, so the next round has one damaged table at a time.
        rig.folder.AddLoose(table.first, table.second);
    }
}

TEST(KBuySell, TheDynamicShopKeepsCopies) {
    ItemRig rig;
    EXPECT_FALSE(BuySell.SetDynamicShopItem(250, {}));
    EXPECT_FALSE(BuySell.SetDynamicShopItem(-1, {}));
    // Filling place 7 stretches the count to 8. An empty item counts as present, unlike place 3,
    // which was never set and gives null.
    EXPECT_TRUE(BuySell.SetDynamicShopItem(7, {}));
    EXPECT_TRUE(BuySell.SetDynamicShopItem(2, Built(kRing)));
    // Empties the pool from which the ring was copied. The shop must still show it.
    ItemSet.ReSetItem();
    BuySell.PaintItemPai(2, 30, 40, 0);
    EXPECT_EQ(BuySell.GetDynamicCount(), 8);
    EXPECT_EQ(BuySell.GetItemDataByidx(7)->m_PoolIndex, 8);
    EXPECT_EQ(BuySell.GetItemDataByidx(2)->m_Name, "ring");
    EXPECT_EQ(BuySell.GetItemDataByidx(2)->m_PaintY, 40);
    EXPECT_EQ(BuySell.GetItemDataByidx(3), nullptr);
    BuySell.ClearDynamicShopItems();
    EXPECT_EQ(BuySell.GetItemDataByidx(7), nullptr);
}

TEST(KBuySell, OnlyAShopOfTheTableOpens) {
    ItemRig rig;
    // A reference to the player's live state, so each check sees what the latest call left.
    const BuySellInfo& open = ClientPlayer().m_BuyInfo;
    BuySellInfo info{.selectedTab = 1, .tabCount = 2};
    for (const int shop : {-1, 2}) {
        info.shops[0] = shop;
        BuySell.OpenSale(info);
        BuySell.OpenCSale(shop);
        BuySell.OpenCMarket(shop);
        BuySell.OpenCSuPerShop(shop, info);
    }
    EXPECT_EQ(open.tabCount, 0);
    EXPECT_TRUE(rig.changes.empty());

    info.shops[0] = 1;
    BuySell.OpenSale(info);
    // OpenSale starts at tab 0 whatever info selects, so it shows shops[0]. OpenCSuPerShop below
    // keeps the selected tab 1 and shows shops[1], which is 0.
    EXPECT_EQ((std::array{open.selectedTab, open.currentShop, open.tabCount}), (std::array{0, 1, 2}));
    // The 1 is a cell of the open shop, not a goods number. In shop 1 it leads to goods 4.
    BuySell.PaintItem(1, 30, 40);
    EXPECT_EQ(BuySell.GetItemidx(4)->m_PaintX, 30);
    BuySell.OpenCSuPerShop(1, info);
    EXPECT_EQ((std::array{open.selectedTab, open.currentShop, open.tabCount}), (std::array{1, 0, 2}));
    BuySell.OpenCSale(1);
    EXPECT_EQ((std::array{open.currentShop, open.tabCount}), (std::array{1, 0}));
    BuySell.OpenCMarket(1);
    EXPECT_EQ(open.currentShop, 0);
    // One notice for each of the four openings, in call order. The refused shops -1 and 2 sent
    // none.
    EXPECT_EQ(rig.ChangeNumbers(), (std::vector{19, 78, 19, 45}));
}
