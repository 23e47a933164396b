/*
 * Checks the input, output and system functions against a real temporary file. The fixture creates
 * the file, and its one LibScript lives through the whole test, so later scripts rely on globals
 * and file contents left by earlier ones; the order of the calls matters. Some tests work below
 * the results of scripts, on time limits, the life of handles and the text of the traceback.
 */
#include "tests/lua4/LibScript.h"

#include <cstdio>
#include <cstdlib>
#include <unistd.h>

/// A file that is gone after the test. Scripts find its name in the global `name`.
class LibFiles : public testing::Test {
protected:
    // `mkstemp` writes a unique ending over the X's of `m_name` and opens the file. Only the name
    // is needed, so the descriptor is closed at once.
    LibFiles() {
        close(mkstemp(m_name));
        lua_pushstring(script.L, m_name);
        lua_setglobal(script.L, "name");
    }
    // This runs before `script` is destroyed, so a script may still have the file open; POSIX
    // allows removing it then.
    ~LibFiles() override { remove(m_name); }

    LibScript script;

private:
    char m_name[32] = "/tmp/lua4-test-XXXXXX";
};

TEST_F(LibFiles, WriteSeekAndRead) {
    // The file has 8 + 4 + 6 + 4 = 22 bytes. The formats read on from each other: the word 'one',
    // the rest ' two', the number, ' re', then all that is left. At the end '*a' and 0 give empty
    // strings, not nil.
    EXPECT_EQ(script.run("local f = openfile(name, 'w') write(f, 'one two\\n', 12.5, ' rest\\nlast') closefile(f)"
                         " local r = openfile(name, 'r') return read(r, '*w', '*l', '*n', 3, '*a', '*a', 0)"),
              "one  two 12.5  re st\nlast  ");
    EXPECT_EQ(script.run("local r = openfile(name, 'r') return seek(r, 'end'), seek(r, 'set', 4), read(r, 3), seek(r)"),
              "22 4 two 7");
    // A read that fails ends the call and gives no value. In the middle of the list that is filled
    // up to nil; at its end it adds nothing, and '*a' is not tried.
    EXPECT_EQ(script.run("local r = openfile(name, 'r') read(r, '*a') return 'end', read(r), read(r, '*l', '*a')"),
              "end nil");
    EXPECT_EQ(script.run("local r = openfile(name, 'r') read(r, '[a-z]')"), "! read patterns are deprecated");
}

TEST_F(LibFiles, CurrentInputAndOutput) {
    // Without a name, `writeto` and `readfrom` close the current file and go back to the standard
    // one.
    EXPECT_EQ(script.run("writeto(name) write('a\\n') writeto() appendto(name) write('b') writeto()"
                         " readfrom(name) local x, y, z = read(), read(), read() readfrom()"
                         " return x, y, z, _INPUT == _STDIN, _OUTPUT == _STDOUT"),
              "a b nil 1 1");
    EXPECT_EQ(script.run("_OUTPUT = 5 write('x')"), "! global variable `_OUTPUT' is not a file handle");
    EXPECT_EQ(script.run("local h = openfile(name, 'r') _INPUT = h return read()"), "a");
}

TEST_F(LibFiles, ZeroByteHidesTheRestOfALine) {
    // The zero byte hides 'cd' and the newline too, so the first line goes on into the next: 'ab'
    // and 'ef' make 'abef'.
    EXPECT_EQ(script.run("local f = openfile(name, 'w') write(f, 'ab\\0cd\\nef\\ngh') closefile(f)"
                         " readfrom(name) return read('*l', '*l')"),
              "abef gh");
}

// One call may go over a whole file, and give the script nothing of it.
TEST_F(LibFiles, ReadingAndWritingTakeTime) {
    const struct {
        std::string filling, code;
    } rows[] = {
        {"\\0", "read('*l')"},
        {" ", "read('*w')"},
        {" ", "read('*n')"},
        {"x", "writeto(name) local t = {} for i = 1, 100 do t[i] = text end call(write, t)"},
    };
    for (const auto& [filling, code] : rows) {
        // The filling goes over 16 MB itself and must not be stopped by the limit of the row
        // before.
        lua_settimelimit(script.L, 0);
        script.run("text = strrep('" + filling + "', 2^24) writeto(name) write(text) writeto() readfrom(name)");
        lua_settimelimit(script.L, 10);
        // Called directly, since the status is what counts. The last row would write 100 times 16
        // MB if nothing stopped it.
        EXPECT_EQ(lua_dostring(script.L, code.c_str()), LUA_ERRTIME) << code;
    }
}

