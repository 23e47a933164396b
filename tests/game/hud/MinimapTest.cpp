#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "engine/draw/ImageFile.h"
#include "game/hud/Hud.h"
#include "game/hud/KuiMinMap.h"
#include "game/hud/MapPictures.h"
#include "game/ports/RolePort.h"
#include "tests/game/GameRig.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr MapPoint kHome{ServerSays::Own().x, ServerSays::Own().y};
constexpr Color kLand{40, 40, 40}, kYellow{255, 255, 0}, kPurple{165, 48, 255}, kGreen{0, 255, 0}, kRed{255, 0, 0};

/// Map 1 has a picture, map 2 has none.
void AddFiles(GameFolder& folder) {
    Image land{512, 512, {}};
    for (int i = 0; i < land.width * land.height; i++)
        land.rgba.insert(land.rgba.end(), {kLand.r, kLand.g, kLand.b, 255});
    folder.AddLoose("maps/town24.jpg", asText(writePng(land)));
    AddPicture(folder, "map/default_vn.png", 130, 130);
}

struct Walker : AssistantPort {
    std::vector<MapCell> path;
    std::vector<MapPoint> route;
    int step = 0;
    bool tapped = false;

    bool IsWalking() const override { return !path.empty(); }
    AssistantWalk GetWalk() const override { return {path, step, tapped}; }
    MapPoint GetPointMps(MapCell cell, bool) const override { return {kHome.x + cell.x * 16, kHome.y}; }
    std::optional<AssistantRoute> GetRoutePreview(int) const override {
        return route.empty() ? std::optional<AssistantRoute>() : AssistantRoute{kHome, route.back(), route};
    }
};

struct Minimap : testing::Test {
    ~Minimap() override { g_RoleWindows = {}; }

    /// So many of its pixels from the middle.
    Color At(float right, float up = 0) const { return rig.stage.pixel(middle + Vec2{right, up}); }

    GameRig rig{AddFiles};
    Hud& hud = rig.Play().hud();
    Walker& walker = rig.Plug<Walker>(g_pAssistant);
    const Vec2 middle{1040 - 64, 585 - 64};
};

}  // namespace

TEST_F(Minimap, FollowsThePlayerAndTellsTheCoordinates) {
    EXPECT_EQ(rig.stage.textOf("map_point"), "21/21");
    OwnNpc()->DoSpecial4(kHome.x + 320, kHome.y - 32);
    rig.Frames(8);
    EXPECT_EQ(rig.stage.textOf("map_point"), "22/20");
    EXPECT_EQ(At(0), kYellow);
    EXPECT_EQ(At(-20), kLand);

    const std::string name = rig.stage.textOf("map_name");
    rig.EnterWorld({.map = 2});
    rig.Frames(3);
    EXPECT_NE(rig.stage.textOf("map_name"), name);
    EXPECT_EQ(At(30, 30), Color{}) << "the neutral picture";
}

TEST_F(Minimap, MarksEachKindInItsColour) {
    const auto meet = [&](uint32_t id, int right, int kind, NpcCamp camp) -> KNpc& {
        KNpc& npc =
            Npc[rig.Meet({.id = id, .x = kHome.x + right * 16, .y = kHome.y, .row = kind == 1 ? -1 : 0, .kind = kind})];
        npc.m_cCurrentCamp = camp;
        npc.m_cFightMode = true;
        return npc;
    };
    OwnNpc()->m_cCurrentCamp = NpcCamp::Side1;
    meet(20001, -40, 0, NpcCamp::Monster);
    meet(20002, -30, 4, NpcCamp::Neutral);
    meet(20003, -20, 1, NpcCamp::Side1);
    meet(20004, 20, 1, NpcCamp::Side2);
    meet(20005, 30, 1, NpcCamp::Side2);
    meet(20006, 40, 1, NpcCamp::Side2).State(NormalState::Hidden).time = 99;
    ClientPlayer().m_Team.m_bInTeam = true;
    g_Team.CreateTeam(20005, "captain", 1, 0);
    ClientPlayer().m_PK.SetEnmityPKState(EnmityState::Open, 20006, "spy");
    rig.Frames();

    const std::pair<float, Color> rows[] = {{-40, kPurple}, {-30, kLand}, {-20, kGreen},
                                            {20, kRed},     {30, kGreen}, {40, kLand}};
    for (const auto& [right, color] : rows) EXPECT_EQ(At(right), color) << right;
}

