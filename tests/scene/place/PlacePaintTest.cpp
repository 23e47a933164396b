/*
 * Builds small maps out of coloured sprites, paints them and checks either the colour at a point
 * or the number of quads, which tells cut, hidden and absent pictures apart. A test usually writes
 * its region files first and then opens the place. stage.step() draws a frame whose pixels can be
 * read, while Quads() paints into the queue and discards the result. Both ways of painting move
 * the clouds and load textures, so the number of frames matters wherever a test counts either.
 */
#include "base/DisplaySettings.h"
#include "base/data/KIniFile.h"
#include "engine/draw/ImageFile.h"
#include "scene/draw/DrawQueue.h"
#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/ImageStore.h"
#include "tests/base/Damage.h"
#include "tests/core/Allocations.h"
#include "tests/scene/place/PlaceRig.h"

using namespace RegionBytes;
using namespace std::chrono_literals;

namespace {

struct PlacePaint : PlaceRig {
    // The flag is global, so it is put back here even if a test leaves it set, as the one with
    // crossing walls does after its zoom of 0.5.
    ~PlacePaint() override { nIsHideTreeAndBuilding = false; }

    /// Its picture is the 100 x 100 pixels from `right` and `down`, and it stands `foot` below their upper edge.
    static Building House(const std::string& colour, int right, int down, int foot) {
        return {colour + ".spr", At(right, down), 100, 100, At(right + 50, down + foot)};
    }
    // Walls share one picture square and differ in their foot line, which runs from `leftFoot` at
    // its left edge to `rightFoot` at its right one.
    static Building Wall(const std::string& colour, int leftFoot, int rightFoot, float key) {
        return {colour + ".spr", At(0, 0), 100, 100, At(0, leftFoot), At(100, rightFoot), 0x100, key};
    }
    void LoadBackgrounds(const std::string& text) {
        KIniFile settings;
        settings.LoadText(text);
        place.LoadIni(settings);
    }
    /// The quads of a frame, which are not drawn.
    size_t Quads() {
        DrawQueue& queue = g_pWorldView->queue();
        queue.BeginMobileRepresentFrame();
        place.Paint();
        const size_t count = queue.Size();
        queue.CancelMobileRepresentFrame();
        return count;
    }
};

}  // namespace

TEST_F(PlacePaint, GroundCoversBuildingsAndWhatIsAboveHeads) {
    // The row is read 50 pixels down. Green starts at 0, blue at 20, red at 40, yellow at 60 and
    // white at 80. Yellow is listed before red and still covers it at 70, because its foot at 90
    // is lower than the other at 80.
    AddRegion(Ground({{8, 8, 0, "green.spr"}}, {{At(20, 0), 100, 100, "blue.spr"}}),
              Buildings({.points = {House("yellow", 60, 0, 90), House("red", 40, 0, 80)},
                         .aboveHead = {House("white", 80, 0, 0)}}));
    Open();
    const auto row = [&] {
        stage.step();
        std::string colours;
        for (int right = -10; right < 100; right += 20) colours += Seen(At(right, 50)) + " ";
        return colours;
    };
    EXPECT_EQ(row(), "none green blue red yellow white ");
    nIsHideTreeAndBuilding = true;
    EXPECT_EQ(row(), "none green blue blue blue blue ");
}

TEST_F(PlacePaint, ACoverLiesOnTheGroundOfBothRegions) {
    // The cover spans 200 to 300, but the next region starts 256 right of the middle. At 298 the
    // cover must hide that region's green, which shows again behind 300.
    AddRegion(Ground({}, {{At(200, 0), 100, 100, "blue.spr"}}));
    AddRegion(Ground({{0, 8, 0, "green.spr"}}), {}, {11, 10});
    Open();
    stage.step();
    EXPECT_EQ(Seen(At(202, 50)) + Seen(At(298, 50)) + Seen(At(302, 50)), "bluebluegreen");
}

