#include "engine/node/Node.h"

#include "engine/app/Timers.h"
#include "engine/node/NodeParts.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

Node* Node::create() { return make<Node>(); }

Scene* Scene::create(Node* child) {
    auto* const scene = make<Scene>();
    scene->add(child);
    return scene;
}

Node::Node() = default;

Node::~Node() {
    if (!m_children) return;
    for (Node* child : m_children->list) {
        if (!child) continue;
        child->m_parent = nullptr;
        child->m_moved = true;
        child->release();
    }
}

// --- What every node carries for its users ------------------------------------------------------------------------------

Node::Extras& Node::extras() {
    if (!m_extras) m_extras = std::make_unique<Extras>();
    return *m_extras;
}

static const std::string kNoText;

const std::string& Node::name() const { return m_extras ? m_extras->name : kNoText; }
int64_t Node::number() const { return m_extras ? m_extras->number : 0; }
bool Node::mark() const { return m_extras && m_extras->mark; }

void Node::setNumber(int64_t number) { extras().number = number; }
void Node::setMark(bool mark) { extras().mark = mark; }

// --- Looks --------------------------------------------------------------------------------------------------------------

void Node::setVisible(bool visible) { m_visible = visible; }
void Node::setOpacity(uint8_t opacity) { m_opacity = opacity; }
void Node::setColor(Color color) { m_color = {color.r, color.g, color.b, 255}; }
void Node::setTintsBranch(bool tints) { m_tintsBranch = tints; }
void Node::setAdditive(bool additive) { m_additive = additive; }

bool Node::isShown() const {
    for (const Node* node = this; node; node = node->m_parent)
        if (!node->m_visible) return false;
    return m_running;
}

// --- Place --------------------------------------------------------------------------------------------------------------

// Counts every change of any place, so that in a still picture nobody looks at his ancestors.
static uint32_t s_changes = 1;
static uint32_t s_worldVersions = 0;

void Node::placeChanged() {
    m_moved = true;
    ++s_changes;
    if (m_parent) m_parent->childMoved(this);
}

void Node::setPosition(Vec2 position) {
    if (position == m_position) return;
    m_position = position;
    placeChanged();
}

void Node::setScale(float x, float y) {
    if (x == m_scaleX && y == m_scaleY) return;
    m_scaleX = x;
    m_scaleY = y;
    placeChanged();
}

void Node::setRotation(float degrees) {
    if (degrees == m_rotation) return;
    m_rotation = degrees;
    placeChanged();
}

void Node::setContentSize(Size size) {
    if (size == m_contentSize) return;
    m_contentSize = size;
    placeChanged();
}

void Node::setAnchor(Vec2 anchor) {
    if (anchor == m_anchor && anchor == m_pivot) return;
    m_anchor = m_pivot = anchor;
    placeChanged();
}

void Node::setPivot(Vec2 pivot) {
    if (pivot == m_pivot) return;
    m_pivot = pivot;
    placeChanged();
}

Affine Node::transform() const {
    Vec2 anchor, pivot;  // in points
    if (m_anchor != Vec2{} || m_pivot != Vec2{}) {
        const Size size = contentSize();
        anchor = {m_anchor.x * size.width, m_anchor.y * size.height};
        pivot = {m_pivot.x * size.width, m_pivot.y * size.height};
    }
    Affine result{m_scaleX, 0, 0, m_scaleY, 0, 0};
    if (m_rotation != 0) {
        const float angle = m_rotation * std::numbers::pi_v<float> / 180;
        const float cosine = std::cos(angle), sine = std::sin(angle);
        result = {cosine * m_scaleX, -sine * m_scaleX, sine * m_scaleY, cosine * m_scaleY, 0, 0};
    }
    const Vec2 shift = m_position + pivot - anchor - result(pivot);
    result.tx = shift.x;
    result.ty = shift.y;
    return result;
}

const Affine& Node::worldTransform() const {
    if (m_checkedAt == s_changes) return m_world;
    if (m_parent) {
        m_parent->placeChildren();
        m_parent->worldTransform();
    }
    const uint32_t parentVersion = m_parent ? m_parent->m_worldVersion : 0;
    if (m_moved || parentVersion != m_parentVersion) {
        m_world = m_parent ? m_parent->m_world * transform() : transform();
        m_worldVersion = ++s_worldVersions;
        m_parentVersion = parentVersion;
        m_moved = false;
    }
    m_checkedAt = s_changes;
    return m_world;
}

// --- Measuring ----------------------------------------------------------------------------------------------------------

