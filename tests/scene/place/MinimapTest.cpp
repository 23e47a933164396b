/*
 * Checks the small map of a place: the picture it paints, the part of that picture in the window,
 * the focus that the view can take from it, and the taps that make the character run. The HUD port
 * is replaced by one that turns the last drawing call into a string, so a test paints and then
 * compares text. The town spans 3 x 3 regions of 512 by 1024 map units; at 16 by 32 units a pixel
 * this is exactly the 96 x 96 picture that the fixture adds before a test opens the map.
 */
#include "base/text/CoreStrings.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/SystemMessage.h"
#include "engine/draw/ImageFile.h"
#include "net/PacketReader.h"
#include "scene/HudPort.h"
#include "scene/place/KScenePlaceMapC.h"
#include "tests/scene/place/PlaceRig.h"

namespace {

struct Minimap : PlaceRig {
    struct Hud : HudPort {
        std::string painted;
        void DrawPrimitives_minmap(int x, int, const tagRECT& regions, std::string_view picture,
                                   bool isDefault) override {
            painted = std::to_string(x) + " " + std::to_string(regions.right) + " " + std::string(picture) +
                      (isDefault ? "!" : "");
        }
    };
    Hud& hud = Plug<Hud>(g_pHud);
    KScenePlaceMapC& map = place.Minimap();

    static constexpr int kLeft = 9 * 512, kTop = 9 * 1024;

    Minimap() { folder.AddLoose("maps/town24.jpg", Picture(96)); }

    static std::string Picture(int size) {
        return std::string(engine::asText(engine::writePng({size, size, std::vector<uint8_t>(size * size * 4, 255)})));
    }
    std::string Painted() {
        place.PaintMap(900, 10);
        return hud.painted;
    }
};

}  // namespace

TEST_F(Minimap, ShowsTheMapsPictureOrTheNeutralOne) {
    folder.AddLoose("maps/field24.jpg", "damaged");
    Open(kMiddle, 2);
    EXPECT_FALSE(place.GetMapInfo());

    Open();
    EXPECT_EQ(Painted(), "900 11 \\maps\\town24.jpg");
    EXPECT_EQ(map.GetMapRect().bottom, kTop + 96 * 32);

    // Until this neutral picture exists, the damaged one of the field leaves the map without info.
    folder.AddPackaged("map/default_vn.png", Picture(8));
    Open(kMiddle, 2);
    EXPECT_EQ(Painted(), "900 10 map/default_vn.png!");
    EXPECT_TRUE(place.GetMapInfo());

    folder.AddLoose("maps/town.wor", "[MAIN]\nrect=-1,0,1,1\n");
    Open();
    EXPECT_FALSE(place.GetMapInfo());
}

TEST_F(Minimap, TheWindowStaysOnThePicture) {
    Open();
    const auto cornerAt = [&](MapPoint focus) {
        Look(focus);
        return MapPoint{int(map.Window().left - kLeft / 16), int(map.Window().top - kTop / 32)};
    };
    EXPECT_EQ(cornerAt({kLeft + 3200, kTop}), (MapPoint{200, 0})) << "no bound before the picture is shown";
    place.SetMapParam(7, 40, 20);
    // The middle is pixel (48, 48) of the picture; less half of the 40 x 20 window, that gives
    // (28, 38). The far bound below is 96 - 40 = 56 and 96 - 20 = 76.
    EXPECT_EQ(cornerAt(kMiddle), (MapPoint{28, 38}));
    EXPECT_EQ(cornerAt({kLeft, kTop}), (MapPoint{0, 0}));
    EXPECT_EQ(cornerAt({kLeft + 3200, kTop + 6400}), (MapPoint{56, 76}));

    place.SetMapParam(0, 10, 10);
    EXPECT_EQ(map.Window().right - map.Window().left, 40);
    place.SetMapParam(1, 600, 300);
    EXPECT_EQ(map.Window().right - map.Window().left, 512);
    EXPECT_EQ(cornerAt(kMiddle), (MapPoint{0, 0}));
}

TEST_F(Minimap, TheViewCanFollowItAndComeBack) {
    Open();
    place.SetMapFocusPositionOffset(100, 50);
    EXPECT_EQ(place.GetFocusPosition(), kMiddle);
    EXPECT_EQ(map.Focus(), At(100, 25));

    for (int twice = 0; twice < 2; twice++) place.FollowMapMove(true);
    Look(At(10, 0));
    EXPECT_EQ(place.GetFocusPosition(), At(100, 25));
    place.SetMapFocusPositionOffset(-30, 0);
    EXPECT_EQ(place.GetFocusPosition(), At(-20, 0));
    const KSceneMapInfo info = place.GetMapInfo().value();
    EXPECT_EQ(std::tuple(info.focusX, info.offsetX), std::tuple(At(10, 0).x, -30));
    // The town is 1536 units wide, less than twice 1320, so the least and the greatest focus
    // coincide.
    EXPECT_EQ(std::tuple(info.focusMinX, info.focusMaxX), std::tuple(kLeft + 1320, kLeft + 1320));

    place.FollowMapMove(false);
    EXPECT_EQ(place.GetFocusPosition(), At(10, 0));
}

TEST_F(Minimap, WalksToATapAndToCoordinates) {
    EnterWorld();
    Tick();
    place.SetMapParam(7, 40, 20);
    Painted();
    const auto ranTo = [&] {
        // Skips the packet's first byte, then reads x and y; the braces guarantee that order.
        // Something must have been sent before.
        PacketReader run(sent.back());
        return MapPoint{run.skip(1).i32(), run.i32()};
    };

    // The map was painted at (900, 10), so this tap hits the middle of the 40 x 20 window. The
    // target counts in picture pixels, here (337, 337), and 337 * 16 = 5392 is 16 beyond the
    // middle's 5376.
    place.DrawGreenLine(920, 20);
    EXPECT_EQ(map.LineTarget(), (ViewPoint{kMiddle.x / 16 + 1, kMiddle.y / 32 + 1}));
    map.MapGoTo();
    EXPECT_EQ(ranTo(), At(16, 16));
    place.DrawGreenLine(900, 20);
    EXPECT_FALSE(map.LineTarget());

    Forget();
    // These coordinates count in 256 by 512 units: x = 20 is 5120, left of the middle at 5376, so
    // the character's own x has to fall.
    place.FindPos(20, 22);
    EXPECT_EQ(SystemMessages(), std::vector{SystemText(strCoreInfo["MSG_CAN_NOT_PK_SUNYI"])});
    Tick(KPlayer::kMovePause);  // so soon after the other goal this one waits
    ASSERT_FALSE(sent.empty());
    EXPECT_EQ(ranTo(), (MapPoint{20 * 256, 22 * 512}));
    EXPECT_LT(OwnNpc()->GetMpsPos().x, kMiddle.x);
    place.DelGreenLine();
    EXPECT_FALSE(map.LineTarget());
}
