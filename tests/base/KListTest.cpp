/*
 * Links nodes and slots into chains and compares the order in which they are walked. KList threads
 * through nodes that the caller owns, so a node can be in one list at a time; KLinkArray chains
 * slot numbers instead.
 */
#include "base/common/KLinkArray.h"
#include "base/common/KList.h"

#include <gtest/gtest.h>
#include <vector>

struct Numbered : KNode {
    explicit Numbered(int number) : number(number) {}
    int number;
};

static std::vector<int> Walk(const KList& list) {
    std::vector<int> numbers;
    for (KNode* node = list.GetHead(); node; node = node->GetNext())
        numbers.push_back(static_cast<Numbered*>(node)->number);
    return numbers;
}

TEST(KList, NodesMoveAndLeave) {
    Numbered one(1), two(2), three(3);
    KList list, other;
    EXPECT_TRUE(list.IsEmpty());
    list.AddTail(&two);
    list.AddTail(&three);
    list.AddHead(&one);
    EXPECT_EQ(Walk(list), (std::vector{1, 2, 3}));
    EXPECT_EQ(three.GetPrev(), &two);
    EXPECT_EQ(one.GetPrev(), nullptr);
    // Adding a node again moves it instead of linking it twice; here both are at their ends
    // already, so the order stays.
    list.AddTail(&three);
    list.AddHead(&one);
    EXPECT_EQ(Walk(list), (std::vector{1, 2, 3}));

    other.AddTail(&two);
    EXPECT_EQ(Walk(list), (std::vector{1, 3}));
    {
        // The node lives in this block only and must unlink itself when it goes, or the list would
        // point at a dead object.
        Numbered brief(4);
        other.AddTail(&brief);
    }
    EXPECT_EQ(Walk(other), std::vector{2});
    EXPECT_EQ(other.GetTail(), &two);
    two.Remove();
    EXPECT_EQ(two.GetNext(), nullptr);
    EXPECT_EQ(other.GetNodeCount(), 0);
}

TEST(KLinkArray, ChainsSlots) {
    KLinkArray links;
    const auto walk = [&] {
        std::vector<int> slots;
        // Slot 0 marks the end of the chain, so it can never hold an entry.
        for (int i = links.GetFirst(); i; i = links.GetNext(i)) slots.push_back(i);
        return slots;
    };
    links.Init(10);
    // Init(10) allows the slots 1 to 9. The second 5 changes nothing, and 0, 10 and -1 are
    // ignored. New slots go to the front.
    for (const int slot : {3, 5, 9, 5, 0, 10, -1}) links.Insert(slot);
    EXPECT_EQ(walk(), (std::vector{9, 5, 3}));
    for (const int slot : {5, 5, 0, 10}) links.Remove(slot);
    EXPECT_EQ(walk(), (std::vector{9, 3}));
    EXPECT_EQ(links.GetCount(), 2);
    links.Remove(9);
    links.Remove(3);
    links.Insert(7);
    EXPECT_EQ(walk(), std::vector{7});
}
