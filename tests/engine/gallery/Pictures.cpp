/*
 * Computes pictures pixel by pixel and puts them into the texture cache. box() and star() each
 * give draw() a function from a point to a colour; both work out how far the point lies from the
 * edge of the shape, and faded() turns this into opacity, which makes the edges smooth. digits()
 * also writes a font description into the storage folder, which must therefore be usable before
 * drawPictures() runs.
 */
#include "tests/engine/gallery/Pictures.h"

#include "engine/draw/Texture.h"
#include "engine/io/Files.h"

#include <cmath>
#include <fstream>
#include <functional>

using namespace engine;

namespace gallery {

namespace {

Color mix(Color a, Color b, float share) {
    // The difference is taken as int, so it may be negative: from 98 to 64 with share 0.5 gives
    // 81.
    const auto channel = [share](uint8_t from, uint8_t to) { return uint8_t(float(from) + float(to - from) * share); };
    return {channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b), channel(a.a, b.a)};
}

// Takes an opacity beyond 0 to 1, so callers can pass a distance in pixels as it is.
Color faded(Color color, float opacity) {
    color.a = uint8_t(float(color.a) * std::clamp(opacity, 0.f, 1.f));
    return color;
}

/// `colorAt` gets the middle of each pixel, y down.
void draw(std::string_view key, int width, int height, const std::function<Color(Vec2)>& colorAt) {
    std::vector<uint8_t> rgba;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Color c = colorAt({float(x) + 0.5f, float(y) + 0.5f});
            rgba.insert(rgba.end(), {c.r, c.g, c.b, c.a});
        }
    textures().addPixels(key, rgba, width, height, Alpha::Straight, true);
}

/// A box with round corners, lighter at the top, with a border of two pixels.
void box(std::string_view key, Size size, float radius, Color top, Color bottom, Color border) {
    const Vec2 half{size.width / 2, size.height / 2};
    draw(key, int(size.width), int(size.height), [=](Vec2 at) {
        // Distances past an inner box that is smaller by the radius on each side; only where both
        // are positive does a corner bend.
        const float dx = std::abs(at.x - half.x) - half.x + radius, dy = std::abs(at.y - half.y) - half.y + radius;
        const float outside =
            std::hypot(std::max(dx, 0.f), std::max(dy, 0.f)) + std::min(std::max(dx, dy), 0.f) - radius;
        const Color inside = mix(top, bottom, at.y / size.height);
        // Within the box, outside is negative. At the middle of the top edge of a 30 x 30 box with
        // radius 6, the rows at y 0.5 and 1.5 give -0.5 and -1.5, all border; y 2.5 gives -2.5,
        // all inside.
        return faded(mix(inside, border, std::clamp(outside + 2.5f, 0.f, 1.f)), 0.5f - outside);
    });
}

void star(std::string_view key, int side, Color color) {
    const float middle = float(side) / 2;
    draw(key, side, side, [=](Vec2 at) {
        const Vec2 way{at.x - middle, middle - at.y};
        // Reaches 1 in a notch, 36 degrees from a tip. With side 48 the edge lies 23 from the
        // middle at a tip and 23 * 0.45 = 10.35 in a notch.
        const float wave = std::abs(std::remainder(std::atan2(way.x, way.y) * 5 / 6.2831853f, 1.f)) * 2;  // 0 at a tip
        return faded(color, (middle - 1) * (1 - 0.55f * wave) - std::hypot(way.x, way.y));
    });
}

/// Digits as on a pocket calculator, 12 x 20 pixels each, with the description of the font beside them.
void digits() {
    constexpr int kWidth = 12, kHeight = 20;
    constexpr int kCell = kWidth + 2;  // room between them, else each shows at its neighbour's edge in a larger window
    // Top, upper right, lower right, bottom, lower left, upper left, middle.
    constexpr int kLit[] = {0x3f, 0x06, 0x5b, 0x4f, 0x66, 0x6d, 0x7d, 0x07, 0x7f, 0x6f};
    // In the order of the bits in kLit, as one index serves both.
    constexpr Rect kBars[] = {{{2, 1}, {7, 2}},  {{9, 2}, {2, 7}}, {{9, 10}, {2, 7}}, {{2, 16}, {7, 2}},
                              {{0, 10}, {2, 7}}, {{0, 2}, {2, 7}}, {{2, 8}, {7, 3}}};
    const std::string file = storage() + "digits";
    draw(file + ".png", 10 * kCell, kHeight, [&](Vec2 at) {
        const int digit = int(at.x) / kCell;
        for (int bar = 0; bar < 7; ++bar)
            if (kLit[digit] >> bar & 1 && kBars[bar].contains({at.x - float(digit * kCell), at.y}))
                return Color{255, 220, 90};
        return Color{255, 220, 90, 0};
    });
    std::ofstream font(file + ".fnt");
    font << "common lineHeight=20 base=18 pages=1\npage id=0 file=\"digits.png\"\n";
    // '0' + digit is an int and prints as a number, 48 to 57.
    for (int digit = 0; digit < 10; ++digit)
        font << "char id=" << '0' + digit << " x=" << digit * kCell << " y=0 width=" << kWidth << " height=" << kHeight
             << " xoffset=0 yoffset=0 xadvance=14 page=0\n";
}

}  // namespace

void drawPictures() {
    constexpr Color kDark{24, 28, 36}, kGrey{70, 78, 92}, kLight{150, 162, 180}, kBlue{64, 120, 200},
        kGold{236, 190, 80};
    box("frame", {30, 30}, 6, {44, 50, 62}, {36, 41, 51}, kGrey);
    box("button", {60, 30}, 8, {98, 150, 222}, kBlue, {170, 205, 250});
    box("pressed", {60, 30}, 8, {40, 84, 150}, {52, 104, 178}, {170, 205, 250});
    box("disabled", {60, 30}, 8, kGrey, {58, 64, 76}, kLight);
    box("check", {30, 30}, 5, kDark, kDark, kLight);
    star("cross", 22, kGold);
    box("switch", {64, 30}, 15, kDark, kDark, kLight);
    box("on", {58, 24}, 12, {96, 190, 110}, {60, 150, 80}, {60, 150, 80});
    box("off", {58, 24}, 12, kGrey, kGrey, kGrey);
    box("thumb", {28, 28}, 14, {240, 244, 250}, {190, 200, 215}, kGrey);
    box("track", {200, 10}, 5, kDark, kDark, kLight);
    box("fill", {200, 10}, 5, kGold, {200, 140, 50}, kGold);
    box("planet", {64, 64}, 32, {120, 200, 240}, {30, 60, 140}, {20, 40, 100});
    star("star", 48, kGold);
    // Fades evenly from the middle to nothing at 32 pixels; the corners lie farther out, where the
    // clamp keeps the value from going below 0.
    draw("light", 64, 64, [](Vec2 at) {
        return Color{255, 180, 90, uint8_t(255 * std::clamp(1 - std::hypot(at.x - 32, at.y - 32) / 32, 0.f, 1.f))};
    });
    digits();
}

}  // namespace gallery
