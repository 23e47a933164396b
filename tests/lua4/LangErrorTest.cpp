/*
 * Runs faulty Lua scripts and compares their error messages, from the complaints of the parser and
 * the limits of a function to wrong values at run time. Tables of code and result go to
 * expectResults, and LibScript gives an error back as text behind "! ". The last two tests install
 * their own _ERRORMESSAGE to check what it can see of the calls and what becomes of errors in the
 * handler itself.
 */
#include "tests/lua4/LibScript.h"

namespace {

// The line is where reading stopped, which need not be the line of the mistake.
std::string syntaxError(const std::string& text, const std::string& token, int line = 1) {
    return "! " + text + ";\n  last token read: `" + token + "' at line " + std::to_string(line) + " in test";
}

std::string repeated(const std::string& text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
}

}  // namespace

TEST(LangError, Syntax) {
    const LibCase cases[] = {
        {"x = = 1", syntaxError("<expression> expected", "=")},
        {"x = 1;;", syntaxError("<statement> expected", ";")},
        {"(f)(x)", syntaxError("<statement> expected", "(")},
        {"return 1 x = 2", syntaxError("<eof> expected", "x")},
        {"return {f()}[1]", syntaxError("<eof> expected", "[")},
        {"local function f() end", syntaxError("<name> expected", "function")},
        {"function a.b.c() end", syntaxError("`(' expected", ".")},
        {"for k in t do end", syntaxError("`=' or `,' expected", "in")},
        {"for k, v of t do end", syntaxError("`in' expected", "of")},
        {"function f(a,) end", syntaxError("<name> or `...' expected", ")")},
        {"t = {x = 1, 2}", syntaxError("<name> or `[' expected", "2")},
        {"t = {1, n = 2}", syntaxError("`}' expected", "=")},
        {"t = {1; 2}", syntaxError("invalid constructor syntax", "}")},
        {"a:b = 1", syntaxError("function arguments expected", "=")},
        {"f() = 1", syntaxError("<statement> expected", "=")},
        {"if x then y = 1", syntaxError("`end' expected", "<eof>")},
        {"while x do\n y = 1", syntaxError("`end' expected (to close `while' at line 1)", "<eof>", 2)},
        {"f(1,\n2", syntaxError("`)' expected (to close `(' at line 1)", "<eof>", 2)},
        {"break", syntaxError("no loop to break", "break")},
        {"while 1 do function f() break end end", syntaxError("no loop to break", "break")},
        {"local x function f() return x end", syntaxError("cannot access a variable in outer scope", "x")},
        {"return %x", syntaxError("cannot access upvalue in main", "x")},
        {"function f() local x return %x end",
         syntaxError("upvalue must be global or local to immediately outer scope", "x")},
        {"local x function f() return function () return %x end end",
         syntaxError("upvalue must be global or local to immediately outer scope", "x")},
        {"function f() %x = 1 end", syntaxError("syntax error", "=")},
        {"x = 3..4", syntaxError("ambiguous syntax (decimal point x string concatenation)", "3..")},
        {"x = 3e", syntaxError("malformed number", "3e")},
        {"x = 0x10", syntaxError("`=' expected", "<eof>")},
        {"x = 'ab\n'", syntaxError("unfinished string", "'ab")},
        {"\nx = [[ab\n", syntaxError("unfinished long string", "[[ab\n", 3)},
        {"x = '\\300'", syntaxError("escape sequence too large", "'\\300")},
        {"x = \f1", syntaxError("invalid control char", "0x0C")},
        {"$debug", syntaxError("unexpected `$' (pragmas are no longer supported)", "$")},
        {"x = 1 + " + repeated("y", 50) + " z", syntaxError("`=' expected", "<eof>")},
        {"x " + repeated("y", 50), syntaxError("`=' expected", repeated("y", 30))},
    };
    expectResults(cases);
}

TEST(LangError, LimitsOfAFunction) {
    // 202 names: more than 200 locals and more than 100 parameters. With 60 more there are 262
    // variables, past the 254 of one assignment.
    const std::string names = repeated("a,", 201) + "a";
    // Numbers the copies from 0, so 33 times "%a" names the upvalues a0 to a32, one more than the
    // limit.
    const auto numbered = [](const std::string& before, int count, const std::string& after) {
        std::string text;
        for (int i = 0; i < count; ++i) text += before + std::to_string(i) + after;
        return text;
    };
    // Nesting of 10000 levels must end in a message and not exhaust the stack of the parser. The
    // chain of 251 strings fails too, because `..' holds its operands until all are there.
    const struct {
        std::string code, message;
    } cases[] = {
        {"local " + names, "too many local variables (limit=200)"},
        {"function f(" + names + ") end", "too many parameters (limit=100)"},
        {"function f() return " + numbered("%a", 33, " + ") + "1 end", "too many upvalues (limit=32)"},
        {names + repeated(",a", 60) + " = 1", "too many variables in a multiple assignment (limit=254)"},
        {"x = 'a'" + repeated(" .. 'a'", 250), "function or expression too complex"},
        {"x = " + repeated("(", 10000) + "1", "function or expression too complex"},
        {"x = " + repeated("{", 10000), "function or expression too complex"},
        {"x = " + repeated("- ", 10000) + "1", "function or expression too complex"},
        {"x = 1" + repeated("^1", 10000), "function or expression too complex"},
        {repeated("do ", 10000), "function or expression too complex"},
        {repeated("x = function () ", 10000), "function or expression too complex"},
    };
    for (const auto& [code, message] : cases) {
        // Skips "! " and compares as far as the message goes, because more text may follow it.
        // Each case gets a fresh script.
        EXPECT_EQ(LibScript().run(code).substr(2, message.size()), message) << code.substr(0, 40);
    }
    // What only grows in length is no matter.
    EXPECT_EQ(LibScript().run("x = 1 return x" + repeated(" + 1", 20000)), "20001");
    EXPECT_EQ(LibScript().run("x = nil return x" + repeated(" or x", 20000)), "nil");
    // elseif branches stand side by side and do not nest, so 5000 of them pass.
    EXPECT_EQ(LibScript().run("if nil then" + repeated(" elseif nil then", 5000) + " end return 1"), "1");
}

