/*
 * Checks how a region is read from its files, whole, split up, incomplete or contradictory, and
 * how the loaded region answers. The fixture holds one valid section of each kind; a test combines
 * or spoils them, writes the file and loads it through LoadRe(). ExpectAll() lists what the valid
 * sections must yield, so the combined file and the separate ones are held to the same result. The
 * last two tests need no files and fill a region by hand.
 */
#include "scene/place/KScenePlaceRegionC.h"
#include "tests/base/GameFolder.h"
#include "tests/scene/place/RegionBytes.h"

#include <gtest/gtest.h>

using namespace RegionBytes;

namespace {

constexpr RegionIndex kIndex{12, 34};
constexpr MapPoint kCorner{12 * 512, 34 * 1024};

struct RegionFiles : testing::Test {
    GameFolder folder;

    const std::string ground = Ground({{2, 3, 7, "Grass.spr"}}, {{{10, 20}, 30, 40, "puddle.spr", 1, -2}});
    const std::string buildings = Buildings({.points = {{"tree.spr"}},
                                             .lines = {{"fence.spr"}},
                                             .branches = {{"wall.spr", {1, 2}, 30, 40, {5, 6}, {7, 8}, 0x100, 0.5f}},
                                             .aboveHead = {{.sprite = "crown.spr", .animation = 90}}});
    const std::string obstacles = Obstacle(1, 2, 0x13);
    // A run is a column, a row and a length. The first fills columns 14 and 15 of row 3. The
    // second would go on into column 16 and is dropped as a whole, and the third names row 32, one
    // past the last.
    const std::string traps = Traps({{14, 3, 2}, {15, 4, 2}, {0, 32, 1}});

    static std::string Traps(const std::vector<std::array<uint8_t, 3>>& runs) {
        std::string bytes(12, 0);
        Put<uint32_t>(bytes, 0, runs.size());
        for (const auto& run : runs) {
            // A run takes eight bytes: these three, one that stays zero, and the four of the
            // value.
            Put(bytes, bytes.size(), run);
            Put<uint32_t>(bytes, bytes.size() + 1, 77);
        }
        return bytes;
    }
    static auto Load() { return KScenePlaceRegionC::LoadRe("\\maps\\town", kIndex); }
    auto Load(const std::string& combined) {
        folder.AddLoose(Path(kIndex), combined);
        return Load();
    }

    static void ExpectAll(KScenePlaceRegionC& region) {
        // A failed ASSERT returns from this helper alone, but it does so before the index below
        // could reach past the end.
        ASSERT_EQ(region.ground.elements.size(), 1u);
        const KRUImage& element = region.ground.elements[0];
        // Names are kept in lower case. The element lies 2 * 32 and 3 * 64 units from the region's
        // corner, for its column 2 and row 3.
        EXPECT_EQ(element.name.text(), "grass.spr");
        EXPECT_EQ(element.point, (MapPoint{kCorner.x + 64, kCorner.y + 192}));
        EXPECT_EQ(element.frame, 7);

        ASSERT_EQ(region.ground.covers.size(), 1u);
        const KSPRCoverGroundObj& cover = region.ground.covers[0];
        EXPECT_EQ(std::tuple(cover.corner.y, cover.width, cover.height, cover.layer, cover.subLayer),
                  std::tuple(20, 30, 40, 1, -2));

        ASSERT_EQ(region.buildings.all.size(), 4u);
        EXPECT_EQ(region.buildings.Points()[0].sprite.text(), "tree.spr");
        EXPECT_EQ(region.buildings.Lines()[0].sprite.text(), "fence.spr");
        const KBuildinObj& wall = region.buildings.Branches()[0];
        // 1 + 30 = 31 across, and 2 + 2 * 40 = 82 down.
        EXPECT_EQ(wall.bottomRight.Ground(), (MapPoint{31, 82}));
        EXPECT_EQ(std::tuple(wall.mostHeight, wall.anchor.y, wall.baseEnd.x, wall.keys.first),
                  std::tuple(40, 6, 7, 0.5f));
        EXPECT_EQ(region.buildings.AboveHead()[0].animation, KBuildinObj::kNotSetUp);

        // Column 1, row 2 holds 0x13, whose low four bits are the 3. The second point swaps column
        // and row, so mixed-up axes would be noticed.
        EXPECT_EQ(region.GetObstacleInfoMin({kCorner.x + 32, kCorner.y + 64}), 3);
        EXPECT_EQ(region.GetObstacleInfoMin({kCorner.x + 64, kCorner.y + 32}), 0);
        EXPECT_EQ(std::tuple(region.traps[13][3], region.traps[14][3], region.traps[15][3], region.traps[15][4]),
                  std::tuple(0u, 77u, 77u, 0u));
    }
};

}  // namespace

