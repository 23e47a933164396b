/*
 * Cuts a payload into messages, finding each length from the id in the first byte. Next asks
 * Measure, takes that many bytes off the front of the rest and returns them, or goes on if nothing
 * handles the record. Once the cut-off flag is set, each later call returns empty.
 */
#include "net/PayloadReader.h"

#include "net/PacketReader.h"
#include "net/ServerMessageId.h"

#include <optional>

constexpr int kVariable = -1;
constexpr auto kServerSwitch = static_cast<uint8_t>(ServerMessageId::SwitchServer);
constexpr uint8_t kFirstId = 65, kLastId = 253;

// Records that the translation makes but nothing handles: the core does not know their lengths.
static std::optional<int> SizeOfUnhandled(uint8_t id) {
    switch (id) {
        case 188:
        case 189: return kVariable;
        case 191: return 7;
        case 202: return 9;
        default: return {};
    }
}

bool IsWager(std::span<const uint8_t> message) {
    if (message.empty() || message[0] != 157) return false;
    PacketReader in(message);
    const uint16_t length = in.skip(1).u16();
    const uint8_t kind = in.u8();
    // A message too short for these fields reads as zeros and an empty text, so it fails the test.
    return length >= 11 && (kind == 'f' || kind == 'g') && in.text(4) == "OTT1";
}

// The length that the message should have; 0 where the payload ends.
size_t PayloadReader::Measure() const {
    const uint8_t id = m_rest[0];
    if (id == kServerSwitch) return 23;
    if (id < kFirstId || id > kLastId) return 0;
    int size = kVariable;
    if (!IsWager(m_rest)) size = SizeOfUnhandled(id).value_or(m_sizeOf(id));
    if (size >= 0) return size;

    PacketReader in(m_rest);
    // The field leaves out the id byte: 10 means 11 bytes in all. Fewer than 3 could not even hold
    // id and field.
    const size_t length = size_t{1} + in.skip(1).u16();
    return in.ok() && length >= 3 ? length : 0;
}

std::span<const uint8_t> PayloadReader::Next() {
    while (!m_isCutOff && !m_rest.empty()) {
        const size_t length = Measure();
        m_isCutOff = length == 0 || length > m_rest.size();
        if (m_isCutOff) break;
        const auto message = m_rest.first(length);
        m_rest = m_rest.subspan(length);
        // The switch message itself is still returned; the flag stops the call after it, and
        // IsCutOff answers true from here on.
        m_isCutOff = message[0] == kServerSwitch;
        if (!SizeOfUnhandled(message[0])) return message;
    }
    return {};
}
