/*
 * Paints the sample world's pictures on Canvas objects and hands them, encoded as JPEG, PNG or a
 * sprite, to WorldFiles under their fixed names. The constant sceneries at the top feed the
 * landscapes; a function that needs a variant changes a copy, so the constants stay the same for
 * the others. Painting runs from back to front within each picture, because later strokes cover
 * earlier ones. The functions share no state beyond these constants and the WorldFiles they are
 * given.
 */
#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "sample/world/Art.h"
#include "sample/world/Landscape.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <cmath>
#include <numbers>

// The designators must keep the order in which Scenery declares its fields; a field left out takes
// its default from there.
static const Scenery kMorning = {.seed = 7,
                                 .sky = Hex(0x3f6f8f),
                                 .horizon = Hex(0xf4dcb4),
                                 .far = Hex(0x8fa9ab),
                                 .near = Hex(0x1f3a3c),
                                 .light = Hex(0xfff3cf),
                                 .lightX = 0.5,
                                 .lightY = 0.36,
                                 .boats = true,
                                 .pagoda = true,
                                 .branchSeed = 10};
static const Scenery kDusk = {.seed = 21,
                              .sky = Hex(0x2b2349),
                              .horizon = Hex(0xe58f5a),
                              .far = Hex(0x7a5a74),
                              .near = Hex(0x1d1a2c),
                              .light = Hex(0xffd9a0),
                              .lightX = 0.5,
                              .lightY = 0.5,
                              .lightSize = 0.06,
                              .pagoda = true,
                              .birds = true};
static const Scenery kNightSky = {.seed = 33,
                                  .sky = Hex(0x0b1430),
                                  .horizon = Hex(0x6d8fae),
                                  .far = Hex(0x45607f),
                                  .near = Hex(0x0c1526),
                                  .light = Hex(0xf3f2da),
                                  .lightX = 0.83,
                                  .lightY = 0.24,
                                  .boats = true,
                                  .birds = false,
                                  .branchSeed = 2};
static const Scenery kAutumn = {.seed = 48,
                                .sky = Hex(0x7c8f8d),
                                .horizon = Hex(0xf1d9a6),
                                .far = Hex(0xb59a6d),
                                .near = Hex(0x4b2a1a),
                                .light = Hex(0xfff0c4),
                                .lightX = 0.16,
                                .lightY = 0.3,
                                .pagoda = true};

// The number picks a row of the table unchecked, so it must be 0 or 1. The picture is encoded
// once, and the same JPEG bytes go into the pack and to the fallback name.
void MakeBackground(WorldFiles& files, int number) {
    struct Background {
        const char* element;
        const char* fallback;  ///< read by content, whatever the name says
        const Scenery& scenery;
    };
    static const Background kBackgrounds[] = {{"morning", "loginbg-qelt.png", kMorning},
                                              {"dusk", "loginbg_2-9-qelt.jpg", kDusk}};
    const auto& [element, fallback, scenery] = kBackgrounds[number];
    Canvas canvas(1920, 1000);
    DrawLandscape(canvas, scenery);
    const engine::Bytes picture = canvas.Jpeg();
    files.Pack("scenes.pak", std::string("\\spr\\ui3\\loginui\\") + element + ".jpg", picture);
    files.Package(fallback, picture);
}

/// A landscape with the game's name.
void MakeLoaderPicture(WorldFiles& files, int number) {
    Scenery river = kMorning;  // with the sun beside the name
    river.seed = 12, river.lightX = 0.84, river.lightY = 0.3, river.branchSeed = 0;
    // Entries pair by position with kNames below, so both arrays must change together: number 2
    // paints the river and names it jianghu-river.jpg. The number is not checked and must be 0 to
    // 2.
    const Scenery* const sceneries[] = {&kAutumn, &kNightSky, &river};

    constexpr int kWidth = 1920, kHeight = 1080;
    constexpr double kSize = 140;
    Canvas canvas(kWidth, kHeight);
    DrawLandscape(canvas, *sceneries[number]);
    // The dark glow comes before the texts, or it would dim them. Its centre at 1080 * 0.31 =
    // 334.8 lies between the name at 302.4 and the smaller line at 426.6.
    canvas.Glow(kWidth * 0.5, kHeight * 0.31, kSize * 4, kNight, 0.5, 0.4);
    DrawGoldText(canvas, "Vân Sơn Ký", kWidth * 0.5, kHeight * 0.28, kSize);
    DrawGoldText(canvas, "Giang hồ một cõi mây ngàn", kWidth * 0.5, kHeight * 0.395, kSize * 0.3);

    const engine::Bytes picture = canvas.Jpeg();
    constexpr const char* kNames[] = {"news", "heroes", "river"};
    files.Package(std::string("ui/loader/jianghu-") + kNames[number] + ".jpg", picture);
    if (number == 0) files.Package("longin_bg.png", picture);  // for a client without the others
}

