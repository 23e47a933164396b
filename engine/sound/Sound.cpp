#include "engine/sound/Sound.h"

#include "engine/io/Files.h"
#include "engine/io/Log.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundFile.h"

#include <AL/alext.h>
#include <algorithm>
#include <cmath>
#include <numbers>
#include <tuple>

namespace engine {

static constexpr size_t kMostSamples = 32 << 20;  // of an effect: six minutes in stereo
static constexpr int kPiece = 1 << 16;
static constexpr int kVoiceBits = 5;  // the lower bits of a voice are its slot, the rest counts up
static_assert(SoundDevice::kVoices == 1 << kVoiceBits);

static bool g_recording = false;
static std::vector<std::string> g_recorded;

void recordSounds(bool on) {
    g_recording = on;
    if (on) g_recorded.clear();
}

const std::vector<std::string>& recordedSounds() { return g_recorded; }

static void record(std::string_view name) {
    if (g_recording) g_recorded.emplace_back(name);
}

static float volumeOf(float value) { return value > 0 ? std::min(value, 1.f) : 0; }  // not a number: 0
static float pitchOf(float value) { return value > 0.01f ? std::min(value, 100.f) : 0.01f; }

static void fillBuffer(ALuint buffer, const std::vector<int16_t>& samples, const SoundFile& file) {
    alBufferData(buffer, file.channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(int16_t)), file.rate());
}

/// The music goes on at the device that is opened next, and sounds are decoded for it when they are played again.
void closeDevice() {
    music().forgetDevice();
    effects().forgetDevice();
    soundDevice().close();
}

bool Sound::init(std::string_view name, const std::string& path) {
    m_name = name;
    m_path = path;
    return decode();
}

bool Sound::decode() {
    const auto file = SoundFile::open(m_path);
    if (!file) return false;
    std::vector<int16_t> samples;
    for (auto piece = file->read(kPiece); !piece.empty(); piece = file->read(kPiece)) {
        samples.insert(samples.end(), piece.begin(), piece.end());
        if (samples.size() > kMostSamples) return false;
    }
    if (samples.empty()) return false;
    m_seconds = static_cast<double>(samples.size()) / file->channels() / file->rate();
    if (!soundDevice().open()) return true;
    alGenBuffers(1, &m_buffer);
    fillBuffer(m_buffer, samples, *file);
    return true;
}

Sound::~Sound() { effects().forget(*this); }

// --- Effects ----------------------------------------------------------------------------------------------------------

Effects& effects() {
    static Effects instance;
    return instance;
}

Sound* Effects::load(std::string_view file) {
    const auto path = findFile(file);
    if (path.empty()) return nullptr;
    if (const auto known = m_sounds.find(path); known != m_sounds.end()) return known->second;
    auto* sound = make<Sound>(file, path);
    if (sound)
        m_sounds[path] = sound;
    else
        log(LogLevel::Warning, "sound", "cannot decode " + path);
    return sound;
}

Voice Effects::play(Sound* sound, const PlayOptions& options) {
    if (!sound) return 0;
    record(sound->name());
    if (!sound->m_buffer && soundDevice().open()) sound->decode();
    Slot* slot = slotForNewVoice();
    if (!slot) return 0;
    silence(*slot);

    if (static_cast<Voice>(++m_played << kVoiceBits) == 0) ++m_played;  // counted round: a voice is never 0
    const auto number = static_cast<Voice>(slot - m_slots.data());
    *slot = {
        .voice = static_cast<Voice>(m_played << kVoiceBits) | number,
        .order = m_played,
        .sound = sound,
        .options = {options.loop, pitchOf(options.pitch), std::clamp(options.pan, -1.f, 1.f), volumeOf(options.gain)},
        .left = sound->m_seconds,
        .since = clock().steady()};
    start(*slot);
    return slot->voice;
}

