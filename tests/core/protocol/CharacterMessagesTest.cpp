#include "base/text/Literals.h"
#include "core/item/KItemChangeRes.h"
#include "core/player/Errand.h"
#include "core/protocol/ServerFeedback.h"
#include "net/BridgePort.h"
#include "tests/core/protocol/InWorld.h"

using ServerSays::StillThere;

namespace {

struct Characters : InWorld {
    /// A standing monster of level 1.
    static Message Full(uint32_t id, MapPoint at = {5500, 10700}, std::string_view name = "goblin") {
        Message record = Record(Id::SyncNpc, 56 + name.size());
        return record.Put(6, 80)
            .Put(10, 100)
            .Put<uint8_t>(23, 1)
            .Put(34, at.x)
            .Put(38, at.y)
            .Put(42, id)
            .Put(46, 1)
            .Text(50, name);
    }
    static Message Look(uint32_t id) { return Record(Id::SyncPlayer).Put(1, id); }
    static Message States(uint32_t id, int first) { return Record(Id::UpdateNpcState).Put(1, first).Put(145, id); }
    static Message OwnAt(int x, int y) {
        return Record(Id::SyncNpcMinPlayer).Put(5, x).Put(9, y).Put(13, x % 32 * 1024).Put(17, y % 32 * 1024);
    }
    static int Holders(MapPoint point) {
        const Place place = Place::At(point);
        return SubWorld.m_Region.at(place.region).GetRef(place.column, place.row, MOVE_OBJ_KIND::Npc);
    }
};

}  // namespace

// --- Descriptions ---

TEST_F(Characters, OneThatIsDescribedAgainMovesAndStaysOneRecord) {
    const int count = NpcSet.GetCount();
    Hear(Full(kGoblin, {5700, 10700}, "chief").Put<uint8_t>(3, 2).Put<uint8_t>(4, 3).Put<uint8_t>(5, 4).Put(26, 77));
    EXPECT_EQ(NpcSet.GetCount(), count);
    EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5700, 10700}));
    EXPECT_EQ(Holders({5500, 10700}), 0);
    EXPECT_EQ(Holders({5700, 10700}), 1);
    EXPECT_EQ(goblin.m_szName, "chief");
    EXPECT_EQ(std::tuple(goblin.m_cCamp, goblin.m_cCurrentCamp, goblin.m_cSeries, goblin.m_nMissionValue),
              std::tuple(NpcCamp::Side2, NpcCamp::Side3, 4, 77));
    EXPECT_EQ(goblin.m_nLastSyncFrame, SubWorld.m_dwFrame);

    Hear(Full(30001, {9000, 10700}));       // outside the window
    Hear(Full(30002).Put<int16_t>(48, 9));  // no such template
    EXPECT_EQ(NpcSet.GetCount(), count);
}

