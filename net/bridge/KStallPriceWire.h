#pragma once

#include "net/bridge/ExtensionFrame.h"

#include <cstdint>
#include <span>

/// The messages of stalls whose prices name a currency.
struct KStallPriceWire {
    static constexpr std::string_view kProtocol = "STP1";
    static constexpr size_t kMostItems = 60;
    static constexpr int32_t kHighestPrice = 2147483646;

    enum Kind : uint8_t {
        Open = '@',    ///< both ways; nothing but the header
        Submit = 'A',  ///< the own prices: a List of Price
        Buy = 'B',     ///< a Purchase
        Ask = 'C',     ///< what a nearby stall sells: a Request
        Offer = 'D',   ///< the answer: a List of ViewRow
        Confirm = 'E'  ///< the own prices as the server took them: a List of Price
    };
    enum Currency : uint16_t { Money = 1, Coins = 3 };

#pragma pack(push, 1)
    struct Price {
        uint32_t itemId;
        int32_t price;
        uint16_t priceType;
        uint16_t reserved;
        uint32_t serverTag;  ///< 0 from the client, never from the server
    };
    struct ViewRow {
        uint32_t itemId;
        uint8_t kind;  ///< genre in the low half; in the high one 1 gold, 4 platinum, 2 magic counted by the levels
        uint16_t detail, particular;
        uint8_t series, level, luck;
        int32_t magicLevels[6];
        uint16_t version;
        uint32_t seed;
        uint8_t unused1[2];
        uint32_t expiry;  ///< seconds since 1970; 0: never
        uint8_t unused2[16];
        uint64_t quoteKey;  ///< comes back with the purchase, like the quote's stamp
        uint8_t unused3[8];
        int32_t price;
        uint32_t durability;
        uint32_t extraWord;
        uint16_t priceType;
        uint16_t reserved;
        uint32_t quoteStamp;
    };

    struct List {
        ExtensionHeader header;
        uint32_t value;  ///< the seller of an offer; else at most 99 and of no use
        uint32_t count;  ///< of the rows that follow
    };
    struct Request {
        ExtensionHeader header;
        uint32_t sellerId;
    };
    struct Purchase {
        ExtensionHeader header;
        uint32_t sellerId;
        uint32_t itemId;
        uint64_t quoteKey;
        int32_t price;
        uint32_t durability;
        uint16_t priceType;
        uint16_t reserved;
        uint32_t quoteStamp;
    };
#pragma pack(pop)

    /// Whether a message is as it must be, sent or received.
    static bool Check(std::span<const uint8_t> message, bool fromServer);

    static bool IsPrice(int32_t price, uint16_t priceType, uint16_t reserved) {
        return price >= 1 && price <= kHighestPrice && (priceType == Money || priceType == Coins) && reserved == 0;
    }
};
static_assert(sizeof(KStallPriceWire::Price) == 16 && sizeof(KStallPriceWire::ViewRow) == 100);
static_assert(sizeof(KStallPriceWire::List) == 20 && sizeof(KStallPriceWire::Purchase) == 44);
