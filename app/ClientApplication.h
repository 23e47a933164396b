#pragma once

#include "assistant/core/AutoPlayPort.h"
#include "core/market/MarketClients.h"

#include <string>

namespace engine {
class Scene;
}

/// The program: opens the window on its files, prepares the process, joins the folders by their ports, and begins with the update scene.
class ClientApplication {
public:
    ~ClientApplication();

    /// Runs until the window closes or a scene ends the program. The answer is the exit code: 1 when it could not begin.
    /// The window stands so many steps beside that of the first client.
    int Run(const std::string& packagedFolder, const std::string& storageFolder, const std::string& title = "client",
            int steps = 0);

    /// The first scene: that of the update. If it cannot be made, one that only shows why, then ends the program.
    engine::Scene* Launch();

    // A phone lets the program sleep, and wakes it.
    void EnterBackground();
    void EnterForeground();

private:
    engine::Scene* Refuse(const std::string& text);

    AutoPlayPort m_assistant;
    AssistantPort* const m_noAssistant = g_pAssistant;
    MarketClients m_market;
    MarketPort* const m_noMarket = g_pMarket;
    int m_exitCode = 0;
};