TEST_F(Characters, LifeComesWholeOrAsAShareOfTheKnownMaximum) {
    constexpr int k128ths = 0x80000080, k2048ths = -2048;
    const struct {
        Id id;
        int known, life, maximum, expected, expectedMaximum;
    } rows[] = {
        {Id::SyncNpc, 500, 30, 70, 30, 70},
        {Id::SyncNpc, 500, 64, k128ths, 250, 500},
        {Id::SyncNpc, 500, 0, k128ths, 0, 500},
        {Id::SyncNpc, 500, 129, k128ths, 0, 500},
        {Id::SyncNpc, 128, 128, k128ths, 300, 300},
        {Id::SyncNpcMin, 500, 30, 70, 30, 70},
        {Id::SyncNpcMin, 500, 0, k2048ths, 500, 500},
        {Id::SyncNpcMin, 2048, 1024, k2048ths, 150, 300},
        {Id::SyncNpcMin, 2'000'000'000, 1536, k2048ths, 1'500'000'000, 2'000'000'000},
    };
    goblin.m_nBaseLifeMax = 300;
    for (const auto& row : rows) {
        goblin.m_nCurLifeMax = row.known;
        if (row.id == Id::SyncNpc)
            Hear(Full(kGoblin).Put(6, row.life).Put(10, row.maximum));
        else
            Hear(Record(row.id).Put(1, kGoblin).Put(5, 5500).Put(9, 10700).Put(14, row.life).Put(18, row.maximum));
        EXPECT_EQ(goblin.m_nCurLife, row.expected) << &row - rows;
        EXPECT_EQ(goblin.m_nCurLifeMax, row.expectedMaximum) << &row - rows;
    }
}

TEST_F(Characters, AStorageChestIsKnownByItsName) {
    const std::pair<const char*, NPCKIND> rows[] = {
        {"Rương chứa đồ", NPCKIND::Dialog}, {"<c=red>STORE<c>", NPCKIND::Dialog},    {"Rương", NPCKIND::Fighter},
        {"kho", NPCKIND::Fighter},          {"Đội trưởng", NPCKIND::Fighter},        {"Trương Độc", NPCKIND::Fighter},
        {"RuongChuaDo", NPCKIND::Dialog},   {"Trương (rương-kho)", NPCKIND::Dialog},
    };
    uint32_t id = 30000;
    for (const auto& [name, kind] : rows)
        EXPECT_EQ(Npc[rig.Meet({.id = ++id, .name = Tcvn3(name)})].m_cKind, kind) << name;
    EXPECT_EQ(Npc[rig.Meet(ServerSays::OtherPlayer(++id, "store"))].m_cKind, NPCKIND::Player);
}

TEST_F(Characters, TheHeadCodeOpensAndClosesAStall) {
    Hear(Full(kBob).Put<uint8_t>(22, 2));
    EXPECT_EQ(bob.GetMenuState(), MenuState::TradeOpen);
    Hear(Full(kBob).Put<uint8_t>(22, 5));
    EXPECT_TRUE(bob.m_cStallOpen);
    EXPECT_EQ(bob.m_nActionState, NpcActionState::Sit);
    EXPECT_EQ(bob.GetMenuState(), MenuState::Normal);

    bob.m_InfoStrings[NpcInfo::StallText] = "cheap";
    Hear(Full(kBob).Put<uint8_t>(22, 6));
    EXPECT_FALSE(bob.m_cStallOpen);
    EXPECT_FALSE(bob.GetstrInfo(NpcInfo::StallText));
}

TEST_F(Characters, ADeadPlayerWhoIsDescribedAliveStandsUp) {
    rig.Receive(ServerSays::Death(kBob));
    Hear(Full(kBob).Put(6, 0));
    EXPECT_TRUE(bob.IsDead());
    Hear(Full(kBob));
    EXPECT_FALSE(bob.IsDead());
}

TEST_F(Characters, AGoldenTypeStandsBehindTheLongestName) {
    Hear(Full(30001, {5500, 10700}, std::string(66, 'x')).Put<int16_t>(120, 2));
    const KNpc& golden = Npc[NpcSet.SearchID(30001)];
    EXPECT_EQ(golden.m_Gold.GetGoldType(), 2);
    EXPECT_EQ(golden.m_szName.size(), 63u);
}

TEST_F(Characters, AnUnknownOneIsAskedForOnceUntilTheServerAnswers) {
    const auto asks = [&] {
        rig.Forget();
        rig.Receive(StillThere(0x7531, 5500, 10700, 5));
        return Words(rig.wire);
    };
    EXPECT_EQ(asks(), Words("49 31 75 00 00"));
    EXPECT_EQ(asks(), "");
    Hear(Record(Id::RequestNpcFail).Put(1, 0x7531));
    EXPECT_NE(asks(), "");
    Hear(Full(0x7531));
    EXPECT_FALSE(NpcSet.IsNpcRequestExist(0x7531));
}

TEST_F(Characters, OneOnItsWayIsLeftToWalkWhenItIsNear) {
    const struct {
        int x, doing;
        bool walks;
    } rows[] = {{5400, 2, true}, {5370, 2, false}, {5400, 1, false}, {5640, 3, false}, {5400, 10, true}};
    goblin.m_nCurWalkSpeed = 10;  // which reaches 120 pixels
    goblin.m_nCurRunSpeed = 30;
    for (const auto& row : rows) {
        Hear(Full(kGoblin));
        rig.Receive(StillThere(kGoblin, row.x, 10700, 5, 0, row.doing));
        EXPECT_EQ(goblin.GetMpsPos().x, row.walks ? 5500 : row.x) << &row - rows;
        EXPECT_EQ(goblin.m_nCmdKind == NPCCMD::Walk, &row == rows) << &row - rows;
    }

    rig.Receive(StillThere(kGoblin, 9000, 10700, 5));
    EXPECT_FALSE(goblin.IsPlaced());
    rig.Receive(StillThere(kGoblin, 5500, 10700, 5, 0, 2));
    EXPECT_EQ(Holders({5500, 10700}), 1);
}

TEST_F(Characters, TheShortDescriptionBringsDamageSpeedsAndStates) {
    Message record = Record(Id::SyncNpcMin).Put(5, 5500).Put(9, 10700).Put<uint8_t>(13, 3).Put(14, 60).Put(18, 100);
    record.Put<uint8_t>(23, 0x1A).Put<uint8_t>(25, 14).Put<uint16_t>(26, 40).Put<uint8_t>(47, 9);
    goblin.m_shAttackSpeedOverride = 7;
    const int walkSpeed = goblin.m_nCurWalkSpeed;
    Hear(record.Put(1, kGoblin));
    EXPECT_EQ(std::ranges::count(goblin.m_DamageNumbers, 40, &KNpc::DamageNumber::value), 1);
    EXPECT_EQ(goblin.m_cCurrentCamp, NpcCamp::Side3);
    EXPECT_EQ(std::tuple(goblin.m_nCurWalkSpeed, goblin.m_nCurRunSpeed, goblin.m_nCurAttackSpeed,
                         goblin.m_shAttackSpeedOverride),
              std::tuple(walkSpeed, 14, 40, -1));
    EXPECT_EQ(goblin.m_StateBytes.back(), 9);
    EXPECT_TRUE(goblin.IsHidden() && goblin.HasState(NormalState::Poisoned) && goblin.HasState(NormalState::Stunned));
    EXPECT_FALSE(goblin.HasState(NormalState::Frozen));
    EXPECT_EQ(ZqAutoServerFeedback::Read(kGoblin).targetLifeRevision, 1u);

    Hear(record.Put(1, kOwn));  // which has its own messages for place and life
    EXPECT_EQ(own.GetMpsPos().x, 5376);
    EXPECT_EQ(own.m_nCurLife, 500);
    EXPECT_EQ(own.m_nCurRunSpeed, 14);
}

TEST_F(Characters, StatesWaitForTheirCharacter) {
    ZqAutoServerFeedback::SetContext(kOwn, 1);
    Hear(States(kGoblin, 0x105));
    EXPECT_EQ(goblin.m_StateBytes[0], 5);

    for (uint32_t id = 30001; id <= 30065; id++) Hear(States(id, 7));  // one too many
    Hear(States(30003, 0));
    for (const auto& [id, state] : {std::pair{30001u, 0}, {30002u, 7}, {30003u, 0}, {30065u, 7}})
        EXPECT_EQ(Npc[rig.Meet({.id = id})].m_StateBytes[0], state) << id;

    Hear(States(40001, 7));
    g_pBridge->SessionReset();
    EXPECT_EQ(ZqAutoServerFeedback::Read(30001).targetRevision, 0u);
    EXPECT_EQ(Npc[rig.Meet({.id = 40001})].m_StateBytes[0], 0) << "somebody else at the next server";
}

TEST_F(Characters, AfterAReconnectEachIdMayMeanSomebodyElse) {
    rig.Meet({.id = 30001, .row = 1, .kind = 3, .name = "Elder"});
    g_pBridge->SessionReset();
    EXPECT_EQ(NpcSet.GetCount(), 4) << "they stay on the screen until the server answers";

    const int self = rig.EnterWorld({.id = kBob});
    EXPECT_EQ(NpcSet.GetCount(), 1);
    const KNpc& wolf = Npc[rig.Meet({.id = 30001, .name = "wolf"})];
    EXPECT_EQ(wolf.m_cKind, NPCKIND::Fighter);
    EXPECT_FALSE(Npc[rig.Meet({.id = kOwn})].IsPlayer());
    rig.Receive(ServerSays::World(1, 5376, 10752, 2000));
    EXPECT_TRUE(NpcSet.GetCount() == 3 && OwnNpcIndex() == self) << "the same server names the map again";
}

TEST_F(Characters, OneThatIsRemovedLeavesItsCellButTheOwnStays) {
    struct Scene : GameWorldPort {
        int cleared = 0;
        void FreeAllSprite() override { cleared++; }
    };
    const auto& scene = rig.Plug<Scene>(g_pGameWorld);
    rig.Receive(ServerSays::Gone(kGoblin));
    rig.Receive(ServerSays::Gone(kOwn));
    EXPECT_EQ(NpcSet.SearchID(kGoblin), 0);
    EXPECT_EQ(Holders({5500, 10700}), 0);
    EXPECT_TRUE(own.IsPlaced());
    EXPECT_EQ(scene.cleared, 1);
}

// --- Places ---

TEST_F(Characters, TheOwnPositionIsCorrectedOnlyWhenItIsFarOff) {
    ZqAutoServerFeedback::SetContext(kOwn, 1);
    rig.Step(kFramesPerSecond);
    rig.Forget();
    const std::pair<MapPoint, MapPoint> rows[] = {
        {{5556, 10572}, {5376, 10752}}, {{5557, 10752}, {5557, 10752}},
        {{5700, 10752}, {5557, 10752}},  // over a border, but near
        {{-5, 10752}, {5557, 10752}},   {{20000, 30000}, {20000, 30000}},
    };
    for (const auto& [told, expected] : rows) {
        Hear(OwnAt(told.x, told.y));
        EXPECT_EQ(own.GetMpsPos(), expected) << told.x;
        EXPECT_EQ(Holders(expected), 1) << told.x;
    }
    EXPECT_TRUE(Place::At({20000 - 512, 30000 + 1024}).IsPlaced());
    EXPECT_EQ(ZqAutoServerFeedback::Read(0).mismatchCount, 3u);
    EXPECT_EQ(rig.sent.size(), 0u);
}

TEST_F(Characters, AForcedPositionTakesTheWindowAlongForTheOwnCharacterOnly) {
    const auto force = [&](uint32_t id, int x) { Hear(Record(Id::Npcsetpos).Put(1, id).Put(5, x).Put(9, 10700)); };
    force(kGoblin, 5700);
    EXPECT_EQ(goblin.GetMpsPos().x, 5700);
    EXPECT_EQ(goblin.m_nCmdKind, NPCCMD::Stand);
    force(kGoblin, 9000);
    EXPECT_FALSE(goblin.IsPlaced());
    EXPECT_EQ(Holders({5700, 10700}), 0);

    force(kOwn, 9000);
    EXPECT_EQ(own.GetMpsPos().x, 9000);
    EXPECT_FALSE(bob.IsPlaced());
}

// --- Commands ---

TEST_F(Characters, TheOwnCharacterObeysOnlyWalkAndRun) {
    const struct {
        Id id;
        NPCCMD command;
        bool ownToo;
    } rows[] = {
        {Id::NetCommandWalk, NPCCMD::Walk, true},  {Id::NetCommandRun, NPCCMD::Run, true},
        {Id::NetCommandJump, NPCCMD::Jump, false}, {Id::NetCommandSkill, NPCCMD::Skill, false},
        {Id::NetCommandSit, NPCCMD::Sit, false},   {Id::NetCommandStand, NPCCMD::Stand, false},
    };
    for (const auto& row : rows) {
        for (KNpc* npc : {&own, &bob}) {
            npc->m_nCmdKind = NPCCMD::None;
            npc->m_nLastSyncFrame = 0;
            Hear(Record(row.id).Put(1, npc->m_dwServerId));
            const bool obeys = row.ownToo || npc == &bob;
            EXPECT_EQ(npc->m_nCmdKind, obeys ? row.command : NPCCMD::None) << &row - rows;
            EXPECT_EQ(npc->m_nLastSyncFrame, obeys ? SubWorld.m_dwFrame : 0) << &row - rows;
        }
    }
    rig.Receive(ServerSays::Action(kBob, 3, 5200, 10600));
    EXPECT_EQ(std::pair(bob.m_nCmdParam1, bob.m_nCmdParam2), std::pair(5200, 10600));
}

TEST_F(Characters, WhoHasJustSatDownDoesNotGetUpForAnOldAnswer) {
    const struct {
        int frames;
        bool asksToMove, sits;
    } rows[] = {{0, false, true}, {16, false, true}, {17, false, false}, {6, true, false}};
    for (const auto& row : rows) {
        SCOPED_TRACE(&row - rows);
        own.ProcNetCommand(NPCCMD::Stand);
        rig.Step(6);
        AskToMove({5200, 10600}, true);
        SitOrStand(true);
        rig.Step(row.frames);
        if (row.asksToMove) AskToMove({5200, 10600}, true);
        rig.Step();
        rig.Receive(ServerSays::Action(kOwn, 3, 5200, 10600));
        rig.Step();
        EXPECT_EQ(own.m_nActionState, row.sits ? NpcActionState::Sit : NpcActionState::Run);
    }
}

TEST_F(Characters, ASkillAimsAtTheIndexOfItsTarget) {
    rig.Receive(ServerSays::Action(kBob, 5, -1, kNobody, 3, 2));
    rig.Receive(ServerSays::Action(kBob, 5, -2, 0, 3, 2));
    EXPECT_EQ(bob.m_nCmdKind, NPCCMD::None);
    rig.Receive(ServerSays::Action(kBob, 5, -1, kGoblin, 3, 2));
    EXPECT_EQ(std::tuple(bob.m_nCmdParam1, bob.m_nCmdParam2, bob.m_nCmdParam3), std::tuple(3, -1, goblin.m_nPoolIndex));
    EXPECT_EQ(bob.m_SkillList.GetLevel(3), 2);

    ZqAutoServerFeedback::SetContext(kOwn, 1);
    rig.Receive(ServerSays::Action(kOwn, 5, -1, kGoblin, 3, 2));
    EXPECT_EQ(ZqAutoServerFeedback::Read(kGoblin).targetAcceptedCasts, 1u);
}

TEST_F(Characters, HurtAndDeathTakeEffectAtOnce) {
    rig.Receive(ServerSays::Action(kGoblin, 9, 5540, 10700, 6));
    EXPECT_EQ(std::tuple(goblin.m_nActionState, goblin.m_nHurtDestX), std::tuple(NpcActionState::Hurt, 5540));
    rig.Receive(ServerSays::Death(kGoblin));
    EXPECT_EQ(std::tuple(goblin.m_nActionState, goblin.m_nCurLife), std::tuple(NpcActionState::Death, 0));

    own.SetFightMode(false);
    rig.Receive(ServerSays::Death(kOwn));
    EXPECT_EQ(std::tuple(own.IsDead(), own.m_nCurLife), std::tuple(false, 1));
}

TEST_F(Characters, WhoRevivesElsewhereIsGoneUnlessItIsTheOwnCharacter) {
    const auto revive = [&](uint32_t id, uint8_t kind) {
        rig.Receive(ServerSays::Death(id));
        Hear(Record(Id::PlayerRevive).Put(1, id).Put(5, kind));
    };
    revive(kOwn, 0);
    revive(kBob, 2);
    EXPECT_FALSE(own.IsDead() || bob.IsDead());
    revive(kBob, 1);
    EXPECT_EQ(NpcSet.SearchID(kBob), 0);
}

TEST_F(Characters, SmallMessagesChangeOneThing) {
    Hear(Record(Id::NetCommandChgCurCamp).Put(1, kBob).Put<uint8_t>(5, 1));
    Hear(Record(Id::NetCommandChgCamp).Put(1, kBob).Put<uint8_t>(5, 2));
    EXPECT_EQ(std::pair(bob.m_cCurrentCamp, bob.m_cCamp), std::pair(NpcCamp::Side1, NpcCamp::Side2));
    Hear(Record(Id::NetCommandChat).Put(1, kBob).Text(5, "hello"));
    EXPECT_EQ(bob.m_szChatText.bytes(), "hello");
    Hear(Record(Id::NpcSleepSync).Put<uint8_t>(1, 1).Put(2, kBob));
    EXPECT_TRUE(bob.m_bSleeping);
    Hear(Record(Id::NetCommandHorseSync).Put(1, kBob).Put(5, 256));
    EXPECT_TRUE(bob.m_bRideHorse);

    bob.m_nTitleId2 = 9;
    Hear(Record(Id::TitleName).Put(1, kBob).Put(5, 7));
    EXPECT_EQ(std::pair(bob.m_nTitleId, bob.m_nTitleId2), std::pair(7, 9));
    Hear(Record(Id::TitleName).Put(1, kBob).Put(5, -5));
    EXPECT_EQ(std::pair(bob.m_nTitleId, bob.m_nTitleId2), std::pair(0, 0));
}

TEST_F(Characters, AStateSkillLastsUntilAMessageWithoutTimeAndAttributes) {
    const int defence = own.m_nCurDefence;
    const KMagicAttrib armour{MagicAttribId::adddefense_v, 30};
    Hear(Record(Id::SyncStateEffect, 23 + 20 + 19)
             .Put(7, 4)
             .Put(11, 1)
             .Put(15, 90)
             .Put(23, armour)
             .Put(43, armour.attribId)
             .Put(47, 5));
    EXPECT_EQ(own.GetSkillLeftTime(4), 90);
    EXPECT_EQ(own.m_nCurDefence, defence + 30);

    Hear(Record(Id::SyncStateEffect, 22).Put(3, kOwn).Put(7, 4));
    EXPECT_EQ(own.GetSkillLeftTime(4), 90);
    Hear(Record(Id::SyncStateEffect, 23).Put(3, kOwn).Put(7, 4));
    EXPECT_EQ(own.GetSkillLeftTime(4), -1);
    EXPECT_EQ(own.m_nCurDefence, defence);
}

// --- The looks of players ---

TEST_F(Characters, ALookIsStoredButForWhatItLeavesAsBefore) {
    const auto standing = [&] {
        return Numbers{bob.m_nLookValueP, bob.m_nRankId,       bob.m_nRebirthCount, bob.m_nHonour,    bob.m_nFortune,
                       bob.m_nCloakType,  bob.m_nMaskTemplate, bob.m_nRankPosition, bob.m_nLookValueX};
    };
    Message look = Look(kBob).Put(5, 1).Text(9, "\x0B\x0C\x0D\x0E\x02").Text(131, "\x24\x03\x04").Put(134, 5);
    Hear(look.Text(142, "\x02\x09").Put(145, 7).Put<uint8_t>(149, 6).Put(210, 8).Put(215, 9));
    EXPECT_EQ(standing(), (Numbers{1, 2, 3, 4, 5, 6, 7, 8, 9}));
    EXPECT_EQ((Numbers{bob.m_nHelmType, bob.m_nArmorType, bob.m_nWeaponType, bob.m_nHorseType, bob.m_nPKState,
                       bob.m_nPKValue}),
              (Numbers{11, 12, 13, 14, 2, 9}));
    EXPECT_TRUE(bob.m_cFightMode && bob.m_bRideHorse && !bob.m_bSleeping);

    rig.Receive(ServerSays::Looks(kBob, false).Put<uint8_t>(8, 255).Put<uint8_t>(14, 0x28));  // riding, without a horse
    EXPECT_EQ(standing(), (Numbers{1, 2, 3, 4, 5, 6, 7, 8, 9}));
    EXPECT_TRUE(!bob.m_cFightMode && !bob.m_bRideHorse && bob.m_bSleeping);

    Hear(Record(Id::SyncPlayerMin).Put(1, kBob).Put<uint8_t>(144, 10).Put(206, 18).Put(212, 19));
    EXPECT_EQ(standing(), (Numbers{0, 0, 0, 0, 0, g_ItemChangeRes.GetPifengRes(0, 10), 0, 18, 19}));
    Hear(Look(kBob).Put<uint8_t>(144, 11));
    EXPECT_EQ(bob.m_nCloakType, 0);
}

TEST_F(Characters, SpeedsOfALookWaitForTheirPlayer) {
    rig.Receive(ServerSays::Looks(30001, true, 8, 17));
    EXPECT_EQ(Npc[rig.Meet(ServerSays::OtherPlayer(30001, "Cy"))].m_nCurRunSpeed, 17);
}

TEST_F(Characters, TheOwnLookKeepsTheGuildInStep) {
    Hear(Look(kBob).Put(90, 5).Text(94, "Owls").Put<uint8_t>(130, 2));
    EXPECT_EQ(std::tuple(bob.m_szTongDisplay, bob.m_nTongNameId, bob.m_nTongFigure),
              std::tuple("Owls", 5u, TongFigure::Director));

    KPlayerTong& tong = player.m_Tong;
    tong.Create(1, "Foxes");
    tong.m_Wars.incoming = {5};
    Hear(Look(kOwn).Put(90, tong.GetTongNameID()).Put<uint8_t>(133, 6));  // as real servers send it: no figure
    EXPECT_EQ(own.m_szTongDisplay, "Foxes");
    EXPECT_EQ(tong.m_nFigure, TongFigure::Master);
    EXPECT_TRUE(tong.IsClaimWarEnemy(5));
    EXPECT_EQ(player.m_cHonour, 6);

    Hear(Look(kOwn).Put(90, 6).Put<uint8_t>(130, 1));
    EXPECT_EQ(std::tuple(tong.m_nFigure, tong.GetTongNameID()), std::tuple(TongFigure::Manager, 6u));
    EXPECT_FALSE(tong.IsClaimWarEnemy(5));
    Hear(Look(kOwn));
    EXPECT_FALSE(tong.m_bInTong);
    EXPECT_EQ(own.m_szTongDisplay, "");
}
