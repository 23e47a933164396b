#pragma once

#include "engine/node/Types.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <string>
#include <string_view>

// Texts that are cut to their boxes by an estimate of their width, without measuring a glyph. All are TCVN3.

size_t LettersThatFit(float room, int fontSize);  ///< a size below 1 means 13

/// One line that ends in "..." where it was cut; empty where not even that fits.
std::string FitLine(std::string_view text, float boxWidth, int fontSize);

/// A label that fills its box, at z 2, with the text in the middle of its height and not cut. Never null.
LegacyBitmapLabel* AddBoxedLabel(engine::Node& parent, std::string_view text, engine::Rect box, int fontSize,
                                 engine::Color, engine::Align);

inline LegacyBitmapLabel* AddFittedLabel(engine::Node& parent, std::string_view text, engine::Rect box, int fontSize,
                                         engine::Color color, engine::Align align) {
    return AddBoxedLabel(parent, FitLine(text, box.size.width, fontSize), box, fontSize, color, align);
}
