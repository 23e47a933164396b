#include "assistant/script/Budget.h"

#include "base/common/Formatter.h"
#include "engine/app/Clock.h"
#include "lua4/luadebug.h"

#include <algorithm>
#include <ctime>

using namespace std::chrono;

static nanoseconds ThreadTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return seconds(time.tv_sec) + nanoseconds(time.tv_nsec);
}

void Budget::Watch(lua_State* L) {
    lua_setlinehook(L, OnLine);
    lua_setcallhook(L, OnCall);
    lua_register(L, LUA_ERRORMESSAGE, OnError);
}

Budget::Budget(Limits limits) : m_LinesLeft(limits.lines), m_began(engine::clock().steady()) {
    const milliseconds time = std::min(limits.time, kLongestCall);
    m_earliest = steady_clock::now() + time;
    m_deadline = ThreadTime() + time;
    ms_hookOwner = this;
}

Budget::~Budget() { ms_hookOwner = nullptr; }

/// The thread's time costs a call of the system. It cannot run faster than the wall's, which is cheap to read.
bool Budget::IsTimeUp() {
    const auto now = steady_clock::now();
    if (now < m_earliest) return false;
    const nanoseconds left = m_deadline - ThreadTime();
    m_earliest = now + left;
    return left < nanoseconds::zero() && engine::clock().steady() > m_began;
}

/// The innermost line of script that is running.
static std::string Whereabouts(lua_State* L) {
    lua_Debug call{};
    for (int level = 0; lua_getstack(L, level, &call) && lua_getinfo(L, "Snl", &call); level++)
        if (call.currentline > 0)
            return t_sprintf("%.80s:%d %.48s", call.short_src, call.currentline, call.name ? call.name : "unknown");
    return "unknown:0 unknown";
}

// The error passes the handler by, for a script may have set its own, which no hook would watch from inside a hook. A script
// that catches the error meets it again at its next line, call or return.
void Budget::Fail(lua_State* L, const char* what) {
    if (!std::exchange(m_spent, true))
        m_error = std::string("Auto Lua ") + what + " budget exceeded at " + Whereabouts(L);
    lua_error(L, nullptr);
}

// A single operator on a huge string takes milliseconds, so every line looks at the clock.
void Budget::OnLine(lua_State* L, lua_Debug*) {
    Budget* const budget = ms_hookOwner;
    if (!budget) return;
    if (budget->m_spent || budget->m_LinesLeft-- == 0) budget->Fail(L, "line");
    if (budget->IsTimeUp()) budget->Fail(L, "time");
}

// Also along a long line that calls nothing.
void Budget::OnCall(lua_State* L, lua_Debug*) {
    if (Budget* const budget = ms_hookOwner; budget && (budget->m_spent || budget->IsTimeUp())) budget->Fail(L, "time");
}

int Budget::OnError(lua_State* L) {
    const char* const text = lua_tostring(L, 1);
    if (ms_hookOwner) ms_hookOwner->m_error = text && *text ? text : "Auto Lua runtime error";
    return 0;
}
