#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "engine/draw/ImageFile.h"
#include "sample/MapFiles.h"
#include "sample/server/Message.h"
#include "sample/world/World.h"
#include "tests/Folders.h"

#include <cmath>
#include <gtest/gtest.h>
#include <set>
#include <string>
#include <vector>

namespace {

using practice::Get;
using Cell = std::pair<int, int>;

const std::string kWorld = SourceFolder() + "/build/world";

struct Place {
    std::string kind, name;
    int x, y, radius, map;
};

std::vector<Place> PlacesOf(int map) {
    KTabFile table;
    table.LoadText(std::string(engine::asText(engine::readFile(kWorld + "/" + PlacesFile(map)))));
    std::vector<Place> places;
    for (int row = 2; row <= table.GetHeight(); row++)
        places.push_back({table.GetString(row, "Kind", ""), table.GetString(row, "Name", ""),
                          table.GetInteger(row, "X", 0), table.GetInteger(row, "Y", 0),
                          table.GetInteger(row, "Radius", 0), table.GetInteger(row, "Map", 0)});
    return places;
}

/// One map of the sample world, as the server and the client find it.
class Maps : public testing::TestWithParam<int> {
protected:
    void SetUp() override {
        MakeWorld(kWorld);
        m_obstacles = engine::readFile(kWorld + "/" + ObstaclesFile(GetParam()));
        m_head = Get<ObstaclesHead>(m_obstacles, 0);
        ASSERT_EQ(m_obstacles.size(), sizeof(m_head) + m_head.columns * m_head.rows);

        g_SetRootPath(kWorld + "/update");
        ASSERT_GT(g_pPakList->Open("\\package.ini"), 0);
        KIniFile list;
        ASSERT_TRUE(list.Load("\\settings\\MapList.ini"));
        m_folder = "\\maps\\" + list.GetString("List", std::to_string(GetParam()), "");
    }
    void TearDown() override { g_pPakList->Close(); }

    Cell CellOf(int x, int y) const { return {(x - m_head.left) / 32, (y - m_head.top) / 32}; }
    int Obstacle(Cell cell) const { return m_obstacles.at(sizeof(m_head) + cell.second * m_head.columns + cell.first); }

    bool HasRoom(Cell middle) const {
        for (int i = 0; i < 9; i++)
            if (Obstacle({middle.first + i % 3 - 1, middle.second + i / 3 - 1}) != 0) return false;
        return true;
    }

    /// The cells to which a block of 3 x 3 wholly free ones can be pushed.
    std::set<Cell> WideWaysFrom(Cell start) const {
        std::set<Cell> reached;
        for (std::vector<Cell> open = {start}; !open.empty();) {
            const auto [x, y] = open.back();
            open.pop_back();
            if (HasRoom({x, y}) && reached.insert({x, y}).second)
                open.insert(open.end(), {{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}});
        }
        return reached;
    }

    engine::Bytes m_obstacles;
    ObstaclesHead m_head{};
    std::string m_folder;
};

TEST_P(Maps, AWideWayLeadsFromEachArrivalToEveryone) {
    const auto places = PlacesOf(GetParam());
    ASSERT_TRUE(
        std::ranges::any_of(places, [](const Place& place) { return place.kind == "arrival" && place.map == 0; }));
    for (const Place& arrival : places) {
        if (arrival.kind != "arrival") continue;
        const auto reached = WideWaysFrom(CellOf(arrival.x, arrival.y));
        for (const Place& place : places)
            EXPECT_TRUE(reached.contains(CellOf(place.x, place.y)))
                << place.name << " at " << place.x << ", " << place.y << " for who comes from " << arrival.map;
    }
}

TEST_P(Maps, AnExitLeadsToAFewStepsBeforeTheOppositeOne) {
    for (const Place& exit : PlacesOf(GetParam())) {
        if (exit.kind != "exit") continue;
        const auto beyond = PlacesOf(exit.map);
        const auto find = [&](const char* kind) {
            return std::ranges::find_if(beyond, [&](const Place& p) { return p.kind == kind && p.map == GetParam(); });
        };
        const auto arrival = find("arrival"), back = find("exit");
        ASSERT_TRUE(arrival != beyond.end() && back != beyond.end()) << "to " << exit.map;
        const double distance = std::hypot(arrival->x - back->x, arrival->y - back->y);
        EXPECT_GT(distance, 2 * back->radius);
        EXPECT_LT(distance, 5 * back->radius);
    }
}

TEST_P(Maps, ClientAndServerHaveTheSameObstacles) {
    KIniFile description;
    tagRECT rect{};
    ASSERT_TRUE(description.Load(m_folder + ".wor") && description.GetRect("MAIN", "rect", rect));
    const auto minimap = engine::readImage(KPakFile::ReadBytes(m_folder + "24.jpg").value());
    EXPECT_EQ(CellOf(rect.left * 512, rect.top * 1024), Cell(0, 0));
    EXPECT_EQ(CellOf((rect.right + 1) * 512, (rect.bottom + 1) * 1024), Cell(m_head.columns, m_head.rows));
    EXPECT_EQ(Cell(minimap.value().width, minimap.value().height), Cell(2 * m_head.columns, m_head.rows));

    for (int y = rect.top; y <= rect.bottom; y++)
        for (int x = rect.left; x <= rect.right; x++) {
            const auto file = KPakFile::ReadBytes(m_folder + t_sprintf("\\v_%03d\\%03d_Region_C.dat", y, x)).value();
            const size_t cells = 4 + 8 * Get<uint32_t>(file, 0) + Get<uint32_t>(file, 4);
            for (int i = 0; i < 512; i++)
                ASSERT_EQ(Get<int32_t>(file, cells + 4 * i),
                          Obstacle(CellOf(x * 512 + i / 32 * 32, y * 1024 + i % 32 * 32)));
        }
}

/// Tiles are diamonds, so a border between free and blocked runs across cells and never along their edges.
TEST_P(Maps, HalfCellsJoinToDiamonds) {
    const auto isFree = [&](Cell cell, std::set<int> shapes) {
        return Obstacle(cell) == 0 || shapes.contains(Obstacle(cell) >> 4);
    };
    for (int y = 1; y < m_head.rows; y++)
        for (int x = 1; x < m_head.columns; x++) {
            ASSERT_EQ(isFree({x - 1, y}, {2, 4}), isFree({x, y}, {3, 5})) << "left of " << x << ", " << y;
            ASSERT_EQ(isFree({x, y - 1}, {2, 3}), isFree({x, y}, {4, 5})) << "above " << x << ", " << y;
        }
}

TEST_P(Maps, TheirMusicIsPublished) {
    KTabFile table;
    ASSERT_TRUE(table.Load("\\settings\\music\\MusicSet.txt"));
    const std::string path = table.GetString(table.FindRow(std::to_string(GetParam())), 2, "");
    const std::string name = path.substr(path.rfind('\\') + 1);
    EXPECT_GT(engine::readFile(kWorld + "/update/music/" + name).size(), 0u);
    EXPECT_NE(KPakFile::ReadText("\\data\\musiclist.txt").value().find(name), std::string::npos);
}

INSTANTIATE_TEST_SUITE_P(Sample, Maps, testing::Values(1, 2, 3));

}  // namespace
