#include "assistant/MatchName.h"
#include "assistant/ScreenPort.h"
#include "assistant/core/Backends.h"
#include "assistant/native/Fight.h"
#include "assistant/native/Pickup.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/native/Support.h"
#include "base/text/Literals.h"
#include "core/player/KTeam.h"
#include "core/shell/CoreTables.h"
#include "core/world/KObjSet.h"
#include "tests/assistant/native/NativeRig.h"

#include <set>

using Field = NativeRig;
using practice::Get;
using namespace std::chrono_literals;

TEST(MatchName, BothEncodingsMeet) {
    EXPECT_EQ(NormalizeMatchName(Tcvn3(" <color=red>Thổ  Địa\tPhù<color> ")), "tho dia phu");
    EXPECT_EQ(NormalizeMatchName("THỔ ĐỊA PHÙ"), "tho dia phu");
    EXPECT_FALSE(ContainsFolded("tho dia phu", ""));

    EXPECT_TRUE(NameEquals(Tcvn3("Giáp da"), "Giáp da"));
    EXPECT_TRUE(NameEquals("Giáp da", Tcvn3("Giáp da")));
    EXPECT_TRUE(NameContains(Tcvn3("Giáp da"), "iáp"));
    EXPECT_FALSE(NameEquals(Tcvn3("Giáp da"), "Giap da"));
    EXPECT_FALSE(NameContains("who?", "木")) << "a letter that the game lacks is no question mark";
    EXPECT_FALSE(NameContains("Giáp da", ""));
}

TEST(ItemKinds, AreToldByNumbersAndNames) {
    using enum AutoItemKind;
    const struct {
        int genre, detail, particular;
        const char* name;
        std::vector<AutoItemKind> kinds;
    } rows[] = {
        {1, 0, 0, "", {Life}},
        {1, 2, 0, "", {Life, Mana}},
        {1, 4, 0, "", {Antidote}},
        {1, 7, 0, "", {}},
        {1, 8, 0, "", {Life, Mana}},
        {4, 35, 0, "Thư", {TownPortal}},
        {4, 1, 0, "Thổ địa phù", {}},
        {5, 1, 0, "", {TownPortal}},
        {5, 1, 0, "Bùa", {}},
        {6, 1, 438, "Bùa", {TownPortal}},
        {6, 1, 5, "Hồi thành phù lớn", {TownPortal}},
        {6, 1, 1266, "Bùa", {TravelTalisman}},
    };
    for (const auto& row : rows) {
        KItem item;
        item.m_Genre = ItemGenre{row.genre};
        item.m_DetailType = row.detail;
        item.m_ParticularType = row.particular;
        item.m_Name = Tcvn3(row.name);
        for (const AutoItemKind kind : {None, Life, Mana, Antidote, TownPortal, TravelTalisman})
            EXPECT_EQ(IsAutoItemOfKind(item, kind), std::ranges::count(row.kinds, kind) > 0)
                << row.genre << " " << row.detail << " " << row.name << " as " << int(kind);
    }
}

// --- Staying alive ---------------------------------------------------------------------------------------------------

TEST_F(Field, TheDeadAskForRevivalEveryTwoSecondsAndDoNothingElse) {
    settings.RU.Train.AutoRevive = settings.RU.Support.AutoParty = settings.RU.Support.CreateParty = true;
    Own().m_nActionState = NpcActionState::Death;
    for (int tick = 0; tick < 9; tick++) EXPECT_TRUE(Tick(0.5f));
    EXPECT_EQ(Asked(Request::Revive), 3u);

    Own().m_nActionState = NpcActionState::Revive;
    EXPECT_TRUE(Tick(5));
    Own().m_nActionState = NpcActionState::Death;
    settings.RU.Combat.LieStillWhenDead = true;
    EXPECT_TRUE(Tick(5));
    EXPECT_EQ(wire.size(), 3u);
}

TEST_F(Field, DrinksAtItsThresholdAndThenPauses) {
    Give(kLifePotion, 9);
    Give(kLifePotion, 9, ItemPlace::PartnerBag);  // the first of the list, and of no use
    settings.Recovery = {.LifeAuto = true, .LifeDelayMs = 0};
    const struct {
        int amount, percent, most, life;
        bool drinks;
    } rows[] = {
        {0, 80, 1000, 800, true},    {0, 80, 1000, 801, false}, {0, 80, 1000, 0, false},
        {3000, 80, 240, 193, false}, {240, 80, 240, 192, true}, {0, 100, 240, 240, false},
        {300, 80, 1000, 301, false}, {300, 0, 1000, 300, true}, {0, 80, 2'000'000'000, 1'500'000'000, true},
    };
    for (const auto& row : rows) {
        settings.Recovery.LifeAmount = row.amount;
        settings.Recovery.LifePercent = row.percent;
        Own().m_nCurLifeMax = row.most;
        Own().m_nCurLife = row.life;
        Forget();
        Tick(3);
        EXPECT_EQ(Asked(Request::UseItem), row.drinks) << row.life << " of " << row.most;
    }
    EXPECT_FALSE(Tick(2.5f));
    EXPECT_TRUE(Tick(0.5f));
}

