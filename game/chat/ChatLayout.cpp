/*
 * Turns the layout file into measures that the chat history can use directly. Each value is read
 * with a default, and sizes are limited on the way. The panel is fitted into the safe area, while
 * the list is placed relative to the panel and kept above the row of tabs, which is why the tabs
 * are read first.
 */
#include "game/chat/ChatLayout.h"

#include "base/data/KIniFile.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr int kLeastHeight = 215, kLeastFontSize = 14;
constexpr size_t kLongestCaption = 63;

/// Cut to what a screen can hold, so that sums of measures stay numbers.
int Measure(const KIniFile& file, std::string_view section, std::string_view key, int fallback) {
    constexpr int kMost = 10'000;
    return std::clamp(file.GetInteger(section, key, fallback), -kMost, kMost);
}

// Each section's result is the fallback for the next, channel by channel: a value in Tabs beats
// one in Panel, and one that both lack keeps the default.
Color ReadColor(const KIniFile& file, const std::string& name, Color color) {
    for (const auto* const section : {"Panel", "Tabs"})
        color = {uint8_t(file.GetInteger(section, name + "R", color.r)),
                 uint8_t(file.GetInteger(section, name + "G", color.g)),
                 uint8_t(file.GetInteger(section, name + "B", color.b))};
    return color;
}

/// Where something of a length lies between two edges; at the lower one when it does not fit.
float PushInside(int at, float length, float low, float high) {
    constexpr float kMargin = 8;
    // The inner max keeps the limits in order for std::clamp. Between 0 and 300 a length of 215
    // may start from 8 to 77, so 100 becomes 77.
    return std::trunc(std::clamp(float(at), low + kMargin, std::max(low + kMargin, high - length - kMargin)));
}

}  // namespace

ChatLayout ChatLayout::Read(const KIniFile& file, const Rect& safe) {
    ChatLayout layout;
    layout.tabsX = Measure(file, "Tabs", "X", 0);
    layout.tabsY = Measure(file, "Tabs", "Y", 32);
    layout.tabHeight = Measure(file, "Tabs", "Height", 20);
    layout.tabGap = Measure(file, "Tabs", "Gap", 8);
    layout.fontSize = std::max(Measure(file, "Tabs", "FontSize", 12), kLeastFontSize);
    layout.normal = ReadColor(file, "Normal", {0, 255, 255});
    layout.active = ReadColor(file, "Active", {255, 220, 0});
    for (size_t i = 0; i < layout.tabs.size(); i++) {
        const std::string_view section = kChatTabs[i].name;
        // A missing text shows the section's name. The cut comes before the conversion, while a
        // TCVN3 character is one byte, so it cannot split a character of the UTF-8 result.
        layout.tabs[i] = {
            ZqTextEncoding::Tcvn3ToUtf8(file.GetString(section, "Text", section).substr(0, kLongestCaption)),
            Measure(file, section, "Width", kChatTabs[i].width)};
    }

    // The default height of 170 is below the least one, so without an entry the panel is 215 high.
    const Size panel{float(Measure(file, "Panel", "Width", 430)),
                     float(std::max(Measure(file, "Panel", "Height", 170), kLeastHeight))};
    layout.panel = {{PushInside(Measure(file, "Panel", "X", 8), panel.width, safe.left(), safe.right()),
                     PushInside(Measure(file, "Panel", "Y", 42), panel.height, safe.bottom(), safe.top())},
                    panel};
    layout.panelOpacity = uint8_t(file.GetInteger("Panel", "Opacity", 70));

    // Leaves at least 10 above the tabs: the defaults give 32 + 20 + 10 = 62, which beats the
    // list's own 52.
    const int listY = std::max(Measure(file, "ChatList", "Y", 52), layout.tabsY + layout.tabHeight + 10);
    const int listWidth = Measure(file, "ChatList", "Width", 430);
    layout.list = {{float(Measure(file, "ChatList", "X", 0)), float(listY)},
                   {float(listWidth > 10 ? listWidth - 10 : listWidth),
                    float(std::max(Measure(file, "ChatList", "Height", 118), kLeastHeight))}};
    layout.listOpacity = uint8_t(file.GetInteger("ChatList", "Opacity", 80));
    return layout;
}
