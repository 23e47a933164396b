/*
 * Checks how KSprControl moves through the frames of a sprite whose frames are divided evenly
 * among its directions. Steps are tied to SubWorld.m_dwFrame, so Play moves that clock before it
 * steps. Further cases cover a clock that jumps, a change of file, 64 fine directions and counts
 * set by hand.
 */
#include "core/world/KSprControl.h"
#include "core/world/KSubWorld.h"

#include <gtest/gtest.h>

namespace {

struct SprControl : testing::Test {
    SprControl() {
        // Six frames in two directions make three each, so direction 1 owns frames 3 to 5. The
        // interval of 9 covers one round, which gives each frame 3 world frames in ChangeCurFrame.
        sprite.SetSprFile("a.spr", 6, 2, 9);
        sprite.SetCurDir(1);
    }

    /// The frames shown in as many world frames; "!" where the step said that it was over.
    std::string Play(bool (KSprControl::*step)(bool), bool loop, int frames) {
        std::string shown;
        for (; frames > 0; frames--) {
            SubWorld.m_dwFrame++;
            shown += (sprite.*step)(loop) ? "" : "!";
            shown += std::to_string(sprite.CurrentFrame());
        }
        return shown;
    }

    KSprControl sprite;
};

}  // namespace

TEST_F(SprControl, StepsWithinItsDirection) {
    // From 3 on: 4, 5, back to 3, 4. Without the loop the last frame stays and the step reports
    // the end.
    EXPECT_EQ(Play(&KSprControl::GetNextFrame, true, 4), "4534");
    EXPECT_EQ(Play(&KSprControl::GetNextFrame, false, 2), "5!5");
    EXPECT_TRUE(sprite.CheckEnd());
    EXPECT_EQ(Play(&KSprControl::GetPrevFrame, true, 4), "4354");
    EXPECT_EQ(Play(&KSprControl::GetPrevFrame, false, 2), "3!3");
    EXPECT_EQ(Play(&KSprControl::ChangeCurFrame, true, 10), "3344455533");
    EXPECT_EQ(Play(&KSprControl::ChangeCurFrame, false, 8), "3444555!5");
}

TEST_F(SprControl, OnceAWorldFrameWhereverTheClockGoes) {
    // The clock goes back, yet the first call steps from 3 to 4. The second call falls in the same
    // world frame and changes nothing.
    SubWorld.m_dwFrame -= 50;
    EXPECT_TRUE(sprite.GetNextFrame() && sprite.GetNextFrame());
    EXPECT_EQ(sprite.CurrentFrame(), 4);
}

TEST_F(SprControl, Files) {
    // The same name keeps the old counts. A new file with 3 frames for 8 directions is raised to
    // 8, one for each.
    sprite.SetSprFile("a.spr", 100, 1, 1);
    EXPECT_TRUE(sprite.TotalFrames() == 6 && sprite.CurrentFrame() == 3);
    sprite.SetSprFile("b.spr", 3, 8, 1);
    EXPECT_EQ(sprite.TotalFrames(), 8);
    sprite.SetSprFile("", 3, 8, 1);
    EXPECT_EQ(Play(&KSprControl::GetNextFrame, true, 1), "!0");
}

TEST_F(SprControl, FineDirections) {
    const struct {
        int directions, fine, expected;
    } rows[] = {{8, 60, 0}, {8, 3, 0},  {8, 4, 1},  {8, 59, 7}, {16, 62, 0},
                {16, 2, 1}, {8, 64, 5}, {8, -1, 5}, {100, 9, 0}};
    // Fine directions are rounded to the nearest: with 8, 59 gives (59 + 4) / 8 = 7 and 60 wraps
    // to 0. The values 64 and -1 are refused and leave direction 5, where frame 11 lies at two
    // frames each.
    for (const auto& r : rows) {
        KSprControl turned;
        turned.SetSprFile("a.spr", 2 * r.directions, r.directions, 1);
        turned.SetCurFrame(11);
        EXPECT_FALSE(turned.SetCurDir64(r.fine));
        EXPECT_EQ(turned.CurrentDir(), r.expected) << r.fine;
    }
    EXPECT_TRUE(sprite.SetCurDir64(32));
    sprite.Set64DirFrame(0, 2);
    EXPECT_EQ(sprite.CurrentFrame(), 2);
    sprite.SetDirFrame(1, 3);  // it has no such frame
    EXPECT_EQ(sprite.GetCurDirFrameNo(), 0);
}

TEST_F(SprControl, CountsAndIntervalCanBeSetApartFromTheFile) {
    for (const int frames : {12, 0}) sprite.SetTotalFrame(frames);
    for (const int directions : {3, -1}) sprite.SetTotalDir(directions);
    sprite.SetInterVal(2);
    sprite.SetDirStart();
    // 0 and -1 are ignored, so 12 frames in 3 directions stay: direction 1 runs from 4 to 7. Four
    // frames in an interval of 2 are two per world frame: 4 to 6, then past the end, held at 7.
    EXPECT_EQ(Play(&KSprControl::ChangeCurFrame, false, 2), "6!7");
}
