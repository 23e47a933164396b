#include "base/ClientSettings.h"
#include "sample/server/GameMessages.h"
#include "sample/server/GatewayMessages.h"
#include "sample/server/WireServer.h"
#include "tests/net/Attempts.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace practice;
using namespace std::chrono_literals;
using Bytes = std::vector<uint8_t>;

namespace {

/// Answers a role choice on the gateway, and steps and the logout in the game.
struct Host : Session {
    explicit Host(Connection& client, std::vector<Bytes>& log) : client(client), log(log) {}

    void Receive(std::span<const uint8_t> message) override {
        log.emplace_back(message.begin(), message.end());
        switch (message[0]) {
            case GatewayRequest::SelectRole.id:
                client.Send(Message(GatewayAnswer::NotifyPlayerLogin).Text(21, "Ann").Put<uint8_t>(53, 1));
                break;
            case GameRequest::Walk.id:
                client.Send(Message(GameAnswer::Walk).Put(1, 7).Put(5, Get<int32_t>(message, 1)).Put(9, 9));
                break;
            case GameRequest::Logout.id: client.End();
        }
    }

    Connection& client;
    std::vector<Bytes>& log;
};

struct Play {
    explicit Play(const ConnectionLimits& limits = {}) : client(limits) {
        port = server.Open([this](Connection& connection) { return std::make_unique<Host>(connection, log); });
    }

    bool ConnectToGateway() { return ReachesGateway(client, port); }
    bool ConnectToGame() { return ReachesGameServer(client, port, std::array<uint8_t, 16>{'G', 'U'}); }

    // The next payload; empty when the connection ends before.
    Bytes Receive() {
        for (const auto end = std::chrono::steady_clock::now() + 10s; std::chrono::steady_clock::now() < end;) {
            const bool isConnected = client.getSocketStates();
            const auto payload = client.GetPackFromServer();
            if (!payload.empty()) return {payload.begin(), payload.end()};
            if (!isConnected) return {};
            std::this_thread::sleep_for(1ms);
        }
        ADD_FAILURE() << "neither a payload nor an end";
        return {};
    }

    std::vector<Bytes> log;
    WireServer server;
    uint16_t port;
    CGameClient client;
};

}  // namespace

static Bytes SelectRole() { return {100, 0, 'A'}; }
static Bytes Walk() { return {75, 1, 2, 3, 4, 5, 6, 7, 8}; }

TEST(WireServerThreads, TalksWithTheClient) {
    Play play;
    ASSERT_TRUE(play.ConnectToGateway());
    ASSERT_TRUE(play.client.SendPackToServer(SelectRole()));
    const auto notice = play.Receive();
    ASSERT_EQ(notice.size(), 60);
    EXPECT_EQ(notice[0], 52);
    EXPECT_EQ(notice[21], 'A');

    ASSERT_TRUE(play.ConnectToGame());
    ASSERT_TRUE(play.client.SendPackToServer(Walk()));
    EXPECT_EQ(play.Receive(), (Bytes{80, 7, 0, 0, 0, 1, 2, 3, 4, 9, 0, 0, 0}));
    play.client.Shutdown();

    play.server.Do([&] {
        ASSERT_GE(play.log.size(), 3);
        EXPECT_EQ(play.log[0], SelectRole());
        EXPECT_EQ(play.log[1].size(), GameRequest::Login.size);
        EXPECT_EQ(play.log[1][2], 'U');
        EXPECT_EQ(play.log[2].size(), GameRequest::Walk.size);
        EXPECT_EQ(Get<uint32_t>(play.log[2], 9), g_ClientSettings.check.walk);
    });
}

TEST(WireServerThreads, Faults) {
    const struct {
        const char* name;
        Faults faults;
        bool connects, answers;
    } rows[] = {
        {"none", {}, true, true},
        {"refuses", {.refuses = true}, false, false},
        {"silent", {.isSilent = true}, false, false},
        {"later than the client waits", {.delay = 5s}, false, false},
        {"late", {.delay = 50ms}, true, true},
        {"ends at once", {.endsAfterBytes = 0}, false, false},
        {"ends in the greeting", {.endsAfterBytes = 43}, false, false},
        {"ends after it", {.endsAfterBytes = 44}, true, false},
        {"ends in the answer", {.endsAfterBytes = 44 + 61}, true, false},
        {"ends after the answer", {.endsAfterBytes = 44 + 62}, true, true},
        {"ends instead of answering", {.endsAfterMessages = 1}, true, false},
    };
    for (const auto& row : rows) {
        Play play({.greeting = row.connects ? 10s : 300ms});
        play.server.SetFaults(play.port, row.faults);
        ASSERT_EQ(play.ConnectToGateway(), row.connects) << row.name;
        if (!row.connects) continue;
        play.client.SendPackToServer(SelectRole());
        EXPECT_EQ(play.Receive().size(), row.answers ? 60 : 0) << row.name;
    }
}

TEST(WireServerThreads, FloodLeavesOthersTheirTurn) {
    Play play;
    const auto calm = play.server.Open([&](Connection& client) { return std::make_unique<Host>(client, play.log); });
    const Bytes payload(60000, 1);
    play.server.SetFaults(play.port, {.flood = payload});
    ASSERT_TRUE(play.ConnectToGateway());
    for (int i = 0; i < 20; i++) ASSERT_EQ(play.Receive(), payload);

    CGameClient other;
    ASSERT_TRUE(ReachesGateway(other, calm));
}

// The system may give two connections the same port at the client's end when they lead to different ones.
TEST(WireServerThreads, TellsConnectionsFromOnePortApart) {
    Play play;
    const auto second = play.server.Open([&](Connection& client) { return std::make_unique<Host>(client, play.log); });
    sockaddr_in own{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    std::vector<Traffic> clients;
    std::vector<int> sockets;
    for (const uint16_t port : {play.port, second}) {
        const int client = sockets.emplace_back(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)), yes = 1;
        setsockopt(client, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
        socklen_t size = sizeof(own);
        ASSERT_EQ(bind(client, reinterpret_cast<sockaddr*>(&own), size), 0);
        getsockname(client, reinterpret_cast<sockaddr*>(&own), &size);
        const sockaddr_in server{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = own.sin_addr};
        ASSERT_EQ(connect(client, reinterpret_cast<const sockaddr*>(&server), sizeof(server)), 0);
        std::array<char, 44> greeting;
        ASSERT_EQ(recv(client, greeting.data(), greeting.size(), MSG_WAITALL), 44);
        clients.push_back({uint32_t{ntohs(own.sin_port)} << 16 | port});
    }
    clients[0].sent = send(sockets[0], "\x3\0!", 3, 0);
    play.server.Do([&] { play.server.ReadAll(clients); });
    for (const int client : sockets) close(client);
}
