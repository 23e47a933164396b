/*
 * Plays the account scene against a gateway on this machine. A test scripts the gateway's answers,
 * types an account and a password, taps login and steps the stage until a text or the role list
 * appears. Results arrive in globals such as m_RoleList, m_LeftTime and m_ClientChoices. The
 * gateway has to be connected before the login, since the scene uses the connection that it finds.
 * Answers count only if they carry the MD5 of the password typed.
 */
#include "base/common/KStrBase.h"
#include "startup/Scenes.h"
#include "startup/login/AccInfo.h"
#include "tests/net/Attempts.h"
#include "tests/startup/GatewayMessages.h"
#include "tests/startup/LoginStage.h"

#include <future>
#include <optional>

using Peer = LoopbackServer::Peer;

namespace {

class AccountLogin : public LoginStage {
protected:
    AccountLogin() {
        // A region must be chosen, or the login ends with the message about the server.
        m_ClientChoices.region = 1;
        stage.show(AccountLoginScene());
    }
    void Login(const std::string& account, const std::string& password) {
        stage.setEdit("account", account);
        stage.setEdit("password", password);
        stage.tap("login");
        stage.step();
    }
    /// A gateway that waits for one request, sends its answers, and closes or stays.
    void ConnectGateway(std::vector<Bytes> answers, bool closes = false) {
        // The old connection goes first, which ends the last Receive of a gateway that stays,
        // before emplace replaces it. A promise can be set only once, so each gateway gets a fresh
        // one, in place before its script can run.
        client.Cleanup(false);
        m_request = {};
        gateway.emplace([this, answers = std::move(answers), closes](Peer& peer) {
            peer.Greet();
            m_request.set_value(peer.Receive());
            for (const Bytes& answer : answers) peer.Send(answer);
            if (!closes) peer.Receive();
        });
        ASSERT_TRUE(ReachesGateway(client, gateway->Port()));
    }
    // Waits until the gateway has got the request. It can be called once for each gateway, because
    // a promise hands out its future only once.
    Bytes Request() { return m_request.get_future().get(); }

    static KLoginStructHead Answer(uint16_t result, std::string_view password = "secret") {
        return {.result = result, .account = {"Lan1"}, .password = {QVT_StringToMD5String(password)}, .leftTime = 77};
    }

private:
    // Declared before the gateway, so that it outlives the server whose script sets it.
    std::promise<Bytes> m_request;
    std::optional<LoopbackServer> gateway;
};

}  // namespace

TEST_F(AccountLogin, InputIsCheckedBeforeAnythingHappens) {
    const std::string longest(32, 'a');
    // Length is counted in bytes: 17 letters of two bytes make 34, too many for a password. The
    // account takes no space, underscore or accented letter, while the password may have accents
    // and spaces, as the login further down shows.
    struct {
        std::string account, password;
        const char* message;
    } rows[] = {
        {"", "secret", "G_LOGIN_INVALID_MIN"},
        {"lan", "", "G_LOGIN_INVALID_MIN"},
        {"lan", "ăăăăăăăăăăăăăăăăă", "G_LOGIN_INVALID_MIN"},  // 34 bytes
        {"lan anh", "secret", "G_LOGIN_INVALID_STRING"},
        {"lan_anh", "secret", "G_LOGIN_INVALID_STRING"},
        {"lân", "secret", "G_LOGIN_INVALID_STRING"},
    };
    for (const auto& r : rows) {
        Login(r.account, r.password);
        EXPECT_TRUE(stage.shows(r.message)) << r.account << " " << r.password;
        stage.tap(engine::Vec2{5, 5});  // the box goes
        stage.step();
    }
    EXPECT_EQ(AccInfo::Read().account, "");
    Login(longest, "mật khẩu");  // fine, and kept although there is no gateway
    EXPECT_EQ(AccInfo::Read().account, longest);
    EXPECT_EQ(AccInfo::Read().password, "mật khẩu");
    stage.show(AccountLoginScene());
    EXPECT_EQ(stage.textOf("account"), longest);
}

