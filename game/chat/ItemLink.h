#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// An item that the player is about to link. The typed line holds its name in "<" and ">" meanwhile.
struct KItemLink_Bak {
    uint32_t itemId = 0;  ///< the server's
    std::string name;
    std::string text;  ///< "<item=...>"
    int quality = 0;

    void clear() { *this = {}; }
    /// The line with the link in place of its first "<...>", which vanishes when no link is pending.
    std::string ReplaceBrackets(std::string_view line) const;
    std::string PutInto(std::string_view line) const;  ///< the same, but one that is a link already stays
};
inline KItemLink_Bak nlinkItemData;
