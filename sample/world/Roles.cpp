/*
 * Makes the animated pictures of the characters of one series. MakeRoles paints a still scroll for
 * each sex, with a landscape and a portrait in its window, and MakeSprite then sets this scroll
 * into the frames of three sprites. Light behind the scroll is painted before it, and shade,
 * sparks and flash after it.
 */
#include "base/file/SprWriter.h"
#include "sample/world/Contents.h"
#include "sample/world/FlareArt.h"
#include "sample/world/Landscape.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <array>
#include <cmath>
#include <numbers>

// A character is shown as a painted scroll. It hangs in the middle of an 800 wide canvas, above the bar that scenes have along
// the lower edge.

namespace {

struct SeriesArt {
    std::string word;  ///< in file names
    std::string_view sign;
    Rgb colour;
    std::array<const char*, 2> portraits;  ///< man, woman
};
const std::array<SeriesArt, 5> kSeries = {{
    {"jin", "金", kMetal, {"male01", "female06"}},
    {"mu", "木", kWood, {"male11", "female01"}},
    {"shui", "水", kWater, {"male10", "female15"}},
    {"huo", "火", kFire, {"male04", "female07"}},
    {"tu", "土", kEarth, {"male06", "female12"}},
}};

constexpr int kCanvasWidth = 800, kCanvasHeight = 466, kBarHeight = 98;
constexpr int kWidth = 216, kHeight = 352;  // of a frame: the scroll and the light around it
// The silk leaves 20 pixels free at the sides and 22 above and below, room for an aura that
// reaches 18. The window leaves 10 pixels of silk on each side.
constexpr Box kSilk = {20, 22, 176, 308}, kWindow = {30, 42, 156, 252};

/// The three pictures of a character, as the scenes number them.
enum class Kind { Selected, Selecting, Unselected };

void DrawRoller(Canvas& canvas, double y) {
    canvas.Rounded({12, y - 6, kWidth - 24, 12}, 4);
    canvas.FillDown(y - 6, y + 6, kLacquerLight, kNight);
    canvas.Rounded({12, y - 6, kWidth - 24, 12}, 4);
    canvas.Stroke(1, kGold, 0.8);
    // Knobs at both ends: 9 to 19 and 197 to 207, the same distance from either edge.
    for (const double x : {9., kWidth - 19.}) {
        canvas.Rounded({x, y - 8, 10, 16}, 3);
        canvas.FillDown(y - 8, y + 8, kGoldLight, kGoldDark);
    }
}

void DrawScroll(Canvas& canvas, const SeriesArt& art, int sex) {
    cairo_t* const pen = canvas.pen();
    cairo_rectangle(pen, kSilk.x, kSilk.y, kSilk.w, kSilk.h);
    canvas.FillDown(kSilk.y, kSilk.Bottom(), Mix(art.colour, kNight, 0.62), Mix(art.colour, kNight, 0.78));
    for (double y = kSilk.y + 8; y < kSilk.Bottom(); y += 12) {  // a woven pattern
        for (double x = kSilk.x + 5; x < kSilk.Right(); x += 12) {
            cairo_arc(pen, x, y, 3.2, 0, 2 * std::numbers::pi);
            canvas.Stroke(0.7, art.colour, 0.35);
        }
    }

    // The clip holds landscape, sign and portrait inside the window, as the pictures are wider
    // than it.
    cairo_save(pen);
    cairo_rectangle(pen, kWindow.x, kWindow.y, kWindow.w, kWindow.h);
    cairo_clip(pen);
    // Placed at half size this is 320 x 252: exactly the window's height, while only the middle
    // 156 pixels of the width show. So the light has to stand at 0.5.
    Canvas scenery(640, 504);
    DrawLandscape(scenery, {.seed = static_cast<unsigned>(art.word.size() * 5 + sex),
                            .sky = Mix(art.colour, kNight, 0.45),
                            .horizon = Mix(art.colour, kPaper, 0.75),
                            .far = Mix(art.colour, kPaper, 0.3),
                            .near = Mix(art.colour, kNight, 0.6),
                            .light = kPaper,
                            .lightX = 0.5,
                            .lightY = 0.3,
                            .lightSize = 0.11,
                            .birds = false});
    canvas.Place(scenery.Picture(), kWindow.MiddleX() - 160, kWindow.y, 0.5);
    canvas.Text(art.sign, kWindow.Right() - 25, kWindow.y + 27, 40, kInk, Face::Brush, 0.75);
    // The portrait is placed as a picture of 320 x 320, which becomes about 205 x 205, centred and
    // standing on the window's lower edge. The clip takes some 24 pixels from each side.
    constexpr double kScale = 0.64;
    canvas.Place(FlarePicture(std::string("images/portraits/") + art.portraits[static_cast<size_t>(sex)] + ".png"),
                 kWindow.MiddleX() - 160 * kScale, kWindow.Bottom() - 320 * kScale, kScale);
    cairo_rectangle(pen, kWindow.x, kWindow.Bottom() - 70, kWindow.w, 70);
    canvas.FillDown(kWindow.Bottom() - 70, kWindow.Bottom(), kNight, Mix(art.colour, kNight, 0.75), 0, 0.9);
    // Has to come before the frame, whose lines lie partly or wholly outside the window and would
    // be cut off.
    cairo_restore(pen);

    cairo_rectangle(pen, kWindow.x, kWindow.y, kWindow.w, kWindow.h);
    canvas.Stroke(2.4, kGold);
    cairo_rectangle(pen, kWindow.x - 3.5, kWindow.y - 3.5, kWindow.w + 7, kWindow.h + 7);
    canvas.Stroke(0.8, kGoldLight, 0.6);
    DrawRoller(canvas, kSilk.y);
    DrawRoller(canvas, kSilk.Bottom());

    // The seal covers the middle of the window's lower edge, so it is painted after the frame. It
    // ends at 315, above the lower roller.
    const double x = kSilk.MiddleX(), y = kWindow.Bottom();
    cairo_arc(pen, x, y, 21, 0, 2 * std::numbers::pi);
    canvas.FillDown(y - 21, y + 21, Mix(art.colour, kPaper, 0.4), Mix(art.colour, kNight, 0.35));
    cairo_arc(pen, x, y, 21, 0, 2 * std::numbers::pi);
    canvas.Stroke(2.2, kGoldLight);
    canvas.Text(art.sign, x, y, 31, kNight, Face::Brush);
}

/// Light that comes from behind the scroll and ends before the frame does.
void DrawAura(Canvas& canvas, Rgb colour, double strength) {
    constexpr int kReach = 18;
    for (int out = kReach; out > 0; out--) {
        // 0 at the outermost line and 0.94 next to the silk; squared, the light fades softly. The
        // lines are 2 wide at steps of 1, so neighbours overlap and leave no gaps.
        const double near = 1 - out / double(kReach);
        canvas.Rounded(kSilk.Inset(-out), 4 + out);
        canvas.Stroke(2, colour, strength * near * near);
    }
}

/// Sparks that rise around the scroll. At time 1 each has taken the place of the next one.
void DrawSparks(Canvas& canvas, Rgb colour, double time, double strength) {
    constexpr int kTracks = 13, kOnTrack = 3;
    for (int track = 0; track < kTracks; track++) {
        for (int spark = 0; spark < kOnTrack; spark++) {
            // Sparks of a track are a third of the way apart, and time 1 moves them by a third: on
            // track 0 the first goes from 0 to 1/3, where the second began. So the animation
            // repeats without a jump.
            const double way = std::fmod((spark + time + track * 0.618) / kOnTrack, 1.);
            // Multiples of this fraction spread the tracks evenly over the width without a visible
            // order.
            const double x = 14 + (kWidth - 28) * std::fmod(track * 0.381966, 1.) + 6 * std::sin(way * 9 + track);
            const double y = kHeight - 16 - way * (kHeight - 40), size = 2 + track % 3;
            // Zero at both ends of the way, which hides the leap from the top back to the bottom.
            const double alpha = strength * std::sin(way * std::numbers::pi);
            canvas.Glow(x, y, size * 2.6, colour, alpha);
            canvas.Glow(x, y, size, kGoldLight, alpha);
        }
    }
}

engine::Bytes MakeSprite(const Canvas& scroll, Rgb colour, Kind kind, int lift) {
    // The lift lengthens the canvas at its lower end only; the frame keeps its distance from the
    // upper edge.
    SprWriter sprite(kCanvasWidth, kCanvasHeight + lift);
    sprite.head.interval = kind == Kind::Selecting ? 70 : 100;
    const int frames = kind == Kind::Unselected ? 2 : 8;
    for (int frame = 0; frame < frames; frame++) {
        Canvas canvas(kWidth, kHeight);
        // Time stops at 7/8 in eight frames, because 1 would show the first frame's sparks again.
        const double time = frame / double(frames), pulse = std::sin(time * std::numbers::pi);
        // Selected swells from 0.75 to 0.9 and back; Selecting climbs from 0.3 to 0.91 in its last
        // frame. Unselected has no light, and its two frames are alike, as nothing in them depends
        // on time.
        const double light = kind == Kind::Unselected ? 0
                             : kind == Kind::Selected ? 0.75 + 0.15 * pulse
                                                      : 0.3 + 0.7 * time;
        DrawAura(canvas, Mix(colour, kGoldLight, 0.4), light);
        canvas.Place(scroll, 0, 0);
        if (kind == Kind::Unselected) {  // stands back in the shade
            // This operator paints only where the frame already has something, so the empty space
            // around the scroll stays clear. Each frame has a new canvas, so it need not be set
            // back.
            cairo_set_operator(canvas.pen(), CAIRO_OPERATOR_ATOP);
            cairo_rectangle(canvas.pen(), 0, 0, kWidth, kHeight);
            canvas.Fill(kNight, 0.34);
        } else {
            DrawSparks(canvas, colour, time, kind == Kind::Selecting ? 1 : 0.85);
        }
        if (kind == Kind::Selecting) {  // a flash runs over the scroll
            cairo_set_operator(canvas.pen(), CAIRO_OPERATOR_ATOP);
            // The middle of the flash rises from 387, below the frame, to -13, above it, and is
            // strongest halfway.
            canvas.Glow(kWidth / 2., kHeight * (1.1 - 1.3 * time), 190, Hex(0xfff6dc), 0.85 * pulse, 0.45);
        }
        // Puts the frame at 292, 16, so that its lower edge meets the top of the bar at 368.
        sprite.AddFrame(canvas.Picture().rgba, kWidth, kHeight, (kCanvasWidth - kWidth) / 2,
                        kCanvasHeight - kBarHeight - kHeight);
    }
    return sprite.Finish();
}

}  // namespace

void MakeRoles(WorldFiles& files, int series) {
    // The series is an index into the table and must be from 0 to 4.
    const SeriesArt& art = kSeries[static_cast<size_t>(series)];
    for (const int sex : {0, 1}) {
        // Painted once for each sex and reused in all 18 frames of its three sprites.
        Canvas scroll(kWidth, kHeight);
        DrawScroll(scroll, art, sex);
        const int lift = art.word == "shui" && sex == 0 ? 60 : 0;  // scenes draw this one so much lower
        // The number of the kind goes into the file name, so the order of the enumeration matters.
        for (const Kind kind : {Kind::Selected, Kind::Selecting, Kind::Unselected})
            files.Pack("roles_" + art.word + ".pak",
                       "\\spr\\ui3\\loginui\\saverole\\role_" + art.word + (sex ? "_girl_" : "_man_") +
                           std::to_string(static_cast<int>(kind)) + ".spr",
                       MakeSprite(scroll, art.colour, kind, lift));
    }
}
