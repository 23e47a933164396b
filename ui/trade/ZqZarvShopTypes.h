#pragma once

#include <string>
#include <string_view>
#include <vector>

struct BuySellInfo;

struct ZqZarvShopType {
    std::string name;  ///< as stored
    int shopId = 0;

    bool operator==(const ZqZarvShopType&) const = default;
};

/// The table of the treasure shop's categories, pushed by the server or else the client's own: cells between tabs, with the
/// columns "TypeName" and "SellID", which counts the shops from 1.
namespace ZqZarvShopTypes {

std::vector<std::string_view> Columns(std::string_view line);

/// Lines that are malformed, or name a shop again, are left out.
std::vector<ZqZarvShopType> Parse(std::string_view text, size_t limit);

/// The table's categories take the place of the server's, and keep the terms that it gave their shops. Without a table, or with
/// an empty one, nothing changes.
void Apply(BuySellInfo&);

std::string NameForTab(std::string_view name);  ///< TCVN3, of UTF-8 or TCVN3

}  // namespace ZqZarvShopTypes
