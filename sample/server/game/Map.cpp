#include "sample/server/game/Map.h"

#include "sample/Ids.h"
#include "sample/server/game/Table.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace practice {

Map::Map(const std::string& world, int id) : m_id(id), m_head{}, m_cells(ReadWorldFile(world, ObstaclesFile(id))) {
    std::memcpy(&m_head, m_cells.data(), std::min(m_cells.size(), sizeof(m_head)));
    m_cells.erase(0, sizeof(m_head));
    if (m_head.columns < 1 || m_head.rows < 1 || int64_t{m_head.columns} * m_head.rows != std::ssize(m_cells))
        throw std::runtime_error(ObstaclesFile(id) + " is damaged");

    for (const Table::Row row : Table(world, PlacesFile(id))) {
        const Point at{row.Number("X"), row.Number("Y")};
        m_places.push_back({row.Text("Kind"), row.Text("Name"), at, row.Number("Radius"), row.Number("Map")});
    }
    Arrival();
}

bool Map::HasFightStance() const { return m_id != sample::MapId::Village; }

bool Map::IsFree(Point point, Point fraction) const {
    if (point.x < m_head.left || point.y < m_head.top) return false;
    const Point inside = point - Point{m_head.left, m_head.top}, cell = CellOf(inside);
    if (cell.x >= m_head.columns || cell.y >= m_head.rows) return false;

    const auto obstacle = static_cast<uint8_t>(m_cells[cell.y * m_head.columns + cell.x]);
    if ((obstacle & 15) == 0) return true;
    const int x = inside.x % kCell * kFine + fraction.x, y = inside.y % kCell * kFine + fraction.y;
    switch (obstacle >> 4) {
        case 2: return x + y > kCell * kFine;
        case 3: return x < y;
        case 4: return x > y;
        case 5: return x + y < kCell * kFine;
        default: return false;
    }
}

const Place& Map::PlaceOf(std::string_view name) const {
    const auto found = std::ranges::find(m_places, name, &Place::name);
    if (found == m_places.end()) throw std::invalid_argument(PlacesFile(m_id) + " has no " + std::string(name));
    return *found;
}

Point Map::Arrival(int fromMap) const {
    for (const Place& place : m_places)
        if (place.kind == "arrival" && place.map == fromMap) return place.at;
    if (fromMap == 0) throw std::runtime_error(PlacesFile(m_id) + " has no general arrival");
    return Arrival();
}

const Place* Map::ExitAt(Point point) const {
    for (const Place& place : m_places)
        if (IsWithin(point, place.at, place.radius) && place.kind == "exit") return &place;
    return nullptr;
}

}  // namespace practice
