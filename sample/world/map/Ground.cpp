/*
 * Paints the ground of a map into one sprite. Each region gets a frame filled with a base colour,
 * onto which the floors and then the painted things are blended in the order of their lists. The
 * regions are painted in parallel and written in order afterwards.
 */
#include "sample/world/map/Ground.h"

#include "base/file/SprWriter.h"
#include "sample/world/Parallel.h"
#include "sample/world/map/Overlap.h"
#include "sample/world/map/Tiles.h"

#include <array>
#include <utility>

namespace maps {

constexpr int kFrameSize = kRegion.x;  // on the screen a region is a square

static engine::Image Filled(int width, int height, std::array<uint8_t, 4> rgba) {
    engine::Image picture{width, height, std::vector<uint8_t>(size_t{4} * width * height)};
    for (size_t i = 0; i < picture.rgba.size(); i++) picture.rgba[i] = rgba[i % 4];
    return picture;
}

/// Shadows that lie on one another do not add up to black.
static void Paint(engine::Image& frame, Point corner, const std::vector<Thing>& things) {
    for (const Thing& thing : things)
        ForOverlap(frame, corner, thing.Picture(), thing.Corner(), [](uint8_t* below, const uint8_t* above) {
            const int alpha = above[3];
            if (alpha == 0 || (IsShadow(above) && below[0] + below[1] + below[2] < kInShadow)) return;
            // Adding 127 rounds to the nearest value: 200 with alpha 51 over 101 gives 30931 / 255
            // = 121 instead of 120. The frame's own alpha stays 255.
            for (int i = 0; i < 3; i++)
                below[i] = static_cast<uint8_t>((above[i] * alpha + below[i] * (255 - alpha) + 127) / 255);
        });
}

engine::Bytes PaintGround(const Land& land, const Things& things) {
    constexpr std::array<uint8_t, 4> kEarth = {72, 84, 72, 255}, kDark = {0, 0, 0, 255};  // where tiles leave gaps
    const Point regions = land.Regions();
    std::vector<engine::Image> frames(regions.x * regions.y);
    // The vector has its full size beforehand and each call writes only its own frame, so no lock
    // is needed. With 3 columns, number 7 is column 1 of row 2.
    InParallel(frames.size(), [&](size_t number) {
        const int column = static_cast<int>(number) % regions.x, row = static_cast<int>(number) / regions.x;
        const Point corner = {kCorner.x + column * kRegion.x, kCorner.y + row * kRegion.y};
        engine::Image& frame = frames[number] = Filled(kFrameSize, kFrameSize, land.IsOutdoors() ? kEarth : kDark);
        Paint(frame, corner, things.floors);
        Paint(frame, corner, things.painted);
    });

    SprWriter sprite(kFrameSize, kFrameSize);
    // Taking the pixels out of the frame frees them once they are added.
    for (auto& frame : frames) sprite.AddFrame(std::exchange(frame.rgba, {}), kFrameSize, kFrameSize);
    return sprite.Finish();
}

}  // namespace maps
