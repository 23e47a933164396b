#pragma once

#include "game/ports/DialogPort.h"
#include "ui/common/GameWindow.h"
#include "ui/dialog/HandDiscard.h"
#include "ui/item/ItemGrid.h"

#include <optional>

/// The books of the dialog in which the player hands items in; `KuiGiveVN` is its look. Its box mirrors the core's give room:
/// an item in it also stays in the bag, locked. The client itself opens it to ask whether to destroy the item in the hand.
class KuiGive_New : public GameWindow, public GiveWindow {
public:
    static constexpr int kColumns = 6, kRows = 4;

    void UpdateGiveItem(const KUiObjAtRegion& region, bool added) override;
    void recoverGiveItemsToInventory() override;

    void update(engine::Seconds) override;
    void onExit() override;
    bool touchBegan(const engine::Touch&) override;

protected:
    /// Once the frame is there. False: there is no item in the hand to ask about.
    bool StartGive(const PLAYER_GIVEUI& request, int mode, const GridGeometry& geometry, const ItemStyle& style);
    void okCallBackFunc();
    void Cancel();

private:
    bool AddGiveObject(KUiObjAtRegion object);
    void FreeCells(const ItemView& entry);
    void DropGoneItems();
    void EmptyBox();
    void HandIn();
    void cancelLocalHandDiscard();

    std::optional<ItemGrid> m_box;  ///< a picture's `number` is the logic frame of its last tap
    PLAYER_GIVEUI m_answer;         ///< without its items
    int m_mode = 0;
    std::optional<HandDiscard> m_discard;  ///< while that question is open
};
