// Nothing calls these yet.

#pragma once

#include "core/records/SkillRecords.h"
#include "game/ports/RolePort.h"
#include "ui/common/GameWindow.h"

/// The older chooser of the skill for the main attack button (left) or for the ring (right): icons in rows of three. A tap on one
/// takes that skill and describes it; any other touch closes the chooser.
class KuiSortSkill : public GameWindow, public SkillSortWindow {
public:
    static KuiSortSkill* createLeft(OnClose onClose);
    static KuiSortSkill* createRight(OnClose onClose);
    bool init(bool isLeft, OnClose onClose);

    void setCurPosition(engine::Vec2 corner) override { PlaceFrame(corner); }
    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData();
    void skillCallback(const KUiSkillData&, const engine::Node& icon);

    bool m_isLeft = true;
    engine::Sprite* m_mask = nullptr;  ///< a child of the frame; null without its picture
};
