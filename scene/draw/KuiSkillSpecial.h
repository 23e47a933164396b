// Nothing calls these yet.

#pragma once

#include "core/world/Place.h"
#include "scene/draw/KuiShowSprite.h"

/// A sprite that plays at a point of the map, or on a character. It finds its place anew with each frame that it steps.
class KuiSkillSpecial : public KuiShowSprite {
public:
    /// With the index of a character the point does not count.
    static KuiSkillSpecial* create(std::string_view path, MapPoint point, int height, int npc = 0);
    bool init(std::string_view path, MapPoint point, int height, int npc);

    void RemoveAtEnd();  ///< it goes when its last frame shows; a still picture never does
    void onEnter() override;

private:
    void OnStep() override;

    MapPoint m_point;
    int m_height = 0, m_npc = 0;
};
