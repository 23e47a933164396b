#pragma once

#include "assistant/nav/WalkState.h"
#include "core/world/Place.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

/// The people of a town whom the assistant may want, in the order of the graph's file.
enum class ServicePoint {
    None = -1,
    Repository,
    Driver1,
    Driver2,
    Driver3,
    Driver4,
    Groceries,
    Pharmacy,
    Reputation,
    Blacksmith,
    Postman,
    Yesou,
    Horseman,
    Reserved1,
    Reserved2,
    Reserved3,
};

/// The index of the nearest point, the first among equals; kNoNode without one.
int NearestOf(std::span<const MapPoint> points, MapPoint from);

/// The waypoints of a map, the straight ways between them, and where its services are. Its file has three sections of lines
/// "a,b". A section ends when it is full or with a line without a comma; a last line without a line feed does not count.
///
///     x,y    up to 15 service points; (0, 0): there is none. Only a town's file has this section
///     x,y    up to 128 waypoints
///     a,b    a way between two waypoints, which count from 0
class CityGraph {
public:
    static constexpr size_t kServicePoints = 15, kMostNodes = 128;

    CityGraph() = default;
    CityGraph(std::string_view text, bool hasServicePoints);

    std::optional<MapPoint> PlaceOf(ServicePoint point) const;
    std::span<const MapPoint> Nodes() const { return m_Nodes; }
    bool IsNode(int index) const { return index >= 0 && index < std::ssize(m_Nodes); }
    int Weight(int a, int b) const { return m_Weights[a * m_Nodes.size() + b]; }  ///< kFarAway without a way

    bool Dijkstra(int from, int to);  ///< true: `to` can be reached
    /// After that, for a node of the shortest path: its neighbour towards `from`.
    int Previous(int node) const { return m_Previous[node]; }

private:
    void AddEdge(int a, int b);

    std::vector<MapPoint> m_ServicePoints, m_Nodes;
    std::vector<int> m_Weights;  ///< a row for each node
    std::vector<int> m_Previous;
    int m_MaxEdge = 0;

    // Nothing calls these yet.
public:
    int MaxEdge() const { return m_MaxEdge; }
};
