#pragma once

#include "engine/node/Node.h"

#include <algorithm>

/// Shrinks a text or picture, in proportion, if it is wider than the room.
inline void NarrowTo(engine::Node& node, float width) {
    node.setScale(width / std::max(node.contentSize().width, width));
}

/// Scales a picture up or down, in proportion, until it just fits the box.
inline void FitInBox(engine::Node& node, engine::Size box) {
    const engine::Size own = node.contentSize();
    node.setScale(std::min(box.width / std::max(own.width, 1.f), box.height / std::max(own.height, 1.f)));
}

inline void FitInSquare(engine::Node& node, float side) { FitInBox(node, {side, side}); }
