#include "assistant/nav/KScenePlaceCVN.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "engine/app/Clock.h"
#include "engine/io/Files.h"
#include "scene/place/KScenePlaceC.h"

#include <algorithm>
#include <cmath>
#include <utility>

KScenePlaceCVN g_ScenePlaceVN;

// Map pixels.
static constexpr int kWaypointRadius = 100;
static constexpr int kServiceRadius = 64;
static constexpr int kClickRadius = 32;
static constexpr int kLeastProgress = 32;
static constexpr MapPoint kFarthestKick{256, 512};

static MapPoint Focus() { return g_ScenePlace.GetFocusPosition(); }
static bool HasZero(MapPoint point) { return point.x == 0 || point.y == 0; }
static bool IsTownFile(std::string_view name) { return name.find("/CityMaps/") != name.npos; }

// --- The map -----------------------------------------------------------------------------------------------------------

bool KScenePlaceCVN::LoadDataMap(int mapId) {
    constexpr std::string_view kSection = "Map_File";
    ResetAuto();
    m_MapId = mapId;
    m_graph = {};
    m_RouteNode = kNoNode;

    if (!m_MenuIni.IsSectionExist(kSection)) m_MenuIni.Load("\\maps\\MapMenu.ini");
    const std::string named = m_MenuIni.GetString(kSection, std::to_string(mapId));
    const std::string town = t_sprintf("maps/CityMaps/City%d.map", mapId);
    const std::string name = named.empty() ? town : "maps/" + named;
    return ReadGraph(name) || (!IsTownFile(name) && ReadGraph(town));
}

bool KScenePlaceCVN::ReadGraph(const std::string& name) {
    const engine::Bytes text = engine::readAsset(name);
    m_graph = CityGraph(engine::asText(text), IsTownFile(name));
    return !text.empty();
}

bool KScenePlaceCVN::IsCity() const {
    constexpr int kTowns[] = {1, 11, 37, 78, 80, 162, 176};
    return std::ranges::count(kTowns, m_MapId) > 0;
}

// --- Going to a service ------------------------------------------------------------------------------------------------

void KScenePlaceCVN::MoveTo(MapPoint point) { GoTo(point, true); }

static void Mount() {
    if (OwnNpc() && !OwnNpc()->m_bRideHorse && ClientPlayer().m_ItemList.GetEquipment(EquipPart::Horse))
        g_pCoreShell->OperationRequest(OperationKind::MotionState{OperationKind::Motion::ToggleRide});
}

/// The search starts at the goal, so that each node's previous one is the next to run to.
bool KScenePlaceCVN::PlanRoute(MapPoint from, MapPoint to) {
    const int start = NearestOf(m_graph.Nodes(), from);
    m_GoalNode = NearestOf(m_graph.Nodes(), to);
    if (!m_graph.Dijkstra(m_GoalNode, start)) return false;
    m_RouteNode = start;
    return true;
}

bool KScenePlaceCVN::RunningToPos(ServicePoint point) {
    const auto place = m_graph.PlaceOf(point);
    if (!place || (m_RouteNode == kNoNode && !PlanRoute(Focus(), *place))) return false;

    const int distance = Distance(Focus(), m_graph.Nodes()[m_RouteNode]);
    if (distance <= kWaypointRadius) {
        m_RouteNode = m_RouteNode == m_GoalNode ? kNoNode : m_graph.Previous(m_RouteNode);
        if (m_RouteNode == kNoNode) return false;
        Mount();
    }
    if (!IsLagMoving(Focus(), distance)) MoveTo(m_graph.Nodes()[m_RouteNode]);
    return true;
}

static int Scattered(int value, int farthest) { return WrapAdd(value, engine::random(2 * farthest + 1) - farthest); }

bool KScenePlaceCVN::IsLagMoving(MapPoint position, int distance) {
    constexpr int kMostLags = 3, kKicksInARow = 5, kMapOfEndlessKicks = 342;
    WalkState& walk = g_WalkState;
    if (distance > walk.m_nLastdZ - kLeastProgress) walk.m_nLagCount++;
    walk.m_nLastdZ = distance;
    if (walk.m_nLagCount <= kMostLags) return false;

    walk.m_nLagCount = 0;
    m_RouteNode = walk.m_nCurNode = walk.m_nPreNode = walk.m_nCurNodeStep = kNoNode;
    if (m_MapId != kMapOfEndlessKicks && walk.m_nTotalLagCount++ >= kKicksInARow)
        walk.m_nTotalLagCount = 0;
    else
        MoveTo({Scattered(position.x, kFarthestKick.x), Scattered(position.y, kFarthestKick.y)});
    return true;
}

