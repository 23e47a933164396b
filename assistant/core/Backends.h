#pragma once

#include "assistant/intent/KAutoIntentExecutor.h"
#include "assistant/native/KMobileAutoLogic.h"
#include "assistant/script/KAutoLuaRuntime.h"
#include "assistant/snapshot/KAutoSnapshotBuilder.h"

#include <optional>
#include <string>

/// Why a session cannot go on. Who is told so must stop it.
struct SessionEnd {
    std::string status;       ///< UTF-8
    bool lacksMoney = false;  ///< for medicine
};

/// The two who can play: the native rules, and the script with its snapshots and its executor. This gives each tick to the one
/// whose turn it is. When a script in shadow fails the native rules go on alone; when one that acts fails, the session is over.
class Backends {
public:
    static constexpr float kTickSeconds = 1.0f / 18;
    static constexpr uint32_t kTickMs = 56;

    using Outcome = std::optional<SessionEnd>;

    explicit Backends(const AutoSettings&);  ///< they outlive it

    // --- A session ---
    Outcome Start(AutoBackend);
    Outcome Tick(int ticks);  ///< one step that stands for so many
    Outcome Reconfigure(AutoBackend);
    Outcome ResumeAfterManualMovement();
    void Stop();
    void OnWorldLeave();

    // --- Between ticks ---
    void BumpConfigRevision();
    void ClearCombatTarget();
    bool RecaptureOrigin();
    bool SetNativeOwner(bool native);
    void ObserveSelectDialog(const KUiQuestionAndAnswer& dialog) { m_Logic.ObserveSelectDialog(dialog); }

    bool ScriptActs() const { return m_LuaActive; }
    uint32_t ShadowIntentCount() const { return m_ShadowIntentCount; }
    const KAutoLuaRuntime& Script() const { return m_LuaRuntime; }
    const KAutoIntentExecutor& Executor() const { return m_IntentExecutor; }
    const KMobileAutoLogic& NativeRules() const { return m_Logic; }

private:
    bool LoadScript(AutoBackend);
    Outcome ChangeBackend(AutoBackend);
    bool ConfigureScript() { return m_LuaRuntime.Configure(m_ConfigRevision, m_settings); }
    Outcome FailLuaSession(std::string_view reason);
    void UnloadScript(std::string_view reason);

    bool TakeSnapshot();
    void TickShadow();
    Outcome TickScript();
    Outcome Execute(const KAutoIntent&);
    void RunNativeAutoTick(float step);
    void QueueEvent(AutoEventType, int value = 0);

    const AutoSettings& m_settings;
    KMobileAutoLogic m_Logic;
    KAutoLuaRuntime m_LuaRuntime;
    KAutoSnapshotBuilder m_SnapshotBuilder;
    KAutoIntentExecutor m_IntentExecutor{m_settings, m_SnapshotBuilder};
    KAutoSnapshot m_snapshot;

    uint32_t m_ClockMs = 0;  ///< of the session; only ticks advance it
    uint32_t m_WorldEpoch = 1, m_ConfigRevision = 1;
    uint32_t m_ShadowIntentCount = 0;
    int m_FailedExecutions = 0;  ///< since the last success
    bool m_LuaFailed = false;    ///< it is left alone until the next start
    bool m_LuaActive = false;
    bool m_NativeOwner = true;  ///< of the character; what the script has begun is given up when that changes

    // Nothing calls these yet.
public:
    Outcome SetPaused(bool paused);
};
