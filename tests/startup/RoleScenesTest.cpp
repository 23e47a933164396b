/*
 * Tests the scenes between login and game: choosing, deleting and creating a character, picking
 * the native place, and the way on to the game server or back to the front scene. A test scripts
 * the servers' answers by message id, opens a scene, taps on the stage and then checks what was
 * sent, what is shown and which choices were stored. The scenes work on global state, which the
 * fixture fills before each test and largely clears after it. A scene is recognised by its named
 * buttons, which need pictures of a known size to be tapped.
 */
#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "engine/test/Stage.h"
#include "engine/widget/Menu.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "sample/server/GameMessages.h"
#include "sample/server/GatewayMessages.h"
#include "startup/Scenes.h"
#include "startup/login/AccInfo.h"
#include "startup/login/LoginRecords.h"
#include "tests/game/ScriptedServers.h"
#include "tests/net/Attempts.h"
#include "tests/startup/LoginFiles.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>

using namespace engine;
using practice::Message;
using practice::GameAnswer::Walk;
using practice::GatewayAnswer::NewDelRoleResult;
using Bytes = std::vector<uint8_t>;

namespace {

// First bytes of the client's messages, under which the scripted servers find their answers and
// keep the requests.
constexpr uint8_t kSelect = 100, kCreate = 69, kDelete = 58, kGameLogin = 66;

/// The player is logged in at the gateway.
class RoleScenes : public testing::Test {
protected:
    RoleScenes() {
        _clientlanguage = 2;
        nIsGaldInit = true;  // the front scene shall not start the core
        g_pClient = &client;
        EXPECT_TRUE(ReachesGateway(client, servers.port));
        m_ClientChoices = {};
        m_ClientChoices.region = 1;
        m_ClientChoices.SetAccountPassword("lan", "");
        // Name, sex, series and level. Tests rely on the order: Anh is the one chosen when a scene
        // opens, Binh the one that has to be tapped.
        m_RoleList = {{"Anh", 0, 2, 7}, {"Binh", 1, 1, 20}};
        nisgetinfo = true;

        files.AddPackagedPicture("show.png", 400, 120);
        files.AddPackagedPicture("ui/textbg.png", 150, 32);
        files.AddLoose("update10/stringtable_core.txt",
                       "key\tvalue\r\nNativeError\tno place\r\nG_NEW_PLAYER_INVALID_MIN\tlength\r\n"
                       "G_NEW_PLAYER_INVALID_STRING\tletters\r\nG_NEW_PLAYER_CREATE_FAIL\trefused\r\n"
                       "G_TEXT_CANNOT_CONNECT\tno connection\r\n");
        strCoreInfo.Load();
        files.AddSprite("\\ui\\btn_start\\btn_start.spr", {100, 30, 3});  // tells the front scene
        files.AddSprite("\\ui\\btn_start\\btn_signout.spr", {100, 30, 3});
    }
    // The globals outlive the fixture, so the message hook and the client pointer are taken back
    // before the members that they lead to are gone.
    ~RoleScenes() override {
        g_TakeGameMessage = {};
        LeaveServers();
        g_pClient = nullptr;
        nIsGaldInit = false;
        m_RoleList.clear();
    }

    // Takes the function that makes the scene, so the scene is built only now, from the globals as
    // the test has set them.
    void Open(Scene* (*scene)()) {
        stage.show(scene());
        stage.step();
    }
    void Tap(const test::Target& target) {
        stage.tap(target);
        // Two frames give the scene time to act on the tap before anything is checked.
        stage.step(16ms, 2);
    }
    bool Comes(const char* name) {
        return stage.until([&] { return stage.find(name) != nullptr; });
    }
    // The loading text is what the tests take as the sign that the game server was reached.
    bool Loads() {
        return stage.until([&] { return stage.shows("loading..."); });
    }
    bool Hears(uint8_t id) {
        return stage.until([&] { return !servers.Received(id).empty(); });
    }
    std::string Box() {  ///< the text of the message box
        const auto* const box = stage.find(KuiWarnInfo::kTag);
        return box ? box->shownText() : "";
    }

