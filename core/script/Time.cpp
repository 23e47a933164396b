// Dates for scripts: seconds since 1970 by the device's clock, and the calendar of its time zone.

#include "core/Wrapping.h"
#include "core/script/ScriptCall.h"
#include "engine/app/Clock.h"

#include <ctime>
#include <string>

static constexpr int kFirstYear = 1900;  // of std::tm
static constexpr size_t kLongestDate = 79, kLongestTime = 255;

static std::time_t Now() { return std::chrono::system_clock::to_time_t(engine::clock().wall()); }

static std::optional<std::tm> LocalTime(std::time_t time) {
    std::tm local;
    if (!localtime_r(&time, &local)) return {};
    return local;
}

static std::optional<std::tm> LocalTimeArg(lua_State* L) {
    return ArgCount(L) >= 1 ? LocalTime(LongArg(L, 1)) : std::nullopt;
}

static int64_t Year(const std::tm& time) { return int64_t{time.tm_year} + kFirstYear; }

// Argument 1 is the format. Empty when the text would be longer than `longest`.
static std::string Formatted(lua_State* L, std::time_t time, size_t longest) {
    const auto local = LocalTime(time);
    if (!local) return {};
    std::string text(longest + 1, '\0');
    text.resize(std::strftime(text.data(), text.size(), TextOrEmptyArg(L, 1).data(), &*local));
    return text;
}

static int LuaPcGetCurrentTime(lua_State* L) { return Results(L, static_cast<uint32_t>(Now())); }
static int LuaGetLocalDate(lua_State* L) { return Results(L, Formatted(L, Now(), kLongestDate)); }
static int LuaPcFormatTime2String(lua_State* L) { return Results(L, Formatted(L, LongArg(L, 2), kLongestTime)); }

static int LuaPcTm2Time(lua_State* L) {
    if (ArgCount(L) < 1) return 0;
    std::tm local{};
    local.tm_year = WrapSub(IntArg(L, 1), kFirstYear);
    local.tm_mon = ArgCount(L) >= 2 ? WrapSub(IntArg(L, 2), 1) : 0;
    local.tm_mday = ArgCount(L) >= 3 ? IntArg(L, 3) : 1;
    local.tm_hour = IntArg(L, 4);
    local.tm_min = IntArg(L, 5);
    local.tm_sec = IntArg(L, 6);
    return Results(L, static_cast<uint32_t>(std::mktime(&local)));
}

static int LuaPcTime2Tm(lua_State* L) {
    const auto time = LocalTimeArg(L);
    if (!time) return 0;
    const int fields[] = {Wrap(Year(*time)), time->tm_mon + 1, time->tm_mday,
                          time->tm_hour,     time->tm_min,     time->tm_sec};
    return Results(L, std::span<const int>(fields));
}

static int64_t DateDigits(int64_t year, const std::tm& time) {
    return (year * 100 + time.tm_mon + 1) * 100 + time.tm_mday;
}

// YYYYMMDD
static int LuaPcFormatTime2Date(lua_State* L) {
    const auto time = LocalTimeArg(L);
    return Results(L, time ? DateDigits(Year(*time), *time) : 0);
}

// YYMMDDhhmm
static int LuaPcFormatTime2Number(lua_State* L) {
    const auto time = LocalTimeArg(L);
    return Results(L, time ? (DateDigits(Year(*time) % 100, *time) * 100 + time->tm_hour) * 100 + time->tm_min : 0);
}

ScriptFuns TimeFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"GetCurrentTime", LuaPcGetCurrentTime},
        {"GetCurServerTime", LuaPcGetCurrentTime},
        {"GetLocalDate", LuaGetLocalDate},
        {"FormatTime2String", LuaPcFormatTime2String},
        {"Tm2Time", LuaPcTm2Time},
        {"Time2Tm", LuaPcTime2Tm},
        {"FormatTime2Date", LuaPcFormatTime2Date},
        {"FormatTime2Number", LuaPcFormatTime2Number},
    };
    return kFuns;
}
