#pragma once

#include "lua4/Instruction.h"
#include "lua4/Value.h"

#include <span>
#include <string_view>

namespace lua4 {

/// A name of a local variable and the piece of code in which it holds.
struct LocalName {
    String* name;
    int start;
    int end;
};

/// The code of a function, shared by all functions that come from the same place in the text.
struct Prototype : Object {
    explicit Prototype(uint8_t mark) : Object(kPrototype, mark) {}

    uint8_t parameters = 0;
    uint8_t upvalues = 0;
    bool takesMore = false;  ///< `...`: further arguments go into a table, the local variable after the parameters
    uint8_t stackSize = 2;   ///< registers
    std::span<Instruction> code;
    std::span<int> lines;  ///< for each instruction
    std::span<Value> constants;
    std::span<Prototype*> inner;
    std::span<LocalName> locals;  ///< in the order of their declaration
    String* source = nullptr;
    int lineDefined = 0;  ///< 0: main chunk
    Object* gray = nullptr;
};

/// A function: code of a script or of the host, with the values that were frozen when it was made. They follow the record.
struct Closure : Object {
    Closure(uint8_t mark, int upvalueCount) : Object(LUA_TFUNCTION, mark), upvalueCount(upvalueCount) {}

    int upvalueCount;
    Prototype* prototype = nullptr;  ///< null for a function of the host
    lua_CFunction native = nullptr;
    Object* gray = nullptr;

    Value* upvalues() { return reinterpret_cast<Value*>(this + 1); }
};

Prototype* newPrototype(lua_State* L);
void freePrototype(lua_State* L, Prototype* prototype);
Closure* newClosure(lua_State* L, int upvalueCount);

/// The name of a chunk for people, in at most `size` - 1 characters.
void describeChunk(std::string_view source, char* out, size_t size);

}  // namespace lua4
