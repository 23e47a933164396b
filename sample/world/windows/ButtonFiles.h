/*
 * Draws one button in each of its three looks with the caller's function and packages the results
 * as PNG files, the look's suffix added to the stem.
 */
#pragma once

#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <functional>
#include <string>
#include <utility>

inline void DrawBlankButton(Canvas& canvas, Box box, ButtonLook look) { DrawButton(canvas, box, "", 14, look); }

/// The three picture files of a button.
inline void PackageButton(WorldFiles& files, const std::string& stem, int width, int height,
                          const std::function<void(Canvas&, Box, ButtonLook)>& draw) {
    using enum ButtonLook;
    for (const auto& [name, look] :
         {std::pair{"_normal.png", Normal}, {"_pressed.png", Pressed}, {"_disabled.png", Disabled}}) {
        // A fresh canvas for each look, so that nothing drawn for one shows through the next.
        Canvas button(width, height);
        draw(button, {0, 0, double(width), double(height)}, look);
        files.Package(stem + name, button.Png());
    }
}
