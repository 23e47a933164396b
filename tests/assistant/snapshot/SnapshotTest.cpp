/*
 * Drives the snapshot builder through a rig: a test changes the world, the settings or the clock,
 * calls Build and checks the snapshot that comes out. Events arise by comparing with the build
 * before, so tests of a change build once first to have a baseline. The rig refills one snapshot,
 * so references into it show the newest build. The event queue, the revision counter and the
 * dialog copy are tested directly, without a world.
 */
#include "assistant/snapshot/EventQueue.h"
#include "assistant/snapshot/PickupObservation.h"
#include "assistant/snapshot/ServerReports.h"
#include "base/text/Literals.h"
#include "core/Revision.h"
#include "core/player/KTeam.h"
#include "tests/assistant/snapshot/SnapshotRig.h"
#include "tests/core/Allocations.h"

using enum AutoEventType;
using Types = std::vector<AutoEventType>;

// The count wraps from UINT32_MAX to 1 and passes over 0.
TEST(Revision, IsNeverZeroAgain) {
    uint32_t revision = UINT32_MAX;
    EXPECT_EQ(Bump(revision), 1u);
}

// --- Events ----------------------------------------------------------------------------------------------------------

struct Events : testing::Test {
    bool Push(AutoEventType type, int value = 0) { return queue.Push({.type = type, .value1 = value}); }
    // Drain empties the queue, so a second call tells only what was pushed in between.
    std::vector<KAutoEvent> Drained() {
        std::vector<KAutoEvent> events;
        queue.Drain(events);
        return events;
    }

    // Members are initialized in the order of declaration, so the epochs must stand before the
    // queue that is built from them.
    SnapshotEpochs epochs{.world = 3, .map = 4};
    EventQueue queue{epochs};
};

TEST_F(Events, OfSomeTypesOnlyTheNewestIsTold) {
    Push(InventoryChanged, 1);
    Push(SelfDied);
    // Takes the place of the first InventoryChanged at the front, but with its own value 2 and
    // sequence number 3. SelfDied stays behind it.
    Push(InventoryChanged, 2);
    EXPECT_FALSE(Push(None));
    EXPECT_FALSE(Push(AutoEventType{29}));

    const auto events = Drained();
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(std::tuple(events[0].value1, events[0].sequence, events[0].world_epoch, events[0].map_epoch),
              std::tuple(2, 3u, 3u, 4u));
    EXPECT_TRUE(Drained().empty());
}

TEST_F(Events, AFullQueueLosesTheLeastImportantFirst) {
    // The value 100 marks the oldest event, to tell it from the 29 later ones, numbered 0 to 28.
    // With the shop and the team they fill all 32 places.
    Push(ActionResult, 100);
    Push(ShopOpened);
    Push(TeamChanged);
    for (int i = 0; i < 29; i++) Push(ActionResult, i);

    EXPECT_TRUE(Push(MapChanged));        // for the one that coalesces
    EXPECT_TRUE(Push(SelfDied));          // for the shop
    EXPECT_TRUE(Push(SelfRevived));       // for the map
    EXPECT_FALSE(Push(DialogOpened));     // all are protected now
    EXPECT_TRUE(Push(ActionResult, 99));  // for the oldest
    // A refused event counts as dropped too: the team, the shop, the map, the dialog and the
    // oldest ActionResult make 5.
    EXPECT_EQ(queue.DroppedCount(), 5u);

    const auto events = Drained();
    ASSERT_EQ(events.size(), 32u);
    // With 100 gone, the results 0 to 28 hold the places of the same numbers. SelfDied,
    // SelfRevived and the late 99 follow in order of arrival.
    EXPECT_EQ(events.front().value1, 0);
    EXPECT_EQ(Types({events[28].type, events[29].type, events[30].type}), Types({ActionResult, SelfDied, SelfRevived}));
}

TEST_F(Events, AResettingTypeEmptiesTheQueue) {
    Push(SelfDied);
    Push(ActionResult);
    // Clears what is waiting before it goes in itself, so it is the one event left and the two
    // before it count as dropped.
    Push(AutoEventType{27});
    EXPECT_EQ(Drained().size(), 1u);
    EXPECT_EQ(queue.DroppedCount(), 2u);
}

// --- The own character and the epochs --------------------------------------------------------------------------------

using Snapshots = SnapshotRig;

