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
#include <netinet/in.h>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// How long each step of an attempt to connect may take, and later a gap.
struct ConnectionLimits {
    std::chrono::milliseconds lookUp = std::chrono::seconds(10);   ///< of the server's name
    std::chrono::milliseconds address = std::chrono::seconds(10);  ///< for each one of the name
    std::chrono::milliseconds greeting = std::chrono::seconds(10);
    std::chrono::milliseconds gap = std::chrono::seconds(60);  ///< in which the server's machine answers nothing
};

/// One connection to a server: the login gateway or the game server. The main thread queues messages and takes payloads; a
/// thread of the session's own connects, sends and receives. All operations belong to the main thread, and none waits for a
/// server but `WaitUntilSent`.
class MobileRainbowSession : private CThread {
public:
    enum class State {
        Closed,  ///< also after an attempt that failed
        Connecting,
        Connected,
        Ended,  ///< by the server or the network, after it was connected
    };

    MobileRainbowSession(CIOBuffer::Allocator& buffers, const ConnectionLimits& limits);
    ~MobileRainbowSession() override;
    MobileRainbowSession(const MobileRainbowSession&) = delete;

    /// Begins an attempt, which ends when the server has greeted. A port in the host text ("host:port") goes before the other.
    /// `first` is sent as soon as the session is connected, before all else.
    void Connect(std::string_view host, uint16_t port, std::span<const uint8_t> first = {});
    void Close(std::string_view reason);  ///< ends an attempt, too. The reason is for the log
    State GetState() const { return m_State; }
    bool IsConnected() const { return m_State == State::Connected; }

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
        uint32_t ports = 0;  ///< the one at this end in the upper half, the server's in the lower: only both name it
        size_t sent = 0, received = 0;
    };
    Progress GetProgress() const { return {m_Ports, m_SentBytes, m_ReceivedBytes}; }

private:
    using Deadline = std::chrono::steady_clock::time_point;

    void Queue(std::span<const uint8_t> message);  ///< framed and scrambled
    void CloseSocket();

    // On the network thread, which alone uses the socket while it runs.
    bool Reach(const std::string& host, uint16_t port);
    bool OpenSocket(in_addr address, uint16_t port);
    bool WaitAndVerifyCipher();
    bool ReceiveExact(std::span<uint8_t> out, Deadline deadline);
    bool WaitFor(int file, short events, Deadline deadline);
    short Poll(int file, short events, int milliseconds);
    void Run() override;
    bool IsInReach();
    bool PumpReceive();
    bool DecodeQueuedInput();
    void FlushOutgoing();
    void WaitForWork();
    bool IsQueueFull();
    bool FailSocket(std::string_view reason);  ///< always false
    void Wake();

    CIOBuffer::Allocator& m_Buffers;
    const ConnectionLimits m_Limits;

    int m_Socket = -1;
    int m_WakeEvent = -1;  ///< ends the network thread's waiting
    std::atomic<uint32_t> m_Ports = 0;
    std::atomic<size_t> m_SentBytes = 0, m_ReceivedBytes = 0;
    Scrambler m_SendKey, m_RecvKey;
    std::atomic<State> m_State = State::Closed;
    std::atomic<bool> m_bStopRequested = false;
    CIOBuffer::Ref m_pInput;  ///< bytes that are not a whole frame yet

    std::mutex m_RecvMutex;  ///< guards the two below
    std::deque<std::vector<uint8_t>> m_RecvQueue;
    size_t m_RecvMemory = 0;  ///< what the queue takes

    std::mutex m_SendMutex;  ///< guards the three below
    std::condition_variable m_Sent;
    std::deque<std::vector<uint8_t>> m_SendQueue;  ///< whole frames
    size_t m_SendMemory = 0;                       ///< what the queue takes
    size_t m_HeadSent = 0;                         ///< bytes of the first frame that are out
};
