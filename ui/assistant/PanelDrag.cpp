/*
 * Begin grips the panel if the touch lies on its border, Move lets it follow that finger once it
 * has gone far enough, and End lets go.
 */
#include "ui/assistant/PanelDrag.h"

#include "engine/app/App.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr float kSideBorder = 34, kTitleFrom = 735;  // in the panel's space
static constexpr float kSmallestMove = 6;

void PanelDrag::Begin(const Node& panel, const Touch& touch) {
    const Vec2 at = panel.toLocal(touch.point);
    const bool onBorder = at.x <= kSideBorder || at.x >= panel.contentSize().width - kSideBorder || at.y > kTitleFrom;
    m_grip.reset();
    if (panel.hit(touch.point) && onBorder) m_grip = {touch.id, panel.position() - touch.point};
}

static float KeptInside(float middle, float length, float room) {
    // For one axis: a panel 400 long in a room of 1000 keeps its middle between 200 and 800. One
    // that fills the room or exceeds it is centred, which also keeps the lower bound of clamp from
    // passing the upper.
    return room <= length ? room / 2 : std::clamp(middle, length / 2, room - length / 2);
}

void PanelDrag::Move(Node& panel, const Touch& touch) {
    if (!m_grip || m_grip->finger != touch.id) return;
    const Vec2 way = touch.point - touch.start;
    // Once set this stays set, so the panel still follows a finger that returns to its start.
    m_grip->moved |= std::hypot(way.x, way.y) >= kSmallestMove;
    if (!m_grip->moved) return;
    const Vec2 wanted = touch.point + m_grip->offset;
    const Size size = panel.bounds().size, room = screen().size;
    panel.setPosition({KeptInside(wanted.x, size.width, room.width), KeptInside(wanted.y, size.height, room.height)});
}
