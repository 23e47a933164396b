#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What all update files have in common: the rules for pack paths and revisions, and the merge of what the pack list and the
// manifest name.

/// Without leading blanks and tabs, and without trailing blanks, tabs and line ends.
std::string TrimUpdateValue(std::string_view text);

/// A file name from outside that stays below the folder it is put behind, in a path and in an address.
bool IsSafeRelativePath(std::string_view path);

namespace ZqPakUpdate {

/// "data/NAME.pak", 10 to 127 printable characters with "/" between folders, in lower case at both ends.
bool PakPath(std::string_view path);

/// Which bytes a file shall have: a certain SHA-256 (64 lower-case digits, else ""), whatever the server has now, or any.
struct Revised {
    std::string sha256;
    bool alwaysFetch = false;
};
std::optional<Revised> Revision(std::string_view text);  ///< "" or "0", "1", or 64 digits with or without "sha256:"

std::optional<uint64_t> Unsigned(std::string_view text);  ///< decimal digits only, below 2^64

/// All packs to bring up to date: those of the pack list in its order, then those that only the manifest requires (relative
/// to "data/"). Nothing when a path is bad, its letter case differs between the two, or there are more than `limit`; `error`
/// then says why.
std::optional<std::vector<std::string>> CompleteDownloadPaths(std::span<const std::string> pakListNames,
                                                              std::span<const std::string> requiredEntries,
                                                              size_t limit, std::string& error);

}  // namespace ZqPakUpdate
