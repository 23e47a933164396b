/*
 * Keeps the open map around a focus and paints it. OpenPlace reads the map's settings and points
 * the region window at its folder, which works only once Initialize has started the loader.
 * SetFocusPosition then moves the view and, when the focus enters another region, the window of
 * loaded regions; Breathe takes over what the loader has read. Paint draws background, ground,
 * sorted objects and clouds in that order, and uses quiet frames to prepare textures ahead. The
 * objects refer to the tree and the tree to buildings in the regions, so these are cleared before
 * regions are freed.
 */
#include "scene/place/KScenePlaceC.h"

#include "base/DisplaySettings.h"
#include "base/common/KTimer.h"
#include "base/file/Path.h"
#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/ports/GameWorldPort.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "engine/app/Memory.h"
#include "engine/draw/Texture.h"
#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/ImageStore.h"
#include "scene/draw/WorldView.h"
#include "scene/place/Backgrounds.h"
#include "scene/place/KScenePlaceMapC.h"
#include "scene/place/MapCells.h"
#include "scene/place/PlaceObjects.h"
#include "scene/place/RegionWindow.h"

#include <algorithm>

KScenePlaceC g_ScenePlace;
static const FreshAtStart l_fresh(g_ScenePlace);

// Members are built in the order of their declaration in the class, whatever the order here. The
// tree and the regions must stay declared before the objects, which are given references to both.
// Destruction runs the other way, so the objects go first.
KScenePlaceC::KScenePlaceC()
    : m_regions(std::make_unique<RegionWindow>()),
      m_tree(std::make_unique<KIpoTree>()),
      m_objects(std::make_unique<PlaceObjects>(*m_tree, *m_regions)),
      m_cells(std::make_unique<MapCells>()),
      m_backgrounds(std::make_unique<Backgrounds>()),
      m_minimap(std::make_unique<KScenePlaceMapC>()) {}

KScenePlaceC::~KScenePlaceC() = default;

// --- Start-up and maps ----------------------------------------------------------------------------------------------------------

bool KScenePlaceC::Initialize() {
    m_regions->Loader().Start();
    return true;
}

void KScenePlaceC::Terminate() {
    // A second call, or one without Initialize, does nothing.
    if (!m_regions->Loader().IsRunning()) return;
    ClosePlace();
    m_regions->Loader().Stop();
    *m_cells = {};
    engine::textures().dropUnused();
}

/// With its last column and row. Nothing when it is missing or cannot be that of a map.
static std::optional<tagRECT> ReadMapRect(const KIniFile& settings) {
    constexpr int64_t kMostRegions = 65536;
    tagRECT rect;
    if (!settings.GetRect("MAIN", "rect", rect)) return {};
    // Both edges belong to the map: columns 100 to 103 make a width of 4.
    const int64_t width = rect.right - rect.left + 1, height = rect.bottom - rect.top + 1;
    // Dividing the limit avoids multiplying two large sides. At a height of 256 the width may be
    // 256 at most.
    return width > 0 && height > 0 && width <= kMostRegions / height ? std::optional(rect) : std::nullopt;
}

void KScenePlaceC::OpenPlace(int mapId) {
    constexpr size_t kLongestName = 127, kLongestType = 31;
    KIniFile list, settings;
    // Until both files are read and a name is found nothing has been changed, so a failed call
    // leaves the former map as it was.
    if (!m_regions->Loader().IsRunning() || mapId == kNoMap || !list.Load("\\settings\\MapList.ini")) return;
    const std::string key = std::to_string(mapId), name = list.GetString("List", key).substr(0, kLongestName);
    const std::string folder = "\\maps\\" + name;
    if (name.empty() || !settings.Load(folder + ".wor")) return;

    m_mapId = mapId;
    // Without a name of its own the map gets the last part of its path: "north\town" gives "town".
    // With no backslash, rfind gives npos, and adding 1 makes that 0, so the whole name is used.
    m_mapName = list.GetString("List", key + "_name", name.substr(name.rfind('\\') + 1)).substr(0, kLongestName);
    m_mapType = list.GetString("List", key + "_MapType", "Others").substr(0, kLongestType);
    m_focus = kNoFocus;
    m_tree->light.indoors = settings.GetInteger("MAIN", "IsInDoor") != 0;
    m_objects->Clear();
    m_regions->Open(folder);

    const auto rect = ReadMapRect(settings);
    m_minimap->Load(mapId, folder, rect);
    // Without a usable rectangle the cells get one of zeros, while the small map is told that
    // there is none.
    m_cells->initMapInfo(SkipSeparators(folder), rect.value_or(tagRECT()));
}

