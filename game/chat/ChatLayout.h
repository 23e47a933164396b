#pragma once

#include "engine/node/Types.h"

#include <array>
#include <string>
#include <string_view>

class KIniFile;

/// The value is the tag of the tab and of its list.
enum class ChatListTag { All = 1, Private = 6, Team = 5, Tong = 7, Other = 4 };

struct ChatTab {
    ChatListTag tag;
    std::string_view name;     ///< also its section in the layout file
    int width;                 ///< unless that file gives one
    std::string_view channel;  ///< that it chooses
};

/// From left to right.
// clang-format off
inline constexpr ChatTab kChatTabs[] = {
    {ChatListTag::All,     "TabAll",     48, "CH_NEARBY"},
    {ChatListTag::Private, "TabPrivate", 32, ""},
    {ChatListTag::Team,    "TabTeam",    34, "CH_TEAM"},
    {ChatListTag::Tong,    "TabTong",    62, "CH_TONG"},
    {ChatListTag::Other,   "TabOther",   38, "CH_CITY"},
};
// clang-format on

/// The measures of the chat history in points, as its layout file has them, made fit for use.
struct ChatLayout {
    struct Tab {
        std::string caption;  ///< UTF-8
        int width = 0;
    };

    engine::Rect panel;  ///< in the chat holder
    engine::Rect list;   ///< in the panel
    uint8_t panelOpacity = 0, listOpacity = 0;

    std::array<Tab, std::size(kChatTabs)> tabs;
    int tabsX = 0, tabsY = 0, tabHeight = 0, tabGap = 0, fontSize = 0;
    engine::Color normal, active;  ///< of their captions

    /// What the file lacks has its default. The panel is pushed into `safe`.
    static ChatLayout Read(const KIniFile&, const engine::Rect& safe);
};
