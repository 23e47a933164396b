/*
 * Loads a table of names from the game folder and looks up the translation of one name, with the
 * columns in different orders and under different titles.
 */
#include "base/text/NpcNames.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(NpcNames, ByTheNameOfTheServer) {
    GameFolder files;
    NpcNames names;
    EXPECT_FALSE(names.Load());
    const struct {
        const char* table;
        const char* wolf;
    } rows[] = {
        {"id\ttargetname\tsourcename\r\n1\tsoi\twolf\r\n2\tsoi xam\twolf\r\n", "soi xam"},  // the last one counts
        {"source\ttarget\r\nwolf\tsoi\r\n", "soi"},
        {"source\ttarget\r\nwolf\t\r\nbear\tgau\r\n", ""},
    };
    for (const auto& r : rows) {
        files.AddLoose("update10/settings/vn/npc.txt", r.table);
        // Each load replaces the names of the one before, so the empty target of the last table
        // gives an empty text, not the earlier soi.
        EXPECT_TRUE(names.Load());
        EXPECT_EQ(names["wolf"], r.wolf) << r.table;
    }
}