TEST_F(RegionFiles, CombinedFileWithMoreSectionsThanAreKnown) {
    // An empty separate file lies beside the combined one and must not be preferred to it.
    folder.AddLoose(Path(kIndex, "Ground.dat"), Ground({}));
    ExpectAll(*Load(Combined({obstacles, traps, "x", "y", ground, buildings, "z", ""})));
}

TEST_F(RegionFiles, SeparateFiles) {
    folder.AddLoose(Path(kIndex, "Ground.dat"), ground);
    folder.AddLoose(Path(kIndex, "BuildinObj.Dat"), buildings);
    folder.AddLoose(Path(kIndex, "OBSTACLE.DAT"), obstacles);
    folder.AddLoose(Path(kIndex, "Trap.dat"), traps);
    ExpectAll(*Load());
}

TEST_F(RegionFiles, WhatIsNotThereIsEmpty) {
    EXPECT_EQ(Load()->obstacles, RegionGrid{});
    // With three sections the bytes of the ground are at index 2, which is not read as ground.
    const auto region = Load(Combined({obstacles, traps, ground}));
    EXPECT_EQ(region->obstacles[1][2], 0x13u);
    EXPECT_TRUE(region->ground.elements.empty() && region->buildings.all.empty());
}

TEST_F(RegionFiles, NamesEndWithTheirField) {
    // The long name is cut to 255 letters, but the reader has to pass over the 300 in the file, or
    // the next element would begin inside the name.
    const auto region =
        Load(Combined({"", "", "", "", Ground({{.sprite = std::string(300, 'a')}, {.sprite = "next.spr"}}),
                       Buildings({.points = {{.sprite = std::string(128, 'b'), .animation = 65}}})}));
    EXPECT_EQ(region->ground.elements.at(0).name.text(), std::string(255, 'a'));
    EXPECT_EQ(region->ground.elements.at(1).name.text(), "next.spr");
    EXPECT_EQ(region->buildings.all.at(0).sprite.text(), std::string(128, 'b'));
}

TEST_F(RegionFiles, ASectionThatDoesNotAddUpIsLeftOutAlone) {
    enum Section { kObstacles = 0, kTraps = 1, kGround = 4, kBuildings = 5 };
    // Each row spoils one number. At 18 it is the length of the element's name: 10 instead of 9
    // would end at 30, past the start of the covers at 29. With two lines the groups add up to 5
    // buildings where the head says 4.
    const struct {
        Section section;
        size_t offset;
        uint16_t value;
        const char* fault;
    } rows[] = {
        {kGround, 0, 2, "more elements"},           {kGround, 8, 11, "covers in the head"},
        {kGround, 8, 999, "covers behind the end"}, {kGround, 18, 10, "a name in the covers"},
        {kBuildings, 0, 5, "more buildings"},       {kBuildings, 6, 2, "larger groups"},
        {kBuildings, 14, 1, "more lights"},         {kTraps, 0, 4, "more traps"},
    };
    for (const auto& r : rows) {
        std::vector<std::string> sections = {obstacles, traps, "", "", ground, buildings};
        Put(sections[r.section], r.offset, r.value);
        const auto region = Load(Combined(sections));
        EXPECT_EQ(region->ground.elements.empty() && region->ground.covers.empty(), r.section == kGround) << r.fault;
        EXPECT_EQ(region->buildings.all.empty(), r.section == kBuildings) << r.fault;
        EXPECT_EQ(region->traps == RegionGrid{}, r.section == kTraps) << r.fault;
    }

    // Two covers are claimed and one is there, which costs the covers but not the elements before
    // them. The obstacles are one byte short by their own table entry and are dropped whole,
    // unlike those that the end of the file cuts off in the next test.
    std::string miscounted = ground;
    Put(miscounted, 4, 2);
    const auto region = Load(Combined({obstacles.substr(1), "", "", "", miscounted}));
    EXPECT_EQ(region->obstacles, RegionGrid{});
    EXPECT_EQ(region->ground.elements.size(), 1u);
    EXPECT_TRUE(region->ground.covers.empty());
}

