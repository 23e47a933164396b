/*
 * Makes the textures, texts, buttons and edit boxes of the window, asking the layout for the skin
 * each time it matters. Plain texts are sized by the shared `g_ruAutoPanelScale`, so that must be
 * set before they are made. Buttons of both skins start as the bare hit item, to which style A
 * adds pictures.
 */
#include "ui/assistant/AutoSkin.h"

#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/common/Captions.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace ServerTextNormalize;

static constexpr float kLargestText = 64;  // pixels that the panel's scale may ask for

std::string StyleAPicture(std::string_view name) { return "ui/auto/style_a/" + std::string(name) + ".png"; }

Texture* AutoUiTexture(const std::string& name, int frame) {
    // A name with ".png" is a file, and `frame` has no say. Any other is a sprite, looked up in
    // small letters.
    return name.find(".png") != name.npos ? textures().load(name)
                                          : _getinidata.findinidata_one(g_StrLower(name), frame);
}

// --- Texts -----------------------------------------------------------------------------------------------------------

/// What looks as large on the scaled panel as `size` would on the screen.
static float Unscaled(float size) {
    // A small panel enlarges the text, but a large one does not shrink it: for 18, a scale of 0.5
    // gives 36 and a scale of 2 still 18. A scale of 0.25 would give 72 and stops at 64.
    return std::min(std::max(std::round(size), std::round(size / g_ruAutoPanelScale)), kLargestText);
}

Node* AutoUiCreateText(std::string_view text, Color color, float size) {
    if (size <= 0) size = kAutoMain.Float("FontSize", 18);
    // Plain ASCII is valid UTF-8 as well, so TCVN3 is assumed only for bytes that cannot be UTF-8.
    const auto encoding = IsValidUtf8(text) ? ZqSourceEncoding::Utf8 : ZqSourceEncoding::Tcvn3;
    if (IsAutoStyleA()) {
        auto* const label =
            Label::create(DecodeDisplayText(text, {encoding, ZqDecodeMode::Plain, true}).text, kStyleAFont, size);
        label->setColor(color);
        return label;
    }
    Node* const glyphs = ZqLinuxBitmapFont::CreateLegacyByteTextNode(
        ZqLegacyBitmapText::TextBytesForBitmap(text, encoding), static_cast<int>(Unscaled(size)), color);
    // An empty node takes the place of missing glyphs, so callers need no null check.
    Node* const node = glyphs ? glyphs : Node::create();
    node->setAnchor({0.5f, 0.5f});
    return node;
}

float AutoUiEditFontSize(int size) {
    return IsAutoStyleA() ? static_cast<float>(size) : Unscaled(static_cast<float>(size));
}

static size_t BytesOfCharacter(uint8_t lead) {
    // The high bits of the first byte tell the length: 0xC3 gives 2, 0xE1 gives 3. Anything else
    // counts as 1, so the loop in `AutoUiCutText` moves on even over stray bytes.
    return (lead & 0xE0) == 0xC0 ? 2 : (lead & 0xF0) == 0xE0 ? 3 : (lead & 0xF8) == 0xF0 ? 4 : 1;
}

std::string AutoUiCutText(std::string_view utf8, int characters) {
    if (characters <= 0) return {};
    size_t kept = 0;
    for (; characters > 0 && kept < utf8.size(); characters--) {
        const size_t next = kept + BytesOfCharacter(static_cast<uint8_t>(utf8[kept]));
        // A last character that lacks bytes is left off. "Liên" cut to 3 characters keeps 4 bytes,
        // as ê takes two, and becomes "Liê...".
        if (next > utf8.size()) break;
        kept = next;
    }
    return std::string(utf8.substr(0, kept)) + (kept < utf8.size() ? "..." : "");
}

int AutoUiCharactersIn(float width, float fontSize) {
    constexpr float kLetterWidth = 0.58f, kMost = 124;
    if (fontSize <= 0) fontSize = 18;
    // At size 18 a letter is taken to be 18 x 0.58 = 10.44 wide, so a width of 100 holds 9.
    return width <= fontSize ? 1 : static_cast<int>(std::clamp(width / (fontSize * kLetterWidth), 1.f, kMost));
}

std::string AutoUiFitTextToWidth(std::string_view utf8, float width, float fontSize) {
    return width <= 0 ? std::string(utf8) : AutoUiCutText(utf8, AutoUiCharactersIn(width, fontSize));
}

// --- Buttons and boxes -----------------------------------------------------------------------------------------------

Button* AutoUiCreateHitItem(Size size, AutoTap tap) {
    auto* const button = Button::create();
    button->setNineSlice(true);
    button->setContentSize(size);
    button->onClick(std::move(tap));
    return button;
}

Button* StyleAButton(std::string_view name, Size size, AutoTap tap) {
    Button* const button = AutoUiCreateHitItem(size, std::move(tap));
    button->setPictures({StyleAPicture(name), StyleAPicture(std::string(name) + "_pressed")});
    return button;
}

Button* AutoUiCreateSkinButton(std::string_view name, Size size, AutoTap tap, bool selected) {
    Button* const button = AutoUiCreateHitItem(size, std::move(tap));
    if (!IsAutoStyleA()) return button;
    // A selected button looks like the active tab until pressed; the pressed picture still goes by
    // `name`. If either is missing the result is null, which `AddAt` leaves out.
    Texture* const normal = textures().load(StyleAPicture(selected ? "tab_active" : name));
    Texture* const pressed = textures().load(StyleAPicture(std::string(name) + "_pressed"));
    button->setTextures(normal, pressed);
    return normal && pressed ? button : nullptr;
}

std::string AutoUiFontName() { return kAutoMain.Text("Font", 127, kTypingFont); }

EditBox* AutoUiCreateEdit(EditBox::Mode mode, std::string_view placeholder, int maxLength, Size size) {
    constexpr Color kHint{166, 166, 166};
    const float fontSize = kAutoMain.Float("EditFontSize", 18);
    auto* const box = EditBox::create(size, AutoUiTexture(kAutoMain.Text("InputBg")));
    box->setFont(AutoUiFontName(), fontSize, TextColor::kYellow);
    // The hint has the font and size of the typed text and differs in colour alone.
    box->setPlaceholderFont(AutoUiFontName(), fontSize, kHint);
    box->setPlaceholder(placeholder);
    box->setMaxLength(maxLength);
    box->setMode(mode);
    return box;
}
