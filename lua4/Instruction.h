#pragma once

#include <cstdint>

namespace lua4 {

/// One word of code: the operation in the lowest byte, then the operands A, B and C of a byte each. D is B and C together,
/// E all three, with a sign. R[x] is a register, K[x] a constant, "next" the word behind the instruction.
///
/// A test is followed by a Jump, which it takes if it holds and skips otherwise. Each test stands beside its opposite.
using Instruction = uint32_t;

// name, words, what it does
#define LUA4_OPERATIONS(X)                                                                               \
    X(Move, 1)       /* R[A] = R[B] */                                                                   \
    X(LoadNil, 1)    /* R[A] .. R[B] = nil */                                                            \
    X(Load, 1)       /* R[A] = K[D] */                                                                   \
    X(LoadFar, 2)    /* R[A] = K[next] */                                                                \
    X(GetUpvalue, 1) /* R[A] = upvalue B */                                                              \
    X(GetGlobal, 2)  /* R[A] = global K[next]; D: the slot where it was found last */                    \
    X(SetGlobal, 2)  /* global K[next] = R[A]; D likewise */                                             \
    X(GetField, 2)   /* R[A] = R[B][K[next]]; C: the slot where it was found last */                     \
    X(SetField, 2)   /* R[A][K[next]] = R[B]; C likewise */                                              \
    X(Self, 2)       /* R[A + 1] = R[B]; R[A] = R[B][K[next]]; C likewise */                             \
    X(GetIndex, 1)   /* R[A] = R[B][R[C]] */                                                             \
    X(SetIndex, 1)   /* R[A][R[B]] = R[C] */                                                             \
    X(NewTable, 2)   /* R[A] = {}, for as many elements as next says; B: a list */                       \
    X(SetItems, 2)   /* R[A][next + i] = R[A + i], i = B .. 1 */                                         \
    X(SetFields, 1)  /* R[A][R[A + 2i - 1]] = R[A + 2i], i = B .. 1 */                                   \
    X(Function, 2)   /* R[A] = function of inner prototype next, upvalues from R[B] */                   \
    X(Add, 1)        /* R[A] = R[B] + R[C] */                                                            \
    X(AddRight, 1)   /* R[A] = R[B] + K[C] */                                                            \
    X(AddLeft, 1)    /* R[A] = K[B] + R[C] */                                                            \
    X(Subtract, 1)                                                                                       \
    X(SubtractRight, 1)                                                                                  \
    X(SubtractLeft, 1)                                                                                   \
    X(Multiply, 1)                                                                                       \
    X(MultiplyRight, 1)                                                                                  \
    X(MultiplyLeft, 1)                                                                                   \
    X(Divide, 1)                                                                                         \
    X(DivideRight, 1)                                                                                    \
    X(DivideLeft, 1)                                                                                     \
    X(Power, 1)  /* R[A] = R[B] ^ R[C] */                                                                \
    X(Negate, 1) /* R[A] = -R[B] */                                                                      \
    X(Concat, 1) /* R[A] = R[B] .. to .. R[C] */                                                         \
    X(Jump, 1)   /* skip E words */                                                                      \
    X(IfNil, 1)  /* test: R[A] is nil */                                                                 \
    X(IfValue, 1)                                                                                        \
    X(IfEqual, 1) /* test: R[A] == R[B] */                                                               \
    X(IfUnequal, 1)                                                                                      \
    X(IfConstant, 1) /* test: R[A] == K[D] */                                                            \
    X(IfNotConstant, 1)                                                                                  \
    X(IfLess, 1) /* test: R[A] < R[B]; C is 1 if the text names them the other way round */              \
    X(IfNotLess, 1)                                                                                      \
    X(IfLessRight, 1) /* test: R[A] < K[B] */                                                            \
    X(IfNotLessRight, 1)                                                                                 \
    X(IfLessLeft, 1) /* test: K[A] < R[B] */                                                             \
    X(IfNotLessLeft, 1)                                                                                  \
    X(TakeValue, 1) /* test: R[B] is not nil; then also R[A] = R[B] */                                   \
    X(Call, 1)      /* call R[A] with B - 1 arguments behind it, for C - 1 results from R[A]; 0: open */ \
    X(Return, 1)    /* return B - 1 values from R[A]; 0: open */                                         \
    X(ForStart, 1)  /* test: the loop over R[A] to R[A + 1] by R[A + 2] has no round */                  \
    X(ForNext, 1)   /* test: it has a further round */                                                   \
    X(EachStart, 1) /* test: the table R[A] has no entry; else R[A + 1], R[A + 2] = the first */         \
    X(EachNext, 1)  /* test: there is an entry behind that of R[A + 1] */

enum class Operation : uint8_t {
#define X(name, words) name,
    LUA4_OPERATIONS(X)
#undef X
};

inline constexpr uint8_t kWords[] = {
#define X(name, words) words,
    LUA4_OPERATIONS(X)
#undef X
};

constexpr Operation operationOf(Instruction i) { return static_cast<Operation>(i & 0xFF); }
constexpr int operandA(Instruction i) { return i >> 8 & 0xFF; }
constexpr int operandB(Instruction i) { return i >> 16 & 0xFF; }
constexpr int operandC(Instruction i) { return i >> 24; }
constexpr int operandD(Instruction i) { return i >> 16; }
constexpr int operandE(Instruction i) { return static_cast<int32_t>(i) >> 8; }

constexpr Instruction encode(Operation operation, int a, int b = 0, int c = 0) {
    return static_cast<uint32_t>(operation) | static_cast<uint32_t>(a) << 8 | static_cast<uint32_t>(b) << 16 |
           static_cast<uint32_t>(c) << 24;
}
constexpr Instruction encodeJump(int distance) {
    return static_cast<uint32_t>(Operation::Jump) | static_cast<uint32_t>(distance) << 8;
}
inline constexpr int kFarthestJump = (1 << 23) - 1;

}  // namespace lua4
