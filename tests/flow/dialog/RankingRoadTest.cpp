/*
 * Opens three rankings in turn and checks the length of each list and its leading value, then has
 * the server start a battle and watches the report that the guide opens.
 */
#include "engine/widget/ListView.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/PlayRoad.h"

using RankingRoad = PlayRoad;
INSTANTIATE_TEST_SUITE_P(As, RankingRoad, testing::Values(0, 1), PlayRoad::SexName);

TEST_P(RankingRoad, ThePlayerReadsThreeRankingsAndTheBattleReport) {
    Tap("bxh");
    // The counter rises only where the picture is named: the first pass taps row 0 and saves
    // ranking-1.
    for (int ranking = 0; const std::string best : {"81", "20 vạn 2500", "1080"}) {
        Tap(static_cast<engine::ListView*>(stage.find("rankings"))->row(ranking));
        Pass(0.5s);
        EXPECT_EQ(stage.findAll("ranked").size(), 10u);
        EXPECT_NE(stage.textOf("value").find(best), std::string::npos) << stage.textOf("value");
        SavePicture("ranking-" + std::to_string(++ranking));
    }
    Tap("close");

    server.Do(character, [](practice::Realm& realm, practice::Player& player) {
        realm.rules.acts.at("battle")(realm, player, "");
    });
    Tap("guide");
    Pass(1.5s);
    // Kept to show that the open report renews itself: ten seconds later the same cell must read
    // differently, without a tap in between.
    const std::string early = stage.textOf("cell 0 3");
    Pass(10s);
    EXPECT_NE(stage.textOf("cell 0 3"), early);
    EXPECT_EQ(stage.findAll("fighter").size(), 10u);
    EXPECT_EQ(stage.textOf("Label_Event_SelfCurGrade figure"), "225");
    SavePicture("battle-report");
    Tap("close");
}
