/*
 * Connects a client to servers on this machine and checks the way from the gateway to the game
 * server and out again, the change between game servers, and the pump that hands out received
 * messages. KeepingServer records the bytes that arrive, while RecordingPort takes the place of
 * the bridge and counts its calls. The client's own threads do the sending, so tests wait with
 * HasReceived before they close a connection, and read the record with Received once the server
 * has ended.
 */
#include "net/BridgePort.h"
#include "net/GamePump.h"
#include "net/bridge/NpcIdentity.h"
#include "tests/net/Attempts.h"
#include "tests/net/LoopbackServer.h"

#include <atomic>
#include <gtest/gtest.h>
#include <optional>

using namespace std::chrono_literals;
using Peer = LoopbackServer::Peer;

/// Greets, sends its payloads, and keeps what it receives.
class KeepingServer {
public:
    explicit KeepingServer(std::vector<Bytes> payloads = {}) {
        // The payloads are captured by value because the server's thread goes on using them after
        // the constructor has returned.
        m_server.emplace([this, payloads](Peer& peer) {
            peer.Greet();
            for (const Bytes& payload : payloads) peer.Send(payload);
            // An empty message ends the loop. The count rises after the message is stored, so
            // whoever sees the count can rely on the message being in the list.
            for (Bytes message; !(message = peer.Receive()).empty(); m_count++) m_received.push_back(message);
        });
    }
    uint16_t Port() const { return m_server->Port(); }
    std::vector<Bytes> Received() {  ///< ends the server
        // The list may be read here because the thread that fills it has ended. Port must not be
        // called after this, as the optional is empty.
        m_server.reset();
        return m_received;
    }

    bool HasReceived(int count) {
        return Eventually([&] { return m_count >= count; });
    }

private:
    std::atomic<int> m_count = 0;
    std::vector<Bytes> m_received;  ///< of the server's thread, while it runs
    // Declared last and so destroyed first, while the list and the count that its thread writes to
    // still exist.
    std::optional<LoopbackServer> m_server;
};

struct RecordingPort : BridgePort {
    void SessionReset() override { resets++; }
    void Polled() override { polls++; }
    void ShutDown() override { ends++; }
    void PickupSent(uint32_t object, uint8_t place, uint8_t x, uint8_t y) override {
        pickup = {static_cast<int>(object), place, x, y};
    }
    // The answer true claims the message for the bridge, whether or not a test has set take.
    bool TakeMessage(std::span<const uint8_t> message, std::vector<uint8_t>&) override {
        if (take) take(message);
        return true;
    }
    GameMessageTaker take;
    int resets = 0, polls = 0, ends = 0;
    std::vector<int> pickup;
};

class GameClientThreads : public testing::Test {
protected:
    // The member before has already taken the old pointer when this body runs, since members are
    // initialised first. The destructor puts it back.
    GameClientThreads() { g_pBridge = &port; }
    ~GameClientThreads() override { g_pBridge = before; }

    bool EnterGame(const KeepingServer& server) { return ReachesGameServer(client, server.Port(), kGuid); }
    // Returns empty bytes if nothing arrives in time. The payload is copied because the span does
    // not own it.
    Bytes Next() {
        std::span<const uint8_t> payload;
        Eventually([&] { return !(payload = client.GetPackFromServer()).empty(); });
        return {payload.begin(), payload.end()};
    }

