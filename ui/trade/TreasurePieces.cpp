/*
 * Small helpers shared by the treasure shop's views: numbers from its layout ini, the usable
 * screen area and button texts.
 */
#include "ui/trade/TreasurePieces.h"

#include "base/data/KResourceIniFile.h"
#include "engine/app/App.h"
#include "ui/common/Captions.h"
#include "ui/trade/FittedText.h"

using namespace engine;

int DynamicShopIniValue(std::string_view section, std::string_view key, int fallback) {
    // Loaded by the first call and kept for the process, so later edits of the ini have no effect
    // until a restart.
    static const KResourceIniFile s_layout = [] {
        KResourceIniFile file;
        file.Load("\\ui\\ui3\\dynamicshop.ini");
        return file;
    }();
    const std::string* const value = s_layout.GetValue(section, key);
    return value ? TypedNumber(*value) : fallback;
}

Rect SafeAreaIn(const Node& node) {
    const Rect safe = screen().safe;
    // A safe area without width or height counts as unknown, and the whole visible area is used.
    const Rect area = safe.size.width > 0 && safe.size.height > 0 ? safe : screen().visible;
    const Vec2 low = node.toLocal(area.origin), high = node.toLocal({area.right(), area.top()});
    return {low, {high.x - low.x, high.y - low.y}};
}

void AddButtonText(Node& button, std::string_view text, Color color) {
    const Size size = button.contentSize();
    AddFittedLabel(button, text, {{5, 0}, {size.width - 10, size.height}}, DynamicShopIniValue("Fonts", "Tab", 14),
                   color, Align::Center)
        ->setTag(kButtonTextTag);
}
