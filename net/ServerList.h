#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct ServerInfo {
    std::string name;
    std::string address;  ///< host name or IPv4 address, possibly with ":port"
    uint16_t port = 0;
};

/// The login gateways and game servers of "Settings/ServerList.ini". A list without entries has one, the default server, which
/// also answers for every index out of range.
class ServerListConfig {
public:
    static void Load(std::string_view path);  ///< a loose file; a missing one counts as empty

    static ServerInfo GetGameServer(int index);

private:
    static inline std::vector<ServerInfo> m_vAccountServers, m_vGameServers;

    // Nothing calls these yet.
public:
    static ServerInfo GetAccountServer(int index);
    static int GetGameServerCount() { return static_cast<int>(m_vGameServers.size()); }
    static int GetAccountServerCount() { return static_cast<int>(m_vAccountServers.size()); }
};
