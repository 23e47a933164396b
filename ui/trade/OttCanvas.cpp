/*
 * Puts pictures and texts under m_parent, which starts as the root and is exchanged for an inner
 * node while a button or a clipped area is drawn. Hits are gathered alongside in the window's
 * coordinates, whatever the parent is. A missing picture does not stop the drawing, it only clears
 * compatible, which the caller can read afterwards.
 */
#include "ui/trade/OttCanvas.h"

#include "base/text/Literals.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "engine/node/Clip.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "ui/trade/OttSkins.h"

#include <utility>

using namespace engine;

void OttCanvas::Stretch(Node* sprite, Rect to, std::string_view name) {
    // Once false it stays false, so one look after the drawing covers all pictures.
    compatible = compatible && sprite;
    if (!sprite) return;
    sprite->setAnchor({0, 0});
    sprite->setPosition(to.origin);
    sprite->setContentSize(to.size);
    add(sprite, name);
}

void OttCanvas::skin(std::string_view name, int frame, Rect to) {
    Stretch(Sprite::create(ZqOtt::Skin(name, frame)), to, std::string(name) + ":" + std::to_string(frame));
}

void OttCanvas::sheet(Rect part, Rect to) { Stretch(Sprite::create(ZqOtt::Skin("window"), part), to, {}); }

void OttCanvas::panel(Rect rect) {
    const auto [x, y] = rect.origin;
    const auto [width, height] = rect.size;
    // The middle comes first and reaches under the frame, which then covers its edges. The head is
    // 28 high and the foot 14, so the sides start at 14 and are 42 shorter than the panel.
    sheet({{8, 46}, {284, 150}}, {{x + 8, y + 8}, {width - 16, height - 16}});
    sheet({{0, 0}, {300, 36}}, {{x, y + height - 28}, {width, 28}});
    sheet({{0, 538}, {300, 28}}, {{x, y}, {width, 14}});
    sheet({{0, 46}, {8, 150}}, {{x, y + 14}, {8, height - 42}});
    sheet({{292, 46}, {8, 150}}, {{x + width - 8, y + 14}, {8, height - 42}});
}

/// One line: what is wider than its box is narrowed, for a second line would be lost.
void OttCanvas::text(std::string_view name, std::string_view text, Rect box, const Text& style) {
    auto* const label = ZqLegacyBitmapText::CreateLabel(text, style.size, {0, box.size.height}, style.align,
                                                        VerticalAlign::Middle, LegacyBitmapLabel::Encoding::Tcvn3);
    const float width = label->contentSize().width, share = style.align == Align::Center ? 0.5f : 0;
    // Only the width shrinks: a text of 250 in a box of 200 is scaled to 0.8 across and keeps its
    // height.
    if (width > box.size.width) label->setScale(box.size.width / width, 1);
    label->setAnchor({share, 0});
    // A centred label hangs by its middle on the middle of the box; with any other alignment it
    // starts at the left edge.
    label->setPosition(box.left() + share * box.size.width, box.bottom());
    label->setColor(style.color);
    add(label, name);
}

void OttCanvas::button(Rect rect, const Button& button) {
    constexpr uint8_t kDisabled = 125;
    Node* const holder = Node::create();
    holder->setPosition(rect.origin);
    holder->setContentSize(rect.size);
    holder->setTintsBranch(true);
    holder->setOpacity(button.enabled ? 255 : kDisabled);
    add(holder, button.name);

    // Until the parent is put back, places count from the button's own corner. That is why the
    // skin starts at zero, while the hit below uses the rectangle in the window.
    Node* const outer = std::exchange(m_parent, holder);
    const auto [width, height] = rect.size;
    skin(button.cancels ? "cancel" : "lock", 0, {{}, rect.size});
    // The caption's box is 20 high and centred: in a button 22 high it starts at 1, with letters
    // of size 12.
    text("caption", Tcvn3(button.caption), {{3, (height - 20) / 2}, {width - 6, 20}},
         {height <= 24 ? 12.f : 14.f, Align::Center});
    m_parent = outer;
    // A disabled button is drawn but leaves no hit, so its command cannot come from a tap.
    if (button.enabled) hits.push_back({rect, button.command, button.value});
}

void OttCanvas::cover(uint8_t alpha) {
    // What is drawn after the cover adds its hits anew, so a prompt on top is all that can be
    // tapped.
    hits.clear();
    add(ColorLayer::create({0, 0, 0, alpha}, size));
}

void OttCanvas::clipped(Rect area, const std::function<void()>& draw) {
    Clip* const clip = Clip::create(area.size);
    clip->setPosition(area.origin);
    add(clip);
    Node* const content = Node::create();
    // Shifted back by the area's corner, so `draw` can go on using window coordinates: with an
    // area at 12, 66, a point at 24, 154 lands at 12, 88 inside the clip.
    content->setPosition(Vec2{} - area.origin);
    clip->add(content);

    Node* const outer = std::exchange(m_parent, content);
    draw();
    m_parent = outer;
}

std::string OttMoneyText(std::string_view caption, int amount) {
    return Tcvn3(std::string(caption) + ZqMarketplaceCurrency::Grouped(amount) + " lượng");
}
