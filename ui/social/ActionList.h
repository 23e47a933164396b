#pragma once

#include "engine/widget/Menu.h"

#include <functional>
#include <string_view>

/// The entries of the action menu, in two columns. It takes no touches: the menu asks it what lies under a finger.
class ActionList : public engine::Node {
public:
    enum class Tone { Plain, Danger, Dimmed };  ///< a dimmed entry is never chosen

    /// Named like its caption, which is UTF-8. The icon is that of "ui/interaction/icon_chat.png" for "chat".
    void addInteractionAction(std::string_view caption, std::string_view icon, std::function<void()> action,
                              Tone = Tone::Plain);
    int count() const { return static_cast<int>(children().size()); }

    // On the screen, and a little more than one sees. A hidden list is nowhere.
    bool Holds(engine::Vec2 point) const;
    engine::MenuItem* getMenuItemAtPoint(engine::Vec2 point) const;
};
