// Nothing calls these yet.

#pragma once

#include "ui/common/GameWindow.h"

/// The picture of the open map behind a shaped mask, on a dark frame that can be dragged. Once touched, the picture pulses.
class KuiAttackSkillsMenu : public GameWindow {
public:
    static KuiAttackSkillsMenu* create(OnClose onClose);  ///< null without the mask
    bool init(OnClose onClose);

    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData(engine::Sprite& mask);

    engine::Sprite* m_map = nullptr;  ///< in the clip; null without the picture
};
