#pragma once

#include "net/IOBuffer.h"
#include "net/Scrambler.h"
#include "net/ThreadLayer.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// One connection to a server: the login gateway or the game server. The main thread queues messages and takes payloads; a
/// thread of the session's own sends and receives. All operations belong to the main thread.
class MobileRainbowSession : private CThread {
public:
    /// `patience` is for connecting, and once more for the server's greeting.
    MobileRainbowSession(CIOBuffer::Allocator& buffers, std::chrono::milliseconds patience);
    ~MobileRainbowSession() override;
    MobileRainbowSession(const MobileRainbowSession&) = delete;

    /// Blocks until the server has greeted. A port in the host text ("host:port") goes before the other.
    bool Connect(std::string_view host, uint16_t port);
    void Close(std::string_view reason);  ///< the reason is for the log
    bool IsConnected() const { return m_bConnected; }

    /// Queues one message of 1 to 65,533 bytes. False: it does not fit, or there is no connection.
    bool SendPacket(std::span<const uint8_t> message);
    void WaitUntilSent(std::chrono::milliseconds patience);  ///< until all that was queued has left, or no longer can

    /// Takes the oldest payload received, as it came. False: none waits. What arrived before the server closed is still handed
    /// out.
    bool PopPacket(std::vector<uint8_t>& out);
    size_t WaitingPayloads();
    void DropWaiting();  ///< whole payloads and frames; half a frame goes on, or all that follows would be misread

    /// How far the connection has come: bytes that have left, and bytes of which all whole payloads are queued.
    struct Progress {
        uint16_t port = 0;  ///< at this end
        size_t sent = 0, received = 0;
    };
    Progress GetProgress() const { return {m_OwnPort, m_SentBytes, m_ReceivedBytes}; }

private:
    bool OpenSocket(const std::string& host, uint16_t port);
    bool WaitAndVerifyCipher();
    bool ReceiveExact(std::span<uint8_t> out, std::chrono::steady_clock::time_point deadline);
    void CloseSocket();

    // On the network thread, which alone uses the socket while it runs.
    void Run() override;
    bool PumpReceive();
    bool DecodeQueuedInput();
    void FlushOutgoing();
    void WaitForWork();
    bool IsQueueFull();
    bool FailSocket(std::string_view reason);  ///< always false
    void Wake();

    CIOBuffer::Allocator& m_Buffers;
    const std::chrono::milliseconds m_Patience;

    int m_Socket = -1;
    int m_WakeEvent = -1;  ///< ends the network thread's waiting
    uint16_t m_OwnPort = 0;
    std::atomic<size_t> m_SentBytes = 0, m_ReceivedBytes = 0;
    Scrambler m_SendKey, m_RecvKey;
    std::atomic<bool> m_bConnected = false;
    std::atomic<bool> m_bStopRequested = false;
    CIOBuffer::Ref m_pInput;  ///< bytes that are not a whole frame yet

    std::mutex m_RecvMutex;  ///< guards the two below
    std::deque<std::vector<uint8_t>> m_RecvQueue;
    size_t m_RecvMemory = 0;  ///< what the queue takes

    std::mutex m_SendMutex;  ///< guards the two below
    std::condition_variable m_Sent;
    std::deque<std::vector<uint8_t>> m_SendQueue;  ///< whole frames
    size_t m_HeadSent = 0;                         ///< bytes of the first frame that are out
};
