/*
 * Paints sprites, pictures and outlines into a test stage and checks the pixels, draw calls and
 * cached textures that result. A typical test puts sprite files into the rig's folder, hands draw
 * units to getIniDataForGame inside rig.Paint, then reads the stage back through Covered, At,
 * QuadsPerCall or Drawn. The fixture points the camera first, so that places on the screen can be
 * written as plain numbers. The last tests turn to the global g_FrameTextures and check when it
 * looks for a file again, decodes anew or forgets a frame.
 */
#include "core/world/KSubWorld.h"
#include "engine/draw/ImageFile.h"
#include "scene/draw/DrawQueue.h"
#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/RepresentUnits.h"
#include "tests/scene/Drawn.h"
#include "tests/scene/SceneRig.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kWhite{}, kBlack{0, 0, 0};

/// The map's pixel (x, 2 y) is the view's (x, y).
class WorldUnits : public testing::Test {
protected:
    WorldUnits() { SubWorld.LookAt({520, 2 * 293}); }

    // The file is stored in lower case with slashes but asked for in mixed case with backslashes,
    // so drawing it also relies on a lookup that ignores both differences. The place is given in
    // view pixels and converted to map coordinates.
    KRUImage Image(const std::string& name, const TestSprite& sprite, ViewPoint at = {300, 300}) {
        rig.folder.AddLoose("spr/" + name + ".spr", sprite.Bytes());
        return {.name = SpriteName("\\Spr\\" + name + ".SPR"), .point = SubWorld.GetMpsByLocalPosition(at)};
    }

    /// Where anything but black is, from the screen's upper left corner: left, top, width, height.
    std::array<int, 4> Covered() const {
        const engine::Image picture = Picture();
        int left = INT_MAX, top = INT_MAX, right = 0, bottom = 0;
        for (int y = 0; y < picture.height; y++)
            for (int x = 0; x < picture.width; x++) {
                const uint8_t* pixel = &picture.rgba[size_t(y * picture.width + x) * 4];
                if (!(pixel[0] | pixel[1] | pixel[2])) continue;
                left = std::min(left, x), right = std::max(right, x + 1);
                // Rows are visited from top to bottom, so the last lit row simply overwrites
                // bottom and needs no max.
                top = std::min(top, y), bottom = y + 1;
            }
        // A lit pixel makes right at least 1, so 0 means that nothing was drawn; the box is then
        // all zeros instead of holding the INT_MAX start values.
        return right ? std::array{left, top, right - left, bottom - top} : std::array<int, 4>{};
    }

    // Takes y from the top, while the stage counts from the bottom and samples pixel centres: row
    // 0 of the 585 rows is read at 584.5.
    Color At(int x, int y) const { return rig.stage.pixel({x + 0.5f, 584.5f - y}); }

    // The counters cover the latest painted frame, so a test reads them straight after its Paint.
    std::vector<int> QuadsPerCall() const {
        std::vector<int> quads;
        for (const auto& call : rig.stage.counters().drawCalls) quads.push_back(call.quads);
        return quads;
    }

    SceneRig rig;
    WorldView& view = rig.ShowWorld();

private:
    engine::Image Picture() const {
        const std::string file = rig.stage.storage() + "frame.png";
        rig.stage.savePicture(file);
        return *readImage(readFile(file));
    }
};

using Box = std::array<int, 4>;

}  // namespace

