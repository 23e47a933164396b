#pragma once

#include <cstdint>
#include <functional>
#include <span>

/// Splits a payload of the game session into its messages:
///
///     PayloadReader reader(payload, [](uint8_t id) { return g_pCoreShell->GetProtocolSize(id); });
///     for (auto message = reader.Next(); !message.empty(); message = reader.Next()) ...
class PayloadReader {
public:
    /// The length of a message with its id; -1: the two bytes after the id tell it; 0: unknown.
    using SizeOf = std::function<int(uint8_t id)>;

    PayloadReader(std::span<const uint8_t> payload, SizeOf sizeOf) : m_rest(payload), m_sizeOf(std::move(sizeOf)) {}

    /// The next whole message. Empty at the end, and for good at an unknown or cut message. A server switch (id 53) ends the
    /// payload.
    std::span<const uint8_t> Next();

private:
    size_t Measure() const;

    std::span<const uint8_t> m_rest;
    SizeOf m_sizeOf;
};
