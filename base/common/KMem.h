// Nothing calls these yet.

#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

// Guarded blocks: releasing one twice, or an address that is none, does nothing. Any thread may call.

void* g_MemAlloc(size_t size);
void g_MemFree(void* block);

void g_MemXore(void* buffer, size_t length, uint64_t value);  ///< XORs 8 bytes at a time; the length is a multiple of 8

/// Owns one block whose bytes are kept when it is asked for the same size again.
class KMemClass {
public:
    void* Alloc(size_t size);  ///< not cleared
    void Free();

    void* GetMemPtr() const { return m_block.get(); }
    size_t GetMemLen() const { return m_size; }

private:
    std::unique_ptr<void, void (*)(void*)> m_block{nullptr, g_MemFree};
    size_t m_size = 0;
};

/// Hands out many small blocks that are released together. They are aligned for pointers and not cleared.
class KMemStack {
public:
    void* Push(size_t size);  ///< null once all chunks are full
    void Init(size_t chunkSize);
    void FreeAllChunks();

    size_t GetChunkSize() const { return m_chunkSize; }
    size_t GetStackSize() const { return m_chunks.empty() ? 0 : m_used + m_chunkSize * (m_chunks.size() - 1); }

private:
    static constexpr size_t kMaxChunks = 250;

    std::vector<std::unique_ptr<std::byte[]>> m_chunks;
    size_t m_used = 0;           // bytes of the last chunk
    size_t m_capacity = 0;       // all bytes of the last chunk
    size_t m_chunkSize = 65536;  // of the next chunk; a larger request raises it
};
