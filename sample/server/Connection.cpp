#include "sample/server/Connection.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <netinet/in.h>
#include <poll.h>
#include <random>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

namespace practice {

// A frame is its own length in two bytes, these included, and the scrambled payload.
constexpr size_t kPrefix = 2, kLongestFrame = 0xFFFF;

constexpr size_t kFloodAtOnce = 64 * 1024;

static uint32_t RandomSeed() { return std::random_device()(); }

static uint32_t PortsOf(int socket) {
    sockaddr_in client{}, server{};
    socklen_t size = sizeof(client);
    getpeername(socket, reinterpret_cast<sockaddr*>(&client), &size);
    getsockname(socket, reinterpret_cast<sockaddr*>(&server), &size);
    return uint32_t{ntohs(client.sin_port)} << 16 | ntohs(server.sin_port);
}

Connection::Connection(int socket, const Faults& faults) : Connection(socket, faults, RandomSeed(), RandomSeed()) {}

Connection::Connection(int socket, const Faults& faults, uint32_t clientSeed, uint32_t serverSeed)
    : m_socket(socket), m_ports(PortsOf(socket)), m_faults(faults), m_fromClient(clientSeed), m_toClient(serverSeed) {
    Queue(Greeting(clientSeed, serverSeed));
}

Connection::~Connection() { close(m_socket); }

// --- Sending -------------------------------------------------------------------------------------------------------------

void Connection::Send(std::span<const uint8_t> payload, std::chrono::milliseconds delay) {
    const size_t length = payload.size() + kPrefix;
    if (payload.empty() || length > kLongestFrame) throw std::length_error("a payload does not fit a frame");
    std::vector<uint8_t> frame{static_cast<uint8_t>(length), static_cast<uint8_t>(length >> 8)};
    frame.insert(frame.end(), payload.begin(), payload.end());
    m_toClient.Apply(std::span(frame).subspan(kPrefix));
    Queue(frame, delay);
}

void Connection::Queue(std::span<const uint8_t> bytes, std::chrono::milliseconds delay) {
    if (m_isEnding || m_faults.isSilent) return;
    auto due = Clock::now() + m_faults.delay + delay;
    if (!m_output.empty()) due = std::max(due, m_output.back().due);  // in order, also when the delay has shrunk
    m_output.push_back({due, {bytes.begin(), bytes.end()}});
}

void Connection::End() { m_isEnding = true; }

void Connection::Write() {
    if (m_hasHungUp) return;
    while (m_sentBytes < m_faults.endsAfterBytes && !m_output.empty() && Due() <= Clock::now()) {
        auto rest = std::span(m_output.front().bytes).subspan(m_pieceSent);
        rest = rest.first(std::min(rest.size(), m_faults.endsAfterBytes - m_sentBytes));
        const ssize_t count = send(m_socket, rest.data(), rest.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count < 0) {
            if (errno != EAGAIN) m_isGone = true;
            return;
        }
        m_sentBytes += count;
        m_pieceSent += count;
        if (m_pieceSent < m_output.front().bytes.size()) continue;
        m_output.pop_front();
        m_pieceSent = 0;
    }
    if (m_sentBytes >= m_faults.endsAfterBytes || (m_isEnding && m_output.empty())) return HangUp();
    if (m_faults.flood.empty() || !m_output.empty()) return;
    for (size_t size = 0; size < kFloodAtOnce; size += m_faults.flood.size()) Send(m_faults.flood);
}

// What was sent still arrives: the socket is closed only when the client has closed its side.
void Connection::HangUp() {
    m_isEnding = m_hasHungUp = true;
    m_output.clear();
    shutdown(m_socket, SHUT_WR);
}

// --- Receiving -----------------------------------------------------------------------------------------------------------

void Connection::Read(const std::function<void(std::span<const uint8_t>)>& receive) {
    std::array<uint8_t, 64 * 1024> bytes;
    const ssize_t count = recv(m_socket, bytes.data(), bytes.size(), MSG_DONTWAIT);
    if (count <= 0) {
        if (count == 0 || errno != EAGAIN) m_isGone = true;
        return;
    }
    m_receivedBytes += count;
    m_input.insert(m_input.end(), bytes.begin(), bytes.begin() + count);

    size_t at = 0;
    while (!m_isEnding && m_input.size() - at >= kPrefix) {
        const size_t length = m_input[at] | m_input[at + 1] << 8;
        if (length <= kPrefix) return HangUp();
        if (length > m_input.size() - at) break;
        const auto payload = std::span(m_input).subspan(at + kPrefix, length - kPrefix);
        m_fromClient.Apply(payload);
        if (++m_receivedMessages >= m_faults.endsAfterMessages) return HangUp();
        receive(payload);
        at += length;
    }
    m_input.erase(m_input.begin(), m_isEnding ? m_input.end() : m_input.begin() + at);
}

// --- For the server's loop ---------------------------------------------------------------------------------------------------

Connection::Clock::time_point Connection::Due() const {
    return m_output.empty() ? Clock::time_point::max() : m_output.front().due;
}

short Connection::Events() const { return Due() <= Clock::now() ? POLLIN | POLLOUT : POLLIN; }

}  // namespace practice
