#include "startup/role/RoleCreateScene.h"

#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "engine/app/Alert.h"
#include "engine/app/App.h"
#include "net/CGameClient.h"
#include "startup/LoginBackdrop.h"
#include "startup/Scenes.h"
#include "startup/login/AccInfo.h"
#include "startup/login/GatewayPump.h"
#include "startup/role/NativePlaces.h"
#include "startup/role/RoleMessages.h"
#include "widgets/MenuVN.h"
#include "widgets/MessageBox.h"
#include "widgets/SprButton.h"

#include <algorithm>

using engine::MenuItem;

static constexpr uint8_t kMan = 0, kWoman = 1;

engine::Scene* RoleCreateScene() { return engine::Scene::create(KuiNewPlayerVN::create()); }

// --- What it shows ------------------------------------------------------------------------------------------------------

bool KuiNewPlayerVN::init() {
    if (!Layer::init()) return false;
    LoginBackdrop::AddBackground(this, "Login2", "loginbg_2-9-qelt.jpg");
    LoginBackdrop::AddDriftingLeaves(this);
    AddFigures();
    AddFrame();
    setUpdating(true);
    setTouch();
    return true;
}

void KuiNewPlayerVN::AddFrame() {
    m_frame = AddBar("\\ui\\newplayer\\newplayerbox.spr");
    if (!m_frame) return;
    m_confirm = SprButton("\\ui\\newplayer\\btn_confirm.spr", [this](MenuItem&) { Confirm(); });
    auto* const menu =
        MenuVN::create({m_confirm, SprButton("\\ui\\newplayer\\btn_cancel.spr", [](MenuItem&) { ReturnToFront(); })});
    menu->alignRow(7);
    menu->setPosition(446, 34);
    m_frame->add(menu, 2);

    m_name = engine::EditBox::create({99, 20});
    m_name->setFont(kTypingFont, 12);
    m_name->setPlaceholderFont(kTypingFont, 12, {170, 170, 170});
    m_name->setPlaceholder(translate2(strCoreInfo["G_TEXT_ROLE_NAME"]));
    m_name->setMaxLength(24);
    m_name->setPosition(290, 36);
    m_frame->add(m_name, 2, "name");
    AddSeriesButtons();
}

/// A column in the middle of the screen, in the order of the series.
void KuiNewPlayerVN::AddSeriesButtons() {
    auto* const panel = engine::Sprite::create(_getinidata.findinidata_one("\\ui\\picFaction\\bg.spr", 0));
    const auto [width, height] = m_frame->contentSize();
    const float top = panel ? height / 2 + panel->contentSize().height / 2 + 250 : 0;
    if (panel) {
        panel->setPosition(width / 2, top - 200);
        m_frame->add(panel, 1);
    }
    std::vector<MenuItem*> buttons;
    for (uint8_t series = 0; series < 5; series++) {
        buttons.push_back(SprButton("\\ui\\picFaction\\btn_" + std::to_string(series + 1) + ".spr",
                                    [this, series](MenuItem&) { ChooseSeries(series); },
                                    {.normal = 0, .pressed = 1, .disabled = 1}));
    }
    auto* const menu = MenuVN::create(buttons);
    menu->alignColumn(31);
    menu->setPosition(width / 2, top - 211);
    m_frame->add(menu, 2);
}

void KuiNewPlayerVN::AddFigures() {
    constexpr engine::Size kArea{200, 420};
    constexpr float kFromMiddle = kArea.width / 2 + 20;
    const auto middle = engine::screen().visible.center();
    const float y = middle.y - kArea.height / 2 + 70;
    for (const uint8_t sex : {kMan, kWoman}) {
        const float x = sex == kMan ? middle.x - kFromMiddle - kArea.width : middle.x + kFromMiddle;
        m_figures[sex] = RoleFigure::create({sex, m_look.series}, {{x, y}, kArea}, {-300, -100});
        add(m_figures[sex]);
    }
    m_figures[kMan]->ShowChosen();
    m_figures[kWoman]->setVisible(false);  // the first series has men only
}

// --- Choosing -----------------------------------------------------------------------------------------------------------

/// Metal is for men, water for women.
void KuiNewPlayerVN::ChooseSeries(uint8_t series) {
    constexpr uint8_t kMetal = 0, kWater = 2;
    m_look.series = series;
    for (auto* const figure : m_figures) figure->SetSeries(series);
    m_figures[kMan]->setVisible(series != kWater);
    m_figures[kWoman]->setVisible(series != kMetal);
    if (series == kMetal) m_look.sex = kMan;
    if (series == kWater) m_look.sex = kWoman;
    ChooseSex(m_look.sex);
}

void KuiNewPlayerVN::ChooseSex(uint8_t sex) {
    m_look.sex = sex;
    m_figures[sex]->Choose();
    m_figures[1 - sex]->Release();
}

void KuiNewPlayerVN::touchesBegan(std::span<const engine::Touch> touches) {
    for (const auto& touch : touches) {
        for (const uint8_t sex : {kMan, kWoman})
            if (m_figures[sex]->isVisible() && m_figures[sex]->hit(touch.point)) ChooseSex(sex);
    }
}

// --- Creating -----------------------------------------------------------------------------------------------------------

/// Vietnamese letters, and printable ASCII but for what has a meaning in the game's markup and commands.
static bool IsNameByte(uint8_t byte) {
    if (byte > 0x80) return true;
    return byte > ' ' && byte < 0x7F && byte != '/' && byte != '<' && byte != '>';
}

void KuiNewPlayerVN::Confirm() {
    constexpr size_t kShortest = 6, kLongest = 12;
    if (!g_pClient) return;
    const std::string name = PlayerNameToWire(m_name->text());
    if (name.size() < kShortest || name.size() > kLongest) {
        ShowMessageKey(this, "G_NEW_PLAYER_INVALID_MIN");
    } else if (!std::ranges::all_of(name, IsNameByte)) {
        ShowMessageKey(this, "G_NEW_PLAYER_INVALID_STRING");
    } else if (CreateRole(name)) {
        m_confirm->setEnabled(false);
    }
}

bool KuiNewPlayerVN::CreateRole(std::string_view name) {
    if (!IsAtGateway() || m_ClientChoices.region < 1 || m_stage != RoleLoginStage::Idle) return false;
    if (m_RoleList.size() >= kMaxRoles) return false;
    g_pClient->SendPackToServer(CreateRoleRequest(name, m_look, CheckNativePlace(nNativePlaceId)));
    m_ClientChoices.role = name;
    m_stage = RoleLoginStage::CreateSent;
    return true;
}

/// An alert, for a message box would leave with the scene.
static void GiveUp(const std::string& reason) {
    engine::alert(reason, translate2(strCoreInfo["G_TITLE_HELP"]));
    ReturnToFront();
}

void KuiNewPlayerVN::ProcessCreateRoleResponse(std::span<const uint8_t> message) {
    const auto created = ReadCreateResult(message);
    if (!created) return;
    if (*created) {
        m_stage = RoleLoginStage::EnterSent;
        AccInfo::RememberRole(static_cast<int>(m_RoleList.size()), m_ClientChoices.role);
        return;
    }
    GiveUp(translate2(strCoreInfo["G_NEW_PLAYER_CREATE_FAIL"]));
}

void KuiNewPlayerVN::LoginFailed(LoginFailure failure) {
    GiveUp(failure == LoginFailure::ServerFull ? kServerFull : translate2(strCoreInfo["G_TEXT_CANNOT_CONNECT"]));
}
