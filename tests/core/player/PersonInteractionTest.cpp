/*
 * These tests cover the walk to another person that ends in a dialog, a stall query or a trade
 * request. ZqBeginPersonInteraction checks the partner and either sends the request at once or
 * starts a run; later frames, through Play or a direct tick, follow the walk until it arrives or
 * is given up. One walk is pending at a time, and it shares the character with the walk to loot,
 * so starting either ends the other. People are addressed by pool index, but requests carry their
 * ids.
 */
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/world/KNpcSet.h"
#include "tests/core/player/PlayerTest.h"

using enum ZqPersonAction;

class WalkUp : public PlayerTest {
protected:
    static constexpr uint32_t kElder = 30001;

    // The elder stands dx pixels east of home. Forgetting the meeting leaves the wire empty, so a
    // test sees just its own requests.
    int MeetElder(int dx) {
        const int elder = rig.Meet({.id = kElder, .x = home.x + dx, .y = home.y, .row = 1, .kind = 3, .camp = 6});
        rig.Forget();
        return elder;
    }
    int DistanceTo(int other) const { return NpcSet.GetDistance(own.m_nPoolIndex, other); }
    // The goal's x is at byte 1 and its y at byte 5. At least one run must have been sent, since
    // this takes the last.
    MapPoint LastRun() const {
        const Bytes run = rig.Wire(Request::Run.id).back();
        return {Get<int>(run, 1), Get<int>(run, 5)};
    }
};

TEST_F(WalkUp, TheWalkToAPersonEndsInTheDialog) {
    const int elder = MeetElder(500);
    // Old targets and the assistant's own walk are set up first to show that a new walk clears
    // them.
    player.m_nSelectedNpc = own.m_nAttackTarget = elder;
    assistant.walking = true;
    ASSERT_TRUE(ZqBeginPersonInteraction(elder, TalkToNpc));
    EXPECT_FALSE(assistant.walking || player.m_nSelectedNpc || own.m_nAttackTarget);
    // The goal lies 248 - 16 - 32 = 200 pixels short of the elder, so the run is aimed 300 pixels
    // east.
    EXPECT_EQ(LastRun(), Beside(500 - (248 - 16 - 32)));

    ASSERT_GT(PlayUntil(Request::DialogNpc), 20);
    EXPECT_EQ(Get<uint32_t>(rig.wire.back(), 1), kElder);
    // The dialog opens as soon as she is within reach, at about 227 pixels, before the goal at
    // 200.
    EXPECT_NEAR(DistanceTo(elder), 227, 5);
    // The last run is aimed at her own position, which stops her there.
    EXPECT_EQ(LastRun(), own.GetMpsPos());
    EXPECT_EQ(Npc[elder].m_nDir, 16);  // to the west, where Ann stands
    EXPECT_FALSE(ZqPersonInteractionPending());
}

TEST_F(WalkUp, WhoIsWithinReachIsSpokenToAtOnce) {
    // 248 is the limit of reach and still counts as within it, so no run is sent.
    const int elder = MeetElder(248);
    ZqBeginPersonInteraction(elder, TalkToNpc);
    ASSERT_EQ(rig.wire.size(), 1u);
    EXPECT_EQ(rig.wire[0][0], Request::DialogNpc.id);
    EXPECT_EQ(player.m_nLastSelectedNpc, elder) << "whose portrait stands beside the question";
}

TEST_F(WalkUp, TheWalkToAStallEndsInItsQuery) {
    const int bob = MeetPlayer(kBob, "Bob", -300);
    Npc[bob].m_cStallOpen = true;
    ASSERT_TRUE(ZqBeginPersonInteraction(bob, ViewStall));
    ASSERT_GT(PlayUntil(Request::Extension), 0);
    EXPECT_EQ(Get<uint32_t>(rig.wire.back(), 4), kBob);
    // A stall has to be approached much closer than a dialog partner: 64 pixels instead of 248.
    EXPECT_LE(DistanceTo(bob), 64);
}

TEST_F(WalkUp, ATradeIsAskedForFromANeighbouringRegion) {
    const int bob = MeetPlayer(kBob, "Bob", 700);
    Npc[bob].SetMenuState(MenuState::TradeOpen);
    ASSERT_TRUE(ZqBeginPersonInteraction(bob, Trade));
    // At 700 pixels the request still goes out with no step taken.
    ASSERT_EQ(rig.wire.size(), 1u);
    EXPECT_EQ(std::tuple(rig.wire[0][0], Get<uint32_t>(rig.wire[0], 1)), std::tuple(Request::TradeApplyStart.id, kBob));
    EXPECT_EQ(rig.SystemMessages(), Lines{Line("MSG_TRADE_SEND_APPLY") + " - Bob"});
}

