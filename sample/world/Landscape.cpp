/*
 * Paints a mountain scene layer over layer, so the order of calls in Paint is the order of depth:
 * sky, ranges with mist between them, water, what stands on it, branch, shade. Plan positions are
 * shares of the picture's height or width and become pixels before a thing is drawn. The layers
 * share one random generator seeded by the scenery, so one more or one fewer random number changes
 * what is painted after it. Only the branch seeds the generator anew and keeps its shape.
 */
#include "sample/world/Landscape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>
#include <vector>

namespace {

constexpr double kPi = std::numbers::pi;

/// Paints one landscape from the back to the front. Its plan is in shares of the picture's height; what draws a thing takes
/// pixels.
class Painter {
public:
    // Keeps references, so the canvas and the scenery must outlive the painter.
    Painter(Canvas& canvas, const Scenery& scenery)
        : m_canvas(canvas),
          m_scenery(scenery),
          m_random(scenery.seed),
          m_width(canvas.Width()),
          m_height(canvas.Height()) {}

    void Paint() {
        Sky();
        const double line = m_scenery.waterline;
        constexpr int kRanges = 5;
        for (int i = 0; i < kRanges; i++) {
            const double depth = i / (kRanges - 1.);
            // From back to front the foot sinks and the tallest peak grows: the middle range, i =
            // 2, has depth 0.5, its foot at line + 0.024 and peaks up to 0.33 of the height.
            Range(line + 0.012 * i, 0.16 + 0.34 * depth, depth);
            if (i < kRanges - 1) Mist(line + 0.01 * i, depth);
        }
        // The water starts at line + 0.03, above the feet of the two front ranges at line + 0.036
        // and line + 0.048, and so cuts them off along a straight shore.
        Water();
        if (m_scenery.pagoda) {
            Islet(0.2 * m_width, (line + 0.06) * m_height, 0.17 * m_height);
            // The foot stands 0.019 of the height below the islet's crest, which is at line +
            // 0.016, so no gap shows under the walls. Both share the 0.2 of the width and must
            // move together.
            Pagoda(0.2 * m_width, (line + 0.035) * m_height, 0.27 * m_height);
        }
        if (m_scenery.birds) Birds();
        if (m_scenery.boats) {
            Boat(0.64 * m_width, (line + 0.07) * m_height, 0.055 * m_height);
            // The farther boat is smaller and nearer to the shore.
            Boat(0.73 * m_width, (line + 0.035) * m_height, 0.032 * m_height);
        }
        // Comes after everything else that takes random numbers, because it seeds the generator
        // anew.
        if (m_scenery.branchSeed) Branch();
        Shade();
    }

private:
    // The double parameters make the distribution one of doubles even for Random(0, 1). The
    // standard fixes neither its arithmetic nor the order in which the arguments of one call are
    // evaluated, so the picture of a seed is tied to the compiler and its library.
    double Random(double from, double to) { return std::uniform_real_distribution(from, to)(m_random); }
    cairo_t* Pen() { return m_canvas.pen(); }

    void Sky() {
        cairo_rectangle(Pen(), 0, 0, m_width, m_height);
        m_canvas.FillDown(0, m_height * m_scenery.waterline, m_scenery.sky, m_scenery.horizon);
        const double x = m_scenery.lightX * m_width, y = m_scenery.lightY * m_height,
                     size = m_scenery.lightSize * m_width;
        // Two halos, 9 and 3 times as large as the disc's radius, go under the disc; the clouds
        // below are painted later and so may cross it.
        m_canvas.Glow(x, y, size * 9, m_scenery.light, 0.40);
        m_canvas.Glow(x, y, size * 3, m_scenery.light, 0.45);
        cairo_arc(Pen(), x, y, size, 0, 2 * kPi);
        m_canvas.Fill(m_scenery.light, 0.92);
        for (int i = 0; i < 26; i++) {  // long thin clouds
            const double cx = Random(0, m_width), cy = Random(0.05, 0.5) * m_height;
            m_canvas.Glow(cx, cy, Random(0.1, 0.4) * m_width, m_scenery.horizon, Random(0.05, 0.16),
                          Random(0.02, 0.07));
        }
    }

