/*
 * Measures the area that chat may use and makes the labels and icons shown in it. The collapse
 * icon ends in a box of fixed size with its content on the middle, so a missing picture and the
 * text sign that replaces it take up the same room. A label falls back to an empty node and can be
 * placed without a check, while the search for a channel's picture can answer null.
 */
#include "game/chat/ChatBoxes.h"

#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>

using namespace engine;

Rect MainChatSafeRect(const Node* space) {
    const Rect& visible = screen().visible;
    Rect safe = screen().safe;
    if (safe.size.width <= 0 || safe.size.height <= 0) safe = visible;

    // The margin is 3.5% of the width, held between 44 and 62: a width of 1000 gives 35 and so 44,
    // one of 1600 gives 56.
    const float margin = std::clamp(0.035f * visible.size.width, 44.f, 62.f);
    const float left = std::max(visible.left() + margin, safe.left());
    const float right = std::min(visible.right() - margin, safe.right());
    // On a screen too narrow for both margins left would reach or pass right, so the safe area
    // then stays uncut.
    if (left < right) safe = {{left, safe.bottom()}, {right - left, safe.size.height}};
    if (!space) return safe;

    // Converting both corners, not the size, lets a scaled space change the width and height as
    // well.
    const Vec2 low = space->toLocal(safe.origin), high = space->toLocal({safe.right(), safe.top()});
    return {low, {high.x - low.x, high.y - low.y}};
}

// clang-format off
static constexpr struct {
    std::string_view title, picture;
} kChannelPictures[] = {
    {"CH_NEARBY",  "\\ui\\chat\\nearby.spr"},
    {"CH_TEAM",    "\\ui\\chat\\team.spr"},
    {"CH_WORLD",   "\\ui\\chat\\world.spr"},
    {"CH_CITY",    "\\ui\\chat\\city.spr"},
    {"CH_TONG",    "\\ui\\chat\\tong.spr"},
    {"CH_FACTION", "\\ui\\chat\\faction.spr"},
    {"CH_JABBER",  "\\ui\\chat\\private.spr"},
};
// clang-format on

Texture* ChannelPicture(std::string_view title, int frame) {
    // The first row that matches wins, and it may match anywhere in the title.
    for (const auto& row : kChannelPictures)
        if (title.find(row.title) != title.npos) return _getinidata.findinidata_one(row.picture, frame);
    return nullptr;
}

Node* MakeClearBox(Size size) {
    auto* const box = Node::create();
    box->setContentSize(size);
    return box;
}

Node* MakeChatLabel(std::string_view text, int size, Color color, bool outline) {
    // Valid UTF-8, plain ASCII included, is converted; other bytes are taken to be TCVN3 already
    // and pass unchanged.
    const auto bytes = ServerTextNormalize::IsValidUtf8(text) ? ZqTextEncoding::Utf8ToTcvn3(text) : std::string(text);
    Node* label = ZqLinuxBitmapFont::CreateLegacyByteTextNode(bytes, size, color, outline);
    if (!label) label = Node::create();
    label->setAnchor({0.5f, 0.5f});
    return label;
}

static Node* BoxAround(Node* content, Size size) {
    Node* const box = MakeClearBox(size);
    content->setAnchor({0.5f, 0.5f});
    content->setPosition(size.width / 2, size.height / 2);
    box->add(content);
    return box;
}

Node* MakeChatTextBox(std::string_view text) {
    return BoxAround(MakeChatLabel(text, 18, {255, 220, 0}, true), {22, 22});
}

Node* MakeChatCollapseIcon(bool expand) {
    constexpr float kSide = 32;
    Node* icon = Sprite::create(expand ? "ui/buttons/expand_new.png" : "ui/buttons/collapse_new.png");
    // Fits the longer side to 32 and keeps the proportions: 64 by 48 is scaled by 0.5 to 32 by 24.
    if (icon)
        icon->setScale(kSide / std::max(icon->contentSize().width, icon->contentSize().height));
    else
        icon = MakeChatTextBox(expand ? ">" : "<");
    return BoxAround(icon, {46, 36});
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Node* MakeChatResizeIcon(bool enlarged) {
    const auto* const picture =
        enlarged ? "\\ui\\spr\\main_chat\\SysRoom_Down.spr" : "\\ui\\spr\\main_chat\\SysRoom_Up.spr";
    Node* const icon = Sprite::create(_getinidata.findinidata_one(picture, 0));
    return BoxAround(icon ? icon : MakeChatTextBox(enlarged ? "v" : "^"), {34, 34});
}
