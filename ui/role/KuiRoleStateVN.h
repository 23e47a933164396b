#pragma once

#include "ui/role/AttributePoints.h"
#include "ui/role/KuiRoleState.h"
#include "ui/role/LookSwitches.h"
#include "ui/role/RoleFigures.h"

/// The character sheet: one panel with the own character's figures on the left and what it wears on the right.
class KuiRoleStateVN : public KuiRoleState {
public:
    static KuiRoleStateVN* create(OnClose onClose);
    bool init(OnClose onClose);

private:
    void addDialogData();
    void AddPortrait();
    void AddButtons();

    void BreatheUpdateInfo() override;
    void BreathAttributeUpdate() override;

    RoleFigures m_figures;
    AttributePoints m_points{*this};
    LookSwitches m_looks;
};
