#pragma once

#include "sample/server/game/Bag.h"
#include "sample/server/game/GameTables.h"
#include "sample/server/game/Link.h"
#include "sample/server/game/Point.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace practice {

class Map;
class Realm;
struct Being;
struct GuildMember;
struct Place;
struct Player;
struct TalkPage;

inline constexpr char kBlankInNames = '\xD9';  ///< as clients send it

/// In the client's numbers.
enum class Doing : uint8_t { Stand = 1, Walk = 2, Run = 3, Jump = 4, Cast = 6, Sit = 8, Hurt = 9, Dead = 10 };

/// What drives a monster, or a player without a client. It is asked only while its being can act, and must not add or
/// remove beings but through `Realm::After`.
struct Mind {
    virtual ~Mind() = default;
    virtual Steps Think(Realm&, Being&) = 0;  ///< answers how long it rests
};

/// What players can see.
struct Visible {
    uint32_t id = 0;
    Map* map = nullptr;
    Point at;
    std::vector<Player*> watchers;  ///< whose clients have it in sight; never itself
};

/// An item or money on the ground.
struct Thing : Visible {
    Goods goods;
    int amount = 0;  ///< as of an `OwnedItem`
    int money = 0;   ///< not 0: it is no item
};

/// How far a walk or a jump has come.
struct Way {
    Point goal;
    Point fraction;  ///< of the pixel on which it stands, in 1024ths
    int turn = 0;    ///< while it goes round an obstacle, +1 or -1
    int jumpDirection = 0;
    Steps jumpLeft = 0;
    int nearest = INT32_MAX;  ///< how near it has come to the goal
    int vainSteps = 0;        ///< since then
};

/// A character: monster, person, show creature or player.
struct Being : Visible {
    virtual ~Being() = default;

    BeingKind kind{};
    Doing doing = Doing::Stand;
    Steps busy = 0;         ///< left of a cast, a jump or a hurt
    int interruptions = 0;  ///< a blow lands only if there was none since its cast began
    Way way;
    Gait gait;
    Steps frozenUntil = 0, poisonedUntil = 0, stunnedUntil = 0;

    std::unique_ptr<Mind> mind;
    Steps restsUntil = 0;
    uint32_t foe = 0;  ///< who last hurt it, or whom it hunts
    Point home;
    int roams = 0;  ///< so far from home

    std::string name;
    int level = 1, series = 0;
    int life = 1, mostLife = 1;
    const Figure* figure = nullptr;  ///< null for a player
    const Place* place = nullptr;    ///< that it fills; null for who came by an order or a login

    bool IsAlive() const { return doing != Doing::Dead; }
    bool IsMoving() const { return doing == Doing::Walk || doing == Doing::Run; }
    Player* AsPlayer();  ///< null for others
    const Player* AsPlayer() const;
};

/// What stands over a player's head, in the client's numbers.
enum class Sign : uint8_t { None = 0, Trade = 2, Stall = 5 };

/// Its members hold it.
struct Party {
    int number = 0;                 ///< no other has had it
    std::vector<uint32_t> members;  ///< the captain first
    bool isOpen = true;
};

/// A fight to the death with another player.
struct Enmity {
    enum Phase : uint8_t { None, CountingDown, Open } phase = None;
    uint32_t opponent = 0;
    Steps opensAt = 0;
};

/// A player's character. One of an account outlives its connections; `map` and `at` then say where it left.
struct Player : Being {
    Link* link = nullptr;  ///< null: the server drives it, or it is not in the world
    void Send(Link::Bytes message) const {
        if (link) link->Send(message);
    }
    void Send(const Bag::Messages& messages) const {
        for (const Message& message : messages) Send(message);
    }

    int sex = 0;
    int mana = 0, mostMana = 0, stamina = 0, mostStamina = 0;
    int strength = 0, dexterity = 0, vitality = 0, energy = 0;
    int experience = 0, attributePoints = 0, skillPoints = 0;
    std::map<int, int> skills;  ///< levels by id
    Bag bag;

    bool rides = false, hidesMask = false, hidesMantle = false;
    Sign sign = Sign::None;
    std::string advert;  ///< of its stall, while that is open
    const Skill *aura = nullptr, *shield = nullptr;
    Steps shieldUntil = 0;
    const TalkPage* page = nullptr;  ///< whose question waits for an answer

    std::shared_ptr<Party> party;  ///< null: in none
    bool LeadsParty() const { return party && party->members.front() == id; }
    uint8_t pkMode = 0;
    Enmity enmity;
    std::weak_ptr<GuildMember> membership;  ///< its guild holds it, and may end it while the player is away

    /// All that its client was told of since it last entered. That they went may have been lost with a connection.
    std::set<uint32_t> toldBeings, toldThings;
};

inline Player* Being::AsPlayer() { return kind == BeingKind::Player ? static_cast<Player*>(this) : nullptr; }
inline const Player* Being::AsPlayer() const { return const_cast<Being*>(this)->AsPlayer(); }

}  // namespace practice
