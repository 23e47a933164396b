// The status bar, the target frame, and the skin of the action buttons.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

static const std::string kPack = "status.pak";

static void DrawPanel(Canvas& canvas, Box box) {
    canvas.Rounded(box, 6);
    canvas.FillDown(box.y, box.Bottom(), kLacquerLight, kLacquer, 0.9, 0.9);
    canvas.Rounded(box.Inset(0.6), 5.5);
    canvas.Stroke(1.2, kGold);
}

/// Around the place of a bar.
static void DrawGroove(Canvas& canvas, Box bar) {
    canvas.Rounded(bar.Inset(-1.5), 2);
    canvas.Fill(kGold, 0.8);
    canvas.Rounded(bar.Inset(-0.6), 1.2);
    canvas.Fill(kNight);
}

static engine::Bytes Fill(Rgb colour) {
    Canvas canvas(104, 10);
    cairo_rectangle(canvas.pen(), 0, 0, 104, 10);
    canvas.FillDown(2, 10, colour, Mix(colour, kNight, 0.45));
    cairo_rectangle(canvas.pen(), 0, 1, 104, 3);
    canvas.FillDown(1, 4, kPaper, kPaper, 0.45, 0.05);
    return canvas.Png();
}

static void MakeStatusBar(WorldFiles& files) {
    constexpr struct {
        const char* file;
        double left;
        uint32_t colour;
    } kBars[] = {
        {"statelife", 59, 0xe0382a},
        {"statemana", 169, 0x3a86ec},
        {"statestamina", 279, 0x52c046},
        {"exp", 389, 0xf0be3c},
    };
    Canvas frame(530, 32);
    DrawPanel(frame, {0, -8, 530, 40});  // it hangs from the edge of the screen
    for (const auto& [file, left, colour] : kBars) {
        DrawGroove(frame, {left, 3.5, 104, 10});
        files.Package("ui/spr/UiToolsControlBar/" + std::string(file) + ".png", Fill(Hex(colour)));
    }
    DrawGoldText(frame, "Cấp", 19, 9.5, 12);
    DrawFlourish(frame, 29, 24, 20);
    DrawGoldText(frame, "Hạng", 511, 23, 10.5);
    files.Pack(kPack, "\\ui\\spr\\uitoolscontrolbar\\maumana.spr", Sprite({&frame}));
}

/// The series badge lies on its left end.
static void MakeTargetFrame(WorldFiles& files) {
    Canvas frame(210, 54);
    DrawPanel(frame, {28, 9, 182, 40});
    DrawGroove(frame, {64, 31, 132, 8});
    cairo_arc(frame.pen(), 34, 34, 20, 0, 7);
    frame.Fill(kGold);
    files.Package("ui/rolestate00.png", frame.Png());
}

/// It is stretched between its corners; the caption is the client's.
static void MakeActionButton(WorldFiles& files) {
    files.Pack(kPack, "\\ui\\interaction\\button_a.spr", ButtonSprite(132, 48, "", 14));
}

void MakeStatusPictures(WorldFiles& files) {
    MakeStatusBar(files);
    MakeTargetFrame(files);
    MakeActionButton(files);
}
