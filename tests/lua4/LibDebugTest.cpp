/*
 * Checks the debug library from scripts that look at their own calls: information on functions,
 * reading and setting of locals, and hooks. Levels count from 1, the function that asks, outwards
 * to its callers. The line breaks inside the scripts matter, as expected results contain line
 * numbers.
 */
#include "tests/lua4/LibScript.h"

TEST(LibDebug, Info) {
    // The options choose the fields that are filled: 'Su' leaves `currentline` nil. A level beyond
    // the stack gives nil, not an error.
    expectResults({
        {"function f()\n local i = getinfo(1) return i.name, i.namewhat, i.currentline, i.linedefined, i.what, "
         "i.short_src, i.func == f end\n"
         " return f()",
         "f global 2 1 Lua test 1"},
        {"local i = getinfo(print, 'Su') return i.what, i.short_src, i.nups, i.currentline", "C C 0 nil"},
        {"return getinfo(100)", "nil"},
        {"getinfo(1, '>S')", "! bad argument #2 to `getinfo' (invalid option)"},
    });
}

TEST(LibDebug, Locals) {
    // Parameters come first: `a` is local 1, set from 1 to 5, and `b` is local 2.
    expectResults({
        {"function f(a) local b = 2 setlocal(1, 1, 5) local n, v = getlocal(1, 2) return a, n, v end return f(1)",
         "5 b 2"},
        {"return getlocal(1, 1)", "nil"},
        {"return setlocal(1, 1, 0)", "nil"},
        {"getlocal(50, 1)", "! bad argument #1 to `getlocal' (level out of range)"},
    });
}

TEST(LibDebug, Hooks) {
    // Within a hook level 1 is the hook, so level 2 is the function it reports. The call of
    // `setcallhook` is still logged, but not its return, as the hook is gone by then. An error in
    // a line hook can end an endless loop.
    expectResults({
        {"lines = ''\n function f()\n local a = 1\n a = 2\n end\n"
         " setlinehook(function (l) lines = lines .. l .. ' ' end) f() setlinehook() return lines",
         "3 4 5 "},
        {"calls = '' function f() end\n"
         "setcallhook(function (e) calls = calls .. e .. ':' .. (getinfo(2, 'n').name or '?') .. ' ' end)\n"
         "f() local old = setcallhook() return calls, type(old)",
         "call:f return:f call:setcallhook  function"},
        {"setlinehook(function () setlinehook() error('stopped') end) call(function () while 1 do end end, {})",
         "! stopped"},
    });
}
