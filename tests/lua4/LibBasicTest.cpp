/*
 * Checks the basic library from scripts: conversions, errors and protected calls, running of
 * texts, globals and tags, table functions and sorting. Most rows name a script and the text of
 * its results, or `! ` and the error message. The last test is different: it uses its own
 * LibScript to see the message that the library's error handler passes to `_ALERT`.
 */
#include "tests/lua4/LibScript.h"

TEST(LibBasic, Values) {
    // `type(nil)` is fine but `type()` is not: a missing argument differs from nil. The length 28
    // is given because the expected text has a zero byte, at which a plain literal would end.
    // Addresses vary, so just the start of those texts is compared. Numbers with a base end at 32
    // bits: '-1' and nine digits `f` both give 4294967295.
    expectResults({
        {"return type(nil), type(1), type('a'), type({}), type(print)", "nil number string table function"},
        {"type()", "! bad argument #1 to `type' (value expected)"},
        {"return tostring(nil), tostring(1e15), tostring(0.1), tostring('a\\0b')",
         std::string("nil 1000000000000000 0.1 a\0b", 28)},
        {"return strsub(tostring({}), 1, 9), strsub(tostring(print), 1, 12), strsub(tostring(_INPUT), 1, 9)",
         "table: 0x function: 0x userdata("},
        {"return tonumber(' 12.5 '), tonumber('x'), tonumber('1 2'), tonumber('')", "12.5 nil nil nil"},
        {"return tonumber('ff', 16), tonumber(' 0x1F ', 16), tonumber('z', 36), tonumber('12', 2)", "255 31 35 nil"},
        {"return tonumber('-1', 16), tonumber('fffffffff', 16)", "4294967295 4294967295"},
        {"tonumber('1', 1)", "! bad argument #2 to `tonumber' (base out of range)"},
        {"return _VERSION", "Lua 4.0.1"},
    });
}

TEST(LibBasic, ErrorsAndProtectedCalls) {
    // The option 'x' makes `call` return nil after an error; without it the error ends the calling
    // script too. A fourth argument is the error handler for that call alone, as the later
    // `error('next')` shows. `assert(1)` returns no value at all, so `type` complains.
    expectResults({
        {"error('no')", "! no"},
        {"error()", "! "},
        {"error(nil)", "! bad argument #1 to `error' (string expected, got nil)"},
        {"assert(nil, 'why')", "! assertion failed!  why"},
        {"type(assert(1))", "! bad argument #1 to `type' (value expected)"},
        {"return call(function (a, b) return b, a end, {1, 2})", "2 1"},
        {"return call(error, {'no'}, 'x', nil)", "nil"},
        {"local t = {} call(error, {'no'}, 'x', function (m) %t.m = m end) return t.m", "no"},
        {"call(error, {'no'}, 'x', nil) error('next')", "! next"},
        {"call(error, {'no'})", "! no"},
        {"call(type, {1}, 'p')", "! deprecated option `p' in `call'"},
        {"call(type, {n = 1000000000})", "! stack overflow (too many arguments)"},
        {"nextvar()", "! function `nextvar' is deprecated"},
    });
}

TEST(LibBasic, ChunksFromTexts) {
    // A text that runs well but returns nothing gives a userdata, to tell it from failure, which
    // is nil and the kind of error. Pre-compiled code, known by its first character 27, raises an
    // error instead.
    expectResults({
        {"return dostring('return 1, 2')", "1 2"},
        {"return dostring('a = 1')", "userdata"},
        {"return dostring('a = = 1')", "nil syntax error"},
        {"return dostring('error()')", "nil run-time error"},
        {"return dostring('\\27Lua')", "! `dostring' cannot run pre-compiled code"},
        {"return dofile('/no/such/file')", "nil file error"},
    });
}

