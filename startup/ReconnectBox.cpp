#include "startup/ReconnectBox.h"

#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/FriendListPort.h"
#include "engine/app/Platform.h"
#include "game/GameLink.h"
#include "game/KgameWorldVN.h"
#include "game/ports/StartupPort.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "net/PacketReader.h"
#include "net/ServerProfile.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "startup/Scenes.h"
#include "startup/login/GatewayPump.h"
#include "startup/role/RoleMessages.h"

#include <algorithm>
#include <cmath>

void FillStartupPort() { g_StartupPort = {.reconnectBox = KuiWarnInfoVN::create, .frontScene = FrontScene}; }

static std::string TextOf(std::string_view key) { return translate2(strCoreInfo[key]); }

KuiWarnInfoVN* KuiWarnInfoVN::create(std::string_view text) { return engine::make<KuiWarnInfoVN>(text); }

bool KuiWarnInfoVN::init(std::string_view text) {
    if (!KuiWarnInfo::init(text, MessageBoxMode::Reconnect, 0, 0)) return false;
    const engine::Size size = panel().contentSize();
    m_countdownLabel = ZqLegacyBitmapText::CreateLabel("", 14, {}, engine::Align::Center, engine::VerticalAlign::Top,
                                                       ServerTextNormalize::ZqSourceEncoding::Tcvn3);
    m_countdownLabel->setColor(kTextColor);
    m_countdownLabel->setPosition(size.width / 2, size.height - 45);
    panel().add(m_countdownLabel, 0, "countdown");
    setUpdating(true);
    return true;
}

// --- Time ------------------------------------------------------------------------------------------------------------

void KuiWarnInfoVN::update(engine::Seconds dt) {
    if (m_state == RelinkState::None)
        CountDown(AtLeastAFrame(dt));
    else
        Proceed(AtLeastAFrame(dt));
    PumpGameMessages();
}

void KuiWarnInfoVN::CountDown(engine::Seconds dt) {
    if (m_countdown.count() <= 0) return sendAccInfoToRelink();
    m_countdown = std::max(m_countdown - dt, engine::Seconds());
    ShowCountdown(m_attempts + 1, static_cast<int>(std::ceil(m_countdown.count())));
}

void KuiWarnInfoVN::ShowCountdown(int attempt, int seconds) {
    m_countdownLabel->setText(FitToPanel(FormatText(TextOf("WARM_INFO_RECONNECT"), attempt, seconds)));
}

void KuiWarnInfoVN::ShowStatus(std::string_view key) { SetText(TextOf(key)); }

void KuiWarnInfoVN::draw(engine::Renderer&) {
    if (m_state != RelinkState::GameServerConnected) return;
    if (g_GameWorld) g_GameWorld->link().setUpChatChannel();
    Close();
}

// --- An attempt ------------------------------------------------------------------------------------------------------

void KuiWarnInfoVN::sendAccInfoToRelink() {
    if (!g_pClient || m_state != RelinkState::None) return;
    ShowCountdown(++m_attempts, static_cast<int>(kInterval.count()));
    if (!engine::platform.isOnline()) return GiveUp(TextOf("WARM_INFO_NO_NETWORK"));

    g_pAssistant->ResetWalk(false);
    ShowStatus("WARM_INFO_CONNECTING");
    g_pClient->FsGameServerConnectTo(g_selectedServerIp, m_ClientChoices.gatewayPort);
    Advance(RelinkState::GatewayCalled);
}

void KuiWarnInfoVN::EndAttempt() {
    m_state = RelinkState::None;
    m_countdown = kInterval;
    g_pClient->setBufferEmpty();
    g_pClient->Cleanup(/*enteringGame=*/false);
}

void KuiWarnInfoVN::GiveUp(std::string_view text) {
    EndAttempt();
    SetText(text);
}

void KuiWarnInfoVN::Advance(RelinkState state) {
    m_state = state;
    m_silence = {};
}

