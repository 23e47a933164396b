#include "startup/login/ServerSelectScene.h"

#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "base/LoginChoices.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "engine/app/App.h"
#include "net/CGameClient.h"
#include "net/ServerList.h"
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
#include <utility>

engine::Scene* ServerSelectScene() { return engine::Scene::create(KuiSelserverVN::create()); }

// --- The region file ------------------------------------------------------------------------------------------------------
// [List] names the regions, [Region_0] and so on the servers of each.

static constexpr std::string_view kRegionFile = "\\update10\\QombClient.ini", kList = "List";
static constexpr int kMostEntries = 1000;  ///< a damaged file may name any number

static std::string RegionKey(int region) { return "Region_" + std::to_string(region - 1); }
static std::string ServerKey(int index, std::string_view name) {
    return std::to_string(index) + "_" + std::string(name);
}

static int ReadCount(const KIniFile& regions, std::string_view section, std::string_view key) {
    return std::clamp(regions.GetInteger(section, key), 0, kMostEntries);
}

static std::string ServerTitle(const KIniFile& regions, int region, int server) {
    const auto* title = regions.GetValue(RegionKey(region), ServerKey(server, "Title"));
    return title ? *title : translate2(strCoreInfo["G_TEXT_DATA_ERROR"]);
}

// --- What it shows --------------------------------------------------------------------------------------------------------

bool KuiSelserverVN::init() {
    if (!Layer::init()) return false;
    m_bIsPlayerInGame = false;
    LoginBackdrop::AddBackground(this, "Login", "loginbg-qelt.png");
    LoginBackdrop::AddLeaves(this);
    auto* const box = AddBox();
    if (m_regions.Load(kRegionFile)) {
        if (box) AddRegions(box);
        LoginBackdrop::AddLogo(this);
    }
    setUpdating(true);
    return true;
}

engine::Sprite* KuiSelserverVN::AddBox() {
    if (!_getinidata.findinidata_new("\\ui\\selserver\\selserverbox.spr")) return nullptr;
    auto* const box = engine::Sprite::create("ui/selserver.png");
    if (!box) return nullptr;
    box->setPosition(engine::screen().visible.center());
    add(box, 1);

    auto* const cancel = SprButton("\\ui\\selserver\\btn_cancel_giant.spr", [this](auto&) { mianCancelCallback(); },
                                   {.normal = 0, .pressed = 1, .disabled = 1});
    if (!cancel) return box;
    cancel->setName("cancel");
    cancel->setPosition(259, cancel->contentSize().height / 2 + 7);
    m_cancel = MenuVN::create({cancel});
    m_cancel->setPosition(box->bounds().origin);
    add(m_cancel, KuiLoginNotice::kZ + 1);
    return box;
}

void KuiSelserverVN::AddRegions(engine::Node* box) {
    m_list = RowList::create({280, 280});
    m_list->setPosition(105, 80);
    m_list->setRowAlign(engine::Align::Center);
    m_list->OnTap([this](int row, engine::Vec2) { selectedMsgListItemEvent(row); });
    box->add(m_list);

    const int count = ReadCount(m_regions, kList, "RegionCount");
    for (int region = 1; region <= count; region++) {
        auto* const entry = CreateEntry(region, -1, {280, 40});
        entry->setTitle(translate2(m_regions.GetString(kList, RegionKey(region))), {}, 16, {255, 255, 0});
        entry->setEnabled(m_regions.GetInteger(kList, ServerKey(region - 1, "IsOpen")) != 0);
        m_list->append(entry);
    }
    m_list->jumpToBottom();
}

ServerListEntry* KuiSelserverVN::CreateEntry(int region, int server, engine::Size size) const {
    constexpr std::string_view kSprite = "\\ui\\selserver\\btn_bg.spr";
    auto* const entry = engine::make<ServerListEntry>(engine::ButtonPictures{});
    entry->setName(server < 0 ? "region-" + std::to_string(region)
                              : "server-" + std::to_string(region) + "-" + std::to_string(server));
    entry->region = region;
    entry->server = server;
    entry->setNineSlice(true);
    if (_getinidata.findinidata_new(kSprite)) {
        entry->setTextures(SprFrame(kSprite, 0), SprFrame(kSprite, 1));
    } else if (server < 0) {
        entry->setPictures({.normal = "ui/btn_sel.png", .pressed = "ui/state/life_pk.png"});
    }
    entry->setContentSize(size);
    return entry;
}

