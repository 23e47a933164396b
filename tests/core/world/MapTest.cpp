/*
 * Checks the window of regions that the client keeps around its own character: how points become
 * places, how regions are read from files, and how npcs, objects and missiles are listed as the
 * window moves. The helpers at the top build region files byte by byte. A test adds them to the
 * rig's folder before it loads the map, because they are read during loading. Some tests load a
 * map directly, and those that need a character enter the world instead. Broken files are fed in
 * too, to see that loading gets through them.
 */
#include "base/ClientState.h"
#include "core/npc/NpcPlace.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/player/KPlayer.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "tests/base/Damage.h"
#include "tests/core/Allocations.h"
#include "tests/core/world/WorldFiles.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

// Writes the value's bytes as they lie in memory, so its type decides the width. That is why
// int16_t and uint16_t are spelled out where a field is shorter than an int.
template <class Number>
std::string BytesOf(Number value) {
    return {reinterpret_cast<const char*>(&value), sizeof(value)};
}

// The name follows its 16-bit length without a closing zero.
std::string ObjectRecord(int dataId, MapPoint point, const std::string& name = {}, int8_t direction = 0) {
    return BytesOf(dataId) + BytesOf(0) + BytesOf(point) + BytesOf(0) + BytesOf<int16_t>(direction) +
           BytesOf<uint16_t>(name.size()) + name;
}

// The count is passed apart from the records, so a test can announce more of them than really
// follow.
std::string ObjectList(uint32_t count, const std::string& records) {
    return BytesOf(count) + std::string(8, 0) + records;
}

// The head holds the number 6 and then an offset and a length for each element, with offsets
// counted from the end of the head. With 4 bytes of obstacles, "people" gets offset 4 and length
// 6, and the objects, which are fourth, start at 10.
std::string RegionBytes(const std::string& obstacles, const std::string& objects) {
    std::string head = BytesOf(6), elements;
    for (const std::string& element : {obstacles, {}, std::string("people"), objects, {}, {}}) {
        head += BytesOf<uint32_t>(elements.size()) + BytesOf<uint32_t>(element.size());
        elements += element;
    }
    return head + elements;
}

// The ids come in the order of the slots, which isn't the order on the map once the window has
// moved.
std::vector<int> RegionIds() {
    std::vector<int> ids;
    for (const KRegion& region : SubWorld.m_Region) ids.push_back(region.Id());
    return ids;
}

struct Map : testing::Test {
    // One test leaves this global at 0, and the others rely on 1.
    ~Map() override { _mapRefModel = 1; }

    CoreRig rig{AddObjectTable};
};

}  // namespace

TEST_F(Map, PointsAndPlaces) {
    SubWorld.LoadMapC(1, RegionId(1, 2), false);
    const Place place = Place::At({600, 2100});
    // A region is 512 by 1024 and a cell 32 by 32. Inside region 1, 2 the point lies at 88, 52:
    // column 2 with 24 left over and row 1 with 20. The rest is kept in 1024ths of a pixel.
    EXPECT_EQ(place, (Place{SubWorld.FindRegion(RegionId(1, 2)), 2, 1, 24 << 10, 20 << 10}));
    EXPECT_EQ(place.Point(), (MapPoint{600, 2100}));
    // Three regions each way are loaded around region 1, 2, so x runs from 0 to 1535 and y begins
    // at 1024. These points lie just past those edges, and the last would overflow careless
    // arithmetic.
    for (const MapPoint outside : {MapPoint{1536, 2100}, {600, 1023}, {-1, 2100}, {INT32_MAX, INT32_MIN}})
        EXPECT_EQ(Place::At(outside), Place{});
    EXPECT_EQ(Place{}.Point(), MapPoint{});
    // The true difference doesn't fit an int, so the result stops at INT32_MAX.
    EXPECT_EQ(Distance({INT32_MIN, 0}, {INT32_MAX, 0}), INT32_MAX);
    EXPECT_EQ(KSubWorld::GetDistance(1, 1, 4, 6), 5);
}

