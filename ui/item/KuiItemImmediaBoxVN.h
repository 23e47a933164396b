#pragma once

#include "core/item/KItemList.h"
#include "game/ports/ItemPort.h"
#include "ui/common/GameWindow.h"

#include <array>

class LegacyBitmapLabel;

/// The quick-use bar at the right edge. Each of its three slots stands for all carried items of one name: it shows how many
/// there are, and a tap uses the first.
class KuiItemImmediaBoxVN : public GameWindow, public QuickUseBarWindow {
public:
    static KuiItemImmediaBoxVN* create(OnClose);
    bool init(OnClose);

    // --- The slots ---
    void UpdateShortcut(int slot) override;
    void TempUpdataImmediacy() override;
    void clearItemData() override;

    // --- The cells of the quick-use room, which it does not show ---
    void UpdateImmediaItem(int column, const KUiObjRef&) override;
    bool CheckImmediacyBox(ItemGenre, int detail, int particular) const override;

    // --- It claims no touch, but one that begins on it does not walk the character ---
    bool touchBegan(const engine::Touch&) override;
    bool isTouched() const override { return m_touched; }
    void EndedLayer() override { m_touched = false; }

private:
    struct Slot {
        engine::MenuItem* button = nullptr;  // null while it shows nothing
        LegacyBitmapLabel* count = nullptr;
    };

    void ShowSlot(int slot);
    void AddSlot(int slot, engine::Texture* picture);
    void ClearSlot(int slot);
    void ImmediaCallback(int slot);

    engine::Rect m_area;
    std::array<Slot, kShortcuts> m_slots{};
    std::array<int, KItemList::kQuickUseCells> m_cells{};  // item indexes
    bool m_touched = false;
};
