#pragma once

#include <cstdint>
#include <span>

/// The one way out of all senders. By default it is `g_pClient`.
struct ServerPort {
    virtual ~ServerPort() = default;

    virtual bool Exists() const;              ///< there is a network client, connected or not
    virtual bool IsConnected() const;         ///< the session in use is
    virtual bool IsUsingGameSession() const;  ///< and that is the one with the game server

    /// One message in the client's numbering. True also when the translation swallows it; false without a network client.
    virtual bool SendPackToServer(std::span<const uint8_t> message);
};
extern ServerPort* g_pServer;  ///< never null
