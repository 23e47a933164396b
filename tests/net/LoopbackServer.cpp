#include "tests/net/LoopbackServer.h"

#include "base/ClientSettings.h"

#include <linux/filter.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

// Seeds of the greeting. What the server sends is scrambled with the second one.
constexpr uint32_t kClientSeed = 0x12345678, kServerSeed = 0x9ABCDEF0;

static void PutWord(Bytes& out, size_t at, uint32_t word) {
    for (int i = 0; i < 4; i++) out[at + i] = static_cast<uint8_t>(word >> 8 * i);
}

static void Scramble(uint32_t seed, std::span<uint8_t> bytes) {
    const auto& table = g_ClientSettings.scramblerTable;
    const uint32_t mixed = (seed ^ g_ClientSettings.keyMask) + g_ClientSettings.keyAddend;
    uint32_t word = (mixed & 0xFFFF00) + (mixed >> 24) + ((mixed & 0xFF) << 24);
    size_t at = 0;
    for (size_t left = bytes.size() / 4; left > 0; left--) {
        word = table[static_cast<uint32_t>(word + left - 1) % table.size()] + g_ClientSettings.scramblerAddend;
        for (int i = 0; i < 4; i++) bytes[at++] ^= word >> 8 * i & 0xFF;
    }
    const uint32_t tail = table[bytes.size() % 4] ^ word;
    for (int i = 0; at < bytes.size(); i++) bytes[at++] ^= tail >> 8 * i & 0xFF;
}

Bytes LoopbackServer::Peer::Greeting() {
    Bytes greeting(44, 0xEE);
    PutWord(greeting, 0, 0x0020002C);
    PutWord(greeting, 10, kClientSeed);
    PutWord(greeting, 19, kServerSeed);
    return greeting;
}

Bytes LoopbackServer::Peer::Frame(Bytes payload) {
    const size_t length = payload.size() + 2;
    Scramble(kServerSeed, payload);
    payload.insert(payload.begin(), {static_cast<uint8_t>(length % 256), static_cast<uint8_t>(length / 256)});
    return payload;
}

bool LoopbackServer::Peer::SendRaw(std::span<const uint8_t> bytes) {
    while (!bytes.empty()) {
        const ssize_t count = send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0) return false;
        bytes = bytes.subspan(count);
    }
    return true;
}

bool LoopbackServer::Peer::ReceiveRaw(std::span<uint8_t> out) {
    return recv(m_socket, out.data(), out.size(), MSG_WAITALL) == static_cast<ssize_t>(out.size());
}

Bytes LoopbackServer::Peer::Receive() {
    uint8_t prefix[2];
    if (!ReceiveRaw(prefix)) return {};
    Bytes message(prefix[0] + 256 * prefix[1] - 2);
    if (!ReceiveRaw(message)) return {};
    Scramble(kClientSeed, message);
    return message;
}

void LoopbackServer::Peer::Vanish() {
    sock_filter dropAll = BPF_STMT(BPF_RET | BPF_K, 0);
    const sock_fprog program{.len = 1, .filter = &dropAll};
    setsockopt(m_socket, SOL_SOCKET, SO_ATTACH_FILTER, &program, sizeof(program));
}

LoopbackServer::LoopbackServer(std::function<void(Peer&)> serve) : m_listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(address);
    bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(m_listener, 8);
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
    m_port = ntohs(address.sin_port);
    m_thread = std::thread([this, serve = std::move(serve)] {
        for (int socket; (socket = accept(m_listener, nullptr, nullptr)) != -1; close(socket)) {
            const timeval patience{.tv_sec = 10};  // a client that forgets to leave must not stop the tests
            setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
            Peer peer(socket);
            serve(peer);
        }
    });
}

LoopbackServer::~LoopbackServer() {
    shutdown(m_listener, SHUT_RDWR);
    m_thread.join();
    close(m_listener);
}
