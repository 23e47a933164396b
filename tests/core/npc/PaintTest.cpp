/*
 * Paints characters and compares what reached the recording picture port with worked values: body
 * direction and frame, head and icon heights, menu icons and damage numbers. Stepping advances the
 * character and painting hands it to the port, so the tests call the two separately. Some tests
 * switch global display settings, which outlive the rig and are therefore switched back.
 */
#include "base/DisplaySettings.h"
#include "core/world/KNpcSet.h"
#include "tests/core/npc/NpcRig.h"

using namespace std::chrono_literals;

// Walking west means direction 16, so the first painting shows 8, half the turn from 0.
TEST(KNpcPaint, TheBodyTurnsHalfwayEachTime) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    goblin.SendSerCommand(NPCCMD::Walk, 5200, 10752);
    rig.Step(3);
    goblin.Paint();
    EXPECT_EQ(rig.pictures.Of(goblin).body, (Pictures::Body{NpcAction::Walk, 8, 16, 3}));

    // The turn takes the shorter way round the 64 directions: from 60 to 2 it is 6, half of which
    // leads to 63, and from 63 to 5 it leads over the seam to 2.
    for (const auto& [shown, dir, next] : {std::tuple{60, 2, 63}, {1, 62, 0}, {63, 5, 2}, {0, -1, 0}}) {
        goblin.m_nShownDir = shown;
        goblin.m_nDir = dir;
        goblin.Paint();
        EXPECT_EQ(rig.pictures.Of(goblin).body->dir, next);
    }
}

TEST(KNpcPaint, ACasterFacesItsTargetAndPlaysItsSpell) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    rig.Cast(goblin, kBolt, 5400, 10600);
    // The target lies straight up, direction 32, and each painting halves what is left: 16, 24,
    // 28.
    for (const auto& [frame, dir] : {std::pair{1, 16}, {2, 24}, {3, 28}}) {
        rig.Step();
        goblin.Paint();
        EXPECT_EQ(rig.pictures.Of(goblin).body, (Pictures::Body{NpcAction::Magic, dir, 20, frame}));
        EXPECT_EQ(rig.pictures.Of(goblin).height, 0);
    }
}

TEST(KNpcPaint, WhoIsLeftOut) {
    NpcRig rig;
    KNpc* const all[] = {&rig.own, &rig.OtherPlayer(), &rig.Monster(), &rig.Monster({5400, 10752}, 3)};
    const auto painted = [&] {
        std::string names;
        for (KNpc* npc : all) {
            rig.pictures.Of(*npc).body.reset();
            npc->Paint();
            names += rig.pictures.Of(*npc).body ? 'x' : '-';
        }
        // Switched back here, so each expectation below sees only the setting made just before it,
        // and the last one sees neither.
        nIsHideNpc = nIsHidePlayer = false;
        return names;
    };
    nIsHideNpc = true;
    EXPECT_EQ(painted(), "xx--");
    nIsHidePlayer = true;
    EXPECT_EQ(painted(), "x-xx");
    for (KNpc* npc : all) npc->State(NormalState::Hidden).time = 16;
    EXPECT_EQ(painted(), "x-x-");
}

TEST(KNpcPaint, HeadHeights) {
    NpcRig rig;
    KNpc& she = rig.OtherPlayer(kFemalePlayerRow);
    EXPECT_EQ(rig.Monster().GetNpcPate(), 60);
    EXPECT_EQ(rig.own.GetNpcPate(), 90);

    she.m_nSitFrames = 10;
    she.ProcNetCommand(NPCCMD::Sit);
    // After 7 of the 10 sitting frames the head is still at full height; two frames later it is 27
    // lower.
    rig.Step(7);
    EXPECT_EQ(she.GetNpcPate(), 80);
    rig.Step(2);
    EXPECT_EQ(she.GetNpcPate(), 80 - 27);
    she.m_bRideHorse = true;
    EXPECT_EQ(she.GetNpcPate(), 80 - 27 + 20);
    // A mask cancels the 27 for sitting but keeps the 20 for the horse. Showing all players alike
    // does the same.
    she.m_nMaskTemplate = 3;
    EXPECT_EQ(she.GetNpcPate(), 80 + 20);
    she.m_nMaskTemplate = 0;
    nIsShowSamePlayer = true;
    EXPECT_EQ(she.GetNpcPate(), 80 + 20);
    nIsShowSamePlayer = false;
}