TEST_F(Map, TheView) {
    const engine::Size view = engine::screen().visible.size;
    const ViewPoint middle{static_cast<int>(view.width / 2), static_cast<int>(std::ceil(view.height / 2))};
    SubWorld.LookAt({5000, 8000});
    EXPECT_EQ(SubWorld.GetLocalPositionByMps({5000, 8000}), middle);
    // Map heights are halved on screen: 40 down becomes 20. A height of 100 lifts the point by 86,
    // and the line below takes both back.
    EXPECT_EQ(SubWorld.GetLocalPositionByMps({5010, 8040}, 100), (ViewPoint{middle.x + 10, middle.y + 20 - 86}));
    EXPECT_EQ(SubWorld.GetMpsByLocalPosition({middle.x + 10, middle.y + 20 - 86}, 100), (MapPoint{5010, 8040}));
    SubWorld.SetZoom(3);
    // Zoom stops at 2, whatever is asked for.
    EXPECT_EQ(SubWorld.GetZoom(), 2);
}

TEST_F(Map, StepsCrossCellsAndBorders) {
    auto& land = rig.Plug<WalledPlace>(g_pPlace);
    SubWorld.LoadMapC(1, RegionId(1, 2), false);
    const Place corner = Place::At({1023, 3071});  // the centre's last pixel
    // Steps are in 1024ths of a pixel. One pixel from x 1023 ends exactly on the border and keeps
    // the old region; two pixels end at 1025 in the next one.
    EXPECT_EQ(corner.Stepped(1024, 1024)->region, corner.region);
    EXPECT_EQ(corner.Stepped(2048, 2048), Place::At({1025, 3073}));
    EXPECT_EQ(Place::At({512, 2048}).Stepped(-1024, -1024), Place::At({511, 2047}));
    // Shifted counts whole cells: 16 columns are 512 pixels to the right and 32 rows are 1024 up.
    EXPECT_EQ(corner.Shifted(16, -32), Place::At({1535, 2047}));
    EXPECT_FALSE(Place::At({0, 2100}).Shifted(32, 0));  // two borders
    EXPECT_FALSE(Place::At({0, 2100}).Stepped(-1, 0));

    land.Block(1024, 3071);
    // A step of 1023 stays inside the pixel at 1023, and 1024 reaches the blocked one next to it.
    EXPECT_EQ(SubWorld.TestBarrierMin(corner, 1023, 0), 0);
    EXPECT_EQ(SubWorld.TestBarrierMin(corner, 1024, 0), 1);
    // The end of the window has an answer of its own, so a caller can tell it from a barrier.
    EXPECT_EQ(SubWorld.TestBarrierMin(Place::At({1535, 3000}), 1024, 0), KSubWorld::kOutsideWindow);
    EXPECT_EQ(SubWorld.TestBarrier({1024, 3071}), 1);
    EXPECT_EQ(SubWorld.TestBarrier({1536, 3071}), KSubWorld::kOutsideWindow);
}

TEST_F(Map, OpeningAMapTellsTheSceneInOrder) {
    struct Told : PlacePort {
        std::string log;
        void ClosePlace() override { log += "close "; }
        void OpenPlace(int map) override { log += "open" + std::to_string(map) + " "; }
        void LoadIni(KIniFile&) override { log += "backgrounds "; }
        void ClearBgInfo() override { log += "plain "; }
        void SetFocusPosition(int x, int y, bool) override { log += std::to_string(x) + "," + std::to_string(y) + " "; }
    };
    const auto& place = rig.Plug<Told>(g_pPlace);
    // Blanks and tabs in a parameter are ignored, so "NOTONG CLAIMWAR" still counts, while the
    // lower-case one doesn't. The second map's path of 75 letters is refused and leaves MapPath
    // empty.
    rig.folder.AddLoose(
        "settings/maplist.ini",
        "[List]\n1=town\n1_NewWorldParam= NOTONG CLAIMWAR|nationalwar|\tNOTIMELIMIT\n2=" + std::string(75, 'x') + "\n");
    // Only map 1 has this file, hence "backgrounds" for it and "plain" for map 2.
    rig.folder.AddLoose("maps/scrollsetting/1_scroll.ini", "[MAIN]\n");

    SubWorld.LoadMapC(1, RegionId(1, 2), false);
    EXPECT_EQ(SubWorld.MapPath(), "maps\\town");
    EXPECT_TRUE(SubWorld.Has(MapFlag::NoTongClaimWar) && SubWorld.Has(MapFlag::NoTimeLimit));
    EXPECT_FALSE(SubWorld.Has(MapFlag::NationalWar));
    // The same map again: the scene isn't closed or opened, and just the focus moves, to the
    // region's upper left corner at 1024, 2048.
    SubWorld.LoadMapC(1, RegionId(2, 2), false);
    SubWorld.LoadMapC(2, RegionId(2, 2), false);
    EXPECT_EQ(SubWorld.MapPath(), "");
    EXPECT_FALSE(SubWorld.Has(MapFlag::NoTongClaimWar));
    EXPECT_EQ(place.log, "close open1 backgrounds 512,2048 1024,2048 close open2 plain 1024,2048 ");
}