// The units are placed at (300, 300) and the sprites are 20 by 40 unless a row says otherwise. A
// height of 100 lifts by 86 pixels, since heights are shortened by 887/1024. Anchor 0 adds the
// sprite's offset, giving (305, 307), and kAnchorFrame ignores it. A sprite without a centre of
// its own stays put at width 160, but at width 200 it is moved by the usual centre (160, 192), to
// (140, 108). The last row differs from a plain sprite by its name alone and draws nothing.
TEST_F(WorldUnits, AnchorsSayWhichPointOfASpriteLiesOnItsPlace) {
    const struct {
        const char* name;
        TestSprite sprite;
        uint8_t anchor;
        int height;
        Box expected;
    } rows[] = {
        {"feet", {.offsetX = 5, .offsetY = 7}, kAnchorCentre, 0, {290, 260, 20, 40}},
        {"lifted", {}, kAnchorCentre, 100, {290, 260 - 86, 20, 40}},
        {"area", {.offsetX = 5, .offsetY = 7}, 0, 0, {305, 307, 20, 40}},
        {"frame", {.offsetX = 5, .offsetY = 7}, kAnchorFrame, 0, {300, 300, 20, 40}},
        {"narrow", {.width = 160, .centred = false}, kAnchorCentre, 0, {300, 300, 160, 40}},
        {"wide", {.width = 200, .centred = false}, kAnchorCentre, 0, {140, 108, 200, 40}},
        {"shengguanqindun", {}, kAnchorCentre, 0, {}},
    };
    for (const auto& row : rows) {
        KRUImage image = Image(row.name, row.sprite);
        image.anchor = row.anchor;
        image.height = row.height;
        rig.Paint([&] { getIniDataForGame(image); });
        EXPECT_EQ(Covered(), row.expected) << row.name;
    }
}

// The share (30, 10) is subtracted from the place (300, 300). By the usual centre the same 200
// pixel wide sprite would begin at (140, 108).
TEST_F(WorldUnits, ACoverIsDrawnWholeFromItsShareAndNeverByTheUsualCentre) {
    const KRUImagePart cover{Image("cover", {.width = 200, .centred = false}), {30, 10}};
    rig.Paint([&] { getIniDataForGame(cover); });
    EXPECT_EQ(Covered(), (Box{270, 290, 200, 40}));
}

// Each side has its own limit: the width of 300 shrinks to 256, while the height of 200 stays as
// it is.
TEST_F(WorldUnits, AWallIsSqueezedIntoItsLimitsAndItsPiecesShowTheirOwnColumns) {
    KRUImage4 wall{Image("wall", {.width = 300, .height = 200}), 256, 256};
    wall.anchor = kAnchorFrame;
    rig.Paint([&] { getIniDataForGame(wall); });
    EXPECT_EQ(Covered(), (Box{300, 300, 256, 200}));

    std::vector<uint8_t> rightHalf;
    for (int i = 0; i < 150 * 200; i++) rightHalf.insert(rightHalf.end(), {255, 0, 0, 255});
    // Recolours the cached texture itself, so the next Paint shows the change without decoding the
    // file again.
    g_FrameTextures.Find(wall.name, 0).texture->update(150, 0, 150, 200, rightHalf);
    // Columns count after squeezing: 120 to 200 cover x 420 to 500. The red half begins at texture
    // column 150, which is 150 * 256 / 300 = 128 on the screen, so the border lies at x 428,
    // between the two points checked below.
    wall.firstColumn = 120, wall.endColumn = 200;
    rig.Paint([&] { getIniDataForGame(wall); });
    EXPECT_EQ(Covered(), (Box{420, 300, 80, 200}));
    EXPECT_EQ(At(426, 400), kWhite);
    EXPECT_EQ(At(430, 400), kRed);
}

// The point (30, 10) is a pixel of the picture, not a place on the screen. What lies left of it
// and above it is cut off, which leaves 70 by 40 of the 100 by 50.
TEST_F(WorldUnits, ABackdropShowsItsOwnPointInTheScreensCorner) {
    rig.folder.AddLoose("sky.png", asText(writePng({100, 50, std::vector<uint8_t>(100 * 50 * 4, 255)})));
    const KRUImage sky{.name = SpriteName("\\sky.png"), .point = {30, 10}, .type = ImageType::Picture};
    rig.Paint([&] { getIniDataForGame(sky, {.local = true}); });
    EXPECT_EQ(Covered(), (Box{0, 0, 70, 40}));
}

