#pragma once

#include <cstdint>
#include <optional>

// The geometry of a map. It is cut into regions, and those into cells; the client keeps a window of 3 x 3 regions around
// the own character. On the screen the y axis is drawn at half scale.

inline constexpr int kCellSize = 32;  ///< map pixels, either way
inline constexpr int kRegionColumns = 16, kRegionRows = 32;
inline constexpr int kRegionCells = kRegionColumns * kRegionRows;
inline constexpr int kRegionWidth = kRegionColumns * kCellSize,
                     kRegionHeight = kRegionRows * kCellSize;  ///< map pixels
inline constexpr int kRegionSlots = 9;                         ///< regions in the window
inline constexpr int kFinePerPixel = 1024;                     ///< offsets and steps are "fine": 1/1024 map pixel
inline constexpr int kFinePerCell = kCellSize * kFinePerPixel;
inline constexpr int kNoRegion = -1;  ///< as a slot and as a region id

constexpr bool IsRegionSlot(int slot) { return slot >= 0 && slot < kRegionSlots; }

/// A position on the map, in map pixels.
struct MapPoint {
    int x = 0, y = 0;
    bool operator==(const MapPoint&) const = default;
};

/// A position in the view, in screen pixels from its top left corner.
struct ViewPoint {
    int x = 0, y = 0;
    bool operator==(const ViewPoint&) const = default;
};

int64_t DistanceSquare(MapPoint a, MapPoint b);  ///< saturates
int Distance(MapPoint a, MapPoint b);            ///< the whole part; saturates

// A region's id names it on the whole map: its row among the regions in the high 16 bits, its column in the low ones.
// Both are signed, for the window reaches over the edge of the map.
constexpr int RegionId(int x, int y) { return static_cast<int>(static_cast<uint32_t>(y) << 16 | (x & 0xFFFF)); }
constexpr int RegionX(int id) { return static_cast<int16_t>(id); }
constexpr int RegionY(int id) { return id >> 16; }
constexpr int RegionIdAt(MapPoint point) { return RegionId(point.x / kRegionWidth, point.y / kRegionHeight); }

/// The order in which a region names its neighbours.
enum class Neighbour { South, SouthWest, West, NorthWest, North, NorthEast, East, SouthEast };
inline constexpr int kNeighbours = 8;

/// Where a character, a missile or a ground object is in the loaded window.
struct Place {
    int region = kNoRegion;        ///< slot 0..8 of the window
    int column = 0, row = 0;       ///< the cell in that region
    int offsetX = 0, offsetY = 0;  ///< fine, inside the cell: 0..kFinePerCell

    static Place At(MapPoint point);  ///< not placed, and all else 0, outside the window

    bool IsPlaced() const { return IsRegionSlot(region); }
    MapPoint Point() const;  ///< (0, 0) when not placed

    /// The cell so many columns and rows away, with the same offsets. It crosses one border each way at most, first that of
    /// the columns; nothing when the cell is further away or the way leaves the window.
    std::optional<Place> Shifted(int columns, int rows) const;

    /// After a fine step, into the next cell at most; nothing when that leaves the window. An offset of exactly one cell
    /// stays in its cell.
    std::optional<Place> Stepped(int fineX, int fineY) const;

    bool operator==(const Place&) const = default;
};
