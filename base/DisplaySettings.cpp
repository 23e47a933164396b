/*
 * Reads the display and sound settings from an ini file, passes them to the globals that the game
 * uses, and stores single changes. One table for each value type binds a member pointer to its
 * section and key, and Read and Store both go by these tables. Store writes the file alone:
 * neither the globals nor a settings object change with it.
 */
#include "base/DisplaySettings.h"

#include "base/data/KIniFile.h"
#include "base/file/FileTools.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view kFile = "du50di/Setting.ini";

template <class T>
struct Key {
    // The member pointer serves Read as the way to the field and StoreIn as the key to search by.
    T DisplaySettings::*setting;
    std::string_view section, name;
};

constexpr Key<int> kIntegers[] = {{&DisplaySettings::renderFps, "AAAA", "RenderFPS"}};
constexpr Key<float> kFloats[] = {
    {&DisplaySettings::brightness, "AAAA", "Brightness"},
    {&DisplaySettings::musicVolume, "AAAA", "MusicSound"},
    {&DisplaySettings::soundVolume, "AAAA", "SoundEffect"},
    {&DisplaySettings::cameraZoom, "AAAA", "CameraZoom"},
};
constexpr Key<bool> kSwitches[] = {
    {&DisplaySettings::hideNpcs, "BBBB", "IsHideNPC"},
    {&DisplaySettings::hideTreesAndBuildings, "BBBB", "IsHideHouseAndTree"},
    {&DisplaySettings::samePlayers, "BBBB", "IsShowSamePlayer"},
    {&DisplaySettings::hidePlayers, "BBBB", "IsHidePlayer"},
    {&DisplaySettings::sameSkills, "BBBB", "IsShowSameSkill"},
    {&DisplaySettings::reduceShadows, "BBBB", "IsLimitFPS"},  // whatever its name says
    {&DisplaySettings::soundOn, "EEEE", "IsOenSound"},
};

template <class T, size_t N>
bool StoreIn(const Key<T> (&keys)[N], T DisplaySettings::*setting, T value) {
    // The setting must have an entry in the table of its type, since the search result is used as
    // it is.
    const Key<T>& key = *std::ranges::find(keys, setting, &Key<T>::setting);
    KIniFile file;
    // The file is loaded before the one key is written, so that the other settings survive the
    // save.
    if (!g_CreateFolder(kFile) || !file.Load(kFile, true)) return false;
    // A switch takes the integer branch and is stored as 0 or 1.
    if constexpr (std::is_floating_point_v<T>)
        file.WriteFloat(key.section, key.name, value);
    else
        file.WriteInteger(key.section, key.name, value);
    return file.Save(kFile);
}

}  // namespace

DisplaySettings DisplaySettings::Read() {
    DisplaySettings read;
    KIniFile file;
    if (!file.Load(kFile)) return read;
    for (const auto& [setting, section, name] : kIntegers)
        read.*setting = file.GetInteger(section, name, read.*setting);
    // Any number but 0 turns a switch on. The current default is passed along as the value for a
    // missing key.
    for (const auto& [setting, section, name] : kSwitches)
        read.*setting = file.GetInteger(section, name, read.*setting);
    // NaN and infinity are refused and leave the default; finite values are taken without a range
    // test.
    for (const auto& [setting, section, name] : kFloats)
        if (const float value = file.GetFloat(section, name, read.*setting); std::isfinite(value))
            read.*setting = value;
    // Only 60, 90 and 120 can result: a stored 75 becomes 60.
    if (read.renderFps != 90 && read.renderFps != 120) read.renderFps = 60;
    return read;
}

// Frame rate, brightness and camera zoom are not passed on here.
void DisplaySettings::Apply() const {
    nIsHideNpc = hideNpcs;
    nIsHidePlayer = hidePlayers;
    nIsHideTreeAndBuilding = hideTreesAndBuildings;
    nIsShowSamePlayer = samePlayers;
    nIsShowSameMissle = sameSkills;
    // The global has the opposite sense of the setting.
    nIsShowShadow = !reduceShadows;
    _openSound = soundOn;
    _soundVolume = soundVolume;
    _musicVolume = musicVolume;
}

bool DisplaySettings::Store(int DisplaySettings::*setting, int value) { return StoreIn(kIntegers, setting, value); }
bool DisplaySettings::Store(float DisplaySettings::*setting, float value) { return StoreIn(kFloats, setting, value); }
bool DisplaySettings::Store(bool DisplaySettings::*setting, bool value) { return StoreIn(kSwitches, setting, value); }