    struct Peak {
        // Middle, half width and height are in pixels. A larger `steep` gives a broader top and
        // steeper flanks.
        double middle, half, height, steep;
    };

    /// Height of the outline above the range's foot, in pixels.
    double Outline(const std::vector<Peak>& peaks, const std::array<double, 6>& phases, double x) const {
        double height = 0;
        // The highest peak counts, not the sum, so overlapping peaks do not pile up. With `off`
        // 0.5 and `steep` 2 a peak has 0.75 to the power of 0.75, about 81% of its height. Beyond
        // its foot, `off` above 1 would give the power of a negative number, which is not a
        // number.
        for (const Peak& peak : peaks) {
            const double off = std::abs(x - peak.middle) / peak.half;
            if (off < 1) height = std::max(height, peak.height * std::pow(1 - std::pow(off, peak.steep), 0.75));
        }
        // Six waves, each 2.13 times finer and 0.56 times as strong as the one before. Scaling x
        // by 1080 / height keeps the same ridges at any picture size. The weights add up to about
        // 2.2, which bounds `rough` on both sides.
        double rough = 0, wave = 0.009, weight = 1;
        for (const double phase : phases) {
            rough += weight * std::sin(x * wave * 1080 / m_height + phase);
            wave *= 2.13, weight *= 0.56;
        }
        // The roughness changes a peak by at most 8%. The second part gives low hills where no
        // peak stands; the 2 in it keeps them from sinking more than about a pixel below the foot
        // at a height of 1080.
        return height * (1 + 0.035 * rough) + 0.006 * m_height * (rough + 2);
    }

    /// One range of mountains. Depth is 0 at the back and 1 in front.
    void Range(double foot, double tallest, double depth) {
        std::vector<Peak> peaks;
        // 9 peaks at the back, then 8, 7, 6 and 5 in front.
        const int count = 9 - static_cast<int>(depth * 4);
        for (int i = 0; i < count; i++) {
            // The front ranges leave the middle open: that is where the scenes' controls stand.
            double middle = (i + Random(0.1, 0.9)) / count;
            // Applies to the two front ranges, with depths 0.75 and 1. A middle at 0.4 moves to
            // 0.248 and one at 0.8 to 0.876, so none stays between 0.31 and 0.69, though flanks
            // may still reach in.
            if (depth > 0.6) middle = middle < 0.5 ? middle * 0.62 : 1 - (1 - middle) * 0.62;
            const double height = tallest * Random(0.45, 1) * m_height;
            // The half width follows from the height, so high peaks are also broad ones.
            peaks.push_back({middle * m_width, height * Random(0.32, 0.62), height, Random(1.7, 2.8)});
        }
        std::array<double, 6> phases{};
        for (double& phase : phases) phase = Random(0, 2 * kPi);

        const double bottom = foot * m_height;
        const auto outline = [&](double x) { return Outline(peaks, phases, x); };
        const Rgb colour = Mix(m_scenery.far, m_scenery.near, depth);
        // The closed shape of the range, built once to be filled and again to be the clip.
        const auto path = [&] {
            cairo_move_to(Pen(), 0, bottom);
            for (double x = 0; x <= m_width; x += 2) cairo_line_to(Pen(), x, bottom - Outline(peaks, phases, x));
            cairo_line_to(Pen(), m_width, bottom);
            cairo_close_path(Pen());
        };
        path();
        // The foot fades towards the horizon's colour, more at the back than in front.
        const Rgb mist = Mix(m_scenery.horizon, colour, 0.25 + 0.3 * depth);
        m_canvas.FillDown(bottom - tallest * m_height, bottom, colour, mist);

        // Strokes and bushes reach beyond the outline and the clip cuts them there. Without the
        // restore below, the later layers would be cut to this range too.
        cairo_save(Pen());
        path();
        cairo_clip(Pen());
        // 300 strokes at the back and 1200 in front; thickets grow from none to 130.
        for (int i = 0; i < 300 + 900 * depth; i++) DrawRockStroke(bottom, outline, depth);
        for (int i = 0; i < 130 * depth; i++) DrawThicket(bottom, outline, colour);
        cairo_restore(Pen());
    }

