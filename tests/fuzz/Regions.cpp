// The file of a region, as the core and the scene read it: the player enters it, walks among its buildings and sees them.
//
// One piece is the whole file; several are its sections.

#include "scene/place/KScenePlaceC.h"
#include "scene/place/RegionWindow.h"
#include "tests/core/Consistency.h"
#include "tests/core/world/WorldFiles.h"
#include "tests/fuzz/FuzzTarget.h"
#include "tests/scene/SceneRig.h"
#include "tests/scene/place/RegionBytes.h"

#include <climits>

namespace {

using namespace RegionBytes;

constexpr RegionIndex kHere{10, 10}, kBeside{11, 10};
constexpr const char* kMaps[] = {"town", "field"};

void AddFiles(GameFolder& folder) {
    AddObjectTable(folder);
    // The rectangle takes in just `kHere` and `kBeside`, the two regions that get a file.
    for (const std::string map : kMaps) folder.AddLoose("maps/" + map + ".wor", "[MAIN]\nrect=10,10,11,10\n");
    folder.AddLoose("a.spr", TestSprite{100, 100}.Bytes());
    folder.AddLoose("tree.spr", TestSprite{.frames = 3}.Bytes());
}

MapPoint At(int right, int down) { return {kHome.x + right, kHome.y + down}; }

std::string Objects() {
    std::string bytes(12, 0);
    // The head gives the number of records. `kSecret` is right for it as long as the ids start at
    // 1 with `kTree`, since the loop below writes one record of 24 bytes for each id.
    Put(bytes, 0, int{kSecret});
    for (int dataId = kTree; dataId <= kSecret; dataId++) {
        std::string record(24, 0);
        Put(record, 0, dataId);
        Put(record, 8, At(20 * dataId, 0));
        bytes += record;
    }
    return bytes;
}

/// A wall from one point to another.
Building Wall(MapPoint from, MapPoint to, uint32_t flags = 0) {
    // The two points must differ in x, or this divides by zero. From (-100, 50) to (100, -50) the
    // slope is -100 / 200 = -0.5.
    const float slope = float(to.y - from.y) / float(to.x - from.x);
    return {"a.spr", {from.x, from.y - 200}, 100, 100, from, to, flags, slope};
}

class Regions : public FuzzTarget {
public:
    Regions() {
        m_rig.recording = false;
        m_rig.stage.setPainting(false);
        m_rig.ShowWorld();

        // Looking in vain for the files of all others would be most of a run.
        RegionLoader& loader = g_ScenePlace.Regions().Loader();
        // Stopped first, so that the loader starts afresh with the function below. That one reads
        // files for two regions and makes an empty region for any other index.
        loader.Stop();
        loader.Start([](std::string_view folder, RegionIndex index) {
            const bool hasFile = index == kHere || index == kBeside;
            return hasFile ? KScenePlaceRegionC::LoadRe(folder, index) : std::make_unique<KScenePlaceRegionC>(index);
        });
    }

    std::vector<Pieces> Seeds() override {
        const std::string ground = Ground({{8, 8, 0, "a.spr"}, {9, 8, 1, "tree.spr"}},
                                          {{At(0, 0), 100, 100, "a.spr"}, {At(220, 0), 100, 100, "a.spr", 1}});
        const Building tree{"tree.spr", At(-50, -80), 20, 40, At(-40, 0), {}, 0, 0, 1};
        const std::string buildings =
            Buildings({.points = {tree, {"a.spr", At(0, -100), 100, 100, At(50, 100)}},
                       .lines = {Wall(At(-100, 50), At(100, -50)), Wall(At(-200, 0), At(-100, 50))},
                       .branches = {Wall(At(-50, -50), At(50, 50)), Wall(At(-80, 90), At(80, 10)),
                                    Wall(At(50, 50), At(150, 150))},
                       .aboveHead = {tree}});
        // The order of the sections is fixed: two grids of obstacles, one that stays empty here,
        // then objects, ground and buildings. A section that is left out still needs its empty
        // string, or those after it move up.
        const Pieces sections{Obstacle(9, 16, 0x21), Obstacle(8, 16, 1), "", Objects(), ground, buildings};
        const Pieces withoutGrids{"", "", "", Objects(), ground, buildings};
        return {sections, withoutGrids, {"", "", "", "", "", buildings}, {Combined(withoutGrids)}};
    }
    std::vector<std::string> Words() override {
        // The bits of two IEEE floats, written as whole numbers to go in among the others. They
        // can land in a field such as the slope of a wall.
        constexpr int kNotANumber = 0x7FC00000, kInfinity = 0x7F800000;
        return WordsOf({0, 1, -1, kHome.x, kHome.y, kHome.x + 300, kHome.y - 600, INT_MAX, INT_MIN, 1 << 30,
                        kNotANumber, kInfinity});
    }
    size_t MostPieces() const override { return 6; }

    void Run(const Pieces& pieces) override {
        // Starts at 0, so the first run takes map 1, "field", the next one "town", and so on in
        // turn. The id given to `EnterWorld` counts from 1, hence the `1 +` there.
        m_map = 1 - m_map;  // regions are read anew only for another map
        const std::string file = pieces.size() == 1 ? pieces[0] : Combined(pieces);
        // Both regions get the same bytes, and they must be in the folder before the world is
        // entered.
        for (const RegionIndex index : {kHere, kBeside})
            m_rig.folder.AddLoose(Path(index, "Region_C.dat", kMaps[m_map]), file);

        m_rig.EnterWorld({.map = 1 + m_map});
        m_rig.Meet({.x = kHome.x - 60, .y = kHome.y + 40});
        // After this tick the loop lets the scene breathe until no region is waiting, so that
        // painting starts with the regions loaded.
        m_rig.Tick();
        while (!g_ScenePlace.Regions().Waiting().empty()) g_ScenePlace.Breathe();
        g_ScenePlace.StartPainting();

        // The run goes 400 to the right of home, past the walls of the seeds, which end at 150. It
        // is followed for two drawn frames with three ticks before each.
        OwnNpc()->SendSerCommand(NPCCMD::Run, kHome.x + 400, kHome.y);
        for (int frame = 0; frame < 2; frame++) {
            m_rig.Tick(3);
            m_rig.stage.step();
        }
        if (const auto consistent = WorldIsConsistent(); !consistent) Fail(consistent.message());
    }

private:
    SceneRig m_rig{AddFiles};
    int m_map = 0;
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Regions>(); }
