#pragma once

#include "net/bridge/KStallPriceWire.h"

#include <cstdint>
#include <span>

/// The messages of the marketplace, which lists the goods of all players' stalls.
struct KMarketplaceWire {
    static constexpr std::string_view kProtocol = "MKP1";
    static constexpr uint32_t kPageSize = 100;

    enum Kind : uint8_t {
        Open = 'P',        ///< both ways; nothing but the header
        Query = 'Q',       ///< a MarketQuery
        Buy = 'R',         ///< a MarketPurchase
        Page = 'S',        ///< a MarketPageHeader and its rows
        Bought = 'T',      ///< a MarketBuyResult
        Unavailable = 'U'  ///< not on this server; nothing but the header
    };

#pragma pack(push, 1)
    struct Condition {
        uint32_t attributeId;
        int32_t minValue;
        uint32_t mode;
    };
    struct Filter {
        char sellerName[32];  ///< empty: any
        int32_t genre;        ///< -1: any, as below
        int32_t detail;
        int32_t particular;
        uint32_t conditionCount;
        Condition conditions[4];
    };

    struct Attribute {
        uint32_t attributeId;  ///< 0: none
        int32_t values[3];
    };
    struct ItemData {
        KStallPriceWire::ViewRow item;
        char itemName[80];
        Attribute attributes[15];  ///< 7 base, 6 magic and 2 dark ones
    };
    struct Row {
        uint32_t seller, stall;
        uint32_t listingId;
        uint32_t mapId;
        int32_t x, y;  ///< of the stall
        uint32_t sellerLevel;
        uint8_t offline;
        uint8_t reserved[3];
        char sellerName[32];
        char shopName[64];
        ItemData data;
    };

    struct MarketQuery {
        ExtensionHeader header;
        uint32_t serial;
        uint32_t page;
        uint64_t cursor;
        Filter filter;
    };
    struct MarketPurchase {
        ExtensionHeader header;
        uint32_t serial;  ///< of the page with the listing
        uint32_t listingId;
        uint32_t itemId;
        int32_t price;
        uint16_t priceType;
        uint16_t reserved;
        uint32_t quoteStamp;
    };
    struct MarketPageHeader {
        ExtensionHeader header;
        uint32_t serial;  ///< of the query
        uint32_t page;    ///< from 0
        uint32_t pageSize;
        uint32_t total;
        uint32_t pageCount;
        uint32_t rowCount;
        uint64_t cursor;  ///< the server's snapshot of the result, for its other pages
        uint32_t status;
        uint32_t constant;  ///< 1000
    };
    struct MarketBuyResult {
        ExtensionHeader header;
        uint32_t serial;
        uint32_t listingId;
        uint32_t itemId;
        uint32_t quoteStamp;
        uint32_t result;  ///< 0 bought, 3 sold or repriced meanwhile, 4 failed
    };
#pragma pack(pop)

    /// Whether a message is as it must be, sent or received.
    static bool Check(std::span<const uint8_t> message, bool fromServer);

    static bool ValidFilter(const Filter& filter);
    static bool ValidQuote(const KStallPriceWire::ViewRow& row);
};
static_assert(sizeof(KMarketplaceWire::Filter) == 96 && sizeof(KMarketplaceWire::Row) == 548);
static_assert(sizeof(KMarketplaceWire::MarketQuery) == 124 && sizeof(KMarketplaceWire::MarketPurchase) == 36);
static_assert(sizeof(KMarketplaceWire::MarketPageHeader) == 52 && sizeof(KMarketplaceWire::MarketBuyResult) == 32);
