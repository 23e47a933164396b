#pragma once

#include "core/ports/PlacePort.h"
#include "scene/tree/Geometry.h"
#include "scene/tree/KBuildinObj.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class KIpotLeafList;

/// What stands on a point is sorted as if it stood so much further down.
inline constexpr int kPointSortShift = 6;

/// A building in the tree, or a piece of one. Its record must stay until the tree is felled.
struct KIpotBuildinObj {
    explicit KIpotBuildinObj(KBuildinObj& record)
        : building(&record), base{record.anchor.Ground(), record.baseEnd}, keys(record.keys) {}

    /// Ends at `at`, and returns the rest; nothing when that would be upright.
    std::optional<KIpotBuildinObj> Clone(MapPoint at);

    KBuildinObj* building;
    BaseLine base;
    ChainKeys keys;
    bool cut = false;  ///< `base` is no longer all of the building's
};

/// Something that moves among the buildings. Its owner plucks it before changing its key or letting it go.
class KIpotRuntimeObj {
public:
    static constexpr int kNoBlur = -1;

    SceneObjectKind kind = SceneObjectKind::Npc;
    int index = 0;
    int blurSlot = kNoBlur;  ///< else it is this copy in the character's ghost trail
    int layers = 0;          ///< bits of IPOT_RENDER_LAYER
    MapPoint key;

    bool IsInTree() const { return m_state != State::Out; }

private:
    friend class KIpoTree;
    friend class KIpotLeafList;

    enum class State {
        Out,
        Loose,   ///< felled, and not yet strewn
        Added,   ///< it knows its list
        Sorted,  ///< and the list leads to it
    };
    State m_state = State::Out;
    unsigned m_slot = 0;  ///< among all objects of the tree
    KIpotLeafList* m_list = nullptr;
    KIpotRuntimeObj* m_next = nullptr;  ///< as last sorted: a walk goes on along it, whatever has moved since
};

/// All on one side of a line, in the order of y. A line building has two such lists of its own, for what stands close behind
/// and before it. The buildings are fixed between two rebuilds; the moving objects are a chain of their own, which the tree
/// sorts and a walk merges with them.
class KIpotLeafList {
public:
    void AddLineLeafToList(const KIpotBuildinObj& line);
    void AddPointLeafToList(const KIpotBuildinObj& point);  ///< after all lines
    KIpotLeafList& ListAt(MapPoint point);                  ///< this one, or one of a line building in it

    /// From the back to the front: `visitor.Leaf(building)` and `visitor.Object(object)`.
    template <class Visitor>
    void Walk(Visitor& visitor) const;

private:
    friend class KIpoTree;
    struct Leaf;

    void Insert(std::vector<std::unique_ptr<Leaf>>::iterator before, const KIpotBuildinObj& building);
    KIpotLeafList* SubListAt(MapPoint point);

    std::vector<std::unique_ptr<Leaf>> m_leaves;
    std::vector<Leaf*> m_lines;  ///< those of them that take points, in the same order
    KIpotRuntimeObj* m_firstObject = nullptr;
};

struct KIpotLeafList::Leaf {
    KIpotBuildinObj building;
    int y;  ///< a point above this comes before it
    KIpotLeafList behind, front;
};

template <class Visitor>
void KIpotLeafList::Walk(Visitor& visitor) const {
    KIpotRuntimeObj* object = m_firstObject;
    const auto objectsAbove = [&](int64_t y) {
        for (; object; object = object->m_next) {
            if (object->m_state != KIpotRuntimeObj::State::Sorted) continue;
            if (object->key.y >= y) return;
            visitor.Object(*object);
        }
    };
    for (const auto& leaf : m_leaves) {
        objectsAbove(leaf->y);
        leaf->behind.Walk(visitor);
        visitor.Leaf(leaf->building);
        leaf->front.Walk(visitor);
    }
    objectsAbove(INT64_MAX);
}
