#include "engine/node/Action.h"

#include "engine/app/Timers.h"
#include "engine/node/Sprite.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace engine {

namespace {

/// One action at work on one node. It may be started again when it has ended.
class Play {
public:
    virtual ~Play() = default;
    virtual void start(Node&) = 0;
    /// Goes on by `time` seconds. When that ends the action, the answer is what is left of them.
    virtual std::optional<double> advance(Node&, double time, const Task& task) = 0;
};

}  // namespace

struct Action::Step {
    virtual ~Step() = default;
    virtual std::unique_ptr<Play> play() const = 0;  ///< valid as long as the step
};

namespace {

class RunningAction : public Task {
public:
    bool init(Node& node, const Action& action) {
        m_action = action;
        m_play = action.step().play();
        m_play->start(node);
        return Task::init(node, Kind::Action);
    }
    void step(Seconds, Seconds own) override {
        if (m_play->advance(node(), own.count(), *this)) end();
    }

private:
    std::optional<Action> m_action;  // keeps the steps that are played
    std::unique_ptr<Play> m_play;
};

}  // namespace

void Node::run(const Action& action) { make<RunningAction>(*this, action); }

void Node::stopActions() {
    if (!m_tasks) return;
    for (const auto& task : Tasks(*m_tasks))
        if (task->kind() == Task::Kind::Action) task->end();
}

// --- Changes over a time --------------------------------------------------------------------------------------------------

namespace {

/// Shows a node as it is when a share of the time has passed, 0 to 1.
using Show = std::function<void(Node&, float share)>;

struct Change : Action::Step {
    Change(Seconds time, std::function<Show(const Node&)> begin) : time(time.count()), begin(std::move(begin)) {}
    std::unique_ptr<Play> play() const override;

    double time;
    std::function<Show(const Node&)> begin;
};

class ChangePlay : public Play {
public:
    explicit ChangePlay(const Change& change) : m_change(change) {}

    void start(Node& node) override {
        m_passed = 0;
        m_show = m_change.begin(node);
    }
    std::optional<double> advance(Node& node, double time, const Task&) override {
        m_passed += time;
        const bool over = m_passed + kTimeRounding >= m_change.time;
        m_show(node, over ? 1 : float(m_passed / m_change.time));
        if (!over) return {};
        return std::max(0., m_passed - m_change.time);
    }

private:
    const Change& m_change;
    double m_passed = 0;
    Show m_show;
};

std::unique_ptr<Play> Change::play() const { return std::make_unique<ChangePlay>(*this); }

Action change(Seconds time, std::function<Show(const Node&)> begin) {
    return Action(std::make_shared<Change>(time, std::move(begin)));
}

Vec2 between(Vec2 from, Vec2 to, float share) {
    return {std::lerp(from.x, to.x, share), std::lerp(from.y, to.y, share)};
}

uint8_t toByte(float value) { return uint8_t(std::lround(std::clamp(value, 0.f, 255.f))); }

}  // namespace

Action moveTo(Seconds time, Vec2 position) {
    return change(time, [position](const Node& start) -> Show {
        return [position, from = start.position()](Node& node, float share) {
            node.setPosition(between(from, position, share));
        };
    });
}

Action fadeTo(Seconds time, uint8_t opacity) {
    return change(time, [opacity](const Node& start) -> Show {
        return [opacity, from = start.opacity()](Node& node, float share) {
            node.setOpacity(toByte(std::lerp(float(from), float(opacity), share)));
        };
    });
}

Action fadeOut(Seconds time) { return fadeTo(time, 0); }

Action tintBy(Seconds time, int red, int green, int blue) {
    return change(time, [=](const Node& start) -> Show {
        return [=, from = start.color()](Node& node, float share) {
            node.setColor({toByte(float(from.r) + float(red) * share), toByte(float(from.g) + float(green) * share),
                           toByte(float(from.b) + float(blue) * share)});
        };
    });
}

Action delay(Seconds time) {
    return change(time, [](const Node&) -> Show { return [](Node&, float) {}; });
}

Action call(std::function<void()> fn) {
    return change(0s, [fn = std::move(fn)](const Node&) -> Show {
        return [fn](Node&, float) {
            if (fn) fn();
        };
    });
}

// --- Pictures one after the other -----------------------------------------------------------------------------------------

namespace {

struct Animation : Action::Step {
    std::unique_ptr<Play> play() const override;

    std::vector<Frame> frames;
    double frameTime = 0;
    int loops = 1;  // 0: for ever
    bool restore = false;
};

class AnimationPlay : public Play {
public:
    explicit AnimationPlay(const Animation& animation) : m_animation(animation) {}

    void start(Node& node) override {
        m_passed = 0;
        m_shown = -1;
        auto* const sprite = dynamic_cast<Sprite*>(&node);
        if (!sprite || m_animation.frames.empty()) return;
        m_before = sprite->frame();
        show(*sprite, 0);
    }

