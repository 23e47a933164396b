/*
 * Joins several server messages into one payload, hands it to the rig in a single call and then
 * reads the result from the global items and the own character.
 */
#include "sample/server/game/Bag.h"
#include "tests/core/bag/BagTest.h"

using namespace ServerSays;
using practice::Bag;

/// What one payload says acts in its order: figures find what stands before them, and count for it.
struct PayloadOrder : BagTest {
    void Receive(const std::vector<Message>& messages) {
        CoreRig::Bytes payload;
        for (const std::span<const uint8_t> message : messages)
            payload.insert(payload.end(), message.begin(), message.end());
        rig.Receive(payload);
    }
};

TEST_F(PayloadOrder, ItemsAndTheirFigures) {
    const Message potions = Bag::Describe({7, kPotions, 5}), nine = Message(Answer::StackCount).Put(1, 7).Put(5, 9);
    Receive({potions, nine});
    EXPECT_EQ(Item[list.SearchID(7)].m_StackCount, 9);
    // The same two messages turned round: the full description now comes last, so its 5 replaces
    // the 9.
    Receive({nine, potions});
    EXPECT_EQ(Item[list.SearchID(7)].m_StackCount, 5);

    const Message sword = Bag::Describe({8, kOneSword, 30, {ItemPlace::Bag, 0, 3}});
    Receive({sword, Message(Answer::Durability).Put(1, 8).Put(9, 12)});
    EXPECT_EQ(Item[list.SearchID(8)].m_Durability, 12);
}

TEST_F(PayloadOrder, TheOwnCharacterAndItsFigures) {
    Message figures(Answer::CurrentAttributes, 40);
    figures.Put<uint8_t>(3, 1).Put(4, 900).Put(16, 900).Put(32, 14);
    // The character comes first, so the figures find it: offset 4 is read back as the most life,
    // 16 as the present life and 32 as the run speed.
    Receive({OwnFigures({}), figures});
    EXPECT_EQ(own.m_nCurLifeMax, 900);
    EXPECT_EQ(own.m_nCurLife, 900);
    EXPECT_EQ(own.m_nCurRunSpeed, 14);
}
