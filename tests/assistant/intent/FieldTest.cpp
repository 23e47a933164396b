#include "assistant/intent/ZqAutoMoveRules.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "assistant/snapshot/PickupObservation.h"
#include "core/item/ClientItemMove.h"
#include "core/player/Pickup.h"
#include "core/protocol/ServerFeedback.h"
#include "net/BridgePort.h"
#include "sample/server/game/Bag.h"
#include "tests/assistant/intent/IntentRig.h"

using namespace AutoReason;
using practice::Get;

static KAutoIntent MoveTo(MapPoint point, uint32_t reason = 0) {
    return {.type = Type::MoveTo, .reason_code = reason, .map_id = 1, .x = point.x, .y = point.y};
}

// --- What all intents share ------------------------------------------------------------------------------------------

using Intents = IntentRig;

TEST_F(Intents, OnlyOneAnswerToTheNewestSnapshotCounts) {
    const KAutoSnapshot old = Look();
    const KAutoIntent stop{
        .type = Type::StopSession, .snapshot_seq = old.snapshot_seq, .session_epoch = 7, .map_epoch = 1};
    Look();
    EXPECT_FALSE(executor.Execute(stop, snapshot).stopSession);
    EXPECT_EQ(executor.Execute(stop, old).result, Stale);
    EXPECT_EQ(Reply({.type = Type{29}}), InvalidRequest);
    EXPECT_EQ(Reply({.type = Type::StopSession}), RetryLater);

    connected = false;
    EXPECT_EQ(Do({.type = Type::UnsafeAction}), WrongInterfaceState);
    EXPECT_EQ(Do({.type = Type::Revive}), NotReady);
    KAutoIntent fresh = stop;
    fresh.snapshot_seq = Look().snapshot_seq;
    EXPECT_TRUE(executor.Execute(fresh, snapshot).stopSession);
}

TEST_F(Intents, MalformedOnesSendNothing) {
    const std::pair<KAutoIntent, KAutoActionResult> rows[] = {
        {{.type = Type::None}, InvalidRequest},
        {{.type = Type::SetPkMode, .desired_state = 3}, InvalidRequest},
        {{.type = Type::SetRide, .desired_state = -1}, InvalidRequest},
        {{.type = Type::SetRide, .desired_state = 1}, ItemUnavailable},
        {{.type = Type::SetRide}, AlreadySatisfied},
        {{.type = Type::Revive}, AlreadySatisfied},
        {{.type = Type::MoveTo, .map_id = 2, .x = 9, .y = 9}, InvalidRequest},
        {MoveTo({0, 9}), InvalidRequest},
        {MoveTo({INT32_MAX, INT32_MAX}), OutOfRange},
        {MoveTo({INT32_MAX, INT32_MAX}, kLongWalk), OutOfRange},
        {MoveTo({9, 9}), InvalidRequest},  // not on the map
        {MoveTo(Beside(64)), AlreadySatisfied},
        {{.type = Type::AttackTarget, .target_token = 0x101}, TargetNotFound},
        {{.type = Type::PickUp, .target_token = 0x201}, TargetNotFound},
        {{.type = Type::TalkToNpc, .target_token = UINT32_MAX}, TargetNotFound},
        {{.type = Type::CastSelfSkill, .skill_id = kBlessing}, SkillUnavailable},  // the settings do not name it
        {{.type = Type::UseMedicine, .item_kind = 5}, ItemUnavailable},
        {{.type = Type::UseInventoryItem, .target_token = 0x601}, ItemUnavailable},
        {{.type = Type::CreateTeam}, Stale},
        {{.type = Type::TeamFlag, .context_epoch = 1, .desired_state = 2}, InvalidRequest},
        {{.type = Type::TeamFlag, .context_epoch = 1, .desired_state = -1}, AlreadySatisfied},
        {{.type = Type::ReplyTeamInvite, .context_epoch = 1}, TargetNotFound},
        {{.type = Type::SelectDialogOption, .context_epoch = 1}, WrongInterfaceState},
        {{.type = Type::BuyGoods, .item_kind = 1, .amount = 1}, InvalidRequest},
        {{.type = Type::BuyGoods, .item_kind = 4, .amount = 1}, DisabledBySettings},
        {{.type = Type::BuyNamedItem, .amount = 1, .item_name = "sword"}, InvalidRequest},
        {{.type = Type::SellItem, .context_epoch = 1}, WrongInterfaceState},
        {{.type = Type::DepositMoney, .context_epoch = 1, .amount = 5}, WrongInterfaceState},
        {{.type = Type::CloseShop}, AlreadySatisfied},
    };
    for (const auto& [intent, result] : rows) {
        EXPECT_EQ(Do(intent), result) << int(intent.type);
        EXPECT_EQ(Ended(), Only(intent.type, result));
    }
    EXPECT_TRUE(sent.empty());
}

