#pragma once

#include "engine/node/Node.h"

#include <algorithm>

/// Shrinks a text or picture, in proportion, if it is wider than the room.
inline void NarrowTo(engine::Node& node, float width) {
    node.setScale(width / std::max(node.contentSize().width, width));
}

/// Scales a picture up or down until it just fills a square.
inline void FitInSquare(engine::Node& node, float side) {
    node.setScale(side / std::max({node.contentSize().width, node.contentSize().height, 1.f}));
}
