/*
 * Checks the core language by running small scripts: values, operators, lists of values,
 * assignments, statements, functions, upvalues, constructors and the reading of source text. Most
 * tests are tables of rows, each a script and the text of its results, in which a table shows just
 * as its type name. Many rows fix rules in which this language differs from later versions of Lua,
 * so an expected text that looks odd may well be intended. The last test builds its scripts in
 * loops to get past the sizes that short instructions can hold.
 */
#include "tests/lua4/LibScript.h"

TEST(Lang, Values) {
    // Truth is 1 and falsehood nil, while 0 and '' count as true. Strings turn into numbers in
    // arithmetic but not in `==`, and they are compared beyond a zero byte. `nan <= 1` gives 1
    // because it is worked out as the negation of `1 < nan`.
    expectResults({
        {"return 1 < 2, 2 < 1, not nil, not 0, not ''", "1 nil 1 nil nil"},
        {"return 1e15, 1e16, 0.1 + 0.2, 2^53, 10 / 2, 3., .5, 3e-2, 007",
         "1000000000000000 1e+16 0.3 9007199254740992 5 3 0.5 0.03 7"},
        {"return '10' + 1, 2 .. 3, ' 0x10' == 16, '1' == 1, 'a' < 'b', 'a\\0a' < 'a\\0b', 'a' < 'a\\0'",
         "11 23 nil nil 1 1 1"},
        {"local t = {} t[1], t['1'], t[1.5] = 'number', 'string', 'half' return t[1.0], t['1'], t[1.5]",
         "number string half"},
        {"local nan = 0 / 0 return nan == nan, nan <= 1, nan < 1, 1 >= nan", "nil 1 nil 1"},
        {"return 1 / 0, -1 / 0, -2 .. ''", "inf -inf -2"},
    });
}

TEST(Lang, Operators) {
    // `and` and `or` have the same priority and group from the left: `1 or 2 and nil` is `(1 or 2)
    // and nil`, thus nil. Power groups from the right and binds tighter than the minus sign, so
    // `2^3^2` is 2^9 = 512 and `-2^2` is -4.
    expectResults({
        {"return 1 or 2 and nil, nil and 1 or 2, nil or 1 and 3", "nil 2 3"},
        {"local a, b = nil, 5 return a or b, b or a, a and b, b and a, not (a or b), not a and b", "5 5 nil nil nil 5"},
        {"local a, b = 1, 2 return a < b and 'less' or 'more', a > b and 'more', (a == 1 or b == 1) and b",
         "less nil 2"},
        {"local a, b = 1, 2 return not (a == b) and not (a > b), not not a, (a ~= 1) == nil", "1 1 1"},
        {"return -2^2, 2^-1, 2^3^2, 1 + 2 * 3 - 4 / 2, (1 + 2) * 3", "-4 0.5 512 5 9"},
        {"return not 1 == 2, 1 < 2 == 1, 1 .. 2 == '12', 'a' .. 1 + 1 .. 'b'", "nil 1 1 a2b"},
        {"x = 5 return x > 3, 3 > x, x >= 5, 5 >= x, x <= 4, 4 <= x, 3 ~= x, nil == x, x == nil",
         "1 nil 1 1 nil 1 1 nil nil"},
    });
}

TEST(Lang, SeveralValues) {
    const std::string f = "function f() return 1, 2, 3 end function none() end ";
    // A call gives all its values only at the end of a list; elsewhere it is cut or filled up to
    // one. Parentheses do not cut it, but operators, `and` and `or` do. In a constructor each call
    // counts for one element, even the last, so `{f(), f()}` has 2.
    expectResults({
        {f + "return f()", "1 2 3"},
        {f + "return (f())", "1 2 3"},
        {f + "return f(), 10", "1 10"},
        {f + "return f(), (f())", "1 1 2 3"},
        {f + "local a, b, c, d = f() return a, b, c, d", "1 2 3 nil"},
        {f + "local a, b = f(), 5 return a, b, none(), 1", "1 5 nil 1"},
        {f + "local t = {f(), f()} return getn(t)", "2"},
        {f + "a, b, c, d = 0, f() return a, b, c, d", "0 1 2 3"},
        {f + "return f() + 1, -f(), f() .. 'x'", "2 -1 1x"},
        {f + "return 1 and f()", "1"},
        {f + "local x = 5 return x or f()", "5"},
        {f + "local x = 5 local a, b = x and f() return a, b", "1 nil"},
        {"return type{}, strlen'four', strlen[[four]]", "table 4 4"},
    });
}

