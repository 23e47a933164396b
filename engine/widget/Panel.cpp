/*
 * Fills the node's whole content size with one untextured quad in the background colour, and
 * starts with touch turned off.
 */
#include "engine/widget/Panel.h"

#include "engine/draw/Renderer.h"

namespace engine {

Panel* Panel::create(Size size) { return make<Panel>(size); }

bool Panel::init(Size size) {
    if (!Widget::init()) return false;
    setTouch(false);
    setContentSize(size);
    return true;
}

void Panel::setBackground(Color color) { m_background = color; }

void Panel::draw(Renderer& renderer) {
    // A fully transparent background costs no quad.
    if (m_background.a == 0) return;
    const Quad whole{{{}, contentSize()}, {}, m_background};
    renderer.quads(nullptr, {&whole, 1});
}

}  // namespace engine
