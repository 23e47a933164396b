#include "base/ClientState.h"
#include "base/file/Path.h"
#include "base/text/CoreStrings.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"
#include "game/GameLink.h"
#include "game/LoadingOverlay.h"
#include "game/ports/ChatPort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "net/CGameClient.h"
#include "scene/HudPort.h"
#include "scene/place/KScenePlaceC.h"
#include "tests/game/GameRig.h"
#include "tests/game/ScriptedServers.h"
#include "tests/net/Eventually.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using practice::Message;

namespace {

class Link : public testing::Test, public GameRig {
protected:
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
    g_ItemWindows = {};
    ccMessageBox_new("old news");

    for (bool* const relief : {&sessionUp, &m_bIsClientConnecting}) {  // one good frame, and the time counts anew
        sessionUp = false;
        stage.step(100ms, 7);
        *relief = true;
        Frames();
        *relief = false;
    }
    stage.step(0ms, 46);
    ASSERT_FALSE(Reconnects());
    ASSERT_TRUE(world.windows().IsOpen(WorldWindowTag::Inventory));

    stage.step(0ms);
    EXPECT_TRUE(Reconnects());
    EXPECT_EQ(stage.findAll(KuiWarnInfo::kTag).size(), 1u);
    EXPECT_FALSE(world.windows().IsOpen(WorldWindowTag::Inventory) || m_bIsGameSevConnecting);
    EXPECT_TRUE(OwnNpc() && g_pPlace->IsPainting());  // the world stays
    stage.step(100ms, 200);
    EXPECT_EQ(relinkAttempts, 0);  // from here on the box keeps its own time
}

TEST_F(Link, UnforcedItReconnectsOnlyWhenNothingElseIsUnderWay) {
    GameLink& link = Play().link();
    link.Reconnect(false);
    EXPECT_FALSE(Reconnects());
    link.Reconnect(true);
    ASSERT_TRUE(Reconnects());

    m_bIsPlayerInGame = false;
    const struct {
        bool force, loggingIn, sessionUp, triesAgain;
    } rows[] = {{false, true, false, false},
                {false, false, true, false},
                {false, false, false, true},
                {true, true, true, true}};
    for (const auto& r : rows) {
        relinkAttempts = 0;
        m_bIsClientConnecting = r.loggingIn;
        sessionUp = r.sessionUp;
        link.Reconnect(r.force);
        EXPECT_EQ(relinkAttempts, r.triesAgain) << &r - rows;
    }
}

TEST_F(Link, AWorldThatNeverComesBringsTheBoxAboveTheOverlayAndItsExitWorks) {
    Show();
    Frames(180);
    EXPECT_FALSE(Reconnects());
    Frames(2);
    ASSERT_TRUE(Reconnects() && stage.find(LoadingOverlay::kTag));
    Frames(180);
    EXPECT_EQ(relinkAttempts, 1);

    Tap(stage.find("outgame")->worldBounds().center());
    EXPECT_TRUE(stage.find("front"));
}

TEST_F(Link, PaintingThatIsSwitchedOffTooOftenOutsideTheWorldReconnects) {
    GameLink& link = Play().link();
    m_bIsPlayerInGame = false;
    for (int call = 0; call < 180; call++) link.setIsPaint(false);
    EXPECT_FALSE(Reconnects() || g_pPlace->IsPainting());
    EXPECT_EQ(stage.findAll(LoadingOverlay::kTag).size(), 1u);
    link.setIsPaint(false);
    EXPECT_TRUE(Reconnects());
}

TEST_F(Link, ChannelsAndGuildAreSetUpWhenTheOwnCharacterHasBeenDrawnNinetyTimes) {
    auto& chat = Plug<CountingChat>(g_pChat);
    GameLink& link = Play().link();
    ClientPlayer().m_Tong.m_bInTong = true;
    ClientPlayer().m_Tong.m_szName = "Dragons";
    link.setUpChatChannel();
    chat.queries = 0;
    for (int drawn = 1; drawn <= 200; drawn++) {
        g_pHud->OwnCharacterDrawn();
        ASSERT_EQ(chat.queries, drawn >= 90) << drawn;
    }
    EXPECT_EQ(ClientPlayer().m_Tong.GetTongNameID(), g_FileName2Id("Dragons"));
}

TEST_F(Link, AKickOutIsTold) {
    Play().link().KickOutGame();
    EXPECT_TRUE(stage.shows("Bạn đã bị ngắt khỏi trò chơi."));
}

// --- From one game server to the next --------------------------------------------------------------------------------

namespace {

constexpr uint8_t kLogin = practice::GameRequest::Login.id;

class ServerSwitch : public Link {
protected:
    ~ServerSwitch() override { LeaveServers(); }

