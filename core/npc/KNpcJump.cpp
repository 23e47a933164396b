/*
 * Plans and carries out jumps. NewJump checks the way and stores direction, frame count and, for a
 * shortened jump, the destination; BeginJump turns these into the action and its rise, and
 * ServeJump then sets the height and moves one step per frame. DoSecMove instead approaches the
 * stored destination by a given distance.
 */
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/Obstacle.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

constexpr int kGravity = 5;  // the height after t frames is (rise t - 5 t²) / 8

// DirX and DirY are scaled by 1024, which the shift by 10 takes out again.
MapPoint Along(MapPoint from, int dir, int64_t pixels) {
    return {Wrap(from.x + (pixels * DirX(dir) >> 10)), Wrap(from.y + (pixels * DirY(dir) >> 10))};
}

/// The step at which a jump must end before its last: on a trap, or on the last free ground before a wall, 0 when there is
/// none. Nothing when the way is clear.
std::optional<int> EarlyLanding(MapPoint from, int dir, int speed, int steps) {
    // Low obstacles may be flown over but not landed on before a wall: with free, free, low, wall
    // the answer is 2. A wall at the first step gives 0, and NewJump then refuses.
    int lastFree = 0;
    for (int step = 1; step <= steps; step++) {
        const MapPoint point = Along(from, dir, int64_t{speed} * step);
        const int obstacle = SubWorld.GetBarrier(point);
        if (Obstacle::IsWall(obstacle)) return lastFree;
        if (SubWorld.GetTrap(point)) return step;
        if (obstacle == Obstacle::kNone) lastFree = step;
    }
    return {};
}

}  // namespace

bool KNpc::NewJump(int x, int y) {
    const MapPoint here = GetMpsPos();
    const int speed = m_nCurJumpSpeed;
    if (speed <= 0 || !IsPlaced() || here == MapPoint{x, y}) return false;

    const int dir = WrapDir(g_GetNewDirIndex(int64_t{x} - here.x, int64_t{y} - here.y));
    const int distance = Distance(here, {x, y});
    // With 250 pixels to go, speed 20 and a limit of 10 frames, the jump covers 200 pixels.
    int64_t length = std::min<int64_t>(distance, int64_t{m_nJumpFrameLimit} * speed);
    if (const auto landing = EarlyLanding(here, dir, speed, Wrap(length / speed))) {
        if (*landing == 0) return false;
        length = int64_t{*landing} * speed;
    }

    if (length < distance) {
        const MapPoint end = Along(here, dir, length);
        m_nDestX = end.x;
        m_nDestY = end.y;
    }
    m_nJumpFrames = Wrap(length / speed);
    m_nJumpDir = dir;
    return true;
}

void KNpc::JumpTo(int x, int y) {
    if (!NewJump(x, y)) return RunTo(x, y);
    if (m_nActionState != NpcActionState::Jump) BeginJump(NpcActionState::Jump);
}

void KNpc::BeginJump(NpcActionState state) {
    BeginAction(state, m_nJumpFrames);
    m_nAction = NpcAction::Jump;
    m_nDir = m_nJumpDir;
    // Makes the height 0 again on the last frame. For 9 frames the rise is 40: frame 4 gives 4 *
    // (40 - 20) / 8 = 10, and frame 8 gives 0.
    m_nJumpRise = kGravity * (m_nJumpFrames - 1);
}

void KNpc::ServeJump(int speed) {
    const bool jumps = m_nActionState == NpcActionState::Jump || m_nActionState == NpcActionState::JumpAttack;
    if (!jumps || !IsPlaced() || speed <= 0) return;

    const int64_t time = m_nStateFrame;
    m_nHeight = Wrap(std::max<int64_t>(time * (m_nJumpRise - kGravity * time), 0) / 8);
    StepBy(m_nJumpDir, speed);
}

void KNpc::DoSecMove(int distance) {
    AdvanceFrame();
    if (distance <= 0) return;
    if (!IsPlaced()) return DoStand();

    const MapPoint end{m_nDestX, m_nDestY};
    // The new place is measured back from the end: with 100 pixels left and a distance of 30, it
    // lies 70 before the end. A distance beyond what is left lands exactly on it.
    const int beyond = std::max(Distance(GetMpsPos(), end) - distance, 0);
    const MapPoint back = Along({}, m_nJumpDir, beyond);
    MoveAtOnce({WrapSub(end.x, back.x), WrapSub(end.y, back.y)});
}
