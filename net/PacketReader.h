#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>

/// Reads little-endian, unaligned fields of a message from the front to the back. Past the end everything is 0 and `ok` turns
/// false for good, so a handler reads all its fields and asks once.
class PacketReader {
public:
    explicit PacketReader(std::span<const uint8_t> bytes) : m_bytes(bytes) {}

    uint8_t u8() { return Take<uint8_t>(); }
    uint16_t u16() { return Take<uint16_t>(); }
    uint32_t u32() { return Take<uint32_t>(); }
    uint64_t u64() { return Take<uint64_t>(); }
    int8_t i8() { return Take<int8_t>(); }
    int16_t i16() { return Take<int16_t>(); }
    int32_t i32() { return Take<int32_t>(); }
    int64_t i64() { return Take<int64_t>(); }
    template <class T>
    T record() {  ///< a packed struct
        return Take<T>();
    }

    std::span<const uint8_t> bytes(size_t count) {
        if (!Has(count)) return {};
        const auto taken = m_bytes.subspan(m_at, count);
        m_at += count;
        return taken;
    }
    /// A text field of fixed width: the bytes up to the first zero.
    std::string_view text(size_t width) {
        const auto field = bytes(width);
        if (field.empty()) return {};
        const std::string_view all(reinterpret_cast<const char*>(field.data()), field.size());
        return all.substr(0, all.find('\0'));
    }
    /// The same for a field that may end with the message.
    std::string_view textUpTo(size_t width) { return text(width < left() ? width : left()); }

    PacketReader& skip(size_t count) {
        if (Has(count)) m_at += count;
        return *this;
    }
    /// Goes on at an offset from the message's first byte.
    PacketReader& at(size_t offset) {
        m_at = 0;
        return skip(offset);
    }
    std::span<const uint8_t> whole() const { return m_bytes; }  ///< from the first byte on, wherever the reader stands
    size_t left() const { return m_bytes.size() - m_at; }
    bool ok() const { return m_ok; }

private:
    bool Has(size_t count) {
        if (count > left()) m_ok = false;
        return m_ok;
    }
    template <class T>
    T Take() {
        T value{};
        if (!Has(sizeof(T))) return value;
        std::memcpy(&value, m_bytes.data() + m_at, sizeof(T));
        m_at += sizeof(T);
        return value;
    }

    std::span<const uint8_t> m_bytes;
    size_t m_at = 0;
    bool m_ok = true;
};
