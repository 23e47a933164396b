#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "game/KgameWorldVN.h"
#include "net/CGameClient.h"
#include "net/bridge/NpcIdentity.h"
#include "sample/server/game/Realm.h"
#include "startup/Scenes.h"
#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"
#include "tests/flow/Road.h"

#include <csignal>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

/// The program itself, on a screen that nobody sees. It ends with this one at the latest.
static pid_t StartProgram(const std::string& packaged, const std::string& stored) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_NO_SIGNAL_HANDLERS", "0", 1);  // a request to end comes to it as a closed window does
    std::string words[] = {"setpriv", "--pdeathsig", "TERM", BuildFolder() + "/client", packaged, stored};
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t program = 0;
    return posix_spawnp(&program, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0 ? program : 0;
}

TEST_F(Road, EndsWhereverThePlayerClosesIt) {
    using Fault = HttpServer::Fault;
    const struct {
        const char* when;
        const char* file;  ///< tells that the program has come so far
        Fault fault;       ///< of a pack on its way
    } rows[] = {
        {"the update begins", "data/package.ini", Fault::Stall},
        {"a download stands still", "data/scenes.pak.part", Fault::Stall},
        {"the update is over", "sound/ui/quickitem.ogg", Fault::None},
    };
    for (const auto& row : rows) {
        const std::string file = stage.storage() + row.file;
        std::filesystem::remove(file);
        site.Web().Misbehave("/data/scenes.pak", row.fault);
        const pid_t program = StartProgram(WorldFolder() + "/assets", stage.storage());
        ASSERT_GT(program, 0);
        EXPECT_TRUE(stage.until([&] { return engine::fileSize(file) >= 0; }, 60s)) << row.when;

        kill(program, SIGTERM);
        int status = -1;
        const bool hasEnded = stage.until([&] { return waitpid(program, &status, WNOHANG) == program; }, 10s);
        EXPECT_TRUE(hasEnded && status == 0) << row.when << ": " << status;
        if (!hasEnded) kill(program, SIGKILL);
    }
}

/// The client also holds what the server tells of characters that it has not seen yet.
static bool KnowsASide(practice::PracticeServer& server) {
    using practice::Message, practice::GameAnswer::Camp;
    constexpr uint32_t kSomebody = 777;
    if (ZqLinuxNpcIdentity::State().find(kSomebody)) return true;
    server.Do("Ann",
              [](practice::Realm&, practice::Player& ann) { ann.Send(Message(Camp).Put(1, kSomebody).Put(5, 2)); });
    return false;
}

/// Does a player's part in the running program, a step in each frame: from the front scene into the world, and out of the window.
static void EnterAndClose(practice::PracticeServer& server, const practice::PracticeServer::Ticket& ticket) {
    if (nIsGaldInit && g_pClient->Stage() == ConnectionStage::Down) {
        g_pClient->ConnectToGameSvr(std::array<uint8_t, 4>{127, 0, 0, 1}, ticket.port, ticket.pass);
        engine::app().show(LoadingScene());
    }
    if (g_GameWorld && m_bIsPlayerInGame && KnowsASide(server)) {
        std::fputs("closed in the world\n", stderr);
        return engine::app().quit();
    }
    engine::post([&server, ticket] { EnterAndClose(server, ticket); });
}

// In a process of its own: the window closes over pictures, sounds and threads, and then all that is static goes.
TEST(ClosingDeathTest, InTheWorldItEndsCleanly) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto run = [] {
        const TestFolder stored;
        engine::setFolders(WorldFolder() + "/assets", stored.path);
        g_SetRootPath();
        UpdateSite site(WorldFolder() + "/update");
        practice::PracticeServer server(WorldFolder());
        server.WriteAddresses({.updateSetup = site.Address()});
        engine::post([&server, ticket = server.Admit("Ann")] { EnterAndClose(server, ticket); });
        return ClientApplication().Run(WorldFolder() + "/assets", stored.path);
    };
    EXPECT_EXIT((alarm(120), std::exit(run())), testing::ExitedWithCode(0), "closed in the world");
}
