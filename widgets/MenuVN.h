#pragma once

#include "engine/widget/Menu.h"

/// A menu one of whose items may have a second action, for a finger that stays on it without sliding. Items do not look pressed
/// until a finger slides onto them.
class MenuVN : public engine::Menu {
public:
    static constexpr engine::Seconds kLongPress{0.6f};

    static MenuVN* create(std::vector<engine::MenuItem*> items = {});

    /// The release after a long press does not activate the item. A delay of 0 or less means the usual one.
    void setLongPressItem(engine::MenuItem* item, engine::MenuItem::Callback callback,
                          engine::Seconds delay = kLongPress);
    void cancelLongPress();  ///< the one under way

    void onExit() override;
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

private:
    void FireLongPress();
    void Release(engine::MenuItem& item, bool afterLongPress);

    std::optional<int> m_finger;  ///< the one that holds the menu
    engine::Weak<engine::MenuItem> m_selected;
    engine::Weak<engine::MenuItem> m_longPressItem;
    engine::Callback<void(engine::MenuItem&)> m_longPress;
    engine::Seconds m_delay = kLongPress;
    bool m_fired = false;  ///< the long press of this touch has acted
    bool m_checkBoxes = false;

    // Nothing calls these yet.
public:
    void clearLongPressItem();
    /// Items named "box" then flip their look when they are released, and are never activated.
    void setisCheckBox(bool checkBoxes) { m_checkBoxes = checkBoxes; }
};
