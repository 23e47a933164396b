#include "tests/sample/Lockstep.h"

#include "net/CGameClient.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

using namespace std::chrono_literals;

constexpr auto kPatience = 30s;

static void AwaitArrival(const MobileRainbowSession& session, const practice::Traffic& server) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    while (session.IsConnected() && (server.hasEnded || session.GetProgress().received < server.sent)) {
        if (std::chrono::steady_clock::now() > end) throw std::runtime_error("what the server sent does not arrive");
        std::this_thread::sleep_for(20us);
    }
}

void Lockstep::Exchange() {
    std::vector<MobileRainbowSession*> sessions = guests;
    if (g_pClient) std::ranges::copy(g_pClient->Sessions(), std::back_inserter(sessions));
    for (const MobileRainbowSession* session : sessions)  // an attempt ends by its own limits
        while (session->GetState() == MobileRainbowSession::State::Connecting) std::this_thread::sleep_for(20us);
    std::erase_if(sessions, [](const MobileRainbowSession* session) { return !session->IsConnected(); });

    std::vector<practice::Traffic> clients;
    for (MobileRainbowSession* session : sessions) {
        session->WaitUntilSent(kPatience);
        const auto [ports, sent, received] = session->GetProgress();
        clients.push_back({ports, sent, received});
    }
    for (const practice::Traffic& server : m_server.CatchUp(clients))
        for (const MobileRainbowSession* session : sessions)
            if (session->GetProgress().ports == server.ports) AwaitArrival(*session, server);
}
