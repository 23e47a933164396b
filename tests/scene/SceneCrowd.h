#pragma once

#include "tests/scene/SceneRig.h"

#include <vector>

/// A screen full of players and monsters that walk to and fro, of loot and of missiles, with all their names and bars.
class SceneCrowd {
public:
    static constexpr int kRound = 32;  ///< logic frames after which all walk the same way again

    struct Numbers {
        int players, monsters, objects, missles;  ///< the own character is one of the players
    };
    explicit SceneCrowd(const Numbers& numbers);

    void Tick();
    /// The running scene into so many pixels, without the rest of a frame.
    void Draw(engine::Size pixels = {8, 8});

    SceneRig rig;

private:
    std::vector<int> m_walkers;
    int m_frame = 0;
};
