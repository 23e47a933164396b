/*
 * Checks that one call of PumpGatewayAnswers ends even when its handler makes a further answer
 * arrive each time, using a loopback server that echoes every request.
 */
#include "startup/login/GatewayPump.h"
#include "tests/net/Attempts.h"
#include "tests/net/LoopbackServer.h"

#include <gtest/gtest.h>

TEST(GatewayPump, EndsAlthoughMoreKeepsComing) {
    const LoopbackServer flood([](LoopbackServer::Peer& peer) {
        peer.Greet();
        for (Bytes request; !(request = peer.Receive()).empty();) peer.Send(request);
    });
    CGameClient client;
    g_pClient = &client;
    ASSERT_TRUE(ReachesGateway(client, flood.Port()));
    // Returns only when the echo is waiting in the client, so the pump could really go on.
    const auto awaitNext = [&] {
        client.SendPackToServer(Bytes{71, 5});
        EXPECT_TRUE(Eventually([&] { return client.WaitingPayloads() > 0; }));
    };
    awaitNext();

    // Bounds the handler, so a pump that never stopped by itself would fail the count below
    // instead of hanging.
    constexpr int kEndless = 20;
    int taken = 0;
    PumpGatewayAnswers([&](std::span<const uint8_t>) {
        if (++taken < kEndless) awaitNext();
    });
    EXPECT_EQ(taken, 1);
    g_pClient = nullptr;
}
