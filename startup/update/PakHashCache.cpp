#include "startup/update/PakHashCache.h"

#include "base/common/KStrBase.h"
#include "base/file/KFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "startup/update/PakUpdate.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <memory>
#include <openssl/evp.h>
#include <sstream>
#include <sys/stat.h>
#include <vector>

namespace ZqPakUpdate {

// --- Hashing --------------------------------------------------------------------------------------------------------------

static uint64_t Nanoseconds(const timespec& time) {
    return static_cast<uint64_t>(time.tv_sec) * 1'000'000'000 + static_cast<uint64_t>(time.tv_nsec);
}

static std::optional<Stamp> ToStamp(int failed, const struct stat& info) {
    if (failed || !S_ISREG(info.st_mode)) return {};
    return Stamp{.size = static_cast<uint64_t>(info.st_size),
                 .modified = Nanoseconds(info.st_mtim),
                 .changed = Nanoseconds(info.st_ctim),
                 .inode = info.st_ino};
}

static std::optional<Stamp> StampOf(const std::string& path) {
    struct stat info;
    return ToStamp(stat(path.c_str(), &info), info);
}

std::optional<Hash> HashFile(const std::string& path, std::stop_token stop) {
    const auto before = StampOf(path);
    const std::unique_ptr<std::FILE, decltype(&std::fclose)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digest(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (!before || !file || !digest || !EVP_DigestInit_ex(digest.get(), EVP_sha256(), nullptr)) return {};

    std::setvbuf(file.get(), nullptr, _IONBF, 0);
    std::vector<uint8_t> block(256 * 1024);
    uint64_t size = 0;
    while (const size_t count = std::fread(block.data(), 1, block.size(), file.get())) {
        if (stop.stop_requested()) return {};
        EVP_DigestUpdate(digest.get(), block.data(), count);
        size += count;
    }
    if (std::ferror(file.get()) || size != before->size || StampOf(path) != before) return {};

    std::array<uint8_t, 32> bytes;
    EVP_DigestFinal_ex(digest.get(), bytes.data(), nullptr);
    return Hash{.sha256 = g_StrLower(HexDigits(bytes)), .stamp = *before};
}

static bool HasSize(const std::optional<Stamp>& stamp, uint64_t expected) {
    return stamp && stamp->size > 0 && (expected == 0 || stamp->size == expected);
}

bool Verify(const std::string& path, std::string_view sha256, uint64_t expectedSize, std::stop_token stop) {
    if (!HasSize(StampOf(path), expectedSize)) return false;
    const auto hash = HashFile(path, std::move(stop));
    return hash && hash->sha256 == sha256;
}

// --- The cache ------------------------------------------------------------------------------------------------------------

static constexpr std::string_view kFirstLine = "[PakSHA256-v1]";
static constexpr int64_t kLargestFile = 256 * 1024;  // bytes
static constexpr size_t kMostRecords = 128;

static std::string KeyOf(std::string_view name) { return g_StrLower(g_SlashPath(name)); }

/// "SHA256 SIZE MODIFIED CHANGED INODE"
static std::optional<Hash> ReadRecord(const std::string& text) {
    std::istringstream fields(text);
    std::string revision;
    fields >> revision;
    const auto revised = Revision(revision);
    if (!revised || revised->sha256.empty()) return {};

    Hash hash{.sha256 = revised->sha256};
    for (uint64_t* value : {&hash.stamp.size, &hash.stamp.modified, &hash.stamp.changed, &hash.stamp.inode}) {
        std::string field;
        fields >> field;
        const auto number = Unsigned(field);
        if (!number) return {};
        *value = *number;
    }
    std::string more;
    return fields >> more ? std::nullopt : std::optional(hash);
}

void Cache::Load(const std::string& path) {
    *this = Cache();
    if (engine::fileSize(path) > kLargestFile) return;
    std::istringstream lines{std::string(engine::asText(engine::readFile(path)))};
    std::string line;
    std::getline(lines, line);
    if (TrimUpdateValue(line) != kFirstLine) return;
    while (m_records.size() < kMostRecords && std::getline(lines, line)) {
        const auto equals = line.find('=');
        if (equals == line.npos || !PakPath(line.substr(0, equals))) continue;
        if (auto hash = ReadRecord(line.substr(equals + 1))) m_records[line.substr(0, equals)] = std::move(*hash);
    }
}

bool Cache::Save(const std::string& path) {
    std::ostringstream text;
    text << kFirstLine << '\n';
    for (const auto& [key, hash] : m_records) {
        const auto& [size, modified, changed, inode] = hash.stamp;
        text << key << '=' << hash.sha256 << ' ' << size << ' ' << modified << ' ' << changed << ' ' << inode << '\n';
    }
    const bool saved = KFile::Save(path, text.str());
    m_changed = m_changed && !saved;
    return saved;
}

void Cache::Keep(std::span<const std::string> names) {
    std::erase_if(m_records, [&](const auto& record) {
        return std::ranges::none_of(names, [&](const auto& name) { return KeyOf(name) == record.first; });
    });
}

bool Cache::Current(std::string_view name, const std::string& path, std::string_view sha256, uint64_t expectedSize,
                    std::stop_token stop) {
    const auto stamp = StampOf(path);
    if (!HasSize(stamp, expectedSize)) return false;
    const auto known = m_records.find(KeyOf(name));
    if (known != m_records.end() && known->second.stamp == *stamp && known->second.sha256 == sha256) return true;

    const auto hash = HashFile(path, std::move(stop));
    if (!hash) return false;
    m_records[KeyOf(name)] = *hash;
    m_changed = true;
    return hash->sha256 == sha256;
}

void Cache::Remember(std::string_view name, const std::string& path, std::string_view sha256) {
    const auto stamp = StampOf(path);
    if (!HasSize(stamp, 0)) return;
    m_records[KeyOf(name)] = {.sha256 = std::string(sha256), .stamp = *stamp};
    m_changed = true;
}

}  // namespace ZqPakUpdate
