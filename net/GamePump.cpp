#include "net/GamePump.h"

#include "base/ClientState.h"
#include "net/CGameClient.h"
#include "net/PayloadReader.h"
#include "net/ServerMessageId.h"

std::function<void(std::span<const uint8_t>)> g_TakeGameMessage;

/// A message may end the connection; what follows it in the payload is void then.
static void HandOver(std::span<const uint8_t> payload) {
    PayloadReader reader(payload);
    while (m_bIsGameSevConnecting) {
        const auto message = reader.Next();
        if (message.empty() || ServerMessageId{message[0]} == ServerMessageId::SwitchServer) return;
        g_TakeGameMessage(message);
    }
}

void PumpGameMessages() {
    if (!g_TakeGameMessage) return;
    while (g_pClient && m_bIsGameSevConnecting) {
        const auto payload = g_pClient->GetPackFromServer();
        if (payload.empty()) return;
        HandOver(payload);
    }
}
