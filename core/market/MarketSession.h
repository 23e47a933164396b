#pragma once

#include "core/market/MarketRequest.h"
#include "net/bridge/KMarketplaceWire.h"

#include <vector>

/// The marketplace as the client knows it: one page of listings. One request is out at a time, and queries and purchases
/// are a second apart. A request answers false, and changes nothing, when it is not allowed now or cannot be sent.
struct MarketSession {
    using Filter = KMarketplaceWire::Filter;
    using Row = KMarketplaceWire::Row;
    enum class News { None, Opened, Page, Bought, Unavailable };
    enum Status : uint32_t { Current = 0, Outdated = 1, Closed = 5 };  ///< of a page
    enum Outcome : uint32_t { Done = 0, Gone = 3 };                    ///< of a purchase

    static constexpr Filter kEverything{{}, -1, -1, -1, 0, {}};
    static constexpr std::chrono::seconds kSpacing{1};

    bool open = false;
    PendingRequest openPending, queryPending, buyPending;
    std::optional<MarketTime> lastSentAt;  ///< of a query or purchase
    uint32_t lastSerial = 0, pendingPage = 0;

    Filter filter = kEverything;  ///< of the last query, or of the first once it is open
    KMarketplaceWire::MarketPageHeader page{};
    std::vector<Row> rows;
    KMarketplaceWire::MarketBuyResult buy{};  ///< the purchase that is out, then its answer

    bool IsBusy() const { return openPending || queryPending || buyPending; }
    bool MayAsk(MarketTime now) const { return open && !IsBusy() && (!lastSentAt || now - *lastSentAt >= kSpacing); }
    bool HasFilter(const Filter&) const;  ///< byte for byte
    const Row* FindRow(uint32_t listingId, uint32_t itemId) const;

    bool Open(MarketTime now);
    /// Another page of the same result, unless it is `fresh`, the filter is another or the result is outdated.
    bool Query(const Filter&, uint32_t pageIndex, MarketTime now, bool fresh);
    bool Buy(uint32_t listingId, uint32_t itemId, MarketTime now);  ///< at the price of its row

    News Receive(std::span<const uint8_t> message);
    bool Expire(MarketTime now);  ///< true: a request was given up

private:
    bool TakePage(std::span<const uint8_t> message);
    bool TakeBuyResult(std::span<const uint8_t> message);
    void OutdatePage();
};
