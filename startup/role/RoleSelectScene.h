#pragma once

#include "engine/app/Clock.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"
#include "startup/login/LoginRecords.h"
#include "startup/role/RoleFigure.h"
#include "startup/role/RoleLoginLayer.h"

#include <cstddef>
#include <optional>

/// Shows the account's characters. One of them enters the game, by the confirm button or by two quick taps; or the one that was
/// tapped is deleted, or a new one is made.
class KuiSelPlayerVN : public RoleLoginLayer {
public:
    static KuiSelPlayerVN* create() { return engine::make<KuiSelPlayerVN>(); }
    bool init();
    bool touchBegan(const engine::Touch&) override;

private:
    void AddFrame();
    void AddRole(size_t slot);
    void AddLabel(size_t slot);
    void Select(size_t slot);
    void EnterGame();
    void DeleteRole();
    void ProcessDeleteRoleResponse(std::span<const uint8_t> answer) override;
    void MakeNewRole();
    void LoginFailed(LoginFailure failure) override;

    engine::Sprite* m_frame = nullptr;     ///< the bar with names and buttons
    engine::MenuItem* m_delete = nullptr;  ///< works once a character is shown as chosen
    RoleFigure* m_figures[kMaxRoles]{};
    size_t m_selected = 0;
    std::optional<engine::Clock::Steady> m_lastTap;
};
