#include "base/ClientSettings.h"
#include "base/file/Path.h"
#include "sample/server/UpdateSite.h"

#include <csignal>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <sys/prctl.h>

/// Runs until it is told to end, or until whoever started it is gone.
static void WaitForTheEnd(const sigset_t& endSignals) {
    int signal = 0;
    sigwait(&endSignals, &signal);
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("usage: practice_server WORLD_FOLDER CLIENT_STORAGE_FOLDER\n", stderr);
        return 2;
    }
    sigset_t endSignals;  // blocked before any thread begins, so that only the wait below gets them
    sigemptyset(&endSignals);
    sigaddset(&endSignals, SIGTERM);
    sigaddset(&endSignals, SIGINT);
    sigprocmask(SIG_BLOCK, &endSignals, nullptr);
    prctl(PR_SET_PDEATHSIG, SIGTERM);

    try {
        const UpdateSite site(std::string(arguments[1]) + "/update");
        ClientSettings settings;
        settings.updateSetup = site.Address();
        settings.apkManifest = "http://" + site.Address() + "/apk_update.ini";
        settings.apkFolder = "http://" + site.Address() + "/";
        g_SetRootPath(arguments[2]);
        if (!settings.Save()) throw std::runtime_error("cannot write the client's settings");
        std::puts("ready");
        std::fflush(stdout);
        WaitForTheEnd(endSignals);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "practice_server: %s\n", problem.what());
        return 1;
    }
    return 0;
}
