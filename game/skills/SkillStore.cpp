/*
 * Keeps the skills placed on buttons in an ini file, three values to a section. The public
 * functions differ only in the key set they hand to Read or Write. Both of those load the file
 * afresh on each call, so no state is held between calls.
 */
#include "game/skills/SkillStore.h"

#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "core/npc/KNpc.h"

namespace {

constexpr std::string_view kFile = "\\accinfo.ini";
constexpr size_t kLongestPath = 127;

/// Where the skill of one button stands in the file.
struct Keys {
    std::string suffix;  ///< of the section, behind the id of the character's name
    std::string_view skill, genre, icon;
};
Keys MainKeys() { return {"", "left", "genre", "path"}; }
// Slot 3 gets the suffix "_3", while the main button's section has none.
Keys RingKeys(int slot) { return {"_" + std::to_string(slot), "right", "genre_p", "path_p"}; }

// The id of the character's name keeps characters apart in one file. For id 77 the main button has
// "skill_77" and slot 3 has "skill_77_3".
std::string SectionOf(const KNpc& own, const Keys& keys) {
    return t_sprintf("skill_%u", g_FileName2Id(own.m_szName)) + keys.suffix;
}

StoredSkill Read(const Keys& keys) {
    KIniFile ini;
    if (!OwnNpc() || !ini.Load(kFile)) return {};
    const std::string section = SectionOf(*OwnNpc(), keys);
    return {ini.GetInteger(section, keys.skill), ini.GetInteger(section, keys.genre),
            ini.GetString(section, keys.icon).substr(0, kLongestPath)};
}

void Write(const Keys& keys, const StoredSkill& stored) {
    KIniFile ini;
    if (!OwnNpc() || !ini.Load(kFile, true)) return;
    // The file is loaded before it is changed because it also holds the sections of other buttons
    // and characters.
    const std::string section = SectionOf(*OwnNpc(), keys);
    ini.WriteInteger(section, keys.skill, stored.skill);
    ini.WriteInteger(section, keys.genre, stored.genre);
    ini.WriteString(section, keys.icon, stored.icon);
    ini.Save(kFile);
}

}  // namespace

StoredSkill SkillStore::ReadMain() { return Read(MainKeys()); }
StoredSkill SkillStore::ReadRing(int slot) { return Read(RingKeys(slot)); }
void SkillStore::WriteMain(const StoredSkill& stored) { Write(MainKeys(), stored); }
void SkillStore::WriteRing(int slot, const StoredSkill& stored) { Write(RingKeys(slot), stored); }
