/*
 * Takes a script through its life: `Load` opens an interpreter and runs the files, `Configure`
 * hands over the settings, `Start` lets ticks begin, and `Tick` trades a snapshot for an intent
 * until `Stop` or `Unload`. `m_State` and `m_Script` decide which step may run. Errors from
 * loading, configuring, starting, ticking and stopping end in `FallbackToCpp`, which destroys the
 * interpreter and sets the backend to `Native`. To run a script again, `SetBackend` has to choose
 * one anew before `Load`.
 */
#include "assistant/script/KAutoLuaRuntime.h"

#include "assistant/script/ConfigTable.h"
#include "assistant/script/HostFunctions.h"
#include "assistant/script/ScriptBundle.h"
#include "assistant/script/SnapshotTable.h"
#include "engine/io/Log.h"

#include <algorithm>

static constexpr const char *kOnConfig = "Auto_OnConfig", *kOnTick = "Auto_OnTick";

struct KAutoLuaRuntime::Script {
    Sandbox sandbox;
    ScriptBundle bundle;

    /// One of the callbacks that a script need not have.
    ScriptError Tell(const char* name, const std::function<void(lua_State*)>& pushArguments = {}) {
        if (!sandbox.HasCallback(name)) return {};
        return sandbox.Call({.name = name, .failure = "Auto Lua callback failed", .pushArguments = pushArguments});
    }
};

// Defined here because `Script` is complete only in this file, and destroying its `unique_ptr`
// needs the whole type.
KAutoLuaRuntime::KAutoLuaRuntime() = default;
KAutoLuaRuntime::~KAutoLuaRuntime() { Unload(); }

void KAutoLuaRuntime::SetBackend(Backend backend) {
    if (backend != Backend::ScriptInShadow && backend != Backend::Script) backend = Backend::Native;
    if (backend == m_RequestedBackend) return;
    // The new backend is stored after `Unload`, since a failing `Auto_OnStop` in there would
    // overwrite it with `Native`.
    Unload();
    m_RequestedBackend = backend;
}

AutoBackend KAutoLuaRuntime::GetEffectiveBackend() const {
    // Without a loaded script nothing may act, so `Script` then counts as `ScriptInShadow` too.
    const bool mayAct = m_Script && m_Script->bundle.MayAct();
    return m_RequestedBackend == Backend::Script && !mayAct ? Backend::ScriptInShadow : m_RequestedBackend;
}

void KAutoLuaRuntime::SetTickIntervalMs(uint32_t ms) { m_TickIntervalMs = std::clamp(ms, 50u, 1000u); }

void KAutoLuaRuntime::SetTickBudget(uint32_t ms, uint32_t lines) {
    m_TickBudgetMs = std::clamp(ms, 1u, 20u);
    m_TickBudgetLines = std::clamp(lines, 128u, 100000u);
}

// --- Beginning -------------------------------------------------------------------------------------------------------

bool KAutoLuaRuntime::Load() {
    Unload();
    m_Error.clear();
    if (m_RequestedBackend == Backend::Native) return true;
    if (const ScriptError error = LoadScript()) return FallbackToCpp(*error);
    m_State = State::Loaded;
    return true;
}

ScriptError KAutoLuaRuntime::LoadScript() {
    // Stored before anything runs, because `ShadowFlag` below reads the bundle through `m_Script`.
    // After an error it stays here half loaded until `FallbackToCpp` drops it.
    m_Script = std::make_unique<Script>();
    Sandbox& sandbox = m_Script->sandbox;
    if (!sandbox.Open()) return "cannot create Auto Lua VM";
    if (auto error = m_Script->bundle.Load(sandbox)) return error;
    if (!sandbox.HasCallback(kOnConfig) || !sandbox.HasCallback(kOnTick))
        return "Auto_OnConfig or Auto_OnTick callback is missing";
    return m_Script->Tell("Auto_OnLoad", [&](lua_State* L) {
        for (const int number : {ScriptBundle::kApiVersion, m_Script->bundle.ModuleCount(), ShadowFlag()})
            lua_pushnumber(L, number);
    });
}

bool KAutoLuaRuntime::Configure(uint32_t revision, const AutoSettings& settings) {
    ForgetRoute();
    if (m_RequestedBackend == Backend::Native) return true;
    if (!m_Script) return false;
    // Looked up again because the script may have overwritten its own global since it was loaded.
    if (!m_Script->sandbox.HasCallback(kOnConfig)) return FallbackToCpp("Auto_OnConfig callback is missing");

    const auto pushArguments = [&](lua_State* L) {
        PushConfig(L, settings);
        lua_pushnumber(L, revision);
        lua_pushnumber(L, ShadowFlag());
    };
    const ScriptError error = m_Script->sandbox.Call(
        {.name = kOnConfig, .failure = "Auto_OnConfig callback failed", .pushArguments = pushArguments});
    return !error || FallbackToCpp(*error);
}

