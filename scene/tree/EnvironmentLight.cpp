// Nothing calls these yet.

#include "scene/tree/EnvironmentLight.h"

#include <cstdlib>

constexpr uint32_t kBlack = 0xFF000000;

uint32_t ChaZhiColor(KLColor from, KLColor to, float share) {
    // Written as a negation so that a NaN, which fails both comparisons, also gives black.
    if (!(share >= 0 && share <= 1)) return kBlack;
    const auto blend = [share](float a, float b) { return static_cast<uint32_t>(a * (1 - share) + b * share); };
    return kBlack | blend(from.r, to.r) << 16 | blend(from.g, to.g) << 8 | blend(from.b, to.b);
}

uint32_t EnvironmentLight::GetEnvironmentLight(int minuteOfDay) const {
    constexpr int kDay = 1440, kSpan = 120;
    constexpr int kColourAt[] = {0, 0, 1, 1, 2, 3, 4, 4, 3, 5, 6, 0, 0, 0};  // 23:00, 1:00, 3:00 and so on
    if (minuteOfDay < 0 || minuteOfDay >= kDay) return kBlack;
    // The table begins at 23:00, hence the shift by an hour. 8:00 is minute 480: 540 gives span 4
    // and minute 60, so halfway from colour 2 to colour 3. The last minute, 1439, gives span 12,
    // and `span + 1` is then the table's last entry.
    const auto [span, minute] = std::div(minuteOfDay + kSpan / 2, kSpan);
    const int from = kColourAt[span], to = kColourAt[span + 1];
    return ChaZhiColor(m_colours[from], m_colours[to], from == to ? 0 : static_cast<float>(minute) / kSpan);
}

void EnvironmentLight::SetLight(int which, KLColor colour) {
    if (which >= 0 && which < std::ssize(m_colours)) m_colours[which] = colour;
}
