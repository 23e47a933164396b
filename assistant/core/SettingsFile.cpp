#include "assistant/core/SettingsFile.h"

#include "assistant/core/DefaultFiles.h"
#include "assistant/core/SettingsKeys.h"
#include "base/ZqCharacterProfile.h"
#include "core/npc/KNpc.h"

#include <algorithm>
#include <utility>

static constexpr std::string_view kFallbackPath = "/AutoPlayCore.ini";  // for a character that has no file yet
static constexpr int kConfigVersion = 2;
static constexpr std::string_view kScript = "LuaAuto";

static void WriteName(KIniFile& ini, std::string_view name) { ini.WriteString("Character", "NameUtf8", name); }

/// Takes over the attack skill of the earlier pages, unless the file has its own. 0: it did not.
static int ImportLegacySkill(KIniFile& ini) {
    KIniFile legacy;
    if (!OwnNpc() || ini.GetValue("Fight", "RightHandSkill0")) return 0;
    legacy.Load(AutoLegacySettingsPath(OwnNpc()->m_szName));
    const int skill = std::max(legacy.GetInteger("AAAA", "LeftSkill_0"), 0);
    if (skill) ini.WriteInteger("Fight", "RightHandSkill0", skill);
    return skill;
}

// --- Loading -----------------------------------------------------------------------------------------------------------

void SettingsFile::LoadSettings(std::string_view path, std::string_view characterName) {
    m_ProfilePath = path;
    m_CharacterName = characterName;
    if (m_ProfilePath.empty()) return ApplySettingsFromIni(false);

    const bool hasOwnFile = ZqCharacterProfile::LoadIni(m_Ini, m_ProfilePath);
    const bool isUnreadable = !hasOwnFile && ZqCharacterProfile::Exists(m_ProfilePath);
    const bool hasFallback = !hasOwnFile && !isUnreadable && m_Ini.Load(kFallbackPath);
    const int legacySkill = ImportLegacySkill(m_Ini);
    if (hasFallback) WriteName(m_Ini, m_CharacterName);

    ApplySettingsFromIni(hasOwnFile || hasFallback);
    if (legacySkill) {
        settings.Fight.RightHandSkill0 = legacySkill;
        WriteName(m_Ini, m_CharacterName);
        m_Ini.WriteInteger("Fight", "RightHandSkill0", legacySkill);
    }
    if (isUnreadable) m_ProfileWritable = false;
    if ((legacySkill || hasFallback) && m_ProfileWritable && !ZqCharacterProfile::Exists(m_ProfilePath)) Store();
}

void SettingsFile::ApplySettingsFromIni(bool fileLoaded) {
    if (!fileLoaded) m_Ini.Clear();
    settings = ReadAutoSettings(m_Ini);
    NormalizeMovementModes(false);
    ReadVersion(fileLoaded);
    m_listener.ReconfigureLuaIfRunning();
}

void SettingsFile::ReadVersion(bool fileLoaded) {
    constexpr int kLastBackend = static_cast<int>(AutoBackend::Script);
    m_Backend = AutoBackend(std::clamp(m_Ini.GetInteger(kScript, "Backend", kLastBackend), 0, kLastBackend));
    const int version = m_Ini.GetInteger(kScript, "ConfigVersion");

    if (!fileLoaded) {
        m_ProfileWritable = m_AllowActivePak = true;
    } else if (version >= 0 && version < kConfigVersion) {
        const bool scriptActs = m_Backend == AutoBackend::Script;
        WriteVersion(scriptActs);
        m_ProfileWritable = Store();
        m_AllowActivePak = scriptActs && m_ProfileWritable;
    } else {
        m_ProfileWritable = version == kConfigVersion;
        m_AllowActivePak = m_ProfileWritable && m_Ini.GetInteger(kScript, "AllowActivePak");
    }
}

AutoBackend SettingsFile::AllowedBackend() const {
    return m_Backend == AutoBackend::Script && !m_AllowActivePak ? AutoBackend::ScriptInShadow : m_Backend;
}

void SettingsFile::NormalizeMovementModes(bool preferNew) {
    bool& vicinity = settings.Fight.FightVicinity;
    bool& route = settings.RU.Train.Enable;
    if (vicinity && route) {
        const bool oneIsNew = preferNew && m_PrevVicinityMode != m_PrevRouteMode;
        route = oneIsNew ? !m_PrevRouteMode : settings.RU.Train.HasValidRoute();
        vicinity = !route;
    }
    m_PrevRouteMode = route;
    if (!std::exchange(m_PrevVicinityMode, vicinity) && vicinity) m_listener.VicinitySwitchedOn();
}

// --- Saving ------------------------------------------------------------------------------------------------------------

bool SettingsFile::Store() const { return ZqCharacterProfile::SaveIniAtomically(m_Ini, m_ProfilePath); }

void SettingsFile::WriteVersion(bool allowActivePak) {
    m_Ini.WriteInteger(kScript, "ConfigVersion", kConfigVersion);
    m_Ini.WriteInteger(kScript, "Backend", static_cast<int>(m_Backend));
    m_Ini.WriteInteger(kScript, "AllowActivePak", allowActivePak);
}

bool SettingsFile::SaveSettings() {
    const bool stored = StoreSettings();
    m_listener.ReconfigureLuaIfRunning();  // the new values hold even so
    return stored;
}

bool SettingsFile::StoreSettings() {
    if (m_ProfilePath.empty()) return false;
    NormalizeMovementModes(true);
    int& grace = settings.RU.Combat.NoDamageGraceSeconds;
    grace = std::clamp(grace, AutoLimits::kLeastGraceSeconds, AutoLimits::kMostGraceSeconds);

    WriteName(m_Ini, m_CharacterName);
    WriteAutoSettings(m_Ini, settings);
    WriteVersion(m_AllowActivePak);
    return m_ProfileWritable && Store();
}

bool SettingsFile::ResetSettings() {
    KIniFile fresh;
    WriteName(fresh, m_CharacterName);
    fresh.WriteInteger(kScript, "ConfigVersion", kConfigVersion);
    fresh.WriteInteger(kScript, "AllowActivePak", true);
    if (!ZqCharacterProfile::SaveIniAtomically(fresh, m_ProfilePath)) return false;
    m_listener.SettingsWillBeReset();
    ApplySettingsFromIni(false);
    return true;
}
