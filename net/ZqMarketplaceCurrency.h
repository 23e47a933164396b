#pragma once

#include <cstdint>
#include <string>

namespace ZqMarketplaceCurrency {

inline constexpr uint16_t kMoney = 1, kCoins = 3, kIngots = 8;  ///< price types

/// In ten thousands and the rest, with its unit: "9.876 vạn 5.432 lượng" in TCVN3. Empty for a negative amount and for any other
/// type.
std::string Amount(int amount, uint16_t priceType);

}  // namespace ZqMarketplaceCurrency
