#include "engine/sound/SoundDevice.h"

#include "engine/io/Log.h"

namespace engine {

SoundDevice& soundDevice() {
    static SoundDevice instance;
    return instance;
}

bool SoundDevice::open() {
    if (isOpen() || !m_allowed || m_tried) return isOpen();
    m_tried = true;
    m_device = alcOpenDevice(nullptr);
    if (m_device) m_context = alcCreateContext(m_device, nullptr);
    if (m_context && alcMakeContextCurrent(m_context) && makeSources()) return true;
    close();
    m_tried = true;
    log(LogLevel::Warning, "sound", "no sound device: going on in silence");
    return false;
}

bool SoundDevice::makeSources() {
    alGetError();
    alGenSources(static_cast<ALsizei>(m_sources.size()), m_sources.data());
    if (alGetError() != AL_NO_ERROR) return false;
    for (const ALuint source : m_sources) {  // they sit at the listener's head: distance does not count
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(source, AL_ROLLOFF_FACTOR, 0);
    }
    return true;
}

void SoundDevice::mute(bool muted) {
    if (!isOpen()) return;
    const float wanted = muted ? 0 : 1;
    float gain = 0;
    alGetListenerf(AL_GAIN, &gain);
    if (gain != wanted) alListenerf(AL_GAIN, wanted);
}

void SoundDevice::close() {
    alcMakeContextCurrent(nullptr);
    if (m_context) alcDestroyContext(m_context);
    if (m_device) alcCloseDevice(m_device);
    m_context = nullptr;
    m_device = nullptr;
    m_tried = false;
}

}  // namespace engine
