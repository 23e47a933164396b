#pragma once

#include "ui/role/KuiSkilldesc.h"

/// The description that the skill window opens: in the game's own glyphs, and with a button for each thing that can be done
/// with the skill.
class KuiSkilldescVN : public KuiSkilldesc {
public:
    static KuiSkilldescVN* create(const SkillReference& skill, OnClose onClose = {}, bool withExperience = true);

private:
    void addDialogData(const SkillReference& skill, bool withExperience) override;
    void AddActions(const SkillReference& skill);
};
