#include "tests/lua4/LibScript.h"

#include <clocale>
#include <set>
#include <sstream>

/// Every function of the libraries with every mixture of up to three awkward values: each may refuse, none may crash or keep
/// the host busy.
TEST(LibHostile, AnyArguments) {
    // These act on the machine, print, or wait for somebody to type.
    const std::set<std::string> spared = {"_ALERT", "appendto", "debug",  "dofile", "execute", "exit",    "openfile",
                                          "print",  "read",     "remove", "rename", "tmpname", "writeto", "write"};
    std::istringstream names(
        LibScript().run("names = '' foreach(globals(), function (name, f) if type(f) == 'function' then names = names "
                        ".. name .. ' ' end end)"
                        " return names"));
    int functions = 0;
    for (std::string name; names >> name; functions++) {
        if (spared.count(name)) continue;
        SCOPED_TRACE(name);
        LibScript script;
        lua_setmemorylimit(script.L, 4 << 20);
        script.run("local f, call = " + name + R"(, call
            _ERRORMESSAGE = nil
            local values = {0, -1, 2147483647, 1e308, '', '%', 'a%0[', {}, {1, 'x', {}}, type, _STDOUT}
            for i = 1, 11 do
                call(f, {values[i]; n = 1}, 'x')
                for j = 1, 11 do
                    call(f, {values[i], values[j]; n = 2}, 'x')
                    for k = 1, 11 do call(f, {values[i], values[j], values[k]; n = 3}, 'x') end
                end
            end)");
        std::setlocale(LC_ALL, "C");  // setlocale('') takes that of the machine
    }
    EXPECT_GT(functions, 50);
}
