#include "core/world/KRegion.h"

#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "core/world/RegionFile.h"
#include "net/PacketReader.h"

#include <algorithm>

KRegion::KRegion() {
    m_neighbours.fill(kNoRegion);
    m_npcs.reserve(kMaxNpc);
    m_objects.reserve(kMaxObject);
    m_missles.Init(kMaxMissle);
}

// --- Loading and closing ---------------------------------------------------------------------------------------------

void KRegion::Load(int slot, int x, int y) {
    Close();
    m_slot = slot;
    m_id = RegionId(x, y);
    m_corner = {RegionX(m_id) * kRegionWidth, RegionY(m_id) * kRegionHeight};
}

bool KRegion::LoadObjectC(std::string_view mapPath) {
    if (!RegionFile::IsMapPath(mapPath)) return false;
    NpcSet.InsertNpcToRegion(m_slot);
    RegionFile file;
    if (file.Open("\\" + RegionFile::PathOf(mapPath, RegionX(m_id), RegionY(m_id))))
        ObjSet.ClientAddRegionObj(file.Read(RegionFile::Element::Objects));
    return true;
}

void KRegion::LoadLittleMapData(int x, int y, std::string_view mapPath, std::span<int, kRegionCells> cells) {
    if (!RegionFile::IsMapPath(mapPath)) return;
    RegionFile file;
    const bool isCombined = file.Open(RegionFile::PathOf(mapPath, x, y));
    if (isCombined && !file.HasHead()) return;
    const auto grid = isCombined ? file.Read(RegionFile::Element::Obstacles)
                                 : KPakFile::ReadBytes(RegionFile::PathOf(mapPath, x, y, RegionFile::kObstacles));
    if (!grid) {
        const auto exists = [&](auto name) { return KPakFile().Open(RegionFile::PathOf(mapPath, x, y, name)); };
        const bool isThere =
            std::ranges::any_of(std::array{RegionFile::kGround, RegionFile::kBuildings, RegionFile::kTraps}, exists);
        std::ranges::fill(cells, isThere ? 0 : 1);
        return;
    }

    PacketReader in(*grid);
    for (int column = 0; column < kRegionColumns; column++)  // the file has them column after column
        for (int row = 0; row < kRegionRows; row++) cells[CellNumber(column, row)] = in.i32();
    const size_t length = isCombined ? file.LengthOf(RegionFile::Element::Obstacles) : grid->size();
    if (length < cells.size_bytes()) std::ranges::fill(cells, 0);
}

void KRegion::Close() {
    while (!m_npcs.empty()) {
        const int index = m_npcs.front();
        RemoveNpc(index);
        Npc[index].m_Place.region = kNoRegion;
    }
    while (const int index = m_missles.GetFirst()) {
        RemoveMissle(index);
        MissleSet.Remove(index);
        Missle[index].m_Place.region = kNoRegion;
    }
    while (!m_objects.empty()) {
        const int index = m_objects.front();
        RemoveObj(index);
        Object_[index].Remove(false);
    }
    m_counts = {};
    m_slot = m_id = kNoRegion;
    m_neighbours.fill(kNoRegion);
}

bool KRegion::IsNeighbour(int slot) const {
    return slot != kNoRegion && std::ranges::find(m_neighbours, slot) != m_neighbours.end();
}

// --- The logic frame -------------------------------------------------------------------------------------------------
// A step may move or free any member of the list that is walked, so each walk is over a copy.

static std::vector<int> l_walked = [] {
    std::vector<int> room;
    room.reserve(kMaxMissle);
    return room;
}();

void KRegion::NewRegActivate() {
    const bool hadOwn = StepNpcs();
    StepObjects();
    StepMissles();
    if (hadOwn) ClientPlayer().Active();
}

/// True: the own character had its turn here, wherever that has taken it.
bool KRegion::StepNpcs() {
    bool hadOwn = false;
    l_walked = m_npcs;
    for (const int index : l_walked) {
        if (!HasNpc(index) || !NpcSet.TakeTurn(index)) continue;
        hadOwn |= index == OwnNpcIndex();
        Npc[index].Activate();
    }
    return hadOwn;
}

void KRegion::StepObjects() {
    l_walked = m_objects;
    for (const int index : l_walked) Object_[index].Activate();
}

/// Thousands of missiles outgrow the processor's cache, and those of one region lie scattered over the pool.
static void Prefetch(const KMissle& missle) {
    constexpr size_t kCacheLine = 64;
    for (size_t at = 0; at < sizeof(missle); at += kCacheLine)
        __builtin_prefetch(reinterpret_cast<const char*>(&missle) + at);
}

