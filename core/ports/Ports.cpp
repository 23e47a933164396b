/*
 * Gives the port pointers a default object to start with, so callers can use them before anything
 * else is installed.
 */
#include "core/ports/AssistantPort.h"
#include "core/ports/DrawPort.h"
#include "core/ports/FriendListPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/MarketPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/ports/PlacePort.h"
#include "core/ports/ServerPort.h"
#include "core/ports/SoundPort.h"
#include "net/CGameClient.h"

// One object for each port type; its address is a constant, so the pointers are set before any
// dynamic initialisation runs.
template <class Port>
static Port l_default;

ServerPort* g_pServer = &l_default<ServerPort>;
PlacePort* g_pPlace = &l_default<PlacePort>;
NpcPicturePort* g_pNpcPicture = &l_default<NpcPicturePort>;
DrawPort* g_pDraw = &l_default<DrawPort>;
SoundPort* g_pSound = &l_default<SoundPort>;
GameWorldPort* g_pGameWorld = &l_default<GameWorldPort>;
FriendListPort* g_pFriendList = &l_default<FriendListPort>;
AssistantPort* g_pAssistant = &l_default<AssistantPort>;
MarketPort* g_pMarket = &l_default<MarketPort>;

// g_pClient is read anew in each call, so the answers follow a client that comes or goes; without
// one they are false.
bool ServerPort::Exists() const { return g_pClient != nullptr; }
bool ServerPort::IsConnected() const { return g_pClient && g_pClient->getSocketStates(); }
bool ServerPort::IsUsingGameSession() const { return g_pClient && g_pClient->IsUsingGameSession(); }
bool ServerPort::SendPackToServer(std::span<const uint8_t> message) {
    return g_pClient && g_pClient->SendPackToServer(message);
}
