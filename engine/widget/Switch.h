#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Widget.h"

#include <functional>
#include <string>

namespace engine {

/// The pictures of a switch: its outline, its two sides and the thumb.
struct SwitchPictures {
    std::string mask, on, off, thumb;
};

/// As the check box, with a thumb that lies on the side of its state.
class Switch : public Widget {
public:
    static Switch* create(const SwitchPictures& pictures);
    bool init(const SwitchPictures& pictures);

    void setTextures(Texture* mask, Texture* on, Texture* off, Texture* thumb);  ///< any may be null

    bool isOn() const { return m_on; }
    void setOn(bool on) { m_on = on; }
    void onChange(std::function<void(Switch&, bool)> fn) { m_onChange = std::move(fn); }
    void draw(Renderer&) override;

protected:
    void clicked(const Touch&) override;

private:
    Ref<Texture> m_mask, m_onPicture, m_off, m_thumb;
    Callback<void(Switch&, bool)> m_onChange;
    bool m_on = false;
};

}  // namespace engine
