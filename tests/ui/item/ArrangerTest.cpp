/*
 * Runs BagArranger on plain lists of slots, with neither window nor server. Arrange has the
 * targets built once, then asks for one move at a time, carries it out in the list and checks it,
 * so each answer rests on the list as the last move left it.
 */
#include "ui/item/BagArranger.h"

#include <gtest/gtest.h>
#include <random>

namespace {

using Slot = BagArranger::ItemSlot;
using Slots = std::vector<Slot>;

// Areas that only touch do not overlap: a slot three high at row 0 leaves row 3 free. The item
// itself is skipped, so a slot can be checked after its move.
bool IsFree(const Slots& items, const Slot& slot, const BagPage& page) {
    return page.isPositionValid(slot.at, slot.width, slot.height) &&
           std::ranges::none_of(items, [&](const Slot& other) {
               return other.item != slot.item && other.at.x < slot.at.x + slot.width &&
                      slot.at.x < other.at.x + other.width && other.at.y < slot.at.y + slot.height &&
                      slot.at.y < other.at.y + other.height;
           });
}

/// Carries out all moves, and answers how many they were.
int Arrange(Slots& items, const BagPage& page = {}) {
    BagArranger arranger;
    arranger.buildArrangeTargets(items, page);
    // Three items may take 18 moves; a 19th fails the test.
    for (int moves = 0; moves <= std::ssize(items) * std::ssize(items) * 2; moves++) {
        const auto move = arranger.NextMove(items, page);
        EXPECT_EQ(arranger.IsRunning(), move.has_value());
        if (!move) return moves;
        Slot& slot = *std::ranges::find(items, move->item, &Slot::item);
        EXPECT_EQ(slot.at, move->from);
        slot.at = move->to;
        EXPECT_TRUE(IsFree(items, slot, page));
    }
    ADD_FAILURE() << "it does not end";
    return -1;
}

}  // namespace

TEST(BagArranger, StacksComeFirstThenWhatIsSmall) {
    Slots items{{1, {3, 0}, 2, 3}, {2, {0, 0}}, {3, {2, 0}, 1, 1, true}};
    // All three have to leave their cells, so three moves mean that none took a detour.
    EXPECT_EQ(Arrange(items), 3);
    EXPECT_EQ(items[2].at, (GridCell{0, 0}));
    EXPECT_EQ(items[1].at, (GridCell{0, 1}));
    EXPECT_EQ(items[0].at, (GridCell{0, 2}));
    EXPECT_EQ(Arrange(items), 0);
}

TEST(BagArranger, TwoThatHoldEachOthersCellPassByAThirdInTheUsablePart) {
    Slots items{{1, {0, 0}}, {2, {0, 1}, 1, 1, true}};
    // One steps aside to a free cell, the other takes its place, and the first follows to its
    // target.
    EXPECT_EQ(Arrange(items, {pos_partnerroom, 2, 2}), 3);
    EXPECT_EQ(items[1].at, (GridCell{0, 0}));
    EXPECT_EQ(items[0].at, (GridCell{0, 1}));
}

TEST(BagArranger, AMoveThatDidNotComeAboutEndsIt) {
    // The list is const: the first move is not carried out, and the second call finds the item
    // where it was.
    const Slots items{{1, {3, 3}}, {2, {4, 4}}};
    BagArranger arranger;
    arranger.buildArrangeTargets(items, {});
    EXPECT_TRUE(arranger.NextMove(items, {}));
    EXPECT_FALSE(arranger.NextMove(items, {}));
    EXPECT_FALSE(arranger.IsRunning());
}

TEST(BagArranger, EndsOnRandomBagsAndMovesOnlyOntoFreeCells) {
    std::mt19937 random(14);
    const auto upTo = [&](int most) { return int(random() % (most + 1)); };
    for (int round = 0; round < 300 && !HasFailure(); round++) {
        const BagPage page = round % 4 ? BagPage{} : BagPage{pos_partnerroom, 1 + upTo(5), 1 + upTo(9)};
        Slots items;
        for (int tries = upTo(150); tries > 0; tries--) {
            const bool small = upTo(1);
            // The count serves as the item's number, so no two slots share one.
            const Slot slot{
                tries, {upTo(5), upTo(9)}, small ? 1 : 1 + upTo(1), small ? 1 : 1 + upTo(3), small && upTo(1)};
            if (IsFree(items, slot, page)) items.push_back(slot);
        }
        Arrange(items, page);
    }
}
