/*
 * Tests the box that brings a player back after the connection is lost: it counts down, connects
 * to the gateway, logs in with the choices held in memory, selects the same character and goes on
 * to the game server. The fixture scripts the servers' answers by message id and then opens the
 * box; a test lets the countdown run or taps the button, and watches the status text, the
 * connection stage and what the servers have received. The box runs on the stage's own time while
 * the sockets need real time, so the two are advanced separately.
 */
#include "base/common/KStrBase.h"
#include "core/ports/FriendListPort.h"
#include "engine/app/Platform.h"
#include "sample/server/GameMessages.h"
#include "startup/ReconnectBox.h"
#include "startup/login/AccInfo.h"
#include "startup/role/RoleMessages.h"
#include "tests/game/ScriptedServers.h"
#include "tests/net/Eventually.h"
#include "tests/startup/GatewayMessages.h"
#include "tests/startup/LoginStage.h"

#include <semaphore>

using namespace std::chrono_literals;
using practice::Message;

namespace {

// First bytes of the client's messages, by which the scripted servers choose an answer and
// Received finds a request.
constexpr uint8_t kAccount = 65, kSelect = 100, kGameLogin = 66;

// Turns finished bytes into a scripted message: the first byte is the id, the length is the size,
// and then all bytes are written from 0 on. The bytes must not be empty.
Message Of(const Bytes& bytes) { return Message({bytes[0], uint16_t(bytes.size())}).Text(0, engine::asText(bytes)); }

class ReconnectBox : public LoginStage {
protected:
    // Most texts are the end of their own key, so WARM_INFO_LOGIN shows "LOGIN" and a test can see
    // which one was chosen. Texts, account, role and gateway have to be there before the box
    // opens.
    ReconnectBox() {
        std::string table = "key\tvalue\r\nWARM_INFO_RECONNECT\ttry %d in %d\r\nG_TEXT_CANNOT_CONNECT\tno game\r\n";
        table += "G_LOGIN_GET_ROLE\tROLES\r\n";
        for (const std::string key : {"NO_NETWORK", "CONNECT_FAIL", "LOGIN", "LOGIN_FAIL", "ENTER_GAME"})
            table += "WARM_INFO_" + key + "\t" + key + "\r\n";
        files.AddLoose("update10/stringtable_core.txt", table);
        strCoreInfo.Load();
        m_ClientChoices.SetAccountPassword("lan", QVT_StringToMD5String("secret"));
        m_ClientChoices.role = "Binh";
        ChooseGateway(servers.port);
        Open();
    }

    static void ChooseGateway(uint16_t port) {
        g_selectedServerIp = "127.0.0.1";
        m_ClientChoices.gatewayPort = port;
    }

    // Starts afresh, also in the middle of a test: the connection is closed, received messages are
    // forgotten and a new box takes the place of the old one. Scripted answers have to outlast
    // this, as tests call Serve before Open.
    void Open() {
        LeaveServers();
        servers.Forget();
        stage.show(box = KuiWarnInfoVN::create("....."));
    }
    // The account is answered with two messages, success and the role list. Binh stands second of
    // three, so a box that took the first role would be found out.
    void Serve(const Message& notice) {
        const Bytes roles = RoleListMessage({{{"Anh"}}, {{"Binh"}}, {{"Cuc"}}}, 3);
        servers.Answer({{kAccount, {Of(LoginAnswer({.result = 1})), Of(roles)}}, {kSelect, {notice}}});
    }
    void TryNow() {
        stage.down(stage.find("relink")->worldBounds().center());  // that is enough
        stage.up();
        // A step of no length lets the box act on the tap without moving its countdown.
        stage.step(0ms);
    }
    /// The box's own time nearly stands still meanwhile.
    bool Comes(const std::function<bool()>& condition) {
        // Each try moves the box by a tenth of a millisecond: a hundred tries cost its timers only
        // 10 ms, while the sockets get real time to deliver.
        return Eventually([&] { return stage.step(100us), condition(); });
    }
    bool Hears(uint8_t id) {
        return Comes([&] { return !servers.Received(id).empty(); });
    }

