// The bag, the money input, the quick-use bar, and what stands in for an item's picture.

#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <utility>

namespace {

// Draws the bag and its buttons, the money input, the quick-use bar, two small pictures that stand
// in for items, and the lights around a cell. MakeItemWindows runs the makers one by one, and no
// maker needs the result of another. What goes through Pack becomes a sprite in the file's pack,
// what goes through Package a PNG with a path of its own.
constexpr char kPack[] = "itemwindows.pak";

void MakeBag(WorldFiles& files) {
    Canvas bag(325, 624);
    DrawBoard(bag, {0, 0, 325, 624}, 1);
    DrawTitle(bag, "Hành trang", 162.5, 38, 22);
    // Six cells across and ten down end at 283 and 477, just above the first money field at 487.
    DrawGrid(bag, {37, 67, 41, 41}, 6, 10);
    for (const auto& [caption, y] : {std::pair{"Bạc", 498.}, std::pair{"Xu", 522.}}) {
        bag.Text(caption, 54, y, 15, kGoldLight);
        // Starting 11 above the caption's y centres the field of 22 on it. The rows are 24 apart,
        // which leaves 2 pixels between the fields.
        DrawField(bag, {74, y - 11, 214, 22});
    }
    files.Package("ui/item/ui_item.png", bag.Png());

    for (const auto& [name, look] :
         {std::pair{"normal", ButtonLook::Normal}, std::pair{"pressed", ButtonLook::Pressed}}) {
        Canvas button(104, 38);
        DrawButton(button, {7, 3, 90, 32}, "", 14, look);  // narrower than its place: the outer two clear the frame
        files.Package("ui/inventory/expand_" + std::string(name) + ".png", button.Png());
    }
}

void MakeMoneyInput(WorldFiles& files) {
    Canvas bar(120, 80);
    bar.Rounded({0, 0, 120, 80}, 6);
    bar.FillDown(0, 80, kLacquerLight, kLacquer);
    bar.Rounded({1, 1, 118, 78}, 5.5);
    bar.Stroke(1.4, kGold);
    DrawField(bar, {3, 17, 114, 26});
    files.Pack(kPack, Gbk("\\spr\\ui3\\特殊对话条\\输入文字条2.spr"), Sprite({&bar}));
}

void MakeQuickUseBar(WorldFiles& files) {
    Canvas bar(56, 187);
    // The steps are uneven, 68 and then 63, so the tops are listed and not worked out. The last
    // cell ends at 183 of 187.
    for (const double top : {0., 68., 131.}) DrawField(bar, {0, top, 52, 52});
    files.Package("ui/state/immediacybox.png", bar.Png());
}

void MakeStandIns(WorldFiles& files) {
    Canvas question(32, 32);
    DrawGoldText(question, "?", 16, 16, 28);
    files.Pack(kPack, Gbk("\\spr\\others\\问号.spr"), Sprite({&question}));

    Canvas scrap(32, 32);
    // Lays the outline anew for the fill and for the stroke, as each uses up the path. With no
    // current point, cairo takes the first line as a move, so the shape starts at its first
    // corner.
    const auto lump = [&] {
        for (const auto& [x, y] : {std::pair{3, 22}, {8, 11}, {14, 13}, {19, 6}, {28, 14}, {26, 25}, {13, 28}})
            cairo_line_to(scrap.pen(), x, y);
        cairo_close_path(scrap.pen());
    };
    lump();
    scrap.FillDown(6, 28, Hex(0x9a9590), Hex(0x5a3a28));
    lump();
    scrap.Stroke(1.2, kNight);
    // A crack across the lump, from one corner of its outline to another. It is left open, unlike
    // the outline.
    for (const auto& [x, y] : {std::pair{14, 13}, {17, 19}, {13, 23}, {13, 28}}) cairo_line_to(scrap.pen(), x, y);
    scrap.Stroke(1.2, kNight, 0.8);
    files.Pack(kPack, "\\spr\\item\\cucsat.spr", Sprite({&scrap}));
}

/// The lights that run around a cell.
void MakeTrails(WorldFiles& files) {
    const std::pair<std::string, Rgb> trails[] = {
        {"magenta", Hex(0xff9cff)}, {"yellow", Hex(0xfff2b0)}, {"white", Hex(0xffffff)}, {"green", Hex(0xb0ffb0)}};
    for (const auto& [name, colour] : trails) {
        Canvas trail(8, 8);
        cairo_rectangle(trail.pen(), 0, 0, 8, 8);
        trail.Fill(colour);
        files.Package("color/" + name + ".png", trail.Png());
    }
}

}  // namespace

void MakeItemWindows(WorldFiles& files) {
    MakeBag(files);
    MakeMoneyInput(files);
    MakeQuickUseBar(files);
    MakeStandIns(files);
    MakeTrails(files);
}
