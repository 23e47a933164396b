/*
 * Owns the pool of missiles and moves each slot between a free and a used list as missiles come
 * and go.
 */
#include "core/npc/missile/KMissleSet.h"

#include "core/FreshAtStart.h"
#include "core/npc/missile/KMissle.h"
#include "core/ports/DrawPort.h"
#include "core/world/KSubWorld.h"

std::array<KMissle, kMaxMissle> Missle;
KMissleSet MissleSet;

static_assert(sizeof(Missle) < 16 << 20);
static const FreshAtStart l_fresh(Missle, MissleSet);

void KMissleSet::Init() {
    m_free.Init(kMaxMissle);
    m_used.Init(kMaxMissle);
    // Slot 0 is left out, because GetFirst gives 0 for an empty list.
    for (int index = kMaxMissle - 1; index > 0; index--) m_free.Insert(index);
}

int KMissleSet::Add(MapPoint point) {
    const int index = m_free.GetFirst();
    if (!index) return -1;
    const Place place = Place::At(point);
    // Tested before the slot is taken, so a point outside the window changes no list.
    if (!place.IsPlaced()) return -1;

    m_free.Remove(index);
    m_used.Insert(index);
    g_pDraw->InvalidateMobileMissileRenderState(index);
    Missle[index].Begin(index, place);
    SubWorld.m_Region[place.region].AddMissle(index);
    return index;
}

void KMissleSet::Remove(int index) {
    // A second Remove would put the slot into the free list twice.
    if (!m_used.Contains(index)) return;
    g_pDraw->InvalidateMobileMissileRenderState(index);
    Missle[index].Release();
    m_used.Remove(index);
    m_free.Insert(index);
}
