/*
 * Gives scripts files as userdata handles that each hold one FILE pointer. The tag alone tells an
 * open handle from a closed one, so closing swaps the tag and later uses are refused. The C
 * functions here share one FileLibrary, a userdata bound to each as its upvalue, which
 * takeFileLibrary must remove from the stack before arguments are counted. The globals _INPUT and
 * _OUTPUT hold the current files, and references in the library lead back to the standard ones.
 * Failures of the system go through errno to systemResult, while wrong arguments raise script
 * errors.
 */
#include "lua4/lib/Files.h"

#include "lua4/TimeLimit.h"
#include "lua4/lauxlib.h"
#include "lua4/lualib.h"

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <cstdint>
#include <cstdio>
#include <cstring>

namespace {

struct File {
    FILE* stream;
};

// Serves as an index into kCurrent and FileLibrary::standard. kErrors has no entry in kCurrent, so
// it must not reach pushCurrent or becomeCurrent.
enum Standard { kInput, kOutput, kErrors };

constexpr const char* kCurrent[] = {"_INPUT", "_OUTPUT"};

// The tag is compared before the address is used, so a closed handle or foreign userdata gives
// null.
File* fileAt(lua_State* L, const FileLibrary& library, int index) {
    return lua_tag(L, index) == library.openTag ? static_cast<File*>(lua_touserdata(L, index)) : nullptr;
}

// From here on the handle owns the stream: collectFunction closes it if the script does not.
void pushFile(lua_State* L, const FileLibrary& library, FILE* stream) {
    static_cast<File*>(lua_newuserdata(L, sizeof(File)))->stream = stream;
    lua_settag(L, library.openTag);
}

/// Pushes the current input or output and checks that it is one.
FILE* pushCurrent(lua_State* L, const FileLibrary& library, Standard which) {
    lua_getglobal(L, kCurrent[which]);
    // A script can assign anything to this global, so it is checked on each use. The handle stays
    // on the stack for the caller.
    if (File* file = fileAt(L, library, -1)) return file->stream;
    if (lua_tag(L, -1) == library.closedTag) lua_error(L, "cannot access a closed file");
    luaL_verror(L, "global variable `%s' is not a file handle", kCurrent[which]);
}

FILE* checkFile(lua_State* L, const FileLibrary& library, int arg) {
    if (File* file = fileAt(L, library, arg)) return file->stream;
    if (lua_tag(L, arg) == library.closedTag) lua_error(L, "cannot access a closed file");
    luaL_argerror(L, arg, "invalid file handle");
}

/// The handle in front of the arguments, or the current one, which stays on the stack so that nothing closes it meanwhile.
/// `first` becomes the number of the first argument behind the handle.
FILE* chooseFile(lua_State* L, const FileLibrary& library, Standard which, int* first) {
    const bool isGiven = lua_isuserdata(L, 1);
    *first = isGiven ? 2 : 1;
    return isGiven ? checkFile(L, library, 1) : pushCurrent(L, library, which);
}

bool isStandard(FILE* stream) { return stream == stdin || stream == stdout || stream == stderr; }

/// Closes the handle on top of the stack. The standard files stay open.
bool closeTop(lua_State* L, const FileLibrary& library) {
    // The value on top must be an open handle, which callers check first; otherwise fileAt gives
    // null here.
    FILE* stream = fileAt(L, library, -1)->stream;
    if (isStandard(stream)) return true;
    // The tag changes before fclose, so the handle counts as closed even if that fails, and the
    // stream is not closed a second time.
    lua_settag(L, library.closedTag);
    return fclose(stream) == 0;
}

// The collector's tag method for open handles. lua_settop brings the handle to the top, where
// closeTop expects it.
int collectFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    lua_settop(L, 1);
    if (fileAt(L, library, 1)) closeTop(L, library);
    return 0;
}

/// Makes the handle on top of the stack the current one and returns it to the script.
int becomeCurrent(lua_State* L, Standard which) {
    // lua_setglobal pops the copy; the original remains as the result.
    lua_pushvalue(L, -1);
    lua_setglobal(L, kCurrent[which]);
    return 1;
}

/// The file that argument 1 names.
FILE* openNamed(lua_State* L, const char* mode) {
    // If the host refuses the name, placeOf has set errno, so callers can report null the same way
    // as a failed fopen.
    const auto place = placeOf(L, 1);
    return place ? fopen(place->c_str(), mode) : nullptr;
}

FILE* openUnlessPipe(lua_State* L, const char* mode) {
    if (*luaL_check_string(L, 1) != '|') return openNamed(L, mode);
    errno = ENOSYS;  // there are no pipes
    return nullptr;
}

template <Standard which>
int redirectFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    // Without an argument the current file is closed and the standard one takes its place. If the
    // current one is a standard file already, closeTop leaves it open.
    if (lua_isnull(L, 1)) {
        pushCurrent(L, library, which);
        closeTop(L, library);
        lua_getref(L, library.standard[which]);
        return becomeCurrent(L, which);
    }
    if (fileAt(L, library, 1)) {
        lua_pushvalue(L, 1);
        return becomeCurrent(L, which);
    }
    // "w" empties a file that exists; appendto is the one that keeps its content.
    FILE* stream = openUnlessPipe(L, which == kInput ? "r" : "w");
    if (!stream) return systemResult(L, false);
    pushFile(L, library, stream);
    return becomeCurrent(L, which);
}

int appendtoFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    FILE* stream = openNamed(L, "a");
    if (!stream) return systemResult(L, false);
    pushFile(L, library, stream);
    return becomeCurrent(L, kOutput);
}

int openfileFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    luaL_check_string(L, 1);  // the first wrong argument is the one to be told of
    FILE* stream = openNamed(L, luaL_check_string(L, 2));
    if (!stream) return systemResult(L, false);
    pushFile(L, library, stream);
    return 1;
}

int closefileFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    // Called for its errors only: it makes sure that closeTop meets an open handle.
    checkFile(L, library, 1);
    lua_settop(L, 1);
    return systemResult(L, closeTop(L, library));
}

// Reading. Each pushes one value, which counts only if the function returns true.

/// The next character. It costs time, also where the script gets nothing of it.
int next(lua_State* L, FILE* stream) {
    lua4::spend(L, 1);
    return getc(stream);
}

/// The first character behind the blanks.
int skipBlanks(lua_State* L, FILE* stream) {
    int c = next(L, stream);
    while (isspace(c)) c = next(L, stream);
    return c;
}

bool readNumber(lua_State* L, FILE* stream) {
    // The first character behind the blanks goes back, since fscanf has to see it. At the end of
    // the file it is EOF, which ungetc ignores.
    ungetc(skipBlanks(L, stream), stream);
    double number = 0;
    const bool fine = fscanf(stream, "%200lf", &number) == 1;  // nothing could end a longer one
    // Pushed even on failure, because readFunction pops one value for a format that failed.
    lua_pushnumber(L, number);
    return fine;
}

bool readWord(lua_State* L, FILE* stream) {
    int c = skipBlanks(L, stream);
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    for (; c != EOF && !isspace(c); c = next(L, stream)) luaL_putchar(&buffer, static_cast<char>(c));
    // The blank that ended the word goes back, so a following read still finds it, for example the
    // line end.
    ungetc(c, stream);
    const bool any = buffer.size > 0;
    luaL_pushresult(&buffer);
    return any;
}

/// A zero byte hides the rest of its line and the line end, so the next line follows at once.
bool readLine(lua_State* L, FILE* stream) {
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    bool any = false, hidden = false;
    int c;
    // The bytes `a`, `b`, zero, `c`, line end, `d`, line end give "abd". An empty line gives an
    // empty string and true; only the end of the file before the first byte gives false.
    while ((c = next(L, stream)) != EOF) {
        any = true;
        if (c == '\n' && !hidden) break;
        if (c == '\0') hidden = true;
        if (!hidden) luaL_putchar(&buffer, static_cast<char>(c));
        if (c == '\n') hidden = false;
    }
    luaL_pushresult(&buffer);
    return any;
}

/// Up to `wanted` characters; none are asked for as a test of the end only.
bool readCharacters(lua_State* L, FILE* stream, size_t wanted) {
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    size_t left = wanted;
    while (left > 0) {
        // Reading in parts lets the buffer grow with what really arrives, so a huge `wanted` costs
        // nothing by itself. 3000 bytes are read as 1024, 1024 and 952.
        const size_t part = std::min(left, LUAL_BUFFERSIZE);
        const size_t got = fread(luaL_prepbuffer(&buffer, part), 1, part, stream);
        luaL_addsize(&buffer, got);
        left -= got;
        // A short part means the end of the file or an error; what came before is kept.
        if (got < part) break;
    }
    luaL_pushresult(&buffer);
    return wanted == 0 || left < wanted;
}

bool readFormat(lua_State* L, FILE* stream, int arg) {
    if (lua_type(L, arg) == LUA_TNUMBER) {
        const int wanted = luaL_check_int(L, arg);
        // A negative count is treated as 0; converted to size_t it would become enormous.
        return readCharacters(L, stream, wanted > 0 ? wanted : 0);
    }
    const char* format = luaL_check_string(L, arg);
    if (*format != '*') lua_error(L, "read patterns are deprecated");
    switch (format[1]) {
        case 'n': return readNumber(L, stream);
        case 'l': return readLine(L, stream);
        // Succeeds even at the end of the file, where it gives an empty string.
        case 'a': readCharacters(L, stream, SIZE_MAX); return true;
        case 'w': return readWord(L, stream);
        default: luaL_argerror(L, arg, "invalid format");
    }
}

int readFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    // Taken before chooseFile, which may push the current file on top of the arguments.
    const int last = lua_gettop(L);
    int first;
    FILE* stream = chooseFile(L, library, kInput, &first);
    // Under a host, scripts get nil instead of reading from a standard stream.
    if (lua_gethost(L) && isStandard(stream)) {
        lua_pushnil(L);
        return 1;
    }
    // Without formats one line is read; at the end of the file nothing is returned.
    if (last < first) return readLine(L, stream) ? 1 : 0;
    luaL_checkstack(L, last - first + 4, "too many arguments");
    for (int arg = first; arg <= last; arg++) {
        if (readFormat(L, stream, arg)) continue;
        // Drops the value of the failed format and returns those before it. If the second of three
        // formats fails, arg - first is 1, and the third is not tried.
        lua_pop(L, 1);
        return arg - first;
    }
    return last - first + 1;
}

int writeFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    const int last = lua_gettop(L);
    int arg;
    FILE* stream = chooseFile(L, library, kOutput, &arg);
    bool fine = true;
    for (; arg <= last; arg++) {
        size_t length;
        const char* text = luaL_check_lstr(L, arg, &length);
        // Output costs time by its size: 6400 bytes count as 100 steps.
        lua4::spend(L, lua4::stepsFor(length));
        const bool written =
            isStandard(stream) ? luaL_show(L, stream, {text, length}) : fwrite(text, 1, length, stream) == length;
        // One failure makes the whole result false, but the remaining arguments are still written.
        fine = written && fine;
    }
    return systemResult(L, fine);
}

int seekFunction(lua_State* L) {
    static const char* const kNames[] = {"set", "cur", "end", nullptr};
    // Runs parallel to kNames: the place found there picks the constant here.
    static constexpr int kModes[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    FileLibrary& library = takeFileLibrary(L);
    FILE* stream = checkFile(L, library, 1);
    const int whence = luaL_findstring(luaL_opt_string(L, 2, "cur"), kNames);
    const long offset = luaL_opt_long(L, 3, 0);
    luaL_arg_check(L, whence != -1, 2, "invalid mode");
    if (fseek(stream, offset, kModes[whence]) != 0) return systemResult(L, false);
    lua_pushnumber(L, static_cast<double>(ftell(stream)));
    return 1;
}

int flushFunction(lua_State* L) {
    FileLibrary& library = takeFileLibrary(L);
    // Without an argument fflush gets null, which flushes all output streams.
    return systemResult(L, fflush(lua_isnull(L, 1) ? nullptr : checkFile(L, library, 1)) == 0);
}

}  // namespace

// The upvalue lies on top, behind the arguments. Called later, or twice, this would take something
// else for the library.
FileLibrary& takeFileLibrary(lua_State* L) {
    auto* library = static_cast<FileLibrary*>(lua_touserdata(L, -1));
    lua_pop(L, 1);  // the function keeps it alive
    return *library;
}

// Without a host the name is used as it stands; with one, the host supplies the place or refuses,
// which is reported as EACCES.
std::optional<std::string> placeOf(lua_State* L, int arg) {
    size_t length;
    const char* name = luaL_check_lstr(L, arg, &length);
    const lua_Host* const host = lua_gethost(L);
    if (!host) return name;
    auto place = host->place({name, length});
    if (!place) errno = EACCES;
    return place;
}

int systemResult(lua_State* L, bool fine) {
    if (fine) {
        lua_pushuserdata(L, nullptr);
        return 1;
    }
    // Saved first, because the calls below may change errno. The script gets nil, the text and the
    // number.
    const int error = errno;
    lua_pushnil(L);
    lua_pushstring(L, strerror(error));
    lua_pushnumber(L, error);
    return 3;
}

void openFileFunctions(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"openfile", openfileFunction},
        {"closefile", closefileFunction},
        {"readfrom", redirectFunction<kInput>},
        {"writeto", redirectFunction<kOutput>},
        {"appendto", appendtoFunction},
        {"read", readFunction},
        {"write", writeFunction},
        {"seek", seekFunction},
        {"flush", flushFunction},
    };
    auto& library = *static_cast<FileLibrary*>(lua_newuserdata(L, sizeof(FileLibrary)));
    library = {lua_newtag(L), lua_newtag(L), {}};
    for (const luaL_reg& function : kFunctions) {
        // Each closure takes a copy of the same handle as its upvalue, so all of them work on one
        // library.
        lua_pushvalue(L, -1);
        lua_pushcclosure(L, function.func, 1);
        lua_setglobal(L, function.name);
    }
    const auto addStandard = [&](Standard which, FILE* stream, const char* name) {
        pushFile(L, library, stream);
        lua_pushvalue(L, -1);
        // The reference keeps the standard handle reachable even if a script overwrites the
        // globals, so redirectFunction can go back to it.
        library.standard[which] = lua_ref(L, 1);
        if (which != kErrors) {
            lua_pushvalue(L, -1);
            lua_setglobal(L, kCurrent[which]);
        }
        lua_setglobal(L, name);
    };
    addStandard(kInput, stdin, "_STDIN");
    addStandard(kOutput, stdout, "_STDOUT");
    addStandard(kErrors, stderr, "_STDERR");
    // Comes last because it uses up the library's own stack slot, which the loop and addStandard
    // still needed. Only the open tag gets the method, so closed handles are not touched again.
    lua_pushcclosure(L, collectFunction, 1);
    lua_settagmethod(L, library.openTag, "gc");
}
