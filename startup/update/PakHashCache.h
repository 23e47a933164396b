#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <stop_token>
#include <string>
#include <string_view>

// Hashes of pack archives. Paths are full ones. Reading a large pack ends early, as a failure, when `stop` asks for it.

namespace ZqPakUpdate {

/// Tells whether a file may have changed since it was hashed.
struct Stamp {
    uint64_t size = 0;
    uint64_t modified = 0, changed = 0;  ///< nanoseconds
    uint64_t inode = 0;
    bool operator==(const Stamp&) const = default;
};

struct Hash {
    std::string sha256;  ///< 64 lower-case digits
    Stamp stamp;         ///< from before reading
};
std::optional<Hash> HashFile(const std::string& path, std::stop_token stop = {});  ///< nothing: unreadable or in change

/// Whether a file holds something, has this hash and, unless 0, this size.
bool Verify(const std::string& path, std::string_view sha256, uint64_t expectedSize, std::stop_token stop = {});

/// Remembers the hash of each pack together with the file's stamp, so that a start need not read hundreds of megabytes.
class Cache {
public:
    void Load(const std::string& path);  ///< a damaged file gives what can be read of it
    bool Save(const std::string& path);
    void Keep(std::span<const std::string> names);  ///< forgets all other packs

    /// Whether the pack has this hash and, unless 0, this size. Reads the file only when its stamp is new.
    bool Current(std::string_view name, const std::string& path, std::string_view sha256, uint64_t expectedSize,
                 std::stop_token stop = {});
    void Remember(std::string_view name, const std::string& path, std::string_view sha256);

    bool IsChanged() const { return m_changed; }  ///< since it was loaded or saved

private:
    std::map<std::string, Hash, std::less<>> m_records;  ///< by pack path in lower case
    bool m_changed = false;
};

}  // namespace ZqPakUpdate
