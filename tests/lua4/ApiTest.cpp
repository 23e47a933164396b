/*
 * Calls the C interface of the Lua 4 interpreter directly and checks stack contents, return codes
 * and conversions. Each test gets a state of its own from the Api fixture, which closes it at the
 * end. stack() prints the whole stack as text for the comparisons, and silence() comes first where
 * a test wants its errors as return codes alone.
 */
#include "tests/lua4/LibScript.h"

#include <memory>
#include <stdexcept>
#include <vector>

namespace {

struct Api : testing::Test {
    lua_State* const L = lua_open(0);
    ~Api() override { lua_close(L); }

    std::string stack() const {
        std::string texts;
        for (int i = 1; i <= lua_gettop(L); ++i) {
            // Works on a copy, because lua_tostring turns a number into a string in its place and
            // would change the stack being printed.
            lua_pushvalue(L, i);
            texts += lua_isstring(L, -1) ? lua_tostring(L, -1) : lua_typename(L, lua_type(L, -1));
            texts += ' ';
            lua_pop(L, 1);
        }
        return texts;
    }
    void silence() {
        // With no _ERRORMESSAGE function left, an error calls no handler and shows just in the
        // status that the call returns.
        lua_pushnil(L);
        lua_setglobal(L, LUA_ERRORMESSAGE);
    }
};

}  // namespace

TEST_F(Api, Stack) {
    for (int i = 1; i <= 5; ++i) lua_pushnumber(L, i);
    lua_pushvalue(L, 2);
    // The stack goes from 1 2 3 4 5 2 to 2 1 2 3 4 5, and removing -2 then takes out the 4.
    lua_insert(L, 1);
    lua_remove(L, -2);
    EXPECT_EQ(stack(), "2 1 2 3 5 ");
    lua_settop(L, 3);
    lua_settop(L, 4);
    lua_settop(L, -2);
    EXPECT_EQ(stack(), "2 1 2 ");
    lua_settop(L, -100);
    EXPECT_EQ(lua_gettop(L), 0);
    EXPECT_EQ(lua_type(L, 1), LUA_TNONE);
    EXPECT_EQ(lua_type(L, -1), LUA_TNONE);
    EXPECT_STREQ(lua_typename(L, LUA_TNONE), "no value");
    EXPECT_EQ(lua_stackspace(L), 1024);
}

TEST_F(Api, ValuesConvertInTheirPlace) {
    lua_pushstring(L, " 12 ");
    lua_pushnumber(L, 0.5);
    lua_pushstring(L, "x");
    lua_pushlstring(L, "a\0b", 3);
    lua_pushstring(L, nullptr);
    EXPECT_EQ(lua_tonumber(L, 1), 12);
    EXPECT_EQ(lua_type(L, 1), LUA_TNUMBER);
    EXPECT_STREQ(lua_tostring(L, 2), "0.5");
    EXPECT_EQ(lua_type(L, 2), LUA_TSTRING);
    EXPECT_FALSE(lua_isnumber(L, 3));
    EXPECT_EQ(lua_strlen(L, 4), 3u);
    EXPECT_TRUE(lua_isnil(L, 5));
    EXPECT_EQ(lua_tostring(L, 5), nullptr);
    EXPECT_EQ(lua_tonumber(L, 9), 0);
    EXPECT_FALSE(lua_equal(L, 8, 9));
    EXPECT_TRUE(lua_lessthan(L, 4, 3));
}

