/*
 * Draws buttons look by look on canvases of equal size and packs those canvases as the frames of
 * one sprite in "ui.pak". MakeButtons walks a table of captions and measures through MakeButton,
 * then makes five plates with a painted sign through MakeSeriesButton. At the end it hands over
 * one plain field as a PNG through Package instead of Pack. The functions share no state but the
 * WorldFiles that they write to.
 */
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

/// Which picture stands at which place in a button's sprite.
enum class Frames {
    // The normal look is frame 0 in both kinds. The pressed look is frame 1 here and frame 2 in
    // the other kind, where the disabled look stands between them.
    NormalPressed,
    NormalDisabledPressed,
};

// The table in MakeButtons fills this by position, so a new field belongs at the end, with a
// default. Rows that leave out the last fields get three frames and no empty strip.
struct ButtonArt {
    std::string path;
    std::string_view caption;
    int width, height;
    double size;  ///< of the letters
    Frames frames = Frames::NormalDisabledPressed;
    int emptyRight = 0;  ///< shifts a button that its scene does not set in the middle
};

static void MakeButton(WorldFiles& files, const ButtonArt& art) {
    // The strip widens the canvas but not the box that is drawn: with 150 and 28 the sprite is 178
    // wide, and its right 28 columns stay transparent.
    const int width = art.width + art.emptyRight;
    Canvas normal(width, art.height), pressed(width, art.height), disabled(width, art.height);
    const Box box = {0, 0, double(art.width), double(art.height)};
    DrawButton(normal, box, art.caption, art.size, ButtonLook::Normal);
    DrawButton(pressed, box, art.caption, art.size, ButtonLook::Pressed);
    DrawButton(disabled, box, art.caption, art.size, ButtonLook::Disabled);
    // The order in the list is the order of the frames in the sprite, so it has to agree with
    // Frames.
    files.Pack(
        "ui.pak", art.path,
        art.frames == Frames::NormalPressed ? Sprite({&normal, &pressed}) : Sprite({&normal, &disabled, &pressed}));
}

/// The plate of a series in the creation of a character: its Chinese sign and its name.
static void MakeSeriesButton(WorldFiles& files, int number, std::string_view sign, std::string_view name, Rgb colour) {
    constexpr int kWidth = 112, kHeight = 38;
    const auto draw = [&](Canvas& canvas, ButtonLook look) {
        // The plate gets no caption here, because sign and name have places of their own on it.
        DrawButton(canvas, {0, 0, kWidth, kHeight}, "", 1, look);
        // Sign, disc and name stand one pixel above their line, or one below it when pressed, so a
        // press moves them down by two.
        const double shift = look == ButtonLook::Pressed ? 1 : -1;
        // 6.3 is a little more than a full turn (about 6.283), so the circle closes without a gap.
        cairo_arc(canvas.pen(), 23, 19 + shift, 14, 0, 6.3);
        // The span holds the disc in both looks: it reaches from 4 to 32 when normal and from 6 to
        // 34 when pressed.
        canvas.FillDown(4, 34, Mix(colour, kPaper, 0.35), Mix(colour, kNight, 0.25));
        // FillDown has used up the path, so the circle is laid again for its rim.
        cairo_arc(canvas.pen(), 23, 19 + shift, 14, 0, 6.3);
        canvas.Stroke(1.3, kGoldLight);
        canvas.Text(sign, 23, 19 + shift, 21, kNight, Face::Brush);
        DrawGoldText(canvas, name, 72, 18 + shift, 18);
    };
    Canvas normal(kWidth, kHeight), pressed(kWidth, kHeight);
    draw(normal, ButtonLook::Normal);
    draw(pressed, ButtonLook::Pressed);
    // The number goes into the file name, so two plates with the same number would claim the same
    // path.
    files.Pack("ui.pak", "\\ui\\picfaction\\btn_" + std::to_string(number) + ".spr", Sprite({&normal, &pressed}));
}

void MakeButtons(WorldFiles& files) {
    const ButtonArt buttons[] = {
        {"\\ui\\btn_start\\btn_start.spr", "Bắt đầu", 216, 54, 27, Frames::NormalPressed},
        {"\\ui\\btn_start\\btn_setting.spr", "Thiết lập", 172, 42, 20},
        {"\\ui\\btn_start\\btn_signup.spr", "Đăng ký", 172, 42, 20},
        {"\\ui\\btn_start\\btn_signout.spr", "Thoát", 172, 42, 20},
        {"\\ui\\login\\btn_login.spr", "Đăng nhập", 126, 40, 19},
        {"\\ui\\login\\btn_logout.spr", "Quay lại", 126, 40, 19},
        {"\\ui\\selserver\\btn_cancel_giant.spr", "Quay lại", 150, 42, 20, Frames::NormalPressed, 28},
        {"\\ui\\selserver\\btn_bg.spr", "", 150, 36, 1, Frames::NormalPressed},
        {"\\ui\\common\\btn_confirm_1.spr", "Xác nhận", 108, 36, 16.5},
        {"\\ui\\common\\btn_cancel_1.spr", "Hủy bỏ", 108, 36, 16.5},
        {"\\ui\\selplayer\\btn_creplayer.spr", "Tạo nhân vật", 112, 36, 15},
        {"\\ui\\selplayer\\btn_delplayer.spr", "Xóa nhân vật", 112, 36, 15},
        {"\\ui\\newplayer\\btn_confirm.spr", "Tạo mới", 92, 36, 17},
        {"\\ui\\newplayer\\btn_cancel.spr", "Hủy bỏ", 92, 36, 17},
    };
    for (const ButtonArt& button : buttons) MakeButton(files, button);

    MakeSeriesButton(files, 1, "金", "Kim", Hex(0xd8b04a));
    MakeSeriesButton(files, 2, "木", "Mộc", Hex(0x5f9a4e));
    MakeSeriesButton(files, 3, "水", "Thủy", Hex(0x4c8fc4));
    MakeSeriesButton(files, 4, "火", "Hỏa", Hex(0xd2512f));
    MakeSeriesButton(files, 5, "土", "Thổ", Hex(0xa97a4c));

    // The ground of the chat's lines and of plain rows: dark, so that red text can be read on it.
    Canvas row(150, 36);
    DrawField(row, {0, 0, 150, 36});
    files.Package("ui/btn_sel.png", row.Png());
}
