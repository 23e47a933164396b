#include "core/world/KSubWorld.h"
#include "tests/bench/roads/Stopwatch.h"
#include "tests/flow/strain/WindowWays.h"

#include <GLES2/gl2.h>
#include <algorithm>
#include <cmath>

using namespace sample::MapId;

namespace {

class LongFrames : public WindowWays {
protected:
    void SetUp() override {
        WindowWays::SetUp();
        frameTime = engine::Seconds(1.f / 60);
    }

    /// The main thread's work in each frame of the play, painted, with what it does for the renderer. What the road does
    /// between two frames counts for the later one.
    std::vector<Work> FramesOf(const std::function<void()>& play) {
        glFinish();  // what the renderer has gathered in the frames before
        stage.setPainting(true);
        std::vector<Work> frames;
        Work began = ThreadWork();
        stage.holdTime([&] {
            glFinish();  // as showing the picture does
            frames.push_back(ThreadWork() - began);
            lockstep.Exchange();
            began = ThreadWork();
        });
        play();
        HoldTime();
        stage.setPainting(false);
        return frames;
    }
};

class OverBorders : public LongFrames {
protected:
    /// From place to place by the stick. The median is that of the whole walk.
    void Walk(int map, const std::vector<std::string>& places) {
        Paint();
        std::vector<Work> all, longest;
        stage.down(kStick);
        for (const std::string& place : places) {
            const auto frames = FramesOf([&] { WalkTo(server.PlaceOf(map, place)); });
            all.insert(all.end(), frames.begin(), frames.end());
            longest.push_back(std::ranges::max(frames));
        }
        stage.up();
        for (size_t leg = 0; leg < places.size(); leg++) Tell("to the " + places[leg], longest[leg], Median(all));
    }

    int borders = 0;  ///< crossed

private:
    static constexpr engine::Vec2 kStick{120, 120};

    void WalkTo(Point goal) {
        for (engine::Seconds time{}; !IsWithin(Here(), goal, 60) && time < 10s; time += 0.1s) {
            const int region = RegionIdAt(Own().GetMpsPos());
            const engine::Vec2 way = OnScreen(goal) - OnScreen(Here());
            stage.move(kStick + way * (70 / std::hypot(way.x, way.y)));
            Pass(0.1s);
            borders += RegionIdAt(Own().GetMpsPos()) != region;
        }
    }
};

class WindowsAgain : public LongFrames {
protected:
    /// A journey is no part of the opening.
    void GoToStart(const Way& way) {
        if (way.name == "death") PutAt(Field, "arrival");
        if (!way.person.empty()) PutAt(Village, server.PlaceOf(Village, way.person) + Point{-40, 60});
    }
};

}  // namespace

TEST_P(OverBorders, WalksThroughVillageAndField) {
    Walk(Village, {"keeper", "clerk", "guide", "elder", "smith", "ferryman"});
    PutAt(Field, "goblin");
    Walk(Field, {"hunter", "goblin_elite"});
    EXPECT_GE(borders, 6);
}

TEST_P(WindowsAgain, OpensEachTwice) {
    for (const Way& way : kWays) {
        GoToStart(way);
        ASSERT_TRUE(Opens(way));
        Paint();
        ASSERT_TRUE(Closes(way));

        GoToStart(way);
        Paint();
        const auto frames = FramesOf([&] {
            EXPECT_TRUE(Opens(way));
            Pass(0.2s);
        });
        Tell(way.name, std::ranges::max(frames), Median(frames));
        ASSERT_TRUE(Closes(way));
    }
}

INSTANTIATE_TEST_SUITE_P(As, OverBorders, testing::Values(0), PlayRoad::SexName);
INSTANTIATE_TEST_SUITE_P(As, WindowsAgain, testing::Values(0), PlayRoad::SexName);
