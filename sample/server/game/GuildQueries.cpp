// What any player may ask about any guild.

#include "sample/server/game/Deal.h"
#include "sample/server/game/Guilds.h"
#include "sample/server/game/Realm.h"

#include <algorithm>

namespace practice {

namespace {
constexpr uint8_t kQuestions = 0x80;
enum Question : uint8_t {
    kHead = 1,
    kAnnouncement = 3,
    kRights = 12,
    kPage = 13,
    kNames = 14,
    kCounts = 18,
    kEnterMap = 21
};
constexpr size_t kPageRows = 25;
}  // namespace

static Message Answer(uint8_t kind, size_t size) {
    return Message(GameAnswer::TongExtension, size).Put(3, kind).Put(4, kQuestions);
}

static Message Head(const Guild& guild) {
    Message head = Answer(kHead, 238);
    head.Text(5, guild.name).Text(37, NameInUtf8(guild.Master().name));
    head.Put(73, guild.camp).Put(74, guild.credit).Put(82, guild.level);
    return head.Put(120, guild.Count(Rank::Member))
        .Put(122, guild.Count(Rank::Manager))
        .Put(124, guild.Count(Rank::Director));
}

static Message Announcement(const Guild& guild) {
    return Answer(kAnnouncement, 10 + guild.announcement.size()).Put(5, guild.id).Text(9, guild.announcement);
}

static Message Counts(const Guild& guild) {
    constexpr uint8_t kCounted = 15;
    Message counts = Answer(kCounted, 26);
    return counts.Put(12, guild.Count(Rank::Director))
        .Put(16, guild.Count(Rank::Manager))
        .Put(20, guild.Count(Rank::Member));
}

static Message Rights(const GuildMember& member) {
    const uint32_t size = 4 * member.rights.size();
    Message rights = Answer(kRights, 13 + size).Put(5, member.id).Put(9, size);
    for (size_t index = 0; const uint32_t code : member.rights) rights.Put(13 + 4 * index++, code);
    return rights;
}

// --- Members: first a page of their states, then the names that the client asks for ----------------------------------

static Message Page(Realm& realm, const Guild& guild, uint8_t order, bool onlineOnly, uint16_t number) {
    enum { kByDeposits = 1, kByRank = 5, kOnline = 0x10 };
    constexpr size_t kFirstRow = 20, kRow = 9;
    struct Row {
        uint32_t id;
        int value;  ///< by which it is sorted; the client shows it
        Rank rank;
        bool isOnline;
    };
    std::vector<Row> rows;
    for (const auto& member : guild.members) {
        const Player* const player = member->InWorld(realm);
        const int value = order == kByRank       ? 0
                          : order == kByDeposits ? member->deposits
                          : player               ? player->level
                                                 : member->level;
        const Row row{member->id, value, member->rank, player || member->seemsOnline};
        if (row.isOnline || !onlineOnly) rows.push_back(row);
    }
    std::ranges::stable_sort(rows, {}, [](const Row& row) { return std::pair(-row.value, row.rank); });

    const size_t first = std::min(number * kPageRows, rows.size()), count = std::min(rows.size() - first, kPageRows);
    Message page = Answer(kPage, kFirstRow + kRow * count).Put(5, guild.id).Put(13, number).Put<uint8_t>(19, count);
    for (size_t at = kFirstRow; const auto& [id, value, rank, isOnline] : std::span(rows).subspan(first, count)) {
        page.Put(at, id).Put(at + 4, value).Put<uint8_t>(at + 8, int(rank) | (isOnline ? kOnline : 0));
        at += kRow;
    }
    return page;
}

/// Without those who have left since.
static Message Names(const Guild& guild, Request request) {
    constexpr size_t kFirstRow = 10, kRow = 36;
    std::vector<const GuildMember*> members;
    for (size_t index = 0; index < std::min<size_t>(Get<uint8_t>(request, 9), kPageRows); index++)
        if (const GuildMember* const member = guild.Find(Get<uint32_t>(request, 10 + 4 * index)))
            members.push_back(member);

    Message names = Answer(kNames, kFirstRow + kRow * members.size()).Put(5, guild.id).Put<uint8_t>(9, members.size());
    for (size_t at = kFirstRow; const GuildMember* member : members) {
        names.Put(at, member->id).Text(at + 4, member->name);
        at += kRow;
    }
    return names;
}

// --- Requests -------------------------------------------------------------------------------------------------------

static bool Ask(Realm& realm, Player& player, Request request) {
    if (Get<uint8_t>(request, 4) != kQuestions) return false;
    const Guild* const guild = FindGuild(realm, Get<uint32_t>(request, request[3] == kPage ? 7 : 5));
    if (!guild) return true;  // its last member may just have left
    switch (request[3]) {
        case kHead: player.Send(Head(*guild)); break;
        case kAnnouncement: player.Send(Announcement(*guild)); break;
        case kCounts: player.Send(Counts(*guild)); break;
        case kPage: player.Send(Page(realm, *guild, request[5], request[6], Get<uint16_t>(request, 11))); break;
        case kNames: player.Send(Names(*guild, request)); break;
        case kEnterMap: TellNotice(player, "Bang hội chưa có lãnh địa."); break;
        case kRights:
            if (const GuildMember* const member = guild->Find(Get<uint32_t>(request, 9))) player.Send(Rights(*member));
            break;
        default: return false;
    }
    return true;
}

/// The ten largest.
static bool ListGuilds(Realm& realm, Player& player, Request request) {
    constexpr uint8_t kAsked = 9, kListed = 12;
    constexpr size_t kMost = 10, kLengths = 55, kNamesAt = 65, kLongestName = 31;
    if (request.size() != 4 || request[3] != kAsked) return false;
    std::multimap<size_t, std::string, std::greater<>> ranking;
    for (const auto& [id, guild] : AllGuilds(realm)) ranking.emplace(guild.members.size(), guild.name);

    Message list = GuildMessage(kListed, kNamesAt + kMost * kLongestName);
    uint8_t count = 0;
    for (size_t at = kNamesAt; const auto& [members, name] : ranking) {
        if (count == kMost) break;
        list.Put<uint8_t>(kLengths + count++, name.size()).Text(at, name);
        at += name.size();
    }
    player.Send(list.Put(44, count));
    return true;
}

void AddGuildQueries(Rules& rules) {
    rules.requests.push_back({GameRequest::TongExtension, Ask});
    rules.requests.push_back({GameRequest::Tong, ListGuilds});
}

}  // namespace practice
