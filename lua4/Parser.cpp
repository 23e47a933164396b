#include "lua4/Parser.h"

#include "lua4/Calls.h"
#include "lua4/CodeWriter.h"

#include <string>
#include <utility>
#include <vector>

namespace lua4 {

namespace {

constexpr int kMostLevels = 200;  // of blocks, functions and expressions inside each other
constexpr int kMostParameters = 100;
constexpr int kMostUpvalues = 32;
constexpr int kMostTargets = 254;

// Constructors store their items and fields in groups, each from last to first; the order of tables depends on it.
constexpr int kItemGroup = 62;
constexpr int kFieldGroup = 31;

constexpr int kLoosest = 0;
constexpr int kUnary = 7;

/// How strongly an operator binds its left and right side; 0 for other tokens. `..` is read as a whole run.
struct Binding {
    int left, right;
};
Binding bindingOf(int token) {
    switch (token) {
        case kAnd:
        case kOr: return {1, 1};
        case '<':
        case '>':
        case kLessEqual:
        case kGreaterEqual:
        case kEqual:
        case kUnequal: return {2, 2};
        case kJoin: return {3, 3};
        case '+':
        case '-': return {5, 5};
        case '*':
        case '/': return {6, 6};
        case '^': return {9, 8};
        default: return {0, 0};
    }
}

class Parser {
public:
    Parser(lua_State* L, std::string_view text, const char* source)
        : L(L), m_scanner(L, text, source), m_source(newString(L, source)) {}

    Prototype* run() {
        Function main{nullptr, CodeWriter(L, m_scanner)};
        m_function = &main;
        chunk();
        if (m_scanner.token() != kEndOfText) m_scanner.fail("<eof> expected");
        return main.code.finish(0, false, 0, 0, m_source, main.inner);
    }

private:
    /// A function whose text is being read.
    struct Function {
        Function* outer;
        CodeWriter code;
        std::vector<String*> upvalues = {};
        std::vector<Prototype*> inner = {};
        int* breaks = nullptr;  ///< jumps out of the innermost loop
    };

    /// Keeps texts that nest without end from using up the program's stack.
    class Level {
    public:
        explicit Level(Parser& parser) : m_parser(parser) {
            if (++parser.m_levels > kMostLevels) parser.m_scanner.fail("function or expression too complex");
        }
        ~Level() { --m_parser.m_levels; }

    private:
        Parser& m_parser;
    };

    CodeWriter& code() { return m_function->code; }
    int token() const { return m_scanner.token(); }

    // ---- tokens

    bool take(int token) {
        if (m_scanner.token() != token) return false;
        m_scanner.next();
        return true;
    }
    void expect(int token) {
        if (!take(token)) m_scanner.fail('`' + Scanner::nameOf(token) + "' expected");
    }
    void expectEnd(int token, int opening, int line) {
        if (take(token)) return;
        if (line == m_scanner.line()) expect(token);
        m_scanner.fail('`' + Scanner::nameOf(token) + "' expected (to close `" + Scanner::nameOf(opening) +
                       "' at line " + std::to_string(line) + ")");
    }
    String* expectName() {
        if (token() != kName) m_scanner.fail("<name> expected");
        String* name = m_scanner.string();
        m_scanner.next();
        return name;
    }
    void limit(size_t count, size_t most, const char* what) {
        if (count > most) m_scanner.fail(std::string("too many ") + what + " (limit=" + std::to_string(most) + ")");
    }

    // ---- statements

    bool atBlockEnd() const {
        switch (token()) {
            case kElse:
            case kElseIf:
            case kEnd:
            case kUntil:
            case kEndOfText: return true;
            default: return false;
        }
    }

    void chunk() {
        const Level level(*this);
        for (bool isLast = false; !isLast && !atBlockEnd();) {
            isLast = token() == kReturn || token() == kBreak;
            statement();
            take(';');
        }
    }

