// Nothing calls these yet.

#include "base/common/KMem.h"

#include <cstring>
#include <mutex>
#include <unordered_map>

namespace {

// Blocks are found by their address, never by what stands before it: that memory may be gone.
struct LiveBlocks {
    std::mutex lock;
    std::unordered_map<void*, std::unique_ptr<std::byte[]>> blocks;
};

}  // namespace

static LiveBlocks& Live() {
    static auto* live = new LiveBlocks;  // outlives every static object that frees a block at exit
    return *live;
}

void* g_MemAlloc(size_t size) {
    auto block = std::make_unique_for_overwrite<std::byte[]>(size);
    void* address = block.get();
    std::lock_guard guard(Live().lock);
    Live().blocks.emplace(address, std::move(block));
    return address;
}

void g_MemFree(void* block) {
    std::lock_guard guard(Live().lock);
    Live().blocks.erase(block);
}

void g_MemXore(void* buffer, size_t length, uint64_t value) {
    auto* at = static_cast<std::byte*>(buffer);
    for (const auto* end = at + length; at < end; at += sizeof value) {
        uint64_t word;
        std::memcpy(&word, at, sizeof word);
        word ^= value;
        std::memcpy(at, &word, sizeof word);
    }
}

void* KMemClass::Alloc(size_t size) {
    if (m_block && size == m_size) return m_block.get();
    Free();
    m_block.reset(g_MemAlloc(size));
    m_size = size;
    return m_block.get();
}

void KMemClass::Free() {
    m_block.reset();
    m_size = 0;
}

void* KMemStack::Push(size_t size) {
    if (size == 0 && m_chunks.empty()) return nullptr;
    constexpr size_t kAlign = alignof(void*);
    const size_t start = (m_used + kAlign - 1) / kAlign * kAlign;
    if (!m_chunks.empty() && start <= m_capacity && size <= m_capacity - start) {
        m_used = start + size;
        return m_chunks.back().get() + start;
    }
    if (m_chunks.size() == kMaxChunks) return nullptr;
    m_chunkSize = std::max(m_chunkSize, size);
    m_chunks.push_back(std::make_unique_for_overwrite<std::byte[]>(m_chunkSize));
    m_capacity = m_chunkSize;
    m_used = size;
    return m_chunks.back().get();
}

void KMemStack::Init(size_t chunkSize) {
    FreeAllChunks();
    m_chunkSize = chunkSize;
}

void KMemStack::FreeAllChunks() {
    m_chunks.clear();
    m_used = m_capacity = 0;
}
