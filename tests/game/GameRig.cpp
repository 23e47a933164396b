/*
 * Puts the real game scene on top of a `SceneRig` and links it to the core. Two objects are
 * plugged in between: one lets messages to the server through only while `sessionUp` is set, the
 * other hands each change in the core to the rig's recorder and then to the game. `Play` enters
 * the world, shows the scene and forgets what was recorded on the way; taps and frames then drive
 * the stage. The destructor takes the scene down first and then resets the global state that the
 * rig or the game has set.
 */
#include "tests/game/GameRig.h"

#include "base/ClientState.h"
#include "base/DisplaySettings.h"
#include "base/LoginChoices.h"
#include "core/changes/CoreDataChanged.h"
#include "core/npc/KNpc.h"
#include "core/ports/ServerPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorld.h"
#include "game/KClientCallback.h"
#include "game/ports/StartupPort.h"
#include "tests/scene/GlyphPictures.h"
#include "widgets/MessageBox.h"

// `recorder` is read from `g_pServer` while this is being made, before it takes that place itself,
// so calls go on to the port that was there. With the session down, `Exists` still answers as
// before, but a message is refused and never reaches the recorder.
struct GameRig::Session : ServerPort {
    ServerPort* recorder = g_pServer;
    const bool* isUp = nullptr;

    bool Exists() const override { return recorder->Exists(); }
    bool IsConnected() const override { return *isUp && recorder->IsConnected(); }
    bool IsUsingGameSession() const override { return IsConnected(); }
    bool SendPackToServer(std::span<const uint8_t> message) override {
        return *isUp && recorder->SendPackToServer(message);
    }
};

struct GameRig::BothListeners : IClientCallback {
    IClientCallback* recorder = l_pDataChangedNotifyFunc;

    void CoreDataChanged(const CoreChange& change) override {
        recorder->CoreDataChanged(change);
        g_ClientCallback.CoreDataChanged(change);
    }
};

namespace {

struct CountingBox : KuiWarnInfo {
    int* attempts = nullptr;
    void sendAccInfoToRelink() override { ++*attempts; }
};

engine::Scene* EmptyFront() {
    auto* const scene = engine::Scene::create();
    scene->setName("front");
    return scene;
}

}  // namespace

GameRig::GameRig(const std::function<void(GameFolder&)>& addFiles)
    : SceneRig([&](GameFolder& files) {
          GlyphPictures{engine::packagedFolder()};
          AddPicture(files, "show.png", 400, 120);
          // An empty `std::function` throws when called, and empty is the default here.
          if (addFiles) addFiles(files);
      }) {
    Plug<Session>(g_pServer).isUp = &sessionUp;
    Plug<BothListeners>(l_pDataChangedNotifyFunc);
    const engine::Size view = engine::screen().visible.size;
    g_pCoreShell->SetRepresentAreaSize(static_cast<int>(view.width), static_cast<int>(view.height));

    g_StartupPort.frontScene = EmptyFront;
    g_StartupPort.reconnectBox = [this](std::string_view text) {
        auto* const box = engine::make<CountingBox>(text, MessageBoxMode::Reconnect, 0, 0);
        // The box counts straight into the rig, so it must not outlive it.
        box->attempts = &relinkAttempts;
        return box;
    };
}

GameRig::~GameRig() {
    stage.show(engine::Scene::create());  // the game scene goes while its core is still there
    stage.step();
    // Drops the function that holds `this`, which would dangle once the rig has gone.
    g_StartupPort = {};
    m_ClientChoices = {};
    m_bIsPlayerInGame = nisgetinfo = false;
    DisplaySettings().Apply();
}

KgameWorldVN& GameRig::Show() {
    nisgetinfo = true;
    stage.show(KgameWorldVN::scene());
    return *g_GameWorld;
}

KgameWorldVN& GameRig::Play(const ServerSays::Own& own, const std::vector<ServerSays::LearnedSkill>& skills) {
    EnterWorld(own, skills);
    KgameWorldVN& world = Show();
    Frames(2);
    Forget();
    return world;
}

void GameRig::Frames(int count) { stage.step(std::chrono::milliseconds(16), count); }

void GameRig::Tap(engine::Vec2 point) {
    stage.down(point);
    stage.up();
    Frames();
}

engine::Vec2 GameRig::PointOf(MapPoint point) const {
    const ViewPoint shown = SubWorld.GetLocalPositionByMps(point);
    const float height = engine::screen().visible.size.height;
    // `shown.y` counts down from the top and the world counts up from the bottom: at a height of
    // 720, a y of 100 becomes 620.
    return g_pWorldView->worldRootToScreenPoint({static_cast<float>(shown.x), height - static_cast<float>(shown.y)});
}

engine::Vec2 GameRig::PointOf(int npc) const { return PointOf(Npc[npc].GetMpsPos()) + engine::Vec2{0, 20}; }
