#include "lua4/lib/Format.h"

#include "lua4/lauxlib.h"

#include <cctype>
#include <cstdint>
#include <cstdio>
#include <cstring>

/// One item as C's printf takes it. Width and precision have two digits at most, so every number fits into kLongestNumber:
/// 309 digits before the point, 99 behind it.
struct Item {
    char text[16];
    char conversion;
    bool hasPrecision;
};

static constexpr size_t kLongestNumber = 512;

static bool isDigit(char c) { return isdigit(static_cast<unsigned char>(c)); }

/// Reads flags, width, precision and conversion at p, which stands behind the item afterwards.
static Item readItem(lua_State* L, const char*& p) {
    Item item{"%"};
    char* out = item.text + 1;
    for (const char* flags = "-+ #0"; *p && strchr(flags, *p); p++)
        if (!strchr(item.text, *p)) *out++ = *p;
    const auto number = [&] {
        for (int digits = 0; isDigit(*p); digits++) {
            if (digits == 2) lua_error(L, "invalid format (width or precision too long)");
            *out++ = *p++;
        }
    };
    number();
    item.hasPrecision = *p == '.';
    if (item.hasPrecision) {
        *out++ = *p++;
        number();
    }
    item.conversion = *p;
    if (*p) *out++ = *p++;
    return item;
}

static void addString(lua_State* L, luaL_Buffer* buffer, const Item& item, int arg) {
    size_t length;
    const char* text = luaL_check_lstr(L, arg, &length);
    if (!item.hasPrecision && length >= 100) {  // long texts go through whole, zero bytes too
        luaL_addlstring(buffer, text, length);
        return;
    }
    char out[200];
    luaL_addlstring(buffer, out, snprintf(out, sizeof out, item.text, text));
}

static void addQuoted(lua_State* L, luaL_Buffer* buffer, int arg) {
    size_t length;
    const char* text = luaL_check_lstr(L, arg, &length);
    luaL_putchar(buffer, '"');
    for (size_t i = 0; i < length; i++) {
        if (text[i] == '\0') {
            luaL_addstring(buffer, "\\000");
            continue;
        }
        if (text[i] == '"' || text[i] == '\\' || text[i] == '\n') luaL_putchar(buffer, '\\');
        luaL_putchar(buffer, text[i]);
    }
    luaL_putchar(buffer, '"');
}

static unsigned toUnsigned(double number) {
    constexpr double kTooLarge = 9223372036854775808.0;
    return number > -kTooLarge && number < kTooLarge ? static_cast<unsigned>(static_cast<int64_t>(number)) : 0;
}

template <typename Value>
static void addNumber(luaL_Buffer* buffer, const Item& item, Value value) {
    char* out = luaL_prepbuffer(buffer, kLongestNumber);
    luaL_addsize(buffer, snprintf(out, kLongestNumber, item.text, value));
}

int formatFunction(lua_State* L) {
    size_t length;
    const char* p = luaL_check_lstr(L, 1, &length);
    const char* end = p + length;
    int arg = 1;
    luaL_Buffer buffer;
    luaL_buffinit(L, &buffer);
    while (p != end) {
        if (*p != '%') {
            luaL_putchar(&buffer, *p++);
            continue;
        }
        p++;
        if (*p == '%') {
            luaL_putchar(&buffer, *p++);
            continue;
        }
        arg++;
        if (isDigit(*p) && p[1] == '$') {
            arg = *p - '0' + 1;
            p += 2;
        }
        const Item item = readItem(L, p);
        switch (item.conversion) {
            case 'c':
            case 'd':
            case 'i': addNumber(&buffer, item, luaL_check_int(L, arg)); break;
            case 'o':
            case 'u':
            case 'x':
            case 'X': addNumber(&buffer, item, toUnsigned(luaL_check_number(L, arg))); break;
            case 'e':
            case 'E':
            case 'f':
            case 'g':
            case 'G': addNumber(&buffer, item, luaL_check_number(L, arg)); break;
            case 'q': addQuoted(L, &buffer, arg); break;
            case 's': addString(L, &buffer, item, arg); break;
            default: lua_error(L, "invalid option in `format'");
        }
    }
    luaL_pushresult(&buffer);
    return 1;
}
