#include "net/GamePump.h"

#include "net/CGameClient.h"
#include "net/ServerMessageId.h"
#include "net/bridge/ServerTranslate.h"

GameMessageTaker g_TakeGameMessage;

static bool IsInGame() { return g_pClient && g_pClient->Stage() == ConnectionStage::AtGameServer; }

/// A message may end the connection; what follows it in the payload is void then.
static void HandOver(std::span<const uint8_t> payload, const GameMessageTaker& takeSwitch) {
    ServerPayloadReader reader(payload);
    while (IsInGame()) {
        const auto message = reader.Next();
        if (message.empty()) return;
        if (ServerMessageId{message[0]} != ServerMessageId::SwitchServer)
            g_TakeGameMessage(message);
        else if (takeSwitch)
            takeSwitch(message);
    }
}

void PumpGameMessages(const GameMessageTaker& takeSwitch) {
    if (!g_TakeGameMessage || !g_pClient) return;
    // What comes meanwhile waits for the next call, or a server that sends faster than we read would hold the frame for ever.
    // The one poll more is for the timers that go by polls.
    for (size_t polls = g_pClient->WaitingPayloads() + 1; polls > 0 && IsInGame(); polls--)
        HandOver(g_pClient->GetPackFromServer(), takeSwitch);
}
