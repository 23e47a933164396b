#pragma once

#include "scene/tree/KIpotBranch.h"
#include "scene/tree/SceneLight.h"

#include <optional>
#include <vector>

struct tagRECT;

/// The passes of painting, and as bits the passes in which a moving object is drawn.
enum IPOT_RENDER_LAYER : int {
    kLyingLayer = 1,
    kSortedLayer = 2,  ///< the only one with buildings
    kTopLayer = 4,
};

/// The order in which buildings and all that moves among them are painted. Walls part the plane into sides; within a side
/// things follow their y, and of equal ones the later comes later.
///
/// A move only finds the object's side. All objects are sorted together when the next walk begins, so a frame costs time in
/// proportion to their number.
class KIpoTree {
public:
    // --- A rebuild, in this order ---
    void Fell();  ///< forgets the buildings; the objects lie loose, and are not painted
    void SetPermanentBranchPos(int x1, int x2, int y);  ///< the line that parts the plane while no wall does
    void AddBranch(const KIpotBuildinObj& wall);
    void AddLeafLine(const KIpotBuildinObj& line);
    void AddLeafPoint(const KIpotBuildinObj& point);
    void StrewRtoLeafs();

    void Clear();  ///< forgets the objects too

    // --- Moving objects, also from inside a walk: that one leaves them out from then on, but they must outlive it ---
    void AddLeafPoint(KIpotRuntimeObj& object);
    void PluckRto(KIpotRuntimeObj& object);

    // --- From the back to the front ---
    void Paint(const tagRECT& view, IPOT_RENDER_LAYER layer);
    /// Calls `Wall` and `Leaf` of the visitor with each building, `Object` with each moving object.
    template <class Visitor>
    void EnumerateObjects(Visitor&& visitor) {
        SortObjects();
        Root().Walk(visitor);
    }

    SceneLight light;

private:
    KIpotBranch& Root() { return m_root ? *m_root : m_permanent; }
    void DropBranches();
    void CloseHoles();
    void SortByY();
    void SortObjects();

    std::optional<KIpotBranch> m_root;
    KIpotBranch m_permanent;

    /// Those of equal y in the order of their adding; null where one was plucked.
    std::vector<KIpotRuntimeObj*> m_objects;
    std::vector<KIpotRuntimeObj*> m_spare;
    size_t m_holes = 0;
    bool m_sorted = true;
    std::vector<KIpotLeafList*> m_filledLists;  ///< that lead to objects
};
