#include "assistant/nav/KPathFollower.h"

#include <array>
#include <gtest/gtest.h>
#include <random>
#include <string>

namespace {

using Cells = std::vector<MapCell>;

/// Rows of "." and "#".
KPathFollower GridOf(const std::vector<std::string>& rows) {
    const int width = static_cast<int>(rows[0].size()), height = static_cast<int>(rows.size());
    std::array<bool, 64> blocked{};
    for (int x = 0; x < width; x++)
        for (int y = 0; y < height; y++) blocked.at(x * height + y) = rows[y][x] == '#';
    return {blocked, width, height};
}

}  // namespace

TEST(PathSearch, FindsTheShortestPathOrAnswersTheStartAlone) {
    KPathFollower grid = GridOf({".#...#.",  //
                                 "#..#.#.",  //
                                 ".....##"});
    const struct {
        const char* what;
        MapCell from, to;
        bool near;
        Cells path;
    } rows[] = {
        {"between two corners", {1, 1}, {3, 2}, false, {{1, 1}, {2, 2}, {3, 2}}},
        {"into a blocked target", {3, 2}, {4, 2}, false, {{3, 2}, {4, 2}}},
        {"which is blocked again", {3, 2}, {5, 2}, false, {{3, 2}, {4, 3}, {5, 2}}},
        {"out of a blocked start", {4, 2}, {5, 2}, false, {{4, 2}, {5, 2}}},
        {"to itself", {3, 3}, {3, 3}, false, {{3, 3}}},
        {"walled off", {3, 3}, {7, 1}, false, {}},
        {"off the grid", {3, 3}, {8, 1}, false, {}},
        {"far off the grid", {INT32_MIN, 3}, {3, INT32_MAX}, false, {}},
        {"a 0 makes all count from 0", {0, 2}, {2, 2}, false, {{0, 2}, {1, 2}, {2, 2}}},
        {"near: no corner is cut", {2, 1}, {4, 1}, true, {{2, 1}, {2, 2}, {3, 2}, {4, 2}, {4, 1}}},
        {"near: as close as it gets", {3, 2}, {6, 1}, true, {{3, 2}, {4, 2}, {4, 1}}},
        {"near: the first of equals", {1, 2}, {3, 1}, true, {{1, 2}, {2, 1}}},
        {"near: it is closest already", {4, 1}, {6, 1}, true, {}},
        {"near: nothing within two", {0, 0}, {4, 0}, true, {}},
    };
    for (int tag = 0; const auto& r : rows) {
        EXPECT_EQ(grid.FindPath(r.from, r.to, ++tag, r.near), r.path.empty() ? Cells{r.from} : r.path) << r.what;
        EXPECT_EQ(grid.path, r.path) << r.what;
        EXPECT_EQ(grid.searchTag == tag, !r.path.empty() && r.path.back() == r.to) << r.what;
    }
}

TEST(PathSearch, NoSearchLeavesATraceForTheNext) {
    constexpr int kSide = 40;
    std::mt19937 chance;
    const auto anyCell = [&] { return MapCell{int(chance() % kSide), int(chance() % kSide)}; };
    PathSearch used;
    used.Resize(kSide, kSide);
    for (int i = 0; i < 700; i++) used.SetBlocked(anyCell(), true);
    const PathSearch unused = used;

    for (int i = 0; i < 300; i++) {
        const MapCell from = anyCell(), to = i % 2 ? anyCell() : MapCell{from.x, from.y ^ 2};
        const PathSearch::Rules rules{.cutsCorners = i % 3 == 0, .entersTarget = i % 5 != 0};
        PathSearch fresh = unused;
        ASSERT_EQ(used.Search(from, to, rules), fresh.Search(from, to, rules)) << i;
        ASSERT_EQ(used.TracePath(to), fresh.TracePath(to)) << i;
    }
}
