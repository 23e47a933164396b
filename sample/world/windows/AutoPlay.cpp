// The pictures of the assistant's window. The client writes all words, and stretches all but panel, check boxes and arrow.

#include "sample/world/Contents.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

namespace {

constexpr int kSide = 48;  // of a picture that is stretched by its middle third
constexpr Box kWhole{0, 0, kSide, kSide};

void AddSkin(WorldFiles& files, const std::string& name, const Canvas& picture) {
    files.Package("ui/auto/style_a/" + name + ".png", picture.Png());
}

void MakePanel(WorldFiles& files) {
    constexpr int kWidth = 1328, kHeight = 800;
    Canvas panel(kWidth, kHeight);
    constexpr double kBolder = 1.2;  // it is shown small; any bolder, and its frets would run under the close button
    cairo_save(panel.pen());
    cairo_scale(panel.pen(), kBolder, kBolder);
    DrawBoard(panel, {0, 0, kWidth / kBolder, kHeight / kBolder}, 1);
    for (const double x : {384., 944.}) DrawFlourish(panel, x / kBolder, 40 / kBolder, 80);
    cairo_restore(panel.pen());

    const Box page{281, 84, 1017, 628};
    panel.Rounded(page, 6);
    panel.Fill(kNight, 0.45);
    panel.Rounded(page, 6);
    panel.Stroke(1.5, kGold, 0.6);
    files.Package("ui/auto/panel.png", panel.Png());
}

void MakePlate(WorldFiles& files, const std::string& name, Rgb top, Rgb bottom, Rgb line) {
    Canvas plate(kSide, kSide);
    plate.Rounded(kWhole.Inset(1), 7);
    plate.FillDown(0, kSide, top, bottom);
    plate.Rounded(kWhole.Inset(1.2), 7);
    plate.Stroke(2, line);
    AddSkin(files, name, plate);
}

void MakeSkinButtons(WorldFiles& files) {
    MakePlate(files, "tab", Hex(0x4a251c), Hex(0x28130f), Mix(kGoldDark, kGold, 0.4));
    MakePlate(files, "tab_pressed", Hex(0x28130f), Hex(0x6a3020), kGold);
    MakePlate(files, "tab_active", Hex(0xa3372a), Hex(0x5a1710), kGoldLight);
    MakePlate(files, "start", Hex(0x4f8f42), Hex(0x1f4a1c), kGoldLight);
    MakePlate(files, "start_pressed", Hex(0x1f4a1c), Hex(0x386c30), kGold);
    for (const bool pressed : {false, true}) {
        Canvas button(kSide, kSide);
        DrawButton(button, kWhole, "", 12, pressed ? ButtonLook::Pressed : ButtonLook::Normal);
        AddSkin(files, pressed ? "gold_pressed" : "gold", button);
    }
}

void MakeFields(WorldFiles& files) {
    Canvas input(kSide, kSide);
    DrawField(input, kWhole);
    AddSkin(files, "input", input);

    // Behind the texts of other windows' edit boxes as it is; the rows of this one tint it, so it may not be too dark.
    Canvas row(24, 24);
    row.Rounded({0, 0, 24, 24}, 4);
    row.Fill(Hex(0x75624e));
    row.Rounded({0.75, 0.75, 22.5, 22.5}, 3.5);
    row.Stroke(1.5, kGoldLight);
    files.Package("ui/editbg.png", row.Png());

    Canvas empty(32, 32), ticked(32, 32);
    for (Canvas* const box : {&empty, &ticked}) DrawField(*box, {0, 0, 32, 32});
    for (const auto& [x, y] : {std::pair{7., 16.}, {14., 23.}, {25., 8.}}) cairo_line_to(ticked.pen(), x, y);
    ticked.Stroke(4.4, kGoldLight);
    AddSkin(files, "checkbox_off", empty);
    AddSkin(files, "checkbox_on", ticked);

    Canvas arrow(22, 16);
    for (const auto& [x, y] : {std::pair{1., 2.}, {21., 2.}, {11., 15.}}) cairo_line_to(arrow.pen(), x, y);
    arrow.FillDown(0, 16, kGoldLight, kGold);
    files.Package("ui/auto/open_list.png", arrow.Png());
}

}  // namespace

void MakeAutoPlayPictures(WorldFiles& files) {
    MakePanel(files);
    MakeSkinButtons(files);
    MakeFields(files);
}
