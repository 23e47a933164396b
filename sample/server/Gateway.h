#pragma once

#include "sample/server/Accounts.h"
#include "sample/server/Orders.h"
#include "sample/server/Passes.h"
#include "sample/server/WireServer.h"

#include <cstdint>
#include <map>
#include <memory>

namespace practice {

/// The login gateway: checks accounts, keeps their characters, and shows the chosen one the way to the game server. Belongs to
/// the thread of the server that its connections come from.
class Gateway {
public:
    Gateway(Accounts& accounts, Passes& passes) : m_accounts(accounts), m_passes(passes) {}

    uint16_t gamePort = 0;  ///< of the game server, on this machine

    std::unique_ptr<Session> Welcome(Connection& client);
    void Tell(Step step, Conduct conduct) { m_conduct[step] = conduct; }  ///< holds until it is told otherwise

private:
    class Player;

    Accounts& m_accounts;
    Passes& m_passes;
    std::map<Step, Conduct> m_conduct;
};

}  // namespace practice
