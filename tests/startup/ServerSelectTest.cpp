#include "base/dataChecksum.h"
#include "base/file/Path.h"
#include "startup/Scenes.h"
#include "tests/net/Eventually.h"
#include "tests/net/LoopbackServer.h"
#include "tests/startup/LoginStage.h"

#include <atomic>
#include <filesystem>
#include <functional>

using namespace std::chrono_literals;

namespace {

class ServerSelect : public LoginStage {
protected:
    ServerSelect() {
        const std::string address = "_Address=127.0.0.1:" + std::to_string(gateway.Port()) + "\r\n";
        files.AddLoose("update10/QombClient.ini",
                       "[List]\r\nRegionCount=3\r\nRegion_0=North\r\n0_IsOpen=1\r\nRegion_1=South\r\n1_IsOpen=1\r\n"
                       "Region_2=Closed\r\n"
                       "[Region_0]\r\nCount=2\r\n1_IsOpen=1\r\n1_Title=Pine\r\n1_Address=127.0.0.1:1\r\n"
                       "[Region_1]\r\nCount=1\r\n0_IsOpen=1\r\n0_Title=Lotus\r\n0" +
                           address + "[Region_2]\r\nCount=1\r\n0_IsOpen=1\r\n");
        SetVersion("");
        files.AddLoose(kPackList, "");
        stage.show(ServerSelectScene());
    }
    void SetVersion(const std::string& line) { files.AddLoose(kVersionFile, "[CilentVer]\r\n" + line); }
    void Tap(const char* name) {
        stage.tap(name);
        stage.step();
    }

    static constexpr const char* kVersionFile = "Settings/Ver/Xfsverzq.ini";
    static constexpr const char* kPackList = "data/paklist.ini";

    std::atomic<bool> greets = true;
    LoopbackServer gateway{[this](LoopbackServer::Peer& peer) {
        Eventually([&] { return greets.load(); });
        peer.Greet();
        peer.Receive();
    }};
};

}  // namespace

TEST_F(ServerSelect, RegionsUnfoldTheirOpenServers) {
    Tap("region-1");
    EXPECT_TRUE(stage.shows("Pine"));
    EXPECT_FALSE(stage.find("server-1-0"));  // not open
    Tap("region-2");
    EXPECT_TRUE(stage.shows("Pine"));
    EXPECT_TRUE(stage.shows("Lotus"));
    EXPECT_GT(stage.find("server-1-1")->worldBounds().bottom(), stage.find("region-2")->worldBounds().bottom());
    Tap("region-1");
    EXPECT_FALSE(stage.shows("Pine") || stage.shows("Lotus"));

    stage.down(stage.find("region-3")->worldBounds().center());
    stage.step();
    EXPECT_FALSE(stage.find("server-3-0"));
}

TEST_F(ServerSelect, ADragOverTheListChoosesNothing) {
    Tap("region-1");
    for (const char* entry : {"region-2", "server-1-1"}) {
        const engine::Vec2 from = stage.find(entry)->worldBounds().center();
        stage.drag(from, from + engine::Vec2{0, 12});
        stage.step(50ms, 20);
    }
    EXPECT_FALSE(stage.shows("Lotus"));
    EXPECT_EQ(Remembered("reginfo"), "");
}

TEST_F(ServerSelect, TheServersOfTheLastOfManyRegionsComeIntoView) {
    files.AddLoose("update10/QombClient.ini",
                   "[List]\r\nRegionCount=14\r\n13_IsOpen=1\r\n"
                   "[Region_13]\r\nCount=2\r\n0_IsOpen=1\r\n1_IsOpen=1\r\n");
    stage.show(ServerSelectScene());
    Tap("region-14");
    for (const char* server : {"server-14-0", "server-14-1"})
        EXPECT_EQ(stage.whoGets(stage.find(server)->worldBounds().center()), stage.find(server));
}

