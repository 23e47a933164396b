#pragma once

#include <cstdint>
#include <memory>
#include <sndfile.h>
#include <string>
#include <vector>

namespace engine {

/// Reads a sound file piece by piece as 16-bit samples of one or two channels.
class SoundFile {
public:
    /// Null when the file is missing or no sound.
    static std::unique_ptr<SoundFile> open(const std::string& path);

    int channels() const { return m_info.channels > 1 ? 2 : 1; }
    int rate() const { return m_info.samplerate; }  ///< samples a second of each channel
    double duration() const { return static_cast<double>(m_info.frames) / m_info.samplerate; }

    std::vector<int16_t> read(int frames);  ///< fewer at the end; a frame has one sample of each channel
    bool rewind();

private:
    std::unique_ptr<SNDFILE, decltype(&sf_close)> m_file{nullptr, sf_close};
    SF_INFO m_info{};
    std::vector<float> m_samples;
};

}  // namespace engine
