#pragma once

#include "engine/node/Node.h"

#include <array>
#include <functional>
#include <memory>

class BodyCache;
class DrawQueue;
class Overheads;
class PlayerLod;
class RepresentFrame;
class WorldNodes;

/// The children of the world root that hold the world's nodes. The value is the tag.
enum class WorldContainer {
    MapGround = 2,
    Missles = 3,
    NpcStates = 4,
    Objects = 6,  ///< captions of ground objects
    Buildings = 9,
    Spare = 25,
    Overheads = 26,  ///< names, bars and titles
    LifeBars = 27,   ///< the floating numbers
    SpecialMissles = 49,
    AboveHead = 64,
};

/// The world on the screen: the game scene's lowest child. In each frame it has the place paint ground, buildings and
/// characters into its queue and draws that; over it lies the world root with all that is made of nodes.
class WorldView : public engine::Node {
public:
    static constexpr int kZ = -100;  ///< in the game scene: under all of the HUD
    static constexpr int kRootTag = 164;
    static constexpr float kLeastZoom = 0.5f, kMostZoom = 2;

    static WorldView* create();  ///< it is `g_pWorldView` from now on, until it is destroyed
    WorldView();
    ~WorldView() override;
    bool init();

    // --- Nodes. In the root a point is a point of the screen as it would be at zoom 1 ---
    engine::Node& root() const { return *m_root; }
    engine::Node& container(WorldContainer which) const;
    engine::Node& nameBatch() const { return *m_nameBatch; }

    // --- Zoom, about the middle of the screen ---
    void setCameraZoom(float zoom);  ///< cut to its limits; the place is told
    float getCameraZoom() const { return m_zoom; }
    engine::Vec2 worldRootToScreenPoint(engine::Vec2 point) const;
    engine::Vec2 screenToWorldRootPoint(engine::Vec2 point) const;
    engine::Vec2 corePointFromScreenPoint(engine::Vec2 point) const;  ///< as the core counts view points: y down

    // --- Its parts ---
    RepresentFrame& represent() const { return *m_represent; }
    DrawQueue& queue() const { return *m_queue; }
    PlayerLod& lod() const { return *m_lod; }
    BodyCache& bodies() const { return *m_bodies; }
    Overheads& overheads() const { return *m_overheads; }
    WorldNodes& nodes() const { return *m_nodes; }

    // --- Drawing ---
    void draw(engine::Renderer&) override;  ///< one display frame of the place
    /// One display frame of whatever `paint` hands over. Only while a node that is neither moved nor scaled draws.
    void PaintFrame(const std::function<void()>& paint);

private:
    engine::Ref<engine::Node> m_root, m_nameBatch;
    std::array<engine::Node*, 65> m_containers{};  ///< by tag; the root holds them
    float m_zoom = 1;

    std::unique_ptr<RepresentFrame> m_represent;
    std::unique_ptr<DrawQueue> m_queue;
    std::unique_ptr<PlayerLod> m_lod;
    std::unique_ptr<BodyCache> m_bodies;
    std::unique_ptr<Overheads> m_overheads;
    std::unique_ptr<WorldNodes> m_nodes;
};

/// Null while there is no game scene.
inline WorldView* g_pWorldView = nullptr;
