/*
 * Runs the practice server from the command line until SIGTERM or SIGINT. It starts the update
 * site and the server, lets the remaining words set up a crowd, more players or faults, and writes
 * the client's settings into one storage folder for each player. The line "ready for N" comes only
 * after all this, so whoever started the program can wait for it. The exit code is 2 for too few
 * arguments, 1 for a failure and 0 after a signal.
 */
#include "base/ClientSettings.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "sample/server/PracticeServer.h"
#include "sample/server/UpdateSite.h"
#include "sample/server/game/Crowd.h"
#include "sample/server/game/Marketplace.h"

#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <exception>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>

static constexpr const char* kUsage =
    "usage: practice_server WORLD_FOLDER CLIENT_STORAGE_FOLDER [WORD...]\n"
    "  crowd=N       players throng round the first client until it knows N characters, at most 499\n"
    "  players=N     also prepares the storage folders CLIENT_STORAGE_FOLDER2 to N, at most 9\n"
    "  STEP=CONDUCT\n"
    "To see how the client bears it, a step of the player's way can go wrong, as in login=delay:\n"
    "  STEP     register, gateway, login, roles, create, delete, enter, game\n"
    "  CONDUCT  refuse, silent, delay, close\n";

static constexpr size_t kListings = 105;  ///< more than a page of the marketplace

/// The number of a word such as "crowd=499"; nothing for another word.
static std::optional<int> NumberOf(std::string_view word, std::string_view key, int least, int most) {
    // Only another key gives nothing. Once the key fits, a bad number throws, so "players=10" or
    // "crowd=12x" is not passed on to Obey as an order.
    if (!word.starts_with(key)) return {};
    int number = 0;
    const auto [end, error] = std::from_chars(word.begin() + key.size(), word.end(), number);
    if (error != std::errc() || end != word.end() || number < least || number > most)
        throw std::invalid_argument(std::string(word) + "\n" + kUsage);
    return number;
}

static void Obey(practice::PracticeServer& server, const std::string& order) {
    using enum practice::Step;
    using enum practice::Conduct;
    static const std::map<std::string, practice::Step> kSteps{
        {"register", Register}, {"gateway", Gateway},   {"login", Login},     {"roles", RoleList},
        {"create", CreateRole}, {"delete", DeleteRole}, {"enter", EnterGame}, {"game", GameServer}};
    static const std::map<std::string, practice::Conduct> kConducts{
        {"refuse", Refuse}, {"silent", StaySilent}, {"delay", Delay}, {"close", HangUp}};
    // Without an equals sign this is the word's length, and the conduct below is empty instead of
    // substr throwing. So "login" alone ends with the usage text, like any unknown name.
    const size_t equals = std::min(order.find('='), order.size());
    const auto step = kSteps.find(order.substr(0, equals));
    const auto conduct = kConducts.find(order.substr(std::min(equals + 1, order.size())));
    if (step == kSteps.end() || conduct == kConducts.end()) throw std::invalid_argument(order + "\n" + kUsage);
    server.Tell(step->second, conduct->second);
}

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    sigset_t endSignals;  // blocked before any thread begins, so that only the wait below gets them
    sigemptyset(&endSignals);
    sigaddset(&endSignals, SIGTERM);
    sigaddset(&endSignals, SIGINT);
    sigprocmask(SIG_BLOCK, &endSignals, nullptr);

    try {
        // Begins before the settings are filled, because they carry its address, and lives until
        // the wait below is over.
        const UpdateSite site(std::string(arguments[1]) + "/update");
        ClientSettings settings;
        settings.updateSetup = site.Address();
        settings.apkManifest = "http://" + site.Address() + "/apk_update.ini";
        settings.apkFolder = "http://" + site.Address() + "/";
        practice::PracticeServer server(arguments[1]);
        server.Do([](practice::Realm& realm) { FillMarketplace(realm, kListings); });
        server.GiveKits();
        int players = 1;
        for (const std::string word : std::span(arguments + 3, arguments + count)) {
            if (const auto crowd = NumberOf(word, "crowd=", 0, practice::kLargestCrowd))
                server.Crowd(*crowd);
            else if (const auto number = NumberOf(word, "players=", 1, 9))
                players = *number;
            else
                Obey(server, word);
        }
        for (int player = 1; player <= players; player++) {
            // The first player has the bare folder: "store" with players=3 gives store, store2 and
            // store3.
            const std::string folder = arguments[2] + (player > 1 ? std::to_string(player) : "");
            engine::createFolders(folder);
            // WriteAddresses is given no folder, so the root has to be set before each call.
            g_SetRootPath(folder);
            if (!server.WriteAddresses(settings)) throw std::runtime_error("cannot write the client's settings");
        }
        std::printf("ready for %d\n", players);
        // Output to a pipe is buffered, and the line would otherwise stay unseen during the wait.
        std::fflush(stdout);
        int signal = 0;
        // A signal that came during the preparations is still pending, and ends the wait at once.
        sigwait(&endSignals, &signal);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "practice_server: %s\n", problem.what());
        return 1;
    }
    return 0;
}
