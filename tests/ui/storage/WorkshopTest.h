/*
 * Puts items of a given kind, attribute or name into the bag, sends the put-in request straight to
 * the core, and tells whether everything was let go again. A test first creates its items, then
 * puts them in, and asks AllIsFree at the end.
 */
#pragma once

#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/windows/Openers.h"
#include "tests/ui/storage/StorageTest.h"

/// Items that the workshops take for what a test names them.
struct WorkshopTest : StorageTest {
    static constexpr Goods kRing{.detail = 3}, kAmulet{.detail = 4, .width = 2}, kPendant{.detail = 9, .height = 2};

    int Own(const Goods& goods) {
        const practice::Spot spot = *server.bag.FreeSpot(goods);
        return Give(goods, {spot.x, spot.y}, 1);
    }
    int Blue(const Goods& piece) {
        const int item = Own(piece);
        Item[item].m_MagicAttribs[0].attribId = MagicAttribId{85};
        return item;
    }
    int Named(std::string_view utf8, int detail = 0) {
        const int item = Own({.genre = 4});
        Item[item].m_Name = Tcvn3(utf8);
        Item[item].m_DetailType = detail;
        return item;
    }

    /// As a put-in button does once it has asked.
    void PutIn(int item) {
        g_pCoreShell->OperationRequest(OperationKind::LockItem{{{{UiObjKind::Item, item}}}, room_tonequip});
    }
    bool AllIsFree() const {
        for (const ItemListSlot& slot : list.Items())
            if (slot.lock) return false;
        return list.GetFreePositionCount(1, 1, room_cailiao) == freeCells;
    }

    // Read when the fixture is built, before a test can place anything, so AllIsFree compares with
    // the room as it was at the start.
    const int freeCells = list.GetFreePositionCount(1, 1, room_cailiao);
};
