#pragma once

#include <functional>
#include <memory>

/// Names state of the core that each start-up makes anew, so that nobody has to keep a list of it:
///
///     static PendingMove l_move;
///     static const FreshAtStart l_fresh(l_move, NpcSet);
///
/// The objects are destroyed and value-initialised where they lie, in no particular order: their constructors and destructors
/// leave all other state alone. A start value other than 0 belongs into a struct, as its member's default.
class FreshAtStart {
public:
    template <class... State>
    explicit FreshAtStart(State&... state) {
        Add([&state...] { ((std::destroy_at(&state), ::new (static_cast<void*>(&state)) State()), ...); });
    }

private:
    static void Add(std::function<void()> renew);
};

/// The first step of the start-up.
void StartStateAfresh();
