#include "sample/server/game/Entering.h"

#include "sample/server/game/Deal.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Walking.h"

namespace practice {

constexpr Steps kPingEvery = 3 * kSecond;

std::shared_ptr<Player> NewPlayer(Realm& realm, const std::string& name, int sex, int series) {
    auto player = std::make_shared<Player>();
    player->id = realm.NewId();
    player->kind = BeingKind::Player;
    player->name = name;
    player->sex = sex;
    player->series = series;
    player->gait = realm.tables.playerGait;
    player->map = &realm.MapOf(sample::MapId::Village);
    player->at = player->map->Arrival();
    for (const auto create : realm.rules.atCreation) create(realm, *player);
    return player;
}

Player& PlayerOf(Realm& realm, Character& character) {
    if (!character.player) character.player = NewPlayer(realm, character.name, character.sex, character.series);
    return *character.player;
}

// --- Pings ----------------------------------------------------------------------------------------------------------

static void Ping(Link& link) { link.Send(Message(GameAnswer::Ping).Put(1, ++link.pings)); }

static void AwaitClient(const Player& player) {
    if (!player.link) return;
    Ping(*player.link);
    player.link->awaitedPing = player.link->pings;
}

static bool AnswerPing(Realm&, Player& player, Request request) {
    Link& link = *player.link;
    if (link.awaitedPing <= Get<uint32_t>(request, 1)) link.awaitedPing.reset();
    link.Send(Message(GameAnswer::ReplyPing).Put(1, Get<uint32_t>(request, 5)));
    return true;
}

// --- Entering -------------------------------------------------------------------------------------------------------

static Message World(const Realm& realm, const Player& player) {
    // A skill that the client has just been told of cools down as if it had been cast in frame 0.
    constexpr Steps kFirstFrame = 3600 * kSecond;
    const Point region = RegionOf(player.at);
    return Message(GameAnswer::SyncWorld)
        .Put(1, player.map->Id())
        .Put(9, region.y << 16 | region.x)
        .Put(14, kFirstFrame + realm.Now());
}

static Message OwnFigures(const Player& player) {
    constexpr uint8_t kNoFaction = 255;
    Message message(GameAnswer::SyncCurPlayer);
    message.Put(1, player.id)
        .Put<uint8_t>(5, player.level)
        .Put<uint8_t>(10, player.sex)
        .Put<uint8_t>(12, player.series);
    message.Put<uint16_t>(6, player.mostLife).Put<uint16_t>(8, player.mostStamina).Put<uint16_t>(13, player.mostMana);
    message.Put<uint16_t>(19, player.attributePoints).Put<uint16_t>(25, player.skillPoints);
    message.Put<uint16_t>(21, player.energy).Put<uint16_t>(27, player.strength).Put<uint16_t>(29, player.dexterity);
    message.Put<uint16_t>(31, player.vitality).Put(33, player.experience).Put(46, kNoFaction).Put(51, kNoFaction);
    return message.Put(56, player.bag.money.stored).Put(60, player.bag.money.carried);
}

static Message OwnSkills(const Player& player) {
    constexpr size_t kHead = 3, kRow = 6;
    Message message(GameAnswer::SyncAllSkill, kHead + kRow * player.skills.size());
    for (size_t at = kHead; const auto& [skill, level] : player.skills) {
        message.Put<uint16_t>(at, skill).Put<uint8_t>(at + 2, level);
        at += kRow;
    }
    return message;
}

/// The client keeps monsters and things until it is told that they went, whatever else happens.
static void TakeAllBack(Player& player) {
    for (const uint32_t id : std::exchange(player.toldBeings, {})) player.Send(Report::Gone(id));
    for (const uint32_t id : std::exchange(player.toldThings, {})) player.Send(Report::ThingGone(id));
}

void Enter(Realm& realm, Player& player, Map& map, Point at) {
    for (const auto depart : realm.rules.atDeparture) depart(realm, player);
    Interrupt(player);
    player.page = nullptr;
    realm.Move(player, map, at);
    if (!player.link) return;

    TakeAllBack(player);
    player.Send(World(realm, player));
    player.Send(Report::Whole(player));  // the figures are for a character that the client knows
    player.Send(OwnFigures(player));     // they empty the bag
    player.Send(OwnSkills(player));
    for (const OwnedItem& item : player.bag.Items()) player.Send(Bag::Describe(item));
    player.Send(Report::Looks(realm, player));
    player.Send(Report::Title(player));
    player.Send(Report::Pools(player));
    for (const auto add : realm.rules.atEntering) add(realm, player);
    LookAround(realm, player);
    player.Send(Message(GameAnswer::SyncEnd));
    AwaitClient(player);
}

void Travel(Realm& realm, Player& player, Map& map, Point to) {
    if (&map != player.map) return Enter(realm, player, map, to);
    Interrupt(player);
    player.at = to;
    player.way = {};
    TellAll(player, Message(GameAnswer::SetNpcPosition).Put(1, player.id).Put(5, to.y).Put(9, to.x));
    AwaitClient(player);
}

static void TakeExits(Realm& realm) {
    for (Player* client : realm.clients) {
        const Place* const exit = client->IsAlive() ? client->map->ExitAt(client->at) : nullptr;
        if (!exit) continue;
        Map& next = realm.MapOf(exit->map);
        Enter(realm, *client, next, next.Arrival(client->map->Id()));
    }
}

// --- Logging in and out ---------------------------------------------------------------------------------------------

void LogIn(Realm& realm, Character& character, Link& link) {
    Player& player = PlayerOf(realm, character);
    if (player.link) HangUp(realm, *player.link);
    realm.Add(character.player);
    realm.clients.push_back(&player);
    player.link = &link;
    link.player = &player;
    if (player.IsAlive())
        Enter(realm, player, *player.map, player.at);
    else
        Revive(realm, player);
}

void LogOut(Realm& realm, Link& link) {
    if (!link.player) return;
    Player& player = *std::exchange(link.player, nullptr);
    for (const auto leave : realm.rules.atLeaving) leave(realm, player);
    Interrupt(player);
    LeaveSight(player);
    player.link = nullptr;
    std::erase(realm.clients, &player);
    realm.Remove(player);
}

void HangUp(Realm& realm, Link& link) {
    LogOut(realm, link);
    link.End();
}

void SendAway(Realm& realm, Link& link, uint16_t port, std::span<const uint8_t, 16> pass) {
    LogOut(realm, link);
    Message message(GameAnswer::SwitchServer);
    message.Text(3, {reinterpret_cast<const char*>(pass.data()), pass.size()});
    link.Send(message.Text(19, {"\x7F\0\0\1", 4}).Put(23, port));
}

static bool TakeCheckValues(Realm&, Player& player, Request request) {
    if (player.link->checkWord) return false;
    player.link->checkWord = Get<uint32_t>(request, 1) ^ Get<uint32_t>(request, 5);
    return true;
}

static bool Leave(Realm& realm, Player& player, Request) {
    HangUp(realm, *player.link);
    return true;
}

/// A player who leaves would entrust the character to the server, which cannot play for anybody.
static bool RefuseToPlayOn(Realm&, Player& player, Request request) {
    constexpr size_t kName = 33, kLongestName = 32;
    if (GetText(request, kName, kLongestName) != player.name) return false;
    TellNotice(player, "Máy chủ này không chơi thay khi bạn rời mạng.");
    return true;
}

void AddEntering(Rules& rules) {
    rules.requests.push_back({GameRequest::SyncEndReply, TakeCheckValues});
    rules.requests.push_back({GameRequest::PingReply, AnswerPing});
    rules.requests.push_back({GameRequest::Logout, Leave});
    rules.requests.push_back({GameRequest::Offline, RefuseToPlayOn});
    rules.eachStep.push_back(TakeExits);
    rules.eachSecond.push_back([](Realm& realm) {
        if (realm.Now() % kPingEvery == 0)
            for (const Player* client : realm.clients) Ping(*client->link);
    });
}

}  // namespace practice
