/*
 * Sets up a window that fits the visible screen and adds a dimming layer of the screen's size at
 * order -1. A missing picture or a failing base init gives false before the layer is made.
 */
#include "ui/trade/ModalWindow.h"

#include "engine/app/App.h"

#include <algorithm>

using namespace engine;

bool ModalWindow::InitModal(Sprite* picture, Size size, float margins, Color dim, OnClose onClose) {
    if (!picture) return false;
    picture->setContentSize(size);
    const Rect& visible = screen().visible;
    // One scale for both directions, and never above 1: a width of 800 on 620 visible, with
    // margins of 20, gives 0.75.
    const float scale =
        std::min({1.f, (visible.size.width - margins) / size.width, (visible.size.height - margins) / size.height});
    if (!GameWindow::init(picture, {.scale = scale, .claims = Claims::Everything}, std::move(onClose))) return false;
    Node* const veil = ColorLayer::create(dim, visible.size);
    veil->setPosition(visible.origin);
    add(veil, -1);
    return true;
}