TEST_F(Intents, TheDeadMayOnlyReviveAndTheChannelSettles) {
    ASSERT_EQ(Do(MoveTo(Beside(-200))), Succeeded);
    own.m_nActionState = NpcActionState::Death;
    EXPECT_EQ(Ended(), Only(Type::MoveTo, CharacterDead));
    EXPECT_EQ(Do(MoveTo(Beside(-200))), CharacterDead);

    EXPECT_EQ(Do({.type = Type::Revive}), Succeeded);
    EXPECT_EQ(Do({.type = Type::Revive}, 56), Busy);
    EXPECT_EQ(Sent(Request::Revive), 1u);
    own.m_nActionState = NpcActionState::Stand;
    EXPECT_EQ(Do({.type = Type::Revive}, 943), RetryLater);
    EXPECT_EQ(Do({.type = Type::Revive}, 1), AlreadySatisfied);
}

TEST_F(Intents, PkModeAndRidingEndWhenTheyShowOrTimeOutAcrossTheClocksWrap) {
    Own(kHorse, {pos_equip, static_cast<int>(EquipPart::Horse)});
    own.m_bRideHorse = false;
    ASSERT_EQ(Do({.type = Type::SetRide, .desired_state = 1}), Succeeded);
    EXPECT_EQ(Ended(), Only(Type::SetRide, Succeeded));

    executor.Reset();
    now = UINT32_MAX - 2000;
    ASSERT_EQ(Do({.type = Type::SetPkMode, .desired_state = 2}), Succeeded);
    EXPECT_EQ(Ended(500), Endings{});
    EXPECT_EQ(Ended(2499), Endings{});
    EXPECT_EQ(Ended(1), Only(Type::SetPkMode, TimedOut));

    ASSERT_EQ(Do({.type = Type::SetPkMode, .desired_state = 2}), Succeeded);
    Receive(Message(Answer::PkNormalFlag).Put<uint8_t>(1, 2));
    EXPECT_EQ(Ended(), Only(Type::SetPkMode, Succeeded));
}

TEST_F(Intents, LeavingTheWorldTellsOfEachActionAndAResetOfNone) {
    const auto begin = [&] {
        Do(MoveTo(Beside(-200), kLongWalk));
        Do({.type = Type::SetPkMode, .desired_state = 1});
        ASSERT_TRUE(g_fp.active);
    };
    begin();
    executor.OnWorldLeave(now);
    EXPECT_EQ(Ended(), Endings({{Type::SetPkMode, Cancelled}, {Type::MoveTo, Cancelled}}));
    EXPECT_FALSE(g_fp.active);

    begin();
    executor.Reset();
    EXPECT_EQ(Ended(), Endings{});
    EXPECT_FALSE(g_fp.active);
}

// --- Moving ----------------------------------------------------------------------------------------------------------

