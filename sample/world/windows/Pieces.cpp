// The input box, the settings window, and the small buttons that several windows share.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <utility>

namespace {

constexpr char kPack[] = "pieces.pak";

// --- The input box. One form's field begins at its left edge and the other's is centred, so the band runs right across ---

void MakeInputBox(WorldFiles& files) {
    Canvas box(160, 104);
    DrawSmallBoard(box, {0, 0, 160, 104});
    cairo_rectangle(box.pen(), 1.6, 41, 156.8, 26);
    box.Fill(kNight);
    for (const double y : {40.5, 67.5}) {
        cairo_move_to(box.pen(), 1, y);
        cairo_line_to(box.pen(), 159, y);
    }
    box.Stroke(1, kGold, 0.75);
    files.Pack(kPack, "\\ui\\spr\\askclient.spr", Sprite({&box}));
}

void MakeSmallButtons(WorldFiles& files) {
    files.Pack(kPack, "\\ui\\task\\btn_confirm_small.spr", ButtonSprite(48, 22, "Đồng ý", 11));
    files.Pack(kPack, "\\ui\\task\\btn_cancel_small.spr", ButtonSprite(48, 22, "Hủy", 11));
}

// --- The settings. The client writes all words, and puts the thumbs on the slots ---

void MakeSettingsFrame(WorldFiles& files) {
    constexpr int kWidth = 350, kHeight = 281;
    Canvas frame(kWidth, kHeight);
    DrawBoard(frame, {0, 0, kWidth, kHeight}, 1);
    for (const double x : {92., 258.}) DrawFlourish(frame, x, 21, 40);
    for (const double y : {228., 202., 176., 150.}) DrawField(frame, {106, kHeight - y - 4, 226, 8});
    // A tick is nearer to the next caption than to its own: a plate holds each pair together.
    for (const double x : {64., 175., 286.})
        for (const double y : {120., 94., 68.}) frame.Rounded({x - 54, kHeight - y - 11, 106, 22}, 4);
    frame.Fill(kGold, 0.2);

    const Box close{120, kHeight - 46, 110, 28};  // light, for its dark caption
    frame.Rounded(close, 6);
    frame.FillDown(close.y, close.Bottom(), kGoldLight, kGold);
    frame.Rounded(close.Inset(0.5), 6);
    frame.Stroke(1.2, kGoldDark);
    files.Package("ui/spr/option_style_a.png", frame.Png());
}

void MakeSettingsControls(WorldFiles& files) {
    Canvas thumb(14, 20);
    thumb.Rounded({1, 1, 12, 18}, 3.5);
    thumb.FillDown(1, 19, kGoldLight, kGold);
    thumb.Rounded({1, 1, 12, 18}, 3.5);
    thumb.Stroke(1.2, kNight);
    thumb.Rounded({6, 5, 2, 10}, 1);
    thumb.Fill(kSeal);
    files.Pack(kPack, "\\spr\\ui3\\thanhkeo.spr", Sprite({&thumb}));

    Canvas empty(16, 16), ticked(16, 16);
    for (Canvas* const box : {&empty, &ticked}) DrawField(*box, {0, 0, 16, 16});
    for (const auto& [x, y] : {std::pair{3.5, 8.}, {7., 11.5}, {12.5, 4.}}) cairo_line_to(ticked.pen(), x, y);
    ticked.Stroke(2.4, kGoldLight);
    files.Pack(kPack, "\\spr\\ui3\\checkbox.spr", Sprite({&empty, &ticked}));
}

/// Its two looks lie side by side.
void MakePlusButton(WorldFiles& files) {
    Canvas looks(48, 24);
    for (const double left : {0., 24.}) {
        const bool pressed = left > 0;
        DrawButton(looks, {left + 1, 1, 22, 23}, "", 12, pressed ? ButtonLook::Pressed : ButtonLook::Normal);
        const double x = left + 12, y = pressed ? 13.5 : 11.5;
        cairo_rectangle(looks.pen(), x - 6, y - 1.5, 12, 3);
        cairo_rectangle(looks.pen(), x - 1.5, y - 6, 3, 12);
        looks.Fill(kGoldLight);
    }
    files.Package("ui/state/plus_two_frames.png", looks.Png());
}

/// Above and below the tooltip of a linked item, stretched to its width.
void MakeTooltipBorder(WorldFiles& files) {
    constexpr int kWidth = 400, kHeight = 6;
    Canvas strip(kWidth, kHeight);
    strip.Rounded({0, 0, kWidth, kHeight}, 2);
    strip.FillDown(0, kHeight, kGoldLight, kGoldDark);
    strip.Rounded({4, 2, kWidth - 8, 2}, 1);
    strip.Fill(kLacquer);
    files.Package("ui/spr/border_tooltip.png", strip.Png());
}

}  // namespace

void MakeWindowPieces(WorldFiles& files) {
    MakeInputBox(files);
    MakeSmallButtons(files);
    MakeSettingsFrame(files);
    MakeSettingsControls(files);
    MakePlusButton(files);
    MakeTooltipBorder(files);
}
