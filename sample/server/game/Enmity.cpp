// The PK mode, which here only shows, and the enmity: the one way in which players hurt each other.

#include "sample/server/game/Deal.h"
#include "sample/server/game/Friends.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"

namespace practice {

constexpr Steps kCountDown = 200;

// --- The PK mode ------------------------------------------------------------------------------------------------------

static void TellMode(Realm&, Player& player) { player.Send(Message(GameAnswer::PkNormalFlag).Put(1, player.pkMode)); }

static bool SetMode(Realm& realm, Player& player, Request request) {
    constexpr uint8_t kHighestMode = 2;
    if (request[1] > kHighestMode) return false;
    const bool changes = std::exchange(player.pkMode, request[1]) != request[1];
    TellMode(realm, player);
    if (changes) TellAll(player, Report::Looks(realm, player));
    return true;
}

// --- The enmity -------------------------------------------------------------------------------------------------------

static void SetPhase(Player& one, Player& other, Enmity::Phase phase, Steps opensAt = 0) {
    for (const auto& [player, opponent] : {std::pair{&one, &other}, {&other, &one}}) {
        player->enmity = {phase, phase == Enmity::None ? 0 : opponent->id, opensAt};
        player->Send(Message(GameAnswer::PkEnmityState, 8 + opponent->name.size())
                         .Put(3, phase)
                         .Put(4, opponent->id)
                         .Text(8, opponent->name));
        TellAll(*player, Report::CurrentCamp(*player));
    }
}

static void End(Realm& realm, Player& player) {
    if (player.enmity.phase == Enmity::None) return;
    Player* const opponent = realm.FindPlayer(player.enmity.opponent);
    SetPhase(player, opponent ? *opponent : player, Enmity::None);
}

static void Advance(Realm& realm) {
    for (Player* client : realm.clients) {
        if (client->enmity.phase == Enmity::None) continue;
        Player* const opponent = realm.FindPlayer(client->enmity.opponent);
        if (!opponent) {
            End(realm, *client);  // one of a crowd that was taken away
        } else if (client->enmity.phase == Enmity::CountingDown && client->enmity.opensAt <= realm.Now()) {
            SetPhase(*client, *opponent, Enmity::Open);
            MakeEnemies(realm, *client, *opponent);
        }
    }
}

static bool Declare(Realm& realm, Player& player, Request request) {
    const auto id = Get<uint32_t>(request, 1);
    Being* const being = realm.Find(id);
    if (!being) return realm.WasGivenOut(id);
    Player* const other = being->AsPlayer();
    if (!other || other == &player) return false;

    const auto isFree = [](const Player& each) { return each.IsAlive() && each.enmity.phase == Enmity::None; };
    if (player.map->HasFightStance() && Sees(player, *other) && isFree(player) && isFree(*other))
        SetPhase(player, *other, Enmity::CountingDown, realm.Now() + kCountDown);
    else
        TellNotice(player, "Lúc này không thể cừu sát người này.");
    return true;
}

void AddEnmity(Rules& rules) {
    rules.requests.push_back({GameRequest::SetNormalPkState, SetMode});
    rules.requests.push_back({GameRequest::EnmityPk, Declare});
    rules.atEntering.push_back(TellMode);
    rules.eachStep.push_back(Advance);
    rules.atDeparture.push_back(End);
    rules.atLeaving.push_back(End);
    rules.atDeath.push_back([](Realm& realm, Being& victim, Being*) {
        if (Player* const player = victim.AsPlayer()) End(realm, *player);
    });
}

}  // namespace practice
