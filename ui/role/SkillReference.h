#pragma once

#include "core/records/ObjRecords.h"
#include "engine/node/Types.h"

/// A shown skill, as a window hands it to the description panel.
struct SkillReference {
    UiObjKind kind = UiObjKind::SkillEntry;  ///< SkillShortcut: from the list of an attack button
    int id = 0;
    int level = 0;            ///< 0: not learned
    int enhancement = 0;      ///< percent
    int addedPoints = 0;      ///< only its magnitude counts
    engine::Rect icon{};      ///< on the screen
    float shortcutShift = 0;  ///< how far above its parent's origin a shortcut's panel is seen

    bool IsShortcut() const { return kind == UiObjKind::SkillShortcut; }
    int AddedLevels() const { return addedPoints < 0 ? -addedPoints : addedPoints; }
    int OwnLevels() const { return level - AddedLevels(); }
};
