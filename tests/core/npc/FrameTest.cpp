/*
 * Drives characters frame by frame and checks what each step makes of the commands, states and
 * looks waiting for it. SendSerCommand leaves a command for the next step, which may drop it,
 * whereas ProcNetCommand carries the server's word and passes the checks that hold back the
 * former. The step then moves the character, decides whether it stays placed, and hands its
 * effects, title and mask to the picture port, whose record the tests read back. The last test
 * demands that a busy frame does all this without allocating.
 */
#include "base/DisplaySettings.h"
#include "core/npc/NpcPlace.h"
#include "net/bridge/NpcIdentity.h"
#include "tests/core/Allocations.h"
#include "tests/core/npc/NpcRig.h"

using namespace std::chrono_literals;
using enum NpcActionState;

TEST(KNpcCommand, OnlyTheLastOfAFrameCountsAndTheBusyDropIt) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    goblin.SendSerCommand(NPCCMD::Walk, 5600, 10752);
    // The cast overwrites the walk that was waiting, so the one step begins Magic and the walk is
    // never made.
    rig.Cast(goblin, kBolt, 5500, 10700);
    rig.Step();
    EXPECT_EQ(goblin.m_nActionState, Magic);

    // The goblin is still casting, so the walk is dropped, not put off: after 30 frames it has not
    // moved.
    goblin.SendSerCommand(NPCCMD::Walk, 5600, 10752);
    rig.Step(30);
    EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5400, 10752}));

    // StopAI leaves the goblin not ready until Revive arrives, so a test that stops one has to
    // revive it before giving other commands.
    goblin.SendSerCommand(NPCCMD::StopAI);
    rig.Step();
    EXPECT_FALSE(goblin.m_bReady);
    goblin.SendSerCommand(NPCCMD::Revive);
    rig.Step();
    EXPECT_TRUE(goblin.m_bReady);
    EXPECT_EQ(rig.pictures.Of(goblin).instant, 1);
}

TEST(KNpcCommand, AStallKeeperStaysWhereItIs) {
    NpcRig rig;
    KNpc& keeper = rig.OtherPlayer();
    keeper.m_cStallOpen = true;
    keeper.SendSerCommand(NPCCMD::Sit);
    EXPECT_EQ(keeper.m_nCmdKind, NPCCMD::Sit);
    keeper.SendSerCommand(NPCCMD::Walk, 5600, 10752);
    // The refused walk also clears the Sit that was still waiting.
    EXPECT_EQ(keeper.m_nCmdKind, NPCCMD::None);
    keeper.ProcNetCommand(NPCCMD::Run, 5600, 10752);
    rig.Step();
    EXPECT_EQ(keeper.m_nActionState, NpcActionState::Run) << "the server's word holds";
}

TEST(KNpcCommand, SittingDownBreaksAnActionOffAndHoldsTheLastFrame) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    rig.Cast(goblin, kBlur, 5500, 10700);
    rig.Step(2);
    ASSERT_TRUE(rig.pictures.Of(goblin).trail);

    // Sitting does not wait for the cast to end, so it has to remove the trail which the cast
    // would have taken away itself.
    goblin.ProcNetCommand(NPCCMD::Sit);
    rig.Step(40);
    // Frame 14 is held after 40 steps, and the goblin is ready although the action has not ended.
    EXPECT_EQ(std::tuple(goblin.m_nActionState, goblin.m_nStateFrame, goblin.m_bReady), std::tuple(Sit, 14, true));
    EXPECT_FALSE(rig.pictures.Of(goblin).trail);

    goblin.SendSerCommand(NPCCMD::Skill, kLeap, 5500, 10700);
    rig.Step();
    EXPECT_EQ(goblin.m_nActionState, Stand) << "it has not learned that";
}

TEST(KNpcCommand, ItIdlesAboutOnceInSixCyclesButNotInFightStance) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    goblin.DoStand();
    const auto idleCycles = [&] {
        int count = 0;
        for (int cycle = 0; cycle < 300; cycle++) {
            // One step per frame of the cycle means that each cycle is looked at once. The length
            // is read anew each time because the idle action may differ from the plain one.
            rig.Step(goblin.m_nStandFrames);
            count += goblin.m_nAction == NpcAction::StandIdle;
        }
        return count;
    };
    // One in six of 300 cycles is 50; the wide margin allows for chance.
    EXPECT_NEAR(idleCycles(), 50, 25);
    goblin.SetFightMode(true);
    EXPECT_EQ(idleCycles(), 0);
}