TEST_F(WalkUp, EachActionNeedsItsKindOfPartner) {
    const int elder = MeetElder(400), goblin = rig.Meet(), plain = MeetPlayer(kBob, "Bob", 400);
    const int keeper = MeetPlayer(kCid, "Cid", -400), trader = MeetPlayer(10004, "Dan", 450),
              hidden = MeetPlayer(10005, "Eve", 480);
    Npc[keeper].m_cStallOpen = true;
    Npc[trader].SetMenuState(MenuState::TradeOpen);
    // No frame is played in this test, so a hiding time of 1 does not run out.
    Npc[hidden].State(NormalState::Hidden).time = 1;

    const std::pair<int, std::string> rows[] = {
        // approach, talk, stall, trade
        {elder, "-y--"},  {goblin, "----"},           {plain, "y---"}, {keeper, "--y-"}, {trader, "y--y"},
        {hidden, "----"}, {own.m_nPoolIndex, "----"}, {0, "----"},     {499, "----"},    {500, "----"}};
    // Each string has one letter per action in the order of the loop below. Bob with neither stall
    // nor trade open can just be approached, and an open stall rules out even that. Her own index,
    // 0, an empty slot and 500 must be refused, not read as people.
    for (const auto& [target, expected] : rows) {
        std::string allowed;
        for (const auto action : {Approach, TalkToNpc, ViewStall, Trade})
            allowed += ZqBeginPersonInteraction(target, action) ? 'y' : '-';
        EXPECT_EQ(allowed, expected) << target;
    }
    // Her own open stall forbids even the talk that the table allowed.
    own.m_cStallOpen = true;
    EXPECT_FALSE(ZqBeginPersonInteraction(elder, TalkToNpc));
}

TEST_F(WalkUp, ABlockedGoalIsPassedAndWithoutAnyTheWalkEnds) {
    auto& land = rig.Plug<WalledPlace>(g_pPlace);
    const int elder = MeetElder(500);
    land.Block(home.x + 300, home.y);
    ZqBeginPersonInteraction(elder, TalkToNpc);
    // The offset of 185 and 77 keeps the distance: 185² + 77² = 40154, close to 200².
    EXPECT_EQ(LastRun(), Beside(500 - 185, -77));  // 200 pixels from the elder, turned by a sixteenth

    // The grid walls off the side she comes from, dx 290 to 514, and takes in the new goal at 315
    // as well. Within six frames the walk is given up and she stands.
    for (int dx = 290; dx <= 520; dx += 16)
        for (int dy = -220; dy <= 220; dy += 16) land.Block(home.x + dx, home.y + dy);
    Play(6);
    EXPECT_FALSE(ZqPersonInteractionPending());
    EXPECT_EQ(own.m_nActionState, NpcActionState::Stand);
}

TEST_F(WalkUp, AskingAgainDoesNotProlongTheWalk) {
    const int elder = MeetElder(500);
    ZqBeginPersonInteraction(elder, TalkToNpc);
    // Beginning counts as frame 1 and the loop adds 268, so the tick after the second request is
    // the 270th and ends the walk. Ticking directly leaves her where she is, so she cannot arrive
    // first.
    for (int frame = 2; frame < 270; frame++) ZqTickPersonInteraction();
    EXPECT_TRUE(ZqBeginPersonInteraction(elder, TalkToNpc));
    ZqTickPersonInteraction();
    EXPECT_FALSE(ZqPersonInteractionPending());
}

TEST_F(WalkUp, TheCharacterStopsWhenThePartnerIsGoneButNotForAnotherAction) {
    const int elder = MeetElder(500);
    ZqBeginPersonInteraction(elder, TalkToNpc);
    // Another action has taken over the character, so the walk ends but the run command must
    // survive.
    own.m_nObjectTarget = 1;
    ZqTickPersonInteraction();
    EXPECT_FALSE(ZqPersonInteractionPending());
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::Run);

    ZqBeginPersonInteraction(elder, TalkToNpc);
    rig.Receive(ServerSays::Gone(kElder));
    // A different person now has the elder's pool slot. The index alone would still match, so the
    // walk has to compare ids as well.
    ASSERT_EQ(rig.Meet({.id = kElder + 1, .row = 1, .kind = 3, .camp = 6}), elder);
    ZqTickPersonInteraction();
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::Stand);
    EXPECT_TRUE(rig.Wire(Request::DialogNpc.id).empty());
}

TEST_F(WalkUp, WalksToLootAndToPeopleEndEachOtherAndDeathEndsBoth) {
    const int elder = MeetElder(500), loot = Drop(ObjKind::Item, Beside(-300));
    ZqBeginManualPickupObject(loot, 0);
    ZqBeginPersonInteraction(elder, TalkToNpc);
    EXPECT_FALSE(ZqManualPickupActive());

    // Clearing with the elder as the one to keep does not end the walk to him.
    ZqClearLocalInteraction(elder);
    EXPECT_TRUE(ZqPersonInteractionPending());
    ZqBeginManualPickupObject(loot, 0);
    EXPECT_FALSE(ZqPersonInteractionPending());

    ZqBeginPersonInteraction(elder, TalkToNpc);
    rig.Receive(ServerSays::Death(kAnn));
    Play(1);
    EXPECT_FALSE(ZqPersonInteractionPending());
}