// --- The list -------------------------------------------------------------------------------------------------------------

void KuiSelserverVN::selectedMsgListItemEvent(int row) {
    auto* const entry = static_cast<ServerListEntry*>(m_list->row(row));
    if (entry->server >= 0) {
        selServerCallBack(entry->region, entry->server);
    } else if (entry->expanded || ReadCount(m_regions, RegionKey(entry->region), "Count") == 0) {
        removeitems();
    } else {
        Expand(*entry);
    }
}

void KuiSelserverVN::Expand(ServerListEntry& region) {
    m_list->setPadding(15);
    m_list->setGap(10);
    const std::string section = RegionKey(region.region);
    const int count = ReadCount(m_regions, section, "Count");
    int row = m_list->indexOf(&region);
    for (int server = 0; server < count; server++) {
        if (!m_regions.GetInteger(section, ServerKey(server, "IsOpen"))) continue;
        auto* const entry = CreateEntry(region.region, server, {200, 30});
        entry->setTitle(ServerTitle(m_regions, region.region, server), {}, 14);
        m_list->insert(++row, entry);
    }
    m_list->show(m_list->indexOf(&region), row);
    region.expanded = true;
}

/// Folds all regions.
void KuiSelserverVN::removeitems() {
    for (int row = m_list->count() - 1; row >= 0; row--) {
        auto* const entry = static_cast<ServerListEntry*>(m_list->row(row));
        entry->expanded = false;
        if (entry->server >= 0) m_list->removeRow(row);
    }
}

// --- The choice -----------------------------------------------------------------------------------------------------------

/// The client's version stamp must be one of the accepted ones. A stamp that is not of the stored form counts as such.
static bool IsVersionAccepted() {
    KIniFile version;
    if (!version.Load("\\Settings\\Ver\\Xfsverzq.ini")) return false;
    const auto stamp = version.GetString("CilentVer", "mobilemak", g_ClientSettings.versionStamp);
    const auto accepted = dataChecksum::SimplyDecrypt(g_ClientSettings.acceptedStamps).value_or("");
    return accepted.find(dataChecksum::SimplyDecrypt(stamp).value_or("")) != accepted.npos;
}

void KuiSelserverVN::selServerCallBack(int region, int server) {
    if (!IsVersionAccepted()) {
        ShowMessageKey(this, "G_TEXT_WRONG_VERSION");
        return;
    }
    if (!KIniFile().Load("data\\paklist.ini")) {
        ShowMessageKey(this, "G_ERROR_LOAD_FILE");
        return;
    }
    const std::string address = m_regions.GetString(RegionKey(region), ServerKey(server, "Address"));
    AccInfo::RememberServer(region, server, address);
    const auto gateway = dataChecksum::extractIpAndPort(address, ServerListConfig::GetGameServer(0).port);
    ServerProfile::selectServerProfile(region - 1, server);
    m_attempt = {.region = region, .server = server, .gateway = gateway};
    if (g_pClient) g_pClient->FsGameServerConnectTo(gateway.host, gateway.port);
    KuiLoginNotice::show(this, KuiLoginNotice::textConnectingServer(), KuiLoginNotice::MaskMode::Raised);
    if (m_cancel) m_cancel->setVisible(true);
}

void KuiSelserverVN::update(engine::Seconds) {
    if (!m_attempt || (g_pClient && g_pClient->Stage() == ConnectionStage::Connecting)) return;
    const Attempt attempt = *std::exchange(m_attempt, {});
    if (IsAtGateway()) return ShowLogin(attempt);
    LeaveServers();
    ShowMessage(this, KuiLoginNotice::textConnectFailed());
}

void KuiSelserverVN::ShowLogin(const Attempt& attempt) {
    g_selectedServerIp = attempt.gateway.host;
    m_ClientChoices.gatewayPort = attempt.gateway.port;
    m_ClientChoices.region = attempt.region;
    m_ClientChoices.server = attempt.server;
    m_ClientChoices.map = m_regions.GetInteger(RegionKey(attempt.region), ServerKey(attempt.server, "mapid"), 53);
    m_ClientChoices.serverTitle = ServerTitle(m_regions, attempt.region, attempt.server);
    engine::app().show(AccountLoginScene());
}

void KuiSelserverVN::mianCancelCallback() {
    m_attempt.reset();
    m_ClientChoices.region = -1;
    ReturnToFront();
}
