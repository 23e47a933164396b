// Nothing calls these yet.

#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"

#include <string>
#include <string_view>

namespace engine {
class Label;
class Menu;
}  // namespace engine

/// A picture in the middle of the screen with a title, a text and buttons, all laid out when it is shown. Each button tells the
/// owner and closes it; other touches pass. With a content size a picture file is stretched to that.
class PopupLayer : public engine::Layer {
public:
    /// Null without the background, which is a sprite in the packs or a picture file.
    static PopupLayer* create(std::string_view background, bool fromSprite);
    bool init(std::string_view background, bool fromSprite, std::string_view font = "");

    void setTitle(std::string_view text, float fontSize);
    void setContentText(std::string_view text, float fontSize, float padding, float topPadding);
    void addButton(std::string_view normalFile, std::string_view pressedFile, std::string_view caption, int tag);
    void setCallbackFunc(std::function<void(engine::Node& button)> callback) { m_callback = std::move(callback); }

    void onEnter() override;

private:
    engine::Label* AddLabel(std::string_view text, float fontSize, std::string_view name);

    std::string m_font;
    engine::Callback<void(engine::Node&)> m_callback;
    engine::Size m_padding;  ///< what the text's box lacks of the picture's size

    // Its children.
    engine::Sprite* m_background = nullptr;
    engine::Menu* m_menu = nullptr;
    engine::Label *m_title = nullptr, *m_text = nullptr;
};

/// The same in the language's font, with the icon of a learned skill in its middle.
class uiskill : public PopupLayer {
public:
    static uiskill* create(std::string_view background, bool fromSprite);
    bool init(std::string_view background, bool fromSprite);
};
