#pragma once

#include "net/PayloadReader.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

// The game server numbers and lays out its messages differently from the client. What the client handles passes here on its way
// in; what belongs to a feature goes to the BridgePort. Main thread only.

/// Translates the first server message of `rest`, which reaches to the end of the payload. Appends the client records it
/// becomes: one, several, or none. The length of the server message; 0: the translation cannot go on here.
size_t TranslateServerPacket(std::span<const uint8_t> rest, std::vector<uint8_t>& out);

/// Splits a payload of the game server into the client's messages. Each server message is translated only when its turn comes:
/// the translation asks the core, and features act in it, and by then the core must have heard all that stands before.
///
///     ServerPayloadReader reader(payload);
///     for (auto message = reader.Next(); !message.empty(); message = reader.Next()) ...
class ServerPayloadReader {
public:
    explicit ServerPayloadReader(std::span<const uint8_t> payload) : m_rest(payload) {}
    ServerPayloadReader(const ServerPayloadReader&) = delete;

    /// Valid until the next call. Ends as a PayloadReader does. Where the translation cannot go on, the rest is read as it came.
    std::span<const uint8_t> Next();

private:
    std::span<const uint8_t> m_rest;  ///< still the server's
    std::vector<uint8_t> m_records;   ///< of the message whose turn it is
    PayloadReader m_reader{{}};
};
