#pragma once

#include "net/ClientMessageId.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

/// A message to the server, written from the front to the back, packed and little-endian:
///
///     ClientMessage(ClientMessageId::Run).i32(x).i32(y).Send();
///
/// Sending allocates nothing once a message of that size has been sent before.
class ClientMessage {
public:
    explicit ClientMessage(ClientMessageId id);
    ~ClientMessage();
    ClientMessage(const ClientMessage&) = delete;

    // Each keeps the low bytes of a wider number.
    ClientMessage& u8(int64_t value) { return Number(value, 1); }
    ClientMessage& u16(int64_t value) { return Number(value, 2); }
    ClientMessage& u32(int64_t value) { return Number(value, 4); }
    ClientMessage& i32(int64_t value) { return Number(value, 4); }
    ClientMessage& i64(int64_t value) { return Number(value, 8); }

    ClientMessage& zeros(size_t count);
    ClientMessage& bytes(std::span<const uint8_t> bytes);
    ClientMessage& bytes(std::string_view bytes);
    /// A field of fixed width: at most `width` - 1 bytes of the text, then zeros.
    ClientMessage& text(std::string_view text, size_t width);
    /// A message of variable length: 16 bits that `Send` fills with the number of bytes behind the id.
    ClientMessage& length();

    bool Send();  ///< as `ServerPort::SendPackToServer`

private:
    ClientMessage& Number(int64_t value, size_t width);

    std::vector<uint8_t> m_bytes;
    size_t m_lengthAt = 0;
};
