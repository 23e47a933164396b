/*
 * Checks the place mostly by its state: what opens from the map list, which cells are blocked,
 * which objects the tree keeps and how wide the view is. Open() brings a map to a known focus with
 * its regions loaded, and the assertions then ask the place directly. The last test swaps in a
 * slow loader and mixes jumps, map changes and frames, so that regions can arrive after the place
 * has moved on. The loader is ended with Terminate() before another is started.
 */
#include "core/ports/AssistantPort.h"
#include "scene/place/MapCells.h"
#include "scene/tree/KIpoTree.h"
#include "tests/scene/place/PlaceRig.h"

using namespace RegionBytes;
using namespace std::chrono_literals;

using PlaceTest = PlaceRig;
using PlaceThreads = PlaceRig;

// The tree calls the method that fits what it meets; walls and leaves are passed over, and objects
// are noted in the order of the visit.
static std::vector<int> ObjectsInTree() {
    struct {
        std::vector<int> indexes;
        void Wall(const KIpotBuildinObj&) {}
        void Leaf(const KIpotBuildinObj&) {}
        void Object(const KIpotRuntimeObj& object) { indexes.push_back(object.index); }
    } found;
    g_ScenePlace.Tree().EnumerateObjects(found);
    return found.indexes;
}

TEST_F(PlaceTest, OpensWhatTheListNames) {
    folder.AddLoose("settings/maplist.ini", "[List]\n1=town\n1_name=Home\n1_MapType=City\n2=north\\cave\n3=lost\n");
    folder.AddLoose("maps/north/cave.wor", "[MAIN]\nIsInDoor=1\n");
    Open({1000, 1000});
    const auto town = place.GetSceneNameAndFocus();
    // The focus is reported in cells of 32 by 64 units: 1000 / 32 = 31 and 1000 / 64 = 15.
    EXPECT_EQ(std::tie(town.name, town.type, town.mapId, town.focusX, town.focusY),
              std::tuple("Home", "City", 1, 31, 15));

    Open(kMiddle, 2);
    // Without a name in the list the last part of the path serves, and the type falls back to a
    // fixed word.
    EXPECT_EQ(place.GetSceneNameAndFocus().name, "cave");
    EXPECT_EQ(place.GetSceneNameAndFocus().type, "Others");
    EXPECT_TRUE(place.Tree().light.indoors);

    // Map 3 is listed but has no .wor file; 4 and -1 are not listed. The step checks that a frame
    // without a map gets through.
    for (const int missing : {3, 4, -1}) {
        Open(kMiddle, missing);
        EXPECT_EQ(place.GetSceneFocus().mapId, -1);
        stage.step();
    }
    place.Terminate();
    place.OpenPlace(1);
    EXPECT_FALSE(place.IsOpen());
}

TEST_F(PlaceTest, ARectangleThatNoMapCanHaveCountsAsMissing) {
    // Both ends count, so 5 to 7 is 3 columns. 0 to 256 would be 257 and is refused, like a
    // reversed pair, and in the fourth row the difference does not even fit an int. The last row
    // shows that far positions are accepted while the size is small.
    const struct {
        const char* rect;
        int width, height;
    } rows[] = {{"5,6,7,9", 3, 4},
                {"7,6,5,9", 1, 1},
                {"0,0,256,255", 1, 1},
                {"-2147483647,-2147483647,2147483647,2147483647", 1, 1},
                {"2147483646,0,2147483647,0", 2, 1}};
    for (const auto& r : rows) {
        folder.AddLoose("maps/town.wor", std::string("[MAIN]\nrect=") + r.rect);
        Open();
        EXPECT_EQ(std::pair(place.Cells().Width(), place.Cells().Height()), std::pair(r.width, r.height)) << r.rect;
    }
}

TEST_F(PlaceTest, GivesThePathSearchAllCells) {
    struct Search : AssistantPort {
        MapCell size;
        void InitPathGrid(int columns, int rows) override {
            // The test sets the flag before it opens the map, so opening has to clear it before
            // the search gets its grid.
            EXPECT_FALSE(g_ScenePlace.Cells().pathGridReady);
            size = {columns, rows};
            g_ScenePlace.Cells().origin = {9 * 512, 9 * 1024};
        }
    };
    const auto& search = Plug<Search>(g_pAssistant);
    folder.AddLoose(Path({11, 10}), Combined({Obstacle(8, 16, 0x11)}));
    MapCells& cells = place.Cells();
    cells.pathGridReady = true;
    Open();

    // 3 regions of 16 by 32 cells, each 32 units square, make 48 x 96.
    EXPECT_EQ(search.size, (MapCell{48, 96}));
    // The buffer goes row by row with 16 cells in each, while the file goes column by column. A
    // region of the map without a file counts as blocked here, and one outside the map has no
    // buffer.
    EXPECT_EQ(cells.GetBarrierBuf(11, 10)[16 * 16 + 8], 0x11);
    EXPECT_EQ(cells.GetBarrierBuf(10, 11)[0], 1);
    EXPECT_TRUE(cells.GetBarrierBuf(12, 10).empty());
    // These cells are 256 by 512 units: 23 * 256 = 11 * 512 + 256 and 21 * 512 = 10 * 1024 + 512,
    // which is where column 8 and row 16 of region (11, 10) begin.
    EXPECT_TRUE(cells.GetCellObstacle(23, 21));
    EXPECT_FALSE(cells.GetCellObstacle(22, 21));

    // Cells count from 1: an offset of 31 is still in cell 1, and 32 is in cell 2.
    EXPECT_EQ(place.checkPos(9 * 512 + 31, 9 * 1024), (MapCell{1, 1}));
    EXPECT_EQ(place.checkPos(9 * 512 + 32, 12 * 1024 - 1), (MapCell{2, 96}));
    EXPECT_FALSE(place.checkPos(9 * 512 - 1, 9 * 1024));
    EXPECT_FALSE(place.checkPos(12 * 512, 9 * 1024));
}