TEST_F(Map, TheWindowFollowsTheOwnCharacter) {
    // The folder carries the region's y and the file name its x. The trees stand in regions 9 and
    // 11, either side of the one the character starts in.
    rig.folder.AddLoose("maps/town/v_010/009_region_c.dat",
                        RegionBytes({}, ObjectList(1, ObjectRecord(kTree, {4700, 10700}))));
    rig.folder.AddLoose("maps/town/v_010/011_region_c.dat",
                        RegionBytes({}, ObjectList(1, ObjectRecord(kTree, {5700, 10700}))));
    const int own = rig.EnterWorld();
    const int west = rig.Meet({.id = 1, .x = 5000}), east = rig.Meet({.id = 2, .x = 5700});
    const int missle = MissleSet.Add({5000, 10700});
    EXPECT_EQ(ObjSet.GetCount(), 2);

    std::vector<int> expected = RegionIds();
    // x 5640 lies in region 11, which begins at 5632, so the window now spans 10 to 12.
    PlaceNpc(own, Place::At({5640, 10700}));
    std::multiset<int> replaced;
    // A slot that held column 9 may take any of the new regions, so its new id is copied over and
    // collected. The other slots must still hold what they did.
    for (int slot = 0; slot < kRegionSlots; slot++)
        if (RegionX(expected[slot]) == 9) replaced.insert(expected[slot] = SubWorld.m_Region[slot].Id());
    EXPECT_EQ(RegionIds(), expected);
    EXPECT_EQ(replaced, (std::multiset{RegionId(12, 9), RegionId(12, 10), RegionId(12, 11)}));

    EXPECT_EQ(ObjSet.GetCount(), 1);  // the eastern tree was not read again
    EXPECT_FALSE(Missle[missle].InUse());
    // The western npc loses its place but not its entry, whereas the missile there is freed.
    EXPECT_TRUE(Npc[east].IsPlaced() && NpcSet.InUse(west) && !Npc[west].IsPlaced());
    EXPECT_FALSE(Place::At({5120, 10700}).Shifted(-1, 0));

    // A region outside the window takes the npc off the map and releases its cell. For the own
    // character, further down, the window is loaded around the new region instead.
    SubWorld.NpcChangeRegion(Npc[east].m_nRegionId, RegionId(40, 40), east, false);
    EXPECT_FALSE(Npc[east].IsPlaced());
    EXPECT_EQ(Holders(Place::At({5700, 10700})), 0);
    SubWorld.NpcChangeRegion(Npc[own].m_nRegionId, RegionId(40, 40), own, true);
    EXPECT_TRUE(SubWorld.m_Region[SubWorld.FindRegion(RegionId(40, 40))].HasNpc(own));
}

TEST_F(Map, AJumpToTheCornerOfTheMapLoadsItsNeighbours) {
    SubWorld.LoadMapC(1, RegionId(10, 10), false);
    SubWorld.LoadMapC(1, RegionId(0, 0), true);
    // Just the diagonal neighbour at -1, -1 is without a region. The ones straight beyond an edge
    // are there, so the point at x -27 has a place.
    EXPECT_EQ(std::ranges::count(RegionIds(), kNoRegion), 1);
    // One cell further in both directions crosses two borders at once, one per axis: 511 + 32 is
    // 543 and 1023 + 32 is 1055.
    EXPECT_EQ(Place::At({511, 1023}).Shifted(1, 1)->Point(), (MapPoint{543, 1055}));
    EXPECT_EQ(Place::At({5, 5}).Shifted(-1, 0)->Point(), (MapPoint{-27, 5}));
    EXPECT_FALSE(Place::At({5, 5}).Shifted(-1, -1));
    EXPECT_FALSE(SubWorld.LoadMapC(1, kNoRegion, false));
}

TEST_F(Map, MisslesChangeListsOrAreFreed) {
    rig.EnterWorld();
    const int missle = MissleSet.Add(kHome), from = Missle[missle].m_Place.region, to = (from + 1) % kRegionSlots;
    SubWorld.MissleChangeRegion(from, to, missle);
    EXPECT_TRUE(SubWorld.m_Region[to].HasMissle(missle) && !SubWorld.m_Region[from].HasMissle(missle));
    // Without a new region the missile is freed altogether; the sum is 0 only if both counts are.
    SubWorld.MissleChangeRegion(to, kNoRegion, missle);
    EXPECT_EQ(SubWorld.m_Region[to].MissleCount() + MissleSet.GetCount(), 0);
}

