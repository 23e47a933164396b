#pragma once

#include "engine/draw/Texture.h"
#include "engine/node/Types.h"

#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace engine {

/// A value that says what a node shall do over time. `Node::run` copies it, so one may be kept and run on many nodes.
class Action {
public:
    struct Step;  // what one kind of action does; a private matter of Action.cpp

    explicit Action(std::shared_ptr<const Step> step) : m_step(std::move(step)) {}
    const Step& step() const { return *m_step; }

private:
    std::shared_ptr<const Step> m_step;
};

Action moveTo(Seconds time, Vec2 position);
Action fadeTo(Seconds time, uint8_t opacity);
Action fadeOut(Seconds time);
Action tintBy(Seconds time, int red, int green, int blue);  ///< signed, cut at 0 and 255
Action delay(Seconds time);
Action call(std::function<void()> fn);
/// Shows frames one after the other, 0 loops for ever; null frames are left out. At the end the last frame stays, or with
/// `restore` the picture from before returns. A size set by hand is kept.
Action animate(std::span<const Frame> frames, Seconds timeOfAFrame, int loops = 1, bool restore = false);

Action sequence(std::vector<Action> actions);

// Nothing calls these yet.
Action moveBy(Seconds time, Vec2 way);
Action scaleTo(Seconds time, float x, float y);
inline Action scaleTo(Seconds time, float scale) { return scaleTo(time, scale, scale); }
Action repeat(const Action& action, int times);
Action forever(const Action& action);

}  // namespace engine
