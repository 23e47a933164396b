/*
 * Keeps the worn pieces of a character sheet current and finds the one that was touched.
 * AddEquipBoxes starts the updates; each then shows the equipment and calls the two functions of
 * the derived window. These run only when there is a core, so they needn't test for it.
 */
#include "ui/role/KuiRoleState.h"

#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "ui/item/KuiItemdescVN.h"

using namespace engine;

void KuiRoleState::AddEquipBoxes(const EquipBoxes::Layout& layout) {
    m_boxTable = layout.boxes;
    m_equipBoxes.emplace(frame(), layout);
    setUpdating(true);
}

void KuiRoleState::update(Seconds) {
    if (!g_pCoreShell) return;
    UpdateAllEquips();
    BreatheUpdateInfo();
    BreathAttributeUpdate();
}

void KuiRoleState::UpdateAllEquips() {
    // Tested again because RefreshAllEquips leads here too, without passing through update.
    if (g_pCoreShell && m_equipBoxes) m_equipBoxes->Show(g_pCoreShell->GetGameData(GameDataKind::EquippedItems{}));
}

void KuiRoleState::touchEnded(const Touch& touch) {
    GameWindow::touchEnded(touch);
    onTouchItem(touch.point);
}

/// The boxes behind the one that is hit keep their tint.
void KuiRoleState::onTouchItem(Vec2 point) {
    // Until AddEquipBoxes has run the table is empty, so the loop never reaches the unset
    // m_equipBoxes.
    for (const EquipBox& box : m_boxTable) {
        ItemView* const view = m_equipBoxes->Find(box.slot);
        if (!view) continue;
        const bool hit = view->Hit(point);
        view->SetSelected(hit);
        if (!hit) continue;
        OpenItemTooltip(*this, view->Object());
        return;
    }
}