TEST_F(Field, CuresPoisonFirstThenHealsItselfThenDrinksMana) {
    Give(kManaPotion, 5);                                 // in row 0
    Item[ItemOf(Give(kLifePotion, 5))].m_DetailType = 4;  // an antidote, in row 1
    settings.Recovery = {.ManaAuto = true, .AntiPoison = true, .EmeiBuffer = true, .EmeiLifePercent = 50};
    ClientPlayer().m_Faction.m_nCurFaction = 4;
    Own().m_nCurLife = Own().m_nCurLifeMax / 3;
    Own().m_nCurMana = Own().m_nCurManaMax / 2;
    Own().State(NormalState::Poisoned).time = 10;
    Tick(3);
    Own().ClearNormalState();
    Tick(3);
    ClientPlayer().m_Faction.m_nCurFaction = 3;
    Tick(3);

    const auto uses = Wire(Request::UseItem.id);
    ASSERT_EQ(uses.size(), 2u);
    EXPECT_EQ(uses[0][6], 1);
    EXPECT_EQ(uses[1][6], 0);
    ASSERT_EQ(Asked(Request::Skill), 1u);
    EXPECT_EQ(Get<int32_t>(Wire(Request::Skill.id)[0], 5), kHealing);
}

TEST_F(Field, UsesAnExperienceItemOnlyWithoutABoost) {
    Item[ItemOf(Give({.genre = 6, .detail = 1}))].m_ParticularType = 71;
    settings.Recovery.EnchaseExp = true;
    EXPECT_TRUE(Tick());
    EXPECT_FALSE(Tick(4));
    Own().m_StateSkills = {{.skillId = 440, .time = 100}, {.skillId = 441}};
    EXPECT_FALSE(Tick(4));
    Own().m_StateSkills.clear();
    EXPECT_TRUE(Tick());
    EXPECT_EQ(Asked(Request::UseItem), 2u);
}

// --- Support ---------------------------------------------------------------------------------------------------------

TEST_F(Field, FollowsAPlayerByAPartOfTheName) {
    KNpc& leader =
        MeetAt(100, ServerSays::OtherPlayer(0, Tcvn3("Lê") + "\xD9" + Tcvn3("Tiểu") + "\xD9" + Tcvn3("Vân")));
    settings.RU.Support = {.FollowPlayer = true, .FollowName = "Tiểu Vân", .FollowRadius = 0};
    EXPECT_FALSE(Tick());
    leader.DoSpecial4(Beside(102).x, kStart.y);
    EXPECT_TRUE(Tick());
    EXPECT_EQ(TakeRunOrder(), Beside(102));
}

TEST_F(Field, CastsOnlyAurasAndSkillsForItselfAsBuffs) {
    settings.RU.Support = {.AutoBuff = true,
                           .BuffSkills = {SkillTables::kFireball, SkillTables::kAura, 0, SkillTables::kBlessing}};
    EXPECT_TRUE(Tick());
    EXPECT_EQ(Own().m_nAuraSkill, SkillTables::kAura);
    EXPECT_TRUE(Tick(1));
    ASSERT_EQ(Asked(Request::Skill), 1u);
    EXPECT_EQ(Get<int32_t>(Wire(Request::Skill.id)[0], 5), SkillTables::kBlessing);
    EXPECT_FALSE(Tick(7));

    EXPECT_FALSE(native::IsSelfTargetSkill(SkillTables::kFireball));
    EXPECT_EQ(native::FindFallbackSelfBuffSkill(Own()), SkillTables::kAura);
}

