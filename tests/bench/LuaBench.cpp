/*
 * Times scripts in two interpreters. Each script defines a global function `work`; the chunk
 * itself runs once during the preparation, so that the measured part is the call of that function
 * without the compiling. A script that fails ends the whole program.
 */
#include "lua4/lualib.h"
#include "tests/bench/Bench.h"
#include "tests/bench/OtherLua.h"

#include <cstdlib>
#include <memory>

// Our interpreter against Debian's lua5.1 on the same scripts. They are written for ours; the other one finds the names of
// the library functions it lacks in a prelude, and upvalues without their %.

static constexpr const char* kPrelude =
    "sort, strsub, format, mod = table.sort, string.sub, string.format, math.fmod\n";

// Removes each % that follows a space, so `x + %i` becomes `x + i`. The '%d:%s' of a format
// survives because a quote and a colon stand before its signs; a script with a spaced modulo or "
// %" within a string would be altered.
static std::string withoutUpvalueSigns(std::string chunk) {
    for (size_t at; (at = chunk.find(" %")) != std::string::npos;) chunk.erase(at + 1, 1);
    return chunk;
}

static void check(int status) {
    if (status != 0) exit(1);  // the error handler has said why
}

static std::function<void()> work(const std::string& chunk) {
    // The returned function holds the state, and lua_close runs when the last copy of that
    // function is gone.
    const std::shared_ptr<lua_State> state(lua_open(10'000), lua_close);
    lua_baselibopen(state.get());
    lua_strlibopen(state.get());
    lua_mathlibopen(state.get());
    check(lua_dostring(state.get(), chunk.c_str()));
    return [state] {
        lua_getglobal(state.get(), "work");
        // Asks for no results, so the stack does not grow from turn to turn.
        check(lua_call(state.get(), 0, 0));
    };
}

static Bench compare(const std::string& name, const std::string& chunk) {
    // Returned as an unnamed temporary, which builds the static object in place. Bench can't be
    // copied, so returning a named local would not compile.
    return Bench("scripts: " + name + " / lua5.1", 1.3, [chunk] {
        return BenchPair{work(chunk), otherLuaWork(kPrelude + withoutUpvalueSigns(chunk))};
    });
}

static void open() {
    lua_State* L = lua_open(128);
    lua_baselibopen(L);
    lua_strlibopen(L);
    lua_mathlibopen(L);
    lua_iolibopen(L);
    lua_dblibopen(L);
    lua_syslibopen(L);
    lua_close(L);
}

static const Bench opening("scripts: open with all libraries / lua5.1", 1.3, [] {
    return BenchPair{open, openOtherLua};
});

// fib(24) makes about 150,000 calls, with hardly any other work in them.
static const Bench calls = compare("recursive calls", R"(
    function fib (n)
        if n < 2 then return n end
        return fib(n - 1) + fib(n - 2)
    end
    function work () fib(24) end)");

static const Bench tables = compare("table fill and sum", R"(
    function work ()
        local t, sum = {}, 0
        for i = 1, 50000 do t[i] = i end
        for i = 1, 50000 do sum = sum + t[i] end
        local p = {x = 1, y = 2}
        for i = 1, 50000 do p.x = p.x + p.y end
    end)");

static const Bench strings = compare("string building", R"(
    function work ()
        for i = 1, 200 do
            local s = ''
            for j = 1, 100 do s = s .. j .. ',' end
            local part = strsub(s, 10, 20) .. format('%d:%s', i, 'x')
        end
    end)");

// 10007 is prime, so the 5,000 values are all different, and scrambled in the same way in each
// run. The copy is sorted through a script function, which adds the cost of calls back from the
// library.
static const Bench sorting = compare("sort", R"(
    function work ()
        local t, u = {}, {}
        for i = 1, 5000 do t[i] = mod(i * 7919, 10007) u[i] = t[i] end
        sort(t)
        sort(u, function (a, b) return a > b end)
    end)");

static const Bench closures = compare("closures", R"(
    function work ()
        local sum = 0
        for i = 1, 20000 do
            local add = function (x) return x + %i end
            sum = add(sum)
        end
    end)");
