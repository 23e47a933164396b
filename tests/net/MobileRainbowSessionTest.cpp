#include "net/NameLookup.h"
#include "tests/net/Attempts.h"
#include "tests/net/LoopbackServer.h"

#include <arpa/inet.h>
#include <atomic>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace std::chrono_literals;
using Peer = LoopbackServer::Peer;

static Bytes Numbered(size_t size) {
    Bytes bytes(size);
    for (size_t i = 0; i < size; i++) bytes[i] = static_cast<uint8_t>(i * 7 + 1);
    return bytes;
}

static auto OpenFiles() { return std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd")); }

class SessionThreads : public testing::Test {
protected:
    bool Connect(const LoopbackServer& server) { return Reaches(session, server.Port()); }
    Bytes Next() {
        Bytes payload;
        Eventually([&] { return session.PopPacket(payload); });
        return payload;
    }

    CIOBuffer::Allocator buffers{256 * 1024, 2};
    MobileRainbowSession session{buffers, {}};
};

TEST_F(SessionThreads, MessagesOfEverySizeGoAndComeBack) {
    LoopbackServer server([](Peer& peer) {
        peer.Greet();
        for (Bytes message; !(message = peer.Receive()).empty();) peer.Send(message);
    });
    // The port in the text goes before the other one.
    session.Connect(" 127.0.0.1:" + std::to_string(server.Port()), 1);
    ASSERT_TRUE(Eventually([&] { return session.IsConnected(); }));
    const size_t sizes[] = {1, 2, 3, 4, 5, 8, 11, 4096, 65533};
    for (const size_t size : sizes) EXPECT_TRUE(session.SendPacket(Numbered(size)));
    for (const size_t size : sizes) EXPECT_EQ(Next(), Numbered(size)) << size;

    EXPECT_FALSE(session.SendPacket({}));
    EXPECT_FALSE(session.SendPacket(Numbered(65534)));
    session.Close("test");
    EXPECT_FALSE(session.SendPacket(Numbered(1)));
}

TEST_F(SessionThreads, AServerThatDoesNotGreet) {
    const auto changed = [](size_t at, uint8_t value) {
        Bytes greeting = Peer::Greeting();
        greeting[at] = value;
        return greeting;
    };
    const Bytes cut(40, 0);
    struct {
        const char* what;
        Bytes greeting;
        bool staysOpen;
    } rows[] = {
        {"refuses", {}, false},
        {"silent", {}, true},
        {"silent in the middle", {44, 0, 32}, true},
        {"ends in the middle", {44, 0, 32}, false},
        {"other length", changed(0, 45), false},
        {"other kind", changed(2, 33), false},
        {"not zero", changed(3, 1), false},
    };
    MobileRainbowSession hasty(buffers, {.greeting = 200ms});
    uint16_t port = 0;
    for (const auto& row : rows) {
        LoopbackServer server([&](Peer& peer) {
            peer.SendRaw(row.greeting);
            if (row.staysOpen) peer.Receive();
        });
        port = server.Port();
        EXPECT_FALSE(Reaches(hasty, port)) << row.what;
    }
    EXPECT_FALSE(Reaches(hasty, port));  // nobody is there any more
    EXPECT_FALSE(Reaches(hasty, 0));
    hasty.Connect("", port);
    EXPECT_EQ(hasty.GetState(), MobileRainbowSession::State::Closed);
}

// --- Servers that say nothing ------------------------------------------------------------------------------------------------

/// A machine that takes no connection, nor refuses one, at this port: its queue is full.
class SilentMachine {
public:
    static constexpr const char* kAddress = "127.0.0.2";

    explicit SilentMachine(uint16_t port) {
        const sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {inet_addr(kAddress)}};
        const auto* const address = reinterpret_cast<const sockaddr*>(&place);
        EXPECT_EQ(bind(m_sockets[0], address, sizeof(place)), 0);
        listen(m_sockets[0], 0);
        for (const int client : std::span(m_sockets).subspan(1)) connect(client, address, sizeof(place));
    }
    ~SilentMachine() {
        for (const int each : m_sockets) close(each);
    }

private:
    static int Open() { return socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0); }
    const int m_sockets[3] = {Open(), Open(), Open()};
};

/// A name service that knows two machines by every name, and answers as soon as it may.
struct NameService {
    NameService() { NameLookup::s_service = Ask; }
    ~NameService() {
        Answer(true);
        NameLookup::s_service = nullptr;
    }
    static NameLookup::Addresses Ask(const std::string& host) {
        if (const in_addr_t address = inet_addr(host.c_str()); address != INADDR_NONE) return {{address}};
        s_answers.wait(false);
        return {{inet_addr(SilentMachine::kAddress)}, {inet_addr("127.0.0.1")}};
    }
    void Answer(bool answers) {
        s_answers = answers;
        s_answers.notify_all();
    }
    static inline std::atomic<bool> s_answers = true;
};

