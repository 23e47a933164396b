#pragma once

#include "core/ports/UiSoundIndex.h"

bool UiSoundLoadSetting();  ///< false when the file is missing: the names stay as they were, none at first
void UiSoundPlay_Ui(UI_SOUND_INDEX_UI index);
void UiSoundPlay_Game(UI_SOUND_INDEX_GAME index);