TEST(LangError, OfValues) {
    // A value is named when the code shows it to be a global, local or field; for t[1] or the
    // result of `or' the message gives the type alone. With 'a', {} the limit is blamed, so it is
    // checked before the initial value. Comparisons keep the written order: 1 > x is number with
    // nil.
    expectResults({
        {"return x.y", "! attempt to index global `x' (a nil value)"},
        {"local x = 5 x.y = 1", "! attempt to index local `x' (a number value)"},
        {"t = {} return t.x.y", "! attempt to index field `x' (a nil value)"},
        {"t = {} return t[1][2]", "! attempt to index a nil value"},
        {"x()", "! attempt to call global `x' (a nil value)"},
        {"local x = {} x(1, 2 or 3)", "! attempt to call local `x' (a table value)"},
        {"t = {} t.x()", "! attempt to call field `x' (a nil value)"},
        {"t = {} t:x()", "! attempt to call field `x' (a nil value)"},
        {"return (x or y) .. 'a'", "! attempt to concat a nil value"},
        {"return x + 1", "! attempt to perform arithmetic on global `x' (a nil value)"},
        {"local x, y = 1, {} return x * y", "! attempt to perform arithmetic on local `y' (a table value)"},
        {"local x = 1 return x + 'a'", "! attempt to perform arithmetic on a string value"},
        {"return -{}", "! attempt to perform arithmetic on a table value"},
        {"return 'a' .. x", "! attempt to concat global `x' (a nil value)"},
        {"local x, y = 'a' return x .. y .. 'b'", "! attempt to concat local `y' (a nil value)"},
        {"return {} < {}", "! attempt to compare two table values"},
        {"return 1 < '2'", "! attempt to compare number with string"},
        {"local x return 1 > x", "! attempt to compare number with nil"},
        {"return '2'^2", "! undefined operation"},
        {"t = {} t[nil] = 1", "! table index is nil"},
        {"t = {} return t[nil]", "! table index is nil"},
        {"t = {[x] = 1}", "! table index is nil"},
        {"for i = 'a', 1 do end", "! `for' initial value must be a number"},
        {"for i = 'a', {} do end", "! `for' limit must be a number"},
        {"for i = 1, 2, {} do end", "! `for' step must be a number"},
        {"for i = 1, 2 do i = 'x' end", "! `for' index must be a number"},
        {"for k, v in next do end", "! `for' table must be a table"},
        {"for k, v in {1, 2} do k = 'x' end", "! invalid key for `next'"},
    });
    // A string exponent is converted to a number, while '2'^2 in the table above is refused for
    // its string base.
    EXPECT_EQ(LibScript().run("return 2^'2'"), "4");
}

// The handler runs where the error happened and can look around there.
TEST(LangError, Traceback) {
    LibScript script;
    EXPECT_EQ(script.run("lines = {}\n"
                         "_ALERT = function (s) lines[getn(lines) + 1] = s end\n"
                         "function inner (x) return x.y end\n"
                         "local t = newtag()\n"
                         "settagmethod(t, 'add', function () inner(\n1\n) end)\n"
                         "object = {go = function () return settag({}, %t) + 1 end}\n"
                         "_ERRORMESSAGE = function (m) trace = {m}\n"
                         "  for level = 2, 20 do local i = getinfo(level) if not i then break end\n"
                         "    tinsert(trace, i.namewhat .. ':' .. (i.name or i.what) .. ':' .. i.currentline) end end\n"
                         "call(function () object.go() end, {}, 'x')\n"
                         "local s = '' for i = 1, getn(trace) do s = s .. trace[i] .. ' ' end return s"),
              "attempt to index local `x' (a number value) global:inner:3 tag-method:add:7 field:go:8 :Lua:12 "
              "global:call:-1 :main:12 ");
}

TEST(LangError, InsideTheHandler) {
    // A handler that fails itself yields nil and `error in error handling'; one that is no
    // function gives `run-time error'. The last case counts 2, as syntax errors reach the handler
    // too.
    expectResults({
        {"_ERRORMESSAGE = function () error('again') end return dostring('error()'), dostring('error[[x]]')",
         "nil nil error in error handling"},
        {"_ERRORMESSAGE = 5 return dostring('x()')", "nil run-time error"},
        {"n = 0 _ERRORMESSAGE = function (m) n = n + 1 end dostring('x()') dostring('= 1') return n", "2"},
    });
}
