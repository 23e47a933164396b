/*
 * Sends the marketplace's requests and matches the answers with them. A request counts as pending
 * only once it was sent, and an answer is taken only while its request is pending; pages and
 * purchase results must also repeat the numbers that went out, so late ones fall away. An answered
 * purchase or a timeout outdates the page, after which the next query starts again at page 0. The
 * caller passes in the time and has to call Expire regularly, or a request without an answer would
 * block all others.
 */
#include "core/market/MarketSession.h"

#include "net/PacketReader.h"

#include <algorithm>

using Wire = KMarketplaceWire;

bool MarketSession::HasFilter(const Filter& other) const { return std::ranges::equal(BytesOf(filter), BytesOf(other)); }

const MarketSession::Row* MarketSession::FindRow(uint32_t listingId, uint32_t itemId) const {
    const auto row = std::ranges::find_if(
        rows, [&](const Row& each) { return each.listingId == listingId && each.data.item.itemId == itemId; });
    return row != rows.end() ? &*row : nullptr;
}

// --- Requests --------------------------------------------------------------------------------------------------------

bool MarketSession::Open(MarketTime now) {
    // Opening again is allowed while the market is open. It neither waits for the spacing nor
    // counts towards it.
    if (IsBusy() || !SendToGameServer(BytesOf(RequestHeader(Wire::kProtocol, Wire::Open)))) return false;
    open = false;
    rows.clear();
    page = {};
    openPending.Begin(now);
    return true;
}

bool MarketSession::Query(const Filter& wanted, uint32_t pageIndex, MarketTime now, bool fresh) {
    if (!MayAsk(now) || !Wire::ValidFilter(wanted)) return false;
    // Cursor 0 means there is no result to go on with. With cursor 7 and the same filter, asking
    // for page 3 sends page 3 and cursor 7; with another filter or `fresh`, both go out as 0.
    const bool goesOn = !fresh && HasFilter(wanted) && page.status == Current && page.cursor != 0;
    const Wire::MarketQuery query{.header = RequestHeader(Wire::kProtocol, Wire::Query, sizeof(query)),
                                  .serial = std::max(lastSerial + 1, 1u),
                                  .page = goesOn ? pageIndex : 0,
                                  .cursor = goesOn ? page.cursor : 0,
                                  .filter = wanted};
    if (!SendToGameServer(BytesOf(query))) return false;
    filter = wanted;
    lastSerial = query.serial;
    pendingPage = query.page;
    lastSentAt = now;
    queryPending.Begin(now);
    return true;
}

bool MarketSession::Buy(uint32_t listingId, uint32_t itemId, MarketTime now) {
    const Row* const row = FindRow(listingId, itemId);
    if (!MayAsk(now) || page.status != Current || !row) return false;
    const KStallPriceWire::ViewRow& quote = row->data.item;
    const Wire::MarketPurchase purchase{.header = RequestHeader(Wire::kProtocol, Wire::Buy, sizeof(purchase)),
                                        .serial = page.serial,
                                        .listingId = listingId,
                                        .itemId = itemId,
                                        .price = quote.price,
                                        .priceType = quote.priceType,
                                        .reserved = 0,
                                        .quoteStamp = quote.quoteStamp};
    if (!SendToGameServer(BytesOf(purchase))) return false;
    // Kept to recognise the answer. Until that comes the result is 0, which equals Done, so it
    // says nothing while buyPending holds.
    buy = {{}, page.serial, listingId, itemId, quote.quoteStamp, 0};
    lastSentAt = now;
    buyPending.Begin(now);
    return true;
}

// --- Answers, and their absence --------------------------------------------------------------------------------------

MarketSession::News MarketSession::Receive(std::span<const uint8_t> message) {
    if (!Wire::Check(message, true)) return News::None;
    switch (ExtensionKind(message, Wire::kProtocol, true)) {
        case Wire::Open:
            if (!openPending) return News::None;
            open = true;
            openPending.End();
            return News::Opened;
        case Wire::Page: return TakePage(message) ? News::Page : News::None;
        case Wire::Bought: return TakeBuyResult(message) ? News::Bought : News::None;
        case Wire::Unavailable:
            open = false;
            // Whatever was out ends here without an answer of its own. MayAsk stays false until a
            // new Open is answered.
            openPending = queryPending = buyPending = {};
            rows.clear();
            page = {};
            page.status = Closed;
            return News::Unavailable;
        default: return News::None;
    }
}

bool MarketSession::TakePage(std::span<const uint8_t> message) {
    constexpr uint32_t kHighestKnownStatus = 2;
    PacketReader in(message);
    const auto head = in.record<Wire::MarketPageHeader>();
    // A status above 2 is refused, so Closed, which is 5, is only ever set by Unavailable.
    if (!queryPending || head.serial != lastSerial || head.page != pendingPage || head.status > kHighestKnownStatus)
        return false;
    page = head;
    rows.resize(head.rowCount);
    for (Row& row : rows) row = in.record<Row>();
    queryPending.End();
    return true;
}

bool MarketSession::TakeBuyResult(std::span<const uint8_t> message) {
    const auto told = PacketReader(message).record<Wire::MarketBuyResult>();
    if (!buyPending || told.serial != buy.serial || told.listingId != buy.listingId || told.itemId != buy.itemId ||
        told.quoteStamp != buy.quoteStamp)
        return false;
    buy = told;
    buyPending.End();
    // Done for a failed purchase too, so the listing has to be loaded again before the next one.
    OutdatePage();
    return true;
}

bool MarketSession::Expire(MarketTime now) {
    // At most one request is out, so it does no harm that the test stops at the first that
    // expired.
    const bool expired = openPending.Expire(now) || queryPending.Expire(now) || buyPending.Expire(now);
    if (expired) OutdatePage();
    return expired;
}

void MarketSession::OutdatePage() {
    rows.clear();
    page.rowCount = 0;
    // Without a cursor the next query cannot go on in the old result. The filter stays, so the
    // same query can be repeated.
    page.cursor = 0;
    page.status = Outdated;
}
