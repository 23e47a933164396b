// What tests and benchmarks can have the game server do.

#include "sample/server/PracticeServer.h"
#include "sample/server/game/Chat.h"
#include "sample/server/game/Crowd.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Experience.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Monsters.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Visits.h"
#include "sample/server/game/Walking.h"

#include <stdexcept>

namespace practice {

// Orders that need the realm pass through here. They capture locals by reference and read them as
// soon as this returns, so m_wire.Do() must have finished the work by then. A server without a
// realm throws before anything is handed over.
void PracticeServer::Do(const std::function<void(Realm&)>& work) {
    if (!m_realm) throw std::logic_error("the practice server has no world");
    m_wire.Do([&] { work(*m_realm); });
}

// The character is looked up inside the work, next to the use of its player. An unknown name
// throws from there, and the caller's work is not run.
void PracticeServer::Do(const std::string& name, const std::function<void(Realm&, Player&)>& work) {
    Do([&](Realm& realm) {
        Character* const character = m_accounts.Find(name);
        if (!character) throw std::invalid_argument("there is no character " + name);
        work(realm, PlayerOf(realm, *character));
    });
}

Notes PracticeServer::TakeNotes() {
    Notes notes;
    // The exchange leaves empty notes behind, so each note is handed out once.
    Do([&](Realm& realm) { notes = std::exchange(realm.notes, {}); });
    return notes;
}

// --- Characters -----------------------------------------------------------------------------------------------------

PracticeServer::Ticket PracticeServer::Admit(const std::string& name, int sex, int series) {
    // Goes to m_wire directly, so it needs no realm. For a character that exists already, sex and
    // series are ignored, and the new pass voids an earlier one.
    Ticket ticket{m_gamePorts[0]};
    m_wire.Do([&] {
        // The blank keeps the account from all logins.
        if (!m_accounts.Find(name))
            m_accounts.LogIn("of " + name, "")
                ->characters.push_back({name, static_cast<uint8_t>(sex), static_cast<uint8_t>(series)});
        ticket.pass = m_passes.Issue(name);
    });
    return ticket;
}

Point PracticeServer::PlaceOf(int map, std::string_view name) {
    Point point;
    Do([&](Realm& realm) { point = realm.MapOf(map).PlaceOf(name).at; });
    return point;
}

void PracticeServer::Put(const std::string& character, int map, Point point) {
    Do(character, [&](Realm& realm, Player& player) {
        // A player with a link is moved by Travel(); without one there is only a place to set, and
        // it is set directly.
        if (player.link) return Travel(realm, player, realm.MapOf(map), point);
        player.map = &realm.MapOf(map);
        player.at = point;
    });
}

Point PracticeServer::PositionOf(const std::string& character) {
    Point point;
    Do(character, [&](Realm&, Player& player) { point = player.at; });
    return point;
}

uint32_t PracticeServer::GiveItem(const std::string& character, sample::ItemKind kind, int level, int count) {
    uint32_t id = 0;
    Do(character, [&](Realm& realm, Player& player) {
        // The qualified name is needed: the member of the same name hides the free function.
        id = practice::GiveItem(realm, player, realm.items.Plain(kind, level).goods, count);
    });
    return id;
}

uint32_t PracticeServer::GiveGoldItem(const std::string& character, int index) {
    uint32_t id = 0;
    Do(character,
       [&](Realm& realm, Player& player) { id = practice::GiveItem(realm, player, realm.items.Gold(index).goods); });
    return id;
}

void PracticeServer::GiveKits() {
    Do([](Realm& realm) { realm.givesKits = true; });
}

void PracticeServer::GiveExperience(const std::string& character, int amount) {
    Do(character, [&](Realm& realm, Player& player) { practice::GiveExperience(realm, player, amount); });
}

void PracticeServer::Hurt(const std::string& character, int damage) {
    Do(character, [&](Realm& realm, Player& player) { practice::Hurt(realm, player, damage); });
}

void PracticeServer::SendLine(const std::string& character, const std::string& key, std::string_view sender,
                              std::string_view bytes) {
    Do(character, [&](Realm& realm, Player& player) {
        // An empty key means a whisper; any other is the key of a channel.
        player.Send(key.empty() ? WhisperLine(sender, bytes) : ChannelLine(ChannelOf(realm, key), sender, bytes));
    });
}

// --- The others -----------------------------------------------------------------------------------------------------

uint32_t PracticeServer::PlaceMonster(std::string_view figure, int map, Point point) {
    uint32_t id = 0;
    // Only the id leaves the work, so no caller holds on to a being of the realm.
    Do([&](Realm& realm) { id = Spawn(realm, realm.tables.FigureOf(figure), realm.MapOf(map), point).id; });
    return id;
}

void PracticeServer::Calm(bool isCalm) {
    Do([&](Realm& realm) {
        // Calming also halts each being that has a mind, on every map; ending the calm just clears
        // the flag.
        realm.isCalm = isCalm;
        for (auto& [id, map] : realm.Maps())
            for (Being* being : map.beings)
                if (isCalm && being->mind) Halt(*being);
    });
}

std::string PracticeServer::Visit(const std::string& character) {
    std::string name;
    Do(character, [&](Realm& realm, Player& player) {
        // Without a visitor the name stays empty.
        if (const Player* const visitor = practice::Visit(realm, player)) name = visitor->name;
    });
    return name;
}

void PracticeServer::Crowd(int characters) {
    Do([&](Realm& realm) { SetCrowd(realm, characters); });
}

// --- Connections ----------------------------------------------------------------------------------------------------

void PracticeServer::Tell(MessageKind request, Conduct conduct, std::optional<uint8_t> subKind) {
    Do([&](Realm& realm) { SetConduct(realm, request, conduct, subKind); });
}

void PracticeServer::Flood(bool floods) {
    constexpr int kMessagesInAPayload = 100;
    const Message nobody(GameAnswer::RequestNpcFail);
    const std::span<const uint8_t> bytes = nobody;
    // Starts from fresh faults each time, so Flood(false) passes on an empty flood and whatever
    // else Faults holds by default. Otherwise the payload is 100 copies of one message, end to
    // end.
    Faults faults;
    for (int i = 0; floods && i < kMessagesInAPayload; i++)
        faults.flood.insert(faults.flood.end(), bytes.begin(), bytes.end());
    SetGameFaults(faults);
}

// For orders that need a live connection; a player without a link makes them throw.
static Link& LinkOf(const Player& player) {
    if (!player.link) throw std::invalid_argument(player.name + " is not in the world");
    return *player.link;
}

void PracticeServer::Cut(const std::string& character) {
    Do(character, [](Realm& realm, Player& player) { HangUp(realm, LinkOf(player)); });
}

void PracticeServer::Switch(const std::string& character, int map) {
    Do(character, [&](Realm& realm, Player& player) {
        // Hands over the second game port, where Admit() gives the first, and a new pass, which
        // voids an earlier one.
        SendAway(realm, LinkOf(player), m_gamePorts[1], m_passes.Issue(character));
        // Map 0 means no change of place, as does the map the player is on. Put() goes through
        // Do() again from within the work, so m_wire.Do() must allow nested calls.
        if (map && map != player.map->Id()) Put(character, map, realm.MapOf(map).Arrival());
    });
}

}  // namespace practice
