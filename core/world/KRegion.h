#pragma once

#include "base/common/KLinkArray.h"
#include "core/Pools.h"
#include "core/world/Place.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

/// What a cell counts.
enum class MOVE_OBJ_KIND { Npc, Object };

/// One slot of the map's window: which characters, ground objects and missiles are in its region, and in which cells.
/// It keeps the lists itself; the records hold only their Place. Indexes and cells out of range are ignored.
class KRegion {
public:
    KRegion();

    /// Closes what was here and becomes the region at these region coordinates.
    void Load(int slot, int x, int y);
    /// Takes back the client-only characters of this region and reads its ground objects. False: no usable map path.
    bool LoadObjectC(std::string_view mapPath);
    /// Frees its missiles and ground objects; its characters stay in the set, unplaced.
    void Close();

    /// The obstacle values of a region, row after row: all 1 without any file, all 0 when its files hold no grid.
    /// Nothing is written for a map path that is not usable or a file without a head.
    static void LoadLittleMapData(int x, int y, std::string_view mapPath, std::span<int, kRegionCells> cells);

    int Slot() const { return m_slot; }           ///< kNoRegion when empty
    int Id() const { return m_id; }               ///< the same
    MapPoint Corner() const { return m_corner; }  ///< top left
    int NeighbourSlot(Neighbour direction) const { return m_neighbours[static_cast<int>(direction)]; }
    bool IsNeighbour(int slot) const;
    void Link(Neighbour direction, int slot) { m_neighbours[static_cast<int>(direction)] = slot; }

    /// Its share of a logic frame. Everything is stepped once a frame, whatever the steps move or free.
    void NewRegActivate();

    // --- Characters: AddNpc, then StandNpc whenever the cell changes, at last RemoveNpc ------------------------------

    void AddNpc(int index);  ///< at the end of the list, in no cell yet; nothing when any region lists it
    /// A listed character is now in this cell. It releases the cell that it held, and holds (counts in) this one or not.
    void StandNpc(int index, int column, int row, bool holdsCell);
    void UnlistNpc(int index);  ///< also releases the cell that it holds
    void RemoveNpc(int index);  ///< the same, and its sprites

    bool HasNpc(int index) const { return IsNpcIndex(index) && m_standing[index].order != 0; }
    bool NpcHoldsCell(int index) const { return IsNpcIndex(index) && m_standing[index].holdsCell; }
    std::span<const int> Npcs() const { return m_npcs; }  ///< in list order; valid until the list changes
    int SearchNpc(uint32_t serverId) const;               ///< 0: none

    /// The first character of a cell, in list order, that `wanted(index)` accepts; 0 when none. A cell that nobody holds
    /// counts as empty. The test must not move characters.
    template <class Test>
    int FindNpcInCell(int column, int row, Test&& wanted) const {
        if (!GetRef(column, row, MOVE_OBJ_KIND::Npc)) return 0;
        for (int index = m_firstInCell[CellNumber(column, row)]; index; index = m_standing[index].nextInCell)
            if (wanted(index)) return index;
        return 0;
    }

    // --- Ground objects and missiles ---------------------------------------------------------------------------------

    void AddObj(int index);  ///< counts it in the cell of its place
    void RemoveObj(int index);
    std::span<const int> Objects() const { return m_objects; }  ///< in list order; valid until the list changes

    void AddMissle(int index);  ///< nothing when any region lists it
    void RemoveMissle(int index) { m_missles.Remove(index); }
    bool HasMissle(int index) const { return m_missles.Contains(index); }
    int MissleCount() const { return m_missles.GetCount(); }

    // --- Cells: the operations above do the counting -----------------------------------------------------------------

    // With `_mapRefModel` 1, changes always answer true, and GetRef says only whether the cell is taken.
    bool AddRef(int column, int row, MOVE_OBJ_KIND kind);
    bool DecRef(int column, int row, MOVE_OBJ_KIND kind);
    int GetRef(int column, int row, MOVE_OBJ_KIND kind) const;

private:
    static constexpr int kNoCell = -1;

    struct Standing {
        uint64_t order = 0;  ///< rises along the list; 0: not listed
        int16_t cell = kNoCell;
        int16_t nextInCell = 0;
        bool holdsCell = false;
    };

    static constexpr int CellNumber(int column, int row) {
        const bool inside = column >= 0 && column < kRegionColumns && row >= 0 && row < kRegionRows;
        return inside ? row * kRegionColumns + column : kNoCell;
    }
    void LeaveCell(int index);
    bool StepNpcs();
    void StepObjects();
    void StepMissles();

    int m_slot = kNoRegion, m_id = kNoRegion;
    MapPoint m_corner;
    std::array<int, kNeighbours> m_neighbours;

    std::vector<int> m_npcs, m_objects;
    KLinkArray m_missles;  ///< newest first

    uint64_t m_lastOrder = 0;
    std::array<Standing, kMaxNpc> m_standing{};
    std::array<int16_t, kRegionCells> m_firstInCell{};
    std::array<std::array<int, kRegionCells>, 2> m_counts{};  ///< by MOVE_OBJ_KIND

    // Nothing calls these yet.
public:
    // Obstacles belong to the scene's place, and the client knows no traps.
    int GetBarrier() const { return 0; }
    int GetBarrierMin() const { return 0; }
    uint32_t GetTrap(int /*column*/, int /*row*/) const { return 0; }
};
