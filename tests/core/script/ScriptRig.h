#pragma once

#include "base/script/KLuaScript.h"
#include "core/script/GameScriptFuns.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>
#include <initializer_list>
#include <string>

/// A core with a game scene and the own character, and one client script that runs what a test writes.
struct ScriptRig : CoreRig {
    explicit ScriptRig(const std::function<void(GameFolder&)>& addFiles = {})
        : CoreRig([&](GameFolder& files) {
              files.AddLoose("settings/stringresource.txt", "ID\tSTRING\n12\ttwelve\n17\tseventeen\n");
              if (addFiles) addFiles(files);
          }) {
        own = EnterWorld();
        script.Init();
        script.RegisterFunctions(GameScriptFuns);
    }

    /// The results of a chunk, between commas; "error" when it fails.
    std::string Run(const std::string& code) {
        lua_State* const L = script.State();
        std::string results = lua_dostring(L, code.c_str()) == 0 ? "" : "error";
        for (int place = 1; place <= lua_gettop(L); place++) results += (place > 1 ? "," : "") + Written(place);
        lua_settop(L, 0);
        return results;
    }

    struct Case {
        std::string code, results;
    };
    /// In their order: each finds what those before it have left.
    void Expect(std::initializer_list<Case> cases) {
        for (const auto& [code, results] : cases) EXPECT_EQ(Run(code), results) << code;
    }

    RecordingGameWorld& scene = Plug<RecordingGameWorld>(g_pGameWorld);
    KLuaScript script;
    int own = 0;

private:
    std::string Written(int place) {
        lua_State* const L = script.State();
        if (lua_type(L, place) == LUA_TSTRING) return "'" + std::string(lua_tostring(L, place)) + "'";
        if (!lua_istable(L, place)) return lua_isnil(L, place) ? "nil" : lua_tostring(L, place);
        std::string elements;
        for (int n = 1; n <= lua_getn(L, place); n++) {
            lua_rawgeti(L, place, n);
            elements += (n > 1 ? "," : "") + Written(lua_gettop(L));
            lua_pop(L, 1);
        }
        return "{" + elements + "}";
    }
};
