#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

/// An item that somebody shows in chat, kept as the numbers of its link (see ui/item/ChatItemLink.h). Strangers may send any
/// number of links, so it has a record in the item pool only while it is looked at.
class LinkedItem {
public:
    /// From the numbers between "<item=" and ">". Nothing when they are malformed, or name no item of the tables.
    static std::optional<LinkedItem> Read(std::string_view numbers);

    const std::string& name() const { return m_name; }  ///< TCVN3
    int color() const { return m_color; }               ///< of its quality: a row of `LegacyColorWordTable`

    void OpenTooltip() const;  ///< over the running scene

private:
    int Build() const;  ///< the pool index, or 0

    std::array<int, 24> m_numbers{};
    std::string m_name;
    int m_color = 0;
};

/// A text with each link replaced by its item's name in colour. One that makes no item stays as it is.
struct LinkedText {
    std::string text;
    std::optional<LinkedItem> item;  ///< the last
};
LinkedText BuildChatItemLink(std::string_view text);
