/*
 * Asks the server for the goods of another player's stall and turns each item message into a pool
 * item plus a row with its place and price. A request empties the view first, then GetData adds
 * the rows one by one. The market port decides whether prices come as separate quotes or packed
 * into the item's price word. Each row owns its pool item, which DeleteAll gives back.
 */
#include "core/player/KSellItem.h"

#include "core/FreshAtStart.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ViewChanges.h"
#include "core/item/KItemSet.h"
#include "core/market/StallGoods.h"
#include "core/player/ViewedItem.h"
#include "core/ports/MarketPort.h"
#include "core/send/ClientMessage.h"
#include "core/send/StallPrices.h"

#include <algorithm>

KSellItem g_cSellItem;
static const FreshAtStart l_fresh(g_cSellItem);

namespace {
struct StallPrice {
    int amount;
    StallPriceCurrency currency;
};
}  // namespace

/// A leading digit of 1, 2 or 3 names the currency, where a price is left behind it. The server does not tell such a
/// word from a plain sum that begins so.
static StallPrice DecodeStallPrice(int word) {
    using enum StallPriceCurrency;
    // Below 10 there is no digit to split off, and above 999,999,999 the word is taken as a plain
    // sum.
    if (word < 10 || word > 999'999'999) return {word, Money};
    int unit = 10;
    while (word / unit >= 10) unit *= 10;
    const int digit = word / unit, amount = word % unit;
    // 25000 has the digit 2 and leaves 5000, so it means 5000 coins. 30000 leaves nothing and
    // 45000 begins with 4, so both are plain money.
    if (digit > 3 || amount == 0) return {word, Money};
    return {amount, std::array{Money, Coins, Points}[digit - 1]};
}

void KSellItem::Update(bool force, uint32_t sellerId, int count) {
    if (!force && count < 1) return;
    ResetViewItems(sellerId);
    if (g_pMarket->UsesPriceTypes())
        g_pMarket->RequestNearby(sellerId);
    else
        ClientMessage(ClientMessageId::StallQuery).u32(sellerId).Send();
}

void KSellItem::ResetViewItems(uint32_t sellerId) {
    DeleteAll();
    m_sellerId = sellerId;
}

bool KSellItem::GetData(PacketReader in) {
    ViewedItem viewed = ViewedItem::Read(in.at(1));
    const int priceWord = in.at(92).i32();
    const int x = in.i32(), y = in.i32(), width = in.i32(), height = in.i32();
    viewed.recipe.stack = in.u16();
    const int wear = in.at(118).i32();
    if (!in.ok()) return false;

    // Items without an id or beyond the row limit are dropped; true only says that the message was
    // long enough.
    if (viewed.id == 0 || GetCount() >= kMostRows) return true;
    const KStallPriceWire::ViewRow* quote = g_pMarket->NearbyQuote(viewed.id);
    // Where price types are in use, an item without a quote is left out instead of having its
    // price word decoded.
    if (!quote && g_pMarket->UsesPriceTypes()) return true;
    const int index = ItemSet.AddStallItem(viewed.kind, viewed.recipe);
    if (index == 0) return true;

    KItem& item = Item[index];
    item.m_ID = viewed.id;
    item.m_StackCount = viewed.recipe.stack;
    if (quote) {
        ShowQuote(item, *quote);
    } else {
        const StallPrice price = DecodeStallPrice(priceWord);
        item.m_StallPrice = price.amount;
        item.m_StallCurrency = static_cast<uint8_t>(price.currency);
        ShowStallWear(item, wear);
    }
    item.RaiseSize(width, height);

    // The row keeps the undecoded word, so 25000 stays 25000 though the item shows 5000.
    m_rows.push_back({index, x, y, priceWord, item.m_StallCurrency});
    return true;
}

void KSellItem::ViewTrade(uint32_t sellerId) {
    m_sellerId = sellerId;
    CoreDataChanged(CoreDataChangedId::PlayerShopView{ViewedPlayer(sellerId)});
}

void KSellItem::CancelTrade() {
    g_pMarket->CloseNearby();
    DeleteAll();
    CoreDataChanged(CoreDataChangedId::PlayerShopClose{});
}

void KSellItem::DeleteAll(bool keep) {
    // Items kept last time go first. With `keep` the swap then leaves m_rows empty, so the second
    // loop removes nothing.
    for (const Row& row : m_kept) ItemSet.Remove(row.item);
    m_kept.clear();
    if (keep) m_kept.swap(m_rows);
    for (const Row& row : m_rows) ItemSet.Remove(row.item);
    m_rows.clear();
}

const KSellItem::Row* KSellItem::FindRow(int item) const {
    const auto row = std::ranges::find(m_rows, item, &Row::item);
    return row != m_rows.end() ? &*row : nullptr;
}

int KSellItem::GetRawPriceByClientIdx(int item) const {
    const Row* row = FindRow(item);
    return row ? row->rawPrice : 0;
}

int KSellItem::GetPriceTypeByClientIdx(int item) const {
    const Row* row = FindRow(item);
    return row ? row->priceType : 0;
}
