#pragma once

#include "startup/login/LoginRecords.h"
#include "widgets/MessageBox.h"

class LegacyBitmapLabel;

enum class RelinkState {
    None = 0,
    Failed = 1,  ///< the gateway refused the account
    AccountSent = 2,
    RoleListAwaited = 3,
    RoleListReady = 4,
    EnterSent = 8,
    GameServerConnected = 9,
};

/// The box over a game that has lost its server. Every five seconds it goes the whole way of a login with what is remembered of
/// the last one, until it is back or the player leaves.
class KuiWarnInfoVN : public KuiWarnInfo {
public:
    static KuiWarnInfoVN* create(std::string_view text);  ///< null when there is no panel picture
    bool init(std::string_view text);

    void sendAccInfoToRelink() override;
    void update(engine::Seconds dt) override;
    void draw(engine::Renderer&) override;

private:
    static constexpr engine::Seconds kInterval{5};  // between attempts, and the longest that one may take

    void CountDown(engine::Seconds dt);
    void ShowCountdown(int attempt, int seconds);
    void ShowStatus(std::string_view key);
    void GiveUp(std::string_view text);

    void SendAccount(std::string_view account, std::string_view password);
    void ReadGateway();
    void ProcessAccountLoginResponse(std::span<const uint8_t> answer);
    void ProcessRoleListResponse(std::span<const uint8_t> answer);
    void EnterGame();
    void ProcessToLoginGameServResponse(std::span<const uint8_t> answer);

    RelinkState m_state = RelinkState::None;
    int m_attempts = 0;
    engine::Seconds m_countdown = kInterval, m_atGateway{};
    LegacyBitmapLabel* m_countdownLabel = nullptr;  // the panel holds it
};
