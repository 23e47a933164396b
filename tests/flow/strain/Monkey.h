#pragma once

#include "engine/node/Node.h"
#include "tests/flow/strain/Chance.h"

#include <map>
#include <string>
#include <vector>

/// The windows, boxes and tooltips over the HUD of the game scene, the front-most last.
std::vector<engine::Node*> ShownWindows();

/// A hand that touches, drags and types at random. It is drawn to the front-most window, to controls, to what has just appeared
/// and to what it has seldom touched.
class Monkey {
public:
    /// One gesture, at once. Fingers that hold or drag go on over the following ones.
    void Act();
    void KeepToWindows();  ///< those shown now: while they stand, it seldom touches the HUD or the world
    void LetGo();          ///< lifts all fingers

    std::map<std::string, int> gestures;                  ///< how often each
    std::map<int, int> touchesByWindow;                   ///< by its tag
    size_t Controls() const { return m_touches.size(); }  ///< different ones that it aimed at

private:
    struct Finger {
        engine::Vec2 at, goal;
        int actsLeft = 0;  ///< 0: it is not down
    };
    struct Target {
        const engine::Node* node;
        size_t key;
        float weight;
    };

    void MoveFingers();
    void Hold(engine::Vec2 from, engine::Vec2 to, int acts);
    void Write();
    void PressKey();

    engine::Vec2 Aim();
    engine::Vec2 Anywhere();
    engine::Vec2 InTheWorld();
    engine::Vec2 AimAmong(const std::vector<engine::Node*>& branches);
    void Gather(engine::Node&, size_t around, std::vector<Target>&);

    Chance m_chance{2};
    std::array<Finger, 3> m_fingers;
    std::vector<engine::Weak<engine::Node>> m_favourites;
    int m_acts = 0;
    std::map<size_t, int> m_touches;  ///< by a hash of the names of a control and of those around it
    std::map<const engine::Node*, int> m_firstSeen;
};
