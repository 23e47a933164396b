#include "sample/server/game/Guilds.h"

#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "base/text/ZqTextEncoding.h"
#include "sample/server/game/Deal.h"
#include "sample/server/game/Dialogs.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Table.h"

#include <algorithm>

namespace practice {

namespace {

struct Guilds {
    std::map<uint32_t, Guild> byId;
    uint32_t lastMemberId = 100;                           ///< in a request for a title, 0 and 1 stand for the sexes
    uint32_t eldersGuild = 0;                              ///< the first of the table
    std::set<std::pair<uint32_t, uint32_t>> applications;  ///< applicant and officer
};

enum Command : uint8_t { kFound = 1, kApply = 2, kAnswerApplicant = 3 };
enum News : uint8_t { kNotFounded = 0, kApplication = 1, kJoined = 2, kOwnPlace = 4 };
constexpr size_t kOwnPlaceSize = 115;

}  // namespace

// --- The books ------------------------------------------------------------------------------------------------------

std::string GuildMember::Title() const {
    static const std::string kOfRank[] = {Tcvn3("Bang chủ"), Tcvn3("Trưởng lão"), Tcvn3("Đội trưởng"), Tcvn3("Đệ tử")};
    const std::string& given = rank == Rank::Member ? guild->commonTitles[sex] : ownTitle;
    return given.empty() ? kOfRank[size_t(rank)] : given;
}

std::string GuildMember::Line() const { return guild->isListed ? Title() : guild->name + " " + Title(); }

Player* GuildMember::InWorld(Realm& realm) const { return realm.FindPlayer(player); }

template <class Value, class Field>
static GuildMember* FindBy(const Guild& guild, const Value& value, Field GuildMember::*field) {
    const auto found = std::ranges::find(guild.members, value, field);
    return found == guild.members.end() ? nullptr : found->get();
}

GuildMember& Guild::Master() const { return *FindBy(*this, Rank::Master, &GuildMember::rank); }
GuildMember* Guild::Find(uint32_t memberId) const { return FindBy(*this, memberId, &GuildMember::id); }
GuildMember* Guild::Find(std::string_view memberName) const { return FindBy(*this, memberName, &GuildMember::name); }
uint16_t Guild::Count(Rank rank) const { return std::ranges::count(members, rank, &GuildMember::rank); }

std::map<uint32_t, Guild>& AllGuilds(Realm& realm) { return realm.State<Guilds>().byId; }

Guild* FindGuild(Realm& realm, uint32_t id) {
    const auto found = AllGuilds(realm).find(id);
    return found == AllGuilds(realm).end() ? nullptr : &found->second;
}

static Guild& NewGuild(Realm& realm, const std::string& name, uint8_t camp) {
    const uint32_t id = g_FileName2Id(name);
    return AllGuilds(realm)[id] = {.id = id, .name = name, .camp = camp};
}

static GuildMember& Enrol(Realm& realm, Guild& guild, GuildMember member) {
    member.guild = &guild;
    member.id = ++realm.State<Guilds>().lastMemberId;
    return *guild.members.emplace_back(std::make_shared<GuildMember>(std::move(member)));
}

static GuildMember& Enrol(Realm& realm, Guild& guild, Player& player, Rank rank) {
    Enrol(realm, guild,
          {.name = player.name, .rank = rank, .sex = player.sex, .level = player.level, .player = player.id});
    player.membership = guild.members.back();
    return *guild.members.back();
}

// --- Telling --------------------------------------------------------------------------------------------------------

Message GuildMessage(uint8_t kind, size_t size) { return Message(GameAnswer::Tong, size).Put(3, kind); }

std::string NameInUtf8(std::string name) {
    constexpr size_t kLongest = 31;
    std::ranges::replace(name, kBlankInNames, ' ');
    while (ZqTextEncoding::Tcvn3ToUtf8(name).size() > kLongest) name.pop_back();
    return ZqTextEncoding::Tcvn3ToUtf8(name);
}

static Message OwnPlace(const GuildMember& member) {
    const Guild& guild = *member.guild;
    Message place = GuildMessage(kOwnPlace, kOwnPlaceSize);
    place.Put(4, true).Put(5, member.id).Put(9, member.rank).Put(10, guild.camp);
    return place.Text(19, guild.name).Text(51, member.Title()).Text(83, NameInUtf8(guild.Master().name));
}

void TellPlace(Realm& realm, const GuildMember& member) {
    const Player* const player = member.InWorld(realm);
    if (!player) return;
    player->Send(OwnPlace(member));
    TellAll(*player, Report::Looks(realm, *player));
}

void TellMembers(Realm& realm, const Guild& guild, Link::Bytes message) {
    for (const auto& member : guild.members)
        if (const Player* const player = member->InWorld(realm)) player->Send(message);
}

// --- Ranks and leaving ----------------------------------------------------------------------------------------------

void SetRank(Realm& realm, GuildMember& member, Rank rank) {
    GuildMember* const deposed = rank == Rank::Master ? FindBy(*member.guild, rank, &GuildMember::rank) : nullptr;
    member.rank = rank;
    member.ownTitle.clear();
    member.rights.clear();
    if (deposed && deposed != &member) SetRank(realm, *deposed, Rank::Director);
    TellPlace(realm, member);
}

void Expel(Realm& realm, GuildMember& member) {
    Guild& guild = *member.guild;
    Player* const player = member.InWorld(realm);
    std::erase_if(guild.members, [&](const auto& each) { return each.get() == &member; });
    if (player) {
        player->membership.reset();
        player->Send(GuildMessage(kOwnPlace, kOwnPlaceSize));
        TellAll(*player, Report::Looks(realm, *player));
        TellAll(*player, Report::Camp(*player));
        TellAll(*player, Report::CurrentCamp(*player));
    }
    if (guild.members.empty())
        AllGuilds(realm).erase(uint32_t{guild.id});
    else if (guild.Count(Rank::Master) == 0)
        SetRank(realm, *std::ranges::min(guild.members, {}, &GuildMember::rank), Rank::Master);
}

// --- Founding and joining -------------------------------------------------------------------------------------------

static bool Found(Realm& realm, Player& player, uint8_t camp, const std::string& name) {
    enum Why : uint8_t { kInAGuild = 3, kNameTaken = 12 };
    if (camp < 1 || camp > 3 || name.empty()) return false;
    if (const bool isMember = !player.membership.expired(); isMember || FindGuild(realm, g_FileName2Id(name))) {
        player.Send(GuildMessage(kNotFounded, 5).Put(4, isMember ? kInAGuild : kNameTaken));
        return true;
    }
    player.Send(Message(GameAnswer::TongCreated).Put(1, camp).Text(10, name));
    TellPlace(realm, Enrol(realm, NewGuild(realm, name, camp), player, Rank::Master));
    return true;
}

static void Admit(Realm& realm, Guild& guild, Player& player, Rank rank) {
    GuildMember& member = Enrol(realm, guild, player, Rank::Member);
    Message joined = GuildMessage(kJoined, 109);
    joined.Put(4, guild.camp).Text(13, guild.name).Text(45, member.Title());
    player.Send(joined.Text(77, NameInUtf8(guild.Master().name)));
    SetRank(realm, member, rank);
}

/// The guild into which one may take the other now, if any.
static Guild* GuildFor(const Player& applicant, const Player& officer) {
    const auto post = officer.membership.lock();
    return post && post->rank != Rank::Member && applicant.membership.expired() ? post->guild : nullptr;
}

static void Apply(Realm& realm, Player& applicant, Player& officer) {
    Guild* const guild = GuildFor(applicant, officer);
    if (!guild) return TellNotice(applicant, "Người này không thể nhận bạn vào bang hội.");
    realm.State<Guilds>().applications.emplace(applicant.id, officer.id);
    const std::string name = NameInUtf8(applicant.name);
    officer.Send(GuildMessage(kApplication, 8 + name.size()).Put(4, applicant.id).Text(8, name));
}

static void AnswerApplicant(Realm& realm, Player& officer, Player& applicant, bool accepts) {
    Guild* const guild = GuildFor(applicant, officer);
    if (!realm.State<Guilds>().applications.erase({applicant.id, officer.id}) || !guild) return;
    if (!accepts) return applicant.Send(Report::Notice(NoticeCode::GuildRefusedBy, officer.name));
    Admit(realm, *guild, applicant, Rank::Member);
    TellPlace(realm, *officer.membership.lock());  // upon which an open guild window lists the newcomer
}

static bool FoundOrJoin(Realm& realm, Player& player, Request request) {
    const auto kind = Get<uint8_t>(request, 3);
    if (kind == kFound) return request.size() == 14 && Found(realm, player, request[4], GetText(request, 5, 8));
    if (!(kind == kApply && request.size() == 8) && !(kind == kAnswerApplicant && request.size() == 13)) return false;

    const auto id = Get<uint32_t>(request, 4);
    Player* const other = realm.FindPlayer(id);
    if (!other) return realm.WasGivenOut(id);
    if (kind == kApply)
        Apply(realm, player, *other);
    else
        AnswerApplicant(realm, player, *other, request[12]);
    return true;
}

// --- The sample's guilds, and the elder's answers -------------------------------------------------------------------

/// The master first, and of every twenty one director and three managers.
static GuildMember Listed(int place, int number) {
    static constexpr const char* kFamilies[] = {"Trần", "Lê", "Phạm", "Hoàng", "Vũ", "Đặng",
                                                "Bùi",  "Đỗ", "Ngô",  "Dương", "Lý"};
    static constexpr const char* kGiven[] = {"Hùng", "Hương", "Dũng", "Thảo", "Tuấn", "Nguyệt", "Khải", "Quỳnh"};
    const int turn = place % 20;
    return {.name = Tcvn3(kFamilies[number % std::size(kFamilies)]) + kBlankInNames +
                    Tcvn3(kGiven[number % std::size(kGiven)]),
            .rank = place == 0      ? Rank::Master
                    : turn == 1     ? Rank::Director
                    : turn % 6 == 3 ? Rank::Manager
                                    : Rank::Member,
            .sex = number % 2,
            .level = 90 - number * 37 % 80,
            .seemsOnline = number % 3 != 2,
            .deposits = number * 53 % 97 * 100};
}

static void ReadGuilds(Realm& realm) {
    int number = 0;
    for (const Table::Row row : Table(realm.world, "server/guilds.txt")) {
        Guild& guild = NewGuild(realm, row.Text("Name"), row.Number("Camp"));
        guild.isListed = true;
        guild.level = row.Number("Level");
        guild.credit = row.Number("Credit");
        guild.announcement = row.Text("Announcement");
        for (int place = 0; place < row.Number("Members"); place++) Enrol(realm, guild, Listed(place, number++));
        if (row.Index() == 0) realm.State<Guilds>().eldersGuild = guild.id;
    }
}

static void OpenSheet(Realm&, Player& player, const std::string&) {
    player.Send(ScriptAction({.form = ScriptHead::GuildSheet}));
}

/// The value is a rank. Neither does a player's own guild end by it, nor does another player lose his post.
static void TakeIn(Realm& realm, Player& player, const std::string& value) {
    const auto rank = Rank(std::stoi(value));
    Guild* const guild = FindGuild(realm, realm.State<Guilds>().eldersGuild);
    GuildMember* const member = player.membership.lock().get();
    if (!guild || (member && member->guild == guild && guild->members.size() == 1)) return;  // or it would end
    if (member && member->guild != guild && member->rank == Rank::Master)
        return TellNotice(player, "Cháu đang là bang chủ, lão không thể nhận cháu.");
    if (rank == Rank::Master && guild->Master().player && &guild->Master() != member)
        return TellNotice(player, "Bang hội này đã có bang chủ.");
    if (member) Expel(realm, *member);
    Admit(realm, *guild, player, rank);
}

void AddGuilds(Rules& rules) {
    rules.requests.push_back({GameRequest::Tong, FoundOrJoin});
    AddGuildQueries(rules);
    AddGuildChanges(rules);
    rules.acts.insert({{"guild_sheet", OpenSheet}, {"guild", TakeIn}});
    rules.atStart.push_back(ReadGuilds);
    rules.atEntering.push_back([](Realm&, Player& player) {
        if (const auto member = player.membership.lock()) player.Send(OwnPlace(*member));
    });
    rules.atVisit.push_back(Apply);
}

}  // namespace practice