    test::Stage stage;
    LoginFiles files;
    ScriptedServers servers;
    // Declared last and so destroyed first, while the servers are still there.
    CGameClient client;
};

class RoleSelect : public RoleScenes {
protected:
    RoleSelect() {
        files.AddSprite("\\ui\\selplayer\\selplayerbox.spr", {710, 94});
        for (const char* button :
             {"common\\btn_confirm_1", "selplayer\\btn_creplayer", "selplayer\\btn_delplayer", "common\\btn_cancel_1"})
            files.AddSprite("\\ui\\" + std::string(button) + ".spr", {100, 30, 3});
    }
    // Binh stands at kLeft: a tap there makes him the chosen one.
    static constexpr Vec2 kMiddle{520, 300}, kLeft{300, 300};
};

class RoleCreate : public RoleScenes {
protected:
    RoleCreate() {
        files.AddSprite("\\ui\\newplayer\\newplayerbox.spr", {690, 70});
        files.AddSprite("\\ui\\picFaction\\bg.spr", {146, 366});
        for (const char* button : {"newplayer\\btn_confirm", "newplayer\\btn_cancel", "picFaction\\btn_1",
                                   "picFaction\\btn_2", "picFaction\\btn_3", "picFaction\\btn_4", "picFaction\\btn_5"})
            files.AddSprite("\\ui\\" + std::string(button) + ".spr", {90, 30, 3});
    }
    void Confirm(const char* name) {
        stage.setEdit("name", name);
        Tap("btn_confirm");
    }
    static constexpr Vec2 kManAt{300, 300}, kWomanAt{740, 300};
};

}  // namespace

// --- The list -----------------------------------------------------------------------------------------------------------

TEST_F(RoleSelect, TwoQuickTapsEnterTheGame) {
    // Two taps enter only if they are quick and on the same character. The first goes to another
    // place, so the one at kLeft merely chooses; the third follows it after 100 ms at the same
    // place and enters.
    servers.Answer({{kSelect, {servers.Notice("Binh")}}});
    Open(RoleSelectScene);
    Tap(kMiddle);
    stage.step(250ms);
    Tap(kLeft);
    EXPECT_FALSE(stage.shows("Đang kết nối đến server"));
    stage.step(100ms);
    Tap(kLeft);
    ASSERT_TRUE(Loads()) << stage.dump();
    EXPECT_EQ(m_ClientChoices.role, "Binh");
    EXPECT_TRUE(client.IsUsingGameSession());
}

TEST_F(RoleSelect, FailuresLeadBackToTheFront) {
    const std::string full = "May chu day hoac dang bao tri. Vui long thu lai sau.", lost = "Khong the ket noi server.";
    const struct {
        std::vector<Message> answers;
        std::string text;
    } rows[] = {
        {{servers.Notice("Anh", 0)}, full},
        {{servers.Notice("Binh")}, lost},                      // not the one that was chosen
        {{servers.Notice("Anh").Put<uint16_t>(58, 0)}, lost},  // no port
        {{Message(NewDelRoleResult)}, lost},                   // says nothing of use, then ends
    };
    // Each failure leaves the client down, so each row has to reach the gateway again before it
    // opens the scene.
    for (const auto& row : rows) {
        servers.Answer({{kSelect, row.answers}}, /*thenEnds=*/true);
        ASSERT_TRUE(ReachesGateway(client, servers.port));
        Open(RoleSelectScene);
        Tap("btn_confirm_1");
        EXPECT_TRUE(stage.until([&] { return !Box().empty(); }));
        EXPECT_EQ(Box(), row.text);
        EXPECT_EQ(client.Stage(), ConnectionStage::Down);
        Tap("btn_creplayer");  // closes the box, but nobody is there to make a character
        EXPECT_TRUE(stage.find("btn_creplayer"));
        // The way back is delayed, so the message can be read: 2350 ms after the tap the front is
        // not there yet, 400 ms later it is.
        stage.step(2350ms);
        EXPECT_FALSE(stage.find("btn_start"));
        stage.step(200ms, 2);
        EXPECT_TRUE(stage.find("btn_start")) << stage.dump();
    }
}

TEST_F(RoleSelect, DeletesOnlyATappedCharacterAndThenItIsGone) {
    // The name has 32 bytes from 1 on, so the result stands at 33.
    const auto answer = [](const char* role, bool done) {
        return Message(NewDelRoleResult).Text(1, role).Put<uint8_t>(33, done);
    };
    const auto press = [&] { Tap(stage.find("btn_delplayer")->worldBounds().center()); };
    // That nothing was sent cannot be seen by waiting, so a marker is sent after it. Messages on
    // one connection arrive in order: once the marker is heard, a deletion sent before it would
    // have been heard too.
    const auto sentNothing = [&] {
        constexpr uint8_t kLast = 200;
        client.SendPackToServer(Bytes{kLast});
        return Hears(kLast) && servers.Received(kDelete).empty();
    };
    // One request gets two answers. The failed one for Anh must leave her in the list, and only
    // the one for Binh takes a role away.
    servers.Answer({{kDelete, {answer("Anh", false), answer("Binh", true)}}});
    Open(RoleSelectScene);
    // The character that is chosen on opening does not count as tapped, so nothing is deleted.
    press();
    EXPECT_TRUE(sentNothing());

    Tap(kLeft);
    press();
    ASSERT_TRUE(Hears(kDelete));
    const auto request = servers.Received(kDelete);
    // One byte for the id, then fields of 32, 64 and 32 bytes, which begin at 1, 33 and 97.
    ASSERT_EQ(request.size(), 129u);
    EXPECT_STREQ(reinterpret_cast<const char*>(&request[1]), "lan");
    EXPECT_STREQ(reinterpret_cast<const char*>(&request[33]), "870429");
    EXPECT_STREQ(reinterpret_cast<const char*>(&request[97]), "Binh");

    EXPECT_TRUE(stage.until([&] { return !stage.shows("Binh"); })) << stage.dump();
    EXPECT_TRUE(stage.shows("Anh"));
    // The first deletion is forgotten, so that what is received below can only come from the
    // second press. After a deletion no character counts as tapped any more.
    servers.Forget();
    press();
    EXPECT_TRUE(sentNothing());
}

