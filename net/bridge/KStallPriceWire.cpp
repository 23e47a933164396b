/*
 * Decides whether a message of the stall price protocol is well formed. Check finds the kind from
 * the header and the direction, tests the word after the header, and leaves lists and purchases to
 * their own tests. One list test serves both row types, with StampOf picking the field that holds
 * the server's mark.
 */
#include "net/bridge/KStallPriceWire.h"

#include "net/PacketReader.h"

#include <set>

using Wire = KStallPriceWire;

static uint32_t StampOf(const Wire::Price& row) { return row.serverTag; }
static uint32_t StampOf(const Wire::ViewRow& row) { return row.quoteStamp; }

// A list of priced items, each once.
template <class Row>
static bool IsList(std::span<const uint8_t> message, size_t leastCount, bool isStamped) {
    PacketReader in(message);
    const size_t count = in.record<Wire::List>().count;
    // The count is held to 60 before it is multiplied, and the rows must fill the message exactly:
    // a full offer has 20 + 60 * 100 = 6020 bytes.
    if (!in.ok() || count < leastCount || count > Wire::kMostItems || in.left() != count * sizeof(Row)) return false;
    std::set<uint32_t> items;
    while (in.left() > 0) {
        const auto row = in.record<Row>();
        if (row.itemId == 0 || !items.insert(row.itemId).second) return false;
        // Stamps are all or nothing: each row from the server needs one, and a row from the client
        // must have 0.
        if (!Wire::IsPrice(row.price, row.priceType, row.reserved) || (StampOf(row) != 0) != isStamped) return false;
    }
    return true;
}

static bool IsPurchase(std::span<const uint8_t> message) {
    PacketReader in(message);
    const auto buy = in.record<Wire::Purchase>();
    return message.size() == sizeof(buy) && buy.sellerId && buy.itemId && buy.price >= 1 &&
           (buy.priceType == Wire::Money || buy.priceType == Wire::Coins) && buy.reserved == 0 && buy.quoteStamp;
}

bool KStallPriceWire::Check(std::span<const uint8_t> message, bool fromServer) {
    const uint8_t kind = ExtensionKind(message, kProtocol, fromServer);
    if (kind == Open) return message.size() == sizeof(ExtensionHeader);
    // This word is the seller in an Offer, Buy or Ask, and the list's value in a Submit or
    // Confirm.
    const uint32_t value = PacketReader(message).skip(sizeof(ExtensionHeader)).u32();
    if (fromServer) {
        if (kind == Offer) return value != 0 && IsList<ViewRow>(message, 0, true);
        return kind == Confirm && value <= 99 && IsList<Price>(message, 0, true);
    }
    switch (kind) {
        // A client must price at least one item, while the server's lists may be empty.
        case Submit: return value <= 99 && IsList<Price>(message, 1, false);
        case Buy: return IsPurchase(message);
        case Ask: return message.size() == sizeof(Request) && value != 0;
        default: return false;
    }
}
