/*
 * Builds region files as strings, for tests that need exact bytes or want to spoil chosen ones.
 * Ground(), Buildings() and Obstacle() each make one section, Combined() joins sections behind a
 * table, and Path() tells where the file belongs. Ground() and Buildings() reserve their head
 * first and fill in the counts once the records are known.
 */
#pragma once

#include "core/world/Place.h"
#include "scene/place/RegionIndex.h"

#include <cstdint>
#include <cstdio>
#include <cstring>
#include <string>
#include <vector>

/// Writes the files of a region, field by field at its offset.
namespace RegionBytes {

// Grows the string if the value ends behind it and otherwise overwrites in place, so an offset of
// bytes.size() appends. Raw bytes are copied in the machine's own order: T must be trivially
// copyable, but the offset need not be aligned.
template <class T>
void Put(std::string& bytes, size_t offset, T value) {
    bytes.resize(std::max(bytes.size(), offset + sizeof(T)));
    std::memcpy(bytes.data() + offset, &value, sizeof(T));
}

struct Element {
    uint16_t column = 0, row = 0, frame = 0;
    std::string sprite;
};

struct Cover {
    MapPoint corner;
    uint16_t width = 0, height = 0;
    std::string sprite;
    uint8_t layer = 0;
    int16_t subLayer = 0;
};

inline std::string Ground(const std::vector<Element>& elements, const std::vector<Cover>& covers = {}) {
    // The head holds the number of elements, the number of covers and the start of the covers. One
    // element named Grass.spr takes 8 + 9 bytes, so its covers start at 12 + 17 = 29.
    std::string bytes(12, 0);
    for (const Element& element : elements) {
        for (const uint16_t field : {element.column, element.row, element.frame, uint16_t(element.sprite.size())})
            Put(bytes, bytes.size(), field);
        bytes += element.sprite;
    }
    Put<uint32_t>(bytes, 0, elements.size());
    Put<uint32_t>(bytes, 4, covers.size());
    Put<uint32_t>(bytes, 8, bytes.size());
    for (const Cover& cover : covers) {
        std::string record(146, 0);
        Put(record, 0, cover.corner);
        // Replaces as many zeros as the name has letters, which keeps the record at 146 bytes. The
        // name has to end before the width at 136.
        record.replace(8, cover.sprite.size(), cover.sprite);
        Put(record, 136, cover.width);
        Put(record, 138, cover.height);
        Put(record, 143, cover.layer);
        Put(record, 144, cover.subLayer);
        bytes += record;
    }
    return bytes;
}

struct Building {
    std::string sprite;
    MapPoint corner;  ///< of its picture
    int16_t width = 0, height = 0;
    MapPoint anchor, baseEnd;
    uint32_t flags = 0;
    float key = 0;
    uint16_t animation = 0;
};

struct Groups {
    std::vector<Building> points, lines, branches, aboveHead;
};

inline std::string Buildings(const Groups& groups) {
    std::string bytes(16, 0);
    for (const auto* group : {&groups.points, &groups.lines, &groups.branches, &groups.aboveHead})
        for (const Building& building : *group) {
            const auto [left, top] = building.corner;
            // A pixel is two map units high: a picture 40 high with its top at 2 ends at 82.
            const int right = left + building.width, bottom = top + 2 * building.height;
            std::string record(228, 0);
            Put(record, 0, building.flags);
            // The corners go clockwise and are 12 bytes apart; the bytes behind each MapPoint stay
            // zero.
            Put(record, 4, MapPoint{left, top});
            Put(record, 16, MapPoint{right, top});
            Put(record, 28, MapPoint{right, bottom});
            Put(record, 40, MapPoint{left, bottom});
            Put(record, 52, building.width);
            Put(record, 54, building.height);
            record.replace(56, building.sprite.size(), building.sprite);
            Put(record, 192, building.animation);
            Put(record, 196, building.anchor);
            Put(record, 208, building.baseEnd);
            Put(record, 220, building.key);
            bytes += record;
        }
    // The division drops the 16 bytes of the head: (16 + 4 * 228) / 228 = 4. The group counts that
    // follow stand in another order than the records themselves.
    Put<uint32_t>(bytes, 0, bytes.size() / 228);
    Put<uint16_t>(bytes, 4, groups.branches.size());
    Put<uint16_t>(bytes, 6, groups.lines.size());
    Put<uint16_t>(bytes, 8, groups.points.size());
    Put<uint16_t>(bytes, 10, groups.aboveHead.size());
    return bytes;
}

inline std::string Obstacle(int column, int row, uint32_t word) {
    std::string bytes(2048, 0);
    // Cells go column by column, 32 rows of 4 bytes each: cell (1, 2) is at 4 * 34 = 136.
    Put(bytes, 4 * (column * 32 + row), word);
    return bytes;
}

/// Obstacles, traps, two that the scene does not read, ground, buildings.
inline std::string Combined(const std::vector<std::string>& sections) {
    std::string table, data;
    Put<uint32_t>(table, 0, sections.size());
    for (const std::string& section : sections) {
        // Offsets count from the end of the table and not from the start of the file. For six
        // sections the table takes 4 + 6 * 8 = 52 bytes.
        Put<uint32_t>(table, table.size(), data.size());
        Put<uint32_t>(table, table.size(), section.size());
        data += section;
    }
    return table + data;
}

inline std::string Path(RegionIndex index, const std::string& name = "Region_C.dat", const std::string& map = "town") {
    char prefix[40];
    // The row comes before the column: (12, 34) gives "/v_034/012_".
    std::snprintf(prefix, sizeof prefix, "/v_%03d/%03d_", index.y, index.x);
    return "maps/" + map + prefix + name;
}

}  // namespace RegionBytes
