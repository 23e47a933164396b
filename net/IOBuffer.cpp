#include "net/IOBuffer.h"

#include <cstring>

CIOBuffer::CIOBuffer(Allocator& pool, size_t capacity)
    : m_pool(pool), m_capacity(capacity), m_block(std::make_unique_for_overwrite<uint8_t[]>(capacity)) {}

bool CIOBuffer::AddData(std::span<const uint8_t> bytes) {
    const auto window = Window();
    if (bytes.size() > window.size()) return false;
    if (!bytes.empty()) std::memmove(window.data(), bytes.data(), bytes.size());
    m_used += bytes.size();
    return true;
}

void CIOBuffer::Release::operator()(CIOBuffer* buffer) const {
    std::unique_ptr<CIOBuffer> free(buffer);
    Allocator& pool = buffer->m_pool;
    const CCriticalSection::Owner lock(pool.m_lock);
    if (pool.m_freeLimit == 0 || pool.m_free.size() < pool.m_freeLimit) pool.m_free.push_back(std::move(free));
}

CIOBuffer::Ref CIOBuffer::Allocator::Allocate() {
    const CCriticalSection::Owner lock(m_lock);
    if (m_free.empty()) return Ref(new CIOBuffer(*this, m_bufferSize));
    Ref buffer(m_free.back().release());
    m_free.pop_back();
    buffer->Empty();
    return buffer;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void CIOBuffer::Allocator::Flush() {
    const CCriticalSection::Owner lock(m_lock);
    m_free.clear();
}
