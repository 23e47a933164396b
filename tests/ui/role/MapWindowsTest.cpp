/*
 * Checks the windows that deal with maps and progress: the world map with its viewport, targets
 * and search, the hunting guide, and the progress bar. A shared fixture puts small pictures and
 * settings into the game's folder, starts a game and fills the role port before a test body runs.
 * The map tests turn picture pixels into map points and back, counting 16 map units to a pixel
 * across and 32 down from the corner of region (5, 8). Much of the state is global, such as
 * maxMapRc, g_fp and g_SubWorldSet, so tests set what they need themselves.
 */
#include "assistant/nav/KPathFollower.h"
#include "base/text/Literals.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/NoticeChanges.h"
#include "core/npc/KNpc.h"
#include "core/shell/CoreTables.h"
#include "core/world/KSubWorldSet.h"
#include "engine/widget/Button.h"
#include "game/hud/MapPictures.h"
#include "game/ports/RolePort.h"
#include "game/windows/Openers.h"
#include "tests/game/GameRig.h"
#include "ui/WindowPorts.h"
#include "ui/role/KuiMoveToMap.h"
#include "ui/role/MapTargets.h"
#include "ui/role/MapViewport.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class RoleWindowsTest : public testing::Test, public GameRig {
protected:
    // Static because it is handed to the GameRig base, which is constructed before this object's
    // own members exist.
    static void AddFiles(GameFolder& files) {
        AddPicture(files, "ui/minimap/style_a_frame.png", 618, 383);
        AddPicture(files, "ui/minimap/target.png", 8, 8);
        AddPicture(files, "chart.png", 600, 200);
        AddPicture(files, "ui/worldmap.png", 400, 300);
        files.AddLoose("ui/maxmap/btn_close.spr", TestSprite{40, 40}.Bytes());
        files.AddLoose(Gbk("spr/ui3/小地图/arrow.spr"), TestSprite{20, 30}.Bytes());
        files.AddLoose("settings/cavelist.ini", "[List]\n1_MapPos=100,40\n");
        for (const std::string part : {"back", "bit"})
            files.AddLoose("spr/ui3/progressbar/progressbar_" + part + ".spr", TestSprite{128, 30}.Bytes());
    }
    RoleWindowsTest() : GameRig(AddFiles) { FillRolePort(); }
    // The ports are global and would otherwise outlive the fixture that filled them.
    ~RoleWindowsTest() override { g_RoleWindows = {}; }

    // As a member it is initialised before the constructor's body, so the game already plays when
    // FillRolePort runs, and WorldMap sets maxMapRc later still.
    KgameWorldVN& world = Play();
};

/// The picture begins with the region (5, 8), so the own character stands at (176, 80) from its upper left corner.
class WorldMap : public RoleWindowsTest {
protected:
    WorldMap() { maxMapRc = {5, 8, 23, 13}; }
    MapViewport& ShowViewport() {
        auto* const viewport = MapViewport::create({300, 250}, textures().load("chart.png"));
        stage.show(viewport);
        return *viewport;
    }
    Vec2 Corner() { return stage.find("map picture")->position(); }
};
using HuntingGuide = RoleWindowsTest;
using ProgressWindow = RoleWindowsTest;

}  // namespace

TEST_F(WorldMap, ListsEachPersonOnceByName) {
    g_NpcSetting.LoadText("Name\tKind\nsmith\t3\nguide\t3\ngoblin\t0\n");
    // The point 10,20 becomes 2560 + 10 * 16 = 2720 and 8192 + 20 * 32 = 8832. A listed smith at
    // 198,78 lies at x 5728, 228 from the smith in view at 5500, and is dropped as the same
    // person; the one at 200,78 is 260 away and stays. The goblin of kind 0, the entry of type 2
    // and the one under [2] yield no target.
    g_MapTraffic.LoadText(
        "[1]\n1_Type=1\n1_Content=guide\n1_Point=10,20\n"
        "2_Type=1\n2_Content=smith\n2_Point=198,78\n"  // 228 pixels from the one in view
        "3_Type=1\n3_Content=smith\n3_Point=200,78\n"
        "4_Type=1\n4_Content=goblin\n4_Point=1,1\n5_Type=2\n5_Content=guide\n5_Point=300,1\n"
        "[2]\n6_Type=1\n6_Content=guide\n6_Point=400,1\n");
    for (const uint32_t id : {1, 2}) Meet({.id = id, .kind = 3, .name = "smith"});
    Meet({.id = 3});
    maxMapRc = {5, 8, 23, 13};
    EXPECT_EQ(collectNpcTargets(),
              (std::vector<MapTarget>{{"guide", {2720, 8832}}, {"smith", {5500, 10700}}, {"smith", {5760, 10688}}}));
}

