// What leads into the game, and the stick.

#include "sample/world/Contents.h"
#include "sample/world/Landscape.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <numbers>

static constexpr double kTurn = 2 * std::numbers::pi;

static void MakeLoadingPicture(WorldFiles& files) {
    constexpr int kWidth = 1920, kHeight = 1080;
    Canvas canvas(kWidth, kHeight);
    DrawLandscape(canvas, {.seed = 64,
                           .sky = Hex(0x24465e),
                           .horizon = Hex(0xf0c896),
                           .far = Hex(0x7f9598),
                           .near = Hex(0x172c30),
                           .light = Hex(0xffeec2),
                           .lightX = 0.2,
                           .lightY = 0.3,
                           .waterline = 0.68,
                           .boats = true});
    cairo_rectangle(canvas.pen(), 0, kHeight * 0.7, kWidth, kHeight * 0.3);  // under the bar and its texts
    canvas.FillDown(kHeight * 0.7, kHeight * 0.92, kNight, kNight, 0, 0.75);
    canvas.Glow(kWidth * 0.5, kHeight * 0.22, 460, kNight, 0.45, 0.35);
    DrawGoldText(canvas, "Bước vào giang hồ", kWidth * 0.5, kHeight * 0.22, 84);  // above where a box would lie
    files.Package("transence.png", canvas.Jpeg());  // read by content, whatever the name says
}

/// Either of the two may lie over the other, so the frame is nearly clear inside.
static void MakeLoadingBar(WorldFiles& files) {
    constexpr int kWidth = 700, kHeight = 7;
    Canvas frame(kWidth, kHeight), fill(kWidth, kHeight);
    cairo_rectangle(frame.pen(), 0, 0, kWidth, kHeight);
    frame.Fill(kNight, 0.3);
    cairo_rectangle(frame.pen(), 0.5, 0.5, kWidth - 1, kHeight - 1);
    frame.Stroke(1, kGold);
    cairo_rectangle(fill.pen(), 1, 1, kWidth - 2, kHeight - 2);
    fill.FillDown(1, kHeight - 1, kGoldLight, Hex(0xd2512f));
    files.Package("loadingStart.png", frame.Png());
    files.Package("loadingEnd.png", fill.Png());
}

static void Circle(Canvas& canvas, double radius) {
    cairo_new_sub_path(canvas.pen());
    cairo_arc(canvas.pen(), canvas.Width() / 2., canvas.Height() / 2., radius, 0, kTurn);
}

/// Arrowheads that point away from the middle, evenly spread.
static void DrawArrows(Canvas& canvas, int count, double radius, double size, double alpha) {
    cairo_t* const pen = canvas.pen();
    for (int arrow = 0; arrow < count; arrow++) {
        cairo_save(pen);
        cairo_translate(pen, canvas.Width() / 2., canvas.Height() / 2.);
        cairo_rotate(pen, arrow * kTurn / count);
        cairo_move_to(pen, radius + size, 0);
        cairo_line_to(pen, radius - size / 3, size);
        cairo_line_to(pen, radius, 0);
        cairo_line_to(pen, radius - size / 3, -size);
        cairo_close_path(pen);
        cairo_restore(pen);
    }
    canvas.Fill(kGoldLight, alpha);
}

/// Both pictures turn with the finger, so neither has an upper side. The world shows through the base, which on a
/// wide screen must stay below the tabs of the chat.
static void MakeStick(WorldFiles& files) {
    Canvas base(138, 138), knob(72, 72);
    Circle(base, 66);
    base.Fill(kNight, 0.38);
    Circle(base, 66);
    base.Stroke(5, kNight, 0.5);
    Circle(base, 66);
    base.Stroke(2.4, kGold, 0.9);
    Circle(base, 60);
    base.Stroke(1, kGold, 0.5);
    DrawArrows(base, 8, 47, 6.5, 0.7);
    files.Package("ui/joystick/back.png", base.Png());

    knob.Glow(36, 36, 36, kNight, 0.9);
    Circle(knob, 31);
    knob.Fill(Hex(0x5a1710));
    knob.Glow(36, 36, 31, Hex(0xc2452f), 0.9);
    Circle(knob, 30);
    knob.Stroke(3, kGold);
    Circle(knob, 25);
    knob.Stroke(1, kGoldLight, 0.55);
    DrawArrows(knob, 4, 13, 6, 0.95);
    files.Package("ui/joystick/control.png", knob.Png());
}

void MakeFramePictures(WorldFiles& files) {
    MakeLoadingPicture(files);
    MakeLoadingBar(files);
    MakeStick(files);
}