TEST(MoveRules, WhatANewIntentDoesToAMovement) {
    using enum ZqAutoMoveRules::Order;
    const struct {
        uint32_t pending;
        Type type;
        uint32_t reason;
        bool elsewhere;
        ZqAutoMoveRules::Order order;
    } rows[] = {
        {302, Type::AttackTarget, 0, false, Wait},      {504, Type::CastSelfSkill, 0, false, Release},
        {800, Type::AttackTarget, 0, false, Unrelated}, {504, Type::PickUp, 0, false, Release},
        {503, Type::TalkToNpc, 0, false, Unrelated},    {306, Type::MoveTo, 307, false, Release},
        {504, Type::MoveTo, 307, false, Unrelated},     {501, Type::MoveTo, 308, false, Release},
        {504, Type::MoveTo, 504, true, Unrelated},      {504, Type::MoveTo, 1, false, Release},
        {302, Type::MoveTo, 302, false, Unrelated},     {302, Type::MoveTo, 302, true, Release},
        {302, Type::MoveTo, 303, false, Release},       {502, Type::MoveTo, 306, false, Release},
        {305, Type::MoveTo, 501, false, Release},       {501, Type::MoveTo, 502, true, Unrelated},
        {503, Type::MoveTo, 899, false, Release},       {800, Type::MoveTo, 801, true, Unrelated},
    };
    for (const auto& r : rows)
        EXPECT_EQ(ZqAutoMoveRules::BeforeAction(r.pending, r.type, r.reason, r.elsewhere), r.order)
            << r.pending << " " << r.reason;
}

using Moves = IntentRig;

TEST_F(Moves, EachKindArrives) {
    const std::pair<uint32_t, MapPoint> rows[] = {
        {kRouteStep, At(8, 22)}, {0, At(15, 16)}, {kLongWalk, At(8, 16)}, {kRetreat, At(4, 16)}};
    for (const auto& [reason, point] : rows) {
        heard.clear();
        Play(20);
        ASSERT_EQ(Do(MoveTo(point, reason)), Succeeded) << reason;
        EXPECT_EQ(PlayOut(PendingChannel::Movement), Only(Type::MoveTo, Succeeded)) << reason;
        EXPECT_LE(Distance(Here(), point), ZqAutoMoveRules::Reach(reason));
        EXPECT_TRUE(heard.contains(AutoEventType::MoveArrived));
    }
}

TEST_F(Moves, AStraightLineThatEndsAtTheWallIsRefusedUnlessItIsNearlyWhole) {
    // The wall begins 120 pixels to the right.
    EXPECT_EQ(Do(MoveTo(Beside(150), kRouteStep)), OutOfRange);
    EXPECT_EQ(Do(MoveTo(Beside(140), kRetreat)), OutOfRange);
    EXPECT_EQ(Do(MoveTo(At(3, 28), kChaseStraight)), OutOfRange);
    EXPECT_TRUE(sent.empty());
    EXPECT_EQ(Do(MoveTo(Beside(140), kRouteStep)), Succeeded);
    EXPECT_EQ(RunRequests(), std::vector{Beside(112)});
    EXPECT_EQ(Do(MoveTo(Beside(-140), kRouteStep)), RetryLater);  // the server was asked just now
}

TEST_F(Moves, ProgressPutsTheDeadlineOff) {
    Do(MoveTo(Beside(-400), kRouteStep));
    PutAt(Beside(-32));
    EXPECT_EQ(Ended(4000), Endings{});
    PutAt(Beside(-63));
    EXPECT_EQ(Ended(4999), Endings{});
    EXPECT_EQ(Ended(1), Only(Type::MoveTo, TimedOut));
    EXPECT_TRUE(heard.contains(AutoEventType::MoveTimedOut));
}

TEST_F(Moves, TheServersWordEndsOnlyAPlainRouteStep) {
    for (const uint32_t reason : {kRouteStep, kRouteStep + 1}) {
        PutAt(home);
        player.m_nFramesSinceMove = KPlayer::kMovePause;
        ASSERT_EQ(Do(MoveTo(Beside(-80), reason)), Succeeded);
        PutAt(Beside(-68));
        EXPECT_EQ(Ended(), Endings{});
        ZqAutoServerFeedback::Position(kOwnId, home.x - 75, home.y, home.x - 68, home.y, 0);
        EXPECT_EQ(Ended().size(), reason == kRouteStep);
    }
}

