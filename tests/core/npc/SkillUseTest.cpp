#include "core/npc/NpcPlace.h"
#include "core/npc/WeaponKey.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"
#include "tests/core/npc/NpcRig.h"

#include <random>

namespace {

struct Blows {
    std::vector<int> strikes;  // the steps, from 1, in which a missile appeared
    int end = 0;               // the step after which it stood ready
    bool operator==(const Blows&) const = default;
};

void PrintTo(const Blows& blows, std::ostream* out) {
    *out << testing::PrintToString(blows.strikes) << ", end " << blows.end;
}

Blows Watch(NpcRig& rig, KNpc& caster) {
    Blows blows;
    do {
        const int before = MissleSet.GetCount();
        rig.Step();
        blows.end++;
        blows.strikes.insert(blows.strikes.end(), std::max(MissleSet.GetCount() - before, 0), blows.end);
    } while (blows.end < 100 && !(caster.m_bReady && caster.m_nActionState == NpcActionState::Stand));
    rig.Step(31);  // the missiles go
    return blows;
}

}  // namespace

// Attacks and spells take 20 frames; the target is 120 pixels to the east.
TEST(KNpcSkill, EachFormStrikesInItsFrames) {
    const struct {
        int skill;
        Blows blows;
        int moved;
    } rows[] = {
        {kBolt, {{12}, 20}, 0},
        {kSlash, {{12}, 20}, 0},
        {kInstant, {{1}, 1}, 0},
        {kBlur, {{12}, 20}, 0},
        {kLongRun, {{5}, 5}, 93},   // three steps of 31, arrival, strike
        {kShortRun, {{3}, 3}, 62},  // its time is up after two
        {kJumpAttack, {{10 + 12}, 22}, 120},
        {kThreeHits, {{2, 2 + 6, 2 + 6 + 10}, 18}, 0},
        {kNoHits, {{}, 1}, 0},
        {kLeap, {{}, 10}, 120},
        {kDash, {{}, 1}, 50},
        {kNoForm, {{}, 1}, 0},
    };
    NpcRig rig;
    const int target = rig.Monster({5520, 10752}).m_nPoolIndex;
    for (const auto& row : rows) {
        for (const MapPoint aim : {MapPoint{5520, 10752}, {kAimAtNpc, target}}) {
            SCOPED_TRACE(testing::Message() << "skill " << row.skill << " at " << aim.x);
            KNpc& goblin = rig.Monster();
            rig.Cast(goblin, row.skill, aim.x, aim.y);
            EXPECT_EQ(Watch(rig, goblin), row.blows);
            EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5400 + row.moved, 10752}));
            EXPECT_FALSE(rig.pictures.Of(goblin).trail);
        }
    }
}

TEST(KNpcSkill, SpeedShortensTheAnimation) {
    const struct {
        int skill, speed, serverSpeed;
        Blows blows;
    } rows[] = {
        {kSlash, 100, -1, {{6}, 10}},        {kBolt, 100, 300, {{3}, 5}}, {kSlash, -100, -1, {{12}, 20}},
        {kSlash, 1900, -1, {{1}, 1}},        {kBlur, 5000, -1, {{1}, 1}}, {kBolt, -200, -1, {{1}, 1}},
        {kJumpAttack, 1900, -1, {{11}, 11}},
    };
    NpcRig rig;
    for (const auto& row : rows) {
        KNpc& goblin = rig.Monster();
        (row.skill == kBolt ? goblin.m_nCurCastSpeed : goblin.m_nCurAttackSpeed) = row.speed;
        (row.skill == kBolt ? goblin.m_shCastSpeedOverride : goblin.m_shAttackSpeedOverride) = row.serverSpeed;
        rig.Cast(goblin, row.skill, 5520, 10752);
        EXPECT_EQ(Watch(rig, goblin), row.blows) << row.skill << " at speed " << row.speed;
    }
}