TEST(LibBasic, GlobalsAndTags) {
    // After `globals({...})` the script sees only the names in the new table, so `type` has to be
    // reached through `old`. `settagmethod` returns the method it replaces: first nil, then `f`.
    expectResults({
        {"setglobal('a b', 5) return getglobal('a b'), globals()['a b']", "5 5"},
        {"local old = globals() globals({x = 7, old = old}) return x, old.type(old)", "7 table"},
        {"local t = newtag() local v = settag({}, t) return tag(v) == t, tag({}), tag(1), tag('')", "1 4 2 3"},
        {"settagmethod(tag({}), 'index', function (t, k) return k .. '?' end) local t = {} return t.x", "x?"},
        {"local f = function () end local t = newtag() return settagmethod(t, 'add', f), settagmethod(t, 'add', nil) "
         "== f,"
         " gettagmethod(t, 'add')",
         "nil 1 nil"},
        {"settagmethod(newtag(), 'gc', type)", "! cannot set the `gc' tag method from a script"},
        {"settagmethod(newtag(), 'add', 1)", "! bad argument #3 to `settagmethod' (function or nil expected)"},
    });
}

TEST(LibBasic, Tables) {
    // `getn` takes the field `n`, cut to an integer, or else the largest numeric index: 10 for
    // `{[10] = 1}`. `tremove` on an empty table returns no value, not nil. `foreach` stops at the
    // first result that is not nil, while `foreachi` also visits the nil at index 2.
    expectResults({
        {"return next({}), next({5}), next({5}, 1)", "nil 1 nil"},
        {"return getn({1, nil, 3}), getn({[10] = 1}), getn({n = 2.5})", "3 10 2"},
        {"local t = {1, 2} tinsert(t, 3) tinsert(t, 1, 0) return t.n, t[1], t[2], t[3], t[4]", "4 0 1 2 3"},
        {"local t = {1, 2, 3} local v = tremove(t, 1) return v, tremove(t), t.n, t[1], t[2]", "1 3 1 2 nil"},
        {"type(tremove({}))", "! bad argument #1 to `type' (value expected)"},
        {"tinsert({n = 2147483647}, 1)", "! table overflow"},
        {"tinsert({}, -2000000000, 1)", "! table overflow"},
        {"return foreach({5, 6}, function (k, v) if v == 6 then return k end end)", "2"},
        {"local t = {} foreachi({1, nil, 3}, function (i, v) %t[i] = v or 0 end) return t[1], t[2], t[3]", "1 0 3"},
        {"local t = rawset({}, 'k', 1) return rawget(t, 'k'), rawgettable(t, 'x')", "1 nil"},
    });
}

TEST(LibBasic, Sort) {
    // An order function that says 1 for every pair must end in an error, not run past the table.
    // In the last row 2003 is prime and no factor of 7919, so the 2000 values are all different
    // and well mixed.
    expectResults({
        {"local t = {3, 1, 2, 5, 4} sort(t) return t[1], t[2], t[3], t[4], t[5]", "1 2 3 4 5"},
        {"local t = {'b', 'c', 'a'} sort(t, function (a, b) return a > b end) return t[1], t[2], t[3]", "c b a"},
        {"sort({1, 'a', 2})", "! attempt to compare string with number"},
        {"sort({1, 2}, nil)", "! bad argument #2 to `sort' (function expected, got nil)"},
        {"sort({3, 1, 2, 5, 4, 1, 1}, function () return 1 end)", "! invalid order function for sorting"},
        {"local t = {} for i = 1, 2000 do t[i] = mod(i * 7919, 2003) end sort(t)"
         " for i = 2, 2000 do if t[i] < t[i - 1] then return i end end return 'sorted'",
         "sorted"},
    });
}

TEST(LibBasic, DefaultErrorHandlerNamesThePlace) {
    LibScript script;
    // Opening the library here puts its own `_ERRORMESSAGE` in place, which adds the position and
    // hands the text to `_ALERT`.
    lua_baselibopen(script.L);
    EXPECT_EQ(script.run("_ALERT = function (m) text = m end\n dostring('x = 1\\nx()', '=chunk') return text"),
              "error: attempt to call global `x' (a number value)\n  <chunk: line 2>\n");
}
