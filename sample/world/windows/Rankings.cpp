// The window of the rankings. The battle report needs no picture.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

void MakeRankingWindow(WorldFiles& files) {
    constexpr char kPack[] = "rankings.pak";
    constexpr Box kFrame{0, 0, 480, 310};
    Canvas frame(kFrame.w, kFrame.h);
    DrawBoard(frame, kFrame, 1);
    DrawFlourish(frame, 110, 20, 50);
    DrawFlourish(frame, 330, 20, 50);
    DrawField(frame, {18, 33, 172, 254});
    DrawField(frame, {195, 33, 268, 254});
    files.Pack(kPack, "\\ui\\spr\\bxh.spr", Sprite({&frame}));

    // Nothing is seen of these, which belong to hidden pages. But without the first the client lists no ranking, and without
    // the second it writes no caption.
    const Canvas clear(8, 8);
    for (const std::string name : {"calendarpage", "pagebutton", "progressbar", "progressbarback"})
        files.Pack(kPack, "\\spr\\ui3\\activityguide\\" + name + ".spr", Sprite({&clear, &clear}));
    files.Pack(kPack, "\\spr\\npcres\\passerby\\passerby239\\passerby239.spr", Sprite({&clear}));

    Canvas row(72, 24);
    DrawButton(row, {0, 0, 72, 24}, "", 0, ButtonLook::Normal);
    files.Package("ui/textbg_1.png", row.Png());
}