    void block() {
        const int locals = code().localCount();
        chunk();
        code().endScope(locals);
    }

    void statement() {
        const int line = m_scanner.line();
        switch (token()) {
            case kIf: return ifStatement(line);
            case kWhile: return whileStatement(line);
            case kRepeat: return repeatStatement(line);
            case kFor: return forStatement(line);
            case kFunction: return functionStatement(line);
            case kLocal: return localStatement();
            case kReturn: return returnStatement();
            case kBreak: return breakStatement();
            case kDo:
                m_scanner.next();
                block();
                return expectEnd(kEnd, kDo, line);
            case kName:
            case '%': return chainStatement();
            default: m_scanner.fail("<statement> expected");
        }
    }

    void ifStatement(int line) {
        int toEnd = -1;
        do {
            m_scanner.next();
            const int otherwise = condition();
            expect(kThen);
            block();
            if (token() == kElse || token() == kElseIf) toEnd = code().jump(toEnd);
            code().landHere(otherwise);
        } while (token() == kElseIf);
        if (take(kElse)) block();
        expectEnd(kEnd, kIf, line);
        code().landHere(toEnd);
    }

    void whileStatement(int line) {
        m_scanner.next();
        const int start = code().here();
        const int exit = condition();
        expect(kDo);
        loopBlock([&] {
            code().land(code().jump(), start);
            code().landHere(exit);
        });
        expectEnd(kEnd, kWhile, line);
    }

    void repeatStatement(int line) {
        m_scanner.next();
        const int start = code().here();
        loopBlock([&] {
            expectEnd(kUntil, kRepeat, line);
            code().land(condition(), start);
        });
    }

    /// The body of a loop and what `closeLoop` puts behind it; `break` leads to the end of both.
    template <class CloseLoop>
    void loopBlock(CloseLoop closeLoop) {
        int breaks = -1;
        int* const outerBreaks = std::exchange(m_function->breaks, &breaks);
        block();
        m_function->breaks = outerBreaks;
        closeLoop();
        code().landHere(breaks);
    }

    /// Reads a condition and returns the jumps that are taken if it fails.
    int condition() {
        Expression e = expression();
        code().continueIfTrue(e);
        return e.whenFalse;
    }

    void forStatement(int line) {
        m_scanner.next();
        const int locals = code().localCount();
        String* const first = expectName();
        if (token() == '=') {
            numericFor(first);
        } else if (token() == ',') {
            tableFor(first);
        } else {
            m_scanner.fail("`=' or `,' expected");
        }
        expectEnd(kEnd, kFor, line);
        code().endScope(locals);
    }

    void numericFor(String* variable) {
        m_scanner.next();
        Expression start = expression();
        const int loop = code().toNextRegister(start);
        expect(',');
        Expression end = expression();
        code().toNextRegister(end);
        Expression step{Expression::Constant, code().constant(Value::number(1))};
        if (take(',')) step = expression();
        code().toNextRegister(step);
        code().declare({variable, newString(L, "(limit)"), newString(L, "(step)")});
        forBody(Operation::ForStart, Operation::ForNext, loop);
    }

    void tableFor(String* key) {
        m_scanner.next();
        String* const value = expectName();
        if (token() != kName || m_scanner.string()->view() != "in") m_scanner.fail("`in' expected");
        m_scanner.next();
        Expression table = expression();
        const int loop = code().toNextRegister(table);
        code().reserve(2);
        code().declare({newString(L, "(table)"), key, value});
        forBody(Operation::EachStart, Operation::EachNext, loop);
    }

    void forBody(Operation start, Operation next, int loop) {
        expect(kDo);
        code().emit(encode(start, loop));
        const int exit = code().jump();
        const int body = code().here();
        loopBlock([&] {
            code().emit(encode(next, loop));
            code().land(code().jump(), body);
            code().landHere(exit);
        });
    }