TEST(KNpcPaint, TheMenuIconStandsAboveAllTexts) {
    NpcRig rig;
    KNpc& other = rig.OtherPlayer();
    // The picture keeps the last height drawn, so 0 means that no icon has been drawn yet.
    const auto iconHeight = [&] {
        other.Paint();
        return rig.pictures.Of(other).iconHeight;
    };
    EXPECT_EQ(iconHeight(), 0) << "none is drawn";
    other.SetMenuState(MenuState::TeamOpen);
    EXPECT_EQ(iconHeight(), 90);

    NpcSet.SetShowNameFlag(true);
    NpcSet.SetShowLifeFlag(true);
    other.m_nTitleId = 5;
    EXPECT_EQ(iconHeight(), 90 + 19 + 40);

    other.m_nRankId = 1;
    other.SetFightMode(true);
    // Both sides get the same state and camp, so that the two count as enemies.
    other.m_nPKState = rig.own.m_nPKState = 2;
    other.m_cCurrentCamp = rig.own.m_cCurrentCamp = NpcCamp::Free;
    EXPECT_EQ(iconHeight(), 90 + 23 + 40 + 10) << "an enemy has a life bar";
}

TEST(KNpcPaint, SleepHidesTheMenuStateAndThatTheOverride) {
    NpcRig rig;
    KNpc& other = rig.OtherPlayer();
    // Pairs what the character answers with what the picture was told, since an override changes
    // only the latter.
    const auto state = [&] { return std::pair(other.GetMenuState(), rig.pictures.Of(other).icon); };
    using enum MenuState;
    other.SetMenuStateDrawOverride(TeamOpen);
    EXPECT_EQ(state(), std::pair(Normal, TeamOpen));
    other.SetSleepState(true);
    // A state set during sleep is kept and appears on waking; the 5 that follows does not replace
    // it.
    other.SetMenuState(TradeOpen);
    other.SetMenuState(MenuState{5});
    EXPECT_EQ(state(), std::pair(Idle, Idle));
    other.SetSleepState(false);
    EXPECT_EQ(state(), std::pair(TradeOpen, TradeOpen));
}

TEST(KNpcPaint, DamageNumbersRiseByTimeHoweverOftenTheyArePainted) {
    NpcRig rig;
    KNpc& goblin = rig.Monster();
    const auto& shown = rig.pictures.Of(goblin).damage;
    // 0 and -4 show nothing. 1 to 5 fill the five slots, and 6, finding none free, takes slot 0
    // from 1.
    for (const int damage : {0, -4, 1, 2, 3, 4, 5, 6}) goblin.SetBlood(damage);
    goblin.PaintBlood();
    using Numbers = std::map<int, std::pair<int, int>>;
    EXPECT_EQ(shown, (Numbers{{0, {6, 30}}, {1, {2, 30}}, {2, {3, 30}}, {3, {4, 30}}, {4, {5, 30}}}));

    for (int painting = 0; painting < 100; painting++) EXPECT_EQ(goblin.PaintBlood(), 30);
    // Numbers rise 30 pixels a second. At 1300 ms the old ones stand at 39, the highest, which is
    // what is returned; 50 ms later they are gone, and the 7, now 550 ms old, stands at 16.
    rig.Wait(800ms);
    goblin.SetBlood(7);
    rig.Wait(500ms);
    EXPECT_EQ(goblin.PaintBlood(), 30 + 39);
    rig.Wait(50ms);
    EXPECT_EQ(goblin.PaintBlood(), 30 + 16);
    EXPECT_EQ(shown, (Numbers{{0, {7, 30 + 16}}}));
    goblin.SetBlood(8);
    rig.Wait(1400ms);  // out of view
    EXPECT_EQ(goblin.PaintBlood(), 30);
    EXPECT_TRUE(shown.empty());
}

TEST(KNpcPaint, TheOwnGuildLineFollowsTheGuild) {
    NpcRig rig;
    KPlayerTong& guild = ClientPlayer().m_Tong;
    guild.m_szName = "Herons";
    guild.m_szTitle = std::string(80, 't');
    rig.own.PaintOther();
    // The line is cut at 63 characters: 7 for the name and the space, 56 for the title.
    EXPECT_EQ(rig.own.m_szTongDisplay, "Herons " + std::string(56, 't'));
}
