/*
 * Finds files whatever the letter case of their names, and reads them. `partsOf` cuts a name up,
 * and `placeParts` tries it as written, then walks down folder by folder with the help of cached
 * listings. `assetPath` does this for each search folder in turn; `findFile` first tries names
 * that are full paths. The search list and the listings have a mutex each, but the two main
 * folders have none, so `setFolders` must run before other threads use them.
 */
#include "engine/io/Files.h"

#include "engine/io/Log.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>

namespace fs = std::filesystem;

namespace engine {

namespace {

// In "/home", "data/../pics" becomes "/home/pics/". The closing "/" lets names be appended
// directly, and keeps "/a/bc" from passing as something below "/a/b" when beginnings are compared.
std::string fullFolder(const std::string& path) {
    auto full = fs::absolute(path.empty() ? "." : path).lexically_normal().string();
    if (!full.ends_with('/')) full += '/';
    return full;
}

/// All end with "/". Until they are set, both kinds of files are looked for in the working directory.
struct Folders {
    // The order of the members matters: `stored` and `search` start as copies of `packaged`.
    std::string packaged = fullFolder("."), stored = packaged;

    std::mutex mutex;                           // guards `search`
    std::vector<std::string> search{packaged};  // in the order in which they are tried

    // Hands out a copy, so that the lock is not held while the disk is searched.
    std::vector<std::string> searched() {
        std::lock_guard lock(mutex);
        return search;
    }
};

Folders& folders() {
    static Folders instance;
    return instance;
}

// ASCII only and independent of the locale, so the bytes of longer UTF-8 characters stay as they
// are.
char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

std::string lower(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), [](char c) { return lower(c); });
    return result;
}

/// The folders and the file that a name goes through; nothing when it is empty, climbs with "..", or holds a zero byte,
/// at which the system would cut it.
std::vector<std::string> partsOf(std::string_view name) {
    std::vector<std::string> parts;
    if (name.find('\0') != name.npos) return {};
    while (!name.empty()) {
        const auto end = name.find_first_of("/\\");
        const auto part = name.substr(0, end);
        if (part == "..") return {};
        // Empty parts and "." vanish: "/a//./b.png" gives "a" and "b.png".
        if (!part.empty() && part != ".") parts.emplace_back(part);
        name.remove_prefix(end == name.npos ? name.size() : end + 1);
    }
    return parts;
}

std::string join(std::span<const std::string> parts) {
    std::string path;
    for (const auto& part : parts) path.append(path.empty() ? "" : "/").append(part);
    return path;
}

bool isFile(const std::string& path) {
    struct stat info;
    return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode);
}

/// What lies in folders, by lower-case name. A listing is read anew when the folder's time stamp has changed, or when it
/// was read so soon after the last change that a further one may carry the same stamp.
class Listings {
public:
    /// The entry's real name, or "".
    std::string find(const std::string& folder, const std::string& name) {
        struct stat info;
        if (stat(folder.c_str(), &info) != 0) return {};
        // The stamp is taken before the folder is read. A change during the reading thus leaves an
        // older stamp in the listing, and the next call reads again.
        const auto changed = std::chrono::seconds(info.st_mtim.tv_sec) + std::chrono::nanoseconds(info.st_mtim.tv_nsec);

        std::lock_guard lock(m_mutex);
        auto& listing = m_listings[folder];
        // A new entry is not settled, so it is read here as well.
        if (listing.changed != changed || !listing.settled) read(folder, changed, listing);
        const auto found = listing.names.find(lower(name));
        return found == listing.names.end() ? std::string() : found->second;
    }

private:
    struct Listing {
        std::chrono::nanoseconds changed{0};
        bool settled = false;
        std::unordered_map<std::string, std::string> names;
    };

    static void read(const std::string& folder, std::chrono::nanoseconds changed, Listing& listing) {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        // Read 20 ms after the last change, the listing stays unsettled and the next call reads it
        // again; after 200 ms only another stamp causes that.
        listing = {changed, now - changed > std::chrono::milliseconds(50), {}};
        std::error_code error;
        for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
            const auto name = entry->path().filename().string();
            auto& known = listing.names[lower(name)];
            // "A.png" and "a.png" share the key "a.png"; the smaller in byte order, "A.png", is
            // kept.
            if (known.empty() || name < known) known = name;  // whatever order the disk has
        }
    }

    std::mutex m_mutex;
    std::unordered_map<std::string, Listing> m_listings;
};

// `path` is filled in even where nothing lies yet, which `placeIgnoringCase` relies on.
struct Place {
    std::string path;
    bool exists;
};

