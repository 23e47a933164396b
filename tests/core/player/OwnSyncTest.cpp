#include "base/ClientState.h"
#include "base/file/Path.h"
#include "base/text/Translate.h"
#include "core/player/KPlayerSet.h"
#include "core/player/KTeam.h"
#include "core/player/ZqExperienceText.h"
#include "core/ports/SoundPort.h"
#include "tests/core/Allocations.h"
#include "tests/core/player/PlayerTest.h"

using enum MagicAttribId;

class OwnSync : public PlayerTest {
protected:
    static Message LevelUp(int level) {
        Message message(Answer::LevelUp);
        return message.Put<uint8_t>(101, level)
            .Put(110, 5)
            .Put<uint16_t>(114, 1)
            .Put(118, 600)
            .Put(122, 210)
            .Put(126, 330);
    }
    void Spend(PlayerAttribute attribute, int value) {
        rig.Receive(Message(Answer::GetCurAttribute)
                        .Put(1, static_cast<uint8_t>(attribute))
                        .Put(2, value)
                        .Put(6, value)
                        .Put(10, 3));
    }
};

TEST_F(OwnSync, TheFullSyncDescribesThePlayerAnew) {
    Give({}, {pos_equiproom});
    player.m_nSelectedNpc = 7;
    player.m_MenuState.SetState(MenuState::Trading);
    player.m_Trade.StartTrade(kBob, 1, 2);
    player.m_ItemShortcuts[2] = 77;
    player.m_Dialog.answerCount = 3;
    m_bIsPlayerInGame = false;

    Message sync = ServerSays::OwnFigures({.sex = 1,
                                           .level = 30,
                                           .life = 900,
                                           .mana = 400,
                                           .stamina = 250,
                                           .strength = 52,
                                           .dexterity = 27,
                                           .vitality = 33,
                                           .energy = 44,
                                           .money = 70,
                                           .storedMoney = 80});
    sync.Put<uint16_t>(19, 60001).Put<uint16_t>(25, 60000).Put<uint16_t>(23, 6).Put(33, 123).Put(41, 150);
    rig.Receive(sync.Put<uint8_t>(46, 4).Put<uint8_t>(51, 2).Put<uint16_t>(47, 3).Put<uint16_t>(54, 9));

    EXPECT_TRUE(m_bIsPlayerInGame && player.m_bRun && own.IsPlayer());
    EXPECT_EQ(player.m_dwPlayerId, g_FileName2Id("Ann"));
    EXPECT_EQ(player.m_CurAttributes, (PlayerAttributes{52, 27, 33, 44, 6}));
    EXPECT_EQ(std::tuple(player.m_nAttributePoints, player.m_nSkillPoints), std::tuple(0, 60000));
    EXPECT_EQ(std::tuple(player.m_nExp, player.m_nNextLevelExp, player.m_nRankNumber), std::tuple(123, 3000, 9));
    EXPECT_EQ(std::tuple(player.m_nLeadExp, player.m_nLeadLevel, player.m_nNextLeadExp), std::tuple(150, 2, 300));
    const KPlayerFaction& faction = player.m_Faction;
    EXPECT_EQ(std::tuple(faction.m_nCurFaction, faction.m_nFirstFaction, faction.m_nJoinCount), std::tuple(4, 2, 3));
    EXPECT_EQ(std::tuple(player.m_ItemList.GetEquipmentMoney(), player.m_ItemList.GetMoneyAmount()),
              std::tuple(70, 150));

    EXPECT_EQ(std::tuple(own.m_nLevel, own.m_cSex), std::tuple(30, 1));
    EXPECT_EQ(std::tuple(own.m_nCurLifeMax, own.m_nCurManaMax, own.m_nCurStaminaMax), std::tuple(900, 400, 250));
    EXPECT_EQ(std::tuple(own.m_nCurAttackRating, own.m_nCurDefence, own.m_PhysicsDamage.value3), std::tuple(80, 6, 11));
    EXPECT_EQ(own.m_nCurResist, (ElementValues{3, 6, 9, 12, -15}));
    EXPECT_EQ(own.m_nCurResistMax, (ElementValues{150, 75, 150, 150, 150}));
    EXPECT_EQ(std::tuple(own.m_nCurWalkSpeed, own.m_nCurRunSpeed, own.m_nCurHitRecover), std::tuple(5, 10, 6));

    EXPECT_EQ(player.m_ItemList.GetItemCount() + player.m_nSelectedNpc + player.m_Dialog.answerCount, 0);
    EXPECT_FALSE(player.HasOpenTrade());
    EXPECT_EQ(player.m_ItemShortcuts[2], 77u);
}