TEST_F(Moves, AStopEndsARouteStepOnTheSpot) {
    EXPECT_EQ(Do(MoveTo(home, kStopRoute)), AlreadySatisfied);
    Do(MoveTo(Beside(-400), kRouteStep));
    EXPECT_EQ(Do(MoveTo(Beside(9), kStopRoute)), InvalidRequest);
    EXPECT_EQ(Do(MoveTo(home, kStopRoute)), Succeeded);
    EXPECT_EQ(Ended(), Endings({{Type::MoveTo, AlreadySatisfied}, {Type::MoveTo, Succeeded}}));
    EXPECT_EQ(RunRequests().back(), home);
    Play(5);
    EXPECT_EQ(Here(), home);
}

TEST_F(Moves, AStopEndsASearchedWayToo) {
    for (const uint32_t reason : {kRouteSearch, kChase, kLongWalk}) {
        ASSERT_EQ(Do(MoveTo(Beside(-400), reason)), Succeeded) << reason;
        Play(4);
        EXPECT_EQ(Do(MoveTo(Here(), kStopRouteOrChase)), Succeeded) << reason;
        const MapPoint stopped = Here();
        Play(20);
        EXPECT_EQ(Here(), stopped) << reason;
    }
    Do(MoveTo(Beside(-400), kRouteSearch));
    EXPECT_EQ(Do(MoveTo(At(8, 26), kLongWalk)), Succeeded);
}

TEST_F(Moves, ALongWalkFailsWhenItIsStuckAndGivesWayToThePlayers) {
    Do(MoveTo(At(8, 26), kLongWalk));
    PlayStuck(40);
    EXPECT_EQ(Ended(), Only(Type::MoveTo, OutOfRange));

    Do(MoveTo(At(8, 26), kLongWalk));
    ZqMinimapPath::Start(At(2, 16));
    EXPECT_EQ(Ended(), Only(Type::MoveTo, Superseded));
    EXPECT_EQ(Do(MoveTo(At(8, 26), kLongWalk)), RetryLater);
}

TEST_F(Moves, ALongWalkOutlastsAStun) {
    Do(MoveTo(At(8, 26), kLongWalk));
    OwnNpc()->State(NormalState::Stunned).time = 1;
    EXPECT_EQ(PlayOut(PendingChannel::Movement), Endings());
    OwnNpc()->ClearNormalState();
    EXPECT_EQ(PlayOut(PendingChannel::Movement), Only(Type::MoveTo, Succeeded));
}

// --- Fighting --------------------------------------------------------------------------------------------------------

struct Combat : IntentRig {
    Combat() {
        settings.Fight = {
            .FightMode = 1, .SupportSkill0 = kBlessing, .AuraSkill0 = kAura, .RightHandSkill0 = kFireball};
    }

    KAutoActionResult OnEnemy(KAutoIntent intent, uint32_t laterMs = 1000) {
        intent.target_token = Look(laterMs).enemies.at(0).token;
        return Reply(intent);
    }
    KAutoActionResult Attack(int skill = kFireball, uint32_t laterMs = 1000) {
        return OnEnemy({.type = Type::AttackTarget, .skill_id = skill}, laterMs);
    }

    KNpc& goblin = Monster(20001, -200);
};

TEST_F(Combat, AnAttackGoesToTheServerAndClosesTheChannelForATick) {
    EXPECT_EQ(Attack(), Succeeded);
    const Bytes request = sent.back();
    EXPECT_EQ(std::pair(Get<int>(request, 1), Get<int>(request, 9)), std::pair(+kFireball, 20001));
    EXPECT_EQ(player.m_nSelectedNpc, goblin.m_nPoolIndex);
    EXPECT_EQ(Attack(kFireball, 55), RetryLater);
    Play(1);
    EXPECT_EQ(own.m_nActionState, NpcActionState::Magic);
}