/// 0: nobody. A character that only the client knows has no relation, and so is none.
static int PersonAt(MapPoint place) {
    for (int i = NpcSet.GetNextIdx(0); i; i = NpcSet.GetNextIdx(i))
        if (Npc[i].IsPlaced() && NpcSet.GetRelation(OwnNpcIndex(), i) & NpcRelation::Dialog &&
            Distance(Npc[i].GetMpsPos(), place) <= kServiceRadius)
            return i;
    return 0;
}

void KScenePlaceCVN::ClickToNpc(ServicePoint point) {
    constexpr int kCallsAfterClick = 5;
    const auto place = m_graph.PlaceOf(point);
    if (!place) return;
    if (m_nTimeWait > 0) {
        m_nTimeWait--;
        return;
    }
    const int person = PersonAt(*place);
    if (!person) return;
    if (Distance(Npc[person].GetMpsPos(), Focus()) > kClickRadius) return MoveTo(Npc[person].GetMpsPos());

    ClientPlayer().m_nSelectedNpc = ClientPlayer().m_nLastSelectedNpc = person;
    g_pCoreShell->LockSomeoneAction(person);
    m_nTimeWait = kCallsAfterClick;
}

void KScenePlaceCVN::NearestDriver() {
    using enum ServicePoint;
    int least = kFarAway;
    for (const ServicePoint driver : {Driver1, Driver2, Driver3, Driver4}) {
        const auto place = m_graph.PlaceOf(driver);
        if (!place || HasZero(*place) || Distance(*place, Focus()) >= least) continue;
        least = Distance(*place, Focus());
        m_DriverPoint = driver;
    }
}

ServicePoint KScenePlaceCVN::ChooseDriver(int wish) {
    if (const ServicePoint driver{wish}; driver >= ServicePoint::Driver1 && driver <= ServicePoint::Driver4)
        m_DriverPoint = driver;
    else
        NearestDriver();
    return m_DriverPoint;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KScenePlaceCVN::LoadNode(std::string_view text) {
    m_PathPoints.clear();
    while (!text.empty() && !text.starts_with(' ') && m_PathPoints.size() < kMostPathPoints) {
        const std::string_view pair = text.substr(0, text.find(' '));
        const size_t comma = pair.find(',');
        m_PathPoints.push_back({g_Atoi(pair), comma == pair.npos ? 0 : g_Atoi(pair.substr(comma + 1))});
        text.remove_prefix(std::min(pair.size() + 1, text.size()));
    }
}

void KScenePlaceCVN::PharseNode(MapPoint point) {
    if (HasZero(point)) return m_PathPoints.clear();
    while (!m_PathPoints.empty() && HasZero(m_PathPoints.back())) m_PathPoints.pop_back();
    if (m_PathPoints.size() < kMostPathPoints) m_PathPoints.push_back(point);
}

void KScenePlaceCVN::GetCurNode(bool onGraph) const {
    g_WalkState.m_nCurNode = NearestOf(onGraph ? m_graph.Nodes() : PathPoints(), Focus());
    g_WalkState.m_nCurNodeStep = kNoNode;
}

void KScenePlaceCVN::GetNextNode(bool onGraph) const {
    constexpr size_t kMostChoices = 10;
    int& current = g_WalkState.m_nCurNode;
    if (!onGraph) {
        current = current + 1 < std::ssize(m_PathPoints) ? current + 1 : 0;
        return;
    }
    if (!m_graph.IsNode(current)) return;

    const int previous = std::exchange(g_WalkState.m_nPreNode, current);
    std::vector<int> choices;
    for (int node = 0; m_graph.IsNode(node) && choices.size() < kMostChoices; node++)
        if (node != current && node != previous && m_graph.Weight(current, node) < kFarAway) choices.push_back(node);
    if (!choices.empty())
        current = choices[(OwnNpc() ? OwnNpc()->m_nFrameCounter : 0) % choices.size()];
    else if (previous != kNoNode)
        current = previous;
}

int KScenePlaceCVN::__getheight(MapPoint point, MapPoint a, MapPoint b) {
    if (a == b) return 0;
    const double alongX = double(b.x) - a.x, alongY = double(b.y) - a.y;
    const double area = alongX * (double(point.y) - a.y) - alongY * (double(point.x) - a.x);
    return static_cast<int>(std::min<double>(std::abs(area) / std::hypot(alongX, alongY), INT32_MAX));
}