TEST_F(Field, FoundsAPartyInvitesWhomItMayAndGivesTheOptionsBack) {
    const AutoPlayState& options = ClientPlayer().m_AutoPlay;
    MeetAt(50, ServerSays::OtherPlayer(0, "Bob"));
    const KNpc& wanted = MeetAt(90, ServerSays::OtherPlayer(0, Tcvn3("Kim") + "\xD9" + Tcvn3("Bảo")));
    settings.RU.Support = {.AutoParty = true, .CreateParty = true, .InviteNearby = true, .AcceptPartyInvite = true};
    settings.RU.Support.PartyNames = {"Kim Bảo"};
    EXPECT_TRUE(Tick());
    EXPECT_TRUE(options.autoParty && options.acceptApplicants && options.acceptInvitations);
    EXPECT_EQ(Asked(Request::Team), 1u);

    ClientPlayer().m_Team.m_bInTeam = true;
    g_Team.CreateTeam(Own().m_dwServerId, "Ann", 10, 1);
    g_Team.m_bOpen = true;
    EXPECT_TRUE(Tick(5));
    const Bytes invitation = Wire(Request::Team.id).back();
    EXPECT_EQ(Get<uint32_t>(invitation, invitation.size() - 4), wanted.m_dwServerId);
    g_Team.m_bOpen = false;
    EXPECT_FALSE(Tick(5)) << "nobody can join";

    logic.Stop();
    EXPECT_FALSE(options.autoParty || options.acceptApplicants || options.acceptInvitations);

    native::Session session;
    native::Party party;
    party.ProcessParty(session, settings.RU.Support);
    EXPECT_TRUE(party.NeedsPartyMaintenance());
    party.ReleasePartyOwnership(session);
    EXPECT_FALSE(party.NeedsPartyMaintenance());
}

// --- Fighting --------------------------------------------------------------------------------------------------------

TEST_F(Field, ChoosesItsTargetByThePlayersPriority) {
    KNpc &near = MeetAt(40, {.series = 3}), &weak = MeetAt(300), &far = MeetAt(-500, {.level = 16});
    MeetAt(20, {.row = 1, .kind = 3});
    near.m_nCurLife = 60;
    weak.m_nCurLife = 50;
    far.m_Gold.SetGoldCurrentType(1);
    far.m_nCurLife = 70;
    native::Session session;
    const auto target = [&](RUAutoCombatSettings combat) {
        settings.RU.Combat = combat;
        return &Npc[native::FindBestEnemyTarget(session, settings)];
    };
    EXPECT_EQ(target({}), &weak);
    EXPECT_EQ(target({.TargetPriority = 1}), &near);
    EXPECT_EQ(target({.TargetPriority = 1, .SkipCounterSeries = true}), &weak);
    EXPECT_EQ(target({.TargetPriority = 2}), &far);
    EXPECT_EQ(target({.TargetPriority = 2, .AvoidBoss = true}), &weak);
    EXPECT_EQ(target({.SweepRadius = 299}), &near);

    ClientPlayer().m_nSelectedNpc = far.m_nPoolIndex;
    EXPECT_EQ(target({}), &far) << "it stays with its target";
    far.State(NormalState::Hidden).time = 10;
    EXPECT_EQ(target({}), &weak);
    far.ClearNormalState();
    settings.Fight = {.FightRadius = 280, .FightVicinity = true};
    session.origin = {Beside(-230), kField};
    far.m_nActionState = NpcActionState::Death;
    EXPECT_EQ(target({}), &near) << "the weak one is too far from the origin";
}

TEST_F(Field, TakesTheFirstSkillThatAttacks) {
    const KNpc& monster = MeetAt(40);
    const auto skill = [&](PCAutoFightSettings fight) { return native::SelectAttackSkill(fight, monster); };
    for (const int useless : {0, 7, SkillTables::kVigour, SkillTables::kAura, SkillTables::kBlessing, kJump})
        EXPECT_EQ(skill({.RightHandSkill0 = useless, .RightHandSkill1 = 1}), 1) << useless;
    EXPECT_EQ(skill({.ManaSmallSkill0 = 10, .ManaSmallSkill1 = 10}), 0);
    EXPECT_EQ(skill({.DefenseMode = 1, .ManaSmallSkill0 = 10, .RightHandSkill0 = 1}), 10);
    EXPECT_EQ(skill({.BossMode = 1, .ManaSmallSkill1 = 10, .RightHandSkill0 = 1}), 10);
    EXPECT_EQ(skill({.RightHandSkill0 = kVolley, .RightHandSkill1 = 10}), 10) << "it holds no bow";
    EXPECT_EQ(skill({.RightHandSkill0 = kCharge, .RightHandSkill1 = 10}), 10) << "it has no horse";
    Own().m_nCurMana = 0;
    EXPECT_EQ(skill({.RightHandSkill0 = 10, .RightHandSkill1 = kLeap}), 10) << "it waits for mana";
}

TEST_F(Field, StrikesWithTheWeaponInHandAndOnlyWhenThePlayerHasChosenSo) {
    g_nHandSkill = SkillTables::kFireball;
    MeetAt(250);
    settings.Fight.FightMode = 1;
    EXPECT_FALSE(Tick());
    settings.Fight.RightHandSkill0 = 53;
    EXPECT_TRUE(Tick(1));
    ASSERT_EQ(Asked(Request::Skill), 1u);
    EXPECT_EQ(Get<int32_t>(Wire(Request::Skill.id)[0], 5), SkillTables::kFireball);
}

