/*
 * Runs the loading scene against a scripted game server and checks that the core receives the
 * server's messages before the game world appears. A second test checks that the scene ends the
 * program if nisgetinfo is false.
 */
#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"
#include "engine/app/FrameLoop.h"
#include "startup/Scenes.h"
#include "tests/game/GameRig.h"
#include "tests/game/ScriptedServers.h"
#include "tests/net/Attempts.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(LoadingScene, FeedsTheCoreForASecondAndThenShowsTheGameWithOrWithoutItsPictures) {
    for (const bool hasPictures : {true, false}) {
        GameRig rig;
        if (hasPictures)
            for (const char* name : {"transence.png", "loadingStart.png", "loadingEnd.png"})
                AddPicture(rig.folder, name, 8, 8);
        ScriptedServers server;
        server.Answer(
            {{practice::GameRequest::Login.id, {ServerSays::World(1, 5376, 10752, 1), ServerSays::Sight({})}}});
        // The assignment is intended: the scene reads nisgetinfo to decide whether to go on, so it
        // takes the result of the connection.
        ASSERT_TRUE(nisgetinfo = ReachesGameServer(*g_pClient, server.port));
        rig.stage.show(LoadingScene());
        // Steps of 0ms run frames without moving the scene's time, so waiting for the server uses
        // up nothing of its second.
        rig.stage.step(0ms);
        EXPECT_TRUE(rig.stage.shows("loading...") && rig.stage.shows("%0"));

        EXPECT_TRUE(Eventually([&] { return rig.stage.step(0ms), NpcSet.SearchID(20001) != 0; }));
        // At 990ms the second is not yet over, so there must be no world; the next line lets time
        // run on until there is.
        rig.stage.step(990ms);
        EXPECT_FALSE(g_GameWorld);
        EXPECT_TRUE(rig.stage.until([] { return g_GameWorld && g_GameWorld->isRunning(); }));
        LeaveServers();
    }
}

TEST(LoadingScene, EndsTheProgramWhenItIsNotToKeepRunning) {
    engine::test::Stage stage;
    nisgetinfo = false;
    stage.show(LoadingScene());
    stage.step();
    EXPECT_TRUE(engine::frameLoop().quitting);
}
