#pragma once

#include "engine/widget/Button.h"

#include <functional>
#include <string>
#include <string_view>

// What the treasure shop is made of; the marketplace and the price dialog borrow from it. Texts are TCVN3.

/// From "dynamicshop.ini", which is read once.
int DynamicShopIniValue(std::string_view section, std::string_view key, int fallback);

/// The part of the screen without notches, in a node's own space.
engine::Rect SafeAreaIn(const engine::Node&);

/// `stem` + "_normal.png" and its two sisters.
engine::ButtonPictures PicturesOf(const std::string& stem);

/// At z 3, named like the last part of the stem.
engine::Button& AddPictureButton(engine::Node& parent, const std::string& stem, engine::Vec2 middle, engine::Size,
                                 std::function<void()> click);

inline constexpr int kButtonTextTag = 39112;
void AddButtonText(engine::Node& button, std::string_view text, engine::Color);