bool KAutoLuaRuntime::Start() {
    if (m_RequestedBackend == Backend::Native || IsRunning()) return true;
    if (!m_Script) return false;
    if (const auto error = m_Script->Tell("Auto_OnStart", [](lua_State* L) { lua_pushnumber(L, 1); }))
        return FallbackToCpp(*error);
    // Makes the first tick due at once, whatever the clock says.
    m_LastTickMs = 0;
    m_State = State::Running;
    return true;
}

// --- A tick ----------------------------------------------------------------------------------------------------------

bool KAutoLuaRuntime::Tick(const KAutoSnapshot& snapshot, KAutoIntent& intent) {
    intent = {};
    if (m_RequestedBackend == Backend::Native) return true;
    if (!IsRunning()) return false;
    // A tick that comes early succeeds with an empty intent, and the progress text and route of
    // the last one stay. With an interval of 100 and a last tick at 1000, one at 1050 ends here
    // and one at 1100 runs.
    if (!IsTickDue(snapshot.now_ms)) return true;
    m_LastTickMs = snapshot.now_ms;
    if (!m_Script->sandbox.HasCallback(kOnTick)) return FallbackToCpp("Auto_OnTick callback is missing");

    // Lets the host functions answer during the callback; leaving `Tick` by any return takes the
    // snapshot away from them again.
    const HostTick tick(snapshot);
    std::optional<KAutoIntent> answer;
    const auto pushArguments = [&](lua_State* L) {
        PushSnapshot(L, snapshot);
        lua_pushnumber(L, ShadowFlag());
    };
    const ScriptError error =
        m_Script->sandbox.Call({.name = kOnTick,
                                .failure = "Auto_OnTick callback failed or exceeded its budget",
                                .limits = {static_cast<int>(m_TickBudgetLines)},
                                .pushArguments = pushArguments,
                                .results = 5,
                                .readResults = [&](lua_State* L) { answer = ReadResults(L, snapshot); }});
    // `ReadResults` leaves `answer` empty instead of falling back itself, because it runs inside
    // the interpreter that `FallbackToCpp` destroys.
    if (error || !answer) return FallbackToCpp(error.value_or("Auto_OnTick returned an invalid intent"));
    intent = std::move(*answer);
    return true;
}

std::optional<KAutoIntent> KAutoLuaRuntime::ReadResults(lua_State* L, const KAutoSnapshot& snapshot) {
    enum { kIntent = 1, kProgress, kUnused, kPreview, kHint };
    m_ProgressText = ReadProgressText(L, kProgress);
    // In shadow the preview and the hint are not even read, so they stay as `ForgetRoute` left
    // them.
    if (GetEffectiveBackend() == Backend::Script) {
        m_RoutePreview = ReadRoutePreview(L, kPreview, snapshot);
        m_SamplingHint = ReadRouteSamplingHint(L, kHint, snapshot);
    }
    return ParseIntent(L, kIntent, snapshot);
}

// --- Ending ----------------------------------------------------------------------------------------------------------

void KAutoLuaRuntime::Stop(std::string_view reason) {
    ForgetRoute();
    m_ProgressText.clear();
    m_LastTickMs = 0;
    if (!IsRunning()) return;
    // Set before the callback, so that a failure there can still turn it into `Failed`.
    m_State = State::Loaded;
    const auto pushReason = [&](lua_State* L) { lua_pushlstring(L, reason.data(), reason.size()); };
    if (const ScriptError error = m_Script->Tell("Auto_OnStop", pushReason)) FallbackToCpp(*error);
}

// A failing `Auto_OnStop` has already destroyed the script, hence the check before
// `Auto_OnUnload`, whose own error is ignored as the script goes either way. The state ends as
// `Unloaded` even after a failure, while `m_Error` is kept.
void KAutoLuaRuntime::Unload() {
    Stop("unload");
    if (m_Script) m_Script->Tell("Auto_OnUnload");
    Drop(State::Unloaded);
}

bool KAutoLuaRuntime::FallbackToCpp(std::string_view message) {
    constexpr size_t kLongest = 255;
    m_Error = message.substr(0, kLongest);
    engine::log(engine::LogLevel::Warning, "assistant", m_Error);
    m_RequestedBackend = Backend::Native;
    Drop(State::Failed);
    return false;
}

void KAutoLuaRuntime::Drop(State state) {
    m_State = state;
    m_Script.reset();
    m_LastTickMs = 0;
    ForgetRoute();
}

void KAutoLuaRuntime::ForgetRoute() {
    m_RoutePreview.reset();
    m_SamplingHint = {};
}
