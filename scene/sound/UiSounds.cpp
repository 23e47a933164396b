/*
 * Holds two tables of sound names, read from the sections "Ui" and "Game" of one list, and plays
 * the name at an index. UiSoundLoadSetting has to run first, as the names are empty until then.
 */
#include "scene/sound/UiSounds.h"

#include "base/data/KIniFile.h"
#include "scene/sound/SoundManager.h"

#include <array>
#include <span>
#include <string>

static std::array<std::string, 8> s_uiSounds;
static std::array<std::string, 16> s_gameSounds;

static void ReadNames(const KIniFile& list, std::string_view section, std::span<std::string> names) {
    // The keys are the decimal indices, "0" to "7" for `s_uiSounds`.
    for (size_t i = 0; i < names.size(); i++) names[i] = list.GetString(section, std::to_string(i));
}

bool UiSoundLoadSetting() {
    KIniFile list;
    if (!list.Load("\\Settings\\SoundList.txt")) return false;
    ReadNames(list, "Ui", s_uiSounds);
    ReadNames(list, "Game", s_gameSounds);
    return true;
}

static void Play(std::span<const std::string> names, int index) {
    // An index outside the table is ignored.
    if (index >= 0 && index < static_cast<int>(names.size()))
        SoundManager::GetInstance()->PlayFileSound(names[static_cast<size_t>(index)]);
}

void UiSoundPlay_Ui(UI_SOUND_INDEX_UI index) { Play(s_uiSounds, static_cast<int>(index)); }
void UiSoundPlay_Game(UI_SOUND_INDEX_GAME index) { Play(s_gameSounds, static_cast<int>(index)); }
