#pragma once

#include "assistant/nav/CityGraph.h"
#include "base/data/KIniFile.h"

#include <string_view>
#include <vector>

/// Leads the own character through a town, from waypoint to waypoint, to the people whom the assistant needs.
class KScenePlaceCVN {
public:
    bool LoadDataMap(int mapId);  ///< false: the map has no graph
    bool IsCity() const;          ///< by the map's id, with a graph or without
    const CityGraph& Graph() const { return m_graph; }

    // --- Going to a service; each call is one step ---
    bool RunningToPos(ServicePoint point);  ///< false: it is at the waypoint beside it, or there is no way
    void ClickToNpc(ServicePoint point);    ///< runs up to who stands there, then speaks to them
    void NearestDriver();                   ///< chooses `DriverPoint`; without any the last choice stays
    ServicePoint ChooseDriver(int wish);    ///< that one of 1 to 4; for any other number the nearest
    ServicePoint DriverPoint() const { return m_DriverPoint; }

    /// Is told the distance that is left. True: it has too often not shrunk, and the character has been sent off at random.
    bool IsLagMoving(MapPoint position, int distance);
    static void MoveTo(MapPoint point);

private:
    bool ReadGraph(const std::string& name);
    bool PlanRoute(MapPoint from, MapPoint to);

    KIniFile m_MenuIni;  ///< names the graphs that have other files than a town's
    int m_MapId = 0;
    CityGraph m_graph;
    int m_RouteNode = kNoNode;  ///< the waypoint that it runs to
    int m_GoalNode = kNoNode;
    int m_nTimeWait = 0;  ///< calls of ClickToNpc that are still to be skipped
    ServicePoint m_DriverPoint = ServicePoint::None;

    // Nothing calls these yet.
    // They roam, from `g_WalkState.m_nCurNode` on: over the graph, or along a list of points.
public:
    void LoadNode(std::string_view text);  ///< "x,y x,y"
    void PharseNode(MapPoint point);       ///< appends it; a coordinate of 0 empties the list
    std::span<const MapPoint> PathPoints() const { return m_PathPoints; }
    void GetCurNode(bool onGraph) const;
    void GetNextNode(bool onGraph) const;
    static int __getheight(MapPoint point, MapPoint a, MapPoint b);  ///< its distance from the line through a and b

private:
    static constexpr size_t kMostPathPoints = 64;
    std::vector<MapPoint> m_PathPoints;
};

extern KScenePlaceCVN g_ScenePlaceVN;
