/*
 * Manages tags and the methods that scripts and the host attach to them. The functions of the
 * interface check the tag first, since the helpers use it as an index unchecked. Methods live in
 * one record for each tag, reached through an array that grows on demand; both are made when a
 * method is first set. For the tags of the built-in types, a table of bits decides which events
 * may be given a method.
 */
#include "lua4/Tags.h"

#include "lua4/Calls.h"
#include "lua4/Memory.h"

#include <cstring>
#include <string>

namespace lua4 {

const char* const kEventNames[kEvents] = {"gettable", "settable", "index",  "getglobal", "setglobal",
                                          "add",      "sub",      "mul",    "div",       "pow",
                                          "unm",      "lt",       "concat", "gc",        "function"};

// Tables and userdata carry a tag of their own; for other values the number of the type serves as
// the tag.
int tagOf(Value value) {
    if (value.isTable()) return value.table()->tag;
    if (value.isUserdata()) return value.userdata()->tag;
    return value.type();
}

namespace {

constexpr unsigned bit(Event event) { return 1u << static_cast<int>(event); }
constexpr unsigned kOperators = bit(Event::Add) | bit(Event::Sub) | bit(Event::Mul) | bit(Event::Div) |
                                bit(Event::Pow) | bit(Event::Unm) | bit(Event::Lt) | bit(Event::Concat);
constexpr unsigned kIndexing = bit(Event::GetTable) | bit(Event::SetTable);

// The events that a type may have a method for under its own tag. The others are spoken for by the language.
constexpr unsigned kAllowed[] = {
    kIndexing | kOperators | bit(Event::Function),          // userdata
    ~0u,                                                    // nil
    kIndexing | bit(Event::Pow) | bit(Event::Function),     // number
    kIndexing | bit(Event::Function),                       // string
    bit(Event::Index) | kOperators | bit(Event::Function),  // table
    kIndexing | bit(Event::SetGlobal) | kOperators,         // function
};

// Tags from lua_newtag accept each event. For numbers, "add" is event 5 and bit 5 of their entry
// is clear, so it is refused; "pow" is event 9, whose bit is set. The entries must stay in the
// order of the type numbers.
bool isAllowed(int tag, int event) { return tag > LUA_TFUNCTION || (kAllowed[tag] >> event & 1) != 0; }

void checkTag(lua_State* L, int tag) {
    if (tag < 0 || tag >= L->tagCount) raise(L, std::to_string(tag) + " is not a valid tag");
}

int eventOf(lua_State* L, const char* name) {
    for (const char* old : {"le", "gt", "ge"}) {
        if (std::strcmp(name, old) == 0) raise(L, "event `" + std::string(name) + "' is deprecated");
    }
    for (int event = 0; event < kEvents; ++event) {
        if (std::strcmp(name, kEventNames[event]) == 0) return event;
    }
    raise(L, "`" + std::string(name) + "' is not a valid event name");
}

TagMethods& methodsOf(lua_State* L, int tag) {
    if (tag >= L->tagMethodsSize) {
        // Doubling keeps repeated growth rare: with size 4, tag 6 gives max(7, 8) = 8. The new
        // places are set to null before the size is raised, as null marks a tag without methods.
        const int size = std::max(tag + 1, L->tagMethodsSize * 2);
        L->tagMethods = growArray(L, L->tagMethods, L->tagMethodsSize, size);
        std::fill(L->tagMethods + L->tagMethodsSize, L->tagMethods + size, nullptr);
        L->tagMethodsSize = size;
    }
    TagMethods*& methods = L->tagMethods[tag];
    if (!methods) methods = new (allocate(L, sizeof(TagMethods))) TagMethods{};
    return *methods;
}

void setMethod(lua_State* L, int tag, int event, Closure* method) {
    // Removing a method that is not there must not allocate a record.
    if (!method && !methodOf(L, tag, static_cast<Event>(event))) return;
    methodsOf(L, tag).of[event] = method;
    if (event == static_cast<int>(Event::GetGlobal) || event == static_cast<int>(Event::SetGlobal))
        L->watchesGlobals = true;
}

}  // namespace

}  // namespace lua4

using namespace lua4;

int lua_newtag(lua_State* L) {
    // tagCount is both the number of tags and the next one to hand out; the test keeps it from
    // overflowing.
    if (L->tagCount == INT32_MAX) raise(L, "too many tags");
    return L->tagCount++;
}

void lua_settag(lua_State* L, int tag) {
    checkTag(L, tag);
    const Value value = L->top[-1];
    if (value.isTable()) {
        // A table may go back to its default tag, but may not take that of another built-in type.
        // The value stays on the stack.
        if (tag != LUA_TTABLE && tag <= LUA_TFUNCTION) raise(L, std::to_string(tag) + " is not a tag for tables");
        value.table()->tag = tag;
    } else if (value.isUserdata()) {
        // The pool finds userdata by the hash of the pointer alone, so a new tag does not move the
        // record.
        value.userdata()->tag = tag;
    } else {
        raise(L, std::string("cannot change the tag of a ") + lua_typename(L, value.type()));
    }
}

void lua_settagmethod(lua_State* L, int tag, const char* event) {
    checkTag(L, tag);
    const int index = eventOf(L, event);
    const Value method = L->top[-1];
    if (!method.isFunction() && !method.isNil()) raise(L, "a tag method must be a function or nil");
    if (!isAllowed(tag, index)) {
        // Only built-in tags get here, so the tag is also a type number that has a name.
        raise(L, std::string("cannot change the method `") + event + "' of all values of type " + lua_typename(L, tag));
    }
    setMethod(L, tag, index, method.isNil() ? nullptr : method.function());
    // Popped last, so that the method is still on the stack while setMethod allocates.
    --L->top;
}

void lua_gettagmethod(lua_State* L, int tag, const char* event) {
    checkTag(L, tag);
    Closure* method = methodOf(L, tag, static_cast<Event>(eventOf(L, event)));
    push(L, method ? Value::of(method) : Value::nil());
}

int lua_copytagmethods(lua_State* L, int tagto, int tagfrom) {
    checkTag(L, tagto);
    checkTag(L, tagfrom);
    for (int event = 0; event < kEvents; ++event) {
        // Missing methods are copied as well: tagto loses a method that tagfrom lacks. Events that
        // tagto may not have are passed over without an error.
        if (isAllowed(tagto, event)) setMethod(L, tagto, event, methodOf(L, tagfrom, static_cast<Event>(event)));
    }
    return tagto;
}
