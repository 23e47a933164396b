#pragma once

#include "base/ClientState.h"
#include "scene/text/LegacyBitmapLabel.h"

/// A text of the HUD or over a head, in TCVN3: outlined, and a little smaller than those of the windows.
inline LegacyBitmapLabel* CreateHudText(std::string_view tcvn3, engine::Color color = {}) {
    const float size = _FontSize > 10 ? _FontSize - 2 : _FontSize > 0 ? _FontSize : 14;
    auto* label = ZqLegacyBitmapText::CreateLabel(tcvn3, size, {}, engine::Align::Left, engine::VerticalAlign::Top,
                                                  LegacyBitmapLabel::Encoding::Tcvn3);
    label->setColor(color);
    return label;
}
