/*
 * Turns a sound's name into a playing voice. Load keeps the sound under the name as given, and
 * PlayFileSound notes the voice under the same name, which StopFileSound needs to find it.
 */
#include "scene/sound/SoundManager.h"

#include "base/DisplaySettings.h"
#include "base/file/FileTools.h"

SoundManager* SoundManager::GetInstance() {
    static SoundManager s_instance;
    return &s_instance;
}

/// The sound's file on the disk, "" when there is none.
static std::string FindSound(std::string_view name) {
    if (name.empty()) return {};
    // A name that begins with a separator is a whole path: the folders are not tried for it.
    if (auto path = g_StrCopy(name); !path.empty() || name[0] == '\\' || name[0] == '/') return path;
    if (auto path = g_StrCopy("\\sound\\" + std::string(name)); !path.empty()) return path;
    return g_StrCopy("\\ogg\\" + std::string(name));
}

engine::Sound* SoundManager::Load(std::string_view name) {
    auto& sound = m_sounds[std::string(name)];
    // An entry left null by a failed load is tried again at the next call.
    if (!sound) sound = engine::effects().load(FindSound(name));
    return sound;
}

engine::Voice SoundManager::PlayFileSound(std::string_view name, bool loop) {
    if (!_openSound) return 0;
    auto* sound = Load(name);
    if (!sound) return 0;
    // Before the start, so that the sound does not begin at an outdated volume.
    Update();
    // Sounds that do not loop may overlap; the map then keeps the latest voice, and the earlier
    // ones play to their end.
    if (loop) StopFileSound(name);
    const auto voice = engine::effects().play(sound, {.loop = loop});
    if (voice) m_voices[std::string(name)] = voice;
    return voice;
}

void SoundManager::StopFileSound(std::string_view name) {
    const auto found = m_voices.find(std::string(name));
    if (found == m_voices.end()) return;
    engine::effects().stop(found->second);
    m_voices.erase(found);
}

void SoundManager::Update() { engine::effects().setVolume(_openSound ? _soundVolume : 0); }

void SoundManager::Suspend() { engine::effects().suspend(); }
void SoundManager::Resume() { engine::effects().resume(); }

void SoundManager::Shutdown() {
    // Voices end before the references to their sounds are given up.
    for (const auto& [name, voice] : m_voices) engine::effects().stop(voice);
    m_voices.clear();
    m_sounds.clear();
}
