#pragma once

#include "sample/server/game/Being.h"
#include "sample/server/game/GameTables.h"
#include "sample/server/game/ItemTables.h"
#include "sample/server/game/Map.h"
#include "sample/server/game/Notes.h"
#include "sample/server/game/Requests.h"

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <string_view>

namespace practice {

/// The game's world on the server: maps, who and what is on them, time and chance. What happens there is the affair of
/// the subjects in `Rules`. It knows neither sockets nor clocks, so the same requests in the same steps have the same
/// outcome. Belongs to one thread.
class Realm {
public:
    explicit Realm(const std::string& worldFolder);  ///< throws what is wrong with the world's files
    Realm(const Realm&) = delete;

    const std::string world;
    const GameTables tables;
    const ItemTables items;
    const Rules rules;

    Notes notes;
    bool isCalm = false;     ///< no mind thinks
    bool givesKits = false;  ///< new characters get an item of every sort

    // --- Time and chance ---

    void Step();  ///< at its end each client gets what was said to it
    Steps Now() const { return m_now; }
    void After(Steps, std::function<void()> work);  ///< at the earliest in the next step; name beings by their ids

    int Random(int least, int most);
    bool Chance(int percent) { return Random(1, 100) <= percent; }
    Point FreePointNear(const Map&, Point, int radius);  ///< the point itself where chance finds none

    // --- Maps, beings and things ---

    std::map<int, Map>& Maps() { return m_maps; }
    Map& MapOf(int id) { return m_maps.at(id); }

    uint32_t NewId();
    /// What a request names may have gone since it was sent, which is no fault of the client's.
    bool WasGivenOut(uint32_t id) const { return id >= kFirstId && id < m_nextId; }

    // Null for what is not in the world.
    Being* Find(uint32_t id);
    Player* FindPlayer(uint32_t id);
    Player* FindPlayer(std::string_view name);  ///< a blank matches the byte that clients send for it
    Thing* FindThing(uint32_t id);

    Being& Add(std::shared_ptr<Being>);  ///< on its map, at its point
    Thing& Add(const Thing&);
    void Move(Being&, Map&, Point);  ///< out of everybody's sight; who sees it there is told anew
    // Those who watch it are told that it went. The reference is void afterwards.
    void Remove(Being&);
    void Remove(Thing&);

    std::vector<Player*> clients;  ///< the players who have a link

    /// What one subject keeps for itself, made at its first use.
    template <class Mine>
    Mine& State() {
        static char key;  // not the typeid, which takes private types of one name for the same
        std::any& state = m_states[&key];
        return state.has_value() ? std::any_cast<Mine&>(state) : state.emplace<Mine>();
    }

private:
    static constexpr uint32_t kFirstId = 10'000;

    void LetMindsThink();

    Steps m_now = 0;
    std::multimap<Steps, std::function<void()>> m_later;
    std::mt19937 m_random{13};
    uint32_t m_nextId = kFirstId;

    std::map<int, Map> m_maps;
    std::map<uint32_t, std::shared_ptr<Being>> m_beings;
    std::map<uint32_t, Thing> m_things;
    std::map<const char*, std::any> m_states;
};

}  // namespace practice
