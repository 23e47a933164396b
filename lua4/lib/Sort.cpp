#include "lua4/lauxlib.h"
#include "lua4/lib/Tables.h"

namespace {

/// Quicksort of items 1..n of the table at stack place 1, with the order function at place 2 if there is one. Scripts see
/// in which order items are compared and where equal ones end up, so the steps must stay as they are.
class Sorter {
public:
    explicit Sorter(lua_State* state) : L(state), m_hasOrder(!lua_isnull(state, 2)) {}

    void sort(int low, int high) {
        while (low < high) {
            orderItems(low, high);
            if (high - low == 1) return;
            const int middle = low + (high - low) / 2;
            if (!orderItems(low, middle)) orderItems(middle, high);
            if (high - low == 2) return;
            const int border = split(low, middle, high);
            if (border - low < high - border) {
                sort(low, border - 1);
                low = border + 1;
            } else {
                sort(border + 1, high);
                high = border - 1;
            }
        }
    }

private:
    /// Whether the value at stack place a comes before the one at b; both count from the top.
    bool less(int a, int b) {
        if (!m_hasOrder) return lua_lessthan(L, a, b);
        lua_pushvalue(L, 2);
        lua_pushvalue(L, a - 1);
        lua_pushvalue(L, b - 2);
        lua_rawcall(L, 2, 1);
        const bool result = !lua_isnil(L, -1);
        lua_pop(L, 1);
        return result;
    }

    /// Stores the two values on top: the topmost as item a, the other as item b.
    void store(int a, int b) {
        lua_rawseti(L, 1, a);
        lua_rawseti(L, 1, b);
    }

    /// Exchanges two items if the second comes before the first.
    bool orderItems(int first, int second) {
        lua_rawgeti(L, 1, first);
        lua_rawgeti(L, 1, second);
        const bool exchange = less(-1, -2);
        if (exchange)
            store(first, second);
        else
            lua_pop(L, 2);
        return exchange;
    }

    /// Moves what comes before the middle item to its left and the rest to its right; its new place.
    int split(int low, int middle, int high) {
        lua_rawgeti(L, 1, middle);  // the pivot stays on the stack
        lua_pushvalue(L, -1);
        lua_rawgeti(L, 1, high - 1);
        store(middle, high - 1);
        int i = low, j = high - 1;
        for (;;) {
            while (lua_rawgeti(L, 1, ++i), less(-1, -2)) {
                if (i > high) lua_error(L, "invalid order function for sorting");
                lua_pop(L, 1);
            }
            while (lua_rawgeti(L, 1, --j), less(-3, -1)) {
                if (j < low) lua_error(L, "invalid order function for sorting");
                lua_pop(L, 1);
            }
            if (j < i) break;
            store(i, j);
        }
        lua_pop(L, 3);
        lua_rawgeti(L, 1, high - 1);
        lua_rawgeti(L, 1, i);
        store(high - 1, i);
        return i;
    }

    lua_State* L;
    bool m_hasOrder;
};

}  // namespace

int sortFunction(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    if (!lua_isnull(L, 2)) luaL_checktype(L, 2, LUA_TFUNCTION);
    luaL_checkstack(L, 8, "array too large");
    const int count = lua_getn(L, 1);
    checkItems(L, count);
    Sorter(L).sort(1, count);
    return 0;
}