    void functionStatement(int line) {
        m_scanner.next();
        Expression target = variable();
        const bool isMethod = token() == ':';
        if (isMethod || token() == '.') {
            m_scanner.next();
            target = {Expression::Field, code().toAnyRegister(target), code().constant(Value::of(expectName()))};
        }
        Expression function = functionBody(isMethod, line);
        code().store(target, function);
        if (target.kind == Expression::Field) code().release(target.a);
    }

    void localStatement() {
        std::vector<String*> names;
        do {
            m_scanner.next();
            names.push_back(expectName());
        } while (token() == ',');
        Expression last;
        const int count = take('=') ? expressionList(last) : 0;
        adjust(static_cast<int>(names.size()), count, last);
        code().declare(names);
    }

    void returnStatement() {
        m_scanner.next();
        if (atBlockEnd() || token() == ';') {
            code().emit(encode(Operation::Return, 0, 1));
            return;
        }
        Expression last;
        const int count = expressionList(last);
        if (last.kind == Expression::Call) {
            code().setResults(last, LUA_MULTRET);
            const int first = operandA(code().at(last.a)) - (count - 1);
            code().emit(encode(Operation::Return, first, 0));
        } else if (count == 1) {
            code().emit(encode(Operation::Return, code().toAnyRegister(last), 2));
        } else {
            const int first = code().toNextRegister(last) - (count - 1);
            code().emit(encode(Operation::Return, first, count + 1));
        }
        code().release(code().localCount());
    }

    void breakStatement() {
        if (!m_function->breaks) m_scanner.fail("no loop to break");
        m_scanner.next();
        *m_function->breaks = code().jump(*m_function->breaks);
    }

    /// A call or an assignment.
    void chainStatement() {
        std::vector<Expression> targets{chain()};
        if (targets[0].kind == Expression::Call) {
            code().setResults(targets[0], 0);
        } else {
            checkTarget(targets[0]);
            while (take(',')) {
                limit(targets.size() + 1, kMostTargets, "variables in a multiple assignment");
                keepOperands(targets.back());
                if (token() != kName && token() != '%') m_scanner.fail("<name> expected");
                targets.push_back(chain());
                checkTarget(targets.back());
            }
            expect('=');
            assign(targets);
        }
        code().release(code().localCount());
    }

    void checkTarget(const Expression& target) {
        if (target.kind == Expression::Call || target.kind == Expression::Upvalue) m_scanner.fail("syntax error");
    }

    /// The values are stored from right to left, so a target must not lose its table or key to one further right.
    void keepOperands(Expression& target) {
        if (target.kind != Expression::Field && target.kind != Expression::Index) return;
        const auto keep = [this](int& reg) {
            if (reg >= code().localCount()) return;
            const int copy = code().reserve(1);
            code().emit(encode(Operation::Move, copy, reg));
            reg = copy;
        };
        keep(target.a);
        if (target.kind == Expression::Index) keep(target.b);
    }

    void assign(const std::vector<Expression>& targets) {
        const int wanted = static_cast<int>(targets.size());
        Expression last;
        const int count = expressionList(last);
        int left = wanted;
        if (count == wanted) {
            code().store(targets[--left], last);
        } else {
            adjust(wanted, count, last);
        }
        while (left > 0) {
            // The values fill the topmost registers.
            Expression value{Expression::Register, code().firstFree() - 1};
            code().store(targets[--left], value);
        }
    }

    // ---- lists of expressions

    /// Puts all values but the last into the next registers. Returns how many there are.
    int expressionList(Expression& last) {
        last = expression();
        int count = 1;
        for (; take(','); ++count) {
            code().toNextRegister(last);
            last = expression();
        }
        return count;
    }

    /// Ends a list so that `wanted` values are in the next registers.
    void adjust(int wanted, int count, Expression& last) {
        const int missing = wanted - count;
        if (count > 0 && last.kind == Expression::Call && missing >= 0) {
            code().setResults(last, missing + 1);
            if (missing > 0) code().reserve(missing);
            return;
        }
        if (count > 0) code().toNextRegister(last);
        if (missing > 0) {
            const int first = code().reserve(missing);
            code().emit(encode(Operation::LoadNil, first, first + missing - 1));
        } else if (missing < 0) {
            code().release(code().firstFree() + missing);
        }
    }

