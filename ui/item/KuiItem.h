#pragma once

#include "game/ports/ItemPort.h"
#include "ui/common/GameWindow.h"
#include "ui/item/BagDrag.h"

#include <optional>

/// What every bag with a grid does: it shows a page of items and follows the core's changes; a finger drags an item or the
/// window, or taps. Frame, buttons and what a tap opens are those of the derived window.
class KuiItem : public GameWindow, public BagWindow {
public:
    // --- From the core ---
    void UpdateData() override;
    void UpdateItem(const KUiObjAtRegion&, bool added) override;
    void UpdateHeldItem(const KUiObjAtContRegion&, bool held) override;
    void UpdateItemStack(int item, int count) override;
    void UpdateItemOrDer(const KUiObjAtRegion&, bool locked) override;
    void clearContextItemAction() override;
    void update(engine::Seconds) override;

    // --- From the player. One finger at a time counts ---
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

    const ItemGrid& grid() const { return *m_grid; }

protected:
    /// Once there is a frame.
    void addDialogData(const GridGeometry&, const ItemStyle&, const BagPage&);
    const BagPage& page() const { return m_page; }
    void ChangePage(const BagPage&);  ///< the same room with other usable cells

    ItemGrid& items() { return *m_grid; }
    BagDrag& drag() { return *m_drag; }
    void DropEverything();                              ///< what a finger holds, and the selection with its tooltips
    static bool MayArrangeAgain(engine::Node& button);  ///< else the player is told to wait

    virtual void onTouchItem(const KUiItemdObject&) = 0;  ///< it was tapped, and is red now

private:
    void AddObject(const KUiObjAtRegion&, engine::Color unwearable);
    bool IsClosedCell(engine::Vec2 point) const;

    BagPage m_page;
    std::optional<ItemGrid> m_grid;
    std::optional<BagDrag> m_drag;
    std::optional<int> m_finger;
};
