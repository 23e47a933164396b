// The storage, and the dialogs of its code.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <utility>

namespace {

constexpr char kPack[] = "storage.pak";

/// The client draws the cells and the lower row of buttons.
void MakeStorage(WorldFiles& files) {
    Canvas frame(226, 400);
    DrawBoard(frame, {0, 0, 226, 400}, 1);
    DrawGoldText(frame, "Rương chứa đồ", 113, 25, 16);
    frame.Rounded({23.5, 41.5, 172, 283}, 2);
    frame.Stroke(1, kGold, 0.75);
    frame.Text("Bạc", 35, 333, 12, kGoldLight);
    DrawField(frame, {50, 325, 165, 17});
    for (const auto& [caption, x] : {std::pair{"Mã khóa", 41.}, {"Đổi mã", 113.}, {"Mở rộng", 185.}})
        DrawButton(frame, {x - 31, 344, 62, 22}, caption, 11, ButtonLook::Normal);
    for (const double x : {41., 113., 185.}) frame.Rounded({x - 35.5, 367.5, 71, 25}, 1);
    frame.Stroke(1.4, kGold);
    files.Pack(kPack, "\\ui\\spr\\box_ruongchuado.spr", Sprite({&frame}));
}

/// Shown at a third of its size.
void MakeTabs(WorldFiles& files) {
    Canvas sheet(240, 168);
    for (const bool chosen : {false, true})
        for (int page = 0; page < 4; page++) {
            const Box tab = Box{page * 60., chosen ? 84. : 0., 60, 84}.Inset(3);
            sheet.Rounded(tab, 10);
            sheet.FillDown(tab.y, tab.Bottom(), chosen ? kGoldLight : kSeal, chosen ? kGold : kLacquerLight);
            sheet.Rounded(tab, 10);
            sheet.Stroke(4, kGold);
            sheet.Text(std::to_string(page + 1), tab.MiddleX(), tab.MiddleY(), 50, chosen ? kInk : kGoldLight);
        }
    files.Package("ui/warehouse/inventory_numbers_a.png", sheet.Png());
}

struct CodeField {
    const char* caption;
    double y;  ///< of its middle, from the lower edge
};

/// The fields lie closer together than they are high, and the stars of a code stand above their middle.
void MakeCodeDialog(WorldFiles& files, const std::string& name, int width, int height, double fieldX,
                    std::initializer_list<CodeField> fields) {
    Canvas frame(width, height);
    DrawSmallBoard(frame, {0, 0, double(width), double(height)});
    const double left = fieldX - 56;
    for (const auto& [caption, y] : fields) {
        frame.Text(caption, (left + 2) / 2, height - y - 2, 11, kGoldLight);
        DrawField(frame, {left, height - y - 11, 112, 17});
    }
    files.Pack(kPack, "\\ui\\chestlock\\" + name + ".spr", Sprite({&frame}));
}

}  // namespace

void MakeStorageWindows(WorldFiles& files) {
    MakeStorage(files);
    MakeTabs(files);
    MakeCodeDialog(files, "createlock", 180, 90, 110, {{"Mã mới", 69}, {"Nhập lại", 45}});
    MakeCodeDialog(files, "changelockchest", 190, 95, 123, {{"Mã cũ", 74}, {"Mã mới", 54}, {"Nhập lại", 36}});
    MakeCodeDialog(files, "unlockchest", 160, 75, 90, {{"Mã", 55}});
    files.Pack(kPack, "\\ui\\input\\btn_ok.spr", ButtonSprite(64, 21, "Đồng ý", 11));
    files.Pack(kPack, "\\ui\\input\\btn_cancel.spr", ButtonSprite(64, 21, "Hủy", 11));
}