// Frame and fill have the same canvas size, so they match when laid over each other at one
// position. An empty glowName means that no glow is handed over.
static void MakeProgressBar(WorldFiles& files, const std::string& frameName, const std::string& fillName,
                            const std::string& glowName, Rgb colour) {
    constexpr int kWidth = 1400, kHeight = 44;
    Canvas frame(kWidth, kHeight), fill(kWidth, kHeight), glow(120, 120);
    // Inset and corner radius add up to 22, half the height, in each outline: 2 + 20, 3 + 19, 8 +
    // 14, and 11 + 11 for the fill. That keeps the round ends concentric; a new inset needs its
    // radius changed to match.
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
    // These bars have fixed names and no glow: the "Start" picture is the frame and the "End"
    // picture the fill.
    MakeProgressBar(files, "updateStart.png", "updateEnd.png", "", Hex(0xd2512f));
    MakeProgressBar(files, "vn/updateStart.png", "vn/updateEnd.png", "", Hex(0xd2512f));
    MakeProgressBar(files, "loadingStart.png", "loadingEnd.png", "", Hex(0xd2512f));

    Canvas shade(64, 256);
    // The gradient changes only downward, from clear to 0.85 opaque, so all columns are alike.
    cairo_rectangle(shade.pen(), 0, 0, 64, 256);
    shade.FillDown(0, 256, kNight, kNight, 0, 0.85);
    files.Package("ui/loader/footer-shade.png", shade.Png());

    Canvas badge(480, 120);
    DrawBoard(badge, {0, 0, 480, 120}, 0.85);
    badge.Rounded({20, 20, 92, 80}, 12);
    badge.Fill(kSeal);
    // Texts are placed by their middle: the seal spans 20 to 112 across and 20 to 100 down, which
    // gives 66, 60.
    badge.Text("18+", 66, 60, 44, kPaper);
    badge.Text("Chơi quá 180 phút một ngày", 290, 42, 24, kPaper);
    badge.Text("sẽ ảnh hưởng xấu đến sức khỏe", 290, 78, 24, kPaper);
    files.Package("ui/18plus.png", badge.Png());
}

// Draws one wing with its root at the origin, so the caller must set the pen's position, turn and
// scale first. A side of -1 mirrors it to the left, and a spread below 1 narrows it.
static void DrawWing(Canvas& canvas, double side, double spread) {
    cairo_t* const pen = canvas.pen();
    // Only part of the outline scales with size: the points at the root stay put, so the smaller
    // inner line still grows from the body. The path is built anew before each fill or stroke.
    const auto wing = [&](double size) {
        cairo_move_to(pen, 0, 0);
        cairo_curve_to(pen, side * 20 * spread, -58 * size, side * 78 * spread * size, -66 * size,
                       side * 74 * spread * size, -28 * size);
        cairo_curve_to(pen, side * 70 * spread * size, 0, side * 30 * spread, 8, 0, 6);
        cairo_curve_to(pen, side * 40 * spread * size, 10, side * 58 * spread * size, 34 * size,
                       side * 36 * spread * size, 48 * size);
        cairo_curve_to(pen, side * 18 * spread, 52 * size, side * 4, 24, 0, 4);
    };
    wing(1);
    canvas.FillDown(-60, 50, Hex(0xffd27a), Hex(0xd0432c));
    wing(1);
    canvas.Stroke(3, kNight, 0.9);
    wing(0.66);
    canvas.Stroke(1.5, kNight, 0.5);
}

