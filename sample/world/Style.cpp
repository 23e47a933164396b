/*
 * Draws the shared parts of the interface pictures, from boards and cells to buttons and gold
 * texts, straight onto the caller's canvas. Most shapes are layers of one box: a filled ground,
 * then outlines set further inward with smaller radii. Each layer lays its path and uses it up at
 * once with a fill or stroke, so the order of the calls is the order of the layers.
 */
#include "sample/world/Style.h"

#include <algorithm>
#include <array>
#include <utility>

using Corner = std::pair<double, double>;  // directions from the corner into the board
// The signs point from a corner into the board: {-1, 1} is the upper right one, from which inward
// means left and down.
constexpr std::array<Corner, 4> kCorners = {{{1, 1}, {-1, 1}, {1, -1}, {-1, -1}}};

// A positive sign picks the left or upper edge, a negative one the right or lower edge.
static Corner PlaceOf(const Box& box, const Corner& corner) {
    return {corner.first > 0 ? box.x : box.Right(), corner.second > 0 ? box.y : box.Bottom()};
}

// Only lays the path; the caller strokes it. The path must be empty on entry, since cairo then
// treats the first line_to as a move_to. The turns count in quarters of size, and the corner's
// signs mirror them, so one table serves all four corners.
static void DrawFret(Canvas& canvas, const Box& box, const Corner& corner, double size) {
    const auto [x, y] = PlaceOf(box, corner);
    const double u = size / 4;
    // A line that winds inward, as on old furniture.
    constexpr std::array<Corner, 7> kTurns = {{{0, 4}, {0, 0}, {4, 0}, {4, 2}, {2, 2}, {2, 4}, {0, 4}}};
    for (const auto& [tx, ty] : kTurns)
        cairo_line_to(canvas.pen(), x + corner.first * tx * u, y + corner.second * ty * u);
}

void DrawBoard(Canvas& canvas, Box box, double alpha) {
    canvas.Rounded(box, 7);
    canvas.FillDown(box.y, box.Bottom(), kLacquerLight, kLacquer, alpha, alpha);
    canvas.Rounded(box.Inset(2), 6);
    canvas.FillDown(box.y, box.y + std::min(60., box.h), kGoldLight, kGoldLight, 0.10, 0);  // the gleam of polish
    canvas.Rounded(box.Inset(1), 6.5);
    canvas.Stroke(2, kNight, alpha);
    canvas.Rounded(box.Inset(3), 5);
    canvas.Stroke(1.6, kGold);
    canvas.Rounded(box.Inset(7), 2.5);
    canvas.Stroke(0.8, kGold, 0.55);
    // The fret shrinks with small boards and stops at 14: a board of 480 by 120 gives min(24, 32,
    // 14) = 14, one 50 high gives at most 10.
    const double size = std::min({box.h / 5, box.w / 15, 14.});
    for (const auto& corner : kCorners)
        DrawFret(canvas, box.Inset(7), corner, size), canvas.Stroke(1.3, kGoldLight, 0.9);
}

void DrawCell(Canvas& canvas, Box box) {
    canvas.Rounded(box, 2.5);
    canvas.FillDown(box.y, box.Bottom(), kNight, Mix(kNight, kLacquer, 0.6));
    canvas.Rounded(box.Inset(0.5), 2.5);
    canvas.Stroke(1, kGoldDark, 0.8);
}

void DrawGrid(Canvas& canvas, Box first, int columns, int rows) {
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++)
            DrawCell(canvas, {first.x + column * (first.w + 1), first.y + row * (first.h + 1), first.w, first.h});
}

void DrawSmallBoard(Canvas& canvas, Box box) {
    canvas.Rounded(box, 6);
    canvas.FillDown(box.y, box.Bottom(), kLacquerLight, kLacquer);
    canvas.Rounded(box.Inset(0.8), 5.5);
    canvas.Stroke(1.6, kGold);
}

// A dark outline, lowered by a twentieth of the size, goes first and the gold letters over it; the
// other way round it would cover them. At size 140 it is 22.4 wide and 7 lower.
void DrawGoldText(Canvas& canvas, std::string_view utf8, double x, double y, double size) {
    canvas.TextPath(utf8, x, y + size * 0.05, size);
    // Round joins keep the wide outline from growing spikes at sharp corners of letters.
    cairo_set_line_join(canvas.pen(), CAIRO_LINE_JOIN_ROUND);
    canvas.Stroke(size * 0.16, kNight, 0.75);
    canvas.TextPath(utf8, x, y, size);
    canvas.FillDown(y - size * 0.55, y + size * 0.45, kGoldLight, kGold);
}

