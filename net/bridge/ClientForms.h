#pragma once

#include "net/PacketReader.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

// What a message of the client must be like for the game server to take it. Messages are not empty.

/// So long, and so begun behind its id.
template <size_t kSize, uint8_t... kBytes>
bool Is(std::span<const uint8_t> message) {
    static constexpr std::array<uint8_t, sizeof...(kBytes)> kBegin{kBytes...};
    return message.size() == kSize && std::ranges::equal(message.subspan(1, kBegin.size()), kBegin);
}

template <size_t kSize>
bool IsLonger(std::span<const uint8_t> message) {
    return message.size() > kSize;
}

/// Messages of variable length count at offset 1 the bytes that follow their id.
template <size_t kLeast, size_t kMost>
bool Tells(std::span<const uint8_t> message) {
    const size_t told = PacketReader(message).skip(1).u16();
    return told >= kLeast && told <= kMost && told + 1 == message.size();
}

/// One of the guild's requests, which share an id.
template <uint8_t kKind, size_t kSize>
constexpr auto IsTong = Is<kSize, kSize - 1, 0, kKind>;

/// The use of an item that lies in one of these places.
template <uint8_t... kPlaces>
bool UsesItemIn(std::span<const uint8_t> message) {
    return message.size() == 16 && ((message[7] == kPlaces) || ...);
}

bool IsTwoTexts(std::span<const uint8_t> message);
bool IsExtension(std::span<const uint8_t> message);
bool IsAnswer(std::span<const uint8_t> message);  ///< a text or number that a script asked for
bool IsGift(std::span<const uint8_t> message);
bool IsRequest146(std::span<const uint8_t> message);
bool IsRequest153(std::span<const uint8_t> message);
bool IsRequest154(std::span<const uint8_t> message);
bool IsTextCommand(std::span<const uint8_t> message);
bool IsScriptRequest(std::span<const uint8_t> message);  ///< a command with values that fit it
bool IsChannelControl(std::span<const uint8_t> message);
