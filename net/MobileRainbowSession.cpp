#include "net/MobileRainbowSession.h"

#include "base/dataChecksum.h"
#include "engine/io/Log.h"
#include "net/NameLookup.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <string>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// A frame is its own length in two bytes, these included, and the scrambled payload.
constexpr size_t kPrefix = 2;
constexpr size_t kLargestFrame = 0xFFFF;

constexpr size_t kLargestPass = 1 << 20;    // received before it is the turn of what waits to be sent
constexpr size_t kLargestQueue = 64 << 20;  // memory of received payloads; the server waits while the queue is full
constexpr size_t kMostUnsent = 16 << 20;    // memory of frames that the server does not read; then it is left
constexpr size_t kPayloadCost = 64;         // memory that even the smallest payload takes

static size_t MemoryOf(const std::vector<uint8_t>& payload) { return payload.size() + kPayloadCost; }

static bool IsForLater(int error) { return error == EAGAIN || error == EINPROGRESS || error == EINTR; }

static void SetOption(int socket, int level, int option, int value) {
    setsockopt(socket, level, option, &value, sizeof(value));
}

static uint16_t PortOf(int socket) {
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

MobileRainbowSession::MobileRainbowSession(CIOBuffer::Allocator& buffers, const ConnectionLimits& limits)
    : m_Buffers(buffers), m_Limits(limits), m_WakeEvent(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {}

MobileRainbowSession::~MobileRainbowSession() {
    Close("destructor");
    close(m_WakeEvent);
}

// --- Connecting ----------------------------------------------------------------------------------------------------------

void MobileRainbowSession::Connect(std::string_view text, uint16_t defaultPort, std::span<const uint8_t> first) {
    Close("connect-reset");
    const auto [host, port] = dataChecksum::extractIpAndPort(text, defaultPort);
    if (host.empty() || port == 0 || m_WakeEvent == -1) return;
    m_pInput = m_Buffers.Allocate();
    m_State = State::Connecting;
    try {
        m_thread = std::thread([this, host = host, port = port, login = std::vector(first.begin(), first.end())] {
            if (!Reach(host, port) || !WaitAndVerifyCipher()) {
                const bool isThere = m_Socket != -1;
                engine::log(engine::LogLevel::Info, "net", isThere ? "handshake-failed" : "connect-failed");
                CloseSocket();
                m_State = State::Closed;
                return;
            }
            if (!login.empty()) Queue(login);
            m_State = State::Connected;
            Run();
        });
    } catch (const std::system_error&) {
        Close("thread-start-failed");
    }
}

void MobileRainbowSession::Close(std::string_view reason) {
    m_bStopRequested = true;
    Wake();
    if (m_thread.joinable()) m_thread.join();
    m_bStopRequested = false;
    if (m_Socket != -1) engine::log(engine::LogLevel::Info, "net", reason);
    CloseSocket();
    m_State = State::Closed;

    m_SentBytes = m_ReceivedBytes = 0;
    m_SendKey = m_RecvKey = Scrambler();
    m_pInput.reset();
    m_RecvQueue.clear();
    m_RecvMemory = 0;
    m_SendQueue.clear();
    m_SendMemory = 0;
    m_HeadSent = 0;
}

void MobileRainbowSession::CloseSocket() {
    if (m_Socket == -1) return;
    shutdown(m_Socket, SHUT_RDWR);
    close(m_Socket);
    m_Socket = -1;
}

// --- The main thread's ends of the queues --------------------------------------------------------------------------------

bool MobileRainbowSession::SendPacket(std::span<const uint8_t> message) {
    if (!IsConnected() || message.empty() || message.size() + kPrefix > kLargestFrame) return false;
    Queue(message);
    Wake();
    return true;
}

void MobileRainbowSession::Queue(std::span<const uint8_t> message) {
    const size_t length = message.size() + kPrefix;
    std::vector<uint8_t> frame(length);
    frame[0] = static_cast<uint8_t>(length);
    frame[1] = static_cast<uint8_t>(length >> 8);
    std::ranges::copy(message, frame.begin() + kPrefix);
    m_SendKey.Apply(std::span(frame).subspan(kPrefix));
    const std::lock_guard lock(m_SendMutex);
    m_SendMemory += MemoryOf(frame);
    m_SendQueue.push_back(std::move(frame));
}

void MobileRainbowSession::WaitUntilSent(std::chrono::milliseconds patience) {
    std::unique_lock lock(m_SendMutex);
    m_Sent.wait_for(lock, patience, [this] { return m_SendQueue.empty() || !IsConnected(); });
}

bool MobileRainbowSession::PopPacket(std::vector<uint8_t>& out) {
    const std::lock_guard lock(m_RecvMutex);
    if (m_RecvQueue.empty()) return false;
    out = std::move(m_RecvQueue.front());
    m_RecvQueue.pop_front();
    const bool wasFull = m_RecvMemory >= kLargestQueue;
    m_RecvMemory -= MemoryOf(out);
    if (wasFull && m_RecvMemory < kLargestQueue) Wake();
    return true;
}

size_t MobileRainbowSession::WaitingPayloads() {
    const std::lock_guard lock(m_RecvMutex);
    return m_RecvQueue.size();
}

void MobileRainbowSession::DropWaiting() {
    {
        const std::lock_guard lock(m_RecvMutex);
        m_RecvQueue.clear();
        m_RecvMemory = 0;
    }
    {
        const std::lock_guard lock(m_SendMutex);
        m_SendQueue.resize(m_HeadSent > 0 ? 1 : 0);
        m_SendMemory = m_SendQueue.empty() ? 0 : MemoryOf(m_SendQueue.front());
    }
    Wake();
}

// --- An attempt, on the network thread -----------------------------------------------------------------------------------

bool MobileRainbowSession::Reach(const std::string& host, uint16_t port) {
    const NameLookup lookUp(host);
    WaitFor(lookUp.Event(), POLLIN, Clock::now() + m_Limits.lookUp);
    return std::ranges::any_of(lookUp.Answered(), [&](in_addr address) { return OpenSocket(address, port); });
}

bool MobileRainbowSession::OpenSocket(in_addr address, uint16_t port) {
    m_Socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (m_Socket == -1) return false;
    const sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = address};
    int error = connect(m_Socket, reinterpret_cast<const sockaddr*>(&place), sizeof(place)) == 0 ? 0 : errno;
    if (error == EINPROGRESS && WaitFor(m_Socket, POLLOUT, Clock::now() + m_Limits.address)) {
        socklen_t size = sizeof(error);
        getsockopt(m_Socket, SOL_SOCKET, SO_ERROR, &error, &size);
    }
    if (error != 0) {
        CloseSocket();
        return false;
    }
    SetOption(m_Socket, IPPROTO_TCP, TCP_NODELAY, 1);  // messages are small and must not wait for each other
    // While nothing is said, the server's machine is asked whether it is there: five times in the longest gap.
    const int pause = std::max<int>(1, m_Limits.gap / 6s);  // in seconds
    SetOption(m_Socket, IPPROTO_TCP, TCP_KEEPIDLE, pause);
    SetOption(m_Socket, IPPROTO_TCP, TCP_KEEPINTVL, pause);
    SetOption(m_Socket, SOL_SOCKET, SO_KEEPALIVE, 1);
    m_Ports = uint32_t{PortOf(m_Socket)} << 16 | port;
    return true;
}

// The greeting, 44 bytes: its length in two bytes, 32, 0, and at 10 and 19 the seeds of the two keys.
bool MobileRainbowSession::WaitAndVerifyCipher() {
    const auto deadline = Clock::now() + m_Limits.greeting;
    std::array<uint8_t, 44> greeting;
    if (!ReceiveExact(std::span(greeting).first(kPrefix), deadline)) return false;
    PacketReader in(greeting);
    if (in.u16() != greeting.size()) return false;
    if (!ReceiveExact(std::span(greeting).subspan(kPrefix), deadline)) return false;
    if (in.u8() != 32 || in.u8() != 0) return false;
    m_SendKey = Scrambler(in.at(10).u32());
    m_RecvKey = Scrambler(in.at(19).u32());
    return true;
}

bool MobileRainbowSession::ReceiveExact(std::span<uint8_t> out, Deadline deadline) {
    while (!out.empty()) {
        if (!WaitFor(m_Socket, POLLIN, deadline)) return false;
        const ssize_t count = recv(m_Socket, out.data(), out.size(), 0);
        if (count > 0) {
            out = out.subspan(count);
            m_ReceivedBytes += count;
        } else if (count == 0 || !IsForLater(errno)) {
            return false;
        }
    }
    return true;
}

// False: it is not ready in time, or the session is to end.
bool MobileRainbowSession::WaitFor(int file, short events, Deadline deadline) {
    while (!m_bStopRequested) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now());
        if (Poll(file, events, std::max<int>(0, left.count()))) return true;
        if (left <= 0ms) return false;
    }
    return false;
}