TEST_F(Field, ChangesPkStateApproachesAndStrikes) {
    const KNpc& monster = MeetAt(302);
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    settings.RU.Combat = {.ChangePkMode = true};
    EXPECT_TRUE(Tick());
    EXPECT_EQ(wire.size(), 1u);
    settings.RU.Combat.ChangePkMode = false;

    EXPECT_TRUE(Tick());
    EXPECT_EQ(TakeRunOrder(), Beside(302));
    settings.RU.Combat.ApproachEnabled = false;
    EXPECT_FALSE(Tick(0.5f));
    EXPECT_EQ(Asked(Request::Skill), 0u);

    Own().DoSpecial4(Beside(10).x, kStart.y);
    EXPECT_TRUE(Tick(0.5f));
    ASSERT_GE(Asked(Request::Skill), 1u);
    EXPECT_EQ(Get<uint32_t>(Wire(Request::Skill.id).back(), 1), monster.m_dwServerId);

    settings.RU.Train = {.Enable = true, .AttackWhileMoving = false, .Route = {{kStart.x + 107, kStart.y}}};
    EXPECT_TRUE(Tick(2)) << "it finishes what it has begun";
    logic.ClearCombatTarget();
    EXPECT_TRUE(Tick(2));
    EXPECT_EQ(TakeRunOrder(), Beside(107)) << "it is not at its point of the route";

    settings.RU.Train = {.Enable = true, .AttackOnRoute = false};
    EXPECT_FALSE(Tick(2)) << "although the route has no points";
}

static KObj& Drop(uint32_t id, MapPoint point, const char* name, int height = 1) {
    KObj& object = Object_[id];
    object.m_nIndex = object.m_dwId = id;
    object.m_Kind = ObjKind::Item;
    object.m_Place = Place::At(point);
    object.m_Name = name;
    object.m_Item = {.width = 1, .height = height};
    return object;
}

TEST_F(Field, DrawsItsWeaponOnlyAtAnEnemySoThatWhoStopsItInTheVillageCanShop) {
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    Own().SetFightMode(false);
    Backends rules(settings);
    rules.Start(AutoBackend::Native);
    settings.Pick.PickAll = true;
    Drop(1, kStart, "ring");
    rules.Tick(1);
    EXPECT_FALSE(Own().m_cFightMode);
    EXPECT_EQ(Asked(Request::PickUp), 0u) << "nor does it pick up there";
    Object_[1] = {};
    MeetAt(40);
    rules.Tick(9);
    EXPECT_TRUE(Own().m_cFightMode);
    EXPECT_EQ(Asked(Request::Skill), 1u);
}

TEST_F(Field, RidesAlongItsRouteAndFightsAsItsSkillOrThePlayerDemands) {
    server.Give({.detail = 10, .width = 2, .height = 3, .parts = 1 << 10}, 1, {ItemPlace::Worn, 10});
    settings.RU.Train = {.Enable = true, .Route = {{kStart.x + 300, kStart.y}}};
    const struct {
        int skill;
        bool dismounts, fightsMounted;
    } rows[] = {
        {SkillTables::kFireball, false, true},
        {SkillTables::kFireball, true, false},
        {kCharge, true, true},
        {kLeap, false, false},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(&row - rows);
        settings.Fight = {.FightMode = 1, .RightHandSkill0 = row.skill};
        settings.RU.Combat.DismountBeforeFight = row.dismounts;
        Own().m_bRideHorse = false;
        Tick(5);
        EXPECT_TRUE(Own().m_bRideHorse);

        KNpc& monster = MeetAt(100);
        Forget();
        for (int tick = 0; tick < 100; tick++) Tick(0.1f);
        EXPECT_EQ(Own().m_bRideHorse, row.fightsMounted);
        EXPECT_EQ(Asked(Request::Ride), row.fightsMounted ? 0u : 1u) << "it stays on foot";
        EXPECT_GE(Asked(Request::Skill), 1u);
        monster.m_nActionState = NpcActionState::Death;
    }
}

TEST_F(Field, WhomItComesNoNearerToItLaysAsideLongerEachTimeUnlessHeComes) {
    KNpc& monster = MeetAt(320);  // behind a rock
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    const auto secondsUntil = [&](bool runs) {
        int steps = 0;
        while (Tick(0.5f) != runs && steps < 1000) steps++;
        return steps / 2;
    };
    for (const int rest : {0, 120, 240}) {
        EXPECT_NEAR(secondsUntil(true), rest, 1);
        EXPECT_NEAR(secondsUntil(false), 5, 1);
    }
    EXPECT_EQ(Asked(Request::Skill), 0u);
    monster.DoSpecial4(Beside(299).x, kStart.y);
    EXPECT_TRUE(Tick(1));
    EXPECT_EQ(Asked(Request::Skill), 1u);
}

