#pragma once

#include "sample/MapFiles.h"
#include "sample/server/game/Point.h"

#include <string>
#include <string_view>
#include <vector>

namespace practice {

struct Being;
struct Thing;

/// A row of a map's table of places: see `PlacesFile`.
struct Place {
    std::string kind, name;
    Point at;
    int radius = 0;
    int map = 0;
};

/// One map: its ground, its places, and who and what is on it now.
class Map {
public:
    Map(const std::string& world, int id);  ///< throws when its files are missing or damaged

    int Id() const { return m_id; }
    bool HasFightStance() const;

    bool IsFree(Point, Point fraction = {}) const;  ///< of the pixel, in `kFine`

    const std::vector<Place>& Places() const { return m_places; }
    const Place& PlaceOf(std::string_view name) const;  ///< the first of that name; throws when there is none
    Point Arrival(int fromMap = 0) const;               ///< for who comes from no neighbour, the general one
    const Place* ExitAt(Point) const;

    // In the order of their coming. The realm keeps both.
    std::vector<Being*> beings;
    std::vector<Thing*> things;

private:
    int m_id;
    ObstaclesHead m_head;
    std::string m_cells;
    std::vector<Place> m_places;
};

}  // namespace practice