TEST(SnapshotWithoutWorld, HasOnlyItsHeader) {
    CoreRig rig;
    KAutoSnapshotBuilder builder;
    KAutoSnapshot snapshot;
    builder.Reset(5);
    // Without a world Build returns false, yet it numbers the snapshot and fills the header:
    // session 5 from Reset, map epoch 1 and the configuration revision 9 passed in.
    EXPECT_FALSE(builder.Build(56, 9, {.Fight = {.FightMode = 1}}, {}, snapshot));
    EXPECT_EQ(std::tuple(snapshot.api_version, snapshot.snapshot_seq, snapshot.session_epoch, snapshot.map_epoch,
                         snapshot.config_revision),
              std::tuple(2u, 1u, 5u, 1u, 9u));
    EXPECT_EQ(snapshot.self.stable_id, 0u);
    EXPECT_TRUE(snapshot.skills.empty());
    EXPECT_FALSE(builder.CaptureOrigin());
}

TEST_F(Snapshots, ShowTheOwnCharacter) {
    own.m_nRunFrames = 14, own.m_nBaseRunSpeed = 10, own.m_nCurRunSpeed = 20, own.m_nCurWalkSpeed = 2;
    own.m_StateSkills = {
        {.skillId = 440, .level = 2, .time = 19}, {.skillId = 5, .time = 0}, {.skillId = 6, .time = -1}};
    const AutoSnapshotSelf& self = Build().self;
    EXPECT_TRUE(snapshot.world.ready && self.alive && self.fight_mode);
    EXPECT_EQ(std::tuple(self.stable_id, self.x, self.y, self.map_id, self.level),
              std::tuple(kOwnId, home.x, home.y, 1, 10));
    // Both expected strides are half of the product named beside them: 7 * 20 / 2 = 70 here, and
    // below, without stamina, 7 * 5 / 2 = 17.5, rounded up to 18.
    EXPECT_EQ(self.movement_stride, 70);  // 7 frames of 20 pixels
    EXPECT_EQ(self.experience_time, 2);
    EXPECT_EQ(snapshot.state_skills.size(), 2u);
    EXPECT_EQ(snapshot.services.at(6).role_name, "pharmacy");
    // The first build has nothing to compare with, so it tells of no event.
    EXPECT_TRUE(snapshot.events.empty());

    own.m_StateSkills.clear();
    own.m_nCurStamina = 0;
    own.RunTo(home.x - 300, home.y);
    EXPECT_EQ(Build().self.movement_stride, 18);  // 7 frames of 5: nobody is slower
    EXPECT_EQ(snapshot.movement.destination_distance_sq, 90000u);
    EXPECT_TRUE(snapshot.movement.pathfinding);
}

TEST_F(Snapshots, WithoutAConnectionOnlyTheListsAreFilled) {
    settings.Fight.FightMode = 1;
    Monster(20001, 50);
    Build();
    // The connection goes after a full build, so the id 0 shows that the own character is cleared
    // from the reused snapshot and not left over.
    connected = false;
    EXPECT_FALSE(Build().world.ready);
    EXPECT_EQ(snapshot.self.stable_id, 0u);
    EXPECT_EQ(snapshot.enemies.size(), 1u);
}

TEST_F(Snapshots, TellWhatTheServerHasConfirmed) {
    // The target is set as a slot in the pool, while the feedback names it by the server's id.
    own.m_nAttackTarget = Monster(20001, 50).m_nPoolIndex;
    // -1 stands for a round trip that has not been measured.
    EXPECT_EQ(Build().feedback.round_trip_ms, -1);
    Receive(ServerSays::StillThere(20001, home.x + 50, home.y, 5, 1024));
    Wait(std::chrono::milliseconds(300));
    EXPECT_EQ(Build().feedback.target_id, 20001u);
    EXPECT_EQ(snapshot.feedback.target_life_age_ms, 300);
}

TEST_F(Snapshots, TellOfDeathRevivalAndALostTarget) {
    player.m_nSelectedNpc = Monster(20001, 50).m_nPoolIndex;
    EXPECT_EQ(Build().self.current_target_stable_id, 20001u);
    own.m_nActionState = NpcActionState::Death;
    player.ClearSelection();
    // One build finds both changes and tells the death first. TargetChanged carries the id of the
    // target that was lost.
    Build();
    EXPECT_EQ(EventTypes(), Types({SelfDied, TargetChanged}));
    EXPECT_EQ(IdsOf(snapshot.events), Ids({kOwnId, 20001}));
    own.m_nActionState = NpcActionState::Stand;
    // Events are handed over once: the death told by the last build is not repeated.
    Build();
    EXPECT_EQ(EventTypes(), Types{SelfRevived});
}

