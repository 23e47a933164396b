/*
 * Checks the global set of loaded scripts: how it is filled from a list or by a scan of folders,
 * how a script is found by its path, and how it is reloaded or removed. The fixture registers
 * GameLevel before scripts are loaded, because they may call it while loading.
 */
#include "base/file/Path.h"
#include "base/script/ScriptSet.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

static int GameLevel(lua_State* L) {
    lua_pushnumber(L, 7);
    return 1;
}

static constexpr TLua_Funcs kFunctions[] = {{"GameLevel", GameLevel}};

class ScriptSet : public testing::Test {
protected:
    ScriptSet() { g_ScriptFunctions = kFunctions; }
    ~ScriptSet() override {
        // This runs before the member folder is destroyed, so the engine is reset while the game
        // folder still stands.
        g_IniScriptEngine("\\none", false, true);
        g_ScriptFunctions = {};
    }

    // Gives 0 both for a script that is not found and for a main that fails, so the scripts here
    // return other numbers.
    static int LevelOf(std::string_view path) {
        int level = 0;
        KLuaScript* script = g_GetScript(path);
        if (script && script->CallFunction("main", 1, "")) script->GetValuesFromStack("d", &level);
        return level;
    }

    GameFolder folder;
};

TEST_F(ScriptSet, LoadsTheScriptsOfAList) {
    // The path is what stands before the tab. Of the four lines one counts: readme.txt is no
    // script, broken.lua does not compile and missing.lua does not exist.
    folder.AddLoose("Ui/script.txt",
                    "\\Ui\\Login.LUA\tx\r\n\\ui\\readme.txt\r\n\\ui\\broken.lua\r\n\\ui\\missing.lua\r\n");
    // GameLevel is called while the file loads, and %level is how a function in Lua 4 takes over
    // an outer local. The 7 thus shows that game functions are there before the body runs.
    folder.AddLoose("Ui/login.lua", "local level = GameLevel() function main() return %level end");
    folder.AddLoose("Ui/readme.txt", "x = 1");
    folder.AddLoose("Ui/broken.lua", "x = = 1");
    EXPECT_EQ(g_IniScriptEngine("\\Ui", false, true), 1u);
    EXPECT_EQ(LevelOf("\\ui\\login.lua"), 7);
    EXPECT_EQ(g_GetScript("\\Ui\\Login.LUA"), nullptr);  // ids are those of the lower-case path
    EXPECT_EQ(g_GetScript("\\ui\\broken.lua"), nullptr);

    folder.AddLoose("Ui/login.lua", "function main() return 8 end");
    KLuaScript* old = g_GetScript("\\ui\\login.lua");
    EXPECT_EQ(ReLoadScript("\\Ui\\Login.lua"), 2u);
    // Reloading makes a new object, so a pointer from g_GetScript must not be kept across it.
    EXPECT_NE(g_GetScript("\\ui\\login.lua"), old);
    EXPECT_EQ(LevelOf("\\ui\\login.lua"), 8);
    UnLoadScript(g_FileName2Id("\\ui\\login.lua"));
    EXPECT_EQ(g_GetScript("\\ui\\login.lua"), nullptr);
}

TEST_F(ScriptSet, ScansFoldersForTheGamePathsOfScripts) {
    folder.AddLoose("script/Map/Town.lua", "function main() return 1 end");
    folder.AddLoose("script/main.LUA", "function main() return 2 end");
    folder.AddLoose("script/notes.txt", "");
    EXPECT_EQ(ReLoadAllScript(), 2u);
    EXPECT_EQ(LevelOf("\\script\\map\\town.lua"), 1);
    EXPECT_EQ(LevelOf("\\script\\main.lua"), 2);
    ClearAllScript();
    EXPECT_EQ(g_GetScript("\\script\\main.lua"), nullptr);
}

TEST_F(ScriptSet, RefusesMoreScriptsThanSlots) {
    folder.AddLoose("a.lua", "");
    // Setting the counter by hand stands for a full set without loading that many scripts.
    nCurrentScriptNum = kMostScripts;
    EXPECT_FALSE(LoadScript("\\a.lua"));
    nCurrentScriptNum = 0;
    EXPECT_TRUE(LoadScript("\\a.lua"));
}
