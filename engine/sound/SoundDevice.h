#pragma once

#include "engine/app/Clock.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <array>
#include <cstddef>

namespace engine {

/// The sound card behind effects and music. It has one source for each voice of the effects and one for the music.
class SoundDevice {
public:
    static constexpr int kVoices = 32;

    void allow(bool allowed);
    bool open();  ///< when a sound is needed; tries only once, but every ten seconds when there was one before
    bool isOpen() const { return m_context != nullptr; }
    bool isLost() const;    ///< as a headset that was switched off: close it, to open what the system names now
    void mute(bool muted);  ///< told in each frame: all plays on, but is not heard
    void close();

    ALuint voiceSource(size_t voice) const { return m_sources[voice]; }
    ALuint musicSource() const { return m_sources[kVoices]; }

private:
    bool makeSources();

    bool m_allowed = false, m_wasOpen = false;
    Clock::Steady m_nextTry;
    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    std::array<ALuint, kVoices + 1> m_sources{};
};
SoundDevice& soundDevice();

}  // namespace engine
