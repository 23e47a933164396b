#pragma once

#include "core/ports/UiSoundIndex.h"

#include <cstdint>
#include <string_view>

/// Sounds and the music of maps. Whoever plays them tests the player's switches.
struct SoundPort {
    virtual ~SoundPort() = default;

    virtual void PlayFileSound(std::string_view /*path*/, bool /*loops*/ = false) {}
    virtual void StopFileSound(std::string_view /*path*/) {}
    virtual void UiSoundPlay_Ui(UI_SOUND_INDEX_UI) {}
    virtual void UiSoundPlay_Game(UI_SOUND_INDEX_GAME) {}

    virtual void InitMusic() {}
    virtual void StartMusic(int /*mapId*/, uint32_t /*worldFrame*/, bool /*fighting*/) {}
    virtual void PlayMusic(int /*mapId*/, uint32_t /*worldFrame*/, bool /*fighting*/) {}  ///< in each logic frame
    virtual void StopMusic() {}
};
extern SoundPort* g_pSound;  ///< never null
