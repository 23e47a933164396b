/*
 * Draws round buttons out of short path texts. DrawMedallion lays down the face, a gleam, the rim
 * and last the sign, each over the one before. DrawSign passes the three texts of a sign to Trace,
 * which reads them and has each path painted by itself. All of them build on the canvas's current
 * path, so it should be empty when they are called.
 */
#include "sample/world/hud/Medallions.h"

#include "sample/world/Style.h"

#include <array>
#include <functional>
#include <numbers>
#include <sstream>

void AddCircle(Canvas& canvas, double x, double y, double radius) {
    // Without a new sub-path cairo would draw a line from the current point to the start of the
    // arc.
    cairo_new_sub_path(canvas.pen());
    cairo_arc(canvas.pen(), x, y, radius, 0, 2 * std::numbers::pi);
}

/// Makes each of the paths the current one in turn, for `paint` to use it up: so it does not matter which way they wind.
static void Trace(Canvas& canvas, std::string_view paths, const std::function<void()>& paint) {
    cairo_t* const pen = canvas.pen();
    std::istringstream words{std::string(paths)};
    std::array<double, 6> n{};
    for (char order; words >> order;) {
        // How many numbers follow an order; M and L take two.
        const int count = order == 'C' ? 6 : order == 'O' ? 3 : order == 'Z' ? 0 : 2;
        for (int i = 0; i < count; i++) words >> n[i];
        // A new path begins, so the one before is finished and gets painted. For the first order
        // there is none yet.
        if (order == 'M' || order == 'O') paint();
        if (order == 'M') cairo_move_to(pen, n[0], n[1]);
        if (order == 'L') cairo_line_to(pen, n[0], n[1]);
        if (order == 'C') cairo_curve_to(pen, n[0], n[1], n[2], n[3], n[4], n[5]);
        if (order == 'O') AddCircle(canvas, n[0], n[1], n[2]);
        if (order == 'Z') cairo_close_path(pen);
    }
    paint();
}

void DrawSign(Canvas& canvas, const Sign& sign, double x, double y, double radius) {
    constexpr double kOutline = 1.7;
    cairo_t* const pen = canvas.pen();
    cairo_save(pen);
    cairo_translate(pen, x, y);
    cairo_scale(pen, radius / 10, radius / 10);
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
    // Half of this pen, 0.85, shows outside the gold to come; the inner half is covered.
    Trace(canvas, sign.areas, [&] { canvas.Stroke(kOutline, kNight, 0.8); });
    Trace(canvas, sign.lines, [&] { canvas.Stroke(sign.lineWidth + kOutline, kNight, 0.8); });

    // The shape of all the gold first, then one sheen over it.
    cairo_push_group(pen);
    Trace(canvas, sign.areas, [&] { canvas.Fill(kGold); });
    Trace(canvas, sign.lines, [&] { canvas.Stroke(sign.lineWidth, kGold); });
    // ATOP paints only where the group already has gold. Popping the group brings the former
    // operator back.
    cairo_set_operator(pen, CAIRO_OPERATOR_ATOP);
    cairo_rectangle(pen, -12, -12, 24, 24);
    canvas.FillDown(-6, 10, Hex(0xfff1c4), Mix(kGold, kGoldLight, 0.2));
    cairo_pop_group_to_source(pen);
    cairo_paint(pen);

    Trace(canvas, sign.engraved, [&] { canvas.Stroke(1.25, kLacquer); });
    cairo_restore(pen);
}

void DrawRim(Canvas& canvas, double x, double y, double radius, double width) {
    const double line = width * 0.28;
    AddCircle(canvas, x, y, radius - width / 2);
    canvas.Stroke(width, kNight, 0.9);
    // Both circles wind the same way, so the usual rule would fill the whole disc; even-odd leaves
    // the ring between them.
    cairo_set_fill_rule(canvas.pen(), CAIRO_FILL_RULE_EVEN_ODD);
    AddCircle(canvas, x, y, radius - line);
    AddCircle(canvas, x, y, radius - width + line * 0.6);
    canvas.FillDown(y - radius, y + radius, kGoldLight, Mix(kGold, kGoldDark, 0.35));
    cairo_set_fill_rule(canvas.pen(), CAIRO_FILL_RULE_WINDING);
}

void DrawMedallion(Canvas& canvas, const Sign& sign, Rgb face, double x, double y, double radius) {
    // Ends beneath the rim, which covers 0.84 to 1 of the radius, so no gap shows.
    AddCircle(canvas, x, y, radius * 0.92);
    canvas.FillDown(y - radius, y + radius, face, Mix(face, kNight, 0.62));
    canvas.Glow(x, y - radius * 0.48, radius * 0.72, kGoldLight, 0.2, 0.5);  // the gleam of polish
    DrawRim(canvas, x, y, radius, radius * 0.16);
    DrawSign(canvas, sign, x, y, radius * 0.66);
}
