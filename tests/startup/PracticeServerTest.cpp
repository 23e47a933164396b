/*
 * Plays a whole client session against the practice server: the client finds the gateway in the
 * list file that the server has written, logs in, reads the roles, creates or selects one and
 * follows the notice to the game server. The fixture's helpers mostly send one request and read
 * one answer from the same stream of messages, so a test has to call them in the order in which
 * the server answers. A message that is left unread is taken for the answer to the next request.
 * Other tests tell the server to misbehave at one step, register accounts over HTTP, and try the
 * account store by itself.
 */
#include "base/ClientSettings.h"
#include "base/common/KStrBase.h"
#include "engine/io/Http.h"
#include "engine/test/Stage.h"
#include "net/CGameClient.h"
#include "net/ServerList.h"
#include "sample/server/PracticeServer.h"
#include "startup/login/LoginRecords.h"
#include "startup/role/RoleMessages.h"
#include "tests/base/GameFolder.h"
#include "tests/net/Attempts.h"

#include <cstring>
#include <gtest/gtest.h>

using namespace practice;
using namespace std::chrono_literals;
using Bytes = std::vector<uint8_t>;

namespace {

/// A client that knows the server only from the files that it has written.
class PracticeServerThreads : public testing::Test {
protected:
    // The server writes its addresses before the list is loaded; the other way round, the list
    // would be read without them.
    PracticeServerThreads() {
        EXPECT_TRUE(server.WriteAddresses({}));
        ServerListConfig::Load("Settings/ServerList.ini");
    }

    // False covers a refusal, a silent gateway and a hang-up alike, as the rows of DoesAsItIsTold
    // show.
    bool Connect() {
        const auto gateway = ServerListConfig::GetGameServer(0);
        client->FsGameServerConnectTo(gateway.address, gateway.port);
        return EndOfAttempt(*client) == ConnectionStage::AtGateway;
    }
    // The bytes of the object go out as they lie in memory, so a record has to be a flat
    // structure, and has to be passed as itself and not by pointer.
    void Send(const auto& record) { client->SendMsg(&record, sizeof(record)); }

    /// The next message; empty when the connection ends or the server stays silent.
    Bytes Receive() {
        // The state of the socket is read before the message is fetched. A message that arrives
        // just before the server hangs up is thus still returned; with the two swapped, it could
        // come between the calls and be lost.
        for (const auto end = std::chrono::steady_clock::now() + patience; std::chrono::steady_clock::now() < end;) {
            const bool isConnected = client->getSocketStates();
            const auto payload = client->GetPackFromServer();
            if (!payload.empty()) return {payload.begin(), payload.end()};
            if (!isConnected) return {};
            std::this_thread::sleep_for(1ms);
        }
        return {};
    }
    template <class Record>
    Record ReceiveRecord() {
        // A message of another size fails the test but does not stop it; the record then stays as
        // it was declared.
        const Bytes bytes = Receive();
        Record record;
        EXPECT_EQ(bytes.size(), sizeof(record));
        if (bytes.size() == sizeof(record)) std::memcpy(static_cast<void*>(&record), bytes.data(), sizeof(record));
        return record;
    }

    // The password travels as its MD5 text, and the answer has to repeat both account and
    // password. Pending stands for an answer that is absent or unreadable. After a success the
    // role list follows as a message of its own, which Roles() has to take before the next answer
    // can be read.
    LoginResultCode LogIn(std::string_view account, std::string_view password) {
        auto request = FillAccountLoginRecord(account, QVT_StringToMD5String(password));
        request.protocolVersion = 1;
        Send(request);
        const auto answer = ReadLoginAnswer(Receive());
        if (!answer) return LoginResultCode::Pending;
        EXPECT_EQ(answer->account, account);
        EXPECT_EQ(answer->password, request.head.password);
        return answer->Result();
    }
    // Writes each role as name, sex and series and then a blank: LanAnh with sex 1 and series 2
    // becomes "LanAnh12 ". An empty list gives an empty text, while a missing one gives "no list",
    // so a test can tell them apart.
    std::string Roles() {
        const auto roles = ReadRoleList(Receive());
        if (!roles) return "no list";
        std::string names;
        for (const auto& role : *roles)
            names += role.name + std::to_string(role.sex) + std::to_string(role.series) + " ";
        return names;
    }
    // Empty when the message is no creation result; such a value equals neither true nor false, so
    // a check for either fails. After a success the server also sends a login notice, which the
    // caller has to read.
    std::optional<bool> Create(std::string_view name, RoleLook look = {}) {
        client->SendPackToServer(CreateRoleRequest(name, look, 53));
        return ReadCreateResult(Receive());
    }

