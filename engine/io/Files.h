#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Files of the program, for any thread. Packaged files are read-only and found by name, stored files lie in the writable
// folder and are named by their full path.
//
// In names of packaged files "\" is "/"; leading separators, a leading "assets/" and letter case do not count; a name
// with ".." finds nothing.

namespace engine {

using Bytes = std::vector<uint8_t>;

Bytes readAsset(std::string_view name);        ///< empty when missing
std::string assetPath(std::string_view name);  ///< full path, or "" when missing
bool hasAsset(std::string_view name);
const std::string& packagedFolder();  ///< full path, ends with "/"; to read past the search folders

enum class SearchOrder { First, Last };

/// One more folder in which packaged names are looked up: a full path, or a folder among the packaged files. `First`
/// also moves a folder that is known already; `Last` leaves it where it is. A missing folder is no error.
void addSearchFolder(std::string_view folder, SearchOrder order = SearchOrder::Last);

const std::string& storage();                 ///< the writable folder: full path, ends with "/"
Bytes readFile(const std::string& path);      ///< empty when missing
int64_t fileSize(const std::string& path);    ///< -1: no such file
bool createFolders(const std::string& path);  ///< with all folders above it; true when it is there afterwards
void tellUnwritten(const std::string& path);  ///< in the log, with the reason that `errno` still holds

/// What "file" means for pictures, fonts and sounds: a packaged name, or a full path below the packaged or the stored
/// files. The full path, or "" when there is no such file.
std::string findFile(std::string_view name);

/// The file that `name` means below `folder`, whose own path is taken as it is: the exact name first, else one that
/// differs only in the case of ASCII letters. The full path, or "".
std::string findIgnoringCase(std::string_view folder, std::string_view name);

/// The same for a file or folder that may not exist yet: the missing part of the path keeps the name as written. "" only for
/// an empty name or one with "..".
std::string placeIgnoringCase(std::string_view folder, std::string_view name);

inline std::string_view asText(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

/// Where the program's files lie; forgets the search folders. Called once, before other threads start; the storage folder
/// is created.
void setFolders(const std::string& packaged, const std::string& stored);

}  // namespace engine
