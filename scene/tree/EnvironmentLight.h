// Nothing calls these yet.

#pragma once

#include <array>
#include <cstdint>

struct KLColor {
    uint16_t r = 0, g = 0, b = 0;
};

/// From the one colour to the other as `share` goes from 0 to 1, as 0xAARRGGBB; black beyond that.
uint32_t ChaZhiColor(KLColor from, KLColor to, float share);

/// The colour of the daylight.
class EnvironmentLight {
public:
    uint32_t GetEnvironmentLight(int minuteOfDay) const;  ///< black outside the day
    void SetLight(int which, KLColor colour);             ///< one of the seven

private:
    std::array<KLColor, 7> m_colours = {
        {{24, 24, 24}, {24, 24, 40}, {56, 56, 59}, {64, 64, 64}, {88, 88, 88}, {56, 48, 40}, {48, 42, 40}}};
};
