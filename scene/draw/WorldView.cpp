/*
 * Builds the node tree of the world and the parts that draw into it, and runs each display frame.
 * Painting the place fills the queue, the flush draws it at the current zoom, and the overheads
 * and nodes then close the frame. Zoom is a scale and shift of the root node, so the conversions
 * between screen and world go through its transform.
 */
#include "scene/draw/WorldView.h"

#include "core/ports/ServerPort.h"
#include "engine/app/App.h"
#include "scene/draw/BodyCache.h"
#include "scene/draw/DrawQueue.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/PlayerLod.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldNodes.h"
#include "scene/place/KScenePlaceC.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr struct {
    WorldContainer tag;
    int z;
    bool atVisibleOrigin;
} kContainers[] = {
    {WorldContainer::AboveHead, 4, false},  {WorldContainer::Buildings, 1, false},
    {WorldContainer::MapGround, -1, false}, {WorldContainer::SpecialMissles, 3, false},
    {WorldContainer::Missles, 3, false},    {WorldContainer::NpcStates, 3, false},
    {WorldContainer::Overheads, 0, true},   {WorldContainer::LifeBars, 3, true},
    {WorldContainer::Spare, 3, false},      {WorldContainer::Objects, 2, true},
};

WorldView* WorldView::create() { return make<WorldView>(); }

WorldView::WorldView() = default;

WorldView::~WorldView() {
    // A newer view may already have taken the pointer, and the end of the old one must not clear
    // it.
    if (g_pWorldView == this) g_pWorldView = nullptr;
}

bool WorldView::init() {
    setZ(kZ);
    m_root = Node::create();
    add(m_root, 0, kRootTag);
    for (const auto& [tag, z, atVisibleOrigin] : kContainers) {
        // The array keeps a plain pointer; the root owns the node once it is added.
        Node* node = m_containers[static_cast<size_t>(tag)] = Node::create();
        if (atVisibleOrigin) node->setPosition(screen().visible.origin);
        m_root->add(node, z, static_cast<int>(tag));
    }
    m_nameBatch = Node::create();
    m_root->add(m_nameBatch);

    m_represent = std::make_unique<RepresentFrame>();
    m_queue = std::make_unique<DrawQueue>();
    // Needs the queue, so that is made before it. It is also declared earlier, and so outlives
    // this part.
    m_lod = std::make_unique<PlayerLod>(*m_queue);
    m_bodies = std::make_unique<BodyCache>(*this);
    m_overheads = std::make_unique<Overheads>(*this);
    m_nodes = std::make_unique<WorldNodes>(*this);
    // Set after all parts exist, because callers test only this pointer before they use them.
    g_pWorldView = this;
    return true;
}

// Each value of the enum needs a row in kContainers, as a tag without one has a null pointer here.
Node& WorldView::container(WorldContainer which) const { return *m_containers[static_cast<size_t>(which)]; }

void WorldView::setCameraZoom(float zoom) {
    // clamp would let NaN through, as every comparison with it is false.
    m_zoom = std::isnan(zoom) ? 1 : std::clamp(zoom, kLeastZoom, kMostZoom);
    m_root->setScale(m_zoom);
    // Keeps the middle in place: with the centre at 400 and zoom 2 the root moves to -400, and 400
    // * 2 - 400 is 400 again.
    m_root->setPosition(screen().visible.center() * (1 - m_zoom));
    g_ScenePlace.SetZoom(m_zoom);
}

Vec2 WorldView::worldRootToScreenPoint(Vec2 point) const { return m_root->toWorld(point); }

Vec2 WorldView::screenToWorldRootPoint(Vec2 point) const { return m_root->toLocal(point); }

Vec2 WorldView::corePointFromScreenPoint(Vec2 point) const {
    const Rect& visible = screen().visible;
    const Vec2 inRoot = screenToWorldRootPoint(point);
    return {inRoot.x + visible.left(), visible.top() - inRoot.y};
}

void WorldView::draw(Renderer&) {
    if (g_pServer->Exists()) PaintFrame([] { g_ScenePlace.Paint(); });
}

// The order matters: `paint` must run between the start of the queue's frame and its flush, and
// the nodes close last because they ask the overheads who was drawn.
void WorldView::PaintFrame(const std::function<void()>& paint) {
    m_overheads->BeginFrame();
    m_queue->BeginMobileRepresentFrame();
    paint();
    m_queue->FlushMobileRepresentFrame(m_zoom);
    m_overheads->EndFrame();
    m_nodes->EndFrame();
}
