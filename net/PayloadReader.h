#pragma once

#include "net/MessageSizes.h"

#include <cstdint>
#include <span>

/// Messages of the wager game share their id with one of fixed length, but carry their own.
bool IsWager(std::span<const uint8_t> message);

/// Splits a payload of the game session into its messages:
///
///     PayloadReader reader(payload);
///     for (auto message = reader.Next(); !message.empty(); message = reader.Next()) ...
class PayloadReader {
public:
    /// Answers as GetProtocolSize.
    using SizeOf = int (*)(uint8_t id);

    explicit PayloadReader(std::span<const uint8_t> payload, SizeOf sizeOf = GetProtocolSize)
        : m_rest(payload), m_sizeOf(sizeOf) {}

    /// The next whole message. Empty at the end, and for good at an unknown or cut message. A server switch (id 53) ends the
    /// payload.
    std::span<const uint8_t> Next();
    /// Such a message has ended the payload, not its last byte.
    bool IsCutOff() const { return m_isCutOff; }

private:
    size_t Measure() const;

    std::span<const uint8_t> m_rest;
    SizeOf m_sizeOf;
    bool m_isCutOff = false;
};
