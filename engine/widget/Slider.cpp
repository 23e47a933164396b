/*
 * Maps a touch's x to a value within a range and draws that value as a partly filled track with a
 * thumb. Widget asks `hit`, then hands each step to `touched`, which stores the value and tells
 * the listener. `draw` and `thumbPlace` work out fill and thumb from the value each time, so a
 * change needs no layout.
 */
#include "engine/widget/Slider.h"

#include "engine/draw/Renderer.h"

#include <algorithm>

namespace engine {

Slider* Slider::create(const SliderPictures& pictures, Size size) { return make<Slider>(pictures, size); }

bool Slider::init(const SliderPictures& pictures, Size size) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    setTextures(textures().load(pictures.track), textures().load(pictures.fill), textures().load(pictures.thumb));
    // Needs the track that `setTextures` has just stored. A zero width in the end makes `touched`
    // ignore touches.
    if (size == Size{} && m_track) size = m_track->size();
    setContentSize(size);
    return true;
}

void Slider::setTextures(Texture* track, Texture* fill, Texture* thumb) {
    m_track = track;
    m_fill = fill;
    m_thumb = thumb;
}

void Slider::setRange(float lowest, float highest) {
    m_lowest = std::min(lowest, highest);
    m_highest = std::max(lowest, highest);
    // Brings the old value into the new range without telling the listener: 80 becomes 50 in a
    // range of 0 to 50.
    setValue(m_value);
}

void Slider::setValue(float value) { m_value = std::clamp(value, m_lowest, m_highest); }

/// How much of the track lies left of the thumb's middle.
float Slider::share() const { return m_highest > m_lowest ? (m_value - m_lowest) / (m_highest - m_lowest) : 0; }

Rect Slider::thumbPlace() const {
    const Size track = contentSize(), thumb = m_thumb ? m_thumb->size() : Size{};
    return {{track.width * share() - thumb.width / 2, (track.height - thumb.height) / 2}, thumb};
}

// At either end half the thumb hangs over the track, where the content size alone would miss it.
bool Slider::hit(Vec2 world) const { return Widget::hit(world) || thumbPlace().contains(toLocal(world)); }

void Slider::touched(TouchPhase phase, const Touch& touch) {
    if (phase != TouchPhase::Began && phase != TouchPhase::Moved) return;
    const float width = contentSize().width;
    if (width <= 0) return;
    // On a track 200 wide with a range of 0 to 100, x 50 gives 25; x -10 gives -5, which
    // `setValue` clamps to 0.
    setValue(m_lowest + (m_highest - m_lowest) * toLocal(touch.point).x / width);
    m_onChange(*this, m_value);
}

void Slider::draw(Renderer& renderer) {
    const Size size = contentSize();
    const auto show = [&renderer](Texture* picture, const Rect& place, float part) {
        if (!picture) return;
        const Size own = picture->size();
        // Place and source are cut by the same part, so the fill is uncovered from the left, not
        // squeezed.
        const Quad quad{
            {place.origin, {place.size.width * part, place.size.height}}, {{}, {own.width * part, own.height}}, {}};
        renderer.quads(picture, {&quad, 1});
    };
    show(m_track, {{}, size}, 1);
    show(m_fill, {{}, size}, share());
    show(m_thumb, thumbPlace(), 1);
}

}  // namespace engine