    /// A stroke down the rock as an ink painter sets it, lit on the side of the light.
    void DrawRockStroke(double bottom, const auto& outline, double depth) {
        const double x = Random(0, m_width), height = outline(x), unit = m_height / 1080;
        const double y = bottom - height * Random(0.3, 1), length = Random(0.012, 0.06) * m_height;
        // Fall of the outline per pixel to the right, so the stroke leans the way the slope goes
        // down. A fall of 20 pixels over these 10 gives 2 and a shift of 0.6 of the length; the
        // shift stops at 0.7.
        const double lean = (outline(x - 5) - outline(x + 5)) / 10;  // downhill
        const double side = std::clamp(lean * 0.3, -0.7, 0.7) * length;
        // A slope that rises to the right faces left, so it is lit when the light is to the left
        // of it. A slope that falls to the right is lit when the light is not to the left.
        const bool lit = (lean < 0) == (x > m_scenery.lightX * m_width);
        cairo_move_to(Pen(), x, y);
        cairo_curve_to(Pen(), x + side * 0.2 + Random(-3, 3) * unit, y + length * 0.3, x + side * 0.6, y + length * 0.7,
                       x + side + Random(-3, 3) * unit, y + length);
        m_canvas.Stroke(Random(0.7, 2.6) * unit, lit ? m_scenery.light : kDark, lit ? 0.08 : 0.08 + 0.08 * depth);
    }

    void DrawThicket(double bottom, const auto& outline, Rgb rock) {
        // Squaring the random number gathers the bushes near the ridge: 0.5 puts one at 81% of the
        // outline's height, and only 1 brings it down to 25%.
        const double x = Random(0, m_width), y = bottom - outline(x) * (1 - 0.75 * std::pow(Random(0, 1), 2));
        DrawBush(x, y, Random(0.013, 0.043) * m_height, rock);
    }

    /// Many small dabs, dark below and lighter on top.
    void DrawBush(double x, double y, double wide, Rgb rock) {
        const Rgb shade = Mix(rock, kDark, 0.5), leaf = Mix(rock, Mix(m_scenery.light, Hex(0x6d8a4a), 0.6), 0.3);
        constexpr int kTones = 3;
        for (int tone = 0; tone < kTones; tone++) {
            for (int i = 0; i < 14; i++) {
                // Each tone fills its own third of the height, the darkest lowest. The mean of two
                // random numbers sets more dabs near the middle, and the factor (1 - |off|) below
                // makes the bush a dome.
                const double up = (tone + Random(0, 1)) / kTones, off = (Random(-1, 1) + Random(-1, 1)) / 2;
                // Without a new sub-path cairo would join each dab to the one before by a line.
                cairo_new_sub_path(Pen());
                cairo_arc(Pen(), x + off * wide, y - up * (1 - std::abs(off)) * wide * 0.42,
                          Random(0.0015, 0.0043) * m_height, 0, 2 * kPi);
            }
            // One fill for all 14 dabs of a tone, so dabs of the same tone do not darken each
            // other where they overlap.
            m_canvas.Fill(Mix(shade, leaf, tone / (kTones - 1.)), 0.62);
        }
    }

    // Painted after its range and before the next one, so it veils the feet of the first and lies
    // behind the second.
    void Mist(double foot, double depth) {
        for (int i = 0; i < 14; i++)
            m_canvas.Glow(Random(0, m_width), (foot - Random(-0.01, 0.07)) * m_height, Random(0.12, 0.36) * m_width,
                          m_scenery.horizon, 0.5 - 0.25 * depth, Random(0.06, 0.16));
    }

