/*
 * Keeps what a client has been told in step with what its player can see. LookAround compares the
 * distance rules of Sees with the `watchers` lists of the beings and things on the map, sends what
 * came or went, and changes the lists to match. TellOthers, Refresh and the two Ask functions go
 * by the same lists. These hold bare pointers, so a client's player has to go through LeaveSight
 * before it leaves the map or is deleted.
 */
#include "sample/server/game/Sight.h"

#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"

#include <algorithm>
#include <cstdlib>

namespace practice {

constexpr int kSightCells = 31;

// Each axis counts for itself, so the area is a square with its edges included: 31 cells to each
// side make 63 by 63.
static bool IsNear(Point a, Point b, int most) { return std::abs(a.x - b.x) <= most && std::abs(a.y - b.y) <= most; }

// The player's own region and the eight around it, on the same map. For things that is the whole
// rule; beings must also be near enough in cells.
static bool IsInRegions(const Player& player, const Visible& other) {
    return other.map == player.map && IsNear(RegionOf(player.at), RegionOf(other.at), 1);
}

bool Sees(const Player& player, const Thing& thing) { return IsInRegions(player, thing); }

bool Sees(const Player& player, const Being& being) {
    return IsInRegions(player, being) && IsNear(CellOf(player.at), CellOf(being.at), kSightCells);
}

// Goes by what the client has been told, which can differ from what Sees says until the next
// LookAt.
static bool Watches(const Player& player, const Visible& other) {
    for (const Player* watcher : other.watchers)
        if (watcher == &player) return true;
    return false;
}

// --- Telling --------------------------------------------------------------------------------------------------------

void TellOthers(const Visible& subject, Link::Bytes message) {
    for (const Player* watcher : subject.watchers) watcher->Send(message);
}

// LookAt passes over the player itself, so it is not in its own `watchers` and has to be served
// apart.
void TellAll(const Being& being, Link::Bytes message) {
    if (const Player* const player = being.AsPlayer()) player->Send(message);
    TellOthers(being, message);
}

// Also answers a client that asks again, so it leaves the `watchers` as they are; entering the
// client there is the work of Show.
void Introduce(Realm& realm, const Being& being, Player& to) {
    to.Send(Report::Whole(being));
    if (const Player* const player = being.AsPlayer()) {
        to.Send(Report::Looks(realm, *player));
        to.Send(Report::Title(*player));
        if (WearsVisual(*player)) to.Send(Report::Visuals(realm, *player));
        if (player->aura || player->shield) to.Send(Report::StateGraphics(*player));
    }
    if (being.IsMoving()) to.Send(Report::Motion(being));
}

// --- Coming and going -----------------------------------------------------------------------------------------------

static void Show(Realm& realm, Being& being, Player& to) {
    being.watchers.push_back(&to);
    to.toldBeings.insert(being.id);
    Introduce(realm, being, to);
}

static void Show(Realm& realm, Thing& thing, Player& to, bool falls = false) {
    thing.watchers.push_back(&to);
    to.toldThings.insert(thing.id);
    to.Send(Report::Whole(realm, thing, falls));
}

static Message Gone(const Being& being) { return Report::Gone(being.id); }
static Message Gone(const Thing& thing) { return Report::ThingGone(thing.id); }

/// What left is told first: the client's pools may be full.
template <class Kind>
static void LookAt(Realm& realm, const std::vector<Kind*>& all, Player& player) {
    std::vector<Kind*> come;
    for (Kind* each : all) {
        const bool sees = each->id != player.id && Sees(player, *each);
        if (sees == Watches(player, *each)) continue;
        if (sees) {
            come.push_back(each);
        } else {
            std::erase(each->watchers, &player);
            player.Send(Gone(*each));
        }
    }
    for (Kind* each : come) Show(realm, *each, player);
}

void LookAround(Realm& realm, Player& player) {
    LookAt(realm, player.map->beings, player);
    LookAt(realm, player.map->things, player);
}

// Meant for a thing that nobody watches yet, since it does not look for an earlier entry. Entering
// the clients here also keeps the next LookAround from showing the thing a second time, without
// its fall.
void ShowFalling(Realm& realm, Thing& thing) {
    for (Player* client : realm.clients)
        if (Sees(*client, thing)) Show(realm, thing, *client, true);
}

// The message goes out before the clearing, which empties the list of those to tell. A client's
// player also stops watching all that is on its map, so `map` must still be the old one here.
void LeaveSight(Being& being) {
    TellOthers(being, Gone(being));
    being.watchers.clear();
    const Player* const player = being.AsPlayer();
    if (!player || !player->link) return;
    for (Being* other : being.map->beings) std::erase(other->watchers, player);
    for (Thing* thing : being.map->things) std::erase(thing->watchers, player);
}

void LeaveSight(Thing& thing) {
    TellOthers(thing, Gone(thing));
    thing.watchers.clear();
}

// --- Each second: it keeps all alive in the client, and makes it ask for what it missed ---------------------------------

static Message OwnPlace(const Player& player) {
    Message message(GameAnswer::SyncNpcMinPlayer);
    // The place within the cell, in fine units: were a cell 32 wide with a `kFine` of 10, a
    // coordinate of 70 would give 6 * 10 = 60.
    message.Put<uint16_t>(1, player.at.y % kCell * kFine).Put<uint16_t>(3, player.at.x % kCell * kFine);
    return message.Put(5, player.at.y).Put(9, player.at.x);
}

static void Refresh(Realm& realm) {
    for (const Player* client : realm.clients) {
        client->Send(Report::Pools(*client));
        client->Send(OwnPlace(*client));
        for (const Being* being : client->map->beings)
            if (being->IsAlive() && being->kind != BeingKind::ShowCreature &&
                (being == client || Watches(*client, *being)))
                client->Send(Report::Brief(*being, realm.Now()));
        for (const Thing* thing : client->map->things)
            if (Watches(*client, *thing)) client->Send(Message(GameAnswer::ObjectState).Put(2, thing->id));
    }
}

static bool AskForBeing(Realm& realm, Player& player, Request request) {
    const auto id = Get<uint32_t>(request, 1);
    // A being that the client does not watch gets the same answer as one that does not exist.
    if (const Being* const being = realm.Find(id); being && (being == &player || Watches(player, *being)))
        Introduce(realm, *being, player);
    else
        player.Send(Message(GameAnswer::RequestNpcFail).Put(1, id));
    return true;
}

static bool AskForThing(Realm& realm, Player& player, Request request) {
    const auto id = Get<uint32_t>(request, 1);
    if (const Thing* const thing = realm.FindThing(id); thing && Watches(player, *thing))
        player.Send(Report::Whole(realm, *thing));
    // An id that was given out is an ordinary miss when its thing is gone or out of sight, and
    // stays without an answer. For any other id the result is false, which Handle notes as a
    // failed check.
    return realm.WasGivenOut(id);
}

void AddSight(Rules& rules) {
    rules.requests.push_back({GameRequest::RequestNpc, AskForBeing});
    rules.requests.push_back({GameRequest::RequestObject, AskForThing});
    rules.eachStep.push_back([](Realm& realm) {
        for (Player* client : realm.clients) LookAround(realm, *client);
    });
    rules.eachSecond.push_back(Refresh);
}

}  // namespace practice
