#pragma once

#include "engine/app/Clock.h"
#include "engine/node/Callback.h"
#include "engine/node/Node.h"
#include "engine/node/Object.h"
#include "engine/node/Types.h"

#include <array>
#include <vector>

namespace engine {

constexpr double kTimeRounding = 1e-6;  ///< seconds: ten steps of 100 ms make a second

/// What a node does over time: an action, its `update`, or a named timer. It sleeps while the node is not running.
class Task : public Object {
public:
    enum class Kind : uint8_t { Action, Update, Timer };  // in the order of a frame

    bool init(Node& node, Kind kind);
    Kind kind() const { return m_kind; }
    bool isAwake() const { return m_awake; }
    void end();  ///< for good; may be called while it runs

    /// `frame` is the time since the last frame, `own` what of it has passed since the task was started.
    virtual void step(Seconds frame, Seconds own) = 0;

protected:
    Node& node() const { return *m_node; }  ///< valid while awake

private:
    friend class Node;
    friend class Timers;
    using List = std::vector<Ref<Task>>;
    static void wakeAll(const List&);
    static void sleepAll(const List&);
    static void endAll(List&);  ///< all but the updates, which belong to the node as its size does
    void wake();

    Node* m_node = nullptr;
    uint64_t m_order = 0;
    Clock::Steady m_awakeSince;
    Kind m_kind = Kind::Action;
    bool m_awake = false, m_listed = false;
};

/// All that goes on over time in the running scene.
class Timers {
public:
    void step(Seconds time);  ///< actions, updates, timers, each in the order in which they were started
    void sweep();             ///< forgets what has ended or sleeps; before the bin is emptied

private:
    friend class Task;
    void takeInNew();

    std::array<std::vector<Ref<Task>>, 3> m_lists;
    std::vector<Ref<Task>> m_new;  // take part from the next step on
    bool m_sweepNeeded = false;
};
Timers& timers();

}  // namespace engine
