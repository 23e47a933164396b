#pragma once

/// Lets the core, the world's picture, the game's controls and the assistant reach `g_GameWorld`: sets their ports, and the ear
/// for the core's changes.
void PlugGameScene();
void UnplugGameScene();  ///< all as it was before
