#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

class KItem;

// The own stall. Where the server knows price types the marketplace takes over; elsewhere the prices are kept here and go out
// when the stall opens.

enum class StallPriceCurrency : uint8_t { Money = 0, Coins = 2, Points = 4 };

namespace ZqStallPriceMarker {
inline constexpr int kHighestPrice = 99'999'999;

/// The price with a digit for its currency in front: 500 is 1500 in money, 2500 in coins, 3500 in points. None for a price
/// outside 1..kHighestPrice.
std::optional<int> Encode(int price, StallPriceCurrency);
}  // namespace ZqStallPriceMarker

/// A price outside 1..kHighestPrice takes the item off the list, which holds 60.
void SendClientCmdSetPrice(uint32_t itemId, int price, StallPriceCurrency);
/// An item that the server describes anew has lost its price, but would still be sold at it.
void RestoreStallPrice(KItem&);

void SendClientCmdStartTrade(bool open, std::string_view name = {});
bool SendAdvert(std::string_view name);  ///< goes before the prices, in either form

/// From another player's stall: the server is told what the buyer has seen.
struct StallPurchase {
    uint32_t sellerId, itemId;
    int x, y;  ///< the item's cell in the stall
    int codedPrice;
    int durability;
};
void SendClientCmdStallBuy(const StallPurchase&);