/// Petals and leaves that drift from right to left, in an endless round: after the last frame each has reached the place where
/// the next one on its way began.
static void MakeLeaves(WorldFiles& files) {
    constexpr int kWidth = 800, kHeight = 400, kFrames = 20, kWays = 3, kOnWay = 5;
    SprWriter leaves(kWidth, kHeight);
    leaves.head.interval = 100;
    for (int frame = 0; frame < kFrames; frame++) {
        Canvas canvas(kWidth, kHeight);
        // The remainder of leaf / 3 gives the way and the quotient the place on it, so each of the
        // three ways carries five leaves.
        for (int leaf = 0; leaf < kWays * kOnWay; leaf++) {
            const int way = leaf % kWays;
            // Example: leaf 7 is on way 1 at place 2, so at frame 10 done is (2 + 0.5) / 5 = 0.5
            // and turn is 11.5. One frame past the last it would be 0.6, just where place 3
            // starts. Position, turn, shape and colour depend on done and way alone; anything tied
            // to the leaf's own number would make the round jump.
            const double done = (leaf / kWays + frame / double(kFrames)) / kOnWay, turn = done * 19 + way * 2;
            cairo_save(canvas.pen());
            // On the lowest way the height ends at 0.97 * 400 = 388, and the sway of 10 still
            // keeps the leaf's centre within the canvas.
            cairo_translate(canvas.pen(), kWidth * (1 - done) + 18 * std::sin(turn),
                            kHeight * (0.08 + 0.27 * way + 0.35 * done) + 10 * std::cos(turn));
            cairo_rotate(canvas.pen(), turn);
            // Squeezing the height makes the leaf seem to tumble. The floor of 0.35 keeps the
            // scale from reaching zero, which cairo rejects as an invalid matrix.
            cairo_scale(canvas.pen(), 1, 0.35 + 0.65 * std::abs(std::cos(turn * 0.7)));
            cairo_move_to(canvas.pen(), -8, 0);
            cairo_curve_to(canvas.pen(), -4, -6, 5, -5, 8, 0);
            cairo_curve_to(canvas.pen(), 5, 5, -4, 6, -8, 0);
            // Opacity rises over the first sixth of the way and falls over the last, reaching zero
            // at both ends, so the leap from the left edge back to the right is not seen.
            canvas.Fill(way == 1 ? Hex(0xe9c06a) : Hex(0xf0a0ac), std::min(1., 6 * std::min(done, 1 - done)));
            // Without the restore, each leaf would inherit the shift, turn and squeeze of those
            // before it.
            cairo_restore(canvas.pen());
        }
        leaves.AddFrame(canvas.Picture().rgba, kWidth, kHeight);
    }
    // The name has Chinese signs and must be turned into GBK; the plain ASCII names elsewhere read
    // the same in both encodings.
    files.Pack("ui.pak", Gbk("\\spr\\ui3\\登入界面\\界面小动画\\叶子飘过.spr"), leaves.Finish());
}

void MakeDecorations(WorldFiles& files) {
    Canvas logo(600, 260);
    logo.Glow(300, 130, 290, kNight, 0.75, 0.42);
    DrawGoldText(logo, "Vân Sơn Ký", 300, 112, 90);
    DrawFlourish(logo, 300, 176, 180);
    DrawGoldText(logo, "Giang hồ một cõi mây ngàn", 300, 208, 31);
    files.Pack("ui.pak", "\\spr\\ui3\\logo_vn.png", logo.Png());

    Canvas butterfly(96, 84);
    // Cairo applies the last transformation to the points first: they are scaled, then tilted,
    // then moved to 44, 48.
    cairo_translate(butterfly.pen(), 44, 48);
    cairo_rotate(butterfly.pen(), 0.3);
    cairo_scale(butterfly.pen(), 0.55, 0.55);
    // The left wing is narrower, as if the butterfly were seen half from the side. The body comes
    // last to cover the roots of both wings.
    DrawWing(butterfly, -1, 0.8);
    DrawWing(butterfly, 1, 1);
    cairo_move_to(butterfly.pen(), 0, -16);
    cairo_line_to(butterfly.pen(), 0, 30);
    cairo_set_line_cap(butterfly.pen(), CAIRO_LINE_CAP_ROUND);
    butterfly.Stroke(6, kNight);
    files.Pack("ui.pak", "\\spr\\ui3\\loginui\\butterfly.png", butterfly.Png());

    MakeLeaves(files);
}

void MakePlaces(WorldFiles& files) {
    struct Place {
        const char* name;
        Scenery scenery;
        unsigned seed;
    };
    // Each place is a copy, so setting its seed leaves the shared scenery unchanged.
    for (Place place : {Place{"van_khe", kMorning, 70}, Place{"thach_linh", kAutumn, 81}, Place{"lien_tri", kDusk, 92},
                        Place{"nguyet_cang", kNightSky, 103}}) {
        place.scenery.seed = place.seed;
        constexpr Box kPicture = {14, 4, 436, 256};  // the scene sets the picture close to the board's edge
        // The painting is twice the size of kPicture, 872 by 512 against 436 by 256, and is halved
        // when placed. Change one and the other must follow, or the picture no longer fits its
        // gold lines.
        Canvas painting(872, 512), canvas(454, 264);
        DrawLandscape(painting, place.scenery);
        canvas.Place(painting.Picture(), kPicture.x, kPicture.y, 0.5);
        cairo_rectangle(canvas.pen(), kPicture.x, kPicture.y, kPicture.w, kPicture.h);
        canvas.Stroke(3, kGold);
        cairo_rectangle(canvas.pen(), kPicture.x + 4, kPicture.y + 4, kPicture.w - 8, kPicture.h - 8);
        canvas.Stroke(0.8, kGoldLight, 0.7);
        files.Pack("scenes.pak", std::string("\\spr\\ui3\\native\\") + place.name + ".png", canvas.Png());
    }
}
