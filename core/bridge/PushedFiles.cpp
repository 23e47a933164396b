#include "core/bridge/PushedFiles.h"

#include "base/common/KStrBase.h"
#include "base/file/FileTools.h"
#include "base/file/KFile.h"
#include "base/file/Path.h"
#include "core/FreshAtStart.h"
#include "core/item/KBuySell.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <string>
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

static Pieces l_collected;  // outlives a connection
static bool l_hasShopTables;
static std::optional<int64_t> l_looseFiles;  // the room of all below "settings/", measured at the first push
static int l_entries;  // read so far: each holds up the picture, and a few bytes can ask for hundreds
static const FreshAtStart l_fresh(l_collected, l_hasShopTables, l_looseFiles, l_entries);

bool ZqZarvHasItemMallSync() { return l_hasShopTables; }

// --- Names -------------------------------------------------------------------------------------------------------------

// With "/" and without separators in front; nothing for a file that the server may not write.
static std::optional<std::string> AllowedName(std::string_view pushed) {
    constexpr size_t kLongest = 255;
    static constexpr std::string_view kAnywhere[] = {":", "..", "//", "/./", {"\0", 1}};
    // Read before there is a game server: with these, one could bar the way to all others. Nor may a longer name stand in
    // their way: a folder in the place of the file, or of the one through which it is replaced.
    static constexpr std::string_view kProtected[] = {"settings/ver/xfsverzq.ini", "settings/serverlist.ini",
                                                      "settings/serverprofile.ini", "settings/soundlist.txt",
                                                      "settings/obj/objdata.txt"};

    const std::string name = g_SlashPath(SkipSeparators(pushed)), lower = g_StrLower(name), parts = lower + "/";
    if (pushed.size() > kLongest || !lower.starts_with("settings/") || lower.ends_with(".lua")) return {};
    if (std::ranges::any_of(kAnywhere, [&](auto part) { return parts.find(part) != parts.npos; })) return {};
    if (std::ranges::any_of(kProtected, [&](auto file) { return lower.starts_with(file); })) return {};
    return name;
}

static bool IsShopTable(const std::string& name) {
    static constexpr std::string_view kTables[] = {"settings/buysell.txt", "settings/goods.txt",
                                                   "settings/shop/type.txt"};
    return std::ranges::count(kTables, g_StrLower(name));
}

// --- Bundles -----------------------------------------------------------------------------------------------------------

// The stretch of `whole` that the reader's next offset and length name.
static std::optional<Bytes> NextStretch(PacketReader& in, Bytes whole) {
    const uint64_t offset = in.u32(), length = in.u32();
    if (!in.ok() || offset >= whole.size() || offset + length > whole.size()) return {};
    return whole.subspan(offset, length);
}

namespace {
struct PushedFile {
    std::string name;
    Bytes data;
};
}  // namespace

static std::optional<PushedFile> ReadEntry(Bytes entry) {
    constexpr size_t kShortest = 21;
    PacketReader in(entry);
    const auto name = NextStretch(in, entry), data = NextStretch(in, entry);
    if (entry.size() < kShortest || !name || !data) return {};
    if (const auto allowed = AllowedName(engine::asText(*name))) return PushedFile{*allowed, *data};
    engine::log(engine::LogLevel::Warning, "core", "the server may not write a file of this name");
    return {};
}

// What a loose file counts for. Its name counts too, folder by folder: else there would be no end of files without bytes.
static int64_t RoomOf(std::string_view path, int64_t size) {
    constexpr int64_t kPartOfName = 16 << 10;
    return size + kPartOfName * std::ranges::count(path, '/');
}

static int64_t MeasureLooseFiles() {
    int64_t room = 0;
    const size_t root = g_GetRootPath().size() + 1;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator file(g_GetDiskPath("/settings"), error), end;
         !error && file != end; file.increment(error))
        if (const auto size = engine::fileSize(file->path()); size >= 0)
            room += RoomOf(file->path().string().substr(root), size);
    return room;
}

// What readers make of a table takes far more room and time than its text: a row of goods becomes an item, and a short file
// can have a million columns in each of a million rows.
static bool IsOfReadableSize(std::string_view text) {
    constexpr size_t kMostLineEnds = 1 << 15, kMostCells = 1 << 22;
    constexpr std::string_view kLineEnds = "\r\n";
    const size_t lineEnds = std::ranges::count_if(text, [&](char c) { return kLineEnds.find(c) != kLineEnds.npos; });
    const size_t width = 1 + std::ranges::count(text.substr(0, text.find_first_of(kLineEnds)), '\t');
    return lineEnds <= kMostLineEnds && lineEnds * width <= kMostCells;
}

static bool Store(const PushedFile& file) {
    constexpr int64_t kMostLoose = 256 << 20;
    if (!IsOfReadableSize(engine::asText(file.data))) {
        engine::log(engine::LogLevel::Warning, "core", "the server may not write so large a table");
        return false;
    }
    const std::string path = "/" + file.name;
    const auto before = engine::fileSize(g_GetDiskPath(path));
    const int64_t freed = before < 0 ? 0 : RoomOf(file.name, before), taken = RoomOf(file.name, file.data.size());
    if (!l_looseFiles) l_looseFiles = MeasureLooseFiles();
    const int64_t after = *l_looseFiles - freed + taken;
    if (taken > freed && after > kMostLoose) {
        engine::log(engine::LogLevel::Warning, "core", "the server may write no more files");
        return false;
    }
    if (!g_CreateFolder(path) || !KFile::Save(path, engine::asText(file.data))) return false;
    l_looseFiles = after;
    return true;
}

static bool StoreFiles(Bytes bundle, size_t count) {
    constexpr size_t kMostFiles = 512, kIndexEntry = 8;
    constexpr int kMostEntries = 10'000, kShopsAsEntries = 100;  // in a run; reading the shops takes as long as so many
    if (count > kMostFiles || bundle.size() < kBundleHead + count * kIndexEntry) return false;

    bool written = false, hasShopTables = false;
    size_t left = bundle.size();  // entries that share their bytes could make a small bundle fill the disk
    for (PacketReader index(bundle.subspan(kBundleHead)); count > 0 && l_entries < kMostEntries; count--, l_entries++) {
        const auto entry = NextStretch(index, bundle);
        const auto file = entry ? ReadEntry(*entry) : std::nullopt;
        if (!file || file->data.size() > left) continue;
        left -= file->data.size();
        hasShopTables |= IsShopTable(file->name);
        written |= Store(*file);
    }
    if (!written || !hasShopTables) return written;
    l_entries += kShopsAsEntries;
    if (BuySell.Reload()) l_hasShopTables = true;
    return true;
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
    if (in.at(12).u8() != 0) return StoreFiles(Inflate(bundle), count);
    return length <= bundle.size() && StoreFiles(bundle, count);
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
