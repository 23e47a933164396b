#include "lua4/Operations.h"

#include "lua4/Calls.h"
#include "lua4/Debug.h"
#include "lua4/Memory.h"
#include "lua4/Tags.h"

#include <cstring>

namespace lua4 {

namespace {

bool calculate(Event event, double a, double b, double& result) {
    switch (event) {
        case Event::Add: result = a + b; return true;
        case Event::Sub: result = a - b; return true;
        case Event::Mul: result = a * b; return true;
        case Event::Div: result = a / b; return true;
        case Event::Unm: result = -a; return true;
        default: return false;
    }
}

/// The method for an operation on two values: that of the first one, else of the second, else of tag 0. Numbers have one for
/// `^` alone, and only as the first operand.
Closure* findMethod(lua_State* L, Event event, Value a, Value b) {
    if (Closure* method = methodOf(L, a, event)) return method;
    Closure* method = b.isNumber() ? nullptr : methodOf(L, b, event);
    return method ? method : methodOf(L, LUA_TUSERDATA, event);
}

Value callBinary(lua_State* L, Closure* method, Event event, Value a, Value b) {
    return callMethod(L, method, {a, b, Value::of(newString(L, kEventNames[static_cast<int>(event)]))});
}

bool isText(Value value) { return value.isString() || value.isNumber(); }

/// Joins the topmost strings and numbers into one string.
void joinTexts(lua_State* L, int count) {
    Value* const texts = L->top - count;
    size_t length = 0;
    for (int i = 0; i < count; ++i) {
        if (texts[i].isNumber()) texts[i] = Value::of(newString(L, formatNumber(texts[i].number()).view()));
        length += texts[i].string()->length;
    }
    makeRoom(L, length);
    char buffer[256];
    String* draft = length > sizeof buffer ? draftString(L, length) : nullptr;
    char* out = draft ? draft->data() : buffer;
    for (int i = 0; i < count; ++i) {
        const String& text = *texts[i].string();
        std::memcpy(out, text.data(), text.length);
        out += text.length;
    }
    texts[0] = Value::of(draft ? finishString(L, draft) : newString(L, {buffer, length}));
    L->top = texts + 1;
}

}  // namespace

bool toNumber(lua_State* L, Value value, double& number) {
    if (value.isNumber()) {
        number = value.number();
        return true;
    }
    if (!value.isString()) return false;
    spend(L, stepsFor(value.string()->length));
    const std::optional<double> parsed = parseNumber(value.string()->view());
    if (parsed) number = *parsed;
    return parsed.has_value();
}

Value arithmetic(lua_State* L, Event event, Value a, Value b) {
    double x, y = 0, result;
    const bool isNumber = toNumber(L, a, x);
    if (event != Event::Pow && isNumber && (event == Event::Unm || toNumber(L, b, y)) &&
        calculate(event, x, y, result)) {
        return Value::number(result);
    }
    if (Closure* method = findMethod(L, event, a, b)) return callBinary(L, method, event, a, b);
    if (event == Event::Pow) raise(L, "undefined operation");
    raiseType(L, "perform arithmetic on", isNumber ? b : a);
}

Value getIndexed(lua_State* L, Value from, Value key) {
    if (Closure* method = methodOf(L, from, Event::GetTable)) return callMethod(L, method, {from, key});
    if (!from.isTable()) raiseType(L, "index", from);
    if (key.isNil()) raise(L, "table index is nil");
    const Value value = from.table()->get(key);
    Closure* method = value.isNil() ? methodOf(L, from, Event::Index) : nullptr;
    return method ? callMethod(L, method, {from, key}) : value;
}

void setIndexed(lua_State* L, Value to, Value key, Value value) {
    if (Closure* method = methodOf(L, to, Event::SetTable)) {
        callMethod(L, method, {to, key, value});
        return;
    }
    if (!to.isTable()) raiseType(L, "index", to);
    if (key.isNil()) raise(L, "table index is nil");
    setValue(L, to.table(), key, value);
}

Value getGlobal(lua_State* L, String* name) {
    const Value value = L->globals->get(name);
    Closure* method = methodOf(L, value, Event::GetGlobal);
    return method ? callMethod(L, method, {Value::of(name), value}) : value;
}

void setGlobal(lua_State* L, String* name, Value value) {
    const Value old = L->globals->get(name);
    if (Closure* method = methodOf(L, old, Event::SetGlobal)) {
        callMethod(L, method, {Value::of(name), old, value});
    } else {
        setValue(L, L->globals, Value::of(name), value);
    }
}

bool lessThan(lua_State* L, Value a, Value b, bool swappedInText) {
    if (a.isNumber() && b.isNumber()) return a.number() < b.number();
    if (a.isString() && b.isString()) {
        spend(L, stepsFor(std::min(a.string()->length, b.string()->length)));
        return lessThan(*a.string(), *b.string());
    }
    Closure* method = findMethod(L, Event::Lt, a, b);
    if (!method) swappedInText ? raiseCompare(L, b, a) : raiseCompare(L, a, b);
    return !callBinary(L, method, Event::Lt, a, b).isNil();
}

void concatenate(lua_State* L, Value* first) {
    while (L->top - first > 1) {
        Value* const last = L->top - 1;
        int count = 0;
        while (last - count >= first && isText(last[-count])) ++count;
        if (count >= 2) {
            joinTexts(L, count);
            continue;
        }
        Closure* method = findMethod(L, Event::Concat, last[-1], last[0]);
        if (!method) raiseType(L, "concat", isText(last[-1]) ? last[0] : last[-1], isText(last[-1]) ? last : last - 1);
        const Value joined = callBinary(L, method, Event::Concat, last[-1], last[0]);
        last[-1] = joined;
        L->top = last;
    }
}

}  // namespace lua4