TEST_F(Combat, WhatAnAttackNeeds) {
    EXPECT_EQ(Attack(53), OutOfRange);
    for (const int skill : {0, 93, kAura, kBlessing}) EXPECT_EQ(Attack(skill), SkillUnavailable) << skill;
    settings.Fight.RightHandSkill1 = kLance;  // only for riders
    own.SetActiveSkill(own.m_SkillList.FindSame(kLance));
    EXPECT_EQ(Attack(kLance), Succeeded) << "no fault of the script's";
    EXPECT_EQ(Ended(0), Only(Type::AttackTarget, CommandRefused));
    EXPECT_EQ(Attack(kLance, 55), RetryLater);
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::None);
    own.m_bRideHorse = true;
    own.m_SkillList.Find(kFireball)->HorseNextCastTime = UINT32_MAX;
    EXPECT_EQ(Attack(), RetryLater);
    own.m_bRideHorse = false;
    own.m_nCurMana = 10;
    EXPECT_EQ(Attack(), RetryLater);
    own.m_cFightMode = false;
    EXPECT_EQ(Attack(), TargetNotAllowed);

    settings.RU.Support = {.FollowPlayer = true, .FollowName = "Bob"};
    own.m_cFightMode = true;
    OtherPlayer(10002, "Bob", 40);
    EXPECT_EQ(Reply({.type = Type::AttackTarget, .target_token = Look().follow_target.token, .skill_id = 53}),
              TargetNotAllowed);

    const uint32_t token = Look().enemies.at(0).token;
    goblin.m_nActionState = NpcActionState::Death;
    EXPECT_EQ(Reply({.type = Type::AttackTarget, .target_token = token, .skill_id = kFireball}), TargetNotFound);
    EXPECT_EQ(Sent(Request::Skill), 0u);
}

TEST_F(Combat, AnAttackWaitsForARouteStepAndEndsAChase) {
    Do(MoveTo(Beside(-100), kRouteStep));
    EXPECT_EQ(Attack(), Busy);
    player.m_nFramesSinceMove = KPlayer::kMovePause;
    EXPECT_EQ(Do(MoveTo(Beside(-100), kChaseStraight)), Succeeded);
    EXPECT_EQ(Attack(), Succeeded);
    EXPECT_EQ(Ended(), Endings({{Type::MoveTo, AlreadySatisfied}, {Type::AttackTarget, Succeeded}}));
}

TEST_F(Combat, WhoStrikesOrBlessesOnASearchedWayGoesNoFurther) {
    own.SetActiveSkill(own.m_SkillList.FindSame(kFireball));
    for (const uint32_t reason : {kChase, kLongWalk}) {
        for (const bool strikes : {true, false}) {
            ASSERT_EQ(Do(MoveTo(Beside(-150), reason)), Succeeded);
            Play(4);
            const MapPoint here = Here();
            EXPECT_EQ(strikes ? Attack() : Do({.type = Type::CastSelfSkill, .skill_id = kBlessing}), Succeeded);
            Play(35);
            EXPECT_EQ(Here(), here) << reason << strikes;
            own.m_nAttackTarget = 0;
        }
    }
    Do(MoveTo(Beside(-150), kLongWalk));
    own.m_SkillList.SetNextCastTimeByIndex(own.m_SkillList.FindSame(kBlessing), UINT32_MAX);
    EXPECT_EQ(Do({.type = Type::CastSelfSkill, .skill_id = kBlessing}), CommandRefused);
    EXPECT_TRUE(g_fp.active) << "a skill that cools down is not worth a stop";
}

TEST_F(Combat, ABuffAndAnAuraAreSeenToWork) {
    for (const int skill : {kBlessing, kAura}) {
        ASSERT_EQ(Do({.type = Type::CastSelfSkill, .skill_id = skill}), Succeeded) << skill;
        EXPECT_EQ(PlayOut(PendingChannel::Skill), Only(Type::CastSelfSkill, Succeeded)) << skill;
    }
    EXPECT_EQ(Do({.type = Type::CastSelfSkill, .skill_id = kAura}), AlreadySatisfied);
    EXPECT_EQ(Do({.type = Type::CastSelfSkill, .skill_id = kFireball}), SkillUnavailable);
}