TEST_F(SessionThreads, ASilentMachineLeavesTheNextOneOfItsNameItsTime) {
    LoopbackServer server([](Peer& peer) {
        std::this_thread::sleep_for(300ms);
        peer.Greet();
        peer.Receive();
    });
    const SilentMachine silent(server.Port());
    const NameService names;
    MobileRainbowSession hasty(buffers, {.address = 200ms});
    hasty.Connect("game.example", server.Port());
    EXPECT_TRUE(Eventually([&] { return hasty.IsConnected(); }));
}

TEST_F(SessionThreads, AnAttemptHoldsNobodyAndCanBeEndedAtAnyStep) {
    LoopbackServer mute([](Peer& peer) { peer.Receive(); });
    const SilentMachine silent(mute.Port());
    NameService names;
    const struct {
        const char* host;
        bool isNamed;
    } rows[] = {{"game.example", false}, {SilentMachine::kAddress, true}, {"127.0.0.1", true}};
    for (const auto& row : rows) {
        names.Answer(row.isNamed);
        const auto start = std::chrono::steady_clock::now();
        session.Connect(row.host, mute.Port());
        std::this_thread::sleep_for(50ms);
        EXPECT_EQ(session.GetState(), MobileRainbowSession::State::Connecting) << &row - rows;
        session.Close("test");
        EXPECT_EQ(session.GetState(), MobileRainbowSession::State::Closed);
        EXPECT_LT(std::chrono::steady_clock::now() - start, 5s) << &row - rows;
    }
}

TEST_F(SessionThreads, ANameThatIsAnsweredTooLateIsNotCalled) {
    std::atomic<int> calls = 0;
    LoopbackServer server([&](Peer&) { calls++; });
    NameService names;
    names.Answer(false);
    MobileRainbowSession hasty(buffers, {.lookUp = 50ms});
    hasty.Connect("game.example", server.Port());
    EXPECT_TRUE(Eventually([&] { return hasty.GetState() == MobileRainbowSession::State::Closed; }));
    names.Answer(true);
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(calls, 0);
}

// -----------------------------------------------------------------------------------------------------------------------------

TEST_F(SessionThreads, WhatCameBeforeTheEndIsHandedOut) {
    const Bytes answer = Peer::Frame({1, 2, 3});
    struct {
        const char* what;
        Bytes last;
    } rows[] = {
        {"closes after its answer", {}},
        {"closes in the middle of a frame", {9, 0, 1, 2}},
        {"closes within a length", {9}},
        {"sends a frame without payload", {2, 0, 0, 0}},
    };
    for (const auto& row : rows) {
        LoopbackServer server([&](Peer& peer) {
            peer.Greet();
            peer.Receive();
            Bytes bytes = answer;
            bytes.insert(bytes.end(), answer.begin(), answer.end());
            bytes.insert(bytes.end(), row.last.begin(), row.last.end());
            peer.SendRaw(bytes);
        });
        // Twice, for a session that has ended can connect again.
        for (int i = 0; i < 2; i++) {
            ASSERT_TRUE(Connect(server)) << row.what;
            session.SendPacket(Numbered(5));
            EXPECT_TRUE(Eventually([&] { return !session.IsConnected(); })) << row.what;
            Bytes payload;
            for (int answers = 0; answers < 2; answers++) {
                EXPECT_TRUE(session.PopPacket(payload)) << row.what;
                EXPECT_EQ(payload, (Bytes{1, 2, 3})) << row.what;
            }
            EXPECT_FALSE(session.PopPacket(payload)) << row.what;
        }
    }
}

TEST_F(SessionThreads, AnAnswerSurvivesMessagesSentIntoAClosedConnection) {
    LoopbackServer server([](Peer& peer) {
        peer.Greet();
        peer.Send({7});
    });
    ASSERT_TRUE(Connect(server));
    while (session.SendPacket(Numbered(60000))) std::this_thread::sleep_for(100us);
    EXPECT_EQ(Next(), Bytes{7});
}

