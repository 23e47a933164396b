#pragma once

#include "sample/server/Connection.h"

#include <chrono>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace practice {

/// Who answers one client. It goes when the connection has ended.
class Session {
public:
    virtual ~Session() = default;
    virtual void Receive(std::span<const uint8_t> message) = 0;
};

/// Ports of this machine that speak the client's wire format. All sessions of all ports run on the one thread of their server,
/// so what they share needs no lock:
///
///     WireServer server;
///     const uint16_t port = server.Open([&](Connection& client) { return std::make_unique<GameSession>(client, world); });
class WireServer {
public:
    using Welcome = std::function<std::unique_ptr<Session>(Connection&)>;  ///< the connection outlives the session

    WireServer();
    ~WireServer();  ///< ends all connections

    // From any thread.
    uint16_t Open(Welcome welcome, uint16_t port = 0);  ///< 0: a free one; throws when the port is taken
    void SetFaults(uint16_t port, const Faults& faults);
    /// Runs the work on the server's thread, between messages, and waits for it. Passes on what it throws.
    void Do(const std::function<void()>& work);
    /// The same later, without waiting. A session that asks for it may be gone by then.
    void After(std::chrono::milliseconds delay, std::function<void()> work);

    // --- For clients in the same process, that go in step with the server. On its thread ---

    /// Serves until all has been read that these clients say they have sent. Throws when it never comes.
    void ReadAll(std::span<const Traffic> clients);
    /// Serves until all that is due has left, and tells how much that is. A flood has no end, and is left out.
    std::vector<Traffic> WriteAll();

private:
    using Clock = std::chrono::steady_clock;
    struct Port;
    struct Client;

    void Run();
    bool Serve(Clock::time_point until);
    void ServeUntil(const std::function<bool()>& isDone);
    Clock::time_point RunDueWork();

    const int m_wakeEvent;
    std::list<Port> m_ports;
    std::list<Client> m_clients;
    std::mutex m_workLock;  ///< guards m_work
    std::multimap<Clock::time_point, std::function<void()>> m_work;
    bool m_stops = false;
    std::thread m_thread;
};

}  // namespace practice
