/*
 * Decides whether a marketplace message is well formed, for either direction. Check finds the kind
 * from the extension header, admits only the kinds that side may send, and passes the message to
 * the test for its layout. Sizes are compared exactly, so neither a short message nor one with
 * trailing bytes passes. Prices follow the rule of KStallPriceWire, so both protocols accept the
 * same currencies.
 */
#include "net/bridge/KMarketplaceWire.h"

#include "net/PacketReader.h"

#include <algorithm>
#include <iterator>
#include <set>

using Wire = KMarketplaceWire;
using Message = std::span<const uint8_t>;

constexpr uint32_t kHighestAttribute = 4095;

template <size_t kSize>
static bool Ends(const char (&text)[kSize]) {
    // The zero may stand anywhere in the array. Without one, reading the field as a C string would
    // run on into the next field.
    return std::ranges::count(text, '\0') > 0;
}

// A message of one fixed layout.
template <class Record>
static bool IsRecord(Message message, bool (*isSound)(const Record&)) {
    // The record type follows from the test passed in, so naming the test also fixes the size
    // expected.
    return message.size() == sizeof(Record) && isSound(PacketReader(message).record<Record>());
}

static bool IsQuery(const Wire::MarketQuery& query) { return query.serial && Wire::ValidFilter(query.filter); }

static bool IsPurchase(const Wire::MarketPurchase& buy) {
    return buy.serial && buy.listingId && buy.itemId && buy.quoteStamp &&
           KStallPriceWire::IsPrice(buy.price, buy.priceType, buy.reserved);
}

static bool IsBuyResult(const Wire::MarketBuyResult& answer) {
    const bool isKnown = answer.result == 0 || answer.result == 3 || answer.result == 4;
    return answer.serial && answer.listingId && answer.itemId && answer.quoteStamp && isKnown;
}

static bool IsPageHeader(const Wire::MarketPageHeader& page) {
    // Rounds up without adding to the total first, which could overflow: 250 listings make 2 full
    // pages and 1 more.
    const uint32_t pages = page.total / Wire::kPageSize + (page.total % Wire::kPageSize != 0);
    if (page.serial == 0 || page.cursor == 0 || page.pageSize != Wire::kPageSize || page.constant != 1000) return false;
    // A page with a status other than 0 carries no rows. As a total above 0 demands at least one
    // row below, such a page passes only with a total of 0.
    if (page.pageCount != pages || page.status > 5 || (page.status != 0 && page.rowCount != 0)) return false;
    if (page.total == 0) return page.page == 0 && page.rowCount == 0;
    // Page 2 of 250 listings must have min(250 - 200, 100) = 50 rows. The page is compared first,
    // so the subtraction can't wrap.
    return page.page < pages && page.rowCount == std::min(page.total - page.page * Wire::kPageSize, Wire::kPageSize);
}

static bool IsRow(const Wire::Row& row) {
    if (!row.seller || !row.stall || !row.listingId || row.offline > 1) return false;
    if (std::ranges::any_of(row.reserved, [](uint8_t byte) { return byte != 0; })) return false;
    if (!Ends(row.sellerName) || !Ends(row.shopName) || !Ends(row.data.itemName)) return false;
    // Attribute id 0 passes here, since it marks an unused place; a filter's condition may not use
    // it.
    return Wire::ValidQuote(row.data.item) && std::ranges::all_of(row.data.attributes, [](const Wire::Attribute& each) {
               return each.attributeId <= kHighestAttribute;
           });
}

static bool IsPage(Message message) {
    PacketReader in(message);
    const auto header = in.record<Wire::MarketPageHeader>();
    // The header is tested before its row count is used, which limits the count to 100 and a whole
    // page to 52 + 100 * 548 = 54852 bytes.
    if (!in.ok() || !IsPageHeader(header) || in.left() != header.rowCount * sizeof(Wire::Row)) return false;
    std::set<std::pair<uint32_t, uint32_t>> listings;
    while (in.left() > 0) {
        const auto row = in.record<Wire::Row>();
        // Listing and item together must be unique, so one listing id may recur with another item.
        if (!IsRow(row) || !listings.emplace(row.listingId, row.data.item.itemId).second) return false;
    }
    return true;
}

bool KMarketplaceWire::Check(std::span<const uint8_t> message, bool fromServer) {
    const uint8_t kind = ExtensionKind(message, kProtocol, fromServer);
    // Open passes in both directions, Unavailable only from the server; from a client it falls
    // through to the last line and fails.
    if (kind == Open || (kind == Unavailable && fromServer)) return message.size() == sizeof(ExtensionHeader);
    if (fromServer) return kind == Page ? IsPage(message) : kind == Bought && IsRecord(message, IsBuyResult);
    return kind == Query ? IsRecord(message, IsQuery) : kind == Buy && IsRecord(message, IsPurchase);
}

bool KMarketplaceWire::ValidFilter(const Filter& filter) {
    const auto isKind = [](int32_t kind, int32_t highest) { return kind >= -1 && kind <= highest; };
    if (!Ends(filter.sellerName) || filter.conditionCount > std::size(filter.conditions)) return false;
    if (!isKind(filter.genre, 7) || !isKind(filter.detail, 0xFFFF) || !isKind(filter.particular, 0xFFFF)) return false;
    for (uint32_t i = 0; i < std::size(filter.conditions); i++) {
        const auto [id, least, mode] = filter.conditions[i];
        // Conditions fill the array from the front and the rest must be all zero: with a count of
        // 2, places 0 and 1 need an id, a minimum of at least 1 and a mode up to 2, while 2 and 3
        // must be blank.
        const bool isSound = i < filter.conditionCount ? id >= 1 && id <= kHighestAttribute && least >= 1 && mode <= 2
                                                       : id == 0 && least == 0 && mode == 0;
        if (!isSound) return false;
    }
    return true;
}

bool KMarketplaceWire::ValidQuote(const KStallPriceWire::ViewRow& row) {
    // The stamp must be there because a purchase has to send one, and IsPurchase refuses zero.
    return row.itemId && row.quoteStamp && KStallPriceWire::IsPrice(row.price, row.priceType, row.reserved);
}
