#pragma once

#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "startup/login/LoginRecords.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// The road from the login gateway into the game, which choosing and creating a character have in common: the gateway names a
/// game server, the client connects there, and the world follows.
class RoleLoginLayer : public engine::Layer {
public:
    void update(engine::Seconds) override;  ///< reads what the servers have sent

protected:
    enum class RoleLoginStage {
        Idle,
        CreateSent,  ///< the gateway is asked to create a character,
        EnterSent,   ///< to let one into the game
        GameServerCalled,
    };
    enum class LoginFailure { CannotConnect, ServerFull };

    /// Lies along the lower edge, for names and buttons. Null without its picture.
    engine::Sprite* AddBar(std::string_view sprite);
    virtual void ProcessDeleteRoleResponse(std::span<const uint8_t>) {}
    virtual void ProcessCreateRoleResponse(std::span<const uint8_t>) {}
    /// The layer is waiting no more.
    virtual void LoginFailed(LoginFailure failure) = 0;

    RoleLoginStage m_stage = RoleLoginStage::Idle;
    std::string m_expectedRole;  ///< whom the game server must be for; empty: anybody

private:
    void ReadGateway();
    void ProcessAnswer(std::span<const uint8_t> answer);
    void ProcessToLoginGameServResponse(const tagNotifyPlayerLogin& notice);
    void AwaitGameServer();
};
