/*
 * Checks which carried items a quick use slot counts, what a tap on it uses, and that a touch on
 * the bar does not reach the ground. A test gives items through the server, pins one with
 * ApplyCreateItemRef and reads the slot's texts from the stage; pin index 1 is the slot whose
 * nodes end in _2. Changes to the server's bag are sent with Say and need a Pass before the slot
 * is read.
 */
#include "core/npc/KNpc.h"
#include "game/windows/WindowRegistry.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/item/KuiItemImmediaBoxVN.h"

using QuickUseBar = ItemWindowTest;

TEST_F(QuickUseBar, ASlotCountsAllCarriedOfItsNameAndUsesTheFirst) {
    const int second = Give(kPotions, {1, 0}, 30),
              first = Give(kPotions, {0, 0}, 1);  // the list begins with the newest
    Give(kPotions, {0, 0}, 50, ItemPlace::PartnerBag);
    Give(kManaPotions, {2, 0}, 9);
    // The slot stands for a kind of item, not one stack: 30 + 1 = 31, without the partner bag's 50
    // or the mana potions. The later tap spends first, although second was pinned.
    ClientPlayer().ApplyCreateItemRef(second, 1);
    EXPECT_EQ(stage.textOf("stack_2"), "31");

    OwnNpc()->m_cStallOpen = true;
    Tap(stage.find("color_2")->parent());
    EXPECT_TRUE(rig.Wire(practice::GameRequest::UseItem.id).empty());
    OwnNpc()->m_cStallOpen = false;
    // Read before the tap, which uses up the only potion of first.
    const uint32_t firstId = Item[first].m_ID;
    Tap(stage.find("color_2")->parent());
    Pass();
    EXPECT_FALSE(server.bag.Find(firstId));
    EXPECT_EQ(stage.textOf("stack_2"), "30");

    server.Say(server.bag.SetAmount(Item[second].m_ID, 12));
    Pass(100ms);
    EXPECT_EQ(stage.textOf("stack_2"), "12");
    server.Say(server.bag.Take(Item[second].m_ID));
    Pass(100ms);
    EXPECT_FALSE(stage.find("color_2"));
    EXPECT_EQ(server.Differences(), "");
}

TEST_F(QuickUseBar, ASlotFollowsTheQuickUseRoom) {
    ClientPlayer().ApplyCreateItemRef(Give(kPotions, {0, 0}, 30), 1);
    const uint32_t quick = Item[Give(kPotions, {0, 0}, 5, ItemPlace::QuickBar)].m_ID;
    EXPECT_EQ(stage.textOf("stack_2"), "35");
    server.Say(server.bag.SetAmount(quick, 4));
    Pass(100ms);
    EXPECT_EQ(stage.textOf("stack_2"), "34");
    server.Say(server.bag.Take(quick));
    Pass(100ms);
    EXPECT_EQ(stage.textOf("stack_2"), "30");
}

TEST_F(QuickUseBar, KnowsTheKindsInTheQuickUseRoomUntilTheConnectionIsLost) {
    Give(kManaPotions, {8, 0}, 1, ItemPlace::QuickBar);
    EXPECT_TRUE(world.windows().CheckImmediacyBox(ItemGenre::Medicine, 1, 0));
    EXPECT_FALSE(world.windows().CheckImmediacyBox(ItemGenre::Medicine, 0, 0));
    // The mana potion is not taken away, so clearing alone has to turn the answer to false.
    world.windows().ClearQuickUseBar();
    EXPECT_FALSE(world.windows().CheckImmediacyBox(ItemGenre::Medicine, 1, 0));
}

TEST_F(QuickUseBar, ATouchOnItDoesNotWalk) {
    const auto& bar = dynamic_cast<GameWindow&>(*world.windows().Find(WorldWindowTag::QuickUseBar));
    const Vec2 onBar = bar.frame().position();
    const auto walksAfterTap = [&](Vec2 point) {
        rig.Forget();
        rig.Tap(point);
        rig.Frames(10);
        return rig.Wire(practice::GameRequest::Run.id).size() + rig.Wire(practice::GameRequest::Walk.id).size() > 0;
    };
    EXPECT_FALSE(walksAfterTap(onBar));
    // The counter-check: without it, the line above would also pass if taps reached nothing.
    EXPECT_TRUE(walksAfterTap(onBar - Vec2{300, 0}));
}
