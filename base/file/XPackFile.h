#pragma once

#include "base/file/KSprFile.h"
#include "base/file/PackCache.h"
#include "base/file/PackFormat.h"
#include "base/file/XPackElemFileRef.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// One archive of game data. Elements are found by the 32-bit id of their name and unpacked on reading. An archive never
/// changes once it is open, so any number of threads may read it; it closes when nobody refers to it any more.
class XPackFile : public std::enable_shared_from_this<XPackFile> {
public:
    /// Null when the file is missing or no sound archive.
    static std::shared_ptr<const XPackFile> Open(const std::string& path, int packNumber);
    ~XPackFile();

    bool XFindElemFile(uint32_t id, XPackElemFileRef& ref) const;

    /// Copies from the reference's position on and moves it; returns the number of bytes copied.
    size_t XElemFileRead(XPackElemFileRef& ref, void* out, size_t count) const;

    std::optional<KSprFile> GetSprHeader(const XPackElemFileRef& ref) const;

    /// A frame of a split sprite; empty when it cannot be read.
    engine::Bytes GetSprFrame(const KSprFile& sprite, int frame) const;

private:
    explicit XPackFile(int file) : m_file(file) {}
    bool ReadIndex();
    bool DirectRead(std::span<uint8_t> out, uint64_t offset) const;
    bool ExtractRead(std::span<uint8_t> out, uint8_t method, uint64_t offset, size_t stored) const;
    bool ReadElemFile(const XPackIndexEntry& entry, std::span<uint8_t> out) const;
    bool ReadAnew(const XPackIndexEntry& entry, const XPackElemFileRef& ref, std::span<uint8_t> wanted) const;
    const XPackIndexEntry* EntryOf(const XPackElemFileRef& ref) const;

    int m_file;
    int m_packNumber = -1;
    uint64_t m_size = 0;  ///< of the archive in bytes
    std::vector<XPackIndexEntry> m_index;
    std::shared_ptr<PackCache> m_cache = PackCache::Shared();
};
