/*
 * Runs the client against an update site and a practice server in the same process, and moves it
 * from scene to scene by taps. The waiting steps return an AssertionResult, and the longer ways
 * pass on the first failure, so a test learns at which scene it stopped. Client state is global to
 * the process, so the constructor, Launch and the destructor set it up and clear it in a fixed
 * order. Until HoldTime is called all runs in real time; afterwards the lockstep moves client and
 * server together.
 */
#include "tests/flow/Road.h"

#include "base/ClientState.h"
#include "base/file/KPakList.h"
#include "base/file/Path.h"
#include "base/file/SprLoader.h"
#include "base/text/CoreStrings.h"
#include "engine/io/Files.h"
#include "engine/node/Layer.h"
#include "engine/text/Font.h"
#include "engine/widget/EditBox.h"
#include "game/KgameWorldVN.h"
#include "game/LoadingOverlay.h"
#include "net/CGameClient.h"
#include "sample/world/World.h"
#include "scene/ScenePorts.h"
#include "tests/Folders.h"

#include <algorithm>
#include <filesystem>

std::string WorldFolder() {
    // A static local, so the world is made at the first call and not again in this process.
    static const std::string folder = [] {
        const std::string path = SourceFolder() + "/build/world";
        MakeWorld(path);
        return path;
    }();
    return folder;
}

Road::Road() : site(WorldFolder() + "/update"), server(WorldFolder()) {
    engine::setFolders(WorldFolder() + "/assets", stage.storage());
    engine::fonts().setDefault(kTypingFont);
    g_SetRootPath();
    ClientSettings settings;
    // The update address has to be in the settings before they are handed to the server, which
    // adds its own addresses.
    settings.updateSetup = site.Address();
    server.WriteAddresses(settings);
}

Road::~Road() {
    g_pAssistant->OnWorldLeave();         // it lives as long as the process
    stage.show(engine::Scene::create());  // a game scene and its map go before the packs do
    UnplugScenePorts();
    LeaveServers();
    g_pPakList->Close();
    strCoreInfo = {};
    std::filesystem::current_path(SourceFolder());  // the client's own folder goes with the stage
}

void Road::Launch() {
    stage.show(engine::Scene::create());  // what ran before ends first, as with a process of its own
    // Gives the empty scene a frame, so that the old one is gone before its packs are closed
    // below.
    stage.step();
    // This flag and the pack list are global, so a second launch would otherwise start with the
    // state of the first.
    nIsGaldInit = false;
    g_pPakList->Close();
    stage.show(m_client.Launch());
}

testing::AssertionResult Road::Update() {
    Launch();
    return Reaches("btn_start");
}

testing::AssertionResult Road::ChooseServer() {
    Tap("btn_start");
    return ConnectServer();
}

testing::AssertionResult Road::ConnectServer() {
    if (const auto listed = Reaches("region-1"); !listed) return listed;
    // Taps the region only if its servers are not listed yet.
    if (!stage.find("server-1-0")) Tap("region-1");
    SavePicture("4-servers");
    // Servers count from 0: a chosenServer of 1 taps "server-1-1".
    Tap("server-1-" + std::to_string(chosenServer));
    return Reaches("login");
}

void Road::LogIn(std::string_view account, std::string_view password) {
    Type("account", account);
    Type("password", password);
    Tap("login");
}

testing::AssertionResult Road::ChooseHomeTown() {
    Tap("btn_creplayer");
    if (const auto listed = Reaches("place-20"); !listed) return listed;
    Tap("place-20");
    SavePicture("7-home-town");
    Tap("btn_confirm_1");
    return Reaches("name");
}

/// Downloading all would be a third of a short road.
static void StoreAsDownloaded(const std::string& storage) {
    using enum std::filesystem::copy_options;
    // Files beside these two folders, such as package.ini, are not copied, so the client still has
    // to fetch them from the site. What the storage already has is kept.
    for (const char* folder : {"/data", "/music"})
        std::filesystem::copy(WorldFolder() + "/update" + folder, storage + folder, recursive | skip_existing);
}

