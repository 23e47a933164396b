#pragma once

#include "engine/sound/Sound.h"

#include <string>
#include <string_view>
#include <unordered_map>

/// Plays the short sounds of the game's files: characters, skills, the interface. A file is copied out of its pack when it is
/// first needed and decoded once. Main thread only.
class SoundManager {
public:
    static SoundManager* GetInstance();

    /// The file lies under its name, or, unless that begins with a separator, in the folder "sound" or "ogg". A looping sound
    /// takes the place of the one that plays under the same name. 0 when nothing plays.
    engine::Voice PlayFileSound(std::string_view name, bool loop = false);
    void StopFileSound(std::string_view name);  ///< the last one that was started under this name

    void Update();  ///< switch and volume as they stand now; each frame while they may change

    void Suspend();  ///< the program is put away
    void Resume();
    void Shutdown();  ///< silence; the next sound is read anew

private:
    engine::Sound* Load(std::string_view name);

    // Both by the name as it was given.
    std::unordered_map<std::string, engine::Ref<engine::Sound>> m_sounds;
    std::unordered_map<std::string, engine::Voice> m_voices;  ///< the last one of each

    // Nothing calls these yet.
public:
    /// Sounds by number: those of a list with lines "number:name" or the same with a tab, and behind the highest number the
    /// effects that every list has. False when there is no such file.
    bool LoadSoundList(std::string_view path);
    void PlaySound(int number);

private:
    std::unordered_map<int, std::string> m_list;  ///< names by number
};