TEST(KNpcActivate, DropsTheFarAndTheSilent) {
    NpcRig rig;
    // The own character stands at (5376, 10752). 31 * 32 = 992 units away is still near enough, 32
    // * 32 = 1024 is not.
    const KNpc &near = rig.Monster({5376, 10752 + 31 * 32}), &far = rig.Monster({5376, 10752 + 32 * 32});
    const KNpc& silent = rig.OtherPlayer();
    rig.Step(120);
    EXPECT_FALSE(far.IsPlaced());
    // Dropping takes a character off the map but does not free its place in the pool.
    EXPECT_TRUE(far.InUse());
    EXPECT_TRUE(silent.IsPlaced());
    // The other player may be silent for 120 frames and goes with the next one. The near monster
    // has been just as silent and stays.
    rig.Step();
    EXPECT_FALSE(silent.IsPlaced());
    EXPECT_TRUE(near.IsPlaced());

    // Without a placed own character there is nothing to be near to, so the near monster goes as
    // well.
    UnplaceNpc(rig.own.m_nPoolIndex);
    rig.Step();
    EXPECT_FALSE(near.IsPlaced());
    ExpectCellsInOrder();
}

TEST(KNpcActivate, AClockThatIsSetBackDropsNobody) {
    NpcRig rig;
    const KNpc& other = rig.OtherPlayer();
    // The last sign of life now lies in the future. An unsigned difference would wrap to a huge
    // silence and drop the player.
    SubWorld.m_dwFrame -= 10;
    rig.Step();
    EXPECT_TRUE(other.IsPlaced());
}

TEST(KNpcActivate, OnlyTheOwnStepRefreshesThePlayersDamage) {
    NpcRig rig;
    // -1 marks the damage as not yet computed, so any refresh shows.
    rig.own.SetPhysicsDamage(-1, -1);
    rig.OtherPlayer().Activate();
    EXPECT_EQ(rig.own.m_PhysicsDamage.value1, -1);
    rig.own.Activate();
    EXPECT_GT(rig.own.m_PhysicsDamage.value1, 0);
}

// Each pair of states shows which tint wins, in rising order Frozen, Stunned, Poisoned, Burning,
// Confused. Ten frames of walking cover 50, half of that when frozen, and nothing when stunned.
TEST(KNpcActivate, BadStatesSlowItAndTintIt) {
    const struct {
        std::vector<NormalState> states;
        int walked;
        NpcStateGraphic graphic;
    } rows[] = {
        {{}, 50, NpcStateGraphic::None},
        {{NormalState::Frozen}, 25, NpcStateGraphic::Frozen},
        {{NormalState::Frozen, NormalState::Stunned}, 0, NpcStateGraphic::Stunned},
        {{NormalState::Stunned, NormalState::Poisoned}, 0, NpcStateGraphic::Poisoned},
        {{NormalState::Poisoned, NormalState::Burning}, 50, NpcStateGraphic::Burning},
        {{NormalState::Burning, NormalState::Confused}, 50, NpcStateGraphic::Confused},
    };
    NpcRig rig;
    for (const auto& row : rows) {
        KNpc& goblin = rig.Monster();
        // A time of 1 is enough for the whole row: the steps do not count it down, or the frozen
        // goblin would get further than 25.
        for (const NormalState state : row.states) goblin.State(state).time = 1;
        goblin.SendSerCommand(NPCCMD::Walk, 5600, 10752);
        rig.Step(10);
        EXPECT_EQ(goblin.GetMpsPos().x - 5400, row.walked);
        EXPECT_EQ(goblin.m_nStateGraphic, row.graphic);
        EXPECT_EQ(rig.pictures.Of(goblin).special.empty(), row.walked != 0) << "the stars of a stun";
        EXPECT_EQ(goblin.m_nCurGauge, 1);
    }
}

TEST(KNpcActivate, ShowsStateEffectsAndTheTitle) {
    NpcRig rig(
        [](GameFolder& files) { files.AddLoose("settings/playertitle.txt", "TitleId\tSpeicalGraphic\n9\t44\n"); });
    KNpc& other = rig.OtherPlayer();
    other.SetNpcState({3, 0, 4});
    other.SetStateSkillEffect(kAura, 1, {}, 5, 0);
    other.m_nTitleId = 2;
    rig.Step();
    const auto& picture = rig.pictures.Of(other);
    // The effect of the aura, 7, fills the gap between the 3 and 4 that were set; once the aura
    // ends, the gap is 0 again.
    EXPECT_EQ(std::vector(picture.states.begin(), picture.states.begin() + 4), std::vector({3, 7, 4, 0}));
    EXPECT_EQ(picture.title, 2);

    // The second title id wins over the first, and the title from the identity record wins over
    // both, shown through the table as graphic 44 for title 9.
    other.m_nTitleId2 = 6;
    rig.Step(5);
    EXPECT_EQ(picture.states[1], 0);
    EXPECT_EQ(picture.title, 6);

    ZqLinuxNpcIdentity::State().setTitle(other.m_dwServerId, 9);
    rig.Step();
    EXPECT_EQ(picture.title, 44);
}

