#pragma once

#include "engine/widget/Button.h"

#include <functional>
#include <string>
#include <string_view>

// The buttons of the treasure shop, the marketplace and their dialogs. Each has three pictures, and lies at z 3.

inline const std::string kMarketButtons =
    "ui/marketplace/buttons/";  ///< "tab", "close", "previous", "next", "buy", "confirm"
inline constexpr engine::Rect kTabStretches{{16, 8}, {224, 16}};  ///< the middle of the pictures "tab"

/// `stem` + "_normal.png" and its two sisters.
engine::ButtonPictures PicturesOf(const std::string& stem);

struct ButtonPlace {
    std::string_view name;
    engine::Vec2 middle;
    engine::Size size;
};
engine::Button& AddPictureButton(engine::Node& parent, const ButtonPlace&, const engine::ButtonPictures&,
                                 std::function<void()> click);
/// Named like the last part of the stem.
engine::Button& AddPictureButton(engine::Node& parent, const std::string& stem, engine::Vec2 middle, engine::Size,
                                 std::function<void()> click);

enum class DialogAnswer { Confirm, Cancel };
engine::Button& AddAnswerButton(engine::Node& parent, DialogAnswer, const ButtonPlace&, int fontSize,
                                std::function<void()> click);
