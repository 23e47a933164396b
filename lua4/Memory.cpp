#include "lua4/Memory.h"

#include "lua4/Calls.h"
#include "lua4/Debug.h"
#include "lua4/Tags.h"

#include <cstdlib>
#include <utility>

namespace lua4 {

void* allocate(lua_State* L, size_t size) { return reallocate(L, nullptr, 0, size); }

bool isAllowed(const lua_State* L, size_t size) {
    // The limit is for scripts. What the host itself does between them cannot fail, as nobody would catch it.
    if (L->memoryLimit == 0 || L->protectedDepth == 0) return true;
    return size <= L->memoryLimit - std::min(L->used, L->memoryLimit);
}

void* reallocate(lua_State* L, void* block, size_t size, size_t newSize) {
    if (newSize > size && !isAllowed(L, newSize - size)) unwind(L, LUA_ERRMEM);
    void* const resized = std::realloc(block, newSize);
    if (!resized) unwind(L, LUA_ERRMEM);
    L->used += newSize - size;
    return resized;
}

void release(lua_State* L, void* block, size_t size) {
    if (!block) return;
    std::free(block);
    L->used -= size;
}

namespace {

bool needsGcMethod(const lua_State* L, const Userdata* userdata) {
    return !userdata->finished && methodOf(L, userdata->tag, Event::Gc);
}

void addDying(lua_State* L, Userdata* userdata) {
    userdata->next = L->dying;
    L->dying = userdata;
}

/// One collection: marks what can be reached, then frees the rest.
class Collector {
public:
    explicit Collector(lua_State* L) : L(L) {}

    void run() {
        L->mark ^= 1;  // all that exists now counts as dead until it is found
        markRoots();
        while (L->gray) searchNext();
        dropWeakReferences();
        for (Object* table = m_withDeadKeys; table; table = static_cast<Table*>(table)->gray) {
            buryKeys(*static_cast<Table*>(table));
        }
        sweepUserdata();
        sweepStrings();
        sweepObjects();
    }

    void freeEverything() {
        L->mark ^= 1;
        sweepUserdata();
        sweepStrings();
        sweepObjects();
    }

private:
    bool isAlive(const Object* object) const { return object->mark == L->mark; }

    void mark(Object* object) {
        if (!object || isAlive(object)) return;
        object->mark = L->mark;
        if (object->kind == LUA_TTABLE) {
            enqueue(object, static_cast<Table*>(object)->gray);
        } else if (object->kind == LUA_TFUNCTION) {
            enqueue(object, static_cast<Closure*>(object)->gray);
        } else if (object->kind == kPrototype) {
            enqueue(object, static_cast<Prototype*>(object)->gray);
        }
    }
    void mark(Value value) {
        if (value.isObject()) mark(value.object());
    }
    void enqueue(Object* object, Object*& link) {
        link = L->gray;
        L->gray = object;
    }

    void markRoots() {
        L->gray = nullptr;
        for (const Value* value = L->stack; value < L->top; ++value) mark(*value);
        std::fill(L->top, L->stackChecked, Value{0});  // old values there would soon point to freed objects
        mark(L->globals);
        for (int i = 0; i < L->referencesUsed; ++i) {
            if (L->references[i].state == Reference::Locked) mark(L->references[i].value);
        }
        for (int tag = 0; tag < L->tagMethodsSize; ++tag) {
            if (!L->tagMethods[tag]) continue;
            for (Closure* method : L->tagMethods[tag]->of) mark(method);
        }
        for (Object* object = L->dying; object; object = object->next) object->mark = L->mark;
    }

    void searchNext() {
        Object* object = L->gray;
        if (object->kind == LUA_TTABLE) {
            Table* table = static_cast<Table*>(object);
            L->gray = table->gray;
            search(*table);
        } else if (object->kind == LUA_TFUNCTION) {
            Closure* closure = static_cast<Closure*>(object);
            L->gray = closure->gray;
            mark(closure->prototype);
            for (int i = 0; i < closure->upvalueCount; ++i) mark(closure->upvalues()[i]);
        } else {
            Prototype* prototype = static_cast<Prototype*>(object);
            L->gray = prototype->gray;
            mark(prototype->source);
            for (Value constant : prototype->constants) mark(constant);
            for (Prototype* inner : prototype->inner) mark(inner);
            for (const LocalName& local : prototype->locals) mark(local.name);
        }
    }

    void search(Table& table) {
        bool hasDeadKeys = false;
        for (uint32_t i = 0; i < table.listSize; ++i) mark(table.list[i]);
        for (uint32_t i = 0; i <= table.mask; ++i) {
            const Table::Slot& slot = table.slots[i];
            mark(slot.value);
            // A removed entry keeps its slot, and its name, as it may come back to the same place.
            if (!slot.value.isNil() || slot.key.isString()) {
                mark(slot.key);
            } else if (slot.key.isObject()) {
                hasDeadKeys = true;
            }
        }
        if (hasDeadKeys) {
            table.gray = m_withDeadKeys;
            m_withDeadKeys = &table;
        }
    }

