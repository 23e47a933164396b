#pragma once

#include "engine/node/Layer.h"

/// A window that does not open while two others are open in the game scene.
class CCLayerUI : public engine::Layer {
public:
    bool init();
};
