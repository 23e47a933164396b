/*
 * Holds the world's books against each other and stops at the first contradiction, which it
 * describes. Characters come first, then the cells of each region; on the same walk the regions'
 * objects and missiles are summed. The sums must equal the pools' own counts, so an entry that is
 * missing from the lists shows up as a wrong total.
 */
#include "tests/core/Consistency.h"

#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

using testing::AssertionFailure;
using testing::AssertionResult;
using testing::AssertionSuccess;

static AssertionResult CharactersAreListed() {
    for (int index = 1; index < kMaxNpc; index++) {
        const KNpc& npc = Npc[index];
        if (npc.InUse() != NpcSet.InUse(index)) return AssertionFailure() << "character " << index << " is lost";
        // Asks every slot and not only the character's own, so that an index left behind in a
        // former region is found too.
        for (int slot = 0; slot < kRegionSlots; slot++)
            if (SubWorld.m_Region[slot].HasNpc(index) != (npc.InUse() && npc.m_Place.region == slot))
                return AssertionFailure()
                       << "character " << index << " of slot " << npc.m_Place.region << " and list " << slot;
    }
    return AssertionSuccess();
}

static AssertionResult CellsCount(const KRegion& region) {
    int npcs[kRegionColumns][kRegionRows] = {}, objects[kRegionColumns][kRegionRows] = {};
    // A listed character that does not hold its cell adds nothing here, though it stays in the
    // list.
    for (const int index : region.Npcs())
        npcs[Npc[index].m_Place.column][Npc[index].m_Place.row] += region.NpcHoldsCell(index);
    for (const int index : region.Objects()) objects[Object_[index].m_Place.column][Object_[index].m_Place.row]++;

    // With model 1 a cell shows at most 1: two objects on one cell are counted as 2 here and
    // compared as 1.
    const auto shown = [](int count) { return _mapRefModel == 1 ? std::min(count, 1) : count; };
    for (int column = 0; column < kRegionColumns; column++)
        for (int row = 0; row < kRegionRows; row++)
            if (region.GetRef(column, row, MOVE_OBJ_KIND::Npc) != shown(npcs[column][row]) ||
                region.GetRef(column, row, MOVE_OBJ_KIND::Object) != shown(objects[column][row]))
                return AssertionFailure() << "cell " << column << ", " << row << " of slot " << region.Slot();
    return AssertionSuccess();
}

AssertionResult WorldIsConsistent() {
    if (auto listed = CharactersAreListed(); !listed) return listed;
    int objects = 0, missles = 0;
    for (const KRegion& region : SubWorld.m_Region) {
        if (auto counted = CellsCount(region); !counted) return counted;
        objects += static_cast<int>(region.Objects().size());
        missles += region.MissleCount();
    }
    if (objects != ObjSet.GetCount())
        return AssertionFailure() << objects << " of " << ObjSet.GetCount() << " objects are listed";
    if (missles != MissleSet.GetCount())
        return AssertionFailure() << missles << " of " << MissleSet.GetCount() << " missiles are listed";
    // Equal totals could still hide a missile in the wrong region's list, so each one is looked
    // up. IsPlaced is asked first because the region then serves as an index.
    for (int index = MissleSet.GetNextIdx(0); index; index = MissleSet.GetNextIdx(index))
        if (!Missle[index].m_Place.IsPlaced() || !SubWorld.m_Region[Missle[index].m_Place.region].HasMissle(index))
            return AssertionFailure() << "missile " << index << " is not in its region's list";
    return AssertionSuccess();
}
