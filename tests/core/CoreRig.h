#pragma once

#include "core/changes/CoreChange.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/PlacePort.h"
#include "core/shell/SystemMessage.h"
#include "tests/base/GameFolder.h"
#include "tests/core/ServerSays.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <vector>

/// What CoreRig::SystemMessages gives for a line of this markup.
inline std::string SystemText(std::string_view markup) { return std::string(MakeSystemMessage(markup).text.bytes()); }

/// A game scene that is there and writes down its message boxes. Derive from it to hear more.
struct RecordingGameWorld : GameWorldPort {
    bool exists = true;
    std::vector<std::string> boxes;

    bool Exists() const override { return exists; }
    void ccMessageBox_new(std::string_view text, std::string_view, bool, MessageBoxMode, int, int) override {
        boxes.emplace_back(text);
    }
};

/// Open land, but for the cells of 32 x 32 map pixels that a test blocks.
struct WalledPlace : PlacePort {
    std::set<std::pair<int, int>> blocked;

    void Block(int x, int y) { blocked.insert({x >> 5, y >> 5}); }
    int GetObstacleInfo(int x, int y) const override { return blocked.contains({x >> 5, y >> 5}); }
    int GetObstacleInfoMin(int x, int y, int, int) const override { return GetObstacleInfo(x, y); }
};

/// A freshly started core on a small folder, with a held clock, without window, sound and socket. What it sends and
/// raises is written down.
///
///     CoreRig rig;
///     rig.EnterWorld();
///     const int goblin = rig.Meet({.id = 20001});
///     rig.Receive(ServerSays::Action(20001, 2, 5600, 10700));
///     rig.Step(18);
///
/// Its character table has a monster (row 0), a person to talk to (1), a bird (2) and a companion (3); a monster has 100
/// life a level. Its texts are those of the sample world.
class CoreRig {
public:
    using Bytes = std::vector<uint8_t>;

    /// `addFiles` adds to the folder, or replaces the rig's own files, before the core starts.
    explicit CoreRig(const std::function<void(GameFolder&)>& addFiles = {});
    ~CoreRig();

    /// Sets a port to a new object of the test's class until the rig ends: `auto& sounds = rig.Plug<Sounds>(g_pSound);`
    template <class Mine, class Port>
    Mine& Plug(Port*& port) {
        auto mine = std::make_shared<Mine>();
        m_unplug.push_back([&port, before = port, mine] { port = before; });
        port = mine.get();
        return *mine;
    }

    // --- The server speaks ---

    void Receive(std::span<const uint8_t> payload);         ///< its own bytes, through the real translation
    void ReceiveRecords(std::span<const uint8_t> records);  ///< in the client's numbering

    /// All that a server says to who enters a map. Afterwards nothing is written down yet. Answers the character's index.
    int EnterWorld(const ServerSays::Own& own = {}, const std::vector<ServerSays::LearnedSkill>& skills = {});
    int Meet(const ServerSays::Npc& npc = {});  ///< the character's index

    // --- Time passes ---

    void Step(int frames = 1);  ///< logic frames, each 1/18 s of the clock, with the polls of the game scene's frame
    void Wait(std::chrono::milliseconds time);  ///< the clock alone

    // --- What was written down ---

    std::vector<Bytes> sent;  ///< in the client's numbering
    std::vector<Bytes> wire;  ///< what of it left the translation, as the server gets it
    std::vector<CoreChange> changes;

    template <class Change>
    std::vector<Change> Changes() const {
        std::vector<Change> found;
        for (const CoreChange& change : changes)
            if (const auto* wanted = std::get_if<Change>(&change)) found.push_back(*wanted);
        return found;
    }
    std::vector<int> ChangeNumbers() const;
    std::vector<std::string> SystemMessages() const;  ///< the bytes of their encoded texts
    std::vector<Bytes> Wire(uint8_t id) const;        ///< those with this number of the server's
    void Forget();                                    ///< all of the above

    bool connected = true;  ///< off: there is no network client, and nothing can be sent
    bool recording = true;  ///< off: nothing is written down, so the rig itself allocates nothing
    /// Hears each message as the server gets it. Answer later, not from inside.
    std::function<void(const Bytes&)> onWire;

    GameFolder folder;

private:
    struct Server;
    struct Listener;

    std::vector<std::function<void()>> m_unplug;
};
