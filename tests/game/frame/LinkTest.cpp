/*
 * Checks how the game notices a lost session or a world that never comes, and how it moves from
 * one game server to the next. The first tests steer a pretended session through the rig's
 * sessionUp flag and count frame time against the limits of ConnectionWatch, which is also tested
 * by itself. The later ones connect the real network client to servers on this machine, so they
 * wait with Eventually for whatever depends on the network and use steps of fixed length for the
 * limits.
 */
#include "base/ClientState.h"
#include "base/file/Path.h"
#include "base/text/CoreStrings.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/ServerPort.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"
#include "game/ConnectionWatch.h"
#include "game/GameLink.h"
#include "game/LoadingOverlay.h"
#include "game/ports/ChatPort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "scene/HudPort.h"
#include "scene/place/KScenePlaceC.h"
#include "tests/game/GameRig.h"
#include "tests/game/ScriptedServers.h"
#include "tests/net/Attempts.h"
#include "tests/net/LoopbackServer.h"
#include "widgets/MessageBox.h"

#include <atomic>
#include <gtest/gtest.h>

using namespace std::chrono_literals;
using practice::Message;

namespace {

// Being a rig itself, the fixture gives every test a new game and lets the test body call the
// rig's methods directly.
class Link : public testing::Test, public GameRig {
protected:
    // Null when no box is open, because a dynamic_cast of null yields null; Reconnects relies on
    // this.
    KuiWarnInfo* Box() const { return dynamic_cast<KuiWarnInfo*>(stage.find(KuiWarnInfo::kTag)); }
    bool Reconnects() const { return Box() && Box()->mode() == MessageBoxMode::Reconnect; }
};

struct CountingChat : ChatPort {
    int queries = 0;
    void QueryAllChannel() override { queries++; }
};

}  // namespace

TEST_F(Link, ASessionThatStaysDownBringsTheBoxInPlaceOfWhatWasOpen) {
    g_ItemWindows.bag = [](const auto&...) { return engine::Node::create(); };
    KgameWorldVN& world = Play();
    world.openers().mItemsCallback();
    // The opener is needed only for the call above. The bag that it opened stays open, to be
    // closed later by the reconnect box.
    g_ItemWindows = {};
    ccMessageBox_new("old news");

    sessionUp = false;
    stage.step(100ms, 7);
    sessionUp = true;  // one good frame, and the time counts anew
    Frames();
    sessionUp = false;
    // A frame of zero length counts as 16 ms: 46 of them make 736 ms, still within the limit, and
    // the one below makes it 752 ms. Had the earlier 700 ms not been forgotten, the box would have
    // come long before.
    stage.step(0ms, 46);
    ASSERT_FALSE(Reconnects());
    ASSERT_TRUE(world.windows().IsOpen(WorldWindowTag::Inventory));

    stage.step(0ms);
    EXPECT_TRUE(Reconnects());
    EXPECT_EQ(stage.findAll(KuiWarnInfo::kTag).size(), 1u);
    EXPECT_FALSE(world.windows().IsOpen(WorldWindowTag::Inventory));
    EXPECT_TRUE(OwnNpc() && g_pPlace->IsPainting());  // the world stays
    stage.step(100ms, 200);
    EXPECT_EQ(relinkAttempts, 0);  // from here on the box keeps its own time
}

TEST_F(Link, AWorldThatNeverComesBringsTheBoxAboveTheOverlayAndItsExitWorks) {
    Show();
    // 1000 frames of 8 ms are 8 s, which is not enough; the 700 ms after them bring it to 8.7 s
    // and past the limit.
    stage.step(8ms, 1000);  // whoever draws twice as many frames waits as long
    EXPECT_FALSE(Reconnects());
    stage.step(100ms, 7);
    ASSERT_TRUE(Reconnects() && stage.find(LoadingOverlay::kTag));
    stage.step(100ms, 200);
    EXPECT_EQ(relinkAttempts, 0);

    // The tap reaches the button only if the box lies above the overlay, which is still there.
    Tap(stage.find("outgame")->worldBounds().center());
    EXPECT_TRUE(stage.find("front"));
}