    ScriptedServers servers;
    engine::Ref<KuiWarnInfoVN> box;
};

}  // namespace

// The seconds left are rounded up: with 4.5 of them the box says 5, with half a second it says 1.
// The number of the attempt goes up after each failure, whatever its cause.
TEST_F(ReconnectBox, CountsDownToEachAttempt) {
    // Without a network the attempt ends before any socket is opened. The real function is put
    // back below, as the platform outlives the test.
    const auto before = std::exchange(engine::platform.isOnline, [] { return false; });
    stage.step(500ms);
    EXPECT_EQ(stage.textOf("countdown"), "try 1 in 5");
    stage.step(500ms, 8);
    EXPECT_EQ(stage.textOf("countdown"), "try 1 in 1");
    EXPECT_EQ(box->shownText(), ".....");
    stage.step(500ms, 3);
    EXPECT_EQ(stage.textOf("countdown"), "try 2 in 5");
    EXPECT_EQ(box->shownText(), "NO_NETWORK");
    engine::platform.isOnline = before;

    // The temporary servers are gone at the end of this line, so nobody listens at the port and
    // connecting fails.
    ChooseGateway(ScriptedServers().port);
    stage.step(500ms, 10);
    EXPECT_TRUE(Comes([&] { return box->shownText() == "CONNECT_FAIL"; }));
    stage.step(500ms);
    EXPECT_EQ(stage.textOf("countdown"), "try 3 in 5");
}

TEST_F(ReconnectBox, ALongCountdownStaysOnThePanel) {
    files.AddLoose(
        "update10/stringtable_core.txt",
        "key\tvalue\r\nWARM_INFO_RECONNECT\ta long text of which a part must stand on a second line: %d, %d\r\n");
    // Emptied first, so that no text of the fixture's table is left.
    strCoreInfo = {};
    strCoreInfo.Load();
    stage.step(500ms);
    // The box was opened before the table was changed, yet it shows the new text: it is looked up
    // while counting. The line is broken after the numbers are filled in.
    EXPECT_EQ(stage.textOf("countdown"), "a long text of which a part must stand on a second\nline: 1, 5");
}

TEST_F(ReconnectBox, ComesBackAsWhoWasPlayingWhateverTheFileNames) {
    // The files name a dead port, another account and another role. Coming back at all shows that
    // the box goes by m_ClientChoices instead.
    AccInfo::RememberServer(1, 0, "127.0.0.1:" + std::to_string(ScriptedServers().port));
    AccInfo::RememberAccount("somebody", "other", 1);
    AccInfo::RememberRole(0, "Anh");
    Serve(servers.Notice());
    TryNow();
    // A box without a parent has closed itself, which it does on success.
    ASSERT_TRUE(Comes([&] { return !box->parent(); }) && Hears(kGameLogin));
    // The account takes 32 bytes from 7 on, so the password begins at 39.
    EXPECT_EQ(practice::GetText(servers.Received(kAccount), 7, 32), "lan");
    EXPECT_EQ(practice::GetText(servers.Received(kAccount), 39, 64), QVT_StringToMD5String("secret"));
    Bytes request;
    Append(request, FillSelectRoleRequest("Binh"));
    EXPECT_EQ(servers.Received(kSelect), request);
}

// The list has no "Gone", so the box gives up before it sends any selection.
TEST_F(ReconnectBox, NoOtherCharacterTakesThePlaceOfOneThatIsGone) {
    m_ClientChoices.role = "Gone";
    Serve(servers.Notice());
    TryNow();
    EXPECT_TRUE(Comes([&] { return box->shownText() == "LOGIN_FAIL"; }));
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);
    EXPECT_TRUE(servers.Received(kSelect).empty());
}

