#include "startup/update/UpdateReaders.h"

#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "startup/update/PakUpdate.h"

#include <algorithm>
#include <cctype>
#include <limits>

static constexpr int64_t kLargestList = 256 * 1024;  // bytes
static constexpr int kMostPacks = KPakList::kMostPacks;

static bool HasSizeOfList(const std::string& path) {
    const auto size = engine::fileSize(path);
    return size >= 1 && size <= kLargestList;
}

static bool HasNone(std::string_view text, std::string_view refused) {
    return std::ranges::none_of(
        text, [&](char c) { return (c >= 0 && c < 32) || c == 127 || refused.find(c) != refused.npos; });
}

// --- The package manifest -------------------------------------------------------------------------------------------------

static bool IsDownloadAddress(std::string_view text) {
    if (text.empty() || text.size() > 63 || !HasNone(text, "\\ ?#@")) return false;
    if (const auto scheme = text.find("://"); scheme != text.npos) {
        if (!text.starts_with("http://") && !text.starts_with("https://")) return false;
        text.remove_prefix(scheme + 3);
    }
    return !text.empty() && (std::isalnum(static_cast<uint8_t>(text.front())) || text.front() == '[');
}

static bool IsDataFolder(std::string_view text) {
    if (text.size() > 1199 || !HasNone(text, ":?#")) return false;
    const auto path = g_StrLower(g_SlashPath(text));
    const auto first = path.find_first_not_of('/'), last = path.find_last_not_of('/');
    return first != path.npos && path.substr(first, last + 1 - first) == "data";
}

static bool IsPackEntry(std::string_view text) {
    return text.size() <= 63 && HasNone(text, "") && IsSafeRelativePath(text) &&
           g_StrLower(std::string(text)).ends_with(".pak");
}

std::optional<PackageManifest> ReadPackageManifest(const std::string& path, std::string& error) {
    const auto refuse = [&error](std::string reason) {
        error = std::move(reason);
        return std::nullopt;
    };
    if (engine::fileSize(path) < 0) return refuse("manifest is missing");
    if (!HasSizeOfList(path)) return refuse("manifest size is invalid");
    KIniFile file;
    if (!file.LoadText(engine::asText(engine::readFile(path)))) return refuse("manifest cannot be parsed");
    if (!file.IsSectionExist("Package")) return refuse("Package section is missing");

    PackageManifest manifest;
    manifest.down = TrimUpdateValue(file.GetString("Package", "down"));
    if (!IsDownloadAddress(manifest.down)) return refuse("Package.down is invalid");
    if (!IsDataFolder(TrimUpdateValue(file.GetString("Package", "Path")))) return refuse("Package.Path is invalid");
    for (int i = 0; i < kMostPacks; i++) {
        const auto key = std::to_string(i);
        const auto value = file.GetString("Package", key);
        if (value.empty()) continue;
        manifest.entries.push_back(TrimUpdateValue(value));
        if (!IsPackEntry(manifest.entries.back())) return refuse("invalid PAK entry: " + key);
    }
    if (manifest.entries.empty()) return refuse("manifest contains no PAK entries");
    return manifest;
}

// --- The pack list --------------------------------------------------------------------------------------------------------

/// The pack under this key; `error` gets the first broken rule.
static Kpaklistdata ReadPack(const KIniFile& file, const std::string& key, std::string& error) {
    Kpaklistdata pack{.name = g_SlashPath(TrimUpdateValue(file.GetString("list", key)))};
    if (!ZqPakUpdate::PakPath(g_StrLower(pack.name))) {
        error = "invalid or duplicate " + key;
        return pack;
    }
    const auto revision = ZqPakUpdate::Revision(file.GetString("list", key + "_r"));
    if (!revision) {
        error = "invalid SHA-256: " + key;
        return pack;
    }
    pack.sha256 = revision->sha256;
    pack.alwaysFetch = revision->alwaysFetch;

    const auto sizeText = TrimUpdateValue(file.GetString("list", key + "_size"));
    if (sizeText.empty()) return pack;
    pack.size = ZqPakUpdate::Unsigned(sizeText).value_or(0);
    if (pack.size < 1 || pack.size > std::numeric_limits<int32_t>::max()) error = "invalid PAK size: " + key;
    return pack;
}

std::optional<std::vector<Kpaklistdata>> ReadPakList(const std::string& path, std::string& error) {
    const auto refuse = [&error](std::string reason) {
        error = std::move(reason);
        return std::nullopt;
    };
    if (!HasSizeOfList(path)) return refuse("paklist.ini missing or too large");
    KIniFile file;
    if (!file.LoadText(engine::asText(engine::readFile(path)))) return refuse("cannot read paklist.ini");
    const int count = file.GetInteger("list", "count");
    if (count < 1 || count > kMostPacks) return refuse("invalid PAK count");

    std::vector<Kpaklistdata> packs;
    for (int i = 0; i < count; i++) {
        const auto key = "pak_" + std::to_string(i);
        std::string broken;
        auto pack = ReadPack(file, key, broken);
        const auto isSame = [&](const Kpaklistdata& other) { return g_StrLower(other.name) == g_StrLower(pack.name); };
        if (std::ranges::any_of(packs, isSame)) broken = "invalid or duplicate " + key;
        if (!broken.empty()) return refuse(std::move(broken));
        packs.push_back(std::move(pack));
    }
    return packs;
}