void DrawFlourish(Canvas& canvas, double x, double y, double halfWidth) {
    cairo_t* const pen = canvas.pen();
    for (const double side : {-1., 1.}) {
        // Starting 7 from the middle leaves a gap around the diamond, which reaches 5 to each
        // side.
        cairo_move_to(pen, x + side * 7, y);
        cairo_curve_to(pen, x + side * halfWidth * 0.4, y - 5, x + side * halfWidth * 0.6, y + 5, x + side * halfWidth,
                       y);
        canvas.Stroke(1.2, kGold, 0.85);
    }
    cairo_move_to(pen, x - 5, y);
    cairo_line_to(pen, x, y - 4);
    cairo_line_to(pen, x + 5, y);
    cairo_line_to(pen, x, y + 4);
    cairo_close_path(pen);
    canvas.Fill(kGoldLight);
}

void DrawTitle(Canvas& canvas, std::string_view utf8, double x, double y, double size) {
    DrawGoldText(canvas, utf8, x, y, size);
    // The lines start 12 beyond the measured text, so they move outward with a longer title.
    const double half = canvas.TextWidth(utf8, size) / 2;
    for (const double side : {-1., 1.}) {
        cairo_move_to(canvas.pen(), x + side * (half + 12), y);
        cairo_line_to(canvas.pen(), x + side * (half + 60), y);
        canvas.Stroke(1.2, kGold, 0.8);
        // 6.3 is just over a full turn of 2π, so the dot closes.
        cairo_arc(canvas.pen(), x + side * (half + 12), y, 2.4, 0, 6.3);
        canvas.Fill(kGoldLight);
    }
}

void DrawField(Canvas& canvas, Box box) {
    canvas.Rounded(box, 4);
    canvas.FillDown(box.y, box.Bottom(), kNight, Mix(kNight, kLacquer, 0.35), 0.95, 0.95);
    canvas.Rounded(box.Inset(0.75), 3.5);
    canvas.Stroke(1.2, kGold, 0.75);
}

void DrawButton(Canvas& canvas, Box box, std::string_view caption, double size, ButtonLook look) {
    const bool pressed = look == ButtonLook::Pressed, disabled = look == ButtonLook::Disabled;
    const Rgb grey = Hex(0x4a4340);
    // Low buttons get smaller corners: a height of 20 gives 5, and from 28 on it stays 7.
    const double radius = std::min(7., box.h / 4);
    if (!pressed) {  // stands a little above the board
        canvas.Rounded({box.x, box.y + 2, box.w, box.h - 2}, radius);
        canvas.Fill(kNight, 0.7);
    }
    // The face is always 2 lower than the box is high. Pressed, it moves down by 2 and fills the
    // space where the shadow was, so both looks keep the same bounds.
    const Box face = {box.x, box.y + (pressed ? 2 : 0), box.w, box.h - 2};
    const Rgb top = disabled ? grey : pressed ? Hex(0x5c1710) : Hex(0xa3372a);
    const Rgb bottom = disabled ? Mix(grey, kNight, 0.5) : pressed ? Hex(0x7f281d) : Hex(0x5a1710);
    canvas.Rounded(face, radius);
    canvas.FillDown(face.y, face.Bottom(), top, bottom);
    canvas.Rounded({face.x + 3, face.y + 2.5, face.w - 6, face.h * 0.42}, radius * 0.6);
    canvas.FillDown(face.y, face.MiddleY(), kGoldLight, kGoldLight, disabled || pressed ? 0.05 : 0.20, 0.02);
    const Rgb line = disabled ? Hex(0x8d8378) : pressed ? kGold : kGoldLight;
    canvas.Rounded(face.Inset(1), radius - 0.5);
    canvas.Stroke(1.6, disabled ? line : kGold);
    // At a height of 12 the radius is 3, and 3 - 3 would leave none; the floor keeps it at 1.
    canvas.Rounded(face.Inset(3.5), std::max(1., radius - 3));
    canvas.Stroke(0.7, line, 0.5);
    if (disabled)
        canvas.Text(caption, face.MiddleX(), face.MiddleY(), size, Hex(0xa79c8f));
    else
        DrawGoldText(canvas, caption, face.MiddleX(), face.MiddleY(), size);
}
