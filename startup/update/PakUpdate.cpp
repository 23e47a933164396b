#include "startup/update/PakUpdate.h"

#include "base/common/KStrBase.h"
#include "base/file/Path.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <map>

std::string TrimUpdateValue(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    return std::string(text.substr(0, text.find_last_not_of(" \t\r\n") + 1));
}

bool IsSafeRelativePath(std::string_view path) {
    constexpr std::string_view kRefused = "#:?";
    const auto refused = [&](char c) { return (c >= 0 && c < 32) || kRefused.find(c) != kRefused.npos; };
    if (path.size() > 512 || std::ranges::any_of(path, refused)) return false;
    const auto framed = "/" + g_SlashPath(path) + "/";
    return std::ranges::none_of(std::array{"//", "/./", "/../"},
                                [&](const char* part) { return framed.find(part) != framed.npos; });
}

namespace ZqPakUpdate {

bool PakPath(std::string_view path) {
    constexpr std::string_view kRefused = "=\\|";
    const auto refused = [&](char c) { return c < 32 || c > 126 || kRefused.find(c) != kRefused.npos; };
    return path.size() >= 10 && path.size() <= 127 && path.starts_with("data/") && path.ends_with(".pak") &&
           std::ranges::none_of(path, refused) && IsSafeRelativePath(path);
}

std::optional<Revised> Revision(std::string_view text) {
    constexpr std::string_view kPrefix = "sha256:";
    std::string value = g_StrLower(TrimUpdateValue(text));
    if (value.empty() || value == "0") return Revised{};
    if (value == "1") return Revised{.alwaysFetch = true};
    if (value.starts_with(kPrefix)) value.erase(0, kPrefix.size());
    if (value.size() != 64 || value.find_first_not_of("0123456789abcdef") != value.npos) return {};
    return Revised{.sha256 = value};
}

std::optional<uint64_t> Unsigned(std::string_view text) {
    uint64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::optional<std::vector<std::string>> CompleteDownloadPaths(std::span<const std::string> pakListNames,
                                                              std::span<const std::string> requiredEntries,
                                                              size_t limit, std::string& error) {
    std::vector<std::string> wanted;
    for (const auto& name : pakListNames) wanted.push_back(g_SlashPath(name));
    for (const auto& entry : requiredEntries) wanted.push_back("data/" + g_SlashPath(TrimUpdateValue(entry)));

    std::vector<std::string> complete;
    std::map<std::string, std::string> spellings;  // by path in lower case
    for (const auto& path : wanted) {
        const auto key = g_StrLower(path);
        if (!PakPath(key)) {
            error = "invalid required PAK path: " + path;
            return {};
        }
        const auto [known, isNew] = spellings.try_emplace(key, path);
        if (known->second != path) {
            error = "PAK path case differs between manifests: " + path;
            return {};
        }
        if (!isNew) continue;
        if (complete.size() >= limit) {
            error = "too many required PAKs";
            return {};
        }
        complete.push_back(path);
    }
    return complete;
}

}  // namespace ZqPakUpdate