void KRegion::StepMissles() {
    constexpr int kAhead = 4;
    l_walked.clear();
    for (int index = m_missles.GetFirst(); index; index = m_missles.GetNext(index)) l_walked.push_back(index);
    for (auto oldest = l_walked.rbegin(); oldest != l_walked.rend(); ++oldest) {
        if (l_walked.rend() - oldest > kAhead) Prefetch(Missle[oldest[kAhead]]);
        if (HasMissle(*oldest)) Missle[*oldest].Activate();
    }
}

// --- Characters ------------------------------------------------------------------------------------------------------

void KRegion::AddNpc(int index) {
    const auto lists = [index](const KRegion& region) { return region.HasNpc(index); };
    if (!IsNpcIndex(index) || HasNpc(index) || std::ranges::any_of(SubWorld.m_Region, lists)) return;
    m_npcs.push_back(index);
    m_standing[index] = {.order = ++m_lastOrder};
}

void KRegion::StandNpc(int index, int column, int row, bool holdsCell) {
    if (!HasNpc(index)) return;
    LeaveCell(index);
    const int cell = CellNumber(column, row);
    if (cell == kNoCell) return;

    Standing& standing = m_standing[index];
    int16_t* link = &m_firstInCell[cell];
    while (*link && m_standing[*link].order < standing.order) link = &m_standing[*link].nextInCell;
    standing.nextInCell = *link;
    *link = static_cast<int16_t>(index);
    standing.cell = static_cast<int16_t>(cell);
    standing.holdsCell = holdsCell;
    if (holdsCell) AddRef(column, row, MOVE_OBJ_KIND::Npc);
}

void KRegion::LeaveCell(int index) {
    Standing& standing = m_standing[index];
    if (standing.cell == kNoCell) return;
    int16_t* link = &m_firstInCell[standing.cell];
    while (*link != index) link = &m_standing[*link].nextInCell;
    *link = standing.nextInCell;
    if (standing.holdsCell) DecRef(standing.cell % kRegionColumns, standing.cell / kRegionColumns, MOVE_OBJ_KIND::Npc);
    standing = {.order = standing.order};
}

void KRegion::UnlistNpc(int index) {
    if (!IsNpcIndex(index) || !HasNpc(index)) return;
    LeaveCell(index);
    m_standing[index] = {};
    std::erase(m_npcs, index);
}

void KRegion::RemoveNpc(int index) {
    UnlistNpc(index);
    if (IsNpcIndex(index)) Npc[index].RemoveRes();
}

int KRegion::SearchNpc(uint32_t serverId) const {
    const auto found = std::ranges::find(m_npcs, serverId, [](int index) { return Npc[index].m_dwServerId; });
    return found == m_npcs.end() ? 0 : *found;
}

// --- Ground objects and missiles -------------------------------------------------------------------------------------

void KRegion::AddObj(int index) {
    if (!IsObjectIndex(index) || std::ranges::find(m_objects, index) != m_objects.end()) return;
    m_objects.push_back(index);
    AddRef(Object_[index].m_Place.column, Object_[index].m_Place.row, MOVE_OBJ_KIND::Object);
}

void KRegion::RemoveObj(int index) {
    if (std::erase(m_objects, index))
        DecRef(Object_[index].m_Place.column, Object_[index].m_Place.row, MOVE_OBJ_KIND::Object);
}

void KRegion::AddMissle(int index) {
    const auto lists = [index](const KRegion& region) { return region.HasMissle(index); };
    if (std::ranges::none_of(SubWorld.m_Region, lists)) m_missles.Insert(index);
}

// --- Cells -----------------------------------------------------------------------------------------------------------

static bool OnlyTakenOrFree() { return _mapRefModel == 1; }

bool KRegion::AddRef(int column, int row, MOVE_OBJ_KIND kind) {
    const int cell = CellNumber(column, row);
    if (cell == kNoCell) return OnlyTakenOrFree();
    m_counts[static_cast<int>(kind)][cell]++;
    return true;
}

bool KRegion::DecRef(int column, int row, MOVE_OBJ_KIND kind) {
    if (!GetRef(column, row, kind)) return OnlyTakenOrFree();
    m_counts[static_cast<int>(kind)][CellNumber(column, row)]--;
    return true;
}

int KRegion::GetRef(int column, int row, MOVE_OBJ_KIND kind) const {
    const int cell = CellNumber(column, row);
    const int count = cell == kNoCell ? 0 : m_counts[static_cast<int>(kind)][cell];
    return OnlyTakenOrFree() ? std::min(count, 1) : count;
}