TEST_F(Map, CellsInBothModels) {
    rig.EnterWorld();
    for (const int model : {1, 0}) {
        _mapRefModel = model;
        const int first = rig.Meet({.id = 1}), second = rig.Meet({.id = 2});
        const Place cell = Npc[first].m_Place;
        KRegion& region = SubWorld.m_Region[cell.region];
        // Adding an npc that is already listed changes nothing: the three are the own character
        // and the two met here.
        region.AddNpc(first);
        EXPECT_EQ(region.Npcs().size(), 3u);
        // Model 1 marks a cell as held however many stand in it, and model 0 counts them.
        EXPECT_EQ(Holders(cell), model == 1 ? 1 : 2);

        PlaceNpc(first, *cell.Shifted(1, 0));
        PlaceNpc(first, cell);  // it came last, and is first in the list still
        EXPECT_EQ(region.FindNpcInCell(cell.column, cell.row, [](int) { return true; }), first);
        EXPECT_EQ(region.FindNpcInCell(cell.column, cell.row, [&](int index) { return index != first; }), second);
        EXPECT_EQ(region.SearchNpc(2), second);

        NpcSet.Remove(first);
        region.RemoveNpc(first);  // releases no cell a second time
        EXPECT_EQ(Holders(cell), 1);
        NpcSet.Remove(second);
        // The cell is empty by now. Model 1 accepts another release and model 0 refuses it, as
        // with column 16 below.
        EXPECT_EQ(region.DecRef(cell.column, cell.row, MOVE_OBJ_KIND::Npc), model == 1);
        EXPECT_EQ(region.AddRef(16, 0, MOVE_OBJ_KIND::Npc), model == 1);
        // Column 16 is one past the end of row 0. Taken as a plain offset it would land in column
        // 0 of row 1, so that cell is checked too.
        EXPECT_EQ(Holders(cell) + region.GetRef(0, 1, MOVE_OBJ_KIND::Npc), 0);
    }
}

TEST_F(Map, EverybodyIsSteppedOnceAFrameAlsoOverBorders) {
    // Eastwards they enter a higher slot, and on the way back a lower one.
    const int own = rig.EnterWorld({.x = 5610}), other = rig.Meet({.x = 5600});
    // The border lies at x 5632, between the starting points and 5700, and is crossed again on the
    // way to 5580.
    for (const int x : {5700, 5580}) {
        for (const int index : {own, other}) Npc[index].SendSerCommand(NPCCMD::Run, x, 10700);
        const uint32_t ownSteps = Npc[own].m_nFrameCounter, otherSteps = Npc[other].m_nFrameCounter;
        ClientPlayer().m_nFramesSinceMove = 0;
        rig.Step(30);
        for (const int index : {own, other}) EXPECT_EQ(Npc[index].m_nRegionId, RegionIdAt({x, 10700}));
        // Exactly 30: an npc that changes lists during a frame could be stepped again in the new
        // one or missed in both.
        EXPECT_EQ(Npc[own].m_nFrameCounter - ownSteps, 30u);
        EXPECT_EQ(Npc[other].m_nFrameCounter - otherSteps, 30u);
        EXPECT_EQ(ClientPlayer().m_nFramesSinceMove, 30);
    }
}

TEST_F(Map, AFrameOfWalkersAllocatesNothing) {
    const int own = rig.EnterWorld();
    Npc[own].SendSerCommand(NPCCMD::Walk, 5600, 10800);
    for (uint32_t id = 1; id <= 20; id++)
        Npc[rig.Meet({.id = id, .x = 5600})].SendSerCommand(NPCCMD::Walk, 5900, 10800);
    ObjSet.ClientAdd({.dataId = kSword, .point = kHome});
    rig.recording = false;
    // One frame goes uncounted, so that whatever the orders set up the first time is out of the
    // way.
    rig.Step();
    EXPECT_EQ(AllocationsIn([&] { rig.Step(20); }), 0u);
    // Makes sure that the frames without allocations were frames of walking, not of standing
    // still.
    for (const int walker : {own, NpcSet.SearchID(20)}) EXPECT_EQ(Npc[walker].m_nActionState, NpcActionState::Walk);
    EXPECT_EQ(Npc[NpcSet.SearchID(20)].m_nRegionId, RegionId(11, 10));  // over a border
}

