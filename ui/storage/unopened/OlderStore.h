// Nothing calls these yet.

#pragma once

#include "ui/common/Buttons.h"
#include "ui/common/GameWindow.h"
#include "ui/item/ItemCellList.h"
#include "ui/item/ItemGrid.h"

#include <vector>

/// What the older windows of storage, expansions and partner bag share. They show one room, as a grid or as a list; a tap chooses
/// an item for the buttons at their side: take out, throw away, arrange. Out of a grid an item can also be dragged.
class OlderStore : public GameWindow, public MovableWindow {
public:
    enum class Form { Grid, List };

    void UpdateData();
    void setCanMove(bool canMove) override;

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

protected:
    struct Layout {
        Form form;
        float gridTop;                  ///< from the frame's upper edge
        float listBottom, listMargins;  ///< the second: above and below it, together
        int tooltipValue;
    };
    struct Button {
        std::string_view name;
        engine::MenuItem* item;
        engine::Vec2 place;  ///< from a point above the middle of the frame's lower edge
    };
    enum class Refusal { NothingChosen, NotUsable, NotToBeThrown, NothingToArrange, AssistantRuns };

    /// The path is UTF-8.
    bool init(std::string_view framePath, const Layout&, ITEM_POSITION, Claims, OnClose);
    void AddButtons(std::vector<Button> own);  ///< and the three at the side; all or none
    void ShowRoom(ITEM_POSITION);
    void ShowChange(const KUiObjAtRegion*, bool added);  ///< null: all of it
    ITEM_POSITION place() const { return m_place; }
    bool IsList() const { return m_layout.form == Form::List; }

    virtual bool IsUsable() const { return true; }
    virtual void Refuse(Refusal);

private:
    void AddObject(const KUiObjAtRegion&);
    void ShowLock(int item);
    void Choose(const KUiItemdObject&, engine::Vec2 finger);
    void ClearSelection();

    bool HasChoice();
    void TakeOut(engine::Node& button);
    void Discard(engine::Node& button);
    void Arrange(engine::Node& button);
    bool MayDiscard(int item);
    void Drop(const KUiItemdObject&, engine::Vec2 point);

    Layout m_layout{};
    ITEM_POSITION m_place = pos_none;
    std::optional<ItemGrid> m_grid;  // one of the two
    std::optional<ItemCellList> m_list;
    std::optional<KUiItemdObject> m_chosen;

    struct Drag {
        KUiItemdObject item;
        int finger;
    };
    std::optional<Drag> m_drag;
    engine::Sprite* m_ghost = nullptr;  // shown once the finger has moved
    bool m_canMove = true;
};
