#pragma once

#include "engine/node/Sprite.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Menu.h"
#include "startup/role/RoleFigure.h"
#include "startup/role/RoleLoginLayer.h"

#include <cstdint>
#include <span>
#include <string_view>

/// The player gives a new character its series, sex and name. Once the gateway has taken it, it enters the game at once.
class KuiNewPlayerVN : public RoleLoginLayer {
public:
    static KuiNewPlayerVN* create() { return engine::make<KuiNewPlayerVN>(); }
    bool init();
    void touchesBegan(std::span<const engine::Touch> touches) override;

private:
    void AddFrame();
    void AddSeriesButtons();
    void AddFigures();
    void ChooseSeries(uint8_t series);
    void ChooseSex(uint8_t sex);
    void Confirm();
    bool CreateRole(std::string_view name);
    void ProcessCreateRoleResponse(std::span<const uint8_t> message) override;
    void LoginFailed(LoginFailure failure) override;

    RoleLook m_look;
    RoleFigure* m_figures[2]{};  ///< man, woman
    engine::Sprite* m_frame = nullptr;
    engine::EditBox* m_name = nullptr;
    engine::MenuItem* m_confirm = nullptr;
};
