// The bag's stall buttons, the price dialog, another player's stall and the marketplace.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/windows/ButtonFiles.h"

namespace {

constexpr char kPack[] = "stalls.pak";

void MakeBagButtons(WorldFiles& files) {
    // The outer two stand close to the bag's frame, and keep clear of it as the buttons below them do.
    const struct {
        std::string name, caption;
        double left;
    } buttons[] = {
        {"pricing", "Định giá", 7}, {"title", "Lời rao", 5}, {"sell", "Bày bán", 6}, {"selling", "Dọn hàng", 6}};
    for (const auto& [name, caption, left] : buttons) {
        Canvas normal(100, 34), pressed(100, 34);
        DrawButton(normal, {left, 1, 90, 32}, caption, 15, ButtonLook::Normal);
        DrawButton(pressed, {left, 1, 90, 32}, caption, 15, ButtonLook::Pressed);
        files.Pack(kPack, "\\ui\\item\\btn_" + name + ".spr", Sprite({&normal, &pressed}));
    }
}

void MakePriceDialog(WorldFiles& files) {
    Canvas frame(384, 324);
    DrawBoard(frame, {0, 0, 384, 324}, 1);
    DrawFlourish(frame, 192, 32, 100);
    DrawField(frame, {42, 110, 232, 34});
    files.Pack(kPack, "\\ui\\stallprice\\frame.spr", Sprite({&frame}));
    for (const std::string name : {"confirm", "cancel"})
        PackageButton(files, "ui/stallprice/" + name, 136, 46, DrawBlankButton);
}

void MakeStall(WorldFiles& files) {
    Canvas frame(214, 380);
    DrawBoard(frame, {0, 0, 214, 380}, 1);
    DrawTitle(frame, "Sạp hàng", 107, 25, 14);
    frame.Text("Chủ sạp", 46, 51, 11, kGoldLight);
    DrawGrid(frame, {23.5, 59.5, 27, 27}, 6, 10);
    DrawButton(frame, {37, 345, 140, 24}, "Đóng", 13, ButtonLook::Normal);
    files.Pack(kPack, "\\ui\\spr\\khungshopplayer.spr", Sprite({&frame}));
}

/// Its other buttons are those of the treasure shop.
void MakeMarketplace(WorldFiles& files) {
    Canvas frame(960, 640);
    DrawBoard(frame, {0, 0, 960, 640}, 1);
    for (const double x : {290., 670.}) DrawFlourish(frame, x, 50, 110);
    DrawField(frame, {30, 143, 900, 410});
    files.Package("ui/marketplace/frame.png", frame.Png());

    Canvas card(568, 355);  // twice the size at which it is shown
    cairo_scale(card.pen(), 2, 2);
    card.Rounded({0, 0, 284, 177.5}, 6);
    card.FillDown(0, 177.5, Mix(kLacquer, kLacquerLight, 0.6), kLacquer);
    card.Rounded({0.75, 0.75, 282.5, 176}, 5.5);
    card.Stroke(1.2, kGold);
    DrawCell(card, {13, 37, 52, 48});
    for (const double y : {32., 131.}) {
        cairo_rectangle(card.pen(), 13, y, 258, 1);
        card.Fill(kGoldDark);
    }
    files.Package("ui/marketplace/item.png", card.Png());

    const std::string buttons = "ui/marketplace/buttons/";
    PackageButton(files, buttons + "buy", 93, 31, DrawBlankButton);
    PackageButton(files, buttons + "confirm", 93, 31, [](Canvas& canvas, Box box, ButtonLook look) {
        DrawBlankButton(canvas, box, look);
        canvas.Rounded(box.Inset(2.5), 4);
        canvas.Fill(Mix(kWood, kNight, 0.45), look == ButtonLook::Normal ? 0.9 : 0.5);
    });
}

}  // namespace

void MakeStallPictures(WorldFiles& files) {
    MakeBagButtons(files);
    MakePriceDialog(files);
    MakeStall(files);
    MakeMarketplace(files);
}
