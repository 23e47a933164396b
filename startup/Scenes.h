#pragma once

#include <functional>

namespace engine {
class Scene;
}

/// The scenes before the game, each made anew and handed to `app().show`. No scene includes another.
engine::Scene* UpdateScene();  ///< null when not even its progress bar can be shown
engine::Scene* FrontScene();   ///< start, settings, sign up, exit
engine::Scene* ServerSelectScene();
engine::Scene* AccountLoginScene();
engine::Scene* RoleSelectScene();
engine::Scene* NativePlaceScene();
engine::Scene* RoleCreateScene();

void ReturnToFront();  ///< gives up the login: closes the connections and shows the front scene

/// What follows once a game server is connected: the loading scene, and after it the game.
extern std::function<engine::Scene*()> g_EnterWorld;

void FillStartupPort();  ///< gives the game scene its reconnect box and its way back
