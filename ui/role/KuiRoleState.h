#pragma once

#include "game/ports/RolePort.h"
#include "ui/common/GameWindow.h"
#include "ui/item/EquipBoxes.h"

#include <optional>

/// What every character sheet does: it asks the core in each frame, shows the worn pieces, and opens the tooltip of the one on
/// which a finger lifts. Frame, boxes and figures are those of the derived window.
class KuiRoleState : public GameWindow, public RoleWindow {
public:
    void RefreshAllEquips() override { UpdateAllEquips(); }
    void update(engine::Seconds) override;
    void touchEnded(const engine::Touch&) override;

protected:
    /// Once there is a frame and a core. From then on the sheet keeps itself current.
    void AddEquipBoxes(const EquipBoxes::Layout&);
    const EquipBoxes& equipBoxes() const { return *m_equipBoxes; }

    virtual void BreatheUpdateInfo() = 0;
    virtual void BreathAttributeUpdate() = 0;

private:
    void UpdateAllEquips();
    void onTouchItem(engine::Vec2 point);

    std::span<const EquipBox> m_boxTable;
    std::optional<EquipBoxes> m_equipBoxes;
};
