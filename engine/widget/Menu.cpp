#include "engine/widget/Menu.h"

#include "engine/node/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <ranges>

namespace engine {

// --- MenuItem -----------------------------------------------------------------------------------------------------------

MenuItem* MenuItem::create(Node* normal, Node* pressed, Node* disabled, Callback callback) {
    return make<MenuItem>(normal, pressed, disabled, std::move(callback));
}

MenuItem* MenuItem::create(std::string_view normalFile, std::string_view pressedFile, std::string_view disabledFile,
                           Callback callback) {
    return create(Sprite::create(normalFile), Sprite::create(pressedFile), Sprite::create(disabledFile),
                  std::move(callback));
}

MenuItem* MenuItem::create(Size size, Callback callback) {
    MenuItem* const item = create(nullptr, nullptr, nullptr, std::move(callback));
    item->setContentSize(size);
    return item;
}

bool MenuItem::init(Node* normal, Node* pressed, Node* disabled, Callback callback) {
    setAnchor({0.5f, 0.5f});
    setNormal(normal);
    setPressedNode(pressed);
    setDisabledNode(disabled);
    m_callback = std::move(callback);
    return true;
}

void MenuItem::setFace(Face which, Node* node) {
    const Ref<Node> old = std::exchange(m_faces[which], node);
    if (old == node) return;
    if (old && old->parent() == this && std::ranges::find(m_faces, old) == std::end(m_faces)) old->detach();
    if (node) {
        node->setAnchor({0, 0});
        node->setPosition({0, 0});
        add(node);
    }
    showFace();
}

void MenuItem::showFace() {
    const Node* shown = m_faces[Normal];
    if (m_enabled && m_pressed && m_faces[Pressed]) shown = m_faces[Pressed];
    if (!m_enabled && m_faces[Disabled]) shown = m_faces[Disabled];
    for (const auto& face : m_faces)
        if (face) face->setVisible(face == shown);
}

/// The item is as large as its normal node.
void MenuItem::childMoved(Node* child) {
    if (child == m_faces[Normal] && !m_sizeByHand) Node::setContentSize(child->bounds().size);
}

void MenuItem::setContentSize(Size size) {
    m_sizeByHand = true;
    Node::setContentSize(size);
}

void MenuItem::setEnabled(bool enabled) {
    m_enabled = enabled;
    showFace();
}

void MenuItem::setPressed(bool pressed) {
    m_pressed = pressed;
    showFace();
}

void MenuItem::activate() {
    if (m_enabled) m_callback(*this);
}

// --- ToggleItem -----------------------------------------------------------------------------------------------------------

ToggleItem* ToggleItem::create(std::vector<MenuItem*> faces, Callback callback) {
    return make<ToggleItem>(std::move(faces), std::move(callback));
}

bool ToggleItem::init(std::vector<MenuItem*> faces, Callback callback) {
    std::erase(faces, nullptr);
    m_faces.assign(faces.begin(), faces.end());
    return !m_faces.empty() && MenuItem::init(m_faces[0], nullptr, nullptr, std::move(callback));
}

void ToggleItem::setState(int state) {
    if (state < 0 || state >= int(m_faces.size())) return;
    m_state = state;
    setNormal(m_faces[state]);
}

void ToggleItem::activate() {
    if (!isEnabled()) return;
    setState((m_state + 1) % int(m_faces.size()));
    MenuItem::activate();
}

void ToggleItem::showFace() {
    MenuItem::showFace();
    for (const auto& face : m_faces) {
        face->setEnabled(isEnabled());
        face->setPressed(isPressed());
    }
}

// --- Menu -----------------------------------------------------------------------------------------------------------------

Menu* Menu::create(std::vector<MenuItem*> items) { return make<Menu>(items); }

bool Menu::init(const std::vector<MenuItem*>& items) {
    setTouch(true);
    for (MenuItem* item : items) add(item);
    return true;
}

void Menu::setEnabled(bool enabled) {
    m_enabled = enabled;
    setTouchMode(m_enabled && m_touch ? TouchMode::OneByOne : TouchMode::None);
}

void Menu::setTouch(bool touch) {
    m_touch = touch;
    setTouchMode(m_enabled && m_touch ? TouchMode::OneByOne : TouchMode::None);
}

void Menu::onExit() {
    press(nullptr);
    m_finger.reset();
}

static void centerOn(Node& node, Vec2 middle) { node.setPosition(node.position() + middle - node.bounds().center()); }

void Menu::alignRow(float gap) {
    float width = -gap;
    for (const Node* item : children()) width += item->bounds().size.width + gap;
    float x = -width / 2;
    for (Node* item : children()) {
        const float own = item->bounds().size.width;
        centerOn(*item, {x + own / 2, 0});
        x += own + gap;
    }
}

void Menu::alignColumn(float gap) {
    float height = -gap;
    for (const Node* item : children()) height += item->bounds().size.height + gap;
    float y = height / 2;
    for (Node* item : children()) {
        const float own = item->bounds().size.height;
        centerOn(*item, {0, y - own / 2});
        y -= own + gap;
    }
}

MenuItem* Menu::itemAt(const Touch& touch) const {
    for (Node* child : children() | std::views::reverse) {
        auto* const item = dynamic_cast<MenuItem*>(child);
        if (item && item->isVisible() && item->isEnabled() && item->hit(touch.point)) return item;
    }
    return nullptr;
}

void Menu::press(MenuItem* item) {
    MenuItem* const old = m_pressed;
    if (item == old) return;
    m_pressed = item;
    if (old) old->setPressed(old->isLatching() && !old->isPressed());
    if (item) item->setPressed(!item->isLatching() || !item->isPressed());
}

bool Menu::touchBegan(const Touch& touch) {
    MenuItem* const item = itemAt(touch);
    if (!item) return false;
    if (m_finger && m_finger != touch.id) return true;
    m_finger = touch.id;
    press(item);
    return true;
}

void Menu::touchMoved(const Touch& touch) {
    if (touch.id == m_finger) press(itemAt(touch));
}

void Menu::touchEnded(const Touch& touch) {
    if (touch.id != m_finger) return;
    m_finger.reset();
    MenuItem* const item = m_pressed;
    if (!item) return;
    if (item->parent() != this || !item->isVisible() || !item->isEnabled()) return press(nullptr);
    m_pressed = nullptr;
    if (!item->isLatching()) item->setPressed(false);
    item->activate();
}

void Menu::touchCancelled(const Touch& touch) {
    if (touch.id != m_finger) return;
    m_finger.reset();
    press(nullptr);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

MenuItem* MenuItem::createText(std::string_view text, std::string_view font, float size, Callback callback) {
    return create(Label::create(text, font, size), nullptr, nullptr, std::move(callback));
}

}  // namespace engine