// An alpha of 128 has no effect on an ordinary sprite, as the first row stays white. A ghost uses
// it in place of both the tint and the sprite's own alpha of 30: white at 128 over black gives
// 128.
TEST_F(WorldUnits, TintsAndGhostsColourASpriteAndTheToneDoesNot) {
    KRUImage image = Image("white", {.color = {255, 255, 255, 255}}),
             faint = Image("faint", {.color = {255, 255, 255, 30}});
    image.alpha = faint.alpha = 128;
    renderer().tone.brightness = 0.2f;
    const struct {
        const KRUImage& image;
        ImageStyle style;
        Color expected;
    } rows[] = {
        {image, {}, kWhite},
        {image, {.tint = NpcStateGraphic::Frozen}, {179, 90, 0}},
        {image, {.tint = NpcStateGraphic::Stunned}, {39, 24, 31}},
        {image, {.tint = NpcStateGraphic::Poisoned}, {39, 100, 157}},
        {image, {.tint = NpcStateGraphic::Burning}, kWhite},
        {faint, {.tint = NpcStateGraphic::Frozen, .ghost = true}, {128, 128, 128}},
    };
    for (const auto& row : rows) {
        rig.Paint([&] { getIniDataForGame(row.image, row.style); });
        const Color seen = At(300, 280);
        // The three channel differences are added up, and a sum of 3 is allowed for rounding.
        EXPECT_LE(
            std::abs(seen.r - row.expected.r) + std::abs(seen.g - row.expected.g) + std::abs(seen.b - row.expected.b),
            3)
            << &row - rows;
    }
}

TEST_F(WorldUnits, OnlyNeighboursShareACallAndAtMost64) {
    const KRUImage a = Image("a", {.color = kRed}), b = Image("b", {.color = kGreen});
    const std::vector many(130, a);
    rig.Paint([&] { getIniDataForGame(many); });
    EXPECT_EQ(QuadsPerCall(), (std::vector{64, 64, 2}));

    // The sequence a, a, b, a merges just the first two. The tinted one has the same texture as
    // its neighbour, yet its style forces a call of its own. Drawn names a sprite once per call,
    // so the merged pair appears as one "a".
    rig.Paint([&] {
        for (const KRUImage& image : {a, a, b, a}) getIniDataForGame(image);
        getIniDataForGame(a, {.tint = NpcStateGraphic::Frozen});
    });
    EXPECT_EQ(QuadsPerCall(), (std::vector{2, 1, 1, 1}));
    EXPECT_EQ(Drawn(rig.stage, {"a", "b"}), (std::vector<std::string>{"a", "b", "a", "a"}));
}

// Cancelling drops what is already queued and ends queueing for the rest of the frame, so b
// reaches the stage although the queue stays empty.
TEST_F(WorldUnits, ACancelledFrameIsDroppedAndAfterItQuadsAreDrawnAtOnce) {
    const KRUImage a = Image("a", {}), b = Image("b", {});
    rig.Paint([&] {
        getIniDataForGame(a);
        view.queue().CancelMobileRepresentFrame();
        getIniDataForGame(b);
        EXPECT_EQ(view.queue().Size(), 0u);
    });
    EXPECT_EQ(Drawn(rig.stage, {"a", "b"}), std::vector<std::string>{"b"});
}

// The zoom is capped at 2. The screen's middle is (520, 292.5), so the sprite's left edge goes
// from 410 to 520 - 2 * 110 = 300 and its feet from 300 to 292.5 + 2 * 7.5 = 307.5. Nodes count y
// upwards, which is why the same feet are given as 285 = 585 - 300.
TEST_F(WorldUnits, SpritesAndNodesZoomAlikeAboutTheMiddleOfTheScreen) {
    const KRUImage image = Image("a", {}, {420, 300});
    view.setCameraZoom(3);
    rig.Paint([&] { getIniDataForGame(image); });
    const Box box = Covered();
    EXPECT_EQ(view.getCameraZoom(), 2);
    EXPECT_EQ(box[0], 300);
    EXPECT_EQ(box[2], 40);
    EXPECT_NEAR(box[1] + box[3], 307.5, 0.5);
    EXPECT_EQ(view.worldRootToScreenPoint({420, 285}), (Vec2{320, 585 - 307.5f}));
    EXPECT_EQ(view.corePointFromScreenPoint({320, 585 - 307.5f}), (Vec2{420, 300}));
}

