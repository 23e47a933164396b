#pragma once

#include "core/item/KItem.h"

#include <array>
#include <optional>
#include <vector>

class KTabFile;

/// What a row of the goods table costs in each currency. A currency selector names one of the price columns.
struct GoodsPrices {
    std::array<int, 8> columns{};  ///< 6 to 13
    int onlySelector = 0;          ///< above 0: the row has this one price, whatever its columns hold
    int onlyPrice = 0;

    std::optional<int> For(int selector) const;
};

struct ShopGoods {
    KItem item;  ///< empty where the item tables lack it
    GoodsPrices prices;
};

/// One for each data row of the goods table, in either of its forms.
std::vector<ShopGoods> ReadShopGoods(const KTabFile&);
