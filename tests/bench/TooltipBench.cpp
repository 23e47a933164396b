/*
 * Opens the tooltip of a set piece from a table of 5,000 rows and from one of 50, to show how far
 * the cost depends on the table's length. Both items are prepared once in one game; a step of the
 * stage runs before each side's turn, outside the measured time.
 */
#include "core/item/KItemSet.h"
#include "tests/bench/Bench.h"
#include "tests/core/ItemTables.h"
#include "tests/game/GameRig.h"
#include "ui/item/KuiItemdescVN.h"

#include <memory>
#include <stdexcept>

namespace {

constexpr int kPieces = 10;

// Each ten rows form a set: row 4999, the last of 5,000, gets 500, 10, 10 from column 53 on, which
// is set 500, ten pieces, piece 10.
std::string SetTable(int rows) {
    TabText table(59);
    for (int row = 0; row < rows; row++)
        table.Row({"piece of a set"}).At(53, {1 + row / kPieces, kPieces, 1 + row % kPieces});
    return table.Text();
}

/// The gold table is the long one. The items are alike, and each is the last piece of its table.
struct SetTooltips {
    GameRig rig{AddItemTables};

    int LastPiece(bool platinum, int rows) {
        const int index = ItemSet.AddGold(TestItems::kGoldHelm);
        rig.folder.AddLoose(platinum ? "settings/item/004/platinaequip.txt" : "settings/item/004/goldequip.txt",
                            SetTable(rows));
        KItem& item = Item[index];
        item.m_Name = "piece of a set";
        item.m_Platinum = platinum;
        // Platinum numbers count rows from 0 and gold ones from 1: 49 is the last of 50 rows, 5000
        // the last of 5,000.
        item.m_GoldId = platinum ? rows - 1 : rows;
        item.m_SetId = item.m_SetFirstRow = item.m_SetPieces = 0;
        if (Open(index)->children().size() < kPieces) throw std::runtime_error("the set is not listed");
        return index;
    }
    static engine::Node* Open(int item) {
        KUiItemdObject object;
        object.obj = {UiObjKind::Item, item};
        return KuiItemdescVN::create(object, {}, ItemTooltipMode::Bag)->child("tooltip");
    }
};

}  // namespace

static const Bench setTooltip("windows: a set piece's tooltip, 5,000 rows / 50 rows", 1.2, [] {
    const auto game = std::make_shared<SetTooltips>();
    game->rig.EnterWorld();
    const int ofLong = game->LastPiece(false, 5000), ofShort = game->LastPiece(true, 50);
    const auto emptyBin = [game] { game->rig.stage.step(); };
    return BenchPair{[=] { SetTooltips::Open(ofLong); }, [=] { SetTooltips::Open(ofShort); }, emptyBin, emptyBin};
});
