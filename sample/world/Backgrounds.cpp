/*
 * Paints the landscapes of the sample world and packs them: the backgrounds before the game, the
 * pictures behind the update screen and the small views of the home towns. Four sceneries serve
 * them all, so a change to one shows in several pictures. Each function picks a scenery, adapts a
 * copy where it needs to, lets DrawLandscape paint it and hands the encoded bytes to WorldFiles.
 */
#include "sample/world/Contents.h"
#include "sample/world/Landscape.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <array>

// Serves the first background, the river of the loader and one home town. Designated initializers
// have to keep the order in which Scenery declares its fields; those left out keep their defaults.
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

void MakeBackground(WorldFiles& files, int number) {
    struct Background {
        const char* element;
        const char* fallback;  ///< read by content, whatever the name says
        const Scenery& scenery;
    };
    static const Background kBackgrounds[] = {{"morning", "loginbg-qelt.png", kMorning},
                                              {"dusk", "loginbg_2-9-qelt.jpg", kDusk}};
    // The number is the row of the table, so it has to be 0 or 1.
    const auto& [element, fallback, scenery] = kBackgrounds[number];
    Canvas canvas(1920, 1080);  // the shape of the screen, over which it is stretched
    DrawLandscape(canvas, scenery);
    const engine::Bytes picture = canvas.Jpeg();
    // The same JPEG bytes go out twice, into the pack under the element's name and as a file of
    // their own under the fallback's.
    files.Pack("scenes.pak", std::string("\\spr\\ui3\\loginui\\") + element + ".jpg", picture);
    files.Package(fallback, picture);
}

/// A landscape with the game's name.
void MakeLoaderPicture(WorldFiles& files, int number) {
    // A copy, so that the new seeds leave the morning of the other pictures alone.
    Scenery river = kMorning;
    river.seed = 12, river.branchSeed = 0;
    // The order has to match kNames below: 0 is autumn and "news", 1 the night sky and "heroes", 2
    // the river. The array holds copies, so the changes that follow stay in this picture.
    Scenery scenery = std::array{kAutumn, kNightSky, river}[static_cast<size_t>(number)];
    scenery.lightX = 0.84, scenery.lightY = 0.19;  // beside the name
    scenery.waterline = 0.66;                      // the progress bar lies on open water
    scenery.birds = false;

    constexpr int kWidth = 1920, kHeight = 1080;
    constexpr double kSize = 140;
    Canvas canvas(kWidth, kHeight);
    DrawLandscape(canvas, scenery);
    // Drawn before the text, so that it lies beneath it. Its middle, at 0.31 of the height, is
    // between the two lines at 0.28 and 0.395.
    canvas.Glow(kWidth * 0.5, kHeight * 0.31, kSize * 4, kNight, 0.5, 0.4);
    DrawGoldText(canvas, "Vân Sơn Ký", kWidth * 0.5, kHeight * 0.28, kSize);
    DrawGoldText(canvas, "Giang hồ một cõi mây ngàn", kWidth * 0.5, kHeight * 0.395, kSize * 0.3);

    const engine::Bytes picture = canvas.Jpeg();
    constexpr const char* kNames[] = {"news", "heroes", "river"};
    files.Package(std::string("ui/loader/jianghu-") + kNames[number] + ".jpg", picture);
    if (number == 0) files.Package("longin_bg.png", picture);  // for a client without the others
}

void MakePlaces(WorldFiles& files) {
    struct Place {
        const char* name;
        Scenery scenery;
        unsigned seed;
    };
    // Taken by value because the elements of the braced list are const, and the seed inside the
    // scenery is replaced below. The name becomes the file's name in the pack.
    for (Place place : {Place{"van_khe", kMorning, 70}, Place{"thach_linh", kAutumn, 81}, Place{"lien_tri", kDusk, 92},
                        Place{"nguyet_cang", kNightSky, 103}}) {
        place.scenery.seed = place.seed;
        // On the canvas of 454 x 264 this leaves 14 pixels on the left and 4 on each other side:
        // 14 + 436 + 4 = 454 and 4 + 256 + 4 = 264.
        constexpr Box kPicture = {14, 4, 436, 256};  // the scene sets the picture close to the board's edge
        // The painting has twice the size of the box, 2 x 436 by 2 x 256, so at a scale of 0.5 it
        // fills the box exactly. Change one and the other has to follow.
        Canvas painting(872, 512), canvas(454, 264);
        DrawLandscape(painting, place.scenery);
        canvas.Place(painting.Picture(), kPicture.x, kPicture.y, 0.5);
        // Cairo centres a line on its path, so half of this frame lies outside the picture and
        // needs the margin.
        cairo_rectangle(canvas.pen(), kPicture.x, kPicture.y, kPicture.w, kPicture.h);
        canvas.Stroke(3, kGold);
        cairo_rectangle(canvas.pen(), kPicture.x + 4, kPicture.y + 4, kPicture.w - 8, kPicture.h - 8);
        canvas.Stroke(0.8, kGoldLight, 0.7);
        files.Pack("scenes.pak", std::string("\\spr\\ui3\\native\\") + place.name + ".png", canvas.Png());
    }
}
