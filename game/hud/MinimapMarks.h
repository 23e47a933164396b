#pragma once

#include "core/world/Place.h"
#include "engine/draw/Renderer.h"
#include "engine/node/Node.h"

#include <vector>

inline bool nIsHidePoint = false;  ///< the minimap marks only the own character. Nothing sets it yet

/// The dots on the minimap's picture, as one batch: the way of a running walk, and the characters around.
class MinimapMarks : public engine::Node {
public:
    /// For the node that shows the picture. Only what lies in `viewport` is marked; `flag` is put at the end of the walk.
    static MinimapMarks* create(const engine::Node& viewport, engine::Node& flag);
    bool init(const engine::Node& viewport, engine::Node& flag);

    void draw(engine::Renderer&) override;

private:
    void MarkWalk(float side);
    void MarkCharacters(float side);
    void Mark(MapPoint point, float side, engine::Color color);
    engine::Vec2 PicturePoint(MapPoint point) const;

    // They live as long as the picture's node.
    const engine::Node* m_viewport = nullptr;
    engine::Node* m_flag = nullptr;

    std::vector<engine::Quad> m_quads;
};
