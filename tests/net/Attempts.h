#pragma once

#include "net/CGameClient.h"
#include "tests/net/Eventually.h"

#include <array>
#include <cstdint>
#include <span>

// For tests that go on once the client is at a server of this machine.

inline bool Reaches(MobileRainbowSession& session, uint16_t port) {
    using State = MobileRainbowSession::State;
    session.Connect("127.0.0.1", port);
    Eventually([&] { return session.GetState() != State::Connecting; });
    return session.GetState() != State::Closed;
}

/// How far the attempt that is under way has led.
inline ConnectionStage EndOfAttempt(const CGameClient& client) {
    Eventually([&] { return client.Stage() != ConnectionStage::Connecting; });
    return client.Stage();
}

inline bool ReachesGateway(CGameClient& client, uint16_t port) {
    client.FsGameServerConnectTo("127.0.0.1", port);
    return EndOfAttempt(client) == ConnectionStage::AtGateway;
}

inline bool ReachesGameServer(CGameClient& client, uint16_t port, std::span<const uint8_t, 16> pass) {
    client.ConnectToGameSvr(std::array<uint8_t, 4>{127, 0, 0, 1}, port, pass);
    return EndOfAttempt(client) == ConnectionStage::AtGameServer;
}
inline bool ReachesGameServer(CGameClient& client, uint16_t port) {
    return ReachesGameServer(client, port, std::array<uint8_t, 16>{});
}