TEST(KNpcSkill, AnAttackThatIsBrokenOffLeavesNothingBehind) {
    NpcRig rig;
    for (const int skill : {kBolt, kBlur, kLongRun, kJumpAttack, kThreeHits}) {
        KNpc& goblin = rig.Monster();
        rig.Cast(goblin, skill, 5520, 10752);
        rig.Step();
        goblin.m_SkillList.Clear();
        EXPECT_EQ(Watch(rig, goblin).strikes.size(), 0u) << skill;
        EXPECT_TRUE(goblin.m_bReady) << skill;
    }

    KNpc& goblin = rig.Monster();
    rig.Cast(goblin, kThreeHits, 5520, 10752);
    rig.Step(10);
    goblin.ProcNetCommand(NPCCMD::Sit);
    rig.Step(31);
    rig.Cast(goblin, kThreeHits, 5520, 10752);
    EXPECT_EQ(Watch(rig, goblin).strikes.size(), 3u);
}

TEST(KNpcSkill, NothingLeapsOrFliesAtATargetThatHasGone) {
    NpcRig rig;
    KNpc& target = rig.Monster({5520, 10752});
    UnplaceNpc(target.m_nPoolIndex);
    for (const int skill : {kBolt, kLongRun, kJumpAttack, kLeap, kDash}) {
        KNpc& goblin = rig.Monster();
        rig.Cast(goblin, skill, kAimAtNpc, target.m_nPoolIndex);
        EXPECT_EQ(Watch(rig, goblin).strikes.size(), 0u) << skill;
        EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5400, 10752})) << skill;
    }
}

TEST(KNpcSkill, AWallInFrontStopsJumpsAndDashes) {
    NpcRig rig;
    rig.place.Block(5410, 10752);
    for (const int skill : {kJumpAttack, kLeap, kDash}) {
        KNpc& goblin = rig.Monster();
        rig.Cast(goblin, skill, 5520, 10752);
        EXPECT_EQ(Watch(rig, goblin), (Blows{{}, 1})) << skill;
        EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5400, 10752})) << skill;
    }
}

TEST(KNpcSkill, OnlyTheOwnCharacterPaysAndCoolsItsButtonDown) {
    NpcRig rig;
    KNpc& other = rig.OtherPlayer();
    other.m_nCurMana = 0;
    rig.Cast(other, kBolt, 5520, 10752);
    EXPECT_EQ(Watch(rig, other).strikes.size(), 1u);
    EXPECT_TRUE(rig.buttons.readyAt.empty());

    KNpc& own = rig.own;
    own.State(NormalState::Hidden).time = 1;
    rig.Cast(own, kBolt, 5376, 10600);
    rig.Step();
    const uint32_t castAt = SubWorld.m_dwFrame;
    EXPECT_EQ(std::tuple(own.m_nAction, own.m_nDir, own.m_nCurMana), std::tuple(NpcAction::Magic, 32, 270));
    EXPECT_EQ(rig.buttons.readyAt[kBolt], castAt + 40);
    EXPECT_FALSE(own.IsHidden());

    rig.Step(37);
    own.SendSerCommand(NPCCMD::Walk, 5000, 10752);
    rig.Step();
    rig.Cast(own, kBolt, 5376, 10600);
    rig.Step();
    EXPECT_EQ(own.m_nActionState, NpcActionState::Walk) << "a frame too early";

    own.m_bRideHorse = true;
    rig.Cast(own, kBolt, 5376, 10600);
    rig.Step();
    EXPECT_EQ(rig.buttons.readyAt[kBolt], castAt + 40 + 90);
    EXPECT_EQ(own.m_SkillList.Find(kBolt)->NextCastTime, castAt + 40);
}

TEST(KNpcSkill, WhatIsLeftOfACoolDownIsLeftOnTheClockOfTheNextMap) {
    NpcRig rig;
    const auto enter = [&](uint32_t clock) { rig.Receive(ServerSays::World(1, 5376, 10752, clock)); };
    enter(5'000'000);
    KSkillListItem &used = *rig.own.m_SkillList.Find(kBolt), &rested = *rig.own.m_SkillList.Find(kSlash);
    used.NextCastTime = 5'000'030;
    used.HorseNextCastTime = 5'000'080;
    rested.NextCastTime = 4'000'000;
    for (const uint32_t clock : {20u, 7'000'000u}) {
        enter(clock);
        EXPECT_EQ(used.NextCastTime, clock + 30);
        EXPECT_EQ(used.HorseNextCastTime, clock + 80);
        EXPECT_TRUE(rig.own.m_SkillList.CanCast(kSlash, clock));
    }
}

