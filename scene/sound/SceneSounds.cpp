/*
 * Plain forwarding without state: file sounds go to the one SoundManager, whose voice handle is
 * dropped here, so callers of the port can stop a sound by its name only.
 */
#include "scene/sound/SceneSounds.h"

#include "scene/sound/KMapMusic.h"
#include "scene/sound/SoundManager.h"
#include "scene/sound/UiSounds.h"

void SceneSounds::PlayFileSound(std::string_view path, bool loops) {
    SoundManager::GetInstance()->PlayFileSound(path, loops);
}
void SceneSounds::StopFileSound(std::string_view path) { SoundManager::GetInstance()->StopFileSound(path); }
// The leading `::` picks the free function; without it the member would find itself and recurse
// without end.
void SceneSounds::UiSoundPlay_Ui(UI_SOUND_INDEX_UI index) { ::UiSoundPlay_Ui(index); }
void SceneSounds::UiSoundPlay_Game(UI_SOUND_INDEX_GAME index) { ::UiSoundPlay_Game(index); }

void SceneSounds::InitMusic() { g_MapMusic.Init(); }
void SceneSounds::StartMusic(int mapId, uint32_t worldFrame, bool fighting) {
    g_MapMusic.Start(mapId, worldFrame, fighting);
}
void SceneSounds::PlayMusic(int mapId, uint32_t worldFrame, bool fighting) {
    g_MapMusic.Play(mapId, worldFrame, fighting);
}
void SceneSounds::StopMusic() { g_MapMusic.Stop(); }
