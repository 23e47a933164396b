/*
 * Turns the touches of one finger into a tap or a long press. A press remembers its place, its
 * time and the table's revision; it is spent by moving too far or by being taken as a long press.
 * Whoever uses it has to ask TakeLongPress while the finger is down, as nothing here runs by
 * itself.
 */
#include "ui/trade/OttInput.h"

#include "core/wager/ZqOtt.h"

#include <cmath>

static constexpr float kSlack = 8;
static constexpr std::chrono::milliseconds kLongPress{450};

bool OttInput::Press::Counts() const { return !isSpent && revision == ZqOtt::Current().state.revision; }

void OttInput::begin(int finger, engine::Vec2 point, const OttHit& pressed) {
    // A finger whose end we never heard of holds nothing when it comes down again.
    if (m_press && m_press->finger != finger) return;
    m_press = Press{finger, point, pressed, ZqOtt::Now(), ZqOtt::Current().state.revision};
}

void OttInput::move(int finger, engine::Vec2 point) {
    if (!m_press || m_press->finger != finger) return;
    // Measured from where the finger came down, and final: moving back does not revive the press.
    if (std::hypot(point.x - m_press->start.x, point.y - m_press->start.y) > kSlack) m_press->isSpent = true;
}

std::optional<OttHit> OttInput::end(int finger) {
    if (!m_press || m_press->finger != finger) return {};
    // Copied, because cancelTouch empties m_press before the copy is judged.
    const Press press = *m_press;
    cancelTouch();
    return press.Counts() ? std::optional(press.hit) : std::nullopt;
}

std::optional<OttHit> OttInput::TakeLongPress() {
    if (!m_press || !m_press->Counts() || !m_press->hit.IsStake() || ZqOtt::Now() < m_press->since + kLongPress)
        return {};
    // Keeps the lifting of the finger from counting as a tap too, and the next call from giving
    // the stake again.
    m_press->isSpent = true;
    return m_press->hit;
}
