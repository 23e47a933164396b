/*
 * These tests cover picking things up, by hand and by the assistant. A manual walk sends its
 * request on arrival; an automatic one stops within reach and waits to be committed. Both are
 * followed frame by frame and dropped when the object, the map or the character no longer permits
 * them. The direct calls on the player then check where an item goes, how full bags and repeated
 * attempts are counted, and what each kind of object does when used.
 */
#include "base/text/DamagedTexts.h"
#include "core/item/KItemList.h"
#include "core/player/Errand.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/world/KSubWorld.h"
#include "tests/core/player/PlayerTest.h"

class Pickups : public PlayerTest {
protected:
    // The object's id guards against a reused slot: a caller holds the index, and the id says
    // whether it is still the same thing.
    static int Id(int object) { return Object_[object].m_dwId; }
    size_t Requests() const { return rig.Wire(Request::PickUp.id).size(); }
    // Automatic play needs both the character's flag and the assistant's.
    void PlayAutomatically() { own.m_bAutoPlay = assistant.on = true; }
};

TEST_F(Pickups, TheWalkToLootEndsInItsRequest) {
    // With the first place of the bag taken, the request has to carry a position that was really
    // searched for.
    Give({}, {pos_equiproom, 0, 0});
    const int sword = Drop(ObjKind::Item, Beside(300, 100), 1, 3);
    const ItemPos room = player.m_ItemList.SearchPosition(1, 3).value();
    ASSERT_TRUE(ZqBeginManualPickupObject(sword, Id(sword)));
    EXPECT_EQ(ZqPendingManualPickupObject(), sword);
    EXPECT_EQ(Get<int>(rig.Wire(Request::Run.id).at(0), 1), home.x + 300);

    const int frames = PlayUntil(Request::PickUp);
    ASSERT_GT(frames, 20);
    // Runs are repeated at most once in five frames, plus the first: 41 frames allow 41 / 5 + 1 =
    // 9.
    EXPECT_LE(rig.Wire(Request::Run.id).size(), frames / 5 + 1u);
    // The row goes before the column, then the object's id from byte 4.
    EXPECT_EQ(rig.wire.back(), BytesOf(Message(Request::PickUp)
                                           .Put<uint8_t>(1, room.y)
                                           .Put<uint8_t>(2, room.x)
                                           .Put<uint8_t>(3, 3)
                                           .Put(4, Id(sword))));
    EXPECT_FALSE(ZqManualPickupActive());
}

TEST_F(Pickups, WithinReachNoStepIsTaken) {
    // Reach is compared as a squared distance. 62² + 11² = 3965 is within it and 63² = 3969 is
    // not, so the second coin makes her walk.
    ZqBeginManualPickupObject(Drop(ObjKind::Money, Beside(62, 11)), 0);  // 3965
    EXPECT_EQ(rig.wire.size(), 1u);
    EXPECT_EQ(Requests(), 1u);

    player.m_bRun = false;
    ZqBeginManualPickupObject(Drop(ObjKind::Money, Beside(63)), 0);  // 3969
    EXPECT_EQ(rig.wire.back()[0], Request::Walk.id);
}

TEST_F(Pickups, WhoPicksUpInPassingGoesOnToTheLastGoal) {
    const int coins = Drop(ObjKind::Money, Beside(10));
    GoTo(Beside(300), true);
    // The second goal is still waiting when the pickup comes. Being within reach, the pickup needs
    // no walk and must not replace that goal, so she turns west afterwards.
    GoTo(Beside(-300), true);  // which waits to be told
    ASSERT_TRUE(ZqBeginManualPickupObject(coins, 0));
    EXPECT_EQ(Requests(), 1u);
    Play(8);
    EXPECT_LT(own.GetMpsPos().x, home.x);
    EXPECT_EQ(Get<int>(rig.Wire(Request::Run.id).back(), 1), home.x - 300);
}

TEST_F(Pickups, TheButtonTakesTheNearestLootInSight) {
    // The box is nearest but is not loot, and 121 pixels is one too far.
    Drop(ObjKind::Box, Beside(5));
    Drop(ObjKind::Item, Beside(121));
    EXPECT_FALSE(ZqBeginManualPickup());

    const int first = Drop(ObjKind::Item, Beside(-120)), second = Drop(ObjKind::Money, Beside(0, 120));
    EXPECT_TRUE(ZqBeginManualPickup());
    // Both lie exactly 120 pixels away, and the tie goes to the higher object index.
    EXPECT_EQ(ZqPendingManualPickupObject(), std::max(first, second));
}

