#pragma once

#include "core/market/MarketRequest.h"
#include "net/bridge/KStallPriceWire.h"

#include <vector>

/// The channel of stalls whose prices name a currency: the own prices, and the goods of one stall nearby. A request answers
/// false, and changes nothing, when it is not allowed now or cannot be sent.
struct StallSession {
    using Price = KStallPriceWire::Price;
    using ViewRow = KStallPriceWire::ViewRow;
    using ItemTest = bool (*)(uint32_t itemId);
    enum class News { None, Opened, PricesConfirmed, Goods };

    bool open = false;
    PendingRequest openPending, markPending, nearbyPending, buyPending;
    bool markStale = false;       ///< the prices went out and were never answered: what the server holds is unknown
    bool startRequested = false;  ///< they go out as soon as the channel is open
    bool draftChanged = false;    ///< since the server last confirmed
    std::vector<Price> confirmed, draft;

    uint32_t nearbySeller = 0;
    std::vector<ViewRow> nearbyRows;

    bool Open(MarketTime now);

    // --- The own prices ---
    bool AwaitsServer() const { return markPending || markStale || startRequested; }
    /// Price 0 takes the item out of the draft. So go all that `isPriceable` refuses by now.
    bool EditPrice(uint32_t itemId, int price, uint16_t priceType, ItemTest isPriceable);
    bool Start(std::string_view advert, MarketTime now);  ///< sends the advert and the draft

    // --- Another's stall ---
    bool AwaitsGoods() const { return nearbyPending || buyPending; }
    bool Ask(uint32_t sellerId, MarketTime now);
    bool Buy(uint32_t sellerId, uint32_t itemId, MarketTime now);  ///< at the price of its row
    const ViewRow* FindRow(uint32_t itemId) const;
    void ForgetNearby();

    News Receive(std::span<const uint8_t> message);
    bool Expire(MarketTime now);  ///< true: a request was given up
};
