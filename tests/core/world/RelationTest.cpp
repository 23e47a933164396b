/*
 * Checks how one character stands to another: Self, Ally, Enemy, Dialog or None. The first two
 * tests call the rules directly with rows of plain values. The others go through
 * NpcSet.GetRelation with characters met in a world, where fight mode, death, duels, battle camps
 * and owners also count. The order of the two arguments matters, since the answer need not be the
 * same both ways.
 */
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "net/bridge/NpcIdentity.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

using namespace NpcRelation;
using namespace ZqLinuxNpcRelation;
using ServerSays::OtherPlayer;

TEST(Relation, ByCamps) {
    // Kinds come before camps: kind 3 gives Dialog even between equal camps. Camp 0 makes two
    // players allies, as in 0 against 4, but does not spare a player from a fighter, as in 0
    // against 5. Kind 2 remains an enemy at 4 against 4.
    const struct {
        int kindA, kindB, campA, campB;
        Bits expected;
    } rows[] = {
        {0, 3, 5, 5, Dialog}, {1, 0, 6, 5, None}, {1, 0, 0, 5, Enemy}, {0, 1, 5, 0, Enemy}, {1, 1, 0, 4, Ally},
        {1, 2, 4, 4, Enemy},  {1, 0, 4, 4, Ally}, {1, 1, 2, 2, Ally},  {1, 1, 1, 2, Enemy}, {0, 0, 5, 5, Ally},
    };
    for (const auto& r : rows)
        EXPECT_EQ(BaseRelation(NPCKIND(r.kindA), NPCKIND(r.kindB), NpcCamp(r.campA), NpcCamp(r.campB)), r.expected)
            << &r - rows;
}

TEST(Relation, BetweenTheOwnCharacterAndAnotherPlayer) {
    const LocalContext duel{.duelActive = true, .duelOpponentId = 2}, war{.otherIsClaimWarEnemy = true};
    const LocalContext mate{.hasParty = true, .otherIsMember = true, .otherIsClaimWarEnemy = true};
    // Between different camps a state of 1 needs both sides: 1 against 0 is None, 1 against 1 is
    // Enemy. A 2 on either side is enough, though an own 3 against a 2 gives None. Party and guild
    // spare the other from a 2 but not from two 1s, and they do not help when the own camp is 4 or
    // on a map with noClaimMap.
    const struct {
        int ownCamp, otherCamp, ownPk, otherPk;
        Bits expected;
        LocalContext context = {};
        // A duel makes enemies of equal camps, and so does a guild war, but a shared party
        // overrules the war and noClaimMap switches it off.
        uint32_t otherGuild = 0;  // the own one is 7
        bool armed = true, noClaimMap = false;
    } rows[] = {
        {1, 2, 0, 0, None},
        {1, 2, 1, 0, None},
        {1, 2, 1, 1, Enemy},
        {1, 2, 1, 1, Enemy, mate},
        {1, 1, 1, 1, Ally},
        {1, 2, 2, 0, Enemy},
        {1, 2, 0, 2, Enemy},
        {1, 2, 3, 2, None},
        {1, 1, 2, 2, Ally},
        {0, 2, 2, 2, Ally},
        {1, 2, 2, 2, None, {}, 0, false},
        {1, 2, 2, 2, None, mate},
        {1, 2, 2, 2, None, {}, 7},
        {4, 2, 2, 2, Enemy, mate},
        {1, 2, 2, 2, Enemy, mate, 0, true, true},
        {1, 1, 0, 0, Enemy, duel},
        {1, 1, 0, 0, Enemy, war, 8},
        {1, 1, 0, 0, Ally, mate, 8},
        {1, 1, 0, 0, Ally, war, 8, true, true},
    };
    for (const auto& r : rows) {
        // The id 2 given to the other actor is the opponent named in duel, so changing one means
        // changing both.
        const Actor own{1, 0, 7, NPCKIND::Player, NpcCamp(r.ownCamp), r.ownPk, true, r.noClaimMap};
        const Actor other{2, 0, r.otherGuild, NPCKIND::Player, NpcCamp(r.otherCamp), r.otherPk, r.armed, r.noClaimMap};
        EXPECT_EQ(LocalRelation(own, other, r.context), r.expected) << &r - rows;
    }
}

