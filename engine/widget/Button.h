#pragma once

#include "engine/draw/Texture.h"
#include "engine/text/Label.h"
#include "engine/widget/Widget.h"

#include <string>
#include <string_view>

namespace engine {

/// The pictures of a button; missing files are left out.
struct ButtonPictures {
    std::string normal, pressed, disabled;
};

/// A widget with a normal, a pressed and a disabled picture and a title. As large as its normal picture, or
/// as its title without one, until a size is set, which the pictures then fill.
class Button : public Widget {
public:
    static Button* create(const ButtonPictures& pictures = {});
    bool init(const ButtonPictures& pictures);

    void setPictures(const ButtonPictures& pictures);
    void setTextures(Texture* normal, Texture* pressed = nullptr, Texture* disabled = nullptr);
    void setNineSlice(bool nineSlice, std::optional<Rect> middle = {});  ///< `middle` as of a `NineSlice`
    /// The tint of each picture, apart from the button's own colour.
    void setTints(Color normal, Color pressed, Color disabled);

    void setTitle(std::string_view text);  ///< may be empty; keeps font, size and colour
    void setTitle(std::string_view text, std::string_view font, float size, Color color = {});
    std::string title() const;
    Label* titleLabel() const { return m_title; }  ///< null before the first title

    void setContentSize(Size size) override;
    void draw(Renderer&) override;
    std::string shownText() const override { return title(); }

private:
    enum Look : uint8_t { Normal, Pressed, Disabled };
    Look look() const;
    void fitPicture();
    void placeTitle();
    void childMoved(Node* child) override;

    Ref<Texture> m_textures[3];
    Color m_tints[3];
    Ref<Label> m_title;
    std::optional<Rect> m_middle;
    bool m_nineSlice = false, m_sizeByHand = false;
};

}  // namespace engine
