#include "engine/app/Timers.h"
#include "engine/node/NodeParts.h"

#include <algorithm>

namespace engine {

// --- The list of children -----------------------------------------------------------------------------------------------

static constexpr std::size_t kFew = 16;  // so many children are searched as quickly as looked up

bool Node::Children::inOrder(const Node* a, const Node* b) {
    return a->m_z != b->m_z ? a->m_z < b->m_z : a->m_order < b->m_order;
}

void Node::Children::append(Node* child) {
    child->m_order = ++added;
    child->m_slot = uint32_t(list.size());
    if (sorted == list.size() && (list.empty() || (list.back() && list.back()->m_z <= child->m_z))) ++sorted;
    list.push_back(child);
    if (child->m_receivers) hearingKnown = false;
}

void Node::Children::take(Node* child) {
    if (child->m_receivers) hearingKnown = false;
    if (child->m_slot + 1 == list.size()) {
        list.pop_back();
        for (; !list.empty() && !list.back(); --holes) list.pop_back();
        sorted = std::min(sorted, list.size());
        ++arrangement;  // the next to come gets this slot
        return;
    }
    list[child->m_slot] = nullptr;
    if (++holes > kFew && holes > list.size() / 2) arrange();
}

bool Node::Children::reorder(Node* child) {
    const std::size_t slot = child->m_slot;
    const auto* before = slot > 0 ? list[slot - 1] : child;
    const auto* behind = slot + 1 < sorted ? list[slot + 1] : nullptr;
    const bool staysInPlace = sorted == list.size() && before && (before == child || before->m_z <= child->m_z) &&
                              (slot + 1 == list.size() || (behind && behind->m_z > child->m_z));
    if (staysInPlace) {
        child->m_order = ++added;
        return false;
    }
    take(child);
    append(child);
    return true;
}

void Node::Children::renumber() {
    for (std::size_t i = 0; i < list.size(); ++i) list[i]->m_slot = uint32_t(i);
    sorted = list.size();
    holes = 0;
    ++arrangement;
}

void Node::Children::sortNew() {
    if (sorted == list.size()) return;
    const auto middle = list.begin() + std::ptrdiff_t(sorted);
    const auto newEnd = std::remove(middle, list.end(), nullptr);
    const auto oldEnd = std::remove(list.begin(), middle, nullptr);
    const auto end = std::move(middle, newEnd, oldEnd);
    std::sort(oldEnd, end, inOrder);
    std::inplace_merge(list.begin(), oldEnd, end, inOrder);
    list.erase(end, list.end());
    renumber();
}

void Node::Children::arrange() {
    sortNew();
    if (holes == 0) return;
    std::erase(list, nullptr);
    renumber();
}

std::size_t Node::Children::placeAfter(int z, uint64_t order) const {
    const auto isBefore = [=](const Node* child) { return child->m_z != z ? child->m_z < z : child->m_order <= order; };
    return std::size_t(std::ranges::partition_point(list, isBefore) - list.begin());
}

// --- Children by tag and name -------------------------------------------------------------------------------------------

void Node::Children::Entry::add(Node* child) {
    if (++count == 1 || (first && inOrder(child, first))) first = child;
}

void Node::Children::Entry::remove(Node* child) {
    --count;
    if (first == child) first = nullptr;
}

void Node::Children::addToIndex(Node* child) {
    if (!index) return;
    index->tags[child->tag()].add(child);
    index->names[child->name()].add(child);
}

void Node::Children::removeFromIndex(Node* child) {
    if (!index) return;
    const auto removeKey = [child](auto& map, const auto& key) {
        const auto at = map.find(key);
        at->second.remove(child);
        if (at->second.count == 0) map.erase(at);
    };
    removeKey(index->tags, child->tag());
    removeKey(index->names, child->name());
}

bool Node::Children::hasIndex() {
    if (!index && list.size() > kFew) {
        index = std::make_unique<Index>();
        for (Node* child : list)
            if (child) addToIndex(child);
    }
    return index != nullptr;
}

template <class Matches>
Node* Node::Children::first(const Matches& matches) {
    arrange();
    const auto at = std::ranges::find_if(list, matches);
    return at == list.end() ? nullptr : *at;
}

template <class Map, class Key, class Matches>
Node* Node::Children::lookUp(Map& map, const Key& key, const Matches& matches) {
    const auto at = map.find(key);
    if (at == map.end()) return nullptr;
    if (!at->second.first) at->second.first = first(matches);
    return at->second.first;
}

Node* Node::Children::find(int tag) {
    const auto matches = [tag](const Node* child) { return child->tag() == tag; };
    return hasIndex() ? lookUp(index->tags, tag, matches) : first(matches);
}

Node* Node::Children::find(std::string_view name) {
    const auto matches = [name](const Node* child) { return child->name() == name; };
    return hasIndex() ? lookUp(index->names, name, matches) : first(matches);
}

// --- Adding and removing ------------------------------------------------------------------------------------------------

void Node::add(Node* child) {
    if (child) add(child, child->z());
}

void Node::add(Node* child, int z) { content()->addOwn(child, z); }

void Node::add(Node* child, int z, int tag) {
    if (!child) return;
    child->setTag(tag);
    add(child, z);
}

void Node::add(Node* child, int z, std::string_view name) {
    if (!child) return;
    child->setName(name);
    add(child, z);
}

void Node::addOwn(Node* child, int z) {
    if (!child) return;
    for (const Node* node = this; node; node = node->m_parent)
        if (node == child) return;  // nothing can hold itself
    const Ref<Node> keep(child);
    child->detach();
    if (child->m_parent) return;  // its `onExit` found another place for it
    child->retain();
    child->m_parent = this;
    child->m_z = z;
    if (!m_children) m_children = std::make_unique<Children>();
    m_children->append(child);
    m_children->addToIndex(child);
    countReceivers(child->m_receivers);
    childCame(child);
    child->placeChanged();
    if (m_running) child->enter();
}

void Node::unlink() {
    Node* const parent = std::exchange(m_parent, nullptr);
    parent->m_children->removeFromIndex(this);
    parent->m_children->take(this);
    parent->countReceivers(-m_receivers);
    placeChanged();
    parent->childLeft(this);
    release();
}

void Node::detach() {
    const Node* const parent = m_parent;
    if (!parent) return;
    exit();
    if (m_parent == parent && !m_running) unlink();  // else its `onExit` has found its place
}

void Node::remove() {
    if (!m_parent) return;
    detach();
    if (!m_parent) endBranch();
}

void Node::removeChild(int tag) { removeChild(child(tag)); }
void Node::removeChild(std::string_view name) { removeChild(child(name)); }
void Node::removeChild(Node* child) {
    if (child && child->m_parent == content()) child->remove();
}

void Node::removeChildren() {
    const auto all = content()->children();
    for (Node* child : std::vector(all.begin(), all.end()))
        if (child->m_parent == content()) child->remove();
}

void Node::setZ(int z) {
    if (z == m_z) return;
    m_z = z;
    if (!m_parent) return;
    if (m_parent->m_children->reorder(this)) {
        m_parent->m_children->removeFromIndex(this);
        m_parent->m_children->addToIndex(this);
    }
    m_parent->childMoved(this);
}

void Node::setTag(int tag) {
    if (tag == m_tag) return;
    if (m_parent) m_parent->m_children->removeFromIndex(this);
    m_tag = tag;
    if (m_parent) m_parent->m_children->addToIndex(this);
}

void Node::setName(std::string_view name) {
    if (name == this->name()) return;
    if (m_parent) m_parent->m_children->removeFromIndex(this);
    extras().name = name;
    if (m_parent) m_parent->m_children->addToIndex(this);
}

Node* Node::child(int tag) const {
    const auto& children = const_cast<Node*>(this)->content()->m_children;
    return children ? children->find(tag) : nullptr;
}

Node* Node::child(std::string_view name) const {
    const auto& children = const_cast<Node*>(this)->content()->m_children;
    return children ? children->find(name) : nullptr;
}

std::span<Node* const> Node::children() const {
    if (!m_children) return {};
    m_children->arrange();
    return m_children->list;
}

// --- The running scene ----------------------------------------------------------------------------------------------------

void Node::enter() {
    if (m_running) return;
    m_running = true;
    if (m_tasks) Task::wakeAll(*m_tasks);
    onEnter();
    for (ChildWalk walk(*this, ChildWalk::All); m_running;) {
        Node* const child = walk.next();
        if (!child) return;
        child->enter();
    }
}

void Node::exit() {
    if (!m_running) return;
    m_running = false;  // what is added from here on does not enter
    for (ChildWalk walk(*this, ChildWalk::All); Node* child = walk.next();) child->exit();
    if (m_tasks) Task::sleepAll(*m_tasks);
    onExit();
}

/// After `remove`: nothing of this branch goes on should it be added again.
void Node::endBranch() {
    if (m_tasks) Task::endAll(*m_tasks);
    clearTouchListener();
    if (!m_children) return;
    for (Node* child : m_children->list)
        if (child) child->endBranch();
}

// --- Walking ----------------------------------------------------------------------------------------------------------------

Node* ChildWalk::next(int64_t belowZ) {
    if (!m_started) {
        m_started = true;
        const auto& own = m_parent.m_children;
        m_ownList = m_which == All || !own || m_parent.shownChildren().data() == own->list.data();
    }
    return m_ownList ? nextOfOwn(belowZ) : nextOfView(belowZ);
}

Node* ChildWalk::nextOfOwn(int64_t belowZ) {
    if (!m_parent.m_children) return nullptr;
    auto& children = *m_parent.m_children;
    children.sortNew();
    const auto& list = children.list;
    if (m_arrangement != children.arrangement) {
        children.arrange();
        m_arrangement = children.arrangement;
        if (m_index > 0) m_index = children.placeAfter(m_lastZ, m_lastOrder);
    }
    for (; m_index < list.size(); ++m_index) {
        Node* const child = list[m_index];
        if (!child || child->m_metBy == m_number) continue;  // met already, and then moved to the front
        if (child->m_z >= belowZ) return nullptr;
        ++m_index;
        m_lastZ = child->m_z;
        m_lastOrder = child->m_order;
        child->m_metBy = m_number;
        return child;
    }
    return nullptr;
}

/// A node that shows only some of its children says anew which they are each time, because the last one may have changed that.
Node* ChildWalk::nextOfView(int64_t belowZ) {
    const auto shown = m_parent.shownChildren();
    const bool haveMoved = m_index > 0 && (m_index > shown.size() || shown[m_index - 1]->m_metBy != m_number);
    if (haveMoved) m_index = 0;
    for (; m_index < shown.size(); ++m_index) {
        Node* const child = shown[m_index];
        if (child->m_parent != &m_parent || child->m_metBy == m_number) continue;
        if (child->m_z >= belowZ) return nullptr;
        ++m_index;
        child->m_metBy = m_number;
        return child;
    }
    return nullptr;
}

}  // namespace engine
