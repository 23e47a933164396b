#pragma once

#include <chrono>
#include <string>

struct lua_Debug;
struct lua_State;

/// Watches one call of a script for as long as it lives; there is one at a time. The time that counts is the processor's for
/// this thread, so a busy machine fails no script; while the program's clock is held, none passes.
class Budget {
public:
    static constexpr std::chrono::milliseconds kLongestCall{250};  ///< whatever the limits say

    struct Limits {
        int lines = 0;
        std::chrono::milliseconds time = kLongestCall;
    };

    /// Sets the hooks and the error handler of a new interpreter. They do nothing while there is no budget.
    static void Watch(lua_State*);

    explicit Budget(Limits);
    Budget(const Budget&) = delete;
    ~Budget();

    bool IsSpent() const { return m_spent; }
    const std::string& Error() const { return m_error; }  ///< where it ran out, else the script's last error; or empty

private:
    static void OnLine(lua_State*, lua_Debug*);
    static void OnCall(lua_State*, lua_Debug*);
    static int OnError(lua_State*);

    bool IsTimeUp();
    [[noreturn]] void Fail(lua_State*, const char* what);

    static inline Budget* ms_hookOwner = nullptr;

    int m_LinesLeft;
    std::chrono::steady_clock::time_point m_began;     ///< by the program's clock
    std::chrono::nanoseconds m_deadline;               ///< in the thread's time
    std::chrono::steady_clock::time_point m_earliest;  ///< at which that can have come
    bool m_spent = false;
    std::string m_error;
};
