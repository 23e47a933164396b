#include "base/DisplaySettings.h"
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/world/CoreDraw.h"
#include "scene/draw/BodyCache.h"
#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/PlayerLod.h"
#include "scene/draw/RepresentFrame.h"
#include "tests/core/Allocations.h"
#include "tests/scene/Drawn.h"
#include "tests/scene/SceneCrowd.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class PlayerDetail : public testing::Test {
protected:
    /// The frames among the next ones in which `due` says yes, counted from the first that the view drew.
    std::vector<uint32_t> FramesWhere(int frames, const std::function<bool()>& due) {
        std::vector<uint32_t> found;
        for (int i = 0; i < frames; i++) {
            view.queue().BeginMobileRepresentFrame();
            if (due()) found.push_back(view.queue().Serial());
        }
        return found;
    }

    /// One who is drawn in less detail.
    int MeetFarPlayer() {
        rig.EnterWorld();
        const int far = rig.Meet(ServerSays::OtherPlayer(10002, "Bo", 5376 + 400, 10752));
        rig.Tick(2);
        return far;
    }
    void PaintBody(int npc) {
        rig.Paint([npc] { CoreDrawGameObj(SceneObjectKind::Npc, npc, kDrawBody); });
    }

    SceneRig rig;
    WorldView& view = rig.ShowWorld();
    PlayerLod& lod = view.lod();
};

constexpr Color kBodyGreen{0, 255, 0};

}  // namespace

TEST_F(PlayerDetail, FallsWithDistanceAndWithEachPlayerOfTheFrame) {
    EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(1, 1000, false), 0) << "no frame is open";
    view.queue().BeginMobileRepresentFrame();
    EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(1, 1000, true), 0);
    for (int npc = 2; npc <= 25; npc++) {
        EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(npc, 350, false), npc <= 8 ? 0 : npc <= 20 ? 1 : 2) << npc;
        EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(2, 1000, false), 0) << "asked again";
    }
    view.queue().BeginMobileRepresentFrame();
    EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(25, 350, false), 0);
    EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(2, 750, false), 1);
    EXPECT_EQ(lod.ResolveMobilePlayerRenderLod(3, 751, false), 2);
}

TEST_F(PlayerDetail, EachPlayerHasItsTurnAndOneWhoMissedItTwiceDoesNotWait) {
    using Frames = std::vector<uint32_t>;
    EXPECT_EQ(FramesWhere(12, [&] { return lod.ShouldUpdateMobilePlayerBody(3, 1); }), (Frames{3, 7, 11}));
    EXPECT_EQ(FramesWhere(12, [&] { return lod.ShouldUpdateMobilePlayerBody(3, 2); }), (Frames{15, 23}));
    EXPECT_EQ(FramesWhere(24, [&] { return lod.ShouldUpdateMobilePlayerOverlay(10, 1); }), (Frames{34, 46}));
    FramesWhere(24, [] { return false; });
    EXPECT_EQ(FramesWhere(10, [&] { return lod.ShouldUpdateMobilePlayerOverlay(10, 1); }), (Frames{73, 82}));
}

TEST_F(PlayerDetail, After400NewPicturesOnlyImportantBodiesAreDrawnInThatFrame) {
    rig.folder.AddLoose("spr/many.spr", TestSprite{.width = 1, .height = 1, .frames = 400}.Bytes());
    view.queue().BeginMobileRepresentFrame();
    for (int frame = 0; frame < 400; frame++) {
        EXPECT_FALSE(lod.ShouldSkipMobilePlayerBodyForTextureCap(5, false));
        FindSprFrameTexture("\\spr\\many.spr", frame);
    }
    EXPECT_TRUE(lod.ShouldSkipMobilePlayerBodyForTextureCap(5, false));
    EXPECT_FALSE(lod.ShouldSkipMobilePlayerBodyForTextureCap(5, true));
    view.queue().BeginMobileRepresentFrame();
    EXPECT_FALSE(lod.ShouldSkipMobilePlayerBodyForTextureCap(5, false));
}

TEST_F(PlayerDetail, AKeptBodyFollowsItsPlayerUntilATextureOrThePlayerIsGone) {
    const int far = MeetFarPlayer();
    PaintBody(far);
    const auto submitted = [&] {
        bool done = false;
        rig.Paint([&] { done = view.bodies().SubmitCachedMobilePlayerBody(far); });
        return done;
    };
    PlaceNpc(far, Place::At({5376 + 460, 10752}));
    view.represent().CaptureMobileRenderTick();
    view.represent().SetMobileRenderPhase(0.5f);
    ASSERT_TRUE(submitted());
    EXPECT_EQ(rig.stage.pixel({520 + 430, 292 + 50}), kBodyGreen);

    textures().dropUnused();
    EXPECT_FALSE(submitted());
    EXPECT_TRUE(rig.stage.counters().drawCalls.empty());
    PaintBody(far);
    EXPECT_TRUE(submitted());

    rig.Receive(ServerSays::Gone(10002));
    EXPECT_FALSE(submitted());
}

TEST_F(PlayerDetail, NeitherTheSignOfAFarPlayerNorItsHidingFlickers) {
    const int far = MeetFarPlayer();
    Npc[far].SetMenuState(MenuState::TradeOpen);
    for (int frame = 0; frame < 5; frame++) {
        PaintBody(far);
        EXPECT_EQ(Drawn(rig.stage, {"sign2"}).size(), 1u) << frame;
    }
    Npc[far].SetMenuState(MenuState::Normal);
    nIsHidePlayer = true;
    for (int frame = 0; frame < 5; frame++) {
        PaintBody(far);
        EXPECT_TRUE(rig.stage.counters().drawCalls.empty()) << frame;
    }
    nIsHidePlayer = false;
}

TEST(CrowdedFrame, AllocatesNothingLaysOutNoTextAndMakesNoTexture) {
    SceneCrowd crowd({.players = 30, .monsters = 30, .objects = 20, .missles = 50});
    const auto play = [&](int logicFrames) {
        size_t allocations = 0;
        for (int frame = 0; frame < logicFrames * 3; frame++) {
            if (frame % 3 == 0) allocations += AllocationsIn([&] { crowd.Tick(); });
            g_pWorldView->represent().SetMobileRenderPhase(frame % 3 / 3.f);
            allocations += AllocationsIn([&] { crowd.Draw({}); });
            allocations += renderer().counters().textsLaidOut + renderer().counters().texturesMade;
        }
        return allocations;
    };
    glEnable(GL_RASTERIZER_DISCARD);  // with no pixels and no clearing, for the driver allocates as it likes
    EXPECT_GT(play(3 * SceneCrowd::kRound), 0u);
    EXPECT_EQ(play(SceneCrowd::kRound), 0u);
    glDisable(GL_RASTERIZER_DISCARD);

    crowd.Draw();
    int quads = 0;
    for (const auto& call : renderer().counters().drawCalls) quads += call.quads;
    EXPECT_GT(quads, 30 * 3 + 30 * 2 + 20 + 50);
}
