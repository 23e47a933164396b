#pragma once

#include "engine/input/Touch.h"
#include "engine/node/Node.h"

#include <array>
#include <bitset>
#include <memory>
#include <vector>

namespace engine {

/// Finds out who gets touches, wheel and keys, and follows each finger to its end.
class Input {
public:
    /// The trees that are shown, the front-most last; null is none. The frame loop keeps them alive.
    void setRoots(std::array<Node*, 2> roots) { m_roots = roots; }

    void touchBegan(int id, Vec2 point);
    void touchMoved(int id, Vec2 point);
    void touchEnded(int id);
    void cancelAll();

    void wheel(const Wheel&);
    void key(const KeyEvent&);

    // For tests.
    void touchCancelled(int id);
    std::vector<Node*> claimers(int id) const;  ///< who has this finger, the front-most first
    Node* whoGets(Vec2 point);                  ///< puts a finger there and takes it away again

private:
    struct Claim {
        Weak<Node> node;
        enum By : uint8_t { Listener, Itself, AllAtOnce } by;
    };
    struct Finger {
        Touch touch;
        std::vector<Claim> claims;
        std::vector<Weak<Node>> watchers;  // views around the claimers, innermost first
        bool takenOver = false;            // by one of the watchers
    };
    enum class Phase : uint8_t { Moved, Ended, Cancelled };

    static void collect(Node& node, const Vec2* point, std::vector<Node*>& found);
    std::vector<Node*> receivers(const Vec2* point) const;
    Finger& put(int id, Vec2 point);
    void ask(Finger& finger);
    bool askListener(Finger& finger, Node& node);
    bool askItself(Finger& finger, Node& node);
    void watch(Finger& finger, Node& claimer);
    bool takenOver(Finger& finger);
    void tell(Finger& finger, Phase phase);
    void tell(Node& node, Claim::By by, Phase phase, const Touch& touch);
    void finish(int id, Phase phase);
    Finger* find(int id) const;

    std::array<Node*, 2> m_roots{};
    std::vector<std::unique_ptr<Finger>> m_fingers;  // stay in place while handlers run
    std::bitset<256> m_heldKeys;                     // that nodes heard go down
};

}  // namespace engine
