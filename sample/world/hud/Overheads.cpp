// What stands over the heads of the characters.

#include "base/common/Formatter.h"
#include "base/file/SprWriter.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/hud/Medallions.h"

#include <cmath>
#include <numbers>

static constexpr double kTurn = 2 * std::numbers::pi;
static const std::string kPack = "overheads.pak";

// After a new sub-path the first line_to only sets the starting point. The path stays open: a fill
// closes it by itself, a stroke does not.
static void Path(Canvas& canvas, std::initializer_list<std::pair<double, double>> points) {
    cairo_new_sub_path(canvas.pen());
    for (const auto& [x, y] : points) cairo_line_to(canvas.pen(), x, y);
}

/// The fill lies exactly over the ground, whose dark edge shows above and below it.
static void MakeLifeBars(WorldFiles& files) {
    constexpr int kWidth = 40, kHeight = 4;
    constexpr std::pair<const char*, uint32_t> kFills[] = {
        {"normal", 0x3fd84a}, {"deathmatch", 0xf5c92e}, {"tusha", 0xf0382a}, {"pk", 0xff8a2a}, {"killer", 0xe65ad8},
    };
    for (const auto& [name, colour] : kFills) {
        Canvas fill(kWidth, kHeight);
        // Covers 0.4 to 3.4 of the height of 4, which leaves 0.4 of the ground visible above and
        // 0.6 below.
        cairo_rectangle(fill.pen(), 0, 0.4, kWidth, kHeight - 1);
        fill.FillDown(0, kHeight, Mix(Hex(colour), kPaper, 0.3), Hex(colour));
        files.Package(t_sprintf("ui/state/life_%s.png", name), fill.Png());
    }
    Canvas ground(kWidth, kHeight);
    cairo_rectangle(ground.pen(), 0, 0, kWidth, kHeight);
    ground.Fill(kNight, 0.85);
    files.Package("ui/state/life_bg.png", ground.Png());
}

/// The free edge keeps a badge clear of the name beside it.
static void MakeSeriesBadges(WorldFiles& files) {
    constexpr int kSize = 60;
    constexpr double kMiddle = kSize / 2.;
    // The position in this list becomes the number in the file name, from he_0 to he_4, so the
    // order must not change.
    constexpr std::pair<const char*, Rgb> kSeries[] = {
        {"金", kMetal}, {"木", kWood}, {"水", kWater}, {"火", kFire}, {"土", kEarth},
    };
    for (int series = 0; const auto& [sign, colour] : kSeries) {
        Canvas badge(kSize, kSize);
        // A radius of 17.5 around 30 leaves 12.5 free on each side. The coloured disc on top is 2
        // smaller, and that difference is the dark edge.
        AddCircle(badge, kMiddle, kMiddle, 17.5);
        badge.Fill(kNight);
        AddCircle(badge, kMiddle, kMiddle, 15.5);
        badge.FillDown(kMiddle - 16, kMiddle + 16, Mix(colour, kPaper, 0.45), colour);
        badge.TextPath(sign, kMiddle, kMiddle, 23, Face::Brush);
        // Thickens the letter, as half of the pen lies outside its shape; the text drawn next
        // fills the inside.
        badge.Stroke(1, kNight);
        badge.Text(sign, kMiddle, kMiddle, 23, kNight, Face::Brush);
        files.Package(t_sprintf("ui/selnpc/he_%d.png", series++), badge.Png());
    }
}

/// A lacquered board that stretches between two rollers.
static void MakeStallSign(WorldFiles& files) {
    Canvas board(48, 22), roller(8, 28);
    cairo_rectangle(board.pen(), 0, 0, 48, 22);
    board.FillDown(0, 22, kLacquerLight, kLacquer, 0.92, 0.92);
    // Both edges go into one path and are stroked together. The pen of 2 around y 1 and 21 covers
    // exactly the first and last two rows.
    for (const double y : {1., 21.}) Path(board, {{0, y}, {48, y}});
    board.Stroke(2, kGold);
    // The gold pin takes the full height of 28. The red body drawn over it is 4 shorter, so the
    // pin shows for 2 at each end.
    roller.Rounded({2, 0, 4, 28}, 2);
    roller.Fill(kGoldLight);
    roller.Rounded({0, 2, 8, 24}, 2);
    roller.FillDown(2, 26, Hex(0xc2452f), Hex(0x6a1a12));
    files.Pack(kPack, "\\ui\\spr\\shopnameboxshadow.spr", Sprite({&board}));
    // One picture serves for both ends, as the roller is the same from either side.
    for (const char* end : {"\\ui\\spr\\logoshopname1.spr", "\\ui\\spr\\logoshopname2.spr"})
        files.Pack(kPack, end, Sprite({&roller}));
}

static void DrawPlate(Canvas& canvas, Rgb colour) {
    // Set in by 1, because half of the border's pen of 1.2 lies outside the box and would be cut
    // off at the edge of the canvas.
    const Box box = Box{0, 0, double(canvas.Width()), double(canvas.Height())}.Inset(1);
    // Half the height as corner radius makes the ends half circles; a canvas of 18 by 18 gets a
    // disc. The outline is built again below, since the fill has used it up.
    canvas.Rounded(box, box.h / 2);
    canvas.Fill(colour, 0.88);
    canvas.Rounded(box, box.h / 2);
    canvas.Stroke(1.2, kGold);
}

