#pragma once

#include "assistant/core/SettingsFile.h"
#include "core/ports/AssistantPort.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class Backends;
enum class GotoMode;
struct SessionEnd;

/// The assistant's controller. It holds the settings of the character, starts and ends sessions, and turns the frames of the game
/// into ticks for whoever plays: the native rules or the script.
class KAutoPlayCore : private SettingsListener {
public:
    static KAutoPlayCore& getInstance();

    // --- The settings ---
    AutoSettings& Settings() { return m_file.settings; }         ///< edited in place; one of the next two must follow
    void NotifySettingsChanged() { ReconfigureLuaIfRunning(); }  ///< tells a running session
    bool SaveSettings() { return m_file.SaveSettings(); }        ///< the same, and writes them; false: not written
    bool StoreSettings() { return m_file.StoreSettings(); }      ///< only writes what a session knows already
    /// Stops the session. False: the file could not be replaced, and nothing has changed.
    bool ResetSettings();

    /// Binds the file of the character that has entered the world. The name is UTF-8.
    void SetCharacterProfile(std::string_view path, std::string_view name);
    void OnWorldLeave();  ///< ends the session, saves the settings and goes back to the defaults

    // --- A session ---
    void StartAuto();
    void StopAuto();
    void Update(float seconds);

    void ClearCombatTarget();
    bool RecaptureOrigin();  ///< where the character stands becomes the point to fight around
    void NotifySelectDialog(const KUiQuestionAndAnswer&);

    bool IsRunning() const { return m_Running; }
    uint32_t SessionEpoch() const { return m_SessionEpoch; }  ///< changes at every start, stop and failure
    std::string GetProgressText() const;                      ///< UTF-8: what it is doing, or why it has stopped
    std::optional<AssistantRoute> GetRoutePreview(int mapId) const;
    const Backends& GetBackends() const { return *m_backends; }

    // --- For both backends ---
    static int GetExperienceBoostTimeSeconds();  ///< 0: there is no boost; -1: no character
    /// Sends the character to a point of the map; with `checkCell` the way is searched. False: there is no such point.
    static bool DispatchMoveToMps(int x, int y, GotoMode mode, bool checkCell);

private:
    KAutoPlayCore();
    ~KAutoPlayCore() override;

    void ReconfigureLuaIfRunning() override;
    void SettingsWillBeReset() override;
    void VicinitySwitchedOn() override;

    bool HandleManualMovement();
    void Heed(const std::optional<SessionEnd>&);
    void EndSession();

    SettingsFile m_file{*this};
    std::unique_ptr<Backends> m_backends;

    bool m_Running = false, m_Paused = false;
    bool m_ManualPause = false;   ///< the player steers
    float m_TickAccumulator = 0;  ///< seconds towards the next tick
    std::string m_StatusText;
    uint32_t m_SessionEpoch = 1;

    // Nothing calls these yet.
public:
    void PauseAuto();                     ///< and goes on again
    bool SetLuaNativeOwner(bool native);  ///< false: the script acts, and keeps the character to itself
};
