/*
 * Keeps the moving objects in one array, where each knows its slot and its list. Adding appends
 * and plucking leaves a null, so neither sorts; the next walk closes the holes, sorts by y and
 * strings the objects into a chain for each list. A rebuild drops the branches while the objects
 * lie loose, takes walls, lines and points in turn, and strews the objects last.
 */
#include "scene/tree/KIpoTree.h"

#include "core/Wrapping.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

// --- Rebuilding -------------------------------------------------------------------------------------------------------------

void KIpoTree::Fell() {
    struct Gather {
        std::vector<KIpotRuntimeObj*>& objects;
        void Wall(const KIpotBuildinObj&) {}
        void Leaf(const KIpotBuildinObj&) {}
        void Object(KIpotRuntimeObj& object) { objects.push_back(&object); }
    };
    std::vector<KIpotRuntimeObj*> loose;
    loose.reserve(m_objects.capacity());
    EnumerateObjects(Gather{loose});
    std::ranges::reverse(loose);  // of equal y, the order turns round with each rebuild
    // The walk reaches only objects in a list; those still loose from an earlier felling would be
    // lost without this.
    for (KIpotRuntimeObj* object : m_objects)
        if (object && object->m_state == KIpotRuntimeObj::State::Loose) loose.push_back(object);

    m_objects = std::move(loose);
    for (KIpotRuntimeObj* object : m_objects) object->m_state = KIpotRuntimeObj::State::Loose;
    CloseHoles();
    // The loose objects keep pointers to lists that end here; SortObjects passes over them until
    // they are strewn.
    DropBranches();
}

void KIpoTree::Clear() {
    for (KIpotRuntimeObj* object : m_objects)
        if (object) object->m_state = KIpotRuntimeObj::State::Out;
    m_objects.clear();
    m_holes = 0;
    DropBranches();
}

void KIpoTree::DropBranches() {
    // These point into the branches, so they go first. The permanent line is reset as well and has
    // to be set again.
    m_filledLists.clear();
    m_root.reset();
    m_permanent = {};
}

void KIpoTree::SetPermanentBranchPos(int x1, int x2, int y) {
    constexpr int kDefaultLength = 2048;
    // Equal ends would make a mere point: 100 and 100 give a line from 100 to 2148.
    const int right = x1 == x2 ? WrapAdd(x1, kDefaultLength) : std::max(x1, x2);
    m_permanent.SetLine({{std::min(x1, x2), y}, {right, y}});
}

void KIpoTree::AddBranch(const KIpotBuildinObj& wall) {
    if (m_root)
        m_root->AddBranch(wall);
    else
        m_root.emplace(wall);
}

void KIpoTree::AddLeafLine(const KIpotBuildinObj& line) { Root().AddLeafLine(line); }

void KIpoTree::AddLeafPoint(const KIpotBuildinObj& point) { Root().ListAt(point.base.start).AddPointLeafToList(point); }

void KIpoTree::StrewRtoLeafs() {
    // A copy, since each adding nulls a slot of m_objects, appends to it and may close its holes.
    for (KIpotRuntimeObj* object : std::vector(m_objects))
        if (object && object->m_state == KIpotRuntimeObj::State::Loose) AddLeafPoint(*object);
    light.FindObstacles(*this);
}

// --- Moving objects -----------------------------------------------------------------------------------------------------------

void KIpoTree::AddLeafPoint(KIpotRuntimeObj& object) {
    PluckRto(object);
    // Of four loose objects strewn in turn, the fourth finds 4 holes in 7 slots and closes them.
    // The new slot is taken afterwards, as closing renumbers.
    if (m_holes > m_objects.size() / 2) CloseHoles();  // logic frames go on while nothing is painted
    object.m_state = KIpotRuntimeObj::State::Added;
    object.m_list = &Root().ListAt(object.key).ListAt(object.key);
    object.m_slot = m_objects.size();
    m_objects.push_back(&object);
    m_sorted = false;
}

void KIpoTree::PluckRto(KIpotRuntimeObj& object) {
    if (!object.IsInTree()) return;
    object.m_state = KIpotRuntimeObj::State::Out;
    // m_next stays as it is, so a walk that stands on this object can go on.
    m_objects[object.m_slot] = nullptr;
    m_holes++;
    m_sorted = false;
}

void KIpoTree::CloseHoles() {
    std::erase(m_objects, nullptr);
    m_holes = 0;
    for (unsigned slot = 0; KIpotRuntimeObj * object : m_objects) object->m_slot = slot++;
}

/// By one byte of y after the other, the lowest first: that keeps equal ones in order, needs no new memory, and for the few
/// regions of a tree takes two rounds.
void KIpoTree::SortByY() {
    if (m_objects.empty()) return;
    const auto [top, bottom] = std::ranges::minmax(m_objects, {}, [](const auto* object) { return object->key.y; });
    const auto depth = [topY = int64_t{top->key.y}](const KIpotRuntimeObj* object) { return object->key.y - topY; };

    m_spare.reserve(m_objects.capacity());
    m_spare.resize(m_objects.size());
    // A greatest depth of 300 takes two rounds, as 300 >> 16 is 0; equal y take none.
    for (int shift = 0; depth(bottom) >> shift; shift += 8) {
        const auto byte = [&](const KIpotRuntimeObj* object) { return depth(object) >> shift & 0xFF; };
        std::array<unsigned, 256> places{};
        for (const KIpotRuntimeObj* object : m_objects) places[byte(object)]++;
        // Counts become first places: 2, 0, 3 turn into 0, 2, 2.
        std::exclusive_scan(places.begin(), places.end(), places.begin(), 0u);
        for (KIpotRuntimeObj* object : m_objects) m_spare[places[byte(object)]++] = object;
        m_objects.swap(m_spare);
    }
}

void KIpoTree::SortObjects() {
    if (std::exchange(m_sorted, true)) return;
    std::erase(m_objects, nullptr);
    m_holes = 0;
    SortByY();

    for (KIpotLeafList* list : m_filledLists) list->m_firstObject = nullptr;
    m_filledLists.clear();
    m_filledLists.reserve(m_objects.capacity());
    // Backwards, because each object goes to the head of its chain, which thus ends up with y
    // ascending. A list is noted when its chain gets its first object, hence once.
    for (unsigned slot = m_objects.size(); slot-- > 0;) {
        KIpotRuntimeObj& object = *m_objects[slot];
        object.m_slot = slot;
        if (object.m_state == KIpotRuntimeObj::State::Loose) continue;
        object.m_state = KIpotRuntimeObj::State::Sorted;
        object.m_next = std::exchange(object.m_list->m_firstObject, &object);
        if (!object.m_next) m_filledLists.push_back(object.m_list);
    }
}
