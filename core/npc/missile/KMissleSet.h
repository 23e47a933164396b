#pragma once

#include "base/common/KLinkArray.h"
#include "core/world/Place.h"

/// Hands out the slots of the pool `Missle`.
class KMissleSet {
public:
    void Init();

    /// A new missile at a point, listed in its region. -1: the pool is full, or the point lies outside the window.
    int Add(MapPoint point);
    void Remove(int index);  ///< frees the slot; whoever calls it takes the missile out of its region's list

    /// Those in use, the newest first: for (int i = MissleSet.GetNextIdx(0); i; i = MissleSet.GetNextIdx(i)) ...
    int GetNextIdx(int index) const { return index ? m_used.GetNext(index) : m_used.GetFirst(); }
    int GetCount() const { return m_used.GetCount(); }

private:
    KLinkArray m_free, m_used;
};
extern KMissleSet MissleSet;