    /// If the key of a removed entry dies, its hash stays, as the places of other keys depend on it.
    void buryKeys(Table& table) {
        for (uint32_t i = 0; i <= table.mask; ++i) {
            Value& key = table.slots[i].key;
            if (key.isObject() && !isAlive(key.object())) key = Value::deadKey(Table::hashOf(key));
        }
    }

    void dropWeakReferences() {
        for (int i = 0; i < L->referencesUsed; ++i) {
            Reference& reference = L->references[i];
            if (reference.state == Reference::Weak && reference.value.isObject() &&
                !isAlive(reference.value.object())) {
                reference.state = Reference::Gone;
            }
        }
    }

    /// Dead userdata whose tag has a gc method moves to the list of the dying.
    void sweepUserdata() {
        L->userdata.removeIf([this](Object* object) {
            if (isAlive(object)) return false;
            Userdata* const userdata = static_cast<Userdata*>(object);
            if (needsGcMethod(L, userdata)) {
                userdata->mark = L->mark;
                addDying(L, userdata);
            } else {
                release(L, userdata, sizeof(Userdata) + userdata->size);
            }
            return true;
        });
    }

    void sweepStrings() {
        L->strings.removeIf([this](Object* object) {
            if (isAlive(object)) return false;
            release(L, object, sizeof(String) + static_cast<String*>(object)->length + 1);
            return true;
        });
    }

    void sweepObjects() {
        for (Object** link = &L->objects; *link;) {
            Object* object = *link;
            if (isAlive(object)) {
                link = &object->next;
                continue;
            }
            *link = object->next;
            freeObject(object);
        }
    }

    void freeObject(Object* object) {
        if (object->kind == LUA_TTABLE) {
            freeTable(L, static_cast<Table*>(object));
        } else if (object->kind == kPrototype) {
            freePrototype(L, static_cast<Prototype*>(object));
        } else {
            Closure* closure = static_cast<Closure*>(object);
            release(L, closure, sizeof(Closure) + closure->upvalueCount * sizeof(Value));
        }
    }

    lua_State* L;
    Object* m_withDeadKeys = nullptr;
};

/// Calls a gc method for its effect alone: its errors go to the error handler and no further.
void runGcMethod(lua_State* L, Closure* method, Value value) {
    runProtected(L, L->top, [&] { callMethod(L, method, {value}); });
}

/// Runs the gc methods of the dying, those of the newest tag first. They live on until the next collection, as the method
/// may have stored them.
void finishDying(lua_State* L) {
    for (int tag = L->tagMethodsSize - 1; tag >= 0 && L->dying; --tag) {
        Closure* method = methodOf(L, tag, Event::Gc);
        if (!method) continue;
        for (Object** link = &L->dying; *link;) {
            Userdata* userdata = static_cast<Userdata*>(*link);
            if (userdata->tag != tag) {
                link = &userdata->next;
                continue;
            }
            *link = userdata->next;
            userdata->finished = true;
            L->userdata.add(userdata);
            runGcMethod(L, method, Value::of(userdata));
        }
    }
}

/// While it lives, no hooks run and no further collections.
class Quiet {
public:
    explicit Quiet(lua_State* L) : L(L), m_heldHooks(std::exchange(L->holdsHooks, true)) {
        L->collects = true;
        refreshHooks(L);
    }
    ~Quiet() {
        L->collects = false;
        L->holdsHooks = m_heldHooks;
        refreshHooks(L);
    }

private:
    lua_State* L;
    const bool m_heldHooks;
};

}  // namespace

void collect(lua_State* L) {
    spend(L, stepsFor(L->used));
    const Quiet quiet(L);
    Collector(L).run();
    L->threshold = 2 * L->used;
    if (L->memoryLimit) L->threshold = std::min(L->threshold, L->memoryLimit);
    finishDying(L);
    if (Closure* method = methodOf(L, LUA_TNIL, Event::Gc)) runGcMethod(L, method, Value::nil());
}

void releaseAll(lua_State* L) {
    L->collects = L->holdsHooks = true;
    refreshHooks(L);
    L->userdata.removeIf([L](Object* object) {
        Userdata* const userdata = static_cast<Userdata*>(object);
        if (!needsGcMethod(L, userdata)) return false;
        addDying(L, userdata);
        return true;
    });
    finishDying(L);
    for (int tag = 0; tag < L->tagMethodsSize; ++tag) release(L, L->tagMethods[tag], sizeof(TagMethods));
    release(L, L->tagMethods, std::exchange(L->tagMethodsSize, 0) * sizeof(TagMethods*));
    Collector(L).freeEverything();
    L->strings.release(L);
    L->userdata.release(L);
    release(L, L->references, L->referencesSize * sizeof(Reference));
    while (Hooks* pair = L->hookPairs) {
        L->hookPairs = pair->next;
        release(L, pair, sizeof(Hooks));
    }
}

}  // namespace lua4
