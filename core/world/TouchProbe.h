#pragma once

#include "core/world/Place.h"

/// Finds what stands under a touch. A figure rises from its point on the ground, so a touch above that point hits it too; of
/// those that it hits, the one nearest to it sideways is meant.
class TouchProbe {
public:
    /// `height`: of the figures, in pixels. Only what is nearer than `maxDistance` counts.
    TouchProbe(int screenX, int screenY, int height, int maxDistance);

    /// `reach`: how many map pixels above its point the thing can be touched. Of two equally near, the first stays.
    void Offer(int index, MapPoint point, int64_t reach);
    int Best() const { return m_best; }  ///< 0: nothing

    static MapPoint GroundPoint(int screenX, int screenY, int height = 0);

private:
    MapPoint m_ground;
    int64_t m_depth;  ///< map pixels from the point under the figures' heads to the ground point; negative
    float m_below;    ///< how far below its point a thing can be touched
    int64_t m_limit;
    int m_best = 0;
};
