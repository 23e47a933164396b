#pragma once

#include "engine/node/Layer.h"

#include <functional>
#include <string_view>

namespace engine {
class Menu;
class MenuItem;
}  // namespace engine

/// A short column of picture buttons at a point. It goes after one choice, or after a touch elsewhere, which it lets through.
class ButtonPopup : public engine::Layer {
public:
    bool init(engine::Vec2 corner);  ///< the lower left one, in its parent's space
    void onEnter() override;  ///< a column that rises above the screen, or stands out to its right, moves onto it
    bool touchBegan(const engine::Touch&) override;

protected:
    /// Below the earlier ones. False, and left out, without its picture.
    bool AddChoice(std::string_view spritePath, std::function<void()> action);
    void ArrangeChoices(float gap);
    void RemoveChoices();

private:
    engine::Node* m_panel = nullptr;
    engine::Menu* m_choices = nullptr;
};
