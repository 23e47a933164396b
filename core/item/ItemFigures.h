#pragma once

#include <optional>

// What the level and the durability of equipment mean to the player.

/// Levels above 10 begin again at 1 with every ten, and from 100 on with every hundred. From 1000 on none is shown.
inline std::optional<int> ShownLevel(int level) {
    if (level >= 1000) return {};
    if (level <= 10) return level;
    return (level - 1) % (level < 100 ? 10 : 100) + 1;
}

/// A piece stops working before it breaks at durability 0.
inline bool NeedsRepair(int durability) { return durability >= 1 && durability <= 3; }