TEST_F(WorldMap, ThePictureFollowsThePlayerButRestsAfterADrag) {
    MapViewport& viewport = ShowViewport();
    // The viewport is 300 x 250 and the picture 600 x 200. Across, the character at 176 is brought
    // to the middle, 150; down, the spare 50 pixels are halved to 25. The point (150, 145) is
    // therefore 176 from the left and 225 - 145 = 80 from the top, which is where the character
    // stands.
    const Vec2 following{150 - 176, 25};  // it is lower than the viewport
    EXPECT_EQ(Corner(), following);
    EXPECT_EQ(viewport.PointAt({150, 145}), (MapPoint{5376, 10752}));

    EXPECT_FALSE(viewport.Grab({301, 100}));
    viewport.Grab({100, 100});
    // Seven pixels are still a tap: the picture stays and Release returns true. From eight on it
    // is a drag, and the picture moves by the whole distance.
    viewport.Drag({93, 100});
    EXPECT_EQ(Corner(), following);
    EXPECT_TRUE(viewport.Release({93, 100}));

    viewport.Grab({100, 100});
    viewport.Drag({92, 100});
    EXPECT_EQ(Corner(), following - Vec2(8, 0));
    // The corner stops at 300 - 600 = -300, where the picture's right edge meets the viewport's.
    // Letting go at the starting point does not turn the drag back into a tap.
    viewport.Drag({-900, 0});
    EXPECT_EQ(Corner(), Vec2(-300, 25));
    EXPECT_FALSE(viewport.Release({100, 100}));
    // For 89 steps of 16 ms, 1424 ms in all, the picture rests where it was left; the next step
    // takes it back to the player.
    stage.step(16ms, 89);
    EXPECT_EQ(Corner(), Vec2(-300, 25));
    stage.step();
    EXPECT_EQ(Corner(), following);
}

TEST_F(WorldMap, ALabelWithExtremeNumbersLiesBesideThePicture) {
    const MapViewport& viewport = ShowViewport();
    EXPECT_TRUE(viewport.IsOnPicture(MapPointOfPicture(10, 20)));
    // In wrapping 32-bit arithmetic INT32_MIN * 16 is 0, which would put the label on the
    // picture's corner.
    for (const int far : {INT32_MIN, INT32_MAX}) EXPECT_FALSE(viewport.IsOnPicture(MapPointOfPicture(far, far)));
}

TEST_F(WorldMap, ACrowdAndARouteAreOneDrawCall) {
    ShowViewport();
    stage.step();
    const auto alone = stage.counters().drawCalls.size();
    for (uint32_t id = 1; id < kMaxNpc - 1; id++) Meet({.id = id, .x = int(5000 + id)});
    g_fp.path.assign(200, {5, 5});
    g_fp.active = true;
    stage.step();
    EXPECT_TRUE(stage.find("map target")->isShown());
    EXPECT_EQ(stage.counters().drawCalls.size(), alone + 1);  // the marker
    // The path follower is global, so the route must not reach the next test.
    g_fp.reSet(true);
}

