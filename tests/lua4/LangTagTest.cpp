/*
 * Runs short Lua scripts that set tag methods and checks which event reaches which method, with
 * which arguments and what becomes of its result. Each row pairs a script with the text expected
 * from it: the returned values joined by spaces, or `! ` and the message if the script fails. The
 * methods set through `on` add to the global `log`, which such scripts return last, so that the
 * order of the calls is checked too.
 */
#include "tests/lua4/LibScript.h"

// Each case has a tag `T`, an object `o` with it, and `on(event)`, which makes the tag note what its method gets.
static const std::string kStart =
    "T = newtag() o = settag({}, T) log = ''\n"
    "function show(v) if v == o then return 'o' end return tostring(v) end\n"
    "function on(event, result) settagmethod(T, event, function (a, b, c)"
    " log = log .. %event .. '(' .. show(a) .. ',' .. show(b) .. ',' .. show(c) .. ')' return %result end) end\n";

TEST(LangTag, EventsOfValues) {
    // Comparisons have only `lt`: `o > 1` asks for `1 < o`, and `o <= 1` is the negation of `1 <
    // o`, so a method that returns nil makes it 1. Concatenation goes from the right: `1 .. 2` is
    // joined first, `o .. '12'` then gives 'c', and 'a' .. 'b' .. 'c' needs no method. `index` is
    // asked just for absent fields, and `rawget` asks no method.
    expectResults({
        {kStart + "on('gettable', 5) return o.x, rawget(o, 'x'), log", "5 nil gettable(o,x,nil)"},
        {kStart + "on('settable') o.x = 1 return rawget(o, 'x'), log", "nil settable(o,x,1)"},
        {kStart + "on('index', 5) o.x = 1 return o.x, o.y, rawget(o, 'y'), log", "1 5 nil index(o,y,nil)"},
        {kStart + "on('add', 7) return o + 1, 1 + o, '1' + 1, log", "7 7 2 add(o,1,add)add(1,o,add)"},
        {kStart + "on('sub', 1) on('mul', 2) on('div', 3) on('pow', 4) return o - 1, 2 * o, o / o, o ^ 2, log",
         "1 2 3 4 sub(o,1,sub)mul(2,o,mul)div(o,o,div)pow(o,2,pow)"},
        {kStart + "on('unm', 1) on('concat', 'c') return -o, 'a' .. 'b' .. o .. 1 .. 2, log",
         "1 abc unm(o,nil,unm)concat(o,12,concat)"},
        {kStart + "on('lt', nil) return o < 1, o > 1, o <= 1, 1 >= o, log",
         "nil nil 1 1 lt(o,1,lt)lt(1,o,lt)lt(1,o,lt)lt(1,o,lt)"},
        {kStart + "on('function', 9) return o(1, 2), log", "9 function(o,1,2)"},
        {kStart + "settagmethod(T, 'function', function (f, ...) return arg.n, f == o end) return o(1, nil, 3)", "3 1"},
        {kStart + "on('add') return o + 1", "nil"},
        {kStart + "return o == o, o == {}", "1 nil"},
    });
}

TEST(LangTag, EventsOfTypes) {
    // `s:len()` looks up 'len' in the string, gets the global `strlen` from the method and calls
    // it with `s`. Plain tables accept `index` but not `settable`. Copying to the tag of numbers
    // leaves out `add`, which could not be set there either.
    expectResults({
        {"settagmethod(tag(''), 'gettable', function (s, k) return getglobal('str' .. k) end) return ('x'), "
         "strlen('a')",
         "x 1"},
        {"settagmethod(tag(''), 'gettable', function (s, k) return getglobal('str' .. k) end) local s = 'four' return "
         "s:len()",
         "4"},
        {"settagmethod(tag({}), 'index', function (t, k) return k .. '?' end) local t = {a = 1} return t.a, t.b",
         "1 b?"},
        {"settagmethod(tag({}), 'settable', print)",
         "! cannot change the method `settable' of all values of type table"},
        {"settagmethod(tag(1), 'add', print)", "! cannot change the method `add' of all values of type number"},
        {"settagmethod(newtag(), 'le', print)", "! event `le' is deprecated"},
        {"settagmethod(newtag(), 'call', print)", "! `call' is not a valid event name"},
        {"settagmethod(1000, 'add', print)", "! 1000 is not a valid tag"},
        {"settag({}, 2)", "! 2 is not a tag for tables"},
        {"local a, b = newtag(), newtag() settagmethod(a, 'add', type) copytagmethods(b, a) copytagmethods(tag(1), a)"
         " return gettagmethod(b, 'add') == type, gettagmethod(tag(1), 'add')",
         "1 nil"},
    });
}

TEST(LangTag, GlobalVariables) {
    // The method called is that of the value the variable holds at the moment. In the second row
    // `x = 1` meets nil and stores 2, but `x = 5` meets a number and is stored as it is. In the
    // third, `x` keeps its table, as the method sets only `y`.
    expectResults({
        {"settagmethod(tag(nil), 'getglobal', function (name, value) return name .. '?' end) x = 1 return x, y, "
         "getglobal('z'), globals().y",
         "1 y? z? nil"},
        {"settagmethod(tag(nil), 'setglobal', function (name, old, new) rawset(globals(), name, new * 2) end)"
         " x = 1 local first = x x = 5 return first, x",
         "2 5"},
        {"T = newtag() x = settag({}, T) settagmethod(T, 'getglobal', function (name, value) return name .. "
         "type(value) end)"
         " settagmethod(T, 'setglobal', function (name, old, new) y = name .. type(old) .. new end)"
         " x = 5 return x, y, type(rawget(globals(), 'x'))",
         "xtable xtable5 table"},
    });
}

// Names are found in the slots where they were last; what else stands there must not be taken for them.
TEST(LangTag, VariablesThatMove) {
    // The first `get()` runs before 100 names are added to the globals and to `t`, which makes
    // both tables grow. Later `t` and the globals are replaced by other tables, where `t.x` must
    // be nil and `a` must be 2.
    expectResults({
        {"function get() return a, t.x end a = 1 t = {x = 1} get() for i = 1, 100 do setglobal('g' .. i, i) t['f' .. "
         "i] = i end"
         " a = 2 t.x = 3 local x, y = get() t = {y = 5} return x, y, get()",
         "2 3 2 nil"},
        {"function get() return a end a = 1 get() local old = globals() globals({a = 2, get = get}) return get()", "2"},
    });
}

// A tag method may drop the last reference to the object it was called for.
TEST(LangTag, ObjectsThatVanish) {
    // Level 1 is the method itself, so `setlocal(2, 1, nil)` clears `o` in the main text, and the
    // collection follows while the assignment is still under way.
    expectResults({
        {"T = newtag() settagmethod(T, 'settable', function (o) o = nil setlocal(2, 1, nil) collectgarbage() end)"
         " local o = settag({}, T) o.x = 1 return o",
         "nil"},
    });
}
