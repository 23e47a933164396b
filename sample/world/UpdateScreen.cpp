#include "sample/world/Contents.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <utility>

static void MakeProgressBar(WorldFiles& files, const std::string& frameName, const std::string& fillName,
                            const std::string& glowName, Rgb colour) {
    constexpr int kWidth = 1400, kHeight = 44;
    Canvas frame(kWidth, kHeight), fill(kWidth, kHeight), glow(120, 120);
    frame.Rounded({2, 2, kWidth - 4, kHeight - 4}, 20);
    frame.FillDown(0, kHeight, kNight, kLacquer, 0.9, 0.9);
    frame.Rounded({3, 3, kWidth - 6, kHeight - 6}, 19);
    frame.Stroke(3, kGold);
    frame.Rounded({8, 8, kWidth - 16, kHeight - 16}, 14);
    frame.Stroke(1, kGoldLight, 0.4);
    fill.Rounded({11, 11, kWidth - 22, kHeight - 22}, 11);
    fill.FillDown(10, kHeight - 10, Mix(colour, kGoldLight, 0.6), Mix(colour, kNight, 0.2));
    fill.Rounded({16, 13, kWidth - 32, 7}, 3);
    fill.Fill(kGoldLight, 0.45);
    glow.Glow(60, 60, 60, Mix(colour, kGoldLight, 0.6), 0.9);
    files.Package(frameName, frame.Png());
    files.Package(fillName, fill.Png());
    if (!glowName.empty()) files.Package(glowName, glow.Png());
}

void MakeUpdatePictures(WorldFiles& files) {
    for (const auto& [style, colour] :
         {std::pair{"a", Hex(0xd2512f)}, std::pair{"b", Hex(0x3f9a7c)}, std::pair{"c", Hex(0xd09a2f)}}) {
        const std::string name = std::string("ui/loader/progress-") + style;
        MakeProgressBar(files, name + "-frame.png", name + "-fill.png", name + "-glow.png", colour);
    }
    MakeProgressBar(files, "updateStart.png", "updateEnd.png", "", Hex(0xd2512f));
    MakeProgressBar(files, "vn/updateStart.png", "vn/updateEnd.png", "", Hex(0xd2512f));

    Canvas shade(64, 256);
    cairo_rectangle(shade.pen(), 0, 0, 64, 256);
    shade.FillDown(0, 256, kNight, kNight, 0, 0.85);
    files.Package("ui/loader/footer-shade.png", shade.Png());

    Canvas badge(480, 120);
    DrawBoard(badge, {0, 0, 480, 120}, 0.85);
    badge.Rounded({20, 20, 92, 80}, 12);
    badge.Fill(kSeal);
    badge.Text("18+", 66, 60, 44, kPaper);
    badge.Text("Chơi quá 180 phút một ngày", 290, 42, 24, kPaper);
    badge.Text("sẽ ảnh hưởng xấu đến sức khỏe", 290, 78, 24, kPaper);
    files.Package("ui/18plus.png", badge.Png());
}