TEST_F(WorldMap, SearchesOnlyDigitsAndOnlyOnAMapThatIsRead) {
    const size_t objects = stage.objects();
    world.openers().maxmapCallBackFunc();
    Frames();
    const Vec2 title = stage.find("title")->worldBounds().center();
    EXPECT_EQ(stage.whoGets(title), stage.find("world map")) << "not the world behind it";
    // The check for the box comes before the input, so a box raised by one of the first three
    // pairs fails the next round. Just the last pair may bring one up.
    for (const auto& [x, y] : {std::pair{"", "34"}, {"12", ""}, {"-1", "34"}, {"12", "34"}}) {
        EXPECT_FALSE(stage.find(int(WorldWindowTag::MessageBox)));
        stage.setEdit("map x", x);
        stage.setEdit("map y", y);
        Tap(stage.find("search")->worldBounds().center());
    }
    ASSERT_TRUE(stage.find(int(WorldWindowTag::MessageBox)));
    Tap({10, 300});
    Tap(stage.find("close")->worldBounds().center());
    Frames(2);
    EXPECT_FALSE(stage.find("world map"));
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(HuntingGuide, TheArrowStandsOnTheSpotOfTheOpenMap) {
    world.openers().caveCallback();
    Frames();
    Node* const arrow = stage.find("guide arrow");
    ASSERT_TRUE(arrow && arrow->isShown());
    // The spot 100,40 counts from the top of a picture 300 high, so it is at y 260. The arrow is
    // 20 wide and centred over it, which puts its left edge at 90.
    EXPECT_EQ(arrow->children().front()->bounds().origin, Vec2(90, 260));

    Receive(ServerSays::World(2, 5376, 10752, 1000));
    Frames();
    EXPECT_FALSE(arrow->isShown());
}

TEST_F(HuntingGuide, ATravelButtonShowsInTheViewportOnlyAndClosesTheGuide) {
    world.openers().caveCallback();
    auto* const button = Button::create();
    button->setContentSize({30, 30});
    button->setPosition({240, 150});
    static_cast<KuiMoveToMap*>(stage.find("hunting guide"))->AddTravelEntry(*button);
    // The first drag carries the button out of the viewport and the second brings it back.
    for (const float way : {-250, 250}) {
        stage.drag({600, 300}, {600 + way, 300});
        Frames(2);
        EXPECT_EQ(button->isShown(), way > 0);
    }
    stage.tap(button);
    Frames();
    EXPECT_FALSE(stage.find("hunting guide"));
}

TEST_F(ProgressWindow, FillsByTheGamesClockWhateverThatDoes) {
    // Lies outside the range of 0 to 1 that a bar can show, so it stands for a bar that is not
    // there.
    constexpr float kGone = -1;
    const struct {
        int seconds;
        const char* repeat;
        std::vector<std::pair<int, float>> steps;  // seconds from the start, and how full it then is
    } rows[] = {
        {4, "", {{0, 0}, {1, 0.25}, {3, 0.75}, {4, kGone}}},
        {0, "2", {{5, 0.5}, {12, kGone}}},
        {2, "01", {{1, 0.5}, {2, 0}, {3, 0.5}}},
        {4, "", {{-20, 0}, {-19, 0.25}, {-16, kGone}}},
    };
    // Builds the clock anew and runs it up to 30 seconds plus the given one, which leaves room for
    // the negative seconds in the table.
    const auto setClock = [](int second) {
        g_SubWorldSet = {};
        for (int frame = 0; frame < (30 + second) * kFramesPerSecond; frame++) g_SubWorldSet.MainLoop();
    };
    for (const auto& row : rows) {
        setClock(0);
        CoreDataChanged(
            CoreDataChangedId::ProgressBar{{{.title = "Dig", .seconds = row.seconds, .repeat = row.repeat}}});
        EXPECT_TRUE(stage.textOf("progress title").starts_with("Dig"));
        for (const auto& [second, share] : row.steps) {
            setClock(second);
            Frames();
            const Node* const bar = stage.find("progress");
            EXPECT_EQ(bar ? bar->scaleX() : kGone, share) << row.seconds << " at " << second;
        }
    }
    CoreDataChanged(CoreDataChangedId::ProgressBar{KUiJinDuTiaoInfo{}});
    Tap({700, 400});
    EXPECT_FALSE(stage.find("progress"));
}
