#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace practice {

/// First byte and length of a message. Those without a length tell it: at offset 1 stands how many bytes follow the first.
struct MessageKind {
    uint8_t id;
    uint16_t size = 0;
};

/// A message to send. Its fields are little-endian and go to their offsets; all others are 0.
class Message {
public:
    explicit Message(MessageKind kind) : Message(kind, kind.size) {}
    Message(MessageKind kind, size_t size) : m_bytes(size) {
        m_bytes.at(0) = kind.id;
        if (kind.size == 0) Put(1, static_cast<uint16_t>(size - 1));
    }

    template <class Number>
    Message& Put(size_t at, Number value) {
        std::memcpy(Field(at, sizeof(value)), &value, sizeof(value));
        return *this;
    }
    Message& Text(size_t at, std::string_view text) {
        if (!text.empty()) std::memcpy(Field(at, text.size()), text.data(), text.size());
        return *this;
    }

    operator std::span<const uint8_t>() const { return m_bytes; }
    bool operator==(std::span<const uint8_t> other) const { return std::ranges::equal(m_bytes, other); }

private:
    uint8_t* Field(size_t at, size_t size) {
        if (at + size > m_bytes.size()) throw std::out_of_range("a field beyond the end of its message");
        return &m_bytes[at];
    }

    std::vector<uint8_t> m_bytes;
};

/// A field of a received message; 0 where the message is too short for it.
template <class Number>
Number Get(std::span<const uint8_t> message, size_t at) {
    Number value{};
    if (at + sizeof(value) <= message.size()) std::memcpy(&value, &message[at], sizeof(value));
    return value;
}

/// The text of such a field, up to its first zero; empty where the message is too short.
inline std::string GetText(std::span<const uint8_t> message, size_t at, size_t width) {
    if (at + width > message.size()) return {};
    const auto field = message.subspan(at, width);
    return {field.begin(), std::find(field.begin(), field.end(), 0)};
}

}  // namespace practice
