// Parties. Who leaves the world leaves its party, and a party ends with its captain's leaving. Server-driven players accept
// whatever they are asked, and keep no party among themselves.

#include "sample/server/game/Deal.h"
#include "sample/server/game/Guilds.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"

#include <algorithm>

namespace practice {

namespace {

// Eight seats are exactly what the message in Whole has room for: the ids run from 5 to 5 + 4 * 8
// = 37, where the names begin, and the names to 37 + 32 * 8 = 293, where the number stands. A
// larger party would write one field over the next.
constexpr size_t kLargestParty = 8, kNameField = 32;

enum class Asked : uint8_t { Info = 1, Create, Open, Apply, Accept, Leave, Kick, HandOver, Dismiss, Invite, Reply };
// The values go over the wire as byte 3 and follow from the order, Whole being 2 and Captain 10.
// 11 is left out, so Invitation sets its own; an entry put in between would shift those after it.
enum class Told : uint8_t {
    Whole = 2,
    NoParty,
    Created,
    NotCreated,
    Open,
    Application,
    Newcomer,
    Left,
    Captain,
    Invitation = 12,
};

// Pairs are ordered, asker first, in both sets. Asking twice leaves one entry, and an entry goes
// when it is answered. Much may have changed by then, so Admit checks everything again.
struct Books {
    int lastNumber = 0;
    std::set<std::pair<uint32_t, uint32_t>> invitations, applications;  ///< who asked whom, and has no answer yet
};

}  // namespace

// Keeps the order of the party's ids, the captain first, and skips those who are no longer in the
// world. The result can therefore be shorter than the party's own list.
static std::vector<Player*> MembersOf(Realm& realm, const Party& party) {
    std::vector<Player*> members;
    for (const uint32_t id : party.members)
        if (Player* const member = realm.FindPlayer(id)) members.push_back(member);
    return members;
}

// --- Telling ----------------------------------------------------------------------------------------------------------

static Message Says(Told kind, size_t size) { return Message(GameAnswer::Team, size).Put(3, kind); }

// Seats are counted over the members found, so somebody who has vanished leaves no gap. The
// captain comes first because his id is the first of the party. A name is cut to 31 bytes, which
// leaves one byte of its field over.
static Message Whole(Realm& realm, const Party& party) {
    constexpr size_t kIds = 5, kNames = 37, kNumber = 293, kLevels = 301;
    Message message = Says(Told::Whole, 309).Put(4, party.isOpen).Put(kNumber, party.number);
    for (size_t seat = 0; const Player* member : MembersOf(realm, party)) {
        message.Put(kIds + 4 * seat, member->id).Put<uint8_t>(kLevels + seat, member->level);
        message.Text(kNames + kNameField * seat++, member->name.substr(0, kNameField - 1));
    }
    return message;
}

static void TellMembers(Realm& realm, const Party& party, const Message& message) {
    for (const Player* member : MembersOf(realm, party)) member->Send(message);
}

static void TellParty(Realm& realm, Player& player) {
    player.Send(player.party ? Whole(realm, *player.party) : Says(Told::NoParty, 4));
}

// --- Coming together --------------------------------------------------------------------------------------------------

static void Found(Realm& realm, Player& captain) {
    // Whoever is in a party, even alone, must leave it before founding another. Admit therefore
    // calls Leave for the newcomer, and Found only for a captain without a party.
    if (captain.party) return captain.Send(Says(Told::NotCreated, 5));
    // The number is raised before use, so the first party has 1. The founder's id is put first,
    // and that place is what makes a captain.
    captain.party = std::make_shared<Party>(++realm.State<Books>().lastNumber, std::vector{captain.id});
    captain.Send(Says(Told::Created, 8).Put(4, captain.party->number));
}

/// A server-driven player founds its party only when somebody wants to join. Who is alone in a party can still join another.
static bool CanTake(const Player& captain, const Player& newcomer) {
    const bool hasMates = newcomer.party && newcomer.party->members.size() > 1;
    if (hasMates || &newcomer == &captain) return false;
    // Without a party, a server-driven captain can take somebody, since Admit founds the party for
    // him. A captain with a client has to found his own first.
    if (!captain.party) return !captain.link;
    return captain.LeadsParty() && captain.party->isOpen && captain.party->members.size() < kLargestParty;
}

static void Leave(Realm&, Player&);

// All ways into a party end here: invitation, application and the instant consent of driven
// players. The check is made anew because the party may have filled up, closed or ended since the
// question was asked.
static void Admit(Realm& realm, Player& captain, Player& newcomer) {
    if (!CanTake(captain, newcomer)) {
        captain.Send(Report::Notice(NoticeCode::CannotJoinParty));
        return TellNotice(newcomer, "Không thể vào tổ đội này.");
    }
    Leave(realm, newcomer);  // his own, where he was alone
    if (!captain.party) Found(realm, captain);
    Party& party = *captain.party;
    // Told before the newcomer is on the list, so that this goes to the old members alone. The
    // newcomer gets the whole party instead, once he is in it.
    TellMembers(realm, party,
                Says(Told::Newcomer, 41)
                    .Put<uint8_t>(4, newcomer.level)
                    .Put(5, newcomer.id)
                    .Text(9, newcomer.name.substr(0, kNameField - 1)));
    party.members.push_back(newcomer.id);
    newcomer.party = captain.party;
    TellParty(realm, newcomer);
    newcomer.Send(Report::Notice(NoticeCode::JoinedParty));
}

static void Invite(Realm& realm, Player& captain, Player& guest) {
    if (!CanTake(captain, guest)) return captain.Send(Report::Notice(NoticeCode::CannotJoinParty));
    // A driven guest has no client to ask, so no invitation is written down and he joins at once.
    if (!guest.link) return Admit(realm, captain, guest);
    realm.State<Books>().invitations.insert({captain.id, guest.id});
    guest.Send(Says(Told::Invitation, 8 + captain.name.size()).Put(4, captain.id).Text(8, captain.name));
}

static void Reply(Realm& realm, Player& guest, Player& captain, bool accepts) {
    // The erased entry is the proof that this captain did invite this guest. A reply without an
    // invitation, or a second reply to the same one, does nothing.
    if (!realm.State<Books>().invitations.erase({captain.id, guest.id})) return;
    if (accepts) return Admit(realm, captain, guest);
    TellNotice(captain, NameInUtf8(guest.name) + " từ chối vào tổ đội.");
}

static void Apply(Realm& realm, Player& applicant, Player& captain) {
    // Admit serves both cases: it lets the applicant in to a driven captain, and where the party
    // cannot take him it tells both sides so. Only a possible application to a captain with a
    // client waits for Accept.
    if (!captain.link || !CanTake(captain, applicant)) return Admit(realm, captain, applicant);
    realm.State<Books>().applications.insert({applicant.id, captain.id});
    captain.Send(Says(Told::Application, 8).Put(4, applicant.id));
}

static void Accept(Realm& realm, Player& captain, Player& applicant) {
    if (realm.State<Books>().applications.erase({applicant.id, captain.id})) Admit(realm, captain, applicant);
}

// --- Leading and parting ----------------------------------------------------------------------------------------------

static void Dissolve(Realm& realm, const Party& party) {
    // Each reset drops one hold on the party, and the last would destroy it. The caller must keep
    // a hold of its own until this returns, as Release does with its parameter.
    for (Player* member : MembersOf(realm, party)) {
        member->Send(Report::Notice(NoticeCode::PartyDismissed));
        member->Send(Says(Told::Left, 8).Put(4, member->id));
        member->party.reset();
    }
}

/// It holds the party, which may lose its last member here.
static void Release(Realm& realm, std::shared_ptr<Party> party, uint32_t id, const Message& notice) {
    // The first id is the captain's, and his going ends the party for all. The notice is not sent
    // then, as the members are told of the dismissal instead.
    if (id == party->members.front()) return Dissolve(realm, *party);
    // Sent while the id is still on the list, so the one who goes hears it too. Erasing first
    // would leave his client showing the old party.
    TellMembers(realm, *party, notice);
    TellMembers(realm, *party, Says(Told::Left, 8).Put(4, id));
    std::erase(party->members, id);
    if (Player* const member = realm.FindPlayer(id)) member->party.reset();
    // A party in which no client is left has nobody to play for, so the driven rest is set free.
    // An empty list counts as such too.
    if (std::ranges::none_of(MembersOf(realm, *party), &Player::link)) Dissolve(realm, *party);
}

static void Leave(Realm& realm, Player& player) {
    if (player.party) Release(realm, player.party, player.id, Report::Notice(NoticeCode::LeftParty, player.id));
}

static bool Commands(const Player& captain, const Player& member) {
    return captain.LeadsParty() && member.party == captain.party && &member != &captain;
}

static void Kick(Realm& realm, Player& captain, Player& member) {
    if (Commands(captain, member))
        Release(realm, captain.party, member.id, Report::Notice(NoticeCode::KickedFromParty, member.name));
}

static void HandOver(Realm& realm, Player& captain, Player& member) {
    if (!Commands(captain, member)) return;
    Party& party = *captain.party;
    // Leadership is nothing but the first place. With the ids 7, 9, 12, handing over to 12 gives
    // 12, 9, 7: the old captain takes the seat of the new one. Commands has made sure that the
    // member is in this party.
    std::swap(party.members.front(), *std::ranges::find(party.members, member.id));
    TellMembers(realm, party, Says(Told::Captain, 12).Put(4, member.id).Put(8, captain.id));
}

static void SetOpen(Player& captain, bool isOpen) {
    if (!captain.LeadsParty()) return;
    captain.party->isOpen = isOpen;
    captain.Send(Says(Told::Open, 5).Put(4, isOpen));
}

/// Those of a crowd are taken off the map without a word.
static void ReleaseVanished(Realm& realm) {
    // The inner loop runs over a copy of the ids, because Release erases from the list itself. It
    // can also dissolve the party and clear the client's pointer, hence the second look at it
    // before each id.
    for (const Player* client : realm.clients)
        for (const uint32_t id : client->party ? client->party->members : std::vector<uint32_t>{})
            if (client->party && !realm.Find(id))
                Release(realm, client->party, id, Report::Notice(NoticeCode::LeftParty, id));
}

// --- Requests ---------------------------------------------------------------------------------------------------------

static bool ServeAboutOther(Realm& realm, Player& player, Asked kind, Request request) {
    // A reply has its yes or no in byte 4, which moves the id to 5 and makes the request 9 bytes
    // long instead of 8.
    const auto id = Get<uint32_t>(request, kind == Asked::Reply ? 5 : 4);
    Player* const other = realm.FindPlayer(id);
    if (!other) {
        if (kind == Asked::Reply) TellIsAway(player);
        return realm.WasGivenOut(id);
    }
    switch (kind) {
        case Asked::Invite: Invite(realm, player, *other); break;
        case Asked::Reply: Reply(realm, player, *other, request[4] != 0); break;
        case Asked::Apply: Apply(realm, player, *other); break;
        case Asked::Accept: Accept(realm, player, *other); break;
        case Asked::Kick: Kick(realm, player, *other); break;
        case Asked::HandOver: HandOver(realm, player, *other); break;
        default: return false;
    }
    return true;
}

static bool ServeParty(Realm& realm, Player& player, Request request) {
    const auto kind = Get<Asked>(request, 3);
    if (request.size() != (kind == Asked::Reply ? 9 : 8)) return false;
    switch (kind) {
        case Asked::Info: TellParty(realm, player); break;
        case Asked::Create: Found(realm, player); break;
        case Asked::Open: SetOpen(player, request[4] != 0); break;
        case Asked::Leave:
        // One act for both: a captain's leaving dissolves the party, while an ordinary member who
        // asks for dismissal merely leaves.
        case Asked::Dismiss: Leave(realm, player); break;
        default: return ServeAboutOther(realm, player, kind, request);
    }
    return true;
}

void AddParties(Rules& rules) {
    rules.requests.push_back({GameRequest::Team, ServeParty});
    rules.atEntering.push_back([](Realm& realm, Player& player) {
        if (player.party) TellParty(realm, player);
    });
    rules.atLeaving.push_back(Leave);
    rules.eachSecond.push_back(ReleaseVanished);
    // A visitor applies to a host who leads a party and invites one who has none. A host who is an
    // ordinary member gets neither.
    rules.atVisit.push_back([](Realm& realm, Player& visitor, Player& host) {
        if (host.LeadsParty()) Apply(realm, visitor, host);
        if (!host.party) Invite(realm, visitor, host);
    });
}

}  // namespace practice
