// The skill window.

#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

namespace {

// Paints the skill window's frame with its grid of empty fields, a fallback icon, the mark of a
// selected skill and the close button. The icon and the mark share the size kIcon, so that one
// fits over the other; the four makers are otherwise independent.
constexpr char kPack[] = "skillwindow.pak";
constexpr int kIcon = 32;

/// The client puts the icons into the fields and their levels below them.
void MakeFrame(WorldFiles& files) {
    constexpr int kWidth = 390, kHeight = 350;
    Canvas frame(kWidth, kHeight);
    DrawBoard(frame, {0, 0, kWidth, kHeight}, 1);
    DrawGoldText(frame, "Võ công", kWidth / 2, 22, 17);
    for (const double x : {105., 285.}) DrawFlourish(frame, x, 22, 42);
    // Fields of 35 stand 37 apart across and 48 down, which leaves 13 under each row for the
    // levels. The last one ends at 376 across and 268 down.
    for (int row = 0; row < 5; row++)
        for (int column = 0; column < 10; column++) DrawField(frame, {8. + 37 * column, 41. + 48 * row, 35, 35});

    frame.Text("Chưa dùng", 45, kHeight - 47, 12, kPaper);
    // The field runs from 293 to 313, so its middle is 303, the height of the caption beside it.
    DrawField(frame, {78, kHeight - 57, 42, 20});
    DrawField(frame, {204, kHeight - 57, 174, 20});
    files.Pack(kPack, "\\ui\\skill\\skillbox.spr", Sprite({&frame}));
}

/// For a skill without an icon of its own: a spear.
void MakeDefaultIcon(WorldFiles& files) {
    Canvas icon(kIcon, kIcon);
    icon.Rounded({0, 0, kIcon, kIcon}, 3);
    icon.FillDown(0, kIcon, kLacquerLight, kLacquer);
    cairo_move_to(icon.pen(), 5, 27);
    cairo_line_to(icon.pen(), 21, 11);
    icon.Stroke(2, kGold);
    // The head is filled after the shaft, because the shaft ends at 21, 11, just inside the head.
    cairo_move_to(icon.pen(), 28, 4);
    cairo_line_to(icon.pen(), 23, 15);
    cairo_line_to(icon.pen(), 17, 9);
    icon.Fill(kPaper);
    files.Pack(kPack, Gbk("\\spr\\Ui\\技能图标\\枪法.spr"), Sprite({&icon}));
}

void MakeSelectionMask(WorldFiles& files) {
    Canvas mask(kIcon, kIcon);
    // A stroke of 2 along a path 1 inside the edge fills the outer 2 pixels exactly. The middle
    // stays clear, so the icon shows through.
    mask.Rounded({1, 1, kIcon - 2, kIcon - 2}, 2);
    mask.Stroke(2, kGoldLight);
    files.Package("sel_mask.png", mask.Png());
}

void MakeCloseButton(WorldFiles& files) {
    files.Pack(kPack, "\\ui\\item\\btn_close_big.spr", ButtonSprite(100, 28, "Đóng", 14));
}

}  // namespace

void MakeSkillWindow(WorldFiles& files) {
    MakeFrame(files);
    MakeDefaultIcon(files);
    MakeSelectionMask(files);
    MakeCloseButton(files);
}