TEST_F(OwnSync, ASyncForAStrangerLeavesThePlayerUnboundAndHarmless) {
    Give({}, {pos_equiproom});
    rig.Receive(ServerSays::OwnFigures({.id = 4242, .strength = 99}));
    EXPECT_FALSE(player.HasCharacter());
    EXPECT_EQ(player.m_ItemList.GetItemCount(), 0);
    EXPECT_EQ(player.m_BaseAttributes.strength, 20);

    rig.Receive(LevelUp(11));
    Spend(PlayerAttribute::Vitality, 50);
    EXPECT_EQ(std::tuple(Npc[0].m_nLevel, Npc[0].m_nBaseLifeMax), std::tuple(0, 100));
}

TEST_F(OwnSync, ALevelUpFillsThePoolsAndShowsInTheParty) {
    struct Sounds : SoundPort {
        int levelUps = 0;
        void UiSoundPlay_Game(UI_SOUND_INDEX_GAME sound) override { levelUps += sound == UI_SOUND_INDEX_GAME::LevelUp; }
    };
    const auto& sounds = rig.Plug<Sounds>(g_pSound);
    g_Team.CreateTeam(kBob, "Bob", 40, 1);
    g_Team.AddMember(kAnn, 10, "Ann");
    player.m_Team.m_bInTeam = true;
    player.m_Team.m_Figure = TeamFigure::Member;
    own.SetCurrentCamp(NpcCamp::Side2);
    player.m_nExp = 960;

    rig.Receive(LevelUp(20));
    EXPECT_EQ(rig.SystemMessages(), Lines{Line("MSG_GET_EXP", 40)});
    EXPECT_EQ(sounds.levelUps, 1);
    EXPECT_EQ(std::tuple(player.m_nExp, player.m_nNextLevelExp, player.m_nAttributePoints, player.m_nSkillPoints),
              std::tuple(0, 2000, 5, 1));
    EXPECT_EQ(std::tuple(own.m_nCurLife, own.m_nCurStamina, own.m_nCurMana), std::tuple(600, 210, 330));
    EXPECT_EQ(own.m_nCurResist[kElementCold], 4);
    EXPECT_EQ(own.m_cCurrentCamp, NpcCamp::Side2);
    EXPECT_EQ(std::tuple(g_Team.m_Captain.level, g_Team.m_Members[0].level), std::tuple(40, 20));
}

TEST_F(OwnSync, GainedExperienceFloatsAndLostExperienceIsALine) {
    for (const int exp : {70, 70, 45}) rig.Receive(Message(Answer::PlayerExp).Put(1, exp));
    const auto gained = rig.Changes<Change::GainMessage>();
    ASSERT_EQ(gained.size(), 1u);
    EXPECT_EQ(gained[0].text.bytes(), Encoded(FormatText(translate(strCoreInfo["MSG_EXP"]), 70)));
    EXPECT_EQ(rig.SystemMessages(), Lines{Line("MSG_DEC_EXP", 25)});
    EXPECT_EQ(player.m_nExp, 45);
}

TEST_F(OwnSync, SpentPointsChangeTheBaseFigures) {
    Spend(PlayerAttribute::Strength, 50);
    Spend(PlayerAttribute::Dexterity, 31);
    Spend(PlayerAttribute::Vitality, 25);
    Spend(PlayerAttribute::Energy, 30);
    player.m_nAttributePoints = 0;
    Spend(PlayerAttribute{4}, 999);

    EXPECT_EQ(player.m_nAttributePoints, 3);
    EXPECT_EQ(player.m_BaseAttributes, (PlayerAttributes{50, 31, 25, 30}));
    EXPECT_EQ(player.m_CurAttributes, player.m_BaseAttributes);
    EXPECT_EQ(std::tuple(own.m_nCurAttackRating, own.m_nCurDefence), std::tuple(96, 7));
    EXPECT_EQ(std::tuple(own.m_nCurLifeMax, own.m_nCurManaMax), std::tuple(500 + 5 * 8, 300 + 10));
    EXPECT_EQ(own.m_PhysicsDamage.value1, 11 + 10);  // bare hands count strength twice
}

TEST_F(OwnSync, OnlyMoreMoneyIsAnnounced) {
    player.m_AutoPlay.pickupAttempts = 4;
    for (const int carried : {1030, 20}) rig.Receive(Message(Answer::SyncMoney).Put(1, carried).Put(5, 7));
    EXPECT_EQ(rig.SystemMessages(), Lines{Line("MSG_EARN_MONEY", 30)});
    EXPECT_EQ(player.m_ItemList.GetMoneyAmount(), 27);
    EXPECT_EQ(player.m_AutoPlay.pickupAttempts, 0);
}