TEST_F(Minimap, ShowsAWalkFromThreeCellsBehindUnlessItWasTapped) {
    const size_t drawCalls = rig.stage.counters().drawCalls.size();
    walker.path = {{10}, {20}, {30}, {40}, {50}};
    rig.Frames();
    EXPECT_EQ(rig.stage.counters().drawCalls.size(), drawCalls) << "all marks are one batch";
    EXPECT_GT(At(10).b, 100);
    EXPECT_EQ(rig.stage.find("walk_flag")->toWorld({}), (middle + Vec2{50, 0}));

    walker.step = 4;
    rig.Frames();
    EXPECT_EQ(At(10), kLand);
    EXPECT_GT(At(20).b, 100);

    walker.tapped = true;
    rig.Frames();
    EXPECT_EQ(At(20), kLand);
    EXPECT_FALSE(rig.stage.find("walk_flag")->isVisible());
}

TEST_F(Minimap, DotsThePlannedRouteEvenlyWhileNoWalkRuns) {
    for (int right = 1; right <= 40; right++) walker.route.push_back({kHome.x + right * 16, kHome.y});
    rig.Frames(5);
    const Node* const preview = rig.stage.find("route_preview");
    EXPECT_TRUE(preview->isVisible());
    EXPECT_TRUE(preview->hit(middle + Vec2{30, 0.1f}) && preview->hit(middle + Vec2{33, 0.1f}));
    EXPECT_FALSE(preview->hit(middle + Vec2{31.5f, 0.1f}));

    walker.path = {{1}, {2}};
    rig.Frames(5);
    EXPECT_FALSE(preview->isVisible());
}

TEST_F(Minimap, TwoQuickTapsOpenTheWorldMap) {
    int opened = 0;
    g_RoleWindows.worldMap = [&](OnClose) { return opened++, nullptr; };
    const Touch touch{.point = middle};
    for (const auto& [frames, expected] : {std::pair(0, 0), {6, 0}, {5, 1}, {0, 1}}) {
        rig.Step(frames);
        EXPECT_FALSE(hud.minimap()->touchBegan(touch));
        EXPECT_EQ(opened, expected);
    }
}

TEST_F(Minimap, FollowsAgainNinetyFramesAfterAFinger) {
    rig.stage.down(middle);
    rig.Frames();
    hud.minimap()->moveLayer(middle + Vec2{30, 0});
    rig.stage.up();
    rig.Frames(89);
    EXPECT_EQ(At(30), kYellow);
    rig.Frames(2);
    EXPECT_EQ(At(0), kYellow);
}

TEST_F(Minimap, AMissingPictureIsLookedForOnceInThirtyFrames) {
    constexpr std::string_view kPath = "\\Maps\\Late.png";
    EXPECT_FALSE(ensureMapTexture(kPath, MapPictureKind::Packed));
    rig.folder.AddLoose("maps/late.png", asText(writePng({1, 1, {0, 0, 0, 255}})));
    rig.Frames(29);
    EXPECT_FALSE(ensureMapTexture(kPath, MapPictureKind::Packed));
    rig.Frames();
    const Texture* const picture = ensureMapTexture(kPath, MapPictureKind::Packed);
    ASSERT_TRUE(picture);
    EXPECT_EQ(ensureMapTexture("\\maps\\late.png", MapPictureKind::Packed), picture);
    EXPECT_NE(ensureMapTexture(kPath, MapPictureKind::Packed, true), picture);

    hud.DrawPrimitives_minmap({}, "\\maps\\lost.png", false);
    EXPECT_FALSE(hud.minimap());
}
