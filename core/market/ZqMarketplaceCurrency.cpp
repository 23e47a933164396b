/*
 * Turns prices into text: the price type picks the unit, the amount is split at ten thousand, and
 * each part gets its digits grouped by dots.
 */
#include "core/market/ZqMarketplaceCurrency.h"

#include "base/common/Formatter.h"
#include "base/text/Literals.h"

namespace ZqMarketplaceCurrency {

std::string Grouped(uint64_t number) {
    return number < 1000 ? std::to_string(number) : FormatText("%s.%03d", Grouped(number / 1000), number % 1000);
}

std::string Amount(uint64_t amount, std::string_view unit) {
    constexpr uint64_t kTenThousand = 10'000;
    if (amount < kTenThousand) return (Grouped(amount) + " ").append(unit);

    const uint64_t rest = amount % kTenThousand;
    // A rest below 1000 is padded to three digits, so 10005 gives "1 vạn 005 "; a rest of 0 is
    // left out.
    const std::string below = rest == 0 ? "" : rest < 1000 ? FormatText("%03d ", rest) : Grouped(rest) + " ";
    return Tcvn3(Grouped(amount / kTenThousand) + " vạn " + below).append(unit);
}

std::string Amount(int amount, uint16_t priceType) {
    const std::string unit = priceType == kMoney    ? Tcvn3("lượng")
                             : priceType == kCoins  ? "xu"
                             : priceType == kIngots ? "KNB"
                                                    : "";
    // The sign is tested before the cast, which would turn -1 into a huge amount.
    return amount < 0 || unit.empty() ? "" : Amount(static_cast<uint64_t>(amount), unit);
}

}  // namespace ZqMarketplaceCurrency
