#include "widgets/MenuVN.h"

static constexpr std::string_view kTimer = "menu-vn-long-press";

MenuVN* MenuVN::create(std::vector<engine::MenuItem*> items) { return engine::make<MenuVN>(items); }

void MenuVN::setLongPressItem(engine::MenuItem* item, engine::MenuItem::Callback callback, engine::Seconds delay) {
    cancelLongPress();
    m_longPressItem = item;
    m_longPress = std::move(callback);
    m_delay = delay > engine::Seconds(0) ? delay : kLongPress;
}

void MenuVN::cancelLongPress() { cancel(kTimer); }

void MenuVN::FireLongPress() {
    m_fired = true;
    if (engine::MenuItem* const item = m_selected) m_longPress(*item);
}

bool MenuVN::touchBegan(const engine::Touch& touch) {
    engine::MenuItem* const item = itemAt(touch);
    if (m_finger || !item) return false;
    m_finger = touch.id;
    m_selected = item;
    m_fired = false;
    if (item == m_longPressItem && m_longPress) once(kTimer, m_delay, [this] { FireLongPress(); });
    return true;
}

void MenuVN::touchMoved(const engine::Touch& touch) {
    engine::MenuItem *const item = itemAt(touch), *const old = m_selected;
    if (item != old) {
        cancelLongPress();
        if (old) old->setPressed(false);
        if (item) item->setPressed(true);
        m_selected = item;
    }
    constexpr float kSteady = 12;  // points
    const engine::Vec2 way = touch.point - touch.start;
    if (way.x * way.x + way.y * way.y > kSteady * kSteady) cancelLongPress();
}

void MenuVN::touchEnded(const engine::Touch&) {
    engine::MenuItem* const item = m_selected;
    const bool afterLongPress = m_fired;
    cancelLongPress();
    m_finger.reset();
    m_selected = nullptr;
    if (item && item->parent() == this) Release(*item, afterLongPress);
}

void MenuVN::Release(engine::MenuItem& item, bool afterLongPress) {
    if (m_checkBoxes && item.name() == "box") return item.setPressed(!item.isPressed() && !afterLongPress);
    item.setPressed(false);
    if (!afterLongPress) item.activate();
}

void MenuVN::touchCancelled(const engine::Touch&) {
    cancelLongPress();
    m_finger.reset();
    if (engine::MenuItem* const item = m_selected) item->setPressed(false);
    m_selected = nullptr;
}

void MenuVN::onExit() {
    touchCancelled({});
    Menu::onExit();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void MenuVN::clearLongPressItem() { setLongPressItem(nullptr, {}); }