    // ---- expressions

    Expression expression(int loosest = kLoosest) {
        const Level level(*this);
        Expression left = token() == kNot || token() == '-' ? unary() : simple();
        while (bindingOf(token()).left > loosest) {
            const int operation = token();
            m_scanner.next();
            left = binary(operation, left);
        }
        return left;
    }

    Expression unary() {
        const bool isNot = token() == kNot;
        m_scanner.next();
        const bool isLiteral = token() == kNumber;
        const double number = m_scanner.number();
        Expression e = expression(kUnary);
        if (isNot) {
            code().invert(e);
        } else if (isLiteral && e.kind == Expression::Constant) {
            e.a = code().constant(Value::number(0 - number));  // there is no literal for a negative zero
        } else {
            e = code().negate(e);
        }
        return e;
    }

    Expression binary(int operation, Expression& left) {
        const int loosest = bindingOf(operation).right;
        if (operation == kAnd || operation == kOr) {
            operation == kAnd ? code().continueIfTrue(left) : code().continueIfFalse(left);
            Expression right = expression(loosest);
            code().joinLists(left, right);
            return right;
        }
        if (operation == kJoin) return join(left);
        code().toOperand(left);
        Expression right = expression(loosest);
        code().toOperand(right);
        switch (operation) {
            case '+': return code().calculate(Operation::Add, left, right);
            case '-': return code().calculate(Operation::Subtract, left, right);
            case '*': return code().calculate(Operation::Multiply, left, right);
            case '/': return code().calculate(Operation::Divide, left, right);
            case '^': return code().calculate(Operation::Power, left, right);
            default: return code().compare(operation, left, right);
        }
    }

    /// A run of `..`, of which `first` and the first operator are read.
    Expression join(Expression& first) {
        const int from = code().toNextRegister(first);
        int to;
        do {
            Expression next = expression(bindingOf(kJoin).right);
            to = code().toNextRegister(next);
        } while (take(kJoin));
        code().release(from);
        return {Expression::Pending, code().emit(encode(Operation::Concat, 0, from, to))};
    }

    Expression simple() {
        Expression e;
        switch (token()) {
            case kNil: m_scanner.next(); return e;
            case kNumber: e = constant(Value::number(m_scanner.number())); break;
            case kText: e = constant(Value::of(m_scanner.string())); break;
            case '{': return table();
            case kName:
            case '%': return chain();
            case kFunction: {
                const int line = m_scanner.line();
                m_scanner.next();
                return functionBody(false, line);
            }
            case '(': {
                const int line = m_scanner.line();
                m_scanner.next();
                e = expression();
                expectEnd(')', '(', line);
                return e;
            }
            default: m_scanner.fail("<expression> expected");
        }
        m_scanner.next();
        return e;
    }

    Expression constant(Value value) { return {Expression::Constant, code().constant(value)}; }

    /// A variable followed by any number of indices and calls.
    Expression chain() {
        Expression e = token() == '%' ? upvalue() : variable();
        for (;;) {
            switch (token()) {
                case '.': {
                    const int from = code().toAnyRegister(e);
                    m_scanner.next();
                    e = {Expression::Field, from, code().constant(Value::of(expectName()))};
                    break;
                }
                case '[': e = index(e); break;
                case ':': e = method(e); break;
                case '(':
                case '{':
                case kText: e = call(code().toNextRegister(e), 0); break;
                default: return e;
            }
        }
    }

    Expression index(Expression& from) {
        const int reg = code().toAnyRegister(from);
        m_scanner.next();
        const bool isText = token() == kText;
        Expression key = expression();
        expect(']');
        if (isText && key.kind == Expression::Constant) return {Expression::Field, reg, key.a};
        return {Expression::Index, reg, code().toAnyRegister(key)};
    }