TEST_F(PlacePaint, CrossingWallsEachShowTheirNearerHalfAfterEveryRebuild) {
    // The feet cross at 50. At 4 blue stands at about 98 and red at about 62, so blue is nearer in
    // the left half and red in the right one. One wall is cut in two and the other stays whole,
    // hence 3 quads.
    AddRegion({}, Buildings({.branches = {Wall("red", 60, 100, 1), Wall("blue", 100, 60, 2)}}));
    Open();
    for (const float zoom : {1.f, 2.f, 0.5f}) {
        g_pWorldView->setCameraZoom(zoom);
        nIsHideTreeAndBuilding = zoom < 1;  // walls stay
        stage.step();
        EXPECT_EQ(Seen(At(4, 50)) + Seen(At(46, 50)) + Seen(At(54, 50)) + Seen(At(96, 50)), "blueblueredred") << zoom;
        EXPECT_EQ(Quads(), 3u);
    }
}

TEST_F(PlacePaint, PiecesWithLikeKeysAreOneWall) {
    const auto quads = [&](float otherKey) {
        // Writes the same file anew; Open() closes the map first, so the second key is really
        // read.
        AddRegion({}, Buildings({.branches = {Wall("red", 60, 100, 1), Wall("blue", 100, 60, otherKey)}}));
        Open();
        return Quads();
    };
    // Keys that differ by 0.005 leave both pieces uncut, while a difference of 0.02 makes them
    // separate walls, one of which is cut.
    EXPECT_EQ(quads(1.005f), 2u);
    EXPECT_EQ(quads(1.02f), 3u);
}

TEST_F(PlacePaint, TheOwnCharacterWalksBehindAndBeforeAHouse) {
    // The house's foot is at the middle itself, so 2 pixels up is behind it and 2 down is before
    // it. Map 2 has no house and serves for comparison. The point at 45 is beside the character
    // and tells whether the house is drawn at all.
    AddRegion({}, Buildings({.points = {House("white", -50, -80, 80)}}));
    for (const auto& [map, down, hidden] : {std::tuple(1, -2, true), {2, -2, false}, {1, 2, false}}) {
        EnterWorld({.map = map, .x = kMiddle.x, .y = At(0, down).y});
        Tick(2);
        stage.step();
        EXPECT_EQ(Seen(At(0, -10)) == "white", hidden) << map << " " << down;
        EXPECT_EQ(Seen(At(45, -10)) == "white", map == 1);
    }
}

TEST_F(PlacePaint, ZoomedOutTheGroundReachesBeyondTheProcessArea) {
    // The element starts at x = 7 * 512 + 15 * 32 = 4064, and the point checked is 5120 - 1030 =
    // 4090, within its 100 pixels.
    AddRegion(Ground({{15, 8, 0, "green.spr"}}), {}, {7, 10});
    const MapPoint focus{10 * 512, kMiddle.y};
    Open({focus.x + 512, focus.y});
    Look(focus);  // over a border
    EXPECT_EQ(Quads(), 0u);
    g_pWorldView->setCameraZoom(0.5f);
    stage.step();
    EXPECT_EQ(Seen({focus.x - 1030, At(0, 50).y}), "green");
}

TEST_F(PlacePaint, BuildingsStandWhereverTheViewReaches) {
    // Each house lies in the region it is filed under: 5376 - 900 = 4476 is in column 8, which
    // starts at 4096, and 5376 + 900 = 6276 is in column 12, which starts at 6144.
    for (const auto& [right, down, index] :
         {std::tuple(-900, 0, RegionIndex{8, 10}), {0, 450, {10, 11}}, {900, 0, {12, 10}}})
        AddRegion({}, Buildings({.points = {House("red", right, down, 80)}}), index);
    Open();
    EXPECT_EQ(Quads(), 1u) << "only that of a neighbour";
    g_pWorldView->setCameraZoom(0.5f);
    stage.step();
    EXPECT_EQ(Seen(At(-850, 50)) + Seen(At(50, 500)) + Seen(At(950, 50)), "redredred");
    g_pWorldView->setCameraZoom(1);
    EXPECT_EQ(Quads(), 1u);
}

