/*
 * Runs the code of script functions in one loop, with the current call's registers, constants and
 * position held in local variables. Calls between script functions stay in this loop: Call
 * switches to the new call record, and Return goes back to the caller's, until the outermost call
 * ends and execute returns. Accesses to globals and fields remember a slot in the instruction
 * itself and try it first the next time; the helpers above the loop do the full search and renew
 * that note. Before anything that may raise an error, run other code or collect garbage, the
 * position must be written to the call record.
 */
#include "lua4/Interpreter.h"

#include "lua4/Calls.h"
#include "lua4/Debug.h"
#include "lua4/Memory.h"
#include "lua4/Operations.h"

namespace lua4 {

namespace {

// Turns the three loop values into numbers in place, so that ForNext can calculate without
// converting again, and tells whether there is a first round. The step is looked at first, so with
// several wrong values the message names the step. A step of 0 counts as downward: from 1 to 3 by
// 0 there is no round, as 1 >= 3 is false.
int checkFor(lua_State* L, Value* loop) {
    constexpr const char* kErrors[] = {"`for' initial value must be a number", "`for' limit must be a number",
                                       "`for' step must be a number"};
    for (int i = 2; i >= 0; --i) {
        double number;
        if (!toNumber(L, loop[i], number)) raise(L, kErrors[i]);
        loop[i] = Value::number(number);
    }
    return loop[2].number() > 0 ? loop[0].number() <= loop[1].number() : loop[0].number() >= loop[1].number();
}

/// Moves a loop over a table to the entry behind that of its key. False at the end.
bool nextEntry(lua_State* L, Value* loop) {
    // A nil key asks for the first entry, which is how EachStart begins. The key and value found
    // replace those in the registers.
    if (!loop->table()->next(loop[1], loop[2])) raise(L, "invalid key for `next'");
    return !loop[1].isNil();
}

/// Remembers in an instruction in which slot its key was found.
void noteSlot(Instruction& instruction, const Table& table, const Table::Slot* slot, int shift) {
    // The index is cut to the width of the operand. In C, slot 300 is kept as 44 (300 - 256). That
    // does no harm, because the fast path compares the key in the slot and falls back to the full
    // search if it differs.
    const auto index = static_cast<uint32_t>(slot - table.slots);
    const Instruction operand = ~0u << shift;
    instruction = (instruction & ~operand) | (index << shift & operand);
}
// D has 16 bits and C has 8, so a global can be remembered in any of 65536 slots, a field in one
// of 256. Fields have less room because A and B name registers there.
constexpr int kSlotInD = 16;
constexpr int kSlotInC = 24;

/// What the loop cannot do at once: fields that stand elsewhere than last time, tag methods, errors.
[[gnu::noinline]] Value readField(lua_State* L, Instruction& instruction, Value from, Value key) {
    if (from.isTable() && from.table()->tag == LUA_TTABLE) {
        const Table::Slot* slot = from.table()->findSlot(key);
        // A field that holds nil is not answered here, as getIndexed may have more to do for it.
        if (slot && !slot->value.isNil()) {
            noteSlot(instruction, *from.table(), slot, kSlotInC);
            return slot->value;
        }
    }
    return getIndexed(L, from, key);
}

[[gnu::noinline]] void writeField(lua_State* L, Instruction& instruction, Value to, Value key, Value value) {
    if (!to.isTable() || to.table()->tag != LUA_TTABLE) return setIndexed(L, to, key, value);
    // Stored first, so that the search behind it also finds a key which this store has added, in
    // the place where it now stands.
    setValue(L, to.table(), key, value);
    noteSlot(instruction, *to.table(), to.table()->findSlot(key), kSlotInC);
}

[[gnu::noinline]] Value readGlobal(lua_State* L, Instruction& instruction, Value name) {
    // The slot may be noted even while globals are watched, since the fast path looks at
    // watchesGlobals each time before it uses the note.
    if (const Table::Slot* slot = L->globals->findSlot(name)) noteSlot(instruction, *L->globals, slot, kSlotInD);
    return getGlobal(L, name.string());
}

[[gnu::noinline]] void writeGlobal(lua_State* L, Instruction& instruction, Value name, Value value) {
    setGlobal(L, name.string(), value);
    if (const Table::Slot* slot = L->globals->findSlot(name)) noteSlot(instruction, *L->globals, slot, kSlotInD);
}

Value makeFunction(lua_State* L, Prototype* prototype, const Value* upvalues) {
    // Room is made before the closure exists, so a collection at this point cannot meet one whose
    // upvalues are still unset.
    makeRoom(L, sizeof(Closure));
    Closure* closure = newClosure(L, prototype->upvalues);
    closure->prototype = prototype;
    std::copy_n(upvalues, prototype->upvalues, closure->upvalues());
    return Value::of(closure);
}

}  // namespace

// The interpreter's loop. Each operation ends by jumping straight to the next one. In a function with a line hook every
// operation goes through `hooked` first.
//
// While a script runs, the top of the stack lies behind its registers, so that what the operations call cannot disturb them;
// between an open call and the instruction that takes its results it marks their end.
void execute(lua_State* L) {
// The labels come from the same list as the enumeration, so the lowest byte of an instruction is
// the index of its label.
#define X(name, words) &&run##name,
    static const void* const kOperations[] = {LUA4_OPERATIONS(X)};
#undef X
#define X(name, words) &&hooked,
    static const void* const kHooked[] = {LUA4_OPERATIONS(X)};
#undef X

    // Copies of what belongs to L->call. They must be loaded again whenever another call becomes
    // the running one. The loop keeps `base` and pointers to registers across calls to other
    // functions, so it relies on the stack staying where it is.
    const void* const* operations;
    Value* base;
    Instruction* next;
    const Value* constants;
    Closure* function;
    Instruction i;

// Where tag methods may run, errors be raised or garbage be collected, the position must be known.
#define NOTE_POSITION() (L->call->next = next)
#define ON(operation) run##operation:
// Within an operation, `next` already stands behind the first word: next[-1] is the instruction
// itself and *next its second word or, after a test, the Jump. An operation with a second word
// must step over it before it ends.
#define NEXT()                      \
    do {                            \
        i = *next++;                \
        goto* operations[i & 0xFF]; \
    } while (false)
#define A base[operandA(i)]
#define B base[operandB(i)]
#define C base[operandC(i)]
#define KB constants[operandB(i)]
#define KC constants[operandC(i)]
#define KD constants[operandD(i)]
// Every loop jumps back somewhere, and there its time may be up.
#define JUMP(distance)                \
    do {                              \
        const int words = (distance); \
        next += words;                \
        if (words < 0) spend(L, 1);   \
        NEXT();                       \
    } while (false)
// The distance in a Jump counts from the word behind it, but `next` still points at the Jump,
// hence the 1: a distance of 5 moves `next` by 6 words. If the test fails, the Jump is stepped
// over without being run.
#define TAKE_JUMP_IF(condition)                   \
    do {                                          \
        if (condition) JUMP(1 + operandE(*next)); \
        ++next;                                   \
        NEXT();                                   \
    } while (false)

// Starts or resumes the function of L->call, also after enterCall has set up a script function.
// The function itself lies in the stack slot right below its registers.
enter:
    base = L->call->base;
    next = L->call->next;
    function = base[-1].function();
    constants = function->prototype->constants.data();
    operations = L->call->hooks && L->call->hooks->line ? kHooked : kOperations;
    NEXT();

hooked:
    runLineHook(L, next);
    // Goes through the plain table, as the other one would lead back here. `i` is already loaded,
    // so the hook costs the instruction nothing but time.
    goto* kOperations[i & 0xFF];

    ON(Move) {
        A = B;
        NEXT();
    }

    ON(LoadNil) {
        // B is included: A = 2 and B = 4 clear three registers.
        std::fill(&A, &B + 1, Value::nil());
        NEXT();
    }

    ON(Load) {
        A = KD;
        NEXT();
    }

    ON(LoadFar) {
        // For constants whose index does not fit into the 16 bits of D, that is, from 65536 on.
        A = constants[*next++];
        NEXT();
    }

    ON(GetUpvalue) {
        A = function->upvalues()[operandB(i)];
        NEXT();
    }

    ON(GetGlobal) {
        const Value name = constants[*next];
        // The mask keeps an old note within the array even if the table has changed its size
        // since. Whether the note still holds is decided by the key.
        const Table::Slot& slot = L->globals->slots[operandD(i) & L->globals->mask];
        if (slot.key.bits == name.bits && !L->watchesGlobals) [[likely]] {
            A = slot.value;
        } else {
            NOTE_POSITION();
            A = readGlobal(L, next[-1], name);
        }
        ++next;
        NEXT();
    }

    ON(SetGlobal) {
        const Value name = constants[*next];
        Table::Slot& slot = L->globals->slots[operandD(i) & L->globals->mask];
        if (slot.key.bits == name.bits && !L->watchesGlobals) [[likely]] {
            // The key is already there, so no entry has to be made, even if its value is nil.
            slot.value = A;
        } else {
            NOTE_POSITION();
            writeGlobal(L, next[-1], name, A);
        }
        ++next;
        NEXT();
    }

#define READ_FIELD(target, from)                                                               \
    do {                                                                                       \
        const Value key = constants[*next];                                                    \
        const Table::Slot* slot = from.isTable() && from.table()->tag == LUA_TTABLE            \
                                      ? &from.table()->slots[operandC(i) & from.table()->mask] \
                                      : nullptr;                                               \
        if (slot && slot->key.bits == key.bits && !slot->value.isNil()) [[likely]] {           \
            target = slot->value;                                                              \
        } else {                                                                               \
            NOTE_POSITION();                                                                   \
            target = readField(L, next[-1], from, key);                                        \
        }                                                                                      \
        ++next;                                                                                \
        NEXT();                                                                                \
    } while (false)

    ON(GetField) {
        const Value from = B;
        READ_FIELD(A, from);
    }

    ON(Self) {
        // A copy, because A and B may be the same register. With both 3, R[4] gets the object,
        // then R[3] the method, which is still looked up in the object.
        const Value from = B;
        (&A)[1] = from;
        READ_FIELD(A, from);
    }

    ON(SetField) {
        const Value key = constants[*next];
        const Value to = A;
        Table::Slot* slot = to.isTable() && to.table()->tag == LUA_TTABLE
                                ? &to.table()->slots[operandC(i) & to.table()->mask]
                                : nullptr;
        if (slot && slot->key.bits == key.bits) [[likely]] {
            slot->value = B;
        } else {
            NOTE_POSITION();
            writeField(L, next[-1], to, key, B);
        }
        ++next;
        NEXT();
    }

    ON(GetIndex) {
        const Value from = B, key = C;
        if (from.isTable() && from.table()->tag == LUA_TTABLE) [[likely]] {
            const Value value = key.isNumber() ? from.table()->get(key.number()) : from.table()->get(key);
            // Nil may mean that the key is absent, and then getIndexed must have its say.
            if (!value.isNil()) [[likely]] {
                A = value;
                NEXT();
            }
        }
        NOTE_POSITION();
        A = getIndexed(L, from, key);
        NEXT();
    }

    ON(SetIndex) {
        const Value to = A, key = B;
        if (to.isTable() && to.table()->tag == LUA_TTABLE && key.isNumber()) [[likely]] {
            const Table& table = *to.table();
            // A place in the list that is marked as no key is not in use yet. Filling it is left
            // to setIndexed.
            Value* place = table.findInList(key.number());
            if (place && !place->isNoKey()) [[likely]] {
                *place = C;
                NEXT();
            }
            Table::Slot& slot = table.slots[Table::hashOf(key.number()) & table.mask];
            // Tries just the first slot for this hash. A key that is no number reads as NaN and
            // equals nothing, so its type needs no test. A key that stands elsewhere goes to
            // setIndexed.
            if (slot.key.number() == key.number()) {
                slot.value = C;
                NEXT();
            }
        }
        NOTE_POSITION();
        setIndexed(L, to, key, C);
        NEXT();
    }

    ON(NewTable) {
        NOTE_POSITION();
        // Done before the table is made, with its slots counted in, so that a collection cannot
        // meet the new table before A holds it.
        makeRoom(L, sizeof(Table) + *next * sizeof(Table::Slot));
        A = Value::of(newTable(L, *next, operandB(i) != 0));
        ++next;
        NEXT();
    }

    ON(SetItems) {
        NOTE_POSITION();
        Value* const items = &A;
        for (int item = operandB(i); item > 0; --item) {
            // The second word is the number of items stored before. With 50 there and B = 3, R[A +
            // 3] goes to index 53, R[A + 2] to 52 and R[A + 1] to 51. The sum is made in double,
            // so it cannot overflow.
            setValue(L, items->table(), Value::number(static_cast<double>(*next) + item), items[item]);
        }
        ++next;
        NEXT();
    }

    ON(SetFields) {
        NOTE_POSITION();
        Value* const fields = &A;
        // Goes from the last pair to the first. If two pairs of one instruction have equal keys,
        // the first pair is stored last and its value stays.
        for (int field = operandB(i); field > 0; --field) {
            const Value key = fields[2 * field - 1];
            if (key.isNil()) raise(L, "table index is nil");
            setValue(L, fields->table(), key, fields[2 * field]);
        }
        NEXT();
    }

    ON(Function) {
        NOTE_POSITION();
        // The upvalues are copied from the registers that begin at B, as many as the inner
        // prototype asks for.
        A = makeFunction(L, function->prototype->inner[*next], &B);
        ++next;
        NEXT();
    }

// A value that is no number reads as NaN, and so does what is calculated from it.
#define ARITHMETIC(event, left, operation, right)                        \
    do {                                                                 \
        const double result = (left).number() operation(right).number(); \
        if (result == result) [[likely]] {                               \
            A = Value::number(result);                                   \
        } else {                                                         \
            NOTE_POSITION();                                             \
            A = arithmetic(L, event, left, right);                       \
        }                                                                \
        NEXT();                                                          \
    } while (false)

    ON(Add) { ARITHMETIC(Event::Add, B, +, C); }
    ON(AddRight) { ARITHMETIC(Event::Add, B, +, KC); }
    ON(AddLeft) { ARITHMETIC(Event::Add, KB, +, C); }
    ON(Subtract) { ARITHMETIC(Event::Sub, B, -, C); }
    ON(SubtractRight) { ARITHMETIC(Event::Sub, B, -, KC); }
    // The constant stays on the left. The order matters for the result and also for `arithmetic`,
    // which gets the operands as the text has them.
    ON(SubtractLeft) { ARITHMETIC(Event::Sub, KB, -, C); }
    ON(Multiply) { ARITHMETIC(Event::Mul, B, *, C); }
    ON(MultiplyRight) { ARITHMETIC(Event::Mul, B, *, KC); }
    ON(MultiplyLeft) { ARITHMETIC(Event::Mul, KB, *, C); }
    // 0 / 0 gives NaN from two real numbers and so takes the slow way too. `arithmetic` must
    // therefore cope with plain numbers, not just with strings and tag methods.
    ON(Divide) { ARITHMETIC(Event::Div, B, /, C); }
    ON(DivideRight) { ARITHMETIC(Event::Div, B, /, KC); }
    ON(DivideLeft) { ARITHMETIC(Event::Div, KB, /, C); }

    ON(Power) {
        NOTE_POSITION();
        A = arithmetic(L, Event::Pow, B, C);
        NEXT();
    }

    ON(Negate) {
        NOTE_POSITION();
        A = B.isNumber() ? Value::number(-B.number()) : arithmetic(L, Event::Unm, B, Value::nil());
        NEXT();
    }

    ON(Concat) {
        NOTE_POSITION();
        Value* const first = &B;
        // concatenate works on the values from `first` up to the top. With B = 4 and C = 6 the top
        // is set to R[7], so R[4] to R[6] are joined. The result replaces R[4], and the top then
        // goes back behind the registers.
        L->top = &C + 1;
        concatenate(L, first);
        L->top = base + function->prototype->stackSize;
        A = *first;
        NEXT();
    }

    ON(Jump) { JUMP(operandE(i)); }

    ON(IfNil) { TAKE_JUMP_IF(A.isNil()); }
    ON(IfValue) { TAKE_JUMP_IF(!A.isNil()); }
    ON(IfEqual) { TAKE_JUMP_IF(A == B); }
    ON(IfUnequal) { TAKE_JUMP_IF(!(A == B)); }
    ON(IfConstant) { TAKE_JUMP_IF(A == KD); }
    ON(IfNotConstant) { TAKE_JUMP_IF(!(A == KD)); }

// Numbers are settled by the first two tests: 2 < 5 takes the Jump in IfLess and skips it in
// IfNotLess. If an operand is NaN or no number, both tests are false and lessThan decides. For
// this reason IfNotLess cannot simply be written as >=.
#define COMPARE(left, right, swapped, expected)                      \
    do {                                                             \
        const double a = (left).number(), b = (right).number();      \
        if (a < b) TAKE_JUMP_IF(expected);                           \
        if (a >= b) TAKE_JUMP_IF(!(expected));                       \
        NOTE_POSITION();                                             \
        TAKE_JUMP_IF(lessThan(L, left, right, swapped) == expected); \
    } while (false)

    ON(IfLess) { COMPARE(A, B, operandC(i) != 0, true); }
    ON(IfNotLess) { COMPARE(A, B, operandC(i) != 0, false); }
    ON(IfLessRight) { COMPARE(A, KB, operandC(i) != 0, true); }
    ON(IfNotLessRight) { COMPARE(A, KB, operandC(i) != 0, false); }
    ON(IfLessLeft) { COMPARE(constants[operandA(i)], B, operandC(i) != 0, true); }
    ON(IfNotLessLeft) { COMPARE(constants[operandA(i)], B, operandC(i) != 0, false); }

    ON(TakeValue) {
        // A keeps its old value if B is nil. If A and B are the same register, the second look at
        // B still sees the same value.
        if (!B.isNil()) A = B;
        TAKE_JUMP_IF(!B.isNil());
    }

    ON(Call) {
        Value* const callee = &A;
        // B = 3 means two arguments, so they end at callee + 3. With B = 0 the preceding open call
        // has left their end in L->top.
        Value* end = operandB(i) ? callee + operandB(i) : L->top;
        // Also saves where the caller goes on: Return reads this position from the caller's
        // record.
        NOTE_POSITION();
        if (callee->isFunction() && !L->hooks) [[likely]] {
            const Prototype* prototype = callee->function()->prototype;
            // The short way needs a script function with a fixed number of parameters, enough
            // checked stack for its registers, and a free call record. Whatever else there is goes
            // through enterCall, as does each call while hooks are set.
            if (prototype && !prototype->takesMore && callee + 1 + prototype->stackSize <= L->stackChecked &&
                L->call + 1 < L->callsEnd) [[likely]] {
                // Recursion can go on without a jump backwards, so calls must count against the
                // time as well.
                spend(L, 1);
                function = callee->function();
                base = callee + 1;
                // With three parameters and one argument, the second and third registers become
                // nil. Surplus arguments are left where they are, and the function may overwrite
                // them.
                for (; end < base + prototype->parameters; ++end) *end = Value::nil();
                *++L->call = {base, nullptr, nullptr, operandC(i) - 1, -1, Call::Plain};
                L->top = base + prototype->stackSize;
                next = prototype->code.data();
                constants = prototype->constants.data();
                operations = kOperations;
                NEXT();
            }
        }
        L->top = end;
        // True means that a script function is ready to run in this loop. Otherwise the call is
        // already over and its results stand from `callee` on.
        if (enterCall(L, callee, operandC(i) - 1)) goto enter;
        // After an open call, C = 0, the top must stay, as it marks the end of the results for the
        // instruction that takes them.
        if (operandC(i)) L->top = base + function->prototype->stackSize;
        NEXT();
    }

    ON(Return) {
        const Call& ended = *L->call;
        const Value* const results = &A;
        const int count = operandB(i) ? operandB(i) - 1 : static_cast<int>(L->top - results);
        // This and `wanted` are read before the record is given up, since both are needed after
        // it.
        const bool isOutermost = ended.kind == Call::Outermost;
        const int wanted = ended.wanted;
        if (count == 1 && wanted == 1 && !ended.hooks) [[likely]] {
            // One result for one wanted goes into the slot of the called function, which is the
            // caller's R[A]. Other counts, and calls with hooks, are left to leaveCall.
            base[-1] = *results;
            L->top = base;
            --L->call;
        } else {
            leaveCall(L, results, count);
        }
        // The caller here is not a script in this loop but whoever called execute, so there is no
        // code to go on with.
        if (isOutermost) return;
        base = L->call->base;
        next = L->call->next;
        function = base[-1].function();
        constants = function->prototype->constants.data();
        if (wanted != LUA_MULTRET) L->top = base + function->prototype->stackSize;
        operations = L->call->hooks && L->call->hooks->line ? kHooked : kOperations;
        NEXT();
    }

    ON(ForStart) {
        NOTE_POSITION();
        // The Jump leads past the body if there is no first round.
        TAKE_JUMP_IF(!checkFor(L, &A));
    }

    ON(ForNext) {
        Value* const loop = &A;
        const double step = loop[2].number();
        const double index = loop[0].number() + step;
        // From 1 to 3 by 1, the index after 3 would be 4, so the loop ends and R[A] keeps 3. The
        // comparisons match those of checkFor, also for a step of 0.
        if (step > 0 ? index <= loop[1].number() : index >= loop[1].number()) [[likely]] {
            loop[0] = Value::number(index);
            JUMP(1 + operandE(*next));
        }
        NOTE_POSITION();
        // The body can assign to the index. A value that is no number makes the sum NaN, which
        // fails either comparison and arrives here instead of starting another round.
        if (!loop->isNumber()) raise(L, "`for' index must be a number");
        ++next;
        NEXT();
    }

    ON(EachStart) {
        NOTE_POSITION();
        spend(L, kStepsBetweenLooks / 4);  // the way to the first entry may be long
        Value* const loop = &A;
        if (!loop->isTable()) raise(L, "`for' table must be a table");
        // A nil key makes nextEntry begin with the first entry.
        loop[1] = loop[2] = Value::nil();
        TAKE_JUMP_IF(!nextEntry(L, loop));
    }

    ON(EachNext) {
        NOTE_POSITION();
        // The key in R[A + 1] is the loop's whole position. If the body changes it, the loop goes
        // on behind the new key, or an error is raised if the table cannot continue from it.
        TAKE_JUMP_IF(nextEntry(L, &A));
    }
}

}  // namespace lua4
