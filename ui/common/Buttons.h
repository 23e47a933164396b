#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/Menu.h"
#include "widgets/SprButton.h"

#include <chrono>
#include <functional>
#include <string_view>

// The buttons of windows. A menu item goes to `GameWindow::AddButton`; an `engine::Button` needs no menu, tells every phase of a
// touch and lets a list around it scroll. Captions may be in any encoding.

class LegacyBitmapLabel;

using ButtonAction = std::function<void()>;

/// From a sprite in the packs: frame 0, and frame 1 while it is pressed. Both are stretched to a size, if one is given. Named
/// after the file; null without it.
engine::MenuItem* WindowButton(std::string_view spritePath, ButtonAction action, engine::Size size = {});

/// The look of a button with a caption. A picture is a file, or a ".spr" in the packs, whose frame 1 is the pressed look.
struct ButtonSkin {
    std::string_view normal, pressed;
    engine::Size size;  ///< none: that of the picture
    float fontSize = 14;
    engine::Color color;
    bool nineSlice = false;
};

engine::MenuItem* CaptionedButton(std::string_view caption, const ButtonSkin& skin,
                                  ButtonAction action);  ///< null without a picture
engine::Button* CaptionedWidget(std::string_view caption, const ButtonSkin& skin,
                                ButtonAction action = {});  ///< never null

/// Writes on the middle of any button, in place of the caption before; narrowed to the button if it is wider. Named "caption".
LegacyBitmapLabel* SetButtonCaption(engine::Node& button, std::string_view caption, float fontSize = 14,
                                    engine::Color color = {});

/// Spends a point. Null without its picture.
engine::MenuItem* ZqCreatePlusButton(ButtonAction action, float scale);

/// Which frames of a sprite are a check box's pictures. `checked` is drawn over `unchecked`; -1 for none.
struct CheckBoxFrames {
    int unchecked = 0, checked = 1, pressed = -1, disabled = -1;
};
/// Null without the sprite.
engine::CheckBox* SprCheckBox(std::string_view spritePath, bool checked, std::function<void(bool)> onChange,
                              CheckBoxFrames frames = {});

/// Against pressing again and again: false while the last accepted press, which the button keeps as its `number`, lies at most
/// `pause` back on the game's clock of whole seconds.
bool checkCooldown(engine::Node& button, std::chrono::milliseconds pause);
