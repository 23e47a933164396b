#include "lua4/Calls.h"
#include "lua4/Memory.h"
#include "lua4/Operations.h"
#include "lua4/Tags.h"

#include <string>

// What the host does with values. An index that names no place reads as "none", or as nil where a value is needed.

using namespace lua4;

namespace {

Value* find(lua_State* L, int index) {
    Value* const base = L->call->base;
    if (index > 0) return index <= L->top - base ? base + index - 1 : nullptr;
    return index < 0 && -index <= L->top - base ? L->top + index : nullptr;
}

Value valueAt(lua_State* L, int index) {
    const Value* value = find(L, index);
    return value ? *value : Value::nil();
}

Table* tableAt(lua_State* L, int index) {
    const Value value = valueAt(L, index);
    if (!value.isTable()) raise(L, std::string("table expected, got ") + lua_typename(L, lua_type(L, index)));
    return value.table();
}

void pushString(lua_State* L, std::string_view text) {
    makeRoom(L, text.size());
    push(L, Value::of(newString(L, text)));
}

/// Takes `count` values from the top.
void drop(lua_State* L, int count) { L->top -= std::min<ptrdiff_t>(count, L->top - L->call->base); }

}  // namespace

// ---- the stack

int lua_gettop(lua_State* L) { return static_cast<int>(L->top - L->call->base); }

void lua_settop(lua_State* L, int index) {
    if (index < 0) return drop(L, -index - 1);
    const ptrdiff_t missing = index - (L->top - L->call->base);
    if (missing > L->stackEnd - L->top) raise(L, "stack overflow");
    if (missing > 0) needStack(L, L->top + missing);
    for (ptrdiff_t i = 0; i < missing; ++i) L->top[i] = Value::nil();
    L->top += missing;
}

void lua_pushvalue(lua_State* L, int index) { push(L, valueAt(L, index)); }

void lua_remove(lua_State* L, int index) {
    Value* place = find(L, index);
    if (place) L->top = std::copy(place + 1, L->top, place);
}

void lua_insert(lua_State* L, int index) {
    Value* place = find(L, index);
    if (place) std::rotate(place, L->top - 1, L->top);
}

int lua_stackspace(lua_State* L) { return static_cast<int>(L->stackEnd - L->top); }

// ---- reading values

int lua_type(lua_State* L, int index) {
    const Value* value = find(L, index);
    return value ? value->type() : LUA_TNONE;
}

const char* lua_typename(lua_State*, int type) {
    constexpr const char* kNames[] = {"no value", "userdata", "nil", "number", "string", "table", "function"};
    return kNames[type + 1];
}

int lua_isnumber(lua_State* L, int index) {
    Value* value = find(L, index);
    double number;
    if (!value || !toNumber(L, *value, number)) return 0;
    *value = Value::number(number);
    return 1;
}

int lua_isstring(lua_State* L, int index) {
    const int type = lua_type(L, index);
    return type == LUA_TSTRING || type == LUA_TNUMBER;
}

int lua_tag(lua_State* L, int index) {
    const Value* value = find(L, index);
    return value ? tagOf(*value) : LUA_NOTAG;
}

int lua_lessthan(lua_State* L, int index1, int index2) {
    spend(L, 1);  // sorting is made of this
    const Value *a = find(L, index1), *b = find(L, index2);
    return a && b && lessThan(L, *a, *b);
}

double lua_tonumber(lua_State* L, int index) { return lua_isnumber(L, index) ? find(L, index)->number() : 0; }

const char* lua_tostring(lua_State* L, int index) {
    Value* value = find(L, index);
    if (!value || !lua_isstring(L, index)) return nullptr;
    if (value->isNumber()) {
        makeRoom(L, 0);
        *value = Value::of(newString(L, formatNumber(value->number()).view()));
    }
    return value->string()->data();
}

size_t lua_strlen(lua_State* L, int index) { return lua_tostring(L, index) ? find(L, index)->string()->length : 0; }

void* lua_touserdata(lua_State* L, int index) {
    const Value value = valueAt(L, index);
    return value.isUserdata() ? value.userdata()->pointer : nullptr;
}

const void* lua_topointer(lua_State* L, int index) {
    const Value value = valueAt(L, index);
    return value.isTable() || value.isFunction() ? value.address() : nullptr;
}

// ---- pushing values

void lua_pushnil(lua_State* L) { push(L, Value::nil()); }

void lua_pushnumber(lua_State* L, double number) {
    // Some NaNs look like other values.
    push(L, number == number ? Value::number(number) : Value{0x7FF8ull << 48});
}

void lua_pushstring(lua_State* L, const char* text) { text ? pushString(L, text) : lua_pushnil(L); }

void lua_pushlstring(lua_State* L, const char* bytes, size_t length) { pushString(L, {bytes, length}); }

void lua_pushcclosure(lua_State* L, lua_CFunction function, int upvalues) {
    makeRoom(L, sizeof(Closure) + upvalues * sizeof(Value));
    Closure* closure = newClosure(L, upvalues);
    closure->native = function;
    std::copy_n(L->top - upvalues, upvalues, closure->upvalues());
    L->top -= upvalues;
    push(L, Value::of(closure));
}

void lua_pushusertag(lua_State* L, void* pointer, int tag) {
    makeRoom(L, sizeof(Userdata));
    Userdata* userdata = findUserdata(L, pointer, tag);
    if (!userdata) {
        const int newTag = tag == LUA_ANYTAG ? LUA_TUSERDATA : tag;
        if (newTag < 0) raise(L, std::to_string(tag) + " is not a tag for userdata");
        L->userdata.makeRoom(L);
        userdata = new (allocate(L, sizeof(Userdata))) Userdata(L->mark, newTag, pointer, 0);
        L->userdata.add(userdata);
    }
    userdata->finished = false;
    push(L, Value::of(userdata));
}

