/*
 * Runs the client from window to exit code. Run gives the engine its configuration and a callback;
 * the callback moves into the storage folder and calls Launch, which loads settings, plugs in the
 * ports and makes the first scene. A failure on that way goes through Refuse, which sets
 * m_exitCode and returns a scene that quits, so Run can still answer after the loop. The assistant
 * and market members are published through global pointers while this object lives.
 */
#include "app/ClientApplication.h"

#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "base/DisplaySettings.h"
#include "base/file/Path.h"
#include "core/shell/CoreInit.h"
#include "engine/app/Alert.h"
#include "engine/app/App.h"
#include "engine/app/WindowStep.h"
#include "engine/io/Files.h"
#include "engine/node/Node.h"
#include "scene/ScenePorts.h"
#include "scene/sound/SoundManager.h"
#include "scene/text/LabelFontAlias.h"
#include "startup/Scenes.h"
#include "ui/WindowPorts.h"

#include <csignal>
#include <filesystem>

ClientApplication::~ClientApplication() {
    // The core ends while the ports and both global pointers are still in place. The former
    // pointers must be back before the members they replaced are destroyed, which happens right
    // after this body.
    g_EndCore();
    UnplugScenePorts();
    g_pAssistant = m_noAssistant;
    g_pMarket = m_noMarket;
}

int ClientApplication::Run(const std::string& packagedFolder, const std::string& storageFolder,
                           const std::string& title, int steps) {
    const engine::Config config{.title = title,
                                .assets = packagedFolder,
                                .storage = storageFolder,
                                .font = kTypingFont,
                                .onBackground = [this] { EnterBackground(); },
                                .onForeground = [this] { EnterForeground(); }};
    const int exitCode = engine::run(config, [this, steps] {
        engine::stepWindow(steps);
        std::error_code error;
        // With an error code passed in, a failed change of folder does not throw but turns into a
        // refusal.
        std::filesystem::current_path(engine::storage(), error);
        return error ? Refuse("Không mở được thư mục lưu trữ.") : Launch();
    });
    // A nonzero code from the engine comes first; otherwise the answer is 0, or the 1 left by
    // Refuse.
    return exitCode ? exitCode : m_exitCode;
}

/// A connection that breaks while we send is told by the result of sending; the signal would end the program.
static bool IgnoreBrokenPipes() {
    sigset_t brokenPipe;
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    // signal answers SIG_ERR on failure, pthread_sigmask 0 on success. The mask holds for the
    // calling thread and the threads it starts later.
    return std::signal(SIGPIPE, SIG_IGN) != SIG_ERR && pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr) == 0;
}

engine::Scene* ClientApplication::Launch() {
    g_SetRootPath();
    engine::addSearchFolder("Resources");
    g_ClientSettings.Load();
    ZqIosFont::InstallLabelFilter();
    PlugScenePorts();
    g_pAssistant = &m_assistant;
    g_pMarket = &m_market;
    FillStartupPort();
    FillWindowPorts();
    // The interval is one second divided by the frame rate: 50 frames give 20 milliseconds.
    engine::app().setFrameInterval(engine::Seconds(1) / DisplaySettings::Read().renderFps);

    if (!IgnoreBrokenPipes()) return Refuse("failed to Init");
    auto* const scene = UpdateScene();
    return scene ? scene : Refuse("Thiếu dữ liệu khởi động. Vui lòng cài đặt lại trò chơi.");
}

namespace {

/// Ends the program once the player has seen all alerts.
struct Farewell : engine::Scene {
    bool init() {
        // Quitting happens in update, so the scene has to ask for updates.
        setUpdating(true);
        return Scene::init();
    }
    void update(engine::Seconds) override {
        if (!engine::alerts().current()) engine::app().quit();
    }
};

}  // namespace

engine::Scene* ClientApplication::Refuse(const std::string& text) {
    m_exitCode = 1;
    engine::alert(text, "Init Error");
    return engine::make<Farewell>();
}

void ClientApplication::EnterBackground() {
    engine::app().stopFrames();
    SoundManager::GetInstance()->Suspend();
}

void ClientApplication::EnterForeground() {
    engine::app().startFrames();
    SoundManager::GetInstance()->Resume();
}
