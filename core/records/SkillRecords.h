#pragma once

#include "core/records/ObjRecords.h"

/// A skill in the skill window (UiObjKind::SkillEntry) or in the list of an attack button (UiObjKind::SkillShortcut).
struct KUiSkillData {
    KUiObjRef obj{};
    int level = 0;  ///< as learned, without bonus levels

    bool operator==(const KUiSkillData&) const = default;
};
