#pragma once

#include "app/ClientApplication.h"
#include "base/ClientSettings.h"
#include "base/text/Literals.h"
#include "engine/test/Stage.h"
#include "sample/server/PracticeServer.h"
#include "sample/server/UpdateSite.h"
#include "tests/sample/Lockstep.h"

#include <gtest/gtest.h>
#include <string>
#include <string_view>
#include <vector>

using namespace std::chrono_literals;

std::string WorldFolder();  ///< the sample world. All builds share one: it is the same whoever makes it

inline constexpr engine::Size kDisplays[] = {{1920, 1080}, {2400, 1080}};

/// The whole client before a practice server, in real time: from the first scene on it does what a player's program does. Pictures
/// of what it shows lie in the build folder, in "pictures".
class Road : public testing::Test {
protected:
    Road();
    ~Road() override;

    /// Starts the client anew, with what it stored before.
    void Launch();
    testing::AssertionResult Update();         ///< launches and waits for the front scene
    testing::AssertionResult ChooseServer();   ///< from the front scene to the login
    testing::AssertionResult ConnectServer();  ///< from the list of servers to the login
    void LogIn(std::string_view account, std::string_view password);
    testing::AssertionResult ChooseHomeTown();  ///< from the list of characters to the creation of one

    /// The whole way from the launch into the village, with a new account and a new character. Time is held from the list
    /// of characters on.
    testing::AssertionResult EnterAsNew(std::string_view name, bool asWoman = false);
    testing::AssertionResult ReachesWorld();  ///< waits until the game scene shows it
    testing::AssertionResult LeaveWorld();    ///< by the system menu, to the front scene

    // From the front scene, with the account and the character of the last time.
    testing::AssertionResult ReachCharacters();
    testing::AssertionResult EnterAgain();

    testing::AssertionResult Reaches(std::string_view node);  ///< waits until a node of this name is there and shown
    testing::AssertionResult Shows(std::string_view text);    ///< waits for a text
    void Tap(const engine::test::Target& target);             ///< taps once and lets the client react
    void Type(std::string_view box, std::string_view text);   ///< by hand, in place of what stands there
    void SavePicture(const std::string& name);                ///< of what is shown now

    /// Before the launch. From here on pixels are painted for pictures only, whose names end in the width; the scenes before the
    /// world leave none.
    void UseDisplay(engine::Size pixels);
    void Paint();               ///< what is shown now, for `stage.pixel`
    void ExpectNoComplaints();  ///< no failed check on the server, no box of the engine, no sprite asked for in vain

    /// From here on client and server go in step, on a held clock: `stage.step` and all that waits take no real time, and
    /// run the same each time. Call it before the character enters, and give `lockstep` to each `Guest`.
    void HoldTime();

    std::vector<std::string> Downloads();  ///< paths that were fetched since the last call

    const std::string character = Tcvn3("Vân") + "\xD9Phong";  ///< "Vân Phong" as the server knows the name
    int chosenServer = 0;  ///< of the list, at the next login; the second has stall price types

    /// Gives the next test the usual settings. It outlives the server, whose thread reads them.
    struct UsualSettings {
        ~UsualSettings() { g_ClientSettings = {}; }
    } usualSettings;
    engine::test::Stage stage{engine::test::RealTime};
    UpdateSite site;
    practice::PracticeServer server;
    Lockstep lockstep{server};

private:
    int m_displayWidth = 0;  ///< pixels; 0: the stage's own screen
    ClientApplication m_client;
};
