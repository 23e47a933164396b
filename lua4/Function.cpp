/*
 * Makes and frees the garbage-collected records of functions, and turns the name of a chunk into
 * text for messages. New prototypes and closures get the current mark and go to the front of the
 * list at L->objects, through which they can be found later. Freeing a prototype gives back its
 * arrays and then the record, but does not take it out of that list.
 */
#include "lua4/Function.h"

#include "lua4/Memory.h"

#include <cstdio>
#include <string>

namespace lua4 {

Prototype* newPrototype(lua_State* L) {
    Prototype* prototype = new (allocate(L, sizeof(Prototype))) Prototype(L->mark);
    prototype->next = L->objects;
    L->objects = prototype;
    return prototype;
}

void freePrototype(lua_State* L, Prototype* prototype) {
    releaseArray(L, prototype->code);
    releaseArray(L, prototype->lines);
    releaseArray(L, prototype->constants);
    releaseArray(L, prototype->inner);
    releaseArray(L, prototype->locals);
    release(L, prototype, sizeof(Prototype));
}

// The upvalues lie in the same block, right behind the record. They are not filled here; the
// caller must do that before a collection can look at them.
Closure* newClosure(lua_State* L, int upvalueCount) {
    void* block = allocate(L, sizeof(Closure) + upvalueCount * sizeof(Value));
    Closure* closure = new (block) Closure(L->mark, upvalueCount);
    closure->next = L->objects;
    L->objects = closure;
    return closure;
}

void describeChunk(std::string_view source, char* out, size_t size) {
    const auto cut = [](std::string_view text, size_t length) { return text.substr(0, length); };
    std::string name;
    if (source.starts_with('=')) {
        name = cut(source.substr(1), size - 1);
    } else if (source.starts_with('@')) {
        source.remove_prefix(1);
        // With a `size` of 60, 47 characters of the path remain. A longer path loses its
        // beginning, since its end tells more.
        const size_t longest = size - 13;
        const bool isLong = source.size() > longest;
        name = std::string("file `") + (isLong ? "..." : "");
        name += isLong ? source.substr(source.size() - longest) : source;
        name += '\'';
    } else {
        const std::string_view line = cut(source, source.find('\n'));
        const std::string_view shown = cut(line, size - 17);
        name = "string \"";
        name += shown;
        // Compared with the whole source, so the dots also stand for further lines: "a = 1\nb = 2"
        // becomes string "a = 1...".
        name += shown.size() < source.size() ? "...\"" : "\"";
    }
    std::snprintf(out, size, "%s", name.c_str());
}

}  // namespace lua4
