// The windows of quests: the log, the tracker, the give dialog and the choice of a reward.

#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

namespace {

// Paints the backgrounds, buttons and reward pictures of the quest windows and stores them under
// the paths where the client looks for them. MakeQuestWindows runs the four makers in turn; each
// paints its own canvases and hands them over as a sprite or as PNG data, so they share nothing
// but this pack name. The positions are fixed pixels within each frame.
constexpr char kPack[] = "quests.pak";

void MakeQuestLog(WorldFiles& files) {
    Canvas frame(540, 290);
    DrawBoard(frame, {0, 0, 540, 290}, 1);
    DrawGoldText(frame, "Nhiệm vụ", 270, 18, 14);
    DrawField(frame, {18, 30, 124, 236});
    DrawField(frame, {151, 29, 374, 206});
    files.Pack(kPack, "\\ui\\task\\tasklistbox.spr", Sprite({&frame}));
    files.Pack(kPack, "\\ui\\common\\btn_close_1.spr", ButtonSprite(72, 26, "Đóng", 13));

    // The digit in the file name tells the looks apart: 1 is the normal face, 2 the pressed one.
    for (const auto& [number, look] : {std::pair{"1", ButtonLook::Normal}, {"2", ButtonLook::Pressed}}) {
        Canvas button(100, 28);
        DrawButton(button, {0, 0, 100, 28}, "", 0, look);
        // `number` is a plain char pointer, and two of those cannot be added, hence the
        // std::string.
        files.Pack(kPack, "\\ui\\common\\bg_btn_" + std::string(number) + ".png", button.Png());
    }
}

void MakeTracker(WorldFiles& files) {
    Canvas frame(200, 120);
    DrawSmallBoard(frame, {0, 0, 200, 120});
    DrawGoldText(frame, "Nhiệm vụ", 100, 13, 12);
    // The path holds Chinese characters, so it passes through Gbk; the ASCII paths go in as they
    // are.
    files.Pack(kPack, Gbk("\\ui\\main\\任务追踪底板_1.png"), frame.Png());
}

void MakeGiveFrame(WorldFiles& files) {
    Canvas frame(214, 367);
    DrawBoard(frame, {0, 0, 214, 367}, 1);
    DrawGoldText(frame, "Giao vật phẩm", 107, 28, 14);
    DrawFlourish(frame, 107, 70, 60);
    DrawField(frame, {13, 81, 188, 102});
    // Six cells of 28 take 168, which leaves 23 on either side of a frame 214 wide.
    DrawGrid(frame, {23, 191, 28, 28}, 6, 4);
    files.Pack(kPack, "\\ui\\spr\\banggiao.spr", Sprite({&frame}));
}

/// The client writes no label beside a reward's picture, so the picture says what it is.
void MakeReward(WorldFiles& files, const std::string& name, std::string_view sign, std::string_view caption,
                Rgb colour) {
    Canvas normal(48, 48), pressed(48, 48);
    for (Canvas* const face : {&normal, &pressed}) {
        DrawCell(*face, {0, 0, 48, 48});
        // The glow alone tells the two faces apart, 0.8 for pressed against 0.4; the loop knows
        // which one it paints by its address.
        face->Glow(24, 18, 22, colour, face == &pressed ? 0.8 : 0.4);
        face->Text(sign, 24, 18, 26, kGoldLight, Face::Brush);
        face->Text(caption, 24, 39, 9, kPaper);
    }
    files.Pack(kPack, "\\spr\\datau\\" + name + ".spr", Sprite({&normal, &pressed}));
}

void MakeRewardWindow(WorldFiles& files) {
    Canvas frame(433, 286);
    DrawBoard(frame, {0, 0, 433, 286}, 1);
    DrawField(frame, {24, 34, 385, 124});
    DrawGoldText(frame, "Phần thưởng", 216, 173, 14);
    for (const double x : {100., 333.}) DrawFlourish(frame, x, 173, 56);
    // The numbers are centres: 92 gives a field from 63 to 121. Its 58 pixels leave 5 on each side
    // of a centred picture of 48.
    for (const double x : {92., 213., 341.}) DrawField(frame, {x - 29, 188, 58, 58});
    files.Pack(kPack, "\\spr\\datau\\mainreward.spr", Sprite({&frame}));
    files.Pack(kPack, "\\spr\\datau\\close.spr", ButtonSprite(72, 24, "Đóng", 13));

    MakeReward(files, "life", "血", "Sinh lực", kFire);
    MakeReward(files, "mana", "气", "Nội lực", kWater);
    MakeReward(files, "ring", "戒", "Nhẫn", kMetal);
}

}  // namespace

void MakeQuestWindows(WorldFiles& files) {
    MakeQuestLog(files);
    MakeTracker(files);
    MakeGiveFrame(files);
    MakeRewardWindow(files);
}
