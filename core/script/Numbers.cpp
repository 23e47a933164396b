// A script's numbers seen as 32 bits, and random numbers.

#include "base/common/Bits.h"
#include "base/common/KRandom.h"
#include "core/script/ScriptCall.h"
#include "engine/app/Clock.h"

#include <algorithm>
#include <cstdlib>
#include <string>

static int LuaGetBit(lua_State* L) {
    const int bit = IntArg(L, 2);
    return Results(L, bit >= 1 && bit <= 31 ? EGetBit(IntArg(L, 1), bit) : 0);
}

// Scripts pass a third argument, the bit's new value. It has never counted: the bit is always set.
static int LuaSetBit(lua_State* L) { return Results(L, static_cast<int32_t>(ESetBit(IntArg(L, 1), IntArg(L, 2)))); }

static int LuaGetByte(lua_State* L) {
    constexpr int kSignedByte = 4;
    const int n = IntArg(L, 2);
    const uint8_t byte = EGetByte(IntArg(L, 1), n);
    return Results(L, n == kSignedByte ? static_cast<int8_t>(byte) : byte);
}

static int LuaSetByte(lua_State* L) {
    return Results(L, static_cast<int32_t>(ESetByte(IntArg(L, 1), IntArg(L, 2), static_cast<uint8_t>(IntArg(L, 3)))));
}

static int LuaPcNumber2Int(lua_State* L) { return Results(L, IntArg(L, 1)); }
static int LuaPcNumber2UInt(lua_State* L) { return Results(L, static_cast<uint32_t>(IntArg(L, 1))); }

static uint32_t SeedFromClock() {
    return static_cast<uint32_t>(std::chrono::system_clock::to_time_t(engine::clock().wall()));
}

static int LuaGetRandomNum(lua_State* L) { return Results(L, std::to_string(g_Random(std::max(IntArg(L, 1), 0)))); }
static int LuaGetRandomSeed(lua_State* L) { return Results(L, g_GetRandomSeed()); }

static int LuaSetRandomSeed(lua_State* L) {
    g_RandomSeed(std::max(IntArg(L, 1), 1));
    return 0;
}

static int LuaPcSetRandSeed(lua_State* L) {
    const uint32_t seed = ArgCount(L) >= 1 ? static_cast<uint32_t>(LongArg(L, 1)) : SeedFromClock();
    g_RandomSeed(seed);
    return Results(L, seed);
}

// With two bounds: from the first to below the second. With one: from 1 to it.
static int LuaPcCRandom(lua_State* L) {
    const int64_t first = IntArg(L, 1), second = IntArg(L, 2);
    if (ArgCount(L) == 2) return Results(L, second > first ? first + g_Random(second - first) : first);
    return Results(L, ArgCount(L) == 1 && first >= 1 ? g_Random(first) + 1 : 0);
}

// Outside the game's sequence, and the same all through one second.
static int LuaNewRandom(lua_State* L) {
    const auto [low, high] = std::minmax({IntArg(L, 1), IntArg(L, 2)});
    if (low < 0) return 0;
    std::srand(SeedFromClock());
    return Results(L, low == high ? low : low + std::rand() % (high - low));
}

ScriptFuns NumberFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"GetBit", LuaGetBit},
        {"SetBit", LuaSetBit},
        {"GetByte", LuaGetByte},
        {"SetByte", LuaSetByte},
        {"Number2Int", LuaPcNumber2Int},
        {"Number2UInt", LuaPcNumber2UInt},
        {"GetRandomNum", LuaGetRandomNum},
        {"GetRandomSeed", LuaGetRandomSeed},
        {"SetRandomSeed", LuaSetRandomSeed},
        {"SetRandSeed", LuaPcSetRandSeed},
        {"C_Random", LuaPcCRandom},
        {"NewRandom", LuaNewRandom},
    };
    return kFuns;
}
