#include "engine/sound/SoundDevice.h"

#include "engine/io/Log.h"

#include <AL/alext.h>

namespace engine {

SoundDevice& soundDevice() {
    static SoundDevice instance;
    return instance;
}

void SoundDevice::allow(bool allowed) {
    m_allowed = allowed;
    m_wasOpen = false;
    m_nextTry = {};
}

bool SoundDevice::open() {
    if (isOpen() || !m_allowed || clock().steady() < m_nextTry) return isOpen();
    m_nextTry = clock().steady() + std::chrono::seconds(10);
    m_device = alcOpenDevice(nullptr);
    if (m_device) m_context = alcCreateContext(m_device, nullptr);
    if (m_context && alcMakeContextCurrent(m_context) && makeSources()) return m_wasOpen = true;
    close();
    m_allowed = m_wasOpen;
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

bool SoundDevice::isLost() const {
    ALCint connected = ALC_TRUE;
    if (isOpen()) alcGetIntegerv(m_device, ALC_CONNECTED, 1, &connected);
    return !connected;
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
}

}  // namespace engine
