/*
 * Makes the menu items, button widgets and check boxes of windows from pack sprites or picture
 * files, writes their captions and holds back repeated presses. The menu items share `Calling`,
 * which fits a plain action to the menu's callback, and both kinds of captioned button take their
 * pictures from `SkinTexture`. `SetButtonCaption` measures the button, so a button must have its
 * final size before the caption is written. `checkCooldown` keeps its state in the button's
 * `number`, which must then serve no other purpose.
 */
#include "ui/common/Buttons.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/node/NineSlice.h"
#include "engine/node/Sprite.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <algorithm>

using namespace engine;

// An empty action is allowed and makes a press do nothing; calling an empty `std::function` would
// throw. Callers may thus pass `{}` and set a callback later.
static MenuItem::Callback Calling(ButtonAction action) {
    return [action = std::move(action)](MenuItem&) {
        if (action) action();
    };
}

MenuItem* WindowButton(std::string_view spritePath, ButtonAction action, Size size) {
    auto* const button = SprButton(spritePath, Calling(std::move(action)), {.normal = 0, .pressed = 1, .disabled = -1});
    if (!button || size == Size{}) return button;
    // The pictures and the item have sizes of their own, so each is set. The pressed picture may
    // be absent.
    for (Node* const face : {button->normal(), button->pressedNode()})
        if (face) face->setContentSize(size);
    button->setContentSize(size);
    return button;
}

// For a ".spr" the `pressed` name is ignored, since both looks are frames of `normal`. For other
// files each look is a picture of its own.
static Texture* SkinTexture(const ButtonSkin& skin, bool pressed) {
    if (skin.normal.ends_with(".spr")) return _getinidata.findinidata_one(skin.normal, pressed ? 1 : 0);
    return textures().load(pressed ? skin.pressed : skin.normal);
}

static Node* SkinFace(const ButtonSkin& skin, bool pressed) {
    Texture* const texture = SkinTexture(skin, pressed);
    // The cast gives both branches one type, as the two node classes do not convert into each
    // other.
    Node* const face = skin.nineSlice ? static_cast<Node*>(NineSlice::create(texture)) : Sprite::create(texture);
    if (face && skin.size != Size{}) face->setContentSize(skin.size);
    return face;
}

// Only the normal picture is required.
MenuItem* CaptionedButton(std::string_view caption, const ButtonSkin& skin, ButtonAction action) {
    Node* const normal = SkinFace(skin, false);
    if (!normal) return nullptr;
    auto* const button = MenuItem::create(normal, SkinFace(skin, true), nullptr, Calling(std::move(action)));
    SetButtonCaption(*button, caption, skin.fontSize, skin.color);
    return button;
}

// Unlike `CaptionedButton` it does not test for pictures, so the caller gets a widget in any case.
// The size must be set before the caption, which is centred and narrowed by it.
Button* CaptionedWidget(std::string_view caption, const ButtonSkin& skin, ButtonAction action) {
    auto* const button = Button::create();
    button->setTextures(SkinTexture(skin, false), SkinTexture(skin, true));
    button->setNineSlice(skin.nineSlice);
    if (skin.size != Size{}) button->setContentSize(skin.size);
    if (action) button->onClick([action = std::move(action)](Widget&) { action(); });
    SetButtonCaption(*button, caption, skin.fontSize, skin.color);
    return button;
}

/// Such letters would run together with a black outline.
static bool IsDark(Color color) { return std::max({color.r, color.g, color.b}) < 100; }

// The first call creates the label, and later calls find it by its name and change it. The outline
// is decided only at creation, from the first colour; a later change between dark and light does
// not revisit it.
LegacyBitmapLabel* SetButtonCaption(Node& button, std::string_view caption, float fontSize, Color color) {
    constexpr std::string_view kName = "caption";
    constexpr float kMargins = 10;
    auto* label = button.child<LegacyBitmapLabel>(kName);
    if (!label) {
        label = ZqLegacyBitmapText::CreateLabel(caption, fontSize, {}, Align::Center, VerticalAlign::Top,
                                                LegacyBitmapLabel::Encoding::Auto, !IsDark(color));
        button.add(label, 2, kName);
    }
    label->setFontSize(fontSize);
    label->setText(caption);
    label->setColor(color);
    const Size size = button.contentSize();
    const float room = size.width - kMargins;
    // Only ever narrows. A button 100 wide leaves room for 90: a label of 120 is scaled to 0.75,
    // while one of 60 gives 90 / 90 and stays at 1. A button without a usable width also leaves
    // the scale at 1. The text and font size must be set before this measurement.
    label->setScale(room > 0 ? room / std::max(label->contentSize().width, room) : 1);
    label->setPosition({size.width / 2, size.height / 2});
    return label;
}

MenuItem* ZqCreatePlusButton(ButtonAction action, float scale) {
    constexpr float kSide = 24;
    Texture* const looks = textures().load("ui/state/plus_two_frames.png");
    if (!looks) return nullptr;
    // The two looks lie side by side in one picture, the normal one from x 0 and the pressed one
    // from x 24.
    const auto face = [looks](float left) { return Sprite::create(looks, {{left, 0}, {kSide, kSide}}); };
    auto* const button = MenuItem::create(face(0), face(kSide), nullptr, Calling(std::move(action)));
    button->setScale(scale);
    return button;
}

CheckBox* SprCheckBox(std::string_view spritePath, bool checked, std::function<void(bool)> onChange,
                      CheckBoxFrames frames) {
    if (!_getinidata.findinidata_new(spritePath)) return nullptr;
    auto* const box = CheckBox::create({});
    box->setTextures(SprFrame(spritePath, frames.unchecked), SprFrame(spritePath, frames.pressed),
                     SprFrame(spritePath, frames.checked), SprFrame(spritePath, frames.disabled),
                     SprFrame(spritePath, frames.disabled));
    // Set before the callback is attached, so the state at the start is not reported as a change.
    box->setSelected(checked);
    if (onChange) box->onChange([onChange = std::move(onChange)](CheckBox&, bool now) { onChange(now); });
    return box;
}

// A `number` of 0 means that no press has been accepted yet. With a pause of 1500 ms and a press
// accepted at second 100, one at 101 is refused and one at 102 accepted. A refused press does not
// change the number, so pressing on does not lengthen the wait. Without the core the time is 0,
// and every press passes.
bool checkCooldown(Node& button, std::chrono::milliseconds pause) {
    const int now = g_pCoreShell ? g_pCoreShell->GetGameData(GameDataKind::GameTimeSeconds{}) : 0;
    const std::chrono::seconds since{now - button.number()};
    // A clock that went back, as after a change of server, must not bar the button until it has caught up.
    if (button.number() && since.count() >= 0 && since <= pause) return false;
    button.setNumber(now);
    return true;
}
