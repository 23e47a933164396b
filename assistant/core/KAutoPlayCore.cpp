#include "assistant/core/KAutoPlayCore.h"

#include "assistant/ScreenPort.h"
#include "assistant/core/Backends.h"
#include "assistant/snapshot/ServerReports.h"
#include "core/Revision.h"
#include "core/player/KPlayer.h"
#include "core/protocol/ServerFeedback.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/SystemMessage.h"

#include <algorithm>
#include <utility>

KAutoPlayCore& KAutoPlayCore::getInstance() {
    static auto* const instance = new KAutoPlayCore;  // never destroyed: by then the game that it would stop is gone
    return *instance;
}

KAutoPlayCore::KAutoPlayCore() : m_backends(std::make_unique<Backends>(m_file.settings)) {}
KAutoPlayCore::~KAutoPlayCore() = default;

// --- The settings ----------------------------------------------------------------------------------------------------

void KAutoPlayCore::SetCharacterProfile(std::string_view path, std::string_view name) {
    if (path.empty() || path == m_file.ProfilePath()) return;
    if (m_Running) StopAuto();
    SaveSettings();
    m_file.LoadSettings(path, name);
}

void KAutoPlayCore::OnWorldLeave() {
    EndSession();
    ZqAutoServerFeedback::SetContext(0, 0);
    m_backends->OnWorldLeave();
    if (m_file.ProfilePath().empty()) return;
    SaveSettings();
    m_file.LoadSettings({}, {});
}

bool KAutoPlayCore::ResetSettings() {
    if (!m_file.ResetSettings()) return false;
    m_StatusText = "Đã khôi phục mặc định";
    return true;
}

void KAutoPlayCore::ReconfigureLuaIfRunning() {
    m_file.NormalizeMovementModes(true);
    m_backends->BumpConfigRevision();
    if (m_Running) Heed(m_backends->Reconfigure(m_file.AllowedBackend()));
}

void KAutoPlayCore::SettingsWillBeReset() {
    if (m_Running) StopAuto();
}

void KAutoPlayCore::VicinitySwitchedOn() {
    if (m_Running) RecaptureOrigin();
}

// --- Starting and stopping -------------------------------------------------------------------------------------------

static void ResetCharacterAi() {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::ResetAiState{});
}

void KAutoPlayCore::StartAuto() {
    m_file.NormalizeMovementModes(true);
    EndSession();
    m_Running = true;
    Heed(m_backends->Start(m_file.AllowedBackend()));
    if (m_Running) ResetCharacterAi();
}

void KAutoPlayCore::StopAuto() {
    EndSession();
    m_backends->Stop();
    ResetCharacterAi();
}

void KAutoPlayCore::EndSession() {
    m_Running = m_Paused = m_ManualPause = false;
    m_TickAccumulator = 0;
    m_StatusText.clear();
    Bump(m_SessionEpoch);
}

void KAutoPlayCore::Heed(const std::optional<SessionEnd>& end) {
    if (!end) return;
    StopAuto();
    m_StatusText = end->status;
    if (end->lacksMoney) ccMessageBox_new("Ngân lượng không đủ để mua Thuốc. Hệ thống tự động sẽ ngưng!");
}

// --- A session -------------------------------------------------------------------------------------------------------

void KAutoPlayCore::Update(float seconds) {
    if (!m_Running || HandleManualMovement() || !m_Running || !(seconds > 0) || m_Paused) return;
    m_TickAccumulator += std::min(seconds, 1.0f);
    if (m_TickAccumulator < Backends::kTickSeconds) return;

    const int ticks = std::max(static_cast<int>(m_TickAccumulator / Backends::kTickSeconds), 1);
    m_TickAccumulator = std::max(m_TickAccumulator - static_cast<float>(ticks) * Backends::kTickSeconds, 0.0f);
    Heed(m_backends->Tick(ticks));
}

/// True: the player steers.
bool KAutoPlayCore::HandleManualMovement() {
    const bool steers = g_pScreen->PlayerSteers();
    if (std::exchange(m_ManualPause, steers) == steers) return steers;
    m_TickAccumulator = 0;
    if (steers) {
        ClearCombatTarget();
        ClientPlayer().m_nSelectedObject = 0;
    } else {
        Heed(m_backends->ResumeAfterManualMovement());
    }
    return steers;
}

void KAutoPlayCore::ClearCombatTarget() { m_backends->ClearCombatTarget(); }
bool KAutoPlayCore::RecaptureOrigin() { return m_backends->RecaptureOrigin(); }

void KAutoPlayCore::NotifySelectDialog(const KUiQuestionAndAnswer& dialog) {
    ZqAutoNotifySelectDialog(&dialog);
    m_backends->ObserveSelectDialog(dialog);
}

std::string KAutoPlayCore::GetProgressText() const {
    if (!m_Running) return m_StatusText;
    if (m_ManualPause) return "Tạm dừng: đang điều khiển tay";
    if (m_Paused) return "Tạm dừng";
    if (m_backends->ScriptActs()) return m_backends->Script().ProgressText();
    return std::string(m_backends->NativeRules().GetLogisticsProgressText());
}

std::optional<AssistantRoute> KAutoPlayCore::GetRoutePreview(int mapId) const {
    const auto& preview = m_backends->Script().RoutePreview();  // only a script that runs and acts has one
    if (!preview || preview->map_id != mapId || m_Paused || m_ManualPause || g_pScreen->PlayerSteers()) return {};
    return AssistantRoute{preview->origin, preview->target, preview->points};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KAutoPlayCore::PauseAuto() {
    m_Paused = !m_Paused;
    m_TickAccumulator = 0;
    if (m_Running) Heed(m_backends->SetPaused(m_Paused));
}

bool KAutoPlayCore::SetLuaNativeOwner(bool native) { return m_backends->SetNativeOwner(native); }