TEST_F(Pickups, AWalkEndsWhenItsReasonIsGone) {
    // Each event takes away one reason for the walk, and a single tick must notice it.
    const std::function<void(int)> events[] = {
        [](int object) { Object_[object].Remove(false); },
        [](int object) { Object_[object].m_dwId++; },  // another has its slot
        [](int) { SubWorld.m_nMapId++; },
        [&](int) { own.m_nCurLife = 0; },
        [&](int) { own.State(NormalState::RandomMove).time = 9; },
        [&](int) { player.m_MenuState.SetState(MenuState::Trading); },
        [&](int) { own.m_cStallOpen = true; },
    };
    for (const auto& happen : events) {
        const int object = Drop(ObjKind::Item, Beside(300));
        ASSERT_TRUE(ZqBeginManualPickupObject(object, 0));
        happen(object);
        ZqTickManualPickup();
        EXPECT_EQ(own.m_nCmdKind, NPCCMD::None) << &happen - events;

        // The character is restored before the last check, which shows that the walk has ended and
        // was not merely on hold. The changed map number can stay, as the next walk begins on the
        // new map.
        own.m_nCurLife = 500;
        own.ClearNormalState();
        own.m_cStallOpen = false;
        player.m_MenuState.Release();
        EXPECT_FALSE(ZqManualPickupActive()) << &happen - events;
    }
}

TEST_F(Pickups, WhatCannotBeReachedIsGivenUpAfterFifteenSeconds) {
    ZqBeginManualPickupObject(Drop(ObjKind::Item, Beside(300)), 0);
    // Fifteen seconds are 270 frames at 18 a second. Beginning is the first and the loop adds 268,
    // so one more tick is needed.
    for (int frame = 2; frame < 270; frame++) ZqTickManualPickup();
    EXPECT_TRUE(ZqManualPickupActive());
    ZqTickManualPickup();
    EXPECT_FALSE(ZqManualPickupActive());
}

TEST_F(Pickups, AnAutomaticOneWaitsWithinReachUntilItIsCommitted) {
    const int coins = Drop(ObjKind::Money, Beside(200));
    ASSERT_TRUE(ZqBeginAutoPickupObject(coins, Id(coins)));
    // Beginning again for the same object succeeds without a second run request, so a caller may
    // repeat it freely. Committing is refused until she is within reach.
    EXPECT_TRUE(ZqBeginAutoPickupObject(coins, Id(coins)));
    EXPECT_EQ(rig.wire.size(), 1u);
    EXPECT_FALSE(ZqCommitAutoPickupObject(coins, Id(coins)));

    // Forty frames bring her within reach, where she stands and sends nothing until the commit.
    // The commit sends the request and clears the pending object.
    Play(40);
    EXPECT_EQ(Requests(), 0u);
    EXPECT_EQ(own.m_nActionState, NpcActionState::Stand);
    EXPECT_LT(own.GetMpsPos().x, home.x + 160);  // it has stopped, not walked on to the money
    EXPECT_TRUE(ZqCommitAutoPickupObject(coins, Id(coins)));
    EXPECT_EQ(Requests(), 1u);
    EXPECT_EQ(ZqPendingAutoPickupObject(), 0);
}

TEST_F(Pickups, TheAssistantGivesWayToThePlayerAndToOwners) {
    const int mine = Drop(ObjKind::Item, Beside(200)), theirs = Drop(ObjKind::Item, Beside(-200));
    // Another's loot is closed to the assistant but not to a manual pickup. The assistant must
    // also give the right id, whereas manual calls pass 0.
    Object_[theirs].m_dwOwnerId = kBob;
    EXPECT_FALSE(ZqBeginAutoPickupObject(theirs, Id(theirs)));
    EXPECT_FALSE(ZqBeginAutoPickupObject(mine, 0));

    ASSERT_TRUE(ZqBeginManualPickupObject(theirs, 0));
    EXPECT_FALSE(ZqBeginAutoPickupObject(mine, Id(mine)));
    // Cancelling the automatic pickup must leave the player's own walk alone.
    ZqCancelAutoPickup(true);
    EXPECT_TRUE(ZqManualPickupActive());
}

TEST_F(Pickups, CancellingStopsTheCharacterUnlessAPathDrivesIt) {
    const int object = Drop(ObjKind::Item, Beside(300));
    for (const bool onPath : {true, false}) {
        ZqBeginAutoPickupObject(object, Id(object));
        // While the assistant is walking a path, the run belongs to that path, so cancelling the
        // pickup must not stop it.
        assistant.walking = onPath;
        ZqCancelAutoPickup(true);
        EXPECT_EQ(own.m_nCmdKind, onPath ? NPCCMD::Run : NPCCMD::Stand);
    }
}

