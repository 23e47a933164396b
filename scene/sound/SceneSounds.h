#pragma once

#include "core/ports/SoundPort.h"

/// Leads what the core wants heard to the sound manager, the interface's sounds and the map's music.
class SceneSounds : public SoundPort {
public:
    void PlayFileSound(std::string_view path, bool loops) override;
    void StopFileSound(std::string_view path) override;
    void UiSoundPlay_Ui(UI_SOUND_INDEX_UI index) override;
    void UiSoundPlay_Game(UI_SOUND_INDEX_GAME index) override;

    void InitMusic() override;
    void StartMusic(int mapId, uint32_t worldFrame, bool fighting) override;
    void PlayMusic(int mapId, uint32_t worldFrame, bool fighting) override;
    void StopMusic() override;
};

inline SceneSounds g_SceneSounds;  ///< for `g_pSound`
