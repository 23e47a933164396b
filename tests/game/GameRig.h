#pragma once

#include "core/world/Place.h"
#include "game/KgameWorldVN.h"
#include "tests/scene/Pictures.h"
#include "tests/scene/SceneRig.h"

/// The real game scene over a started core, without a socket: the test speaks for the server, and the rig writes down what
/// the core sends and raises.
///
///     GameRig rig;
///     KgameWorldVN& world = rig.Play();
///     const int goblin = rig.Meet();
///     rig.Frames(10);
///     rig.Tap(rig.PointOf(goblin));
///
/// Of the interface's pictures there are only the glyphs and the panel of message boxes. No window is registered.
class GameRig : public SceneRig {
public:
    explicit GameRig(const std::function<void(GameFolder&)>& addFiles = {});
    ~GameRig();

    KgameWorldVN& Show();  ///< the scene, with or without a world; no frame has run
    /// Enters the world and shows the scene until the loading overlay has gone. Afterwards nothing is written down yet.
    KgameWorldVN& Play(const ServerSays::Own& own = {}, const std::vector<ServerSays::LearnedSkill>& skills = {});

    void Frames(int count = 1);    ///< drawn frames of 16 ms, with the logic frames that fall into them
    void Tap(engine::Vec2 point);  ///< whoever gets it; one frame passes

    engine::Vec2 PointOf(MapPoint point) const;  ///< on the screen
    engine::Vec2 PointOf(int npc) const;         ///< a little above its feet

    bool sessionUp = true;   ///< off: the network client is there, but its connection is lost
    int relinkAttempts = 0;  ///< asked of the reconnect box, which here does nothing else
    // Who leaves the game gets an empty scene named "front".

private:
    struct Session;
    struct BothListeners;
};
