// Leaving the world and coming back.

#include "base/ClientState.h"
#include "game/KgameWorldVN.h"
#include "game/LoadingOverlay.h"
#include "net/CGameClient.h"
#include "tests/flow/Errands.h"
#include "tests/flow/screen/ScreenRoad.h"

using practice::Conduct;
using namespace sample::MapId;
using namespace sample::SkillId;

TEST_P(ScreenRoad, TheButtonsHaveTheirSkillsAtTheNextLogin) {
    PutAt(Field, "arrival");
    PressForSkill(stage, GhostAttack, "main.spr");
    for (const int skill : {Frost, Aura, Quake}) PressForSkill(stage, skill, "extra.spr");
    Tap("settings");
    SavePicture("screen-system-menu");
    Tap("back");
    EXPECT_FALSE(stage.find("leave game"));
    ASSERT_TRUE(LeaveWorld());

    ASSERT_TRUE(EnterAgain());
    Pass(5s);
    // The ring keeps the order in which the skills were pressed; the fourth slot was never filled.
    EXPECT_EQ(Ring(), (std::array{Frost, Aura, Quake, 0}));
    EXPECT_EQ(Own().m_StateBytes[0], sample::StateGraphicId::Aura);
    const KNpc& foe = PlaceMonster("minotaur", 100);
    for (const auto& [button, skill] : {std::pair{"ring_2", Quake}, {"main_skill", GhostAttack}}) {
        Tap(button);
        // The life is copied once, when the lambda is made, so every look compares with the life
        // just after the tap.
        EXPECT_TRUE(Until([&, life = foe.m_nCurLife] { return foe.m_nCurLife < life; }, 3s));
        EXPECT_EQ(Own().m_nActiveSkillId, skill);
        Pass(1s);
    }
    SavePicture("screen-skills-again");
    PutAt(Village, "arrival");
}

// The visits do the same work, with both buttons used and a goblin killed, so that their counts
// can be compared.
TEST_P(ScreenRoad, AsManyObjectsAreAliveAfterThreeVisitsAsAfterOne) {
    PressForSkill(stage, Fireball, "extra.spr");
    PressForSkill(stage, Fireball, "dieuhuong.spr");
    std::vector<size_t> alive;
    for (int visit = 0; visit < 3; visit++) {
        SCOPED_TRACE(visit);
        PutAt(Field, "arrival");
        // After a return the skill has to be back in the ring before a tap on ring_0 can cast it.
        ASSERT_TRUE(Until([] { return Ring()[0] == Fireball; }));
        const KNpc& goblin = PlaceMonster("goblin", 100);
        Tap("ring_0");
        Pass(1s);
        Tap("main_skill");
        ASSERT_TRUE(Until([&] { return goblin.IsDead(); }));
        Pass(0.2s);  // numbers, loot and the range are still there

        // Objects are counted outside the world, a second after leaving it. What is made once and
        // kept is in the first count already; what a visit leaves behind would make the second
        // count larger.
        ASSERT_TRUE(LeaveWorld());
        Pass(1s);
        alive.push_back(stage.objects());
        ASSERT_TRUE(EnterAgain());
    }
    // Parentheses, not braces: three copies of the first count.
    EXPECT_EQ(alive, std::vector(3, alive[0]));
}

TEST_P(ScreenRoad, AServerThatStaysSilentAfterThePassBringsTheBoxAndItsExitWorks) {
    ASSERT_TRUE(LeaveWorld());
    ASSERT_TRUE(ReachCharacters());
    // This has to be set before btn_confirm_1 is tapped, since that tap leads to the login.
    server.Tell(practice::GameRequest::Login, Conduct::StaySilent);
    Tap("btn_confirm_1");
    ASSERT_TRUE(stage.until([] { return g_pClient->IsUsingGameSession(); }, 20s));

    ASSERT_TRUE(Until([&] { return stage.find("outgame"); }));
    // The box has come while the loading overlay is still up, so its button must work on top of
    // that.
    EXPECT_TRUE(g_GameWorld->child(LoadingOverlay::kTag));
    Pass(0.5s);
    SavePicture("screen-silent-server");
    Tap("outgame");
    ASSERT_TRUE(Reaches("btn_start"));

    // The next login needs an answer again.
    server.Tell(practice::GameRequest::Login, Conduct::Serve);
    ASSERT_TRUE(EnterAgain());
}
