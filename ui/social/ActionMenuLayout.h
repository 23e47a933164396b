#pragma once

#include "engine/node/Types.h"

/// The measures of the action menu. Its own space has the origin at the card's lower left corner; the entries hang below it.
struct ActionMenuLayout {
    static constexpr engine::Size kCard{200, 68}, kEntry{98, 23};

    engine::Size frame;  ///< round card and entries, before scaling
    float scale = 1;
    engine::Vec2 origin;  ///< on the screen

    static ActionMenuLayout Folded(const engine::Rect& visible);
    static ActionMenuLayout Unfolded(const engine::Rect& visible, int entries);
    static engine::Vec2 MiddleOfEntry(int index);
};
