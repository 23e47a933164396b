#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <vector>

/// One field that a translated message takes from the original: `count` bytes between two offsets. Both are little-endian, so a
/// field that is wider in the new message takes the narrow one and keeps its zeros.
struct FieldMove {
    uint16_t to, from, count;
    uint8_t (*map)(uint8_t) = nullptr;  ///< for a one-byte code that the two sides number differently
};

/// Appends a message to the output, all zero but for its id, and fills its fields. No longer valid once anything else is
/// appended.
class RecordWriter {
public:
    template <class Id>
    RecordWriter(std::vector<uint8_t>& out, Id id, size_t size) {
        out.resize(out.size() + size);
        m_record = std::span(out).last(size);
        m_record[0] = static_cast<uint8_t>(id);
    }

    /// A message of variable length says at offset 1 how many bytes follow its id.
    RecordWriter& length() { return put(1, static_cast<uint16_t>(m_record.size() - 1)); }

    template <class T>
    RecordWriter& put(size_t at, T value) {
        std::memcpy(&m_record[at], &value, sizeof(T));
        return *this;
    }
    RecordWriter& copy(size_t at, std::span<const uint8_t> bytes) {
        if (!bytes.empty()) std::memcpy(&m_record[at], bytes.data(), bytes.size());
        return *this;
    }
    RecordWriter& text(size_t at, std::string_view text) {
        return copy(at, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    }
    /// The moves must lie within both messages.
    RecordWriter& move(std::span<const uint8_t> message, std::span<const FieldMove> moves) {
        for (const auto& [to, from, count, map] : moves) {
            uint8_t* const target = &m_record[to];
            const uint8_t* const source = &message[from];
            if (map) {
                *target = map(*source);
                continue;
            }
            switch (count) {  // the common widths without a call
                case 1: *target = *source; break;
                case 2: std::memcpy(target, source, 2); break;
                case 4: std::memcpy(target, source, 4); break;
                case 8: std::memcpy(target, source, 8); break;
                default: std::memcpy(target, source, count);
            }
        }
        return *this;
    }

    /// The rows of a list are written like messages of their own.
    RecordWriter row(size_t at) const { return RecordWriter(m_record.subspan(at)); }
    uint8_t* at(size_t offset) { return &m_record[offset]; }

private:
    explicit RecordWriter(std::span<uint8_t> record) : m_record(record) {}

    std::span<uint8_t> m_record;
};