TEST_F(Pickups, AFullBagRefusesAndTheThirtiethTimeAutomaticPlayGivesUp) {
    FillBag();
    const int object = Drop(ObjKind::Item, Beside(10));
    // Automatic play is still off, so this refusal gives a message but does not count towards the
    // thirty.
    player.PickUpItem(object, own.m_nPoolIndex);
    EXPECT_FALSE(Object_[object].m_bProtected);

    PlayAutomatically();
    // These are 29 counted failures; with the first refusal they make 30 messages, and the bag is
    // not yet marked as full.
    for (int failure = 1; failure < 30; failure++) player.PickUpItem(object, own.m_nPoolIndex);
    EXPECT_EQ(rig.SystemMessages(), Lines(30, Encoded(DamagedTexts::kPickupBagFull)));
    EXPECT_FALSE(player.m_bBagFull);

    rig.Forget();
    // This is the thirtieth failure. It gives the object up and reserves it for Ann for 10800
    // frames, ten minutes at 18 a second, so that automatic play does not return to it.
    player.PickUpObj(object);
    EXPECT_EQ(rig.SystemMessages(),
              (Lines{Encoded(DamagedTexts::kObjectLeavesItems), Encoded(DamagedTexts::kObjectBagFull)}));
    player.ApplyRoomInfo(-1);  // says nothing
    EXPECT_TRUE(player.m_bBagFull);
    EXPECT_EQ(std::tuple(Object_[object].m_dwOwnerId, Object_[object].m_nProtectFrames), std::tuple(kAnn, 10800));
    EXPECT_EQ(Requests(), 0u);
}

TEST_F(Pickups, ThePartnerBagTakesWhatTheBagCannot) {
    // The sizes have to be in place before the task value arrives; its 1 then selects the Level1
    // line, as Level0 has no room at all.
    rig.folder.AddLoose("settings/partner/partner_bag.ini", "[Level]\nLevel0=0,0\nLevel1=2,3\n");
    FillBag();
    rig.Receive(Message(Answer::TaskValue).Put(1, 2348).Put(5, 1));
    Play(1);
    player.PickUpItem(Drop(ObjKind::Item, Beside(10)), own.m_nPoolIndex);
    ASSERT_EQ(rig.sent.size(), 1u);
    // Byte 5 of the request names the room the item is meant for.
    EXPECT_EQ(rig.sent[0][5], pos_partnerroom);

    rig.Forget();
    // Six by ten fits neither bag, so a message takes the place of a request.
    player.PickUpItem(Drop(ObjKind::Item, Beside(10), 6, 10), own.m_nPoolIndex);
    EXPECT_EQ(rig.SystemMessages(), Lines{Encoded(DamagedTexts::kPickupBothFull)});
}

TEST_F(Pickups, AutomaticPlayStopsAskingAtItsLimit) {
    PlayAutomatically();
    player.m_AutoPlay.pickupAttemptLimit = 3;
    const int object = Drop(ObjKind::Item, Beside(10));
    // With a limit of 3, six of the seven attempts are sent and one is refused with a message. The
    // counter ends at 0, so counting starts afresh and the object is not barred for good.
    for (int attempt = 1; attempt <= 7; attempt++) player.PickUpItem(object, own.m_nPoolIndex);
    EXPECT_EQ(Requests(), 6u);
    EXPECT_EQ(rig.SystemMessages(), Lines{Encoded(DamagedTexts::kPickupTooOften)});
    EXPECT_EQ(player.m_AutoPlay.pickupAttempts, 0);
}

TEST_F(Pickups, EachKindOfObjectIsUsedInItsOwnWay) {
    const struct {
        ObjKind kind;
        int request;  // 0: none
        bool targetStays;
    } rows[] = {
        {ObjKind::Box, Request::ObjectClick.id, false},
        {ObjKind::Prop, Request::ObjectClick.id, false},
        {ObjKind::Item, Request::PickUp.id, false},
        {ObjKind::Money, Request::PickUp.id, false},
        {ObjKind::Door, 0, false},
        {ObjKind::MapObj, 0, true},
    };
    for (const auto& row : rows) {
        // Both the target and the selection are set, to see which of them survives. The selection
        // is cleared for every kind, but a MapObj keeps the target; a door sends nothing and still
        // loses it.
        const int object = own.m_nObjectTarget = player.m_nSelectedObject = Drop(row.kind, Beside(10));
        rig.Forget();
        player.CheckObject(object);
        EXPECT_EQ(rig.wire.empty() ? 0 : rig.wire[0][0], row.request) << &row - rows;
        EXPECT_EQ(own.m_nObjectTarget != 0, row.targetStays) << &row - rows;
        EXPECT_EQ(player.m_nSelectedObject, 0);
    }
}