// Both corners belong to the outline: 100 to 149 is 50 pixels wide and 100 to 129 is 30 high. The
// inside stays black.
TEST_F(WorldUnits, DebuggingLinesAreDrawnAtOnce) {
    const KRepresentUnit unit{SubWorld.GetMpsByLocalPosition({100, 100}), SubWorld.GetMpsByLocalPosition({149, 129})};
    rig.Paint([&] { getIniDataForGame(std::span(&unit, 1), RepresentUnitKind::Outlines); });
    EXPECT_EQ(Covered(), (Box{100, 100, 50, 30}));
    EXPECT_EQ(At(120, 115), kBlack);
}

// A miss is remembered, so a file added afterwards is not seen until a full second has passed
// since the failed search.
TEST_F(WorldUnits, AMissingSpriteIsLookedForOnceASecond) {
    const SpriteName name("\\spr\\late.spr");
    EXPECT_FALSE(g_FrameTextures.Find(name, 0).texture);
    // Called only for the file that it adds.
    Image("late", {});
    rig.folder.OpenPacks({});
    rig.Wait(900ms);
    EXPECT_FALSE(g_FrameTextures.Find(name, 0).texture);
    rig.Wait(100ms);
    EXPECT_TRUE(g_FrameTextures.Find(name, 0).texture);
}

TEST_F(WorldUnits, ATextureThatTheEngineLetGoIsDecodedAnew) {
    const KRUImage image = Image("a", {.color = kRed});
    rig.Paint([&] { getIniDataForGame(image); });
    // After this the cache may no longer count on the texture from the first Paint, so the second
    // one has to load it again.
    textures().dropUnused();
    rig.stage.step();
    rig.Paint([&] { getIniDataForGame(image); });
    EXPECT_EQ(At(300, 280), kRed);
}

// Misses take up entries too, so one missing sprite with thousands of frame numbers is enough to
// fill the cache.
TEST_F(WorldUnits, AFullCacheForgetsStaleFramesAndKeepsThoseInUse) {
    const SpriteName used = Image("used", {.frames = 16}).name, missing("\\spr\\none.spr");
    const SpriteName stale = Image("stale", {.frames = 2}).name;
    // The Weak handle does not keep its texture alive and shows whether the cache let go of it.
    // The Ref below holds on to its texture, as a window would.
    const Weak<Texture> onlyDrawn = g_FrameTextures.Find(stale, 0).texture;
    const Ref<Texture> inWindow = g_FrameTextures.Find(stale, 1).texture;
    const auto useAll = [&] {
        for (int frame = 0; frame < 16; frame++) g_FrameTextures.Find(used, frame);
    };
    for (int frame = 0; frame < 9000; frame++) g_FrameTextures.Find(missing, frame);
    useAll();
    const uint32_t loads = g_FrameTextures.Loads();
    for (int frame = 9000; frame < 20000; frame++) {
        g_FrameTextures.Find(missing, frame);
        // Asking for the 16 frames once per 100 misses keeps them recent. Had one been forgotten,
        // this would load it again and Loads would rise.
        if (frame % 100 == 0) useAll();
    }
    EXPECT_EQ(g_FrameTextures.Count(), FrameTextureCache::kMostFrames);
    EXPECT_EQ(g_FrameTextures.Loads(), loads);
    EXPECT_FALSE(onlyDrawn);
    EXPECT_EQ(_getinidata.findinidata_one(stale.text(), 1), inWindow);
}
