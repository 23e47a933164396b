// The window of a trade between two players. Its places are those of "player_trade.ini".

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

namespace {

constexpr char kPack[] = "trade.pak";

constexpr struct {
    const char *file, *caption;
    double x;
} kButtons[] = {{"agree", "Khóa", 59}, {"confirm", "Xác nhận", 196}, {"cancel", "Hủy", 345}};

void MakeFrame(WorldFiles& files) {
    Canvas frame(426, 400);
    DrawBoard(frame, {0, 0, 426, 400}, 1);
    DrawGoldText(frame, "Giao dịch", 125, 23, 18);
    DrawGoldText(frame, "Hành trang", 329, 26, 16);
    DrawGrid(frame, {13.5, 94.5, 27, 27}, 8, 4);
    DrawGrid(frame, {13.5, 231.5, 27, 27}, 8, 4);
    DrawGrid(frame, {245.5, 42.5, 27, 27}, 6, 10);
    for (const auto& [caption, y] : {std::pair{"Nhận", 218.}, std::pair{"Đưa", 355.}}) {
        frame.Text(caption, 37, y, 13, kGoldLight);
        DrawField(frame, {63, y - 9, 174, 18});
    }
    DrawField(frame, {245, 325, 168, 18});
    for (const auto& button : kButtons)
        DrawButton(frame, {button.x - 40, 367, 80, 23}, button.caption, 13, ButtonLook::Normal);
    files.Pack(kPack, "\\ui\\spr\\box_trade.spr", Sprite({&frame}));
}

}  // namespace

void MakeTradeWindow(WorldFiles& files) {
    MakeFrame(files);
    for (const auto& button : kButtons)
        files.Pack(kPack, "\\ui\\trade\\btn_" + std::string(button.file) + "_big.spr",
                   ButtonSprite(90, 30, button.caption, 13));

    Canvas tick(20, 20);
    for (const auto& [width, colour] : {std::pair{5.5, kNight}, std::pair{3., Hex(0x7fe070)}}) {
        for (const auto& [x, y] : {std::pair{4, 9}, {8, 14}, {16, 4}}) cairo_line_to(tick.pen(), x, y);
        tick.Stroke(width, colour);
    }
    files.Package("ui/checkbox/002.png", tick.Png());
}