TEST_F(Snapshots, AnotherMapKeepsSessionAndOriginAndAnotherIdDoesNot) {
    settings.Fight.FightVicinity = true;
    EXPECT_TRUE(Build().world.in_city);
    // The setting asks for an origin, but none is held while the character is in the city. On map
    // 2 the place where it stands becomes the origin.
    EXPECT_FALSE(snapshot.movement.has_origin);

    TravelTo(2);
    // 56 ms is less than the 250 after which the inventory is scanned again, but a new map brings
    // a scan at once, so its sample time is now.
    Build(56);
    EXPECT_EQ(std::pair(snapshot.session_epoch, snapshot.map_epoch), std::pair(7u, 2u));
    ASSERT_EQ(EventTypes(), Types{MapChanged});
    // The first two values are the old and the new map. The last is 0 while the session goes on
    // and 1 when, as below, the own id changes.
    EXPECT_EQ(std::tuple(snapshot.events[0].value1, snapshot.events[0].value2, snapshot.events[0].value4),
              std::tuple(1, 2, 0));
    EXPECT_EQ(snapshot.inventory_sample_ms, now);
    EXPECT_EQ(std::pair(snapshot.movement.origin_map_id, snapshot.movement.origin_x), std::pair(2, home.x));

    settings.Fight.FightVicinity = false;
    // Another id in the own slot starts a new session, and the map epoch rises with it although
    // the map stays the same.
    NpcSet.SetServerId(OwnNpcIndex(), 10009);
    Build();
    EXPECT_EQ(std::pair(snapshot.session_epoch, snapshot.map_epoch), std::pair(8u, 3u));
    EXPECT_EQ(snapshot.events.at(0).value4, 1);
    EXPECT_FALSE(snapshot.movement.has_origin);
}

TEST_F(Snapshots, ATokenNamesOneThingInOneSnapshot) {
    settings.Fight.FightMode = 1;
    KNpc& goblin = Monster(20001, 50);
    KObj& loot = Drop({.id = 3001});
    Own(kLifePotion, {pos_equiproom, 2, 3});
    // The next build gives the same monster a new token, so this one must no longer resolve.
    const uint32_t old = Build().enemies.at(0).token;
    const uint32_t enemy = Build(56).enemies.at(0).token, object = snapshot.pickups.at(0).token,
                   item = snapshot.items.at(0).token;
    const uint32_t seq = snapshot.snapshot_seq;

    EXPECT_EQ(builder.ResolveNpcToken(enemy, seq).value().index, goblin.m_nPoolIndex);
    EXPECT_EQ(builder.ResolveObjectToken(object, seq).value().stableId, 3001u);
    EXPECT_EQ(builder.ResolveInventoryItemToken(item, seq).value().y, 3);
    // Refused are zero, the token of the build before, two altered ones and the valid tokens of an
    // object and an item, which are of another kind.
    for (const uint32_t forged : {0u, old, enemy + 1, enemy ^ 0x600, object, item})
        EXPECT_FALSE(builder.ResolveNpcToken(forged, seq)) << forged;
    // The right token also fails with the number of another snapshot, or when asked for as a
    // player.
    EXPECT_FALSE(builder.ResolveNpcToken(enemy, seq - 1));
    EXPECT_FALSE(builder.ResolvePlayerToken(enemy, seq));

    // No build follows these changes. Resolving looks at the present world again, so even tokens
    // of the newest snapshot fail once the thing has another id or has moved.
    NpcSet.SetServerId(goblin.m_nPoolIndex, 20002);
    loot.m_dwId++;
    items.AutoMoveItem({pos_equiproom, 2, 3}, {pos_repositoryroom, 2, 3});
    EXPECT_FALSE(builder.ResolveNpcToken(enemy, seq) || builder.ResolveObjectToken(object, seq) ||
                 builder.ResolveInventoryItemToken(item, seq));
}

