#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

// The places of fields and controls on these boards are the scenes' own: a board is drawn around what its scene puts on it.
// Scenes count from the lower edge, pictures from the upper one.

/// Account and password with two buttons below.
static void MakeLoginBox(WorldFiles& files) {
    constexpr int kWidth = 360, kHeight = 250;
    Canvas board(kWidth, kHeight);
    DrawBoard(board, {0, 0, kWidth, kHeight});
    DrawTitle(board, "Đăng nhập", kWidth / 2., 38, 25);
    const double middleX = kWidth / 2., middleY = kHeight / 2.;
    for (const auto& [caption, up] : {std::pair{"Tài khoản", 38}, std::pair{"Mật khẩu", 0}}) {
        DrawField(board, {middleX + 25 - 106, middleY - up - 15, 212, 30});
        board.Text(caption, middleX - 124, middleY - up, 16.5, kPaper);
    }
    DrawFlourish(board, middleX, middleY + 36, 120);
    files.Pack("ui.pak", "\\ui\\login\\loginbox.spr", Sprite({&board}));
}

static void MakeServerBox(WorldFiles& files) {
    constexpr int kWidth = 490, kHeight = 424;  // so that the list lies in the middle
    Canvas board(kWidth, kHeight);
    DrawBoard(board, {0, 0, kWidth, kHeight});
    DrawTitle(board, "Chọn máy chủ", kWidth / 2., 36, 25);
    DrawField(board, {93, kHeight - 80 - 286, 304, 292});  // the list: 280 x 280 at (105, 80)
    files.Package("ui/selserver.png", board.Png());
    files.Pack("ui.pak", "\\ui\\selserver\\selserverbox.spr", Sprite({&board}));
}

/// The lower edge of the character list: names above, buttons below.
static void MakeRoleBar(WorldFiles& files) {
    constexpr int kWidth = 704, kHeight = 94;
    Canvas board(kWidth, kHeight);
    DrawBoard(board, {0, 0, kWidth, kHeight + 40});  // its lower edge lies below the screen
    for (const double x : {140., 360., 590.}) DrawField(board, {x - 88, kHeight - 70 - 16, 176, 31});
    files.Pack("ui.pak", "\\ui\\selplayer\\selplayerbox.spr", Sprite({&board}));
}

static void MakeCreationBar(WorldFiles& files) {
    constexpr int kWidth = 690, kHeight = 70;
    Canvas board(kWidth, kHeight);
    DrawBoard(board, {0, 0, kWidth, kHeight + 40});
    board.Text("Tên nhân vật", 180, kHeight - 35, 17, kPaper);
    DrawField(board, {234, kHeight - 36 - 15, 112, 30});
    files.Pack("ui.pak", "\\ui\\newplayer\\newplayerbox.spr", Sprite({&board}));

    constexpr int kPanelWidth = 146, kPanelHeight = 366;
    Canvas panel(kPanelWidth, kPanelHeight);
    DrawBoard(panel, {0, 0, kPanelWidth, kPanelHeight}, 0.8);
    DrawGoldText(panel, "Ngũ hành", kPanelWidth / 2., 22, 18);
    files.Pack("ui.pak", "\\ui\\picfaction\\bg.spr", Sprite({&panel}));
}

/// The list of home towns to the right of a picture. The rows hang from the upper edge and the buttons stand on the lower one,
/// so the board ends some way above it.
static void MakeNativeBox(WorldFiles& files) {
    constexpr int kWidth = 680, kHeight = 430, kBelow = 52;
    Canvas board(kWidth, kHeight);
    DrawBoard(board, {0, 0, kWidth, kHeight - kBelow});
    DrawTitle(board, "Chọn quê quán", kWidth / 2., 28, 23);
    board.Text("Nơi cất bước đầu tiên vào giang hồ", 222, kHeight - 91, 15.5, kPaper, Face::Title, 0.85);
    files.Pack("ui.pak", "\\ui\\selnative\\nativebox.spr", Sprite({&board}));
}

/// The background of messages: one line of up to eighty letters.
static void MakeMessageBox(WorldFiles& files) {
    constexpr int kWidth = 640, kHeight = 132;
    Canvas board(kWidth, kHeight);
    DrawBoard(board, {0, 0, kWidth, kHeight});
    DrawField(board, {24, 24, kWidth - 48, kHeight - 48});  // dark enough for the red of errors
    files.Pack("ui.pak", "\\ui\\spr\\talk.spr", Sprite({&board}));
    files.Package("show.png", board.Png());
}

/// A row of a list, a field and a small button in one. Scenes tint it blue when it is chosen, so its lines have blue in them.
static void MakeTextField(WorldFiles& files) {
    constexpr int kWidth = 150, kHeight = 32;
    Canvas field(kWidth, kHeight);
    field.Rounded({0.5, 0.5, kWidth - 1, kHeight - 1}, 5);
    field.FillDown(0, kHeight, Hex(0x2b2636), Hex(0x453c52));
    field.Rounded({1.25, 1.25, kWidth - 2.5, kHeight - 2.5}, 4.5);
    field.Stroke(1.5, Hex(0xd9bd8e));
    files.Package("ui/textbg.png", field.Png());
}

void MakeBoards(WorldFiles& files) {
    MakeLoginBox(files);
    MakeServerBox(files);
    MakeRoleBar(files);
    MakeCreationBar(files);
    MakeNativeBox(files);
    MakeMessageBox(files);
    MakeTextField(files);
}
