/*
 * Builds the paths of region files and reads single elements out of one. Open loads only the head,
 * which is the count and the first six table entries; Read then finds its element through that
 * head, so Open comes first.
 */
#include "core/world/RegionFile.h"

#include "base/common/Formatter.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <cstdio>

constexpr int64_t kCountSize = 4, kEntrySize = 8;
constexpr size_t kHeadSize = kCountSize + 6 * kEntrySize;  // every file has at least six elements

std::string RegionFile::PathOf(std::string_view mapPath, int x, int y, std::string_view name) {
    return std::string(mapPath) + t_sprintf("\\v_%03d\\%03d_", y, x) + std::string(name);
}

bool RegionFile::Open(std::string_view path) {
    m_head.clear();
    if (!m_file.Open(path)) return false;
    m_head.resize(kHeadSize);
    // A file of under 52 bytes (4 + 6 * 8) leaves the head empty, yet Open still returns true;
    // HasHead tells the difference.
    if (m_file.Read(m_head.data(), kHeadSize) != kHeadSize) m_head.clear();
    return true;
}

RegionFile::Extent RegionFile::ExtentOf(Element element) const {
    const int number = static_cast<int>(element);
    PacketReader head(m_head);
    const int64_t count = head.u32();
    head.skip(number * kEntrySize);
    // Offsets count from the end of the table: with 6 elements and offset 100 the start is 4 + 48
    // + 100 = 152. The braces fix the order of the two reads, offset before length.
    const Extent extent{kCountSize + count * kEntrySize + head.u32(), head.u32()};
    return head.ok() && number < count ? extent : Extent{};
}

std::vector<uint8_t> RegionFile::Read(Element element) {
    const Extent extent = ExtentOf(element);
    // Clipped to the end of the file; a start beyond it gives a negative length and so no bytes.
    const int64_t length = std::min(extent.length, m_file.Size() - extent.start);
    if (length <= 0) return {};

    std::vector<uint8_t> bytes(length);
    m_file.Seek(extent.start, SEEK_SET);
    bytes.resize(m_file.Read(bytes.data(), bytes.size()));
    return bytes;
}
