#include "sample/server/PracticeServer.h"

#include "base/ClientSettings.h"
#include "base/data/KIniFile.h"
#include "base/file/FileTools.h"
#include "sample/server/GameSession.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace practice {

static const std::string kRegister = "/register";

PracticeServer::PracticeServer() {
    m_gateway.gamePort =
        m_wire.Open([this](Connection& client) { return std::make_unique<GameSession>(m_passes, client); });
    m_gatewayPort = m_wire.Open([this](Connection& client) { return m_gateway.Welcome(client); });
    m_web.Handle(kRegister, [this](const HttpServer::Request& request) { return Register(request); });
}

bool PracticeServer::WriteAddresses(ClientSettings settings) const {
    settings.registerApi = "http://" + m_web.Address() + kRegister;
    // The first game server's port is that of all addresses without one, as in the list of regions.
    KIniFile servers;
    servers.WriteInteger("GameServer", "Count", 1);
    servers.WriteString("GameServer", "Server_0_Address", "127.0.0.1");
    servers.WriteInteger("GameServer", "Server_0_Port", m_gatewayPort);
    constexpr std::string_view kServers = "/Settings/ServerList.ini";
    return settings.Save() && g_CreateFolder(kServers) && servers.Save(kServers);
}

static Faults FaultsFor(Conduct conduct) {
    switch (conduct) {
        case Conduct::Serve: return {};
        case Conduct::Refuse: return {.refuses = true};
        case Conduct::StaySilent: return {.isSilent = true};
        case Conduct::Delay: return {.delay = kDelay};
        case Conduct::HangUp: return {.endsAfterBytes = 0};
    }
    return {};
}

static HttpServer::Fault WebFaultFor(Conduct conduct) {
    switch (conduct) {
        case Conduct::Serve: return HttpServer::Fault::None;
        case Conduct::Refuse: return HttpServer::Fault::Refuse;
        case Conduct::StaySilent: return HttpServer::Fault::Stall;
        case Conduct::Delay: return HttpServer::Fault::Delay;
        case Conduct::HangUp: return HttpServer::Fault::Cut;
    }
    return {};
}

void PracticeServer::Tell(Step step, Conduct conduct) {
    switch (step) {
        case Step::Register: return m_web.Misbehave(kRegister, WebFaultFor(conduct));
        case Step::Gateway: return m_wire.SetFaults(m_gatewayPort, FaultsFor(conduct));
        case Step::GameServer: return m_wire.SetFaults(m_gateway.gamePort, FaultsFor(conduct));
        default: m_wire.Do([&] { m_gateway.Tell(step, conduct); });
    }
}

// --- The account service --------------------------------------------------------------------------------------------------

static std::string TextOf(const rapidjson::Document& json, const char* key) {
    const auto found = json.FindMember(key);
    return found != json.MemberEnd() && found->value.IsString() ? found->value.GetString() : "";
}

/// Takes an object with "account" and "password", and answers one with "success" and a "message" to the player.
HttpServer::Answer PracticeServer::Register(const HttpServer::Request& request) {
    rapidjson::Document form;
    form.Parse<rapidjson::kParseIterativeFlag>(request.body.data(), request.body.size());
    if (request.method != "POST" || form.HasParseError() || !form.IsObject()) return {.status = 400};

    std::string problem;
    m_wire.Do([&] { problem = m_accounts.Register(TextOf(form, "account"), TextOf(form, "password")); });
    const std::string message = problem.empty() ? "Đăng ký thành công. Mời bạn đăng nhập." : problem;

    rapidjson::StringBuffer text;
    rapidjson::Writer json(text);
    json.StartObject();
    json.Key("success");
    json.Bool(problem.empty());
    json.Key("message");
    json.String(message.data(), message.size());
    json.EndObject();
    return {.body = text.GetString(), .type = "application/json"};
}

}  // namespace practice
