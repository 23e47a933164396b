/*
 * Decides whether the native rules or a Lua script plays an auto session, and drives the one
 * chosen. Start resets the session and brings up a script if one is wanted. Tick then either takes
 * an acting script from snapshot to intent to executor, or runs the native rules, perhaps asking a
 * shadow script beside them. m_LuaActive means that the script acts, and the executor is reset
 * when ownership passes between the two. An empty Outcome lets the session go on; a SessionEnd
 * asks the caller to end it.
 */
#include "assistant/core/Backends.h"

#include "assistant/ItemKinds.h"
#include "assistant/core/AutoSettings.h"
#include "core/Revision.h"
#include "core/send/ShopBuy.h"
#include "engine/io/Log.h"

#include <algorithm>
#include <utility>

using Outcome = Backends::Outcome;

Backends::Backends(const AutoSettings& settings) : m_settings(settings) {}

// --- Beginning -------------------------------------------------------------------------------------------------------

Outcome Backends::Start(AutoBackend backend) {
    // The clock goes back to 0 first, because the SessionStarted event queued below is stamped
    // with it.
    m_ClockMs = m_FailedExecutions = 0;
    m_LuaFailed = m_LuaActive = false;
    m_NativeOwner = true;
    BumpConfigRevision();
    m_Logic.Start();
    m_SnapshotBuilder.Reset(m_WorldEpoch);
    m_SnapshotBuilder.CaptureOrigin();
    QueueEvent(AutoEventType::SessionStarted);
    m_IntentExecutor.Reset();

    if (backend == AutoBackend::Native) return {};
    // Loading, configuring and starting must come in this order. The first step to fail gives its
    // name to FailLuaSession, which ends the session only if the script was meant to act.
    if (!LoadScript(backend)) return FailLuaSession("load");
    if (!ConfigureScript()) return FailLuaSession("config");
    if (!m_LuaRuntime.Start()) return FailLuaSession("start");
    m_NativeOwner = !m_LuaActive;
    return {};
}

/// A script that was meant to act and does not load counts as acting, so that its failure ends the session.
bool Backends::LoadScript(AutoBackend backend) {
    m_LuaActive = backend == AutoBackend::Script;
    m_LuaRuntime.SetBackend(backend);
    // A script that is already loaded or running is kept and not loaded again.
    const bool isLoaded = m_LuaRuntime.GetState() == KAutoLuaRuntime::State::Loaded || m_LuaRuntime.IsRunning();
    if (!isLoaded && !m_LuaRuntime.Load()) return false;

    // From here the backend in effect counts, which need not be the one requested. A script that
    // acts is asked every kTickMs and gets the larger budget; one in shadow is asked every 200
    // milliseconds.
    m_LuaActive = m_LuaRuntime.GetEffectiveBackend() == AutoBackend::Script;
    m_LuaRuntime.SetTickIntervalMs(m_LuaActive ? kTickMs : 200);
    m_LuaRuntime.SetTickBudget(m_LuaActive ? 8 : 4, m_LuaActive ? 16384 : 4096);
    return true;
}

// --- A tick ----------------------------------------------------------------------------------------------------------

Outcome Backends::Tick(int ticks) {
    // Several ticks may arrive in one call. With 3 the clock moves on by three tick lengths, but
    // the script is asked at most once and the native rules take one longer step.
    m_ClockMs += ticks * kTickMs;
    if (m_LuaActive) return TickScript();
    if (m_LuaRuntime.IsRunning() && m_LuaRuntime.IsTickDue(m_ClockMs)) TickShadow();
    RunNativeAutoTick(static_cast<float>(ticks) * kTickSeconds);
    return {};
}

// Medicine prices are added only to a snapshot that was built; on false the caller must not use
// m_snapshot.
bool Backends::TakeSnapshot() {
    if (!m_SnapshotBuilder.Build(m_ClockMs, m_ConfigRevision, m_settings, m_LuaRuntime.SamplingHint(), m_snapshot))
        return false;
    KAutoIntentExecutor::PopulateMedicinePrices(m_settings.Support, m_snapshot);
    return true;
}