/// A free slot, the one used longest ago: the device may still be playing the last moment of the others. Else that of the
/// oldest voice that does not loop, else null.
Effects::Slot* Effects::slotForNewVoice() {
    for (auto& slot : m_slots) settle(slot);
    const auto rank = [](const Slot& slot) {
        return std::tuple(slot.voice != 0, slot.voice && slot.options.loop, slot.order);
    };
    const auto best = std::ranges::min_element(m_slots, {}, rank);
    return best->voice && best->options.loop ? nullptr : &*best;
}

Effects::Slot* Effects::find(Voice voice) {
    auto& slot = m_slots[voice % m_slots.size()];
    settle(slot);
    return voice && slot.voice == voice ? &slot : nullptr;
}

/// Brings a slot up to the present; a voice whose time is over is stale from here on.
void Effects::settle(Slot& slot) {
    if (!slot.voice) return;
    const auto now = clock().steady();
    const std::chrono::duration<double> passed = now - slot.since;
    if (!slot.paused && !m_suspended) slot.left -= passed.count() * slot.options.pitch;
    slot.since = now;
    if (slot.left < 1e-6 && !slot.options.loop) slot.voice = 0;  // less than a sample: the sums are not exact
}

bool Effects::stop(Voice voice) {
    Slot* slot = find(voice);
    if (slot) silence(*slot);
    return slot;
}

void Effects::stopAll() {
    for (auto& slot : m_slots) silence(slot);
}

void Effects::setVolume(float volume) {
    m_volume = volumeOf(volume);
    for (const auto& slot : m_slots) applyGain(slot);
}

void Effects::suspend() { hold(true); }
void Effects::resume() { hold(false); }

void Effects::hold(bool suspended) {
    for (auto& slot : m_slots) settle(slot);
    m_suspended = suspended;
    for (const auto& slot : m_slots) applyMotion(slot);
}

void Effects::forget(const Sound& sound) {
    for (auto& slot : m_slots)
        if (slot.sound == &sound) silence(slot);
    if (sound.m_buffer) alDeleteBuffers(1, &sound.m_buffer);
    std::erase_if(m_sounds, [&](const auto& known) { return known.second == &sound; });
}

void Effects::forgetDevice() {
    stopAll();
    for (const auto& [path, sound] : m_sounds) {
        if (sound->m_buffer) alDeleteBuffers(1, &sound->m_buffer);
        sound->m_buffer = 0;
    }
}

// What a slot says, told to the device.

ALuint Effects::sourceOf(const Slot& slot) const {
    return soundDevice().voiceSource(static_cast<size_t>(&slot - m_slots.data()));
}

