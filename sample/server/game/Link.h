#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <vector>

namespace practice {

struct Player;

/// One connection as the realm sees it. It gathers what a step has to say into one payload, or as few as hold it.
class Link {
public:
    using Bytes = std::span<const uint8_t>;

    Link(std::function<void(Bytes payload)> deliver, std::function<void()> hangUp);
    Link(const Link&) = delete;

    void Send(Bytes message);
    void Flush();
    void End();  ///< after all that was sent

    Player* player = nullptr;  ///< null before the login and after the leaving

    /// Of the two values with which the client answers the first entering; nothing before that. 0: the constants serve.
    std::optional<uint32_t> checkWord;

    /// The character was put elsewhere, and a ping with this number went after the news. Until that is answered, the
    /// client's moves are meant for the old place.
    std::optional<uint32_t> awaitedPing;
    uint32_t pings = 0;

    bool askedToMove = false;  ///< since the last step

private:
    std::function<void(Bytes)> m_deliver;
    std::function<void()> m_hangUp;
    std::vector<uint8_t> m_payload;
};

}  // namespace practice
