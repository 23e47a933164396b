#include "startup/login/AccountLoginScene.h"

#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "net/CGameClient.h"
#include "net/ServerProfile.h"
#include "scene/draw/Kgetinidata.h"
#include "startup/LoginBackdrop.h"
#include "startup/Scenes.h"
#include "startup/login/AccInfo.h"
#include "startup/login/GatewayPump.h"
#include "startup/login/LoginNotice.h"
#include "widgets/MenuVN.h"
#include "widgets/MessageBox.h"
#include "widgets/SprButton.h"

#include <algorithm>
#include <cctype>

static constexpr size_t kLongestInput = 32;

engine::Scene* AccountLoginScene() { return engine::Scene::create(KloginVN::create()); }

// --- What it shows --------------------------------------------------------------------------------------------------------

bool KloginVN::init() {
    if (!Layer::init()) return false;
    KIniFile version;
    version.Load("\\Settings\\Ver\\Xfsverzq.ini");
    _mapRefModel = version.GetInteger("CilentVer", "mapRefModel", 1);
    m_bIsPlayerInGame = false;

    LoginBackdrop::AddBackground(this, "Login", "loginbg-qelt.png");
    LoginBackdrop::AddLeaves(this);
    AddLoginBox();
    LoginBackdrop::AddLogo(this);
    setUpdating(true);
    return true;
}

void KloginVN::AddLoginBox() {
    auto* const box = engine::Sprite::create(_getinidata.findinidata_new("\\ui\\login\\loginbox.spr"));
    if (!box) return;
    const engine::Vec2 place = engine::screen().visible.center() - engine::Vec2{0, 50};
    box->setPosition(place);
    add(box, 2);

    const auto remembered = AccInfo::Read();
    m_account = AddEditBox(place + engine::Vec2{25, 38}, remembered.account, "account", 1000);
    m_password = AddEditBox(place + engine::Vec2{25, 0}, remembered.password, "password", 999);
    m_password->setPassword(true);

    auto* const login = SprButton("\\ui\\login\\btn_login.spr", [this](auto&) { mianLoginCallback(); });
    auto* const back = SprButton("\\ui\\login\\btn_logout.spr", [](auto&) { ReturnToFront(); });
    if (!login || !back) return;
    login->setName("login");
    login->setPosition(place + engine::Vec2{-70, -80});
    back->setName("back");
    back->setPosition(place + engine::Vec2{70, -80});
    add(MenuVN::create({login, back}), 2);
}

engine::EditBox* KloginVN::AddEditBox(engine::Vec2 place, const std::string& text, std::string_view name, int tag) {
    auto* const edit = engine::EditBox::create({200, 24});
    edit->setFont(kTypingFont, 16);
    edit->setMaxLength(kLongestInput);
    edit->setText(text);
    edit->setPosition(place);
    edit->setName(name);
    add(edit, 2, tag);
    return edit;
}

// --- Logging in -----------------------------------------------------------------------------------------------------------

/// The key of the text that says what is wrong with the input; empty when it is fine.
static std::string_view Refusal(const std::string& account, const std::string& password) {
    const auto hasLength = [](const std::string& text) { return !text.empty() && text.size() <= kLongestInput; };
    const auto isLetterOrDigit = [](unsigned char c) { return std::isalnum(c) != 0; };
    if (!hasLength(account) || !hasLength(password)) return "G_LOGIN_INVALID_MIN";
    if (!std::ranges::all_of(account, isLetterOrDigit)) return "G_LOGIN_INVALID_STRING";
    return {};
}

void KloginVN::mianLoginCallback() {
    const std::string account = m_account->text(), password = m_password->text();
    if (const auto refusal = Refusal(account, password); !refusal.empty()) {
        ShowMessageKey(this, refusal);
        return;
    }
    AccInfo::RememberAccount(account, password, m_ClientChoices.map);
    if (!IsAtGateway()) return;
    if (m_ClientChoices.region < 1) {
        ShowMessageKey(this, "G_LOGIN_INVALID_SERVER");
        return;
    }
    SendAccountLogin(account, password);
}

void KloginVN::SendAccountLogin(const std::string& account, const std::string& password) {
    const std::string digits = QVT_StringToMD5String(password);
    auto request = FillAccountLoginRecord(account, digits);
    request.protocolVersion = static_cast<uint32_t>(ServerProfile::getLoginProtocolVersion());
    m_RoleList.clear();
    m_ClientChoices.SetAccountPassword(account, digits);
    if (!g_pClient->SendMsg(&request, sizeof(request))) return ReturnToFront();
    m_stage = AccountLoginStage::AccountSent;
    KuiLoginNotice::show(this, KuiLoginNotice::textLoggingInAccount(), KuiLoginNotice::MaskMode::Raised);
}

// --- What the gateway answers ---------------------------------------------------------------------------------------------

void KloginVN::update(engine::Seconds) {
    if (m_stage == AccountLoginStage::RoleListReady) {
        m_stage = AccountLoginStage::HandedOver;
        engine::app().show(RoleSelectScene());
        return;
    }
    if (!IsAtGateway()) return;
    const bool connected = g_pClient->getSocketStates();  // asked first: what came before the end still counts
    PumpGatewayAnswers([this](std::span<const uint8_t> answer) { ReadAnswer(answer); });

    const bool waits = m_stage == AccountLoginStage::AccountSent || m_stage == AccountLoginStage::AwaitRoleList;
    if (waits && !connected) ShowError(KuiLoginNotice::textConnectFailed());
}

void KloginVN::ReadAnswer(std::span<const uint8_t> message) {
    if (m_stage == AccountLoginStage::AccountSent) {
        const auto head = ReadLoginAnswer(message);
        if (head) ProcessAccountLoginResponse(*head);
    } else if (m_stage == AccountLoginStage::AwaitRoleList) {
        auto roles = ReadRoleList(message);
        if (!roles) return;
        m_RoleList = std::move(*roles);
        m_stage = AccountLoginStage::RoleListReady;
    }
}

static std::string FailureText(const KLoginStructHead& head) {
    if (const auto known = LoginResultText(head.Result()); !known.empty()) return std::string(known);
    return t_sprintf("Dang nhap that bai: ma loi chua biet result=%d param=0x%08x.", int(head.Result()), head.Param());
}

void KloginVN::ProcessAccountLoginResponse(const KLoginStructHead& head) {
    const bool isOurs = head.account == m_ClientChoices.Account() && head.password == m_ClientChoices.PasswordDigits();
    if (!isOurs) return;
    if (head.Result() != LoginResultCode::Success) {
        ShowError(FailureText(head));
        return;
    }
    m_LeftTime = head.leftTime;
    m_stage = AccountLoginStage::AwaitRoleList;
}

/// A tap on the error leads back to the choice of a server.
void KloginVN::ShowError(const std::string& text) {
    m_stage = AccountLoginStage::Idle;
    KuiLoginNotice::setText(this, text, /*isError=*/true);
    KuiLoginNotice::setErrorClickHandler(this, [] {
        m_ClientChoices.ClearAccountPassword();
        LeaveServers();
        engine::app().show(ServerSelectScene());
    });
}
