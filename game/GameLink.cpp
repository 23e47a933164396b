/*
 * Ties the game scene to its server and decides when the world is covered, given up or left. The
 * scene's update calls `Pump`, which settles a finished switch and takes the waiting messages, and
 * then `Watch`, which acts on what ConnectionWatch finds. The global `m_bIsPlayerInGame` steers
 * much of it: `setIsPaint(false)` does nothing while it is true, so a server switch clears it
 * first. `_quitGame` releases the core, then either shows the front scene or leaves this one
 * standing for the reconnect box.
 */
#include "game/GameLink.h"

#include "base/ClientState.h"
#include "base/file/Path.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/FriendListPort.h"
#include "core/ports/ServerPort.h"
#include "core/shell/CoreInit.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "engine/draw/Texture.h"
#include "game/AssistantMirror.h"
#include "game/KgameWorldVN.h"
#include "game/LoadingOverlay.h"
#include "game/chat/ChatPanel.h"
#include "game/ports/StartupPort.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "net/CGameClient.h"
#include "net/GamePump.h"
#include "net/PacketReader.h"
#include "net/ServerMessageId.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"
#include "scene/place/KScenePlaceC.h"
#include "widgets/MessageBox.h"

#include <algorithm>

static bool IsPlaying() { return m_bIsPlayerInGame && g_pServer->IsUsingGameSession(); }

static bool IsConnecting() { return g_pClient && g_pClient->Stage() == ConnectionStage::Connecting; }

// --- In each frame ---------------------------------------------------------------------------------------------------

void GameLink::Pump() {
    // Comes before the messages, so a switch that begins in this pump is looked at in the next
    // frame at the earliest.
    if (m_isSwitching && !IsConnecting()) EndSwitch();
    PumpGameMessages([this](std::span<const uint8_t> message) { ProcessSwitchGameSvrMsg(message); });
}

void GameLink::Watch(engine::Seconds dt) {
    // Time spent connecting or in front of the box must not count, or the watch would report a
    // loss as soon as either ends.
    if (IsConnecting() || ReconnectBox()) return m_watch.Restart();
    switch (m_watch.Step(AtLeastAFrame(dt), g_pServer->IsUsingGameSession(), m_bIsPlayerInGame)) {
        case ConnectionWatch::Finding::Fine: break;
        case ConnectionWatch::Finding::NoWorld: setIsPaint(false); break;
        case ConnectionWatch::Finding::Lost: Reconnect();
    }
}

// --- Whether the world is shown --------------------------------------------------------------------------------------

void GameLink::setIsPaint(bool paint) {
    RepresentFrame& represent = m_scene.view().represent();
    if (paint) {
        // Only when painting starts again; a repeated call leaves the running interpolation alone.
        if (!g_ScenePlace.IsPainting()) represent.ResetMobileRenderInterpolation();
        g_ScenePlace.StartPainting();
        hideMapLoadingOverlay();
    }
    if (paint || m_bIsPlayerInGame) return;

    showMapLoadingOverlay();
    represent.ResetMobileRenderInterpolation();
    g_ScenePlace.StopPainting();
}

void GameLink::showMapLoadingOverlay() {
    // Found by its tag, so that repeated calls do not pile up overlays.
    if (auto* const overlay = m_scene.child(LoadingOverlay::kTag))
        overlay->setVisible(true);
    else
        m_scene.add(LoadingOverlay::create(), LoadingOverlay::kZ, LoadingOverlay::kTag);
}

void GameLink::hideMapLoadingOverlay() { m_scene.removeChild(LoadingOverlay::kTag); }

// --- Another game server ---------------------------------------------------------------------------------------------

namespace {

#pragma pack(push, 1)
// Read straight from the message's bytes, so it is packed: padding before `port` would shift it.
struct ServerSwitch {
    ServerMessageId id{};
    uint8_t pass[16]{};
    uint8_t address[4]{};  // IPv4, first number first
    uint16_t port = 0;
};
#pragma pack(pop)

}  // namespace

