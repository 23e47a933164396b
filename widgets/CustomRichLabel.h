#pragma once

#include "engine/widget/RichText.h"

#include <string_view>

/// The value of a colour tag: a series, "255,128,0", a colour word or its row, "#ff8000", "0xff8000" or that in decimal.
engine::Color RichLabelColor(std::string_view value, engine::Color defaultColor);

// Nothing calls these yet.

/// A text with colour tags and pictures, "(:name)" or "<spr=name>", that wraps at the given width. With `legacyText` it is
/// TCVN3, for a font that takes it.
engine::RichText* CustomRichLabel(std::string_view text, std::string_view font, int fontSize, engine::Size size,
                                  engine::Color defaultColor, bool legacyText);
