#include "core/npc/KNpcFindPath.h"

#include "base/text/Literals.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/Obstacle.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KSubWorld.h"

namespace {

constexpr int kEighth = kDirections / 8;  // a detour takes only the eight main directions

constexpr int NearestMain(int dir) { return WrapDir(dir + kEighth / 2) / kEighth * kEighth; }

/// The way that one turns from a direction to its nearest main direction.
constexpr int SideOfNearestMain(int dir) { return dir % kEighth >= 1 && dir % kEighth < kEighth / 2 ? -1 : 1; }

/// Counts a step that the assistant takes without arriving.
bool AssistantGivesUp(int& steps) {
    constexpr int kRound = 180;
    if (++steps <= kRound || steps % kRound != 0) return false;
    KItemList::ClientShowMsg(Gbk("Assistant:移动超时,模式变更成功!"));
    return true;
}

}  // namespace

void KNpcFindPath::Init(int npc) {
    *this = {};
    m_nNpcIndex = npc;
}

KNpcFindPath::Step KNpcFindPath::GetDir(MapPoint target, int speed, int& dir) {
    const KNpc& npc = Npc[m_nNpcIndex];
    if (!npc.IsPlaced()) return Step::Lost;

    const MapPoint here = npc.GetMpsPos();
    const bool assisted = npc.m_bAutoPlay && npc.IsPlayer() && g_pAssistant->IsSwitchedOn();
    int& assistedSteps = ClientPlayer().m_AutoPlay.moveSteps;
    if (DistanceSquare(here, target) < int64_t{speed} * speed || (assisted && AssistantGivesUp(assistedSteps))) {
        SetTarget(target);
        if (assisted) assistedSteps = 0;
        return Step::Stop;
    }
    if (target != m_Target) SetTarget(target);

    const int straight = WrapDir(g_GetNewDirIndex(int64_t{target.x} - here.x, int64_t{target.y} - here.y));
    std::optional<int> way = straight;
    if (!npc.IsPlayer() || !ClientPlayer().m_bFindPath) {  // a searched path leads round the obstacles already
        if (npc.IsPlayer() && IsInVain(here)) return Step::InVain;
        const int obstacle = Barrier(straight, speed);
        if (obstacle == KSubWorld::kOutsideWindow) return Step::Lost;
        if (obstacle == Obstacle::kNone)
            m_bDetouring = false;
        else
            way = m_bDetouring ? FollowDetour(straight, speed) : BeginDetour(straight, speed);
    }
    if (!way) return Step::Stop;
    dir = *way;
    return Step::Move;
}

void KNpcFindPath::SetTarget(MapPoint target) {
    m_Target = target;
    m_bDetouring = false;
    m_nNearest = INT32_MAX;
    m_nVainSteps = 0;
}

/// Without it a character would run to and fro before what stands in its way.
bool KNpcFindPath::IsInVain(MapPoint here) {
    constexpr int kMostVainSteps = 10 * kFramesPerSecond;
    // No two rounds are quite the same, so a few pixels are no progress.
    if (const int distance = Distance(here, m_Target); distance <= m_nNearest - kCellSize) {
        m_nNearest = distance;
        m_nVainSteps = 0;
    }
    if (++m_nVainSteps < kMostVainSteps) return false;
    SetTarget(m_Target);
    return true;
}

int KNpcFindPath::Barrier(int dir, int speed) const {
    return SubWorld.TestBarrierMin(Npc[m_nNpcIndex].m_Place, speed * DirX(dir), speed * DirY(dir));
}

std::optional<int> KNpcFindPath::BeginDetour(int straight, int speed) {
    for (int turn = 0; turn <= kDirections / 2; turn += kEighth) {
        for (const int side : {1, -1}) {
            const int dir = WrapDir(NearestMain(straight) + side * turn);
            if (Barrier(dir, speed) != Obstacle::kNone) continue;
            m_bDetouring = true;
            m_nTurnSide = turn == 0 ? SideOfNearestMain(straight) : side;
            return dir;
        }
    }
    return {};
}

std::optional<int> KNpcFindPath::FollowDetour(int straight, int speed) const {
    // The nearest main direction is passed over when it lies to the other side.
    for (int turn = SideOfNearestMain(straight) == m_nTurnSide ? 0 : kEighth; turn < kDirections; turn += kEighth) {
        const int dir = WrapDir(NearestMain(straight) + m_nTurnSide * turn);
        if (Barrier(dir, speed) == Obstacle::kNone) return dir;
    }
    return {};
}