void KScenePlaceC::ClosePlace() {
    // Comes before the test, so that painting ends even when no map is open.
    m_painting = false;
    if (!IsOpen()) return;
    m_mapId = kNoMap;
    m_mapName.clear();
    m_mapType.clear();
    g_pGameWorld->FreeAllSprite();
    // The tree refers to buildings that belong to the regions, so it is emptied before they are
    // closed.
    m_objects->Clear();
    m_regions->Close();
    // Images and textures can only count as unused once objects and regions have let go of them,
    // so this comes after both.
    m_ImageStore.DropUnused();
    engine::textures().dropUnused();
    engine::returnFreeMemory();  // or the holes that hours of play leave in the heap would all stay resident
}

void KScenePlaceC::LoadIni(KIniFile& backgrounds) { m_backgrounds->LoadIni(backgrounds); }
void KScenePlaceC::ClearBgInfo() { *m_backgrounds = {}; }

void KScenePlaceC::Breathe() {
    // Newly read regions bring buildings that the objects do not know yet, so they are marked as
    // outdated, but only if something has arrived.
    if (m_regions->TakeLoaded()) m_objects->Outdate();
}

KSceneNameAndFocus KScenePlaceC::GetSceneNameAndFocus() const {
    // Map pixels count double downwards, so a cell is twice kCellSize high.
    return {m_mapName, m_mapId, m_focus.x / kCellSize, m_focus.y / (2 * kCellSize), m_mapType};
}

// --- The view -----------------------------------------------------------------------------------------------------------------------

// What stands this far outside the screen, in map pixels, may still reach into it.
constexpr int kSideMargin = 140, kTopMargin = 180, kBottomMargin = 300;

void KScenePlaceC::SetFocusPosition(int x, int y, bool jumped) {
    // The same point again is ignored, except while the regions have no focus yet: then the call
    // must go through to have them loaded.
    if (!IsOpen() || (MapPoint{x, y} == m_focus && m_regions->Focus())) return;
    // While the view follows the small map, only the player's place is noted and the view stays.
    if (m_playerFocus)
        m_playerFocus = {x, y};
    else
        MoveFocus({x, y}, jumped);
}

void KScenePlaceC::MoveFocus(MapPoint focus, bool jumped) {
    if (!IsOpen()) return;
    m_focus = focus;
    SubWorld.LookAt(focus);
    MoveViewToFocus();

    const RegionIndex region = RegionIndex::At(focus);
    // Must be asked before the regions move, as it compares with their old focus. With no focus
    // yet any region counts as entered.
    const bool entered = region != m_regions->Focus();
    MoveMinimapToFocus(entered);
    if (!entered) return;
    // The light starts one region up and to the left: with the focus in region (10, 20) it is the
    // corner of (9, 19).
    m_tree->light.origin = (region - RegionIndex{1, 1}).Corner();
    // The tree is felled before the window moves, because the move may free regions whose
    // buildings still stand in it.
    if (jumped || m_regions->WouldFree(region)) m_objects->Fell();
    m_objects->Outdate();
    m_regions->MoveFocus(region);
}

void KScenePlaceC::MoveViewToFocus() {
    m_view.left = m_focus.x - m_view.toLeft;
    m_view.top = m_focus.y - m_view.toTop;
}

void KScenePlaceC::SetZoom(float zoom) {
    SubWorld.SetZoom(zoom);
    // Read back, since SubWorld may have cut the value to its limits.
    m_zoom = SubWorld.GetZoom();
    const engine::Size size = engine::screen().visible.size;
    SetRepresentAreaSize(static_cast<int>(size.width), static_cast<int>(size.height));
    if (!IsOpen()) return;
    MoveViewToFocus();
    m_objects->Outdate();
}

