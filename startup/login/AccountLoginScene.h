#pragma once

#include "engine/node/Layer.h"
#include "engine/widget/EditBox.h"
#include "startup/login/LoginRecords.h"

#include <cstdint>
#include <span>
#include <string>

enum class AccountLoginStage {
    Idle,
    AccountSent,
    AwaitRoleList,
    RoleListReady,
    HandedOver,
};

/// Asks for account and password, logs in to the gateway that the server choice has connected, and waits there for the account's
/// characters, with which the next scene begins.
class KloginVN : public engine::Layer {
public:
    static KloginVN* create() { return engine::make<KloginVN>(); }
    bool init();
    void update(engine::Seconds) override;

private:
    void AddLoginBox();
    engine::EditBox* AddEditBox(engine::Vec2 place, const std::string& text, std::string_view name, int tag);

    void mianLoginCallback();
    void SendAccountLogin(const std::string& account, const std::string& password);

    void ReadAnswer(std::span<const uint8_t> message);
    void ProcessAccountLoginResponse(const KLoginStructHead& head);
    void ShowError(const std::string& text);

    AccountLoginStage m_stage = AccountLoginStage::Idle;
    engine::Ref<engine::EditBox> m_account, m_password;
};
