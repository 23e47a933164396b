#pragma once

#include "sample/Ids.h"
#include "sample/server/Accounts.h"
#include "sample/server/GameMessages.h"
#include "sample/server/Gateway.h"
#include "sample/server/HttpServer.h"
#include "sample/server/Orders.h"
#include "sample/server/Passes.h"
#include "sample/server/WireServer.h"
#include "sample/server/game/Notes.h"
#include "sample/server/game/Point.h"

#include <array>
#include <cstdint>
#include <optional>

struct ClientSettings;

namespace practice {

class Realm;

/// What a player meets behind the update: account service, login gateway and game server, on free ports of this machine.
/// All of its functions are for any thread.
class PracticeServer {
public:
    /// Throws what is wrong with the world. Without one the game server lets in whom the gateway sends, and says nothing.
    explicit PracticeServer(const std::string& worldFolder = {});
    ~PracticeServer();

    /// Says in the client's root folder where all of them are: in its settings, of which the others stay as given, and in its
    /// list of servers. False: it cannot be written.
    bool WriteAddresses(ClientSettings settings) const;

    /// What to do at one step from now on, with connections that stand as well as with new ones.
    void Tell(Step step, Conduct conduct);

    /// The realm steps by `engine::clock()`, from the first login on. After this call it does so only in here: it reads all
    /// that the clients have sent, runs the steps that are due, and answers how much it has sent to each. Tests call it
    /// through `Lockstep`.
    std::vector<Traffic> CatchUp(std::span<const Traffic> clients);

    // --- Orders, for tests and benchmarks. Clients hear of them with the next step. Characters go by their names (TCVN3),
    // and an order for one that there is not throws ---

    struct Ticket {
        uint16_t port;
        Passes::Pass pass;
    };
    /// The way into the game past the gateway. A new character is made, with an account of its own.
    Ticket Admit(const std::string& character, int sex = 0, int series = 0);

    Point PlaceOf(int map, std::string_view name);  ///< "elder", "goblin", "exit", "arrival": the first of that name
    void Put(const std::string& character, int map, Point);  ///< also before it enters
    Point PositionOf(const std::string& character);

    /// Both answer the item's id, or 0 when there is no room.
    uint32_t GiveItem(const std::string& character, sample::ItemKind, int level = 1, int count = 1);
    uint32_t GiveGoldItem(const std::string& character, int index);
    void GiveKits();  ///< from now on a new character gets an item of every sort
    void GiveExperience(const std::string& character, int amount);
    void Hurt(const std::string& character, int damage);

    /// A line of any bytes from any name, on the channel of a key such as "World"; without a key it is a whisper.
    void SendLine(const std::string& character, const std::string& key, std::string_view sender,
                  std::string_view bytes);

    /// It stays near the point and does not return once dead. Answers its id.
    uint32_t PlaceMonster(std::string_view figure, int map, Point);
    void Calm(bool isCalm = true);  ///< all monsters and server-driven players stand still and do nothing
    std::string Visit(const std::string& character);  ///< see `Visit`; answers the visitor's name
    void Crowd(int characters);                       ///< see `SetCrowd`

    /// What to do with one kind of request from now on: `Tell(GameRequest::Buy, Conduct::Delay)`. See `SetConduct`.
    void Tell(MessageKind request, Conduct, std::optional<uint8_t> subKind = {});

    void Flood(bool floods);  ///< harmless messages, as fast as the clients take them. For silence see `Tell`
    void Cut(const std::string& character);
    void Switch(const std::string& character, int map = 0);  ///< to the second game port; 0: it stays where it is

    Notes TakeNotes();  ///< since the last call

    /// Anything else, between two steps: `server.Do("Ann", [](Realm& realm, Player& ann) { ... })`.
    void Do(const std::function<void(Realm&)>& work);
    void Do(const std::string& character, const std::function<void(Realm&, Player&)>& work);

private:
    HttpServer::Answer Register(const HttpServer::Request& request);
    void SetGameFaults(const Faults&);
    std::chrono::milliseconds RunDueSteps();  ///< answers the time until the next
    void StepByItself();

    Accounts m_accounts;
    Passes m_passes;
    Gateway m_gateway{m_accounts, m_passes};
    std::unique_ptr<Realm> m_realm;
    std::optional<std::chrono::steady_clock::time_point> m_firstStep;
    bool m_isSteppedByHand = false;
    WireServer m_wire;  ///< all above belong to its thread
    uint16_t m_gatewayPort;
    std::array<uint16_t, 2> m_gamePorts;  ///< of one realm
    HttpServer m_web;
};

}  // namespace practice
