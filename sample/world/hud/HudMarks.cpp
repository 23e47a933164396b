// What the HUD shows beside its buttons: the settings of the skills, marks on the ground and on the small map.

#include "base/file/SprWriter.h"
#include "base/text/DamagedTexts.h"
#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/hud/Medallions.h"

#include <cmath>
#include <numbers>

static constexpr double kTurn = 2 * std::numbers::pi;

static void MakeSkillSettings(WorldFiles& files) {
    Canvas plate(128, 128);  // the client colours it
    AddCircle(plate, 64, 64, 63);
    plate.FillDown(0, 128, Hex(0xe8e8e8), Hex(0x707070));
    files.Package("ui/buttons/skill_backplate.png", plate.Png());

    Canvas main(108, 108);  // shows around the plate of the main skill
    AddCircle(main, 54, 54, 48);
    main.Fill(kNight, 0.8);
    DrawRim(main, 54, 54, 54, 9);
    files.Package("mainskillmix.png", main.Png());

    // It lies over the icon and reaches in to the edge of that icon's plate.
    Canvas ring(120, 120);
    AddCircle(ring, 60, 60, 47);
    ring.Stroke(9, kLacquer, 0.92);
    DrawRim(ring, 60, 60, 57, 8);
    files.Package("ui/circle.png", ring.Png());

    Canvas plus(76, 76);
    AddCircle(plus, 38, 38, 38);
    plus.Fill(kNight, 0.55);
    DrawSign(plus, {.lines = "M -7 0 L 7 0 M 0 -7 L 0 7", .lineWidth = 2.8}, 38, 38, 22);
    files.Package("ui/plus_button_50.png", plus.Png());
}

/// A ring of light that widens and fades behind a pressed button.
static void MakeGleam(WorldFiles& files) {
    constexpr int kFrames = 6, kSide = 128;
    for (int frame = 0; frame < kFrames; frame++) {
        const double radius = 40 + 3.4 * frame, strength = 1 - double(frame) / kFrames;
        Canvas canvas(kSide, kSide);
        for (const double width : {13., 8., 3.}) {
            AddCircle(canvas, kSide / 2., kSide / 2., radius);
            canvas.Stroke(width, width > 3 ? Hex(0xffc24a) : Hex(0xfff6d8), strength * (width > 3 ? 0.28 : 0.95));
        }
        files.Package("attack/attack_" + std::to_string(frame) + ".png", canvas.Png());
    }
}

/// Four arcs and four darts that lie on the ground, and so are half as high as wide. `turn` is a share of a quarter turn.
static void DrawGroundMark(Canvas& canvas, Rgb colour, double turn) {
    cairo_t* const pen = canvas.pen();
    const double radius = canvas.Width() / 2. - 6;
    cairo_translate(pen, canvas.Width() / 2., canvas.Height() / 2.);
    cairo_scale(pen, 1, 0.5);
    cairo_rotate(pen, turn * kTurn / 4);
    for (int quarter = 0; quarter < 4; quarter++) {
        for (const bool shadow : {true, false}) {
            cairo_arc(pen, 0, 0, radius, kTurn * 0.04, kTurn * 0.21);
            canvas.Stroke(shadow ? 6 : 3.2, shadow ? kNight : colour, shadow ? 0.4 : 1);
        }
        cairo_move_to(pen, radius - 8, 0);
        cairo_line_to(pen, radius + 4, 5);
        cairo_line_to(pen, radius + 4, -5);
        canvas.Fill(kGoldLight);
        cairo_rotate(pen, kTurn / 4);
    }
}

static void MakeGroundMarks(WorldFiles& files) {
    constexpr int kWidth = 76, kHeight = 38, kFrames = 12;
    constexpr Rgb kHostile = Hex(0xff4a2a), kAim = Hex(0x7fe8ff);
    SprWriter marker(kWidth, kHeight);
    marker.head.centreX = kWidth / 2;
    marker.head.centreY = kHeight / 2;
    for (int frame = 0; frame < kFrames; frame++) {
        Canvas canvas(kWidth, kHeight);
        DrawGroundMark(canvas, kHostile, double(frame) / kFrames);
        marker.AddFrame(canvas.Picture().rgba, kWidth, kHeight);
        if (frame == 0) files.Package("ui/target.png", canvas.Png());
    }
    files.Pack(kHudPack, "\\spr\\ui3\\world\\targetfoot.spr", marker.Finish());

    Canvas aim(64, 32);
    aim.Glow(32, 16, 26, kAim, 0.55, 0.5);
    DrawGroundMark(aim, kAim, 0);
    files.Package("ui/c.png", aim.Png());
}

static void MakeMapPictures(WorldFiles& files) {
    Canvas flag(10, 12);  // it stands on its lower left corner
    cairo_move_to(flag.pen(), 1, 0.5);
    cairo_line_to(flag.pen(), 10, 3.5);
    cairo_line_to(flag.pen(), 1, 7);
    flag.Fill(Hex(0xff3a22));
    cairo_rectangle(flag.pen(), 0, 0, 1.2, 12);
    flag.Fill(kGoldLight);
    files.Pack(kHudPack, Gbk("\\spr\\ui3\\小地图\\地图小旗帜.spr"), Sprite({&flag}));

    Canvas target(14, 14);
    DrawRim(target, 7, 7, 7, 3);
    AddCircle(target, 7, 7, 2.4);
    target.Fill(Hex(0xff3a22));
    files.Package("ui/minimap/target.png", target.Png());

    // For a map without a picture: a blank sheet with a compass rose.
    constexpr int kSide = 130;
    Canvas sheet(kSide, kSide);
    cairo_rectangle(sheet.pen(), 0, 0, kSide, kSide);
    sheet.FillDown(0, kSide, Mix(kPaper, kInk, 0.55), Mix(kPaper, kInk, 0.72));
    DrawSign(
        sheet,
        {.areas = "M 0 -10 L 2 -2 L 10 0 L 2 2 L 0 10 L -2 2 L -10 0 L -2 -2 Z", .lines = "O 0 0 6", .lineWidth = 0.5},
        kSide / 2., kSide / 2., 34);
    files.Package("map/default_vn.png", sheet.Png());
}

static void MakeHeadPicture(WorldFiles& files) {
    Canvas head(72, 72);
    DrawBoard(head, {0, 0, 72, 72});
    files.Package("ui/state/roleheadpic.png", head.Png());

    Canvas portrait(72, 72);
    DrawMedallion(portrait, {.areas = "O 0 -3 4 M -7.6 8 C -7.6 0 7.6 0 7.6 8 Z"}, kLacquerLight, 36, 36, 36);
    files.Package("ui/selnpc/0-0.png", portrait.Png());

    Canvas strip(68, 14);
    cairo_rectangle(strip.pen(), 0, 0, 68, 14);
    strip.Fill(kInk);
    files.Pack(kHudPack, std::string(DamagedTexts::kHeadPictureStrip), Sprite({&strip}));
}

void MakeHudMarks(WorldFiles& files) {
    MakeSkillSettings(files);
    MakeGleam(files);
    MakeGroundMarks(files);
    MakeMapPictures(files);
    MakeHeadPicture(files);
}
