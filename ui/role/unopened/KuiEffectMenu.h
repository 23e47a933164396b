// Nothing calls these yet.

#pragma once

#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"

/// A menu whose last used item glows while the assistant plays. During a trade it takes no touch.
class KuiEffectMenu : public engine::Menu {
public:
    /// Where the frames of the glow come from: numbered pictures "NAME_0" and on, or one sprite.
    enum class Frames { PackedJpegs = 0, PackedPngs = 1, Sprite = 2, Files = 3 };

    static KuiEffectMenu* menuWithItem(engine::MenuItem* item);
    bool init(engine::MenuItem* item);

    void setEffect(std::string_view name, int count, Frames);
    void SetBoxToggle(bool toggles);  ///< an item named "box" keeps its look until it is touched again

    static float getRad(engine::Vec2 from, engine::Vec2 to);  ///< 0 to 2 pi; 0 for one and the same point

    void draw(engine::Renderer&) override;
    bool touchBegan(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;

private:
    engine::Sprite* m_effect = nullptr;  ///< a child
};