    /// By the game server, which the last notice named.
    bool IsSentAway(std::span<const uint8_t, 16> pass) {
        // A client of its own, so the player's connection is left as it is. Even a bad pass gets
        // as far as a connection; the server closes it afterwards, and that is what the loop waits
        // for. The port comes from the member notice, which has to be filled before.
        CGameClient stranger;
        EXPECT_TRUE(ReachesGameServer(stranger, notice.port, pass));
        const auto end = std::chrono::steady_clock::now() + 10s;
        while (stranger.IsUsingGameSession() && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(1ms);
        return !stranger.IsUsingGameSession();
    }

    // Real time, because the answers come from the server over sockets.
    engine::test::Stage stage{engine::test::RealTime};
    // Declared before the server and therefore destroyed after it.
    GameFolder files;
    PracticeServer server;
    tagNotifyPlayerLogin notice;
    // Optional, so that a test can put a new client with other limits in its place.
    std::optional<CGameClient> client{std::in_place};
    std::chrono::milliseconds patience = 10s;  ///< for each answer
};

}  // namespace

// Nobody registers "lan" here: the first login makes the account and settles its password, which
// is why 654321 is wrong later on.
TEST_F(PracticeServerThreads, LeadsIntoTheGame) {
    ASSERT_TRUE(Connect());
    EXPECT_EQ(LogIn("lan", "123456"), LoginResultCode::Success);
    EXPECT_EQ(Roles(), "");
    EXPECT_EQ(Create("LanAnh", {.sex = 1, .series = 2}), true);
    notice = ReceiveRecord<tagNotifyPlayerLogin>();
    EXPECT_EQ(notice.role, "LanAnh");
    ASSERT_TRUE(notice.accepted);
    client->ConnectToGameSvr(notice.address, notice.port, notice.guid);
    EXPECT_EQ(EndOfAttempt(*client), ConnectionStage::AtGameServer);
    // The pass of a fresh notice is one that the server has not handed out. The line after it
    // checks that turning the stranger away does not end the player's own session.
    EXPECT_TRUE(IsSentAway(tagNotifyPlayerLogin().guid));
    EXPECT_TRUE(client->IsUsingGameSession());
    client->Shutdown();
    EXPECT_TRUE(IsSentAway(notice.guid));  // a pass is good for one time

    ASSERT_TRUE(Connect());
    // A wrong password does not end the connection, as the next login goes over the same one.
    EXPECT_EQ(LogIn("lan", "654321"), LoginResultCode::WrongPassword);
    EXPECT_EQ(LogIn("lan", "123456"), LoginResultCode::Success);
    EXPECT_EQ(Roles(), "LanAnh12 ");
    Send(FillSelectRoleRequest("LanAnh"));
    EXPECT_TRUE(ReceiveRecord<tagNotifyPlayerLogin>().accepted);
    // A name that the account does not have is answered too, by a notice that is not accepted.
    Send(FillSelectRoleRequest("LanAnh2"));
    EXPECT_FALSE(ReceiveRecord<tagNotifyPlayerLogin>().accepted);
}

TEST_F(PracticeServerThreads, CreatesAndDeletes) {
    ASSERT_TRUE(Connect());
    // Gets no answer at all. If it had one, LogIn would read that in place of its own, and the
    // empty role list shows that nothing was created either.
    client->SendPackToServer(CreateRoleRequest("NoLogin", {}, 53));  // not before the login
    EXPECT_EQ(LogIn("lan", "123456"), LoginResultCode::Success);
    EXPECT_EQ(Roles(), "");
    for (const char* name : {"Role01", "Role02", "Role03"}) {
        EXPECT_EQ(Create(name), true);
        // Takes the login notice that follows a created role; otherwise the next Create would read
        // it in place of its result.
        Receive();
    }
    EXPECT_EQ(Create("Role04"), false);  // the account is full
    Send(FillDeleteRoleRequest("lan", "Role02"));
    EXPECT_EQ(ReadDeletedRole(Receive()), "Role02");

    // A new login on the same connection changes the account. Role names are shared by all
    // accounts, so minh cannot have Role01.
    EXPECT_EQ(LogIn("minh", "123456"), LoginResultCode::Success);
    EXPECT_EQ(Roles(), "");
    EXPECT_EQ(Create("Role01"), false);  // somebody else's
    EXPECT_EQ(LogIn("lan", "123456"), LoginResultCode::Success);
    // Role01 with sex 0 and series 0 reads "Role0100"; Role02 is gone, and the others keep their
    // order.
    EXPECT_EQ(Roles(), "Role0100 Role0300 ");
}

// Each row spoils one step and serves the others. The walk adds a word for each step that it gets
// past, so the text shows exactly where the player was stopped.
TEST_F(PracticeServerThreads, DoesAsItIsTold) {
    const struct {
        Step step;
        Conduct conduct;
        const char* reached;  ///< how far the player gets
    } rows[] = {
        {Step::Gateway, Conduct::Refuse, ""},
        {Step::Gateway, Conduct::StaySilent, ""},
        {Step::Gateway, Conduct::HangUp, ""},
        {Step::Login, Conduct::Refuse, "gateway "},
        {Step::Login, Conduct::StaySilent, "gateway "},
        {Step::Login, Conduct::HangUp, "gateway "},
        {Step::RoleList, Conduct::HangUp, "gateway login "},
        {Step::CreateRole, Conduct::Refuse, "gateway login roles "},
        {Step::EnterGame, Conduct::Refuse, "gateway login roles created "},
        {Step::GameServer, Conduct::Refuse, "gateway login roles created accepted "},
        {Step::GameServer, Conduct::Serve, "gateway login roles created accepted game"},
    };
    int number = 100;
    for (const auto& r : rows) {
        // Silence is waited out to the end, so it gets a short limit; for the other rows ten
        // seconds is only an upper bound.
        const auto wait = r.conduct == Conduct::StaySilent ? 300ms : 10s;
        // The limit for the greeting is shortened only when the gateway itself is tested, so that
        // a slow start does not spoil the later steps.
        client.emplace(ConnectionLimits{.greeting = r.step == Step::Gateway ? wait : 10s});
        patience = wait;
        server.Tell(r.step, r.conduct);
        // The name serves as account and as role and has to be new in each row: an account that
        // already has a role would fail at the role list, and a name that is taken at the
        // creation.
        const std::string name = "Role" + std::to_string(number++);
        const std::string reached = [&] {
            std::string way;
            if (!Connect()) return way;
            way += "gateway ";
            if (LogIn(name, "1") != LoginResultCode::Success) return way;
            way += "login ";
            if (Roles() != "") return way;
            way += "roles ";
            if (Create(name) != true) return way;
            way += "created ";
            const auto notice = ReceiveRecord<tagNotifyPlayerLogin>();
            if (!notice.accepted) return way;
            way += "accepted ";
            return ReachesGameServer(*client, notice.port, notice.guid) ? way + "game" : way;
        }();
        EXPECT_EQ(reached, r.reached);
        client->Shutdown();
        // One server lasts through all rows, so the step has to be served again before the next
        // one.
        server.Tell(r.step, Conduct::Serve);
    }
}

TEST_F(PracticeServerThreads, RegistersUnlessItIsToldNotTo) {
    ClientSettings settings;
    ASSERT_TRUE(settings.Load());
    const struct {
        Conduct conduct;
        const char* account;
        int status;
        const char* success;
    } rows[] = {
        {Conduct::Serve, "lan", 200, "\"success\":true"},
        {Conduct::Serve, "lan_anh", 200, "\"success\":false"},
        {Conduct::Refuse, "minh", 503, ""},
    };
    for (const auto& r : rows) {
        server.Tell(Step::Register, r.conduct);
        std::optional<engine::HttpAnswer> answer;
        const std::string form = std::string(R"({"account":")") + r.account + R"(","password":"123456"})";
        engine::http().send({.method = "POST", .address = settings.registerApi, .body = form}, nullptr,
                            [&](const engine::HttpAnswer& a) { answer = a; });
        // The callback fills the answer while the stage runs. Without an answer the test stops
        // here, before the value is read.
        ASSERT_TRUE(stage.until([&] { return answer.has_value(); }));
        EXPECT_EQ(answer->status, r.status) << r.account;
        // An empty text is found in any body, so the row with 503 checks the status alone.
        EXPECT_NE(answer->body.find(r.success), std::string::npos) << answer->body;
    }
}

// Register returns an empty text on success and otherwise a reason. It takes the plain password,
// while LogIn takes the MD5 text that the client sends. The second row must also leave the first
// password in force, which the two logins check.
TEST(Accounts, RegistersWhatTheLoginTakes) {
    Accounts accounts;
    const struct {
        std::string name, password;
        bool isTaken;
    } rows[] = {
        {"lan", "123456", true},
        {"lan", "654321", false},  // there is one
        {"lan_anh", "123456", false},
        {std::string(33, 'a'), "123456", false},
        {"minh", std::string(33, '1'), false},
    };
    for (const auto& r : rows) EXPECT_EQ(accounts.Register(r.name, r.password).empty(), r.isTaken) << r.name;
    EXPECT_TRUE(accounts.LogIn("lan", QVT_StringToMD5String("123456")));
    EXPECT_FALSE(accounts.LogIn("lan", QVT_StringToMD5String("654321")));
}
