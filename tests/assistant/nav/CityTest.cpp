#include "assistant/nav/KScenePlaceCVN.h"
#include "core/item/KItemSet.h"
#include "tests/assistant/nav/NavRig.h"
#include "tests/core/ItemTables.h"

#include <random>

using enum ServicePoint;

namespace {

// The long way from 0 to 2 leads over 3; 4 is an island. The storage is by node 2, two drivers are by 4 and by 0.
constexpr std::string_view kTown =
    "5420,11400\n6000,9500\n5300,10700\nnodes\n"
    "5400,10780\n5400,11080\n5400,11380\n4800,11080\n6000,9520\nedges\n"
    "0,3\n3,2\n0,1\n2,1\n7,1\n-1,0\n";

struct City : NavRig {
    KScenePlaceCVN city;

    City() : NavRig(AddItemTables) {
        folder.AddPackaged("maps/CityMaps/City1.map", kTown);
        city.LoadDataMap(1);
    }

    void StandAt(MapPoint point) {
        g_ScenePlace.SetFocusPosition(point.x, point.y, false);
        Wait(std::chrono::seconds(1));  // the same request is not sent twice at once
        ClientPlayer().m_nFramesSinceMove = KPlayer::kMovePause;
    }
    MapPoint Node(int index) const { return city.Graph().Nodes()[index]; }
};

}  // namespace

TEST(CityGraph, ReadsItsThreeSections) {
    const CityGraph graph(" 1,+2\r\n0,0\r\n-5, 6x\r\n\r\n0,0\r\n30,41\r\n30,0\r\n-\r\n0,1\r\n1,2\r\n7,1\r\n0,2", true);
    EXPECT_EQ(graph.PlaceOf(Repository), (MapPoint{1, 2}));
    EXPECT_EQ(graph.PlaceOf(Driver2), (MapPoint{-5, 6}));
    for (const ServicePoint absent : {None, Driver1, Driver3, ServicePoint(15)}) EXPECT_FALSE(graph.PlaceOf(absent));
    ASSERT_EQ(graph.Nodes().size(), 3u);
    EXPECT_EQ(graph.Weight(1, 0), 50);
    EXPECT_EQ(graph.Weight(1, 2), 41);
    EXPECT_EQ(graph.Weight(0, 2), kFarAway) << "its line has no end";
    EXPECT_EQ(graph.MaxEdge(), 50);

    std::string full;
    for (int i = 1; i <= 15 + 128; i++) full += std::to_string(i) + ",1\n";
    const CityGraph large(full + "0,127\n", true);
    EXPECT_EQ(large.Nodes().size(), 128u);
    EXPECT_EQ(large.Weight(0, 127), 127);
}

TEST(CityGraph, DamagedFilesGiveRoutesThatEnd) {
    std::mt19937 chance;
    for (int i = 0; i < 500; i++) {
        std::string text(kTown.substr(0, kTown.size() - i % 40));
        text[chance() % text.size()] = ",\n-0\xFF"[chance() % 5];
        text.insert(chance() % text.size(), i % 2 ? "99999999999" : "-2147483648");
        CityGraph graph(text, i % 3);
        if (!graph.Dijkstra(2, 0)) continue;
        size_t steps = 0;
        for (int node = 0; node != 2; node = graph.Previous(node)) ASSERT_LT(steps++, graph.Nodes().size()) << text;
    }
}

TEST_F(City, EachMapHasItsOwnGraphOrNone) {
    folder.AddLoose("maps/MapMenu.ini", "[Map_File]\n5=cave.map\n11=missing.map\n");
    folder.AddPackaged("maps/cave.map", "1,1\n2,2\n");
    folder.AddPackaged("maps/CityMaps/City11.map", kTown);
    const struct {
        int map;
        size_t nodes;
        bool hasServices, isCity;
    } rows[] = {{11, 5, true, true}, {5, 2, false, false}, {1, 5, true, true}, {37, 0, false, true}};
    for (const auto& r : rows) {
        g_WalkState.m_nLagCount = 3;
        EXPECT_EQ(city.LoadDataMap(r.map), r.nodes > 0) << r.map;
        EXPECT_EQ(city.Graph().Nodes().size(), r.nodes) << r.map;
        EXPECT_EQ(city.IsCity(), r.isCity) << r.map;
        EXPECT_EQ(g_WalkState.m_nLagCount, 0);
        StandAt({5400, 11200});
        EXPECT_EQ(city.RunningToPos(Repository), r.hasServices) << r.map;
    }
}

