// The chat window, the chat list and the speech bubble.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <numbers>

namespace {

// Draws the chat window's frame and buttons, the emoticon button, the chat list and the speech
// bubble, each on a canvas of its own. MakeChatWindows runs the makers in turn; none reads what
// another drew, and they share just `files` and the pack's name. The pictures go into the pack as
// sprites, except for the bubble, which is packaged as a PNG.
constexpr char kPack[] = "chatwindows.pak";

void MakeButton(WorldFiles& files, const std::string& path, std::string_view caption, int width, int height) {
    files.Pack(kPack, path, ButtonSprite(width, height, caption, 13));
}

/// Buttons and pages reach its rim, which leaves no room for frets.
void MakeFrame(WorldFiles& files) {
    Canvas frame(520, 500);
    const Box board{0, 0, 520, 500};
    frame.Rounded(board, 7);
    frame.FillDown(0, 500, kLacquerLight, kLacquer);
    // The path is laid anew because the fill has used it up. The inset of 0.9 is half of the
    // stroke's 1.8, so the rim ends at the canvas's edge and is not cut off.
    frame.Rounded(board.Inset(0.9), 6.5);
    frame.Stroke(1.8, kGold);
    DrawGoldText(frame, "Trò chuyện", 260, 15, 17);
    for (const double x : {150., 370.}) DrawFlourish(frame, x, 15, 45);
    DrawField(frame, {95, 28, 420, 403});
    files.Pack(kPack, "\\ui\\playerfun\\bg.spr", Sprite({&frame}));

    Canvas bar(440, 36);
    DrawField(bar, {33, 6, 336, 26});
    files.Pack(kPack, "\\ui\\playerfun\\chatbox.spr", Sprite({&bar}));
}

void MakeEmoticonButton(WorldFiles& files) {
    constexpr double kTurn = 2 * std::numbers::pi;
    Canvas normal(20, 20), pressed(20, 20);
    for (Canvas* const face : {&normal, &pressed}) {
        cairo_arc(face->pen(), 10, 10, 9, 0, kTurn);
        face->FillDown(1, 19, face == &pressed ? kGold : kGoldLight, face == &pressed ? kGoldDark : kGold);
        // Boxes of 2.4 with a radius of 1.2 are circles. Both eyes, 3.3 to either side of the
        // middle, gather in one path for the one fill that follows.
        for (const double x : {6.7, 13.3}) face->Rounded({x - 1.2, 6.3, 2.4, 2.4}, 1.2);
        face->Fill(kInk);
        // Cairo's angles run clockwise on the screen, since y grows downwards, so 0.07 to 0.43 of
        // a turn is the lower part of the circle: a smile.
        cairo_arc(face->pen(), 10, 10.4, 5, kTurn * 0.07, kTurn * 0.43);
        face->Stroke(1.3, kInk);
    }
    files.Pack(kPack, "\\update10\\spr\\ui3\\btn\\icon_chat_vn.spr", Sprite({&normal, &pressed}));
}

void MakeChatList(WorldFiles& files) {
    Canvas frame(314, 110);
    const Box board{0, 0, 314, 110};
    frame.Rounded(board, 4);
    frame.Fill(kNight, 0.8);
    frame.Rounded(board.Inset(0.6), 3.5);
    frame.Stroke(1.2, kGold);
    files.Pack(kPack, "\\ui\\chatlist\\chatlistbox.spr", Sprite({&frame}));
}

/// It is stretched to the text's height, so it has lines at its sides only.
void MakeBubble(WorldFiles& files) {
    Canvas bubble(200, 30);
    cairo_rectangle(bubble.pen(), 0, 0, 200, 30);
    bubble.Fill(kLacquer, 0.72);
    // The right line starts at 198.5 and is 1.5 wide, so it ends at the picture's edge of 200.
    for (const double x : {0., 198.5}) cairo_rectangle(bubble.pen(), x, 0, 1.5, 30);
    bubble.Fill(kGold);
    files.Package("img_chat.png", bubble.Png());
}

}  // namespace

void MakeChatWindows(WorldFiles& files) {
    MakeFrame(files);
    MakeButton(files, "\\ui\\playerfun\\btn_bg.spr", "", 91, 35);
    MakeButton(files, "\\ui\\playerfun\\btn_new.spr", "Xóa hết", 84, 26);
    MakeButton(files, "\\ui\\playerfun\\btn_send.spr", "Gửi", 36, 28);
    MakeButton(files, "\\ui\\common\\btn_close_3.spr", "Đóng", 84, 26);
    MakeEmoticonButton(files);
    MakeChatList(files);
    MakeBubble(files);
}
