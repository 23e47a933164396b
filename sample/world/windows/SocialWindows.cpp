// The action menu on another player, the two popups, the friend lists, the party window and the party's preview.

#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/hud/Medallions.h"

#include <utility>

namespace {

// Paints what the windows for dealing with other players need: menu icons, portraits, popup
// buttons, the friend and party windows, and the rows of the party preview. Figures and icons are
// given as Sign shapes, which DrawSign and DrawMedallion put onto a canvas. Portraits and preview
// faces both take their colours from kSeries, so its order reaches into file names and looks
// alike. MakeSocialWindows runs the makers one after another.
constexpr char kPack[] = "social.pak";
constexpr Rgb kSeries[] = {kMetal, kWood, kWater, kFire, kEarth};

// Head and shoulders, with a topknot or with long hair.
constexpr Sign kMan{.areas = "O 0 -2.4 3.8 O 0 -7 1.5 M -7.6 8 C -7.6 0.4 7.6 0.4 7.6 8 Z"};
// The hair covers the place of the head, so the head is left out of the areas and given as
// `engraved`, with a thin line.
constexpr Sign kWoman{.areas = "M -5.6 2 C -5 -11 5 -11 5.6 2 Z M -6.4 8 C -6.4 1 6.4 1 6.4 8 Z",
                      .engraved = "O 0 -2.2 3",
                      .lineWidth = 0.9};

void MakeButton(WorldFiles& files, const std::string& path, int width, int height, const char* caption) {
    constexpr double kLetters = 11;
    files.Pack(kPack, "\\ui\\" + path + ".spr", ButtonSprite(width, height, caption, kLetters));
}

// --- The action menu ---

void MakeActionMenu(WorldFiles& files) {
    Canvas frame(256, 256);
    DrawSmallBoard(frame, {0, 0, 256, 256});
    files.Package("ui/interaction/frame_a_compact.png", frame.Png());

    // Solid shapes are given as `areas`, strokes as `lines` with their own width. The first member
    // becomes part of the file name, as in icon_chat.png.
    const std::pair<std::string, Sign> icons[] = {
        {"chat", {.areas = "M -9 -7 L 9 -7 L 9 4 L 0 4 L -5 9 L -5 4 L -9 4 Z"}},
        {"friend", {.areas = "M 0 9 C -15 -2 -6 -13 0 -4 C 6 -13 15 -2 0 9 Z"}},
        {"team", {.areas = "O -5 -4 3.2 O 5 -4 3.2 M -10 8 C -10 -2 0 -2 0 8 Z M 0 8 C 0 -2 10 -2 10 8 Z"}},
        {"follow", {.lines = "M -7 -7 L -1 0 L -7 7 M 1 -7 L 7 0 L 1 7", .lineWidth = 3}},
        {"info", {.lines = "O -2 -2 5.5 M 2 2 L 8 8", .lineWidth = 2.8}},
        {"revenge", {.lines = "M -8 -8 L 8 8 M 8 -8 L -8 8 M 2 7 L 7 2 M -2 7 L -7 2", .lineWidth = 2.4}},
        {"ott", {.areas = "O 0 -5 4 O -5.5 4.5 4 O 5.5 4.5 4"}},
        {"blacklist", {.lines = "O 0 0 7.5 M -5 -5 L 5 5", .lineWidth = 2.6}},
    };
    for (const auto& [name, sign] : icons) {
        Canvas icon(32, 32);
        // The sign is centred 1 above the middle of the 32 pixels.
        DrawSign(icon, sign, 16, 15, 12);
        files.Package("ui/interaction/icon_" + name + ".png", icon.Png());
    }
}

/// By series and sex. The first one stands in for all, and comes with the HUD.
void MakePortraits(WorldFiles& files) {
    // One counter runs through both digits of the name: 1 gives 0-1, 2 gives 1-0 and 9 gives 4-1.
    // Starting at 1 leaves out 0-0, the one that comes with the HUD.
    for (int number = 1; number < 10; number++) {
        const int series = number / 2, sex = number % 2;
        Canvas portrait(72, 72);
        // An odd number, sex 1, gets the woman. The medallion fills the picture, with its middle
        // and radius all at 36.
        DrawMedallion(portrait, sex ? kWoman : kMan, Mix(kSeries[series], kLacquer, 0.55), 36, 36, 36);
        files.Package("ui/selnpc/" + std::to_string(series) + "-" + std::to_string(sex) + ".png", portrait.Png());
    }
}

void MakePopups(WorldFiles& files) {
    // These paths begin in different folders below `ui`, which MakeButton puts in front.
    const std::pair<const char*, const char*> buttons[] = {
        {"btn\\btn_pk_0", "Luyện"},         {"btn\\btn_pk_1", "Chiến đấu"}, {"btn\\btn_pk_2", "Đồ sát"},
        {"selname\\chat", "Mật đàm"},       {"selname\\friend", "Kết bạn"}, {"selname\\blacklist", "Sổ đen"},
        {"selname\\searchname", "Tìm tên"},
    };
    for (const auto& [path, caption] : buttons) MakeButton(files, path, 60, 20, caption);
}

// --- Friends and party. Their lists reach the rim ---

void MakeFriendWindow(WorldFiles& files) {
    Canvas frame(130, 390);
    DrawSmallBoard(frame, {0, 0, 130, 390});
    DrawGoldText(frame, "Quan hệ", 65, 15, 15);
    DrawField(frame, {4, 93, 122, 272});
    files.Pack(kPack, "\\ui\\friend\\friendbg.spr", Sprite({&frame}));

    // The button of the shown page stays pressed, and is light then.
    const std::pair<std::string, const char*> pages[] = {
        {"haohuu", "Hảo hữu"}, {"cuunhan", "Cừu nhân"}, {"soden", "Sổ đen"}};
    for (const auto& [name, caption] : pages) {
        Canvas normal(116, 20), shown(116, 20);
        DrawButton(normal, {0, 0, 116, 20}, caption, 12, ButtonLook::Normal);
        // The light plate is 19 high on a canvas of 20, so its lowest row of pixels stays clear.
        shown.Rounded({0, 0, 116, 19}, 5);
        shown.FillDown(0, 19, kGoldLight, kGold);
        shown.Text(caption, 58, 9, 12, kInk);
        // The order of the frames counts: first the normal look, then that of the shown page.
        files.Pack(kPack, "\\ui\\friend\\btn_" + name + ".spr", Sprite({&normal, &shown}));
    }
    MakeButton(files, "common\\btn_del_1", 52, 20, "Xóa");
    MakeButton(files, "common\\btn_close_2", 52, 20, "Đóng");
}

void MakePartyWindow(WorldFiles& files) {
    Canvas frame(340, 260);
    DrawSmallBoard(frame, {0, 0, 340, 260});
    DrawTitle(frame, "Tổ đội", 170, 24, 20);
    // `x` is the middle of a column, shared by heading and list. The lists run from 3.5 to 132.5
    // and from 208.5 to 337.5, and the space between them is left for the signs and buttons.
    for (const auto& [caption, x] : {std::pair{"Đội viên", 68.}, {"Người xung quanh", 273.}}) {
        frame.Text(caption, x, 57, 13, kGoldLight);
        DrawField(frame, {x - 64.5, 68, 129, 114});
    }
    // What the buttons' short captions leave out stands left of them.
    const Sign signs[] = {
        {.lines = "M -7 0 L 7 0 M 0 -7 L 0 7", .lineWidth = 3},
        {.lines = "M -6 -6 L 6 6 M 6 -6 L -6 6", .lineWidth = 3},
        {.areas = "M -8 7 L -9 -5 L -4 0 L 0 -8 L 4 0 L 9 -5 L 8 7 Z"},
        {.lines = "O -2 -2 5.5 M 2 2 L 8 8", .lineWidth = 2.8},
        {.lines = "M 7 0 L -7 0 M -1 -6 L -7 0 L -1 6", .lineWidth = 3},
    };
    // std::exchange hands over the old height and moves `y` on by 20, so the five signs stand at
    // 87, 107, 127, 147 and 167.
    for (double y = 87; const Sign& sign : signs) DrawSign(frame, sign, 155, std::exchange(y, y + 20), 7);
    frame.Text("Lãnh đạo", 38, 216, 12, kGoldLight);
    DrawField(frame, {67, 207, 30, 19});
    frame.Text("Lập tổ đội", 66, 239, 12, kGoldLight);
    DrawFlourish(frame, 190, 216, 60);
    files.Pack(kPack, "\\ui\\team\\teambox.spr", Sprite({&frame}));

    // In the same order as `signs`: the plus goes with "invite", the cross with "kick", the crown
    // with "appoint". A change to one list has to be made in the other.
    const std::pair<std::string, const char*> buttons[] = {
        {"invite", "Mời"}, {"kick", "Đuổi"}, {"appoint", "Giao"}, {"refesh", "Tìm"}, {"leave", "Rời"}};
    for (const auto& [name, caption] : buttons) MakeButton(files, "team\\btn_" + name, 36, 18, caption);
    MakeButton(files, "team\\btn_close", 60, 22, "Đóng");

    Canvas empty(16, 16), greyed(16, 16), ticked(16, 16);
    for (Canvas* const box : {&empty, &greyed, &ticked}) DrawField(*box, {0, 0, 16, 16});
    // The same tick is drawn in two colours, and the empty box gets none. The first cairo_line_to
    // starts the path, as there is no current point yet.
    for (const auto& [box, colour] : {std::pair{&greyed, kGoldDark}, {&ticked, kGoldLight}}) {
        for (const auto& [x, y] : {std::pair{3.5, 8.}, {7., 11.5}, {12.5, 4.}}) cairo_line_to(box->pen(), x, y);
        box->Stroke(2.4, colour);
    }
    files.Pack(kPack, "\\ui\\team\\btn_team.spr", Sprite({&empty, &greyed, &ticked}));
}

void MakePartyPreview(WorldFiles& files) {
    // Gbk converts the whole path, so `name` has to come in unconverted, Chinese characters
    // included.
    const auto pack = [&](const std::string& name, const Canvas& picture) {
        files.Pack(kPack, Gbk("\\spr\\ui4\\主界面\\组队预览\\" + name + ".spr"), Sprite({&picture}));
    };
    Canvas row(120, 28);
    row.Rounded({0, 0, 120, 28}, 3);
    row.FillDown(0, 28, kLacquerLight, kLacquer);
    row.Rounded({0.5, 0.5, 119, 27}, 3);
    row.Stroke(1, kGold, 0.7);
    // The dark groove is 6 high and 90 wide: room for the two bars below, each 90 by 3, one above
    // the other.
    cairo_rectangle(row.pen(), 26, 20, 90, 6);
    row.Fill(kNight);
    pack("background", row);

    for (const auto& [name, colour] : {std::pair{"blood", Hex(0xe0382a)}, {"mana", Hex(0x3a86e0)}}) {
        Canvas bar(90, 3);
        cairo_rectangle(bar.pen(), 0, 0, 90, 3);
        bar.FillDown(0, 3, Mix(colour, kPaper, 0.3), colour);
        pack(name, bar);
    }
    // The client picks one by chance, whatever the member's sex: so they differ in colour only.
    for (const auto& [set, count] : {std::pair{"男", 24}, {"女", 11}})
        for (int number = 1; number <= count; number++) {
            Canvas face(24, 24);
            // The remainder picks the colour and the quotient how far it is mixed with lacquer, so
            // no two faces of a set are alike. Number 7 takes kSeries[2] at 0.48, and 24 takes
            // kSeries[4] at 0.72. The same number looks the same in both sets.
            DrawMedallion(face, kMan, Mix(kSeries[number % 5], kLacquer, 0.4 + 0.08 * (number / 5)), 12, 12, 12);
            pack(set + std::to_string(number), face);
        }
}

}  // namespace

void MakeSocialWindows(WorldFiles& files) {
    MakeActionMenu(files);
    MakePortraits(files);
    MakePopups(files);
    MakeFriendWindow(files);
    MakePartyWindow(files);
    MakePartyPreview(files);
}
