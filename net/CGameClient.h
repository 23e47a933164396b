#pragma once

#include "net/IOBuffer.h"
#include "net/MobileRainbowSession.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

/// How far the client has come with its servers.
enum class ConnectionStage {
    Down,        ///< also after an attempt that failed
    Connecting,  ///< to either
    AtGateway,
    AtGameServer,
};

/// The client's one way to its servers: a session with the login gateway and one with the game server. Messages are
/// sent in the client's own layouts. Main thread only; nothing here reconnects by itself.
class CGameClient {
public:
    explicit CGameClient(const ConnectionLimits& limits = {});
    ~CGameClient() { Shutdown(); }

    // Both begin an attempt and return at once. Whoever waits for its end asks for the stage in each frame.
    void FsGameServerConnectTo(std::string_view host, uint16_t port);  ///< the gateway; refused while in the game
    /// The game server that the gateway, or the server before, has named: its IPv4 address and the pass for it.
    void ConnectToGameSvr(std::span<const uint8_t, 4> address, uint16_t port, std::span<const uint8_t, 16> guid);
    /// A server that has ended the connection is not left by that: what it said before is still to be read.
    ConnectionStage Stage() const;

    /// True also for a message that the translation swallows. It leaves soon after, in order.
    bool SendPackToServer(std::span<const uint8_t> message);
    bool SendMsg(const void* message, int length);

    /// The next payload, as it came: the gateway's is one message in the client's layouts, the game server's is for a
    /// ServerPayloadReader. Empty when none waits. Valid until the next call. What arrived before a connection ended is still
    /// handed out.
    std::span<const uint8_t> GetPackFromServer();
    size_t WaitingPayloads();

    bool getSocketStates() const;  ///< the session in use is connected
    bool IsUsingGameSession() const { return UsesGame() && m_GameSession.IsConnected(); }
    /// For tests that keep step with a server.
    std::array<MobileRainbowSession*, 2> Sessions() { return {&m_BishopSession, &m_GameSession}; }

    void setBufferEmpty();            ///< forgets what waits to be read or sent; closes nothing
    void Cleanup(bool enteringGame);  ///< closes the gateway if the game session has taken over, else both
    void CloseGameSessionOnly();
    void Shutdown();  ///< logs out and closes both sessions; the object can connect again

private:
    bool UsesGame() const { return m_Goal == ConnectionStage::AtGameServer; }
    const MobileRainbowSession& InUse() const { return UsesGame() ? m_GameSession : m_BishopSession; }
    MobileRainbowSession& InUse() { return UsesGame() ? m_GameSession : m_BishopSession; }
    void ResetGameSession();
    bool SendToGame(std::span<const uint8_t> message);

    ConnectionStage m_Goal = ConnectionStage::Down;  ///< where the last attempt leads; never "connecting"
    bool m_bSyncEndForwarded = false;                ///< the first message 67 of this game connection is out
    uint32_t m_nSessionValue1 = 0;                   ///< its two words, of which check words are made
    uint32_t m_nSessionValue2 = 0;

    CIOBuffer::Allocator m_BufferAllocator;
    MobileRainbowSession m_BishopSession;
    MobileRainbowSession m_GameSession;
    std::vector<uint8_t> m_Payload;     ///< handed out last
    std::vector<uint8_t> m_Translated;  ///< sent last

    // Nothing calls these yet.
public:
    bool IsBishopConnected() const { return m_BishopSession.IsConnected(); }
};

extern CGameClient* g_pClient;  ///< null until the core starts, which owns it

/// The player goes: closes both sessions, forgets what waits in them, and is out of the world. Fine without a network client.
void LeaveServers();
