#pragma once

#include <AL/al.h>
#include <AL/alc.h>
#include <array>
#include <cstddef>

namespace engine {

/// The sound card behind effects and music. It has one source for each voice of the effects and one for the music.
class SoundDevice {
public:
    static constexpr int kVoices = 32;

    void allow(bool allowed) { m_allowed = allowed; }
    bool open();  ///< when the first sound is needed; tries only once
    bool isOpen() const { return m_context != nullptr; }
    void mute(bool muted);  ///< told in each frame: all plays on, but is not heard
    void close();

    ALuint voiceSource(size_t voice) const { return m_sources[voice]; }
    ALuint musicSource() const { return m_sources[kVoices]; }

private:
    bool makeSources();

    bool m_allowed = false, m_tried = false;
    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    std::array<ALuint, kVoices + 1> m_sources{};
};
SoundDevice& soundDevice();

}  // namespace engine
