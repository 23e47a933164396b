#include "net/ServerList.h"

#include "base/ClientSettings.h"
#include "base/common/KStrBase.h"
#include "base/dataChecksum.h"
#include "base/file/Path.h"
#include "engine/Files.h"

#include <algorithm>
#include <map>

using Keys = std::map<std::string, std::string, std::less<>>;
using Sections = std::map<std::string, Keys, std::less<>>;

constexpr uint16_t kDefaultPort = 5622;
constexpr int kMostServers = 1000;

static ServerInfo DefaultServer() { return {"Morvane", g_ClientSettings.defaultServer, kDefaultPort}; }

// Blanks around names and values do not count; lines that begin with "#" or ";" are comments.
static Sections Parse(std::string_view text) {
    Sections sections;
    Keys* keys = nullptr;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = TrimCopy(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        const size_t equals = line.find('=');
        if (line.starts_with('#') || line.starts_with(';')) continue;
        if (line.starts_with('[') && line.ends_with(']')) {
            keys = &sections[std::string(TrimCopy(line.substr(1, line.size() - 2)))];
        } else if (keys && equals != line.npos) {
            (*keys)[std::string(TrimCopy(line.substr(0, equals)))] = TrimCopy(line.substr(equals + 1));
        }
    }
    return sections;
}

static std::vector<ServerInfo> ReadServers(const Keys& keys) {
    const auto value = [&](const std::string& key, std::string_view fallback) {
        const auto found = keys.find(key);
        return found == keys.end() ? std::string(fallback) : found->second;
    };
    std::vector<ServerInfo> servers(std::clamp(g_Atoi(value("Count", "0")), 0, kMostServers), DefaultServer());
    for (size_t i = 0; i < servers.size(); i++) {
        const std::string prefix = "Server_" + std::to_string(i);
        servers[i].name = value(prefix + "_Name", servers[i].name);
        servers[i].address = value(prefix + "_Address", servers[i].address);
        servers[i].port = dataChecksum::ReadPort(value(prefix + "_Port", ""), kDefaultPort);
    }
    if (servers.empty()) servers.push_back(DefaultServer());
    return servers;
}

static ServerInfo At(const std::vector<ServerInfo>& servers, int index) {
    return index >= 0 && static_cast<size_t>(index) < servers.size() ? servers[index] : DefaultServer();
}

void ServerListConfig::Load(std::string_view path) {
    const engine::Bytes bytes = engine::readFile(g_GetDiskPath(path));
    Sections sections = Parse(engine::asText(bytes));
    m_vAccountServers = ReadServers(sections["AccountServer"]);
    m_vGameServers = ReadServers(sections["GameServer"]);
}

ServerInfo ServerListConfig::GetGameServer(int index) { return At(m_vGameServers, index); }
ServerInfo ServerListConfig::GetAccountServer(int index) { return At(m_vAccountServers, index); }
