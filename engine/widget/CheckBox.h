#pragma once

#include "engine/draw/Texture.h"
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

    /// In place of the files; the box takes the size of the background.
    void setTextures(Texture* background, Texture* pressed, Texture* cross, Texture* disabled = nullptr,
                     Texture* disabledCross = nullptr);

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

}  // namespace engine