void* lua_newuserdata(lua_State* L, size_t size) {
    if (size > kMaxString) raise(L, "userdata too large");
    makeRoom(L, sizeof(Userdata) + size);
    L->userdata.makeRoom(L);
    void* const block = allocate(L, sizeof(Userdata) + size);
    Userdata* userdata = new (block) Userdata(L->mark, LUA_TUSERDATA, static_cast<Userdata*>(block) + 1, size);
    L->userdata.add(userdata);
    push(L, Value::of(userdata));
    return userdata->pointer;
}

// ---- globals and tables

void lua_getglobal(lua_State* L, const char* name) {
    pushString(L, name);
    L->top[-1] = getGlobal(L, L->top[-1].string());
}

void lua_setglobal(lua_State* L, const char* name) {
    pushString(L, name);
    setGlobal(L, L->top[-1].string(), L->top[-2]);
    L->top -= 2;
}

void lua_getglobals(lua_State* L) { push(L, Value::of(L->globals)); }

void lua_setglobals(lua_State* L) {
    L->globals = tableAt(L, -1);
    drop(L, 1);
}

void lua_newtable(lua_State* L) {
    makeRoom(L, sizeof(Table));
    push(L, Value::of(newTable(L)));
}

void lua_rawget(lua_State* L, int index) {
    const Table* table = tableAt(L, index);
    if (L->top[-1].isNil()) raise(L, "table index is nil");
    L->top[-1] = table->get(L->top[-1]);
}

void lua_rawgeti(lua_State* L, int index, int n) {
    spend(L, 1);  // the library's functions go over whole tables with it
    push(L, tableAt(L, index)->get(static_cast<double>(n)));
}

void lua_rawset(lua_State* L, int index) {
    Table* table = tableAt(L, index);
    if (L->top[-2].isNil()) raise(L, "table index is nil");
    setValue(L, table, L->top[-2], L->top[-1]);
    L->top -= 2;
}

void lua_rawseti(lua_State* L, int index, int n) {
    setValue(L, tableAt(L, index), Value::number(n), L->top[-1]);
    --L->top;
}

int lua_getn(lua_State* L, int index) { return countOf(L, tableAt(L, index)); }

int lua_next(lua_State* L, int index) {
    Value value;
    if (!tableAt(L, index)->next(L->top[-1], value)) raise(L, "invalid key for `next'");
    if (L->top[-1].isNil()) {
        --L->top;
        return 0;
    }
    push(L, value);
    return 1;
}

// ---- references

namespace {

int newReference(lua_State* L) {
    if (L->freeReference >= 0) {
        const int ref = L->freeReference;
        L->freeReference = L->references[ref].nextFree;
        return ref;
    }
    if (L->referencesUsed == L->referencesSize) {
        const int size = std::max(4, L->referencesSize * 2);
        L->references = growArray(L, L->references, L->referencesSize, size);
        L->referencesSize = size;
    }
    return L->referencesUsed++;
}

/// Number 0 is a table for the host's own use. It is made when a reference is first asked for.
void makeRegistry(lua_State* L) {
    if (L->referencesUsed > 0) return;
    Table* registry = newTable(L);
    const int ref = newReference(L);
    L->references[ref] = {Reference::Locked, -1, Value::of(registry)};
}

}  // namespace

int lua_ref(lua_State* L, int lock) {
    if (L->top[-1].isNil()) {
        --L->top;
        return LUA_REFNIL;
    }
    makeRegistry(L);
    const int ref = newReference(L);
    L->references[ref] = {lock ? Reference::Locked : Reference::Weak, -1, *--L->top};
    return ref;
}

int lua_getref(lua_State* L, int ref) {
    if (ref == LUA_REFREGISTRY) makeRegistry(L);
    if (ref == LUA_REFNIL) {
        lua_pushnil(L);
        return 1;
    }
    if (ref < 0 || ref >= L->referencesUsed || L->references[ref].state > Reference::Weak) return 0;
    push(L, L->references[ref].value);
    return 1;
}

// ---- memory

int lua_getgccount(lua_State* L) { return static_cast<int>(L->used >> 10); }

int lua_getgcthreshold(lua_State* L) { return static_cast<int>(L->threshold >> 10); }

void lua_setgcthreshold(lua_State* L, int threshold) {
    L->threshold = static_cast<size_t>(std::max(threshold, 0)) << 10;
    if (L->memoryLimit) L->threshold = std::min(L->threshold, L->memoryLimit);
    makeRoom(L, 0);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int lua_iscfunction(lua_State* L, int index) { return lua_tocfunction(L, index) != nullptr; }

int lua_equal(lua_State* L, int index1, int index2) {
    const Value *a = find(L, index1), *b = find(L, index2);
    return a && b && *a == *b;
}

lua_CFunction lua_tocfunction(lua_State* L, int index) {
    const Value value = valueAt(L, index);
    return value.isFunction() ? value.function()->native : nullptr;
}

void lua_gettable(lua_State* L, int index) { L->top[-1] = getIndexed(L, valueAt(L, index), L->top[-1]); }

void lua_settable(lua_State* L, int index) {
    setIndexed(L, valueAt(L, index), L->top[-2], L->top[-1]);
    L->top -= 2;
}

void lua_concat(lua_State* L, int n) {
    if (n == 0) return pushString(L, {});
    concatenate(L, L->top - n);
}

void lua_unref(lua_State* L, int ref) {
    if (ref <= LUA_REFREGISTRY || ref >= L->referencesUsed || L->references[ref].state == Reference::Free) return;
    L->references[ref] = {Reference::Free, L->freeReference, Value::nil()};
    L->freeReference = ref;
}
