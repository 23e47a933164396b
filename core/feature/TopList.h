#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

/// The ranking list as the server's web site has it: a line of column names, then a line for each character, its name first.
struct TopList {
    static constexpr size_t kLongest = 1 << 20;  ///< bytes of the text

    std::map<std::string, int> ranks, levels;  ///< by the name in lower case; the first rank is 1

    bool operator==(const TopList&) const = default;
};

namespace ZqExtensionFeatureData {

/// Nothing for what is no such list, an error page for one.
std::optional<TopList> ParseTopList(std::string_view text);
std::string NameKey(std::string_view name);

}  // namespace ZqExtensionFeatureData
