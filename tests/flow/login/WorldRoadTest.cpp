#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/world/KSubWorld.h"
#include "game/KgameWorldVN.h"
#include "scene/draw/WorldView.h"
#include "tests/flow/Road.h"
#include "widgets/MessageBox.h"

using practice::Conduct;
using practice::Step;

namespace {

class WorldRoad : public Road {
protected:
    static constexpr std::string_view kName = "Vân Phong";

    void TearDown() override {
        const auto notes = server.TakeNotes();
        EXPECT_EQ(notes.failedChecks, (std::map<std::string, int>()));
        EXPECT_EQ(stage.alerts(), std::vector<std::string>());
    }

    static MapPoint Here() { return OwnNpc()->GetMpsPos(); }
    int DistanceFromServersView() {
        const auto there = server.PositionOf(character);
        return Distance(Here(), {there.x, there.y});
    }
    bool IsReconnecting() const { return stage.find("relink"); }
    void Pass(engine::Seconds time) { stage.step(50ms, static_cast<int>(time / 50ms)); }
};

}  // namespace

TEST_F(WorldRoad, EntersWalksLeavesAndComesBack) {
    ASSERT_TRUE(EnterAsNew(kName));
    EXPECT_EQ(SubWorld.m_nMapId, sample::MapId::Village);
    Pass(2s);
    SavePicture("11-village");

    const MapPoint start = Here();
    Tap(engine::Vec2{620, 292});
    Pass(1.5s);
    EXPECT_NEAR(Here().x, start.x + 100, 20);
    EXPECT_LT(DistanceFromServersView(), 40);

    stage.down({120, 120});
    stage.move({50, 120});
    Pass(1s);
    SavePicture("11-stick");
    stage.up();
    Pass(1s);
    const MapPoint left = Here();
    EXPECT_LT(left.x, start.x);
    EXPECT_LT(DistanceFromServersView(), 40);

    ASSERT_TRUE(LeaveWorld());
    ASSERT_TRUE(EnterAgain());
    EXPECT_LT(Distance(Here(), left), 40);
    Pass(1s);
    SavePicture("11-back");
}

TEST_F(WorldRoad, ACutConnectionBringsTheBoxAndThenTheWorldAgain) {
    ASSERT_TRUE(EnterAsNew(kName));
    server.Cut(character);
    ASSERT_TRUE(Reaches("relink"));
    Pass(1s);
    SavePicture("12-reconnect");
    Pass(3.5s);
    ASSERT_TRUE(stage.until([&] { return !IsReconnecting(); }));
    Pass(1s);

    const MapPoint start = Here();
    Tap(engine::Vec2{620, 292});
    Pass(1.5s);
    EXPECT_GT(server.PositionOf(character).x, start.x + 60);
}
