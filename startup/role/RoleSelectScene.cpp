#include "startup/role/RoleSelectScene.h"

#include "base/LoginChoices.h"
#include "base/text/PlayerName.h"
#include "engine/app/App.h"
#include "net/CGameClient.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "startup/LoginBackdrop.h"
#include "startup/Scenes.h"
#include "startup/login/AccInfo.h"
#include "startup/login/GatewayPump.h"
#include "startup/login/LoginNotice.h"
#include "startup/role/RoleMessages.h"
#include "widgets/MenuVN.h"
#include "widgets/MessageBox.h"
#include "widgets/SprButton.h"

#include <algorithm>

using engine::MenuItem;
using Encoding = LegacyBitmapLabel::Encoding;

namespace {

struct Slot {
    float side;   ///< of the middle: -1, 0, 1
    float label;  ///< on the frame
};

}  // namespace

/// The first character stands in the middle, the second on the left, the third on the right.
static constexpr Slot kSlots[kMaxRoles] = {{0, 360}, {-1, 140}, {1, 590}};

engine::Scene* RoleSelectScene() { return engine::Scene::create(KuiSelPlayerVN::create()); }

// --- What it shows ------------------------------------------------------------------------------------------------------

bool KuiSelPlayerVN::init() {
    if (!Layer::init()) return false;
    LoginBackdrop::AddBackground(this, "Login2", "loginbg_2-9-qelt.jpg");
    AddFrame();
    LoginBackdrop::AddDriftingLeaves(this);
    for (size_t slot = 0; slot < m_RoleList.size(); slot++) AddRole(slot);
    setUpdating(true);
    setTouch(engine::TouchMode::OneByOne);
    return true;
}

void KuiSelPlayerVN::AddFrame() {
    m_frame = AddBar("\\ui\\selplayer\\selplayerbox.spr");
    if (!m_frame) return;
    m_delete = SprButton("\\ui\\selplayer\\btn_delplayer.spr", [this](MenuItem&) { DeleteRole(); });
    if (m_delete) m_delete->setEnabled(false);
    auto* const menu = MenuVN::create({
        SprButton("\\ui\\common\\btn_confirm_1.spr",
                  [this](MenuItem& button) {
                      if (!g_pClient) return;
                      button.setEnabled(false);
                      EnterGame();
                  }),
        SprButton("\\ui\\selplayer\\btn_creplayer.spr", [this](MenuItem&) { MakeNewRole(); }),
        m_delete,
        SprButton("\\ui\\common\\btn_cancel_1.spr", [](MenuItem&) { ReturnToFront(); }),
    });
    menu->alignRow(6);
    menu->setPosition(343, 35);
    m_frame->add(menu, 2);
}

void KuiSelPlayerVN::AddRole(size_t slot) {
    const RoleLook look{m_RoleList[slot].sex, m_RoleList[slot].series};
    if (GetRoleImageName(look, RolePictureKind::Unselected).empty()) return;
    AddLabel(slot);

    constexpr engine::Size kArea{200, 450};
    constexpr float kGap = 20;
    const auto middle = engine::screen().visible.center();
    const float x = middle.x - kArea.width / 2 + kSlots[slot].side * (kArea.width + kGap);
    const bool isTall = look.sex == 0 && look.series == 2;  // the water man stands higher in his pictures
    m_figures[slot] =
        RoleFigure::create(look, {{x, middle.y - kArea.height / 2 + 20}, kArea}, {-300, isTall ? -90.f : -30.f});
    add(m_figures[slot]);
}

/// Each line has a label of its own: the lines of one label begin below each other, not around a common middle.
void KuiSelPlayerVN::AddLabel(size_t slot) {
    if (!m_frame) return;
    const auto& role = m_RoleList[slot];
    const RoleLook look{role.sex, role.series};
    const auto about = RoleSexText(look) + ", lv " + std::to_string(role.level) + ", " + RoleSeriesText(look);
    const auto addLine = [&](std::string_view text, Encoding encoding, float y) {
        auto* const line =
            ZqLegacyBitmapText::CreateLabel(text, 12, {}, engine::Align::Center, engine::VerticalAlign::Top, encoding);
        line->setColor({255, 255, 0});
        line->setPosition(kSlots[slot].label, y);
        m_frame->add(line, 2);
    };
    addLine(ZqLegacyBitmapText::NameBytesForBitmap(PlayerNameInText(role.name)), Encoding::Tcvn3, 76.5f);
    addLine(about, Encoding::Utf8, 63.5f);
}

// --- Choosing -----------------------------------------------------------------------------------------------------------

bool KuiSelPlayerVN::touchBegan(const engine::Touch& touch) {
    constexpr auto kDoubleTap = std::chrono::milliseconds(200);
    for (size_t slot = 0; slot < kMaxRoles; slot++) {
        if (!m_figures[slot] || !m_figures[slot]->hit(touch.point)) continue;
        Select(slot);
        const auto now = engine::clock().steady();
        const bool isDouble = m_lastTap && now - *m_lastTap < kDoubleTap;
        m_lastTap = now;
        if (isDouble) {
            m_lastTap.reset();
            EnterGame();
        }
        break;
    }
    return true;
}

void KuiSelPlayerVN::Select(size_t slot) {
    m_selected = slot;
    if (m_delete) m_delete->setEnabled(true);
    for (auto* const figure : m_figures) {
        if (!figure) continue;
        if (figure == m_figures[slot]) {
            figure->Choose();
        } else {
            figure->Release();
        }
    }
}

/// Not after a failure, while the way back to the front is pending: nobody would be there to make the character.
void KuiSelPlayerVN::MakeNewRole() {
    if (IsAtGateway() && m_RoleList.size() < kMaxRoles) engine::app().show(NativePlaceScene());
}

void KuiSelPlayerVN::DeleteRole() {
    if (!g_pClient) return;
    const auto request = FillDeleteRoleRequest(m_ClientChoices.Account(), m_RoleList[m_selected].name);
    g_pClient->SendMsg(&request, sizeof(request));
}

void KuiSelPlayerVN::ProcessDeleteRoleResponse(std::span<const uint8_t> answer) {
    const auto deleted = ReadDeletedRole(answer);
    if (deleted && std::erase_if(m_RoleList, [&](const auto& role) { return role.name == *deleted; }))
        engine::app().show(RoleSelectScene());
}

// --- Into the game ------------------------------------------------------------------------------------------------------

void KuiSelPlayerVN::EnterGame() {
    if (!IsAtGateway() || m_stage != RoleLoginStage::Idle || m_selected >= m_RoleList.size()) return;
    KuiLoginNotice::show(this, KuiLoginNotice::textEnteringGame(), KuiLoginNotice::MaskMode::All);

    m_expectedRole = m_RoleList[m_selected].name.substr(0, kMaxRoleName);
    m_ClientChoices.role = m_expectedRole;
    const auto request = FillSelectRoleRequest(m_expectedRole);
    if (!g_pClient->SendMsg(&request, sizeof(request))) return LoginFailed(LoginFailure::CannotConnect);
    m_stage = RoleLoginStage::EnterSent;
    AccInfo::RememberRole(static_cast<int>(m_selected), m_expectedRole);
}

void KuiSelPlayerVN::LoginFailed(LoginFailure failure) {
    KuiLoginNotice::hide(this);
    LeaveServers();
    m_stage = RoleLoginStage::Idle;
    m_ClientChoices.role.clear();
    ShowMessage(this, failure == LoginFailure::ServerFull ? kServerFull : "Khong the ket noi server.");
    once("back", engine::Seconds(2.5f), ReturnToFront);
}
