#include "assistant/nav/KPathFollower.h"

#include "assistant/nav/ZqMinimapPath.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/world/KSubWorld.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/place/KScenePlaceRegionC.h"
#include "scene/place/MapCells.h"

#include <algorithm>
#include <utility>

KPathFollower g_fp;

static constexpr int kReachedCells = 2;  // nearer than this, a cell of the path is done with
static constexpr int kStrayedCells = 6;
static constexpr int kLongestStall = 4;  // logic frames

static MapCell FromZero(MapCell cell) { return {WrapAdd(cell.x, -1), WrapAdd(cell.y, -1)}; }

int CellsApart(MapCell a, MapCell b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

// --- The grid ----------------------------------------------------------------------------------------------------------

KPathFollower::KPathFollower(std::span<const bool> blocked, int width, int height) {
    m_grid.Resize(width, height);
    for (int x = 0; x < width; x++)
        for (int y = 0; y < height; y++) setLink(x, y, blocked[x * height + y]);
}

void KPathFollower::InitPathGrid(int width, int height) {
    reSet(true);
    m_grid.Resize(width, height);
    BuildPathGrid();
}

/// Where the grid begins, from the map's corner. The shape of the map's first cell decides.
static MapPoint GridOffset(std::span<const int> firstRegion) {
    constexpr MapPoint kOffsetByShape[] = {{16, 16}, {16, 16}, {16, 48}, {16, 16}, {0, 16}, {32, 32}};
    const auto shape = static_cast<size_t>(ObstacleShapeOf(firstRegion.front()));
    return shape < std::size(kOffsetByShape) ? kOffsetByShape[shape] : MapPoint();
}

/// Half a cell is no way either.
static void BlockObstacles(PathSearch& grid, std::span<const int> region, MapCell first) {
    for (int i = 0; i < std::ssize(region); i++)
        if (HasObstacle(region[i])) grid.SetBlocked({first.x + i % kRegionColumns, first.y + i / kRegionColumns}, true);
}

/// A cell of the grid is blocked by the obstacle under its far corner: there a walk steers, and heeds nothing on the way.
void KPathFollower::BuildPathGrid() {
    MapCells& cells = g_ScenePlace.Cells();
    if (std::exchange(cells.pathGridReady, true)) return;
    const tagRECT& area = cells.Regions();
    const auto region = [&](int x, int y) { return cells.GetBarrierBuf(Wrap(area.left + x), Wrap(area.top + y)); };
    cells.origin = {};
    if (region(0, 0).empty()) return;

    const MapPoint offset = GridOffset(region(0, 0));
    cells.origin = {Wrap(area.left * kRegionWidth + offset.x), Wrap(area.top * kRegionHeight + offset.y)};
    const MapCell shift{offset.x / kCellSize + 1, offset.y / kCellSize + 1};
    for (int y = 0; y < cells.Height(); y++)
        for (int x = 0; x < cells.Width(); x++)
            BlockObstacles(m_grid, region(x, y), {x * kRegionColumns - shift.x, y * kRegionRows - shift.y});
}

std::optional<MapCell> KPathFollower::CellOf(MapPoint point) const {
    const auto cell = g_ScenePlace.Cells().checkPos(point);
    return cell && m_grid.Contains(FromZero(*cell)) ? cell : std::nullopt;
}

MapPoint KPathFollower::PointOf(MapCell cell) {
    const MapPoint origin = g_ScenePlace.Cells().origin;
    return {Wrap(origin.x + int64_t{cell.x} * kCellSize), Wrap(origin.y + int64_t{cell.y} * kCellSize)};
}

// --- Searching ---------------------------------------------------------------------------------------------------------

bool KPathFollower::IsTracked() const { return this == &g_fp && ZqMinimapPath::IsWalking(); }

std::vector<MapCell> KPathFollower::FindPath(MapCell from, MapCell to, int tag, bool near) {
    path.clear();
    const bool countsFromOne = !near && m_grid.Contains(FromZero(from)) && m_grid.Contains(FromZero(to));
    const MapCell start = countsFromOne ? FromZero(from) : from, target = countsFromOne ? FromZero(to) : to;
    if (!m_grid.Contains(start) || !m_grid.Contains(target)) return {from};

    if (m_grid.Search(start, target, {.cutsCorners = !near && !IsTracked(), .entersTarget = !near})) {
        searchTag = tag;
        path = m_grid.TracePath(target);
    } else if (const auto nearest = near ? m_grid.NearestReached(target) : std::nullopt; nearest && nearest != start) {
        path = m_grid.TracePath(*nearest);
    }
    if (countsFromOne)
        for (MapCell& cell : path) cell = {cell.x + 1, cell.y + 1};
    return path.empty() ? std::vector{from} : path;
}

// --- Starting and stopping ---------------------------------------------------------------------------------------------

bool KPathFollower::WalkPath(MapCell from, MapCell to) {
    if (FindPath(from, to).size() < 2) return false;
    SetWalkState(true, true);
    pathIndex = stallCount = 0;
    return true;
}

void KPathFollower::SetWalkState(bool walks, bool updatePlayer) {
    if (!walks && IsTracked()) ZqMinimapPath::Abandon();
    active = walks;
    if (updatePlayer) ClientPlayer().setFindPathState(walks);
}

void KPathFollower::Stop() {
    SetWalkState(false, true);
    pathIndex = stallCount = 0;
}

void KPathFollower::reSet(bool clearPlayerState) {
    if (this == &g_fp) ZqMinimapPath::Clear();
    SetWalkState(false, clearPlayerState);
    pathIndex = stallCount = searchTag = 0;
    tapRequested = false;
    path.clear();
}

// --- Following ---------------------------------------------------------------------------------------------------------

void KPathFollower::Activate() {
    if (IsTracked()) return ZqMinimapPath::Supervise();
    const KNpc* const own = OwnNpc();
    if (!own) return;
    // Also when idle: a character that counts as following a path heeds no obstacle, and a reset may have left it so.
    if (!IsFreeToGo(*own) || !active) return Stop();
    if (!path.empty()) Follow(own->GetMpsPos());
}

void KPathFollower::Follow(MapPoint position) {
    pathIndex = std::max(pathIndex, 0);
    const auto here = CellOf(position);
    if (!here || pathIndex >= std::ssize(path)) return Stop();

    if (CellsApart(*here, path[pathIndex]) < kReachedCells) {
        stallCount = 0;
        if (++pathIndex == std::ssize(path)) return Stop();
    }
    const bool isLost = CellsApart(*here, path[pathIndex]) >= kStrayedCells || (HasStalled(position) && !Sidestep());
    if (isLost && !SearchAgain(*here)) return Stop();
    SendStep(PointOf(path[pathIndex]));
}

/// The character moves only in logic frames, of which there are fewer than drawn ones.
bool KPathFollower::HasStalled(MapPoint position) {
    if (std::exchange(m_seenFrame, SubWorld.m_dwFrame) == SubWorld.m_dwFrame) return false;
    if (std::exchange(m_seenAt, position) != position || ++stallCount <= kLongestStall) return false;
    stallCount = 0;
    return true;
}

/// Puts a free neighbour in the place of the cell that the character does not get to.
bool KPathFollower::Sidestep() {
    MapCell& cell = path[pathIndex];
    for (const MapCell step : PathSearch::kDirections) {
        const MapCell neighbour{cell.x + step.x, cell.y + step.y};
        if (!m_grid.IsFree(FromZero(neighbour))) continue;
        cell = neighbour;
        return true;
    }
    return false;
}

bool KPathFollower::SearchAgain(MapCell from) {
    const MapCell goal = path.back();
    const int tag = searchTag;
    reSet(false);
    if (FindPath(from, goal, tag).size() < 2) return false;
    SetWalkState(true, true);
    return true;
}

/// A leap, which may be used on the way, is left to begin: it waits for the next logic frame.
void KPathFollower::SendStep(MapPoint target) {
    const KNpc* const own = OwnNpc();
    const bool leaps = own && own->m_nCmdKind == NPCCMD::Skill;
    if (target != MapPoint() && !leaps) GoTo(target, ClientPlayer().m_bRun);
}