TEST_F(City, TheListOfGraphsMayLieInAPack) {
    PackWriter pack;
    pack.Add("\\maps\\mapmenu.ini", "[Map_File]\n5=cave.map\n", PackMethod::Stored);
    ASSERT_EQ(folder.OpenPacks({pack.Finish()}), 1);
    folder.AddPackaged("maps/cave.map", "1,1\n2,2\n");
    EXPECT_TRUE(city.LoadDataMap(5));
}

TEST_F(City, RunsTheShortestWayAndMountsOnIt) {
    StandAt({5400, 10600});
    EXPECT_FALSE(city.RunningToPos(Driver1)) << "no way";
    EXPECT_FALSE(city.RunningToPos(Pharmacy) || city.RunningToPos(None));
    Forget();
    for (const int y : {10600, 10700, 10900}) {
        StandAt({5400, y});
        EXPECT_TRUE(city.RunningToPos(Repository));
    }
    EXPECT_EQ(sent.size(), 3u);

    const int horse = ItemSet.AddCilentItem(TestItems::kHorse);
    ItemSet.SetID(horse);
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(horse, {pos_equip, static_cast<int>(EquipPart::Horse)}));
    OwnNpc()->m_bRideHorse = false;
    Forget();
    StandAt({5400, 11000});
    EXPECT_TRUE(city.RunningToPos(Repository));
    EXPECT_EQ(ClientMessageId(sent.at(0).at(0)), ClientMessageId::Ride);
    EXPECT_EQ(RunRequests(), std::vector{Node(2)});
    StandAt({5400, 11280});
    EXPECT_FALSE(city.RunningToPos(Repository));
}

TEST_F(City, StuckItIsKickedAtEveryFourthTryButForEverySixthKick) {
    const MapPoint here{5400, 10600};
    StandAt(here);
    city.RunningToPos(Repository);
    std::string tries;
    for (int i = 0; i < 28; i++) {
        StandAt(here);
        Forget();
        EXPECT_TRUE(city.RunningToPos(Repository));
        const auto goals = RunRequests();
        tries += goals.empty() ? '-' : goals[0] == Node(0) ? '.' : 'k';
        for (const MapPoint goal : goals) EXPECT_TRUE(abs(goal.x - here.x) <= 256 && abs(goal.y - here.y) <= 512);
    }
    EXPECT_EQ(tries, "...k...k...k...k...k...-...k");
}

TEST_F(City, RunsUpToThePersonAtThePointThenClicksAndWaits) {
    Meet({.id = 1, .x = 5300, .y = 10700});
    Meet({.id = 2, .x = 5370, .y = 10700, .row = 1, .kind = 3});
    const int driver = Meet({.id = 3, .x = 5340, .y = 10740, .row = 1, .kind = 3});
    StandAt(Here());
    city.NearestDriver();
    ASSERT_EQ(city.DriverPoint(), Driver2);
    city.ClickToNpc(Driver2);
    EXPECT_EQ(RunRequests(), (std::vector<MapPoint>{{5340, 10740}}));

    StandAt({5360, 10740});
    std::vector<int> selected;
    for (int i = 0; i < 7; i++) {
        city.ClickToNpc(Driver2);
        selected.push_back(std::exchange(ClientPlayer().m_nLastSelectedNpc, 0));
    }
    EXPECT_EQ(selected, (std::vector{driver, 0, 0, 0, 0, 0, driver}));
}

TEST_F(City, RoamsOnTheGraphAndAlongAList) {
    const auto roam = [&](bool onGraph, int steps) {
        city.GetCurNode(onGraph);
        std::string nodes;
        for (; steps > 0; steps--, city.GetNextNode(onGraph)) nodes += std::to_string(g_WalkState.m_nCurNode);
        return nodes;
    };
    OwnNpc()->m_nFrameCounter = 1;
    StandAt(Node(4));
    EXPECT_EQ(roam(true, 2), "44");
    ResetAuto();
    StandAt(Node(0));
    EXPECT_EQ(roam(true, 5), "03210");

    city.LoadNode("10,10 5400,10700 7,0  9,9");
    city.PharseNode({20, 20});
    EXPECT_EQ(roam(false, 4), "1201");
    for (int i = 0; i < 70; i++) city.PharseNode({1, 1});
    EXPECT_EQ(city.PathPoints().size(), 64u);
    city.PharseNode({0, 5});
    EXPECT_TRUE(city.PathPoints().empty());

    EXPECT_EQ(KScenePlaceCVN::__getheight({0, 10}, {0, 0}, {4, 4}), 7);
    EXPECT_EQ(KScenePlaceCVN::__getheight({0, 10}, {4, 4}, {4, 4}), 0);
}
