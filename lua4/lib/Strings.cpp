/*
 * Implements the string functions of scripts and registers them through lua_strlibopen. A script
 * function reads its arguments by stack index, pushes its results and returns how many there are.
 * Positions are 1-based in scripts, so fromStart resolves negative ones before they become offsets
 * into the text. Longer results are assembled in a luaL_Buffer and pushed at the end. strfind and
 * gsub both drive a Pattern, which tries a match at one place at a time, while their own loops
 * move that place through the text.
 */
#include "lua4/lauxlib.h"
#include "lua4/lib/Format.h"
#include "lua4/lib/Pattern.h"
#include "lua4/lualib.h"

#include <algorithm>
#include <cctype>
#include <climits>
#include <cstdint>
#include <cstring>
#include <utility>

/// Negative positions count from the end.
static long fromStart(long position, size_t length) {
    // With length 5, -1 becomes 5 and -5 becomes 1, but -6 becomes 0, and 0 stays 0. The result
    // can lie outside the text, so callers must clamp or check it.
    return position < 0 ? position + static_cast<long>(length) + 1 : position;
}

static int strlenFunction(lua_State* L) {
    size_t length;
    luaL_check_lstr(L, 1, &length);
    lua_pushnumber(L, static_cast<double>(length));
    return 1;
}

static int strsubFunction(lua_State* L) {
    size_t length;
    const char* text = luaL_check_lstr(L, 1, &length);
    // Both ends are clamped into the text rather than refused: "hello" with -3 and no end gives 3
    // to 5, "llo". When first passes last the result is empty, and text is not offset at all.
    const long first = std::max(fromStart(luaL_check_long(L, 2), length), 1L);
    const long last = std::min(fromStart(luaL_opt_long(L, 3, -1), length), static_cast<long>(length));
    lua_pushlstring(L, first <= last ? text + first - 1 : "", first <= last ? last - first + 1 : 0);
    return 1;
}

template <int (*convert)(int)>
static int caseFunction(lua_State* L) {
    size_t length;
    const char* text = luaL_check_lstr(L, 1, &length);
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    char* out = luaL_prepbuffer(&buffer, length);
    // The cast to unsigned char is needed because tolower and toupper are undefined for negative
    // values, which bytes from 128 up would be where char is signed.
    for (size_t i = 0; i < length; i++) out[i] = static_cast<char>(convert(static_cast<unsigned char>(text[i])));
    luaL_addsize(&buffer, length);
    luaL_pushresult(&buffer);
    return 1;
}

static int strrepFunction(lua_State* L) {
    size_t length;
    const char* text = luaL_check_lstr(L, 1, &length);
    // An empty text forces zero repetitions, which also keeps the division in the next check from
    // dividing by zero. Negative counts become 0.
    const size_t times = length ? std::max(luaL_check_int(L, 2), 0) : 0;
    // Dividing avoids computing a product that might wrap. For 3 bytes, up to 715827882
    // repetitions pass, so the total size fits an int.
    if (times && times > INT_MAX / length) lua_error(L, "string size overflow");
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    char* out = luaL_prepbuffer(&buffer, length * times);
    if (length == 1)
        memset(out, *text, times);
    else
        for (size_t i = 0; i < times; i++) memcpy(out + i * length, text, length);
    luaL_addsize(&buffer, length * times);
    luaL_pushresult(&buffer);
    return 1;
}

static int strbyteFunction(lua_State* L) {
    size_t length;
    const char* text = luaL_check_lstr(L, 1, &length);
    const long position = fromStart(luaL_opt_long(L, 2, 1), length);
    // An empty text has no valid position, so even the default of 1 ends in an argument error.
    luaL_arg_check(L, position > 0 && position <= static_cast<long>(length), 2, "out of range");
    lua_pushnumber(L, static_cast<unsigned char>(text[position - 1]));
    return 1;
}

static int strcharFunction(lua_State* L) {
    const int count = lua_gettop(L);
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    for (int i = 1; i <= count; i++) {
        // Codes are checked one by one, so the error names the argument at fault. Without
        // arguments the result is an empty string.
        const int code = luaL_check_int(L, i);
        luaL_arg_check(L, code >= 0 && code <= 255, i, "invalid value");
        luaL_putchar(&buffer, static_cast<char>(code));
    }
    luaL_pushresult(&buffer);
    return 1;
}

