#include "sample/world/map/Ground.h"

#include "base/file/SprWriter.h"
#include "sample/world/Canvas.h"
#include "sample/world/Parallel.h"
#include "sample/world/map/Overlap.h"
#include "sample/world/map/Tiles.h"

#include <array>
#include <utility>

namespace maps {

constexpr int kFrameSize = kRegion.x;  // on the screen a region is a square
constexpr int kMinimapScale = 16;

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
            for (int i = 0; i < 3; i++)
                below[i] = static_cast<uint8_t>((above[i] * alpha + below[i] * (255 - alpha) + 127) / 255);
        });
}

/// Each pixel of the minimap is the mean of a square of the frame.
static void Shrink(const engine::Image& frame, engine::Image& minimap, int left, int top) {
    for (int y = 0; y < frame.height / kMinimapScale; y++)
        for (int x = 0; x < frame.width / kMinimapScale; x++)
            for (int channel = 0; channel < 3; channel++) {
                int sum = 0;
                for (int row = y * kMinimapScale; row < (y + 1) * kMinimapScale; row++)
                    for (int column = x * kMinimapScale; column < (x + 1) * kMinimapScale; column++)
                        sum += frame.rgba[4 * (row * frame.width + column) + channel];
                minimap.rgba[4 * ((top + y) * minimap.width + left + x) + channel] =
                    static_cast<uint8_t>(sum / (kMinimapScale * kMinimapScale));
            }
}

Ground PaintGround(const Land& land, const Things& things) {
    constexpr std::array<uint8_t, 4> kEarth = {72, 84, 72, 255}, kDark = {0, 0, 0, 255};  // where tiles leave gaps
    constexpr int kSmall = kFrameSize / kMinimapScale;
    const Point regions = land.Regions();
    engine::Image minimap = Filled(regions.x * kSmall, regions.y * kSmall, kDark);
    std::vector<engine::Image> frames(regions.x * regions.y);
    InParallel(frames.size(), [&](size_t number) {
        const int column = static_cast<int>(number) % regions.x, row = static_cast<int>(number) / regions.x;
        const Point corner = {kCorner.x + column * kRegion.x, kCorner.y + row * kRegion.y};
        engine::Image frame = Filled(kFrameSize, kFrameSize, land.IsOutdoors() ? kEarth : kDark);
        Paint(frame, corner, things.floors);
        Paint(frame, corner, things.painted);
        frames[number] = frame;
        Paint(frame, corner, things.standing);
        Shrink(frame, minimap, column * kSmall, row * kSmall);
    });

    SprWriter sprite(kFrameSize, kFrameSize);
    for (auto& frame : frames) sprite.AddFrame(std::exchange(frame.rgba, {}), kFrameSize, kFrameSize);
    Canvas canvas(minimap.width, minimap.height);
    canvas.Place(minimap, 0, 0);
    // It has no frame on the screen: in the land's own colours it could not be told from the land around it.
    cairo_set_operator(canvas.pen(), CAIRO_OPERATOR_HSL_COLOR);
    cairo_rectangle(canvas.pen(), 0, 0, minimap.width, minimap.height);
    canvas.Fill(Hex(0x9c7a52), 0.75);
    return {sprite.Finish(), canvas.Jpeg()};
}

}  // namespace maps