TEST_F(RoleSelect, ThreeRolesAreAllThereCanBe) {
    m_RoleList.push_back({"Chi", 7, 9, 1});  // of an unknown series: is not shown, but counts
    Open(RoleSelectScene);
    Tap("btn_creplayer");
    EXPECT_TRUE(stage.find("btn_creplayer"));
    // The list is read at each tap, so one role less lets the same open scene go on to the
    // creation.
    m_RoleList.pop_back();
    Tap("btn_creplayer");
    EXPECT_FALSE(stage.find("btn_creplayer"));
}

// Confirming an empty list does nothing, not even a message; going back ends the connection.
TEST_F(RoleSelect, WithoutRolesNothingIsSent) {
    m_RoleList.clear();
    Open(RoleSelectScene);
    Tap("btn_confirm_1");
    EXPECT_EQ(Box(), "");
    Tap("btn_cancel_1");
    EXPECT_TRUE(stage.find("btn_start"));
    EXPECT_FALSE(client.getSocketStates());
    EXPECT_TRUE(servers.Received(kSelect).empty());
}

// --- The home town ------------------------------------------------------------------------------------------------------

TEST_F(RoleSelect, ANewCharacterNeedsANativePlace) {
    // The picture and the list of places are needed before the scene opens, and each place needs
    // its own picture to be tapped.
    files.AddSprite("\\ui\\selnative\\nativebox.spr", {680, 430});
    files.AddPicture("\\a.png", 30, 30);
    files.AddPicture("\\b.png", 40, 40);
    files.AddLoose("settings/nativeplacelist_vn.ini",
                   "[List]\r\nCount=2\r\n"
                   "[0]\r\nId=53\r\nRevID=1\r\nName=Ba Lang\r\nImg=\\a.png\r\n"
                   "[1]\r\nId=1\r\nRevID=1\r\nName=Dai Ly\r\nImg=\\b.png\r\n");
    const auto tapDaiLy = [&] { Tap(stage.find("place-1")->worldBounds().center()); };
    Open(NativePlaceScene);
    Tap("btn_confirm_1");  // the first one is chosen already
    EXPECT_EQ(nNativePlaceId, 53);

    Open(NativePlaceScene);
    tapDaiLy();
    // A tap beside the places takes the choice away, so confirming asks for one.
    Tap(Vec2{10, 10});
    Tap("btn_confirm_1");
    EXPECT_EQ(Box(), "no place");
    tapDaiLy();
    Tap("btn_confirm_1");
    EXPECT_EQ(nNativePlaceId, 1);

    Open(NativePlaceScene);
    Tap("btn_cancel_1");
    // Cancelling also wipes the place that was stored by the scene before.
    EXPECT_EQ(nNativePlaceId, -1);
    EXPECT_TRUE(stage.find("btn_start"));
}

// --- Creation -----------------------------------------------------------------------------------------------------------

TEST_F(RoleCreate, RefusesNames) {
    // A name of 5 or of 13 characters fails for its length, while LanAnh with 6 passes in the
    // tests below. The length is looked at first: "ab cd" is told of that and not of its blank,
    // which is allowed in "Lan Anh".
    Open(RoleCreateScene);
    const std::pair<const char*, const char*> rows[] = {
        {"", "length"},         {"ab cd", "length"},    {"abcdefghijklm", "length"},
        {"abc<def", "letters"}, {"abc/def", "letters"}, {"Úabcdef", "letters"},  // its byte is a control character
    };
    for (const auto& [name, message] : rows) {
        Confirm(name);
        EXPECT_EQ(Box(), message) << name;
    }
    EXPECT_TRUE(servers.Received(kCreate).empty());
}

