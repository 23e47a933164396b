/*
 * Walks the own character up to another one and then talks, trades or opens the stall there. A
 * request fills the one static record, and each logic frame checks again all that was asked at the
 * start before it arrives, sends a further step or gives up. Whoever ends a walk empties the
 * record, and framesLeft above 0 is what marks it as pending.
 */
#include "core/player/PersonInteraction.h"

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

struct Interaction {
    NpcRef actor, target;
    int mapId = KSubWorld::kNoMap;
    ZqPersonAction action = ZqPersonAction::Approach;
    int framesLeft = 0;    ///< 0: none is pending
    bool walking = false;  ///< a step was sent
};

}  // namespace

static Interaction l_walk;
static const FreshAtStart l_fresh(l_walk);

// --- Who may go to whom ----------------------------------------------------------------------------------------------------

static bool IsOnMap(int index) {
    const KNpc* const npc = FindNpc(index);
    return npc && npc->m_dwServerId && npc->IsPlaced();
}

// Asked at the start and again on each frame, so a walk also ends when the target dies, hides,
// opens a stall or closes the one that was to be viewed.
static bool MayInteract(int actor, int target, ZqPersonAction action) {
    if (!IsOnMap(actor) || !IsOnMap(target) || target == actor) return false;
    if (!IsFreeToGo(Npc[actor]) || Npc[actor].IsFrozen() || Npc[actor].m_nCurLife < 1) return false;
    const KNpc& other = Npc[target];
    if (other.IsDead() || other.IsHidden()) return false;

    const NpcRelation::Bits relation = NpcSet.GetRelation(actor, target);
    // An open stall rules out approach and trade and leaves only the view of it. That view does
    // not ask about enmity.
    const bool approachable = other.IsPlayerKind() && !other.m_cStallOpen && !(relation & NpcRelation::Enemy);
    switch (action) {
        case ZqPersonAction::Approach: return approachable;
        case ZqPersonAction::Trade: return approachable && other.GetMenuState() == MenuState::TradeOpen;
        case ZqPersonAction::ViewStall: return other.IsPlayerKind() && other.m_cStallOpen;
        case ZqPersonAction::TalkToNpc:
            // The Dialog kind may be talked to whatever the relation. For others the relation must
            // be exactly Dialog or None, so one further bit rules them out.
            return !other.IsPlayerKind() && (other.m_cKind == NPCKIND::Dialog || relation == NpcRelation::Dialog ||
                                             relation == NpcRelation::None);
    }
    return false;
}

static bool IsSameActor() {
    return l_walk.actor == OwnNpcIndex() && IsOnMap(l_walk.actor) && SubWorld.m_nMapId == l_walk.mapId;
}

static bool IsStillPossible() { return IsSameActor() && MayInteract(l_walk.actor, l_walk.target, l_walk.action); }

// --- Where to go -----------------------------------------------------------------------------------------------------------

static int Reach(const KNpc& target, ZqPersonAction action) {
    // Both are used for distances only. Trade gets the player's reach too, but arrives by region,
    // so there it merely sets how near the next step leads.
    constexpr int kStallReach = 80, kPlayerReach = 248;  // map pixels
    if (action == ZqPersonAction::TalkToNpc) return WrapMul(2, target.m_nDialogRadius);
    return action == ZqPersonAction::ViewStall ? kStallReach : kPlayerReach;
}

// Both must stand on the map, since the region is used as an index. The tick has made sure of that
// through IsStillPossible.
static bool AreInNeighbouringRegions(const KNpc& a, const KNpc& b) {
    return a.m_Place.region == b.m_Place.region || SubWorld.m_Region[a.m_Place.region].IsNeighbour(b.m_Place.region);
}

// A free point somewhat nearer to the target than `distance`: on the straight way, or up to a quarter turn to either side.
static std::optional<MapPoint> ApproachPoint(MapPoint from, MapPoint target, int distance) {
    constexpr double kTurn = std::numbers::pi / 8;
    // No point when the walker is already within the distance. Below 2 there would be nothing left
    // to shorten.
    if (distance < 2 || DistanceSquare(from, target) <= int64_t{distance} * distance) return {};

    const double straight = std::atan2(from.y - target.y, from.x - target.x);
    // At most half is taken off, so the radius stays at least 1 and the point never falls on the
    // target itself.
    const int radius = distance - std::min(kCellSize, distance / 2);
    // Straight first, then to both sides in steps of 22.5 degrees up to 90. The angle is seen from
    // the target, so the points lie on the walker's side of it.
    for (const int turns : {0, 1, -1, 2, -2, 3, -3, 4, -4}) {
        const double angle = straight + turns * kTurn;
        const MapPoint point{target.x + static_cast<int>(std::lround(radius * std::cos(angle))),
                             target.y + static_cast<int>(std::lround(radius * std::sin(angle)))};
        if (!SubWorld.TestBarrier(point)) return point;
    }
    return {};
}

