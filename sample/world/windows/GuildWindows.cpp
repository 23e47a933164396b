// The guild window, its dialogs, the list of guilds and the sheet on which one is founded.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <functional>
#include <utility>

namespace {

using Captions = std::initializer_list<std::pair<const char*, const char*>>;  // by file name

void Pack(WorldFiles& files, const std::string& path, const engine::Bytes& sprite) {
    files.Pack("guild.pak", "\\ui\\" + path + ".spr", sprite);
}

/// Buttons of which one stays chosen, and then shines. The picture may reach below the button's face.
void MakeChoices(WorldFiles& files, const std::string& folder, Captions choices, int width, int height, int below = 0) {
    // Both frames are drawn inside the face alone; the `below` rows beneath it stay empty. With a
    // height of 22 and 11 below, the picture is 33 high and the caption is still centred at 11.
    const Box face{0, 0, double(width), double(height)};
    // A height of 24 still gets the smaller size; the larger one starts above it.
    const double size = height > 24 ? 12 : 11;
    for (const auto& [name, caption] : choices) {
        Canvas plain(width, height + below), chosen(width, height + below);
        plain.Rounded(face, 4);
        plain.Fill(kNight);
        DrawField(plain, face);
        plain.Text(caption, face.MiddleX(), face.MiddleY(), size, kGoldLight);
        chosen.Rounded(face, 4);
        chosen.FillDown(0, height, kGoldLight, kGold);
        chosen.Text(caption, face.MiddleX(), face.MiddleY(), size, kInk);
        // The order of the frames matters: the plain look comes first, the chosen one second.
        Pack(files, folder + name, Sprite({&plain, &chosen}));
    }
}

// Builds a dialog from the bottom up: an opaque ground, the board, the title centred at the top,
// and then what `drawMore` adds over them. All of it becomes a sprite of one frame.
void MakeDialog(WorldFiles& files, const std::string& path, int width, int height, std::string_view title,
                const std::function<void(Canvas&)>& drawMore = {}) {
    Canvas frame(width, height);
    const Box box{0, 0, double(width), double(height)};
    frame.Rounded(box.Inset(1), 5);  // it lies on texts, which must not shine through
    frame.Fill(kLacquer);
    DrawSmallBoard(frame, box);
    DrawGoldText(frame, title, width / 2., 15, 13);
    // It is empty when a dialog has nothing but its title, and calling an empty std::function
    // would throw.
    if (drawMore) drawMore(frame);
    Pack(files, path, Sprite({&frame}));
}

// --- The window ------------------------------------------------------------------------------------------------------

void MakeWindow(WorldFiles& files) {
    constexpr int kWidth = 756, kHeight = 550;
    // Takes the distance of the field's lower edge from the bottom of the window and turns it into
    // a box that counts from the top. A field with bottom 236 and height 74 starts at 550 - 236 -
    // 74 = 240.
    const auto field = [](double x, double bottom, double width, double height) {
        return Box{x, kHeight - bottom - height, width, height};
    };
    Canvas frame(kWidth, kHeight);
    frame.Rounded({1, 1, kWidth - 2, kHeight - 2}, 5);
    frame.Fill(kLacquer);
    DrawSmallBoard(frame, {0, 0, kWidth, kHeight});
    DrawTitle(frame, "Bang hội", 192, 17, 17);
    DrawGoldText(frame, "Thành viên", 472, 18, 15);
    // Rows of 22 in steps of 23 leave one pixel between them. The first starts at 30 and the last
    // at 168.
    for (int row = 0; row < 7; row++) DrawField(frame, field(196, 498 - 23 * row, 180, 22));
    DrawField(frame, field(8, 236, 368, 74));
    // At 335 from the top it lies in the gap between the field that ends at 314 and the row that
    // starts at 360.
    DrawFlourish(frame, 192, kHeight - 215, 120);
    for (const double bottom : {168., 140.}) DrawField(frame, field(174, bottom, 202, 22));
    DrawField(frame, field(383, 132, 368, 390));
    Pack(files, "tong\\bg", Sprite({&frame}));

    // The names carry their own folder, as the last of these buttons lies in common and not in
    // tong.
    for (const auto& [name, caption] : Captions{{"tong\\btnentermap", "Vào lãnh địa"},
                                                {"tong\\btnrefresh", "Làm mới"},
                                                {"tong\\btntonglist", "Các bang hội"},
                                                {"common\\btn_close_4_1", "Đóng"}})
        Pack(files, name, ButtonSprite(120, 28, caption, 14));
}

/// Their second frame is also the look of one that may not be pressed.
void MakeFunctionButtons(WorldFiles& files) {
    const Captions functions{
        {"master", "Truyền ngôi"},  {"kick", "Trục xuất"},   {"appoint", "Bổ nhiệm"},    {"renboy", "Hiệu cho nam"},
        {"rengirl", "Hiệu cho nữ"}, {"renmy", "Hiệu riêng"}, {"switchside", "Đổi phe"},  {"decwar", "Tuyên chiến"},
        {"savemoney", "Góp quỹ"},   {"betray", "Rời bang"},  {"giverole", "Phân quyền"}, {"diary", "Thông báo"},
        {"search", "Sắp xếp"},      {"onoff", "Trực tuyến"},
    };
    for (const auto& [name, caption] : functions) {
        // The face starts 3 pixels from the left and reaches the right edge, since 3 + 117 is the
        // picture's width of 120. Both frames use the same box, so the button does not jump when
        // its look changes.
        Canvas enabled(120, 28), disabled(120, 28);
        DrawButton(enabled, {3, 0, 117, 28}, caption, 14, ButtonLook::Normal);
        DrawButton(disabled, {3, 0, 117, 28}, caption, 14, ButtonLook::Disabled);
        Pack(files, std::string("tong\\button\\") + name, Sprite({&enabled, &disabled}));
    }
}

void MakeGuildList(WorldFiles& files) {
    MakeDialog(files, "tong\\tonglist\\bg", 144, 530, {}, [](Canvas& frame) {
        // Ten fields of 40 in steps of 47, from 8 down to 471. The 8 has a decimal point because
        // the braces of a Box do not take a whole number worked out at run time.
        for (int row = 0; row < 10; row++) DrawField(frame, {7, 8. + 47 * row, 130, 40});
    });
}

// --- Dialogs ---------------------------------------------------------------------------------------------------------

void MakeCreationSheet(WorldFiles& files) {
    MakeDialog(files, "tong\\tongcreate\\bg", 230, 160, "Lập bang hội", [](Canvas& frame) {
        frame.Text("Tên bang", 48, 40, 12, kGoldLight);
        frame.Text("Phe", 48, 71, 12, kGoldLight);
    });
    // The pictures are 33 high, of which the upper 22 are the button's face.
    MakeChoices(files, "tong\\common\\", {{"bt_cam1", "Chính"}, {"bt_cam2", "Tà"}, {"bt_cam3", "Trung"}}, 44, 22, 11);
    for (const auto& [name, caption] : Captions{{"confirm", "Thành lập"}, {"cancel", "Hủy"}}) {
        Canvas normal(111, 40), pressed(111, 40);  // the two touch each other and the frame's rim
        // The face keeps 12 pixels free on the left and right, 4 above and 8 below, so the buttons
        // look apart although their pictures touch.
        DrawButton(normal, {12, 4, 87, 28}, caption, 13, ButtonLook::Normal);
        DrawButton(pressed, {12, 4, 87, 28}, caption, 13, ButtonLook::Pressed);
        Pack(files, std::string("tong\\common\\btn_") + name, Sprite({&normal, &pressed}));
    }
}

void MakeGuildDialogs(WorldFiles& files) {
    // Centred for a width of 240, which both dialogs that use it have.
    const auto flourish = [](Canvas& frame) { DrawFlourish(frame, 120, 76, 80); };
    MakeDialog(files, "tong\\tongchangecam\\changecambox", 240, 120, "Đổi phe", flourish);
    // The folder is simply put before the name, so it may end in the start of a file name: this
    // gives cam_justice, cam_balance and cam_evil.
    MakeChoices(files, "tong\\tongchangecam\\cam_",
                {{"justice", "Chính phái"}, {"balance", "Trung lập"}, {"evil", "Tà phái"}}, 70, 24);
    MakeDialog(files, "tong\\tongsearch\\searchbox", 240, 120, "Sắp xếp theo", flourish);
    MakeChoices(files, "tong\\tongsearch\\", {{"position", "Chức vụ"}, {"point", "Cống hiến"}, {"level", "Cấp"}}, 70,
                24);

    MakeDialog(files, "tong\\tongdiary\\diarybox", 303, 140, "Thông báo mới");
    Pack(files, "tong\\tongdiary\\btn_save", ButtonSprite(70, 20, "Lưu", 12));
    Pack(files, "tong\\tongdiary\\btn_close", ButtonSprite(70, 20, "Đóng", 12));
    Pack(files, "common\\btn_confirm_2", ButtonSprite(62, 22, "Đồng ý", 12));
    Pack(files, "common\\btn_cancel_2", ButtonSprite(62, 22, "Hủy", 12));
}

void MakeMemberDialogs(WorldFiles& files) {
    // One frame serves two dialogs: it carries the title for handing over the lead, and the sprite
    // made below is laid over that title when a member is expelled.
    MakeDialog(files, "tong\\tongmemberchange\\memberchangebox", 180, 90, "Truyền ngôi cho", [](Canvas& frame) {
        DrawField(frame, {14, 29, 152, 23});
    });
    Canvas kick(152, 19);  // it covers the title of the frame
    kick.Rounded({0, 0, 152, 19}, 4);
    kick.Fill(kSeal);
    DrawGoldText(kick, "Trục xuất", 76, 9.5, 13);
    Pack(files, "tong\\tongmemberchange\\title_kick", Sprite({&kick}));

    MakeDialog(files, "tong\\tongchangetitle\\changetitlebox", 150, 90, "Danh hiệu",
               [](Canvas& frame) { frame.Text("nhiều nhất 7 chữ", 75, 52, 10, kGoldLight); });

    MakeDialog(files, "tong\\tongposition\\chucvu", 320, 160, "Bổ nhiệm", [](Canvas& frame) {
        DrawFlourish(frame, 160, 37, 90);
        frame.Text("Tên", 45, 65, 12, kGoldLight);
        // The field's middle, 54 + 11, is the 65 at which the label before it stands.
        DrawField(frame, {72, 54, 228, 22});
    });
    MakeChoices(files, "tong\\tongposition\\",
                {{"elder", "Trưởng lão"}, {"captain", "Đội trưởng"}, {"student", "Đệ tử"}}, 70, 24);

    MakeDialog(files, "tong\\tongpower\\powerbox", 400, 200, "Phân quyền");
    Pack(files, "tong\\tongpower\\btn_close", ButtonSprite(90, 28, "Đóng", 14));
}

// Draws the parts of a sliding switch as four frames of one sprite. Their order tells them apart:
// the outer shape, the track when on, the track when off, and the thumb. The first three are as
// large as the track, the thumb's picture is a square of its height.
void MakeSwitch(WorldFiles& files) {
    constexpr int kWidth = 44, kHeight = 22;
    constexpr Box kTrack{0, 0, kWidth, kHeight};
    Canvas mask(kWidth, kHeight), on(kWidth, kHeight), off(kWidth, kHeight), thumb(kHeight, kHeight);
    mask.Rounded(kTrack, kHeight / 2);
    mask.Fill(kGold);
    // The pairs hold pointers because a pair of the canvases themselves would hold copies, and the
    // drawing would not reach the ones that are packed.
    for (const auto& [side, colour] : {std::pair{&on, kWood}, {&off, kNight}}) {
        // The radius shrinks by the same 1.5 as the box, from 11 to 9.5, which keeps the round
        // ends concentric with the mask's.
        side->Rounded(kTrack.Inset(1.5), kHeight / 2 - 1.5);
        side->Fill(colour);
    }
    // A square of 16 with a radius of 8 is a circle. It leaves 3 pixels free on all sides.
    thumb.Rounded({3, 3, kHeight - 6, kHeight - 6}, kHeight / 2 - 3);
    thumb.FillDown(3, kHeight - 3, kGoldLight, kGold);
    Pack(files, "common\\switch", Sprite({&mask, &on, &off, &thumb}));
}

}  // namespace

void MakeGuildWindows(WorldFiles& files) {
    MakeWindow(files);
    MakeFunctionButtons(files);
    MakeGuildList(files);
    MakeCreationSheet(files);
    MakeGuildDialogs(files);
    MakeMemberDialogs(files);
    MakeSwitch(files);
}