    void Water() {
        const double top = m_scenery.waterline * m_height + 0.03 * m_height;
        cairo_rectangle(Pen(), 0, top, m_width, m_height - top);
        m_canvas.FillDown(top, m_height, Mix(m_scenery.horizon, m_scenery.near, 0.35),
                          Mix(m_scenery.near, kDark, 0.35));
        m_canvas.Glow(m_width * 0.5, top, m_width * 0.75, m_scenery.horizon, 0.5, 0.05);
        const double column = m_scenery.lightX * m_width;
        for (int i = 0; i < 420; i++) {  // ripples, brighter below the light
            // The power gathers ripples towards the shore: 0.5 becomes 0.33. Depth also makes them
            // longer and thicker towards the viewer.
            const double depth = std::pow(Random(0, 1), 1.6), y = top + depth * (m_height - top);
            const bool gleam = i % 3 == 0;
            // The gleaming third spreads from 2% of the width on each side of the light at the
            // shore to 11% at the lower edge. Both choices take one random number.
            const double x = gleam ? column + Random(-1, 1) * (0.02 + 0.09 * depth) * m_width : Random(0, m_width);
            const double length = (6 + 60 * depth) * m_height / 1080;
            cairo_move_to(Pen(), x - length, y);
            cairo_curve_to(Pen(), x - length / 3, y - 1.5, x + length / 3, y + 1.5, x + length, y);
            m_canvas.Stroke((0.8 + 2 * depth) * m_height / 1080, gleam ? m_scenery.light : m_scenery.horizon,
                            gleam ? 0.42 : 0.14);
        }
    }

    void Birds() {
        const double x = Random(0.3, 0.45) * m_width, y = Random(0.16, 0.24) * m_height;
        for (int i = 0; i < 7; i++) {
            // y grows downwards, so the fourth bird flies highest and the others trail on both
            // sides, the outermost 0.042 of the height lower.
            const double bx = x + i * 0.022 * m_width + Random(-8, 8), by = y - std::abs(3 - i) * -0.014 * m_height;
            const double wing = 0.011 * m_height * Random(0.8, 1.1);
            cairo_move_to(Pen(), bx - wing * 1.6, by - wing * 0.5);
            cairo_curve_to(Pen(), bx - wing, by - wing, bx - wing * 0.3, by - wing * 0.4, bx, by);
            cairo_curve_to(Pen(), bx + wing * 0.3, by - wing * 0.4, bx + wing, by - wing, bx + wing * 1.6,
                           by - wing * 0.5);
            m_canvas.Stroke(0.0026 * m_height, kDark, 0.65);
        }
    }

    void Boat(double x, double y, double size) {
        // The shadow on the water comes first, so that the hull covers its middle.
        m_canvas.Glow(x, y + size * 0.25, size * 2.4, kDark, 0.35, 0.12);
        cairo_move_to(Pen(), x - size * 1.7, y - size * 0.25);
        cairo_curve_to(Pen(), x - size, y + size * 0.35, x + size, y + size * 0.35, x + size * 1.8, y - size * 0.35);
        cairo_curve_to(Pen(), x + size * 0.8, y, x - size * 0.8, y + size * 0.05, x - size * 1.7, y - size * 0.25);
        m_canvas.Fill(kDark, 0.95);
        // The left sail is the taller one. Each gets five ribs, from 0.25 to 0.93 of its height.
        for (const double mast : {-0.35, 0.65}) {  // ribbed sails
            const double sx = x + mast * size, tall = size * (mast < 0 ? 2.5 : 1.9), wide = size * 0.85;
            cairo_move_to(Pen(), sx - wide * 0.55, y - size * 0.2);
            cairo_curve_to(Pen(), sx - wide * 0.9, y - tall * 0.5, sx - wide * 0.5, y - tall * 0.8, sx - wide * 0.1,
                           y - tall);
            cairo_curve_to(Pen(), sx + wide * 0.5, y - tall * 0.8, sx + wide * 0.7, y - tall * 0.4, sx + wide * 0.45,
                           y - size * 0.2);
            cairo_close_path(Pen());
            m_canvas.FillDown(y - tall, y, Hex(0x9c4a2c), Hex(0x4d2016), 0.95, 0.95);
            for (double rib = 0.25; rib < 0.95; rib += 0.17) {
                cairo_move_to(Pen(), sx - wide * 0.66, y - tall * rib);
                cairo_line_to(Pen(), sx + wide * 0.5, y - tall * (rib + 0.02));
                m_canvas.Stroke(size * 0.035, kDark, 0.6);
            }
        }
    }

