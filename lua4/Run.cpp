#include "lua4/Calls.h"
#include "lua4/Memory.h"
#include "lua4/Parser.h"
#include "lua4/lualib.h"

#include <cstdio>
#include <memory>
#include <string>

// What the host runs: functions, texts and files.

using namespace lua4;

namespace {

std::optional<std::string> readFile(const char* filename) {
    const std::unique_ptr<FILE, int (*)(FILE*)> opened(filename ? std::fopen(filename, "rb") : nullptr,
                                                       [](FILE* file) { return file ? std::fclose(file) : 0; });
    FILE* const file = filename ? opened.get() : stdin;
    if (!file) return std::nullopt;
    std::string text;
    char part[4096];
    while (const size_t size = std::fread(part, 1, sizeof part, file)) {
        text.append(part, size);
        if (text.size() > kMaxString) return std::nullopt;  // a device, perhaps
    }
    if (std::ferror(file)) return std::nullopt;
    return text;
}

}  // namespace

int lua_call(lua_State* L, int nargs, int nresults) {
    return runProtected(L, L->top - nargs - 1, [=] { lua_rawcall(L, nargs, nresults); });
}

void lua_rawcall(lua_State* L, int nargs, int nresults) {
    Value* const function = L->top - nargs - 1;
    if (nresults > 0) needStack(L, function + nresults);
    call(L, function, nresults);
}

int lua_compilebuffer(lua_State* L, const char* buffer, size_t size, const char* name) {
    return runProtected(L, L->top, [=] {
        makeRoom(L, size);
        push(L, Value::of(compile(L, {buffer, size}, name ? name : "?")));
    });
}

int lua_execute(lua_State* L) { return lua_call(L, 0, LUA_MULTRET); }

int lua_dobuffer(lua_State* L, const char* buffer, size_t size, const char* name) {
    const int code = lua_compilebuffer(L, buffer, size, name);
    return code ? code : lua_execute(L);
}

int lua_dostring(lua_State* L, const char* text) {
    return lua_dobuffer(L, text, std::char_traits<char>::length(text), text);
}

int lua_dofile(lua_State* L, const char* filename) {
    if (L->host) return L->host->dofile(L, filename);
    const std::optional<std::string> text = readFile(filename);
    if (!text) return LUA_ERRFILE;
    const std::string name = std::string("@") + (filename ? filename : "(stdin)");
    return lua_dobuffer(L, text->data(), text->size(), name.c_str());
}

void lua_error(lua_State* L, const char* message) {
    if (message) raise(L, message);
    unwind(L, LUA_ERRRUN);
}
