#pragma once

#include "ui/common/GameWindow.h"
#include "ui/role/SkillReference.h"

/// Explains one skill, left of its icon, and offers what can be done with it. It shows the skill as it was at opening, and
/// goes at any touch that its buttons do not take.
class KuiSkilldescVN : public GameWindow {
public:
    static KuiSkilldescVN* create(const SkillReference& skill, OnClose onClose = {}, bool withExperience = true);
    bool init(const SkillReference& skill, OnClose onClose, bool withExperience);

    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData(const SkillReference& skill, bool withExperience);
    void PlaceBeside(const SkillReference& skill);
    void AddActions(const SkillReference& skill);
};
