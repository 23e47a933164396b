/*
 * Follows characters through being hurt, dying and reviving, and checks what each of these leaves
 * behind. The server's word starts the action, the steps play it out, and the tests look at
 * position, corpse objects, states and sent messages on the way. The kind of character decides the
 * end: a monster disappears, while players and companions stay lying. Only the own character
 * closes the progress bar, recomputes its figures and sends messages. ExpectCellsInOrder checks
 * after moves and removals that the map cells still agree.
 */
#include "core/world/KObjSet.h"
#include "tests/core/npc/NpcRig.h"

using enum NpcActionState;

// With a body object on hand, a count of 0 means that no corpse was laid, not that there was none
// to lay.
static void AddCorpse(GameFolder& files) {
    files.AddLoose("settings/obj/objdata.txt",
                   "Name\tId\tKind\tScript\tImage\tSound\tLife\nbody\t1\tBody\t\t\t\t500\n");
    files.AddLoose("settings/obj/moneyobj.txt", "Money\n");
}

TEST(KNpcHurt, SlidesBackAndSinks) {
    NpcRig rig;
    KNpc& goblin = rig.Monster({5600, 10752});
    goblin.m_nHeight = 40;
    // Forgets what was recorded up to here, so the progress bar check covers the slide alone.
    rig.Forget();
    goblin.ProcNetCommand(NPCCMD::Hurt, 4, 5680, 10752);
    // The height falls by 40 / 4 = 10 a frame. The first step lowers the goblin without moving it,
    // and the slide stops at 5672, short of the 5680 it was given.
    for (const auto& [x, height] : {std::pair{5600, 30}, {5620, 20}, {5650, 10}, {5672, 0}}) {
        EXPECT_EQ(goblin.m_nActionState, Hurt);
        goblin.ProcNetCommand(NPCCMD::Hurt, 50, 5000, 10000);  // ignored
        rig.Step();
        EXPECT_EQ(std::pair(goblin.GetMpsPos().x, goblin.m_nHeight), std::pair(x, height));
    }
    EXPECT_EQ(goblin.m_nActionState, Stand);
    EXPECT_TRUE(rig.Changes<CoreDataChangedId::ProgressBar>().empty());
    ExpectCellsInOrder();

    // A count of 0 or less still takes one frame, so the goblin becomes ready and no division by
    // the count can go wrong.
    for (const int frames : {0, -7}) {
        goblin.ProcNetCommand(NPCCMD::Hurt, frames, 5680, 10752);
        EXPECT_EQ(rig.StepUntilReady(goblin), 1);
    }
    // The target lies off the map, so the slide ends with the goblin unplaced, and the cell it
    // left has to be in order.
    goblin.ProcNetCommand(NPCCMD::Hurt, 2, 99999, 10752);
    rig.Step(2);
    EXPECT_FALSE(goblin.IsPlaced());
    ExpectCellsInOrder();
}

TEST(KNpcHurt, OnlyTheOwnClosesTheProgressBarAndRecomputes) {
    NpcRig rig;
    const int defence = rig.own.m_nCurDefence;
    // 999 is a marker: it stays as long as nobody recomputes and gives way to the true defence
    // when the own character is hurt.
    rig.own.m_nCurDefence = 999;
    rig.own.m_nCurRunSpeed = 14;  // as the server has told, like the next
    rig.own.m_nCurAttackSpeed = 30;
    rig.OtherPlayer().ProcNetCommand(NPCCMD::Hurt, 1, 5300, 10700);
    rig.Step();
    EXPECT_EQ(rig.own.m_nCurDefence, 999);

    rig.own.ProcNetCommand(NPCCMD::Hurt, 1, 5376, 10752);
    rig.Step();
    EXPECT_EQ(rig.own.m_nCurDefence, defence);
    // The recomputation must spare the two speeds the server has told, or the character would fall
    // out of step with it.
    EXPECT_EQ(std::pair(rig.own.m_nCurRunSpeed, rig.own.m_nCurAttackSpeed), std::pair(14, 30));
    EXPECT_EQ(rig.Changes<CoreDataChangedId::ProgressBar>().size(), 1u);
}

