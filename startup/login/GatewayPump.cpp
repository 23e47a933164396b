#include "startup/login/GatewayPump.h"

#include "net/CGameClient.h"

bool IsAtGateway() { return g_pClient && g_pClient->Stage() == ConnectionStage::AtGateway; }

void PumpGatewayAnswers(const std::function<void(std::span<const uint8_t> answer)>& take) {
    if (!IsAtGateway()) return;
    for (size_t waiting = g_pClient->WaitingPayloads(); waiting > 0 && IsAtGateway(); waiting--)
        take(g_pClient->GetPackFromServer());
}
