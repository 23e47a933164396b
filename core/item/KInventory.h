#pragma once

#include "core/item/ItemEnums.h"

#include <optional>
#include <vector>

struct GridCell {
    int x = 0, y = 0;

    bool operator==(const GridCell&) const = default;
};

/// An item and the first of its cells.
struct GridItem {
    int index = 0;
    GridCell cell{};
};

/// A grid of item indexes, with the two purses of its room. An item covers a block of cells, each of which holds its
/// index; a free cell holds 0. Until `Init` there are no cells, and nothing fits.
class KInventory {
public:
    void Init(int width, int height);
    void Clear();        ///< empties the cells and the purses
    bool SetRoomNull();  ///< empties the cells alone; false: there are none
    int Width() const { return m_nWidth; }
    int Height() const { return m_nHeight; }

    /// Whether the block lies inside and is free, or will be once the item `leaving` has gone.
    bool CheckRoom(int x, int y, int width, int height, int leaving = 0) const;
    bool PlaceItem(int x, int y, int index, int width, int height);
    /// Frees the block if every cell of it holds the item.
    bool PickUpItem(int index, int x, int y, int width, int height);
    /// Fills the block whatever it holds. Cells outside the grid are left out.
    void DirectSetPosition(int index, int x, int y, int width, int height);

    /// The first free block, column by column.
    std::optional<GridCell> FindRoom(int width, int height) const;
    /// The first free block, row by row.
    std::optional<GridCell> FindEmptyPlace(int width, int height) const;
    /// Blocks that overlap count each.
    int GetFreeRoomCount(int width, int height) const;

    /// The item whose first cell this is; 0 for a free cell, -1 for any other cell of an item and outside.
    int FindItem(int x, int y) const;
    /// From a cell on, row by row: the next item other than `skip`, in its top row.
    std::optional<GridItem> GetNextItem(int skip, int x, int y) const;

    std::optional<GridItem> FindSameDetailType(ItemGenre, int detail, int particular) const;
    bool CheckSameDetailType(ItemGenre, int detail, int particular) const;

    int Money() const { return m_nMoney; }
    int Coins() const { return m_nCoins; }
    void SetMoney(int money) { m_nMoney = money; }
    void SetCoins(int coins) { m_nCoins = coins; }
    bool AddmClient(int money);  ///< false: the sum would be negative

private:
    int At(int x, int y) const { return m_cells[x + y * m_nWidth]; }
    bool BlockHolds(int index, int other, int x, int y, int width, int height) const;

    std::vector<int> m_cells;  // row by row
    int m_nWidth = 0, m_nHeight = 0;
    int m_nMoney = 0, m_nCoins = 0;

    // Nothing calls these yet.
public:
    void Release();                                                                  ///< no cells, no money
    bool HoldItem(int index, int width, int height);                                 ///< places the item there
    std::optional<GridCell> SetEmptyPlaceItemIdx(int index, int width, int height);  ///< places the item there
    /// The n-th item, from 1; the last when there are fewer.
    int GetCurIndexItem(int n) const;
    /// The sum of the stack counts of one kind of item.
    int CalcSameDetailType(ItemGenre, int detail, int particular) const;
    bool AddxCliet(int coins);
};
