// How the map is opened, and how its window of regions follows the own character.

#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/PlacePort.h"
#include "core/world/KSubWorld.h"
#include "core/world/RegionFile.h"

#include <algorithm>
#include <cstdlib>

// --- The map ---------------------------------------------------------------------------------------------------------

void KSubWorld::Close() {
    // Without a map id, the next LoadMapC opens its map anew. m_centreSlot is kept, and the first
    // centre region goes into that slot.
    for (KRegion& region : m_Region) region.Close();
    m_nMapId = kNoMap;
    m_flags = 0;
}

void KSubWorld::OpenMap(int mapId) {
    g_pGameWorld->closeMaxMap();
    Close();
    g_pPlace->ClosePlace();
    // Comes after Close, which would wipe the flags that are read here.
    ReadMapList(mapId);

    m_nMapId = mapId;
    g_pPlace->OpenPlace(mapId);
    g_pAssistant->LoadDataMap(mapId);
    if (KIniFile backgrounds; backgrounds.Load(t_sprintf("\\maps\\scrollsetting\\%d_scroll.ini", mapId)))
        g_pPlace->LoadIni(backgrounds);
    else
        g_pPlace->ClearBgInfo();
}

/// A list such as "NATIONALWAR | NOTIMELIMIT".
static uint32_t ParseMapFlags(std::string list) {
    static constexpr std::pair<std::string_view, MapFlag> kFlags[] = {
        {"NOTONGCLAIMWAR", MapFlag::NoTongClaimWar},
        {"NATIONALWAR", MapFlag::NationalWar},
        {"NOTIMELIMIT", MapFlag::NoTimeLimit},
    };
    // With the blanks gone, tokens can be compared whole; an unknown one sets no flag.
    std::erase_if(list, [](char c) { return c == ' ' || c == '\t'; });
    uint32_t flags = 0;
    for (const std::string& token : split_str(list, "|"))
        for (const auto& [name, flag] : kFlags)
            if (token == name) flags |= static_cast<uint32_t>(flag);
    return flags;
}

/// Read anew for each map: the server may have replaced the list.
void KSubWorld::ReadMapList(int mapId) {
    g_SetFilePath("/");
    KIniFile list;
    list.Load("settings\\MapList.ini");
    const std::string key = std::to_string(mapId);
    m_flags = ParseMapFlags(list.GetString("List", key + "_NewWorldParam"));

    const std::string folder = list.GetString("List", key);
    m_mapPath = "maps\\" + folder;
    // The folder is tested by itself, for "maps\" alone would pass IsMapPath. Of the 79 characters
    // allowed, those five leave 74 for the folder.
    if (folder.empty() || !RegionFile::IsMapPath(m_mapPath)) m_mapPath.clear();
}

// --- The window ------------------------------------------------------------------------------------------------------

static int NeighbourId(int regionId, Neighbour direction) {
    // In the order of Neighbour, whose value is the index; y grows southwards.
    static constexpr struct {
        int x, y;
    } kSteps[kNeighbours] = {{0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}};
    const auto step = kSteps[static_cast<int>(direction)];
    // West of (0, 0) lies (-1, 0) with the id 65535, from which RegionX gets -1 back through its
    // 16-bit cast.
    return RegionId(RegionX(regionId) + step.x, RegionY(regionId) + step.y);
}

int KSubWorld::FindRegion(int regionId) const {
    const auto found = std::ranges::find(m_Region, regionId, &KRegion::Id);
    return found == m_Region.end() ? kNoRegion : found->Slot();
}

// Makes the given region the centre, then fills the slots around it and links them. Without a
// centre it returns false, but a new map has been opened by then.
bool KSubWorld::LoadMapC(int mapId, int centreId, bool focusFlag) {
    if (mapId != m_nMapId) OpenMap(mapId);
    if (centreId == kNoRegion) return false;

    // A region already in the window stays in its slot and only the centre moves there; otherwise
    // the new region takes over the slot of the old centre.
    if (const int slot = FindRegion(centreId); slot != kNoRegion)
        m_centreSlot = slot;
    else
        LoadRegion(m_centreSlot, centreId);
    const MapPoint corner = m_Region[m_centreSlot].Corner();
    g_pPlace->SetFocusPosition(corner.x, corner.y, focusFlag);
    LoadNeighbours();
    // Comes last, as links are slot numbers and loading changes which region a slot holds.
    LinkRegions();
    return true;
}

