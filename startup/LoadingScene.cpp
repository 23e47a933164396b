#include "startup/LoadingScene.h"

#include "base/ClientState.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "game/KgameWorldVN.h"
#include "net/GamePump.h"
#include "startup/Scenes.h"

using namespace engine;

static constexpr std::string_view kPicture = "transence.png";
static constexpr Seconds kShownFor{1};
static constexpr int kLoads = 3;

Scene* LoadingScene() { return Scene::create(make<KTranSenceVN>()); }

bool KTranSenceVN::init() {
    if (!Layer::init()) return false;
    textures().dropUnused();
    if (auto* const background = Sprite::create(kPicture)) {
        background->setPosition(screen().visible.center());
        background->setScale(screen().visible.size.width / background->contentSize().width);
        add(background);
    }
    AddProgress();
    once("load", kShownFor, [this] { startload(); });
    setUpdating(true);
    return true;
}

void KTranSenceVN::AddProgress() {
    const Vec2 barPlace{screen().size.width / 2, screen().size.height / 4 - 50};
    const auto addAcross = [&](Node* bar) {
        if (!bar) return;
        bar->setPosition(barPlace);
        bar->setScale(screen().visible.size.width / bar->contentSize().width, 2);
        add(bar);
    };
    addAcross(Sprite::create("loadingStart.png"));
    addAcross(m_bar = ProgressBar::create("loadingEnd.png"));
    if (m_bar) m_bar->setPercent(1);

    const auto addLabel = [&](std::string_view text, float x) {
        auto* const label = Label::create(text, "", 15);
        label->setPosition(barPlace + Vec2{x, -20});
        add(label, 1);
        return label;
    };
    addLabel("loading...", 0);
    m_percentage = addLabel("%0", 50);
}

void KTranSenceVN::startload() {
    for (int load = 0; load < kLoads; load++)
        textures().loadAsync(kPicture, this, [this](Texture*) { loadingCallBack(); });
}

void KTranSenceVN::loadingCallBack() {
    const int percent = ++m_loaded * 100 / kLoads;
    m_percentage->setText("%" + std::to_string(percent));
    if (m_bar) m_bar->setPercent(static_cast<float>(percent));
}

void KTranSenceVN::update(Seconds) {
    if (!nisgetinfo) return app().quit();
    if (m_loaded == kLoads) loadSuccess();
    PumpGameMessages();
}

void KTranSenceVN::loadSuccess() {
    m_loaded = 0;
    app().show(KgameWorldVN::scene());
}

void KTranSenceVN::onExit() { textures().dropUnused(); }
