#pragma once

#include "lua4/lua.h"

#include <algorithm>
#include <bit>
#include <cstdint>

namespace lua4 {

struct String;
struct Table;
struct Closure;
struct Userdata;

/// What the collector needs to know of everything it owns.
struct Object {
    Object(uint8_t kind, uint8_t mark) : kind(kind), mark(mark) {}

    Object* next = nullptr;
    uint8_t kind;  ///< a type of lua.h, or kPrototype
    uint8_t mark;  ///< equals lua_State::mark if the last collection found it alive, or if it is younger
};

inline constexpr uint8_t kPrototype = 6;

/// One value of a script in 8 bytes. A number is its own bits. Everything else hides among the bits of those NaNs that no
/// calculation yields: the upper 16 bits give the type, the lower 48 the address. Read as a number it is therefore
/// unequal to every number, which lets a search by number skip the question for the type.
struct Value {
    uint64_t bits;

    static constexpr uint64_t box(int type) { return (0xFFF9ull + static_cast<unsigned>(type)) << 48; }
    static constexpr uint64_t kAddress = (1ull << 48) - 1;

    static constexpr Value nil() { return {box(LUA_TNIL)}; }
    static constexpr Value number(double number) { return {std::bit_cast<uint64_t>(number)}; }
    static Value object(int type, const void* object) { return {box(type) | reinterpret_cast<uintptr_t>(object)}; }
    static Value of(const String* s) { return object(LUA_TSTRING, s); }
    static Value of(const Table* t) { return object(LUA_TTABLE, t); }
    static Value of(const Closure* c) { return object(LUA_TFUNCTION, c); }
    static Value of(const Userdata* u) { return object(LUA_TUSERDATA, u); }

    // Only in the keys of tables: a place never used, and the hash of a key whose object is gone.
    static constexpr Value noKey() { return {0xFFFFull << 48}; }
    static constexpr Value deadKey(uint32_t hash) { return {box(LUA_TNUMBER) | hash}; }
    bool isNoKey() const { return bits == noKey().bits; }
    bool isDeadKey() const { return bits >> 48 == box(LUA_TNUMBER) >> 48; }

    bool isNumber() const { return bits < box(0); }
    bool isNil() const { return bits == box(LUA_TNIL); }
    bool isString() const { return bits >> 48 == box(LUA_TSTRING) >> 48; }
    bool isTable() const { return bits >> 48 == box(LUA_TTABLE) >> 48; }
    bool isFunction() const { return bits >> 48 == box(LUA_TFUNCTION) >> 48; }
    bool isUserdata() const { return bits >> 48 == box(LUA_TUSERDATA) >> 48; }
    bool isObject() const { return !isNumber() && !isNil() && !isNoKey() && !isDeadKey(); }
    int type() const { return isNumber() ? LUA_TNUMBER : static_cast<int>(bits >> 48) - 0xFFF9; }

    double number() const { return std::bit_cast<double>(bits); }
    void* address() const { return reinterpret_cast<void*>(bits & kAddress); }
    Object* object() const { return static_cast<Object*>(address()); }
    String* string() const { return static_cast<String*>(address()); }
    Table* table() const { return static_cast<Table*>(address()); }
    Closure* function() const { return static_cast<Closure*>(address()); }
    Userdata* userdata() const { return static_cast<Userdata*>(address()); }

    /// The language's `==`: numbers by value, everything else by identity.
    bool operator==(Value other) const { return isNumber() ? number() == other.number() : bits == other.bits; }
};

/// Cuts the fraction; the nearest int for what is out of range, 0 for no number at all.
inline int toInt(double number) {
    if (number != number) return 0;
    return static_cast<int>(std::clamp(number, -0x1p31, 0x1p31 - 1));
}

}  // namespace lua4