TEST_F(RegionFiles, OfASectionThatRunsPastTheEndOfItsFileWhatIsThereIsKept) {
    // A building takes 228 bytes, so one missing byte costs the last record, and 3 * 228 leave the
    // point alone. A cover takes 146, so 147 also cut into the element's name and nothing remains.
    // Obstacles lose the end of their grid but keep cell (1, 2).
    const struct {
        std::vector<std::string> sections;
        size_t missing;
        std::array<size_t, 6> kept;  ///< elements, covers; points, lines, branches, above heads
    } rows[] = {
        {{"", "", "", "", ground, buildings}, 1, {1, 1, 1, 1, 1, 0}},
        {{"", "", "", "", ground, buildings}, 3 * 228, {1, 1, 1, 0, 0, 0}},
        {{"", "", "", "", ground}, 1, {1, 0}},
        {{"", "", "", "", ground}, 147, {}},
        {{obstacles}, 1, {}},
    };
    for (const auto& r : rows) {
        const std::string file = Combined(r.sections);
        const auto region = Load(file.substr(0, file.size() - r.missing));
        // The names bind to the members by position, so a change to their order or number has to
        // be repeated here.
        auto& [all, points, lines, branches, aboveHead, lights] = region->buildings;
        EXPECT_EQ((std::array{region->ground.elements.size(), region->ground.covers.size(), points, lines, branches,
                              aboveHead}),
                  r.kept)
            << &r - rows;
        EXPECT_EQ(region->obstacles[1][2], r.sections[0].empty() ? 0 : 0x13u);
    }
}

TEST(Region, HalfCells) {
    // The upper hex digit picks the shape and the lower one is the kind. Shapes 2 and 5 meet on
    // the diagonal x + y = 32, shapes 3 and 4 on x = y, and a point on the line is blocked for
    // either half. (16, 16) is on the first line; one fine step to the right leaves shape 2, and
    // 15 with 1023 fine steps is just short of shape 5.
    const struct {
        uint32_t word;
        int x, y, fineX, fineY, kind;
    } rows[] = {
        {0x21, 16, 16, 0, 0, 1},    {0x21, 17, 16, 0, 0, 0}, {0x21, 16, 16, 1, 0, 0}, {0x32, 9, 9, 0, 0, 2},
        {0x32, 9, 9, 0, 1, 0},      {0x41, 9, 9, 0, 0, 1},   {0x41, 10, 9, 0, 0, 0},  {0x51, 16, 16, 0, 0, 1},
        {0x51, 15, 16, 1023, 0, 0}, {0x6F, 0, 31, 0, 0, 15}, {0x10, 5, 5, 0, 0, 0},
    };
    for (const auto& r : rows) {
        KScenePlaceRegionC region(kIndex);
        // The last cell of the grid, with its corner at 15 * 32 = 480 and 31 * 32 = 992.
        region.obstacles[15][31] = r.word;
        EXPECT_EQ(region.GetObstacleInfoMin({kCorner.x + 480 + r.x, kCorner.y + 992 + r.y}, r.fineX, r.fineY), r.kind)
            << std::hex << r.word << std::dec << " at " << r.x << "," << r.y;
    }
}

TEST(Region, NeighboursShareTheCoversThatReachOver) {
    KScenePlaceRegionC left({1, 1}), middle({2, 1}), right({3, 1});
    // The first cover ends at 512 + 512 = 1024, exactly where the middle region starts, so it does
    // not reach over. The second ends at 1600, beyond the middle region and past 1536, where the
    // right one starts.
    left.ground.covers = {{.corner = {512, 1100}, .width = 512, .height = 9, .frame = 1},
                          {.corner = {1000, 1100}, .width = 600, .height = 9, .frame = 2, .layer = 1}};
    middle.ground.covers = {{.corner = {1100, 1500}, .frame = 3}, {.corner = {1100, 1100}, .frame = 4, .layer = 1}};
    // Joining the same neighbour again must not add its cover a second time.
    for (int twice = 0; twice < 2; twice++) middle.SetNestRegion(left);
    right.SetNestRegion(middle);
    // These two are not next to each other, so nothing is handed over although the second cover
    // reaches that far.
    right.SetNestRegion(left);

    std::vector<int> frames;
    for (const auto& cover : middle.ground.covers) frames.push_back(cover.frame);
    // Layer 0 comes first, although that cover lies lower down; the copy from the left is sorted
    // in among layer 1 rather than appended.
    EXPECT_EQ(frames, (std::vector{3, 2, 4}));
    EXPECT_TRUE(right.ground.covers.empty()) << "a copy is not copied on";
}