/// Zooming in does not narrow the view.
void KScenePlaceC::SetRepresentAreaSize(int width, int height) {
    // At zoom 0.5 a width of 1280 gives (1280 + 280) / 0.5 = 3120 map pixels. At zoom 2 the
    // divisor stays 1, which leaves 1560.
    const auto widened = [this](int64_t length) { return static_cast<int64_t>(length / std::min(m_zoom, 1.0f)); };
    m_view.toLeft = widened(width / 2 + kSideMargin);
    // A full screen height upwards, not half, since one screen pixel is two map pixels high.
    m_view.toTop = widened(int64_t{height} + kTopMargin);
    m_view.width = widened(int64_t{width} + 2 * kSideMargin);
    m_view.height = widened(int64_t{height} * 2 + kTopMargin + kBottomMargin);

    // Beyond the neighbours they are only wanted for more than a narrow strip of the picture.
    const auto reach = [&](int halfView, int region) {
        // Rounds up only when an eighth of a region or more is left over. With regions of 800, a
        // half view of 1650 reaches 2 and one of 1700 reaches 3, before the limits are applied.
        const int64_t regions = (widened(halfView) + region - region / 8) / region;
        return static_cast<int>(std::clamp<int64_t>(regions, RegionWindow::kTreeReach, RegionWindow::kReach));
    };
    m_regions->SetBuildingReach({reach(width / 2, kRegionWidth), reach(height, kRegionHeight)});
}

tagRECT KScenePlaceC::View() const {
    return {m_view.left, m_view.top, m_view.left + m_view.width, m_view.top + m_view.height};
}

void KScenePlaceC::ViewPortCoordToSpaceCoord(int& x, int& y) const {
    const MapPoint point =
        g_pWorldView ? SubWorld.GetMpsByLocalPosition({x, y})
                     : MapPoint{Wrap(m_view.left + kSideMargin + x), Wrap(m_view.top + kTopMargin + int64_t{y} * 2)};
    x = point.x;
    y = point.y;
}

// --- Painting ---------------------------------------------------------------------------------------------------------------------------

/// Ground is large, and a whole row of regions comes into view at once. Each call does a little for those that are about to.
static bool FetchGroundAhead(const RegionWindow& regions, const tagRECT& view) {
    constexpr int kAhead = 128;  // screen pixels: half a second of running
    // Twice as far up and down, since 128 screen pixels are 256 map pixels there.
    const tagRECT near{view.left - kAhead, view.top - 2 * kAhead, view.right + kAhead, view.bottom + 2 * kAhead};
    for (const auto& region : regions.Loaded()) {
        // Regions in view are left out, as painting them loads their ground anyway.
        if (!region->Intersects(near) || region->Intersects(view)) continue;
        for (const KRUImage& image : region->ground.elements) {
            const bool isShown = image.type == ImageType::Sprite && image.name.IsShown();
            // Stops at the first piece of work, and the result tells Paint to leave the buildings
            // for another frame.
            if (isShown && g_FrameTextures.PrepareByHalves(image.name, image.frame)) return true;
        }
    }
    return false;
}

/// Likewise for the buildings, which are all drawn from the frame in which their row of regions joins the tree. They are smaller,
/// so a call makes a whole picture.
static void FetchBuildingsAhead(const RegionWindow& regions, MapPoint focus) {
    constexpr int kAhead = 256;
    const auto [columns, rows] = regions.BuildingReach();
    const int across = columns * kRegionWidth + kAhead, down = rows * kRegionHeight + 2 * kAhead;
    const tagRECT near{WrapSub(focus.x, across), WrapSub(focus.y, down), WrapAdd(focus.x, across),
                       WrapAdd(focus.y, down)};
    for (const auto& region : regions.Loaded()) {
        // Buildings already in the tree are left to the painting itself.
        if (regions.HasBuildingsInTree(region->GetRegionIndex()) || !region->Intersects(near)) continue;
        for (const KBuildinObj& building : region->buildings.all) {
            if (!building.sprite.IsShown() || !g_FrameTextures.PrepareByHalves(building.sprite, building.frame))
                continue;
            // The call in the condition made one half; this one makes the other.
            g_FrameTextures.PrepareByHalves(building.sprite, building.frame);
            return;
        }
    }
}

