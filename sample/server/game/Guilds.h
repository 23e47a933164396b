#pragma once

#include "sample/server/game/Being.h"
#include "sample/server/game/Requests.h"

#include <array>
#include <string_view>

// Guilds: who belongs to which (Guilds.cpp), what clients ask of them (GuildQueries.cpp), and what their officers change
// (GuildChanges.cpp). Most members of the sample's guilds are names in a list, and never come into the world.

namespace practice {

namespace GameAnswer {
inline constexpr MessageKind TongCreated{152, 51}, TongExtension{194};
}

/// From the master down: the lower, the mightier.
enum class Rank : uint8_t { Master, Director, Manager, Member };

struct Guild;

struct GuildMember {
    Guild* guild = nullptr;
    uint32_t id = 0;
    std::string name;
    Rank rank = Rank::Member;
    int sex = 0, level = 1;
    uint32_t player = 0;       ///< 0: only a name
    bool seemsOnline = false;  ///< of one who is only a name
    int deposits = 0;
    std::string ownTitle;
    std::set<uint32_t> rights;  ///< their codes

    std::string Title() const;
    std::string Line() const;       ///< over his head
    Player* InWorld(Realm&) const;  ///< null: he is not
};

struct Guild {
    uint32_t id = 0;  ///< the file-name id of its name
    std::string name;
    bool isListed = false;  ///< the clients' data name it, so they put its name before a title themselves
    uint8_t camp = 1;
    int level = 1;
    int64_t credit = 0;
    std::string announcement;
    std::array<std::string, 2> commonTitles;            ///< of ordinary members, by sex
    std::vector<std::shared_ptr<GuildMember>> members;  ///< never without a master

    GuildMember& Master() const;
    GuildMember* Find(uint32_t memberId) const;
    GuildMember* Find(std::string_view memberName) const;
    uint16_t Count(Rank) const;
};

std::map<uint32_t, Guild>& AllGuilds(Realm&);  ///< by id
Guild* FindGuild(Realm&, uint32_t id);

void SetRank(Realm&, GuildMember&, Rank);  ///< a new master makes the old one a director
void Expel(Realm&, GuildMember&);          ///< the reference is void afterwards, and with its last member the guild too

/// If he is in the world: his client hears of his place in the guild, and all who see him of his line.
void TellPlace(Realm&, const GuildMember&);
void TellMembers(Realm&, const Guild&, Link::Bytes message);

Message GuildMessage(uint8_t kind, size_t size);  ///< of the older family
std::string NameInUtf8(std::string name);         ///< as much of it as fits a field

void AddGuildQueries(Rules&);
void AddGuildChanges(Rules&);

}  // namespace practice
