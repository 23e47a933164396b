#pragma once

#include "core/records/SkillRecords.h"

namespace CoreDataChangedId {

/// The own character has a skill at another level.
struct SkillChanged {
    static constexpr int kNumber = 10;
    KUiSkillData skill;
    int position = 0;  ///< in the list of the skill window, from 0
};

}  // namespace CoreDataChangedId
