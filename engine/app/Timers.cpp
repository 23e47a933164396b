/*
 * Runs what nodes do over time. A task is referenced by its node and, from waking until a sweep,
 * by the timers as well. New tasks gather in `m_new` and enter the list of their kind at the start
 * of the next step; sleeping or ended ones are only marked and leave in `sweep`. The lists
 * therefore keep their shape while a step walks through them, and a task may end itself or others
 * and start new ones.
 */
#include "engine/app/Timers.h"

#include <algorithm>

namespace engine {

// --- Tasks --------------------------------------------------------------------------------------------------------------

bool Task::init(Node& node, Kind kind) {
    static uint64_t started = 0;
    m_node = &node;
    // A number that only grows; `takeInNew` sorts by it.
    m_order = ++started;
    m_kind = kind;
    if (!node.m_tasks) node.m_tasks = std::make_unique<List>();
    node.m_tasks->push_back(this);
    if (node.isRunning()) wake();
    return true;
}

void Task::wake() {
    m_awake = true;
    m_awakeSince = clock().frame();
    // A task that slept and wakes before the sweep is still in a list; listing it again would step
    // it twice a frame.
    if (m_listed) return;
    m_listed = true;
    timers().m_new.push_back(this);
}

void Task::end() {
    auto& tasks = *m_node->m_tasks;
    const auto at = std::ranges::find(tasks, this, &Ref<Task>::get);
    // Already ended, so a second call does nothing.
    if (at == tasks.end()) return;
    m_awake = false;
    timers().m_sweepNeeded = true;
    // Last, because this may drop the last reference to a task that the timers never listed.
    tasks.erase(at);
}

void Task::wakeAll(const List& tasks) {
    for (const auto& task : tasks) task->wake();
}

void Task::sleepAll(const List& tasks) {
    for (const auto& task : tasks) task->m_awake = false;
    timers().m_sweepNeeded = true;
}

void Task::endAll(List& tasks) {
    sleepAll(tasks);
    // Updates stay in the node's list, asleep, and go on when `wakeAll` is called.
    std::erase_if(tasks, [](const Ref<Task>& task) { return task->m_kind != Kind::Update; });
}

// --- The step of time -----------------------------------------------------------------------------------------------------

Timers& timers() {
    static auto& instance = *new Timers;  // outlives every static reference to a node
    return instance;
}

void Timers::takeInNew() {
    if (m_new.empty()) return;
    for (auto& task : m_new) m_lists[std::size_t(task->m_kind)].push_back(std::move(task));
    m_new.clear();
    const auto order = [](const Ref<Task>& task) { return task->m_order; };
    // If task 3 slept while 5 and 7 ran, it is appended as 5, 7, 3 and sorted back to 3, 5, 7.
    for (auto& list : m_lists)  // those that slept go back to their old turn
        if (!std::ranges::is_sorted(list, {}, order)) std::ranges::sort(list, {}, order);
}

void Timers::step(Seconds time) {
    takeInNew();
    const auto now = clock().frame();
    for (auto& list : m_lists)
        for (auto& task : list)
            if (task->m_awake) task->step(time, task->m_awakeSince == now ? Seconds{} : time);
    sweep();
}

void Timers::sweep() {
    if (!m_sweepNeeded) return;
    m_sweepNeeded = false;
    const auto isOver = [](const Ref<Task>& task) {
        // Lets a later `wake` put the task into `m_new` again; without this it would never be
        // stepped after a sleep.
        if (!task->m_awake) task->m_listed = false;
        return !task->m_awake;
    };
    for (auto& list : m_lists) std::erase_if(list, isOver);
    std::erase_if(m_new, isOver);
}

// --- Updates and named timers of a node -----------------------------------------------------------------------------------

namespace {

class Update : public Task {
public:
    bool init(Node& node) { return Task::init(node, Kind::Update); }
    void step(Seconds frame, Seconds) override { node().update(frame); }
};

class NamedTimer : public Task {
public:
    bool init(Node& node, std::string_view name, Seconds interval, bool repeats, std::function<void(Seconds)> fn) {
        m_name = name;
        m_interval = interval.count();
        m_repeats = repeats;
        m_fn = std::move(fn);
        return Task::init(node, Kind::Timer);
    }

    const std::string& name() const { return m_name; }

    void step(Seconds, Seconds own) override {
        m_waited += own.count();
        m_sinceCall += own.count();
        // The small allowance makes up for rounding, which could otherwise delay a call by a whole
        // frame.
        if (m_waited + kTimeRounding < m_interval) return;
        // The surplus is carried over, so the rhythm does not drift: at an interval of 0.5 s and
        // frames of 0.2 s, the third frame calls with 0.6 s and leaves 0.1 s, and the fifth calls
        // with 0.4 s. There is at most one call per step; after a long frame the rest is caught up
        // in the following ones. An interval of zero calls in every step.
        m_waited = m_interval > 0 ? m_waited - m_interval : 0;
        const Seconds time(float(std::exchange(m_sinceCall, 0)));
        if (!m_repeats) end();  // first: the function may use the name again
        // The timer may be cancelled in here: the timers' reference keeps it, and the function
        // that is running, until the sweep.
        if (m_fn) m_fn(time);
    }

private:
    std::string m_name;
    std::function<void(Seconds)> m_fn;
    double m_interval = 0, m_waited = 0, m_sinceCall = 0;
    bool m_repeats = false;
};

}  // namespace

template <class Matches>
static Task* findTask(const std::vector<Ref<Task>>* tasks, const Matches& matches) {
    // A node has no list until its first task is made.
    if (!tasks) return nullptr;
    const auto at = std::ranges::find_if(*tasks, matches);
    return at == tasks->end() ? nullptr : at->get();
}

void Node::setUpdating(bool updating) {
    Task* const update = findTask(m_tasks.get(), [](const Task* task) { return task->kind() == Task::Kind::Update; });
    if (updating && !update) make<Update>(*this);
    if (!updating && update) update->end();
}

void Node::every(std::string_view name, Seconds interval, std::function<void(Seconds)> fn) {
    // A name stands for one timer per node, so starting it again replaces the old one and its
    // waiting time.
    cancel(name);
    make<NamedTimer>(*this, name, interval, true, std::move(fn));
}

void Node::once(std::string_view name, Seconds delay, std::function<void()> fn) {
    cancel(name);
    make<NamedTimer>(*this, name, delay, false, [fn = std::move(fn)](Seconds) {
        if (fn) fn();
    });
}

void Node::cancel(std::string_view name) {
    Task* const timer = findTask(m_tasks.get(), [name](const Task* task) {
        const auto* named = dynamic_cast<const NamedTimer*>(task);
        return named && named->name() == name;
    });
    if (timer) timer->end();
}

}  // namespace engine