    void Islet(double x, double y, double half) {
        const Rgb rock = Mix(m_scenery.near, kDark, 0.35);
        m_canvas.Glow(x, y + half * 0.08, half * 1.5, kDark, 0.5, 0.16);
        cairo_move_to(Pen(), x - half, y);
        cairo_curve_to(Pen(), x - half * 0.8, y - half * 0.3, x - half * 0.4, y - half * 0.22, x, y - half * 0.26);
        cairo_curve_to(Pen(), x + half * 0.4, y - half * 0.22, x + half * 0.8, y - half * 0.24, x + half * 1.1, y);
        cairo_curve_to(Pen(), x + half * 0.5, y + half * 0.1, x - half * 0.5, y + half * 0.1, x - half, y);
        m_canvas.Fill(rock);
        // These bushes take random numbers, so the pagoda setting also changes the birds of the
        // same seed.
        for (int i = 0; i < 6; i++) DrawBush(x + Random(-0.8, 0.9) * half, y - half * 0.16, half * 0.22, rock);
    }

    void Pagoda(double x, double y, double tall) {
        constexpr int kFloors = 5;
        // Five floors take 5 of 6.4 parts of the height; the remaining 1.4 are for the spire.
        const double floor = tall / (kFloors + 1.4);
        for (int i = 0; i < kFloors; i++) {
            // Built from the ground up, each floor narrower. A roof ends 1.06 floors above its
            // base, and the next wall begins at 0.95, so it hides the ridge and leaves no gap.
            const double half = floor * (0.95 - 0.11 * i), base = y - i * floor;
            cairo_rectangle(Pen(), x - half * 0.72, base - floor * 0.75, half * 1.44, floor * 0.8);
            m_canvas.Fill(Mix(m_scenery.near, Hex(0x5a2416), 0.6));
            for (const double window : {-0.4, 0., 0.4}) {
                cairo_rectangle(Pen(), x + half * window - floor * 0.07, base - floor * 0.5, floor * 0.14, floor * 0.3);
                m_canvas.Fill(Hex(0xffc861), 0.9);
            }
            const double eaves = base - floor * 0.68;
            cairo_move_to(Pen(), x - half * 1.45, eaves - floor * 0.12);
            cairo_curve_to(Pen(), x - half, eaves + floor * 0.1, x + half, eaves + floor * 0.1, x + half * 1.45,
                           eaves - floor * 0.12);
            cairo_curve_to(Pen(), x + half * 0.9, eaves - floor * 0.1, x + half * 0.7, eaves - floor * 0.25,
                           x + half * 0.5, eaves - floor * 0.38);
            cairo_line_to(Pen(), x - half * 0.5, eaves - floor * 0.38);
            cairo_curve_to(Pen(), x - half * 0.7, eaves - floor * 0.25, x - half * 0.9, eaves - floor * 0.1,
                           x - half * 1.45, eaves - floor * 0.12);
            m_canvas.Fill(Mix(m_scenery.near, kDark, 0.55));
        }
        cairo_move_to(Pen(), x, y - kFloors * floor);
        cairo_line_to(Pen(), x, y - tall);
        m_canvas.Stroke(floor * 0.1, Mix(m_scenery.near, kDark, 0.55));
    }