    Expression method(Expression& object) {
        const int from = code().toAnyRegister(object);
        m_scanner.next();
        const int name = code().constant(Value::of(expectName()));
        code().release(from);
        const int function = code().reserve(2);
        code().emit(encode(Operation::Self, function, from), name);
        return call(function, 1);
    }

    /// The arguments and the call of a function that is in the last register but `given`.
    Expression call(int function, int given) {
        int count = given;
        Expression last;
        bool isOpen = false;
        if (token() == '(') {
            const int line = m_scanner.line();
            m_scanner.next();
            if (token() != ')') {
                count += expressionList(last);
                isOpen = last.kind == Expression::Call;
                isOpen ? code().setResults(last, LUA_MULTRET) : void(code().toNextRegister(last));
            }
            expectEnd(')', '(', line);
        } else if (token() == '{' || token() == kText) {
            last = simple();
            code().toNextRegister(last);
            ++count;
        } else {
            m_scanner.fail("function arguments expected");
        }
        const int position = code().emit(encode(Operation::Call, function, isOpen ? 0 : count + 1));
        code().release(function);
        code().reserve(1);
        return {Expression::Call, position};
    }

    // ---- names

    /// A local variable of this function or a global one.
    Expression variable() {
        if (token() != kName) m_scanner.fail("<name> expected");
        String* const name = m_scanner.string();
        const int reg = code().findLocal(name);
        for (const Function* f = m_function->outer; f && reg < 0; f = f->outer) {
            if (f->code.findLocal(name) >= 0) m_scanner.fail("cannot access a variable in outer scope");
        }
        m_scanner.next();
        if (reg >= 0) return {Expression::Register, reg};
        return {Expression::Global, code().constant(Value::of(name))};
    }

    /// The value that a variable of the surrounding function has when this function is made.
    Expression upvalue() {
        m_scanner.next();
        if (token() != kName) m_scanner.fail("<name> expected");
        String* const name = m_scanner.string();
        const Function* const outer = m_function->outer;
        if (!outer) m_scanner.fail("cannot access upvalue in main");
        bool isOutOfReach = code().findLocal(name) >= 0;
        if (outer->code.findLocal(name) < 0) {
            for (const Function* f = outer->outer; f; f = f->outer) isOutOfReach |= f->code.findLocal(name) >= 0;
        }
        if (isOutOfReach) m_scanner.fail("upvalue must be global or local to immediately outer scope");
        std::vector<String*>& upvalues = m_function->upvalues;
        const auto known = std::find(upvalues.begin(), upvalues.end(), name);
        const int number = static_cast<int>(known - upvalues.begin());
        if (known == upvalues.end()) {
            limit(upvalues.size() + 1, kMostUpvalues, "upvalues");
            upvalues.push_back(name);
        }
        m_scanner.next();
        return {Expression::Upvalue, number};
    }

    // ---- functions

    Expression functionBody(bool isMethod, int line) {
        Function function{m_function, CodeWriter(L, m_scanner)};
        m_function = &function;
        expect('(');
        bool takesMore = false;
        const std::vector<String*> names = parameters(isMethod, takesMore);
        code().reserve(static_cast<int>(names.size()));
        code().declare(names);
        chunk();
        expectEnd(kEnd, kFunction, line);
        Prototype* const prototype =
            code().finish(static_cast<int>(names.size()) - takesMore, takesMore,
                          static_cast<int>(function.upvalues.size()), line, m_source, function.inner);
        m_function = function.outer;
        m_function->inner.push_back(prototype);
        return freeze(function.upvalues);
    }

