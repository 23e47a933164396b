#pragma once

#include <string>

/// A skill as the player put it on a button.
struct StoredSkill {
    int skill = 0;  ///< 0: none
    int genre = 0;  ///< the skill window's; only handed back
    std::string icon;
};

/// Which skills the own character has on its buttons, kept in "accinfo.ini" from one login to the next. Without a character,
/// or when the file cannot be read, there are none and nothing is written.
namespace SkillStore {

StoredSkill ReadMain();
StoredSkill ReadRing(int slot);

void WriteMain(const StoredSkill&);
void WriteRing(int slot, const StoredSkill&);

}  // namespace SkillStore