TEST(KNpcSkill, TheOwnCharacterIsRefused) {
    const struct {
        const char* why;
        int skill;
        void (*prepare)(KNpc&);
        const char* told;
    } rows[] = {
        {"peace", kBolt, [](KNpc& own) { own.SetFightMode(false); }, nullptr},
        {"confusion", kBolt, [](KNpc& own) { own.State(NormalState::RandomMove).time = 1; }, nullptr},
        {"a knock-back", kBolt, [](KNpc& own) { own.DoHurt(5, 5376, 10752); }, nullptr},
        {"mana", kBolt, [](KNpc& own) { own.m_nCurMana = 30; }, "Khong du mana de dung ky nang 3. Can 30, hien co 30."},
        {"level", kMasters, [](KNpc& own) { own.SetActiveSkill(own.m_SkillList.FindSame(kSlash)); }, " 50. "},
    };
    for (const auto& row : rows) {
        NpcRig rig;
        row.prepare(rig.own);
        rig.Cast(rig.own, row.skill, 5520, 10752);
        EXPECT_EQ(Watch(rig, rig.own).strikes.size(), 0u) << row.why;
        const auto told = rig.SystemMessages();
        ASSERT_EQ(told.size(), row.told ? 1u : 0u) << row.why;
        EXPECT_TRUE(!row.told || told[0].find(row.told) != std::string::npos) << told[0];
    }
}

TEST(KNpcSkill, EachCostHasItsPool) {
    NpcRig rig;
    EXPECT_TRUE(rig.own.Cost(NPCATTRIB::Life, 499, true));
    EXPECT_TRUE(rig.own.Cost(NPCATTRIB::Life, 100));
    EXPECT_TRUE(rig.own.Cost(NPCATTRIB::Stamina, 199));
    EXPECT_TRUE(rig.own.Cost(NPCATTRIB{3}, 1)) << "paid elsewhere, if at all";
    EXPECT_EQ(std::tuple(rig.own.m_nCurLife, rig.own.m_nCurMana, rig.own.m_nCurStamina), std::tuple(400, 300, 1));
}

TEST(KNpcSkill, TheAuraIsToldToTheServer) {
    NpcRig rig;
    for (const auto& [asked, set] : {std::pair<int, int>{kAura, kAura}, {kBolt, 0}, {kAura, kAura}, {-3, 0}}) {
        rig.Forget();
        rig.own.SetAuraSkill(asked);
        EXPECT_EQ(rig.own.m_nAuraSkill, set);
        EXPECT_EQ(rig.sent, std::vector<CoreRig::Bytes>({{105, static_cast<uint8_t>(set), 0, 0, 0}}));
        EXPECT_EQ(rig.wire.size(), 1u);
    }
    rig.own.SetAuraSkill(1500);
    EXPECT_EQ(rig.sent.size(), 1u) << "beyond the table: nothing is sent";
}

TEST(KNpcSkill, TheWeaponNamesThePlainAttack) {
    NpcRig rig([](GameFolder& files) { files.AddLoose("settings/clientweaponskill.txt", "SkillId\n53\n2\n"); });
    g_nHandSkill = 1;
    KNpc& other = rig.OtherPlayer();
    other.m_nWeaponType = 2;
    EXPECT_EQ(other.GetCurActiveWeaponSkill(), 2);
    EXPECT_EQ(rig.own.GetCurActiveWeaponSkill(), 1);
    EXPECT_EQ(rig.Monster().GetCurActiveWeaponSkill(), 0);
    EXPECT_EQ(OwnWeaponKey(), kBareHand);

    g_nMeleeWeaponSkill[2] = 31;
    g_nRangeWeaponSkill[2] = 32;
    const struct {
        int type, kind, skill, key;
    } rows[] = {{0, 2, 31, 2}, {1, 2, 32, 102}, {0, 6, 0, kBareHand}, {1, 100, 0, 200}};
    KItem& weapon = rig.Wear(EquipPart::Weapon, EquipmentKind::MeleeWeapon);
    for (const auto& row : rows) {
        weapon.m_DetailType = row.type;
        weapon.m_ParticularType = row.kind;
        EXPECT_EQ(std::pair(rig.own.GetCurActiveWeaponSkill(), OwnWeaponKey()), std::pair(row.skill, row.key));
    }
}

