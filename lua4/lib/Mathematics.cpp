#include "lua4/lauxlib.h"
#include "lua4/lualib.h"

#include <cmath>
#include <cstdlib>
#include <numbers>

static constexpr double kDegree = std::numbers::pi / 180;

static double sinOfDegrees(double x) { return std::sin(x * kDegree); }
static double cosOfDegrees(double x) { return std::cos(x * kDegree); }
static double tanOfDegrees(double x) { return std::tan(x * kDegree); }
static double asinInDegrees(double x) { return std::asin(x) / kDegree; }
static double acosInDegrees(double x) { return std::acos(x) / kDegree; }
static double atanInDegrees(double x) { return std::atan(x) / kDegree; }
static double atan2InDegrees(double y, double x) { return std::atan2(y, x) / kDegree; }
static double degrees(double x) { return x / kDegree; }
static double radians(double x) { return x * kDegree; }

template <double (*f)(double)>
static int ofOne(lua_State* L) {
    lua_pushnumber(L, f(luaL_check_number(L, 1)));
    return 1;
}

template <double (*f)(double, double)>
static int ofTwo(lua_State* L) {
    const double a = luaL_check_number(L, 1);
    lua_pushnumber(L, f(a, luaL_check_number(L, 2)));
    return 1;
}

template <bool largest>
static int extremeFunction(lua_State* L) {
    const int count = lua_gettop(L);
    double best = luaL_check_number(L, 1);
    for (int i = 2; i <= count; i++) {
        const double next = luaL_check_number(L, i);
        if (largest ? next > best : next < best) best = next;
    }
    lua_pushnumber(L, best);
    return 1;
}

static int ldexpFunction(lua_State* L) {
    const double mantissa = luaL_check_number(L, 1);
    lua_pushnumber(L, std::ldexp(mantissa, luaL_check_int(L, 2)));
    return 1;
}

static int frexpFunction(lua_State* L) {
    int exponent = 0;
    lua_pushnumber(L, std::frexp(luaL_check_number(L, 1), &exponent));
    lua_pushnumber(L, exponent);
    return 2;
}

/// The operator ^. It belongs to the tag of numbers, so a left side of another type has no such operation.
static int powerMethod(lua_State* L) {
    if (lua_type(L, 1) != LUA_TNUMBER) lua_error(L, "undefined operation");
    lua_pushnumber(L, std::pow(lua_tonumber(L, 1), luaL_check_number(L, 2)));
    return 1;
}

static int randomFunction(lua_State* L) {
    const double r = static_cast<double>(rand() % RAND_MAX) / RAND_MAX;
    const int count = lua_gettop(L);
    if (count == 0) {
        lua_pushnumber(L, r);
        return 1;
    }
    if (count > 2) lua_error(L, "wrong number of arguments");
    const double low = count == 2 ? luaL_check_int(L, 1) : 1;
    const double high = luaL_check_int(L, count);
    luaL_arg_check(L, low <= high, count, "interval is empty");
    lua_pushnumber(L, low + std::floor(r * (high - low + 1)));
    return 1;
}

static int randomseedFunction(lua_State* L) {
    srand(static_cast<unsigned>(luaL_check_int(L, 1)));
    return 0;
}

void lua_mathlibopen(lua_State* L) {
    static constexpr luaL_reg kFunctions[] = {
        {"abs", ofOne<std::fabs>},
        {"sin", ofOne<sinOfDegrees>},
        {"cos", ofOne<cosOfDegrees>},
        {"tan", ofOne<tanOfDegrees>},
        {"asin", ofOne<asinInDegrees>},
        {"acos", ofOne<acosInDegrees>},
        {"atan", ofOne<atanInDegrees>},
        {"atan2", ofTwo<atan2InDegrees>},
        {"ceil", ofOne<std::ceil>},
        {"floor", ofOne<std::floor>},
        {"mod", ofTwo<std::fmod>},
        {"frexp", frexpFunction},
        {"ldexp", ldexpFunction},
        {"sqrt", ofOne<std::sqrt>},
        {"min", extremeFunction<false>},
        {"max", extremeFunction<true>},
        {"log", ofOne<std::log>},
        {"log10", ofOne<std::log10>},
        {"exp", ofOne<std::exp>},
        {"deg", ofOne<degrees>},
        {"rad", ofOne<radians>},
        {"random", randomFunction},
        {"randomseed", randomseedFunction},
    };
    luaL_openl(L, kFunctions);
    lua_pushcfunction(L, powerMethod);
    lua_settagmethod(L, LUA_TNUMBER, "pow");
    lua_pushnumber(L, std::numbers::pi);
    lua_setglobal(L, "PI");
}