    std::optional<double> advance(Node& node, double time, const Task&) override {
        auto* const sprite = dynamic_cast<Sprite*>(&node);
        if (!sprite || m_animation.frames.empty()) return time;
        const auto count = int64_t(m_animation.frames.size());
        m_passed += time;
        const int64_t step = m_animation.frameTime > 0 ? int64_t((m_passed + kTimeRounding) / m_animation.frameTime)
                                                       : std::numeric_limits<int64_t>::max();
        if (m_animation.loops == 0 || step < count * m_animation.loops) {
            show(*sprite, int(step % count));
            return {};
        }
        show(*sprite, int(count - 1));
        if (m_animation.restore) sprite->animateFrame(m_before);
        return std::max(0., m_passed - m_animation.frameTime * double(count * m_animation.loops));
    }

private:
    void show(Sprite& sprite, int index) {
        if (index == m_shown) return;
        m_shown = index;
        sprite.animateFrame(m_animation.frames[std::size_t(index)]);
    }

    const Animation& m_animation;
    double m_passed = 0;
    int m_shown = -1;
    Frame m_before;
};

std::unique_ptr<Play> Animation::play() const { return std::make_unique<AnimationPlay>(*this); }

}  // namespace

Action animate(std::span<const Frame> frames, Seconds timeOfAFrame, int loops, bool restore) {
    auto animation = std::make_shared<Animation>();
    std::ranges::copy_if(frames, std::back_inserter(animation->frames),
                         [](const Frame& frame) { return frame.texture; });
    animation->frameTime = timeOfAFrame.count();
    animation->loops = loops;
    animation->restore = restore;
    return Action(animation);
}

// --- Joining --------------------------------------------------------------------------------------------------------------

namespace {

struct Sequence : Action::Step {
    explicit Sequence(std::vector<Action> actions) : actions(std::move(actions)) {}
    std::unique_ptr<Play> play() const override;

    std::vector<Action> actions;
};

class SequencePlay : public Play {
public:
    explicit SequencePlay(const Sequence& sequence) {
        for (const Action& action : sequence.actions) m_parts.push_back(action.step().play());
    }
    void start(Node& node) override {
        m_at = 0;
        if (!m_parts.empty()) m_parts.front()->start(node);
    }
    std::optional<double> advance(Node& node, double time, const Task& task) override {
        while (m_at < m_parts.size()) {
            const auto left = m_parts[m_at]->advance(node, time, task);
            if (!left || !task.isAwake()) return {};
            time = *left;
            if (++m_at < m_parts.size()) m_parts[m_at]->start(node);
        }
        return time;
    }

private:
    std::vector<std::unique_ptr<Play>> m_parts;
    std::size_t m_at = 0;
};

std::unique_ptr<Play> Sequence::play() const { return std::make_unique<SequencePlay>(*this); }

}  // namespace

Action sequence(std::vector<Action> actions) { return Action(std::make_shared<Sequence>(std::move(actions))); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool Node::hasActions() const {
    return m_tasks &&
           std::ranges::any_of(*m_tasks, [](const Task* task) { return task->kind() == Task::Kind::Action; });
}

Action moveBy(Seconds time, Vec2 way) {
    return change(time, [way](const Node& start) -> Show {
        return [way, from = start.position(), shown = start.position()](Node& node, float share) mutable {
            from += node.position() - shown;  // others may move it too
            shown = between(from, from + way, share);
            node.setPosition(shown);
        };
    });
}

Action scaleTo(Seconds time, float x, float y) {
    return change(time, [to = Vec2{x, y}](const Node& start) -> Show {
        return [to, from = Vec2{start.scaleX(), start.scaleY()}](Node& node, float share) {
            const Vec2 scale = between(from, to, share);
            node.setScale(scale.x, scale.y);
        };
    });
}

namespace {

struct Repetition : Action::Step {
    Repetition(const Action& action, int times) : action(action), times(times) {}
    std::unique_ptr<Play> play() const override;

    Action action;
    int times;
};

constexpr int kForever = -1;

class RepetitionPlay : public Play {
public:
    explicit RepetitionPlay(const Repetition& repetition)
        : m_part(repetition.action.step().play()), m_times(repetition.times) {}

    void start(Node& node) override {
        m_done = 0;
        m_part->start(node);
    }
    std::optional<double> advance(Node& node, double time, const Task& task) override {
        while (m_times == kForever || m_done < m_times) {
            const auto left = m_part->advance(node, time, task);
            if (!left || !task.isAwake()) return {};
            if (m_times != kForever && ++m_done == m_times) return left;
            m_part->start(node);
            if (m_times == kForever && *left == time) return {};  // what takes no time comes once a frame
            time = *left;
        }
        return time;
    }

private:
    std::unique_ptr<Play> m_part;
    int m_times, m_done = 0;
};

std::unique_ptr<Play> Repetition::play() const { return std::make_unique<RepetitionPlay>(*this); }

}  // namespace

Action repeat(const Action& action, int times) {
    return Action(std::make_shared<Repetition>(action, std::max(times, 0)));
}
Action forever(const Action& action) { return Action(std::make_shared<Repetition>(action, kForever)); }

}  // namespace engine
