#pragma once

#include "ui/item/BagPage.h"
#include "ui/item/ItemGrid.h"

class GameWindow;

/// Takes an item of a bag under the finger, and asks the core for what the drop means: a move, a merge, or outside the
/// window to throw it away. The same ghost shows an item that the server has put into the hand.
class BagDrag {
public:
    BagDrag(GameWindow& window, ItemGrid& grid);

    // --- A touch, in points of the screen ---
    bool checkTouchItem(engine::Vec2 point);  ///< takes hold of the item there, unless another window wants the items
    bool HasItem() const { return m_grip.has_value(); }
    void Move(const engine::Touch&);
    bool IsLifted() const { return m_grip && m_grip->lifted; }  ///< it has moved: the touch is no tap
    void Drop(engine::Vec2 point, const BagPage&);
    void Cancel();  ///< at the end of each touch

    // --- The hand ---
    void ShowHeld(int item);                ///< 0: none. It stands where the last drag or ShowHeldAt has left it
    void ShowHeldAt(engine::Vec2 inFrame);  ///< nothing while a finger drags an item
    void FollowHand();  ///< in each frame: an item that is merged or thrown away leaves the hand without a word

private:
    struct Grip {
        int item;
        uint32_t itemId;
        GridCell offset;  // of the finger in the item
        bool lifted = false;
    };

    ItemView* GrippedView() const;
    void ShowGhost(int item);
    void HideGhost();
    GridCell Landing(const KUiObjAtRegion& item, engine::Vec2 point, const BagPage&) const;
    void DropInside(const KUiObjAtRegion& item, GridCell to, const BagPage&) const;

    GameWindow& m_window;
    ItemGrid& m_grid;
    engine::Sprite* m_ghost;
    int m_ghostItem = 0;
    std::optional<Grip> m_grip;
};

/// Of the scene that holds this one. An item that is dropped there is not thrown away.
bool IsOverAnotherWindow(const GameWindow&, engine::Vec2 point);
