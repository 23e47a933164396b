// The chat bar with its channels, the handles of the chat history, and the system menu.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <numbers>
#include <utility>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr char kPack[] = "chat.pak";

// The new sub-path keeps cairo from joining the arc to the last point by a line, so several
// circles can be gathered and filled at once.
void Circle(Canvas& canvas, double x, double y, double radius) {
    cairo_new_sub_path(canvas.pen());
    cairo_arc(canvas.pen(), x, y, radius, 0, kTurn);
}

// With no current point, cairo takes the first cairo_line_to as a move. The line is left open: a
// fill closes it by itself, a stroke does not.
void Line(Canvas& canvas, std::initializer_list<std::pair<double, double>> points) {
    cairo_new_sub_path(canvas.pen());
    for (const auto& [x, y] : points) cairo_line_to(canvas.pen(), x, y);
}

// --- The bar. Its fields and buttons lie where the client puts input box and touches ---

void DrawSmile(Canvas& canvas, double x, double y) {
    Circle(canvas, x, y, 11);
    canvas.FillDown(y - 11, y + 11, kGoldLight, kGold);
    // The circle is laid again because filling has used up the path.
    Circle(canvas, x, y, 11);
    canvas.Stroke(1, kNight, 0.8);
    for (const double side : {-4., 4.}) Circle(canvas, x + side, y - 3, 1.5);
    canvas.Fill(kInk);
    // From about 25 to 155 degrees, which is the lower side as y points down.
    cairo_arc(canvas.pen(), x, y + 0.5, 6, kTurn * 0.07, kTurn * 0.43);
    canvas.Stroke(1.6, kInk);
}

void MakeBar(WorldFiles& files) {
    Canvas bar(409, 66);
    const Box board{1, 25, 407, 48};  // it runs off the foot of the screen, and ends below the short list's last line
    bar.Rounded(board, 8);
    // The board would reach down to 73, but the canvas ends at 66, so the gradient ends there too
    // and the lower corners are cut off.
    bar.FillDown(board.y, 66, kLacquerLight, kLacquer, 0.94, 0.94);
    bar.Rounded(board, 8);
    bar.Stroke(2, kNight, 0.9);
    bar.Rounded(board.Inset(2), 6.5);
    bar.Stroke(1.4, kGold);
    for (const double x : {17., 24., 31.})  // a grip, by which it is dragged
        for (const double y : {36., 43., 50.}) Circle(bar, x, y, 1.6);
    bar.Fill(kGold, 0.8);
    DrawField(bar, {92, 31, 217, 23});
    DrawSmile(bar, 324, 42);
    DrawButton(bar, {343, 29, 58, 25}, "Gửi", 16, ButtonLook::Normal);
    bar.Rounded({23, 55, 343, 10}, 2);  // the groove of the experience bar: light, for its dark green figures
    bar.Fill(kPaper);
    files.Pack(kPack, "\\spr\\main_chat\\main_chatbox.spr", Sprite({&bar}));

    // One pixel smaller on each side than the groove of 343 by 10 in the bar; change the two
    // together.
    Canvas experience(341, 8);
    cairo_rectangle(experience.pen(), 0, 0, 341, 8);
    experience.FillDown(0, 8, Hex(0xffc23c), Hex(0xe08a1e));
    files.Pack(kPack, "\\ui\\chatlist\\expbar.spr", Sprite({&experience}));
}

// --- Channels: a seal with a sign, 32 pixels across ---

void Person(Canvas& canvas, double x, double y, double size) {
    // A head above the upper half of a circle. At size 6 the head ends 0.6 above `y` and the
    // shoulders begin 0.6 below it, so a gap parts them.
    Circle(canvas, x, y - size * 0.55, size * 0.45);
    cairo_new_sub_path(canvas.pen());
    cairo_arc(canvas.pen(), x, y + size, size * 0.9, kTurn / 2, kTurn);
    canvas.Fill(kPaper);
}

void Speech(Canvas& canvas) {
    canvas.Rounded({7, 9, 18, 12}, 4);
    canvas.Fill(kPaper);
    // The tail starts at 20, within the bubble that ends at 21, so no seam shows. It is filled
    // apart, since overlapping shapes in one path could cancel each other.
    Line(canvas, {{11, 20}, {10, 26}, {17, 20}});
    canvas.Fill(kPaper);
    for (const double x : {11.5, 16., 20.5}) Circle(canvas, x, 15, 1.4);
    canvas.Fill(kInk);
}