TEST(KNpcSkill, StealingEndsHoweverShortItIs) {
    constexpr int kSteal = kLastSkill + 1;
    NpcRig rig([](GameFolder& files) { files.AddLoose("settings/thiefskill.txt", "SkillId\tTimePerCast\n17\t40\n"); });
    const int victim = rig.Monster().m_nPoolIndex;
    for (const auto& [frames, stroke, end] : {std::tuple{20, 12, 20}, {0, 1, 1}}) {
        KNpc& thief = rig.Monster();
        thief.m_nAttackFrames = frames;
        const uint32_t start = SubWorld.m_dwFrame;
        rig.Cast(thief, kSteal, kAimAtNpc, victim);
        EXPECT_EQ(rig.StepUntilReady(thief), end);
        EXPECT_EQ(thief.m_SkillList.Find(kSteal)->NextCastTime, start + stroke + 40);
    }
}

TEST(KNpcSkill, AMeleeOfEverythingSettles) {
    NpcRig rig;
    std::mt19937 random(5);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    const auto somewhere = [&] { return MapPoint{4500 + below(1750), 10000 + below(1500)}; };
    for (int wall = 0; wall < 150; wall++) rig.place.Block(somewhere().x, somewhere().y);

    constexpr int kCrowd = 12;
    int map = 1, deaths = 0;
    for (int frame = 0; frame < 3000; frame++) {
        const MapPoint point = below(30) ? somewhere() : MapPoint{below(2) ? INT32_MAX : INT32_MIN, INT32_MAX};
        if (NpcSet.GetCount() < kCrowd) rig.Monster({5200 + below(400), 10500 + below(400)}, below(4));
        if (frame % 700 == 699) rig.Receive(ServerSays::World(map = 3 - map, 5376, 10752, SubWorld.m_dwFrame));
        if (!rig.own.IsPlaced() || rig.own.m_nRegionId != RegionId(10, 10)) {
            SubWorld.LoadMapC(map, RegionId(10, 10), true);
            PlaceNpc(rig.own.m_nPoolIndex, Place::At(NpcRig::kHome));
        }

        KNpc* npc = FindNpc(1 + below(kCrowd));
        if (npc && !npc->IsPlaced()) NpcSet.Remove(npc->m_nPoolIndex), npc = nullptr;
        if (npc) npc->MarkSynced();
        switch (npc ? below(12) : -1) {
            case -1: break;
            case 0: npc->SendSerCommand(static_cast<NPCCMD>(1 + below(4)), point.x, point.y); break;
            case 1: npc->ProcNetCommand(NPCCMD::Hurt, below(12) - 2, point.x, point.y); break;
            case 2: npc->ProcNetCommand(NPCCMD::Death), deaths++; break;
            case 3: npc->ProcNetCommand(below(2) ? NPCCMD::Sit : NPCCMD::Revive); break;
            case 4: npc->m_SkillList.Clear(); break;
            default:
                const int skill = 1 + below(kLastSkill);
                npc->m_SkillList.SetSkillLevel(skill, 1);
                below(2) ? rig.Cast(*npc, skill, point.x, point.y)
                         : rig.Cast(*npc, skill, kAimAtNpc, below(kCrowd + 2));
        }
        rig.Step();
        if (frame % 100 == 0) ExpectCellsInOrder();
    }

    rig.Step(100);
    ExpectCellsInOrder();
    EXPECT_GT(deaths, 100);
    EXPECT_EQ(MissleSet.GetCount(), 0);
    for (const KNpc& npc : Npc) EXPECT_TRUE(!npc.IsPlaced() || npc.IsDead() || npc.m_bReady) << npc.m_nPoolIndex;
}
