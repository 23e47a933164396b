/*
 * Keeps the channel of stalls: the player's own prices, and the goods of one seller. Prices are
 * edited in a draft, which Start sends whole; the server's list then confirms it. Goods are asked
 * for by seller, and a purchase sends back what its row said. Unlike in the marketplace, several
 * requests may be out at once, each with its own timer, so Expire must be called regularly. Apart
 * from the answer to Open, messages are ignored until the channel is open.
 */
#include "core/market/StallSession.h"

#include "core/ports/ServerPort.h"
#include "core/send/StallPrices.h"
#include "net/PacketReader.h"

#include <algorithm>

using Wire = KStallPriceWire;

// Does not look whether an Open is already out; PrepareStall does that before it calls.
bool StallSession::Open(MarketTime now) {
    if (!SendToGameServer(BytesOf(RequestHeader(Wire::kProtocol, Wire::Open)))) return false;
    openPending.Begin(now);
    return true;
}

// --- The own prices --------------------------------------------------------------------------------------------------

bool StallSession::EditPrice(uint32_t itemId, int price, uint16_t priceType, ItemTest isPriceable) {
    // While prices are out or about to go out the draft is frozen, so it stays what the server is
    // asked to confirm.
    if (itemId == 0 || !isPriceable(itemId) || AwaitsServer()) return false;
    if (price != 0 && !Wire::IsPrice(price, priceType, 0)) return false;

    // Edited as a copy, so that too many rows leave the draft as it was.
    std::vector<Price> edited = draft;
    // The item's old row goes before the new one is added, so a new price in a full draft still
    // fits.
    std::erase_if(edited, [&](Price row) { return row.itemId == itemId || !isPriceable(row.itemId); });
    if (price > 0) edited.push_back({itemId, price, priceType, 0, 0});
    if (edited.size() > Wire::kMostItems) return false;
    draft = std::move(edited);
    draftChanged = true;
    return true;
}

static std::vector<uint8_t> Mark(std::span<const Wire::Price> prices) {
    // The header tells the length of the whole message, so the rows count as well as the head.
    const Wire::List head{RequestHeader(Wire::kProtocol, Wire::Submit, sizeof(head) + prices.size_bytes()), 0,
                          static_cast<uint32_t>(prices.size())};
    std::vector<uint8_t> message;
    std::ranges::copy(BytesOf(head), std::back_inserter(message));
    for (const Wire::Price& price : prices) std::ranges::copy(BytesOf(price), std::back_inserter(message));
    return message;
}

bool StallSession::Start(std::string_view advert, MarketTime now) {
    const std::vector<uint8_t> mark = Mark(draft);
    if (!open || markPending || markStale || !Wire::Check(mark, false)) return false;
    // The session is tested before the advert goes out, since the test in SendToGameServer comes
    // too late to hold the advert back.
    if (!g_pServer->IsUsingGameSession() || !SendAdvert(advert) || !SendToGameServer(mark)) return false;
    markPending.Begin(now);
    startRequested = draftChanged = false;
    return true;
}

// --- Another's stall -------------------------------------------------------------------------------------------------

bool StallSession::Ask(uint32_t sellerId, MarketTime now) {
    const Wire::Request request{RequestHeader(Wire::kProtocol, Wire::Ask, sizeof(request)), sellerId};
    if (!open || AwaitsGoods() || !SendToGameServer(BytesOf(request))) return false;
    nearbySeller = sellerId;
    // The rows of the seller before must not be bought from the new one, so they go at once and
    // not with the answer.
    nearbyRows.clear();
    nearbyPending.Begin(now);
    return true;
}

bool StallSession::Buy(uint32_t sellerId, uint32_t itemId, MarketTime now) {
    const ViewRow* const row = FindRow(itemId);
    // The rows belong to nearbySeller alone, so a purchase from another seller is refused even if
    // the item id matches.
    if (!open || AwaitsGoods() || sellerId != nearbySeller || !row) return false;
    const Wire::Purchase purchase{.header = RequestHeader(Wire::kProtocol, Wire::Buy, sizeof(purchase)),
                                  .sellerId = sellerId,
                                  .itemId = itemId,
                                  .quoteKey = row->quoteKey,
                                  .price = row->price,
                                  .durability = row->durability,
                                  .priceType = row->priceType,
                                  .reserved = 0,
                                  .quoteStamp = row->quoteStamp};
    if (!SendToGameServer(BytesOf(purchase))) return false;
    buyPending.Begin(now);
    return true;
}

const StallSession::ViewRow* StallSession::FindRow(uint32_t itemId) const {
    const auto row = std::ranges::find_if(nearbyRows, [&](const ViewRow& each) { return each.itemId == itemId; });
    return row != nearbyRows.end() ? &*row : nullptr;
}

// Leaves buyPending alone. With seller 0, an offer that still comes from the former seller is not
// taken.
void StallSession::ForgetNearby() {
    nearbySeller = 0;
    nearbyPending.End();
    nearbyRows.clear();
}

// --- Answers, and their absence --------------------------------------------------------------------------------------

template <class Row>
static std::vector<Row> RowsOf(PacketReader& in, size_t count) {
    std::vector<Row> rows(count);
    for (Row& row : rows) row = in.record<Row>();
    return rows;
}

StallSession::News StallSession::Receive(std::span<const uint8_t> message) {
    if (!Wire::Check(message, true)) return News::None;
    if (ExtensionKind(message, Wire::kProtocol, true) == Wire::Open) {
        if (!openPending) return News::None;
        open = true;
        openPending.End();
        return News::Opened;
    }
    if (!open) return News::None;

    PacketReader in(message);
    const auto list = in.record<Wire::List>();
    if (list.header.kind == Wire::Offer) {
        // For an offer this value is the seller. No question needs to be out: a new offer of the
        // same seller replaces the rows at any time.
        if (list.value != nearbySeller) return News::None;
        nearbyRows = RowsOf<ViewRow>(in, list.count);
        nearbyPending.End();
        // A purchase has no answer of its own; the seller's next offer ends it.
        buyPending.End();
        return News::Goods;
    }

    confirmed = RowsOf<Price>(in, list.count);
    // The server's list becomes the draft if it answers a Start, even a late one, or if nothing
    // was edited. Otherwise the player's unsent prices stay, and only `confirmed` changes.
    if (markPending || markStale || !draftChanged) {
        draft = confirmed;
        // The draft is sent as it stands, so its rows carry no tag, like those that EditPrice
        // adds.
        for (Price& row : draft) row.serverTag = 0;
        draftChanged = false;
    }
    markPending.End();
    markStale = false;
    return News::PricesConfirmed;
}

bool StallSession::Expire(MarketTime now) {
    // Each timer is asked by itself, because several can run out in the same call and `||` would
    // stop at the first.
    const bool channel = openPending.Expire(now), mark = markPending.Expire(now);
    const bool goods = nearbyPending.Expire(now), purchase = buyPending.Expire(now);
    if (channel) startRequested = false;
    // Bars edits and a new Start through AwaitsServer until a price list arrives and tells what
    // the server holds.
    if (mark) markStale = true;
    if (goods) ForgetNearby();
    // The seller is kept here, so a late offer can still fill the rows again.
    if (purchase) nearbyRows.clear();
    return channel || mark || goods || purchase;
}
