/*
 * Keeps the world's time, its delayed work and the lists of beings and things. A step moves the
 * time on, does the work that is due, lets minds think, runs the rules of the step and the second,
 * and flushes the clients last, so that they get all that the step said. Beings and things are
 * owned by the maps keyed by id, while each game map lists plain pointers to them; adding, moving
 * and removing must keep both in agreement.
 */
#include "sample/server/game/Realm.h"

#include "sample/server/game/Sight.h"

#include <algorithm>

namespace practice {

Realm::Realm(const std::string& worldFolder) : world(worldFolder), tables(world), items(world) {
    // The maps have to be there before the rules of the start run, as these are handed the
    // finished realm.
    for (const int id : {sample::MapId::Village, sample::MapId::Field, sample::MapId::Mine})
        m_maps.try_emplace(id, world, id);
    for (const auto start : rules.atStart) start(*this);
}

// --- Time and chance ------------------------------------------------------------------------------------------------

void Realm::Step() {
    // Work is taken out of the queue before it is called, so it may queue more. After puts that
    // into a later step, which lets the loop end.
    m_now++;
    while (!m_later.empty() && m_later.begin()->first <= m_now) m_later.extract(m_later.begin()).mapped()();
    if (!isCalm) LetMindsThink();
    for (const auto step : rules.eachStep) step(*this);
    if (m_now % kSecond == 0)
        for (const auto second : rules.eachSecond) second(*this);
    for (const Player* client : clients) client->link->Flush();
}

void Realm::LetMindsThink() {
    // The loop walks the map's own list, so a mind must not move, add or remove beings while it
    // thinks; After is the way to put that off.
    for (auto& [id, map] : m_maps)
        for (Being* being : map.beings)
            if (being->restsUntil <= m_now && being->mind && !being->busy && being->IsAlive() &&
                being->stunnedUntil <= m_now)
                being->restsUntil = m_now + being->mind->Think(*this, *being);
}

void Realm::After(Steps time, std::function<void()> work) {
    m_later.emplace(m_now + std::max(time, 1), std::move(work));
}

int Realm::Random(int least, int most) {
    // Both ends can come up: from 2 to 5 there are 4 values. The engine has a fixed seed, so the
    // same calls give the same numbers.
    return most <= least ? least : least + static_cast<int>(m_random() % (most - least + 1));
}

Point Realm::FreePointNear(const Map& map, Point centre, int radius) {
    constexpr int kTries = 20;
    // Points are drawn from a square, and those outside the circle count as failed tries. After 20
    // the centre is returned, without asking whether it is free.
    for (int i = 0; i < kTries; i++) {
        const Point point = centre + Point{Random(-radius, radius), Random(-radius, radius)};
        if (IsWithin(point, centre, radius) && map.IsFree(point)) return point;
    }
    return centre;
}

// --- Beings and things ----------------------------------------------------------------------------------------------

/// A guild message that begins with a player's id would be read as another one, were its low byte one of these two.
uint32_t Realm::NewId() {
    // The first id, 10000, is 0x2710 and ends in 0x10, so counting really starts at 10001. One
    // step is enough, as neither 0x11 nor 0x81 is barred.
    if (const uint8_t low = m_nextId & 0xFF; low == 0x10 || low == 0x80) m_nextId++;
    return m_nextId++;
}

Being* Realm::Find(uint32_t id) {
    const auto found = m_beings.find(id);
    return found == m_beings.end() ? nullptr : found->second.get();
}

Player* Realm::FindPlayer(uint32_t id) {
    Being* const being = Find(id);
    return being ? being->AsPlayer() : nullptr;
}

Player* Realm::FindPlayer(std::string_view name) {
    const auto letter = [](char byte) { return byte == kBlankInNames ? ' ' : byte; };
    Player* alike = nullptr;
    for (const auto& [id, being] : m_beings) {
        if (!being->AsPlayer() || !std::ranges::equal(being->name, name, {}, letter, letter)) continue;
        alike = being->AsPlayer();
        // An exact name ends the search; one that is merely alike is kept in case no exact one
        // follows.
        if (being->name == name) break;
    }
    return alike;
}

Thing* Realm::FindThing(uint32_t id) {
    const auto found = m_things.find(id);
    return found == m_things.end() ? nullptr : &found->second;
}

Being& Realm::Add(std::shared_ptr<Being> being) {
    being->map->beings.push_back(being.get());
    return *(m_beings[being->id] = being);
}

Thing& Realm::Add(const Thing& thing) {
    // Nodes of a std::map stay where they are, so the pointer in the map's list holds until the
    // thing is erased.
    Thing& added = m_things[thing.id] = thing;
    added.map->things.push_back(&added);
    return added;
}

void Realm::Move(Being& being, Map& map, Point to) {
    // Has to come first, while the being is still on its old map. The way is cleared below because
    // its goal lay there.
    LeaveSight(being);
    std::erase(being.map->beings, &being);
    being.map = &map;
    being.at = to;
    being.way = {};
    map.beings.push_back(&being);
}

void Realm::Remove(Being& being) {
    LeaveSight(being);
    std::erase(being.map->beings, &being);
    // The id is copied, since erasing may destroy the being and a reference into it would dangle.
    m_beings.erase(uint32_t{being.id});
}

void Realm::Remove(Thing& thing) {
    LeaveSight(thing);
    std::erase(thing.map->things, &thing);
    m_things.erase(uint32_t{thing.id});
}

}  // namespace practice
