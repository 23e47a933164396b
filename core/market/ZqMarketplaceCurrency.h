#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ZqMarketplaceCurrency {

inline constexpr uint16_t kMoney = 1, kCoins = 3, kIngots = 8;  ///< price types

/// In ten thousands and the rest, with its unit: "9.876 vạn 5.432 lượng" in TCVN3. Empty for a negative amount and for any other
/// type.
std::string Amount(int amount, uint16_t priceType);
std::string Amount(uint64_t amount, std::string_view unit);  ///< the same with any unit, which is TCVN3 too

std::string Grouped(uint64_t number);  ///< "7.654.321"

}  // namespace ZqMarketplaceCurrency