/// Each part by its real name as far as it exists, the rest as written.
Place placeParts(std::string folder, std::span<const std::string> parts) {
    static Listings listings;
    // Without this an empty or refused name would yield the folder itself.
    if (parts.empty()) return {"", false};
    if (!folder.ends_with('/')) folder += '/';
    // Saves the listings for names spelled exactly, and prefers the exact file to a neighbour that
    // differs only in case.
    if (auto exact = folder + join(parts); access(exact.c_str(), F_OK) == 0) return {exact, true};
    while (!parts.empty()) {
        const auto name = listings.find(folder, parts.front());
        // If "/d/" holds just "pics", the parts "Pics", "New", "x.png" give "/d/pics/New/x.png".
        if (name.empty()) return {folder + join(parts), false};
        parts = parts.subspan(1);
        folder += name;
        if (!parts.empty()) folder += '/';
    }
    return {folder, true};
}

std::string findParts(const std::string& folder, const std::vector<std::string>& parts) {
    auto [path, exists] = placeParts(folder, parts);
    // What exists may also be a folder, and that is not an answer here.
    return exists && isFile(path) ? std::move(path) : std::string();
}

}  // namespace

void setFolders(const std::string& packaged, const std::string& stored) {
    auto& all = folders();
    all.packaged = fullFolder(packaged);
    all.stored = fullFolder(stored);
    std::error_code error;
    if (!fs::is_directory(all.packaged, error)) log(LogLevel::Error, "files", "no such folder: " + all.packaged);
    createFolders(all.stored);
    std::lock_guard lock(all.mutex);
    all.search = {all.packaged};
}

const std::string& packagedFolder() { return folders().packaged; }
const std::string& storage() { return folders().stored; }

void addSearchFolder(std::string_view folder, SearchOrder order) {
    std::string path(folder);
    std::ranges::replace(path, '\\', '/');
    auto& all = folders();
    // Anything without a leading "/" lies below the packaged folder. The normal form makes
    // different spellings of one path equal for the search below, though letter case still counts.
    const auto full = fullFolder(path.starts_with('/') ? path : all.packaged + path);

    std::lock_guard lock(all.mutex);
    const auto known = std::ranges::find(all.search, full);
    if (order == SearchOrder::Last) {
        if (known == all.search.end()) all.search.push_back(full);
        return;
    }
    // Taken out first, so that a folder stands in the list only once.
    if (known != all.search.end()) all.search.erase(known);
    all.search.insert(all.search.begin(), full);
}

std::string assetPath(std::string_view name) {
    auto parts = partsOf(name);
    // Dropped only when more follows: "Assets/a.png" becomes "a.png", while "assets" alone remains
    // a name.
    if (parts.size() > 1 && lower(parts.front()) == "assets") parts.erase(parts.begin());
    auto& all = folders();
    for (const auto& folder : all.searched())
        if (auto path = findParts(folder, parts); !path.empty()) return path;
    return {};
}

bool hasAsset(std::string_view name) { return !assetPath(name).empty(); }

Bytes readAsset(std::string_view name) {
    const auto path = assetPath(name);
    return path.empty() ? Bytes() : readFile(path);
}

std::string findFile(std::string_view name) {
    // The folder itself must match to the letter; case is ignored only in what follows. A full
    // path that leads nowhere is still tried as a packaged name.
    for (const auto* folder : {&storage(), &packagedFolder()})
        if (name.starts_with(*folder))
            if (auto path = findIgnoringCase(*folder, name.substr(folder->size())); !path.empty()) return path;
    return assetPath(name);
}

std::string findIgnoringCase(std::string_view folder, std::string_view name) {
    return findParts(std::string(folder), partsOf(name));
}

std::string placeIgnoringCase(std::string_view folder, std::string_view name) {
    return placeParts(std::string(folder), partsOf(name)).path;
}

Bytes readFile(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // a pipe must not make us wait
    if (file < 0) return {};
    Bytes bytes;
    size_t length = 0;
    if (struct stat info; fstat(file, &info) == 0 && S_ISREG(info.st_mode)) {
        bytes.resize(static_cast<size_t>(info.st_size));
        // One call may deliver less than was asked for. An interrupted call is repeated; an error
        // or an early end stops the loop, and the result is cut to what came: 600 bytes if a file
        // of 1000 shrank to that meanwhile.
        while (length < bytes.size()) {
            const auto count = read(file, bytes.data() + length, bytes.size() - length);
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) break;
            length += static_cast<size_t>(count);
        }
    }
    close(file);
    bytes.resize(length);
    return bytes;
}

int64_t fileSize(const std::string& path) {
    struct stat info;
    // An empty file gives 0, which differs from a missing one.
    return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode) ? info.st_size : -1;
}

bool createFolders(const std::string& path) {
    // Two codes, so that the check for the folder does not overwrite the reason that gets logged.
    std::error_code error, unknown;
    fs::create_directories(path, error);  // its answer is false when the folder was there
    if (fs::is_directory(path, unknown)) return true;
    log(LogLevel::Error, "files", "cannot create the folder " + path + ": " + error.message());
    return false;
}

void tellUnwritten(const std::string& path) {
    // Read before anything else, because later calls may change `errno`. For the same reason
    // callers must come here straight after the failure.
    const auto reason = std::generic_category().message(errno);
    log(LogLevel::Error, "files", "cannot write " + path + ": " + reason);
}

}  // namespace engine
