/*
 * Checks how drawing is blended between two game ticks. RepresentFrame captures the state at a
 * tick, and the phase tells how far the picture has come from the previous capture to the latest
 * one. Offsets are therefore measured back from the newest place and shrink to zero as the phase
 * nears 1. A jump, a change of owner or another break between captures must switch the blending
 * off, so the tests mostly change something, capture, set the phase and compare.
 */
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/world/KSubWorld.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/npc/KNpcRes.h"
#include "scene/place/KScenePlaceC.h"
#include "tests/scene/Drawn.h"
#include "tests/scene/SceneRig.h"

#include <gtest/gtest.h>

using engine::Vec2;

namespace {

class BetweenFrames : public testing::Test {
protected:
    // This tick gives the first capture, from which the first move of a test is blended.
    BetweenFrames() { rig.Tick(); }

    void Move(int npc, int dx, int dy) {
        const MapPoint from = Npc[npc].GetMpsPos();
        PlaceNpc(npc, Place::At({from.x + dx, from.y + dy}));
    }
    void CaptureAndWait(float phase) {
        frame.CaptureMobileRenderTick();
        frame.SetMobileRenderPhase(phase);
    }

    SceneRig rig;
    RepresentFrame& frame = rig.ShowWorld().represent();
    const int own = rig.EnterWorld(), goblin = rig.Meet({.x = 4900, .y = 10300});
};

}  // namespace

TEST_F(BetweenFrames, ACharacterGlidesUnlessItJumped) {
    // The offset is what remains of the move, with y halved and turned upwards: 10 down at phase
    // 0.5 leaves 10 / 2 * 0.5 = 2.5. Phases are held between 0 and 1. A move of 600 in x still
    // glides, but 700 in x or 961 in y is shown at once.
    const struct {
        int dx, dy;
        float phase;
        Vec2 offset;
    } rows[] = {
        {10, 0, 0.5f, {-5, 0}},    {0, 10, 0.5f, {0, 2.5f}}, {10, 0, 1.7f, {}},  {10, 0, -0.2f, {-10, 0}},
        {600, 0, 0.5f, {-300, 0}}, {-700, 0, 0.5f, {}},      {0, 961, 0.5f, {}},
    };
    for (const auto& row : rows) {
        Move(goblin, row.dx, row.dy);
        CaptureAndWait(row.phase);
        EXPECT_EQ(frame.GetMobilePresentationScreenOffset(goblin), row.offset) << &row - rows;
    }
}

TEST_F(BetweenFrames, TheGroundGlidesUnderTheOwnCharacterWhichStaysInTheMiddle) {
    const Vec2 middle = frame.GetMobilePresentationScreenPosition(own, Npc[own].GetMpsPos());
    Move(own, 8, 16);
    rig.Tick();
    frame.SetMobileRenderPhase(0.25f);
    // Index -1 asks for the ground. At phase 0.25 three quarters of the move remain, 6 and 16 / 2
    // * 0.75 = 6, with signs opposite to a character's, so the two cancel out for the own
    // character.
    EXPECT_EQ(frame.GetMobilePresentationScreenOffset(-1), (Vec2{6, -6}));
    EXPECT_EQ(frame.GetMobilePresentationScreenPosition(own, Npc[own].GetMpsPos()), middle);
    EXPECT_NEAR(middle.x, 520, 1);
    EXPECT_NEAR(middle.y, 292, 1);
}

TEST_F(BetweenFrames, TheViewIsAtTheOwnCharacterAsSoonAsTheServerHasPlacedIt) {
    const auto moveTo = [&](int x) {
        using namespace ServerSays;
        rig.Receive(Message(Answer::SetNpcPosition).Put(1, Own().id).Put(5, 10800).Put(9, x));
    };
    // The first jump of 300 is short enough for a character to glide, yet the view must not glide
    // after it either.
    const std::function<void()> jumps[] = {
        [&] { moveTo(5376 + 300); },
        [&] { moveTo(5376 + 8000); },
        [&] { rig.EnterWorld({.map = 2}); },
    };
    for (const auto& jump : jumps) {
        jump();
        rig.stage.step();
        EXPECT_EQ(Drawn(rig.stage, {"hero\\body0"}).size(), 1u) << &jump - jumps;
        const Vec2 feet = frame.GetMobilePresentationScreenPosition(own, Npc[own].GetMpsPos());
        EXPECT_TRUE(std::abs(feet.x - 520) <= 1 && std::abs(feet.y - 292) <= 1) << feet.x << ", " << feet.y;
        rig.Tick();
        EXPECT_EQ(frame.GetMobilePresentationScreenOffset(-1), Vec2{});
    }
}

