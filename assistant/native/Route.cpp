#include "assistant/native/Route.h"

#include "assistant/core/AutoSettings.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/send/Senders.h"

namespace native {

static bool HasReached(const KNpc& own, MapPoint point) {
    constexpr int kTooFar = 64;
    return DistanceSquare(own.GetMpsPos(), point) < kTooFar * kTooFar;
}

const RUAutoRoutePoint& CurrentRoutePoint(const Session& session, const RUAutoTrainSettings& train) {
    return train.Route[session.routeIndex < std::ssize(train.Route) ? session.routeIndex : 0];
}

bool IsOnCurrentMap(const RUAutoRoutePoint& point) { return point.Map < 1 || point.Map == CurrentMapId(); }

/// Nothing when the point lies on another map.
static std::optional<MapPoint> GoalOf(const Session& session, const RUAutoTrainSettings& train) {
    constexpr MapPoint kRing[] = {{96, 0}, {64, 64}, {0, 96}, {-64, 64}, {-96, 0}, {-64, -64}, {0, -96}, {64, -64}};
    const RUAutoRoutePoint& point = CurrentRoutePoint(session, train);
    if (!IsOnCurrentMap(point)) return {};
    const MapPoint aside =
        train.WanderAroundRoute ? kRing[(session.routeIndex + session.routeStep) % std::size(kRing)] : MapPoint{};
    return MapPoint{WrapAdd(point.X, aside.x), WrapAdd(point.Y, aside.y)};
}

static bool MoveToNextRoutePoint(Session& session, const KNpc& own, const RUAutoTrainSettings& train) {
    const int count = std::ssize(train.Route);
    if (session.routeIndex >= count) session.routeIndex = 0;
    auto goal = GoalOf(session, train);
    const auto number = [&] { return static_cast<uint32_t>(session.routeIndex) + 1; };
    if (goal && (HasReached(own, *goal) || session.routePoints.HasLaidAside(number()))) {
        session.routeStep++;
        if (session.routeIndex == count - 1 && !train.CircularRoute) return false;
        session.routeIndex = (session.routeIndex + 1) % count;
        goal = GoalOf(session, train);
    }
    if (!goal) return false;

    if (train.RideHorseOnMove && !own.m_bRideHorse && HasHorse() && !session.pauses.depart.Holds()) {
        SendClientCmdRide();
        return session.pauses.move.Acted(0.8s);
    }
    session.routePoints.RunTo(number(), *goal, /*byPath=*/true);
    return session.pauses.move.Acted(1s);
}

bool ProcessMove(Session& session, const AutoSettings& settings) {
    const KNpc* const own = AliveSelf();
    const bool goesForLoot = session.pauses.pick.Holds();
    if (session.pauses.move.Holds() || !own || own->m_nAttackTarget || goesForLoot || session.company) return false;
    const RUAutoTrainSettings& train = settings.RU.Train;
    if (train.Enable && !train.Route.empty() && MoveToNextRoutePoint(session, *own, train)) return true;

    if (!settings.Fight.FightVicinity || !session.IsOnOriginMap() || HasReached(*own, session.origin->point))
        return false;
    session.ReturnToOrigin();
    return session.pauses.move.Acted(1s);
}

}  // namespace native
