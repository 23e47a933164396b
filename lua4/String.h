#pragma once

#include "lua4/Value.h"

#include <optional>
#include <string_view>

namespace lua4 {

/// A text of a script. There is only one of each content, so that equal strings are the same object.
/// The bytes follow the record and end with a zero.
struct String : Object {
    String(uint8_t mark, uint32_t length) : Object(LUA_TSTRING, mark), length(length) {}

    uint32_t hash = 0;  ///< decides the place in tables, and so the order in which they are walked
    uint32_t length;
    uint32_t poolHash = 0;  ///< decides the place in the pool

    char* data() { return reinterpret_cast<char*>(this + 1); }
    const char* data() const { return reinterpret_cast<const char*>(this + 1); }
    std::string_view view() const { return {data(), length}; }
};

inline constexpr size_t kMaxString = 256u << 20;  // bytes

String* newString(lua_State* L, std::string_view text);

/// For long texts that are put together in place: fill the bytes of the draft, then hand it in. The string that comes back
/// may be another one with the same content.
String* draftString(lua_State* L, size_t length);
String* finishString(lua_State* L, String* draft);

/// Both conversions are the same in every locale.
std::optional<double> parseNumber(std::string_view text);
struct NumberText {
    char text[32];
    size_t length;
    std::string_view view() const { return {text, length}; }
};
NumberText formatNumber(double number);

/// Order by the collation of the current locale; zero bytes count.
bool lessThan(const String& a, const String& b);

}  // namespace lua4