TEST(KNpcDeath, AMonsterShowsItsLastLifeAndLeavesNothing) {
    NpcRig rig(AddCorpse);
    KNpc& goblin = rig.Monster();
    goblin.m_nCorpseIndex = 1;
    goblin.m_Gold.SetGoldCurrentType(7);
    goblin.m_nCurLife = 250;
    rig.own.m_nAttackTarget = goblin.m_nPoolIndex;
    rig.Receive(ServerSays::Death(goblin.m_dwServerId));
    // The life left before death, 250, appears as the last damage number. Gold type and attack
    // target are cleared with the message, before the first frame.
    EXPECT_EQ(goblin.m_DamageNumbers[0].value, 250);
    EXPECT_EQ(goblin.m_Gold.GetGoldType(), 0);
    EXPECT_EQ(rig.own.m_nAttackTarget, 0);

    rig.Step(11);
    EXPECT_EQ(goblin.m_nActionState, Death);
    // The twelfth frame frees the goblin. Corpse index 1 is set, yet no object remains.
    rig.Step();
    EXPECT_FALSE(goblin.InUse());
    EXPECT_EQ(ObjSet.GetCount(), 0);
    ExpectCellsInOrder();
}

TEST(KNpcDeath, PlayersAndCompanionsLieBesideOneCorpse) {
    NpcRig rig(AddCorpse);
    KNpc &other = rig.OtherPlayer(), &dog = rig.Monster({5400, 10752}, 3);
    other.m_nCorpseIndex = dog.m_nCorpseIndex = 1;
    // The later commands must not disturb the dead: a second Death would lay another corpse, and
    // Hurt or Sit would get them up. The count stays at 2, one for each.
    for (const NPCCMD command : {NPCCMD::Death, NPCCMD::Hurt, NPCCMD::Death, NPCCMD::Sit}) {
        for (KNpc* npc : {&other, &dog}) npc->ProcNetCommand(command, 3, 5400, 10700);
        rig.Step(20);
        // The player goes on to Revive and holds frame 14; the companion remains in Death at frame
        // 11.
        EXPECT_EQ(std::pair(other.m_nActionState, other.m_nStateFrame), std::pair(Revive, 14));
        EXPECT_EQ(std::pair(dog.m_nActionState, dog.m_nStateFrame), std::pair(Death, 11));
        EXPECT_EQ(ObjSet.GetCount(), 2);
    }
}

TEST(KNpcDeath, TheOwnCharacterDiesLiesAndRevives) {
    NpcRig rig;
    KNpc& own = rig.own;
    constexpr int kExpBoost = 440;
    own.SetStateSkillEffect(kExpBoost, 1, {}, 500, 0);
    own.SetStateSkillEffect(kAura, 1, {}, 500, 0);
    own.State(NormalState::Poisoned).time = 1;
    // The worn mask has template 2. Death undoes the forced 3 and falls back to this one.
    rig.Wear(EquipPart::Mask, EquipmentKind::Mask).m_BaseAttribs[0].value1 = 2;
    own.m_nMaskTemplate = 3;  // forced on it
    // The message that leaves the party, the first of the two sent, depends on this.
    ClientPlayer().m_Team.m_bInTeam = true;

    rig.Receive(ServerSays::Death(own.m_dwServerId));
    rig.Step(15);
    // The walk is given while the character lies dead and must not move it from home.
    own.SendSerCommand(NPCCMD::Walk, 5500, 10752);
    rig.Step(5);
    EXPECT_EQ(std::pair(own.m_nActionState, own.GetMpsPos()), std::pair(Revive, NpcRig::kHome));
    EXPECT_EQ(own.m_nMaskTemplate, 2);
    // This effect outlives death and still reads 500 after twenty frames. The aura and the poison
    // are gone, and -1 here means that there is no such state.
    EXPECT_EQ(own.GetSkillLeftTime(kExpBoost), 500);
    EXPECT_EQ(own.GetSkillLeftTime(kAura), -1);
    EXPECT_FALSE(own.HasState(NormalState::Poisoned));

    ASSERT_EQ(rig.sent.size(), 2u);
    EXPECT_EQ(rig.sent[0][0], 83) << "leaves the party";
    EXPECT_EQ(rig.sent[1][0], 113) << "asks for peace";
    EXPECT_EQ(rig.Changes<CoreDataChangedId::OwnDeath>().size(), 1u);

    own.ProcNetCommand(NPCCMD::Revive);
    // The walk is accepted right after Revive, with no frame needed between the two.
    own.SendSerCommand(NPCCMD::Walk, 5500, 10752);
    rig.Step();
    EXPECT_EQ(own.m_nActionState, Walk);
    EXPECT_TRUE(own.m_bStateActive);
}

TEST(KNpcDeath, NotInPeace) {
    NpcRig rig;
    // Outside fight mode the death message does not kill: the character keeps standing with 1
    // life.
    rig.own.SetFightMode(false);
    rig.own.ProcNetCommand(NPCCMD::Death);
    EXPECT_EQ(std::pair(rig.own.m_nActionState, rig.own.m_nCurLife), std::pair(Stand, 1));
}