void Backends::TickShadow() {
    KAutoIntent intent;
    // In shadow a missing snapshot only skips this turn, while TickScript gives the script up for
    // it. The outcome can be dropped, as it is empty while the script does not act.
    if (TakeSnapshot() && !m_LuaRuntime.Tick(m_snapshot, intent)) FailLuaSession("tick");
    if (intent.type != AutoIntentType::None) m_ShadowIntentCount++;
}

Outcome Backends::TickScript() {
    if (!m_LuaRuntime.IsRunning()) return FailLuaSession("runtime_not_ready");
    if (!m_LuaRuntime.IsTickDue(m_ClockMs)) return {};
    if (!TakeSnapshot()) return FailLuaSession("snapshot");
    // Ownership is settled before the executor sees the snapshot, since a change of owner resets
    // the executor.
    SetNativeOwner(false);
    // The executor is shown each snapshot taken here, even if the script then wants nothing.
    m_IntentExecutor.ObserveSnapshot(m_snapshot);

    KAutoIntent intent;
    if (!m_LuaRuntime.Tick(m_snapshot, intent)) return FailLuaSession("tick");
    return intent.type == AutoIntentType::None ? Outcome() : Execute(intent);
}

/// The script should have known better. The other refusals come of bad luck or bad timing.
static bool IsScriptsFault(KAutoActionResult result) {
    using enum KAutoActionResult;
    constexpr KAutoActionResult kFaults[] = {InvalidRequest,      TargetNotFound,  TargetNotAllowed,
                                             SkillUnavailable,    ItemUnavailable, InventoryBlocked,
                                             WrongInterfaceState, NotEnoughMoney,  CommandRefused};
    // The count is 1 or 0, as no result is listed twice, and so serves as the answer.
    return std::ranges::count(kFaults, result);
}

static bool BuysMedicine(const KAutoIntent& intent) {
    const auto kind = AutoItemKind(intent.item_kind);
    return intent.type == AutoIntentType::BuyGoods && (kind == AutoItemKind::Life || kind == AutoItemKind::Mana);
}

Outcome Backends::Execute(const KAutoIntent& intent) {
    using enum KAutoActionResult;
    constexpr int kMostFailures = 8;
    const auto [result, stopSession] = m_IntentExecutor.Execute(intent, m_snapshot);
    // A stop asked for by the executor comes before any look at the result. The second value of
    // SessionEnd is true when money for medicine ran out, here and below.
    if (stopSession)
        return SessionEnd{m_LuaRuntime.ProgressText(), intent.reason_code == AutoReason::kNoMoneyForMedicine};
    if (result == NotEnoughMoney && BuysMedicine(intent)) return SessionEnd{"Không đủ tiền mua thuốc", true};

    if (result == Succeeded || result == AlreadySatisfied) m_FailedExecutions = 0;
    // Only success sets the count back. Seven faults, a piece of bad luck and another fault make
    // eight and give the script up; seven faults and a success begin again at 0.
    if (IsScriptsFault(result) && ++m_FailedExecutions >= kMostFailures) return FailLuaSession("execute");
    return {};
}

void Backends::RunNativeAutoTick(float step) {
    // This is refused while a script acts, but Tick comes here only when none does.
    SetNativeOwner(true);
    m_Logic.Update(step, m_settings);
}

// --- Between ticks ---------------------------------------------------------------------------------------------------

void Backends::BumpConfigRevision() { Bump(m_ConfigRevision); }

void Backends::QueueEvent(AutoEventType type, int value) {
    m_SnapshotBuilder.QueueEvent({.timestamp_ms = m_ClockMs, .type = type, .value1 = value});
}

Outcome Backends::Reconfigure(AutoBackend backend) {
    m_IntentExecutor.CancelDisabledPurchases(m_ClockMs);
    // The event carries the revision as it stands; raising it is left to BumpConfigRevision.
    QueueEvent(AutoEventType::ConfigChanged, static_cast<int>(m_ConfigRevision));
    // After a failure no script is tried again, not even for another backend, until Start clears
    // the flag.
    if (m_LuaFailed) return {};
    if (backend != m_LuaRuntime.RequestedBackend()) return ChangeBackend(backend);
    return m_LuaRuntime.IsRunning() && !ConfigureScript() ? FailLuaSession("reconfig") : Outcome();
}

