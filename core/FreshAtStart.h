#pragma once

#include <functional>
#include <memory>

/// What a piece of state is about. Each end includes those before it.
enum class EndOf {
    Server,     ///< the session with a game server: it was cut, the player goes on at another one, or leaves
    Character,  ///< the player leaves the game
    Run,        ///< of the core, which each start-up begins anew
};

/// Names state of the core that is made anew when what it is about ends, so that nobody has to keep a list of it:
///
///     static PendingMove l_move;
///     static const FreshAtStart l_fresh(l_move, NpcSet);                 // lasts as long as the core runs
///     static const FreshAtStart l_ofServer(EndOf::Server, l_questions);
///
/// The objects are destroyed and value-initialised where they lie, in no particular order: their constructors and destructors
/// leave all other state alone. A start value other than 0 belongs into a struct, as its member's default.
class FreshAtStart {
public:
    template <class... State>
    explicit FreshAtStart(State&... state) : FreshAtStart(EndOf::Run, state...) {}

    template <class... State>
    explicit FreshAtStart(EndOf end, State&... state) {
        Add(end, [&state...] { ((std::destroy_at(&state), ::new (static_cast<void*>(&state)) State()), ...); });
    }

private:
    static void Add(EndOf end, std::function<void()> renew);
};

/// With EndOf::Run the first step of the start-up.
void StartStateAfresh(EndOf end);
