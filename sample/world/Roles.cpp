#include "base/file/SprWriter.h"
#include "sample/world/Art.h"
#include "sample/world/FlareArt.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <array>

struct SeriesArt {
    std::string_view word;  ///< in file names
    Rgb colour;
    std::array<std::vector<std::string>, 2> sheets;  ///< of the man and the woman, weapon first
};

static const std::array<SeriesArt, 5> kSeries = {{
    {"jin",
     Hex(0xffd75e),
     {{{"longsword", "plate_boots", "plate_greaves", "plate_gauntlets", "plate_cuirass", "head_short", "shield"},
       {"longsword", "plate_boots", "plate_greaves", "plate_gauntlets", "plate_cuirass", "head_long", "shield"}}}},
    {"mu",
     Hex(0x7ee070),
     {{{"longbow", "leather_boots", "leather_pants", "leather_gloves", "leather_chest", "leather_hood"},
       {"longbow", "leather_boots", "leather_pants", "leather_gloves", "leather_chest", "head_long"}}}},
    {"shui",
     Hex(0x6fc4ff),
     {{{"staff", "mage_boots", "mage_skirt", "mage_sleeves", "mage_vest", "head_short"},
       {"staff", "mage_boots", "mage_skirt", "mage_sleeves", "mage_vest", "head_long"}}}},
    {"huo",
     Hex(0xff7a4a),
     {{{"greatsword", "chain_boots", "chain_greaves", "chain_gloves", "chain_cuirass", "head_short"},
       {"greatsword", "chain_boots", "chain_greaves", "chain_gloves", "chain_cuirass", "head_long"}}}},
    {"tu",
     Hex(0xe0a35c),
     {{{"greatstaff", "mage_boots_alt1", "mage_skirt_alt1", "mage_sleeves_alt1", "mage_vest_alt1", "head_bald"},
       {"greatstaff", "mage_boots_alt1", "mage_skirt_alt1", "mage_sleeves_alt1", "mage_vest_alt1", "head_long"}}}},
}};

void MakeRoles(WorldFiles& files, int series) {
    const SeriesArt& art = kSeries[static_cast<size_t>(series)];
    for (const int sex : {0, 1}) {
        std::vector<std::string> sheets;
        for (const auto& sheet : art.sheets[static_cast<size_t>(sex)])
            sheets.push_back((sex ? "female/" : "male/") + sheet);
        const FlareFigure figure(sheets);
        for (const int kind : {0, 1, 2}) {
            constexpr int kWidth = 216, kHeight = 350, kCanvasWidth = 800;
            const int lift = sex == 0 && series == 2 ? 60 : 0;  // scenes draw this one 60 lower
            SprWriter sprite(kCanvasWidth, 470 + lift);
            sprite.head.interval = 150;
            const std::string_view animation = kind == 1 ? "swing" : "stance";
            for (int frame = 0; frame < figure.Frames(animation); frame++) {
                Canvas canvas(kWidth, kHeight);
                canvas.Glow(kWidth / 2., kHeight - 46, 104, art.colour, kind == 2 ? 0.3 : 0.8, 0.36);
                canvas.Place(figure.Frame(animation, frame, 54, 80, 27, 66), 0, 20, 4);
                sprite.AddFrame(canvas.Picture().rgba, kWidth, kHeight, (kCanvasWidth - kWidth) / 2, 20);
            }
            files.Pack("roles.pak",
                       "\\spr\\ui3\\loginui\\saverole\\role_" + std::string(art.word) + (sex ? "_girl_" : "_man_") +
                           std::to_string(kind) + ".spr",
                       sprite.Finish());
        }
    }
}
