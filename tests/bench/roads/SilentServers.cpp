#include "net/NameLookup.h"
#include "tests/bench/roads/Stopwatch.h"
#include "tests/flow/Road.h"

#include <GLES2/gl2.h>
#include <algorithm>
#include <fstream>
#include <thread>

using practice::Conduct;
using practice::Step;

namespace {

/// Here a frame that waits for somebody counts in full. Only what the thread waits for a processor is left out, or a busy
/// machine would look like a silent server.
Work PassedTime() {
    double ran = 0, waited = 0;  // nanoseconds
    std::ifstream("/proc/thread-self/schedstat") >> ran >> waited;
    return std::chrono::steady_clock::now().time_since_epoch() - std::chrono::duration<double, std::nano>(waited);
}

/// Made before the stage: the renderer works on the main thread. It would wait for a processor itself, which would look like
/// a frame that waits for a server.
struct OneThreadDraws {
    OneThreadDraws() { setenv("LP_NUM_THREADS", "0", 1); }
};

class SilentServers : OneThreadDraws, public Road {
protected:
    /// The frames after a tap, the first of which begins the attempt.
    void Measure(std::string_view what, std::string_view button) {
        stage.setPainting(true);
        stage.step(16ms, 3);
        glFinish();
        std::vector<Work> frames;
        stage.tap(stage.find(button)->worldBounds().center());
        for (const auto end = std::chrono::steady_clock::now() + practice::kDelay / 2;
             std::chrono::steady_clock::now() < end;) {
            std::this_thread::sleep_for(5ms);
            const Work began = PassedTime();
            stage.step(0ms);
            glFinish();  // as showing the picture does
            frames.push_back(PassedTime() - began);
        }
        stage.setPainting(false);
        Tell(what, std::ranges::max(frames), Median(frames));
    }
    testing::AssertionResult ListServers() {
        Tap("btn_start");
        if (const auto listed = Reaches("region-1"); !listed) return listed;
        Tap("region-1");
        return Reaches("server-1-0");
    }
};

}  // namespace

TEST_F(SilentServers, HoldNoFrame) {
    UseDisplay(kDisplays[0]);
    ASSERT_TRUE(Update());
    ASSERT_TRUE(ListServers());
    NameLookup::s_service = [](const std::string&) { return std::this_thread::sleep_for(5s), NameLookup::Addresses(); };
    Measure("silent name service", "server-1-0");
    NameLookup::s_service = nullptr;
    Tap("cancel");

    ASSERT_TRUE(ListServers());
    server.Tell(Step::Gateway, Conduct::StaySilent);
    Measure("silent gateway", "server-1-0");
    server.Tell(Step::Gateway, Conduct::Serve);
    Tap("cancel");

    ASSERT_TRUE(ChooseServer());
    server.Tell(Step::Login, Conduct::Delay);
    Type("account", "nguoichoi");
    Type("password", "matkhau");
    Measure("slow gateway", "login");
    ASSERT_TRUE(Reaches("btn_creplayer"));
    ASSERT_TRUE(ChooseHomeTown());
    Type("name", "Vân Phong");
    server.Tell(Step::GameServer, Conduct::StaySilent);
    Measure("silent game server", "btn_confirm");
    server.Tell(Step::GameServer, Conduct::Serve);
    server.Tell(Step::Login, Conduct::Serve);
    Tap("btn_cancel");

    ASSERT_TRUE(Reaches("btn_start"));
    ASSERT_TRUE(EnterAgain());
    server.Tell(Step::Gateway, Conduct::StaySilent);
    server.Cut(character);
    ASSERT_TRUE(Reaches("relink"));
    Measure("silent gateway at a reconnect", "relink");
}
