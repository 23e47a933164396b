#pragma once

#include "sample/server/Passes.h"
#include "sample/server/WireServer.h"

#include <string>

namespace practice {

/// A player on the game server. Who begins with anything but a pass from the gateway is sent away.
class GameSession : public Session {
public:
    GameSession(Passes& passes, Connection& client) : m_passes(passes), m_client(client) {}

    void Receive(std::span<const uint8_t> message) override;

private:
    Passes& m_passes;
    Connection& m_client;
    std::string m_character;  ///< empty until the pass was good
};

}  // namespace practice
