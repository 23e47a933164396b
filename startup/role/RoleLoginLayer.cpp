#include "startup/role/RoleLoginLayer.h"

#include "base/LoginChoices.h"
#include "engine/app/App.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "net/PacketReader.h"
#include "scene/draw/Kgetinidata.h"
#include "startup/Scenes.h"
#include "startup/login/GatewayPump.h"

engine::Sprite* RoleLoginLayer::AddBar(std::string_view sprite) {
    auto* const bar = engine::Sprite::create(_getinidata.findinidata_one(sprite, 0));
    if (!bar) return nullptr;
    const auto& visible = engine::screen().visible;
    bar->setAnchor({0.5f, 0});
    bar->setPosition(visible.center().x, visible.origin.y);
    add(bar, 1);
    return bar;
}

void RoleLoginLayer::update(engine::Seconds) {
    if (m_stage == RoleLoginStage::GameServerCalled)
        AwaitGameServer();
    else if (IsAtGateway())
        ReadGateway();
    PumpGameMessages();
}

void RoleLoginLayer::ReadGateway() {
    const bool connected = g_pClient->getSocketStates();  // asked first: what came before the end still counts
    PumpGatewayAnswers([this](std::span<const uint8_t> answer) { ProcessAnswer(answer); });
    if (!connected && IsAtGateway() && m_stage != RoleLoginStage::Idle) LoginFailed(LoginFailure::CannotConnect);
}

void RoleLoginLayer::ProcessAnswer(std::span<const uint8_t> answer) {
    if (m_stage == RoleLoginStage::Idle) return ProcessDeleteRoleResponse(answer);
    if (m_stage == RoleLoginStage::CreateSent) return ProcessCreateRoleResponse(answer);
    if (m_stage != RoleLoginStage::EnterSent) return;
    PacketReader in(answer);
    const auto notice = in.record<tagNotifyPlayerLogin>();
    if (in.ok() && notice.id == GatewayMessageId::NotifyPlayerLogin) ProcessToLoginGameServResponse(notice);
}

void RoleLoginLayer::ProcessToLoginGameServResponse(const tagNotifyPlayerLogin& notice) {
    if (!notice.accepted) return LoginFailed(LoginFailure::ServerFull);
    if (!notice.NamesServer() || (!m_expectedRole.empty() && notice.role != m_expectedRole))
        return LoginFailed(LoginFailure::CannotConnect);
    if (!notice.role.view().empty()) m_ClientChoices.role = notice.role;  // a new one's may not be as typed
    g_pClient->ConnectToGameSvr(notice.address, notice.port, notice.guid);
    m_stage = RoleLoginStage::GameServerCalled;
}

void RoleLoginLayer::AwaitGameServer() {
    const ConnectionStage connection = g_pClient->Stage();
    if (connection == ConnectionStage::Connecting) return;
    if (connection != ConnectionStage::AtGameServer) return LoginFailed(LoginFailure::CannotConnect);
    m_stage = RoleLoginStage::Idle;
    engine::app().show(LoadingScene());
}
