/*
 * Makes captioned buttons and places a menu of them next to a tooltip. The Create functions all
 * end in Item::Create, which takes TCVN3; captions in UTF-8, such as those looked up by icon file,
 * are converted on the way. An item with its own touches follows one finger from Began through
 * Holds to Ended, with m_finger and m_slidAway as the state between them. DockTooltipMenu scales
 * and places the column by its bounds on the screen, then leaves the last correction to ClampMenu.
 */
#include "widgets/ZqActionButton.h"

#include "base/text/RichTags.h"
#include "engine/app/App.h"
#include "engine/node/NineSlice.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using ServerTextNormalize::ZqSourceEncoding;

namespace ZqActionButton {

// Keyed by the bare file name in lower case. The comparison is exact, so "Sell.spr" would get the
// general caption instead.
static constexpr std::pair<std::string_view, std::string_view> kCaptions[] = {
    {"use.spr", "Sử dụng"},
    {"ad.spr", "Rao"},
    {"throw.spr", "Ném"},
    {"separate.spr", "Tách"},
    {"join.spr", "Gộp"},
    {"sell.spr", "Bán"},
    {"buy.spr", "Mua"},
    {"fix.spr", "Sửa chữa"},
    {"get.spr", "Lấy ra"},
    {"remove.spr", "Tháo ra"},
    {"add_in.spr", "Đặt vào"},
    {"store.spr", "Cất vào"},
    {"store1.spr", "Rương 1"},
    {"store2.spr", "Rương 2"},
    {"store3.spr", "Rương 3"},
    {"handbag.spr", "Túi mở rộng"},
    {"key_1.spr", "Phím 1"},
    {"key_2.spr", "Phím 2"},
    {"key_3.spr", "Phím 3"},
    {"main.spr", "Phím chính"},
    {"extra.spr", "Phím phụ"},
    {"remove_main.spr", "Bỏ phím chính"},
    {"remove_extra.spr", "Bỏ phím phụ"},
    {"addpoint.spr", "Tăng điểm"},
    {"tutim.spr", "Tự tìm"},
    {"chidinh.spr", "Chỉ định"},
    {"dieuhuong.spr", "Điều hướng"},
};

static constexpr Color kCaptionColor{241, 224, 163}, kPressedColor{255, 244, 204}, kDisabledTint{110, 110, 110};
static constexpr float kLongestSlip = 18;
static constexpr float kGap = 6, kScreenMargin = 6, kBesideTooltip = 8;

// --- Looks ---

static Texture* SkinTexture(bool pressed) {
    // The flag doubles as the frame number: 0 for the normal face, 1 for the pressed one.
    Texture* frame = _getinidata.findinidata_one("\\ui\\interaction\\button_a.spr", pressed);
    return frame ? frame : textures().load(pressed ? "ui/interaction/button_a_1.png" : "ui/interaction/button_a_0.png");
}

/// A low button has no room for corners, and shrinks as a whole.
static Node* Skin(Texture* texture, Size size, Color tint = {}) {
    const Size whole = texture->size();
    // A height of 48 gives min(16, 12) = 12, and a height of 30 gives 10. The middle is what the
    // texture has left between such corners.
    const float corner = std::min(size.height / 3, 12.f);
    const Rect middle{{corner, corner}, {whole.width - 2 * corner, whole.height - 2 * corner}};
    Node* skin = size.height < 30 ? static_cast<Node*>(Sprite::create(texture)) : NineSlice::create(texture, middle);
    skin->setContentSize(size);
    skin->setColor(tint);
    return skin;
}

Item* Item::Create(std::string_view caption, Size size, Callback action, bool ownTouches) {
    Item* item = make<Item>(caption, size, std::move(action));
    if (item && ownTouches) item->installTouch();
    return item;
}

bool Item::init(std::string_view caption, Size size, Callback action) {
    Texture *normal = SkinTexture(false), *pressed = SkinTexture(true);
    if (!normal) return false;
    // The caption has to exist before anything calls showFace, which uses m_caption without a
    // check.
    m_caption =
        ZqLegacyBitmapText::CreateLabel(caption, 14, {}, Align::Center, VerticalAlign::Top, ZqSourceEncoding::Tcvn3);
    add(m_caption, 3, "caption");
    setContentSize(size);
    return MenuItem::init(Skin(normal, size), Skin(pressed ? pressed : normal, size), Skin(normal, size, kDisabledTint),
                          std::move(action));
}

void Item::setIcon(std::string_view file) {
    const auto [width, height] = contentSize();
    const float side = std::min(height * 0.7f, 25.f);
    auto* const icon = Sprite::create(file);
    // At 132 by 48 the side is 25, so a caption wider than 132 - 25 - 24 = 83 keeps the button as
    // it is, without an icon.
    if (!icon || m_caption->contentSize().width > width - side - 24) return;
    // Scaled by the longer side to keep the proportions: a picture of 50 by 25 becomes 25 by 12.5.
    icon->setScale(side / std::max(icon->contentSize().width, icon->contentSize().height));
    icon->setPosition(side / 2 + 8, height / 2);
    add(icon, 2, "icon");
    m_captionAt = 0.6f;
    showFace();
}

void Item::showFace() {
    MenuItem::showFace();
    const bool down = isPressed() && isEnabled();
    // Subtracting the bool lowers the caption by one pixel while the button is down.
    m_caption->setPosition(contentSize().width * m_captionAt, contentSize().height / 2 - down);
    m_caption->setColor(down ? kPressedColor : kCaptionColor);
    m_caption->setOpacity(isEnabled() ? 255 : 130);
}

Item* CreateUtf8(std::string_view caption, Item::Callback action, Size size, bool ownTouches) {
    constexpr size_t kLongest = 512;
    const std::string bytes = ServerTextNormalize::ToTcvn3RichText(caption.substr(0, kLongest), ZqSourceEncoding::Utf8);
    return Item::Create(bytes, size, std::move(action), ownTouches);
}

Item* CreateForLegacyPath(std::string_view path, Item::Callback action) {
    return CreateUtf8(CaptionForLegacyPath(path), std::move(action));
}

std::string_view CaptionForLegacyPath(std::string_view path) {
    if (path.empty()) return {};
    const std::string_view name = path.substr(path.rfind('\\') + 1);
    for (const auto& [file, caption] : kCaptions)
        if (file == name) return caption;
    return "Chọn";
}

// --- Touches ---

void Item::installTouch() {
    setTouchListener({.began = [this](const Touch& touch) { return Began(touch); },
                      .moved =
                          [this](const Touch& touch) {
                              if (touch.id == m_finger) setPressed(Holds(touch));
                          },
                      .ended = [this](const Touch& touch) { Ended(touch, true); },
                      .cancelled = [this](const Touch& touch) { Ended(touch, false); }});
}

bool Item::Began(const Touch& touch) {
    if (!isEnabled() || !hit(touch.point)) return false;
    // A second finger on the button is accepted but changes nothing; Holds and Ended go by the
    // first one's id.
    if (m_finger) return true;
    m_finger = touch.id;
    m_slidAway = false;
    setPressed(true);
    return true;
}

bool Item::Holds(const Touch& touch) {
    const Vec2 slip = touch.point - touch.start;
    // Once set, this stays for the rest of the touch: a slip of (10, 15) is 18.03 long and ends
    // the press even if the finger returns. Leaving the button by a shorter slip only lifts the
    // face until the finger is back.
    m_slidAway |= std::hypot(slip.x, slip.y) > kLongestSlip;
    return !m_slidAway && isEnabled() && hit(touch.point);
}

void Item::Ended(const Touch& touch, bool lifted) {
    if (touch.id != m_finger) return;
    // The touch is closed before activate, so the callback finds the button released and may start
    // something new. Holds runs once more because the finger may have moved since the last report.
    m_finger.reset();
    setPressed(false);
    if (lifted && Holds(touch)) activate();
}

// Were m_finger kept, Began would take later touches for a second finger and never press the
// button again.
void Item::onExit() {
    m_finger.reset();
    setPressed(false);
}

// --- Beside a tooltip ---

/// On the screen.
static Rect ItemBounds(const Menu& menu) {
    // Starts inside out, so the first item sets all four sides. With no items the result would be
    // infinite, hence the callers' checks for an empty menu.
    Vec2 low{INFINITY, INFINITY}, high = low * -1;
    for (const Node* item : menu.children()) {
        const Rect own = item->worldBounds();
        low = {std::min(low.x, own.left()), std::min(low.y, own.bottom())};
        high = {std::max(high.x, own.right()), std::max(high.y, own.top())};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

static void MoveOnScreen(Menu& menu, Vec2 from, Vec2 to) {
    const Node* parent = menu.parent();
    // The position is in the parent's space. Converting both points and subtracting drops the
    // parent's own offset but keeps its scale.
    menu.setPosition(menu.position() + (parent ? parent->toLocal(to) - parent->toLocal(from) : to - from));
}

void DockTooltipMenu(Menu* menu, const Node* tooltip) {
    if (!menu || !tooltip || menu->children().empty()) return;
    menu->setTouch(false);
    // Back to full size before measuring, or a second call would build on the scale of the first.
    menu->setScale(1);
    menu->alignColumn(kGap);
    const Rect& visible = screen().visible;
    // Only ever shrinks: with 600 visible, a column of 735 gets 588 / 735 = 0.8.
    menu->setScale(std::min((visible.size.height - 2 * kScreenMargin) / ItemBounds(*menu).size.height, 1.f));

    // Measured again, as the scale has changed the size.
    const Rect column = ItemBounds(*menu), beside = tooltip->worldBounds();
    const bool fitsRight = beside.right() + kBesideTooltip + column.size.width <= visible.right() - kScreenMargin;
    const float left = fitsRight ? beside.right() + kBesideTooltip : beside.left() - kBesideTooltip - column.size.width;
    MoveOnScreen(*menu, column.origin, {left, beside.top() - column.size.height});
    ClampMenu(menu);
}

void ClampMenu(Menu* menu) {
    if (!menu || menu->children().empty()) return;
    const Rect column = ItemBounds(*menu), &visible = screen().visible;
    const auto within = [](float start, float length, float low, float high) {
        // From 0 to 600, a length of 100 starting at 580 moves to 494. The outer max wins when the
        // column is too long, so its low edge stays on the screen.
        return std::max(low + kScreenMargin, std::min(start, high - kScreenMargin - length));
    };
    MoveOnScreen(*menu, column.origin,
                 {within(column.left(), column.size.width, visible.left(), visible.right()),
                  within(column.bottom(), column.size.height, visible.bottom(), visible.top())});
}

}  // namespace ZqActionButton
