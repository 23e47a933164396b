/*
 * Plans an ordered layout of a bag page and reaches it one move at a time. `buildArrangeTargets`
 * ranks the items and plans them onto an empty page; `NextMove` then holds the plan against the
 * present listing, drops targets that are reached or whose item is gone, and picks a move straight
 * to a target or one that clears the way. Each call needs a fresh listing, because the move before
 * is judged by it.
 */
#include "ui/item/BagArranger.h"

#include <algorithm>
#include <array>
#include <tuple>

using ItemSlot = BagArranger::ItemSlot;

/// Which item covers each cell of a page; 0 is none.
class BagArranger::Cells {
public:
    explicit Cells(const BagPage& page) : m_page(page) {}

    void Cover(const ItemSlot& slot, GridCell at) {
        // Clipped to the array, so an item that is listed partly outside the page cannot write
        // past it.
        for (int x = std::max(at.x, 0); x < std::min(at.x + slot.width, BagPage::kColumns); x++)
            for (int y = std::max(at.y, 0); y < std::min(at.y + slot.height, BagPage::kRows); y++)
                m_items[x][y] = slot.item;
    }

    /// Its own cells do not hinder it.
    bool Fits(const ItemSlot& slot, GridCell at) const {
        // This comes first because the loops below index the array without clipping.
        if (!m_page.isPositionValid(at, slot.width, slot.height)) return false;
        for (int x = at.x; x < at.x + slot.width; x++)
            for (int y = at.y; y < at.y + slot.height; y++)
                if (m_items[x][y] && m_items[x][y] != slot.item) return false;
        return true;
    }

private:
    BagPage m_page;
    std::array<std::array<int, BagPage::kRows>, BagPage::kColumns> m_items{};
};

/// Column by column.
static std::optional<GridCell> FirstCell(auto suits) {
    for (int x = 0; x < BagPage::kColumns; x++)
        for (int y = 0; y < BagPage::kRows; y++)
            if (suits(GridCell{x, y})) return GridCell{x, y};
    return {};
}

static const ItemSlot* Find(std::span<const ItemSlot> items, int item) {
    const auto found = std::ranges::find(items, item, &ItemSlot::item);
    return found == items.end() ? nullptr : &*found;
}

static bool ArrangeOrderLess(const ItemSlot* a, const ItemSlot* b) {
    // The smaller area wins, then stacks come before single items, as false sorts before true,
    // then the upper row and the left column. The address settles what is left by the order of the
    // listing.
    const auto rank = [](const ItemSlot* slot) {
        return std::tuple(slot->width * slot->height, !slot->isStack, slot->at.y, slot->at.x, slot);
    };
    return rank(a) < rank(b);
}

void BagArranger::buildArrangeTargets(std::span<const ItemSlot> items, const BagPage& page) {
    Stop();
    std::vector<const ItemSlot*> order;
    for (const ItemSlot& slot : items) order.push_back(&slot);
    std::ranges::sort(order, ArrangeOrderLess);

    Cells planned(page);
    std::vector<std::optional<GridCell>> cells(items.size());
    // Each item covers its cells before the next one looks for its own, so planned places do not
    // overlap. Two items of 1x1 and one of 1x2 get (0,0), (0,1) and (0,2) on a full page.
    for (const ItemSlot* slot : order) {
        auto& cell = cells[slot - items.data()];
        cell = FirstCell([&](GridCell at) { return planned.Fits(*slot, at); });
        if (cell) planned.Cover(*slot, *cell);
    }
    for (size_t i = 0; i < items.size(); i++)
        if (cells[i]) m_targets.push_back({items[i], *cells[i]});
}

std::optional<BagArranger::Move> BagArranger::NextMove(std::span<const ItemSlot> items, const BagPage& page) {
    const ItemSlot* const moved = m_lastMove ? Find(items, m_lastMove->item) : nullptr;
    // An item that is gone or not where it was sent ends the run: `Stop` empties the targets, so
    // nothing below finds a move.
    if (m_lastMove && (!moved || moved->at != m_lastMove->to)) Stop();
    Prune(items);

    Cells taken(page), wanted(page);
    for (const ItemSlot& slot : items) taken.Cover(slot, slot.at);
    // The number -1 is to match no listed item, so planned cells hinder each item that looks for a
    // parking place, even the one they are meant for.
    for (const Target& target : m_targets) wanted.Cover({-1, {}, target.slot.width, target.slot.height}, target.to);

    // A direct move is best. Otherwise an item is parked off the planned cells, and only if that
    // fails on any free ones, for which an empty `Cells` stands in.
    m_lastMove = DirectMove(taken);
    if (!m_lastMove) m_lastMove = Park(taken, wanted);
    if (!m_lastMove) m_lastMove = Park(taken, Cells(page));
    if (!m_lastMove) Stop();
    return m_lastMove;
}

void BagArranger::Prune(std::span<const ItemSlot> items) {
    std::erase_if(m_targets, [&](const Target& target) {
        const ItemSlot* const now = Find(items, target.slot.item);
        return !now || now->at == target.to;
    });
    // The search cannot fail here, as targets without a listed item were just erased. The cells
    // must be renewed because parking changes them.
    for (Target& target : m_targets) target.slot = *Find(items, target.slot.item);
}

std::optional<BagArranger::Move> BagArranger::DirectMove(const Cells& taken) {
    const Target* first = nullptr;
    for (const Target& target : m_targets) {
        // Of the targets that are free now, the leftmost column wins, then the upper row: (0,5)
        // goes before (1,0).
        const bool isEarlier = !first || std::tie(target.to.x, target.to.y) < std::tie(first->to.x, first->to.y);
        if (isEarlier && taken.Fits(target.slot, target.to)) first = &target;
    }
    if (!first) return {};
    // A direct move changes which cells are free, so items parked before may be parked again.
    for (Target& target : m_targets) target.parked = false;
    return Move{first->slot.item, first->slot.at, first->to};
}

/// Each direct move settles an item for good, and between two of them each item is parked once at most: so it all ends.
std::optional<BagArranger::Move> BagArranger::Park(const Cells& taken, const Cells& avoided) {
    // This breaks cycles. If A at (0,0) and B at (0,1) are to swap on an otherwise empty page, A
    // is parked at (0,2), B goes to (0,0), and A then goes to (0,1).
    for (Target& target : m_targets) {
        if (target.parked) continue;
        const ItemSlot& slot = target.slot;
        const auto cell =
            FirstCell([&](GridCell at) { return at != slot.at && taken.Fits(slot, at) && avoided.Fits(slot, at); });
        if (!cell) continue;
        target.parked = true;
        return Move{slot.item, slot.at, *cell};
    }
    return {};
}
