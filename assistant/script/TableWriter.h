#pragma once

#include "lua4/lua.h"

#include <algorithm>
#include <concepts>
#include <string_view>

/// Fills the table on top of an interpreter's stack. Tables that it finds in their places are used again.
class TableWriter {
public:
    explicit TableWriter(lua_State* state) : L(state) {}

    /// A flag is 1, or absent.
    template <class Value>
    void Set(std::string_view key, const Value& value) {
        Push(key);
        Push(value);
        lua_rawset(L, -3);
    }

    template <class Fill>
    void Table(std::string_view key, Fill fill) {
        Push(key);
        lua_rawget(L, -2);
        if (ReplaceByTable()) {
            Push(key);
            lua_pushvalue(L, -2);
            lua_rawset(L, -4);
        }
        fill(*this);
        lua_pop(L, 1);
    }

    /// A table for each entry, and a nil behind the last. What stands further behind stays.
    template <class List, class Fill>
    void Rows(const List& list, size_t most, Fill fill) {
        const int count = Count(list, most);
        for (int row = 1; row <= count; row++) {
            lua_rawgeti(L, -1, row);
            if (ReplaceByTable()) {
                lua_pushvalue(L, -1);
                lua_rawseti(L, -3, row);
            }
            fill(*this, list[row - 1]);
            lua_pop(L, 1);
        }
        lua_pushnil(L);
        lua_rawseti(L, -2, count + 1);
    }

    template <class List, class Fill>
    void Rows(std::string_view key, const List& list, size_t most, Fill fill) {
        Table(key, [&](TableWriter rows) { rows.Rows(list, most, fill); });
    }

    /// A list of numbers or texts.
    template <class List>
    void Values(std::string_view key, const List& list, size_t most = SIZE_MAX) {
        Table(key, [&](TableWriter) {
            for (int row = 1; row <= Count(list, most); row++) {
                Push(list[row - 1]);
                lua_rawseti(L, -2, row);
            }
        });
    }

    template <class List>
    static int Count(const List& list, size_t most) {
        return static_cast<int>(std::min(list.size(), most));
    }

private:
    void Push(std::string_view text) { lua_pushlstring(L, text.data(), text.size()); }
    void Push(std::same_as<bool> auto flag) { flag ? lua_pushnumber(L, 1) : lua_pushnil(L); }
    void Push(double number) { lua_pushnumber(L, number); }

    /// False: the value on top is one already.
    bool ReplaceByTable() {
        if (lua_istable(L, -1)) return false;
        lua_pop(L, 1);
        lua_newtable(L);
        return true;
    }

    lua_State* L;
};