testing::AssertionResult Road::EnterAsNew(std::string_view name, bool asWoman) {
    StoreAsDownloaded(stage.storage());
    if (const auto updated = Update(); !updated) return updated;
    if (const auto chosen = ChooseServer(); !chosen) return chosen;
    LogIn("nguoichoi", "matkhau");
    if (const auto listed = Reaches("btn_creplayer"); !listed) return listed;
    if (const auto settled = ChooseHomeTown(); !settled) return settled;
    if (asWoman) Tap("btn_3");  // the series of water has only women
    Type("name", name);
    // Comes right before the tap that enters the world, so that the entry itself already runs in
    // step with the server.
    HoldTime();
    Tap("btn_confirm");
    return ReachesWorld();
}

testing::AssertionResult Road::ReachesWorld() {
    // The pointer is tested first, as there is no world before the entry. The loading overlay must
    // be gone too, since it still covers a world that is already running.
    const auto isShown = [] {
        return g_GameWorld && g_GameWorld->isRunning() && m_bIsPlayerInGame &&
               !g_GameWorld->child(LoadingOverlay::kTag);
    };
    if (stage.until(isShown, 20s)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "no world in\n" << stage.dump();
}

testing::AssertionResult Road::LeaveWorld() {
    Tap("settings");
    SavePicture("13-system-menu");
    Tap("leave game");
    return Reaches("btn_start");
}

testing::AssertionResult Road::ReachCharacters() {
    if (const auto chosen = ChooseServer(); !chosen) return chosen;
    // Nothing is typed, so this works only if the login scene still holds the account and password
    // of an earlier login.
    Tap("login");
    return Reaches("btn_creplayer");
}

testing::AssertionResult Road::EnterAgain() {
    if (const auto listed = ReachCharacters(); !listed) return listed;
    Tap("btn_confirm_1");
    return ReachesWorld();
}

testing::AssertionResult Road::Reaches(std::string_view node) {
    // A node may exist while hidden, so finding it is not enough. The name is looked up anew each
    // time, as the scene may change during the wait.
    const auto isShown = [&] {
        const auto* const found = stage.find(node);
        return found && found->isShown();
    };
    if (stage.until(isShown, 20s)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "no " << node << " in\n" << stage.dump();
}

testing::AssertionResult Road::Shows(std::string_view text) {
    if (stage.until([&] { return stage.shows(text); }, 20s)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "no \"" << text << "\" in\n" << stage.dump();
}

void Road::Tap(const engine::test::Target& target) {
    // The two frames let the client handle the tap before the caller looks at the result.
    stage.tap(target);
    stage.step(16ms, 2);
}

void Road::Type(std::string_view box, std::string_view text) {
    stage.setEdit(box, text);
    stage.step();
}

void Road::SavePicture(const std::string& name) {
    const std::string folder = BuildFolder() + "/pictures/";
    // Without UseDisplay the stage is saved as it is. With it, painting is off and has to be done
    // for this picture: "stall-price" at a width of 1920 becomes "stall-price-1920.png".
    if (!m_displayWidth) return stage.savePicture(folder + name + ".png");
    if (!g_GameWorld) return;
    Paint();
    stage.savePicture(folder + name + "-" + std::to_string(m_displayWidth) + ".png");
}

void Road::Paint() {
    stage.setPainting(true);
    // A step of 0ms paints a frame without moving the time, so a picture does not alter the course
    // of a test.
    stage.step(0ms);
    stage.setPainting(false);
}

void Road::UseDisplay(engine::Size pixels) {
    stage.setDisplay(pixels);
    stage.setPainting(false);
    m_displayWidth = static_cast<int>(pixels.width);
}

void Road::ExpectNoComplaints() {
    // Comparing with empty containers, where a test for emptiness would do, makes a failure print
    // the entries.
    EXPECT_EQ(server.TakeNotes().failedChecks, (std::map<std::string, int>()));
    EXPECT_EQ(stage.alerts(), std::vector<std::string>());
    EXPECT_EQ(SprMissedNames(), std::vector<std::string>());
}

void Road::HoldTime() {
    // The callback exchanges messages as the held time moves on; the call after it does so once
    // right away, before any step.
    stage.holdTime([this] { lockstep.Exchange(); });
    lockstep.Exchange();
}

std::vector<std::string> Road::Downloads() {
    std::vector<std::string> paths;
    // Taking the log empties it, so requests of other kinds are dropped as well. "GET
    // /data/ui.pak" becomes "/data/ui.pak".
    for (const std::string& request : site.Web().TakeLog())
        if (request.starts_with("GET ")) paths.push_back(request.substr(4));
    return paths;
}
