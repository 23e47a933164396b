/*
 * Works out which table rows make up an item's set and which of those pieces the player has.
 * SetTable reads a table whose column titles and numbering vary, and ItemsSet combines it with the
 * numbers that the item itself carries. Count and FirstRow settle the range of rows, Lines walks
 * it, and Ownership searches the player's items for each piece to choose its colour. Numbers
 * outside 1 to 20 are passed over for the next source, so the order of the sources matters.
 */
#include "ui/item/SetPieces.h"

#include "base/data/KTabFile.h"
#include "base/text/Translate.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/KItem.h"
#include "core/item/KItemGenerator.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace {

constexpr engine::Color kWorn{0, 100, 0}, kCarried{0, 255, 0}, kLacking{0, 75, 0};
// kMostListed limits the lines and also serves as the count when no source gives a believable one.
constexpr int kFirstRow = 2, kLongestRun = 30, kMostListed = 10;

/// Tables and items leave these columns empty, or use them for something else: only a small number is believed.
bool IsSetNumber(int number) { return number >= 1 && number <= 20; }

/// The id of a gold piece counts its table's records from 1, that of a platinum piece from 0.
int RowOf(const KItem& item) { return item.m_GoldId < 1 ? 0 : item.m_GoldId + kFirstRow - (item.m_Platinum ? 0 : 1); }

/// A table of set pieces in any of its layouts. The rows of a set follow each other and have the same group.
class SetTable {
public:
    explicit SetTable(const KTabFile& table) : m_table(table) {}

    int Group(int row) const { return Either(row, m_group, kGroupColumn); }
    int NeedCount(int row) const { return Either(row, m_need, m_needOtherwise); }
    // If neither titled column holds a number from 1 to 20, the fixed column 56 is read, without a
    // further check; callers test the result themselves.
    int SetIndex(int row) const {
        const int index = Either(row, m_index, m_indexOtherwise);
        return IsSetNumber(index) ? index : m_table.GetInteger(row, kIndexColumn + 1);
    }
    std::string Name(int row) const { return m_table.GetString(row, m_name); }

    // Walks up while the group stays the same, at most 30 rows and not above the first record.
    // With group 7 in rows 10 to 14, row 12 has its top at 10, position 3, and the run's length is
    // 5.
    int RunTop(int row, int group) const {
        int top = row;
        while (top > kFirstRow && row - top < kLongestRun && Group(top - 1) == group) top--;
        return top;
    }
    int RunPosition(int row, int group) const { return row - RunTop(row, group) + 1; }
    int RunLength(int top, int group) const {
        int length = 0;
        while (length < kLongestRun && Group(top + length) == group) length++;
        return length;
    }
    int CountInGroup(int first, int count, int group) const {
        int found = 0;
        for (int row = first; row < first + count; row++) found += Group(row) == group;
        return found;
    }

private:
    static constexpr int kGroupColumn = 53, kNeedColumn = 54, kIndexColumn = 55;

    // Falls back to the fixed column when the table has no such title.
    int Column(std::string_view title, int otherwise) const {
        const int column = m_table.FindColumn(title);
        return column > 0 ? column : otherwise;
    }
    // A value below 1 counts as missing, so an empty cell leads on to the second column.
    int Either(int row, int first, int second) const {
        const int value = m_table.GetInteger(row, first);
        return value >= 1 ? value : m_table.GetInteger(row, second);
    }

    // Must stay the first member: the column numbers below are initialised by searching this
    // table.
    const KTabFile& m_table;
    const int m_name = Column("Name", 1), m_group = Column("Group", kGroupColumn);
    const int m_index = Column("SetID", kIndexColumn), m_indexOtherwise = Column("SetId", kIndexColumn);
    const int m_need = Column("NeedToActive2", kNeedColumn), m_needOtherwise = Column("NeedActive2", kNeedColumn);
};

/// The set of one item. The item's own words hold over its table.
class ItemsSet {
public:
    explicit ItemsSet(const KItem& item)
        : m_item(item),
          m_table(SetTableOf(item)),
          m_row(RowOf(item)),
          m_group(item.m_SetId >= 1 ? item.m_SetId : m_table.Group(m_row)) {}

    // Runs from the last piece to the first. Rows of another group are skipped, but a row without
    // a group is kept, as its place in the range still makes it a piece.
    TooltipLines Lines(bool ownsItem) const {
        TooltipLines lines;
        const int count = Count(), first = FirstRow(count);
        for (int place = std::min(count, kMostListed) - 1; place >= 0; place--) {
            const int row = first + place, group = m_table.Group(row);
            if (row < 1 || (HasGroup() && group >= 1 && group != m_group)) continue;
            const std::string name = NameOf(row);
            if (name.empty()) continue;
            // A row without a group is matched by its place, counted from 1. When no owned piece
            // matches, the item itself still shows as carried if it lies with the player, and the
            // rest as lacking.
            const auto owned = HasGroup() ? Ownership(group < 1 ? place + 1 : IndexOfRow(row)) : std::nullopt;
            lines.push_back({"set", translate2(name), owned.value_or(ownsItem && row == m_row ? kCarried : kLacking)});
        }
        return lines;
    }

private:
    bool HasGroup() const { return m_group >= 1; }
    bool HasRun() const { return HasGroup() && m_row >= 1; }

