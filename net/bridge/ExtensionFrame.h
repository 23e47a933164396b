#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// The newer features share one message in each direction. Those with a protocol of their own name it in a four-letter word; the
// older ones have their body at offset 4.

#pragma pack(push, 1)
struct ExtensionHeader {
    static constexpr uint8_t kFromClient = 124, kFromServer = 157;

    uint8_t id;
    uint16_t rest;  ///< bytes that follow the id
    uint8_t kind;   ///< a letter of the protocol
    char protocol[4];
    uint16_t version;  ///< 1
    uint16_t reserved;
};
#pragma pack(pop)
static_assert(sizeof(ExtensionHeader) == 12);

/// The kind of a message whose header is as the protocol wants it; 0 for others.
uint8_t ExtensionKind(std::span<const uint8_t> message, std::string_view protocol, bool fromServer);

/// The request to show or hide a mask or mantle, which names no protocol.
bool IsVisualToggle(std::span<const uint8_t> message);
