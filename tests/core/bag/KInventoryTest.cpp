/*
 * Checks the cell grid behind the item rooms, and the table that gives the partner's bag its size.
 * Most grid tests start from the empty 6 by 10 grid of Bag(), place items by index, width and
 * height, and then compare searches and free counts. The grid holds bare indices, so no item pool
 * is needed; the partner bag reads a settings file and therefore needs a rig.
 */
#include "core/item/KInventory.h"
#include "core/item/ZqPartnerBag.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>

static KInventory Bag() {
    KInventory grid;
    grid.Init(6, 10);
    return grid;
}

TEST(KInventory, FindsFreeBlocksByColumnsOrByRows) {
    KInventory grid = Bag();
    // Overlapping positions count: (6 - 1) * (10 - 1) = 45.
    EXPECT_EQ(grid.GetFreeRoomCount(2, 2), 45);
    ASSERT_TRUE(grid.HoldItem(7, 1, 2));
    // Item 7 covers (0,0) and (0,1). FindRoom goes down the columns and gets (0,2);
    // SetEmptyPlaceItemIdx goes along the rows and gets (1,0). Then 60 - 2 - 6 = 52 cells are
    // free.
    EXPECT_EQ(grid.FindRoom(2, 3), (GridCell{0, 2}));
    EXPECT_EQ(grid.SetEmptyPlaceItemIdx(8, 2, 3), (GridCell{1, 0}));
    EXPECT_EQ(grid.FindEmptyPlace(4, 1), (GridCell{0, 3}));
    EXPECT_EQ(grid.GetFreeRoomCount(1, 1), 52);
    EXPECT_FALSE(grid.FindRoom(7, 1));
    EXPECT_FALSE(grid.FindRoom(0, 1));
    EXPECT_FALSE(KInventory().FindRoom(1, 1));
}

TEST(KInventory, AnItemIsFoundByItsFirstCellAndTakenOnlyWhole) {
    KInventory grid = Bag();
    ASSERT_TRUE(grid.PlaceItem(3, 4, 7, 2, 2));
    ASSERT_TRUE(grid.PlaceItem(5, 4, 9, 1, 1));
    // Three answers: the index at an item's first cell, 0 for an empty cell, and -1 for a cell
    // that is covered or outside.
    struct {
        int x, y, found;
    } const cells[] = {{3, 4, 7}, {4, 4, -1}, {3, 5, -1}, {5, 4, 9}, {0, 0, 0}, {6, 0, -1}, {0, -1, -1}};
    for (const auto& [x, y, found] : cells) EXPECT_EQ(grid.FindItem(x, y), found) << x << "," << y;
    EXPECT_EQ(grid.GetNextItem(7, 0, 0)->index, 9);
    EXPECT_FALSE(grid.GetNextItem(9, 5, 4));
    EXPECT_EQ(grid.GetCurIndexItem(1), 7);
    EXPECT_EQ(grid.GetCurIndexItem(5), 9);

    EXPECT_FALSE(grid.PlaceItem(2, 3, 8, 2, 2));
    // The bounds check must not overflow on x plus width.
    EXPECT_FALSE(grid.PlaceItem(1, 1, 8, INT32_MAX, 1));
    EXPECT_FALSE(grid.PickUpItem(7, 4, 4, 2, 1));
    EXPECT_EQ(grid.GetFreeRoomCount(1, 1), 55);
    EXPECT_TRUE(grid.PickUpItem(7, 3, 4, 2, 2));
    EXPECT_EQ(grid.GetFreeRoomCount(1, 1), 59);
}

TEST(KInventory, AnItemAsWideAsTheGridDoesNotHideTheNext) {
    KInventory grid = Bag();
    // From -1 with a width of 99 the item reaches past both sides, and only the cells inside are
    // taken: (0,1) reads as covered, not as empty.
    grid.DirectSetPosition(7, -1, 0, 99, 2);
    grid.PlaceItem(0, 2, 8, 1, 1);
    EXPECT_EQ(grid.FindItem(0, 1), -1);
    EXPECT_EQ(grid.GetCurIndexItem(2), 8);
}

TEST(KInventory, PursesNeverGoBelowZero) {
    KInventory grid = Bag();
    EXPECT_TRUE(grid.AddmClient(3));
    EXPECT_FALSE(grid.AddmClient(-5));
    // 3 + INT32_MAX would overflow, so the purse stays at 3.
    EXPECT_FALSE(grid.AddmClient(INT32_MAX));
    EXPECT_FALSE(grid.AddxCliet(-1));
    EXPECT_TRUE(grid.SetRoomNull());
    EXPECT_EQ(grid.Money(), 3);
    grid.Release();
    EXPECT_EQ(grid.Money(), 0);
    EXPECT_FALSE(grid.SetRoomNull());
}

TEST(ZqPartnerBag, LevelsAreReadUntilOneIsMissing) {
    using ZqPartnerBag::Grid;
    // An unusable entry gives an empty grid but does not end the reading: level 6 is still found
    // after the bad levels 2 to 5. The missing Level_07 ends it, so Level_08 is not read. 6 by 10
    // is the largest size taken. In the second file [Level] wins over [LEVEL_GRID].
    struct {
        const char* file;
        std::vector<Grid> levels;  // from 0
    } const cases[] = {
        {"[LEVEL_GRID]\nLevel_00=1,1\nLevel_01=4, 5 \nLevel_02=4 ,5\nLevel_03=4,5x\nLevel_04=7,5\nLevel_05=4,11\n"
         "Level_06=6,10\nLevel_08=2,2\n",
         {{}, {4, 5}, {}, {}, {}, {}, {6, 10}, {}, {}}},
        {"[LEVEL_GRID]\nLevel_01=5,5\n[Level]\nLevel1=2,3\nLevel2=3,\nLevel3=3,4\n", {{}, {2, 3}, {}, {3, 4}}},
    };
    for (const auto& [file, levels] : cases) {
        const CoreRig rig([&](GameFolder& folder) { folder.AddLoose("settings/partner/partner_bag.ini", file); });
        for (int level = 0; level < std::ssize(levels); level++)
            EXPECT_EQ(ZqPartnerBag::UsableGrid(level), levels[level]) << level;
        EXPECT_EQ(ZqPartnerBag::UsableGrid(100), Grid{});
    }
}
