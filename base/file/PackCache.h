#pragma once

#include "engine/io/Files.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>

class XPackFile;

/// The ten pack elements that were read last, unpacked, so that a file read in small pieces is unpacked once. All archives
/// and threads share it.
class PackCache {
public:
    static std::shared_ptr<PackCache> Shared();

    /// Copies a part of an element that lies within it; false when the element is not here.
    bool Copy(const XPackFile* archive, int element, size_t offset, std::span<uint8_t> out);
    void Add(const XPackFile* archive, int element, engine::Bytes bytes);
    void Drop(const XPackFile* archive);

private:
    struct Slot {
        const XPackFile* archive = nullptr;
        int element = -1;
        uint64_t lastUse = 0;
        engine::Bytes bytes;
    };
    Slot* Find(const XPackFile* archive, int element);

    std::mutex m_mutex;
    std::array<Slot, 10> m_slots;
    uint64_t m_uses = 0;
};
