// Nothing calls these yet.

#include "ui/assistant/unopened/Movement.h"

#include "assistant/MatchName.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/send/Senders.h"

#include <algorithm>
#include <utility>

namespace earlier {

// Steers the character when it has no enemy: after a leader, back to its origin, or from node to
// node of the route or the map's graph. VLMove asks Follows first, then takes a point from
// BasePoint, and either walks there or lets Arrive choose what comes next. The progress is kept in
// g_WalkState, whose status is also written by Loot and whose current and previous nodes tell
// IsNpcInRange where fighting is allowed. VLMove and its helpers need the own character to exist,
// as OwnNpc() is dereferenced without a test.
static constexpr int kThere = 63, kFollowReach = 1200;
// Offsets from the base point: four at 160, four at 92, and last the base point itself, so that
// the gathering ends in the middle.
static constexpr MapPoint kGatherSteps[] = {{-160, 0}, {0, -160}, {160, 0}, {0, 160}, {-92, 0},
                                            {0, -92},  {92, 0},   {0, 92},  {}};
static constexpr int kLastGatherStep = std::size(kGatherSteps) - 1;

static MapPoint Origin() { return {OwnNpc()->m_nSpawnX, OwnNpc()->m_nSpawnY}; }

// An index outside the nodes, such as the negative one that stands for "no node yet", gives
// nothing instead of reading past the span.
static std::optional<MapPoint> NodeAt(std::span<const MapPoint> nodes, int index) {
    return index >= 0 && index < std::ssize(nodes) ? std::optional(nodes[index]) : std::nullopt;
}

// At the origin a circle of WalkRange counts; with no mode chosen, or on an empty graph, every
// point is in range. On a route or graph, the point must lie near the current node, or beside the
// way from the previous node to it.
bool IsNpcInRange(const State& state, MapPoint point) {
    const CityGraph& graph = g_ScenePlaceVN.Graph();
    const bool onGraph = state.IsOn("IsMoveMap");
    const int radius = state.Number("WalkRange");
    if (onGraph && graph.Nodes().empty()) return true;
    if (!onGraph && state.IsOn("IsXiTong")) return Distance(point, Origin()) <= radius;
    if (!onGraph && !state.IsOn("IsMoveRoute")) return true;

    const auto nodes = onGraph ? graph.Nodes() : g_ScenePlaceVN.PathPoints();
    const auto current = NodeAt(nodes, g_WalkState.m_nCurNode), previous = NodeAt(nodes, g_WalkState.m_nPreNode);
    if (!current) return false;
    // On the graph the distances come from its edges: with a longest edge of 1200 the circle is
    // 300, and along an edge of weight 800 the strip reaches 200 to the side.
    if (Distance(point, *current) <= (onGraph ? graph.MaxEdge() / 4 : radius)) return true;
    if (!onGraph && !state.IsOn("IsKillWhileMove")) return false;
    if (!previous) return true;
    const int beside = onGraph ? graph.Weight(g_WalkState.m_nPreNode, g_WalkState.m_nCurNode) / 4 : radius;
    return KScenePlaceCVN::__getheight(point, *previous, *current) <= beside;
}

void Mount() {
    if (!OwnNpc()->m_bRideHorse) SendClientCmdRide();
}

void SitIfIdle() {
    KNpc& own = *OwnNpc();
    if (own.m_nActionState != NpcActionState::Stand || own.m_bRideHorse) return;
    own.SendSerCommand(NPCCMD::Sit);
    SendClientCmdSit(true);
}

void Movement::VLMove() {
    int& status = g_WalkState.m_nStatus;
    // kToObject is set by Loot::SearchObj; a move order given here would turn the character away
    // from the object.
    if (g_WalkState.m_nEnemyIdx || InTown() || status == kToObject) return;
    KNpc& own = *OwnNpc();
    if (Follows(own)) return;
    if (m_state.IsOn("IsMoveRand")) {
        status = kIdle;
        return;
    }
    const std::optional<MapPoint> base = BasePoint();
    if (!base) return;

    const bool gathers = m_state.IsOn("IsGatherNpc") && !m_state.IsOn("IsXiTong");
    // A lambda because the loop below advances m_gatherStep and needs the new point each time.
    // From a base of (1000, 1000), step 0 gives (840, 1000). Steps that are already within kThere
    // are skipped, up to the last.
    const auto pointOf = [&] {
        const MapPoint step = gathers ? kGatherSteps[m_gatherStep] : MapPoint{};
        return MapPoint{base->x + step.x, base->y + step.y};
    };
    while (gathers && m_gatherStep < kLastGatherStep && Distance(own.GetMpsPos(), pointOf()) <= kThere) m_gatherStep++;
    const MapPoint point = pointOf();
    g_WalkState.m_nOrgX = point.x;
    g_WalkState.m_nOrgY = point.y;

    const int distance = Distance(own.GetMpsPos(), point);
    if (distance <= kThere) return Arrive();
    if (status > kToNextNode || (m_checksProgress() && g_ScenePlaceVN.IsLagMoving(own.GetMpsPos(), distance))) return;
    KScenePlaceCVN::MoveTo(point);
}

/// True: it is on its way to the one whom it follows.
bool Movement::Follows(KNpc& own) {
    const auto isNear = [&](const KNpc& npc) {
        return npc.IsPlaced() && Distance(own.GetMpsPos(), npc.GetMpsPos()) < kFollowReach;
    };
    // Cleared on each call and set again just when the leader is found, so a lost leader leaves no
    // old index behind.
    const int before = std::exchange(m_state.followed, 0);
    if (!m_state.FollowsSomebody()) return false;
    // The leader was made the attack target while the character ran after him. Once he is out of
    // reach, the target must go too.
    if (before && before == own.m_nAttackTarget && !isNear(Npc[before])) own.m_nAttackTarget = 0;
    const auto leader = std::ranges::find_if(Npc, [&](const KNpc& npc) {
        const auto equals = npc.IsPlayerKind() ? PlayerNameEquals : NameEquals;
        return npc.InUse() && &npc != &own && equals(npc.m_szName, m_state.Text("Follow")) && isNear(npc);
    });
    if (leader == Npc.end()) return false;

    m_state.followed = leader->m_nPoolIndex;
    const bool isBehind = Distance(own.GetMpsPos(), leader->GetMpsPos()) > m_state.Number("GongJiFanWei");
    g_WalkState.m_nStatus = isBehind ? kJoining : kIdle;
    // Close enough to the leader, the result is false although m_state.followed is set, so VLMove
    // goes on with its other ways of moving.
    if (!isBehind) return false;
    own.m_nAttackTarget = m_state.followed;
    Mount();
    KScenePlaceCVN::MoveTo(leader->GetMpsPos());
    return true;
}

std::optional<MapPoint> Movement::BasePoint() const {
    if (m_state.IsOn("IsXiTong")) return Origin();
    const bool onGraph = !m_state.IsOn("IsMoveRoute");
    const auto nodes = onGraph ? g_ScenePlaceVN.Graph().Nodes() : g_ScenePlaceVN.PathPoints();
    // Without a current node, GetCurNode has to choose one before NodeAt can find it. A node with
    // x or y at 0 counts as no point.
    if (!nodes.empty() && g_WalkState.m_nCurNode < 0) {
        g_ScenePlaceVN.GetCurNode(onGraph);
        g_WalkState.m_nStatus = kJoining;
    }
    const auto node = NodeAt(nodes, g_WalkState.m_nCurNode);
    return node && node->x && node->y ? node : std::nullopt;
}

void Movement::Arrive() const {
    int& status = g_WalkState.m_nStatus;
    // Reaching a node first just turns the status into kArrived. The next node is chosen in a call
    // that finds the status at kIdle.
    if (status == kJoining || status == kToNextNode) status = kArrived;
    if (status != kIdle) return;
    if (m_state.IsOn("IsXiTong")) return SitIfIdle();
    if (ClientPlayer().m_ItemList.GetEquipment(EquipPart::Horse)) Mount();
    g_ScenePlaceVN.GetNextNode(!m_state.IsOn("IsMoveRoute"));
    status = kToNextNode;
}

}  // namespace earlier
