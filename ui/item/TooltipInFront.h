#pragma once

namespace engine {
class Node;
}

/// Brings the window that an item's tooltip has come into before all others, and back to its place when the tooltip has gone.
/// Message boxes stay above.
void KeepTooltipInFront(engine::Node& tooltip);
