// The foundry: its frame, its five pages, and the light that plays over their slots.

#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <cmath>
#include <numbers>
#include <vector>

namespace {

// Draws the foundry's frame with its close button, its five pages and two glowing effects, and
// packs them all as sprites. MakePage makes a page's picture together with the button that belongs
// to it. The slots are given in the frame's coordinates, and MakePage shifts its canvas so that
// they can be used unchanged.
constexpr char kPack[] = "foundry.pak";
const std::string kFolder = "\\ui\\spr\\uicomitemsheet\\";

// All boxes count from the frame's upper left corner.
constexpr Box kBench{14, 46, 230, 216};
constexpr Box kModes{14, 46, 84, 55};  ///< where the client lists what the first page can do, in a light colour

// Adds eight slots of 26 pixels in two columns of four, with gaps of 2. From 168, 88 the first
// lies at 168, 88 and the last at 196, 172.
std::vector<Box> WithMaterials(std::vector<Box> slots, double left, double top) {
    for (int column = 0; column < 2; column++)
        for (int row = 0; row < 4; row++) slots.push_back({left + 28 * column, top + 28 * row, 26, 26});
    return slots;
}

std::vector<Box> AtlasSlots() {
    std::vector<Box> slots;
    // The decimal points in the first pair make all of them pairs of doubles. Whole numbers would
    // not compile in the braces of a Box, as that would narrow them.
    for (const auto& [x, y] :
         {std::pair{188., 73.}, {202, 141}, {188, 209}, {47, 209}, {33, 141}, {47, 73}, {75, 141}, {160, 141}})
        slots.push_back({x, y, 26, 26});
    return WithMaterials(slots, 104, 98);
}

void MakeFrame(WorldFiles& files) {
    Canvas frame(420, 303);
    DrawBoard(frame, {0, 0, 420, 303}, 1);
    DrawField(frame, {246, 46, 162, 197});
    files.Pack(kPack, kFolder + "main.spr", Sprite({&frame}));
    files.Pack(kPack, kFolder + "closebtn.spr", ButtonSprite(72, 24, "Đóng", 13));
}

/// Paper, on which the client's dark captions can be read, also where they lie in a slot.
void DrawBench(Canvas& page, const std::vector<Box>& slots) {
    page.Rounded(kBench, 4);
    page.FillDown(kBench.y, kBench.Bottom(), kPaper, Mix(kPaper, kEarth, 0.3));
    page.Rounded(kBench.Inset(0.75), 3.5);
    page.Stroke(1.2, kGold);
    for (const Box& slot : slots) {
        // Inset by half of the one-pixel stroke, and laid twice because the fill uses up the path.
        page.Rounded(slot.Inset(0.5), 2.5);
        page.Fill(kEarth, 0.3);
        page.Rounded(slot.Inset(0.5), 2.5);
        page.Stroke(1, kGoldDark, 0.6);
    }
}

void MakePage(WorldFiles& files, const std::string& button, const char* caption, const std::string& name,
              const std::vector<Box>& slots) {
    Canvas page(396, 280);
    // The page's picture starts at 12, 21.5 of the frame. The bench at 14, 46 thus lands at 2,
    // 24.5 on it.
    cairo_translate(page.pen(), -12, -21.5);
    DrawBench(page, slots);
    // It shares the bench's upper left corner, so it has to be drawn after the bench, which would
    // cover it.
    if (button == "compound") DrawField(page, kModes);
    files.Pack(kPack, Gbk("\\spr\\ui3\\铸造装备\\分页" + name + ".spr"), Sprite({&page}));

    Canvas resting(78, 26), chosen(78, 26);
    DrawButton(resting, {1, 1, 74, 25}, caption, 12, ButtonLook::Normal);
    chosen.Rounded({1, 2, 74, 23}, 6);
    chosen.FillDown(2, 25, kGoldLight, kGold);
    chosen.Text(caption, 38, 13.5, 12, kInk);
    files.Pack(kPack, kFolder + button + "btn.spr", Sprite({&resting, &chosen}));
}

/// Embers that gather in a glow, which swells and fades.
void MakeEffect(WorldFiles& files, const std::string& name, int width, int height) {
    constexpr int kFrames = 10, kEmbers = 12;
    SprWriter sprite(width, height);
    for (int frame = 0; frame < kFrames; frame++) {
        // Time is taken in the middle of a frame and runs from 0.05 to 0.95. The sine is therefore
        // above zero in all ten frames, with about 0.16 in the first and the last and 0.99 in the
        // two middle ones.
        const double time = (frame + 0.5) / kFrames, strength = std::sin(time * std::numbers::pi);
        Canvas light(width, height);
        // The cast keeps the ratio from being a whole number: 140 / 96 would give 1 and not 1.46.
        light.Glow(width / 2., height / 2., width / 2., kFire, strength, double(height) / width);
        light.Glow(width / 2., height / 2., width / 3. * strength, kGoldLight, strength, double(height) / width);
        for (int ember = 0; ember < kEmbers; ember++) {
            // The embers stand 30 degrees apart, turn slowly with time and draw in from 0.43 to
            // 0.02 of the picture's size, so their centres stay inside it.
            const double angle = 2 * std::numbers::pi * ember / kEmbers + 2 * time, reach = 0.45 * (1 - time);
            light.Glow(width * (0.5 + reach * std::cos(angle)), height * (0.5 + reach * std::sin(angle)), 4, kGoldLight,
                       1);
        }
        sprite.AddFrame(light.Picture().rgba, width, height);
    }
    files.Pack(kPack, kFolder + name + ".spr", sprite.Finish());
}

}  // namespace

void MakeFoundryWindow(WorldFiles& files) {
    MakeFrame(files);
    MakePage(files, "compound", "Tinh luyện", "合成", {{109, 66, 54, 54}, {171, 179, 54, 54}, {45, 179, 54, 54}});
    MakePage(files, "distill", "Trích lấy", "提取",
             WithMaterials({{50, 86, 54, 110}, {124, 91, 26, 26}, {124, 168, 26, 26}}, 168, 88));
    MakePage(files, "forge", "Chế tạo", "打造", {{103, 91, 54, 110}, {199, 56, 26, 26}});
    MakePage(files, "enchase", "Khảm nạm", "镶嵌",
             WithMaterials({{50, 86, 54, 110}, {124, 109, 26, 26}, {124, 151, 26, 26}}, 168, 88));
    MakePage(files, "atlas", "Đồ phổ", "图谱", AtlasSlots());
    MakeEffect(files, "effect", 80, 80);
    MakeEffect(files, "effect2", 96, 140);
}