TEST(Lang, Assignments) {
    // Tables and keys on the left are evaluated before anything is stored: in the first row `t[i]`
    // still means `t[1]` though `i` becomes 2. The values are then stored from right to left, so
    // in `x, x = 1, 2` the 1 comes last and stays.
    expectResults({
        {"i, t = 1, {} i, t[i] = i + 1, 20 return i, t[1], t[2]", "2 20 nil"},
        {"local i, t = 1, {} t[i], i = 20, i + 1 return i, t[1], t[2]", "2 20 nil"},
        {"local t = {} local old = t t.x, t = 5, nil return old.x, t", "5 nil"},
        {"x, x = 1, 2 return x", "1"},
        {"local a, b, c = 1, 2, 3 a, b, c = c, a, b return a, b, c", "3 1 2"},
        {"local a, b = 1 a, b = b return a, b", "nil nil"},
        {"local x = 1 do local x = x + 1 x = x * 10 end return x", "1"},
        {"local t = {a = {}} t.a.b, t.a['c d'] = 1, 2 return t.a.b, t['a']['c d']", "1 2"},
    });
}

TEST(Lang, Statements) {
    // The body may change the loop counter: from '1' to '4' it sees 1, raises it to 2, and the
    // step makes it 3; then 4 and 5 end the loop. A step of 0 goes on until `break`. The condition
    // of `repeat` does not see the locals of the body, so `x` is the outer 5 there. Clearing the
    // current field during a traversal is allowed, and `in` can serve as a name.
    expectResults({
        {"local s = '' for i = 1, 3 do s = s .. i end for i = 3, 1, -1 do s = s .. i end for i = 1, 0 do s = 'no' end "
         "return s",
         "123321"},
        {"local s = '' for i = '1', '4' do s = s .. i i = i + 1 end return s", "13"},
        {"local s = 0 for i = 0, 1, 0.25 do s = s + i end return s", "2.5"},
        {"local n = 0 for i = 1, 1, 0 do n = n + 1 if n == 5 then break end end return n", "5"},
        {"local n = 0 while 1 do n = n + 1 if n > 3 then break end end return n", "4"},
        {"local x = 5 local n = 0 repeat local x = 0 n = n + 1 until x == 5 return n", "1"},
        {"local s = '' for i = 1, 4 do if i == 1 then s = s .. 'a' elseif i == 2 then s = s .. 'b' else s = s .. 'c' "
         "end end return s",
         "abcc"},
        {"local t = {10, 20, 30} local s = 0 for k, v in t do s = s + k * v t[k] = nil end return s, next(t)",
         "140 nil"},
        {"for k, v in {} do return 'entered' end return 'empty'", "empty"},
        {"local t = {} for i = 1, 3 do for j = 1, 3 do if j == 2 then break end tinsert(t, i * 10 + j) end end return "
         "t[1], t[2], t[3], t[4]",
         "11 21 31 nil"},
        {"in = 3 return in", "3"},
        {"do return 1 end return 2", "1"},
    });
}

TEST(Lang, Functions) {
    // `arg.n` counts nil arguments too, so `f(1, nil, 3)` has 3. `function f()` assigns to a local
    // `f` if one is in scope. Two closures from the same place are different values.
    expectResults({
        {"function f(a, b) return a, b end return f(1)", "1 nil"},
        {"function f(a) return a end return f(1, 2)", "1"},
        {"function f(...) return arg.n, arg[1], arg[2], arg[3] end return f(1, nil, 3)", "3 1 nil 3"},
        {"function f(a, ...) return a, arg.n end return f(), 0, f(1, 2, 3)", "nil 0 1 2"},
        {"local o = {n = 5} function o:add(k) self.n = self.n + k return self.n end return o:add(1), o.add(o, 2)",
         "6 8"},
        {"local f = function () return 1 end function f() return 2 end return f()", "2"},
        {"function fact(n) if n < 2 then return 1 end return n * fact(n - 1) end return fact(10)", "3628800"},
        {"local make = function () return function () end end return make() == make()", "nil"},
        {"local o = {t = {}} function o.f() return 'dot' end return o.f(), o['t']", "dot table"},
    });
}