TEST_F(Map, RegionFilesGiveOnlyDecoration) {
    const std::string records = ObjectRecord(kSword, kHome) + ObjectRecord(kCorpse, kHome, std::string(200, 'n'), 16) +
                                ObjectRecord(kOddThing, kHome) + ObjectRecord(kTree, {5120, 10240});
    // A million records are announced and four follow, so reading has to stop at the end of the
    // data.
    const std::string file = RegionBytes({}, ObjectList(1000000, records));
    rig.folder.AddLoose("maps/town/v_010/010_region_c.dat", file);
    rig.EnterWorld();
    // The corpse and the tree are kept; the sword and the odd thing are turned away.
    ASSERT_EQ(ObjSet.GetCount(), 2);
    EXPECT_EQ(Object_[ObjSet.FindName("corpse")].m_Image.CurrentDir(), 2);

    const Place corner = Place::At({5120, 10240});
    EXPECT_EQ(Holders(corner, MOVE_OBJ_KIND::Object), 1);
    ObjSet.RemoveIfClientOnly(ObjSet.FindName("tree"));
    EXPECT_EQ(Holders(corner, MOVE_OBJ_KIND::Object), 0);

    rig.folder.AddLoose("maps/town/v_010/010_obj_c.dat", ObjectList(4, records));
    EXPECT_TRUE(ObjSet.ClientLoadRegionObj("maps\\town", 10, 10));
    // One was left after the tree's removal, and the separate object file adds the corpse and the
    // tree again.
    EXPECT_EQ(ObjSet.GetCount(), 3);

    WithDamagedCopies(file, [&](const std::string& damaged) {
        rig.folder.AddLoose("maps/town/v_010/010_region_c.dat", damaged);
        // Closing first empties the object list and makes the same region be read from the new
        // file.
        SubWorld.Close();
        ASSERT_EQ(ObjSet.GetCount(), 0);
        SubWorld.LoadMapC(1, RegionId(10, 10), false);
        rig.Step();
        std::array<int, kRegionCells> cells;
        // The cells aren't compared, since damage may change them. What counts is that loading, a
        // frame and this read all come through.
        KRegion::LoadLittleMapData(10, 10, "maps\\town", cells);
    });
}

TEST_F(Map, TheObstacleGridOfARegionFile) {
    std::string grid;
    // Each cell gets a number of its own, so a mix-up of rows and columns shows. The file runs
    // down the columns, 32 cells each, while the result runs along rows of 16: column 2, row 3 is
    // number 67 in the file and 50 in the result.
    for (int i = 0; i < kRegionCells; i++) grid += BytesOf(1000 + i);
    // The head of a region file takes 52 bytes, so 51 are too few and the cells stay untouched.
    // 2044 bytes of obstacles are one cell short of a grid and give 0. In the last row cell 67
    // ends at byte 324, well before the cut at 1000.
    const struct {
        std::optional<std::string> file;
        int column2Row3;
        const char* name = "region_c.dat";
    } rows[] = {
        {std::nullopt, 1},
        {"", 0, "trap.dat"},  // without obstacles
        {grid, 1000 + 2 * 32 + 3, "obstacle.dat"},
        {std::string(51, 'x'), -7},  // as it was
        {RegionBytes(grid.substr(0, 2044), "objects"), 0},
        {RegionBytes(grid, {}), 1000 + 2 * 32 + 3},
        {RegionBytes(grid, {}).substr(0, 1000), 1000 + 2 * 32 + 3},  // the file ends within it
    };
    for (const auto& r : rows) {
        // Files stay in the folder from row to row, so the order of the rows matters: the later
        // ones are read with the trap and obstacle files still there.
        if (r.file) rig.folder.AddLoose(std::string("maps/town/v_005/012_") + r.name, *r.file);
        std::array<int, kRegionCells> cells;
        // -7 stands for a cell that wasn't written.
        cells.fill(-7);
        KRegion::LoadLittleMapData(12, 5, "maps\\town", cells);
        EXPECT_EQ(cells[3 * 16 + 2], r.column2Row3);
    }
}

#ifdef __SANITIZE_ADDRESS__
// A counter that is deaf would pass every test that expects none.
TEST(Allocations, AreCounted) {
    std::string text;
    // 100 characters don't fit into the string's own buffer, so this takes exactly one allocation.
    EXPECT_EQ(AllocationsIn([&] { text.reserve(100); }), 1u);
}
#endif
