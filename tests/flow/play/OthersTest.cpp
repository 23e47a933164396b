// Other players, and what a connection can do to a game.

#include "core/npc/missile/KMissleSet.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "core/world/KSubWorld.h"
#include "net/CGameClient.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Realm.h"
#include "scene/draw/OverheadNode.h"
#include "scene/draw/Overheads.h"
#include "scene/draw/WorldView.h"
#include "tests/flow/PlayRoad.h"
#include "tests/sample/Guest.h"

#include <thread>

using namespace sample::MapId;
using practice::Conduct;
using practice::Point;
using practice::Realm;
using practice::Step;

// The index is one into Npc. A character without an overhead counts as not shown, the same as one
// whose overhead is hidden, so both cases give false instead of a null access.
static bool IsShown(int npc) {
    const OverheadNode* const overhead = g_pWorldView->overheads().Find(npc);
    return overhead && overhead->isShown();
}

// Figures of the session at index 1, the one on which the flood arrives and whose ports change on
// a switch. GetProgress is asked anew on each call, so loops can watch the figures grow.
static MobileRainbowSession::Progress Traffic() { return g_pClient->Sessions()[1]->GetProgress(); }

TEST_P(PlayRoad, SeesAVisitorAndACrowdComeAndGo) {
    PutAt(Field, "arrival");
    const Point near = FreePointNearby(80), far = FreePointNearby(200);
    server.Admit("Visitor", !IsWoman());
    server.Put("Visitor", Field, far);
    std::optional<Guest> guest(std::in_place, server, lockstep, "Visitor");
    ASSERT_TRUE(Until([] { return IsShown(NpcSet.SearchName("Visitor")); }, 1s));
    // A reference into the Npc array and not a copy, so the waits below see the state change as
    // frames pass.
    const KNpc& visitor = Npc[NpcSet.SearchName("Visitor")];
    // Kept while the visitor is still there: once he has left, his name leads to no index, yet his
    // overhead must be checked too.
    const int slot = visitor.m_nPoolIndex;

    guest->Run(near);
    EXPECT_TRUE(Until([&] { return visitor.m_nActionState == NpcActionState::Run; }, 1s));
    EXPECT_TRUE(Until([&] { return visitor.m_nActionState == NpcActionState::Stand; }));
    EXPECT_TRUE(IsWithin(PointOf(visitor), near, 10));
    guest->Cast(sample::SkillId::Fireball, far);
    EXPECT_TRUE(Until([] { return MissleSet.GetCount() > 0; }, 2s));
    Pass(0.2s);
    SavePicture("play-visitor");
    guest.reset();
    // Only the server's own thread can tell when the connection has ended.
    EXPECT_TRUE(stage.until([&] { return !NpcSet.SearchName("Visitor") && !IsShown(slot); }));

    // Counted before the crowd comes, as the measure for the end: the same number, give or take 3,
    // must be left once the crowd is gone.
    const int few = NpcSet.GetCount();
    server.Calm(false);
    server.Crowd(499);
    Pass(2s);
    EXPECT_NEAR(NpcSet.GetCount(), 499, 2);
    SavePicture("play-crowd");
    server.Calm();
    server.Crowd(0);
    Pass(1s);
    EXPECT_NEAR(NpcSet.GetCount(), few, 3);
}

// Puts one connection through four disturbances in turn and asks after each that the game can
// still be played. The steps share one character, so the map a step ends on is where the next
// begins.
TEST_P(PlayRoad, OutlastsACutSilenceAFloodAndASwitch) {
    PutAt(Field, "arrival");
    const uint32_t goblin = PlaceMonster("goblin", 150).m_dwServerId;
    uint32_t coins = 0;
    // The id comes back through the captured variable and is good for use only after Do has run
    // the lambda.
    server.Do(character, [&](Realm& realm, practice::Player& player) {
        coins = DropMoney(realm, *player.map, player.at + Point{60, 60}, 5);
    });
    // The client must have seen the coins first, or their absence after the relink would prove
    // nothing.
    ASSERT_TRUE(Until([&] { return ObjSet.FindID(coins); }, 1s));
    const int items = ClientPlayer().m_ItemList.GetItemCount();

    server.Cut(character);
    // The removals come after the cut, so the old connection cannot report them. The client has to
    // drop the goblin and the coins by what it learns on entering again.
    server.Do([&](Realm& realm) {
        realm.Remove(*realm.Find(goblin));
        realm.Remove(*realm.FindThing(coins));
    });
    // First the notice must appear, then it must go. Waiting for its absence alone could succeed
    // before the client has noticed the cut.
    ASSERT_TRUE(Until([&] { return stage.find("relink"); }, 2s));
    Pass(0.5s);
    SavePicture("play-cut");
    ASSERT_TRUE(Until([&] { return !stage.find("relink"); }));
    ExpectPlayable();
    EXPECT_FALSE(Known(goblin) || ObjSet.FindID(coins));
    EXPECT_EQ(ClientPlayer().m_ItemList.GetItemCount(), items);

    PutAt(Village, "arrival");
    const int elder = NpcSet.SearchID(IdOf(server, character, "elder"));
    EXPECT_TRUE(IsShown(elder));
    // The connection stays open but nothing comes over it. For ten seconds that must hide the
    // elder without bringing up the relink notice, and serving again must show him once more.
    server.Tell(Step::GameServer, Conduct::StaySilent);
    Pass(10s);
    EXPECT_FALSE(IsShown(elder));
    EXPECT_FALSE(stage.find("relink"));
    SavePicture("play-silence");
    server.Tell(Step::GameServer, Conduct::Serve);
    ExpectPlayable();
    EXPECT_TRUE(IsShown(elder));

    PutAt(Field, "arrival");
    // The loop below does not step the stage, so 100,000 more are received before the single step
    // has to deal with them.
    const size_t before = Traffic().received;
    server.Flood(true);
    while (Traffic().received < before + 100'000) std::this_thread::yield();
    stage.step();  // it ends, although more keeps coming
    server.Flood(false);
    ExpectPlayable();

    // Map 0 keeps the character on the map where he stands, here Field, while Mine moves him. The
    // expectation below maps 0 to Field for that reason.
    for (const int map : {0, Mine}) {
        // The ports are the sign that the switch has begun. With map 0 the map's id stays the same
        // and could not show it.
        const auto ports = Traffic().ports;
        server.Switch(character, map);
        ASSERT_TRUE(Until([&] { return Traffic().ports != ports; }, 1s));
        ASSERT_TRUE(ReachesWorld());
        ExpectPlayable();
        EXPECT_EQ(SubWorld.m_nMapId, map ? map : Field);
        EXPECT_FALSE(stage.find("relink"));
    }
    SavePicture("play-switched");
}
