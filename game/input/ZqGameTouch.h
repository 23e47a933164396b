#pragma once

#include "engine/node/Types.h"

namespace engine {
class Node;
}

/// Who steers the own character: the stick and the skill buttons agree on it here, and the assistant pauses for the stick.
namespace ZqGameTouch {

inline constexpr int kNoTouch = -1;
inline constexpr engine::Seconds kHoldOffAfterSkill{0.12f};

struct State {
    // Each owner holds a finger, and clears its two fields when that lifts or the owner goes.
    const engine::Node* stickOwner = nullptr;
    const engine::Node* skillOwner = nullptr;
    int stickTouch = kNoTouch, skillTouch = kNoTouch;
    engine::Seconds holdOff{};  ///< so long the stick still waits after a skill's finger has lifted

    bool SkillHasTheWord() const { return skillOwner || holdOff.count() > 0; }
};

inline State& Controls() {
    static State state;
    return state;
}

}  // namespace ZqGameTouch
