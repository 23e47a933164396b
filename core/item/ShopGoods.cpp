/*
 * Turns each data row of a goods table into a generated item with its prices. The table's headings
 * are classed once: in the current form the selling terms are the first price found in the price
 * columns, in the other they stand in fixed columns of the row. The price columns are read in both
 * forms, so that `GoodsPrices::For` can later answer for a single selector.
 */
#include "core/item/ShopGoods.h"

#include "base/data/KTabFile.h"
#include "core/item/KItemGenerator.h"
#include "core/item/TableRow.h"

#include <algorithm>

namespace {

struct Currency {
    int selector;
    int column;  ///< 0: it has none, and only a row's one price can be in it
    int kind;
};

}  // namespace

// `GoodsPrices::columns` starts here: column 6 is index 0 and column 13 is index 7.
static constexpr int kFirstPriceColumn = 6;

/// In the order in which a row's own price is looked for.
static constexpr Currency kCurrencies[] = {{1, 6, 0},   {2, 7, 2},   {3, 8, 1},   {4, 9, 4}, {5, 10, 7},
                                           {10, 11, 3}, {11, 12, 5}, {12, 13, 7}, {15, 0, 7}};

// Selector 9 shares the entry of 5, so it reads column 10, which is `columns[4]`. An unknown
// selector, or 15 in a row without a one price, leaves `kNoPrice` standing and gives nothing.
std::optional<int> GoodsPrices::For(int selector) const {
    constexpr int kNoPrice = 1'000'000'000;
    int price = kNoPrice;
    if (onlySelector > 0) {
        if (selector == onlySelector) price = onlyPrice;
    } else {
        const auto* currency = std::ranges::find(kCurrencies, selector == 9 ? 5 : selector, &Currency::selector);
        if (currency != std::end(kCurrencies) && currency->column)
            price = columns[currency->column - kFirstPriceColumn];
    }
    // An empty price cell was read as -1 and so counts as no price, while 0 is a valid one.
    return price >= 0 && price < kNoPrice ? std::optional(price) : std::nullopt;
}

// With column 6 empty and 30 in column 7, selector 1 gives nothing and selector 2 gives a price of
// 30 in kind 2. A row with a one price is found only at the entry of its own selector.
static ShopTerms FirstPrice(const GoodsPrices& prices) {
    for (const Currency& currency : kCurrencies)
        if (const auto price = prices.For(currency.selector))
            return {.price = *price, .basePrice = *price, .currency = currency.kind};
    return {};
}

static bool HasCurrentForm(const KTabFile& table) {
    return table.GetWidth() <= 30 && table.FindColumn("ItemGenre") == 1 && table.FindColumn("DetailType") == 2 &&
           table.FindColumn("ParticularType") == 3 && table.FindColumn("Level") == 5;
}

// A genre without a case, such as the -1 of an empty cell, leaves the item as it was constructed.
static void Generate(const ItemRecipe& recipe, const ShopTerms& terms, KItem& item) {
    switch (recipe.genre) {
        case ItemGenre::Equipment: ItemGen.Gen_Equipment(recipe, item, terms); break;
        case ItemGenre::Medicine: ItemGen.Gen_MedicineShop(recipe.detail, recipe.level, item, 1, terms); break;
        case ItemGenre::Quest: ItemGen.Gen_QuestShop(recipe.detail, item, 1, recipe.level, terms); break;
        case ItemGenre::TownPortal: ItemGen.Gen_TownPortal(item); break;
        case ItemGenre::Script:
            // This generator is not handed the terms, so they are applied afterwards, and only if
            // it succeeded.
            if (ItemGen.Gen_MagicScript(recipe.detail, recipe.particular, item, 1, recipe.level)) terms.ApplyTo(item);
            break;
        case ItemGenre::Ore: ItemGen.Gen_MineShop(recipe, item, terms); break;
        case ItemGenre::Fusion: break;
    }
}

static ShopGoods ReadGoods(TableRow in, bool currentForm) {
    ShopGoods goods;
    ItemRecipe recipe{.magicLevels = MagicLevels{}};
    int genre = 0;
    in.Read({{genre, -1}, {recipe.detail, -1}, {recipe.particular, -1}, {recipe.series, -1}, {recipe.level, 1}});
    // Goes on at column 6, where the line above stopped; the one price and its selector are in
    // columns 15 and 16.
    in.Read({{goods.prices.columns, -1}}).At(15).Read({goods.prices.onlySelector, {goods.prices.onlyPrice, -1}});
    recipe.genre = ItemGenre{genre};
    recipe.luck = recipe.genre == ItemGenre::Ore ? recipe.detail : 0;  // an ore's detail type is its value

    ShopTerms terms;
    int listed = 1;
    if (currentForm) {
        terms = FirstPrice(goods.prices);
    } else {
        in.At(6).Read({terms.price}).At(8).Read({terms.currency}).At(10).Read({recipe.mode}).At(21).Read({terms.bound});
        // The levels begin at column 22, right behind the bound flag, so this read has to come
        // before the jump to 34.
        if (recipe.mode > 0) in.Read({*recipe.magicLevels});
        in.At(34).Read({{listed, 1}});
        terms.basePrice = terms.price;
    }
    Generate(recipe, terms, goods.item);
    goods.item.m_Reserved9 = listed;
    return goods;
}

std::vector<ShopGoods> ReadShopGoods(const KTabFile& table) {
    const bool currentForm = HasCurrentForm(table);
    std::vector<ShopGoods> goods;
    goods.reserve(CountDataRows(table));
    for (int index = 0; index < CountDataRows(table); index++) goods.push_back(ReadGoods({table, index}, currentForm));
    return goods;
}
