#pragma once

#include "net/bridge/ExtensionFrame.h"

#include <chrono>
#include <optional>

// What the requests of stalls and marketplace share.

using MarketTime = std::chrono::steady_clock::time_point;

/// A request that may be out, and is given up five seconds after it was sent.
class PendingRequest {
public:
    static constexpr std::chrono::seconds kPatience{5};

    void Begin(MarketTime now) { m_sentAt = now; }
    void End() { m_sentAt.reset(); }
    explicit operator bool() const { return m_sentAt.has_value(); }

    /// True when it ends here.
    bool Expire(MarketTime now) {
        const bool expired = m_sentAt && now - *m_sentAt >= kPatience;
        if (expired) End();
        return expired;
    }

private:
    std::optional<MarketTime> m_sentAt;
};

template <class Record>
std::span<const uint8_t> BytesOf(const Record& record) {
    return {reinterpret_cast<const uint8_t*>(&record), sizeof(record)};
}

/// Of a request with so many bytes in all.
ExtensionHeader RequestHeader(std::string_view protocol, uint8_t kind, size_t size = sizeof(ExtensionHeader));

bool SendToGameServer(std::span<const uint8_t> request);  ///< false without the game session
