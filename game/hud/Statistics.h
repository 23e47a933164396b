#pragma once

#include "engine/node/Object.h"
#include "engine/node/Types.h"

class LegacyBitmapLabel;

/// The line that tells frame rate, battery and latency. It changes once a second.
class Statistics {
public:
    Statistics();
    ~Statistics();

    LegacyBitmapLabel& label() const { return *m_label; }  ///< for the HUD to place; it hangs by its upper left corner
    void Update(engine::Seconds dt);                       ///< in each frame

private:
    engine::Ref<LegacyBitmapLabel> m_label;
    float m_rate = 0;  ///< frames a second, smoothed
    int m_battery = -1;
    engine::Seconds m_untilBattery{}, m_untilText{};
};