    /// A blossoming twig that reaches into the picture from above.
    void Twig(double x, double y, double angle, double length, double width) {
        // Ends the recursion, as both kinds of child are shorter. From 0.15 of the height, at 0.82
        // per step, the main shoot gets 11 pieces.
        if (length < 0.02 * m_height) return;
        const double bend = angle + Random(-0.35, 0.35);
        const double ex = x + std::cos(bend) * length, ey = y + std::sin(bend) * length;
        cairo_set_line_cap(Pen(), CAIRO_LINE_CAP_ROUND);
        cairo_move_to(Pen(), x, y);
        // The curve leaves along the parent's direction and arrives along its own, so the pieces
        // join without sharp corners; the round caps cover the joints.
        cairo_curve_to(Pen(), x + std::cos(angle) * length * 0.4, y + std::sin(angle) * length * 0.4,
                       ex - std::cos(bend) * length * 0.2, ey - std::sin(bend) * length * 0.2, ex, ey);
        m_canvas.Stroke(width, kDark, 0.95);
        Twig(ex, ey, bend + Random(-0.2, 0.3), length * 0.82, width * 0.74);
        if (Random(0, 1) < 0.75) Twig(ex, ey, bend + (Random(0, 1) < 0.5 ? -0.8 : 0.7), length * 0.55, width * 0.5);
        // Only thin wood blossoms: the main shoot, starting at 0.02 of the height, from its third
        // piece on. The places are only collected here, so that Branch can paint the flowers over
        // all the wood.
        for (int i = 0; i < 5 && width < 0.012 * m_height; i++)
            m_blossoms.push_back({ex + Random(-1, 1) * length * 0.4, ey + Random(-1, 1) * length * 0.3});
    }

    void Branch() {
        m_random.seed(m_scenery.branchSeed);  // its shape does not depend on what was painted before
        // Starts just outside the right edge and heads left and slightly down, since y grows
        // downwards.
        Twig(m_width * 1.01, m_height * 0.03, kPi * 0.93, 0.15 * m_height, 0.02 * m_height);
        for (const auto& [x, y] : m_blossoms) {
            const double size = Random(0.005, 0.0095) * m_height, turn = Random(0, kPi);
            const Rgb colour = Mix(Hex(0xf6b6bd), Hex(0xd9516a), Random(0, 1));
            // Petals overlap their neighbours, and a fill for each lets the edges show.
            for (int petal = 0; petal < 5; petal++) {
                const double angle = turn + petal * 2 * kPi / 5;
                cairo_arc(Pen(), x + std::cos(angle) * size * 0.75, y + std::sin(angle) * size * 0.75, size * 0.62, 0,
                          2 * kPi);
                m_canvas.Fill(colour, 0.92);
            }
            cairo_arc(Pen(), x, y, size * 0.35, 0, 2 * kPi);
            m_canvas.Fill(Hex(0xffe08a));
        }
    }

    /// Darker borders, so that the eye rests in the middle.
    void Shade() {
        // Clear within half the height, then darker outwards. The corners of a 1920 x 1080 picture
        // lie about three quarters of the way to the outer circle and get an opacity near 0.4.
        cairo_pattern_t* pattern = cairo_pattern_create_radial(m_width / 2, m_height * 0.45, m_height * 0.5,
                                                               m_width / 2, m_height * 0.5, m_width * 0.66);
        cairo_pattern_add_color_stop_rgba(pattern, 0, kDark.r, kDark.g, kDark.b, 0);
        cairo_pattern_add_color_stop_rgba(pattern, 1, kDark.r, kDark.g, kDark.b, 0.55);
        cairo_set_source(Pen(), pattern);
        cairo_paint(Pen());
        // The context holds its own reference to the pattern; this gives up ours.
        cairo_pattern_destroy(pattern);
    }

    static constexpr Rgb kDark = Hex(0x140f14);

    Canvas& m_canvas;
    const Scenery& m_scenery;
    std::mt19937 m_random;
    double m_width, m_height;  // pixels
    // Ends of thin twigs, filled by Twig and painted by Branch.
    std::vector<std::pair<double, double>> m_blossoms;
};

}  // namespace

void DrawLandscape(Canvas& canvas, const Scenery& scenery) { Painter(canvas, scenery).Paint(); }
