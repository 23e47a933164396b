#pragma once

#include "engine/node/Layer.h"
#include "ui/item/ItemLook.h"

#include <array>

namespace engine {
class Shapes;
class Trail;
}  // namespace engine

/// The cell of an item: a coloured rectangle. With a quality it has a border that pulses, and two lights run around it,
/// half a lap apart. It takes no touch, and without a border it costs no time.
class KuiEffect : public engine::Node {
public:
    /// `position` is that of the rectangle's lower left corner in the cell.
    static KuiEffect* create(engine::Vec2 position, engine::Size, engine::Color background,
                             ItemCellQuality = ItemCellQuality::None);
    bool init(engine::Vec2 position, engine::Size, engine::Color background, ItemCellQuality);

    // --- The rectangle ---
    void setDialogColor(engine::Color);
    void setDialogPosition(engine::Vec2 position) { m_face->setPosition(position); }
    engine::Vec2 getDialogPosition() const { return m_face->position(); }
    void setDialogSize(engine::Size);
    engine::Size getDialogSize() const { return m_face->contentSize(); }
    engine::Rect screenRect() const { return m_face->worldBounds(); }

    // --- The border ---
    void upItemColor(ItemCellQuality);  ///< the same again lets it run on
    ItemCellQuality quality() const { return m_quality; }
    void update(engine::Seconds) override;

private:
    void ensureQualityEffect();
    void removeQualityEffect();
    void redrawQualityBorder();
    void placeTrails();
    engine::Vec2 pointOnBorder(float distance) const;
    float perimeter() const;

    engine::ColorLayer* m_face = nullptr;
    engine::Shapes* m_border = nullptr;  // null without a quality, as the trails are
    std::array<engine::Trail*, 2> m_trails{};
    std::array<float, 2> m_distances{};  // along the border, clockwise from its lower left corner
    ItemCellQuality m_quality = ItemCellQuality::None;
    engine::Seconds m_pulseTime{};
    int m_pulsePhase = 0;  // steps since the border was dimmest

    // Nothing calls these yet.
public:
    engine::Color getDialogColor() const;
};
