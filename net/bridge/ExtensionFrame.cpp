/*
 * Recognises extension messages by their framing, either with a named protocol or as the older
 * toggle for masks and mantles.
 */
#include "net/bridge/ExtensionFrame.h"

#include "net/PacketReader.h"

// As 0 means failure, a sound header of kind 0 looks like a bad one. A bare header of 12 bytes
// must tell a rest of 11.
uint8_t ExtensionKind(std::span<const uint8_t> message, std::string_view protocol, bool fromServer) {
    PacketReader in(message);
    const auto header = in.record<ExtensionHeader>();
    const bool isSound = in.ok() && message.size() <= 0xFFFF &&
                         header.id == (fromServer ? ExtensionHeader::kFromServer : ExtensionHeader::kFromClient) &&
                         header.rest + 1u == message.size() &&
                         std::string_view(header.protocol, sizeof(header.protocol)) == protocol &&
                         header.version == 1 && header.reserved == 0;
    return isSound ? header.kind : 0;
}

bool IsVisualToggle(std::span<const uint8_t> message) {
    constexpr uint8_t kMask = 19, kMantle = 20;
    PacketReader in(message);
    // With a wrong id the length is not read and the later fields come from shifted offsets;
    // isHead is false by then, so the result stands.
    const bool isHead = in.u8() == ExtensionHeader::kFromClient && in.u16() == 8;
    const uint8_t item = in.u8(), isShown = in.u8();
    const uint32_t reserved = in.u32();
    return message.size() == 9 && isHead && (item == kMask || item == kMantle) && isShown < 2 && reserved == 0;
}
