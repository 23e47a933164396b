// Nothing calls these yet.

#pragma once

#include "engine/node/Layer.h"

/// A layer that only holds controls; it takes no touches itself.
class KGameControlLayer : public engine::Layer {
public:
    static KGameControlLayer* create() { return engine::make<KGameControlLayer>(); }
    bool init() {
        if (!Layer::init()) return false;
        setAnchor({0, 0});
        return true;
    }

    void addControl(Node* control, int z) { add(control, z); }
    void addControl(Node* control, int z, int tag) { add(control, z, tag); }
};
