#pragma once

#include "tests/game/GameRig.h"

#include <string>
#include <string_view>

/// The game scene with a stand-in behind every maker of game/ports/, and behind the chat port. A stand-in is named like its
/// maker, and writes down how it was made and what it is told:
///
///     StandInRig rig;
///     rig.Raise(CoreDataChangedId::StoreBoxOpen{});
///     EXPECT_EQ(rig.Told(), "storeBox() bag(1)");
///     EXPECT_EQ(rig.Shown(), "storeBox:55 bag:55 state 10");
///
/// Chat has the channels of `channels`, and puts a text on the wire as it was typed.
class StandInRig : public GameRig {
public:
    struct Channel {
        std::string title;
        uint32_t id;
        int costKind = 0;
    };

    explicit StandInRig(const std::function<void(GameFolder&)>& addFiles = {});  ///< in the world; nothing was told yet
    ~StandInRig();

    KgameWorldVN& world() const { return *g_GameWorld; }
    void Raise(const CoreChange&);
    void PressClose(std::string_view window);  ///< as its own close button does; the picker chooses 7
    /// Closes everything, forgets what was written down and what should fail: the next case of a table may begin.
    void Reset();

    std::string Told();  ///< since the last time
    /// The windows that came after the set-up, back to front and each with its z; then the item state and what is locked.
    std::string Shown() const;

    std::string failing;  ///< this maker makes nothing
    bool accepts = true;  ///< the answer of windows that are asked
    std::vector<Channel> channels;

private:
    class Window;
    struct Chat;
    friend struct StandInMaker;

    void FillMakers();
    void Note(std::string_view what, const auto&... arguments);

    std::string m_told;
};
