/*
 * Moves the focus of a RegionWindow and checks which regions are read, in what order, and which
 * stay. The fixture gives the window's loader a function that makes regions instead of reading
 * files, and that can be held up by a semaphore. A test sets the focus, then calls TakeLoaded,
 * directly or through LoadAll, and the loaded callback notes each arrival. The counters are atomic
 * because reads run beside the test's own thread.
 */
#include "scene/place/RegionWindow.h"

#include <atomic>
#include <gtest/gtest.h>
#include <semaphore>
#include <set>

using namespace std::chrono_literals;

namespace {

/// A window whose regions each hold one building, and are read as the test lets them.
struct RegionWindowThreads : testing::Test {
    std::counting_semaphore<> permits{0};
    std::atomic<bool> held = false;
    std::atomic<int> begun = 0;
    std::vector<RegionIndex> arrived;
    // Declared last and so destroyed first: what its two callbacks use is still there while it
    // goes.
    RegionWindow window;

    RegionWindowThreads() {
        window.Loader().Start([this](std::string_view folder, RegionIndex index) {
            // Read before begun is raised. A test that has seen begun rise thus knows that this
            // read has already decided to wait, and may clear held without letting it slip
            // through.
            const bool waits = held;
            begun++;
            if (waits) permits.acquire();
            auto region = std::make_unique<KScenePlaceRegionC>(index);
            // The frame tells the region, as {21, 20} gives 2120, and the sprite tells the map.
            region->buildings.all = {{.sprite = SpriteName(folder), .frame = 100 * index.x + index.y}};
            return region;
        });
        window.SetRegionLoadedCallback([this](RegionIndex index) { arrived.push_back(index); });
        window.Open("town");
    }

    void LoadAll() {
        do window.TakeLoaded();
        while (!window.Waiting().empty());
    }
    /// The regions that are read for it.
    std::vector<RegionIndex> Move(RegionIndex focus) {
        arrived.clear();
        window.MoveFocus(focus);
        LoadAll();
        return arrived;
    }
    void ExpectFullProcessArea() {
        const RegionIndex focus = *window.Focus();
        for (int slot = 0; const auto* region : window.ProcessArea()) {
            ASSERT_TRUE(region) << slot;
            // Slots run row by row through 5 x 5 regions: slot 0 is the focus plus {-2, -2}, slot
            // 12 the focus itself.
            EXPECT_EQ(region->GetRegionIndex(), (focus + RegionIndex{slot % 5 - 2, slot / 5 - 2}));
            slot++;
        }
    }
};

}  // namespace

TEST_F(RegionWindowThreads, ReadsOnlyWhatEntersAndTheNearestFirst) {
    // A window is 7 x 7 regions, so the first focus reads 49. One step right reads a column of 7;
    // going back reads nothing, as the column left behind is kept. A diagonal step reads a column
    // and a row that share a corner: 7 + 7 - 1 = 13.
    const struct {
        RegionIndex focus;
        size_t read;
        RegionIndex first;
    } steps[] = {
        {{0, 0}, 49, {0, 0}},  // also where the window of no map would lie
        {{1, 0}, 7, {4, -3}}, {{0, 0}, 0}, {{1, 0}, 0}, {{2, 1}, 13, {4, 4}}, {{11, 1}, 49, {11, 1}},
    };
    for (const auto& step : steps) {
        const auto read = Move(step.focus);
        EXPECT_EQ(read.size(), step.read) << step.focus.x;
        EXPECT_TRUE(read.empty() || read[0] == step.first) << step.focus.x;
        EXPECT_TRUE(std::ranges::is_sorted(read, {}, [&](RegionIndex index) { return index.StepsTo(step.focus); }));
        const auto inReach = [&](const auto& region) { return region->GetRegionIndex().StepsTo(step.focus) <= 3; };
        EXPECT_EQ(std::ranges::count_if(window.Loaded(), inReach), 49);
        ExpectFullProcessArea();
    }
}

TEST_F(RegionWindowThreads, OnlyAFarJumpWaits) {
    Move({20, 20});
    held = true;
    window.MoveFocus({23, 20});
    // Regions up to x = 23 are loaded, so the new focus is there already: TakeLoaded returns
    // though column 24 is still held.
    EXPECT_FALSE(window.TakeLoaded());
    EXPECT_FALSE(window.InProcessArea({24, 20}));

    // Now the process area spans x = 25 to 29, of which nothing is loaded, and TakeLoaded must not
    // return before it is full.
    window.MoveFocus({27, 20});
    std::jthread disk([&] {
        std::this_thread::sleep_for(20ms);
        // Cleared before the release, since the one permit serves only one waiting read.
        held = false;
        permits.release();
    });
    EXPECT_TRUE(window.TakeLoaded());
    ExpectFullProcessArea();
}

TEST_F(RegionWindowThreads, ARegionThatWasGivenUpWhileItWasReadIsDropped) {
    held = true;
    window.MoveFocus({20, 20});
    while (begun == 0) std::this_thread::yield();
    window.MoveFocus({40, 40});
    held = false;
    permits.release();
    LoadAll();
    // The held read ends too, but is not reported: 49 and not 50.
    EXPECT_EQ(arrived.size(), 49u);
    EXPECT_FALSE(window.GetLoadedRegion({20, 20}));
}

TEST_F(RegionWindowThreads, AnotherMapKeepsNothingOfTheLast) {
    for (int round = 0; round < 50; round++) {
        window.Open("town");
        window.MoveFocus({1, 1});
        while (begun < round) std::this_thread::yield();
        window.Open("field");
        EXPECT_EQ(Move({1, 1}).size(), 49u);
        for (const auto& region : window.Loaded()) ASSERT_EQ(region->buildings.all[0].sprite.text(), "field");
    }
}

TEST_F(RegionWindowThreads, TheHighlightComesBackWithItsRegion) {
    const auto marked = [&](RegionIndex index) {
        return (window.GetLoadedRegion(index)->buildings.all[0].flags & KBuildinObj::kHighlighted) != 0;
    };
    Move({20, 20});
    window.SetHightLightSpecialObject({20, 20}, 0);
    window.SetHightLightSpecialObject({21, 20}, 0);
    EXPECT_FALSE(marked({20, 20}));
    Move({40, 40});
    Move({20, 20});
    EXPECT_TRUE(marked({21, 20}));
    // The region has no building 1, so this just takes the mark from building 0.
    window.SetHightLightSpecialObject({21, 20}, 1);
    EXPECT_FALSE(marked({21, 20}));
}

TEST_F(RegionWindowThreads, ListsTheBuildingsAheadOfAWalk) {
    const auto ahead = [&](RegionIndex focus) {
        Move(focus);
        std::set<int> frames;
        for (const auto& entry : window.Ahead().Table()) frames.insert(entry.frame);
        return frames;
    };
    EXPECT_TRUE(ahead({20, 20}).empty());
    // Stepping right to x = 21 lists column 23, two ahead of the focus, from y = 19 to 21.
    EXPECT_EQ(ahead({21, 20}), (std::set{2319, 2320, 2321}));
    // From {21, 20} this step goes left and down: column 18 and row 23, which share the corner
    // 1823.
    EXPECT_EQ(ahead({20, 21}), (std::set{1821, 1822, 1823, 1923, 2023}));
}
