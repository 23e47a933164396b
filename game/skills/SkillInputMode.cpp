/*
 * Finds and stores how a press on each skill's button behaves. A lookup reads the ini file once
 * and keeps the answer in l_modes, None included; a change goes to the file first and into the map
 * only after it was saved, so a failed save leaves both as they were.
 */
#include "game/skills/SkillInputMode.h"

#include "base/ZqCharacterProfile.h"
#include "base/data/KIniFile.h"
#include "core/npc/skill/SkillIds.h"

#include <map>
#include <string>

static constexpr std::string_view kFile = "\\SkillSettings.ini";

/// A skill has a key in each. Of several that are set the first counts.
static constexpr struct {
    SkillInputMode mode;
    std::string_view name;
} kSections[] = {
    {SkillInputMode::Navigation, "NavigationSkill"},
    {SkillInputMode::AutoTarget, "AutoTargetSkill"},
    {SkillInputMode::ManualTarget, "ManualTargetSkill"},
};

static std::map<int, SkillInputMode> l_modes;

static std::string KeyOf(int skill) { return "skill" + std::to_string(skill); }

static SkillInputMode ReadMode(int skill) {
    KIniFile ini;
    ini.Load(kFile);
    for (const auto& section : kSections)
        if (ini.GetInteger(section.name, KeyOf(skill))) return section.mode;
    return SkillInputMode::None;
}

SkillInputMode ZqGetSkillInputMode(int skill) {
    if (!IsSkillId(skill)) return SkillInputMode::None;
    const auto known = l_modes.find(skill);
    return known != l_modes.end() ? known->second : l_modes[skill] = ReadMode(skill);
}

void _refreshSkillModeCache() { l_modes.clear(); }

bool ZqSetSkillInputMode(int skill, SkillInputMode mode) {
    KIniFile ini;
    // A file that is there but cannot be loaded must not be saved over, or the modes of the other
    // skills would be lost. One that does not exist yet is simply created.
    if (!IsSkillId(skill) || (!ini.Load(kFile) && ZqCharacterProfile::Exists(kFile))) return false;
    for (const auto& section : kSections) ini.WriteInteger(section.name, KeyOf(skill), section.mode == mode);
    if (!ini.Save(kFile)) return false;
    l_modes[skill] = mode;
    return true;
}

// Asks the file and not the map. Erasing the entry makes the next lookup read the file again.
void ZqEnsureAuxiliarySkillAutoTarget(int skill) {
    if (ReadMode(skill) == SkillInputMode::None)
        ZqSetSkillInputMode(skill, SkillInputMode::AutoTarget);
    else
        l_modes.erase(skill);
}
