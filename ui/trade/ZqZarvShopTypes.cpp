/*
 * Replaces the shop tabs in the server's record by the categories of a tab-separated table. Apply
 * drives it: Load fetches the text, Parse cuts it into pairs of name and shop, and Apply rewrites
 * the tabs while it reads each shop's terms from a copy of the old record. Lines and cells are
 * views into the loaded text, which must outlive them; just the resulting names are copied.
 */
#include "ui/trade/ZqZarvShopTypes.h"

#include "base/file/KPakFile.h"
#include "base/text/RichTags.h"
#include "core/bridge/PushedFiles.h"
#include "net/BuySellInfo.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <span>

namespace ZqZarvShopTypes {

// Gives at least one cell, even for an empty line. A tab at the end adds an empty cell: "a\t"
// yields "a" and "".
std::vector<std::string_view> Columns(std::string_view line) {
    std::vector<std::string_view> cells;
    for (size_t tab; (tab = line.find('\t')) != line.npos; line.remove_prefix(tab + 1))
        cells.push_back(line.substr(0, tab));
    cells.push_back(line);
    return cells;
}

static std::string_view TakeLine(std::string_view& text) {
    std::string_view line = text.substr(0, text.find('\n'));
    // The last line may lack a line break, so the cut is limited to what is left.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

/// The rightmost of that title; beyond all cells without one.
static size_t ColumnOf(std::span<const std::string_view> titles, std::string_view title) {
    for (size_t column = titles.size(); column-- > 0;)
        if (titles[column] == title) return column;
    return SIZE_MAX;
}

// Turns the table's count from 1 into an id from 0: " +3" gives 2. Zero, negative or overflowing
// numbers, an empty cell and trailing characters as in "3x" give nothing.
static std::optional<int> ShopOf(std::string_view cell) {
    cell.remove_prefix(std::min(cell.find_first_not_of(" \v\f\r"), cell.size()));
    if (cell.starts_with('+')) cell.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), number);
    if (error != std::errc() || end != cell.data() + cell.size() || number < 1) return {};
    return number - 1;
}

std::vector<ZqZarvShopType> Parse(std::string_view text, size_t limit) {
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    const auto titles = Columns(TakeLine(text));
    const size_t name = ColumnOf(titles, "TypeName"), sellId = ColumnOf(titles, "SellID");

    std::vector<ZqZarvShopType> types;
    while (!text.empty() && types.size() < limit) {
        const auto cells = Columns(TakeLine(text));
        // Skips lines too short for either column. If a title is missing, its index is SIZE_MAX
        // and this drops every line.
        if (std::max(name, sellId) >= cells.size() || cells[name].empty()) continue;
        const std::optional<int> shop = ShopOf(cells[sellId]);
        // The first line that names a shop wins.
        if (shop && !std::ranges::count(types, *shop, &ZqZarvShopType::shopId))
            types.push_back({std::string(cells[name]), *shop});
    }
    return types;
}

std::string NameForTab(std::string_view name) {
    using namespace ServerTextNormalize;
    return IsValidUtf8(name) ? ToTcvn3RichText(name, ZqSourceEncoding::Utf8) : std::string(name);
}

static std::vector<ZqZarvShopType> Load() {
    constexpr size_t kLargest = 256 << 10;
    constexpr std::string_view kTable = "\\settings\\shop\\type.txt";
    std::string text = PushedTable(kTable);
    if (text.empty()) text = KPakFile::ReadText(kTable).value_or("");
    // A table above 256 KiB is ignored as a whole, and Apply then leaves the record alone.
    if (text.size() > kLargest) return {};
    return Parse(text, BuySellInfo::kTabs);
}

void Apply(BuySellInfo& record) {
    const std::vector<ZqZarvShopType> types = Load();
    if (types.empty()) return;

    // A copy, because the loop overwrites the very arrays it looks the old terms up in.
    const BuySellInfo old = record;
    const auto listed = std::span(old.shops).first(std::clamp<int>(old.tabCount, 0, BuySellInfo::kTabs));
    record.selectedTab = 0;
    record.tabCount = static_cast<int>(types.size());
    for (size_t tab = 0; tab < types.size(); tab++) {
        const auto found = std::ranges::find(listed, types[tab].shopId);
        // A shop that the server did not list borrows the terms of the first tab.
        const size_t from = found == listed.end() ? 0 : found - listed.begin();
        record.shops[tab] = types[tab].shopId;
        record.flags[tab] = old.flags[from];
        record.currencyKinds[tab] = old.currencyKinds[from];
        record.currencySelectors[tab] = old.currencySelectors[from];
        record.names[tab] = {};
        // The array was cleared and its last byte is left out, so a long name is cut but stays
        // zero-terminated.
        NameForTab(types[tab].name).copy(record.names[tab].data(), record.names[tab].size() - 1);
        // The selection follows its shop to the new tab; if the table lacks that shop, the first
        // tab stays selected.
        if (types[tab].shopId == old.SelectedShop()) record.selectedTab = static_cast<int>(tab);
    }
    record.currentShop = record.shops[record.selectedTab];
}

}  // namespace ZqZarvShopTypes
