#include "tests/sample/PlayRig.h"

#include "core/ports/ServerPort.h"
#include "core/send/Senders.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "tests/net/Attempts.h"

Play::Play() {
    rig.Plug<ServerPort>(g_pServer);  // the one that leads to the network client
    lockstep.Exchange();
}

Play::~Play() {
    EXPECT_EQ(server.TakeNotes().failedChecks, (std::map<std::string, int>{}));
    LeaveServers();
}

void Play::ConnectTo(uint16_t port, std::span<const uint8_t, 16> pass) {
    g_pClient->CloseGameSessionOnly();
    ASSERT_TRUE(ReachesGameServer(*g_pClient, port, pass));
}

void Play::Connect(int sex) {
    const auto ticket = server.Admit(kName, sex);
    ConnectTo(ticket.port, ticket.pass);
    Step(3);
    ASSERT_TRUE(OwnNpc());
}

void Play::EnterCalm(int map, std::string_view place) {
    server.Calm();
    server.Admit(kName);
    server.Put(kName, map, server.PlaceOf(map, place));
    Connect();
}

void Play::Step(int frames) {
    for (int frame = 0; frame < frames; frame++) {
        PumpGameMessages([this](std::span<const uint8_t> order) {
            practice::Passes::Pass pass;
            std::ranges::copy(order.subspan(1, pass.size()), pass.begin());
            ConnectTo(switchedTo.emplace_back(practice::Get<uint16_t>(order, 21)), pass);
        });
        rig.Step();
        lockstep.Exchange();
    }
}

testing::AssertionResult Play::Until(const std::function<bool()>& condition, int seconds) {
    for (int frame = 0; frame < seconds * kSecond && !condition(); frame++) Step();
    return condition() ? testing::AssertionSuccess() : testing::AssertionFailure() << "not in " << seconds << " s";
}

void Play::RunTo(Point goal) {
    Own().SendSerCommand(NPCCMD::Run, goal.x, goal.y);
    SendClientCmdRun(goal.x, goal.y);
}
