#include "engine/sound/SoundFile.h"

#include <algorithm>

namespace engine {

std::unique_ptr<SoundFile> SoundFile::open(const std::string& path) {
    auto sound = std::make_unique<SoundFile>();
    sound->m_file.reset(sf_open(path.c_str(), SFM_READ, &sound->m_info));
    const auto& info = sound->m_info;
    const bool usable = info.samplerate > 0 && info.samplerate <= 384000 && info.channels > 0 && info.channels <= 8;
    return sound->m_file && usable ? std::move(sound) : nullptr;
}

/// Loud recordings reach beyond 1, where a plain conversion would wrap around.
static int16_t toSample(float value) {
    return static_cast<int16_t>(value > -1 ? std::min(value * 32768.f, 32767.f) : -32768.f);
}

std::vector<int16_t> SoundFile::read(int frames) {
    const auto inFile = static_cast<size_t>(m_info.channels), kept = static_cast<size_t>(channels());
    m_samples.resize(static_cast<size_t>(frames) * inFile);
    const auto count =
        static_cast<size_t>(std::max<sf_count_t>(0, sf_readf_float(m_file.get(), m_samples.data(), frames)));
    std::vector<int16_t> result(count * kept);
    for (size_t frame = 0; frame < count; frame++)
        for (size_t i = 0; i < kept; i++) result[frame * kept + i] = toSample(m_samples[frame * inFile + i]);
    return result;
}

bool SoundFile::rewind() { return sf_seek(m_file.get(), 0, SEEK_SET) == 0; }

}  // namespace engine