TEST_F(OwnSync, ReleaseForgetsTheCharacterButNotWhatOthersRelease) {
    player.m_Task.SetSaveVal(5, 6);
    player.m_AutoPlay.autoParty = true;
    player.SetExtGameTime(60);
    EXPECT_FALSE(player.ConformIdx(0) || player.ConformIdx(player.m_nNpcIndex));
    const int character = player.m_nNpcIndex;
    player.Release();
    EXPECT_TRUE(player.ConformIdx(character)) << "it is somebody else now";
    EXPECT_EQ(player.m_dwExtGameTime, 0u);
    EXPECT_FALSE(player.HasCharacter() || player.m_bRun || player.m_AutoPlay.autoParty);
    EXPECT_EQ(player.m_BaseAttributes, PlayerAttributes{});
    EXPECT_EQ(std::tuple(player.m_nNextLevelExp, player.m_nLeadLevel, player.GetPlayerIndex()), std::tuple(48, 1, 1));
    EXPECT_EQ(std::tuple(player.m_Task.GetSaveVal(5), player.m_ItemList.GetEquipmentMoney()), std::tuple(6, 1000));
}

TEST_F(OwnSync, AnIdleFrameAllocatesNothing) {
    Wield(EquipmentKind::RangeWeapon);
    EXPECT_EQ(AllocationsIn([&] {
                  player.Active();
                  player.SetNpcDamageAttrib();
              }),
              0u);
}

TEST(UnspentPoints, AnOverrunCountIsReadIn16Bits) {
    for (const auto& [sent, points] : {std::pair{60000, 60000}, {60001, 0}, {65535, 0}, {70000, 4464}, {-3, 0}})
        EXPECT_EQ(UnspentPoints(sent), points) << sent;
}

