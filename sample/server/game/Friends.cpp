#include "sample/server/game/Friends.h"

#include "base/text/Literals.h"
#include "sample/server/game/Deal.h"
#include "sample/server/game/Realm.h"

#include <algorithm>

namespace practice {

namespace {

constexpr uint8_t kFamily = 7;
constexpr size_t kName = 6, kNameField = 32, kResult = kName + kNameField;

enum class Kind : uint8_t { Request = 0, Answer = 1, Removal = 3, Lists = 5, Presence = 6 };

struct Relations {
    /// By the list's name.
    std::map<std::string, std::set<std::string>> lists{{"BlackList", {Tcvn3("Hắc Phong")}}};
    std::set<std::string> askers;  ///< who wait for an answer
};

struct Books {
    std::map<std::string, Relations> byName;
};

}  // namespace

static Relations& RelationsOf(Realm& realm, const std::string& name) { return realm.State<Books>().byName[name]; }

// --- Telling ----------------------------------------------------------------------------------------------------------

static Message Says(Kind kind, size_t size) { return Message(GameAnswer::Friend, size).Put(3, kFamily).Put(4, kind); }

static Message About(Kind kind, const std::string& name, size_t size = kResult) {
    return Says(kind, size).Text(kName, name.substr(0, kNameField - 1));
}

static Message Presence(const std::string& name, bool isThere) {
    return Says(Kind::Presence, kName + name.size() + 1).Put(5, isThere).Text(kName, name);
}

static Message Entry(const std::string& list, const std::string& name, bool isThere) {
    constexpr char kGroup = 1, kMember = 2;
    const std::string rows = kGroup + list + '\0' + kMember + char{isThere} + name + '\0';
    return Says(Kind::Lists, kName + rows.size()).Text(kName, rows);
}

static void TellLists(Realm& realm, Player& player) {
    for (const auto& [list, names] : RelationsOf(realm, player.name).lists)
        for (const std::string& name : names) player.Send(Entry(list, name, realm.FindPlayer(name)));
}

static void TellPresence(Realm& realm, const Player& player, bool isThere) {
    for (const Player* client : realm.clients)
        if (std::ranges::any_of(RelationsOf(realm, client->name).lists,
                                [&](const auto& list) { return list.second.contains(player.name); }))
            client->Send(Presence(player.name, isThere));
}

// --- Changes ----------------------------------------------------------------------------------------------------------

static void Enlist(Realm& realm, const Player& owner, const std::string& list, const Player& other) {
    RelationsOf(realm, owner.name).lists[list].insert(other.name);
    owner.Send(Entry(list, other.name, true));
}

void MakeEnemies(Realm& realm, Player& one, Player& other) {
    Enlist(realm, one, "Enemy", other);
    Enlist(realm, other, "Enemy", one);
}

static void Answer(Realm& realm, Player& asked, Player& asker, bool refuses) {
    if (!RelationsOf(realm, asked.name).askers.erase(asker.name)) return;
    asker.Send(About(Kind::Answer, asked.name, kResult + 1).Put(kResult, refuses));
    if (refuses) return;
    RelationsOf(realm, asker.name).lists["Friend"].insert(asked.name);
    Enlist(realm, asked, "Friend", asker);
}

static void Ask(Realm& realm, Player& asker, Player& asked) {
    if (RelationsOf(realm, asker.name).lists["Friend"].contains(asked.name))
        return TellNotice(asker, "Hai người đã là hảo hữu.");
    RelationsOf(realm, asked.name).askers.insert(asker.name);
    if (!asked.link) return Answer(realm, asked, asker, false);
    asked.Send(About(Kind::Request, asker.name));
}

/// A client takes the name off all its lists. A friendship ends on both sides.
static void Strike(Realm& realm, const std::string& owner, const std::string& name) {
    auto& lists = RelationsOf(realm, owner).lists;
    const bool wasFriend = lists["Friend"].contains(name);
    for (auto& [list, names] : lists) names.erase(name);
    if (const Player* const player = realm.FindPlayer(owner)) player->Send(About(Kind::Removal, name));
    if (wasFriend) Strike(realm, name, owner);
}

static bool ServeFriends(Realm& realm, Player& player, Request request) {
    const auto kind = Get<Kind>(request, 4);
    if (request.size() != kResult + (kind == Kind::Answer) || request[3] != kFamily) return false;
    const std::string name = GetText(request, kName, kNameField);
    Player* const other = realm.FindPlayer(name);
    if (kind == Kind::Removal)
        Strike(realm, player.name, name);
    else if (kind != Kind::Request && kind != Kind::Answer)
        return false;
    else if (!other || other == &player)
        TellIsAway(player);
    else if (kind == Kind::Request)
        Ask(realm, player, *other);
    else
        Answer(realm, player, *other, request[kResult] != 0);
    return true;
}

void AddFriends(Rules& rules) {
    rules.requests.push_back({GameRequest::Friend, ServeFriends});
    rules.atEntering.push_back([](Realm& realm, Player& player) {
        TellLists(realm, player);
        TellPresence(realm, player, true);
    });
    rules.atLeaving.push_back([](Realm& realm, Player& player) { TellPresence(realm, player, false); });
    rules.atVisit.push_back(Ask);
}

}  // namespace practice
