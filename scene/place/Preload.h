#pragma once

#include "scene/place/KScenePlaceRegionC.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

/// Lists the pictures of the buildings that lie two regions ahead of a walk. Nothing reads the list yet.
class Preload {
public:
    static constexpr size_t kMostEntries = 1024;

    struct Entry {
        SpriteName sprite;
        int frame = 0;
    };

    Preload() { m_table.reserve(kMostEntries); }

    void Moved(RegionIndex from, RegionIndex to);  ///< only a step to a neighbour has a direction
    void PreLoadProcess(std::span<const std::unique_ptr<KScenePlaceRegionC>> loaded);  ///< once for each such step
    std::span<const Entry> Table() const { return m_table; }

private:
    bool LiesAhead(RegionIndex index) const;

    RegionIndex m_focus;
    std::optional<RegionIndex> m_step;
    std::vector<Entry> m_table;
};