TEST_F(ServerSelect, ConnectsWhileItGoesOnPainting) {
    greets = false;
    Tap("region-2");
    Tap("region-1");  // tapped last, but the server lies in the other one
    Tap("server-2-0");
    EXPECT_TRUE(stage.shows("Đang kết nối máy chủ"));
    stage.step(600ms);
    EXPECT_TRUE(stage.shows("Đang kết nối máy chủ."));
    EXPECT_EQ(client.Stage(), ConnectionStage::Connecting);

    greets = true;
    EXPECT_TRUE(Eventually([&] { return stage.step(), stage.find("account"); }));
    EXPECT_EQ(client.Stage(), ConnectionStage::AtGateway);
    EXPECT_EQ(m_ClientChoices.region, 2);
    EXPECT_EQ(m_ClientChoices.server, 0);
    EXPECT_EQ(m_ClientChoices.map, 53);
    EXPECT_EQ(m_ClientChoices.serverTitle, "Lotus");
    EXPECT_EQ(g_selectedServerIp, "127.0.0.1");
    EXPECT_EQ(m_ClientChoices.gatewayPort, gateway.Port());
    EXPECT_EQ(Remembered("reginfoip"), "127.0.0.1:" + std::to_string(gateway.Port()));
}

TEST_F(ServerSelect, FailuresLeaveTheChoiceOpen) {
    const std::string tooOld = "mobilemak=" + *dataChecksum::SimplyEncrypt("1.2") + "\r\n";
    const auto remove = [](const char* file) { std::filesystem::remove(g_GetDiskPath(file)); };
    const auto nothing = [] {};
    struct {
        std::function<void()> damage, repair;
        const char* message;
        const char* remembered;
    } rows[] = {
        {[&] { remove(kVersionFile); }, nothing, "G_TEXT_WRONG_VERSION", ""},
        {[&] { SetVersion(tooOld); }, [&] { SetVersion("mobilemak=of another form\r\n"); }, "G_TEXT_WRONG_VERSION", ""},
        {[&] { remove(kPackList); }, [&] { files.AddLoose(kPackList, ""); }, "G_ERROR_LOAD_FILE", ""},
        {nothing, nothing, "Khong the ket noi may chu.", "127.0.0.1:1"},  // nobody listens there
    };
    Tap("region-1");
    for (const auto& r : rows) {
        r.damage();
        Tap("server-1-1");
        EXPECT_TRUE(Eventually([&] { return stage.step(), stage.shows(r.message); })) << r.message;
        EXPECT_EQ(Remembered("reginfoip"), r.remembered);
        r.repair();
        stage.tap(engine::Vec2{5, 5});
        stage.step();
        EXPECT_TRUE(stage.find("server-1-1")->isShown()) << r.message;
    }
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);
}

TEST_F(ServerSelect, AnAttemptCanBeGivenUp) {
    greets = false;
    Tap("region-2");
    Tap("server-2-0");
    Tap("cancel");
    EXPECT_FALSE(stage.find("cancel"));
    EXPECT_EQ(client.Stage(), ConnectionStage::Down);
    greets = true;
}

TEST_F(ServerSelect, CancelChoosesNone) {
    m_ClientChoices.region = 2;
    Tap("cancel");
    EXPECT_EQ(m_ClientChoices.region, -1);
    EXPECT_FALSE(stage.find("cancel"));
}

TEST_F(ServerSelect, AHugeCountDoesNotFillTheMemory) {
    files.AddLoose("update10/QombClient.ini", "[List]\r\nRegionCount=2000000000\r\n");
    stage.show(ServerSelectScene());
    EXPECT_TRUE(stage.find("region-1000"));
    EXPECT_FALSE(stage.find("region-1001"));
}

TEST_F(ServerSelect, WithoutARegionFileOnlyTheWayBackIsLeft) {
    std::filesystem::remove(g_GetDiskPath("update10/QombClient.ini"));
    stage.show(ServerSelectScene());
    EXPECT_FALSE(stage.find("region-1"));
    EXPECT_TRUE(stage.find("cancel"));
}