// The series sent is the button's number less one. The first series has men only and the third
// women only, so touching the other figure changes nothing; the second lets the player choose.
TEST_F(RoleCreate, SexFollowsTheSeries) {
    const struct {
        const char* series;
        Vec2 touched;
        uint8_t sexSent, seriesSent;
    } rows[] = {
        {"btn_1", kWomanAt, 0, 0}, {"btn_2", kWomanAt, 1, 1}, {"btn_2", kManAt, 0, 1},
        {"btn_3", kManAt, 1, 2},   {"btn_5", kManAt, 0, 4},
    };
    nNativePlaceId = 238;
    for (const auto& row : rows) {
        Open(RoleCreateScene);
        Tap(row.series);
        Tap(row.touched);
        Confirm("Lan Anh");
        // Waits for the fitting contents and not just for a request, because one from the row
        // before may still be there. The size is 14 bytes, 7 of the name and a closing zero.
        ASSERT_TRUE(stage.until([&] {
            const auto request = servers.Received(kCreate);
            return request.size() == 22 && request[10] == row.sexSent && request[11] == row.seriesSent;
        })) << row.series
            << row.touched.x;
        EXPECT_EQ(servers.Received(kCreate)[12], 238);
        // The name begins at 14, so its fourth character stands at 17.
        EXPECT_EQ(servers.Received(kCreate)[17], 0xD9);  // the blank
    }
}

TEST_F(RoleCreate, ACreatedCharacterEntersTheGame) {
    files.AddLoose("accinfo.ini", "[info]\r\nrole=Anh\r\nselno=0\r\n");
    for (const std::string named : {"", "LanAnh.2"}) {  // the gateway may have changed the name
        servers.Answer({{kCreate, {Message(NewDelRoleResult).Put<uint8_t>(33, 1), servers.Notice(named)}}});
        // After the first round the client is at the game server, so it has to leave before it can
        // reach the gateway again.
        LeaveServers();
        ASSERT_TRUE(ReachesGateway(client, servers.port));
        Open(RoleCreateScene);
        Confirm("LanAnh");
        ASSERT_TRUE(Loads());
        EXPECT_EQ(m_ClientChoices.role, named.empty() ? "LanAnh" : named);
    }
    // The file keeps the name as it was typed, although the second notice named another; the
    // choice in memory follows the notice. The number 2 is the place after Anh at 0 and Binh at 1.
    EXPECT_EQ(Remembered("role"), "LanAnh");
    EXPECT_EQ(Remembered("selno"), "2");
}

TEST_F(RoleCreate, FailuresLeadBackToTheFront) {
    // The byte at 33 marks success. A refusal is the same message without it, as in the first row;
    // in the last one the creation succeeds, but the connection ends before any notice.
    const Message created = Message(NewDelRoleResult).Put<uint8_t>(33, 1);
    const struct {
        std::vector<Message> answers;
        const char* text;
    } rows[] = {
        {{Message(NewDelRoleResult)}, "refused"},
        {{created, servers.Notice("", 0)}, "May chu day hoac dang bao tri. Vui long thu lai sau."},
        {{created}, "no connection"},
    };
    for (const auto& row : rows) {
        servers.Answer({{kCreate, row.answers}}, /*thenEnds=*/true);
        ASSERT_TRUE(ReachesGateway(client, servers.port));
        Open(RoleCreateScene);
        Confirm("LanAnh");
        EXPECT_TRUE(Comes("btn_start"));
        // Stops before back() is called on an empty list. These texts come as alerts of the stage
        // and not in the message box that the other scene uses.
        ASSERT_FALSE(stage.alerts().empty());
        EXPECT_EQ(stage.alerts().back(), row.text);
    }
}

// --- Into the world -----------------------------------------------------------------------------------------------------

TEST_F(RoleScenes, GameMessagesWaitForTheCore) {
    const Message walk = Message(Walk).Put(1, 7);
    servers.Answer({{kGameLogin, {walk, walk}}});
    ASSERT_TRUE(ReachesGameServer(client, servers.port));
    // Nobody takes messages yet. Whatever has arrived by now must stay in the queue: if this call
    // dropped it, the count below would not reach 2.
    PumpGameMessages();
    int count = 0;
    // Counts only whole walk messages, with id 84 and 13 bytes, so a message that is cut or joined
    // to another would be missed.
    g_TakeGameMessage = [&](std::span<const uint8_t> message) { count += message[0] == 84 && message.size() == 13; };
    EXPECT_TRUE(stage.until([&] {
        PumpGameMessages();
        return count == 2;
    }));
}