    // The first number from 1 to 20 wins: the item's own, the table's, the item's reserve field,
    // then the run's length. A run of 25 rows is not believed and gives 10.
    int Count() const {
        const int run = HasRun() ? m_table.RunLength(m_table.RunTop(m_row, m_group), m_group) : 0;
        for (const int count : {m_item.m_SetPieces, m_table.NeedCount(m_row), m_item.m_SetReserved, run})
            if (IsSetNumber(count)) return count;
        return kMostListed;
    }

    int FirstRow(int count) const {
        // Without a group there are no neighbours to compare, so the list starts at the item's own
        // row.
        if (!HasRun()) return m_row;
        int index = m_item.m_SetFirstRow >= 1 ? m_item.m_SetFirstRow : m_table.SetIndex(m_row);
        if (!IsSetNumber(index)) index = m_table.RunPosition(m_row, m_group);
        if (!IsSetNumber(index)) return m_table.RunTop(m_row, m_group);
        // Some tables number their pieces one too high: the start that covers more of the group is right.
        const int first = m_row - index + 1;
        // With group rows 10 to 14 and a count of 5, row 12 should have index 3 and start at 10.
        // If the table says 4, the start is 9, which covers four rows of the group while 10 covers
        // five, so one is added. A tie keeps the table's start.
        return first + (m_table.CountInGroup(first, count, m_group) < m_table.CountInGroup(first + 1, count, m_group));
    }

    std::string NameOf(int row) const {
        // The item records stand in for an empty name cell. They count from 0, so row 6 is record
        // 4.
        if (std::string name = m_table.Name(row); !name.empty()) return name;
        const KLibOfBPT& tables = ItemGen.Tables();
        const ItemRow* record = tables.GetGoldItemRecord(row - kFirstRow);
        if (m_item.m_Platinum) record = tables.GetPlatinaRecord(row - kFirstRow);
        return record ? record->Name : "";
    }

    int IndexOfRow(int row) const {
        const int index = m_table.SetIndex(row);
        return index >= 1 ? index : m_table.RunPosition(row, m_group);
    }

    /// Which piece of this set another item is; 0: none.
    int IndexOfItem(const KItem& other) const {
        // Gold and platinum ids belong to different tables, so pieces of the two kinds are not
        // compared.
        if (other.m_GoldId < 1 || other.m_Platinum != m_item.m_Platinum) return 0;
        const int row = RowOf(other), group = m_table.Group(row);
        // The table's group decides if there is one, else the item's own set number. An item with
        // neither is not turned away here and goes on to be matched by position.
        if (group >= 1 ? group != m_group : other.m_SetId >= 1 && other.m_SetId != m_group) return 0;
        if (const int index = m_table.SetIndex(row); group >= 1 && IsSetNumber(index)) return index;
        return IsSetNumber(other.m_SetFirstRow) ? other.m_SetFirstRow : m_table.RunPosition(row, m_group);
    }

    // A worn piece ends the search at once, while a carried one is only remembered, because a worn
    // copy may follow. IndexOfItem's 0 matches nothing, as the indexes asked for start at 1.
    std::optional<engine::Color> Ownership(int index) const {
        std::optional<engine::Color> found;
        for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items()) {
            if (IndexOfItem(Item[slot.item]) != index) continue;
            if (slot.pos.place == pos_equip) return kWorn;
            found = kCarried;
        }
        return found;
    }

    const KItem& m_item;
    const SetTable m_table;
    // Declared after m_table and in this order, since the group is looked up in the table at
    // m_row.
    const int m_row, m_group;
};

}  // namespace

const KTabFile& SetTableOf(const KItem& item) {
    return KeptTable(item.m_Platinum ? "\\settings\\item\\004\\platinaequip.txt"
                                     : "\\settings\\item\\004\\goldequip.txt");
}

std::string GoldName(const KItem& item) {
    if (!item.IsEquipment() || item.m_GoldId < 1 || item.m_Platinum) return {};
    return SetTable(SetTableOf(item)).Name(RowOf(item));
}

TooltipLines SetPieceLines(const KItem& item, ItemContainerKind container) {
    using enum ItemContainerKind;
    if (!item.IsEquipment() || item.getItemKind() != ItemQuality::Gold || SetTableOf(item).GetHeight() == 0) return {};
    // Being in one of these containers is what lets the shown item count as carried when the
    // search finds no match.
    return ItemsSet(item).Lines(container == Bag || container == PartnerBag || container == Equipment);
}
