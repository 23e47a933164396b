#include "scene/place/Preload.h"

void Preload::Moved(RegionIndex from, RegionIndex to) {
    m_focus = to;
    m_step = from.StepsTo(to) == 1 ? std::optional(to - from) : std::nullopt;
}

/// The second ring, where it touches the next region in the walk's direction: three regions, or five round a corner.
bool Preload::LiesAhead(RegionIndex index) const {
    return m_focus.StepsTo(index) == 2 && (m_focus + *m_step).StepsTo(index) == 1;
}

void Preload::PreLoadProcess(std::span<const std::unique_ptr<KScenePlaceRegionC>> loaded) {
    if (!m_step) return;
    m_table.clear();
    for (const auto& region : loaded) {
        if (!LiesAhead(region->GetRegionIndex())) continue;
        for (const KBuildinObj& building : region->buildings.all)
            if (m_table.size() < kMostEntries) m_table.push_back({building.sprite, building.frame});
    }
    m_step.reset();
}