TEST_F(Link, ChannelsAndGuildAreSetUpWhenTheOwnCharacterHasBeenDrawnNinetyTimes) {
    auto& chat = Plug<CountingChat>(g_pChat);
    GameLink& link = Play().link();
    ClientPlayer().m_Tong.m_bInTong = true;
    ClientPlayer().m_Tong.m_szName = "Dragons";
    link.setUpChatChannel();
    // Drops the queries made during setup, so that the loop counts from zero.
    chat.queries = 0;
    for (int drawn = 1; drawn <= 200; drawn++) {
        g_pHud->OwnCharacterDrawn();
        // The comparison yields 0 or 1, so this also demands that the query is made once and not
        // repeated in frames 91 to 200.
        ASSERT_EQ(chat.queries, drawn >= 90) << drawn;
    }
    // Only the name was set above, so the id must have been worked out from it during the setup.
    EXPECT_EQ(ClientPlayer().m_Tong.GetTongNameID(), g_FileName2Id("Dragons"));
}

TEST_F(Link, AKickOutIsTold) {
    Play().link().KickOutGame();
    EXPECT_TRUE(stage.shows("Bạn đã bị ngắt khỏi trò chơi."));
}

// Each row gives the finding after a time in one state. In the world, a broken connection is Lost
// between 700 and 800 ms. Outside it, NoWorld comes first, between 5.5 and 5.7 s, and Lost follows
// between 8.5 and 8.7 s.
TEST(ConnectionWatch, CountsFromTheLastGoodFrameOrAttempt) {
    using enum ConnectionWatch::Finding;
    const struct {
        bool isConnected, isInWorld;
        std::chrono::milliseconds time;
        ConnectionWatch::Finding finding;
    } rows[] = {
        {false, true, 700ms, Fine},      {false, true, 800ms, Lost},     {true, false, 5500ms, Fine},
        {true, false, 5700ms, NoWorld},  {true, false, 8500ms, NoWorld}, {true, false, 8700ms, Lost},
        {false, false, 8500ms, NoWorld}, {true, true, 1h, Fine},
    };
    for (const auto& r : rows) {
        ConnectionWatch watch;
        // Without the Restart below, these 8 s would be added to the row's time, and the row of
        // 5500 ms would no longer be Fine.
        watch.Step(8s, false, false);
        watch.Restart();
        // Half the time goes in here and half in the checked call, so 800 ms is found Lost only if
        // the two steps of 400 ms are added up.
        watch.Step(r.time / 2, r.isConnected, r.isInWorld);
        EXPECT_EQ(watch.Step(r.time / 2, r.isConnected, r.isInWorld), r.finding) << &r - rows;
    }
}

// --- From one game server to the next --------------------------------------------------------------------------------

namespace {

constexpr uint8_t kLogin = practice::GameRequest::Login.id;

class ServerSwitch : public Link {
protected:
    ServerSwitch() { Plug<ServerPort>(g_pServer); }  // the one that leads to the network client
    // Runs before the members first and second are destroyed, so the client has left while its
    // servers still exist.
    ~ServerSwitch() override { LeaveServers(); }

    /// The player is in the world, and the first server says: a goblin, this order, another goblin.
    void Order(uint32_t address, uint16_t port) {
        // The three messages travel inside one answer, so the second goblin is already at hand
        // when the order to switch is read. The pass fills the 16 bytes from 3 to 18, followed by
        // four bytes of address and then the port.
        std::string payload;
        for (const Message& message :
             {ServerSays::Sight({.id = 20001}),
              Message(ServerSays::Answer::SwitchServer).Text(3, "the pass").Put(19, address).Put(23, port),
              ServerSays::Sight({.id = 20002})})
            payload += engine::asText(message);
        first.Answer({{kLogin, {Message({1, uint16_t(payload.size())}).Text(0, payload)}}});
        Play();
        // A failed ASSERT leaves only this function, and the calling test runs on.
        ASSERT_TRUE(ReachesGameServer(*g_pClient, first.port));
        // The comma plays a frame before each look. The switch may clear the first goblin before
        // it can be seen, so having left the game also ends the wait.
        ASSERT_TRUE(Eventually([&] { return Frames(), NpcSet.SearchID(20001) || !m_bIsPlayerInGame; }));
        EXPECT_FALSE(NpcSet.SearchID(20002));
    }