TEST_F(Field, TurnsFromWhomItsBlowsDoNotHurt) {
    KNpc& monster = MeetAt(60);
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = kThiefSkillId};
    for (int second = 0; second < 200; second++) ASSERT_TRUE(Tick(1)) << "a theft is not meant to";
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    const int mana = std::exchange(Own().m_nCurMana, 0);
    for (int second = 0; second < 200; second++) EXPECT_FALSE(Tick(1));
    Own().m_nCurMana = mana;
    for (int second = 0; second < 300; second++) {
        monster.m_nCurLife = 50 + second % 3;
        ASSERT_TRUE(Tick(1)) << "it heals, but is hurt";
    }
    int seconds = 0;  // behind a rock
    while (Tick(1) && seconds < 1000) seconds++;
    EXPECT_NEAR(seconds, 20, 2);
}

TEST_F(Field, RunsToOneGoalAfterTheOther) {
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    settings.Support.ReturnOldPlace = true;
    settings.Pick = {.PickAll = true, .RunToPick = true};
    const auto goals = [&] {
        std::set<int> goals;
        for (int tick = 0; tick < 20; tick++) {
            Tick(0.1f);
            if (const MapPoint order = TakeRunOrder(); order != MapPoint()) goals.insert(order.x - kStart.x);
        }
        return goals;
    };
    Own().DoSpecial4(Beside(300).x, kStart.y);
    KNpc& first = MeetAt(340);
    Tick();
    KNpc& second = MeetAt(700);
    EXPECT_EQ(goals(), std::set<int>()) << "the old place waits";
    first.DoDeath();
    EXPECT_EQ(goals(), std::set{700}) << "also between two enemies";

    Drop(1, Beside(520), "ring");
    Drop(2, Beside(100), "ring");
    Tick(0.5f);
    TakeRunOrder();
    EXPECT_EQ(goals(), std::set{100}) << "the enemy waits";
    Own().DoSpecial4(Beside(320).x, kStart.y);
    EXPECT_EQ(goals(), std::set{100}) << "what is nearer now does too";
    second.DoDeath();
    Own().DoSpecial4(Beside(290).x, kStart.y);
    Tick(3);
    EXPECT_EQ(goals(), std::set{100}) << "and the old place";
}

TEST_F(Field, FightsForTenSecondsAfterAThingThatItCouldNotGetTo) {
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    settings.Pick = {.PickAll = true, .RunToPick = true};
    for (int thing = 1; thing <= 4; thing++) Drop(thing, Beside(100 + thing), "ring");
    KNpc& enemy = MeetAt(500);
    const auto goals = [&](int seconds) {
        std::string goals;
        for (int tick = 0; tick < 10 * seconds; tick++) {
            Tick(0.1f);
            const int goal = TakeRunOrder().x - kStart.x;
            const char name = goal < 0 ? 0 : goal > 200 ? 'e' : static_cast<char>('0' + goal - 100);
            if (name && !goals.ends_with(name)) goals += name;
        }
        return goals;
    };
    EXPECT_EQ(goals(8), "1e");
    enemy.DoSpecial4(Beside(400).x, kStart.y);
    EXPECT_EQ(goals(4), "e");
    enemy.DoSpecial4(Beside(350).x, kStart.y);
    EXPECT_EQ(goals(3), "e");
    EXPECT_EQ(goals(3), "e2");
    enemy.DoDeath();
    EXPECT_EQ(goals(12), "234") << "without an enemy it goes for the next at once";
}

TEST_F(Field, GoesBackToTheOldPlaceUnlessItOrThePlayerFights) {
    Own().DoSpecial4(Beside(300).x, kStart.y);
    KNpc& enemy = MeetAt(340);
    settings.Support.ReturnOldPlace = true;
    const auto goesBack = [&] {
        TakeRunOrder();
        for (int tick = 0; tick < 50; tick++) Tick(0.1f);
        return TakeRunOrder() == kStart;
    };
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    EXPECT_FALSE(goesBack());
    settings.Fight.RightHandSkill0 = kVolley;
    EXPECT_TRUE(goesBack()) << "without a bow it cannot fight on";
    settings.Fight = {};
    Own().m_nAttackTarget = enemy.m_nPoolIndex;
    EXPECT_FALSE(goesBack()) << "the player fights";
}

