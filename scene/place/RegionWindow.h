#pragma once

#include "scene/place/Preload.h"
#include "scene/place/RegionLoader.h"

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// The 7 x 7 regions around the focus, as far as they are loaded: even fully zoomed out, the view does not reach beyond them.
/// Those that were left by one step stay, for who walks to and fro over a border. The 5 x 5 around the focus are the process
/// area. Main thread only.
class RegionWindow {
public:
    static constexpr int kKeptReach = 4, kReach = 3, kProcessReach = 2;  ///< in regions, to each side
    static constexpr int kTreeReach = 1;  ///< of what moves; buildings stand as far as the view reaches

    RegionLoader& Loader() { return m_loader; }

    void Open(std::string_view folder);  ///< nothing is loaded before the first focus
    void Close();

    bool WouldFree(RegionIndex focus) const;  ///< some regions: whoever holds their buildings lets go first
    void MoveFocus(RegionIndex focus);
    std::optional<RegionIndex> Focus() const { return m_focus; }

    void SetBuildingReach(RegionIndex reach) { m_buildingReach = reach; }  ///< columns and rows, to each side
    RegionIndex BuildingReach() const { return m_buildingReach; }
    bool HasBuildingsInTree(RegionIndex index) const;
    std::vector<KScenePlaceRegionC*> RegionsInTree() const;  ///< row after row, those that are loaded

    /// Takes over what the loader has read. After a far jump it waits for the process area, 30 seconds at most. True: the
    /// buildings of one of the regions belong into the tree.
    bool TakeLoaded();

    std::span<const RegionLoader::Region> Loaded() const { return m_loaded; }  ///< in the order of their coming
    std::span<const RegionIndex> Waiting() const { return m_waiting; }         ///< in the order in which they are read
    KScenePlaceRegionC* GetLoadedRegion(RegionIndex index) const;

    std::span<KScenePlaceRegionC* const> ProcessArea() const { return m_area; }  ///< row after row; null: not loaded
    KScenePlaceRegionC* InProcessArea(RegionIndex index) const;

    const Preload& Ahead() const { return m_preload; }

private:
    static constexpr int kAreaWidth = 2 * kProcessReach + 1;

    struct Highlight {
        RegionIndex region;
        size_t building;
    };

    std::optional<size_t> SlotOf(RegionIndex index) const;
    void SetRegionsToLoad();
    void ChangeProcessArea();
    void ARegionLoaded(RegionLoader::Region region);
    void MarkHighlight(bool on);

    std::string m_folder;
    std::optional<RegionIndex> m_focus;
    bool m_firstRegionsPending = false;
    RegionIndex m_buildingReach{kTreeReach, kTreeReach};

    std::vector<RegionLoader::Region> m_loaded;
    std::vector<RegionIndex> m_waiting;
    std::array<KScenePlaceRegionC*, kAreaWidth * kAreaWidth> m_area{};

    std::function<void(RegionIndex)> m_onLoaded;
    std::optional<Highlight> m_highlight;
    Preload m_preload;

    RegionLoader m_loader;

    // Nothing calls these yet.
public:
    void SetRegionLoadedCallback(std::function<void(RegionIndex)> callback) { m_onLoaded = std::move(callback); }
    /// Marks one building of the map, by its number in its region, also whenever that is loaded again.
    void SetHightLightSpecialObject(RegionIndex region, size_t building);
    void UnsetHightLightSpecialObject();
};
