#pragma once

/// Only a part of the partner bag can be used: a rectangle from its top left cell that grows with a level.
namespace ZqPartnerBag {

constexpr int kLevelTask = 2348;  ///< the player's task value that holds the level

struct Grid {
    int width = 0, height = 0;

    bool operator==(const Grid&) const = default;
};

/// Empty outside the levels 1..99. The table is read at the first need.
Grid UsableGrid(int level);

int OwnLevel();  ///< of the player's partner; 0 while it opens no cell

}  // namespace ZqPartnerBag
