#include "net/CGameClient.h"

#include "base/ClientState.h"
#include "net/BridgePort.h"
#include "net/ClientMessageId.h"
#include "net/PacketReader.h"
#include "net/bridge/ClientTranslate.h"
#include "net/bridge/NpcIdentity.h"

#include <algorithm>
#include <array>
#include <string>

using namespace std::chrono_literals;

CGameClient* g_pClient = nullptr;

constexpr size_t kBufferSize = 256 * 1024;
constexpr size_t kFreeBuffers = 2;  // one for each session

// Never meant for the gateway.
constexpr std::array kGameOnly{ClientMessageId::OpenShopText, ClientMessageId::ApplySyncFile,
                               ClientMessageId::ScriptRequest, ClientMessageId::OpenMarket};

CGameClient::CGameClient(const ConnectionLimits& limits)
    : m_BufferAllocator(kBufferSize, kFreeBuffers),
      m_BishopSession(m_BufferAllocator, limits),
      m_GameSession(m_BufferAllocator, limits) {}

// --- Connecting and closing ----------------------------------------------------------------------------------------------

void CGameClient::FsGameServerConnectTo(std::string_view host, uint16_t port) {
    if (IsUsingGameSession()) return;
    m_GameSession.Close("bishop-connect-reset-game");
    ResetGameSession();
    m_Goal = ConnectionStage::AtGateway;
    m_BishopSession.Connect(host, port);
}

void CGameClient::ConnectToGameSvr(std::span<const uint8_t, 4> address, uint16_t port,
                                   std::span<const uint8_t, 16> guid) {
    std::string host;
    for (const uint8_t part : address) host += (host.empty() ? "" : ".") + std::to_string(part);
    std::array<uint8_t, 17> login{static_cast<uint8_t>(ClientMessageId::GameLogin)};
    std::ranges::copy(guid, login.begin() + 1);

    ResetGameSession();
    m_Goal = ConnectionStage::AtGameServer;
    m_GameSession.Connect(host, port, login);
}

ConnectionStage CGameClient::Stage() const {
    switch (InUse().GetState()) {
        case MobileRainbowSession::State::Closed: return ConnectionStage::Down;
        case MobileRainbowSession::State::Connecting: return ConnectionStage::Connecting;
        default: return m_Goal;
    }
}

void CGameClient::Cleanup(bool enteringGame) {
    if (enteringGame && IsUsingGameSession()) {
        m_BishopSession.Close("enter-game-close-bishop");
    } else {
        Shutdown();
    }
}

void CGameClient::CloseGameSessionOnly() {
    m_GameSession.Close("relink-close-game-only");
    if (UsesGame()) m_Goal = ConnectionStage::Down;
    ResetGameSession();
}

void CGameClient::Shutdown() {
    m_BishopSession.Close("shutdown-bishop");
    const std::array logout{static_cast<uint8_t>(ClientMessageId::Logout)};
    if (m_GameSession.SendPacket(logout)) m_GameSession.WaitUntilSent(500ms);
    m_GameSession.Close("shutdown-game");
    m_Goal = ConnectionStage::Down;
    ResetGameSession();
    g_pBridge->ShutDown();
}

void CGameClient::ResetGameSession() {
    m_bSyncEndForwarded = false;
    m_nSessionValue1 = m_nSessionValue2 = 0;
    ZqLinuxNpcIdentity::State().clear();
    g_pBridge->SessionReset();
}

bool CGameClient::getSocketStates() const { return InUse().IsConnected(); }

// --- Sending -------------------------------------------------------------------------------------------------------------

bool CGameClient::SendPackToServer(std::span<const uint8_t> message) {
    if (message.empty()) return false;
    if (UsesGame()) return m_GameSession.IsConnected() && SendToGame(message);
    return !std::ranges::count(kGameOnly, static_cast<ClientMessageId>(message[0])) &&
           m_BishopSession.SendPacket(message);
}

bool CGameClient::SendMsg(const void* message, int length) {
    return message && length > 0 &&
           SendPackToServer({static_cast<const uint8_t*>(message), static_cast<size_t>(length)});
}

bool CGameClient::SendToGame(std::span<const uint8_t> message) {
    PacketReader in(message);
    const auto id = static_cast<ClientMessageId>(in.u8());
    if (id == ClientMessageId::SyncEndReply) {  // the game server takes it once a connection
        if (message.size() != 9 || m_bSyncEndForwarded) return true;
        m_bSyncEndForwarded = true;
        m_nSessionValue1 = in.u32();
        m_nSessionValue2 = in.u32();
    }

    // The translation tells the core of a ride, and whoever hears of that may send: such a call must not find this buffer.
    std::vector<uint8_t> translated = std::move(m_Translated);
    bool isDropped = false;
    if (!TranslateClientPacket(message, m_nSessionValue1, m_nSessionValue2, translated, isDropped)) return true;
    if (isDropped) return true;
    const bool isQueued = m_GameSession.SendPacket(translated);
    std::ranges::fill(translated, 0);  // it may have held a password
    m_Translated = std::move(translated);
    if (isQueued && id == ClientMessageId::PickUp && message.size() == 8) {
        const uint32_t object = in.u32();
        g_pBridge->PickupSent(object, message[5], message[6], message[7]);
    }
    return isQueued;
}

// --- Receiving -----------------------------------------------------------------------------------------------------------

std::span<const uint8_t> CGameClient::GetPackFromServer() {
    if (UsesGame()) g_pBridge->Polled();
    if (!InUse().PopPacket(m_Payload)) return {};
    return m_Payload;
}

size_t CGameClient::WaitingPayloads() { return InUse().WaitingPayloads(); }

void CGameClient::setBufferEmpty() {
    m_BishopSession.DropWaiting();
    m_GameSession.DropWaiting();
}

// --- Going --------------------------------------------------------------------------------------------------------------

void LeaveServers() {
    m_bIsPlayerInGame = false;
    if (!g_pClient) return;
    g_pClient->setBufferEmpty();
    g_pClient->Cleanup(/*enteringGame=*/false);
}
