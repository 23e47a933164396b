#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KObjSet.h"
#include "tests/core/skill/SkillRig.h"

namespace {

constexpr int kItem = 1, kMoney = 2;  // rows of the object table
constexpr int kLeash = 300;

struct Farming : testing::Test, SkillRig {
    Farming()
        : SkillRig(
              SkillTables::Usual().File("settings/obj/objdata.txt", "Name\tId\tKind\nherb\t1\tItem\ncoins\t2\tMoney\n"),
              {{53}}) {
        ClientPlayer().m_bRun = false;
        g_pCoreShell->Setpos();
        Farm();
    }

    std::string Farm(int steps = 1, int timeLimit = 60) {
        for (int i = 0; i < steps; i++) {
            ClientPlayer().m_nFramesSinceMove = KPlayer::kMovePause;
            g_pCoreShell->Guaji(kLeash, timeLimit);
        }
        return TakeRequests();
    }
    int Drop(int row, int x, int y, int genre = 0) {
        return ObjSet.ClientAdd({.serverId = 1000 + ObjSet.GetCount(),
                                 .dataId = row,
                                 .point = At(x, y),
                                 .info = {.item = {.width = 1, .height = 1, .genre = genre}}});
    }
    static std::string Route(int map) {
        std::string text;
        for (const int x : {0, 100, 200})
            text += std::to_string(map) + '\t' + std::to_string(kHome.x + x) + "\t10752\r\n";
        return text;
    }

    AutoPlayState::Farming& settings = ClientPlayer().m_AutoPlay.farming;
    AutoPlayState::Route& route = ClientPlayer().m_AutoPlay.route;
};

}  // namespace

TEST_F(Farming, FightsWithinItsLeashAndIsWalkedBackToATenth) {
    const KNpc& beyond = Monster(0, kLeash);
    Farm();
    EXPECT_TRUE(beyond.IsGivenUpBy(own));
    EXPECT_TRUE(SystemMessages().empty());

    const KNpc& monster = Monster(200, 0);
    EXPECT_EQ(Farm(2), "walk 200,0");
    Put(own, kLeash + 1, 0);
    EXPECT_TRUE(Farm(2).ends_with("walk 0,0"));
    EXPECT_TRUE(monster.IsGivenUpBy(own));
    EXPECT_EQ(SystemMessages().size(), 1u);

    Monster(60, 0);
    Put(own, 31, 0);
    EXPECT_EQ(Farm(2), "walk 0,0");
    Put(own, 30, 0);
    EXPECT_EQ(Farm(2), "skill 53 at -1,20003");
}

TEST_F(Farming, TheLeashIsTiedAnewAndATripHomePausesAll) {
    Put(own, 200, 0);
    g_pCoreShell->Setpos();
    Monster(400, 0);
    ClientPlayer().m_AutoPlay.returnTrip = 1;
    EXPECT_EQ(Farm(2), "");
    ClientPlayer().m_AutoPlay.returnTrip = 0;
    EXPECT_EQ(Farm(2), "walk 400,0");
}

TEST_F(Farming, AResetEndsTheWalkToLoot) {
    settings.pickupSwitches[2] = true;
    settings.pickupRetrySeconds = 1;
    Drop(kItem, 150, 0, 1);
    Farm();
    settings.pickupSwitches[2] = false;
    Monster(-200, 0);
    EXPECT_EQ(Farm(), "walk 150,0");
    g_pCoreShell->OperationRequest(OperationKind::ResetAiState{});
    EXPECT_EQ(Farm(2), "walk -200,0");
}

TEST_F(Farming, GivesUpEnemiesThatStayUnhurt) {
    settings.spinSeconds = 1;
    const KNpc& outOfReach = Monster(200, 0);
    Farm(17);
    EXPECT_FALSE(outOfReach.IsGivenUpBy(own));
    Farm();
    EXPECT_TRUE(outOfReach.IsGivenUpBy(own));
    Farm();

    const KNpc& inReach = Monster(50, 0);
    Farm(2, 0);
    EXPECT_FALSE(inReach.IsGivenUpBy(own));
    Farm(1, 0);
    EXPECT_TRUE(inReach.IsGivenUpBy(own));
    EXPECT_EQ(SystemMessages().size(), 2u);
}

TEST_F(Farming, LootThatTheSwitchesAskForGoesBeforeEnemies) {
    settings.pickupSwitches[2] = true;
    settings.pickupRetrySeconds = 1;
    Monster(-50, 0);
    Drop(kMoney, 10, 0);
    Drop(kItem, 20, 0, 8);
    const int herb = Drop(kItem, 150, 0, 1), beyond = Drop(kItem, kLeash, 0, 1), unreachable = Drop(kItem, 0, -200, 3);

    EXPECT_EQ(Farm(19), "walk 0,-200");
    Step(2);
    EXPECT_TRUE(Object_[unreachable].m_bProtected);
    EXPECT_EQ(Farm(), "walk 150,0");
    Put(own, 100, 0);
    EXPECT_EQ(Farm(), "walk 150,0 pick 1002");

    Object_[herb].Remove(false);
    Farm();
    EXPECT_TRUE(Object_[beyond].m_bProtected);
    EXPECT_EQ(SystemMessages().size(), 2u);
}

TEST_F(Farming, ObjectTargetIsTakenOnlyWithinReach) {
    own.m_nObjectTarget = Drop(kMoney, 45, 45);
    g_pCoreShell->Activate_Ai(index);
    EXPECT_EQ(TakeRequests(), "");
    own.m_nObjectTarget = Drop(kMoney, 62, 0);
    own.m_bReady = false;
    g_pCoreShell->Activate_Ai(index);
    EXPECT_EQ(TakeRequests(), "");
    own.m_bReady = true;
    g_pCoreShell->Activate_Ai(index);
    EXPECT_EQ(TakeRequests(), "pick 1001");
}

TEST_F(Farming, LootThatTakesThePoolSlotOfATappedOneIsLeftAlone) {
    const int tapped = own.m_nObjectTarget = Drop(kMoney, 200, 0);
    Object_[tapped].Remove(false);
    ASSERT_EQ(Drop(kMoney, 10, 0), tapped);
    g_pCoreShell->Activate_Ai(index);
    EXPECT_EQ(TakeRequests(), "");
}

TEST_F(Farming, RouteIsWalkedToAndFroFromItsNearestPoint) {
    route.followed = true;
    ClientPlayer().m_RouteTable.LoadText(Route(2));
    EXPECT_EQ(Farm(), "");
    EXPECT_EQ(SystemMessages().size(), 1u);

    ClientPlayer().m_RouteTable.Clear();
    ClientPlayer().m_RouteTable.LoadText(Route(1));
    Put(own, 70, 0);
    for (const int x : {100, 200, 100, 0, 100}) {
        EXPECT_EQ(Farm(2), "walk " + std::to_string(x) + ",0");
        Put(own, x, 0);
    }
}

TEST_F(Farming, EscortRouteDoesNotTurnBack) {
    ClientPlayer().m_EscortRouteTable.LoadText(Route(1));
    const auto escort = [this](int from) {
        Put(own, from, 0);
        ClientPlayer().m_nFramesSinceMove = KPlayer::kMovePause;
        for (int i = 0; i < 3; i++) g_pCoreShell->YaBiao();
        return TakeRequests();
    };
    EXPECT_EQ(escort(0), "walk 100,0");
    EXPECT_EQ(escort(100), "walk 200,0");
    EXPECT_EQ(escort(200), "");
}
