#pragma once

#include "startup/login/LoginRecords.h"
#include "widgets/MessageBox.h"

class LegacyBitmapLabel;

/// How far an attempt has come.
enum class RelinkState {
    None,  ///< none is under way
    GatewayCalled,
    AccountSent,
    RoleListAwaited,
    RoleListReady,
    EnterSent,  ///< and then the game server is called
    GameServerConnected,
};

/// The box over a game that has lost its server. It goes the whole way of a login for the character that was playing, again and
/// again, until it is back or the player leaves.
class KuiWarnInfoVN : public KuiWarnInfo {
public:
    static KuiWarnInfoVN* create(std::string_view text);  ///< null when there is no panel picture
    bool init(std::string_view text);

    void sendAccInfoToRelink() override;
    void update(engine::Seconds dt) override;
    void draw(engine::Renderer&) override;

private:
    void CountDown(engine::Seconds dt);
    void ShowCountdown(int attempt, int seconds);
    void ShowStatus(std::string_view key);
    void EndAttempt();
    void GiveUp(std::string_view text);

    void Proceed(engine::Seconds dt);
    void Advance(RelinkState state);
    void SendAccount();
    void ReadAnswer(std::span<const uint8_t> answer);
    void ProcessAccountLoginResponse(std::span<const uint8_t> answer);
    void ProcessRoleListResponse(std::span<const uint8_t> answer);
    void EnterGame();
    void ProcessToLoginGameServResponse(std::span<const uint8_t> answer);

    static constexpr engine::Seconds kInterval{5};        ///< from the end of an attempt to the next
    static constexpr engine::Seconds kLongestSilence{5};  ///< for each answer of the gateway

    RelinkState m_state = RelinkState::None;
    int m_attempts = 0;
    engine::Seconds m_countdown = kInterval;        ///< between two attempts
    engine::Seconds m_silence{};                    ///< since the attempt came as far as it is
    LegacyBitmapLabel* m_countdownLabel = nullptr;  // the panel holds it
};
