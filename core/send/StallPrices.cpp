#include "core/send/StallPrices.h"

#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/market/StallGoods.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/send/ClientMessage.h"

#include <algorithm>
#include <vector>

namespace {
struct Price {
    uint32_t itemId;
    int amount;
    StallPriceCurrency currency;
};

// The byte behind the length.
enum StallMessage : uint8_t { kPrices = 0, kName = 1, kBuy = 2, kClose = 3 };
}  // namespace

static constexpr size_t kMostPrices = 60, kLongestName = 240;

static std::vector<Price> l_prices;  // in the order in which the items were first priced
static const FreshAtStart l_fresh(EndOf::Server, l_prices);

std::optional<int> ZqStallPriceMarker::Encode(int price, StallPriceCurrency currency) {
    if (price < 1 || price > kHighestPrice) return {};
    int nextPlace = 10;
    while (nextPlace <= price) nextPlace *= 10;
    const int digit = currency == StallPriceCurrency::Coins ? 2 : currency == StallPriceCurrency::Points ? 3 : 1;
    return digit * nextPlace + price;
}

/// What comes back to the bag must not show a price at which nobody can buy it.
static void ForgetWhatLeftTheBag() {
    const KItemList& list = ClientPlayer().m_ItemList;
    std::erase_if(l_prices, [&](const Price& price) {
        const ItemListSlot& slot = list.Slot(list.SearchItemsIdx(price.itemId));
        if (price.itemId != 0 && slot.pos.place == pos_equiproom) return false;
        Item[slot.item].m_StallPrice = 0;
        return true;
    });
}

void SendClientCmdSetPrice(uint32_t itemId, int price, StallPriceCurrency currency) {
    if (g_pMarket->UsesPriceTypes()) {
        g_pMarket->SetPrice(itemId, price, static_cast<int>(currency));
        return;
    }
    const bool isPrice = ZqStallPriceMarker::Encode(price, currency).has_value();
    if (l_prices.size() >= kMostPrices) ForgetWhatLeftTheBag();  // the bag itself holds no more
    const auto listed = std::ranges::find(l_prices, itemId, &Price::itemId);
    if (listed == l_prices.end()) {
        if (isPrice && l_prices.size() < kMostPrices) l_prices.push_back({itemId, price, currency});
    } else if (isPrice) {
        *listed = {itemId, price, currency};
    } else {
        l_prices.erase(listed);
    }
}

void RestoreStallPrice(KItem& item) {
    if (g_pMarket->UsesPriceTypes()) {
        if (const auto* const row = g_pMarket->DraftPrice(item.m_ID)) ShowStallPrice(item, row->price, row->priceType);
    } else if (const auto listed = std::ranges::find(l_prices, item.m_ID, &Price::itemId); listed != l_prices.end()) {
        item.m_StallPrice = listed->amount;
        item.m_StallCurrency = static_cast<uint8_t>(listed->currency);
    }
}

bool SendAdvert(std::string_view name) {
    name = name.substr(0, kLongestName);
    ClientMessage message(ClientMessageId::Extension);
    return message.length().u8(StallMessage::kName).u32(0).i32(name.size()).bytes(name).Send();
}

static void SendPrices() {
    ForgetWhatLeftTheBag();
    if (l_prices.empty()) return;

    ClientMessage message(ClientMessageId::Extension);
    message.length().u8(StallMessage::kPrices).i32(l_prices.size()).i32(0);
    for (const Price& price : l_prices)
        message.u32(price.itemId).u32(*ZqStallPriceMarker::Encode(price.amount, price.currency));
    message.Send();
}

void SendClientCmdStartTrade(bool open, std::string_view name) {
    if (!open) {
        g_pMarket->CancelPendingStart();
        ClientMessage(ClientMessageId::Extension).length().u8(StallMessage::kClose).Send();
    } else if (g_pMarket->UsesPriceTypes()) {
        g_pMarket->SetStallName(name);
        g_pMarket->StartStall();
    } else {
        SendAdvert(name);
        SendPrices();
    }
}

void SendClientCmdStallBuy(const StallPurchase& purchase) {
    ClientMessage message(ClientMessageId::Extension);
    message.length().u8(StallMessage::kBuy).u32(purchase.sellerId).u32(purchase.itemId);
    message.i32(purchase.x).i32(purchase.y).i32(purchase.codedPrice).i32(purchase.durability).Send();
}
