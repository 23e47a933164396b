/*
 * Writes price, currency, wear and count of a stall's row onto the item that shows it.
 */
#include "core/market/StallGoods.h"

#include "core/item/KItem.h"
#include "core/send/StallPrices.h"

#include <algorithm>

void ShowStallPrice(KItem& item, int price, uint16_t priceType) {
    // Any type but Money shows as coins.
    const auto currency = priceType == KStallPriceWire::Money ? StallPriceCurrency::Money : StallPriceCurrency::Coins;
    item.m_StallPrice = price;
    item.m_StallCurrency = static_cast<uint8_t>(currency);
}

void ShowStallWear(KItem& item, int word) {
    // A stack shows at least one piece: word 0 gives 1, word 7 gives 7.
    if (item.m_Stackable)
        item.m_Durability = item.m_StackCount = std::max(word, 1);
    else if (item.m_Durability != KItem::kIndestructible)
        item.m_Durability = word;
}

void ShowQuote(KItem& item, const KStallPriceWire::ViewRow& row) {
    ShowStallPrice(item, row.price, row.priceType);
    // Set before ShowStallWear, which tests this very value for kIndestructible.
    item.m_Durability = static_cast<int>(row.durability);
    item.m_MaxDurabilityOverride = static_cast<int>(row.extraWord);
    ShowStallWear(item, item.m_Durability);
}