TEST(Lang, Upvalues) {
    // `%x` is a copy made when the function is created, so later assignments to `x` do not show,
    // though changes inside a table do. That is why a function cannot reach itself this way: `%f`
    // and `%fact` are taken before the new function has been assigned, and are nil.
    expectResults({
        {"local x = 1 local f = function () return %x end x = 2 return f(), x", "1 2"},
        {"g = 1 local f = function () return %g end g = 2 return f()", "1"},
        {"local t = {} local f = function () %t.n = (%t.n or 0) + 1 return %t.n end f() return f()", "2"},
        {"local x = 7 local f = function () local x = %x return function () return %x end end return f()()", "7"},
        {"local f = function () return %f end return f()", "nil"},
        {"function fact(n) return %fact end return fact(3)", "nil"},
        {"local t = {} for i = 1, 3 do t[i] = function (x) return x * %i end end return t[1](10), t[3](10)", "10 30"},
    });
}

TEST(Lang, Constructors) {
    // A `;` parts the list from the named fields, in either order. The list is stored after the
    // fields before it, so 'b' replaces the 'a' at `[1]`. Of two equal names the first one wins.
    expectResults({
        {"local t = {1, 2, 3; x = 4, ['y z'] = 5, [10] = 6} return t[1], t[3], t.x, t['y z'], t[10]", "1 3 4 5 6"},
        {"local t = {x = 1; 'a', 'b',} return t.x, t[2]", "1 b"},
        {"local t = {[1] = 'a'; 'b'} return t[1]", "b"},
        {"local t = {x = 1, x = 2} return t.x", "1"},
        {"local t = {1, nil, 3} return getn(t), t[2]", "3 nil"},
        {"local t = {;} local u = {1, 2;} return getn(t), getn(u)", "0 2"},
        // More elements than are stored at a time.
        {"local s = '' for i = 1, 200 do s = s .. i .. ',' end local t = dostring('return {' .. s .. '}') local n = 0"
         " for i, v in t do if i == v then n = n + 1 end end return n",
         "200"},
        {"local s = '' for i = 1, 200 do s = s .. 'k' .. i .. '=' .. i .. ',' end local t = dostring('return {' .. s "
         ".. '}')"
         " return t.k1, t.k100, t.k200",
         "1 100 200"},
    });
}

TEST(Lang, TextsOfTheSource) {
    // An unknown escape such as `\x` stands for the letter itself. Long strings nest, take
    // backslashes as they are and keep a newline right after the opening brackets, hence the
    // length 2. `--[[` starts a comment of one line only, so `, 2` on the next line still counts.
    expectResults({
        {"return '\\65\\066\\n\\x41\\'' == 'AB\\10x41' .. \"'\", 'a\\\nb' == 'a\\nb'", "1 1"},
        {"return strlen('a\\0b'), strlen([[\nx]]), [[a [[nested]] b]], [[\\n]]", "3 2 a [[nested]] b \\n"},
        {"#!/usr/bin/lua\nreturn 1 -- [[ comment\n --[[ one line only\n , 2", "1 2"},
        {"t = {} t['x'] = 1 return t[ [[x]] ]", "1"},
        {"return 3 ..4, 3 .. 4", "34 34"},
    });
}

// A text with more constants, variables and code than the short forms of the instructions can address.
TEST(Lang, LargeTexts) {
    std::string code = "local t = {}\n";
    // Each round brings a new number and a new string, 140000 constants in all, well past the
    // 65536 values that 16 bits can tell apart.
    for (int i = 0; i < 70000; ++i) code += "t[" + std::to_string(i) + ".5] = 's" + std::to_string(i) + "'\n";
    // These names and constants come after all the others, so global access, field access,
    // comparison, arithmetic and concatenation must each cope with large constant numbers.
    code +=
        "far = 'far' t.farField = far .. 1 t.farField = t.farField .. 69999.5"
        " if t.farField == 'other' then return 'wrong' end return t[69999.5], t.farField, far < 'fas', 123456 + 1";
    EXPECT_EQ(LibScript().run(code), "s69999 far169999.5 1 123457");
    // The loop has to jump back over 70000 statements. Its two rounds add 70000 * 1 and 70000 * 2,
    // which makes 210000.
    std::string loop = "local n = 0 for i = 1, 2 do ";
    for (int i = 0; i < 70000; ++i) loop += "n = n + i ";
    EXPECT_EQ(LibScript().run(loop + "end return n"), "210000");
}
