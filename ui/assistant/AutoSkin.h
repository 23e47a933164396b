#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

#include <functional>
#include <string>
#include <string_view>

// Pictures, texts, buttons and edit boxes of the assistant's window. The layout chooses one of two skins: in the plain one the
// panel's picture carries all decoration and texts are in the game's glyphs; "StyleA" has a picture for each button, and a font.

inline constexpr std::string_view kStyleAFont = "fonts/arial.ttf";
inline float g_ruAutoPanelScale = 1;  ///< of the last window; the plain skin makes up for it in its text sizes

std::string StyleAPicture(std::string_view name);  ///< its file

/// A picture file, or a frame of a sprite in the packs; null without it.
engine::Texture* AutoUiTexture(const std::string& name, int frame = 0);

/// The text is UTF-8 or TCVN3. Never null; it stands on its middle.
engine::Node* AutoUiCreateText(std::string_view text, engine::Color color, float size);
float AutoUiEditFontSize(int size);

/// So many characters, and "..." when there were more.
std::string AutoUiCutText(std::string_view utf8, int characters);
int AutoUiCharactersIn(float width, float fontSize);                                   ///< a guess, 1 to 124
std::string AutoUiFitTextToWidth(std::string_view utf8, float width, float fontSize);  ///< a width of 0 is no limit

using AutoTap = std::function<void(engine::Node& sender)>;

engine::Button* AutoUiCreateHitItem(engine::Size size, AutoTap tap);  ///< not seen
/// "tab", "gold" or "start". In the plain skin it is not seen. Null when a picture is missing.
engine::Button* AutoUiCreateSkinButton(std::string_view name, engine::Size size, AutoTap tap, bool selected = false);
engine::Button* StyleAButton(std::string_view name, engine::Size size, AutoTap tap);  ///< in either skin; never null

engine::EditBox* AutoUiCreateEdit(engine::EditBox::Mode, std::string_view placeholder, int maxLength,
                                  engine::Size size);
std::string AutoUiFontName();  ///< of edit boxes

/// Adds a node with this point of itself at a place, and hands it back. Null is left out.
template <class T>
T* AddAt(engine::Node& parent, T* node, engine::Vec2 place, int z = 0, engine::Vec2 anchor = {0.5f, 0.5f}) {
    if (!node) return nullptr;
    node->setAnchor(anchor);
    node->setPosition(place);
    parent.add(node, z);
    return node;
}
inline constexpr engine::Vec2 kByCorner{0, 0}, kByLeftEdge{0, 0.5f};