// Waits for the file, though no longer than until somebody wakes the thread.
short MobileRainbowSession::Poll(int file, short events, int milliseconds) {
    pollfd waiting[] = {{m_WakeEvent, POLLIN, 0}, {file, events, 0}};
    poll(waiting, std::size(waiting), milliseconds);
    eventfd_t count;
    eventfd_read(m_WakeEvent, &count);
    return waiting[1].revents;
}

// --- A connection, on the network thread ---------------------------------------------------------------------------------

void MobileRainbowSession::Wake() { eventfd_write(m_WakeEvent, 1); }

void MobileRainbowSession::Run() {
    while (!m_bStopRequested && PumpReceive() && IsInReach()) {
        FlushOutgoing();
        WaitForWork();
    }
}

// A server may hang for as long as it likes: its machine still answers, if only that it has no room for more. As it is asked ever
// more rarely then, silence counts only while questions stay unanswered. TCP_USER_TIMEOUT would end such a connection, too.
bool MobileRainbowSession::IsInReach() {
    tcp_info info{};
    socklen_t size = sizeof(info);
    getsockopt(m_Socket, IPPROTO_TCP, TCP_INFO, &info, &size);
    const std::chrono::milliseconds silence(std::min(info.tcpi_last_ack_recv, info.tcpi_last_data_recv));
    const int unanswered = info.tcpi_retransmits + info.tcpi_probes;
    return silence < m_Limits.gap || unanswered < 2 || FailSocket("out-of-reach");
}