TEST_F(Snapshots, BetweenScansABuildAllocatesNothing) {
    settings.Fight.FightMode = 1;
    settings.Support.LogisticTrain = true;
    Monster(20001, 50);
    Person(20002, "a person with a rather long name", -60);
    Own(kLifePotion, {pos_equiproom}).m_Name = "a potion with a rather long name";
    // This build may allocate, since it grows the storage that the next one reuses. The names are
    // too long for the buffer inside a usual std::string, so a fresh copy of one would be counted.
    Build();
    EXPECT_EQ(AllocationsIn([&] { Build(56); }), 0u);
}

// --- Characters ------------------------------------------------------------------------------------------------------

struct Enemies : SnapshotRig {
    Enemies() { settings.Fight.FightMode = 1; }
};

TEST_F(Enemies, AreListedByPriorityWithTheSelectedOneFirst) {
    // By life the order is 2, 1, 3 (10, 50 and the full 100), by distance 1, 3, 2 (50, 100, 200).
    // Monster 4 is too far away at first, 5 is dead and 6 is a player.
    Monster(1, 50).m_nCurLife = 50;
    Monster(2, -200).m_nCurLife = 10;
    const KNpc& third = Monster(3, 0, 100);
    Monster(4, 0, -551);
    Monster(5, 10).m_nActionState = NpcActionState::Death;
    OtherPlayer(6, "Bob", 30);

    // Priority 0 puts the lowest life first, 1 the nearest and 2 the farthest.
    for (const auto& [priority, order] : {std::pair(0, Ids{2, 1, 3}), {1, {1, 3, 2}}, {2, {2, 3, 1}}}) {
        settings.RU.Combat.TargetPriority = priority;
        EXPECT_EQ(IdsOf(Build().enemies), order) << priority;
    }
    // Priority 2 is still set from the loop, so behind the selected one come 551, 200 and 50.
    // Without the sweep the monster at 551 is listed as well.
    player.m_nSelectedNpc = third.m_nPoolIndex;
    settings.RU.Combat.SweepEnabled = false;
    EXPECT_EQ(IdsOf(Build().enemies), Ids({3, 4, 2, 1}));
    EXPECT_EQ(snapshot.enemies[0].flags, AutoSnapshotEnemy::kNonPlayer | AutoSnapshotEnemy::kSelected);
    // Threats go by distance, whatever the priority and the selection: 50, 100, 200, 551.
    EXPECT_EQ(IdsOf(snapshot.threats), Ids({1, 3, 2, 4}));
    EXPECT_EQ(snapshot.section_mask, 0x3E7u);

    settings.Fight.FightMode = 0;
    EXPECT_TRUE(Build(56).enemies.empty());
}

TEST_F(Enemies, WhoOvercomesTheOwnSeriesIsOnlyAThreat) {
    settings.RU.Combat.SkipCounterSeries = true;
    Monster(1, 50).m_cSeries = 3;  // fire melts metal
    Monster(2, 60).m_cSeries = 1;
    // The setting takes monster 1 out of the enemies but not out of the threats, where it leads as
    // the nearer one.
    EXPECT_EQ(IdsOf(Build().enemies), Ids{2});
    EXPECT_EQ(IdsOf(snapshot.threats), Ids({1, 2}));
}

TEST_F(Enemies, BetweenScansTheKnownOnesAreKeptFreshAndALossScansAtOnce) {
    KNpc& first = Monster(1, 50);
    Build();
    Monster(2, 60);
    first.m_nCurLife = 7;
    // At 99 ms the entry still shows the old life, and at 100 it is read again. That is no scan:
    // monster 2 is near, yet the list keeps its single entry.
    EXPECT_EQ(Build(99).enemies.at(0).life, 100);
    EXPECT_EQ(snapshot.movement.target_scan_age_ms, 99u);
    EXPECT_EQ(Build(1).enemies.at(0).life, 7);
    EXPECT_EQ(snapshot.enemies.size(), 1u);

    // A known enemy that is lost cannot just be refreshed, so the build scans, drops 1 and finds
    // 2.
    first.m_nActionState = NpcActionState::Death;
    EXPECT_EQ(IdsOf(Build(100).enemies), Ids{2});
}

