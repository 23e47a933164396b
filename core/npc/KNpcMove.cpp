/*
 * Moves characters over the map by walking, running or being set down at once. Goto and RunTo
 * store a destination and choose the animation; ServeMove then asks the path finder for a
 * direction each frame and takes one step through StepBy. OnRun settles stamina first and picks
 * the pace from it. TestMovePos only probes a straight line and moves nobody.
 */
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/npc/Obstacle.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

// Pixels a frame.
constexpr int kSlowestWalk = 5, kSlowestRun = 10;
constexpr int kRunAttackBoost = 50;
constexpr int kFastestStep = kCellSize - 1;  // a step never skips a cell

constexpr int kMurderersRunningCost = 18;  // stamina

}  // namespace

int KNpc::WalkPace() const { return std::max(m_nCurWalkSpeed, kSlowestWalk); }

// A speed of 0 or less means that the character cannot run, so the lower bound of 10 does not
// apply; ServeMove then makes it stand.
int KNpc::RunPace() const { return m_nCurRunSpeed > 0 ? std::max(m_nCurRunSpeed, kSlowestRun) : 0; }

// The smaller of the two, so a tired runner is never faster than a walker and a pace of 0 stays 0.
int KNpc::ExhaustedPace() const { return std::min(WalkPace(), RunPace()); }

void KNpc::Goto(int x, int y) {
    m_nDestX = x;
    m_nDestY = y;
    if (!IsPlaced()) return;

    // A slower pace stretches the animation: 12 frames at base speed 5 and pace 6 give 60 / 6 + 1
    // = 11.
    m_nStateFrames = WrapMul(m_nWalkFrames, m_nBaseWalkSpeed) / WalkPace() + 1;
    // A walk in progress only gets its new destination and length, without starting its animation
    // over.
    if (m_nActionState == NpcActionState::Walk) return;
    m_nActionState = NpcActionState::Walk;
    m_nAction = m_cFightMode ? NpcAction::FightWalk : NpcAction::Walk;
    m_nStateFrame = 0;
}

void KNpc::RunTo(int x, int y) {
    m_nDestX = x;
    m_nDestY = y;
    if (!IsPlaced()) return;

    const int pace = RunPace();
    const int stride = WrapMul(m_nRunFrames, m_nBaseRunSpeed);  // pixels that one cycle of the animation covers
    // With 10 frames at base speed 20 the stride is 200 pixels, so pace 25 gives 8 frames. Pace 0
    // or a stride shorter than one step keeps the plain frame count.
    m_nStateFrames = pace != 0 && stride >= pace ? stride / pace : m_nRunFrames;
    m_nAction = m_cFightMode ? NpcAction::FightRun : NpcAction::Run;
    if (m_nActionState == NpcActionState::Run) return;
    m_nActionState = NpcActionState::Run;
    m_nStateFrame = 0;
}

void KNpc::OnRun() {
    AdvanceFrame();
    if (m_nFrameCounter % kSlowBeat == 0 && Player[m_nPlayerIndex].m_PK.GetNormalPKState() == PKState::Murder)
        m_nCurStamina = std::max(m_nCurStamina, kMurderersRunningCost) - kMurderersRunningCost;

    if (m_nCurStamina <= 0) return ServeMove(ExhaustedPace());
    ServeMove(WrapAdd(RunPace(), m_nActionState == NpcActionState::RunAttack ? kRunAttackBoost : 0));
}

void KNpc::ServeMove(int speed) {
    using enum NpcActionState;
    if (m_nActionState != Walk && m_nActionState != Run && m_nActionState != Hurt && m_nActionState != RunAttack)
        return;
    if (speed <= 0 || !IsPlaced()) return DoStand();

    // The speed is capped here as in StepBy, so the path finder examines the same step that is
    // then taken.
    switch (m_PathFinder.GetDir({m_nDestX, m_nDestY}, std::min(speed, kFastestStep), m_nDir)) {
        case KNpcFindPath::Step::Lost: return UnplaceNpc(m_nPoolIndex);
        case KNpcFindPath::Step::InVain:
            EndErrand();  // or it would be sent there again
            StopInPlace(false);
            [[fallthrough]];
        case KNpcFindPath::Step::Stop: return DoStand();
        case KNpcFindPath::Step::Move: return StepBy(m_nDir, speed);
    }
}

void KNpc::StepBy(int dir, int speed) {
    // Capped again because ServeJump calls this directly with its own speed.
    speed = std::min(speed, kFastestStep);
    if (const auto next = m_Place.Stepped(speed * DirX(dir), speed * DirY(dir))) PlaceNpc(m_nPoolIndex, *next);
}

void KNpc::MoveAtOnce(MapPoint to) {
    // A target off the map is refused, and the character stays where it is.
    const Place place = Place::At(to);
    if (IsPlaced() && place.IsPlaced()) PlaceNpc(m_nPoolIndex, place);
}

void KNpc::DoSpecial4(int x, int y) {
    AdvanceFrame();
    MoveAtOnce({x, y});
    DoStand();
}

void KNpc::setNpcDir(int x, int y) {
    if (!InUse()) return;
    const MapPoint here = GetMpsPos();
    m_nDir = g_GetNewDirIndex(int64_t{x} - here.x, int64_t{y} - here.y);
}

void KNpc::TurnTo(int npc) {
    if (const KNpc* other = FindNpc(npc)) setNpcDir(other->GetMpsPos().x, other->GetMpsPos().y);
}

// Tells how far a straight line can be followed, as the last free point and its distance. Unusable
// arguments give nothing, while a start that is blocked at once gives the start and 0.
std::optional<KNpc::Reach> KNpc::TestMovePos(MapPoint target, int limit, int step, bool pass) const {
    const MapPoint start = GetMpsPos();
    if (step < 1 || step > kCellSize || target.x < 0 || target.y < 0 || limit <= 0 || target == start) return {};

    const int distance = Distance(start, target);
    // The step is kept in fine units so that rounding does not add up: for 300 across, 400 down
    // and step 16, each step is 9.6 by 12.8 pixels.
    const int64_t fineX = (int64_t{target.x} - start.x) * step * kFinePerPixel / distance;
    const int64_t fineY = (int64_t{target.y} - start.y) * step * kFinePerPixel / distance;

    Reach reach{start, 0};
    for (int i = 1; i <= std::min(limit, distance) / step; i++) {
        const MapPoint point{Wrap(start.x + i * fineX / kFinePerPixel), Wrap(start.y + i * fineY / kFinePerPixel)};
        const int obstacle = SubWorld.GetBarrier(point);
        if (obstacle == Obstacle::kNone) {
            // Only free ground counts as reached. With step 8 and low ground at 16 between free
            // points, the answer is 24 with pass and 8 without.
            reach = {point, i * step};
            continue;
        }
        // An obstacle that is neither wall nor low makes the whole probe fail.
        if (!Obstacle::IsWall(obstacle) && !Obstacle::IsLow(obstacle)) return {};
        if (Obstacle::IsWall(obstacle) || !pass) break;
    }
    return reach;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KNpc::CheckTrap() {
    if (!IsPlayerKind() || !InUse() || !IsPlaced()) return;
    const uint32_t trap = SubWorld.m_Region[m_Place.region].GetTrap(m_Place.column, m_Place.row);
    if (trap == m_dwLastTrap) return;
    // Stored even when it is 0, so leaving a trap and coming back runs its script again, while
    // standing on it does not.
    m_dwLastTrap = trap;
    if (trap) Player[m_nPlayerIndex].ExecuteScriptD(trap, "main");
}
