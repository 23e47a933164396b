#pragma once

#include <functional>
#include <string_view>

class KuiWarnInfo;
namespace engine {
class Scene;
}

/// What the game scene needs of the scenes before it. An empty maker is one that fails.
struct StartupPort {
    std::function<KuiWarnInfo*(std::string_view text)> reconnectBox;  ///< it logs in again by itself
    std::function<engine::Scene*()> frontScene;
};
inline StartupPort g_StartupPort;
