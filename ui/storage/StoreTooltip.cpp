/*
 * Places an item's tooltip next to the finger, reckoning with its scaled size.
 */
#include "ui/storage/StoreTooltip.h"

#include "engine/app/App.h"
#include "ui/item/KuiItemdescVN.h"

#include <algorithm>

using namespace engine;

void PlaceBesideFinger(KuiItemdesc& tooltip, Vec2 finger, float scale) {
    constexpr float kFingerWidth = 25, kBelowTop = 50;
    const Rect& visible = screen().visible;
    const Size size = tooltip.getLayerSize() * scale;
    Vec2 place{finger.x - size.width, finger.y};
    if (place.x < visible.left()) place.x = finger.x + kFingerWidth;
    if (place.y + size.height > visible.top()) place.y = visible.top() - size.height - kBelowTop;
    // Comes last, so a tooltip taller than the screen keeps its lower edge in sight and runs over
    // the top.
    place.y = std::max(place.y, visible.bottom());
    tooltip.setLayerPos(place);
}