    bool Arrives() {
        return Eventually([&] { return Frames(), !stage.find(LoadingOverlay::kTag); });
    }

    // The loopback address with its first octet, 7F or 127, in the lowest byte.
    static constexpr uint32_t kThisMachine = 0x0100007F;
    ScriptedServers first, second;
};

}  // namespace

TEST_F(ServerSwitch, TheNextServerGetsThePassAndMayNameTheSameMap) {
    Order(kThisMachine, second.port);
    // Makes the own character look long unheard of, a silence that must not be charged to the next
    // server.
    OwnNpc()->m_nLastSyncFrame -= 200;
    EXPECT_FALSE(m_bIsPlayerInGame || g_ScenePlace.IsOpen() || NpcSet.SearchID(20001));
    ASSERT_TRUE(Arrives() && Eventually([&] { return !second.Received(kLogin).empty(); }));
    EXPECT_EQ(practice::GetText(second.Received(kLogin), 1, 16), "the pass");
    stage.step(1s, 4);
    EXPECT_FALSE(stage.find(LoadingOverlay::kTag)) << "it has 5.6 s, however silent the last server was";

    EnterWorld();
    Frames(200);
    EXPECT_TRUE(g_ScenePlace.IsOpen() && OwnNpc()->IsPlaced());
    EXPECT_FALSE(Reconnects());
}

TEST_F(ServerSwitch, ASlowNextServerIsWaitedForBehindTheOverlay) {
    // Declared before the server, whose greeting waits on it, so that it outlives the server. It
    // is atomic because the test sets it while the server is waiting.
    std::atomic<bool> greets = false;
    const LoopbackServer slow([&](LoopbackServer::Peer& peer) {
        Eventually([&] { return greets.load(); });
        peer.Greet();
        while (!peer.Receive().empty()) {
        }
    });
    Order(kThisMachine, slow.Port());
    // 20 s is far beyond both limits, so the time spent connecting does not count towards the box.
    stage.step(1s, 20);
    EXPECT_TRUE(stage.find(LoadingOverlay::kTag));
    ASSERT_FALSE(Reconnects());

    greets = true;
    ASSERT_TRUE(Arrives());
    // Counted from the arrival, 8 s lies past the 5.6 s that bring back the overlay but short of
    // the time for the box.
    stage.step(1s, 8);
    EXPECT_TRUE(stage.find(LoadingOverlay::kTag));
    ASSERT_FALSE(Reconnects());

    EnterWorld();
    Frames();
    EXPECT_FALSE(stage.find(LoadingOverlay::kTag));
    // The fixture's destructor would come too late, since slow is a local of this test and is
    // destroyed first; its loop ends when the client is gone.
    LeaveServers();  // before the server waits for its end
}

TEST_F(ServerSwitch, ANextServerThatNamesNoMapBringsTheBox) {
    Order(kThisMachine, second.port);
    ASSERT_TRUE(Arrives());
    stage.step(1s, 9);
    EXPECT_TRUE(Reconnects());
}

TEST_F(ServerSwitch, WithoutAnAddressThePlayerIsToldAndStays) {
    Order(0, second.port);
    EXPECT_EQ(SystemMessages(), std::vector<std::string>{std::string(strCoreInfo["MSG_CHANGE_GS_ERROR1"])});
    EXPECT_TRUE(m_bIsPlayerInGame && g_pClient->IsUsingGameSession());
}

TEST_F(ServerSwitch, ANextServerThatIsNotThereIsToldAndThenTheBoxComes) {
    // The temporary servers are gone at the end of this statement, leaving a port on which they no
    // longer listen.
    const uint16_t closed = ScriptedServers().port;
    Order(kThisMachine, closed);
    ASSERT_TRUE(Eventually([&] { return Frames(), Box(); }));
    // After 8 s the box still tells of the failed attempt; the ninth second passes the limit and
    // turns it into the reconnect box.
    stage.step(1s, 8);
    EXPECT_TRUE(Box()->shownText().starts_with("Không thể kết nối máy chủ."));
    EXPECT_FALSE(m_bIsPlayerInGame);
    stage.step(1s);
    EXPECT_TRUE(Reconnects());
}