TEST_F(BetweenFrames, NothingGlidesAcrossABreak) {
    const std::function<void()> breaks[] = {
        [&] { frame.ResetMobileRenderInterpolation(); },
        [&] { frame.InvalidateMobileNpcRenderState(goblin); },
        [&] { Npc[goblin].m_dwServerId++; },
        [&] {
            SubWorld.LookAt({5376, 10752 + 1000});
        },
        [&] { g_ScenePlace.StopPainting(); },
    };
    for (const auto& happens : breaks) {
        // Without the break, the move of 10 at phase 0.5 would give an offset of -5, as in the
        // gliding test.
        happens();
        Move(goblin, 10, 0);
        CaptureAndWait(0.5f);
        EXPECT_EQ(frame.GetMobilePresentationScreenOffset(goblin), Vec2{}) << &happens - breaks;
    }
}

TEST_F(BetweenFrames, OnlyTheNextFrameOfTheSameMotionIsBlended) {
    KNpc& npc = Npc[goblin];
    // Two captures are made, with the turn between them. A skipped frame, a wrap to 0 or a turn
    // shows the newest frame as it is; 3 to 4 at phase 0.25 gives 3.25.
    const auto shown = [&](int from, int to, int turn = 0) {
        npc.m_nStateFrames = 15;
        npc.m_nStateFrame = from;
        frame.CaptureMobileRenderTick();
        npc.m_nStateFrame = to;
        npc.m_nDir += turn;
        CaptureAndWait(0.25f);
        return frame.GetMobileNpcPresentationFrame(goblin, NpcRes(goblin).Action(), 15, to);
    };
    EXPECT_EQ(shown(3, 5), 5);
    EXPECT_EQ(shown(14, 0), 0);
    EXPECT_EQ(shown(3, 4, 1), 4);
    EXPECT_EQ(shown(3, 4), 3.25f);
    EXPECT_EQ(frame.GetMobileNpcPresentationFrame(goblin, NpcRes(goblin).Action() + 1, 15, 4), 4);
}

TEST_F(BetweenFrames, AMissileGlidesAndAgesUntilItsSlotIsAnothers) {
    const int index = MissleSet.Add({5400, 10700});
    KMissle& missle = Missle[index];
    // The first flight has no earlier capture to blend from. The second leaves 0.75 of a tick: -16
    // * 0.75 = -12 in x, and 2 - 0.75 = 1.25 for the life passed in. A life that falls, or a
    // changed birth frame, marks another missile in the slot and stops the blending.
    const auto fly = [&](int life) {
        missle.m_Place = Place::At({missle.GetMpsPos().x + 16, 10700});
        missle.m_nCurrentLife = life;
        CaptureAndWait(0.25f);
        return std::pair(frame.GetMobileMissilePresentationScreenOffset(index).x,
                         frame.GetMobileMissilePresentationLife(index, 2));
    };
    EXPECT_EQ(fly(5), std::pair(0.f, 2.f));
    EXPECT_EQ(fly(6), std::pair(-12.f, 1.25f));
    EXPECT_EQ(fly(3), std::pair(0.f, 2.f));
    missle.m_dwBornFrame++;
    EXPECT_EQ(fly(4), std::pair(0.f, 2.f));

    // The phase is still 0.25 from the last flight, so time lags by 0.75 but does not go below 0.
    EXPECT_EQ(frame.GetMobilePresentationLogicTime(100), 99.25);
    EXPECT_EQ(frame.GetMobilePresentationLogicTime(0), 0);
}