TEST_F(Combat, AnApproachLocksTheTargetWithinItsRange) {
    EXPECT_EQ(OnEnemy({.type = Type::ApproachTarget, .amount = 199}), OutOfRange);
    EXPECT_EQ(OnEnemy({.type = Type::ApproachTarget}), Succeeded);
    EXPECT_EQ(Ended(), Only(Type::ApproachTarget, Succeeded));
    EXPECT_EQ(own.m_nAttackTarget, goblin.m_nPoolIndex);
}

// --- Picking up ------------------------------------------------------------------------------------------------------

struct Pickups : IntentRig {
    Pickups() {
        // What the network client does, which the rig stands in for.
        onWire = [](const Bytes& request) {
            if (request[0] == Request::PickUp.id)
                g_pBridge->PickupSent(Get<uint32_t>(request, 4), request[3], request[2], request[1]);
        };
    }
    KAutoActionResult PickUp(uint32_t reason = 0) {
        return Reply({.type = Type::PickUp, .reason_code = reason, .target_token = Look().pickups.at(0).token});
    }
};

TEST_F(Pickups, TheCharacterWalksThereAndThenAsks) {
    Drop({.id = 3001, .dx = -300, .money = 25});
    EXPECT_EQ(PickUp(), OutOfRange);
    settings.Pick.RunToPick = true;
    ASSERT_EQ(PickUp(), Succeeded);
    EXPECT_EQ(Do({.type = Type::UseMedicine, .item_kind = 1}), Busy);
    EXPECT_EQ(Look(0).events.back().stable_id, 3001u);

    for (int tick = 0; tick < 60 && !Sent(Request::PickUp); tick++) Play(1), Look(56);
    EXPECT_LT(Distance(Here(), Beside(-300)), 63);
    Receive(Message(Answer::SyncMoney).Put(1, 25).Put(5, 25));
    EXPECT_EQ(Ended().back(), std::pair(Type::PickUp, Succeeded));
    EXPECT_TRUE(heard.contains(AutoEventType::PickupGained));
}

TEST_F(Pickups, HowAWalkToLootEndsEarly) {
    settings.Pick.RunToPick = true;
    KObj& loot = Drop({.id = 3001, .dx = -300});
    PickUp();
    EXPECT_EQ(Do(MoveTo(Beside(0, 200), kFirstToLoot)), Succeeded);
    EXPECT_EQ(Ended(), Only(Type::PickUp, Superseded));
    EXPECT_EQ(ZqPendingAutoPickupObject(), 0);
    executor.Reset();

    PickUp();
    ZqBeginManualPickupObject(loot.m_nIndex, 0);
    EXPECT_EQ(Ended(), Only(Type::PickUp, Superseded));
    EXPECT_EQ(Do(MoveTo(Beside(0, 200))), Busy);
    ZqCancelManualPickup();

    PickUp();
    Receive(Message(Answer::RemoveObject).Put(1, 3001));
    EXPECT_EQ(Ended(), Only(Type::PickUp, Succeeded));
    EXPECT_TRUE(heard.contains(AutoEventType::PickupObjectGone));
}

TEST_F(Pickups, NotWhatIsAnothersOrTooLarge) {
    KObj& loot = Drop({.id = 3001});
    const uint32_t token = Look().pickups.at(0).token;
    loot.m_dwOwnerId = 4;
    EXPECT_EQ(Reply({.type = Type::PickUp, .target_token = token}), TargetNotAllowed);
    loot.m_dwOwnerId = 0;
    loot.m_Item.width = 7;
    EXPECT_EQ(PickUp(), InventoryBlocked);
}

/// A blue ring lies within reach, and the player wants those with more than 15 life.
struct Inspection : Pickups {
    static constexpr uint32_t kRingId = 5001;

    Inspection() {
        settings.RU.Loot.BlueLootEnabled = true;
        settings.RU.Loot.BlueLootRules = {
            {static_cast<int>(MagicAttribId::lifemax_v), RUAutoBlueLootRule::kGreater, 15}};
        DropRing(3001);
    }
    void DropRing(uint32_t id) { Drop({.id = id, .name = name, .marked = true}); }