TEST_F(Field, StaysWithWhomItFollows) {
    MeetAt(0, ServerSays::OtherPlayer(0, "Bo"));
    MeetAt(400);
    MeetAt(-300, {.row = 1, .kind = 3, .name = "old smith"});
    Drop(1, Beside(200), "ring");
    settings.RU.Support = {.FollowPlayer = true, .FollowName = "Bo"};
    settings.RU.Train = {.Enable = true, .Route = {{kStart.x - 300, kStart.y}}};
    settings.RU.Npc = {.Enable = true, .NpcName = "smith"};
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    settings.Pick = {.PickAll = true, .RunToPick = true};
    for (int tick = 0; tick < 50; tick++) Tick(0.1f);
    EXPECT_EQ(TakeRunOrder(), MapPoint());
    MeetAt(250);
    EXPECT_TRUE(Tick(1));
    EXPECT_EQ(Asked(Request::Skill), 1u) << "from where it stands";
}

TEST_F(Field, GoesItsOwnWayWhileNoneLeadsToWhomItFollows) {
    struct NoWays : PathPort {
        bool HasPathGrid() const override { return true; }
        bool WalkPath(MapCell, MapCell) override { return false; }
    };
    Plug<NoWays>(g_pAssistant);
    MeetAt(0, ServerSays::OtherPlayer(0, "Bo"));
    MeetAt(700);
    Own().DoSpecial4(Beside(300).x, kStart.y);
    settings.RU.Support = {.FollowPlayer = true, .FollowName = "Bo"};
    settings.Fight = {.FightMode = 1, .RightHandSkill0 = SkillTables::kFireball};
    for (int tick = 0; tick < 50; tick++) Tick(0.1f);
    EXPECT_EQ(TakeRunOrder(), Beside(700));
    Plug<StraightWays>(g_pAssistant);
    Tick(6);
    EXPECT_EQ(TakeRunOrder(), kStart) << "that was a moment's";
}

TEST_F(Field, GoesRoundObstaclesToItsLeaderAndBackToWhereItBegan) {
    struct Ways : PathPort {
        int searched = 0;
        bool HasPathGrid() const override { return true; }
        bool WalkPath(MapCell, MapCell) override { return ++searched; }
    };
    const Ways& ways = Plug<Ways>(g_pAssistant);
    MeetAt(0, ServerSays::OtherPlayer(0, "Bo"));
    Own().DoSpecial4(Beside(300).x, kStart.y);
    const std::function<void()> wishes[] = {
        [&] { settings.RU.Support = {.FollowPlayer = true, .FollowName = "Bo", .FollowRadius = 0}; },
        [&] { settings.Fight.FightVicinity = true; },
        [&] { settings.Support.ReturnOldPlace = true; },
    };
    for (const auto& wish : wishes) {
        settings = {};
        wish();
        const int before = ways.searched;
        EXPECT_TRUE(Tick(2));
        EXPECT_EQ(ways.searched, before + 1) << &wish - wishes;
    }
}

TEST_F(Field, FightsWhereItIsWhenItDoesNotGetBackToWhereItBegan) {
    settings.Fight = {
        .FightMode = 1, .RightHandSkill0 = SkillTables::kFireball, .FightRadius = 100, .FightVicinity = true};
    Own().DoSpecial4(Beside(300).x, kStart.y);
    MeetAt(350);
    ClientPlayer().m_MenuState.m_State = MenuState::Trading;
    for (int second = 0; second < 60; second++) Tick(1);
    ClientPlayer().m_MenuState = {};
    int seconds = 0;
    for (; seconds < 60 && !Asked(Request::Skill); seconds++) Tick(1);
    EXPECT_NEAR(seconds, 31, 2) << "a trade only holds it up";
}

// --- Loot ------------------------------------------------------------------------------------------------------------

TEST(Loot, IsAllowedByTheFirstRuleThatSpeaksOfIt) {
    const auto object = [](ObjKind kind, const char* name, int grade, GroundItem item) {
        KObj made;
        made.m_Kind = kind;
        made.m_Name = Tcvn3(name);
        made.m_nColorIndex = grade;
        made.m_Item = item;
        return made;
    };
    const std::pair<char, KObj> ground[] = {
        {'m', object(ObjKind::Money, "50", 0, {})},
        {'p', object(ObjKind::Item, "Thuốc", 0, {.money = 20, .genre = 1})},
        {'s', object(ObjKind::Item, "Kiếm", 1, {.money = 500})},
        {'r', object(ObjKind::Item, "Nhẫn", 2, {.detail = 3})},
        {'b', object(ObjKind::Box, "Rương", 0, {})},
    };
    const struct {
        PCAutoPickSettings pick;
        RUAutoLootSettings loot;
        const char* allowed;
    } rows[] = {
        {{.PickAll = true}, {}, "mpsr"},
        {{.PickAll = true, .PickAllType = 2}, {}, "sr"},
        {{.PickAll = true, .PickAllType = 3}, {}, "r"},
        {{.PickAll = true}, {.SkipByName = true, .SkipNames = {"", "uốc"}}, "msr"},
        {{.PickAll = true}, {.AdvancedFilter = true}, "mpr"},
        {{.PickAll = true, .PickBlueOnly = true}, {}, "s"},
        {{}, {.PickQuestByName = true, .Names = {"Kiếm"}}, "sr"},
        {{.PickFilter = true, .PickJewelry = false}, {}, "mpsr"},
        {{.PickJewelry = false, .PickPrice = true, .PriceValue = 500}, {}, "s"},
        {{.PickAllType = 0, .PickJewelry = false, .PickLevel = true, .LevelValue = 2}, {}, "mr"},
        {{.PickJewelry = false}, {.AdvancedFilter = true, .SkipPurple = false, .KeepPurple = true}, "s"},
        {{.PickJewelry = false}, {.AdvancedFilter = true, .KeepBySeries = true}, "r"},
    };
    for (const auto& row : rows) {
        std::string allowed;
        for (const auto& [letter, thing] : ground)
            if (native::IsObjectAllowedByPickSettings(thing, row.pick, row.loot)) allowed += letter;
        EXPECT_EQ(allowed, row.allowed) << "row " << &row - rows;
    }
}

