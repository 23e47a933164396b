/*
 * Turns expressions and variables into register code for one function. An Expression stays a mere
 * description until it is known where its value must go; then fetch writes the instruction that
 * gets the value, and place and toRegister settle its register. The jumps of `and`, `or` and `not`
 * hang in lists, threaded through the jump instructions themselves, until land gives them a
 * target. Temporary registers form a stack above the local variables, and releasing one frees all
 * above it. finish closes the code and copies everything into a Prototype.
 */
#include "lua4/CodeWriter.h"

#include "lua4/Memory.h"

#include <algorithm>
#include <utility>

namespace lua4 {

namespace {

constexpr int kMostLocals = 200;
// Must stay below 256, because registers are written into operands of one byte and finish stores
// the stack size in a byte.
constexpr int kMostRegisters = 250;
constexpr int kMostShortConstants = 1 << 8;  // in one operand
constexpr int kMostNearConstants = 1 << 16;  // in two

// The operand fills bits 8 to 15; a number above 255 would run into the next one.
void setA(Instruction& i, int a) { i = (i & ~0xFF00u) | static_cast<uint32_t>(a) << 8; }
void setC(Instruction& i, int c) { i = (i & 0xFFFFFFu) | static_cast<uint32_t>(c) << 24; }

/// Each test stands beside its opposite.
Instruction opposite(Instruction test) {
    // Counted from IfNil, the tests form pairs of an even and an odd number, so flipping the
    // lowest bit finds the partner: 4 becomes 5 and 5 becomes 4. Operation has to keep the pairs
    // together in this order.
    const int first = static_cast<int>(Operation::IfNil);
    const int operation = static_cast<int>(operationOf(test)) - first;
    return (test & ~0xFFu) | static_cast<uint32_t>((operation ^ 1) + first);
}

}  // namespace

// ---- variables

void CodeWriter::declare(std::initializer_list<String*> names) { declare(std::span(names.begin(), names.size())); }

void CodeWriter::declare(std::span<String* const> names) {
    if (localCount() + names.size() > kMostLocals) {
        m_scanner.fail("too many local variables (limit=" + std::to_string(kMostLocals) + ")");
    }
    for (String* name : names) {
        // The place in m_visible is the register. Nothing is reserved here, so the registers must
        // be taken beforehand, in the order of the names.
        m_visible.push_back(static_cast<int>(m_locals.size()));
        m_locals.push_back({name, here(), 0});
    }
}

int CodeWriter::findLocal(const String* name) const {
    // Searching from the top finds the innermost of several variables with one name. Names are
    // compared by address, which needs equal names to be one String.
    for (int reg = localCount() - 1; reg >= 0; --reg) {
        if (m_locals[m_visible[reg]].name == name) return reg;
    }
    return -1;
}

void CodeWriter::endScope(int localCount) {
    // With localCount 2 and five variables, those in registers 2 to 4 end at the next instruction,
    // and 2 becomes the first free register.
    for (size_t reg = localCount; reg < m_visible.size(); ++reg) m_locals[m_visible[reg]].end = here();
    m_visible.resize(localCount);
    m_free = localCount;
}

// ---- values

int CodeWriter::constant(Value value) {
    const auto [entry, isNew] = m_constantIndex.try_emplace(value.bits, static_cast<int>(m_constants.size()));
    if (isNew) m_constants.push_back(value);
    return entry->second;
}

int CodeWriter::reserve(int count) {
    const int first = m_free;
    m_free += count;
    if (m_free > kMostRegisters) m_scanner.fail("function or expression too complex");
    // The most registers in use at one time become the size of the frame that enterScript sets up.
    m_stackSize = std::max(m_stackSize, m_free);
    return first;
}

void CodeWriter::release(int reg) {
    // Variables keep their registers, so callers may release an operand without asking whether it
    // is one.
    if (reg >= localCount()) m_free = std::min(m_free, reg);
}

/// Fetches a variable or takes the one result of a call. What is left is Nil, Constant, Register, Pending or Test.
void CodeWriter::fetch(Expression& e) {
    // The instructions are written with 0 as their register and become Pending; place fills in the
    // real one, which saves a Move.
    switch (e.kind) {
        case Expression::Global: e.a = emit(encode(Operation::GetGlobal, 0), e.a); break;
        case Expression::Upvalue: e.a = emit(encode(Operation::GetUpvalue, 0, e.a)); break;
        case Expression::Field:
            // Freed before the result gets a register, so that the result may take the same one.
            release(e.a);
            e.a = emit(encode(Operation::GetField, 0, e.a), e.b);
            break;
        case Expression::Index:
            release(e.b);
            release(e.a);
            e.a = emit(encode(Operation::GetIndex, 0, e.a, e.b));
            break;
        case Expression::Call:
            setResults(e, 1);
            e.kind = Expression::Register;
            // The results of a call begin where its function was, so the register is known at
            // once.
            e.a = operandA(m_code[e.a]);
            return;
        default: return;
    }
    e.kind = Expression::Pending;
}

/// Puts the value into a register, as far as it does not depend on jumps.
void CodeWriter::place(Expression& e, int reg) {
    fetch(e);
    switch (e.kind) {
        case Expression::Nil: emit(encode(Operation::LoadNil, reg, reg)); break;
        case Expression::Constant:
            if (e.a < kMostNearConstants) {
                // The index is split over two operands: constant 700 gives 188 and 2, as 2 * 256 +
                // 188 is 700.
                emit(encode(Operation::Load, reg, e.a & 0xFF, e.a >> 8));
            } else {
                emit(encode(Operation::LoadFar, reg), e.a);
            }
            break;
        case Expression::Register:
            if (e.a != reg) emit(encode(Operation::Move, reg, e.a));
            break;
        case Expression::Pending: setA(m_code[e.a], reg); break;
        default: return;
    }
    e.kind = Expression::Register;
    e.a = reg;
}

// Writes up to three endings: the value itself, LoadNil for tests that failed, and the number 1
// for jumps that are true without a value. For x = a < b this gives the test, a jump to atOne,
// LoadNil, a jump to the end, and the load of 1.
void CodeWriter::toRegister(Expression& e, int reg) {
    place(e, reg);
    const bool isTest = e.kind == Expression::Test;
    // The jump behind the test is itself taken when the expression is true, so it joins that list.
    if (isTest) e.whenTrue = link(e.a, e.whenTrue);
    bool needsOne = false;
    for (int jump = e.whenTrue; jump >= 0; jump = linkOf(jump)) needsOne |= !carriesValue(jump);
    const bool needsNil = isTest || e.whenFalse >= 0;

    // The value is there already, or the code comes here because a test failed.
    int toEnd = (needsOne || needsNil) && !isTest ? jump() : -1;
    const int atNil = here();
    if (needsNil) {
        emit(encode(Operation::LoadNil, reg, reg));
        if (needsOne) toEnd = jump(toEnd);
    }
    const int atOne = here();
    if (needsOne) {
        Expression one{Expression::Constant, constant(Value::number(1))};
        place(one, reg);
    }
    landHere(toEnd);
    land(e.whenFalse, atNil);
    for (int jump = e.whenTrue; jump >= 0;) {
        // Read before the jump is encoded anew, which overwrites the link.
        const int next = linkOf(jump);
        const bool carries = carriesValue(jump);
        // The TakeValue before the jump learns its register only now. Its value is in place when
        // the jump is taken, so the jump goes past both loads.
        if (carries) setA(m_code[jump - 1], reg);
        m_code[jump] = encodeJump((carries ? here() : atOne) - jump - 1);
        jump = next;
    }
    e = {Expression::Register, reg};
}

int CodeWriter::toNextRegister(Expression& e) {
    fetch(e);
    // Released first, a value in the topmost register is given the same one again, and no Move is
    // needed.
    if (e.kind == Expression::Register) release(e.a);
    toRegister(e, reserve(1));
    return e.a;
}

int CodeWriter::toAnyRegister(Expression& e) {
    fetch(e);
    if (e.kind != Expression::Register) return toNextRegister(e);
    if (e.whenTrue < 0 && e.whenFalse < 0) return e.a;
    // The endings for the jumps write nil or 1 into the register, which would overwrite the
    // variable; a temporary register may be used as it is.
    if (e.a < localCount()) return toNextRegister(e);
    toRegister(e, e.a);
    return e.a;
}

void CodeWriter::toOperand(Expression& e) {
    const bool isConstant = e.kind == Expression::Constant || e.kind == Expression::Nil;
    // Constants and nil without jumps stay as they are, so that calculate and compare can choose a
    // shorter form for them.
    if (!isConstant || e.whenTrue >= 0 || e.whenFalse >= 0) toAnyRegister(e);
}

// The operand holds the count plus one: 1 is written as 2, and LUA_MULTRET, which is -1, as 0.
void CodeWriter::setResults(const Expression& call, int count) { setC(m_code[call.a], count + 1); }

void CodeWriter::store(const Expression& target, Expression& value) {
    if (target.kind == Expression::Register) {
        fetch(value);
        // A local variable gets the value straight into its own register, so a temporary one is no
        // longer needed.
        if (value.kind == Expression::Register) release(value.a);
        toRegister(value, target.a);
        return;
    }
    const int reg = toAnyRegister(value);
    if (target.kind == Expression::Global) {
        emit(encode(Operation::SetGlobal, reg), target.a);
    } else if (target.kind == Expression::Field) {
        emit(encode(Operation::SetField, target.a, reg), target.b);
    } else {
        emit(encode(Operation::SetIndex, target.a, target.b, reg));
    }
    release(reg);
}

// ---- operations

Expression CodeWriter::calculate(Operation operation, Expression& left, Expression& right) {
    const auto isShort = [](const Expression& e) {
        return e.kind == Expression::Constant && e.a < kMostShortConstants;
    };
    const bool hasVariants = operation != Operation::Power;
    int variant = 0;  // both in registers, the right one constant, the left one constant
    // If both are constants, only the right one stays so: 2 + 3 puts the 2 into a register and
    // takes variant 1.
    if (hasVariants && isShort(right)) {
        variant = 1;
    } else if (hasVariants && isShort(left)) {
        variant = 2;
    }
    if (variant != 2) toAnyRegister(left);
    if (variant != 1) toAnyRegister(right);
    // The a of a constant is an index into the constants and no register, so releasing it would
    // free the wrong ones.
    if (variant != 1) release(right.a);
    if (variant != 2) release(left.a);
    // Operation must list each of these operations followed by its form with a constant on the
    // right and then the one with a constant on the left.
    const auto chosen = static_cast<Operation>(static_cast<int>(operation) + variant);
    return {Expression::Pending, emit(encode(chosen, 0, left.a, right.a))};
}

Expression CodeWriter::negate(Expression& e) {
    const int reg = toAnyRegister(e);
    release(reg);
    return {Expression::Pending, emit(encode(Operation::Negate, 0, reg))};
}

Expression CodeWriter::compare(int token, Expression& left, Expression& right) {
    const bool isEquality = token == kEqual || token == kUnequal;
    // The only test of order is less-than: a > b is written as b < a, a <= b as the opposite of b
    // < a, and a >= b as the opposite of a < b. An equality is swapped if its left side is in no
    // register, so that nil == x can use IfNil on x.
    const bool isSwapped = token == '>' || token == kLessEqual || (isEquality && left.kind != Expression::Register);
    Expression& a = isSwapped ? right : left;
    Expression& b = isSwapped ? left : right;
    const bool isOpposite = token == kUnequal || token == kLessEqual || token == kGreaterEqual;

    Instruction test;
    if (isEquality) {
        toAnyRegister(a);
        if (b.kind == Expression::Nil) {
            test = encode(Operation::IfNil, a.a);
        } else if (b.kind == Expression::Constant && b.a < kMostNearConstants) {
            test = encode(Operation::IfConstant, a.a, b.a & 0xFF, b.a >> 8);
        } else {
            test = encode(Operation::IfEqual, a.a, toAnyRegister(b));
        }
    } else {
        const auto isShort = [](const Expression& e) {
            return e.kind == Expression::Constant && e.a < kMostShortConstants;
        };
        Operation operation = Operation::IfLess;
        if (isShort(b)) {
            operation = Operation::IfLessRight;
            toAnyRegister(a);
        } else if (isShort(a)) {
            operation = Operation::IfLessLeft;
            toAnyRegister(b);
        } else {
            toAnyRegister(a);
            toAnyRegister(b);
        }
        // The last operand tells that the two sides changed places, which the test itself no
        // longer shows.
        test = encode(operation, a.a, b.a, isSwapped);
    }
    for (const Expression* e : {&a, &b}) {
        if (e->kind == Expression::Register) release(e->a);
    }
    emit(isOpposite ? opposite(test) : test);
    // The jump must directly follow its test, because invert, continueIfTrue and carriesValue look
    // at the instruction before it.
    return {Expression::Test, jump()};
}

/// The value of an expression, without regard to its jumps, in a register that is free again.
int CodeWriter::fetchAlone(const Expression& e) {
    // The copy has no jump lists, so toAnyRegister writes no endings for them and e keeps its own.
    Expression alone{e.kind, e.a, e.b};
    const int reg = toAnyRegister(alone);
    release(reg);
    return reg;
}

void CodeWriter::invert(Expression& e) {
    switch (e.kind) {
        case Expression::Nil:
            e.kind = Expression::Constant;
            e.a = constant(Value::number(1));
            break;
        case Expression::Constant: e.kind = Expression::Nil; break;
        // The test is turned round in place, which costs no further instruction.
        case Expression::Test: m_code[e.a - 1] = opposite(m_code[e.a - 1]); break;
        default:
            emit(encode(Operation::IfNil, fetchAlone(e)));
            e.kind = Expression::Test;
            e.a = jump();
    }
    // The result of `not` is 1 or nil, so early jumps must no longer bring the operand's value
    // along. Those that left because it was true now mean false, hence the swap.
    dropValues(e.whenTrue);
    std::swap(e.whenTrue, e.whenFalse);
}

void CodeWriter::continueIfTrue(Expression& e) {
    if (e.kind == Expression::Test) {
        // The jump was taken when the test held; turned round, it leaves when the test fails, and
        // the code behind it runs when it holds.
        m_code[e.a - 1] = opposite(m_code[e.a - 1]);
        e.whenFalse = link(e.a, e.whenFalse);
    } else if (e.kind != Expression::Constant) {
        emit(encode(Operation::IfNil, fetchAlone(e)));
        e.whenFalse = jump(e.whenFalse);
    }
    dropValues(e.whenTrue);
    // In `a and b`, the jumps that found a part of a to be true arrive here, where the code of b
    // begins.
    landHere(std::exchange(e.whenTrue, -1));
}

void CodeWriter::continueIfFalse(Expression& e) {
    if (e.kind == Expression::Test) {
        e.whenTrue = link(e.a, e.whenTrue);
    } else if (e.kind != Expression::Nil) {
        // In `a or b`, a is the result if it is not nil. Its target register stays 0 until
        // toRegister knows it.
        emit(encode(Operation::TakeValue, 0, fetchAlone(e)));
        e.whenTrue = jump(e.whenTrue);
    }
    landHere(std::exchange(e.whenFalse, -1));
}

void CodeWriter::joinLists(const Expression& left, Expression& right) {
    if (right.kind == Expression::Call) fetch(right);  // of which only the first result counts
    // Jumps out of the left side leave the whole expression, for which right stands from now on.
    // In `a and b` the failures of both sides thus end up in one list.
    right.whenTrue = link(right.whenTrue, left.whenTrue);
    right.whenFalse = link(right.whenFalse, left.whenFalse);
}

// ---- instructions

int CodeWriter::emit(Instruction instruction) {
    // With the code kept this short, the distance between two instructions fits into a jump.
    if (here() >= kFarthestJump) m_scanner.fail("function or expression too complex");
    m_code.push_back(instruction);
    m_lines.push_back(m_scanner.lineBefore());
    return here() - 1;
}

int CodeWriter::emit(Instruction instruction, uint32_t next) {
    const int position = emit(instruction);
    // The second word gets a line too, so that m_lines keeps the same indexes as m_code. It is
    // data, and whoever walks the code must step over it.
    emit(next);
    return position;
}

// Until land sets the target, the operand holds the position of the next jump in the list, or -1
// at its end.
int CodeWriter::jump(int list) { return emit(encodeJump(list)); }

void CodeWriter::land(int list, int target) {
    while (list >= 0) {
        const int next = linkOf(list);
        // The distance counts from the instruction behind the jump: from 10 to 15 it is 4.
        m_code[list] = encodeJump(target - list - 1);
        list = next;
    }
}

/// Puts one list behind another.
int CodeWriter::link(int list, int behind) {
    if (list < 0) return behind;
    int last = list;
    while (linkOf(last) >= 0) last = linkOf(last);
    // The last jump of the first list held -1 and now leads on to the second; the head stays the
    // same.
    m_code[last] = encodeJump(behind);
    return list;
}

bool CodeWriter::carriesValue(int jump) const { return operationOf(m_code[jump - 1]) == Operation::TakeValue; }

void CodeWriter::dropValues(int list) {
    for (; list >= 0; list = linkOf(list)) {
        // Tests the same register without copying it. The jump behind it, and with it the list, is
        // not touched.
        if (carriesValue(list)) m_code[list - 1] = encode(Operation::IfValue, operandB(m_code[list - 1]));
    }
}

Prototype* CodeWriter::finish(int parameters, bool takesMore, int upvalues, int lineDefined, String* source,
                              std::span<Prototype* const> inner) {
    // For a function that runs off its end. It comes before endScope, so that the outermost
    // variables are still visible at this instruction.
    emit(encode(Operation::Return, 0, 1));
    endScope(0);
    const auto copy = [this]<class T>(std::span<const T> from, std::span<T>& to) {
        to = allocateArray<T>(L, from.size());
        std::copy(from.begin(), from.end(), to.begin());
    };
    Prototype* prototype = newPrototype(L);
    prototype->parameters = static_cast<uint8_t>(parameters);
    prototype->takesMore = takesMore;
    prototype->upvalues = static_cast<uint8_t>(upvalues);
    prototype->stackSize = static_cast<uint8_t>(m_stackSize);
    prototype->lineDefined = lineDefined;
    prototype->source = source;
    copy(std::span<const Instruction>(m_code), prototype->code);
    copy(std::span<const int>(m_lines), prototype->lines);
    copy(std::span<const Value>(m_constants), prototype->constants);
    copy(std::span<const LocalName>(m_locals), prototype->locals);
    copy(std::span<Prototype* const>(inner), prototype->inner);
    return prototype;
}

}  // namespace lua4
