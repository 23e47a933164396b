#pragma once

#include "lua4/Function.h"
#include "lua4/Scanner.h"

#include <unordered_map>
#include <vector>

namespace lua4 {

/// What is known of an expression while its code is being written. A value is fetched as late as possible, when it is known
/// where it has to go. `and`, `or` and `not` leave lists of jumps behind, which end where the value is needed.
struct Expression {
    enum Kind : uint8_t {
        Nil,
        Constant,  ///< K[a]
        Register,  ///< R[a], a local variable or a temporary one
        Global,    ///< global variable K[a]
        Upvalue,   ///< number a
        Field,     ///< R[a][K[b]]
        Index,     ///< R[a][R[b]]
        Call,      ///< results of the call at a, whose number is still open
        Pending,   ///< the instruction at a yields it and still needs its register
        Test       ///< 1 if the jump at a is taken, else nil
    };

    Kind kind = Nil;
    int a = 0;
    int b = 0;
    int whenTrue = -1;   ///< jumps that leave the expression early because it is true: the last one; they are linked
    int whenFalse = -1;  ///< likewise; its value is nil then
};

/// Writes the code of one function.
class CodeWriter {
public:
    CodeWriter(lua_State* L, const Scanner& scanner) : L(L), m_scanner(scanner) {}

    // ---- variables

    /// New variables for the topmost registers that are in use, which become visible now.
    void declare(std::initializer_list<String*> names);
    void declare(std::span<String* const> names);
    int findLocal(const String* name) const;  ///< its register, or -1
    int localCount() const { return static_cast<int>(m_visible.size()); }
    void endScope(int localCount);  ///< forgets all variables but the first

    // ---- values

    int constant(Value value);
    int toNextRegister(Expression& e);
    int toAnyRegister(Expression& e);
    void toRegister(Expression& e, int reg);
    void toOperand(Expression& e);  ///< to a register or a constant
    int reserve(int count);         ///< registers; returns the first
    void release(int reg);          ///< frees a temporary register and all above it
    int firstFree() const { return m_free; }
    void setResults(const Expression& call, int count);  ///< LUA_MULTRET: all
    void store(const Expression& target, Expression& value);

    // ---- operations: the operands are what toOperand left

    Expression calculate(Operation operation, Expression& left, Expression& right);
    Expression compare(int token, Expression& left, Expression& right);
    Expression negate(Expression& e);
    void invert(Expression& e);           ///< not
    void continueIfTrue(Expression& e);   ///< what follows runs if e is true; else the jumps in whenFalse are taken
    void continueIfFalse(Expression& e);  ///< likewise; the jumps in whenTrue may carry the value
    void joinLists(const Expression& left, Expression& right);  ///< after one of them, when the right side is read

    // ---- instructions

    int emit(Instruction instruction);
    int emit(Instruction instruction, uint32_t next);
    Instruction& at(int position) { return m_code[position]; }
    uint32_t& wordBehind(int position) { return m_code[position + 1]; }
    int here() const { return static_cast<int>(m_code.size()); }
    int jump(int list = -1);          ///< a jump to be linked into a list; returns the list
    void land(int list, int target);  ///< ends the jumps of a list
    void landHere(int list) { land(list, here()); }

    Prototype* finish(int parameters, bool takesMore, int upvalues, int lineDefined, String* source,
                      std::span<Prototype* const> inner);

private:
    void fetch(Expression& e);
    void place(Expression& e, int reg);
    int fetchAlone(const Expression& e);
    bool carriesValue(int jump) const;
    void dropValues(int list);
    int link(int list, int behind);
    int linkOf(int jump) const { return operandE(m_code[jump]); }

    lua_State* L;
    const Scanner& m_scanner;
    std::vector<Instruction> m_code;
    std::vector<int> m_lines;
    std::vector<Value> m_constants;
    std::unordered_map<uint64_t, int> m_constantIndex;
    std::vector<LocalName> m_locals;
    std::vector<int> m_visible;  ///< by register: index into m_locals
    int m_free = 0;              ///< first free register
    int m_stackSize = 2;
};

}  // namespace lua4
