#include "game/hud/Statistics.h"

#include "core/ports/PlacePort.h"
#include "core/ports/ServerPort.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Platform.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <cmath>

static constexpr engine::Seconds kBatteryInterval{10}, kTextInterval{1};

Statistics::Statistics()
    : m_label(ZqLegacyBitmapText::CreateLabel("FPS 0 | Pin -- | 0 ms", 14, {}, engine::Align::Left)) {
    m_label->setName("statistics");
    m_label->setAnchor({0, 1});
    m_label->setColor({24, 233, 100});
}

Statistics::~Statistics() = default;

/// While the world is not shown it also tells whether the server is connected.
static std::string LatencyText() {
    const std::string latency = std::to_string(g_SubWorldSet.m_dwLatency);
    return latency + (g_pPlace->IsPainting() ? " ms" : g_pServer->IsConnected() ? " 1" : " 0");
}

void Statistics::Update(engine::Seconds dt) {
    if (dt.count() > 0.0001f) m_rate = m_rate > 0 ? std::lerp(m_rate, 1 / dt.count(), 0.1f) : 1 / dt.count();
    if ((m_untilBattery -= dt).count() <= 0) {
        m_battery = engine::platform.batteryPercent();
        m_untilBattery = kBatteryInterval;
    }
    if ((m_untilText -= dt).count() > 0) return;

    m_untilText = kTextInterval;
    if (!g_pPlace->IsPainting()) m_label->setVisible(true);
    const std::string battery = m_battery < 0 ? "--" : std::to_string(m_battery) + "%";
    m_label->setText("FPS " + std::to_string(std::lround(m_rate)) + " | Pin " + battery + " | " + LatencyText());
}