TEST_F(PlacePaint, PicturesGoWhenTheirMapIsClosed) {
    AddRegion(Ground({{8, 8, 0, "green.spr"}}));
    Open();
    stage.step();
    const engine::TextureKey key(KImageStore2::ImageNameToId("green.spr"), 0);
    EXPECT_TRUE(engine::textures().find(key));
    place.ClosePlace();
    EXPECT_FALSE(engine::textures().find(key));
    Open(kMiddle, 2);  // the bytes may still be wanted on the next map, but not on the one after that
    EXPECT_GT(m_ImageStore.Count(), 0u);
    place.ClosePlace();
    EXPECT_EQ(m_ImageStore.Count(), 0u);
}

TEST_F(PlacePaint, GroundIsReadyBeforeItComesIntoView) {
    // Region 12 starts 768 right of the middle, so green begins at 768 and red at 896.
    AddRegion(Ground({{0, 8, 0, "green.spr"}, {4, 8, 0, "red.spr"}}), {}, {12, 10});
    const auto texturesIn = [&](int frames) {
        const uint32_t before = g_FrameTextures.Loads();
        for (; frames > 0; frames--) EXPECT_EQ(Quads(), 0u);
        return g_FrameTextures.Loads() - before;
    };
    Open(At(-100, 0));
    EXPECT_EQ(texturesIn(10), 0u) << "still far";
    Look(At(50, 0));
    // The two textures do not come at once: the first two frames bring one and the following ten
    // the other, while neither sprite is in view yet.
    EXPECT_EQ(texturesIn(2), 1u);
    EXPECT_EQ(texturesIn(10), 1u);

    const uint32_t ready = g_FrameTextures.Loads();
    Look(At(500, 0));
    // Both are in view now, and the frame needs no further load.
    EXPECT_EQ(Quads(), 2u);
    EXPECT_EQ(g_FrameTextures.Loads(), ready);
}

TEST_F(PlacePaint, BuildingsAreReadyBeforeTheirRegionJoins) {
    // The house is 1000 right of the middle. That is 1100 from the first focus, 900 from the
    // second, where its texture comes, and 100 from the third, where it is seen without another
    // load.
    AddRegion({}, Buildings({.points = {House("red", 1000, 0, 80)}}), {12, 10});
    const auto texturesAt = [&](int right) {
        const uint32_t before = g_FrameTextures.Loads();
        Look(At(right, 0));
        stage.step(20ms, 4);
        return g_FrameTextures.Loads() - before;
    };
    Open(At(-100, 0));
    EXPECT_EQ(texturesAt(-100), 0u) << "still far";
    EXPECT_EQ(texturesAt(100), 1u);
    EXPECT_EQ(texturesAt(900), 0u);
    EXPECT_EQ(Seen(At(1050, 50)), "red");
}

TEST_F(PlacePaint, AJumpShowsItsLandInTheNextFrame) {
    AddRegion(Ground({{8, 8, 0, "green.spr"}}));
    Open({100, 100});
    // With `true` the next frame is enough. Look() passes false and breathes until no region is
    // waiting.
    place.SetFocusPosition(kMiddle.x, kMiddle.y, true);
    stage.step();
    EXPECT_EQ(Seen(At(50, 50)), "green");
}

