// Nothing calls these yet.

#include "scene/place/RegionNodes.h"

#include "base/common/Formatter.h"
#include "scene/draw/NodeDrawing.h"
#include "scene/draw/WorldView.h"
#include "scene/place/KScenePlaceRegionC.h"
#include "scene/tree/TreePaint.h"

#include <algorithm>
#include <vector>

namespace RegionNodes {

static NodeDrawing::Region IndexOf(const KScenePlaceRegionC& region) {
    return {region.GetRegionIndex().x, region.GetRegionIndex().y};
}

void PaintGround(const KScenePlaceRegionC& region, int number, GroundCanvas canvas) {
    constexpr size_t kMostPictures = 600;
    if (!g_pWorldView) return;
    std::vector<KRUImage> images = region.ground.elements;
    for (const KSPRCoverGroundObj& cover : region.ground.covers) images.push_back(cover.Image());
    images.resize(std::min(images.size(), kMostPictures));

    if (images.empty())
        ReomeGroundObj(region, number, canvas);
    else if (canvas == GroundCanvas::Full)
        NodeDrawing::checkAndPaint_full(IndexOf(region), number, images);
    else
        NodeDrawing::checkAndPaint_part(IndexOf(region), number, images);
}

void ReomeGroundObj(const KScenePlaceRegionC& region, int number, GroundCanvas canvas) {
    if (!g_pWorldView) return;
    const auto [x, y] = region.GetRegionIndex();
    const std::string name = t_sprintf("%d_%d-%d-%s", number, x, y, canvas == GroundCanvas::Full ? "dimian" : "part");
    g_pWorldView->container(WorldContainer::MapGround).removeChild(name);
}

void PaintBuildinObj(KScenePlaceRegionC& region) {
    if (!g_pWorldView) return;
    std::vector<KRUImage> houses, trees;
    for (const auto group : {region.buildings.Points(), region.buildings.Lines(), region.buildings.Branches()})
        for (const KBuildinObj& building : group)
            if (building.animation == KBuildinObj::kStill)
                (building.IsWall() ? houses : trees).push_back(StillImage(building));
    NodeDrawing::DrawPrimitives_BigMap(IndexOf(region), houses, trees);
}

void RemoveBuildinObj(const KScenePlaceRegionC& region) {
    const auto [x, y] = region.GetRegionIndex();
    if (g_pWorldView) g_pWorldView->container(WorldContainer::Buildings).removeChild(t_sprintf("%d-%d", x, y));
}

void PaintAboveHeadObj(KScenePlaceRegionC& region) {
    if (!g_pWorldView) return;
    std::vector<KRUImage> images;
    for (const KBuildinObj& building : region.buildings.AboveHead())
        if (building.animation == KBuildinObj::kStill) images.push_back(StillImage(building));
    NodeDrawing::DrawAboveHead(images);
}

/// Clockwise from the upper left; a half cell lacks the corner of its free half.
static std::vector<MapPoint> CornersOf(MapPoint at, ObstacleShape shape) {
    const int right = WrapAdd(at.x, kCellSize), bottom = WrapAdd(at.y, kCellSize);
    std::vector<MapPoint> corners;
    if (shape != ObstacleShape::LowerRight) corners.push_back(at);
    if (shape != ObstacleShape::LowerLeft) corners.push_back({right, at.y});
    if (shape != ObstacleShape::UpperLeft) corners.push_back({right, bottom});
    if (shape != ObstacleShape::UpperRight) corners.push_back({at.x, bottom});
    return corners;
}

void PaintObstacle(const KScenePlaceRegionC& region) {
    const MapPoint corner = region.GetRegionIndex().Corner();
    std::vector<KRepresentUnit> lines;
    for (int column = 0; column < kRegionColumns; column++)
        for (int row = 0; row < kRegionRows; row++) {
            const ObstacleShape shape = ObstacleShapeOf(region.obstacles[column][row]);
            if (shape == ObstacleShape::None) continue;
            const auto corners = CornersOf({corner.x + column * kCellSize, corner.y + row * kCellSize}, shape);
            for (size_t i = 0; i < corners.size(); i++)
                lines.push_back({corners[i], corners[(i + 1) % corners.size()]});
        }
    getIniDataForGame(lines, RepresentUnitKind::Lines);
}

}  // namespace RegionNodes