void Party(Canvas& canvas) {
    // The shoulders are 5.4 wide to each side and the middles 10 apart, so the two just overlap
    // and read as a group.
    Person(canvas, 11, 16, 6);
    Person(canvas, 21, 16, 6);
}

void Globe(Canvas& canvas) {
    Circle(canvas, 16, 16, 9);
    Line(canvas, {{7, 16}, {25, 16}});
    // A curve goes only three quarters of the way to its control points, so these meridians bulge
    // to 11.5 and 20.5. They join the circle and the equator in one stroke.
    for (const double bend : {10., 22.}) {
        cairo_move_to(canvas.pen(), 16, 7);
        cairo_curve_to(canvas.pen(), bend, 12, bend, 20, 16, 25);
    }
    canvas.Stroke(1.7, kPaper);
}

void Gate(Canvas& canvas) {
    Line(canvas, {{5.5, 14}, {12, 11}, {16, 6.5}, {20, 11}, {26.5, 14}});
    canvas.Fill(kPaper);
    // One outline for lintel and both posts, with the doorway from 13 to 19 left open at the foot.
    // It begins a pixel below the roof.
    Line(canvas, {{9, 24}, {9, 15}, {23, 15}, {23, 24}, {19, 24}, {19, 18}, {13, 18}, {13, 24}});
    canvas.Fill(kPaper);
}

void Banner(Canvas& canvas) {
    Line(canvas, {{11, 7}, {11, 26}});
    canvas.Stroke(2, kPaper);
    // The third point lies further in than its neighbours and cuts the notch in the flag's end.
    Line(canvas, {{11, 8}, {25, 9}, {21, 13.5}, {25, 18}, {11, 18}});
    canvas.Fill(kPaper);
}

void Swords(Canvas& canvas) {
    // For side 1 the blade runs from (24, 8) to (8, 24), and the guard crosses it squarely at
    // (11.25, 20.75). The other sword is its mirror image.
    for (const double side : {-1., 1.}) {
        Line(canvas, {{16 + side * 8, 8}, {16 - side * 8, 24}});
        Line(canvas, {{16 - side * 8, 17.5}, {16 - side * 1.5, 24}});
    }
    canvas.Stroke(2, kPaper);
}

void Letter(Canvas& canvas) {
    canvas.Rounded({7, 10, 18, 13}, 1.5);
    canvas.Fill(kPaper);
    Line(canvas, {{8, 11}, {16, 18}, {24, 11}});
    canvas.Stroke(1.4, kInk);
}

void Exclamation(Canvas& canvas) {
    Line(canvas, {{13.5, 7}, {18.5, 7}, {17.3, 19}, {14.7, 19}});
    Circle(canvas, 16, 23.3, 2.2);
    canvas.Fill(kPaper);
}

/// It fills the canvas.
void DrawSeal(Canvas& canvas, Rgb colour, void (*sign)(Canvas&)) {
    // Signs are drawn for a square of 32, and this fits them to any canvas: 25 pixels give a scale
    // of about 0.78. The scale stays on the pen, so a canvas can take only one seal.
    cairo_scale(canvas.pen(), canvas.Width() / 32., canvas.Height() / 32.);
    Circle(canvas, 16, 16, 15);
    canvas.FillDown(1, 31, colour, Mix(colour, kNight, 0.45));
    // With half its width of 1.8 the ring reaches 15.7, just inside the edge at 16.
    Circle(canvas, 16, 16, 14.8);
    canvas.Stroke(1.8, kGold);
    sign(canvas);
}

void MakeRowHead(WorldFiles& files, const std::string& path, Rgb colour, void (*sign)(Canvas&)) {
    Canvas head(25, 25);
    DrawSeal(head, colour, sign);
    files.Pack(kPack, path, Sprite({&head}));
}

