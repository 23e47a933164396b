#pragma once

#include "ui/item/BagPage.h"

#include <optional>
#include <span>
#include <vector>

/// Puts the items of a page in order, small ones first, column by column. It plans a cell for each, and then names one move
/// after the other. It knows neither window nor server.
class BagArranger {
public:
    struct ItemSlot {
        int item = 0;
        GridCell at;
        int width = 1, height = 1;
        bool isStack = false;  ///< of more than one
    };
    struct Move {
        int item = 0;
        GridCell from, to;
    };

    /// `items` are in the order of the core's listing, here and below. One that finds no cell stays where it is.
    void buildArrangeTargets(std::span<const ItemSlot> items, const BagPage&);
    /// Ask when the move before is over. Nothing ends the arrangement: all is in order, nothing can move, or that move did
    /// not bring its item where it should.
    std::optional<Move> NextMove(std::span<const ItemSlot> items, const BagPage&);

    bool IsRunning() const { return !m_targets.empty(); }
    void Stop() { *this = {}; }

private:
    struct Target {
        ItemSlot slot;  // as last listed
        GridCell to;
        bool parked = false;  // since the last direct move
    };
    class Cells;

    void Prune(std::span<const ItemSlot> items);
    std::optional<Move> DirectMove(const Cells& taken);
    std::optional<Move> Park(const Cells& taken, const Cells& avoided);

    std::vector<Target> m_targets;  // of those that are not there yet
    std::optional<Move> m_lastMove;
};