TEST_F(Enemies, AHintMakesRoomForThoseAhead) {
    // Seventeen monsters stand 10 to 170 to the left and number 30 stands 400 to the right. The
    // list has 16 places, so by distance alone 17 and 30 are left out.
    for (uint32_t id = 1; id <= 17; id++) Monster(id, -10 * id);
    Monster(30, 400);
    EXPECT_EQ(Build().enemies.back().stable_id, 16u);

    // The hint points 500 to the right. With a reach of 500 it changes nothing; with 499 the
    // monster on that side is let in.
    hint = {kOwnId, snapshot.map_epoch, 1, home.x + 500, home.y, 500};
    EXPECT_EQ(Build(56).enemies.back().stable_id, 16u);  // it is within reach
    hint.reach = 499;
    // The nearest 8 keep their places, 30 follows, and 9 to 15 fill the rest, so 16 has to go.
    EXPECT_EQ(IdsOf(Build(56).enemies), Ids({1, 2, 3, 4, 5, 6, 7, 8, 30, 9, 10, 11, 12, 13, 14, 15}));
}

TEST_F(Snapshots, FindThoseWhomTheSettingsNameInEitherEncoding) {
    settings.RU.Support = {.FollowPlayer = true,
                           .FollowName = "Kim Đạt",
                           .AutoParty = true,
                           .InviteNearby = true,
                           .PartyNames = {"Kim Đạt"}};
    settings.RU.Npc = {.Enable = true, .NpcName = "Chủ quán"};
    // The byte D9 is another blank of the game's encoding and stands where the configured name has
    // a space. The player is found only if both are compared in one form.
    const std::string wire = "Kim\xD9" + Tcvn3("Đạt");
    OtherPlayer(1, wire, -300);
    OtherPlayer(2, wire, -200).m_nAttackTarget = Monster(9, 40).m_nPoolIndex;
    OtherPlayer(3, "Bob", -100);
    Person(4, Tcvn3("Chủ quán"), 90);

    // Players 1 and 2 bear the name. The nearer one is followed, and the monster it attacks is
    // passed on as its target.
    EXPECT_EQ(Build().follow_target.stable_id, 2u);
    EXPECT_EQ(snapshot.follow_target.target_stable_id, 9u);
    EXPECT_EQ(builder.ResolveNpcToken(snapshot.npc_target.token, snapshot.snapshot_seq).value().stableId, 4u);
    EXPECT_EQ(snapshot.npcs.at(0).normalized_name, "chu quan");
    ASSERT_EQ(IdsOf(snapshot.players), Ids({3, 2, 1}));
    EXPECT_TRUE(!snapshot.players[0].party_name_allowed && snapshot.players[1].party_name_allowed);

    // Three persons now share the name and none is chosen, unlike the follow target, where the
    // nearer of two was taken.
    Person(5, Tcvn3("Chủ quán"), 70);
    Person(6, Tcvn3("Chủ quán"), 80);
    player.m_Team.m_bInTeam = true;
    g_Team.CreateTeam(3, "Bob", 1, 12);
    EXPECT_FALSE(Build().npc_target.found);
    EXPECT_EQ(IdsOf(snapshot.npcs), Ids({5, 6, 4}));
    // Player 3 is in the own team now and leaves the list.
    EXPECT_EQ(IdsOf(snapshot.players), Ids({2, 1}));
    EXPECT_EQ(EventTypes(), Types{TeamChanged});
}