void GameLink::ProcessSwitchGameSvrMsg(std::span<const uint8_t> message) {
    PacketReader in(message);
    const auto next = in.record<ServerSwitch>();
    if (!in.ok() || next.id != ServerMessageId::SwitchServer || !g_pClient) return;
    if (next.port == 0 || std::ranges::all_of(next.address, [](uint8_t part) { return part == 0; })) {
        KItemList::ClientShowMsg(strCoreInfo["MSG_CHANGE_GS_ERROR1"]);
        return;
    }

    // Must precede `setIsPaint(false)` below, which would otherwise return without covering the
    // world.
    m_bIsPlayerInGame = false;
    g_pClient->CloseGameSessionOnly();
    nNativePlaceId = -1;
    SubWorld.Close();  // or the same map would not be opened again
    NpcSet.LeaveServer();
    g_ScenePlace.ClosePlace();
    setIsPaint(false);
    g_pClient->ConnectToGameSvr(next.address, next.port, next.pass);
    // From now on `Pump` waits for the stage to leave `Connecting` and then calls `EndSwitch`.
    m_isSwitching = true;
}

void GameLink::EndSwitch() {
    m_isSwitching = false;
    // Success uncovers the world and starts the set-up countdown again. After any other stage only
    // a message box opens, and the world stays covered.
    if (g_pClient->Stage() == ConnectionStage::AtGameServer) {
        setIsPaint(true);
        setUpChatChannel();
    } else {
        m_scene.openers().ccMessageBox_new(translate(strCoreInfo["G_ERROR_GAMESERVER_CONNECT_FAILED"]), {},
                                           /*replace=*/false);
    }
}

void GameLink::OwnCharacterDrawn() {
    // From 90, the ninetieth drawn frame brings the count to 0 and does the set-up. At 0 it rests
    // until `setUpChatChannel` sets it again.
    if (m_setUpCountdown == 0 || --m_setUpCountdown > 0) return;
    KPlayerTong& guild = ClientPlayer().m_Tong;
    if (const std::string name = guild.GetTongName(); !name.empty()) guild.SetTongNameID(g_FileName2Id(name));
    m_scene.chat().QueryAllChannel();
    m_scene.skills().RestoreSkills();
}

// --- A lost connection -----------------------------------------------------------------------------------------------

void GameLink::Reconnect() {
    // The session is closed first, and the open box then keeps `Watch` from finding the same loss
    // again.
    cleanClient();
    OpenReconnectBox(".....", true);
}

void GameLink::GiveUpWorld(std::string_view text, bool replace) {
    if (IsPlaying()) return;
    // Text and `replace` play no part here: the box that is open makes the new attempt, and the
    // world is not released a second time.
    if (KuiWarnInfo* const box = ReconnectBox()) return box->sendAccInfoToRelink();
    OpenReconnectBox(text, replace);
    _quitGame(true);
}

void GameLink::cleanClient() {
    if (!g_pClient) return;
    g_pClient->setBufferEmpty();
    g_pClient->CloseGameSessionOnly();
}

/// Other boxes may share its tag.
KuiWarnInfo* GameLink::ReconnectBox() const {
    for (engine::Node* const child : m_scene.children())
        if (auto* const box = dynamic_cast<KuiWarnInfo*>(child); box && box->mode() == MessageBoxMode::Reconnect)
            return box;
    return nullptr;
}

void GameLink::OpenReconnectBox(std::string_view text, bool replace) {
    m_scene.windows().closeDialog(true);
    m_scene.windows().ClearQuickUseBar();
    if (replace) m_scene.removeChild(KuiWarnInfo::kTag);
    if (g_StartupPort.reconnectBox) m_scene.windows().AddMessageBox(g_StartupPort.reconnectBox(text));
}

// --- Leaving ---------------------------------------------------------------------------------------------------------

void GameLink::_quitGame(bool keepSession) {
    // Only a full leave sets `m_left`. After a call with `keepSession` a full one still goes
    // through.
    if (m_left) return;
    // Taken before `LeaveServers` and written back after it, so the flag ends up the same whatever
    // happens to it in between.
    const bool staysInGame = keepSession && m_bIsPlayerInGame;
    LeaveServers();
    m_bIsPlayerInGame = staysInGame;
    m_isSwitching = false;
    // Covers the world only if the flag just written is false.
    setIsPaint(false);
    nNativePlaceId = -1;

    m_scene.assistant().LeaveWorld();
    g_ReleaseCore();
    engine::textures().dropUnused();
    if (keepSession) return;
    // The scene's `update` and `draw` ask for this and do nothing more while the front scene takes
    // over.
    m_left = true;
    StartStateAfresh(EndOf::Character);
    g_pFriendList->Clear();
    if (g_StartupPort.frontScene) engine::app().show(g_StartupPort.frontScene());
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void GameLink::KickOutGame() { ShowMessageKey(&m_scene, "G_TEXT_KICK_OUT"); }