TEST_F(AccountLogin, TheCharactersArrive) {
    const RoleRecord role{"Lan", 1, 2, 30};
    // The first two answers must change nothing: a role list before the login was accepted, and a
    // refusal that carries the hash of another password. The gateway closes right after the real
    // list, which must not count as a failure any more.
    ConnectGateway({RoleListMessage({}, 0),                 // too early
                    LoginAnswer(Answer(3, "of somebody")),  // not ours
                    LoginAnswer(Answer(1)), RoleListMessage({role}, 1)},
                   /*closes=*/true);
    Login("Lan1", "secret");
    EXPECT_FALSE(stage.find("login")->isShown());
    const Bytes request = Request();
    ASSERT_EQ(request.size(), 127u);
    EXPECT_EQ(request[107], 1);  // the server's own protocol version

    ASSERT_TRUE(stage.until([] { return !m_RoleList.empty(); }));
    EXPECT_EQ(m_RoleList[0].name, "Lan");
    EXPECT_EQ(m_LeftTime, 77);
}

TEST_F(AccountLogin, FailuresLeadBackToTheServers) {
    // A result that came before the gateway closed keeps its own text; a plain loss of the
    // connection gets the general one. Acceptance without a role list is also a loss. In the
    // unknown result 300 is the lower half of param, 0x012c.
    struct {
        std::vector<Bytes> answers;
        bool closes;
        const char* text;
    } rows[] = {
        {{LoginAnswer(Answer(0))}, false, "May chu da nhan yeu cau dang nhap, vui long cho."},
        {{LoginAnswer(Answer(3))}, true, "Sai tai khoan hoac mat khau."},
        {{LoginAnswer(Answer(10))}, false, "Sai phien ban giao thuc dang nhap. Kiem tra LoginProtocolVersion."},
        {{LoginAnswer(Answer(300))}, false, "Dang nhap that bai: ma loi chua biet result=300 param=0x0005012c."},
        {{}, true, "Khong the ket noi may chu."},
        {{LoginAnswer(Answer(1))}, true, "Khong the ket noi may chu."},
    };
    for (const auto& r : rows) {
        // The row before has left for the server scene, so the login scene is shown anew.
        stage.show(AccountLoginScene());
        ConnectGateway(r.answers, r.closes);
        Login("Lan1", "secret");
        EXPECT_TRUE(stage.until([&] { return stage.shows(r.text); })) << r.text;
        stage.tap(engine::Vec2{5, 5});
        stage.step();
        EXPECT_TRUE(stage.find("cancel")) << r.text;
        EXPECT_EQ(client.Stage(), ConnectionStage::Down);
        EXPECT_EQ(m_ClientChoices.Account(), "");
    }
}

TEST_F(AccountLogin, AServerMustBeChosen) {
    // With a gateway at hand only the missing region can be the cause.
    ConnectGateway({});
    m_ClientChoices.region = 0;
    Login("lan", "secret");
    EXPECT_TRUE(stage.shows("G_LOGIN_INVALID_SERVER"));
}

TEST_F(AccountLogin, BackAndALostGatewayLeadToTheFrontScene) {
    ConnectGateway({});
    stage.tap("back");
    stage.step();
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);
    EXPECT_FALSE(stage.find("account"));

    CGameClient& anew = *g_pClient;  // the front scene has started the core, which brings its own
    stage.show(AccountLoginScene());
    // The script ends after the greeting, so the connection drops before the login. Waiting for
    // the socket to be down makes sure that the login meets a lost connection, not one about to
    // go.
    const LoopbackServer gone([](Peer& peer) { peer.Greet(); });
    ASSERT_TRUE(ReachesGateway(anew, gone.Port()) && Eventually([&] { return !anew.getSocketStates(); }));
    Login("lan", "secret");
    EXPECT_EQ(anew.Stage(), ConnectionStage::Down);
    EXPECT_FALSE(stage.find("account"));
}
