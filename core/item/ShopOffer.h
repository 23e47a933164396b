#pragma once

#include <string>

class KItem;

/// What one row of the player's open shop offers, and on which terms. Whatever shows a price or asks for a purchase goes by
/// this, so that they cannot differ.
struct ShopOffer {
    static constexpr int kMostPieces = 150;  ///< of one purchase

    /// `id` is that of a row of `GetDataDynamicShop`: a column of the shop's table, or a slot of the server's own goods.
    static ShopOffer Find(int id);

    std::string CurrencyName() const;  ///< TCVN3

    int shop = -1;
    const KItem* goods = nullptr;  ///< null: there are none. Not to be kept: the server may send other goods or tables
    int goodsIndex = -1;           ///< in the goods table, or the slot
    int unitPrice = 0;
    int currencySelector = 0, currencyKind = 0;  ///< of the tab; without one the kind is that of the goods
    bool fromServer = false;                     ///< the server has defined the goods
    bool inTab = false;  ///< the server has opened the shop as a tab, and alone judges what the player can pay
};

/// The name of a currency in TCVN3: by the selector, and where that names none, by the kind.
std::string ZarvMoneyDescType(int currencySelector, int currencyKind);
