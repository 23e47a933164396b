#include "assistant/nav/ZqMinimapPath.h"

#include "assistant/nav/KPathFollower.h"
#include "core/Revision.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/world/KSubWorld.h"
#include "engine/app/Clock.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/place/MapCells.h"

#include <algorithm>

namespace ZqMinimapPath {
namespace {

// Map pixels.
constexpr int kArrivalRadius = 32;
constexpr int kLeastProgress = 8;

constexpr int kCellsLookedAhead = 3;
constexpr std::chrono::milliseconds kPatience{900};

struct MinimapWalkRecord {
    uint32_t token = 0;
    uint32_t characterId = 0;
    int mapId = 0;
    MapPoint target;
    MapCell targetCell;
    Progress progress;

    MapPoint lastPosition;  ///< where and when it last got on
    engine::Clock::Steady lastProgress;
    bool searchedAgain = false;  ///< because it did not; it gets no third try
};

MinimapWalkRecord l_walk;
uint32_t l_lastToken = 0;

bool HasGrid() { return g_ScenePlace.Cells().pathGridReady; }
int CellsAhead() { return static_cast<int>(g_fp.path.size()) - g_fp.pathIndex; }
int FirstStep() { return g_fp.path.size() > 1; }  // the first cell is the one it stands in

/// How far it gets in a logic frame.
int StepOf(const KNpc& own) { return std::min(ClientPlayer().m_bRun ? own.RunPace() : own.WalkPace(), kCellSize - 1); }

/// Who is less than a step away gets no nearer.
bool IsAt(const KNpc& own, MapPoint point) {
    return DistanceSquare(own.GetMpsPos(), point) < StepOf(own) * StepOf(own);
}

/// Beside a wall the cell that it stands in may be another one.
bool MinimapWalkArrived(const KNpc& own, MapCell cell, MapPoint target, MapCell targetCell) {
    const bool isClose = DistanceSquare(own.GetMpsPos(), target) <= kArrivalRadius * kArrivalRadius;
    return IsAt(own, target) || (cell == targetCell && isClose);
}

void FinishMinimapWalk(MinimapWalkState state) {
    g_fp.Stop();
    l_walk.progress = {state};
}

void NoteProgress(MapPoint position, bool searchedAgain = false) {
    l_walk.lastPosition = position;
    l_walk.lastProgress = engine::clock().steady();
    l_walk.searchedAgain = searchedAgain;
}

/// Who has come to one of the next cells heads for the one behind it. At the point to which it steered it may stand in any of the
/// four cells that meet there.
void Advance(const KNpc& own, MapCell here) {
    const auto ahead = std::span(g_fp.path).subspan(g_fp.pathIndex, std::min(CellsAhead(), kCellsLookedAhead));
    const auto isReached = [&](MapCell cell) { return cell == here || IsAt(own, KPathFollower::PointOf(cell)); };
    const auto found = std::ranges::find_if(ahead, isReached);
    if (found != ahead.end()) g_fp.pathIndex += std::min(static_cast<int>(found - ahead.begin()) + 1, CellsAhead() - 1);
}

bool SearchAgain(MapPoint position, MapCell here, bool isStuck) {
    if (isStuck && l_walk.searchedAgain) return false;
    g_fp.FindPath(here, l_walk.targetCell);
    if (g_fp.path.empty()) return false;
    g_fp.pathIndex = FirstStep();
    NoteProgress(position, isStuck);
    return true;
}

/// It is neither at the next cell nor at the one before, from whose point the next may be two cells away.
bool HasStrayed(MapCell here) {
    const auto isOff = [&](int index) { return CellsApart(here, g_fp.path[index]) > 1; };
    return isOff(g_fp.pathIndex) && isOff(std::max(g_fp.pathIndex - 1, 0));
}

}  // namespace

Result Start(MapPoint target, uint32_t* token) {
    if (token) *token = 0;
    if (!HasGrid()) return Result::NoGrid;
    if (token && g_fp.active && !IsWalking()) return Result::Busy;
    const KNpc* const own = OwnNpc();
    if (!own || !own->IsPlaced()) return Result::Impossible;
    const MapPoint position = own->GetMpsPos();
    const auto from = g_fp.CellOf(position), to = g_fp.CellOf(target);
    if (!from || !to) return Result::Impossible;
    if (token && MinimapWalkArrived(*own, *from, target, *to)) return Result::AlreadyThere;

    if (token && IsWalking()) FinishMinimapWalk(MinimapWalkState::None);
    EndErrand();
    g_fp.reSet(false);
    if (!token) return g_fp.WalkPath(*from, *to) ? Result::Started : Result::NoPath;

    g_fp.FindPath(*from, *to);
    if (g_fp.path.empty()) return Result::NoPath;
    g_fp.pathIndex = FirstStep();
    g_fp.SetWalkState(true, true);

    *token = Bump(l_lastToken);
    l_walk = {.token = *token,
              .characterId = own->m_dwServerId,
              .mapId = SubWorld.m_nMapId,
              .target = target,
              .targetCell = *to,
              .progress = {MinimapWalkState::Walking, CellsAhead()}};
    NoteProgress(position);
    return Result::Started;
}

Progress AutoState(uint32_t token) { return token && token == l_walk.token ? l_walk.progress : Progress(); }

void CancelAuto(uint32_t token) {
    if (AutoState(token).state == MinimapWalkState::Walking) FinishMinimapWalk(MinimapWalkState::None);
}

bool IsHeldUp() {
    const KNpc* const own = OwnNpc();
    return own && (own->HasState(NormalState::Stunned) || StepOf(*own) == 0);
}

MapPoint GetPointMps(MapCell cell, bool useTarget) {
    return useTarget && IsWalking() ? l_walk.target : KPathFollower::PointOf(cell);
}

bool IsWalking() { return l_walk.progress.state == MinimapWalkState::Walking; }

void Supervise() {
    using enum MinimapWalkState;
    const KNpc* const own = OwnNpc();
    if (!own || !IsFreeToGo(*own) || !own->IsPlaced() || !HasGrid()) return FinishMinimapWalk(None);
    if (own->m_dwServerId != l_walk.characterId || SubWorld.m_nMapId != l_walk.mapId) return FinishMinimapWalk(None);

    const MapPoint position = own->GetMpsPos();
    const auto here = g_fp.CellOf(position);
    if (!g_fp.active || g_fp.pathIndex < 0 || CellsAhead() < 1 || !here) return FinishMinimapWalk(Failed);
    if (MinimapWalkArrived(*own, *here, l_walk.target, l_walk.targetCell)) return FinishMinimapWalk(Arrived);

    if (IsHeldUp()) {
        l_walk.lastProgress = engine::clock().steady();
        return;
    }

    Advance(*own, *here);
    // Only steps count: who is held may stand at the next cells of every new path.
    if (Distance(position, l_walk.lastPosition) >= kLeastProgress) NoteProgress(position);
    const bool isStuck = engine::clock().steady() - l_walk.lastProgress >= kPatience;
    if ((isStuck || HasStrayed(*here)) && !SearchAgain(position, *here, isStuck)) return FinishMinimapWalk(Failed);

    l_walk.progress.remaining = CellsAhead();
    g_fp.SendStep(GetPointMps(g_fp.path[g_fp.pathIndex], CellsAhead() == 1));
}

void Abandon() { l_walk.progress = {}; }

void Clear() { l_walk = {}; }

}  // namespace ZqMinimapPath
