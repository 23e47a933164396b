#pragma once

#include "engine/app/App.h"
#include "game/KgameWorldVN.h"

/// The measures from which the HUD's places are worked out, as they are now.
struct HudScreen {
    engine::Rect visible = engine::screen().visible;
    float width = visible.size.width, height = visible.size.height;
    float left = visible.left(), right = visible.right(), bottom = visible.bottom(), top = visible.top();
    engine::Vec2 middle = visible.center();
    float off = static_cast<float>(BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN);
};
