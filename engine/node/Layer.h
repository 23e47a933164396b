#pragma once

#include "engine/node/Node.h"

namespace engine {

/// What scenes and windows derive from: as large as the screen, standing on its lower left corner, scaled about its middle.
class Layer : public Node {
public:
    static Layer* create();
    bool init();

    /// All at once unless told otherwise: then only `touchesBegan` and its sisters run, and nothing behind is blocked.
    void setTouch(TouchMode mode = TouchMode::All) { setTouchMode(mode); }
    void setSwallow(bool swallow) { setSwallows(swallow); }
};

/// A layer filled with one colour, whose alpha is its opacity.
class ColorLayer : public Layer {
public:
    static ColorLayer* create(Color color);  ///< as large as the screen
    static ColorLayer* create(Color color, Size size);
    bool init(Color color, Size size);

    void draw(Renderer&) override;
};

}  // namespace engine
