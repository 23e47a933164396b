/*
 * Keeps items as blocks of equal indexes in one flat vector, row by row. Placing and picking up
 * first test the whole block with BlockHolds and then write it with DirectSetPosition, so a
 * refusal changes nothing. Sizes are not stored: the caller must pass the same position and size
 * for picking up as for placing. Where an item begins is worked out from the neighbouring cells.
 */
#include "core/item/KInventory.h"

#include "core/Wrapping.h"
#include "core/item/KItem.h"

#include <algorithm>

static bool IsOfKind(int index, ItemGenre genre, int detail, int particular) {
    // Comes before the access to Item, since callers pass free cells (0) and the -1 of FindItem.
    if (!IsItemIndex(index)) return false;
    const KItem& item = Item[index];
    return item.m_Genre == genre && item.m_DetailType == detail && item.m_ParticularType == particular;
}

// One test catches both overdraft and overflow: 100 and -150 give -50, and 2147483647 and 1 wrap
// to a negative sum. The purse is then left as it was.
static bool AddToPurse(int& purse, int change) {
    const int sum = WrapAdd(purse, change);
    if (sum < 0) return false;
    purse = sum;
    return true;
}

// Drops whatever the grid held but leaves the purses. A negative size counts as 0.
void KInventory::Init(int width, int height) {
    m_nWidth = std::max(width, 0);
    m_nHeight = std::max(height, 0);
    m_cells.assign(static_cast<size_t>(m_nWidth) * m_nHeight, 0);
}

void KInventory::Clear() {
    SetRoomNull();
    m_nMoney = m_nCoins = 0;
}

bool KInventory::SetRoomNull() {
    std::ranges::fill(m_cells, 0);
    return !m_cells.empty();
}

bool KInventory::BlockHolds(int index, int other, int x, int y, int width, int height) const {
    // Subtracts instead of adding x and width, which could overflow. In a grid 3 wide, a block 2
    // wide at x = 2 fails, as 2 > 1.
    if (x < 0 || y < 0 || width < 1 || height < 1 || width > m_nWidth - x || height > m_nHeight - y) return false;
    for (int row = y; row < y + height; row++)
        for (int column = x; column < x + width; column++)
            if (At(column, row) != index && At(column, row) != other) return false;
    return true;
}

bool KInventory::CheckRoom(int x, int y, int width, int height, int leaving) const {
    return BlockHolds(0, leaving, x, y, width, height);
}

bool KInventory::PlaceItem(int x, int y, int index, int width, int height) {
    // An index of 0 would mark the cells as free, so it is refused.
    if (index < 1 || !CheckRoom(x, y, width, height)) return false;
    DirectSetPosition(index, x, y, width, height);
    return true;
}

bool KInventory::PickUpItem(int index, int x, int y, int width, int height) {
    if (!BlockHolds(index, index, x, y, width, height)) return false;
    DirectSetPosition(0, x, y, width, height);
    return true;
}

void KInventory::DirectSetPosition(int index, int x, int y, int width, int height) {
    // The sums are 64-bit so that a huge size cannot overflow. A block 3 wide at x = -1 fills
    // columns 0 and 1.
    for (int row = std::max(y, 0); row < m_nHeight && row < int64_t{y} + height; row++)
        for (int column = std::max(x, 0); column < m_nWidth && column < int64_t{x} + width; column++)
            m_cells[column + row * m_nWidth] = index;
}

// If only the cell (0, 0) of a 3 by 4 grid is taken, a single cell is found at (0, 1) here, but at
// (1, 0) by FindEmptyPlace.
std::optional<GridCell> KInventory::FindRoom(int width, int height) const {
    for (int x = 0; x < m_nWidth; x++)
        for (int y = 0; y < m_nHeight; y++)
            if (CheckRoom(x, y, width, height)) return GridCell{x, y};
    return {};
}

std::optional<GridCell> KInventory::FindEmptyPlace(int width, int height) const {
    for (int y = 0; y < m_nHeight; y++)
        for (int x = 0; x < m_nWidth; x++)
            if (CheckRoom(x, y, width, height)) return GridCell{x, y};
    return {};
}

// An empty 3 by 4 grid has 6 places for a 2 by 2 block: 2 columns times 3 rows.
int KInventory::GetFreeRoomCount(int width, int height) const {
    int count = 0;
    for (int x = 0; x < m_nWidth; x++)
        for (int y = 0; y < m_nHeight; y++) count += CheckRoom(x, y, width, height);
    return count;
}

int KInventory::FindItem(int x, int y) const {
    if (x < 0 || y < 0 || x >= m_nWidth || y >= m_nHeight) return -1;
    const int index = At(x, y);
    // The same index to the left or above means that the item began earlier.
    const bool continues = (x > 0 && At(x - 1, y) == index) || (y > 0 && At(x, y - 1) == index);
    return index && continues ? -1 : index;
}

std::optional<GridItem> KInventory::GetNextItem(int skip, int x, int y) const {
    if (x < 0 || y < 0 || x >= m_nWidth) return {};
    for (; y < m_nHeight; y++, x = 0)
        for (; x < m_nWidth; x++) {
            const int index = At(x, y);
            // Only the cell above is compared, so a wide item turns up at each cell of its top
            // row. Pass its index as `skip` to get past it.
            if (index && index != skip && (y == 0 || At(x, y - 1) != index)) return GridItem{index, {x, y}};
        }
    return {};
}

std::optional<GridItem> KInventory::FindSameDetailType(ItemGenre genre, int detail, int particular) const {
    for (int y = 0; y < m_nHeight; y++)
        for (int x = 0; x < m_nWidth; x++)
            if (IsOfKind(At(x, y), genre, detail, particular)) return GridItem{At(x, y), {x, y}};
    return {};
}

bool KInventory::CheckSameDetailType(ItemGenre genre, int detail, int particular) const {
    return FindSameDetailType(genre, detail, particular).has_value();
}

bool KInventory::AddmClient(int money) { return AddToPurse(m_nMoney, money); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KInventory::Release() { *this = {}; }

bool KInventory::HoldItem(int index, int width, int height) {
    const auto cell = FindRoom(width, height);
    return cell && PlaceItem(cell->x, cell->y, index, width, height);
}

std::optional<GridCell> KInventory::SetEmptyPlaceItemIdx(int index, int width, int height) {
    const auto cell = FindEmptyPlace(width, height);
    return cell && PlaceItem(cell->x, cell->y, index, width, height) ? cell : std::nullopt;
}

// An n below 1 gives the first item too, and an empty grid gives 0.
int KInventory::GetCurIndexItem(int n) const {
    int last = 0;
    for (int y = 0; y < m_nHeight; y++)
        for (int x = 0; x < m_nWidth; x++) {
            if (FindItem(x, y) < 1) continue;
            last = At(x, y);
            if (--n < 1) return last;
        }
    return last;
}

// Goes through FindItem so that a stack covering several cells is added once, at its first cell.
int KInventory::CalcSameDetailType(ItemGenre genre, int detail, int particular) const {
    int sum = 0;
    for (int y = 0; y < m_nHeight; y++)
        for (int x = 0; x < m_nWidth; x++)
            if (const int index = FindItem(x, y); IsOfKind(index, genre, detail, particular))
                sum = WrapAdd(sum, Item[index].m_StackCount);
    return sum;
}

bool KInventory::AddxCliet(int coins) { return AddToPurse(m_nCoins, coins); }