/// Connecting has limits of its own.
void KuiWarnInfoVN::Proceed(engine::Seconds dt) {
    switch (g_pClient->Stage()) {
        case ConnectionStage::Connecting: return;
        case ConnectionStage::AtGameServer: return Advance(RelinkState::GameServerConnected);
        case ConnectionStage::Down:
            return GiveUp(
                TextOf(m_state == RelinkState::GatewayCalled ? "WARM_INFO_CONNECT_FAIL" : "G_TEXT_CANNOT_CONNECT"));
        case ConnectionStage::AtGateway: break;
    }
    if (m_state == RelinkState::GatewayCalled) SendAccount();
    if (m_state == RelinkState::RoleListReady) EnterGame();
    PumpGatewayAnswers([this](std::span<const uint8_t> answer) { ReadAnswer(answer); });
    m_silence += dt;
    if (IsAtGateway() && m_silence >= kLongestSilence) EndAttempt();
}

void KuiWarnInfoVN::SendAccount() {
    Advance(RelinkState::AccountSent);
    ShowStatus("WARM_INFO_LOGIN");
    auto request = FillAccountLoginRecord(m_ClientChoices.Account(), m_ClientChoices.PasswordDigits());
    request.protocolVersion = static_cast<uint32_t>(ServerProfile::getLoginProtocolVersion());
    if (!g_pClient->SendMsg(&request, sizeof(request))) GiveUp(TextOf("WARM_INFO_LOGIN_FAIL"));
}

void KuiWarnInfoVN::ReadAnswer(std::span<const uint8_t> answer) {
    switch (m_state) {
        case RelinkState::AccountSent: return ProcessAccountLoginResponse(answer);
        case RelinkState::RoleListAwaited: return ProcessRoleListResponse(answer);
        case RelinkState::EnterSent: return ProcessToLoginGameServResponse(answer);
        default: return;
    }
}

void KuiWarnInfoVN::ProcessAccountLoginResponse(std::span<const uint8_t> answer) {
    const auto head = ReadLoginAnswer(answer);
    if (!head) return;
    if (head->Result() == LoginResultCode::Success) {
        Advance(RelinkState::RoleListAwaited);
        m_LeftTime = head->leftTime;
        return ShowStatus("G_LOGIN_GET_ROLE");
    }
    EndAttempt();
    if (const auto refusal = LoginResultText(head->Result()); !refusal.empty()) SetText(refusal);
}

void KuiWarnInfoVN::ProcessRoleListResponse(std::span<const uint8_t> answer) {
    auto roles = ReadRoleList(answer);
    if (!roles) return;
    m_RoleList = std::move(*roles);
    Advance(RelinkState::RoleListReady);
}

/// No other character takes the place of the one that was playing.
void KuiWarnInfoVN::EnterGame() {
    const auto isOwn = [](const RoleListEntry& role) {
        return role.name.substr(0, kMaxRoleName) == m_ClientChoices.role;
    };
    if (std::ranges::none_of(m_RoleList, isOwn)) return GiveUp(TextOf("WARM_INFO_LOGIN_FAIL"));

    ShowStatus("WARM_INFO_ENTER_GAME");
    const auto request = FillSelectRoleRequest(m_ClientChoices.role);
    g_pClient->SendMsg(&request, sizeof(request));
    Advance(RelinkState::EnterSent);
}

void KuiWarnInfoVN::ProcessToLoginGameServResponse(std::span<const uint8_t> answer) {
    PacketReader in(answer);
    const auto notice = in.record<tagNotifyPlayerLogin>();
    if (!in.ok() || notice.id != GatewayMessageId::NotifyPlayerLogin) return;
    if (!notice.accepted) return GiveUp(kServerFull);
    if (!notice.NamesServer()) return GiveUp(TextOf("G_TEXT_CANNOT_CONNECT"));
    g_pFriendList->Clear();  // that server tells the lists anew, and not who was struck off meanwhile
    g_pClient->ConnectToGameSvr(notice.address, notice.port, notice.guid);
}
