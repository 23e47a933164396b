#include "engine/node/Layer.h"

#include "engine/app/App.h"
#include "engine/draw/Renderer.h"

namespace engine {

Layer* Layer::create() { return make<Layer>(); }

bool Layer::init() {
    setContentSize(screen().visible.size);
    setPivot({0.5, 0.5});
    return true;
}

ColorLayer* ColorLayer::create(Color color) { return create(color, screen().visible.size); }
ColorLayer* ColorLayer::create(Color color, Size size) { return make<ColorLayer>(color, size); }

bool ColorLayer::init(Color color, Size size) {
    if (!Layer::init()) return false;
    setContentSize(size);
    setColor(color);
    setOpacity(color.a);
    return true;
}

void ColorLayer::draw(Renderer& renderer) {
    const Quad whole{{{}, contentSize()}, {}, {}};
    renderer.quads(nullptr, {&whole, 1});
}

}  // namespace engine