TEST_F(PlacePaint, AnimatedBuildingsGoByTheirSprite) {
    folder.AddLoose("fire.spr", TestSprite{.color = {255, 0, 0}, .frames = 3, .interval = 5}.Bytes());
    // Corner and size stay zero, so whatever shows near the anchor is placed by the sprite and not
    // by the record.
    const auto animated = [](const char* sprite) {
        return Building{.sprite = sprite, .anchor = kMiddle, .animation = 1};
    };
    AddRegion({}, Buildings({.points = {animated("fire.spr"), animated("missing.spr")}}));
    Open();
    const auto& buildings = place.Regions().GetLoadedRegion(kHere)->buildings.all;
    stage.step(20ms, 3);
    EXPECT_EQ(buildings[0].frame, 2);
    EXPECT_EQ(buildings[1].animation, KBuildinObj::kStill);
    EXPECT_EQ(Seen(At(-5, -35)), "red");
}

TEST_F(PlacePaint, ShowsNothingWhileItIsOff) {
    AddRegion(Ground({{8, 8, 0, "green.spr"}}));
    Open();
    place.StopPainting();
    stage.step();
    EXPECT_EQ(Seen(At(50, 50)), "none");
    place.StartPainting();
    // Closing also ends painting, which is why Open() has to start it again after a change of map.
    place.ClosePlace();
    EXPECT_FALSE(place.IsPainting());
}

TEST_F(PlacePaint, BackgroundsShowInsideTheirAreas) {
    const auto png = engine::writePng({8, 8, std::vector<uint8_t>(8 * 8 * 4, 255)});
    folder.AddLoose("sky.png", engine::asText(png));
    const std::string sky = "Type=1\nImage=sky.png\n", clouds = "Image0=red.spr\nImage5=red.spr\nImage6=red.spr\n";
    // The focus is in region 10 both across and down. That is inside 9 to 11, whereas a left, top
    // or bottom bound of 10 shuts the picture out. Four skies give 3 quads, and clouds of type 3
    // show together with a sky but not alone.
    const struct {
        std::vector<std::string> sections;
        size_t quads;
    } rows[] = {
        {{sky, sky, sky, sky}, 3},
        {{sky + "AreaLeft=9\nAreaRight=11\n"}, 1},
        {{sky + "AreaLeft=10\n", sky + "AreaBottom=10\n"}, 0},
        {{"Type=3\n" + clouds}, 0},
        {{sky, "Type=3\n" + clouds}, 3},
        {{"Type=2\n" + clouds, "Type=2\nAreaTop=10\nImage1=red.spr\n"}, 2},
        {{"Type=2\nAreaTop=10\n" + clouds}, 0},
    };
    Open();
    for (const auto& r : rows) {
        // The count claims far more sections than follow, and loading has to end all the same.
        std::string text = "[Main]\nCount=2000000000\n";
        for (size_t i = 0; i < r.sections.size(); i++) text += "[" + std::to_string(i) + "]\n" + r.sections[i];
        LoadBackgrounds(text);
        EXPECT_EQ(Quads(), r.quads) << text;
    }
    LoadBackgrounds("[Main]\nCount=1\n[0]\n" + sky);
    stage.step();
    EXPECT_EQ(SeenOnScreen({4, 581}), "white");
    place.ClearBgInfo();
    EXPECT_EQ(Quads(), 0u);
}

TEST_F(PlacePaint, ACloudDriftsLeftAndComesRound) {
    folder.AddLoose("cloud.spr", TestSprite{100, 600, {255, 0, 0}}.Bytes());
    Open();
    LoadBackgrounds("[Main]\nCount=1\n[0]\nType=2\nImage0=cloud.spr\n");
    // Paints `frames` frames, the last one on the stage, then scans from the right for the first
    // red pixel. At the start the edge must lie between 10 and 1040: further left it would leave
    // the screen during the next 10 frames, and at 1040 the scan could not tell where it is.
    const auto rightEdgeAfter = [&](int frames) {
        for (int i = 1; i < frames; i++) Quads();
        stage.step();
        int x = 1040;
        while (x > 0 && SeenOnScreen({x - 0.5f, 0.5f}) != "red") x--;
        return x;
    };
    const int first = rightEdgeAfter(1);
    ASSERT_TRUE(first > 10 && first < 1040);
    EXPECT_EQ(rightEdgeAfter(10), first - 10);
    // 1141 is 1040 + 100 + 1: the width scanned, the cloud's own width and one pixel more. After
    // that many frames the cloud is back where it was.
    EXPECT_EQ(rightEdgeAfter(1141), first - 10);
}

