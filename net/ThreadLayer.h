#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

struct CCriticalSection : std::mutex {
    using Owner = std::lock_guard<std::mutex>;  ///< holds the section as long as it lives
};

/// Base of objects that own a thread. `Run` is the thread's work; the deriving class starts it, tells it to stop and joins it
/// before its own members go.
class CThread {
public:
    virtual ~CThread() = default;
    virtual void Run() = 0;

protected:
    std::thread m_thread;
};

/// Nothing calls this yet: a signal on which threads wait. Any thread may set it.
class CEvent {
public:
    /// With `manualReset` the event stays set until `Reset`, else one wait takes it.
    explicit CEvent(bool manualReset, bool initialState = false) : m_manualReset(manualReset), m_set(initialState) {}

    bool CreateEvent();  ///< before it the operations below do nothing and answer false
    bool Set();
    bool Reset();
    bool Wait(int milliseconds);  ///< -1: as long as it takes; false: it was not set in time

private:
    const bool m_manualReset;
    bool m_created = false;
    bool m_set;
    std::mutex m_mutex;
    std::condition_variable m_changed;
};