TEST_F(PlaceTest, OnlyTheProcessAreaCanBeWalked) {
    // Cell (1, 1) covers 32 to 63, so (40, 40) meets it, and the low four bits of its word give
    // the kind, 2. A region within the area is free to walk even without a file. From x = 1536 on
    // and at negative coordinates the answer is 1, as it is before a map is open.
    folder.AddLoose(Path({0, 0}), Combined({Obstacle(1, 1, 0x12)}));
    EXPECT_EQ(place.GetObstacleInfo(5, 5), 1);
    Open({5, 5});
    const struct {
        int x, y, kind;
    } rows[] = {{5, 5, 0},  {40, 40, 2}, {3 * 512 - 1, 5, 0},  {3 * 512, 5, 1},
                {-5, 5, 1}, {5, -40, 1}, {INT_MAX, INT_MAX, 1}};
    for (const auto& r : rows) EXPECT_EQ(place.GetObstacleInfo(r.x, r.y), r.kind) << r.x << "," << r.y;

    Open({5, 5}, 2);
    EXPECT_EQ(place.GetObstacleInfo(40, 40), 0) << "that was the last map's";
}

TEST_F(PlaceTest, KeepsWhatMovesNearTheFocus) {
    const auto move = [&](int index, int x, int layers = kSortedLayer) {
        place.MoveObject(SceneObjectKind::Missle, index, x, index, 0, layers);
    };
    Open({512, 0});
    move(1, 3 * 512 - 1);
    move(2, 3 * 512 + 10);
    move(3, -1);
    move(4, 0);
    // Turned away for its index, since the place is the same as that of object 4.
    move(30000, 0);
    EXPECT_EQ(ObjectsInTree(), (std::vector{1, 4}));

    place.SetFocusPosition(1024, 0, true);
    move(2, 3 * 512 + 10);
    stage.step();
    EXPECT_EQ(ObjectsInTree(), (std::vector{1, 2, 4})) << "who stands still comes back by itself";
    // A move with no layers takes the object out of the tree, just as RemoveObject() does.
    move(1, 3 * 512 - 1, 0);
    place.RemoveObject(SceneObjectKind::Missle, 4);
    EXPECT_EQ(ObjectsInTree(), std::vector{2});

    Open({1024, 0});
    EXPECT_TRUE(ObjectsInTree().empty());
    move(2, 3 * 512 + 10);
    EXPECT_EQ(ObjectsInTree(), std::vector{2}) << "also at the place that it had";
}

TEST_F(PlaceTest, ZoomingOutWidensTheView) {
    Open({5000, 9000});
    const auto view = [&](float zoom) {
        place.SetZoom(zoom);
        const tagRECT rect = place.View();
        return std::vector{rect.left, rect.top, rect.right, rect.bottom};
    };
    // The view reaches further below the focus than above it. A zoom of 3 is held at 2, where the
    // view is half as wide as at 0.5.
    EXPECT_EQ(view(0.5f), (std::vector<int64_t>{5000 - 1320, 9000 - 1530, 5000 + 1320, 9000 + 1770}));
    EXPECT_EQ(view(3), (std::vector<int64_t>{5000 - 660, 9000 - 765, 5000 + 660, 9000 + 885}));
    EXPECT_EQ(place.GetZoom(), 2);

    int x = 520, y = 293;
    place.ViewPortCoordToSpaceCoord(x, y);
    EXPECT_EQ((MapPoint{x, y}), (MapPoint{5000, 9000}));
}

TEST_F(PlaceThreads, JumpsAndChangesOfMapUnderASlowLoader) {
    for (int x = 0; x < 24; x++)
        for (int y = 9; y <= 11; y++) {
            const MapPoint corner = RegionIndex{x, y}.Corner(), end{corner.x + 100, corner.y};
            const Building house{"red.spr", corner, 100, 100, corner, end, 0x100, float(y)};
            AddRegion(Ground({{8, 8, 0, "green.spr"}}, {{{corner.x - 50, corner.y}, 100, 100, "blue.spr"}}),
                      Buildings({{house}, {house}, {house}, {house}}), {x, y});
        }
    place.Terminate();
    place.Regions().Loader().Start([](std::string_view map, RegionIndex index) {
        std::this_thread::sleep_for(300us);
        return KScenePlaceRegionC::LoadRe(map, index);
    });

    Open();
    int x = 10;
    // The steps keep x between 5 and 20, inside the 24 columns written. Every third round jumps,
    // rounds 5, 10 and 15 change the map without waiting for loads, and even rounds skip the extra
    // Breathe().
    for (int round = 0; const int step : {1, 1, 3, -2, -3, 9, -1, -4, 3, 3, -15, 2, 2, 0, 7, -3, -3, 1}) {
        if (++round % 5 == 0) {
            place.ClosePlace();
            place.OpenPlace(2 - round % 2);
            place.StartPainting();
        }
        x += step;
        place.SetFocusPosition(x * 512 + 100, kMiddle.y, round % 3 == 0);
        place.MoveObject(SceneObjectKind::Missle, 1 + round % 4, x * 512, kMiddle.y, 0, kSortedLayer);
        if (round % 2) place.Breathe();
        if (round % 4) stage.step();
    }
    // Round 15 left map 1 open, and Look() waits for its regions. The red house starts at the
    // region's corner, and (-200, -200) is 56 pixels in from there both ways.
    Look(kMiddle);
    stage.step();
    EXPECT_EQ(Seen(At(50, 50)), "green");
    EXPECT_EQ(Seen(At(-200, -200)), "red");
}
