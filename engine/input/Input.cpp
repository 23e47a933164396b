/*
 * Decides which nodes hear touches, wheel and keys. A new finger is offered to the nodes from
 * front to back, and those that accept are noted as its claims; later movements and the end go to
 * these claims alone. Views around a claimer may watch the finger and take it over, which cancels
 * it for the others. Handlers can hide, remove or change nodes between two events, so claims and
 * watchers are weak and are checked again before they are told. Wheel and keys use the same order
 * but leave no claims.
 */
#include "engine/input/Input.h"

#include "engine/app/App.h"
#include "engine/input/TextInput.h"
#include "engine/node/NodeParts.h"

#include <algorithm>
#include <ranges>

namespace engine {

static constexpr int kProbe = -1;  // the finger that only asks who would get a touch

// --- Who is asked -------------------------------------------------------------------------------------------------------

void Input::collect(Node& node, const Vec2* point, std::vector<Node*>& found) {
    // A branch with `m_receivers` at 0 is skipped whole, which spares the walk through parts of
    // the tree where nobody listens.
    if (!node.m_visible || node.m_receivers == 0) return;
    // Clipping shuts out the children only. The node itself is still listed, without a hit test,
    // so its handler has to judge the point.
    if (!point || !node.clipsAway(*point))
        for (Node* child : node.hearingChildren() | std::views::reverse) collect(*child, point, found);
    if (node.hears()) found.push_back(&node);
}

/// Front to back; a node's whole branch comes before the node itself. Without a point all that are shown.
std::vector<Node*> Input::receivers(const Vec2* point) const {
    std::vector<Node*> found;
    for (Node* root : m_roots | std::views::reverse)
        if (root) collect(*root, point, found);
    return found;
}

void Input::ask(Finger& finger) {
    // These nodes wait until everybody has been asked. If a node further back swallows the touch,
    // the return above leaves them out, even those in front of it.
    std::vector<Node*> together;
    for (Node* node : receivers(&finger.touch.point)) {
        if (askListener(finger, *node) || askItself(finger, *node)) return;
        if (node->m_touchMode == TouchMode::All) together.push_back(node);
    }
    for (Node* node : together) {
        // Handlers called since the list was made may have hidden the node or changed its mode.
        if (!node->isShown() || node->m_touchMode != TouchMode::All) continue;
        finger.claims.push_back({node, Claim::AllAtOnce});
        node->touchesBegan({&finger.touch, 1});
    }
}

/// This and the next answer whether the touch was swallowed.
bool Input::askListener(Finger& finger, Node& node) {
    const auto listener = node.m_handlers ? node.m_handlers->touch : nullptr;
    if (!listener || !listener->began || !node.isShown() || !listener->began(finger.touch)) return false;
    // A claim is noted even if the touch is not swallowed: the listener then follows the finger
    // while nodes further back are asked too.
    finger.claims.push_back({&node, Claim::Listener});
    watch(finger, node);
    return listener->swallow;
}

bool Input::askItself(Finger& finger, Node& node) {
    if (node.m_touchMode != TouchMode::OneByOne || !node.isShown()) return false;
    // A view that watches a touch from within, which was claimed but not swallowed, has it already.
    if (std::ranges::find(finger.watchers, &node, &Weak<Node>::get) != finger.watchers.end())
        return node.swallowsTouch();
    if (!node.touchBegan(finger.touch)) return false;
    finger.claims.push_back({&node, Claim::Itself});
    watch(finger, node);
    return node.swallowsTouch();
}

// Climbs from the claimer's parent and adds the views that watch, innermost first, up to one that
// does not hand touches up. A probe is not shown to them.
void Input::watch(Finger& finger, Node& claimer) {
    if (!claimer.handsTouchUp() || finger.touch.id == kProbe) return;
    const auto first = finger.watchers.size();
    for (Node* view = claimer.m_parent; view; view = view->m_parent) {
        if (!view->watchesTouches()) continue;
        // An earlier claimer's climb has already been through here and dealt with the views above.
        if (std::ranges::find(finger.watchers, view, &Weak<Node>::get) != finger.watchers.end()) break;
        finger.watchers.push_back(view);
        if (!view->handsTouchUp()) break;
    }
    // All are gathered before the first is told, so a handler that rearranges the tree cannot
    // disturb the climb. Starting at `first` leaves out those told for an earlier claimer.
    for (auto i = first; i < finger.watchers.size(); ++i)
        if (Node* view = finger.watchers[i]) view->watchBegan(finger.touch, &claimer);
}

// --- Following a finger -------------------------------------------------------------------------------------------------

Input::Finger* Input::find(int id) const {
    const auto at = std::ranges::find_if(m_fingers, [id](const auto& finger) { return finger->touch.id == id; });
    return at == m_fingers.end() ? nullptr : at->get();
}

Input::Finger& Input::put(int id, Vec2 point) {
    finish(id, Phase::Cancelled);  // its end was lost
    // Each finger has its own allocation, so this reference outlasts growth of the vector when a
    // handler puts down another finger.
    Finger& finger = *m_fingers.emplace_back(std::make_unique<Finger>());
    finger.touch = {id, point, point, point};
    return finger;
}

void Input::touchBegan(int id, Vec2 point) {
    Finger& finger = put(id, point);
    if (TextInput* text = textInput()) text->touchBegan(finger.touch);
    ask(finger);
    takenOver(finger);  // by a view that this finger stops
}

void Input::touchMoved(int id, Vec2 point) {
    Finger* const finger = find(id);
    if (!finger) return;
    finger->touch.previous = std::exchange(finger->touch.point, point);
    // A view that takes over has just had this movement through `watchMoved`, so it is not told
    // twice. From the next movement on `takenOver` answers false, and `tell` reaches the view as
    // the sole claim.
    if (!takenOver(*finger)) tell(*finger, Phase::Moved);
}

void Input::touchEnded(int id) { finish(id, Phase::Ended); }
void Input::touchCancelled(int id) { finish(id, Phase::Cancelled); }
void Input::cancelAll() {
    while (!m_fingers.empty()) finish(m_fingers.back()->touch.id, Phase::Cancelled);
}

void Input::finish(int id, Phase phase) {
    const auto at = std::ranges::find_if(m_fingers, [id](const auto& finger) { return finger->touch.id == id; });
    if (at == m_fingers.end()) return;
    // The finger leaves the list before any handler runs, so a handler that ends or cancels the
    // same id finds nothing. The local pointer keeps it alive to the end of this function.
    const auto finger = std::move(*at);
    m_fingers.erase(at);
    finger->touch.previous = finger->touch.point;
    tell(*finger, phase);
    // Watchers get `watchEnded` for a cancelled finger too, and so does the one that took over, in
    // addition to its call as claimer.
    for (const auto& watcher : finger->watchers)
        if (watcher && watcher->isRunning()) watcher->watchEnded(finger->touch);
}

/// Answers whether a view around the claimers took the touch with this movement.
bool Input::takenOver(Finger& finger) {
    // One claimer that does not hand its touch up is enough to keep the finger from all watchers.
    const auto keepsIt = [](const Claim& claim) { return claim.node && !claim.node->handsTouchUp(); };
    if (finger.takenOver || std::ranges::any_of(finger.claims, keepsIt)) return false;
    for (const auto& watcher : finger.watchers) {
        Node* const view = watcher;
        if (!view || !view->isShown() || !view->watchesTouches() || !view->watchMoved(finger.touch)) continue;
        finger.takenOver = true;
        // The old claimers must hear of the cancelling before the list is replaced, or they would
        // wait for an end that never comes.
        tell(finger, Phase::Cancelled);
        finger.claims = {{view, Claim::Itself}};
        return true;
    }
    return false;
}

void Input::tell(Finger& finger, Phase phase) {
    for (Claim& claim : finger.claims) {
        Node* const node = claim.node;
        if (!node || !node->isRunning()) {
            claim.node = nullptr;  // what was removed hears nothing, also when it comes back
            continue;
        }
        const auto mode = claim.by == Claim::AllAtOnce ? TouchMode::All : TouchMode::OneByOne;
        // A listener hears whatever the mode is. The other claims hold only while the node is
        // still in the mode in which it claimed.
        const bool takesTouches = claim.by == Claim::Listener || node->m_touchMode == mode;
        if (takesTouches && node->isShown()) {
            tell(*node, claim.by, phase, finger.touch);
        } else {
            // A node hidden or switched since gets one cancellation in place of the event, even of
            // an end, and then nothing more, also if it is shown again.
            claim.node = nullptr;
            tell(*node, claim.by, Phase::Cancelled, finger.touch);
        }
    }
}

void Input::tell(Node& node, Claim::By by, Phase phase, const Touch& touch) {
    if (by == Claim::Listener) {
        // Looked up anew for each event: a listener set since the beginning gets the rest of the
        // touch, and after a removal nobody does.
        const auto listener = node.m_handlers->touch;
        if (!listener) return;
        const auto& handler = phase == Phase::Moved   ? listener->moved
                              : phase == Phase::Ended ? listener->ended
                                                      : listener->cancelled;
        if (handler) handler(touch);
        return;
    }
    // Nodes that take all touches at once still get a list of one here, since each finger is
    // reported by itself.
    const bool together = by == Claim::AllAtOnce;
    switch (phase) {
        case Phase::Moved: return together ? node.touchesMoved({&touch, 1}) : node.touchMoved(touch);
        case Phase::Ended: return together ? node.touchesEnded({&touch, 1}) : node.touchEnded(touch);
        case Phase::Cancelled: return together ? node.touchesCancelled({&touch, 1}) : node.touchCancelled(touch);
    }
}

std::vector<Node*> Input::claimers(int id) const {
    std::vector<Node*> nodes;
    if (const Finger* finger = find(id))
        for (const Claim& claim : finger->claims)
            if (claim.node) nodes.push_back(claim.node);
    return nodes;
}

Node* Input::whoGets(Vec2 point) {
    // The real handlers run for the probe and may have effects. The claimers are read before the
    // cancelling, which discards the finger. The first is returned even if it did not swallow the
    // touch.
    ask(put(kProbe, point));
    const auto nodes = claimers(kProbe);
    touchCancelled(kProbe);
    return nodes.empty() ? nullptr : nodes.front();
}

// --- Wheel and keys -----------------------------------------------------------------------------------------------------

void Input::wheel(const Wheel& wheel) {
    for (Node* node : receivers(&wheel.point)) {
        // Touch handlers judge the point themselves, but for the wheel the hit test is made here.
        // A handler that answers false passes the wheel on to the next node.
        if (!node->m_handlers || !node->m_handlers->wheel || !node->isShown() || !node->hit(wheel.point)) continue;
        if (node->m_handlers->wheel(wheel)) return;
    }
}

/// A key is lifted where it was pressed, whatever has opened or closed since.
void Input::key(const KeyEvent& event) {
    TextInput* const text = textInput();
    // This is the bitset's proxy, not a bool: assigning to it below writes the bit. The key's
    // value must be below 256, as `[]` does not check.
    auto isHeld = m_heldKeys[std::size_t(event.key)];
    // Must be read before the bit changes. A key pressed without a text input sets it, so its
    // release goes to the nodes even if an input has opened since. One pressed into an input that
    // has closed leaves it at 0, and its release is heard by nobody.
    const bool isForNodes = event.down ? !text : isHeld;
    isHeld = event.down && isForNodes;
    if (!isForNodes) return text ? text->key(event) : void();
    for (Node* node : receivers(nullptr))
        if (node->m_handlers && node->m_handlers->key && node->isShown() && node->m_handlers->key(event)) return;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Vec2 Touch::viewPoint() const { return {point.x, screen().size.height - point.y}; }

}  // namespace engine
