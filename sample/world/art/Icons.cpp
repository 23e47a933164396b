/*
 * Cuts pictures out of one sheet of icons, recolours them and packs each as a sprite of its own.
 * Skills take a whole cell and a colour. Items also lose their black ground and are enlarged or
 * turned to fill their cells of the bag. The cloud and the mask are drawn by hand, but go through
 * the same MakeItemIcon as the items.
 */
#include "sample/world/Contents.h"
#include "sample/world/FlareArt.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/art/Cloud.h"
#include "sample/world/art/Things.h"

#include <algorithm>
#include <numbers>
#include <optional>

namespace {

constexpr int kIcon = 32, kIconsInRow = 8;
constexpr Rgb kPlain = Hex(0x9a9088), kWhite = {1, 1, 1};

constexpr struct {
    const char* name;
    int number;
    Rgb colour;  // of the skill's series
} kSkillIcons[] = {
    {"melee", 1, kPlain},         {"bow", 3, kPlain},          {"hand", 31, kPlain},
    {"jump", 9, kPlain},          {"steal", 17, kPlain},       {"poison", 27, kWood},
    {"ice_wall", 14, kWater},     {"fireball", 34, kFire},     {"piercing_ice", 35, kWater},
    {"arrow_fan", 8, kWood},      {"thunder_ring", 7, kEarth}, {"stone_spikes", 21, kEarth},
    {"frost", 24, kWater},        {"quake", 10, kEarth},       {"thrown_axe", 33, kFire},
    {"returning_axe", 26, kWood}, {"jump_attack", 22, kMetal}, {"many_attack", 23, kMetal},
    {"ghost_attack", 32, kMetal}, {"passive", 6, kMetal},      {"aura", 19, kWood},
    {"shield", 4, kWater},
};

// A row that gives its values by position must spell out width and height, even when both are 1,
// to reach the tint.
struct ItemIcon {
    const char* name;
    int number;
    int width = 1, height = 1;  ///< cells of the bag, as the item's table has them
    std::optional<Rgb> tint{};
    int eighths = 0;  ///< of a turn, clockwise: they put a long thing upright
};

// Several things may share a picture and differ by tint alone: 71 is "steel" as it is, and the
// various scraps when coloured.
constexpr ItemIcon kItemIcons[] = {
    {.name = "sword", .number = 97, .height = 3, .eighths = -1},
    {.name = "staff", .number = 104, .height = 3, .eighths = 1},
    {.name = "gold_sword", .number = 98, .height = 3, .tint = kMetal, .eighths = -1},
    {"great_sword", 99, 2, 3},
    {"bow", 113, 2, 3},
    {"cloth_armor", 129, 2, 3},
    {"leather_armor", 145, 2, 3},
    {"mage_armor", 137, 2, 3},
    {"plate_armor", 161, 2, 3},
    {"gold_armor", 161, 2, 3, kMetal},
    {"cape", 185, 1, 1},
    {"cloth_helm", 208, 2, 2, kWood},
    {"leather_helm", 144, 2, 2},
    {"mage_helm", 136, 2, 2},
    {"plate_helm", 160, 2, 2},
    {"gold_helm", 160, 2, 2, kMetal},
    {"boots", 176, 2, 2},
    {"gold_boots", 164, 2, 2, kMetal},
    {"belt", 208, 2, 1},
    {"cuff", 146, 1, 2},
    {"pendant", 69, 1, 2},
    {"ring", 199},
    {"gold_ring", 207},
    {"silver_ring", 204},
    {"amulet", 214},
    {"seal", 218},
    {"ornament", 219},
    {"life_potion", 64},
    {"mana_potion", 65},
    {"portal", 72},
    {"letter", 224},
    {"book", 225},
    {"ore", 68},
    {"steel", 71},
    {"crystal", 68, 1, 1, Hex(0x9a6ae0)},
    {"raw_ore", 68, 1, 1, kPlain},
    {"attribute_ore", 68, 1, 1, kFire},
    {"lucky_dew", 64, 1, 1, kMetal},
    {"pattern", 72, 1, 1, kMetal},
    {"gold_scraps", 71, 1, 1, kMetal},
    {"silver_scraps", 71, 1, 1, kWhite},
    {"copper_scraps", 71, 1, 1, kEarth},
    {"iron_scraps", 71, 1, 1, kWater},
    {"jade_scraps", 71, 1, 1, kWood},
    {"cinnabar_scraps", 71, 1, 1, kSeal},
};

/// Without its outermost `rim` pixels.
engine::Image Icon(int number, int rim = 0) {
    // Number 97 with a rim of 1 is column 1, row 12: a square of 30 pixels from (33, 385).
    return BrightPart(FlarePicture("images/icons/icons.png"), number % kIconsInRow * kIcon + rim,
                      number / kIconsInRow * kIcon + rim, kIcon - 2 * rim, kIcon - 2 * rim);
}

/// Black and white stay; the grey at `middle` becomes the colour.
void Tint(engine::Image& picture, Rgb colour, double middle) {
    // `middle` must lie strictly between 0 and 1, as both it and 1 - middle are divisors. With
    // 0.6, a grey of 0.3 lands halfway from black to the colour, and 0.8 halfway from the colour
    // to white. Alpha is left alone.
    for (size_t i = 0; i < picture.rgba.size(); i += 4) {
        uint8_t* const pixel = &picture.rgba[i];
        const double grey = (pixel[0] + pixel[1] + pixel[2]) / (3 * 255.);
        const Rgb tinted =
            grey < middle ? Mix({}, colour, grey / middle) : Mix(colour, kWhite, (grey - middle) / (1 - middle));
        for (int channel = 0; const double value : {tinted.r, tinted.g, tinted.b})
            pixel[channel++] = static_cast<uint8_t>(value * 255);
    }
}

/// The art's items lie on black squares.
void RemoveBlack(engine::Image& picture) {
    constexpr int kBlack = 14, kSteepness = 8;
    for (size_t i = 0; i < picture.rgba.size(); i += 4) {
        uint8_t* const pixel = &picture.rgba[i];
        // The brightest channel decides: 14 or less becomes clear, 20 gets an alpha of 48, and
        // from 46 up the pixel keeps its own alpha. That alpha is the upper limit, so nothing
        // grows more opaque.
        pixel[3] = std::clamp((std::max({pixel[0], pixel[1], pixel[2]}) - kBlack) * kSteepness, 0, int{pixel[3]});
    }
}

void MakeItemIcon(WorldFiles& files, const std::string& name, int width, int height,
                  const std::function<void(Canvas&)>& drawAroundOrigin) {
    Canvas canvas(width * kIcon, height * kIcon);
    // The origin moves to the middle, so the drawing functions need not know the size: a sword of
    // 1 by 3 cells has it at (16, 48).
    cairo_translate(canvas.pen(), canvas.Width() / 2., canvas.Height() / 2.);
    drawAroundOrigin(canvas);
    files.Pack(kThingPack, "\\spr\\item\\" + name + ".spr", Sprite({&canvas}));
}

void DrawItem(Canvas& canvas, const ItemIcon& item) {
    engine::Image picture = Icon(item.number, 1);
    // Before the tint, because it judges by brightness, which Tint changes.
    RemoveBlack(picture);
    if (item.tint) Tint(picture, *item.tint, 0.6);
    // A turned picture lies along its diagonal: 30 pixels times 2.2 is 66, whose diagonal of about
    // 93 fits the 96 of three cells. Others are scaled to the shorter side, so 2 by 3 cells give
    // 60 pixels within 64.
    const double scale = item.eighths ? 2.2 : std::min(item.width, item.height), half = picture.width * scale / 2;
    cairo_rotate(canvas.pen(), item.eighths * std::numbers::pi / 4);
    canvas.Place(picture, -half, -half, scale);
}

void DrawMount(Canvas& canvas) {
    constexpr int kDownLeft = 1;
    cairo_scale(canvas.pen(), 0.9, 0.9);
    // After the scaling, so the shift is 2.7 pixels of the canvas.
    cairo_translate(canvas.pen(), -3, 0);
    DrawCloud(canvas, kDownLeft, 0);
}

/// A goblin's face.
void DrawMask(Canvas& canvas) {
    cairo_t* const pen = canvas.pen();
    // Each half runs from the brow down to the chin, and filling closes it along the middle. The
    // ears reach 15 to either side, just inside the 16 that one cell allows.
    for (const double side : {-1., 1.}) {
        cairo_move_to(pen, 0, -12);
        cairo_curve_to(pen, 5 * side, -12, 8 * side, -9, 9 * side, -6);
        cairo_line_to(pen, 15 * side, -10);
        cairo_curve_to(pen, 13 * side, -1, 10 * side, 0, 9 * side, 2);
        cairo_curve_to(pen, 8 * side, 9, 4 * side, 13, 0, 13);
    }
    canvas.FillDown(-12, 13, kWood, Mix(kWood, kNight, 0.5));
    for (const double side : {-1., 1.}) {
        cairo_move_to(pen, 1.5 * side, -1);
        cairo_line_to(pen, 7.5 * side, -5);
        cairo_line_to(pen, 6 * side, 0.5);
        canvas.Fill(kNight);
    }
    // Angles grow clockwise as y points down, so this is the lower part of the circle: a grin.
    cairo_arc(pen, 0, 1, 7, 0.7, std::numbers::pi - 0.7);
    canvas.Stroke(2, kNight);
}

}  // namespace

void MakeIcons(WorldFiles& files) {
    for (const auto& [name, number, colour] : kSkillIcons) {
        // No rim is cut and RemoveBlack is not called, so a skill keeps its whole square.
        engine::Image picture = Icon(number);
        Tint(picture, colour, 0.7);
        Canvas canvas(kIcon, kIcon);
        canvas.Place(picture, 0, 0);
        files.Pack(kThingPack, "\\spr\\skill\\icon\\" + std::string(name) + ".spr", Sprite({&canvas}));
    }
    // The drawing function is called before MakeItemIcon returns, so it may hold the item by
    // reference.
    for (const ItemIcon& item : kItemIcons)
        MakeItemIcon(files, item.name, item.width, item.height, [&](Canvas& canvas) { DrawItem(canvas, item); });
    MakeItemIcon(files, "cloud", 2, 3, DrawMount);
    MakeItemIcon(files, "mask", 1, 1, DrawMask);
}