TEST(Relation, InTheWorld) {
    CoreRig rig;
    const int own = rig.EnterWorld(), goblin = rig.Meet({.id = 1});
    EXPECT_EQ(NpcSet.GetRelation(goblin, own), Enemy);
    EXPECT_EQ(NpcSet.GetRelation(0, goblin), None);
    EXPECT_EQ(NpcSet.GetRelation(own, rig.Meet({.id = 2, .row = 1, .kind = 3})), Dialog);
    EXPECT_EQ(NpcSet.GetRelation(own, rig.Meet({.id = 3, .kind = 5})), None);
    EXPECT_EQ(NpcSet.GetRelation(own, rig.Meet({.id = 4, .camp = 9})), None);
    Npc[own].SetFightMode(false);
    EXPECT_EQ(NpcSet.GetRelation(own, goblin), None);
    // Fight mode is switched on again so that the None below can come from the death alone.
    Npc[own].SetFightMode(true);
    Npc[goblin].m_nActionState = NpcActionState::Death;
    EXPECT_EQ(NpcSet.GetRelation(own, goblin), None);
    // The goblin is dead by now, so a character must be recognised as itself before death is
    // looked at.
    EXPECT_EQ(NpcSet.GetRelation(goblin, goblin), Self);
}

TEST(Relation, DuelsAndBattlesOfTheOwnPlayer) {
    CoreRig rig;
    const int own = rig.EnterWorld(), bo = rig.Meet(OtherPlayer(2, "Bo"));
    // Both need fight mode and the same camp, so that Ally is the starting point and each change
    // below has one cause.
    for (const int index : {own, bo}) {
        Npc[index].SetFightMode(true);
        Npc[index].SetCurrentCamp(NpcCamp::Side1);
    }
    KPlayer& player = ClientPlayer();
    player.m_PK.SetEnmityPKState(EnmityState::CountingDown, 2, "Bo");
    EXPECT_EQ(NpcSet.GetRelation(bo, own), Ally);
    player.m_PK.SetEnmityPKState(EnmityState::Open, 2, "Bo");
    EXPECT_EQ(NpcSet.GetRelation(bo, own), Enemy);

    // Equal battle camps make allies although the duel is still open; 8 against 9 makes enemies
    // again. Once Bo leaves fight mode, neither the duel nor the battle counts.
    for (const int index : {own, bo}) ZqLinuxNpcIdentity::State().setCamp(Npc[index].m_dwServerId, 9);
    EXPECT_EQ(NpcSet.GetRelation(bo, own), Ally);
    ZqLinuxNpcIdentity::State().setCamp(2, 8);
    EXPECT_EQ(NpcSet.GetRelation(bo, own), Enemy);
    Npc[bo].SetFightMode(false);
    EXPECT_EQ(NpcSet.GetRelation(bo, own), Ally);
}

TEST(Relation, CompanionsStandAsTheirOwners) {
    CoreRig rig;
    const int own = rig.EnterWorld(), goblin = rig.Meet();
    const int bo = rig.Meet(OtherPlayer(1, "Bo")), cy = rig.Meet(OtherPlayer(2, "Cy"));
    const auto dog = [&](uint32_t id, uint32_t owner) {
        const int index = rig.Meet({.id = id, .row = 3, .kind = 2, .camp = 0});
        ZqLinuxNpcIdentity::State().setOwner(id, owner);
        return index;
    };
    // The dogs are met from left to right, so 13 is there before 14 names it as its owner. An
    // owner of 0 means none.
    const int bosDog = dog(11, 1), cysDog = dog(12, 2), stray = dog(13, 0), strayOfDog = dog(14, 13);
    Npc[bo].SetCurrentCamp(NpcCamp::Side1);
    Npc[cy].SetCurrentCamp(NpcCamp::Side2);
    Npc[bo].m_nPKState = 2;

    EXPECT_EQ(NpcSet.GetRelation(bo, bosDog), Ally);
    // Each dog is judged by its owner's state: Bo's 2 makes Cy's dog an enemy, but seen from Cy's
    // side the same pair gives None.
    EXPECT_EQ(NpcSet.GetRelation(bosDog, cysDog), Enemy);
    EXPECT_EQ(NpcSet.GetRelation(cysDog, bosDog), None);  // Cy is peaceful
    EXPECT_EQ(NpcSet.GetRelation(goblin, cysDog), Enemy);
    EXPECT_EQ(NpcSet.GetRelation(bo, stray), Enemy);
    // The owner here is itself a dog without an owner, so the search for an owner has to come to
    // an end and still give an answer.
    EXPECT_EQ(NpcSet.GetRelation(strayOfDog, bo), Enemy);
    EXPECT_EQ(NpcSet.GetRelation(stray, own), Ally);
}