    /// The player is in the world, and the first server says: a goblin, this order, another goblin.
    void Order(uint32_t address, uint16_t port) {
        std::string payload;
        for (const Message& message :
             {ServerSays::Sight({.id = 20001}),
              Message(ServerSays::Answer::SwitchServer).Text(3, "the pass").Put(19, address).Put(23, port),
              ServerSays::Sight({.id = 20002})})
            payload += engine::asText(message);
        first.Answer({{kLogin, {Message({1, uint16_t(payload.size())}).Text(0, payload)}}});
        Play();
        ASSERT_TRUE(
            g_pClient->ConnectToGameSvr(std::array<uint8_t, 4>{127, 0, 0, 1}, first.port, std::array<uint8_t, 16>{}));
        ASSERT_TRUE(Eventually([&] { return Frames(), NpcSet.SearchID(20001) != 0; }));
        EXPECT_FALSE(NpcSet.SearchID(20002));
    }

    static constexpr uint32_t kThisMachine = 0x0100007F;
    ScriptedServers first, second;
};

}  // namespace

TEST_F(ServerSwitch, TheNextServerGetsThePassAndMayNameTheSameMap) {
    Order(kThisMachine, second.port);
    EXPECT_TRUE(m_bIsGameSevConnecting && !m_bIsPlayerInGame && !g_ScenePlace.IsOpen());
    ASSERT_TRUE(Eventually([&] { return !second.Received(kLogin).empty(); }));
    EXPECT_EQ(practice::GetText(second.Received(kLogin), 1, 16), "the pass");
    EXPECT_FALSE(stage.find(LoadingOverlay::kTag));

    EnterWorld();
    Frames(200);
    EXPECT_TRUE(g_ScenePlace.IsOpen() && OwnNpc()->IsPlaced());
    EXPECT_FALSE(Reconnects());
}

TEST_F(ServerSwitch, ASlowNextServerIsWaitedForAtAnyRateOfDrawing) {
    Order(kThisMachine, second.port);
    stage.step(8ms, 200);
    stage.step(1s, 5);
    EXPECT_TRUE(stage.find(LoadingOverlay::kTag));
    ASSERT_FALSE(Reconnects());

    EnterWorld();
    Frames();
    EXPECT_FALSE(stage.find(LoadingOverlay::kTag));
}

TEST_F(ServerSwitch, ANextServerThatNamesNoMapBringsTheBox) {
    Order(kThisMachine, second.port);
    stage.step(6s);
    Frames(181);
    EXPECT_TRUE(Reconnects());
}

TEST_F(ServerSwitch, WithoutAnAddressThePlayerIsToldAndStays) {
    Order(0, second.port);
    EXPECT_EQ(SystemMessages(), std::vector<std::string>{std::string(strCoreInfo["MSG_CHANGE_GS_ERROR1"])});
    EXPECT_TRUE(m_bIsPlayerInGame && g_pClient->IsUsingGameSession());
}

TEST_F(ServerSwitch, ANextServerThatIsNotThereIsToldAndThenTheBoxComes) {
    const uint16_t closed = ScriptedServers().port;
    Order(kThisMachine, closed);
    ASSERT_TRUE(Box());
    EXPECT_TRUE(Box()->shownText().starts_with("Không thể kết nối máy chủ."));
    EXPECT_FALSE(m_bIsGameSevConnecting || m_bIsPlayerInGame);
    Frames(181);
    EXPECT_TRUE(Reconnects());
}