void KSubWorld::LoadRegion(int slot, int regionId) {
    m_Region[slot].Load(slot, RegionX(regionId), RegionY(regionId));
    m_Region[slot].LoadObjectC(m_mapPath);
}

// Measured from the region in the centre slot, so that slot must hold the new centre before this
// is asked. The centre itself counts as inside.
bool KSubWorld::IsInWindow(const KRegion& region) const {
    const int centre = m_Region[m_centreSlot].Id();
    return region.Id() != kNoRegion && std::abs(RegionX(region.Id()) - RegionX(centre)) <= 1 &&
           std::abs(RegionY(region.Id()) - RegionY(centre)) <= 1;
}

/// The region at (-1, -1) has the id that means none: it stays absent, and its slot empty.
void KSubWorld::LoadNeighbours() {
    // Closing first frees the slots that loading needs, since nine regions at most are wanted for
    // nine slots. When the centre goes from (5, 5) to (6, 5), the three regions with x = 4 close,
    // six stay and three with x = 7 load.
    for (KRegion& region : m_Region)
        if (!IsInWindow(region)) region.Close();
    for (int direction = 0; direction < kNeighbours; direction++) {
        const int id = NeighbourId(m_Region[m_centreSlot].Id(), Neighbour{direction});
        if (id == kNoRegion || FindRegion(id) != kNoRegion) continue;
        const auto empty = std::ranges::find(m_Region, kNoRegion, &KRegion::Id);
        LoadRegion(static_cast<int>(empty - m_Region.begin()), id);
    }
}

void KSubWorld::LinkRegions() {
    for (KRegion& region : m_Region) {
        // Regions that stayed are linked anew too, for their neighbours may have closed or just
        // been loaded.
        if (region.Id() == kNoRegion) continue;
        for (int direction = 0; direction < kNeighbours; direction++)
            region.Link(Neighbour{direction}, FindRegion(NeighbourId(region.Id(), Neighbour{direction})));
    }
}

// --- From region to region -------------------------------------------------------------------------------------------

void KSubWorld::NpcChangeRegion(int oldRegionId, int newRegionId, int index, bool focusFlag) {
    if (!IsNpcIndex(index)) return;
    const bool wasPlaced = oldRegionId != kNoRegion;
    // Whoever was not placed before needs a region that is loaded already; only the move of the
    // placed own character shifts the window.
    if (!wasPlaced && FindRegion(newRegionId) == kNoRegion) return;

    // Who only crosses a border keeps its picture: name, bubble and trail would blink and be made anew.
    for (KRegion& region : m_Region) region.UnlistNpc(index);
    // Done before the slot is looked up below, because the shift may load the new region and close
    // others.
    if (wasPlaced && index == OwnNpcIndex()) LoadMapC(m_nMapId, newRegionId, focusFlag);

    KNpc& npc = Npc[index];
    // The place holds a slot of the window, m_nRegionId the id on the whole map.
    npc.m_Place.region = FindRegion(newRegionId);
    if (npc.IsPlaced()) {
        m_Region[npc.m_Place.region].AddNpc(index);
        npc.m_nRegionId = newRegionId;
    } else {
        npc.RemoveRes();
    }
    g_pPlace->StartPainting();
}

// Takes slots, where NpcChangeRegion takes region ids. A new slot of kNoRegion removes the missile
// from MissleSet altogether.
void KSubWorld::MissleChangeRegion(int oldSlot, int newSlot, int index) {
    if (!IsMissleIndex(index)) return;
    if (IsRegionSlot(oldSlot)) m_Region[oldSlot].RemoveMissle(index);
    if (IsRegionSlot(newSlot))
        m_Region[newSlot].AddMissle(index);
    else if (newSlot == kNoRegion)
        MissleSet.Remove(index);
}
