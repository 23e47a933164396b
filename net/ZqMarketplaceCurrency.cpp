/*
 * Writes a price as text, split at ten thousand, with dots between thousands and the unit last.
 * Amount picks the unit and splits the number; Grouped sets the dots.
 */
#include "net/ZqMarketplaceCurrency.h"

#include "base/common/Formatter.h"
#include "base/text/Literals.h"

namespace ZqMarketplaceCurrency {

static std::string Grouped(int number) {
    // Recurses on the leading digits: 1234567 gives "1.234" and then ".567".
    return number < 1000 ? std::to_string(number) : FormatText("%s.%03d", Grouped(number / 1000), number % 1000);
}

std::string Amount(int amount, uint16_t priceType) {
    constexpr int kTenThousand = 10'000;
    const std::string unit = priceType == kMoney    ? "lượng"
                             : priceType == kCoins  ? "xu"
                             : priceType == kIngots ? "KNB"
                                                    : "";
    if (amount < 0 || unit.empty()) return {};
    if (amount < kTenThousand) return Tcvn3(Grouped(amount) + " " + unit);

    const int rest = amount % kTenThousand;
    // A rest below 1000 is padded to three digits: 10050 coins read "1 vạn 050 xu".
    const std::string below = rest == 0 ? "" : rest < 1000 ? FormatText("%03d ", rest) : Grouped(rest) + " ";
    return Tcvn3(Grouped(amount / kTenThousand) + " vạn " + below + unit);
}

}  // namespace ZqMarketplaceCurrency
