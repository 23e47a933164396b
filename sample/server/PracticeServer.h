#pragma once

#include "sample/server/Accounts.h"
#include "sample/server/Gateway.h"
#include "sample/server/HttpServer.h"
#include "sample/server/Orders.h"
#include "sample/server/Passes.h"
#include "sample/server/WireServer.h"

#include <cstdint>

struct ClientSettings;

namespace practice {

/// What a player meets behind the update: account service, login gateway and game server, on free ports of this machine. The
/// game server lets in whom the gateway sends, and says nothing more.
class PracticeServer {
public:
    PracticeServer();

    /// Says in the client's root folder where all of them are: in its settings, of which the others stay as given, and in its
    /// list of servers. False: it cannot be written.
    bool WriteAddresses(ClientSettings settings) const;

    /// What to do at one step from now on, with connections that stand as well as with new ones. From any thread.
    void Tell(Step step, Conduct conduct);

private:
    HttpServer::Answer Register(const HttpServer::Request& request);

    Accounts m_accounts;
    Passes m_passes;
    Gateway m_gateway{m_accounts, m_passes};
    WireServer m_wire;  ///< all above belong to its thread
    uint16_t m_gatewayPort;
    HttpServer m_web;
};

}  // namespace practice