    /// The server's part of a pickup, in its order.
    void Deliver(int life, uint32_t object = 3001, uint32_t item = kRingId) {
        const Bytes request = Wire(Request::PickUp.id).back();
        const practice::Goods ring{.detail = static_cast<uint16_t>(kRing.detail), .magicLevels = {1}};
        Receive(practice::Bag::Describe({item, ring, 1, {practice::ItemPlace::Bag, request[2], request[1]}}));
        Item[items.SearchID(item)].m_MagicAttribs = {{{MagicAttribId::lifemax_v, life}}};
        Receive(Message(Answer::Notice, 11).Put<uint16_t>(3, 15).Put(5, item).Put<uint16_t>(9, 1));
        Receive(Message(Answer::RemoveObject).Put(1, object));
    }
    void Inspect() {
        ASSERT_EQ(PickUp(kInspectLoot), Succeeded);
        Look(56);
    }

    const std::string name = [] {
        const int item = ItemSet.AddServerItem({}, kRing);
        const std::string its = Item[item].m_Name;
        ItemSet.Remove(item);
        return its;
    }();
};

TEST_F(Inspection, AGoodItemIsKeptAndTheNextNeedNotWait) {
    Inspect();
    Deliver(16);
    EXPECT_EQ(Ended(), Only(Type::PickUp, Succeeded));
    EXPECT_FALSE(ZqHasPendingThrowAwayStageTransaction());
    DropRing(3002);
    Inspect();
    EXPECT_EQ(Sent(Request::PickUp), 2u);
}

TEST_F(Inspection, APoorItemIsThrownAwayAndLeftLyingForTwoMinutes) {
    Inspect();
    Deliver(15);
    EXPECT_EQ(Ended(), Only(Type::PickUp, Succeeded));
    EXPECT_TRUE(ZqHasPendingThrowAwayStageTransaction());

    DropRing(3002);
    PickUp();
    EXPECT_TRUE(snapshot.pickups[0].flags & AutoSnapshotPickup::kDiscarded);
    EXPECT_EQ(Ended(), Only(Type::PickUp, TargetNotFound));
    EXPECT_FALSE(Look(119'000).pickups[0].flags & AutoSnapshotPickup::kDiscarded);
}

TEST_F(Inspection, InDoubtNothingIsThrownAway) {
    const std::function<void(KItem&)> doubts[] = {
        [](KItem& ring) { ring.m_Bound = 1; },
        [](KItem& ring) { ring.m_Name = "another ring"; },
        [](KItem& ring) { ZqAutoObservePickupReceipt(ring.m_ID + 100, 1); },
        [](KItem&) { ZqAutoObservePickupRequest(1, pos_equiproom, 0, 0); },
        [&](KItem& ring) { items.setLock(ring.m_PoolIndex, 1); },
        [&](KItem&) { settings.RU.Loot.BlueLootRules[0].Value++; },
        [](KItem& ring) { ring.m_MagicLevels[1] = 4; },  // an attribute that the client does not know
    };
    for (uint32_t row = 0; const auto& doubt : doubts) {
        Wait(std::chrono::seconds(2));
        Inspect();
        Deliver(1, 3001 + row, kRingId + row);
        doubt(Item[items.SearchID(kRingId + row)]);
        const bool isKnown = row + 1 < std::size(doubts);
        EXPECT_EQ(Ended(2000), Only(Type::PickUp, isKnown ? Succeeded : TimedOut)) << row;
        ASSERT_FALSE(ZqHasPendingThrowAwayStageTransaction()) << row;
        DropRing(3001 + ++row);
    }
}

TEST_F(Inspection, ItWaitsTwoSecondsBehindAnotherRequest) {
    ZqAutoObservePickupRequest(1, pos_equiproom, 0, 0);
    Inspect();
    EXPECT_EQ(Ended(), Endings{});
    EXPECT_EQ(Sent(Request::PickUp), 0u);
    Wait(std::chrono::seconds(2));
    Look(56);
    EXPECT_EQ(Sent(Request::PickUp), 1u);
}
