#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "sample/world/Art.h"
#include "sample/world/Landscape.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <cmath>
#include <numbers>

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
                                 .branch = true};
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
                                  .lightX = 0.72,
                                  .lightY = 0.24,
                                  .boats = true,
                                  .branch = true,
                                  .birds = false};
static const Scenery kAutumn = {.seed = 48,
                                .sky = Hex(0x7c8f8d),
                                .horizon = Hex(0xf1d9a6),
                                .far = Hex(0xb59a6d),
                                .near = Hex(0x4b2a1a),
                                .light = Hex(0xfff0c4),
                                .lightX = 0.28,
                                .lightY = 0.3,
                                .pagoda = true};

static void PaintTo(WorldFiles& files, const std::string& name, const Scenery& scenery, int width, int height) {
    Canvas canvas(width, height);
    DrawLandscape(canvas, scenery);
    files.Package(name, canvas.Jpeg());
}

void MakeBackgrounds(WorldFiles& files) {
    Canvas morning(1920, 1000), dusk(1920, 1000);
    DrawLandscape(morning, kMorning);
    DrawLandscape(dusk, kDusk);
    files.Pack("scenes.pak", "\\spr\\ui3\\loginui\\morning.jpg", morning.Jpeg());
    files.Pack("scenes.pak", "\\spr\\ui3\\loginui\\dusk.jpg", dusk.Jpeg());
    files.Package("loginbg-qelt.png", morning.Jpeg());  // read by content, whatever the name says
    files.Package("loginbg_2-9-qelt.jpg", dusk.Jpeg());
}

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
    PaintTo(files, "ui/loader/jianghu-news.jpg", kAutumn, 1920, 1080);
    PaintTo(files, "ui/loader/jianghu-heroes.jpg", kNightSky, 1920, 1080);
    PaintTo(files, "ui/loader/jianghu-river.jpg", kMorning, 1920, 1080);
    PaintTo(files, "longin_bg.png", kAutumn, 1280, 720);

    for (const auto& [style, colour] :
         {std::pair{"a", Hex(0xd2512f)}, std::pair{"b", Hex(0x3f9a7c)}, std::pair{"c", Hex(0xd09a2f)}}) {
        const std::string name = std::string("ui/loader/progress-") + style;
        MakeProgressBar(files, name + "-frame.png", name + "-fill.png", name + "-glow.png", colour);
    }
    MakeProgressBar(files, "updateStart.png", "updateEnd.png", "", Hex(0xd2512f));
    MakeProgressBar(files, "vn/updateStart.png", "vn/updateEnd.png", "", Hex(0xd2512f));
    MakeProgressBar(files, "loadingStart.png", "loadingEnd.png", "", Hex(0xd2512f));

    Canvas shade(64, 256);
    cairo_rectangle(shade.pen(), 0, 0, 64, 256);
    shade.FillDown(0, 256, kNight, kNight, 0, 0.85);
    files.Package("ui/loader/footer-shade.png", shade.Png());

    Canvas badge(440, 132);
    DrawBoard(badge, {0, 0, 440, 132}, 0.85);
    badge.Rounded({20, 22, 96, 88}, 12);
    badge.Fill(kSeal);
    badge.Text("18+", 68, 66, 46, kPaper);
    badge.Text("Chơi quá 180 phút một ngày", 274, 48, 23, kPaper);
    badge.Text("sẽ ảnh hưởng xấu đến sức khỏe", 274, 84, 23, kPaper);
    files.Package("ui/18plus.png", badge.Png());
}

static void DrawWing(Canvas& canvas, double side, double spread) {
    cairo_t* const pen = canvas.pen();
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

void MakeDecorations(WorldFiles& files) {
    Canvas logo(600, 260);
    logo.Glow(300, 130, 290, kNight, 0.75, 0.42);
    DrawGoldText(logo, "Vân Sơn Ký", 300, 112, 104);
    DrawFlourish(logo, 300, 186, 200);
    DrawGoldText(logo, "Giang hồ một cõi mây ngàn", 300, 212, 30);
    files.Pack("ui.pak", "\\spr\\ui3\\logo_vn.png", logo.Png());

    Canvas butterfly(130, 110);
    cairo_translate(butterfly.pen(), 65, 62);
    cairo_rotate(butterfly.pen(), 0.3);
    cairo_scale(butterfly.pen(), 0.7, 0.7);
    DrawWing(butterfly, -1, 0.8);
    DrawWing(butterfly, 1, 1);
    cairo_move_to(butterfly.pen(), 0, -16);
    cairo_line_to(butterfly.pen(), 0, 30);
    cairo_set_line_cap(butterfly.pen(), CAIRO_LINE_CAP_ROUND);
    butterfly.Stroke(6, kNight);
    files.Pack("ui.pak", "\\spr\\ui3\\loginui\\butterfly.png", butterfly.Png());

    constexpr int kWidth = 800, kHeight = 400, kFrames = 24, kLeaves = 9;
    SprWriter leaves(kWidth, kHeight);
    leaves.head.interval = 100;
    for (int frame = 0; frame < kFrames; frame++) {
        Canvas canvas(kWidth, kHeight);
        for (int leaf = 0; leaf < kLeaves; leaf++) {
            const double way = std::fmod(frame / double(kFrames) + leaf * 0.37, 1.),
                         phase = way * 4 * std::numbers::pi + leaf;
            cairo_save(canvas.pen());
            cairo_translate(canvas.pen(), kWidth * (1.02 - way * 1.04) + 20 * std::sin(phase),
                            kHeight * (0.08 + 0.1 * leaf) * (0.4 + 0.8 * way) + 14 * std::cos(phase));
            cairo_rotate(canvas.pen(), phase);
            cairo_scale(canvas.pen(), 1, 0.35 + 0.65 * std::abs(std::cos(phase * 0.7)));
            cairo_move_to(canvas.pen(), -9, 0);
            cairo_curve_to(canvas.pen(), -4, -7, 5, -6, 9, 0);
            cairo_curve_to(canvas.pen(), 5, 6, -4, 7, -9, 0);
            canvas.Fill(leaf % 3 ? Hex(0xf0a0ac) : Hex(0xe9c06a), std::min(1., 6 * std::min(way, 1 - way)));
            cairo_restore(canvas.pen());
        }
        leaves.AddFrame(canvas.Picture().rgba, kWidth, kHeight);
    }
    files.Pack("ui.pak", Gbk("\\spr\\ui3\\登入界面\\界面小动画\\叶子飘过.spr"), leaves.Finish());
}

void MakePlaces(WorldFiles& files) {
    const std::pair<const char*, Scenery> places[] = {
        {"ba_lang", kMorning}, {"phuong_tuong", kAutumn}, {"duong_chau", kDusk}, {"dai_ly", kNightSky}};
    for (const auto& [name, scenery] : places) {
        Canvas canvas(444, 262);
        DrawLandscape(canvas, scenery);
        files.Pack("scenes.pak", std::string("\\spr\\ui3\\native\\") + name + ".jpg", canvas.Jpeg());
    }
}
