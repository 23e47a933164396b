#include "core/npc/NpcPlace.h"

#include "core/npc/KNpc.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KSubWorld.h"

void PlaceNpc(int index, const Place& place, bool jumped) {
    if (!IsNpcIndex(index)) return;
    KNpc& npc = Npc[index];
    const Place from = npc.m_Place, to = place;  // a copy: `place` may be the record's own
    if (to == from) return;

    if (!to.IsPlaced() || SubWorld.m_Region[to.region].Id() == kNoRegion) {
        if (from.IsPlaced()) SubWorld.m_Region[from.region].RemoveNpc(index);
        npc.m_Place.region = kNoRegion;
        return;
    }

    // When the window moves with the own character, the region that it enters keeps its slot.
    KRegion& region = SubWorld.m_Region[to.region];
    if (!from.IsPlaced())
        region.AddNpc(index);
    else if (from.region != to.region)
        SubWorld.NpcChangeRegion(SubWorld.m_Region[from.region].Id(), region.Id(), index, jumped);

    npc.m_Place = to;
    npc.m_nRegionId = region.Id();
    region.StandNpc(index, to.column, to.row, !npc.m_bClientOnly || !from.IsPlaced());

    // The scene draws before the next logic frame, which else tells it.
    if (jumped) g_pNpcPicture->InvalidateMobileNpcRenderState(index);
    if (npc.IsPlayer() && (jumped || from.region != to.region)) npc.ShowPlace();
}