TEST_F(SessionThreads, AFloodWaitsAtTheServer) {
    // Small payloads take far more memory than bytes on the wire.
    constexpr int kBatch = 1000, kMost = 4000;
    Bytes batch;
    for (int i = 0; i < kBatch; i++) {
        const Bytes frame = Peer::Frame(Numbered(8));
        batch.insert(batch.end(), frame.begin(), frame.end());
    }
    std::atomic<int> sent = 0;
    std::atomic<bool> enough = false;
    LoopbackServer server([&](Peer& peer) {
        peer.Greet();
        while (!enough && sent < kMost && peer.SendRaw(batch)) sent++;
        peer.Send({99});
    });
    ASSERT_TRUE(Connect(server));
    for (int before = -1; before != sent;) {
        before = sent;
        std::this_thread::sleep_for(300ms);
    }
    EXPECT_LT(sent, kMost);

    enough = true;
    int received = 0;
    Bytes payload;
    while ((payload = Next()).size() == 8) received++;
    EXPECT_EQ(payload, Bytes{99});
    EXPECT_EQ(received, sent * kBatch);
}

TEST_F(SessionThreads, AServerThatReadsNothingIsLeft) {
    std::atomic<bool> isOver = false;
    LoopbackServer server([&](Peer& peer) {
        peer.Greet();
        peer.Send({7});
        while (!isOver) std::this_thread::sleep_for(1ms);
    });
    ASSERT_TRUE(Connect(server));
    for (int i = 0; i < 500; i++) session.SendPacket(Numbered(60000));  // 30 MB
    EXPECT_TRUE(Eventually([&] { return !session.IsConnected(); }));
    isOver = true;
    EXPECT_EQ(Next(), Bytes{7});
}

TEST_F(SessionThreads, AServerIsLeftWhenItsMachineIsOutOfReachAndNotWhenItHangs) {
    const struct {
        const char* what;
        bool vanishes;
        int messages;
    } rows[] = {
        {"out of reach, nothing is said", true, 0},
        {"out of reach", true, 1},
        {"hangs", false, 80},  // 5 MB: more than its machine has room for
    };
    for (const auto& row : rows) {
        std::atomic<bool> isReady = false, isOver = false;
        LoopbackServer server([&](Peer& peer) {
            peer.Greet();
            peer.Receive();
            if (row.vanishes) peer.Vanish();
            isReady = true;
            isOver.wait(false);
        });
        MobileRainbowSession hasty(buffers, {.gap = 500ms});
        ASSERT_TRUE(Reaches(hasty, server.Port()));
        hasty.SendPacket(Numbered(5));
        EXPECT_TRUE(Eventually([&] { return isReady.load(); }));
        for (int i = 0; i < row.messages; i++) hasty.SendPacket(Numbered(65000));
        if (row.vanishes)
            EXPECT_TRUE(Eventually([&] { return !hasty.IsConnected(); })) << row.what;
        else
            std::this_thread::sleep_for(2s);
        EXPECT_EQ(hasty.IsConnected(), !row.vanishes) << row.what;
        isOver = true;
        isOver.notify_all();
    }
}

TEST_F(SessionThreads, DroppingWhatWaitsKeepsHalfAFrame) {
    std::atomic<bool> reads = false;
    std::atomic<int> received = 0;
    LoopbackServer server([&](Peer& peer) {
        peer.Greet();
        const Bytes half = Peer::Frame(Numbered(100));
        peer.SendRaw(std::span(half).first(50));
        while (!reads) std::this_thread::sleep_for(1ms);
        peer.SendRaw(std::span(half).subspan(50));
        Bytes message;
        while ((message = peer.Receive()) == Numbered(60000)) received++;
        peer.Send(message);
    });
    ASSERT_TRUE(Connect(server));
    constexpr int kSent = 250;  // 15 MB: more than fits into the connection, and less than ends it
    for (int i = 0; i < kSent; i++) session.SendPacket(Numbered(60000));
    std::this_thread::sleep_for(100ms);
    session.DropWaiting();
    reads = true;
    EXPECT_EQ(Next(), Numbered(100));
    session.SendPacket(Numbered(3));
    EXPECT_EQ(Next(), Numbered(3));
    EXPECT_LT(received, kSent);
}

TEST_F(SessionThreads, EndsAtAnyMomentAndLeavesNothingOpen) {
    constexpr int kTimes = 60;
    int served = 0;
    LoopbackServer server([&](Peer& peer) {
        peer.Greet();
        const int answers = served++ % 30;
        for (int i = 0; i < answers && peer.Send(Numbered(3000)); i++) {
        }
    });
    const auto before = OpenFiles();
    for (int i = 0; i < kTimes; i++) {
        ASSERT_TRUE(Connect(server)) << i;
        session.SendPacket(Numbered(10));
        std::this_thread::sleep_for(i % 7 * 40us);
        Bytes payload;
        EXPECT_TRUE(!session.PopPacket(payload) || payload == Numbered(3000));
        session.Close("test");
    }
    EXPECT_TRUE(Eventually([&] { return OpenFiles() == before; }));
}