bool MobileRainbowSession::IsQueueFull() {
    const std::lock_guard lock(m_RecvMutex);
    return m_RecvMemory >= kLargestQueue;
}

void MobileRainbowSession::WaitForWork() {
    bool sends;
    {
        const std::lock_guard lock(m_SendMutex);
        sends = !m_SendQueue.empty();
    }
    const short events = (IsQueueFull() ? 0 : POLLIN) | (sends ? POLLOUT : 0);
    // Without anything to wait for the socket is left out: its end would be reported again and again.
    const auto longest = m_Limits.gap / 60;  // nothing wakes the thread when the server's machine is out of reach
    Poll(events ? m_Socket : -1, events, longest.count());
}

bool MobileRainbowSession::PumpReceive() {
    for (size_t received = 0; received < kLargestPass && !IsQueueFull();) {
        const auto window = m_pInput->Window();
        const size_t most = std::min(window.size(), kLargestPass - received);
        const ssize_t count = recv(m_Socket, window.data(), most, 0);
        if (count == 0) return FailSocket("recv-eof");
        if (count < 0) return IsForLater(errno) || FailSocket("recv-error");
        received += count;
        m_pInput->Filled(count);
        if (!DecodeQueuedInput()) return FailSocket("bad-frame");
        m_ReceivedBytes += count;
    }
    return true;
}

// Queues the payloads of all whole frames; half a frame stays for the next time. False: a frame too short to be one.
bool MobileRainbowSession::DecodeQueuedInput() {
    const auto input = m_pInput->Data();
    auto rest = input;
    const std::lock_guard lock(m_RecvMutex);
    while (rest.size() >= kPrefix) {
        const size_t length = PacketReader(rest).u16();
        if (length <= kPrefix) return false;
        if (length > rest.size()) break;
        const auto scrambled = rest.first(length).subspan(kPrefix);
        auto& payload = m_RecvQueue.emplace_back(scrambled.begin(), scrambled.end());
        m_RecvKey.Apply(payload);
        m_RecvMemory += MemoryOf(payload);
        rest = rest.subspan(length);
    }
    if (rest.size() == input.size()) return true;
    m_pInput->Empty();
    return m_pInput->AddData(rest);
}

void MobileRainbowSession::FlushOutgoing() {
    const std::lock_guard lock(m_SendMutex);
    while (!m_SendQueue.empty()) {
        const auto rest = std::span(m_SendQueue.front()).subspan(m_HeadSent);
        const ssize_t count = send(m_Socket, rest.data(), rest.size(), MSG_NOSIGNAL);
        if (count < 0 && IsForLater(errno) && m_SendMemory < kMostUnsent) return;
        if (count < 0) {
            shutdown(m_Socket, SHUT_RDWR);  // what the server said before it went is still received, and then its end
            m_SendQueue.clear();
            m_SendMemory = 0;
            m_HeadSent = 0;
            break;
        }
        m_SentBytes += count;
        m_HeadSent += count;
        if (m_HeadSent < m_SendQueue.front().size()) continue;
        m_SendMemory -= MemoryOf(m_SendQueue.front());
        m_SendQueue.pop_front();
        m_HeadSent = 0;
    }
    m_Sent.notify_all();
}

bool MobileRainbowSession::FailSocket(std::string_view reason) {
    engine::log(engine::LogLevel::Info, "net", reason);
    CloseSocket();
    const std::lock_guard lock(m_SendMutex);
    m_State = State::Ended;
    m_Sent.notify_all();
    return false;
}