// The first attempt ends at a full server and must leave the lists alone; the second gets as far
// as the game login and empties them once.
TEST_F(ReconnectBox, EmptiesTheFriendsListsOnlyWhenItLogsIn) {
    struct Friends : FriendListPort {
        int clears = 0;
        void Clear() override { clears++; }
    } friends;
    const auto before = std::exchange(g_pFriendList, &friends);
    Serve(servers.Notice("", 0));
    TryNow();
    ASSERT_TRUE(Comes([&] { return box->shownText() == kServerFull; }));
    EXPECT_EQ(friends.clears, 0);

    Serve(servers.Notice());
    // Also forgets what the first attempt sent, so the game login that is heard below belongs to
    // the second.
    Open();
    TryNow();
    ASSERT_TRUE(Hears(kGameLogin));
    EXPECT_EQ(friends.clears, 1);
    g_pFriendList = before;
}

TEST_F(ReconnectBox, TellsARefusalAndStays) {
    const auto refuseAccount = [&](uint16_t code) {
        servers.Answer({{kAccount, {Of(LoginAnswer({.result = code}))}}});
    };
    // Code 99 has no text of its own, so the status "LOGIN" stays. The last two rows spoil an
    // otherwise good notice: zeros in the four bytes at 54, and at 58 a port where nobody listens.
    const struct {
        std::function<void()> prepare;
        const char* text;
    } rows[] = {
        {[&] { refuseAccount(3); }, "Sai tai khoan hoac mat khau."},
        {[&] { refuseAccount(99); }, "LOGIN"},
        {[&] { Serve(servers.Notice("", 0)); }, kServerFull},
        {[&] { Serve(servers.Notice().Put<uint32_t>(54, 0)); }, "no game"},
        {[&] { Serve(servers.Notice().Put(58, ScriptedServers().port)); }, "no game"},
    };
    for (const auto& r : rows) {
        r.prepare();
        Open();
        TryNow();
        ASSERT_TRUE(Hears(kAccount)) << &r - rows;
        // Text and stage are checked together, because "LOGIN" is also shown while the attempt is
        // still going on; only with the connection down does it mean a refusal.
        EXPECT_TRUE(Comes([&] { return client.Stage() == ConnectionStage::Down && box->shownText() == r.text; }))
            << &r - rows << box->shownText();
        EXPECT_TRUE(box->parent());
    }
}

// No answers are scripted, so the login hangs. After four seconds the attempt still stands, after
// five it is given up and the countdown begins again.
TEST_F(ReconnectBox, GivesUpAnAttemptThatHangsAndTriesAgain) {
    TryNow();
    ASSERT_TRUE(Comes([&] { return box->shownText() == "LOGIN"; }));
    stage.step(4s);
    EXPECT_EQ(client.Stage(), ConnectionStage::AtGateway);
    stage.step(1s);
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);

    Serve(servers.Notice());
    stage.step(1s, 5);
    EXPECT_EQ(stage.textOf("countdown"), "try 2 in 0");
    EXPECT_TRUE(Comes([&] { return !box->parent(); }));
}

// Three answers that each take four seconds make twelve in all, far more than the five after which
// a hanging attempt is given up. The attempt lives on only because the limit starts anew with each
// answer.
TEST_F(ReconnectBox, EachAnswerHasItsOwnFiveSeconds) {
    std::counting_semaphore<> turns(0);
    // The server's thread stops before each answer until the test releases a turn, so the lateness
    // is measured in the box's time and not by the clock.
    const LoopbackServer slow([&](LoopbackServer::Peer& peer) {
        const auto sendLate = [&](std::span<const uint8_t> answer) {
            turns.acquire();
            peer.Send({answer.begin(), answer.end()});
        };
        peer.Greet();
        peer.Receive();
        sendLate(LoginAnswer({.result = 1}));
        sendLate(RoleListMessage({{{"Binh"}}}, 1));
        peer.Receive();
        sendLate(servers.Notice());
    });
    ChooseGateway(slow.Port());
    TryNow();
    for (const char* status : {"LOGIN", "ROLES", "ENTER_GAME"}) {
        ASSERT_TRUE(Comes([&] { return box->shownText() == status; })) << status;
        stage.step(1s, 4);
        turns.release();
    }
    EXPECT_TRUE(Comes([&] { return !box->parent(); }));
}
