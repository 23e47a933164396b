// The character sheet and that of another player. Their frames carry all captions and the empty boxes; the client writes only figures.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <algorithm>
#include <numbers>
#include <span>
#include <utility>

namespace {

// Paints the two character sheets, their buttons, the check box and the portrait. Most of the
// layout lies in tables: Line rows for captions with a figure, EquipBox rows for equipment.
// DrawLine and DrawBoxes turn these rows into pixels for both sheets, and both shrink a caption
// through FittingSize when it lacks room. Because the client puts its own figures onto the
// finished picture, a row has to agree with the place the client uses.
constexpr char kPack[] = "sheet.pak";
constexpr int kWidth = 600, kHeight = 520;

/// A caption, and the field around the figure that the client centres on `x`. `y` counts upward, as the client's does.
struct Line {
    const char* caption;
    // `left` is where the caption begins, while `x` is the middle of the field. The field's left
    // edge, x - fieldWidth / 2, must lie more than 3 beyond `left`, or the caption has no room.
    double left, x, y, fieldWidth;
};

// clang-format off
constexpr Line kLines[] = {
    {"Tên",            22, 175, 448, 210}, {"Danh hiệu",  22, 175, 428, 170},
    {"Phúc duyên",     22, 117, 408,  50}, {"Danh vọng", 152, 245, 408,  56},
    {"Đẳng cấp",       22, 117, 386,  50}, {"Xếp hạng",  152, 245, 386,  56},
    {"Sinh lực",      120, 226, 361, 100}, {"Nội lực",   120, 226, 342, 100},
    {"Thể lực",       120, 226, 321, 100}, {"Ngũ hành",  120, 226, 298, 100},
    {"Sức mạnh",       18,  99, 271,  38}, {"Thân pháp", 154, 239, 271,  38},
    {"Sinh khí",       18,  99, 240,  38}, {"Nội công",  154, 239, 240,  38},
    {"Kinh nghiệm",    18, 179, 215, 160},
    {"Lực tay trái",   18, 179, 196, 160},
    {"Lực tay phải",   18, 179, 175, 160},
    {"Chính xác",      18,  99, 146,  50}, {"Kháng ngoại", 142, 236, 146,  62},
    {"Né tránh",       18,  99, 126,  50}, {"Kháng băng", 142, 236, 126, 62},
    {"Di chuyển",      18,  99, 105,  50}, {"Kháng lôi", 142, 236, 105,  62},
    {"Tốc độ",         18,  99,  84,  50}, {"Kháng hỏa", 142, 236,  84,  62},
    {"Tiềm năng",      18,  99,  65,  38}, {"Kháng độc", 142, 236,  64,  62},
    {"PK",            502, 550, 421,  42},
};

/// In cells of 35, right of and below a point 55 below the frame's top.
struct EquipBox {
    const char* caption;
    int columns, rows;
    double x, y;
};
// Two rows may bear the same caption, as the two rings do; only their place differs.
constexpr EquipBox kBoxes[] = {
    {"Mặt", 1, 1, 14,  21}, {"Tay", 1, 2, 14,  71}, {"Nhẫn", 1, 1, 14, 150}, {"Nhẫn", 1, 1, 14, 190},
    {"Bội", 1, 2, 14, 237}, {"Choàng", 1, 1, 14, 339},
    {"Mũ",  2, 2, 89,  11}, {"Áo",  2, 3, 89,  94}, {"Đai",  2, 1, 89, 212}, {"Ngựa", 2, 3, 89, 266},
    {"Dây chuyền", 2, 1, 201, 60}, {"Vũ khí", 2, 4, 201, 106}, {"Giày", 2, 2, 201, 260},
    {"Ấn", 1, 1, 197, 339}, {"Sức", 1, 1, 241, 339},
};

constexpr int kViewWidth = 290, kViewHeight = 550;
constexpr Line kViewLines[] = {
    {"PK",       12, 66, 407, 36}, {"Chuyển sinh", 160, 248, 407, 50},
    {"Hạng",     12, 66, 389, 36}, {"Phúc duyên", 160, 248, 384, 50},
};
// The same pieces in the same cell sizes as in kBoxes, at other offsets. A piece whose size
// changes in one table needs the same change in the other to stay alike.
constexpr EquipBox kViewBoxes[] = {
    {"Mặt", 1, 1, 11, 148}, {"Tay", 1, 2, 11, 191}, {"Nhẫn", 1, 1, 11, 269}, {"Nhẫn", 1, 1, 11, 309},
    {"Bội", 1, 2, 11, 352}, {"Choàng", 1, 1, 11, 427},
    {"Mũ",  2, 2, 84,  92}, {"Áo",  2, 3, 84, 174}, {"Đai",  2, 1, 84, 292}, {"Ngựa", 2, 3, 84, 348},
    {"Dây chuyền", 2, 1, 196, 151}, {"Vũ khí", 2, 4, 196, 200}, {"Giày", 2, 2, 196, 349},
    {"Ấn", 1, 1, 191, 427}, {"Sức", 1, 1, 235, 427},
};
// clang-format on

/// The largest size, up to the usual one, in which a caption has room.
double FittingSize(Canvas& canvas, const char* caption, double room) {
    // Width is taken to grow in step with size, so one measurement at 11 is enough. A caption 55
    // wide with room for 44 gets 11 * 44 / 55 = 8.8; one with room to spare stays at 11. `room`
    // must be above zero, since the result shrinks with it.
    constexpr double kUsual = 11;
    return std::min(kUsual, kUsual * room / canvas.TextWidth(caption, kUsual));
}

void DrawLine(Canvas& frame, const Line& line) {
    // Turns the upward `y` into a downward one. In the sheet of 520, y = 448 lies 72 below the
    // top, and the field runs from 62 to 80, with 10 above that line and 8 below it.
    const Box field{line.x - line.fieldWidth / 2, frame.Height() - line.y - 10, line.fieldWidth, 18};
    DrawField(frame, field);
    // The 3 keeps a gap between caption and field. For the first row the field starts at 175 - 105
    // = 70, so the room is 70 - 22 - 3 = 45.
    const double size = FittingSize(frame, line.caption, field.x - line.left - 3);
    // Text is placed by its middle, so half the width is added to keep the caption's left edge on
    // `left`. The width is measured again because the size may have shrunk.
    frame.Text(line.caption, line.left + frame.TextWidth(line.caption, size) / 2, field.MiddleY(), size, kPaper);
}

void DrawBoxes(Canvas& frame, std::span<const EquipBox> boxes, std::pair<double, double> origin) {
    for (const auto& [caption, columns, rows, x, y] : boxes) {
        // The weapon box of kBoxes, with the origin 300, 55, lands at 501, 161 and measures 70 by
        // 140.
        const Box box{origin.first + x, origin.second + y, 35. * columns, 35. * rows};
        // The negative inset makes the field 1.5 larger on every side, so its rim lies outside the
        // cells.
        DrawField(frame, box.Inset(-1.5));
        frame.Text(caption, box.MiddleX(), box.MiddleY(), FittingSize(frame, caption, box.w - 3), kGold, Face::Title,
                   0.5);
    }
}

void MakeFrame(WorldFiles& files) {
    Canvas frame(kWidth, kHeight);
    DrawBoard(frame, {0, 0, kWidth, kHeight}, 1);
    DrawGoldText(frame, "Nhân vật", kWidth / 2., 30, 22);
    for (const double x : {170., 430.}) DrawFlourish(frame, x, 31, 60);
    cairo_move_to(frame.pen(), 297.5, 60);
    cairo_line_to(frame.pen(), 297.5, 468);
    frame.Stroke(1, kGold, 0.45);

    for (const Line& line : kLines) DrawLine(frame, line);
    // The equipment takes the right half, so its offsets count from the middle of the frame.
    DrawBoxes(frame, kBoxes, {kWidth / 2., 55});
    files.Pack(kPack, "\\ui\\rolestate\\rolestate.spr", Sprite({&frame}));
}

/// Name, rank, guild and rebirths stand in four fields beside the portrait. Men and women have the same frame.
void MakeViewFrame(WorldFiles& files) {
    Canvas frame(kViewWidth, kViewHeight);
    DrawBoard(frame, {0, 0, kViewWidth, kViewHeight}, 1);
    DrawGoldText(frame, "Trang bị", 86, 22, 15);
    // The steps of 21 leave 2 between fields 19 high: they begin at 34, 55, 76 and 97. The `34.`
    // makes the sum a double, as a braced Box refuses an int that is not constant.
    for (int line = 0; line < 4; line++) DrawField(frame, {14, 34. + 21 * line, 146, 19});
    // At 107 the words stand in the fourth field, which runs from 97 to 116.
    frame.Text("Trùng sinh", 46, 107, 11, kPaper);
    // DrawLine reads the height from the canvas, so the same upward count works in this taller
    // frame.
    for (const Line& line : kViewLines) DrawLine(frame, line);
    DrawBoxes(frame, kViewBoxes, {2, 53});
    files.Pack(kPack, "\\ui\\rolestate\\viewrolestate.spr", Sprite({&frame, &frame}));
}

void MakeSheetButtons(WorldFiles& files) {
    // The names carry their folder, since the last button lies outside `rolestate`.
    const std::pair<std::string, const char*> buttons[] = {{"rolestate\\btn_khoa", "Khóa"},
                                                           {"rolestate\\btn_dinh", "Đính"},
                                                           {"rolestate\\btn_thao", "Tháo"},
                                                           {"common\\btn_close_4", "Đóng"}};
    for (const auto& [name, caption] : buttons)
        files.Pack(kPack, "\\ui\\" + name + ".spr", ButtonSprite(84, 28, caption, 14));
}

void MakeCheckBox(WorldFiles& files) {
    // Only the empty look has a field. The tick is a bare stroke on a clear canvas, and the
    // disabled look a bare rim.
    Canvas empty(20, 20), tick(20, 20), disabled(20, 20);
    DrawField(empty, {0, 0, 20, 20});
    // With no current point, cairo_line_to acts as a move, so the first pair merely starts the
    // tick.
    for (const auto& [x, y] : {std::pair{4.5, 10.}, {8.5, 14.5}, {15.5, 5.}}) cairo_line_to(tick.pen(), x, y);
    tick.Stroke(2.8, kGoldLight);
    disabled.Rounded({1, 1, 18, 18}, 3);
    disabled.Stroke(1.2, kGoldDark);
    files.Pack(kPack, "\\ui\\common\\check_box_3.spr", Sprite({&empty, &tick, &disabled}));
}

/// One for everybody: a wanderer under a straw hat.
void MakePortrait(WorldFiles& files) {
    Canvas portrait(96, 96);
    cairo_t* const pen = portrait.pen();
    DrawField(portrait, {0, 0, 96, 96});
    portrait.Glow(48, 48, 46, kSeal, 0.9);
    // The figure is painted from back to front: shoulders, head, hat. The curve peaks at 64.5,
    // midway between its ends, which is why the shading starts at 64.
    cairo_move_to(pen, 14, 93);
    cairo_curve_to(pen, 16, 55, 80, 55, 82, 93);
    portrait.FillDown(64, 93, kGold, kGoldDark);
    cairo_arc(pen, 48, 47, 15, 0, 2 * std::numbers::pi);
    portrait.Fill(kPaper);
    // The hat comes last to cover the top of the head, which reaches up to 32. Filling closes the
    // triangle by itself.
    for (const auto& [x, y] : {std::pair{12, 43}, {48, 14}, {84, 43}}) cairo_line_to(pen, x, y);
    portrait.FillDown(14, 43, kGoldLight, kGold);
    files.Package("avatar/0.png", portrait.Png());
}

}  // namespace

void MakeSheetPictures(WorldFiles& files) {
    MakeFrame(files);
    MakeViewFrame(files);
    MakeSheetButtons(files);
    MakeCheckBox(files);
    MakePortrait(files);
}
