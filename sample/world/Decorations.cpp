/*
 * Draws a logo and a butterfly as single PNG pictures and a sprite of falling leaves with 20
 * frames, all for "ui.pak". MakeDecorations draws the first two itself, with DrawWing for each
 * wing, and leaves the sprite to MakeLeaves. DrawWing draws around the origin, so its caller has
 * to move, turn and scale the pen beforehand.
 */
#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <cmath>

// The side is -1 for the left wing and 1 for the right one and mirrors all x values. The spread
// narrows the wing without changing its height. The outline is laid three times, since each fill
// or stroke uses it up.
static void DrawWing(Canvas& canvas, double side, double spread) {
    cairo_t* const pen = canvas.pen();
    // The size shrinks the outer points, while those near the body stay, so the inner line at 0.66
    // springs from the same root as the rim.
    const auto wing = [&](double size) {
        cairo_move_to(pen, 0, 0);
        cairo_curve_to(pen, side * 20 * spread, -58 * size, side * 78 * spread * size, -66 * size,
                       side * 74 * spread * size, -28 * size);
        cairo_curve_to(pen, side * 70 * spread * size, 0, side * 30 * spread, 8, 0, 6);
        cairo_curve_to(pen, side * 40 * spread * size, 10, side * 58 * spread * size, 34 * size,
                       side * 36 * spread * size, 48 * size);
        cairo_curve_to(pen, side * 18 * spread, 52 * size, side * 4, 24, 0, 4);
    };
    wing(1);
    canvas.FillDown(-60, 50, Hex(0xffd27a), Hex(0xd0432c));
    wing(1);
    canvas.Stroke(3, kNight, 0.9);
    wing(0.66);
    canvas.Stroke(1.5, kNight, 0.5);
}

/// Petals and leaves that fall in an endless round: after the last frame each has reached the place where the next one on its
/// way began. Scenes lay the picture over their boards and texts, so the ways lead past the middle and end above the lower
/// edge.
static void MakeLeaves(WorldFiles& files) {
    constexpr int kWidth = 800, kHeight = 400, kFrames = 20, kOnWay = 3;
    constexpr double kDrift = -70, kTop = 10, kFall = 330;
    constexpr struct {
        double x, lead;  ///< where it begins, and how far its leaves are ahead of those on the first way
        Rgb colour;
    } kWays[] = {{95, 0, Hex(0xf0a0ac)}, {225, 0.4, Hex(0xe9c06a)}, {780, 0.7, Hex(0xf0a0ac)}};

    SprWriter leaves(kWidth, kHeight);
    leaves.head.interval = 100;
    for (int frame = 0; frame < kFrames; frame++) {
        // A new canvas for each frame starts out transparent, so no leaf of the frame before
        // remains.
        Canvas canvas(kWidth, kHeight);
        cairo_t* const pen = canvas.pen();
        for (const auto& way : kWays) {
            for (int leaf = 0; leaf < kOnWay; leaf++) {
                // The share of the way that is done, from 0 to below 1. Leaf 1 with a lead of 0.4
                // in frame 10 gives 1.9 / 3, about 0.63. Twenty frames add exactly 1, the distance
                // to the next leaf, and fmod sends the last leaf back to the start.
                const double done = std::fmod(leaf + way.lead + frame / double(kFrames), kOnWay) / kOnWay;
                // Depends on nothing but the place on the way, so the angles also match when the
                // round begins again. A leaf turns a little more than twice on its way.
                const double turn = done * 14 + way.x;
                cairo_save(pen);
                cairo_translate(pen, way.x + kDrift * done + 10 * std::sin(turn), kTop + kFall * done);
                cairo_rotate(pen, turn);
                // The leaf narrows to 0.35 of its breadth and widens again, as if it tumbled.
                cairo_scale(pen, 1, 0.35 + 0.65 * std::abs(std::cos(turn * 0.7)));
                cairo_move_to(pen, -8, 0);
                cairo_curve_to(pen, -4, -6, 5, -5, 8, 0);
                cairo_curve_to(pen, 5, 5, -4, 6, -8, 0);
                // Fades in over the first sixth of the way and out over the last: at 0.1 the alpha
                // is 0.6. That hides the jump from the end to the start.
                canvas.Fill(way.colour, std::min(1., 6 * std::min(done, 1 - done)));
                cairo_restore(pen);
            }
        }
        leaves.AddFrame(canvas.Picture().rgba, kWidth, kHeight);
    }
    files.Pack("ui.pak", Gbk("\\spr\\ui3\\登入界面\\界面小动画\\叶子飘过.spr"), leaves.Finish());
}

void MakeDecorations(WorldFiles& files) {
    Canvas logo(600, 260);
    // Half the glow's height is 290 * 0.42, about 122, so it fades out within the 130 pixels above
    // and below the middle.
    logo.Glow(300, 130, 290, kNight, 0.75, 0.42);
    DrawGoldText(logo, "Vân Sơn Ký", 300, 112, 90);
    DrawFlourish(logo, 300, 176, 180);
    DrawGoldText(logo, "Giang hồ một cõi mây ngàn", 300, 208, 31);
    files.Pack("ui.pak", "\\spr\\ui3\\logo_vn.png", logo.Png());

    Canvas butterfly(96, 84);
    cairo_translate(butterfly.pen(), 44, 48);
    cairo_rotate(butterfly.pen(), 0.3);
    cairo_scale(butterfly.pen(), 0.55, 0.55);
    // The left wing is narrower, as on a butterfly seen a little from the side.
    DrawWing(butterfly, -1, 0.8);
    DrawWing(butterfly, 1, 1);
    // The body comes after the wings, so that it covers the seam between them. Its stroke is
    // scaled as well: 6 becomes 3.3 pixels.
    cairo_move_to(butterfly.pen(), 0, -16);
    cairo_line_to(butterfly.pen(), 0, 30);
    cairo_set_line_cap(butterfly.pen(), CAIRO_LINE_CAP_ROUND);
    butterfly.Stroke(6, kNight);
    files.Pack("ui.pak", "\\spr\\ui3\\loginui\\butterfly.png", butterfly.Png());

    MakeLeaves(files);
}
