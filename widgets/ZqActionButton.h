#pragma once

#include "engine/widget/Menu.h"

#include <optional>
#include <string_view>

/// The buttons for what can be done with an item, a skill or a character, and their place beside a tooltip.
namespace ZqActionButton {

inline constexpr engine::Size kSize{132, 48};

/// A skinned button with a caption. With its own touches it needs no menu, and bears a finger that slips a little.
class Item : public engine::MenuItem {
public:
    /// The caption is TCVN3. Null without the skin.
    static Item* Create(std::string_view caption, engine::Size size, Callback action, bool ownTouches = true);
    bool init(std::string_view caption, engine::Size size, Callback action);
    void installTouch();
    void setIcon(std::string_view file);  ///< left of the caption; none where that leaves no room

    void onExit() override;
    std::string shownText() const override { return m_caption->shownText(); }

private:
    void showFace() override;
    bool Began(const engine::Touch&);
    bool Holds(const engine::Touch&);
    void Ended(const engine::Touch&, bool lifted);

    engine::Node* m_caption = nullptr;
    float m_captionAt = 0.5f;  ///< as a share of the width
    std::optional<int> m_finger;
    bool m_slidAway = false;  ///< for the rest of the touch
};

Item* CreateUtf8(std::string_view caption, Item::Callback action, engine::Size size = kSize, bool ownTouches = true);

/// Older windows name an action by the file of its icon, such as "\ui\icon\sell.spr".
Item* CreateForLegacyPath(std::string_view path, Item::Callback action);
std::string_view CaptionForLegacyPath(std::string_view path);  ///< UTF-8

/// Makes a column of the menu's items, right of the tooltip or else left of it, and small enough for the screen. From now on
/// the items need their own touches.
void DockTooltipMenu(engine::Menu* menu, const engine::Node* tooltip);
void ClampMenu(engine::Menu* menu);  ///< moves it until its items are on the screen

}  // namespace ZqActionButton