TEST_F(Snapshots, AnInvitationWaitsFifteenSeconds) {
    OtherPlayer(1, "Bob", -300);
    OtherPlayer(2, "Cid", -100);
    OtherPlayer(3, "Cid", -200);
    Build();
    // An invitation is matched by name, and two players are called Cid, so it cannot be assigned
    // and is refused.
    EXPECT_FALSE(builder.QueueTeamInvite(40, "Cid", now));
    EXPECT_TRUE(builder.QueueTeamInvite(41, "Bob", now));

    // Bob is the farthest but leads while his invitation waits; the others follow by distance. One
    // millisecond is left of the 15 seconds.
    ASSERT_EQ(IdsOf(Build(14'999).players), Ids({1, 2, 3}));
    EXPECT_EQ(snapshot.events.at(0).text, "Bob");
    const auto resolve = [&](size_t at) {
        return builder.ResolveTeamInvite(snapshot.players[at].token, snapshot.snapshot_seq, snapshot.team.epoch, now);
    };
    EXPECT_EQ(resolve(0).value().inviteId, 41);
    EXPECT_FALSE(resolve(1));
    EXPECT_FALSE(builder.ConsumeTeamInvite(41, 2));
    EXPECT_FALSE(Build(1).team.pending_invite_known);
    EXPECT_EQ(snapshot.team.invite_epoch, 2u);
}

// --- Loot, items and skills ------------------------------------------------------------------------------------------

TEST_F(Snapshots, ListTheTwelveNearestThingsThatMayBeTaken) {
    using enum AutoSnapshotPickup::Flag;
    settings.RU.Loot.Names = {"nhẫn"};
    settings.RU.Loot.SkipNames = {"rag"};
    // With the two things below, fourteen may be taken and twelve fit the list, so of these only
    // 3010 to 3019 are in it. They lie 100 to 111 away, and their width of 7 keeps kFits from
    // being set.
    for (uint32_t i = 0; i < 12; i++) Drop({.id = 3010 + i, .dx = -100 - int(i), .name = "old rag"}).m_Item.width = 7;
    Drop({.id = 3001, .dx = 10, .money = 25});
    Drop({.id = 3002, .dx = 20, .name = Tcvn3("nhẫn ngọc"), .marked = true}).m_Item.detail = 3;
    // The nearest thing of all has another owner, so it gets no place.
    Drop({.id = 3003, .dx = 5}).m_dwOwnerId = 4;

    ASSERT_EQ(Build().pickups.size(), 12u);
    EXPECT_EQ(snapshot.pickups[0].flags, kMoney | kFits);
    EXPECT_EQ(snapshot.pickups[0].money_value, 25);
    EXPECT_EQ(snapshot.pickups[1].flags,
              kItem | kEquipment | kJewelry | kOddColor | kWantedName | kFits | kInspectable);
    EXPECT_EQ(snapshot.pickups[2].flags, kItem | kEquipment | kSkippedName);
    EXPECT_EQ(snapshot.pickups.back().stable_id, 3019u);

    settings.RU.Loot.PickRange = 100;
    // A new range counts from the next scan, 300 ms after the last. Then the money, the ring and
    // the first rag remain, the rag lying at exactly 100.
    EXPECT_EQ(Build(299).pickups.size(), 12u);
    EXPECT_EQ(Build(1).pickups.size(), 3u);
}

TEST_F(Snapshots, TheMarkOfAnObjectIsNotInheritedWithItsSlot) {
    KObj& object = Drop({.id = 3001, .marked = true});
    // The slot stays the same, but the mark is bound to the id, so the changed object has no
    // flags.
    object.m_dwId++;
    EXPECT_EQ(ZqAutoAttributePickupGroundFlags(object.m_nIndex, 0), 0u);
}

TEST_F(Snapshots, CountWhatIsCarried) {
    // The name matches in spite of its case and the doubled blank. BuyMP has no name, and the
    // elixir counts as configured all the same.
    settings.Support = {.BuyHP = true, .BuyMP = true, .BuyHPName = "LIFE  Potion"};
    Own(kLifePotion, {pos_equiproom, 0, 0}, 5);
    Own(kLifePotion, {pos_equiproom, 1, 0}, 0);
    Own(kElixir, {pos_immediacy, 0, 0});
    Own(kTownPortal, {pos_equiproom, 2, 0});
    Own(kLifePotion, {pos_repositoryroom, 0, 0}, 30);
    Own(kSword, {pos_equip, static_cast<int>(EquipPart::Weapon)}).m_Durability = 12;

    const AutoSnapshotInventory& bag = Build().inventory;
    // The 6 life items are the stack of 5 and the elixir, which is a mana item too; the empty
    // stack adds nothing. The 30 in storage are left out.
    EXPECT_EQ(bag, (AutoSnapshotInventory{.life_items = 6,
                                          .mana_items = 1,
                                          .town_portals = 1,
                                          .free_cells = 57,
                                          .configured_life_items = 5,
                                          .configured_mana_items = 1,
                                          .min_durability_percent = 24}));
    EXPECT_EQ(snapshot.items.size(), 3u);

    screen.open.insert(ServiceWindow::StoreBox);
    // The open window is told at once, but its contents wait for the inventory scan: 0 at 249 ms,
    // 30 at 250.
    EXPECT_EQ(Build(249).inventory.configured_storage_life_items, 0);
    EXPECT_EQ(EventTypes(), Types{StorageOpened});
    EXPECT_EQ(Build(1).inventory.configured_storage_life_items, 30);
    EXPECT_EQ(EventTypes(), Types{InventoryChanged});
    EXPECT_FALSE(Build().inventory.storage_items_known);
    EXPECT_TRUE(Build().inventory.storage_items_known);

    Receive(Message(Answer::SyncMoney));
    EXPECT_EQ(Build().inventory.money_sync_revision, 1u);
    EXPECT_TRUE(snapshot.events.empty());

    settings = {.Pick = {.PickJewelry = false}};
    EXPECT_EQ(Build(56).section_mask, 0x3C1u);
    EXPECT_TRUE(snapshot.items.empty());
}

TEST_F(Snapshots, DescribeEachConfiguredSkillOnce) {
    using enum AutoSnapshotSkill::Flag;
    settings.Fight = {.FightMode = 1,
                      .SupportSkill0 = kBlessing,
                      .AuraSkill0 = SkillTables::kAura,
                      .RightHandSkill0 = kFireball,
                      .RightHandSkill1 = 1};
    // Also set as SupportSkill0, but described once.
    settings.RU.Support.BuffSkills = {kBlessing};
    own.m_SkillList.Find(kFireball)->AddPoint = 2;

    std::vector<std::tuple<int, int, int, uint32_t>> skills;
    for (const auto& skill : Build().skills)
        skills.emplace_back(skill.configured_id, skill.resolved_id, skill.level, skill.flags);
    constexpr uint32_t kReady = kLearned | kUsable;
    // The configured id 1 resolves to 53. The builder adds 53 and 93 although they are not set
    // above; 93 is not learned, so its level and flags are 0.
    EXPECT_EQ(skills, (decltype(skills){{kFireball, kFireball, 5, kReady},
                                        {1, 53, 1, kReady | kWeapon},
                                        {53, 53, 1, kReady | kWeapon},
                                        {93, 93, 0, 0},
                                        {kBlessing, kBlessing, 1, kReady | kSelf},
                                        {SkillTables::kAura, SkillTables::kAura, 1, kReady | kAura}}));

    settings.Fight.AuraSkill0 = 0;
    // Calls the builder directly to pass 2 as the configuration revision. The aura is gone, which
    // leaves five.
    builder.Build(now + 56, 2, settings, hint, snapshot);
    EXPECT_EQ(snapshot.skills.size(), 5u);
}

// --- Windows ---------------------------------------------------------------------------------------------------------

TEST_F(Snapshots, EveryNewDialogIsOpenedAndEveryFurtherPageAnUpdate) {
    Build();
    // The second round shows that after closing, the next question is an opening again and not a
    // further page.
    for (int talk = 0; talk < 2; talk++) {
        for (const AutoEventType expected : {DialogOpened, DialogUpdated, DialogUpdated}) {
            // The part before the first bar is the question, so option 0 is the second part.
            Ask(Tcvn3("Well?|Giao dịch|Bye"));
            Build();
            EXPECT_EQ(EventTypes(), Types{expected});
        }
        EXPECT_TRUE(snapshot.ui.dialog_selection_known);
        EXPECT_EQ(snapshot.dialog_options.at(0).normalized_text, "giao dich");
        screen.open.clear();
        EXPECT_TRUE(Build().dialog_options.empty());
        EXPECT_EQ(EventTypes(), Types{DialogClosed});
    }
    OpenShop(1);
    EXPECT_EQ(Build().ui.shop_id, 1);
    EXPECT_EQ(EventTypes(), Types{ShopOpened});
}

TEST(DialogCopy, HoldsThirtyTwoAnswers) {
    // Of 40 answers 32 are kept, and of 200 letters 127.
    const KUiQuestionAndAnswer dialog{.answers = std::vector<std::string>(40, std::string(200, 'a'))};
    ZqAutoNotifySelectDialog(&dialog);
    EXPECT_EQ(ZqAutoDialogCopy.options.size(), 32u);
    EXPECT_EQ(ZqAutoDialogCopy.options.back().text.size(), 127u);

    // The copy is global and outlives a test, so its revision is compared with the value before. A
    // null dialog empties it and counts as a change.
    const uint32_t revision = ZqAutoDialogCopy.revision;
    ZqAutoNotifySelectDialog(nullptr);
    EXPECT_TRUE(ZqAutoDialogCopy.options.empty());
    EXPECT_EQ(ZqAutoDialogCopy.revision, revision + 1);
}