TEST_F(LibFiles, ANumberHasAtMost200Characters) {
    // The leading white space does not count. The 199 zeros and the '1' make 200 characters, so
    // the '2' is left for the second read.
    EXPECT_EQ(script.run("writeto(name) write(' \\n', strrep('0', 199), '12') writeto() readfrom(name)"
                         " return read('*n', '*n')"),
              "1 2");
}

TEST_F(LibFiles, ClosedAndForgedHandles) {
    // Closing gives the handle another tag, by which the next calls know it. `h` is global because
    // they use it again.
    EXPECT_EQ(script.run("h = openfile(name, 'w') local t = tag(h) closefile(h) return tag(h) == t"), "nil");
    EXPECT_EQ(script.run("write(h, 'x')"), "! cannot access a closed file");
    EXPECT_EQ(script.run("closefile(h)"), "! cannot access a closed file");
    EXPECT_EQ(script.run("_INPUT = h read()"), "! cannot access a closed file");
    // The right tag is not enough: a table that carries it is refused.
    EXPECT_EQ(script.run("closefile(settag({}, tag(_STDOUT)))"),
              "! bad argument #1 to `closefile' (invalid file handle)");
    EXPECT_EQ(script.run("return closefile(_STDOUT), closefile(_STDOUT)"), "userdata userdata");
    // The finalizer is a function that scripts can reach: called early, it must not spoil the handle.
    EXPECT_EQ(script.run("local f = openfile(name, 'w') local gc = gettagmethod(tag(f), 'gc') gc(f) gc(f) gc({}) gc()"
                         " write(f, 'x')"),
              "! cannot access a closed file");
}

TEST_F(LibFiles, StaysOpenWhileItIsRead) {
    // Each look at `_INPUT` gives a fresh handle that no variable holds. `read` has to keep it
    // alive, or a collection while the million characters gather could close the file.
    EXPECT_EQ(script.run("local f = openfile(name, 'w') write(f, strrep('x', 1000000)) closefile(f)"
                         " settagmethod(tag(_INPUT), 'getglobal', function () return openfile(name, 'r') end)"
                         " return strlen(read('*a'))"),
              "1000000");
}

TEST_F(LibFiles, SystemFunctions) {
    EXPECT_EQ(script.run("return openfile('/no/such/file', 'r')"), "nil No such file or directory 2");
    EXPECT_EQ(script.run("return readfrom('|ls')"), "nil Function not implemented 38");
    // The file is moved away and back, so nothing is left under `t` to remove, and the fixture
    // still finds its own file.
    EXPECT_EQ(script.run("local t = tmpname() return rename(name, t), rename(t, name), remove(t)"),
              "userdata userdata nil No such file or directory 2");
    EXPECT_EQ(script.run("return getenv('NO_SUCH_VARIABLE'), strlen(date('%Y')), execute('exit 0'), clock() >= 0"),
              "nil 4 0 1");
    EXPECT_EQ(script.run("date('')"), "! invalid `date' format");
    EXPECT_EQ(script.run("return setlocale('C'), setlocale('no such place')"), "C nil");
}

TEST_F(LibFiles, Traceback) {
    // Puts the io library's error handler, which writes the traceback, in place.
    lua_iolibopen(script.L);
    script.run("_ALERT = function (m) text = m end");
    script.run(
        "dostring([[function inner(x)\n x.y = x.z.w\n end\n local o = {go = call}\n"
        "local f = function () %o.go(inner, {{}}) end\n f() ]], '@demo.lua')");
    EXPECT_EQ(script.run("return text"),
              "error: attempt to index field `z' (a nil value)\n"
              "stack traceback:\n"
              "   1:  function `inner' at line 2 [file `demo.lua']\n"
              "   2:  method `go' [C]\n"
              "   3:  function `f' at line 5 [file `demo.lua']\n"
              "   4:  main of file `demo.lua' at line 6\n"
              "   5:  function `dostring' [C]\n"
              "   6:  main of test at line 6\n");
    // 53 levels are active: `error`, 51 calls of `deep` and the main text. Levels 1 to 11 and 44
    // to 53 are shown with a line of dots between them; with the two heading lines that makes 24.
    script.run("function deep(n) if n == 0 then error('deep') end deep(n - 1) end deep(50)");
    EXPECT_EQ(script.run("local _, lines = gsub(text, '\\n', '') return lines, strfind(text, '\\n  11:.-\\n       "
                         "...\\n  44:') ~= nil"),
              "24 1");
    // A syntax error arises before anything runs, so its message has no traceback.
    script.run("a = = 1");
    EXPECT_EQ(script.run("return strfind(text, 'traceback')"), "nil");
}
