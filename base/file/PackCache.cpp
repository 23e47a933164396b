/*
 * Keeps unpacked elements in a fixed set of slots, under one mutex, and replaces the one unused
 * for longest. Slots are told apart by archive address and element number, so an archive that goes
 * must be dropped: a later one at the same address would be given its bytes.
 */
#include "base/file/PackCache.h"

#include <algorithm>
#include <cstring>
#include <utility>

std::shared_ptr<PackCache> PackCache::Shared() {
    static const auto cache = std::make_shared<PackCache>();
    return cache;
}

// The caller holds m_mutex for as long as it uses the slot.
PackCache::Slot* PackCache::Find(const XPackFile* archive, int element) {
    const auto slot =
        std::ranges::find_if(m_slots, [&](const Slot& s) { return s.archive == archive && s.element == element; });
    return slot == m_slots.end() ? nullptr : &*slot;
}

bool PackCache::Copy(const XPackFile* archive, int element, size_t offset, std::span<uint8_t> out) {
    std::lock_guard lock(m_mutex);
    auto* slot = Find(archive, element);
    if (!slot) return false;
    slot->lastUse = ++m_uses;
    std::memcpy(out.data(), slot->bytes.data() + offset, out.size());
    return true;
}

void PackCache::Add(const XPackFile* archive, int element, engine::Bytes bytes) {
    std::lock_guard lock(m_mutex);
    auto* slot = Find(archive, element);  // two threads may have unpacked the same element
    // Empty slots have lastUse 0 and real uses count from 1, so empty ones are filled first.
    if (!slot) slot = &*std::ranges::min_element(m_slots, {}, &Slot::lastUse);
    std::swap(slot->bytes, bytes);
    slot->archive = archive;
    slot->element = element;
    slot->lastUse = ++m_uses;
}

void PackCache::Drop(const XPackFile* archive) {
    std::lock_guard lock(m_mutex);
    for (auto& slot : m_slots)
        if (slot.archive == archive) slot = {};
}
