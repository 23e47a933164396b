#pragma once

#include "engine/node/Node.h"

#include <string_view>

/// Short texts on a line of 12 pixels, whose letters stand as close as the caller likes.
namespace ZqLinuxBitmapFont12 {

/// A text in UTF-8 with colour tags, standing on its lower left corner. Each letter takes 12 x `advanceScale` pixels. Null for
/// an empty text and without glyph pictures.
engine::Node* CreateTextNodeWithAdvanceScale(std::string_view text, engine::Color color, bool outline,
                                             float advanceScale);

engine::Color ColorFromToken(std::string_view token, engine::Color base);  ///< `base` for what names no colour

}  // namespace ZqLinuxBitmapFont12