TEST_F(Api, TablesAndReferences) {
    lua_newtable(L);
    for (const char* name : {"one", "two"}) {
        lua_pushstring(L, name);
        // name + 1 skips the first letter, so the values are "ne" and "wo".
        lua_pushstring(L, name + 1);
        lua_settable(L, 1);
    }
    lua_pushstring(L, "first");
    lua_rawseti(L, 1, 1);
    EXPECT_EQ(lua_getn(L, 1), 1);
    std::string walked;
    // Popping just the value leaves the key, which lua_next needs to go on. Lengths are compared
    // below because this test does not fix the order.
    for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1)) walked += lua_tostring(L, -1) + std::string(" ");
    EXPECT_EQ(walked.size(), std::string("ne wo first ").size());

    const int locked = lua_ref(L, 1);
    lua_newtable(L);
    // Lock 0 does not keep the table alive, so the collection forced below takes it while the
    // locked one stays.
    const int weak = lua_ref(L, 0);
    lua_pushnil(L);
    EXPECT_EQ(lua_ref(L, 1), LUA_REFNIL);
    lua_setgcthreshold(L, 0);
    EXPECT_FALSE(lua_getref(L, weak));
    EXPECT_TRUE(lua_getref(L, locked));
    EXPECT_EQ(lua_getn(L, -1), 1);
    lua_unref(L, locked);
    // Releasing a number twice must not upset the list of free ones; weak is released last and so
    // is the first to be reused.
    lua_unref(L, locked);
    lua_unref(L, weak);
    EXPECT_FALSE(lua_getref(L, locked));
    EXPECT_FALSE(lua_getref(L, 1000));
    lua_pushnumber(L, 1);
    EXPECT_EQ(lua_ref(L, 1), weak);
    EXPECT_TRUE(lua_getregistry(L));
    EXPECT_TRUE(lua_istable(L, -1));
}

TEST_F(Api, Functions) {
    // Upvalues come behind the arguments.
    lua_pushstring(L, "up1");
    lua_pushstring(L, "up2");
    lua_pushcclosure(
        L, [](lua_State* L) { return lua_gettop(L); }, 2);
    lua_setglobal(L, "f");
    EXPECT_EQ(lua_dostring(L, "return f(1, 2)"), 0);
    EXPECT_EQ(stack(), "1 2 up1 up2 ");
    lua_settop(L, 0);

    lua_getglobal(L, "f");
    lua_pushnumber(L, 1);
    EXPECT_EQ(lua_call(L, 1, 5), 0);
    EXPECT_EQ(stack(), "1 up1 up2 nil nil ");
}

TEST_F(Api, Chunks) {
    silence();
    const std::string good = "return 1, 2", bad = "return return", failing = "x()";
    EXPECT_EQ(lua_compilebuffer(L, good.data(), good.size(), nullptr), 0);
    EXPECT_EQ(stack(), "function ");
    EXPECT_EQ(lua_execute(L), 0);
    EXPECT_EQ(stack(), "1 2 ");
    EXPECT_EQ(lua_compilebuffer(L, bad.data(), bad.size(), "=bad"), LUA_ERRSYNTAX);
    EXPECT_EQ(lua_dobuffer(L, failing.data(), failing.size(), nullptr), LUA_ERRRUN);
    EXPECT_EQ(lua_dofile(L, "/no/such/file"), LUA_ERRFILE);
    EXPECT_EQ(lua_dofile(L, "/"), LUA_ERRFILE);
    EXPECT_EQ(stack(), "1 2 ");
    EXPECT_EQ(LibScript().run("\x1BLua@"),
              "! precompiled chunks cannot be loaded: their format belongs to another interpreter");
}

TEST_F(Api, ErrorsRunDestructors) {
    silence();
    static int alive;
    alive = 0;
    struct Witness {
        Witness() { ++alive; }
        ~Witness() { --alive; }
    };
    lua_register(L, "guarded", [](lua_State* L) {
        const Witness witness;
        // The function is at index 1, so the arguments are one fewer than the stack holds. An
        // error passes straight through this call and must still destroy witness.
        lua_rawcall(L, lua_gettop(L) - 1, 0);
        return 0;
    });
    lua_register(L, "fail", [](lua_State* L) -> int { lua_error(L, "no"); });
    lua_register(L, "foreign", [](lua_State*) -> int { throw std::runtime_error("the host's own"); });
    EXPECT_EQ(lua_dostring(L, "guarded(function () guarded(fail) end)"), LUA_ERRRUN);
    EXPECT_EQ(alive, 0);
    // An exception that is not Lua's must reach the host unchanged, and the state must remain
    // usable.
    EXPECT_THROW(lua_dostring(L, "guarded(function () guarded(foreign) end)"), std::runtime_error);
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(lua_gettop(L), 0);
    EXPECT_EQ(lua_dostring(L, "return 1"), 0);
}

