#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Widget.h"

#include <functional>
#include <string>

namespace engine {

/// The pictures of a slider; it works with all of them missing or transparent.
struct SliderPictures {
    std::string track, fill, thumb;
};

/// A touch on track or thumb brings the thumb there; every step of a drag calls `onChange`.
class Slider : public Widget {
public:
    static Slider* create(const SliderPictures& pictures, Size size = {});
    bool init(const SliderPictures& pictures, Size size);

    void setTextures(Texture* track, Texture* fill, Texture* thumb);  ///< in place of the files; the size stays

    void setRange(float lowest, float highest);  ///< 0 to 100 at first
    float value() const { return m_value; }
    void setValue(float value);
    void onChange(std::function<void(Slider&, float)> fn) { m_onChange = std::move(fn); }

    bool hit(Vec2 world) const override;
    void draw(Renderer&) override;

protected:
    void touched(TouchPhase phase, const Touch& touch) override;

private:
    float share() const;
    Rect thumbPlace() const;

    Ref<Texture> m_track, m_fill, m_thumb;
    Callback<void(Slider&, float)> m_onChange;
    float m_lowest = 0, m_highest = 100, m_value = 0;
};

}  // namespace engine
