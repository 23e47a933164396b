#include "core/bridge/PushedFiles.h"

#include "base/common/KStrBase.h"
#include "base/file/Path.h"
#include "core/FreshAtStart.h"
#include "core/item/KBuySell.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <map>
#include <optional>
#include <utility>
#include <vector>
#include <zlib.h>

// A bundle:  u32 length, u32 files, 4 bytes, u8 compressed, 4 bytes; then, deflated if it says so, an index of (u32 offset in
//            the bundle, u32 size) and the entries.
// An entry:  u32 offset and u32 length of the name, the same of the data; offsets count from the entry.

using Bytes = std::span<const uint8_t>;

constexpr size_t kBundleHead = 17;
constexpr size_t kMostCollected = 16 << 20, kMostInflated = 64 << 20;

namespace {
struct Pieces {
    std::vector<uint8_t> bytes;
    bool tooLong = false;  ///< the rest of this bundle is dropped too
};
}  // namespace

static Pieces l_collected;
static std::map<std::string, std::string> l_tables;  // texts by their names
static const FreshAtStart l_fresh(EndOf::Server, l_collected, l_tables);

static std::string NameOf(std::string_view path) { return g_StrLower(g_SlashPath(SkipSeparators(path))); }

std::string PushedTable(std::string_view path) {
    const auto table = l_tables.find(NameOf(path));
    return table == l_tables.end() ? std::string() : table->second;
}

bool ZqZarvHasItemMallSync() { return !l_tables.empty() && BuySell.GetShopCount() > 0; }

// --- Bundles -----------------------------------------------------------------------------------------------------------

// The stretch of `whole` that the reader's next offset and length name.
static std::optional<Bytes> NextStretch(PacketReader& in, Bytes whole) {
    const uint64_t offset = in.u32(), length = in.u32();
    if (!in.ok() || offset >= whole.size() || offset + length > whole.size()) return {};
    return whole.subspan(offset, length);
}

using FoundTables = std::map<std::string, std::string_view>;

static constexpr std::string_view kTables[] = {"settings/buysell.txt", "settings/goods.txt", "settings/shop/type.txt"};

static void ReadEntry(Bytes entry, FoundTables& found) {
    constexpr size_t kShortest = 21, kLongestName = 255;
    PacketReader in(entry);
    const auto name = NextStretch(in, entry), data = NextStretch(in, entry);
    if (entry.size() < kShortest || !name || !data || name->size() > kLongestName) return;
    const std::string table = NameOf(engine::asText(*name));
    if (std::ranges::count(kTables, table)) found[table] = engine::asText(*data);
}

// What readers make of a table takes far more room and time than its text: a row of goods becomes an item, and a short file
// can have a million columns in each of a million rows.
static bool IsReadable(std::string_view text) {
    constexpr size_t kLongest = (64 << 20) / std::size(kTables), kMostLineEnds = 1 << 15, kMostCells = 1 << 22;
    constexpr std::string_view kLineEnds = "\r\n";
    const auto tabsIn = [](std::string_view part) { return size_t(std::ranges::count(part, '\t')); };
    size_t lineEnds = 0;
    for (size_t at = 0; (at = text.find_first_of(kLineEnds, at)) != text.npos; lineEnds++)
        at += text.substr(at).starts_with(kLineEnds) ? 2 : 1;
    const size_t width = 1 + tabsIn(text.substr(0, text.find_first_of(kLineEnds)));
    return text.size() <= kLongest && lineEnds <= kMostLineEnds &&
           std::max(lineEnds * width, tabsIn(text)) <= kMostCells;
}

static bool TakeTable(const std::string& name, std::string_view text) {
    if (text.empty()) return false;
    if (!IsReadable(text)) {
        engine::log(engine::LogLevel::Warning, "core", "the server has pushed too large a table");
        return false;
    }
    std::string& table = l_tables[name];
    if (table != text) BuySell.Reload();
    table = text;
    return true;
}

static bool TakeTables(Bytes bundle, size_t count) {
    constexpr size_t kMostFiles = 512, kIndexEntry = 8;
    if (count > kMostFiles || bundle.size() < kBundleHead + count * kIndexEntry) return false;

    FoundTables found;  // only one of each: many entries can share the bytes of a large one
    for (PacketReader index(bundle.subspan(kBundleHead)); count > 0; count--)
        if (const auto entry = NextStretch(index, bundle)) ReadEntry(*entry, found);
    return std::ranges::count_if(found, [](const auto& table) { return TakeTable(table.first, table.second); }) > 0;
}

// The bundle as it would be without compression; empty when it is damaged or too large.
static std::vector<uint8_t> Inflate(Bytes bundle) {
    constexpr size_t kHighestRatio = 100;
    std::vector<uint8_t> plain(std::min(bundle.size() * kHighestRatio, kMostInflated));
    uLongf length = plain.size() - kBundleHead;
    const Bytes packed = bundle.subspan(kBundleHead);
    if (uncompress(&plain[kBundleHead], &length, packed.data(), packed.size()) != Z_OK) return {};
    plain.resize(kBundleHead + length);
    return plain;
}

bool StoreServerFileBundle(Bytes bundle) {
    if (bundle.size() <= kBundleHead) return false;
    PacketReader in(bundle);
    const size_t length = in.u32(), count = in.u32();
    if (in.at(12).u8() != 0) return TakeTables(Inflate(bundle), count);
    return length <= bundle.size() && TakeTables(bundle, count);
}

// --- Messages ----------------------------------------------------------------------------------------------------------

void ReceiveServerFileBundle(Bytes message) {
    constexpr uint8_t kId = 201;
    constexpr size_t kHead = 9;
    PacketReader in(message);
    const bool isBundle = in.u8() == kId;
    const size_t length = in.u32();
    if (isBundle && length >= kHead && length <= message.size())
        StoreServerFileBundle(message.first(length).subspan(kHead));
}

void AccumulateServerFileBundle(Bytes message) {
    constexpr size_t kFlagsAt = 8, kHead = 13;
    constexpr uint8_t kFirst = 0xC0, kLast = 0x0C;
    if (message.size() <= kHead) return;
    const uint8_t flags = message[kFlagsAt];
    const Bytes piece = message.subspan(kHead);

    if (flags & kFirst) l_collected = {};
    if (l_collected.bytes.size() + piece.size() > kMostCollected) l_collected = {.tooLong = true};
    if (!l_collected.tooLong) l_collected.bytes.insert(l_collected.bytes.end(), piece.begin(), piece.end());
    if (flags & kLast) ReceiveServerFileBundle(std::exchange(l_collected, {}).bytes);
}
