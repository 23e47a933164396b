#pragma once

#include "core/market/MarketSession.h"

#include <array>
#include <string>

/// The first is every item; the others are the kinds of equipment in their order. UTF-8.
inline constexpr std::array<std::string_view, 12> MarketplaceCategoryNames = {
    "Tất cả vật phẩm", "Vũ khí cận chiến", "Vũ khí tầm xa", "áo", "Nhẫn", "Dây chuyền", "Giày", "Đai", "Nón",
    "Bao tay",         "Ngọc bội",         "Ngựa"};

/// What the player is looking for in the marketplace.
struct MarketplaceFilter {
    KMarketplaceWire::Filter wire = MarketSession::kEverything;

    int Category() const;
    void SetCategory(int row);
    std::string CategoryCaption() const;  ///< TCVN3

    bool SetSeller(std::string_view typed);  ///< "*" is anybody. False: the name is too long
    std::string SellerCaption() const;       ///< TCVN3
};
