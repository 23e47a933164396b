#pragma once

#include "scene/place/RegionIndex.h"
#include "scene/tree/KIpoTree.h"

#include <vector>

class RegionWindow;

/// All that stands around the focus: it plants the buildings that the view reaches into the tree, and keeps a leaf for each
/// character, ghost, missile and ground object of the 3 x 3 regions.
class PlaceObjects {
public:
    PlaceObjects(KIpoTree& tree, const RegionWindow& regions);

    // Null for an index outside its pool.
    KIpotRuntimeObj* LeafOf(SceneObjectKind kind, int index);
    KIpotRuntimeObj* BlurLeafOf(int npc, int slot);

    void MoveObject(KIpotRuntimeObj& leaf, MapPoint point, int layers);

    void Outdate() { m_outdated = true; }  ///< the tree is rebuilt before it is painted again
    void Fell();                           ///< the same, and it lets go of the buildings at once
    void Clear();                          ///< of the moving objects too

    void Paint(const tagRECT& view, MapPoint focus);

private:
    void Preprocess(MapPoint focus);

    KIpoTree& m_tree;
    const RegionWindow& m_regions;
    bool m_outdated = false;
    std::vector<KBuildinObj*> m_aboveHead;  ///< in the order of painting

    std::vector<KIpotRuntimeObj> m_npcs, m_blurs, m_missles, m_objects;  ///< by index; they never grow
};
