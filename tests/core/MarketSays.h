#pragma once

#include "core/market/MarketClients.h"
#include "core/market/ZqStallMarketplace.h"
#include "net/PacketReader.h"
#include "net/ServerProfile.h"
#include "tests/core/CoreRig.h"

#include <algorithm>
#include <cstring>

/// While it lives, the rig's core has the real market, and a server with or without price types.
struct RealMarket {
    RealMarket(CoreRig& rig, bool priceTypes) {
        rig.folder.AddLoose("settings/serverprofile.ini", "[r0_s1]\nStallPriceTypes=1\n");
        rig.Plug<MarketClients>(g_pMarket);
        ServerProfile::selectServerProfile(0, priceTypes);
    }
    ~RealMarket() { ServerProfile::selectServerProfile(-1, -1); }
};

/// What a server says of stalls and the marketplace. The goods are those of `AddItemTables`.
namespace MarketSays {

using Bytes = CoreRig::Bytes;
using Stall = KStallPriceWire;
using Market = KMarketplaceWire;

template <class Head, class Row = char>
Bytes Frame(std::string_view protocol, uint8_t kind, const Head& head, const std::vector<Row>& rows = {}) {
    Bytes frame(BytesOf(head).begin(), BytesOf(head).end());
    for (const Row& row : rows) std::ranges::copy(BytesOf(row), std::back_inserter(frame));
    ExtensionHeader header = RequestHeader(protocol, kind, frame.size());
    header.id = ExtensionHeader::kFromServer;
    std::memcpy(frame.data(), &header, sizeof(header));
    return frame;
}

inline Bytes ChannelOpen() { return Frame(Stall::kProtocol, Stall::Open, ExtensionHeader{}); }
inline Bytes Prices(const std::vector<Stall::Price>& rows) {
    return Frame(Stall::kProtocol, Stall::Confirm, Stall::List{{}, 0, uint32_t(rows.size())}, rows);
}

/// Life potions in the cell (column, 0).
inline Stall::ViewRow Potions(uint32_t id, int price, uint32_t count = 7, uint32_t column = 0) {
    Stall::ViewRow row{};
    row.itemId = id, row.kind = 1, row.level = 1, row.version = 4, row.quoteKey = column, row.durability = count;
    row.price = price, row.priceType = Stall::Coins, row.quoteStamp = 77;
    return row;
}
inline Bytes Goods(uint32_t seller, const std::vector<Stall::ViewRow>& rows) {
    return Frame(Stall::kProtocol, Stall::Offer, Stall::List{{}, seller, uint32_t(rows.size())}, rows);
}

inline Bytes MarketOpen() { return Frame(Market::kProtocol, Market::Open, ExtensionHeader{}); }
inline Bytes Unavailable() { return Frame(Market::kProtocol, Market::Unavailable, ExtensionHeader{}); }

/// Listing n, from 0, is item 100 + n of stall 5, for 10 + n coins.
inline Market::Row Listing(uint32_t n) {
    Market::Row row{};
    row.seller = row.stall = row.listingId = 5, row.x = 512, row.y = 1024, row.sellerLevel = 9;
    row.data.item = Potions(100 + n, 10 + n);
    std::strcpy(row.sellerName, "Ann\xD9Lee");
    std::strcpy(row.data.itemName, "red potion");
    return row;
}

/// The answer to the query that is out.
inline Bytes Page(uint32_t total, uint32_t status = 0) {
    const MarketSession& market = ZqStallMarketplace::Market();
    std::vector<Market::Row> rows;
    for (uint32_t n = market.pendingPage * 100; n < total && rows.size() < 100; n++) rows.push_back(Listing(n));
    const Market::MarketPageHeader head{
        {},  market.lastSerial, market.pendingPage, 100, total, (total + 99) / 100, uint32_t(rows.size()), 42, status,
        1000};
    return Frame(Market::kProtocol, Market::Page, head, rows);
}

/// The answer to the purchase that is out.
inline Bytes Bought(uint32_t result) {
    Market::MarketBuyResult answer = ZqStallMarketplace::Market().buy;
    answer.result = result;
    return Frame(Market::kProtocol, Market::Bought, answer);
}

/// Of the extension frames that the client has sent, one byte each.
inline std::string KindsSent(const CoreRig& rig) {
    std::string kinds;
    for (const Bytes& request : rig.Wire(ExtensionHeader::kFromClient))
        kinds += request[3] < 10 ? char('0' + request[3]) : char(request[3]);
    return kinds;
}
template <class Record>
Record LastSent(const CoreRig& rig) {
    return PacketReader(rig.Wire(ExtensionHeader::kFromClient).back()).record<Record>();
}

}  // namespace MarketSays
