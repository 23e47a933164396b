#pragma once

#include "engine/node/Types.h"

#include <array>
#include <string>

class KIniFile;

/// The measures of the chat history in points, as its layout file has them, made fit for use.
struct ChatLayout {
    struct Tab {
        std::string caption;  ///< UTF-8
        int width = 0;
    };

    engine::Rect panel;  ///< in the chat holder
    engine::Rect list;   ///< in the panel
    uint8_t panelOpacity = 0, listOpacity = 0;

    std::array<Tab, 5> tabs;  ///< all, private, party, guild, other
    int tabsX = 0, tabsY = 0, tabHeight = 0, tabGap = 0, fontSize = 0;
    engine::Color normal, active;  ///< of their captions

    /// What the file lacks has its default. The panel is pushed into `safe`.
    static ChatLayout Read(const KIniFile&, const engine::Rect& safe);
};
