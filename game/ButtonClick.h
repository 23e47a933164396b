#pragma once

#include "scene/sound/UiSounds.h"

/// The sound of a pressed button.
inline void PlayClick() { UiSoundPlay_Ui(UI_SOUND_INDEX_UI::ButtonClick); }
