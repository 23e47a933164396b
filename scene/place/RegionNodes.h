// Nothing calls these yet.

#pragma once

class KScenePlaceRegionC;

/// The older way to show a region, as nodes in the containers of the world view, and an aid for debugging. The game paints
/// through the queue instead. Without a world view these do nothing.
namespace RegionNodes {

enum class GroundCanvas { Part, Full };

/// Ground and covers, 600 pictures at most. A canvas of that number that is there already is only moved; that of a region
/// without ground goes.
void PaintGround(const KScenePlaceRegionC& region, int number, GroundCanvas canvas);
void ReomeGroundObj(const KScenePlaceRegionC& region, int number, GroundCanvas canvas);

// Still buildings only. What stands on a point counts as a tree, a wall as a house.
void PaintBuildinObj(KScenePlaceRegionC& region);
void RemoveBuildinObj(const KScenePlaceRegionC& region);
void PaintAboveHeadObj(KScenePlaceRegionC& region);

void PaintObstacle(const KScenePlaceRegionC& region);  ///< the outline of each; while the world view draws

}  // namespace RegionNodes