    std::vector<String*> parameters(bool isMethod, bool& takesMore) {
        std::vector<String*> names;
        if (isMethod) names.push_back(newString(L, "self"));
        if (!take(')')) {
            do {
                takesMore = take(kDots);
                if (!takesMore && token() != kName) m_scanner.fail("<name> or `...' expected");
                names.push_back(takesMore ? newString(L, "arg") : expectName());
                limit(names.size() - takesMore, kMostParameters, "parameters");
            } while (!takesMore && take(','));
            expect(')');
        }
        return names;
    }

    /// Makes a function of the prototype that was read last, with the values its upvalues have now.
    Expression freeze(const std::vector<String*>& upvalues) {
        const int first = code().firstFree();
        for (String* name : upvalues) {
            const int reg = code().findLocal(name);
            Expression value{reg >= 0 ? Expression::Register : Expression::Global,
                             reg >= 0 ? reg : code().constant(Value::of(name))};
            code().toNextRegister(value);
        }
        code().release(first);
        const auto number = static_cast<uint32_t>(m_function->inner.size() - 1);
        return {Expression::Pending, code().emit(encode(Operation::Function, 0, first), number)};
    }

    // ---- tables

    enum class Part { None, Items, Fields };

    Expression table() {
        const int line = m_scanner.line();
        m_scanner.next();
        const int position = code().emit(encode(Operation::NewTable, 0), 0);
        Expression table{Expression::Pending, position};
        const int reg = code().toNextRegister(table);
        int elements = 0;
        const Part first = tablePart(reg, elements);
        if (take(';') && tablePart(reg, elements) == first && first != Part::None) {
            m_scanner.fail("invalid constructor syntax");
        }
        expectEnd('}', '{', line);
        code().wordBehind(position) = elements;
        if (first == Part::Items) code().at(position) = encode(Operation::NewTable, reg, 1);
        return table;
    }

    bool atPartEnd() const { return token() == '}' || token() == ';'; }

    Part tablePart(int table, int& elements) {
        if (atPartEnd()) return Part::None;
        const bool isFields = token() == '[' || (token() == kName && m_scanner.peek() == '=');
        isFields ? fields(table, elements) : items(table, elements);
        return isFields ? Part::Fields : Part::Items;
    }

    void items(int table, int& elements) {
        int stored = 0, waiting = 0;
        const auto store = [&] {
            if (waiting == 0) return;
            code().emit(encode(Operation::SetItems, table, waiting), stored);
            code().release(table + 1);
            stored += std::exchange(waiting, 0);
        };
        do {
            if (atPartEnd()) break;
            Expression item = expression();
            code().toNextRegister(item);
            if (++waiting == kItemGroup) store();
        } while (take(','));
        store();
        elements += stored;
    }

    void fields(int table, int& elements) {
        int waiting = 0;
        const auto store = [&] {
            if (waiting == 0) return;
            code().emit(encode(Operation::SetFields, table, waiting));
            code().release(table + 1);
            elements += std::exchange(waiting, 0);
        };
        do {
            if (atPartEnd()) break;
            field();
            if (++waiting == kFieldGroup) store();
        } while (take(','));
        store();
    }

    void field() {
        Expression key;
        if (token() == kName) {
            key = constant(Value::of(m_scanner.string()));
            m_scanner.next();
        } else if (take('[')) {
            key = expression();
            expect(']');
        } else {
            m_scanner.fail("<name> or `[' expected");
        }
        code().toNextRegister(key);
        expect('=');
        Expression value = expression();
        code().toNextRegister(value);
    }

    lua_State* L;
    Scanner m_scanner;
    String* m_source;
    Function* m_function = nullptr;
    int m_levels = 0;
};

}  // namespace

Closure* compile(lua_State* L, std::string_view text, const char* source) {
    if (text.starts_with('\x1B')) {
        raise(L, "precompiled chunks cannot be loaded: their format belongs to another interpreter", LUA_ERRSYNTAX);
    }
    Prototype* const main = Parser(L, text, source).run();
    Closure* const closure = newClosure(L, 0);
    closure->prototype = main;
    return closure;
}

}  // namespace lua4