void KScenePlaceC::Paint() {
    if (!m_painting) {
        // Otherwise the ground painted last would stay on the screen.
        if (g_pWorldView) g_pWorldView->container(WorldContainer::MapGround).removeChildren();
        return;
    }
    IR_UpdateTime();
    if (!g_pWorldView || !IsOpen()) return;
    const auto focus = m_regions->Focus();
    if (!focus) return;

    Breathe();  // a jump comes with a message, between two logic frames: the frames until the next would be black
    const tagRECT view = View();
    const uint32_t loads = g_FrameTextures.Loads();
    m_backgrounds->PaintBackGround(*focus);
    PaintGround(view);
    m_objects->Paint(view, m_focus);
    m_backgrounds->PaintOverCloud(*focus);

    constexpr uint32_t kFewLoads = 4;
    // The loads this frame needed for itself decide how much is fetched ahead. With none, ground
    // comes first, and buildings only if no ground was waiting. With 1 to 4, only buildings are
    // tried; with 5 or more, nothing.
    const uint32_t loaded = g_FrameTextures.Loads() - loads;
    if (loaded == 0 && FetchGroundAhead(*m_regions, view)) return;
    if (loaded <= kFewLoads && !nIsHideTreeAndBuilding) FetchBuildingsAhead(*m_regions, m_focus);
}

/// Zoomed out, the view reaches beyond the process area.
void KScenePlaceC::PaintGround(const tagRECT& view) const {
    // The process area can have gaps, hence the test for null.
    for (const KScenePlaceRegionC* region : m_regions->ProcessArea())
        if (region && region->Intersects(view)) region->PaintGround_old();
    // The regions of the process area are already painted, so they are left out here and none is
    // painted twice.
    for (const auto& region : m_regions->Loaded())
        if (!m_regions->InProcessArea(region->GetRegionIndex()) && region->Intersects(view)) region->PaintGround_old();
}

// --- What moves ---------------------------------------------------------------------------------------------------------------------------

void KScenePlaceC::MoveObject(SceneObjectKind kind, int index, int x, int y, int, int layers) {
    // The height is not used. An index without a leaf is ignored.
    if (auto* leaf = m_objects->LeafOf(kind, index)) m_objects->MoveObject(*leaf, {x, y}, layers);
}

void KScenePlaceC::RemoveObject(SceneObjectKind kind, int index) {
    // Only takes the leaf out of the tree; the next MoveObject puts it back.
    if (auto* leaf = m_objects->LeafOf(kind, index)) m_tree->PluckRto(*leaf);
}

void KScenePlaceC::MoveBlur(int npc, int slot, MapPoint point) {
    // The copies of a trail take no layers from the caller and always go to the sorted one.
    if (auto* leaf = m_objects->BlurLeafOf(npc, slot)) m_objects->MoveObject(*leaf, point, kSortedLayer);
}

void KScenePlaceC::RemoveBlur(int npc, int slot) {
    if (auto* leaf = m_objects->BlurLeafOf(npc, slot)) m_tree->PluckRto(*leaf);
}

// --- Obstacles ------------------------------------------------------------------------------------------------------------------------------

int KScenePlaceC::GetObstacleInfo(int x, int y) const { return GetObstacleInfoMin(x, y, 0, 0); }

int KScenePlaceC::GetObstacleInfoMin(int x, int y, int subX, int subY) const {
    constexpr int kBlocked = 1;
    // Negative points are turned away before a region is worked out for them. They count as
    // blocked, as does a region that is not there.
    const auto* region = x < 0 || y < 0 ? nullptr : m_regions->InProcessArea(RegionIndex::At({x, y}));
    return region ? region->GetObstacleInfoMin({x, y}, subX, subY) : kBlocked;
}

// Answers from the cells of the whole map, so unlike the calls above it does not depend on the
// focus.
std::optional<MapCell> KScenePlaceC::checkPos(int x, int y) const { return m_cells->checkPos({x, y}); }