TEST_F(PlacePaint, AFrameWithNothingNewAllocatesNothing) {
    AddRegion(
        Ground({{8, 8, 0, "green.spr"}}, {{At(200, 0), 100, 100, "blue.spr"}}),
        Buildings(
            {{House("red", 0, 0, 80)}, {Wall("red", 0, 9, 0)}, {Wall("red", 60, 100, 1)}, {House("red", 0, 0, 0)}}));
    Open();
    LoadBackgrounds("[Main]\nCount=1\n[0]\nType=2\nImage0=red.spr\nImage1=missing.spr\n");
    int step = 0;
    // `step` lives outside, so the second run goes on from 20 to 39 with new positions and stays
    // within region 10. The first run may allocate, the second may not. One step in five is not
    // painted, so moves without a frame between them are covered too.
    const auto frames = [&] {
        for (const int last = step + 20; step < last; step++) {
            place.SetFocusPosition(kMiddle.x + step, kMiddle.y, false);
            for (int missle = 1; missle < 100; missle++)
                place.MoveObject(SceneObjectKind::Missle, missle, kMiddle.x, kMiddle.y + missle * step % 500, 0, 2);
            place.Breathe();
            if (step % 5) Quads();
        }
    };
    frames();
    EXPECT_EQ(AllocationsIn(frames), 0u);
}

TEST_F(PlacePaint, DamagedFilesLeaveGaps) {
    Building fire = House("red", 0, 0, 9);
    fire.animation = 1;
    fire.flags = 0x20;
    Building wall = Wall("blue", 100, 60, 2);
    wall.flags |= 0x10;
    const std::string ground = Ground({{8, 8, 0, "green.spr"}}, {{At(200, 0), 100, 100, "blue.spr"}});
    const std::string buildings = Buildings({{fire}, {wall, wall}, {Wall("red", 60, 100, 1), wall}, {wall}});
    const std::string world = "[MAIN]\nrect=10,10,10,10\nIsInDoor=0\n";
    folder.AddLoose("maps/town.wor", world);

    // The other 48 regions are not looked for, which would take most of the time.
    place.Terminate();
    place.Regions().Loader().Start([](std::string_view map, RegionIndex index) {
        return index == kHere ? KScenePlaceRegionC::LoadRe(map, index) : std::make_unique<KScenePlaceRegionC>(index);
    });
    size_t most = 0, least = SIZE_MAX;
    const auto show = [&](const std::string& name, const std::string& bytes) {
        folder.AddLoose(name, bytes);
        Open();
        // An object beside the buildings has to be sorted among them, whatever the damage made of
        // their records.
        place.MoveObject(SceneObjectKind::Missle, 1, kMiddle.x + 30, kMiddle.y + 160, 0, 2);
        const size_t quads = Quads();
        most = std::max(most, quads);
        least = std::min(least, quads);
    };
    WithDamagedCopies(Combined({"", "", "", "", ground, ""}),
                      [&](const std::string& bytes) { show(Path(kHere), bytes); });
    WithDamagedCopies(buildings, [&](const std::string& bytes) {
        show(Path(kHere), Combined({"", "", "", "", ground, bytes}));
    });
    WithDamagedCopies(world, [&](const std::string& bytes) { show("maps/town.wor", bytes); });
    // These bounds keep the test meaningful: some copies must lose the whole scene, yet others
    // must still draw it. A loader that refused everything would otherwise pass.
    EXPECT_EQ(least, 0u);
    EXPECT_GE(most, 10u);
}