void MakeChannels(WorldFiles& files) {
    const struct {
        std::string name, rowHead;
        Rgb colour;
        void (*sign)(Canvas&);
    } channels[] = {
        {"nearby", "near", kSeal, Speech},
        {"team", "team", Hex(0x33699c), Party},
        {"world", "world", Hex(0x6c8a24), Globe},
        {"city", "city", Hex(0x23857f), Gate},
        {"tong", "tong", Hex(0xa8661e), Banner},
        {"faction", "faction", Hex(0x2f7d3f), Swords},
        {"private", "friend", Hex(0x84398c), Letter},
    };
    // The button and the row's head have names of their own, as "private" and "friend" show, but
    // share colour and sign. The button's frames are normal, then pressed, which is lighter.
    for (const auto& [name, rowHead, colour, sign] : channels) {
        Canvas normal(32, 32), pressed(32, 32);
        DrawSeal(normal, colour, sign);
        DrawSeal(pressed, Mix(colour, kGoldLight, 0.4), sign);
        files.Pack(kPack, "\\ui\\chat\\" + name + ".spr", Sprite({&normal, &pressed}));
        MakeRowHead(files, "\\ui\\spr\\main_chat\\" + rowHead + "_image.spr", colour, sign);
    }
    // These two have a row's head but no button, so they are not in the table.
    for (const char* path : {"\\ui\\spr\\main_chat\\gm_image.spr", "\\update10\\spr\\ui3\\chat\\system.spr"})
        MakeRowHead(files, path, kGoldDark, Exclamation);
}

// --- The history ---

/// A small plate with arrowheads that point away from its middle: a quarter turn apart, counted from the right.
void MakeArrowPlate(WorldFiles& files, const std::string& name, std::initializer_list<int> quarters, double from) {
    Canvas plate(26, 26);
    plate.Rounded({1, 1, 24, 24}, 5);
    plate.FillDown(1, 25, kLacquerLight, kLacquer, 0.95, 0.95);
    plate.Rounded({1.5, 1.5, 23, 23}, 4.5);
    plate.Stroke(1.2, kGold);
    cairo_translate(plate.pen(), 13, 13);
    for (const int quarter : quarters) {
        // From 4.5 the size is 3.5 and the tip ends at 8, which leaves the middle free for four
        // arrows. From -3 the size is 6 and the tip ends at 3, so a single arrow sits centred.
        const double size = 9 - std::abs(from) - (from < 0 ? 0 : 1);
        cairo_save(plate.pen());
        cairo_rotate(plate.pen(), quarter * kTurn / 4);
        Line(plate, {{from, -size}, {from + size, 0}, {from, size}});
        // The points already laid keep their turn; restoring only stops it from adding to the next
        // arrow's.
        cairo_restore(plate.pen());
        plate.Fill(kGoldLight);
    }
    files.Pack(kPack, "\\ui\\spr\\main_chat\\" + name + ".spr", Sprite({&plate}));
}

// --- The system menu ---

void MakeSystemMenu(WorldFiles& files) {
    constexpr int kWidth = 200, kHeight = 46;
    const std::pair<std::string, const char*> buttons[] = {{"thoatgame", "Thoát trò chơi"},
                                                           {"tuychon", "Tùy chọn"},
                                                           {"uythac", "Ủy thác rời mạng"},
                                                           {"trolai", "Trở lại"}};
    for (const auto& [name, caption] : buttons) {
        // Both frames have the same size and order as the channel buttons' pair: normal first,
        // then pressed.
        Canvas normal(kWidth, kHeight), pressed(kWidth, kHeight);
        DrawButton(normal, {0, 0, kWidth, kHeight}, caption, 19, ButtonLook::Normal);
        DrawButton(pressed, {0, 0, kWidth, kHeight}, caption, 19, ButtonLook::Pressed);
        files.Pack(kPack, "\\spr\\ui3\\" + name + ".spr", Sprite({&normal, &pressed}));
    }
}

}  // namespace

void MakeChatPictures(WorldFiles& files) {
    MakeBar(files);
    MakeChannels(files);
    MakeArrowPlate(files, "moveimg", {0, 1, 2, 3}, 4.5);
    // Quarters run clockwise from the right, so 3 points up and 1 down.
    MakeArrowPlate(files, "sysroom_up", {3}, -3);
    MakeArrowPlate(files, "sysroom_down", {1}, -3);
    MakeSystemMenu(files);
}
