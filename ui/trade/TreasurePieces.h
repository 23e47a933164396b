#pragma once

#include "engine/node/Node.h"

#include <string_view>

// What the treasure shop and its purchase dialog are made of. Texts are TCVN3.

/// From "dynamicshop.ini", which is read once.
int DynamicShopIniValue(std::string_view section, std::string_view key, int fallback);

/// The part of the screen without notches, in a node's own space.
engine::Rect SafeAreaIn(const engine::Node&);

inline constexpr int kButtonTextTag = 39112;
void AddButtonText(engine::Node& button, std::string_view text, engine::Color);
