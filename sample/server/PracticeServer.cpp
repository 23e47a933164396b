#include "sample/server/PracticeServer.h"

#include "base/ClientSettings.h"
#include "base/data/KIniFile.h"
#include "base/file/FileTools.h"
#include "engine/app/Clock.h"
#include "sample/server/GameSession.h"
#include "sample/server/game/Realm.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace practice {

static const std::string kRegister = "/register";

PracticeServer::PracticeServer(const std::string& worldFolder)
    : m_realm(worldFolder.empty() ? nullptr : std::make_unique<Realm>(worldFolder)) {
    for (uint16_t& port : m_gamePorts) {
        port = m_wire.Open([this](Connection& client) {
            return std::make_unique<GameSession>(m_accounts, m_passes, m_realm.get(), client);
        });
    }
    m_gateway.gamePort = m_gamePorts[0];
    m_gatewayPort = m_wire.Open([this](Connection& client) { return m_gateway.Welcome(client); });
    m_web.Handle(kRegister, [this](const HttpServer::Request& request) { return Register(request); });
    if (m_realm) m_wire.After({}, [this] { StepByItself(); });
}

PracticeServer::~PracticeServer() = default;

bool PracticeServer::WriteAddresses(ClientSettings settings) const {
    settings.registerApi = "http://" + m_web.Address() + kRegister;
    // The first game server's port is that of all addresses without one, as in the list of regions.
    KIniFile servers;
    servers.WriteInteger("GameServer", "Count", 1);
    servers.WriteString("GameServer", "Server_0_Address", "127.0.0.1");
    servers.WriteInteger("GameServer", "Server_0_Port", m_gatewayPort);
    constexpr std::string_view kServers = "/settings/ServerList.ini";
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
        case Step::GameServer: return SetGameFaults(FaultsFor(conduct));
        default: m_wire.Do([&] { m_gateway.Tell(step, conduct); });
    }
}

void PracticeServer::SetGameFaults(const Faults& faults) {
    for (const uint16_t port : m_gamePorts) m_wire.SetFaults(port, faults);
}

// --- The realm's time -----------------------------------------------------------------------------------------------------

using StepTime = std::chrono::duration<int64_t, std::ratio<1, kSecond>>;

/// Time begins with the first player, so that what it meets does not depend on how long the login took.
std::chrono::milliseconds PracticeServer::RunDueSteps() {
    using namespace std::chrono;
    const auto now = engine::clock().steady();
    if (!m_firstStep && !m_realm->clients.empty()) m_firstStep = now;
    if (!m_firstStep) return floor<milliseconds>(StepTime(1));
    while (StepTime(m_realm->Now()) <= now - *m_firstStep) m_realm->Step();
    return ceil<milliseconds>(*m_firstStep + StepTime(m_realm->Now()) - now);
}

void PracticeServer::StepByItself() {
    if (!m_isSteppedByHand) m_wire.After(RunDueSteps(), [this] { StepByItself(); });
}

std::vector<Traffic> PracticeServer::CatchUp(std::span<const Traffic> clients) {
    std::vector<Traffic> traffic;
    m_wire.Do([&] {
        m_isSteppedByHand = true;
        m_wire.ReadAll(clients);
        if (m_realm) RunDueSteps();
        traffic = m_wire.WriteAll();
    });
    return traffic;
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