Outcome Backends::ChangeBackend(AutoBackend backend) {
    m_IntentExecutor.Reset();
    // LoadScript keeps a script that it finds loaded, so the former one has to go first.
    UnloadScript("backend_change");
    if (!LoadScript(backend)) return FailLuaSession("backend_load");
    if (!ConfigureScript() || !m_LuaRuntime.Start()) return FailLuaSession("backend_start");
    m_NativeOwner = !m_LuaActive;
    return {};
}

Outcome Backends::ResumeAfterManualMovement() {
    m_Logic.ResumeAfterManualMovement();
    m_SnapshotBuilder.Reset(m_WorldEpoch);
    m_SnapshotBuilder.CaptureOrigin();
    if (!m_LuaRuntime.IsRunning()) return {};
    // The script is stopped, configured and started again without being unloaded.
    m_LuaRuntime.Stop("manual-move");
    return ConfigureScript() && m_LuaRuntime.Start() ? Outcome() : FailLuaSession("manual_move_resume");
}

void Backends::ClearCombatTarget() {
    m_Logic.ClearCombatTarget();
    m_IntentExecutor.Reset();
}

bool Backends::RecaptureOrigin() {
    // Called on a line of its own so that both origins are taken; inside the || below it would be
    // skipped whenever the builder succeeds.
    const bool byRules = m_Logic.RecaptureOrigin();
    return m_SnapshotBuilder.CaptureOrigin() || byRules;
}

bool Backends::SetNativeOwner(bool native) {
    if (native && m_LuaActive) return false;
    // exchange stores the new owner and returns the former, so the executor loses its state only
    // when the owner really changes.
    if (std::exchange(m_NativeOwner, native) != native) m_IntentExecutor.Reset();
    return true;
}

// --- Ending ----------------------------------------------------------------------------------------------------------

void Backends::Stop() {
    // The script is stopped here but not unloaded, unlike in UnloadScript.
    m_LuaRuntime.Stop("auto_stop");
    m_IntentExecutor.Reset();
    m_SnapshotBuilder.ClearOrigin();
    m_LuaActive = false;
    m_NativeOwner = true;
    m_Logic.Stop();
}

void Backends::UnloadScript(std::string_view reason) {
    m_LuaRuntime.Stop(reason);
    m_LuaRuntime.Unload();
    m_LuaActive = false;
    m_NativeOwner = true;
}

Outcome Backends::FailLuaSession(std::string_view reason) {
    // Read before UnloadScript clears it. It decides the outcome: the loss of an acting script
    // ends the session, while after the loss of a shadow the native rules play on.
    const bool wasActing = m_LuaActive;
    m_LuaFailed = true;
    engine::log(engine::LogLevel::Warning, "assistant", "the script is given up: " + std::string(reason));
    UnloadScript(reason);
    m_IntentExecutor.Reset();
    return wasActing ? Outcome(SessionEnd{"Lỗi chạy Auto"}) : Outcome();
}

void Backends::OnWorldLeave() {
    m_Logic.ResetForWorldLeave();
    ResetClientShopBuyState();
    // The executor is given the clock of the world being left, so the clock may be zeroed only
    // afterwards.
    m_IntentExecutor.OnWorldLeave(m_ClockMs);
    UnloadScript("world_leave");
    // The epoch moves on, and the builder is reset to it.
    m_SnapshotBuilder.Reset(Bump(m_WorldEpoch));
    m_ClockMs = m_ShadowIntentCount = 0;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Outcome Backends::SetPaused(bool paused) {
    m_IntentExecutor.Reset();
    // Only pausing cancels a trip, and only while the native rules play; resuming leaves trips
    // alone.
    if (paused && !m_LuaActive) m_Logic.CancelLogisticTrip();
    QueueEvent(AutoEventType::PauseChanged, paused);
    // A running script is configured anew on either change; if that fails, it is given up.
    return m_LuaRuntime.IsRunning() && !ConfigureScript() ? FailLuaSession("pause_transition") : Outcome();
}
