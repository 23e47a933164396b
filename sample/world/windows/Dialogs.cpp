// The frames of the question dialog and of the yes/no dialog. The client writes all words and brings the buttons.

#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

namespace {

constexpr char kPack[] = "dialogs.pak";

void MakeQuestionFrame(WorldFiles& files) {
    constexpr int kWidth = 460, kHeight = 260;
    Canvas frame(kWidth, kHeight);
    DrawBoard(frame, {0, 0, kWidth, kHeight});
    DrawField(frame, {161, 22, 281, 108});  // a page of talk lies over all of it

    DrawFlourish(frame, 72, 118, 48);  // under the feet of the speaker's figure
    files.Pack(kPack, "\\spr\\ui3\\talk2.spr", Sprite({&frame}));
}

void MakeYesNoFrame(WorldFiles& files) {
    constexpr int kWidth = 360, kHeight = 120;
    Canvas frame(kWidth, kHeight);
    DrawBoard(frame, {0, 0, kWidth, kHeight});
    DrawFlourish(frame, kWidth / 2, 63, 90);
    files.Pack(kPack, Gbk("\\spr\\ui3\\npc对话条\\对话条2.spr"), Sprite({&frame}));
}

}  // namespace

void MakeDialogFrames(WorldFiles& files) {
    MakeQuestionFrame(files);
    MakeYesNoFrame(files);
}