TEST_F(Api, Userdata) {
    int a, b;
    const int tag = lua_newtag(L);
    lua_pushusertag(L, &a, tag);
    lua_pushusertag(L, &a, tag);
    // LUA_ANYTAG accepts whatever tag there is, so the value already made for &a with tag is
    // found.
    lua_pushusertag(L, &a, LUA_ANYTAG);
    lua_pushuserdata(L, &a);
    lua_pushusertag(L, &b, tag);
    EXPECT_TRUE(lua_equal(L, 1, 2) && lua_equal(L, 1, 3));
    EXPECT_FALSE(lua_equal(L, 1, 4) || lua_equal(L, 1, 5));
    EXPECT_EQ(lua_tag(L, 3), tag);
    EXPECT_EQ(lua_touserdata(L, 5), &b);
    lua_pushusertag(L, &a, LUA_TNIL);  // hosts use any number
    EXPECT_EQ(lua_touserdata(L, -1), &a);
    lua_pushuserdata(L, nullptr);
    EXPECT_EQ(lua_touserdata(L, -1), nullptr);
    EXPECT_TRUE(lua_isuserdata(L, -1));
}

TEST_F(Api, CollectedUserdata) {
    static std::vector<int> collected;
    collected.clear();
    const auto note = [](lua_State* L) {
        // The gc method of the nil tag is called with nil at the end of each collection, which is
        // noted as -1.
        collected.push_back(lua_isnil(L, 1) ? -1 : *static_cast<int*>(lua_touserdata(L, 1)));
        return 0;
    };
    const int tags[] = {lua_newtag(L), lua_newtag(L)};
    for (const int tag : {tags[0], tags[1], LUA_TNIL}) {
        lua_pushcfunction(L, note);
        lua_settagmethod(L, tag, "gc");
    }
    for (int i = 0; i < 4; ++i) {
        *static_cast<int*>(lua_newuserdata(L, sizeof(int))) = i;
        lua_settag(L, tags[i % 2]);
    }
    lua_settop(L, 1);  // keeps number 0
    // The first collection takes 1, 2 and 3 and the second finds nothing, hence two -1. Values of
    // the later tag come first; within a tag the order is open, so the first two are sorted.
    lua_setgcthreshold(L, 0);
    lua_setgcthreshold(L, 0);
    std::sort(collected.begin(), collected.begin() + 2);
    EXPECT_EQ(collected, (std::vector{1, 3, 2, -1, -1}));
    EXPECT_GE(lua_getgcthreshold(L), lua_getgccount(L));
    collected.clear();
    lua_settop(L, 0);
    lua_State* other = lua_open(0);
    lua_pushcfunction(other, note);
    const int tag = lua_newtag(other);
    lua_settagmethod(other, tag, "gc");
    *static_cast<int*>(lua_newuserdata(other, sizeof(int))) = 7;
    lua_settag(other, tag);
    // Closing collects what is left; no method is set for nil in this state, so no -1 follows the
    // 7.
    lua_close(other);
    EXPECT_EQ(collected, std::vector{7});
}

// Without a protected call the host cannot go on.
TEST_F(Api, UnprotectedErrorsEndTheProgram) {
    // The exit happens in a child process and so does not end the tests.
    EXPECT_EXIT(lua_error(L, "lost"), testing::ExitedWithCode(EXIT_FAILURE),
                "error: lost\nerror: unable to recover; exiting");
}