TEST(ZqExperienceText, EveryIntegerConversionTakesTheValue) {
    EXPECT_EQ(ZqExperienceText::Format("%d %lld %I64u %li 100%% %x %s %", 5'000'000'000),
              "5000000000 5000000000 5000000000 5000000000 100% %x %s %");
    EXPECT_EQ(ZqExperienceText::Format("%%d", 1), "%d");
}

// --- Figures ---

using Figures = PlayerTest;

TEST_F(Figures, DamageDependsOnTheKindOfWeapon) {
    const auto damage = [&] {
        player.SetNpcPhysicsDamage();
        return std::pair(own.m_PhysicsDamage.value1, own.m_PhysicsDamage.value3);
    };
    player.m_BaseAttributes.dexterity = 27;
    Wield(EquipmentKind::MeleeWeapon);
    EXPECT_EQ(damage(), std::pair(10, 20));
    Wield(EquipmentKind::RangeWeapon);
    player.UpdataCurData();
    EXPECT_EQ(damage(), std::pair(15, 25));
}

TEST_F(Figures, BonusesCountOnceHoweverOftenAllIsWorkedOutAnew) {
    KItem helm;
    helm.m_DetailType = static_cast<int>(EquipmentKind::Helm);
    helm.m_BaseAttribs = {
        {{dexterity_v, -3}, {vitality_v, 2}, {energy_v, 5}, {strength_v, 5}, {fireres_yan_p, 30}, {lucky_v, 1}}};
    const int worn = Give(helm, {pos_equip, static_cast<int>(EquipPart::Head)});
    const auto figures = [&] {
        player.UpdataCurData();
        return std::tuple(own.m_nCurAttackRating, own.m_nCurDefence, own.m_nCurLifeMax, own.m_nCurManaMax,
                          own.m_nCurResist[kElementFire]);
    };

    for (int again = 0; again < 2; again++) {
        EXPECT_EQ(figures(), std::tuple(52 - 12, 5, 500 + 16, 300 + 5, 31));
        EXPECT_EQ(player.m_CurAttributes, (PlayerAttributes{25, 17, 22, 25, 1}));
    }
    Item[worn].m_Usable = false;
    EXPECT_EQ(figures(), std::tuple(52, 5, 500, 300, 1));
}

TEST_F(Figures, AHorseGivesItsAttributesOnlyToItsRider) {
    KItem horse;
    horse.m_DetailType = static_cast<int>(EquipmentKind::Horse);
    horse.m_BaseAttribs[0] = {lifemax_v, 100};
    Give(horse, {pos_equip, static_cast<int>(EquipPart::Horse)});
    for (const bool rides : {true, false}) {
        own.m_bRideHorse = rides;
        player.UpdataCurData();
        EXPECT_EQ(own.m_nCurLifeMax, rides ? 600 : 500);
    }
}

TEST_F(Figures, ACharacterCanGrowWithoutAServer) {
    player.DirectAddExp(30);
    EXPECT_EQ(player.m_nExp, 30);
    player.LevelUp();
    EXPECT_EQ(std::tuple(own.m_nLevel, player.m_nExp, player.m_nNextLevelExp, player.m_nAttributePoints),
              std::tuple(11, 0, 1100, 5));
    EXPECT_EQ(std::tuple(own.m_nCurLife, own.m_nCurStamina, own.m_nCurMana), std::tuple(504, 201, 303));

    player.AddLeadExp(99);
    EXPECT_EQ(player.m_nLeadLevel, 1);
    player.AddLeadExp(1);
    EXPECT_EQ(std::tuple(player.m_nLeadLevel, player.m_nNextLeadExp), std::tuple(2, 300));

    EXPECT_FALSE(player.NewPlayerGetBaseAttribute(5));
    EXPECT_TRUE(player.NewPlayerGetBaseAttribute(1));
    player.AddBaseLucky(2);
    EXPECT_EQ(player.m_CurAttributes, (PlayerAttributes{1, 2, 3, 4, 7}));
    player.SetNpcAttackRating();
    player.SetNpcDefence();
    EXPECT_EQ(std::pair(own.m_nBaseAttackRating, own.m_nBaseDefence), std::pair(2 * 4 - 28, 0));
    for (const int camp : {3, 9}) player.ChangePlayerCamp(camp);
    EXPECT_EQ(own.m_cCamp, NpcCamp::Side3);
}

// --- Tables ---

using Tables = PlayerTest;

TEST_F(Tables, GrowthOutsideTheTablesIsZero) {
    const KLevelAdd& growth = PlayerSet.m_LevelAdd;
    EXPECT_EQ(growth.GetFireResist(0, 499), 49);
    EXPECT_EQ((std::array{growth.GetColdResist(0, 100), growth.GetPoisonResist(0, 100), growth.GetLightResist(0, 100),
                          growth.GetPhysicsResist(0, 100)}),
              (std::array{20, 30, 40, -50}));
    EXPECT_EQ(growth.GetStaminaCurLevelBase(0, true, 11), 90 + 10 * 2);
    EXPECT_EQ(growth.GetLeadExpShare(0), 25);
    for (const int none :
         {growth.GetFireResist(0, 500), growth.GetLevelExp(0), growth.GetLevelExp(501), growth.GetLifePerVitality(5),
          growth.GetLifePerLevel(-1), growth.GetStaminaCurLevelBase(0, false, 501)})
        EXPECT_EQ(none, 0);
}

TEST_F(Tables, LeadershipLevels) {
    const KTeamLeadExp& table = PlayerSet.m_LeadExp;
    const struct {
        uint32_t exp;
        int hint, level;
    } rows[] = {{0, 3, 1},   {99, 0, 1},    {100, 0, 2},   {50, 2, 2},    {300, 2, 3},
                {899, 1, 3}, {900, 0, 100}, {5, 150, 100}, {~0u, 99, 100}};
    for (const auto& row : rows) EXPECT_EQ(table.GetLevel(row.exp, row.hint), row.level) << row.exp << " " << row.hint;
    EXPECT_EQ(std::tuple(table.GetMemNumFromExp(100), table.GetMemNumFromLevel(0), table.GetMemNumFromLevel(101)),
              std::tuple(5, 1, 1));
}

TEST_F(Tables, ALevelTakesTheLargestIntOfExperienceAtMost) {
    rig.folder.AddLoose("settings/npc/player/level_exp.txt", "Level\tExp\n1\t2147483646\n2\t4000000000\n");
    ASSERT_TRUE(PlayerSet.Init());
    EXPECT_EQ(PlayerSet.m_LevelAdd.GetLevelExp(1), 2147483646);
    EXPECT_EQ(PlayerSet.m_LevelAdd.GetLevelExp(2), INT32_MAX);
}

TEST_F(Tables, OnlyTheGuildSettingsMayBeMissing) {
    EXPECT_EQ(std::tuple(PlayerSet.m_TongSettings.money, PlayerSet.m_TongSettings.campFee), std::tuple(500000, 0));
    rig.folder.AddLoose("settings/tong/tongset.ini", "[TongCreate]\nLevel=40\n");
    ASSERT_TRUE(PlayerSet.Init());
    EXPECT_EQ(std::tuple(PlayerSet.m_TongSettings.level, PlayerSet.m_TongSettings.campFee), std::tuple(40, -1));

    std::filesystem::remove(g_GetDiskPath("/settings/npc/player/level_add.txt"));
    EXPECT_FALSE(PlayerSet.Init());
    EXPECT_EQ(PlayerSet.m_LevelAdd.GetLevelExp(2), 200);
}