// --- The walk --------------------------------------------------------------------------------------------------------------

bool ZqBeginPersonInteraction(int target, ZqPersonAction action) {
    // The same request again lets the walk go on and does not renew its frames. An empty record
    // has target 0 and so matches nothing here.
    if (target && l_walk.target == target && l_walk.action == action && IsStillPossible()) return true;
    ZqCancelPersonInteraction();
    const int actor = OwnNpcIndex();
    if (!MayInteract(actor, target, action)) return false;

    EndErrand();
    l_walk = {.actor = actor,
              .target = target,
              .mapId = SubWorld.m_nMapId,
              .action = action,
              .framesLeft = kLongestWalkFrames};
    // The first step does not wait for the next frame. The walk may have arrived or been given up
    // when this returns, so true says only that the request was admitted.
    ZqTickPersonInteraction();
    return true;
}

static void Stop() {
    StopInPlace(l_walk.walking);
    l_walk = {};
}

static void Arrive() {
    // A copy, because Stop empties the record and the action may begin something new.
    const Interaction walk = l_walk;
    Stop();
    KPlayer& player = ClientPlayer();
    switch (walk.action) {
        case ZqPersonAction::Approach: break;
        case ZqPersonAction::ViewStall: player.OpenBaiTan(Npc[walk.target].m_dwServerId); break;
        case ZqPersonAction::Trade: player.TradeApplyStart(walk.target); break;
        case ZqPersonAction::TalkToNpc:
            player.m_nLastSelectedNpc = walk.target;  // also when no tap has chosen it
            player.DialogNpc(walk.target);
            Npc[walk.target].TurnTo(walk.actor);
            break;
    }
}

static void Step(int distance, int goal) {
    KPlayer& player = ClientPlayer();
    // The first step goes out at once; later ones wait until the pause since the last request to
    // move is over.
    if (l_walk.walking && !player.MayMove()) return;
    // Trade arrives by region, so the distance can be small enough while the walk is not done.
    // Half the distance then becomes the goal: at 100 it is 50. Below 4 it just waits for the
    // regions to fit or the frames to run out.
    if (l_walk.action == ZqPersonAction::Trade && distance <= goal) {  // near, and yet too many regions away
        if (distance < 4) return;
        goal = distance / 2;
    }

    const auto point = ApproachPoint(Npc[l_walk.actor].GetMpsPos(), Npc[l_walk.target].GetMpsPos(), goal);
    // With every direction blocked, or the goal already reached, the walk ends without its action.
    if (!point) return Stop();
    GoTo(*point, player.m_bRun);
    l_walk.walking = true;
}

void ZqTickPersonInteraction() {
    if (!ZqPersonInteractionPending()) return;
    // The frame that brings the count to 0 gives up, so of 270 frames 269 can still act.
    if (!IsStillPossible() || --l_walk.framesLeft <= 0) return ZqCancelPersonInteraction();

    const KNpc &own = Npc[l_walk.actor], &target = Npc[l_walk.target];
    // Once a step was sent, a character that is not ready is taken to be busy with another order.
    // The record is dropped without a stop, which would cut that order short.
    if (own.m_nAttackTarget || own.m_nObjectTarget || (l_walk.walking && !own.m_bReady)) {
        l_walk = {};  // the player has begun something else
        return;
    }
    // The frames run on during this wait.
    if (!own.m_bReady) return;  // it sets out after the blow that was under way

    const int reach = Reach(target, l_walk.action);
    const int distance = NpcSet.GetDistance(l_walk.target, l_walk.actor);
    if (distance < 0 || reach <= 0) return ZqCancelPersonInteraction();

    // Who has set out goes a little further than needed: the server sees the character somewhat behind.
    const int goal = reach - std::min(kCellSize / 2, reach / 4);
    // At a stall the reach is 80 and at most 20 comes off. A character that stands at 80 arrives
    // at once, while one that is walking goes on to the goal, which is 60 or more.
    const bool arrived = l_walk.action == ZqPersonAction::Trade ? AreInNeighbouringRegions(own, target)
                                                                : distance <= (l_walk.walking ? goal : reach);
    if (arrived) return Arrive();
    Step(distance, goal);
}

void ZqCancelPersonInteraction() {
    // After a change of map or character there is no walk left to stop, and only the record goes.
    if (l_walk.walking && IsSameActor()) StopInPlace(true);
    l_walk = {};
}

bool ZqPersonInteractionPending() { return l_walk.framesLeft > 0; }

void ZqClearLocalInteraction(int character, std::string_view /*reason*/) {
    if (!IsNpcIndex(character) || character != OwnNpcIndex()) return;
    l_walk = {};  // it does not stop for that
    EndErrand();
    Npc[character].SendSerCommand(NPCCMD::None);
}
