#pragma once

#include "engine/app/Clock.h"
#include "engine/node/Object.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class SoundFile;

/// A decoded sound. Letting go of it stops its voices, so whoever plays it holds a `Ref`.
class Sound : public Object {
public:
    Sound() : Object(Counted::No) {}  ///< like a texture, it is kept for the next time
    ~Sound() override;
    bool init(std::string_view name, const std::string& path);

    const std::string& name() const { return m_name; }  ///< as it was asked for
    double seconds() const { return m_seconds; }        ///< at pitch 1

private:
    friend class Effects;
    bool decode();

    std::string m_name, m_path;
    double m_seconds = 0;
    unsigned m_buffer = 0;  // of the sound device, 0 without one
};

/// One sound being played. It is stale as soon as that sound has ended, and never comes to mean another.
using Voice = uint32_t;

struct PlayOptions {
    bool loop = false;
    float pitch = 1;  ///< factor on the speed
    float pan = 0;    ///< -1 left, 1 right
    float gain = 1;   ///< 0 to 1
};

/// Short sounds, up to 32 at once; when all voices are busy, the oldest that does not loop gives way.
class Effects {
public:
    Sound* load(std::string_view file);  ///< decodes once, as long as somebody holds the sound; null when it cannot

    Voice play(Sound* sound, const PlayOptions& options = {});  ///< 0 when it cannot
    bool stop(Voice voice);                                     ///< false, and without effect, when the voice is stale
    void stopAll();
    void setVolume(float volume);  ///< of all effects, 0 to 1
    void suspend();                ///< holds all voices, also those that begin meanwhile
    void resume();

private:
    friend class Sound;
    friend void closeDevice();

    // Voices end by the engine's clock, with and without a device, so that both behave alike.
    struct Slot {
        Voice voice = 0;  // 0: free
        uint64_t order = 0;
        const Sound* sound = nullptr;  // stays when the voice has ended: the device may still be a moment behind
        PlayOptions options;
        bool paused = false;
        double left = 0;  // seconds at pitch 1 that were still to come at `since`
        Clock::Steady since;
    };

    Slot* find(Voice voice);
    Slot* slotForNewVoice();
    void settle(Slot& slot);
    void silence(Slot& slot);
    void hold(bool suspended);
    void forget(const Sound& sound);
    void forgetDevice();

    unsigned sourceOf(const Slot& slot) const;
    void start(const Slot& slot) const;
    void applyGain(const Slot& slot) const;
    void applyMotion(const Slot& slot) const;

    std::array<Slot, 32> m_slots;
    uint64_t m_played = 0;
    float m_volume = 1;
    bool m_suspended = false;
    std::unordered_map<std::string, Sound*> m_sounds;  // by full path; each takes itself out

    // Nothing calls these yet.
public:
    // These too answer false, and have no effect, when the voice is stale.
    bool pause(Voice voice, bool paused = true);
    bool setGain(Voice voice, float gain);
    bool setPitch(Voice voice, float pitch);
    bool playing(Voice voice);  ///< a paused voice counts
};
Effects& effects();

/// One long track, decoded while it plays.
class Music {
public:
    Music();
    ~Music();

    bool play(std::string_view file, bool loop = false);  ///< in place of the one before; false when it cannot
    void stop();
    bool playing();                ///< turns false by itself at the end
    void setVolume(float volume);  ///< 0 to 1

    void update();  ///< decodes what comes next; the frame loop calls it

private:
    friend void closeDevice();
    void begin();
    void queue(unsigned buffer);
    void stream();
    void forgetDevice();

    std::unique_ptr<SoundFile> m_file;  // null: nothing plays
    bool m_loop = false;
    float m_volume = 1;
    Clock::Steady m_started;
    std::vector<unsigned> m_buffers;  // of the sound device, a quarter of a second each
};
Music& music();

/// Called by the program's start and end. The device is opened when the first sound is needed; `silent` never opens one,
/// and without a device everything works in silence. So it does before `initSound` and after `closeSound`.
void initSound(bool silent);
void closeSound();

/// For tests: the names of effects and music asked for, in order. Switching it on forgets the earlier ones.
void recordSounds(bool on);
const std::vector<std::string>& recordedSounds();

}  // namespace engine
