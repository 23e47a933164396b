// The skins of the wager game. The client stretches them without smoothing, so their lines are broad and their areas plain.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <numbers>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

void AddSkin(WorldFiles& files, const std::string& name, std::initializer_list<const Canvas*> frames) {
    files.Pack("trade.pak", "\\spr\\ui3\\ott\\" + name + ".spr", Sprite(frames));
}

void Fill(Canvas& canvas, Box box, Rgb from, Rgb to) {
    cairo_rectangle(canvas.pen(), box.x, box.y, box.w, box.h);
    canvas.FillDown(box.y, box.Bottom(), from, to);
}

/// The client cuts a panel's head, foot, sides and ground from it, and the strip on which the opponent's hand lies.
void MakeSheet(WorldFiles& files) {
    Canvas sheet(300, 566);
    Fill(sheet, {0, 0, 300, 566}, kGold, kGold);
    Fill(sheet, {2, 3, 296, 559}, kLacquer, kLacquer);
    Fill(sheet, {2, 3, 296, 33}, kLacquerLight, kLacquer);
    Fill(sheet, {12, 207, 276, 38}, Mix(kLacquerLight, kSeal, 0.3), kLacquer);
    AddSkin(files, "window", {&sheet});
}

void MakeControls(WorldFiles& files) {
    Canvas slot(24, 24);
    Fill(slot, {0, 0, 24, 24}, Mix(kGoldDark, kLacquer, 0.4), Mix(kGoldDark, kLacquer, 0.4));
    Fill(slot, {1, 1, 22, 22}, kNight, Mix(kNight, kLacquer, 0.6));
    AddSkin(files, "slot", {&slot});

    for (const auto& [name, colour] : {std::pair{"lock", kSeal}, std::pair{"cancel", kLacquerLight}}) {
        Canvas button(96, 22);
        Fill(button, {0, 0, 96, 22}, kGold, kGoldDark);
        Fill(button, {1, 1, 94, 20}, colour, Mix(colour, kNight, 0.55));
        AddSkin(files, name, {&button});
    }

    Canvas field(256, 22), active(256, 22);
    for (const auto& [canvas, rim] : {std::pair{&field, kGoldDark}, std::pair{&active, kGold}}) {
        Fill(*canvas, {0, 0, 256, 22}, rim, rim);
        Fill(*canvas, {2, 1, 252, 20}, kNight, kNight);
    }
    AddSkin(files, "input", {&field, &active, &field, &field});
}

// --- The three signs -------------------------------------------------------------------------------------------------

void DrawScissors(Canvas& canvas, Rgb colour) {
    for (const double side : {-1, 1}) {
        cairo_move_to(canvas.pen(), 32.5 + side * 11, 13);
        cairo_line_to(canvas.pen(), 32.5 - side * 6, 40);
        canvas.Stroke(5, colour);
        cairo_arc(canvas.pen(), 32.5 - side * 9, 45, 5.5, 0, kTurn);
        canvas.Stroke(3.5, colour);
    }
}

void DrawHammer(Canvas& canvas, Rgb colour) {
    canvas.Rounded({16, 16, 33, 15}, 3);
    canvas.Fill(colour);
    canvas.Rounded({29, 28, 7, 26}, 2.5);
    canvas.Fill(colour);
}

void DrawSack(Canvas& canvas, Rgb colour) {
    cairo_move_to(canvas.pen(), 27, 24);
    cairo_curve_to(canvas.pen(), 12, 36, 12, 52, 32.5, 52);
    cairo_curve_to(canvas.pen(), 53, 52, 53, 36, 38, 24);
    canvas.Fill(colour);
    for (const auto& [x, y] : {std::pair{27, 21}, {22, 12}, {43, 12}, {38, 21}}) cairo_line_to(canvas.pen(), x, y);
    canvas.Fill(colour);
}

struct SignLook {
    Rgb rim, ground, sign;
};

void DrawSign(Canvas& canvas, void (*draw)(Canvas&, Rgb), SignLook look) {
    cairo_arc(canvas.pen(), 32.5, 32.5, 31, 0, kTurn);
    canvas.Fill(look.rim);
    cairo_arc(canvas.pen(), 32.5, 32.5, 27.5, 0, kTurn);
    canvas.FillDown(5, 60, look.ground, Mix(look.ground, kNight, 0.5));
    draw(canvas, look.sign);
}

void MakeSign(WorldFiles& files, const std::string& name, void (*draw)(Canvas&, Rgb)) {
    Canvas plain(65, 65), chosen(65, 65), beaten(65, 65);
    DrawSign(plain, draw, {kGoldDark, kLacquerLight, kGold});
    DrawSign(chosen, draw, {kGoldLight, kSeal, Hex(0xfff6dc)});
    DrawSign(beaten, draw, {Hex(0x8a8580), Hex(0x3a3836), Hex(0xb8b4ae)});
    AddSkin(files, name, {&plain, &chosen, &beaten});
    AddSkin(files, name + "_selected", {&chosen});
    AddSkin(files, name + "_lose", {&beaten});
}

}  // namespace

void MakeWagerSkins(WorldFiles& files) {
    MakeSheet(files);
    MakeControls(files);
    MakeSign(files, "keo", DrawScissors);
    MakeSign(files, "bua", DrawHammer);
    MakeSign(files, "bao", DrawSack);
}
