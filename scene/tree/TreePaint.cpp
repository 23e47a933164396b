/*
 * Hands buildings and moving objects to the world view in the order of the tree's walk. Paint
 * walks the tree once for each layer with a Painter, which picks what belongs to that layer and
 * passes buildings on to the functions below. These test the view, hand over a picture and move
 * the animation on; the view tests are coarse, and none looks at the lower edge for a building.
 */
#include "scene/tree/TreePaint.h"

#include "base/DisplaySettings.h"
#include "base/common/KTimer.h"
#include "base/data/KIniFile.h"
#include "core/Wrapping.h"
#include "core/world/CoreDraw.h"
#include "scene/draw/ImageStore.h"
#include "scene/draw/RepresentUnits.h"
#include "scene/tree/KIpoTree.h"

#include <algorithm>

namespace {

KRUImage ImageAt(const KBuildinObj& building, SpacePoint point, ImageAnchor anchor) {
    return {
        .name = building.sprite, .frame = building.frame, .point = point.Ground(), .height = point.z, .anchor = anchor};
}

KRUImage4 WallImage(const KBuildinObj& building) {
    return {StillImage(building), building.mostWidth, building.mostHeight};
}

void PaintAnimated(KBuildinObj& building, const tagRECT& view) {
    // The current frame is handed over before the next is chosen. Animated buildings hang on their
    // anchor, still ones on the upper left corner of their picture.
    if (building.anchor.y >= view.top) getIniDataForGame(ImageAt(building, building.anchor, kAnchorCentre));
    BuildinObjNextFrame(building);
}

/// A piece shows as much of the picture's width as it has of the base line's.
KRUImage4 PieceImage(const KIpotBuildinObj& piece) {
    const KBuildinObj& building = *piece.building;
    KRUImage4 image = WallImage(building);
    const int64_t whole = int64_t{building.baseEnd.x} - building.anchor.x;
    // An upright base has no width to share out, so it shows the whole picture and the division
    // below is avoided.
    if (!piece.cut || whole == 0) return image;
    // For a base from x 100 to 300 and a picture 400 wide, a piece from 150 to 300 shows columns
    // 100 to 400. Two pieces have their cut in common and so meet at the same column.
    const auto column = [&](MapPoint end) {
        return Wrap((int64_t{end.x} - building.anchor.x) * building.mostWidth / whole);
    };
    image.firstColumn = column(piece.base.start);
    image.endColumn = column(piece.base.end);
    return image;
}

struct Painter {
    const tagRECT& view;
    IPOT_RENDER_LAYER layer;

    void Wall(const KIpotBuildinObj& wall) const {
        // In one layer only, otherwise a wall would be painted, and its animation moved on, in
        // each pass.
        if (layer == kSortedLayer) PaintABranchObject(wall, view);
    }
    void Leaf(const KIpotBuildinObj& leaf) const {
        // Hiding spares the walls. Hidden buildings do not move their animation on.
        if (layer == kSortedLayer && !nIsHideTreeAndBuilding) PaintABuildinObject(*leaf.building, view);
    }
    void Object(const KIpotRuntimeObj& object) const {
        const auto [x, y] = object.key;
        // Left and top edges belong to the view, right and bottom do not. The key alone is tested,
        // not the size of the picture. With layers 3 an object is drawn in the lying and the
        // sorted pass.
        if (!(object.layers & layer) || x < view.left || x >= view.right || y < view.top || y >= view.bottom) return;
        if (object.blurSlot == KIpotRuntimeObj::kNoBlur)
            CoreDrawGameObj(object.kind, object.index, layer);
        else
            CoreDrawBlurLayer(object.index, object.blurSlot);
    }
};

}  // namespace

KRUImage StillImage(const KBuildinObj& building) { return ImageAt(building, building.topLeft, kAnchorFrame); }

void KIpoTree::Paint(const tagRECT& view, IPOT_RENDER_LAYER layer) { EnumerateObjects(Painter{view, layer}); }

void PaintABranchObject(const KIpotBuildinObj& wall, const tagRECT& view) {
    KBuildinObj& building = *wall.building;
    if (view.top < building.bottomRight.y && view.left < building.bottomRight.x && view.right > building.bottomLeft.x)
        getIniDataForGame(PieceImage(wall));
    // Outside the test, so that a wall out of view keeps its animation going.
    BuildinObjNextFrame(building);
}

void PaintABuildinObject(KBuildinObj& building, const tagRECT& view) {
    // A building not yet set up also goes this way, and is set up there. If its sprite proves to
    // have a single frame, the next painting takes the still way below.
    if (building.animation != KBuildinObj::kStill) return PaintAnimated(building, view);
    const SpacePoint& corner = building.bottomRight;
    if (!building.IsWall()) {
        if (view.top <= corner.y) getIniDataForGame(StillImage(building));
    } else if (view.top < corner.y && view.left <= corner.x && view.right > building.bottomLeft.x) {
        getIniDataForGame(WallImage(building));
    }
}

// Unlike the others, hands over still pictures without testing the view.
void PaintAboveHeadObj_old(KBuildinObj& building, const tagRECT& view) {
    if (building.animation != KBuildinObj::kStill)
        PaintAnimated(building, view);
    else if (building.IsWall())
        getIniDataForGame(WallImage(building));
    else
        getIniDataForGame(StillImage(building));
}

static void SetUpAnimation(KBuildinObj& building) {
    constexpr uint16_t kShortestInterval = 20;
    const auto image = m_ImageStore.GetImage(building.sprite.text());
    // Stands before the tests, so a missing image or a single frame leaves the building still and
    // the sprite is not asked again.
    building.animation = KBuildinObj::kStill;
    if (!image || image->Head().frames < 2) return;
    building.frames = image->Head().frames;
    building.frameTime = IR_GetCurrentTime();
    // The lower bound also keeps the interval off 0 and 1, which mean still and not set up: a
    // sprite with 1 gets 20.
    building.animation = std::max<uint16_t>(image->Head().interval, kShortestInterval);
}

void BuildinObjNextFrame(KBuildinObj& building) {
    if (building.animation == KBuildinObj::kNotSetUp) SetUpAnimation(building);
    IR_NextFrame(building.frame, building.frames, building.animation, building.frameTime);
}
