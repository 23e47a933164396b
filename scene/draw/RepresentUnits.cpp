/*
 * Turns units into textures with a lower left corner, y up, and puts them into the queue of the
 * world view. For a sprite that corner is the sum of three parts: the unit's position on the
 * screen, the frame's corner relative to it, and the offset between two logic frames. Each
 * overload tests `g_pWorldView` first, since `OffsetOf` uses it untested.
 */
#include "scene/draw/RepresentUnits.h"

#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "scene/draw/DrawQueue.h"
#include "scene/draw/FramePlacement.h"
#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"

#include <algorithm>

using namespace engine;

namespace {

Vec2 StoredCentre(const SPRFRAMSINFO& sprite) { return {float(sprite.centre_x), float(sprite.centre_y)}; }

// The corner is relative to the unit's position. With centre (160, 192), frame offset (100, 50)
// and a texture 80 high, the upper left corner is (-60, -142) with y down, so `lowerLeft` is (-60,
// 62) with y up.
PlacedFrame PlaceFrame(const KRUImage& image, bool guessesCentre) {
    const auto [texture, info] = g_FrameTextures.Find(image.name, image.frame);
    if (!texture) return {};
    Vec2 corner;  // the upper left one, y down
    if (image.anchor & kAnchorCentre) corner -= guessesCentre ? CentreOf(info) : StoredCentre(info);
    if (!(image.anchor & kAnchorFrame)) corner += {float(info.frame_offset_x), float(info.frame_offset_y)};
    return {texture, {corner.x, -corner.y - texture->size().height}};
}

Vec2 OnScreen(ViewPoint point) {
    const Rect& visible = screen().visible;
    return {visible.left() + float(point.x), visible.top() - float(point.y)};
}

ViewPoint ViewPointOf(const KRUImage& image, bool local) {
    return local ? ViewPoint{image.point.x, image.point.y} : SubWorld.GetLocalPositionByMps(image.point, image.height);
}

Vec2 OffsetOf(const ImageStyle& style) {
    if (style.local) return {};
    const RepresentFrame& represent = g_pWorldView->represent();
    return OnFineGrid(style.missle > 0 ? represent.GetMobileMissilePresentationScreenOffset(style.missle)
                                       : represent.GetMobilePresentationScreenOffset(style.npc));
}

PlacedFrame PlaceBackdrop(const KRUImage& image, bool local) {
    Texture* texture = g_FrameTextures.FindPicture(image.name);
    if (!texture) return {};
    const Rect& visible = screen().visible;
    const ViewPoint shown = ViewPointOf(image, local);
    // The signs are opposite to those in `OnScreen`: as the point grows, the picture moves left
    // and up.
    return {texture, {-(visible.left() + float(shown.x)), visible.top() - texture->size().height + float(shown.y)}};
}

}  // namespace

// A sprite 320 wide that stores (0, 0) gets the usual centre; one 160 wide keeps (0, 0), as the
// usual centre would not lie inside it.
Vec2 CentreOf(const SPRFRAMSINFO& sprite) {
    constexpr Vec2 kUsualCentre{160, 192};
    const Vec2 centre = StoredCentre(sprite);
    return centre == Vec2{} && sprite.sprite_width > kUsualCentre.x ? kUsualCentre : centre;
}

PlacedFrame ccgetTxtData(const KRUImage& image) { return PlaceFrame(image, true); }

// Takes a stored centre of (0, 0) at its word, where `ccgetTxtData` may put the usual one.
PlacedFrame ccgetTxtData_p(const KRUImage& image) { return PlaceFrame(image, false); }

Vec2 ScreenPointOf(MapPoint point, int height) { return OnScreen(SubWorld.GetLocalPositionByMps(point, height)); }

void getIniDataForGame(std::span<const KRUImage> images, const ImageStyle& style) {
    if (!g_pWorldView || images.empty()) return;
    DrawQueue& queue = g_pWorldView->queue();
    // Taken once, so that all images of the call shift together.
    const Vec2 offset = OffsetOf(style);
    const RepresentShader tint = RepresentShader::Of(style.tint);
    for (const KRUImage& image : images) {
        if (image.type == ImageType::Picture) {
            const PlacedFrame backdrop = PlaceBackdrop(image, style.local);
            queue.queueMobileRepresentBatch(backdrop.texture, backdrop.lowerLeft + offset, tint);
        } else if (image.name.IsShown()) {
            const PlacedFrame frame = ccgetTxtData(image);
            // For a ghost the tint of the call does not count.
            queue.queueMobileRepresentBatch(
                frame.texture, OnScreen(ViewPointOf(image, style.local)) + frame.lowerLeft + offset,
                style.ghost ? RepresentShader{RepresentShaderKind::ClearBlack, image.alpha} : tint);
        }
    }
}

void getIniDataForGame(const KRUImagePart& cover) {
    if (!g_pWorldView || cover.type != ImageType::Sprite) return;
    const PlacedFrame frame = ccgetTxtData_p(cover);
    // The shift counts y down: (100, 40) draws the frame 100 further left and 40 higher, which
    // brings the share that begins at `point` onto it.
    const Vec2 back{-float(cover.shift.x), float(cover.shift.y)};
    g_pWorldView->queue().queueMobileRepresentBatch(
        frame.texture, ScreenPointOf(cover.point, cover.height) + frame.lowerLeft + back + OffsetOf({}));
}

void getIniDataForGame(const KRUImage4& wall) {
    if (!g_pWorldView) return;
    const PlacedFrame frame = ccgetTxtData(wall);
    if (!frame.texture) return;
    const Size full = frame.texture->size();
    const Size shown{std::min(full.width, float(wall.mostWidth)), std::min(full.height, float(wall.mostHeight))};
    const float first = std::max(float(wall.firstColumn), 0.f), end = std::min(float(wall.endColumn), shown.width);
    // Also guards the division below: a shown width of 0 makes `end` at most 0, so `first` is not
    // below it.
    if (first >= end || shown.height <= 0) return;

    // A frame 400 wide squeezed to 200 gives 2: columns 50 to 100 on the screen then take 100 to
    // 200 of the texture.
    const float squeeze = full.width / shown.width;
    // Every piece counts from this corner of the whole wall. It comes from the full height, so a
    // squeezed wall keeps its foot and shrinks from the top.
    const Vec2 corner = ScreenPointOf(wall.point, wall.height) + frame.lowerLeft + OffsetOf({});
    g_pWorldView->queue().queueMobileRepresentBatch(frame.texture,
                                                    {corner + Vec2{first, 0}, {end - first, shown.height}},
                                                    {{first * squeeze, 0}, {(end - first) * squeeze, full.height}});
}
