#pragma once

#include "assistant/core/AutoBackend.h"
#include "assistant/script/TickResults.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct AutoSettings;

/// Runs the assistant's script: loads it into a sandbox, tells it the settings, and asks it for one intent at each tick.
///
/// When the script fails, the runtime falls back: the interpreter is gone, `Error` says why, and the backend is `Native`. With
/// that backend all steps succeed and do nothing. A step that comes in the wrong state only answers false.
class KAutoLuaRuntime {
public:
    using Backend = AutoBackend;
    enum class State { Unloaded, Loaded, Running, Failed };

    KAutoLuaRuntime();
    ~KAutoLuaRuntime();

    void SetBackend(Backend);  ///< another one unloads the script
    Backend RequestedBackend() const { return m_RequestedBackend; }
    Backend GetEffectiveBackend() const;  ///< a script that may not act runs in shadow

    void SetTickIntervalMs(uint32_t ms);              ///< 50 to 1000
    void SetTickBudget(uint32_t ms, uint32_t lines);  ///< 128 to 100000 lines; the time is only kept
    bool IsTickDue(uint32_t nowMs) const { return !m_LastTickMs || nowMs - m_LastTickMs >= m_TickIntervalMs; }

    // --- The script's life ---
    bool Load();
    bool Configure(uint32_t revision, const AutoSettings&);  ///< also while it runs
    bool Start();
    bool Tick(const KAutoSnapshot&, KAutoIntent&);  ///< one that is not due has no intent
    void Stop(std::string_view reason);
    void Unload();

    State GetState() const { return m_State; }
    bool IsRunning() const { return m_State == State::Running; }
    const std::string& Error() const { return m_Error; }

    // --- What the last tick has answered besides ---
    const std::string& ProgressText() const { return m_ProgressText; }
    const std::optional<KAutoRoutePreview>& RoutePreview() const { return m_RoutePreview; }
    const KAutoRouteSamplingHint& SamplingHint() const { return m_SamplingHint; }

private:
    struct Script;

    std::optional<std::string> LoadScript();
    std::optional<KAutoIntent> ReadResults(lua_State*, const KAutoSnapshot&);
    int ShadowFlag() const { return GetEffectiveBackend() != Backend::Script; }
    void ForgetRoute();
    void Drop(State);
    bool FallbackToCpp(std::string_view message);  ///< answers false

    Backend m_RequestedBackend = Backend::Native;
    State m_State = State::Unloaded;
    std::unique_ptr<Script> m_Script;  ///< while it is loaded or runs
    std::string m_Error;

    uint32_t m_TickIntervalMs = 100, m_TickBudgetMs = 4, m_TickBudgetLines = 4096;
    uint32_t m_LastTickMs = 0;  ///< 0: there was none

    std::string m_ProgressText;
    std::optional<KAutoRoutePreview> m_RoutePreview;
    KAutoRouteSamplingHint m_SamplingHint;
};
