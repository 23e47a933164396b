#pragma once

/// What a press on a skill's button does. It is kept in "SkillSettings.ini", for all characters of this device.
enum class SkillInputMode {
    None = 0,          ///< as AutoTarget; on the ring as ManualTarget while the assistant fights
    Navigation = 1,    ///< casts at once and whenever the skill is ready, in the direction of the drag
    AutoTarget = 2,    ///< casts at once
    ManualTarget = 3,  ///< a drag aims, lifting casts
};

SkillInputMode ZqGetSkillInputMode(int skill);  ///< reads the file once for each skill
void _refreshSkillModeCache();                  ///< and once more after this

/// False: no skill, or the file cannot be read or written, and is as it was.
bool ZqSetSkillInputMode(int skill, SkillInputMode mode);

/// A skill that has no mode yet gets AutoTarget.
void ZqEnsureAuxiliarySkillAutoTarget(int skill);