    static constexpr std::array<uint8_t, 16> kGuid{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
    // The login is the id 66 and the 16 bytes of kGuid, and is the first message a game server
    // gets.
    const Bytes kLogin{66, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
    const Bytes kSyncEnd{67, 1, 0, 0, 0, 2, 0, 0, 0}, kLogout{155};

    BridgePort* const before = g_pBridge;
    RecordingPort port;
    CGameClient client;
};

TEST_F(GameClientThreads, FromTheGatewayIntoTheGameAndOut) {
    KeepingServer gateway({{1, 2}}), game({{67}});
    const Bytes gameOnly{167, 0, 0, 0, 0, 0, 0, 0, 0}, plain{71, 5};

    EXPECT_FALSE(client.SendPackToServer(plain));
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);
    ASSERT_TRUE(ReachesGateway(client, gateway.Port()));
    EXPECT_TRUE(client.getSocketStates());
    // At the gateway a message meant for the game is refused, while a plain one goes out. At the
    // game server below both are accepted.
    EXPECT_FALSE(client.SendPackToServer(gameOnly));
    EXPECT_TRUE(client.SendPackToServer(plain));
    EXPECT_EQ(Next(), (Bytes{1, 2}));
    EXPECT_EQ(port.polls, 0);

    // The entry is made before the change of server to show that entering the game clears it.
    ZqLinuxNpcIdentity::State().setCamp(77, 3);
    ASSERT_TRUE(EnterGame(game));
    EXPECT_FALSE(ZqLinuxNpcIdentity::State().find(77));
    EXPECT_TRUE(client.IsUsingGameSession());
    // With a game session open, this request for the gateway changes nothing.
    client.FsGameServerConnectTo("127.0.0.1", gateway.Port());
    EXPECT_EQ(client.Stage(), ConnectionStage::AtGameServer);
    EXPECT_EQ(port.resets, 2);
    // The gateway connection is closed next, and what has not been sent by then would be lost.
    EXPECT_TRUE(gateway.HasReceived(1));
    // With true just the gateway is left and the game session goes on, so its payload can still be
    // fetched. With false, further down, everything ends.
    client.Cleanup(true);
    EXPECT_FALSE(client.IsBishopConnected());
    EXPECT_EQ(Next(), Bytes{67});
    EXPECT_GT(port.polls, 0);

    EXPECT_TRUE(client.SendPackToServer(Bytes{67, 1, 2}));  // swallowed, like the second whole one
    EXPECT_TRUE(client.SendPackToServer(kSyncEnd));
    EXPECT_TRUE(client.SendPackToServer(kSyncEnd));
    EXPECT_TRUE(client.SendPackToServer(gameOnly));
    EXPECT_TRUE(client.SendMsg(plain.data(), 2));
    EXPECT_FALSE(client.SendMsg(plain.data(), -1));

    client.Cleanup(false);
    EXPECT_FALSE(client.getSocketStates());
    EXPECT_EQ(port.ends, 1);
    EXPECT_EQ(gateway.Received(), std::vector<Bytes>{plain});
    // Of the three messages with id 67 a single one arrives, although all three sends returned
    // true. The logout at the end was not sent by the test but by Cleanup.
    EXPECT_EQ(game.Received(), (std::vector<Bytes>{kLogin, kSyncEnd, gameOnly, plain, kLogout}));
}

TEST_F(GameClientThreads, ASecondGameServerTakesOver) {
    KeepingServer gateway, first, second;
    ASSERT_TRUE(ReachesGateway(client, gateway.Port()));
    for (KeepingServer* server : {&first, &second}) {
        // The second round enters while the first session is still open. The sync end must go out
        // again there, so the rule that lets one pass counts per session.
        ASSERT_TRUE(EnterGame(*server));
        EXPECT_TRUE(client.SendPackToServer(kSyncEnd));
        // The id 91 is reported to the port as a pickup: the four bytes 9, 0, 0, 0 are the object
        // 9, followed by the place 3 and the position 4, 5.
        client.SendPackToServer(Bytes{91, 9, 0, 0, 0, 3, 4, 5});
        EXPECT_EQ(port.pickup, (std::vector{9, 3, 4, 5}));
        EXPECT_TRUE(server->HasReceived(3));  // closing drops what still waits
    }
    client.CloseGameSessionOnly();
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);
    // Without a game session messages go to the gateway again, which has stayed connected all the
    // time.
    EXPECT_TRUE(client.SendPackToServer(kSyncEnd));
    EXPECT_TRUE(client.getSocketStates());
    EXPECT_TRUE(gateway.HasReceived(1));
    client.Shutdown();
    EXPECT_EQ(gateway.Received(), std::vector<Bytes>{kSyncEnd});
    for (KeepingServer* server : {&first, &second}) {
        const auto received = server->Received();
        // These are the login, the sync end and the pickup. Neither changing the server nor
        // closing just the session sends a logout.
        ASSERT_EQ(received.size(), 3u);
        EXPECT_EQ(received[1], kSyncEnd);
    }
}

