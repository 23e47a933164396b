#pragma once

#include "base/ClientSettings.h"
#include "sample/server/GameMessages.h"
#include "sample/server/Orders.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace practice {

class Link;
class Realm;
struct Being;
struct Player;

using Request = std::span<const uint8_t>;

/// All that the realm does, gathered from its subjects. A subject is a file with one function that adds its share, and a
/// line in the constructor. Lists are run in the order of those lines.
struct Rules {
    Rules();

    /// Gets a request that has the length of its kind and the right check word. False: it names what cannot be. Subjects
    /// that share a kind are asked in turn, until one takes the request.
    using Handler = bool (*)(Realm&, Player&, Request);

    struct CheckWord {
        size_t at;
        uint32_t ClientSettings::CheckConstants::*constant;  ///< null: the request has none
    };
    struct Row {
        MessageKind kind;
        Handler handler;
        CheckWord check{};
    };
    std::vector<Row> requests;
    /// How to say no when ordered to, where the protocol has its own way. A request that none takes gets a notice.
    std::vector<Row> refusals;
    /// Requests whose meaning depends on each other. One that is delayed on order holds up those that follow it.
    std::vector<MessageKind> inOrder;

    std::vector<void (*)(Realm&)> atStart, eachStep, eachSecond;
    std::vector<void (*)(Realm&, Player&)> atCreation;   ///< of a player, also of one that the server drives
    std::vector<void (*)(Realm&, Player&)> atEntering;   ///< after the character's own figures, before what is in sight
    std::vector<void (*)(Realm&, Player&)> atDeparture;  ///< before it enters a map, also the same one
    std::vector<void (*)(Realm&, Player&)> atLeaving;
    std::vector<void (*)(Realm&, Being& victim, Being* killer)> atDeath;
    std::vector<void (*)(Realm&, Player& visitor, Player& host)> atVisit;  ///< see `Visit`

    /// What an answer in a talk can do, by its word in "talk.txt".
    std::map<std::string, void (*)(Realm&, Player&, const std::string& value)> acts;
};

/// Checks a request and hands it to its subject. What fails a check or is unknown is noted, and has no answer.
void Serve(Realm&, Link&, Request);

/// For an order of a test: from now on, for all players. A sub-kind is the byte behind the id, or behind the length where a
/// request tells it.
void SetConduct(Realm&, MessageKind, Conduct, std::optional<uint8_t> subKind = {});
Conduct ConductFor(Realm&, Request);

// The subjects.
void AddEntering(Rules&);
void AddWalking(Rules&);
void AddFighting(Rules&);
void AddMonsters(Rules&);
void AddExperience(Rules&);
void AddPoints(Rules&);
void AddStorage(Rules&);
void AddFoundry(Rules&);
void AddItems(Rules&);
void AddKit(Rules&);
void AddLooks(Rules&);
void AddPartnerBag(Rules&);
void AddLoot(Rules&);
void AddDialogs(Rules&);
void AddRankings(Rules&);
void AddTalk(Rules&);
void AddShops(Rules&);
void AddChat(Rules&);
void AddOtherPlayers(Rules&);
void AddWager(Rules&);
void AddTrade(Rules&);
void AddStalls(Rules&);
void AddMarketplace(Rules&);
void AddParties(Rules&);
void AddFriends(Rules&);
void AddEnmity(Rules&);
void AddGuilds(Rules&);
void AddVisits(Rules&);
void AddCrowd(Rules&);
void AddSight(Rules&);

}  // namespace practice
