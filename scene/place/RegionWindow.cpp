#include "scene/place/RegionWindow.h"

#include <algorithm>

namespace {

constexpr int kWindowWidth = 2 * RegionWindow::kReach + 1;
constexpr int kFarJump = 4;  // regions
constexpr std::chrono::seconds kLongestWait(30);

/// The places of the window, counted row after row, in the order of their loading: a spiral out of the middle.
constexpr int m_PRIIdxTable[kWindowWidth * kWindowWidth] = {
    24, 31, 30, 23, 16, 17, 18, 25, 32, 39, 38, 37, 36, 29, 22, 15, 8, 9, 10, 11, 12, 19, 26, 33, 40,
    47, 46, 45, 44, 43, 42, 35, 28, 21, 14, 7,  0,  1,  2,  3,  4,  5, 6, 13, 20, 27, 34, 41, 48};

bool IsLeftBehind(const KScenePlaceRegionC& region, RegionIndex focus) {
    return focus.StepsTo(region.GetRegionIndex()) > RegionWindow::kKeptReach;
}

}  // namespace

void RegionWindow::Open(std::string_view folder) {
    Close();
    m_folder = folder;
}

void RegionWindow::Close() {
    m_loader.Cancel();
    m_focus.reset();
    m_firstRegionsPending = false;
    m_area = {};
    m_loaded.clear();
    m_waiting.clear();
    m_highlight.reset();
}

// --- Following the focus ------------------------------------------------------------------------------------------------------

bool RegionWindow::WouldFree(RegionIndex focus) const {
    return std::ranges::any_of(m_loaded, [&](const auto& region) { return IsLeftBehind(*region, focus); });
}

void RegionWindow::MoveFocus(RegionIndex focus) {
    if (!m_focus || m_focus->StepsTo(focus) >= kFarJump) m_firstRegionsPending = true;
    m_preload.Moved(m_focus.value_or(focus), focus);
    m_focus = focus;
    SetRegionsToLoad();
    ChangeProcessArea();
}

void RegionWindow::SetRegionsToLoad() {
    std::erase_if(m_loaded, [&](const auto& region) { return IsLeftBehind(*region, *m_focus); });
    std::erase_if(m_waiting, [&](RegionIndex index) { return m_focus->StepsTo(index) > kReach; });

    for (const int place : m_PRIIdxTable) {
        const RegionIndex index = *m_focus + RegionIndex{place % kWindowWidth - kReach, place / kWindowWidth - kReach};
        if (!GetLoadedRegion(index) && std::ranges::count(m_waiting, index) == 0) m_waiting.push_back(index);
    }
    m_loader.Request(m_folder, m_waiting);
}

void RegionWindow::ChangeProcessArea() {
    m_area = {};
    for (const auto& region : m_loaded)
        if (const auto slot = SlotOf(region->GetRegionIndex())) m_area[*slot] = region.get();
}

// --- What the loader brings -----------------------------------------------------------------------------------------------------

bool RegionWindow::TakeLoaded() {
    using Clock = std::chrono::steady_clock;
    const auto deadline = m_firstRegionsPending ? Clock::now() + kLongestWait : Clock::time_point();
    bool reachesTree = false;
    while (auto region = m_loader.Take(m_firstRegionsPending ? deadline : Clock::time_point())) {
        reachesTree |= HasBuildingsInTree(region->GetRegionIndex());
        ARegionLoaded(std::move(region));
    }
    if (m_waiting.empty()) m_preload.PreLoadProcess(m_loaded);
    return reachesTree;
}

void RegionWindow::ARegionLoaded(RegionLoader::Region region) {
    const RegionIndex index = region->GetRegionIndex();
    for (const auto& other : m_loaded) {
        region->SetNestRegion(*other);
        other->SetNestRegion(*region);
    }
    if (const auto slot = SlotOf(index)) m_area[*slot] = region.get();
    m_loaded.push_back(std::move(region));
    std::erase(m_waiting, index);

    if (std::ranges::count(m_area, nullptr) == 0) m_firstRegionsPending = false;
    MarkHighlight(true);
    if (m_onLoaded) m_onLoaded(index);
}

// --- Finding regions --------------------------------------------------------------------------------------------------------------

std::optional<size_t> RegionWindow::SlotOf(RegionIndex index) const {
    if (!m_focus || m_focus->StepsTo(index) > kProcessReach) return {};
    const RegionIndex step = index - *m_focus;
    return (step.y + kProcessReach) * kAreaWidth + step.x + kProcessReach;
}

KScenePlaceRegionC* RegionWindow::InProcessArea(RegionIndex index) const {
    const auto slot = SlotOf(index);
    return slot ? m_area[*slot] : nullptr;
}

bool RegionWindow::HasBuildingsInTree(RegionIndex index) const {
    const RegionIndex step = index - *m_focus;
    return std::abs(step.x) <= m_buildingReach.x && std::abs(step.y) <= m_buildingReach.y;
}

std::vector<KScenePlaceRegionC*> RegionWindow::RegionsInTree() const {
    std::vector<KScenePlaceRegionC*> regions;
    for (int y = -m_buildingReach.y; y <= m_buildingReach.y; y++)
        for (int x = -m_buildingReach.x; x <= m_buildingReach.x; x++)
            if (auto* region = GetLoadedRegion(*m_focus + RegionIndex{x, y})) regions.push_back(region);
    return regions;
}

KScenePlaceRegionC* RegionWindow::GetLoadedRegion(RegionIndex index) const {
    const auto found = std::ranges::find(m_loaded, index, &KScenePlaceRegionC::GetRegionIndex);
    return found == m_loaded.end() ? nullptr : found->get();
}

// --- The highlighted building -------------------------------------------------------------------------------------------------------

void RegionWindow::MarkHighlight(bool on) {
    KScenePlaceRegionC* region = m_highlight ? GetLoadedRegion(m_highlight->region) : nullptr;
    if (!region || m_highlight->building >= region->buildings.all.size()) return;
    uint32_t& flags = region->buildings.all[m_highlight->building].flags;
    flags = on ? flags | KBuildinObj::kHighlighted : flags & ~KBuildinObj::kHighlighted;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void RegionWindow::SetHightLightSpecialObject(RegionIndex region, size_t building) {
    MarkHighlight(false);
    m_highlight = {region, building};
    MarkHighlight(true);
}

void RegionWindow::UnsetHightLightSpecialObject() {
    MarkHighlight(false);
    m_highlight.reset();
}
