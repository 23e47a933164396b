/*
 * Pins down how file names turn into ids, full paths and pack paths. The root and the sub folder
 * are global state, so g_SetRootPath and g_SetFilePath have to run before a full path is asked
 * for. Both kinds of slash count as separators, and joined paths keep the kind they were given.
 */
#include "base/file/Path.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

// The id depends on case: abc and ABC differ, so both sides of a lookup have to agree on the case
// first.
TEST(Path, IdsOfNames) {
    const struct {
        const char* name;
        uint32_t id;
    } rows[] = {
        {"", 305419896},
        {"abc", 0xEDCD2E32},
        {"ABC", 0xEDCFCAF2},
        {"\\settings\\npcs.txt", 0x38EBCB17},
        {"\\Settings\\Npcs.txt", 0x89757461},
        {"\xE9", 0x9234543A},  // bytes from 0x80 on count negative
    };
    for (const auto& r : rows) EXPECT_EQ(g_FileName2Id(r.name), r.id) << r.name;
}

TEST(Path, FullPaths) {
    GameFolder folder;
    g_SetRootPath("/storage/x/files/");
    // The root was set with a slash at its end, yet one separator joins it to the name. A name
    // that already starts with the root comes back unchanged.
    const struct {
        const char *subFolder, *name, *full;
    } rows[] = {
        {"/", "\\settings\\a.ini", "/storage/x/files\\settings\\a.ini"},
        {"/", "settings/a.ini", "/storage/x/files/settings/a.ini"},
        {"\\", "./a.ini", "/storage/x/files/a.ini"},
        {"\\script", "x.lua", "/storage/x/files/script/x.lua"},
        {"script/npc/../item", "x.lua", "/storage/x/files/script/item/x.lua"},
        {"/", "/storage/x/files/a.ini", "/storage/x/files/a.ini"},
    };
    for (const auto& r : rows) {
        g_SetFilePath(r.subFolder);
        EXPECT_EQ(g_GetFullPath(r.name), r.full) << r.subFolder << " " << r.name;
    }
}

TEST(Path, Routines) {
    EXPECT_EQ(g_UnitePathAndName("\\settings\\npcres", "\\a.txt"), "\\settings\\npcres\\a.txt");
    EXPECT_EQ(g_UnitePathAndName("\\settings\\npcres", "a.txt"), "\\settings\\npcres\\a.txt");
    EXPECT_EQ(RemoveAllPointPath("a/b/../c/./d"), "a/c/d");
    // Nothing stands before b, so the separator behind the dots survives and starts the result.
    EXPECT_EQ(RemoveAllPointPath("b/../c"), "/c");
    EXPECT_EQ(g_GetPackPath("\\Settings\\Goods.txt"), "settings\\goods.txt");
    EXPECT_EQ(g_ChangeFileExt("a\\b.txt", "ini"), "a\\b.ini");
    EXPECT_EQ(g_ExtractFilePath("\\spr\\npc/a.spr"), "\\spr\\npc");
    EXPECT_EQ(g_ExtractFileName("\\spr\\npc/a.spr"), "a.spr");
}

TEST(Path, OutsideNamesStayBelowTheRoot) {
    GameFolder folder;
    g_SetRootPath("/storage/x/files");
    EXPECT_EQ(g_GetOutsidePath("//ui/a..b.spr"), "\\ui/a..b.spr");
    EXPECT_EQ(g_GetOutsidePath("/storage/x/files\\ui\\a.spr"), "\\ui\\a.spr");
    // Dots inside a name, as in a..b.spr, are fine, but ".." as a whole part is refused even where
    // it would stay below the root, as in ui/.. here.
    for (const char* name : {"", "/", "..", "../a", "\\ui\\..\\..\\a", "ui/..", "c:\\a", "a\nb",
                             "/storage/x/files/../a", "/storage/x/files/"})
        EXPECT_FALSE(g_GetOutsidePath(name)) << name;
}
