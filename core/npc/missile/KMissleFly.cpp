// One frame of a missile's flight.

#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int kStopsInFlightToo = 2;  // a value of StopWhenMove
constexpr uint8_t kFullObstacle = 1;  // missiles pass over all other kinds
constexpr int kMostSpeed = kCellSize;
constexpr int kFramesPerAim = 9;
constexpr int kCircleRadius = 30, kSpiralRadius = 50;  // pixels, to which the speed is added

}  // namespace

void KMissle::OnFly() {
    if (m_nStopWhenMove == kStopsInFlightToo && LauncherMoved()) return VanishWithEffect();
    if (static_cast<uint8_t>(SubWorld.TestBarrierMin(m_Place, 0, 0)) == kFullObstacle) return VanishWithEffect();

    // Straight flight moves Speed times a vector of about 1024, and CheckBeyondRegion ends a
    // missile whose step exceeds kFinePerCell, so the speed is capped first.
    m_Rules.Speed = std::min(m_Rules.Speed, kMostSpeed);
    if (m_Rules.Zacc) Fall();
    // This also meets missiles without Zacc: one that flies at height 0 ends in its first flying
    // frame.
    if (m_nHeight <= 0) {
        if (m_Rules.AutoExplode) ProcessCollision();
        return VanishWithEffect();
    }
    FsCheckCollision();
    if (!IsFlying()) return;
    if (const auto step = NextStep(); !step || !CheckBeyondRegion(*step)) DoVanish();
}

// The height takes the speed from before this frame's pull. From FineHeight 10240 with Zspeed 1024
// and Zacc 512 it goes to 11264, then 11776, which are both 11 pixels.
void KMissle::Fall() {
    m_Rules.FineHeight = std::max(WrapAdd(m_Rules.FineHeight, m_Rules.Zspeed), 0);
    m_Rules.Zspeed = WrapSub(m_Rules.Zspeed, m_Rules.Zacc);
    m_nHeight = m_Rules.FineHeight >> 10;
}

std::optional<KMissle::Step> KMissle::NextStep() {
    const int64_t speed = m_Rules.Speed;
    switch (m_Rules.MoveKind) {
        case MissleMoveKind::Line:
        case MissleMoveKind::Thrown:
            if (m_Rules.FollowKind) Home();
            break;
        case MissleMoveKind::Follow: Home(); break;
        case MissleMoveKind::Boomerang: TurnBack(); break;
        case MissleMoveKind::SingleLine: break;
        case MissleMoveKind::Circle: return Orbit(speed + kCircleRadius);
        case MissleMoveKind::Spiral: return Orbit(speed + m_nCurrentLife + kSpiralRadius);
        default: return Step{};
    }
    return Step{speed * m_Heading.x, speed * m_Heading.y};
}

void KMissle::Home() {
    if (!m_nFollowNpc || ++m_sinceAim < kFramesPerAim) return;
    m_sinceAim = 0;
    const MapPoint own = GetMpsPos(), target = Npc[m_nFollowNpc].GetMpsPos();
    // Between gives a zero vector for equal points, which would stop the missile, so it keeps its
    // old heading.
    if (own == target) return;
    m_Heading = Heading::Between(own, target);
    m_nEffectDir = m_Heading.dir;
}

// Half way through its flight.
void KMissle::TurnBack() {
    // Starting at 10 with a LifeTime of 50, it turns at 30. Direction 40 then becomes 72, wrapped
    // to 8.
    if (m_turnedBack || m_nCurrentLife < m_nStartLifeTime + (m_Rules.LifeTime - m_nStartLifeTime) / 2) return;
    m_turnedBack = true;
    m_Heading = {WrapDir(m_Heading.dir + kDirections / 2), -m_Heading.x, -m_Heading.y};
}

// The chord from the angle before to this one.
std::optional<KMissle::Step> KMissle::Orbit(int64_t radius) {
    const Heading now = Heading::Of(m_angle), before = Heading::Of(m_angle - 1);
    // A quarter turn ahead of the angle is the tangent: at angle 0 the body points to 16. The
    // vector of m_Heading stays as it was.
    m_Heading.dir = WrapDir(m_angle + kDirections / 4);
    m_angle = WrapDir(m_angle + (m_Rules.Param1 ? 1 : -1));
    // With Param2 0 the missile is first put back beside its launcher, so it goes along with them;
    // otherwise the chords add up from where it is. A circle gets two offsets of 30 pixels,
    // together nearly 60.
    if (!m_Rules.Param2) {
        const int out = m_Rules.MoveKind == MissleMoveKind::Circle ? kCircleRadius : 0;
        auto place = Npc[m_nLauncher].m_Place.Stepped(before.x * out, before.y * out);
        if (place) place = place->Stepped(now.x * out, now.y * out);
        if (!place) return {};
        MoveTo(*place);
    }
    return Step{(now.x - before.x) * radius, (now.y - before.y) * radius};
}

bool KMissle::CheckBeyondRegion(Step step) {
    // Tested in 64 bits before the casts to int below, which could otherwise cut off a large orbit
    // step.
    if (std::abs(step.x) > kFinePerCell || std::abs(step.y) > kFinePerCell) return false;
    const auto next = m_Place.Stepped(static_cast<int>(step.x), static_cast<int>(step.y));
    if (next) MoveTo(*next);
    return next.has_value();
}
