#pragma once

#include "base/file/KPakFile.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The file that holds all of one region of a map: a count of elements, an offset and a length for each, then the elements.
class RegionFile {
public:
    enum class Element { Obstacles = 0, Traps = 1, Objects = 3, Ground = 4, Buildings = 5 };

    static constexpr std::string_view kName = "Region_C.dat";
    // Of a region in separate files.
    static constexpr std::string_view kGround = "Ground.dat", kBuildings = "BuildinObj.Dat",
                                      kObstacles = "OBSTACLE.DAT", kTraps = "Trap.dat";
    static constexpr size_t kLongestMapPath = 79;

    static bool IsMapPath(std::string_view mapPath) { return !mapPath.empty() && mapPath.size() <= kLongestMapPath; }
    /// Of any file of a region: "maps\town\v_005\012_Region_C.dat" for that at (12, 5).
    static std::string PathOf(std::string_view mapPath, int x, int y, std::string_view name = kName);

    bool Open(std::string_view path);  ///< false: missing
    bool HasHead() const { return !m_head.empty(); }
    std::vector<uint8_t> Read(Element element);  ///< as much of it as the file holds
    size_t LengthOf(Element element) const { return ExtentOf(element).length; }

private:
    struct Extent {
        int64_t start = 0, length = 0;
    };
    Extent ExtentOf(Element element) const;

    KPakFile m_file;
    std::vector<uint8_t> m_head;
};