TEST(KNpcActivate, MasksComeAndGo) {
    NpcRig rig;
    KNpc& she = rig.OtherPlayer(kFemalePlayerRow);
    she.SetMenuState(MenuState::TradeOpen);
    she.m_nHelmType = 5;
    const auto look = [&](int frames = 1) {
        rig.Step(frames);
        // Helm type 5 must survive each look: uniform and mask change what the picture gets, not
        // the character's own equipment.
        EXPECT_EQ(she.m_nHelmType, 5);
        return std::tuple(rig.pictures.Of(she).kind, she.m_nWalkFrames);
    };

    nIsShowSamePlayer = true;
    EXPECT_EQ(look(), std::tuple("uniformlady", 22));
    EXPECT_EQ(rig.pictures.Of(she).feature.helm, 9);
    EXPECT_EQ(rig.pictures.Of(she).icon, MenuState::TradeOpen);
    EXPECT_EQ(rig.pictures.Of(rig.own).kind, "uniformman");
    nIsShowSamePlayer = false;
    EXPECT_EQ(look(), std::tuple("MainLady", 12));
    EXPECT_EQ(rig.pictures.Of(she).feature.helm, 5);

    she.m_nMaskTemplate = 3;
    // A new mask does not show in the first frame. As the step from dog to ghost below tells, the
    // own look comes back for one frame before the next mask is put on.
    EXPECT_EQ(look(3), std::tuple("dog", 15));
    nIsShowSamePlayer = true;
    // The uniform wins over the mask, and the mask returns when it is switched off.
    EXPECT_EQ(look(2), std::tuple("uniformlady", 22));
    nIsShowSamePlayer = false;
    EXPECT_EQ(look(2), std::tuple("dog", 15));
    she.m_nMaskTemplate = 2;
    EXPECT_EQ(look(), std::tuple("MainLady", 12));
    EXPECT_EQ(look(), std::tuple("ghost", 15));
    she.m_nMaskTemplate = INT32_MAX;
    EXPECT_EQ(look(2), std::tuple("enemy003", 12));
    she.m_nMaskTemplate = 0;
    EXPECT_EQ(look(), std::tuple("MainLady", 12));
}

TEST(KNpcActivate, ABubbleLastsFifteenSeconds) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    EXPECT_TRUE(goblin.SetChatInfo(EncodedText(std::string(300, 'a'))));
    EXPECT_EQ(goblin.m_szChatText.bytes().size(), 255u);
    // Empty text is refused and leaves the running bubble alone, as the check after 15000 ms
    // shows. The refused item text further down clears the bubble instead.
    EXPECT_FALSE(goblin.SetChatInfo({}));

    // At exactly 15000 ms the bubble is still there; one more millisecond removes it.
    rig.Wait(15000ms);
    goblin.Activate();
    EXPECT_FALSE(goblin.m_szChatText.empty());
    rig.Wait(1ms);
    goblin.Activate();
    EXPECT_TRUE(goblin.m_szChatText.empty());
    EXPECT_TRUE(rig.pictures.Of(goblin).bubbleRemoved);

    goblin.SetChatInfo(EncodedText("hello"));
    EXPECT_FALSE(goblin.SetChatInfo(EncodedText("look: <item=1>")));
    EXPECT_TRUE(goblin.m_szChatText.empty());
}

TEST(KNpcActivate, ABusyFrameAllocatesNothing) {
    NpcRig rig;
    NpcPicturePort unseen;
    // The plain port and the switched-off recording keep the rig's own notes out of the count.
    g_pNpcPicture = &unseen;
    rig.recording = false;
    KNpc &walker = rig.OtherPlayer(), &caster = rig.Monster();
    walker.m_nMaskTemplate = 3;
    const KMagicAttrib haste{MagicAttribId::fastwalkrun_p, 50};

    for (const int goal : {5700, 5300}) {  // the first round loads what is needed
        // The haste lasts 10 of the 55 frames, so its end is measured too, along with a masked
        // runner and a cast of several hits.
        walker.SetStateSkillEffect(kAura, 1, {&haste, 1}, 10, 0);
        walker.SendSerCommand(NPCCMD::Run, goal, 10700);
        rig.Cast(caster, kThreeHits, 5500, 10700);
        const size_t allocations = AllocationsIn([&] { rig.Step(55); });
        EXPECT_TRUE(goal == 5700 || allocations == 0) << allocations;
        // Arriving proves that the frames did real work; a runner that stood still would pass the
        // count for nothing.
        EXPECT_NEAR(walker.GetMpsPos().x, goal, 10);
    }
}
