#pragma once

#include "net/ThreadLayer.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

/// A block of memory of fixed size that bytes are read into. It comes from a pool and goes back to it with its `Ref`.
class CIOBuffer {
public:
    class Allocator;
    struct Release {
        void operator()(CIOBuffer* buffer) const;
    };
    using Ref = std::unique_ptr<CIOBuffer, Release>;

    void Empty() { m_used = 0; }
    bool AddData(std::span<const uint8_t> bytes);  ///< all of them or, when they do not fit, none; may be its own bytes

    std::span<uint8_t> Window() { return {m_block.get() + m_used, m_capacity - m_used}; }  ///< free, for the next read
    void Filled(size_t count) { m_used += count; }  ///< so many bytes were read into the window

    std::span<const uint8_t> Data() const { return {m_block.get(), m_used}; }

private:
    CIOBuffer(Allocator& pool, size_t capacity);

    Allocator& m_pool;
    const size_t m_capacity;
    size_t m_used = 0;
    const std::unique_ptr<uint8_t[]> m_block;
};

/// Keeps buffers that were given back for the next who needs one. Any thread may use it; it outlives its buffers.
class CIOBuffer::Allocator {
public:
    Allocator(size_t bufferSize, size_t freeLimit) : m_bufferSize(bufferSize), m_freeLimit(freeLimit) {}

    Ref Allocate();  ///< an empty buffer

private:
    friend Release;

    const size_t m_bufferSize;
    const size_t m_freeLimit;  ///< 0: keep all
    CCriticalSection m_lock;
    std::vector<std::unique_ptr<CIOBuffer>> m_free;

    // Nothing calls these yet.
public:
    void Flush();  ///< lets go of the free ones
};
