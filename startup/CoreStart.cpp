/*
 * Starts the core once: publishes the network client, loads the server list and texts, and seeds
 * the random numbers.
 */
#include "startup/CoreStart.h"

#include "base/ClientState.h"
#include "base/common/KRandom.h"
#include "base/text/CoreStrings.h"
#include "base/text/NpcNames.h"
#include "base/text/Translate.h"
#include "net/CGameClient.h"
#include "net/ServerList.h"

#include <utility>

void StartCore() {
    if (std::exchange(nIsGaldInit, true)) return;
    // Static, so that g_pClient stays valid after this function returns.
    static CGameClient client;  // logs out when the program ends
    g_pClient = &client;
    ServerListConfig::Load("Settings/ServerList.ini");
    if (_clientlanguage != 1) strNpcInfo.Load();
    strCoreInfo.Load();
    g_RandomSeed(42);
}
