#pragma once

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
engine::Scene* LoadingScene();  ///< once a game server is connected; the game follows it

void ReturnToFront();  ///< gives up the login: closes the connections and shows the front scene

void FillStartupPort();  ///< gives the game scene its reconnect box and its way back
