#pragma once

#include "engine/widget/Widget.h"

namespace engine {

/// A plain box that holds other nodes. A touchable one swallows touches with or without a listener; it is not so at first.
class Panel : public Widget {
public:
    static Panel* create(Size size);
    bool init(Size size);

    void setBackground(Color color);  ///< its alpha is the background's own opacity; 0 at first
    void setClipping(bool clips) { m_clips = clips; }
    bool clipsChildren() const override { return m_clips; }
    void draw(Renderer&) override;

private:
    Color m_background{0, 0, 0, 0};
    bool m_clips = false;
};

}  // namespace engine