static int strfindFunction(lua_State* L) {
    size_t length, patternLength;
    const char* text = luaL_check_lstr(L, 1, &length);
    const char* pattern = luaL_check_lstr(L, 2, &patternLength);
    const long init = fromStart(luaL_opt_long(L, 3, 1), length);
    // One past the last byte is allowed, so that an empty match at the end can be found: for
    // "abc", 4 is valid and 5 is not.
    luaL_arg_check(L, init >= 1 && init <= static_cast<long>(length) + 1, 3, "out of range");
    // The mere presence of a fourth argument asks for a plain search, whatever its value, even
    // nil.
    const bool plain = lua_gettop(L) > 3 || !strpbrk(pattern, "^$*+?.([%-");
    if (plain) {
        // memmem stays fast for any two texts; the searches of the C++ library do not.
        const void* found = memmem(text + init - 1, length - (init - 1), pattern, patternLength);
        if (!found) {
            lua_pushnil(L);
            return 1;
        }
        // This is the 0-based offset, so adding the pattern length gives the 1-based last
        // position. "ll" in "hello" has offset 2 and yields 3 and 4.
        const auto before = static_cast<double>(static_cast<const char*>(found) - text);
        lua_pushnumber(L, before + 1);
        lua_pushnumber(L, before + static_cast<double>(patternLength));
        return 2;
    }
    Pattern matcher(L, text, length, pattern);
    // The loop includes the end of the text, where a pattern may still match nothing.
    for (const char* start = text + init - 1; start <= text + length; start++) {
        if (const char* end = matcher.matchAt(start)) {
            lua_pushnumber(L, static_cast<double>(start - text + 1));
            // A pointer just past the match, taken as an offset, equals the 1-based position of
            // its last byte. An empty match therefore ends one before its start.
            lua_pushnumber(L, static_cast<double>(end - text));
            return matcher.pushCaptures() + 2;
        }
        if (matcher.anchored()) break;
    }
    lua_pushnil(L);
    return 1;
}

/// Argument 3 of gsub as a text: %1 to %9 stand for captures, % before anything else for that character.
static void addReplacement(lua_State* L, luaL_Buffer* buffer, const Pattern& matcher) {
    const char* text = lua_tostring(L, 3);
    const char* end = text + lua_strlen(L, 3);
    for (; text != end; text++) {
        if (*text != '%') {
            luaL_putchar(buffer, *text);
            continue;
        }
        // A single % at the very end of the replacement is dropped.
        if (++text == end) break;
        if (*text >= '1' && *text <= '9') {
            // Captures count from 0 here, so %1 asks for capture 0. The pushed value is then moved
            // into the buffer.
            matcher.pushCapture(*text - '1');
            luaL_addvalue(buffer);
        } else {
            luaL_putchar(buffer, *text);
        }
    }
}

/// Argument 3 of gsub as a function: only a string or a number from it replaces the match, anything else deletes it.
static void addCalled(lua_State* L, luaL_Buffer* buffer, const Pattern& matcher) {
    lua_pushvalue(L, 3);
    // pushCaptures returns how many values it pushed, which is exactly the argument count of the
    // call.
    lua_rawcall(L, matcher.pushCaptures(), 1);
    if (lua_isstring(L, -1))
        luaL_addvalue(buffer);
    else
        lua_pop(L, 1);
}

static int gsubFunction(lua_State* L) {
    size_t length;
    const char* text = luaL_check_lstr(L, 1, &length);
    const char* end = text + length;
    const char* pattern = luaL_check_string(L, 2);
    luaL_arg_check(L, lua_isstring(L, 3) || lua_isfunction(L, 3), 3, "string or function expected");
    const auto add = lua_isstring(L, 3) ? addReplacement : addCalled;
    // The default allows an empty match before each byte and one at the end, so "abc" can have 4.
    const long most = luaL_opt_long(L, 4, static_cast<long>(length) + 1);

    // Empty captures add nothing to the result, so no limit of memory would end a long replacement that is full of them.
    constexpr size_t kMostExpanded = 1 << 24;
    const bool expands = lua_isstring(L, 3) && memchr(lua_tostring(L, 3), '%', lua_strlen(L, 3));
    // expands is true only if a % was found, so the length divided by is at least 1. A replacement
    // of 16 bytes may be expanded 1048576 times.
    const size_t mostExpansions = expands ? kMostExpanded / lua_strlen(L, 3) : SIZE_MAX;

    Pattern matcher(L, text, length, pattern);
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    long count = 0;
    while (count < most) {
        const char* matched = matcher.matchAt(text);
        if (matched) {
            if (std::cmp_greater(++count, mostExpansions)) lua_error(L, "pattern too complex");
            add(L, &buffer, matcher);
        }
        // After an empty match one byte is copied and skipped, otherwise the loop would match at
        // the same place forever. Replacing "x*" by "-" in "abc" thus gives "-a-b-c-" and a count
        // of 4.
        if (matched && matched > text)
            text = matched;
        else if (text < end)
            luaL_putchar(&buffer, *text++);
        else
            break;
        if (matcher.anchored()) break;
    }
    // Copies what is left when the limit or an anchored pattern ended the loop early. At the end
    // of the text this adds nothing.
    luaL_addlstring(&buffer, text, end - text);
    luaL_pushresult(&buffer);
    lua_pushnumber(L, static_cast<double>(count));
    return 2;
}

void lua_strlibopen(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"strlen", strlenFunction},          {"strsub", strsubFunction},   {"strlower", caseFunction<tolower>},
        {"strupper", caseFunction<toupper>}, {"strchar", strcharFunction}, {"strrep", strrepFunction},
        {"ascii", strbyteFunction},          {"strbyte", strbyteFunction}, {"format", formatFunction},
        {"strfind", strfindFunction},        {"gsub", gsubFunction},
    };
    luaL_openl(L, kFunctions);
}