TEST_F(Field, PicksWhatItHasChosenAndNotWhatLiesNearer) {
    const auto drop = [&](uint32_t id, int x, const char* name, int height = 1) -> KObj& {
        return Drop(id, Beside(x), name, height);
    };
    drop(1, 10, "junk");
    drop(2, 12, "pike", 50);
    drop(3, 14, "his").m_dwOwnerId = 77;
    drop(4, 64, "ring");
    settings.Pick = {.PickAll = true, .RunToPick = true};
    settings.RU.Loot = {.SkipByName = true, .SkipNames = {"junk"}};

    EXPECT_TRUE(Tick());
    EXPECT_EQ(TakeRunOrder(), Beside(64));
    drop(4, 62, "ring");
    EXPECT_TRUE(Tick(1));
    ASSERT_EQ(Asked(Request::PickUp), 1u);
    EXPECT_EQ(Get<uint32_t>(Wire(Request::PickUp.id)[0], 4), 4u);

    for (int tick = 0; tick < 40; tick++) Tick(0.5f);
    EXPECT_LT(Asked(Request::PickUp), 15u) << "what the server refuses is laid aside";
    drop(5, 50, "shoes");
    EXPECT_TRUE(Tick(1));

    Own().SetFightMode(false);
    EXPECT_FALSE(Tick(1));
}

// --- People and ways -------------------------------------------------------------------------------------------------

TEST_F(Field, WorksThroughAPersonsMenusAsOftenAsAskedAndAgainAfterAChange) {
    MeetAt(90, {.row = 1, .kind = 3, .name = "old smith"});
    g_bUISelLastSelCount = 3;
    g_bUISelIntelActiveWithServer = true;
    settings.RU.Npc = {.Enable = true, .NpcName = "smith", .ClickRepeat = 2, .ClickMenu = true, .Menus = {2, 1}};
    settings.RU.Npc.MenuCount = 2;
    struct Screen : ScreenPort {
        bool asks = false;
        bool CheckOpenUI(ServiceWindow window) const override { return asks && window == ServiceWindow::NpcDialog; }
        void CloseOpenUI(ServiceWindow window) override { asks &= window != ServiceWindow::NpcDialog; }
    };
    Screen& screen = Plug<Screen>(g_pScreen);
    const auto play = [&] {
        std::string said;
        for (int tick = 0, left = 0; tick < 40; tick++) {
            Tick(0.5f);
            for (const Bytes& message : std::exchange(wire, {})) {
                if (message[0] == Request::DialogNpc.id) said += '*', left = 2;
                if (message[0] == Request::SelectAnswer.id) said += std::to_string(Get<int32_t>(message, 1));
            }
            if (!screen.asks) screen.asks = left-- > 0;
        }
        return said;
    };
    EXPECT_EQ(play(), "*21*21");
    EXPECT_EQ(play(), "");
    screen.asks = true;
    EXPECT_EQ(play(), "") << "that question is for the player";
    screen.asks = false;
    settings.RU.Npc.Menus = {2, 3};
    EXPECT_EQ(play(), "*2*2") << "there is no fourth answer";
    settings.RU.Npc.Menus = {2, 1, 0};
    settings.RU.Npc.MenuCount = 3;
    screen.asks = false;
    EXPECT_EQ(play(), "*21*21") << "nobody asks a third time";
    settings.RU.Npc.ClickMenu = false;
    EXPECT_EQ(play(), "**");
}

