#include "startup/login/FrontScene.h"

#include "base/ClientState.h"
#include "base/common/KRandom.h"
#include "base/data/KIniFile.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/io/Files.h"
#include "engine/sound/Sound.h"
#include "game/KClientCallback.h"
#include "net/CGameClient.h"
#include "startup/LoginBackdrop.h"
#include "startup/Scenes.h"
#include "ui/role/KuiOptionsVN.h"
#include "widgets/MenuVN.h"
#include "widgets/MessageBox.h"
#include "widgets/SprButton.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

engine::Scene* FrontScene() { return engine::Scene::create(Klogin_f_VN::create()); }

void ReturnToFront() {
    nNativePlaceId = -1;
    LeaveServers();
    engine::app().show(FrontScene());
}

/// Once in a process: the player comes back to this scene after each game.
static void StartCore() {
    if (std::exchange(nIsGaldInit, true)) return;
    g_pCoreShell = CoreGetShell();
    const engine::Size view = engine::screen().visible.size;
    g_pCoreShell->SetRepresentAreaSize(static_cast<int>(view.width), static_cast<int>(view.height));
    g_pCoreShell->SetCallDataChangedNofify(&g_ClientCallback);
}

bool Klogin_f_VN::init() {
    if (!Layer::init()) return false;
    PlayTitleTune();
    m_bIsPlayerInGame = false;
    StartCore();
    nisgetinfo = true;
    AddButtons();
    LoginBackdrop::AddBackground(this, "Login", "loginbg-qelt.png");
    LoginBackdrop::AddLogo(this);
    LoginBackdrop::AddLeaves(this);
    return true;
}

void Klogin_f_VN::PlayTitleTune() {
    constexpr const char* kTunes[] = {"music/music001.mp3", "music/music002.mp3", "music/music003.mp3"};
    engine::music().play(engine::storage() + kTunes[g_Random(std::size(kTunes))]);
}

/// Without pictures for the first and the last there are no buttons; otherwise the column ends at the first missing one.
void Klogin_f_VN::AddButtons() {
    m_buttons = engine::Node::create();
    add(m_buttons, 2);
    std::vector<engine::MenuItem*> items{
        SprButton("\\ui\\btn_start\\btn_start.spr", [this](auto&) { mianLoginCallback(); },
                  {.normal = 0, .pressed = 1, .disabled = -1}),
        SprButton("\\ui\\btn_start\\btn_setting.spr", [this](auto&) { mianCancelCallback(); }),
        SprButton("\\ui\\btn_start\\btn_signup.spr", [this](auto&) { accRegCallback(); }),
        SprButton("\\ui\\btn_start\\btn_signout.spr", [](auto&) { engine::app().quit(); }),
    };
    if (!items.front() || !items.back()) return;
    items.erase(std::ranges::find(items, nullptr), items.end());

    auto* const menu = MenuVN::create(items);
    menu->alignColumn(10);
    menu->setPosition(engine::screen().visible.center() - engine::Vec2{0, 100});
    m_buttons->add(menu);
}

// --- The buttons ------------------------------------------------------------------------------------------------------------

void Klogin_f_VN::mianLoginCallback() {
    KIniFile version;
    version.Load("\\settings\\ver\\xfsverzq.ini");
    if (version.GetInteger("CilentVer", "mobilever") == curMobileVer)
        engine::app().show(ServerSelectScene());
    else
        ShowMessageKey(this, "G_TEXT_WRONG_VERSION");
}

void Klogin_f_VN::mianCancelCallback() {
    auto* const settings = KuiOptionsVN::create([this] { m_buttons->setVisible(true); });
    m_buttons->setVisible(!settings);
    add(settings, 5);
}

void Klogin_f_VN::accRegCallback() {
    m_buttons->setVisible(false);
    add(KuiAccreg::create([this](auto result, const auto& message) { closeAccCallback(result, message); }), 5);
}

void Klogin_f_VN::closeAccCallback(KuiAccreg::ResultTag result, const std::string& message) {
    m_buttons->setVisible(true);
    if (result == KuiAccreg::ResultTag::Registered) ShowMessage(this, message.empty() ? "Dang ky thanh cong" : message);
}