static void MakeMarks(WorldFiles& files) {
    Canvas master(38, 20), sits(18, 18), rides(18, 18);
    DrawPlate(master, kSeal);
    DrawGoldText(master, "GM", 19, 10, 13);
    files.Pack(kPack, "\\spr\\gm\\gm01.spr", Sprite({&master}));

    DrawPlate(sits, kLacquer);
    AddCircle(sits, 9, 5.3, 1.9);
    // Body and head are filled together. They overlap a little, from 7 to 7.2, and wind the same
    // way, so no hole appears there.
    Path(sits, {{9, 7}, {14, 13.5}, {4, 13.5}});
    sits.Fill(kGoldLight);
    files.Pack(kPack, "\\spr\\ui3\\npc\\actionicon_sit.spr", Sprite({&sits}));

    DrawPlate(rides, kLacquer);
    // cairo_arc adds a full turn when the end lies before the start: this runs from 0.36 to 1.14
    // of a turn. The gap of 0.22 is centred on a quarter turn, which points down.
    cairo_arc(rides.pen(), 9, 8.5, 4, kTurn * 0.36, kTurn * 0.14);  // a horseshoe
    rides.Stroke(2.4, kGoldLight);
    files.Pack(kPack, "\\spr\\ui3\\npc\\actionicon_ridehorse.spr", Sprite({&rides}));
}

/// `draw` gets a phase that swings from -1 to 1.
static engine::Bytes Swinging(int width, int height, void (*draw)(Canvas&, double)) {
    constexpr int kFrames = 10;
    SprWriter sprite(width, height);
    sprite.head.interval = 110;
    for (int frame = 0; frame < kFrames; frame++) {
        Canvas canvas(width, height);
        // Frame 10 would equal frame 0, so the loop closes without a jump. The steps are 36
        // degrees: the phase starts at 0, peaks at about 0.95 in frames 2 and 3, and is back at 0
        // in frame 5.
        draw(canvas, std::sin(frame * kTurn / kFrames));
        sprite.AddFrame(canvas.Picture().rgba, width, height);
    }
    return sprite.Finish();
}

static void DrawFightMarker(Canvas& canvas, double phase) {
    // The share swings between 0.1 and 0.8 at most and so stays within 0 to 1 for any phase.
    DrawPlate(canvas, Mix(kLacquer, kSeal, 0.45 + phase * 0.35));
    DrawGoldText(canvas, "Tự động đánh", 60, 11, 13);
}

static void DrawPhoenix(Canvas& canvas, double phase) {
    // As y runs down, a positive phase lowers the wings: their tips go from 2 to 8 at most, within
    // the canvas of 30. The points near the body do not move.
    const double lift = phase * 3;
    canvas.Glow(28, 15, 15, kFire, 0.6);
    // Mirrors one half around x 28. The halves meet there but do not overlap, so it does no harm
    // that they wind in opposite ways when filled together.
    for (const double side : {-1., 1.})
        Path(canvas, {{28, 12},
                      {28 + side * 26, 5 + lift},
                      {28 + side * 18, 12 + lift},
                      {28 + side * 21, 14 + lift},
                      {28 + side * 5, 18},
                      {28 + side * 7, 28},
                      {28, 23}});
    canvas.FillDown(4, 26, kGoldLight, kFire);
    AddCircle(canvas, 28, 9, 3);
    canvas.Fill(kGoldLight);
}

/// A bitmap font: the letters side by side in one picture, and the text file that says where.
static void MakeNumberFont(WorldFiles& files, const std::string& name, Rgb top, Rgb bottom) {
    // The place in this text gives the cell: '2' is third and starts at x 32. The picture grows
    // with the text, here 13 cells of 16, which makes 208.
    constexpr std::string_view kLetters = "0123456789-+/";
    constexpr int kCell = 16, kLine = 20, kAdvance = 11;
    Canvas picture(kCell * int(kLetters.size()), kLine);
    std::string text = t_sprintf("common lineHeight=%d\npage id=0 file=\"%s.png\"\n", kLine, name.c_str());
    cairo_set_line_join(picture.pen(), CAIRO_LINE_JOIN_ROUND);
    for (int left = 0; const char letter : kLetters) {
        // The view has a length of 1 because a single char has no terminating zero.
        picture.TextPath({&letter, 1}, left + kCell / 2., kLine / 2., 18);
        picture.Stroke(3, kNight);
        // Built a second time, as the stroke has used up the path. The fill covers the inner half
        // of the outline and leaves 1.5 around the letter.
        picture.TextPath({&letter, 1}, left + kCell / 2., kLine / 2., 18);
        picture.FillDown(3, kLine - 4, top, bottom);
        // The id is the character code, 48 for '0'. Cells are wider than the advance to hold the
        // outline, so neighbours overlap by 5 when set; the offset, -5 / 2 cut to -2, moves the
        // cell back to keep the letter about centred.
        text += t_sprintf("char id=%d x=%d y=0 width=%d height=%d xoffset=%d yoffset=0 xadvance=%d\n", letter, left,
                          kCell, kLine, (kAdvance - kCell) / 2, kAdvance);
        left += kCell;
    }
    // The page line of the text file names this picture, so both must keep the same name and
    // folder.
    files.Package("fonts/" + name + ".png", picture.Png());
    files.Package("fonts/" + name + ".fnt", {text.begin(), text.end()});
}

void MakeOverheadPictures(WorldFiles& files) {
    MakeLifeBars(files);
    MakeSeriesBadges(files);
    MakeStallSign(files);
    MakeMarks(files);
    // These sizes belong to the fixed coordinates in the drawing functions: 60, 11 is the middle
    // of 120 by 22, and the phoenix has its axis at 28 of 56.
    files.Pack(kPack, "\\ui\\auto\\state_autofight.spr", Swinging(120, 22, DrawFightMarker));
    files.Pack(kPack, "\\spr\\skill\\others\\totempole_phoenix.spr", Swinging(56, 30, DrawPhoenix));
    MakeNumberFont(files, "number_16_r", Hex(0xffa070), Hex(0xff2a1e));
    MakeNumberFont(files, "number_16_w", Hex(0xffffff), kPaper);
}
