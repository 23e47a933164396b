/*
 * Draws a picture chosen by the widget's state, with a label centred on it as title. The size
 * follows the normal picture, or the title if there is none, until `setContentSize()` is called
 * from outside; after that it stays as set. Each change of size made here is followed by
 * `placeTitle()`, which keeps the title in the middle.
 */
#include "engine/widget/Button.h"

#include "engine/draw/Renderer.h"
#include "engine/node/NineSlice.h"

namespace engine {

Button* Button::create(const ButtonPictures& pictures) { return make<Button>(pictures); }

bool Button::init(const ButtonPictures& pictures) {
    if (!Widget::init()) return false;
    setAnchor({0.5f, 0.5f});
    setPictures(pictures);
    return true;
}

// --- Pictures ---------------------------------------------------------------------------------------------------------

void Button::setPictures(const ButtonPictures& pictures) {
    setTextures(textures().load(pictures.normal), textures().load(pictures.pressed),
                textures().load(pictures.disabled));
}

void Button::setTextures(Texture* normal, Texture* pressed, Texture* disabled) {
    m_textures[Normal] = normal;
    m_textures[Pressed] = pressed;
    m_textures[Disabled] = disabled;
    fitPicture();
}

void Button::setNineSlice(bool nineSlice, std::optional<Rect> middle) {
    m_nineSlice = nineSlice;
    m_middle = middle;
}

void Button::setTints(Color normal, Color pressed, Color disabled) {
    m_tints[Normal] = normal;
    m_tints[Pressed] = pressed;
    m_tints[Disabled] = disabled;
}

void Button::setContentSize(Size size) {
    // Never reset, so code in this class that fits the size must call `Widget::setContentSize()`
    // instead, or the button would stop following its picture or title.
    m_sizeByHand = true;
    Widget::setContentSize(size);
    placeTitle();
}

void Button::fitPicture() {
    const Texture* const normal = m_textures[Normal];
    if (m_sizeByHand || !normal) return;
    Widget::setContentSize(normal->size());
    placeTitle();
}

// Disabled wins over pressed.
Button::Look Button::look() const { return !isEnabled() ? Disabled : isPressed() ? Pressed : Normal; }

void Button::draw(Renderer& renderer) {
    Texture* const own = m_textures[look()];
    // A missing picture is replaced by the normal one, still with the tint of the actual look.
    Texture* const texture = own ? own : m_textures[Normal].get();
    if (!texture) return;
    // Until a size is set, each picture keeps its own: one of 90 x 36 on a button of 100 x 40 is
    // drawn at (5, 2).
    const Size size = contentSize(), shown = m_sizeByHand ? size : texture->size();
    const Rect place{{(size.width - shown.width) / 2, (size.height - shown.height) / 2}, shown};
    const Color tint = m_tints[look()];
    if (m_nineSlice) return renderer.quads(texture, nineSliceQuads(*texture, m_middle, place, tint));
    const Quad whole{place, {{}, texture->size()}, tint};
    renderer.quads(texture, {&whole, 1});
}

// --- Title ------------------------------------------------------------------------------------------------------------

void Button::setTitle(std::string_view text) {
    if (!m_title) return setTitle(text, "", 20);
    m_title->setText(text);
}

void Button::setTitle(std::string_view text, std::string_view font, float size, Color color) {
    if (!m_title) {
        m_title = Label::create();
        add(m_title);
    }
    m_title->setFont(font, size);
    m_title->setColor(color);
    // `Label::draw()` takes its alpha from the opacity and ignores that of the colour.
    m_title->setOpacity(color.a);
    m_title->setText(text);
    placeTitle();
}

std::string Button::title() const { return m_title ? m_title->text() : std::string(); }

void Button::placeTitle() {
    // The label's anchor is its centre, so no title size is needed here.
    if (m_title) m_title->setPosition(contentSize().width / 2, contentSize().height / 2);
}

/// Without a picture the title gives the size.
void Button::childMoved(Node* child) {
    if (child != m_title || m_sizeByHand || m_textures[Normal]) return;
    Widget::setContentSize(m_title->contentSize());
    placeTitle();
}

}  // namespace engine
