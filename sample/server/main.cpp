#include "base/ClientSettings.h"
#include "base/file/Path.h"
#include "sample/server/PracticeServer.h"
#include "sample/server/UpdateSite.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <exception>
#include <map>
#include <stdexcept>
#include <string>

static constexpr const char* kUsage =
    "usage: practice_server WORLD_FOLDER CLIENT_STORAGE_FOLDER [STEP=CONDUCT...]\n"
    "To see how the client bears it, a step of the player's way can go wrong, as in login=delay:\n"
    "  STEP     register, gateway, login, roles, create, delete, enter, game\n"
    "  CONDUCT  refuse, silent, delay, close\n";

static void Obey(practice::PracticeServer& server, const std::string& order) {
    using enum practice::Step;
    using enum practice::Conduct;
    static const std::map<std::string, practice::Step> kSteps{
        {"register", Register}, {"gateway", Gateway},   {"login", Login},     {"roles", RoleList},
        {"create", CreateRole}, {"delete", DeleteRole}, {"enter", EnterGame}, {"game", GameServer}};
    static const std::map<std::string, practice::Conduct> kConducts{
        {"refuse", Refuse}, {"silent", StaySilent}, {"delay", Delay}, {"close", HangUp}};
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
        const UpdateSite site(std::string(arguments[1]) + "/update");
        ClientSettings settings;
        settings.updateSetup = site.Address();
        settings.apkManifest = "http://" + site.Address() + "/apk_update.ini";
        settings.apkFolder = "http://" + site.Address() + "/";
        g_SetRootPath(arguments[2]);
        practice::PracticeServer server;
        for (int i = 3; i < count; i++) Obey(server, arguments[i]);
        if (!server.WriteAddresses(settings)) throw std::runtime_error("cannot write the client's settings");
        std::puts("ready");
        std::fflush(stdout);
        int signal = 0;
        sigwait(&endSignals, &signal);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "practice_server: %s\n", problem.what());
        return 1;
    }
    return 0;
}
