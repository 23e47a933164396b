#pragma once

#include "assistant/core/AutoBackend.h"
#include "assistant/core/AutoSettings.h"
#include "base/data/KIniFile.h"

#include <string>
#include <string_view>

/// What a running assistant must hear of its settings.
struct SettingsListener {
    virtual ~SettingsListener() = default;

    virtual void ReconfigureLuaIfRunning() {}  ///< they were loaded or saved
    virtual void SettingsWillBeReset() {}
    virtual void VicinitySwitchedOn() {}  ///< fighting around a point
};

/// The assistant's settings for one character, and the file that keeps them. Keys of others in that file survive. A file that
/// cannot be read, or is of an unknown version, is replaced by a reset alone.
class SettingsFile {
public:
    explicit SettingsFile(SettingsListener& listener) : m_listener(listener) {}

    /// The game path of the character's file, and its name in UTF-8. With an empty path there are only the defaults.
    void LoadSettings(std::string_view path, std::string_view characterName);
    bool SaveSettings();
    bool StoreSettings();  ///< the same without a word to the listener, who knows them already
    bool ResetSettings();  ///< false: the file could not be replaced, and nothing has changed

    /// Fighting around a point and along a route exclude each other. With `preferNew` the one wins that was off at the last
    /// call; else the route, if it is valid.
    void NormalizeMovementModes(bool preferNew);

    const std::string& ProfilePath() const { return m_ProfilePath; }
    AutoBackend AllowedBackend() const;  ///< the one that it names, but in shadow unless it also lets the script act

    AutoSettings settings;  ///< edited in place

private:
    void ApplySettingsFromIni(bool fileLoaded);
    void ReadVersion(bool fileLoaded);
    void WriteVersion(bool allowActivePak);
    bool Store() const;

    SettingsListener& m_listener;
    KIniFile m_Ini;
    std::string m_ProfilePath, m_CharacterName;
    bool m_ProfileWritable = true;
    AutoBackend m_Backend = AutoBackend::Script;
    bool m_AllowActivePak = true;
    bool m_PrevVicinityMode = false, m_PrevRouteMode = false;
};