void Effects::start(const Slot& slot) const {
    if (!slot.sound->m_buffer) return;
    const ALuint source = sourceOf(slot);
    const float pan = slot.options.pan;
    alSourcei(source, AL_BUFFER, static_cast<ALint>(slot.sound->m_buffer));
    alSourcei(source, AL_LOOPING, slot.options.loop);
    alSourcef(source, AL_PITCH, slot.options.pitch);
    // One channel sounds from a place around the listener; two are turned, from 30 degrees on either side.
    alSource3f(source, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
    const float turn = -pan * std::numbers::pi_v<float> / 3, side = std::numbers::pi_v<float> / 6;
    alSourcefv(source, AL_STEREO_ANGLES, std::array{turn + side, turn - side}.data());
    applyGain(slot);
    applyMotion(slot);
}

void Effects::applyGain(const Slot& slot) const {
    if (slot.voice && slot.sound->m_buffer) alSourcef(sourceOf(slot), AL_GAIN, slot.options.gain * m_volume);
}

void Effects::applyMotion(const Slot& slot) const {
    if (!slot.voice || !slot.sound->m_buffer) return;
    const ALuint source = sourceOf(slot);
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (slot.paused || m_suspended)
        alSourcePause(source);
    else if (state == AL_INITIAL || state == AL_PAUSED)  // one that runs would begin again
        alSourcePlay(source);
}

void Effects::silence(Slot& slot) {
    if (slot.sound && slot.sound->m_buffer) {
        alSourceRewind(sourceOf(slot));
        alSourcei(sourceOf(slot), AL_BUFFER, 0);  // a buffer in use cannot be deleted
    }
    slot = {.order = slot.order};
}

// --- Music ------------------------------------------------------------------------------------------------------------

Music& music() {
    static Music instance;
    return instance;
}

Music::Music() = default;
Music::~Music() = default;

bool Music::play(std::string_view file, bool loop) {
    stop();
    record(file);
    const auto path = findFile(file);
    if (!path.empty()) m_file = SoundFile::open(path);
    if (!m_file) {
        log(LogLevel::Warning, "sound", "cannot play " + std::string(file));
        return false;
    }
    m_loop = loop;
    m_started = clock().steady();
    return playing();
}

void Music::stop() {
    m_file.reset();
    forgetDevice();
}

void Music::forgetDevice() {
    if (m_buffers.empty()) return;
    const ALuint source = soundDevice().musicSource();
    alSourceRewind(source);
    alSourcei(source, AL_BUFFER, 0);
    alDeleteBuffers(static_cast<ALsizei>(m_buffers.size()), m_buffers.data());
    m_buffers.clear();
}

bool Music::playing() {
    update();
    return m_file != nullptr;
}

void Music::setVolume(float volume) {
    m_volume = volumeOf(volume);
    if (soundDevice().isOpen()) alSourcef(soundDevice().musicSource(), AL_GAIN, m_volume);
}

void Music::update() {
    if (soundDevice().isLost()) closeDevice();
    if (!m_file) return;
    if (soundDevice().open())
        stream();
    else if (!m_loop && clock().steady() - m_started >= std::chrono::duration<double>(m_file->duration()))
        stop();
}

void Music::begin() {
    m_buffers.resize(6);
    alGenBuffers(static_cast<ALsizei>(m_buffers.size()), m_buffers.data());
    for (const ALuint buffer : m_buffers) queue(buffer);
    setVolume(m_volume);
}

/// Decodes the next piece into a buffer and queues it; nothing at the end.
void Music::queue(ALuint buffer) {
    const int frames = m_file->rate() / 4;
    auto samples = m_file->read(frames);
    if (samples.empty() && m_loop && m_file->rewind()) samples = m_file->read(frames);
    if (samples.empty()) return;
    fillBuffer(buffer, samples, *m_file);
    alSourceQueueBuffers(soundDevice().musicSource(), 1, &buffer);
}

void Music::stream() {
    if (m_buffers.empty()) begin();
    const ALuint source = soundDevice().musicSource();
    ALint played = 0, queued = 0, state = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; played--) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source, 1, &buffer);
        queue(buffer);
    }
    alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (queued == 0)
        stop();
    else if (state != AL_PLAYING)  // at the start, and when the frames came too slowly
        alSourcePlay(source);
}

// --- Start and end ----------------------------------------------------------------------------------------------------

void initSound(bool silent) {
    closeSound();
    soundDevice().allow(!silent);
}

void closeSound() {
    music().stop();
    closeDevice();
    effects().resume();
    soundDevice().allow(false);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool Effects::playing(Voice voice) { return find(voice) != nullptr; }

bool Effects::pause(Voice voice, bool paused) {
    Slot* slot = find(voice);
    if (!slot) return false;
    slot->paused = paused;
    applyMotion(*slot);
    return true;
}

bool Effects::setGain(Voice voice, float gain) {
    Slot* slot = find(voice);
    if (!slot) return false;
    slot->options.gain = volumeOf(gain);
    applyGain(*slot);
    return true;
}

bool Effects::setPitch(Voice voice, float pitch) {
    Slot* slot = find(voice);
    if (!slot) return false;
    slot->options.pitch = pitchOf(pitch);
    if (slot->sound->m_buffer) alSourcef(sourceOf(*slot), AL_PITCH, slot->options.pitch);
    return true;
}

}  // namespace engine
