// The shop of a person, and the treasure shop with its cards and its purchase dialog.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/windows/ButtonFiles.h"

#include <functional>
#include <utility>

namespace {

/// `sign` draws around the middle of its face.
void PackageSignButton(WorldFiles& files, const std::string& stem, int width, int height,
                       const std::function<void(Canvas&, double x, double y, Rgb)>& sign) {
    // The face is drawn first and the sign on top of it, once for each look that PackageButton
    // asks for.
    PackageButton(files, stem, width, height, [&](Canvas& canvas, Box box, ButtonLook look) {
        DrawBlankButton(canvas, box, look);
        // The sign moves with the face: 1 below the middle when pressed, 1 above it otherwise.
        sign(canvas, box.MiddleX(), box.MiddleY() + (look == ButtonLook::Pressed ? 1 : -1),
             look == ButtonLook::Disabled ? Hex(0xa79c8f) : kGoldLight);
    });
}

/// `way`: -1 to the left, 1 to the right.
void DrawArrow(Canvas& canvas, double x, double y, double way, Rgb colour) {
    // `way` mirrors the arrow around `x`. With x = 52 and way = -1 the tip is at 47 and the base
    // at 56.
    cairo_move_to(canvas.pen(), x + 5 * way, y);
    cairo_line_to(canvas.pen(), x - 4 * way, y - 5.5);
    cairo_line_to(canvas.pen(), x - 4 * way, y + 5.5);
    cairo_close_path(canvas.pen());
    canvas.Fill(colour);
}

/// The client lays unseen controls over the four buttons.
void MakeShop(WorldFiles& files) {
    // The buttons are part of the picture and have only their normal look, so moving one here also
    // parts it from the client's control.
    Canvas shop(216, 392);
    DrawBoard(shop, {0, 0, 216, 392}, 1);
    DrawGoldText(shop, "Cửa hàng", 108, 26, 18);
    DrawGrid(shop, {24.5, 44.5, 27, 27}, 6, 10);
    // `x` is the middle of a button 32 wide: 52 gives 36 to 68, and 180 gives 164 to 196. The
    // arrow stands at 344, 1 above the button's middle, as signs do on an unpressed face.
    for (const auto& [x, way] : {std::pair{52., -1.}, std::pair{180., 1.}}) {
        DrawButton(shop, {x - 16, 333, 32, 24}, "", 12, ButtonLook::Normal);
        DrawArrow(shop, x, 344, way, kGoldLight);
    }
    // 116 is halfway between the two arrow buttons.
    DrawFlourish(shop, 116, 344, 40);
    DrawButton(shop, {59, 362, 44, 24}, "Mua", 12, ButtonLook::Normal);
    DrawButton(shop, {148, 362, 48, 24}, "Đóng", 12, ButtonLook::Normal);
    files.Pack("shops.pak", "\\ui\\spr\\cuahang.spr", Sprite({&shop}));
}

void MakeTreasureShop(WorldFiles& files) {
    Canvas frame(960, 640);
    DrawBoard(frame, {0, 0, 960, 640}, 1);
    DrawFlourish(frame, 480, 66, 170);
    DrawField(frame, {30, 132, 900, 412});
    // The fields end at 326 and 930, so both keep 30 from the frame's sides, in line with the
    // large field above.
    for (const double left : {30., 634.}) DrawField(frame, {left, 572, 296, 30});
    files.Package("ui/zarv/frame.png", frame.Png());

    Canvas card(280, 175);
    card.Rounded({0, 0, 280, 175}, 6);
    card.FillDown(0, 175, kLacquerLight, kLacquer);
    // The outline is laid anew for the rim, 1 further in, so that a stroke of 1.4 is not cut off
    // at the card's edge.
    card.Rounded({1, 1, 278, 173}, 5.5);
    card.Stroke(1.4, kGold);
    cairo_move_to(card.pen(), 12, 35.5);
    cairo_line_to(card.pen(), 268, 35.5);
    card.Stroke(1, kGold, 0.5);
    DrawCell(card, {13, 40, 54, 51});
    files.Package("ui/zarv/item.png", card.Png());
    // No sign is needed here, so DrawBlankButton itself serves as the painter.
    PackageButton(files, "ui/zarv/buy", 94, 23, DrawBlankButton);

    Canvas purchase(512, 440);
    DrawBoard(purchase, {0, 0, 512, 440}, 1);
    DrawFlourish(purchase, 256, 63, 150);
    DrawCell(purchase, {26, 71, 96, 96});
    DrawField(purchase, {140, 276, 226, 34});
    files.Package("ui/zarv/purchase.png", purchase.Png());
}

/// The marketplace has them too.
void MakePanelButtons(WorldFiles& files) {
    const std::string folder = "ui/marketplace/buttons/";
    PackageButton(files, folder + "tab", 256, 32, DrawBlankButton);
    for (const auto& [name, way] : {std::pair{"previous", -1.}, std::pair{"next", 1.}})
        PackageSignButton(files, folder + name, 32, 28, [way](Canvas& canvas, double x, double y, Rgb colour) {
            // `way` is captured by value, so each button keeps its own direction.
            DrawArrow(canvas, x, y, way, colour);
        });
    PackageSignButton(files, folder + "close", 32, 32, [](Canvas& canvas, double x, double y, Rgb colour) {
        // Both bars go into one path and are stroked together: -5.5 runs from top right to bottom
        // left, 5.5 from top left to bottom right.
        for (const double side : {-5.5, 5.5}) {
            cairo_move_to(canvas.pen(), x - side, y - 5.5);
            cairo_line_to(canvas.pen(), x + side, y + 5.5);
        }
        canvas.Stroke(2.4, colour);
    });
}

}  // namespace

void MakeShopWindows(WorldFiles& files) {
    MakeShop(files);
    MakeTreasureShop(files);
    MakePanelButtons(files);
}
