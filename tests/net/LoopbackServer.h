#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <thread>
#include <vector>

using Bytes = std::vector<uint8_t>;

/// A server on this machine for one test. It speaks the wire format with code of its own, so that a mistake of the client
/// shows, and serves one connection after another on its thread.
class LoopbackServer {
public:
    class Peer {
    public:
        explicit Peer(int socket) : m_socket(socket) {}

        void Greet() { SendRaw(Greeting()); }
        bool Send(const Bytes& payload) { return SendRaw(Frame(payload)); }
        bool SendRaw(std::span<const uint8_t> bytes);  ///< false: the client is gone
        Bytes Receive();                               ///< the next message, empty when the client has ended
        void Vanish();  ///< from now on nothing reaches this end, whose machine acknowledges nothing

        static Bytes Greeting();
        static Bytes Frame(Bytes payload);

    private:
        bool ReceiveRaw(std::span<uint8_t> out);
        int m_socket;
    };

    /// `serve` answers each connection; it is closed when `serve` returns.
    explicit LoopbackServer(std::function<void(Peer&)> serve);
    ~LoopbackServer();

    uint16_t Port() const { return m_port; }

private:
    int m_listener;
    uint16_t m_port;
    std::thread m_thread;
};