Vec2 Node::toWorld(Vec2 local) const { return worldTransform()(local); }
Vec2 Node::toLocal(Vec2 world) const { return worldTransform().inverse()(world); }

static Rect around(const Affine& transform, Size size) {
    const Vec2 corners[] = {transform({0, 0}), transform({size.width, 0}), transform({0, size.height}),
                            transform({size.width, size.height})};
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
    return {{left.x, bottom.y}, {right.x - left.x, top.y - bottom.y}};
}

Rect Node::bounds() const {
    if (m_parent) m_parent->placeChildren();
    return around(transform(), contentSize());
}

Rect Node::worldBounds() const { return around(worldTransform(), contentSize()); }

bool Node::covers(Vec2 world) const {
    constexpr float kRounding = 0.001f;  // points; so that the edges count however the node is placed
    const Size size = contentSize();
    const Rect rect{{-kRounding, -kRounding}, {size.width + 2 * kRounding, size.height + 2 * kRounding}};
    return rect.contains(toLocal(world));
}

bool Node::hit(Vec2 world) const { return covers(world); }

bool Node::clipsAway(Vec2 world) const {
    if (!clipsChildren()) return false;
    const Node* const shape = clipShape();
    if (!shape) return !covers(world);
    return !shape->hit(shape->m_parent ? world : toLocal(world));  // without a parent it stands in this node's space
}

bool Node::insideClips(Vec2 world) const {
    for (const Node* node = m_parent; node; node = node->m_parent)
        if (node->clipsAway(world)) return false;
    return true;
}

// --- Input --------------------------------------------------------------------------------------------------------------

Node::Handlers& Node::handlers() {
    if (!m_handlers) m_handlers = std::make_unique<Handlers>();
    return *m_handlers;
}

bool Node::takesTouches() const { return m_touchMode != TouchMode::None || (m_handlers && m_handlers->touch); }

bool Node::hears() const { return takesTouches() || (m_handlers && (m_handlers->wheel || m_handlers->key)); }

void Node::countReceivers(int difference) {
    if (difference == 0) return;
    for (Node* node = this; node; node = node->m_parent) {
        const bool heard = node->m_receivers > 0;
        node->m_receivers += difference;
        if (node->m_parent && heard != (node->m_receivers > 0)) node->m_parent->m_children->hearingKnown = false;
    }
}

std::span<Node* const> Node::hearingChildren() {
    if (!m_children) return {};
    const auto shown = shownChildren();
    auto& all = *m_children;
    if (shown.data() != all.list.data()) return shown;
    if (!all.hearingKnown) {
        all.hearing.clear();
        std::ranges::copy_if(all.list, std::back_inserter(all.hearing),
                             [](Node* child) { return child->m_receivers > 0; });
        all.hearingKnown = true;
    }
    return all.hearing;
}

void Node::setTouchMode(TouchMode mode) {
    const bool before = hears();
    m_touchMode = mode;
    countReceivers(hears() - before);
}

void Node::setTouchListener(TouchListener listener) {
    const bool before = hears();
    handlers().touch = std::make_shared<const TouchListener>(std::move(listener));
    countReceivers(hears() - before);
}

void Node::clearTouchListener() {
    if (!m_handlers || !m_handlers->touch) return;
    m_handlers->touch = nullptr;
    countReceivers(hears() - 1);
}

void Node::onWheel(std::function<bool(const Wheel&)> fn) {
    const bool before = hears();
    handlers().wheel = std::move(fn);
    countReceivers(hears() - before);
}

void Node::onKey(std::function<bool(const KeyEvent&)> fn) {
    const bool before = hears();
    handlers().key = std::move(fn);
    countReceivers(hears() - before);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

const std::string& Node::note() const { return m_extras ? m_extras->note : kNoText; }
int64_t Node::number2() const { return m_extras ? m_extras->number2 : 0; }
Node::Cell Node::cell() const { return m_extras ? m_extras->cell : Cell{}; }
Object* Node::userObject() const { return m_extras ? m_extras->userObject.get() : nullptr; }
void* Node::userData() const { return m_extras ? m_extras->userData : nullptr; }

void Node::setNote(std::string_view note) { extras().note = note; }
void Node::setNumber2(int64_t number) { extras().number2 = number; }
void Node::setCell(Cell cell) { extras().cell = cell; }
void Node::setUserObject(Object* object) { extras().userObject = object; }
void Node::setUserData(void* data) { extras().userData = data; }

}  // namespace engine
