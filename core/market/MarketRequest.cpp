/*
 * Builds the header that the requests of stalls and marketplace begin with, and sends them.
 */
#include "core/market/MarketRequest.h"

#include "core/ports/ServerPort.h"

ExtensionHeader RequestHeader(std::string_view protocol, uint8_t kind, size_t size) {
    ExtensionHeader header{};
    header.id = ExtensionHeader::kFromClient;
    // Counts all bytes but one: a request of 24 bytes says 23.
    header.rest = static_cast<uint16_t>(size - 1);
    header.kind = kind;
    protocol.copy(header.protocol, sizeof(header.protocol));
    header.version = 1;
    return header;
}

bool SendToGameServer(std::span<const uint8_t> request) {
    return g_pServer->IsUsingGameSession() && g_pServer->SendPackToServer(request);
}
