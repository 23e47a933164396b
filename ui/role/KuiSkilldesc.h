#pragma once

#include "ui/common/GameWindow.h"
#include "ui/role/SkillTexts.h"

/// Explains one skill, left of its icon, as it was at opening, and goes at any touch. This plain form is made of labels.
class KuiSkilldesc : public GameWindow {
public:
    static KuiSkilldesc* create(const SkillReference& skill, OnClose onClose, bool withExperience);
    bool init(const SkillReference& skill, OnClose onClose, bool withExperience);

    bool touchBegan(const engine::Touch&) override;

protected:
    static constexpr float kWidth = 250;

    virtual void addDialogData(const SkillReference& skill, bool withExperience);
    void ShowBlocks(std::span<engine::Node* const> blocks, const SkillReference& skill);  ///< from top to bottom
};
