#pragma once

#include "sample/server/Cipher.h"
#include "sample/server/Faults.h"

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <span>
#include <vector>

namespace practice {

/// How far a connection has come, in bytes, as one of its ends sees it.
struct Traffic {
    uint32_t ports = 0;  ///< the client's in the upper half, the server's in the lower: only both name the connection
    size_t sent = 0, received = 0;
    bool hasEnded = false;  ///< this end has hung up
};

/// The way to one client. Belongs to the thread of its server.
class Connection {
public:
    Connection(int socket, const Faults& faults);  ///< takes the socket and greets
    ~Connection();
    Connection(const Connection&) = delete;

    /// One message or several, together at most 65,533 bytes. What is sent after a delayed payload waits for it.
    void Send(std::span<const uint8_t> payload, std::chrono::milliseconds delay = {});
    void End();  ///< as soon as all that was sent has left

private:
    friend class WireServer;
    Connection(int socket, const Faults& faults, uint32_t clientSeed, uint32_t serverSeed);

    using Clock = std::chrono::steady_clock;

    short Events() const;           ///< what to poll for
    Clock::time_point Due() const;  ///< when there is something to send again
    void Read(const std::function<void(std::span<const uint8_t>)>& receive);
    void Write();
    bool IsGone() const { return m_isGone; }
    bool Floods() const { return !m_faults.flood.empty(); }
    Traffic GetTraffic() const { return {m_ports, m_sentBytes, m_receivedBytes, m_hasHungUp}; }

    void Queue(std::span<const uint8_t> bytes, std::chrono::milliseconds delay = {});
    void HangUp();

    struct Piece {
        Clock::time_point due;
        std::vector<uint8_t> bytes;
    };

    const int m_socket;
    const uint32_t m_ports;
    const Faults& m_faults;
    const Cipher m_fromClient, m_toClient;
    std::vector<uint8_t> m_input;
    std::deque<Piece> m_output;
    size_t m_pieceSent = 0;  ///< bytes of the first piece that are out
    size_t m_sentBytes = 0, m_receivedBytes = 0, m_receivedMessages = 0;
    bool m_isEnding = false;  ///< nothing more is sent or answered
    bool m_hasHungUp = false;
    bool m_isGone = false;
};

}  // namespace practice
