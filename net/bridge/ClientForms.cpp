/*
 * Decides whether the length and content of the less regular client messages agree, so that a row
 * of the translation table can depend on it. The tests only look at the bytes and change nothing.
 * Those that begin with Tells rely on it for more than the count: its least length proves that the
 * fixed offsets read afterwards exist.
 */
#include "net/bridge/ClientForms.h"

#include "net/bridge/Check146.h"
#include "net/bridge/ExtensionFrame.h"
#include "net/bridge/KMarketplaceWire.h"
#include "net/bridge/KStallPriceWire.h"
#include "net/bridge/ObjBufferReader.h"

#include <string_view>

static bool HasZero(std::span<const uint8_t> bytes) { return std::ranges::count(bytes, 0) > 0; }

static bool Begins(std::span<const uint8_t> message, size_t at, std::string_view text) {
    return message.size() >= at + text.size() && std::ranges::equal(message.subspan(at, text.size()), text);
}

// The lengths of the texts stand at 5 (one byte) and 6 (two bytes), and 16 bytes belong to neither
// text. Texts of 10 and 20 bytes thus need a message of 46.
bool IsTwoTexts(std::span<const uint8_t> message) {
    if (!Tells<15, 287>(message)) return false;
    const size_t first = message[5], second = PacketReader(message).at(6).u16();
    return first <= 64 && second <= 272 && message.size() == first + second + 16;
}

// Kinds below 8 pass by their number alone; a higher one must satisfy the visual toggle or one of
// the two wire checks.
bool IsExtension(std::span<const uint8_t> message) {
    if (!Tells<3, 0xFFFF>(message)) return false;
    return message[3] < 8 || IsVisualToggle(message) || KStallPriceWire::Check(message, false) ||
           KMarketplaceWire::Check(message, false);
}

bool IsAnswer(std::span<const uint8_t> message) {
    constexpr uint8_t kText = 2, kNumber = 3;
    if (!Tells<3, 255>(message)) return false;
    if (message[3] == kNumber) return message.size() == 8;
    return message[3] == kText && message.size() >= 7 && message.back() == 0;
}

// Five bytes for each item on top of 11: 24 items make 131 bytes, just what the upper limit of 130
// after the id allows.
bool IsGift(std::span<const uint8_t> message) {
    if (!Tells<10, 130>(message)) return false;
    const size_t items = PacketReader(message).at(7).u32();
    return items < 25 && message.size() == 5 * items + 11;
}

bool IsRequest146(std::span<const uint8_t> message) {
    return ZqOtt::ValidRequest(message) || IsCompoundRequest(message);
}

bool IsRequest153(std::span<const uint8_t> message) { return Tells<3, 31>(message) && message[3] == 1; }

bool IsRequest154(std::span<const uint8_t> message) {
    if (!Tells<3, 511>(message)) return false;
    switch (message[3]) {
        case 25:
        case 26:
        case 27:
        case 28: return message.size() == 5;
        case 29: return message.size() >= 9 && HasZero(message.subspan(4));
        case 30: return message.size() == 4;
        case 31:
        case 32:
        case 33: return message.size() == 12;
        default: return false;
    }
}

bool IsTextCommand(std::span<const uint8_t> message) {
    return Tells<11, 0xFFFF>(message) && (Begins(message, 3, "OpenShop ") || Begins(message, 3, "ServerTime "));
}

// The command is at 3, the length of its values at 5 and the values from 7, so the two counts
// differ by 6. Unlike Tells, this accepts bytes beyond the told end.
bool IsScriptRequest(std::span<const uint8_t> message) {
    PacketReader in(message);
    const size_t told = in.skip(1).u16();
    const ScriptCommand* command = FindScriptCommand(in.u16());
    const size_t length = in.u16();
    if (!in.ok() || told == 0xFFFF || told != length + 6 || told >= message.size() || !command) return false;
    const auto values = ScriptValueSchemaToText(command->toServer, in.bytes(length));
    return values && values->exact;
}

bool IsChannelControl(std::span<const uint8_t> message) {
    constexpr uint8_t kChannels = 4;
    if (!Tells<4, 0xFFFF>(message) || message[3] != kChannels) return false;
    switch (message[4]) {
        case '$': return message.size() == 13;
        case '#': return message.size() == 9;
        // The 32 bytes behind the sign must contain a zero, so that a text in them has an end.
        case '!': return message.size() == 37 && HasZero(message.subspan(5));
        default: return false;
    }
}
