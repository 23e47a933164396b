#pragma once

#include "engine/Texture.h"
#include "engine/widget/Widget.h"

#include <functional>
#include <string>

namespace engine {

/// The pictures of a check box, as files; what is missing is left out.
struct CheckBoxPictures {
    std::string background, pressed, cross, disabled, disabledCross;
};

/// A click flips it and calls `onChange`.
class CheckBox : public Widget {
public:
    static CheckBox* create(const CheckBoxPictures& pictures);
    bool init(const CheckBoxPictures& pictures);

    bool isSelected() const { return m_selected; }
    void setSelected(bool selected) { m_selected = selected; }
    void onChange(std::function<void(CheckBox&, bool)> fn) { m_onChange = std::move(fn); }
    void draw(Renderer&) override;

protected:
    void clicked(const Touch&) override;

private:
    Ref<Texture> m_background, m_pressed, m_cross, m_disabled, m_disabledCross;
    Callback<void(CheckBox&, bool)> m_onChange;
    bool m_selected = false;
};

/// The pictures of a switch: its outline, its two sides and the thumb.
struct SwitchPictures {
    std::string mask, on, off, thumb;
};

/// As the check box, with a thumb that lies on the side of its state.
class Switch : public Widget {
public:
    static Switch* create(const SwitchPictures& pictures);
    bool init(const SwitchPictures& pictures);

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
