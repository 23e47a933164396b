/*
 * Fills two static server lists from one ini file and hands out entries by index. Load replaces
 * both lists; until it has run they are empty, and the lookups give the default server. Names,
 * addresses and ports come from numbered keys in the section of each list.
 */
#include "net/ServerList.h"

#include "base/ClientSettings.h"
#include "base/common/KStrBase.h"
#include "base/data/KResourceIniFile.h"
#include "base/dataChecksum.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"

#include <algorithm>

constexpr uint16_t kDefaultPort = 5622;
constexpr int kMostServers = 1000;

static ServerInfo DefaultServer() { return {"Morvane", g_ClientSettings.defaultServer, kDefaultPort}; }

static std::vector<ServerInfo> ReadServers(const KResourceIniFile& list, std::string_view section) {
    // The count sizes the vector, so it is bounded first: -3 becomes 0 and 5000 becomes 1000.
    const int count = std::clamp(g_Atoi(list.GetString(section, "Count")), 0, kMostServers);
    // Each entry starts as the default server, and its own values serve as fallbacks for missing
    // name and address keys.
    std::vector<ServerInfo> servers(count, DefaultServer());
    for (size_t i = 0; i < servers.size(); i++) {
        const std::string prefix = "Server_" + std::to_string(i);
        servers[i].name = list.GetString(section, prefix + "_Name", servers[i].name);
        servers[i].address = list.GetString(section, prefix + "_Address", servers[i].address);
        servers[i].port = dataChecksum::ReadPort(list.GetString(section, prefix + "_Port"), kDefaultPort);
    }
    if (servers.empty()) servers.push_back(DefaultServer());
    return servers;
}

// Returns a copy, so a caller may keep the result across a later Load, which replaces the vectors.
static ServerInfo At(const std::vector<ServerInfo>& servers, int index) {
    return index >= 0 && static_cast<size_t>(index) < servers.size() ? servers[index] : DefaultServer();
}

void ServerListConfig::Load(std::string_view path) {
    KResourceIniFile list;
    list.Parse(engine::asText(engine::readFile(g_GetDiskPath(path))));
    m_vAccountServers = ReadServers(list, "AccountServer");
    m_vGameServers = ReadServers(list, "GameServer");
}

ServerInfo ServerListConfig::GetGameServer(int index) { return At(m_vGameServers, index); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

ServerInfo ServerListConfig::GetAccountServer(int index) { return At(m_vAccountServers, index); }
