// What members change in their guild, as far as their ranks and rights allow.

#include "sample/server/game/Deal.h"
#include "sample/server/game/Guilds.h"
#include "sample/server/game/Realm.h"

#include <algorithm>
#include <climits>

namespace practice {

namespace {
enum Right : uint32_t {
    kToAppoint = 1002,
    kToChangeCamp = 1003,
    kToGiveTitles = 1004,
    kToKick = 1901,
    kToAnnounce = 1903
};
enum News : uint8_t { kAppointed = 7, kGone = 8, kTitled = 11 };
}  // namespace

static bool Has(const GuildMember& member, Right right) {
    return member.rank == Rank::Master || member.rights.contains(right);
}

/// The request was sound, so it answers true.
static bool Deny(const Player& player) {
    TellNotice(player, "Bạn không có quyền làm việc này.");
    return true;
}

// --- Members --------------------------------------------------------------------------------------------------------

static void Appoint(Realm& realm, GuildMember& member, Rank rank) {
    constexpr uint8_t kNoFamily = 1;  // with a 0 there it would be read as a declaration of war
    Message news = GuildMessage(kAppointed, 76).Put(4, kNoFamily).Put(8, true).Put(10, member.rank).Put(11, rank);
    SetRank(realm, member, rank);
    TellMembers(realm, *member.guild, news.Text(12, member.Title()).Text(44, member.name));
}

/// Never the master, so the guild stays.
static void Dismiss(Realm& realm, GuildMember& member) {
    const Guild& guild = *member.guild;
    const Message news =
        GuildMessage(kGone, 43).Put(4, guild.id).Put(8, true).Put(9, member.rank).Text(11, member.name);
    Expel(realm, member);
    TellMembers(realm, guild, news);
}

static bool ChangeMember(Realm& realm, Player& player, Request request) {
    enum { kAppoint = 5, kKickOrLeave = 6, kHandOver = 7 };
    if (request.size() != 42 || request[3] < kAppoint || request[3] > kHandOver) return false;
    const auto own = player.membership.lock();
    if (!own || own->guild->id != Get<uint32_t>(request, 4)) return Deny(player);
    GuildMember* const member = own->guild->Find(GetText(request, 10, 32));
    if (!member) return true;  // he may just have left

    const bool isBelow = member->rank > own->rank, leaves = member == own.get() && own->rank >= Rank::Manager;
    const Rank rank{request[9]};
    if (request[3] == kAppoint && isBelow && rank > own->rank && rank <= Rank::Member && Has(*own, kToAppoint))
        Appoint(realm, *member, rank);
    else if (request[3] == kHandOver && isBelow && own->rank == Rank::Master)
        Appoint(realm, *member, Rank::Master);
    else if (request[3] == kKickOrLeave && (leaves || (isBelow && Has(*own, kToKick))))
        Dismiss(realm, *member);
    else
        Deny(player);
    return true;
}

/// To an officer, or with the lowest rank to all ordinary members of the sex that stands in place of the id.
static bool GiveTitle(Realm& realm, Player& player, Request request) {
    constexpr uint8_t kAsked = 8;
    if (request.size() != 49 || request[3] != kAsked) return false;
    const auto own = player.membership.lock();
    if (!own) return Deny(player);
    Guild& guild = *own->guild;
    const Rank rank{request[4]};
    const auto id = Get<uint32_t>(request, 5);
    const std::string title = GetText(request, 17, 8);
    const bool isMaster = own->rank == Rank::Master;

    if (rank == Rank::Member && id < guild.commonTitles.size() && isMaster) {
        guild.commonTitles[id] = title;
        for (const auto& member : guild.members)
            if (member->rank == rank && member->sex == int(id)) TellPlace(realm, *member);
    } else if (GuildMember* const member = guild.Find(id);
               member && (isMaster || (member->rank > own->rank && Has(*own, kToGiveTitles)))) {
        member->ownTitle = title;
        TellPlace(realm, *member);
    } else {
        return Deny(player);
    }
    TellMembers(realm, guild, GuildMessage(kTitled, 45).Put(4, guild.id).Put(8, rank).Put(9, id).Text(13, title));
    return true;
}

// --- Orders: each is signed by a member, and goes to all members as it came -------------------------------------------

constexpr size_t kValueAt = 53, kBehindValue = 57;

static void PassOn(Realm& realm, const Guild& guild, Request order) {
    Message copy(GameAnswer::TongExtension, order.size());
    for (size_t at = 3; at < order.size(); at++) copy.Put(at, order[at]);
    TellMembers(realm, guild, copy);
}

static bool ChangeCamp(Realm& realm, Player& player, GuildMember& own, Request order) {
    const auto camp = Get<uint32_t>(order, kValueAt);
    if (camp < 1 || camp > 3) return false;
    if (!Has(own, kToChangeCamp)) return Deny(player);
    own.guild->camp = camp;
    PassOn(realm, *own.guild, order.first(kValueAt + 1));
    return true;
}

static bool Announce(Realm& realm, Player& player, GuildMember& own, Request order) {
    constexpr uint32_t kLongest = 256;
    const auto size = Get<uint32_t>(order, kValueAt);
    if (size > kLongest || order.size() != kBehindValue + size) return false;
    if (!Has(own, kToAnnounce)) return Deny(player);
    own.guild->announcement = GetText(order, kBehindValue, size);
    PassOn(realm, *own.guild, order);
    return true;
}

static bool DeclareWar(Realm& realm, Player& player, GuildMember& own, Request order) {
    const Guild* const enemy = FindGuild(realm, Get<uint32_t>(order, kValueAt));
    if (!enemy || enemy == own.guild || own.rank != Rank::Master) return Deny(player);
    PassOn(realm, *own.guild, order);
    PassOn(realm, *enemy, order);
    TellNotice(player, "Bang hội đã tuyên chiến.");
    return true;
}

static bool Deposit(Realm& realm, Player& player, GuildMember& own, Request order) {
    const auto amount = Get<int32_t>(order, kValueAt);
    if (amount <= 0) return false;
    if (const DealResult result = CarryOut({.payments = {{&player, nullptr, amount}}}); result != DealResult::Done) {
        TellRefusal(player, result);
        return true;
    }
    own.guild->credit += amount;
    own.deposits += std::min(amount, INT_MAX - own.deposits);
    PassOn(realm, *own.guild, order);
    return true;
}

static bool GiveRights(Realm& realm, Player& player, GuildMember& own, Request order) {
    constexpr size_t kCodesAt = 21, kMostBytes = 40;
    const size_t size = Get<uint32_t>(order, 17);
    if (size > kMostBytes || order.size() != kCodesAt + size) return false;
    GuildMember* const officer = own.guild->Find(Get<uint32_t>(order, 13));
    if (own.rank != Rank::Master || !officer || officer->rank == Rank::Member) return Deny(player);
    officer->rights.clear();
    for (size_t at = kCodesAt; at < order.size(); at += 4) officer->rights.insert(Get<uint32_t>(order, at));
    PassOn(realm, *own.guild, order);
    return true;
}

static bool TakeOrder(Realm& realm, Player& player, Request order) {
    static constexpr std::pair<uint16_t, bool (*)(Realm&, Player&, GuildMember&, Request)> kOrders[] = {
        {0x0003, ChangeCamp}, {0x0006, Announce}, {0x0007, DeclareWar}, {0x1001, Deposit}, {0x1009, GiveRights},
    };
    const auto own = player.membership.lock();
    const bool isSigned = own && own->id == Get<uint32_t>(order, 5) && own->guild->id == Get<uint32_t>(order, 9);
    for (const auto& [key, carryOut] : kOrders)
        if (key == Get<uint16_t>(order, 3)) return isSigned ? carryOut(realm, player, *own, order) : Deny(player);
    return false;
}

void AddGuildChanges(Rules& rules) {
    rules.requests.push_back({GameRequest::Tong, ChangeMember});
    rules.requests.push_back({GameRequest::Tong, GiveTitle});
    rules.requests.push_back({GameRequest::TongExtension, TakeOrder});
}

}  // namespace practice
