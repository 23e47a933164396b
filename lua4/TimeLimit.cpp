#include "lua4/TimeLimit.h"

#include "lua4/Calls.h"

#include <ctime>

namespace lua4 {

static int64_t nanoseconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return time.tv_sec * int64_t{1'000'000'000} + time.tv_nsec;
}

void beginCall(lua_State* L) {
    L->stepsLeft = kStepsBetweenLooks;
    L->deadline = L->nextCheck = 0;
    L->isOutOfTime = false;
}

/// The processor's time for this thread costs a call of the system. It cannot run faster than the wall's, whose coarse form
/// is cheap to read. Calls that end within a tick of that one never ask for the other.
void lookAtClock(lua_State* L) {
    L->stepsLeft = kStepsBetweenLooks;
    if (L->timeLimit == 0 || L->protectedDepth == 0) return;  // what the host itself does cannot fail
    if (!L->isOutOfTime) {
        const int64_t now = nanoseconds(CLOCK_MONOTONIC_COARSE);
        if (L->nextCheck == 0) L->nextCheck = now + 1;
        if (now < L->nextCheck) return;
        const int64_t worked = nanoseconds(CLOCK_THREAD_CPUTIME_ID);
        if (L->deadline == 0) L->deadline = worked + L->timeLimit;
        L->nextCheck = now + L->deadline - worked;
        if (worked < L->deadline) return;
        L->isOutOfTime = true;
    }
    L->stepsLeft = 0;  // a function of the host may have caught this: the next step ends the script again
    unwind(L, LUA_ERRTIME);
}

}  // namespace lua4

void lua_settimelimit(lua_State* L, int milliseconds) { L->timeLimit = int64_t{1'000'000} * milliseconds; }

int64_t lua_worktime() { return lua4::nanoseconds(CLOCK_THREAD_CPUTIME_ID); }

void lua_addtime(lua_State* L, int64_t nanoseconds) {
    if (L->deadline != 0) L->deadline += nanoseconds;
}