TEST_F(GameClientThreads, LeavingDoesNotWaitForADeafServer) {
    // Declared before the server, whose thread reads it until the server is destroyed.
    std::atomic<bool> isLeft = false;
    LoopbackServer deaf([&](Peer& peer) {
        peer.Greet();
        Eventually([&] { return isLeft.load(); });
    });
    ASSERT_TRUE(ReachesGameServer(client, deaf.Port()));
    // These are 18000000 bytes for a server that reads none of them, so that much should still be
    // waiting when the client shuts down.
    for (int i = 0; i < 300; i++) client.SendPackToServer(Bytes(60000, 71));
    const auto start = std::chrono::steady_clock::now();
    client.Shutdown();
    EXPECT_LT(std::chrono::steady_clock::now() - start, 5s);
    // Lets the server's function return at once; otherwise it would wait for its own time to run
    // out.
    isLeft = true;
}

TEST_F(GameClientThreads, ThePumpTakesThePayloadsMessagesInTheirOrderUntilOneEndsTheConnection) {
    // The payload has 63004 bytes, but translated the chats alone come to 9000 times 265, or
    // 2385000 bytes. The pump has to cope with that growth without losing or reordering a message.
    constexpr size_t kChats = 9000;
    const Bytes chat{91, 8, 0, 0, 0, 0, 0}, forAFeature{142}, syncEnd{67};  // the first grows from 7 bytes to 265
    Bytes payload;
    const auto add = [&](const Bytes& message) { payload.insert(payload.end(), message.begin(), message.end()); };
    for (size_t i = 0; i < kChats; i++) add(chat);
    for (const Bytes& message : {forAFeature, syncEnd, forAFeature, syncEnd}) add(message);
    KeepingServer game({payload});
    // The pump works on the global client, so the test puts its own there and restores the usual
    // one at the end.
    CGameClient* const usual = std::exchange(g_pClient, &client);
    ASSERT_TRUE(EnterGame(game));
    ASSERT_TRUE(Eventually([&] { return client.WaitingPayloads() > 0; }));

    std::vector<int> heard;
    // The port notes the id of a message and the other taker its size. The expected end 142, 1 is
    // therefore the feature's message at the port, then the one-byte sync end at the other.
    port.take = [&](std::span<const uint8_t> message) { heard.push_back(message[0]); };
    g_TakeGameMessage = [&](std::span<const uint8_t> message) {
        heard.push_back(message.size());
        // The connection is closed from inside the pump. The two messages that follow in the same
        // payload must not be heard any more.
        if (message[0] == 67) client.CloseGameSessionOnly();
    };
    PumpGameMessages();
    std::vector<int> expected(kChats, 265);
    expected.insert(expected.end(), {142, 1});
    EXPECT_EQ(heard, expected);

    client.Shutdown();
    g_pClient = usual;
    // The function refers to variables of this test and must not outlive them.
    g_TakeGameMessage = {};
}

TEST_F(GameClientThreads, ThePumpEndsAlthoughMoreKeepsComing) {
    const Bytes forTheCore{79, 1, 0, 0, 0}, forAFeature{142};  // of the second the translation leaves nothing
    CGameClient* const usual = std::exchange(g_pClient, &client);
    for (const Bytes& payload : {forTheCore, forAFeature}) {
        // The server answers every message with the same payload, the login included, so each
        // message the client sends brings another one.
        const LoopbackServer server([&](Peer& peer) {
            peer.Greet();
            while (!peer.Receive().empty()) peer.Send(payload);
        });
        ASSERT_TRUE(ReachesGameServer(client, server.Port()));
        const auto awaitPayload = [&] { EXPECT_TRUE(Eventually([&] { return client.WaitingPayloads() > 0; })); };
        awaitPayload();

        constexpr int kEndless = 20;
        int taken = 0;
        // The taker sends a message and waits for the answer before it returns, so the pump always
        // finds more. It has to stop by itself before 20. At 20 the taker stops asking, which lets
        // the test fail instead of hang. Both takers are set because the two payloads reach
        // different ones.
        port.take = g_TakeGameMessage = [&](std::span<const uint8_t>) {
            if (++taken == kEndless) return;
            client.SendPackToServer(Bytes{71, 5});
            awaitPayload();
        };
        PumpGameMessages();
        EXPECT_GT(taken, 0) << int{payload[0]};
        EXPECT_LT(taken, kEndless) << int{payload[0]};
        client.CloseGameSessionOnly();
    }
    g_pClient = usual;
    g_TakeGameMessage = {};
}
