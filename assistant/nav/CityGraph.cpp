#include "assistant/nav/CityGraph.h"

#include "base/common/KStrBase.h"

#include <algorithm>

int NearestOf(std::span<const MapPoint> points, MapPoint from) {
    const auto nearest = std::ranges::min_element(points, {}, [&](MapPoint point) { return Distance(point, from); });
    if (nearest == points.end() || Distance(*nearest, from) >= kFarAway) return kNoNode;
    return static_cast<int>(nearest - points.begin());
}

/// Takes a line from the text. Nothing: it has no comma, or there is no whole line left.
static std::optional<MapPoint> GetXYZ(std::string_view& text) {
    const size_t end = text.find('\n');
    if (end == text.npos) return {};
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(end + 1);
    const size_t comma = line.find(',');
    if (comma == line.npos) return {};
    return MapPoint{g_Atoi(line.substr(0, comma)), g_Atoi(line.substr(comma + 1))};
}

static std::vector<MapPoint> ReadPoints(std::string_view& text, size_t most) {
    std::vector<MapPoint> points;
    for (std::optional<MapPoint> point; points.size() < most && (point = GetXYZ(text));) points.push_back(*point);
    return points;
}

CityGraph::CityGraph(std::string_view text, bool hasServicePoints) {
    if (hasServicePoints) m_ServicePoints = ReadPoints(text, kServicePoints);
    m_Nodes = ReadPoints(text, kMostNodes);
    m_Weights.assign(m_Nodes.size() * m_Nodes.size(), kFarAway);
    for (int node = 0; IsNode(node); node++) AddEdge(node, node);
    while (const auto edge = GetXYZ(text))
        if (IsNode(edge->x) && IsNode(edge->y)) AddEdge(edge->x, edge->y);
}

void CityGraph::AddEdge(int a, int b) {
    const int length = std::min(Distance(m_Nodes[a], m_Nodes[b]), kFarAway);
    m_Weights[a * m_Nodes.size() + b] = m_Weights[b * m_Nodes.size() + a] = length;
    m_MaxEdge = std::max(m_MaxEdge, length);
}

std::optional<MapPoint> CityGraph::PlaceOf(ServicePoint point) const {
    const auto index = static_cast<size_t>(point);
    if (index >= m_ServicePoints.size() || m_ServicePoints[index] == MapPoint()) return {};
    return m_ServicePoints[index];
}

bool CityGraph::Dijkstra(int from, int to) {
    if (!IsNode(from) || !IsNode(to)) return false;
    m_Previous.assign(m_Nodes.size(), from);
    std::vector<int> distance, open;
    for (int node = 0; IsNode(node); node++) {
        distance.push_back(Weight(from, node));
        open.push_back(node);
    }
    while (true) {  // `to` stays open, so there is always a nearest
        const auto nearest = std::ranges::min_element(open, {}, [&](int node) { return distance[node]; });
        const int via = *nearest;
        if (via == to || distance[via] >= kFarAway) return distance[to] < kFarAway;
        open.erase(nearest);
        for (const int node : open) {
            if (distance[via] + Weight(via, node) >= distance[node]) continue;
            distance[node] = distance[via] + Weight(via, node);
            m_Previous[node] = via;
        }
    }
}
