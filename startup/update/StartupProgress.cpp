#include "startup/update/StartupProgress.h"

#include <algorithm>
#include <array>
#include <cmath>

/// Where each stage's band begins, in percent; the last number ends the last band.
static constexpr std::array<float, 7> kBands{0, 15, 85, 90, 97, 98, 99};

void ZqStartupProgress::beginStage(Stage stage, int items) {
    std::lock_guard lock(m_lock);
    if (stage < m_stage) return;
    m_stage = stage;
    m_total = std::max(items, 0);
    m_done = 0;
    m_itemActive = false;
}

void ZqStartupProgress::beginItem(Stage stage) {
    std::lock_guard lock(m_lock);
    if (stage == m_stage && m_done < m_total) m_itemActive = true;
}

void ZqStartupProgress::completeItem(Stage stage) {
    std::lock_guard lock(m_lock);
    if (stage != m_stage) return;
    m_done = std::min(m_done + 1, m_total);
    m_itemActive = false;
}

void ZqStartupProgress::finish() {
    std::lock_guard lock(m_lock);
    m_stage = Stage::Done;
    m_lastPercent = 100;
    m_itemActive = false;
}

float ZqStartupProgress::GetPercentDownload(float filePercent) {
    std::lock_guard lock(m_lock);
    if (m_stage == Stage::Done) return 100;
    auto done = static_cast<float>(m_done);
    if (m_itemActive && std::isfinite(filePercent)) done += std::clamp(filePercent, 0.f, 99.f) * 0.01f;
    const float share = m_total < 1 ? 1 : std::min(done / static_cast<float>(m_total), 1.f);

    const auto band = static_cast<size_t>(m_stage);
    const float percent = kBands[band] + (kBands[band + 1] - kBands[band]) * share;
    m_lastPercent = std::max(m_lastPercent, std::min(percent, 99.f));
    return m_lastPercent;
}