TEST_F(Field, BuysAtAPersonAsManyAsToldAndAgainAfterAChange) {
    MeetAt(20, {.row = 1, .kind = 3, .name = "grocer"});
    ClientPlayer().m_BuyInfo = {.shops = {0}, .tabCount = 1};
    server.SetMoney(1'000'000, 0);
    settings.RU.Npc = {.Enable = true, .NpcName = "grocer", .BuyNpcItem = true, .NpcItemName = "life potion"};
    const auto bought = [&](int count) {
        settings.RU.Npc.BuyCount = count;
        const int before = CountInventoryAutoItem(AutoItemKind::Life);
        for (int step = 0; step < 400; step++) {
            Tick(0.1f);
            for (const Bytes& request : std::exchange(wire, {})) {
                if (request[0] != Request::Buy.id) continue;
                const uint32_t potion = server.bag.NewId();
                server.Say(server.bag.Give({potion, kLifePotion, 1, {ItemPlace::Bag, request[2], request[1]}}));
                server.Say(server.bag.Join(potion));
            }
            server.Run(100ms);
        }
        return CountInventoryAutoItem(AutoItemKind::Life) - before;
    };
    for (const int count : {0, 1, 12, 160}) EXPECT_EQ(bought(count), count);
    logic.ResumeAfterManualMovement();
    EXPECT_EQ(bought(160), 0);
}

TEST_F(Field, WalksItsRouteRoundOrToItsEnd) {
    const auto goesFrom = [&](int x) {
        Own().DoSpecial4(Beside(x).x, kStart.y);
        return Tick(1) ? TakeRunOrder() : MapPoint{};
    };
    RUAutoTrainSettings& train = settings.RU.Train;
    train = {.Enable = true, .Route = {{kStart.x + 200, kStart.y}, {kStart.x - 200, kStart.y, kField}}};
    EXPECT_EQ(goesFrom(136), Beside(200));
    EXPECT_EQ(goesFrom(137), Beside(-200));
    EXPECT_EQ(goesFrom(-200), Beside(200));

    train.CircularRoute = false;
    EXPECT_EQ(goesFrom(200), Beside(-200));
    EXPECT_EQ(goesFrom(-200), MapPoint{});
    train.WanderAroundRoute = true;
    EXPECT_EQ(goesFrom(0), Beside(-200 - 64, -64));
    train.Route[1].Map = kTown;
    EXPECT_EQ(goesFrom(0), MapPoint{});

    settings.Fight.FightVicinity = true;
    EXPECT_EQ(goesFrom(64), kStart);
    EXPECT_EQ(goesFrom(63), MapPoint{});
}

TEST_F(Field, PassesOverAPointOfItsRouteToWhichNoWayLeads) {
    settings.RU.Train = {.Enable = true, .Route = {{kStart.x + 300, kStart.y}, {kStart.x - 300, kStart.y}}};
    int seconds = 0;
    for (; seconds < 60 && TakeRunOrder() != Beside(-300); seconds++) Tick(1);
    EXPECT_NEAR(seconds, 30, 2);

    settings.RU.Train = {.Enable = true, .CircularRoute = false, .Route = {{kStart.x + 200, kStart.y}}};
    Tick(1);
    EXPECT_EQ(TakeRunOrder(), Beside(200)) << "a new point is another matter";
}

TEST_F(Field, LeavesItsRouteForLootUntilThatIsGone) {
    settings.RU.Train = {.Enable = true, .Route = {{kStart.x - 300, kStart.y}}};
    settings.Pick = {.PickAll = true};
    const struct {
        bool runs;
        int x, goal;
    } rows[] = {{true, 300, 300}, {false, 300, -300}, {false, 110, 110}};
    for (const auto& row : rows) {
        settings.Pick.RunToPick = row.runs;
        KObj& ring = Drop(1, Beside(row.x), "ring");
        const auto ordersLead = [&](int x) {
            int orders = 0;
            for (int tick = 0; tick < 60; tick++) {
                Tick();
                if (const MapPoint order = TakeRunOrder(); order != MapPoint()) orders += order == Beside(x) ? 1 : 1000;
            }
            return orders > 0 && orders < 1000;
        };
        Tick(2);
        TakeRunOrder();
        EXPECT_TRUE(ordersLead(row.goal)) << &row - rows;
        ring = {};
        Tick(2);
        TakeRunOrder();
        EXPECT_TRUE(ordersLead(-300)) << &row - rows;
    }
}

TEST_F(Field, StopsWhereItIsWhenItIsSwitchedOff) {
    settings.RU.Train = {.Enable = true, .Route = {{kStart.x - 300, kStart.y}}};
    Tick();
    Forget();
    logic.Stop();
    EXPECT_EQ(Own().m_nCmdKind, NPCCMD::Stand);
    ASSERT_EQ(Asked(Request::Run), 1u);
    EXPECT_EQ(Get<int>(Wire(Request::Run.id)[0], 1), kStart.x);
}
