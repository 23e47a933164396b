/*
 * Brings a client's request to the subject that answers it. Serve asks ConductFor what has been
 * ordered for the request, then drops it, refuses it, hangs up, or passes it to Handle, which
 * tries the rows of the realm's rules until a handler takes it. These functions share Orders, kept
 * in the realm's state. Work that has to wait goes through Later, which finds the player and its
 * link again when the time has come.
 */
#include "sample/server/game/Requests.h"

#include "sample/server/game/Deal.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Realm.h"

#include <algorithm>

namespace practice {

namespace {
struct Orders {
    struct Order {
        MessageKind kind;
        std::optional<uint8_t> subKind;
        Conduct conduct;
    };
    std::vector<Order> given;             ///< the last that fits holds
    std::map<uint32_t, int> leavings;     ///< of each player: what it asked before the last one is not answered late
    std::map<uint32_t, Steps> heldUntil;  ///< each player's requests that keep their order
};
}  // namespace

Rules::Rules() {
    AddEntering(*this);
    AddWalking(*this);
    AddFighting(*this);
    AddMonsters(*this);
    AddExperience(*this);
    AddPoints(*this);
    AddStorage(*this);  // before the items, whose moves it may bar
    AddItems(*this);
    AddKit(*this);
    AddLooks(*this);
    AddPartnerBag(*this);
    AddFoundry(*this);
    AddLoot(*this);
    AddDialogs(*this);  // before the talk, which takes every answer
    AddRankings(*this);
    AddTalk(*this);
    AddShops(*this);
    AddChat(*this);
    AddOtherPlayers(*this);
    AddWager(*this);
    AddTrade(*this);
    AddStalls(*this);
    AddMarketplace(*this);
    AddParties(*this);
    AddFriends(*this);
    AddEnmity(*this);
    AddGuilds(*this);
    AddVisits(*this);
    AddCrowd(*this);
    AddSight(*this);  // last: it tells what the step has brought about
    // Work that Later has put off compares this count, so raising it here cancels what the player
    // asked before, even if the same id is back by then.
    atLeaving.push_back([](Realm& realm, Player& player) { realm.State<Orders>().leavings[player.id]++; });
}

// A size of 0 marks a kind that tells its own length in the two bytes behind the id. The id is not
// counted there: a told length of 10 belongs to 11 bytes.
static bool HasItsLength(Request request, MessageKind kind) {
    return request.size() == (kind.size ? kind.size : Get<uint16_t>(request, 1) + 1u) &&
           (kind.size || request.size() > 2);
}

// A word of 0, which is also what Handle passes for a link without one, falls back to the constant
// of the client settings.
static bool HasItsWord(Request request, Rules::CheckWord check, uint32_t word) {
    return !check.constant ||
           Get<uint32_t>(request, check.at) == (word ? word : g_ClientSettings.check.*check.constant);
}

static void Handle(Realm& realm, Link& link, Request request) {
    const uint8_t id = request[0];
    const char* failure = nullptr;
    // One id may have several rows, so a failed row does not end the search. Where a later row
    // takes the request, the earlier failure is forgotten; where none does, the last failure is
    // the one noted.
    for (const auto& [kind, handler, check] : realm.rules.requests) {
        if (kind.id != id) continue;
        if (!HasItsLength(request, kind))
            failure = "length";
        else if (!HasItsWord(request, check, link.checkWord.value_or(0)))
            failure = "check word";
        else if (!handler(realm, *link.player, request))
            failure = "content";
        else
            return;
    }
    if (failure)
        realm.notes.failedChecks[std::to_string(id) + ": " + failure]++;
    else
        realm.notes.unknownRequests[id]++;
}

// --- Orders ---------------------------------------------------------------------------------------------------------

void SetConduct(Realm& realm, MessageKind kind, Conduct conduct, std::optional<uint8_t> subKind) {
    realm.State<Orders>().given.push_back({kind, subKind, conduct});
}

Conduct ConductFor(Realm& realm, Request request) {
    Conduct found = Conduct::Serve;
    for (const auto& [kind, subKind, conduct] : realm.State<Orders>().given)
        if (kind.id == request[0] && (!subKind || subKind == Get<uint8_t>(request, kind.size ? 1 : 3))) found = conduct;
    return found;
}

// A refusal row that returns false has not settled the matter: the next one is asked, and after
// the last the general notice goes out.
static void Refuse(Realm& realm, Player& player, Request request) {
    for (const Rules::Row& row : realm.rules.refusals)
        if (row.kind.id == request[0] && HasItsLength(request, row.kind) && row.handler(realm, player, request)) return;
    TellNotice(player, "Máy chủ từ chối yêu cầu.");
}

/// Unless the player has left by then.
static void Later(Realm& realm, const Player& player, Steps wait, std::function<void(Link&)> work) {
    realm.After(wait, [&realm, id = player.id, leavings = realm.State<Orders>().leavings[player.id], work] {
        const Player* const still = realm.FindPlayer(id);
        if (still && realm.State<Orders>().leavings[id] == leavings) work(*still->link);
    });
}

/// How long the request has to wait; nothing: not at all.
static std::optional<Steps> WaitFor(Realm& realm, const Player& player, uint8_t id, bool isDelayed) {
    const Steps wait = isDelayed ? kDelay.count() * kSecond / 1000 : 0;
    if (!std::ranges::count(realm.rules.inOrder, id, &MessageKind::id))
        return isDelayed ? std::optional(wait) : std::nullopt;
    // With a wait of 30 steps, a delayed request at step 100 sets this to 130. One at step 110
    // that is not delayed itself then waits 20, and one at step 130 is handled at once.
    Steps& until = realm.State<Orders>().heldUntil[player.id];
    if (isDelayed) until = realm.Now() + wait;
    return until > realm.Now() ? std::optional(until - realm.Now()) : std::nullopt;
}

void Serve(Realm& realm, Link& link, Request request) {
    if (!link.player || (!link.checkWord && request[0] != GameRequest::SyncEndReply.id)) return;
    Player& player = *link.player;
    const Conduct conduct = ConductFor(realm, request);
    if (conduct == Conduct::StaySilent) return;
    if (conduct == Conduct::Refuse) return Refuse(realm, player, request);
    if (conduct == Conduct::HangUp) return Later(realm, player, 0, [&realm](Link& same) { HangUp(realm, same); });

    const std::optional<Steps> wait = WaitFor(realm, player, request[0], conduct == Conduct::Delay);
    if (!wait) return Handle(realm, link, request);
    // A Request is a view of bytes that it does not own, so the work keeps a copy of them. The
    // conduct is not looked up again when it runs.
    Later(realm, player, *wait,
          [&realm, kept = std::vector(request.begin(), request.end())](Link& same) { Handle(realm, same, kept); });
}

}  // namespace practice
