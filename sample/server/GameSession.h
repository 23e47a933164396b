#pragma once

#include "sample/server/Accounts.h"
#include "sample/server/Passes.h"
#include "sample/server/WireServer.h"
#include "sample/server/game/Link.h"

namespace practice {

class Realm;

/// A player on the game server. Who begins with anything but a good pass is sent away.
class GameSession : public Session {
public:
    GameSession(Accounts&, Passes&, Realm*, Connection& client);  ///< without a realm it only lets in
    ~GameSession() override;

    void Receive(std::span<const uint8_t> message) override;

private:
    void Admit(std::span<const uint8_t> login);

    Accounts& m_accounts;
    Passes& m_passes;
    Realm* const m_realm;
    Link m_link;
    bool m_isAdmitted = false;
};

}  // namespace practice
