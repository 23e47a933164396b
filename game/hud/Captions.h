#pragma once

#include "engine/node/Types.h"

class KgameWorldVN;

/// The names under the talk and pick-up buttons, and the frame of the target.
class Captions {
public:
    explicit Captions(KgameWorldVN&) {}

    void AddLabels() {}

    int updateNearbyTalkNpc(engine::Seconds /*dt*/, bool /*force*/) { return 0; }
    void updatePickItemName() {}
};
