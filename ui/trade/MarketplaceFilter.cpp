/*
 * Keeps the wire filter as its only state and translates it to and from what the player sees.
 * Rows, captions and typed names are worked out of it on each call, so they cannot drift apart.
 */
#include "ui/trade/MarketplaceFilter.h"

#include "base/text/Literals.h"
#include "base/text/PlayerName.h"

#include <algorithm>

static constexpr int kAny = -1, kEquipment = 0;

int MarketplaceFilter::Category() const {
    // Row 0 is everything, so a detail lies one below its row: with 12 names, details 0 to 10 are
    // rows 1 to 11, and 11 falls back to row 0.
    const bool isListed = wire.detail >= 0 && wire.detail < std::ssize(MarketplaceCategoryNames) - 1;
    return wire.genre == kEquipment && isListed ? wire.detail + 1 : 0;
}

void MarketplaceFilter::SetCategory(int row) {
    wire.genre = row == 0 ? kAny : kEquipment;
    wire.detail = row - 1;
    wire.particular = kAny;
}

std::string MarketplaceFilter::CategoryCaption() const { return Tcvn3(MarketplaceCategoryNames[Category()]); }

bool MarketplaceFilter::SetSeller(std::string_view typed) {
    const std::string name = typed == "*" ? "" : PlayerNameToWire(typed);
    // One byte stays for the closing zero. A name that is too long leaves the former seller in
    // place.
    if (name.size() >= sizeof(wire.sellerName)) return false;
    std::ranges::fill(wire.sellerName, '\0');
    std::ranges::copy(name, wire.sellerName);
    return true;
}

std::string MarketplaceFilter::SellerCaption() const {
    return wire.sellerName[0] ? PlayerNameInText(wire.sellerName) : Tcvn3("Người bán: Tất cả");
}
